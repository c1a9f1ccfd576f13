/*
 * Drives the guided capture reading by reading, without timers or a simulated meter. The engine,
 * the capture and the number of sounds are shared by the tests and built anew before each one, or
 * again within a test that needs other wiring. Readings go in through send, and the tests then
 * compare the step reached with what the engine's data and source hold. A step is accepted on its
 * ninth reading in range, which is why the counts 8 and 9 come up so often.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { GuidedCapture } from './guided-capture';

type Engine = ConstructorParameters<typeof GuidedCapture>[0];
type Sent = number | string;

/**
 * Repeats the text that the capture writes into data; its constant is not exported, so the two
 * must be changed together.
 */
const WAITING = 'Waiting for zero....';
/**
 * With this wiring the capture goes through steps 1, 4, 7 and 10: one voltage and one current for
 * each unit.
 */
const UNIT = { phase: 'Single', voltage_nominal: 240, electrical_capture_type: 'Phase to Phase' };
const FAN = { phase_ahu: 'Single', voltage_nominal_ahu: '120', electrical_capture_type_ahu: 'Phase to Ground' };

let engine: Engine;
let capture: GuidedCapture;
let sounds: number;

/**
 * The given wiring is spread last and so overrides the defaults. The engine must be complete
 * before enter(), which reads the nominal voltages and decides from data whether to begin at step
 * 1.
 */
function start(wiring: Partial<Engine> = {}): void {
  engine = { data: {}, source: {}, ...UNIT, ...FAN, ...wiring } as Engine;
  capture = new GuidedCapture(engine);
  capture.enter();
  sounds = 0;
}

/** What the meter sends, one reading after the other; a list is one that comes so often. */
function send(units: string, ...readings: (Sent | [Sent, times: number])[]): void {
  for (const reading of readings) {
    const [value, times] = Array.isArray(reading) ? reading : [reading, 1];
    for (let count = 0; count < times; count++)
      if (capture.dezoradAutofill({ true_value: String(value), true_units: units }).sound) sounds++;
  }
}

/** The whole step, with the way back to zero before it. */
const measure = (units: string, value: number) => send(units, 0, [value, 9]);
/**
 * Clears the request only. The capture still waits for a reading near zero afterwards.
 */
const plugIn = () => (capture.clampNeeded = false);

beforeEach(() => start());

describe('a series', () => {
  it('accepts the ninth reading, by the mean of the last five', () => {
    // The first four readings only settle. The other five add up to 1198.1, and a fifth of that,
    // 239.62, is kept as 239.6.
    send('V', 230, 232, 234, 236, 238.1, 239.9, 240, 240, 240.1);
    expect(engine.data.voltage_l1).toBe(239.6);
    expect([engine.source.voltage_l1, capture.step, sounds]).toEqual(['iDVM-510', 4, 1]);
  });

  it('begins anew after a jitter or a lifted clamp', () => {
    send('V', [239, 8], 12, [241, 8]);
    // The live value already reads 241 after eight readings, so only the step shows that nothing
    // has been accepted yet.
    expect([capture.step, engine.data.voltage_l1]).toEqual([1, 241]);
    send('V', 241);
    expect(engine.data.voltage_l1).toBe(241);
    expect(capture.step).toBe(4);
  });

  it('never mixes two lines', () => {
    start({ phase: 'Three' });
    send('V', [232, 7]);
    capture.setStep(2);
    // If the seven readings of the first line still counted, the second of these would complete
    // the series. Changing the step also clears the live 232, hence the null.
    send('V', [241, 8]);
    expect([capture.step, engine.data.voltage_l1]).toEqual([2, null]);
    send('V', 241);
    expect([capture.step, engine.data.voltage_l2]).toEqual([3, 241]);
  });

  // The limits themselves are outside: 100 V does not fit 120, but 100.1 does. A nominal voltage
  // without a range, such as 115 or none, accepts nothing.
  it.each([
    [120, [100, 140], [100.1, 139.9]],
    [208, [190, 230], [190.1, 229.9]],
    [240, [220, 260], [220.1, 259.9]],
    ['480', [460, 500], [460.1, 499.9]],
    ['575', [500, 600], [500.1, 599.9]],
    [115, [115], []],
    [null, [240], []],
  ])('at %s V', (voltage_nominal, outside, inside) => {
    start({ voltage_nominal });
    const fits = (value: number) => capture.inRange({ true_value: String(value), true_units: 'V' });
    expect([outside.map(fits), inside.map(fits)]).toEqual([outside.map(() => false), inside.map(() => true)]);
    expect(capture.inRange({ true_value: String(inside[0]), true_units: 'mV' })).toBe(false);
  });
});

