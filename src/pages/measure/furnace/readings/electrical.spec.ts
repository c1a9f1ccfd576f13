/*
 * Checks the path from a meter's reading through the routing to the text and buttons of a row.
 * hear() turns short texts into readings and passes them to the meter named first, shows() renders
 * a row as one string, and tap() presses one of its buttons. The engine and the routing are made
 * anew for each test, and the helpers read them at the time of the call.
 */
import { beforeEach, expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { MeterReading } from '../../../../providers/instruments/meters/clamp-meter/meter-reading';
import { ClampRouting, type Meter } from './clamp-routing';
import { ELECTRICAL_ROWS, electricalReading } from './electrical-rows';

const MODES: Record<string, [mode: number, unit: number]> = {
  V: [1, 0],
  mV: [1, 3],
  A: [2, 0],
  uA: [2, 6],
  uF: [5, 6],
  W: [9, 0],
  Hz: [3, 0],
};

/** Such as "52.0 mV AC", or "480 W 120 V 5 A". */
function reading(text: string): Parameters<ClampRouting['dezoradActive550']>[0] {
  // "480 W 120 V 5 A" leaves 120, V, 5, A in `more`, so the voltage is at 0 and the current at 2.
  // The main value stays text, as on a display, which is why "0.0" would count as a reading and a
  // number 0 may not.
  const [true_value, unit, ...more] = text.split(' ');
  const [mode, unit_base_adjustment] = MODES[unit];
  const sub = (value?: string) => (value ? ({ value: Number(value) } as MeterReading['sub1']) : null);
  return {
    mode,
    unit_base_adjustment,
    true_value,
    ac_dc: more[0] === 'DC' ? 0 : 1,
    base_value: true_value === 'OL' ? 'OL' : Number(true_value),
    sub1: mode === 9 ? sub(more[0]) : null,
    sub2: mode === 9 ? sub(more[2]) : null,
  };
}

let { engine } = createEngine();
let clamps = new ClampRouting();
beforeEach(() => {
  // The parentheses are needed: a statement that begins with a brace would be read as a block.
  ({ engine } = createEngine());
  clamps = new ClampRouting();
});

const connect = (...meters: Meter[]) => meters.forEach((meter) => (clamps.present[meter] = true));
const hear = (...heard: string[]) => {
  for (const one of heard) {
    const [meter, ...text] = one.split(' ');
    if (meter === '510') clamps.dezoradActive(reading(text.join(' ')));
    else clamps.dezoradActive550(reading(text.join(' ')));
  }
};
const row = (label: string) => ELECTRICAL_ROWS.find((one) => one.label.startsWith(label))!;
/** What a row shows: the value and whose it is, or "entry"; then its buttons. */
const shows = (label: string) => {
  const { value, source, isTyped, buttons } = electricalReading(row(label), engine, clamps);
  const shown = isTyped ? 'entry' : `${engine.prettifyData(value, row(label).shownAs)} ${source}`;
  return [shown, ...buttons.map(({ text }) => text)].join(', ');
};
/**
 * Works the row out afresh, so the button fits the present state; a button that isn't offered
 * makes the test fail here.
 */
const tap = (label: string, text: string) =>
  electricalReading(row(label), engine, clamps)
    .buttons.find((button) => button.text === text)!
    .act();

// The power factors follow from the texts: 480 / (120 × 5) = 0.8, while 700 / 600 is above 1 and
// -480 / 600 below 0, so both give none. For 0 W at 0 A the division yields NaN, which fails both
// comparisons and gives none too.
it.each<[string, string[], Record<string, string>]>([
  [
    'alternating volts of both: the iDVM550 goes before',
    ['510 119.0 V AC', '550 120.0 V AC', '510 118.0 V AC'],
    { Incoming: '120.0 iDVM550, Capture', Polarity: '120.0 iDVM550, Capture' },
  ],
  [
    'direct millivolts of both, until the iDVM550 measures something else',
    ['550 24.5 mV DC', '510 25.5 mV DC', '550 5.0 uF AC', '510 25.5 mV DC'],
    { Thermocouple: '25.5 iDVM510, Capture', 'Indoor Fan MFD': '5.00 iDVM550, Capture' },
  ],
  [
    'power, which brings voltage and current along',
    ['510 5.2 A AC', '550 480 W 120 V 5 A', '510 4.9 A AC'],
    {
      Polarity: '120.0 iDVM550, Capture',
      'Indoor Fan Amps': '5.0 iDVM550, Capture',
      'Indoor Fan PF': '0.8 iDVM550, Capture',
      'Indoor Fan Watts': '480.0 iDVM550, Capture',
    },
  ],
  [
    'more power than voltage and current allow',
    ['550 700 W 120 V 5 A'],
    { 'Indoor Fan PF': '-- iDVM550', 'Indoor Fan Watts': '700.0 iDVM550, Capture' },
  ],
  [
    'a clamp the wrong way round',
    ['550 -480 W 120 V 5 A'],
    { 'Indoor Fan PF': '-- iDVM550', 'Indoor Fan Watts': '480.0 iDVM550, Capture' },
  ],
  [
    'a power of zero, which is a reading',
    ['550 0 W 120 V 0 A'],
    {
      'Indoor Fan Watts': '0.0 iDVM550, Capture',
      'Combustion Blower Amps': '0.0 iDVM550',
      'Indoor Fan Amps': '-- iDVM550',
    },
  ],
  [
    'power, then capacitance: what came with the power is gone',
    ['550 480 W 120 V 5 A', '550 7.5 uF AC'],
    { Incoming: '-- iDVM550', 'Indoor Fan Watts': '-- iDVM550', 'Combustion Blower MFD': '7.50 iDVM550, Capture' },
  ],
  ['something that no row shows', ['510 3.1 uA DC', '510 60.0 Hz AC'], { 'Flame Rod': '-- iDVM510' }],
  ['a reading over its range', ['510 OL uA DC'], { 'Flame Rod': '-- iDVM510, Capture' }],
])('two meters: %s', (_case, heard, expected) => {
  // Both are present from the start, so a row without a value shows "--" and the awaited meter
  // instead of "entry".
  connect(510, 550);
  hear(...heard);
  expect(Object.fromEntries(Object.keys(expected).map((label) => [label, shows(label)]))).toEqual(expected);
});

it('a clamp on the iDVM510 gives a current once its factor is told', () => {
  connect(510);
  hear('510 52.0 mV AC');
  expect(shows('Indoor Fan Amps')).toBe('-- iDVM510, 1 mV/A, 10 mV/A');
  tap('Indoor Fan Amps', '10 mV/A');
  // The choice of a factor doesn't convert what was heard before, so the reading is repeated: 52.0
  // / 10 = 5.2 A.
  hear('510 52.0 mV AC');
  expect(shows('Combustion Blower Amps')).toBe('5.2 iDVM510, Capture, 1 mV/A, 10 mV/A');
  // The second tap on the same factor withdraws it, and the next reading sets the current to null.
  tap('Combustion Blower Amps', '10 mV/A');
  hear('510 52.0 mV AC');
  expect(shows('Indoor Fan Amps')).toBe('-- iDVM510, 1 mV/A, 10 mV/A');
});

it('what is captured stays when its meter is gone, until it is given free', () => {
  connect(510, 550);
  engine.data_heating.thermocouple = 20;
  // The 20 is stored without a source, so the wait for a meter hides it.
  expect(shows('Thermocouple')).toBe('-- iDVM550');
  hear('510 24.5 mV DC');
  tap('Thermocouple', 'Capture');
  // The live value moves on to 30.0 while the row keeps the captured 24.5.
  hear('510 30.0 mV DC');
  clamps.dezoradInactive(510);
  // Flame Rod can be typed again, as the iDVM510 is the one meter it accepts.
  expect([shows('Thermocouple'), shows('Flame Rod')]).toEqual(['24.5 iDVM510, Clear', 'entry']);
  tap('Thermocouple', 'Clear');
  // The iDVM550 is still connected, so the cleared row waits for it; typing returns once that is
  // gone too.
  expect(shows('Thermocouple')).toBe('-- iDVM550');
  clamps.dezoradInactive(550);
  expect(shows('Thermocouple')).toBe('entry');
});
