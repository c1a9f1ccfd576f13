/*
 * Checks what a report prints of a saved test's electrical readings, with one table of cases for
 * `powerFactorOf` and one for `electricalTexts`. Undefined or null stands for what is not printed
 * at all, strokes for a single leg without a reading.
 */
import { expect, it } from 'vitest';
import type { Data } from '../engine/state/families';
import { electricalTexts, powerFactorOf } from './electrical-texts';

// The first three values are the usual ones for their motor and are dropped. The fourth is usual,
// too, but stays because a power was entered beside it; 0.8 stays because it is not usual for an
// ECM.
it.each([
  ['ECM', { power_factor_ahu: 0.65 }, null],
  ['Three Phase', { power_factor_ahu: 0.82 }, null],
  [null, { power_factor_ahu: 0.95 }, null],
  ['ECM', { power_factor_ahu: 0.65, power_ahu: 400 }, 0.65],
  ['ECM', { power_factor_ahu: 0.8 }, 0.8],
])("a power factor that only comes with the fan's motor is none: %s, %o", (blower_motor_type, data, printed) => {
  expect(powerFactorOf({ data, blower_motor_type }, '_ahu')).toBe(printed);
});

const GROUND = { electrical_capture_type: 'Phase to Ground' };
const THREE = { phase: 'Three' };
const LEGS = {
  voltage_l1_ph_to_gnd: 121,
  voltage_l2_ph_to_gnd: 119,
  amperage_l1_ph_to_gnd: 7,
  amperage_l2_ph_to_gnd: 7.2,
};

it.each<[of: string, data: Data, wiring: object, volts?: string, amperes?: string]>([
  ['amperes alone', { amperage_l1: 7.5 }, {}, undefined, '7.5'],
  ['a compressor that stands still', { voltage_l1: 240, amperage_l1: 0 }, {}, '240.0', '0.0'],
  [
    'a dead leg',
    { voltage_l1: 240, voltage_l2: 0, voltage_l3: '120', amperage_l1: 7 },
    THREE,
    '240.0 / 0.0 / 120.0',
    '7.0 / -- / --',
  ],
  ['a leg to ground', { voltage_l1_ph_to_gnd: 121, voltage_l2_ph_to_gnd: 0 }, GROUND, '121.0 / 0.0'],
  ['what was measured before', { voltage_l1: 240, voltage_l1_ph_to_gnd: 121 }, GROUND, '121.0 / --'],
  [
    'what was measured since in the chosen way',
    { voltage_l1: 240, amperage_l1: 0, ...LEGS },
    GROUND,
    '121.0 / 119.0',
    '7.0 / 7.2',
  ],
  ['a compressor that has stopped since', { voltage_l1: 240, amperage_l1: 0, ...LEGS }, {}, '240.0', '0.0'],
  ['nothing', {}, THREE],
])('what was measured at the wires is printed as far as it is there: %s', (_of, data, wiring, volts, amperes) => {
  // Each row's wiring overrides a single-phase side of 240 V measured between phases, so `{}`
  // means just that.
  const test = { phase: 'Single', voltage_nominal: 240, electrical_capture_type: 'Phase to Phase', ...wiring, data };
  const { voltage, amperage } = electricalTexts(test, '', true);
  expect([voltage, amperage]).toEqual([volts, amperes]);
});
