/*
 * Checks GasClock together with an engine from createEngine, under fake timers that move the date
 * and the intervals together. Most tests go through open(), which builds a clock on its own
 * equipment record, and time(), which runs one complete timing. The input is the gas volume per
 * hour times its heat content, and the target pressure follows from the square of rated over
 * clocked input. Later tests reopen the clock or make a second one on the same engine, to show
 * which parts of a timing outlive the page.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { EquipmentRecord } from '../../../../providers/global-vars/records';
import type { UnitSettings } from '../../../../providers/global-vars/unit-settings';
import { rescaleGasInput } from '../../../../providers/instruments/manifold-sequence';
import { GasClock } from './gas-clock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function open(record: EquipmentRecord = {}, units: Partial<UnitSettings> = {}) {
  const { engine, globals } = createEngine();
  Object.assign(globals.units, units);
  // The case's record is spread last, so even a dial given as undefined replaces '1x1'. The clock
  // reads this object, which is not the one that engine.globalVars.equipmentOf() returns.
  const equipment: EquipmentRecord = { dial: '1x1', gas_input_rated: '100000', ...record };
  const clock = new GasClock(engine, () => equipment);
  clock.open();
  // Set only after opening, so a test can still replace the pressure before it starts a timing.
  engine.data_heating.pressure_manifold_before = 3.5;
  const time = (seconds: number) => {
    clock.start();
    vi.advanceTimersByTime(seconds * 1000);
    clock.stop();
  };
  return { engine, clock, time, equipment, data: engine.data_heating, targets: engine.targets_heating };
}

// At 1,050 Btu per ft³, 38 s gives 3600 / 38 × 1050 = 99,474 Btu/h, and the target is 3.5 ×
// (100,000 / 99,474)² = 3.5371. The band runs from 3.2 to 3.8, so 36 s falls below it and 40 s
// above. At 30 s the input is 26 % over the rating, which counts as excessive rather than as a
// reason to downsize.
it.each([
  [38, 99_474, 3.5371, 'within', null, true],
  [36, 105_000, 3.1746, 'under', 'downsize', false],
  [40, 94_500, 3.9193, 'over', 'upsize', false],
  [30, 126_000, 2.2046, 'under', 'excessive', false],
] as const)('%d s for 1 ft³', (seconds, input, target, place, verdict, canSubmit) => {
  const { clock, time, data, targets } = open();
  time(seconds);
  expect(data).toMatchObject({ gas_input: input, gas_input_before: input });
  expect(targets.pressure_manifold).toBeCloseTo(target, 4);
  expect(clock).toMatchObject({ targetPlace: place, verdict, canSubmit });
});

// With 2,500 Btu per ft³ for propane, 36 s gives exactly the rated 250,000, so the target stays at
// 10. Natural gas at 15 s gives 252,000 and a target of about 9.8, which is far over the band for
// that fuel.
it.each([
  ['Propane', 36, 'within'],
  ['Propane', 33, 'under'],
  ['Propane', 38, 'over'],
  ['Natural Gas', 15, 'over'],
] as const)('%s at 10 inH2O, %d s for 1 ft³', (fuel_type, seconds, place) => {
  const { clock, time, data, targets } = open({ fuel_type, gas_input_rated: '250000' });
  data.pressure_manifold_before = 10;
  time(seconds);
  expect(clock.targetPlace).toBe(place);
  expect(clock.canSubmit).toBe(place === 'within');
  expect(Number(targets.pressure_manifold_after_upper_bounds)).toBeGreaterThan(10);
});

it.each([
  // A turn of the dial in 38 s is about what the plate says; in 19 s, another appliance burns gas as well.
  [3.2, 3.5, 38, 'within'],
  [4, 4, 38, 'within'],
  [5, 5, 38, 'within'],
  [5, 5, 34, 'under'],
  [5, 5, 19, 'under'],
  [undefined, 4, 38, 'over'],
] as const)('a plate that asks for %s inH2O, clocked at %d inH2O in %d s', (rated, pressure, seconds, place) => {
  // The band moves with the pressure on the plate. Clocked at 4 inH2O in 38 s the target is about
  // 4.04, which is within for a plate that asks for 4, but over when the plate gives none and the
  // band ends at 3.8.
  const { clock, time, data } = open({ gas_manifold_pressure: rated });
  data.pressure_manifold_before = pressure;
  time(seconds);
  expect(clock.targetPlace).toBe(place);
});

it.each([
  [38, null, true],
  [30, 'excessive', false],
] as const)('a condensing boiler without a manifold pressure to set, %d s for 1 ft³', (seconds, verdict, canSubmit) => {
  const { engine, clock, time, data, targets } = open({ heat_type: '90+ Boiler' });
  // The engine looks at its own equipment, a different object from the record passed to the clock,
  // so the heat type has to be set in both.
  Object.assign(engine.globalVars.equipmentOf()!, { heat_type: '90+ Boiler' });
  data.pressure_manifold_before = -0.02;
  expect(clock.canSubmit).toBe(false);
  time(seconds);
  // Without a target the timing alone decides: 99,474 may be submitted, while 126,000 against a
  // rated 100,000 is still excessive.
  expect(clock).toMatchObject({ target: undefined, targetPlace: null, missing: null, verdict, canSubmit });
  expect(targets.pressure_manifold).toBeUndefined();
});

it('the band of the live pressure is what the valve may be adjusted to, and has an open end beyond that', () => {
  const { clock, time, targets } = open();
  time(38);
  // The band is kept as distances from the target: 3.5371 − 3.2 = 0.3371 downwards and 3.8 −
  // 3.5371 = 0.2629 upwards. At 40 s the target of 3.9193 is already past 3.8, so the upper
  // distance is null.
  expect(targets.pressure_manifold_ideal_low).toBeCloseTo(0.3371, 4);
  expect(targets.pressure_manifold_after_ideal_high).toBeCloseTo(0.2629, 4);
  clock.reset();
  time(40);
  expect(targets.pressure_manifold_ideal_low).toBeCloseTo(0.7193, 4);
  expect(targets.pressure_manifold_ideal_high).toBeNull();
});

it('the target outlasts a burner that goes off and a manometer that goes silent', () => {
  const { engine, clock, time, data } = open();
  time(37);
  const { target } = clock;
  // A burner that is off reads 0 and a silent manometer null. Neither may feed back into the
  // target, which has to stay the identical number and not just a close one.
  for (const pressure of [0, null, 3.4]) {
    data.pressure_manifold_after = pressure;
    rescaleGasInput(data, 'pressure_manifold_after');
    engine.checkHeatingTargets();
  }
  expect(target).toBeCloseTo(3.35, 2);
  expect(clock.target).toBe(target);
});

// A dial that doesn't fit the meter's units is replaced by the default for those units, while
// '9x9m' ends in m and is kept for a metric meter. For '0.01x2m', two turns are 0.02 m³ or about
// 0.7063 ft³, and in 60 s that makes 0.7063 × 63,000 = 44,497.
it.each<[string | undefined, UnitSettings['gas_meter_dial_units'], string, number]>([
  [undefined, 'ft', '0.5x2', 63_000],
  ['5x1', 'ft', '5x1', 315_000],
  ['0.1x1m', 'ft', '0.5x2', 63_000],
  ['1x2', 'm', '0.01x2m', 44_497],
  ['0.05x1m', 'm', '0.05x1m', 111_242],
  ['9x9m', 'm', '9x9m', 63_000],
])('a meter with the dial %s, read in %s', (dial, gas_meter_dial_units, used, input) => {
  const { time, equipment, data } = open({ dial }, { gas_meter_dial_units });
  expect(equipment.dial).toBe(used);
  time(60);
  expect(data.gas_input).toBe(input);
});

describe('the stopwatch', () => {
  it('counts the time that the phone was asleep, also the last of it', () => {
    const { clock } = open();
    clock.start();
    vi.advanceTimersByTime(5_000);
    // Setting the system time moves the date without firing the intervals, as sleep does. The next
    // tick has to show 5 + 600 + 0.1 s, and after the second jump stop() must read the date
    // itself, because no tick follows.
    vi.setSystemTime(Date.now() + 600_000);
    vi.advanceTimersByTime(100);
    expect(clock.time_display).toBe('605.1');
    vi.setSystemTime(Date.now() + 2_000);
    clock.stop();
    expect(clock.time_display).toBe('607.1');
  });

  it('goes on while its page is closed', () => {
    const { engine, clock, equipment, data } = open();
    clock.start();
    vi.advanceTimersByTime(20_000);
    clock.close();
    vi.advanceTimersByTime(10_000);
    // A second instance picks up the running timing from the same engine: 20 s before closing, 10
    // s while closed and 6 s after make 36. Once stopped, the timing isn't resumed, so a third
    // instance starts with status 0.
    const later = new GasClock(engine, () => equipment);
    later.open();
    vi.advanceTimersByTime(6_000);
    later.stop();
    expect([later.time_display, data.gas_input]).toEqual(['36.0', 105_000]);
    later.close();
    const next = new GasClock(engine, () => equipment);
    next.open();
    expect(next.timerStatus).toBe(0);
  });

  it('runs forward when the device is set back', () => {
    const { clock, data } = open();
    clock.start();
    vi.advanceTimersByTime(18_000);
    // Set back by an hour halfway, the stopwatch must still add 18 and 18 s instead of going
    // negative.
    vi.setSystemTime(Date.now() - 3_600_000);
    vi.advanceTimersByTime(18_000);
    clock.stop();
    expect([clock.time_display, data.gas_input]).toEqual(['36.0', 105_000]);
  });

  it('an earlier clocking is corrected as well, and what the valve was adjusted to with it', () => {
    const { engine, time, equipment, data } = open({ dial: '0.5x2' });
    time(36);
    Object.assign(data, { pressure_manifold_after: 3.2, pressure_manifold_after_captured: true });
    const later = new GasClock(engine, () => equipment);
    later.open();
    // Two turns of 1 ft³ instead of 0.5 ft³ double the clocked 105,000. gas_input_before holds the
    // input at the pressure during clocking, gas_input the one at the pressure adjusted to
    // afterwards.
    equipment.dial = '1x2';
    later.recalculate();
    expect(data.gas_input_before).toBe(210_000);
    // 210,000 × √(3.2 / 3.5)
    expect(data.gas_input).toBeCloseTo(200_798, 0);
  });

  it.each([
    ['captured', true],
    ['typed', false],
  ])('the low fire of a two-stage furnace follows as well, also where its pressure was %s', (_, isCaptured) => {
    const { clock, time, equipment, data, targets } = open({ gas_input_rated_low_fire: '65000' });
    time(36);
    Object.assign(data, { pressure_manifold_after: 3.5, pressure_manifold_after_captured: true });
    Object.assign(data, { pressure_manifold_low_fire: 1.7, pressure_manifold_low_fire_captured: isCaptured });
    rescaleGasInput(data, 'pressure_manifold_after');
    rescaleGasInput(data, 'pressure_manifold_low_fire');
    // Read before the heat content changes from 1,050 to 1,000, so that the low fire can be seen
    // to shrink by the same factor of 1.05.
    const before = Number(data.gas_input_low_fire);
    equipment.gas_heat_content = 1000;
    clock.recalculate();
    expect(data.gas_input).toBe(100_000);
    expect(data.gas_input_low_fire).toBeCloseTo(before / 1.05, 6);
    // 3.5 × (65,000 / 100,000)²
    expect(targets.pressure_manifold_low_fire).toBeCloseTo(1.479, 3);
  });

  it('each clocking counts for the low fire, too, whose pressure was measured before', () => {
    const { clock, engine, time, data } = open();
    engine.globalVars.equipmentOf()!.multi_stage_heat_system = true;
    data.pressure_manifold_low_fire = 1.7;
    // The two timings give 105,000 and 100,000 Btu/h, so a low fire left over from the first would
    // fail in the second round.
    for (const seconds of [36, 37.8]) {
      clock.reset();
      time(seconds);
      expect(data.gas_input_low_fire).toBeCloseTo(Number(data.gas_input) * Math.sqrt(1.7 / 3.5), 6);
    }
  });

  it('takes what is entered after a timing for it, and nothing while it runs', () => {
    const { clock, time, equipment, data } = open();
    clock.recalculate();
    expect(data.gas_input).toBeUndefined();
    time(36);
    equipment.gas_heat_content = 1000;
    clock.recalculate();
    expect(data.gas_input).toBe(100_000);
    clock.reset();
    expect([clock.time_display, data.gas_input, clock.target]).toEqual(['0.0', null, undefined]);
    clock.start();
    vi.advanceTimersByTime(5_000);
    clock.recalculate();
    // While the stopwatch runs, recalculating must not write an input from a half-finished timing;
    // the null left by reset() stays.
    expect(data.gas_input).toBeNull();
    clock.close();
    // Closing has to release the interval even though the timing itself is still running.
    expect(vi.getTimerCount()).toBe(0);
  });

  it('without a rated input tells the gas input alone, and leaves the targets of the steps before', () => {
    const { clock, time, data, targets } = open({ gas_input_rated: null });
    time(36);
    expect([data.gas_input, clock.verdict, clock.target]).toEqual([105_000, null, undefined]);
    expect(targets).toMatchObject({ pressure_manifold: 3.5, pressure_manifold_after_ideal_low: null });
    clock.reset();
    // Starting and stopping at the same instant gives a timing of zero length, which must yield
    // null and not an infinite input.
    clock.start();
    clock.stop();
    expect([data.gas_input, clock.canSubmit]).toEqual([null, false]);
  });
});

it.each(['pressure', 'rating'] as const)(
  'what was clocked without the %s gets its target once that is there',
  (lacks) => {
    const { clock, time, equipment, data } = open();
    // Both values are taken first, because one of them is cleared next and has to be put back
    // after the timing.
    const [{ pressure_manifold_before }, { gas_input_rated }] = [data, equipment];
    if (lacks === 'pressure') data.pressure_manifold_before = null;
    else equipment.gas_input_rated = '';
    time(38);
    expect(clock).toMatchObject({ missing: lacks, target: undefined, canSubmit: false });
    Object.assign(data, { pressure_manifold_before });
    Object.assign(equipment, { gas_input_rated });
    clock.open();
    expect(clock.missing).toBeNull();
    expect(clock.target).toBeCloseTo(3.5371, 4);
  },
);

it('what was clocked follows a fuel that is corrected on another page', () => {
  const { clock, time, equipment, data } = open();
  time(36);
  // This input differs from the clocked one, yet reopening leaves it alone as long as nothing it
  // depends on has changed. With the new fuel and heat content it is replaced: 100 ft³ per hour ×
  // 2,500 = 250,000.
  Object.assign(data, { gas_input: 99_000 });
  clock.open();
  expect(data.gas_input).toBe(99_000);
  Object.assign(equipment, { fuel_type: 'Propane', gas_heat_content: 2500 });
  clock.open();
  expect([data.gas_input, data.gas_input_before]).toEqual([250_000, 250_000]);
});

// The figures fit a loss of 4 % per 1,000 ft, so at 5,280 ft any input from 80,000 × 0.7888 =
// 63,104 up to 80,000 at 3.5 inH2O is accepted, and the target is 3.5. Outside that range the
// nearer end counts: 65 s gives 58,154 and 3.5 × (63,104 / 58,154)² = 4.121, while 44 s gives
// 85,909 and is measured against 80,000.
it.each([
  // [elevation in ft, s for 1 ft³, pressure before, target, verdict] for a plate of 80,000 Btu/h
  [0, 59, 3.5, 5.457, 'upsize'],
  [5_280, 59, 3.5, 3.5, null],
  [5_280, 48, 3.5, 3.5, null],
  [5_280, 54, 4, 3.5, null],
  [5_280, 65, 3.5, 4.121, 'upsize'],
  [5_280, 44, 3.5, 3.035, 'downsize'],
] as const)('thin air needs less gas: %d ft, %d s at %d inH2O', (elevation, seconds, pressure, target, verdict) => {
  const { engine, clock, time, data } = open({ gas_input_rated: '80000' });
  Object.assign(engine.data, { elevation });
  data.pressure_manifold_before = pressure;
  time(seconds);
  expect(clock.target).toBeCloseTo(target, 3);
  expect([clock.verdict, clock.canSubmit]).toEqual([verdict, verdict === null]);
});

it('an elevation that comes after the clocking counts when the page is opened again', () => {
  const { engine, clock, time, data } = open({ gas_input_rated: '80000' });
  data.pressure_manifold_before_captured = true;
  time(59);
  expect(clock.verdict).toBe('upsize');
  // The 59 s timing gives 64,068 Btu/h, too little at sea level but enough at this elevation, so
  // reopening has to judge it again without a new timing.
  engine.data.elevation = 5_280;
  clock.open();
  expect([clock.verdict, clock.target]).toEqual([null, 3.5]);
});

it('a timing is not taken for that of another dial, which came with other units', () => {
  const { engine, clock, time, equipment, data } = open();
  time(38);
  engine.globalVars.units.gas_meter_dial_units = 'm';
  clock.open();
  equipment.gas_heat_content = 1050;
  clock.recalculate();
  // Opening swaps the dial for a metric one, but the 38 s were timed on 1 ft³. Applied to 0.02 m³
  // they would give about 70,258, so the old input has to stay.
  expect([equipment.dial, data.gas_input]).toEqual(['0.01x2m', 99_474]);
});