describe('between two steps', () => {
  it('waits until the meter is back at zero and the clamp is plugged in', () => {
    // The ninth 240 completes step 1. The next reading shows the waiting text, and 0.1 is not yet
    // zero, as the limit lies below it.
    send('V', [240, 9], 240, 0.1);
    expect([capture.step, capture.clampNeeded, engine.data.amperage_l1]).toEqual([4, true, WAITING]);
    // This zero comes while the clamp is still asked for, so it does not open the step and the 80
    // mV stay hidden.
    send('mV', 0, [80, 20]);
    expect(engine.data.amperage_l1).toBe(WAITING);
    plugIn();
    send('mV', 0.05, 35.4);
    expect(engine.data.amperage_l1).toBe(3.5);
    send('mV', 35.6);
    expect(engine.data.amperage_l1).toBe(3.6);
  });

  it('goes through all that the wiring calls for', () => {
    const steps: number[] = [];
    start({ phase: 'Three', voltage_nominal: '208', electrical_capture_type_ahu: 'Phase to Ground' });
    // The count stops the loop if a step is never accepted, so a fault shows as a wrong list and
    // not as an endless test.
    for (let count = 0; capture.step < 13 && count < 20; count++) {
      steps.push(capture.step);
      plugIn();
      const isCurrent = [4, 5, 6, 10, 11, 12].includes(capture.step);
      measure(isCurrent ? 'mV' : 'V', isCurrent ? 50 : capture.step > 6 ? 120 : 208);
    }
    expect(steps).toEqual([1, 2, 3, 4, 5, 6, 7, 10]);
    expect(engine.data).toMatchObject({ voltage_l3: 208, amperage_l3: 5, voltage_l1_ahu_ph_to_gnd: 120 });
    expect(engine.data).toMatchObject({ amperage_l1_ahu_ph_to_gnd: 5 });
  });

  // 225 V lies within the ranges of both 208 and 240, so one reading serves every row. The ground
  // key and the second voltage step are used for a single phase above 200 V; three phases keep the
  // line key even with capture to ground.
  it.each([
    [{ electrical_capture_type: 'Phase to Ground' }, 2, 'voltage_l1_ph_to_gnd'],
    [{ electrical_capture_type: 'Phase to Ground', voltage_nominal: 208 }, 2, 'voltage_l1_ph_to_gnd'],
    [{ electrical_capture_type: 'Power' }, 4, 'voltage_l1'],
    [{ phase: 'Three', electrical_capture_type: 'Phase to Ground' }, 2, 'voltage_l1'],
  ] as const)('%o: step %d, %s', (wiring, next, key) => {
    start(wiring);
    send('V', [225, 9]);
    expect([capture.step, engine.data[key]]).toEqual([next, 225]);
  });

  it('ends at a line that was typed, and leaves it alone', () => {
    start({ phase: 'Three' });
    engine.data.voltage_l2 = 241;
    measure('V', 240);
    expect([capture.step, engine.data.voltage_l2]).toEqual([13, 241]);
    // The capture has ended, so even thirty readings in range change nothing.
    send('V', [250, 30]);
    expect(engine.data).toMatchObject({ voltage_l1: 240, voltage_l2: 241 });
  });
});

describe('clamps', () => {
  it('give 10 or 1 mV for an ampere', () => {
    capture.setStep(10);
    plugIn();
    capture.clampMode = '1mV';
    // With the 1 mV clamp the fan's 1.5 mV are 1.5 A. For the condensing unit the range check
    // takes a tenth whatever the clamp, 0.15 A, which is below the 0.2 A needed, so step 4 stays
    // open.
    measure('mV', 1.5);
    expect(engine.data.amperage_l1_ahu_ph_to_gnd).toBe(1.5);
    capture.setStep(4);
    plugIn();
    send('mV', 0, [1.5, 20]);
    expect([capture.step, engine.source.amperage_l1]).toEqual([4, undefined]);
  });
});

describe('what was only shown goes, what was accepted stays', () => {
  it.each([
    ['a live value', () => send('V', 239)],
    ['an overload', () => send('V', 'OL')],
    ['the waiting text', () => send('V', [240, 9], 240)],
    [
      'a live value after a new nominal voltage',
      () => {
        send('V', [240, 9]);
        engine.voltage_nominal = 208;
        // The first reading only notices the new voltage and goes back to step 1; the second puts
        // the waiting text over the accepted 240. Leaving must clear it although step 1 counts as
        // measured.
        send('V', 208, 208);
        expect(engine.data.voltage_l1).toBe(WAITING);
      },
    ],
    [
      'a live value of an unknown phase',
      () => {
        engine.phase = null;
        // Without a phase there is no key to keep the value under, so the full series brings
        // neither a sound nor a next step.
        send('V', [240, 9]);
        expect([capture.step, sounds, engine.source.voltage_l1 ?? null]).toEqual([1, 0, null]);
      },
    ],
  ])('%s', (_case, happens) => {
    happens();
    capture.leave();
    // A value without a source was only shown. NaN from an overload is not null, so it would be
    // caught here as well.
    const left = Object.entries(engine.data).filter(
      ([key, value]) => value !== null && !engine.source[key as 'voltage_l1'],
    );
    expect(left).toEqual([]);
  });

  it('also when the page is shown a second time', () => {
    measure('V', 240);
    capture.leave();
    // The kept voltage makes enter() start at the end, so the later 250 V are ignored.
    capture.enter();
    send('V', [250, 20]);
    capture.leave();
    expect(engine.data.voltage_l1).toBe(240);
    // A new capture has no memory of accepted steps; step 1 is recognised by the source left in
    // the engine.
    capture = new GuidedCapture(engine);
    capture.enter();
    expect([capture.isMeasured(1), capture.isMeasured(4)]).toEqual([true, false]);
  });
});

it('starts over after a reset, and waits for zero', () => {
  measure('V', 240);
  capture.startOver();
  // startOver() resets the steps but leaves the data alone, so the test clears the voltage itself.
  engine.data.voltage_l1 = null;
  send('V', 240);
  expect([capture.step, capture.measured.includes(true), engine.data.voltage_l1]).toEqual([1, false, WAITING]);
});
