/*
 * Pins down the small rules behind the partner's retrofit: the starting charge, the airflow
 * classes, the order of the steps, the choice of the saved tests, the names of the readings and
 * the list of controls. The tests call the functions directly with literal values and need neither
 * a page nor an engine.
 */
import { expect, it, vi } from 'vitest';
import { airflowClass } from './airflow-class';
import { startingCharge } from './recovery';
import { partnerReadings, partnerTest } from '../../../providers/engine/programs/partner-work';
import { CONTROLS } from './controls';
import { stepFrom, type Section } from './steps';

// The lower charge times 0.8, to one decimal: 10 and 8.5 give 6.8. A recovered '0' is passed over
// when the nameplate is known, so '10' and '0' give 8.0, while a nameplate of '0' does count. The
// number 0 is no charge at all, hence '--'.
it.each([
  [10, 8.5, '6.8'],
  ['12', undefined, '9.6'],
  [undefined, '7', '5.6'],
  ['15', '15', '12.0'],
  // Ten pounds and five ounces: the product lies exactly on the half.
  ['10.3125', '', '8.3'],
  // These lie a hair beside it.
  [5.0625, undefined, '4.0'],
  [6.1875, undefined, '5.0'],
  ['0', undefined, '0.0'],
  ['0', '8', '0.0'],
  ['10', '0', '8.0'],
  [undefined, '0', '0.0'],
  [0, 0, '--'],
  ['.', '', '--'],
])('a nameplate charge of %s and a recovered one of %s begin with %s', (nameplate, recovered, expected) => {
  expect(startingCharge(nameplate, recovered)).toBe(expected);
});

it('an airflow is normal up to both ends of its reach', () => {
  vi.spyOn(console, 'log').mockReturnValue();
  // The limits are 1200 - 120 = 1080 and 1200 + 120 = 1320. Both still belong to class 2, and one
  // unit beyond them gives 1 or 3.
  expect([1079, 1080, 1320, 1321].map((airflow) => airflowClass(airflow, 1200, 120, 120))).toEqual([1, 2, 2, 3]);
  expect(airflowClass('', 1200, 120, 120)).toBe(0);
});

/**
 * Follows the links recursively until stepFrom finds no further step. A loop in the step table
 * would keep this from ending.
 */
function walk(from: Section, way: 'next' | 'last', needsRetrofit: boolean): Section[] {
  const to = stepFrom(from, way, needsRetrofit);
  return to ? [from, ...walk(to, way, needsRetrofit)] : [from];
}

it('the steps lead forth and back the same way, past the retrofit where none is needed', () => {
  const short: Section[] = ['baseline_airflow', 'recover', 'leak_check', 'evacuate', 'label'];
  // The two retrofit steps belong after 'recover'. Without a retrofit, stepFrom goes from there
  // over 'controls' and 'driers_seals' to 'leak_check'.
  const whole: Section[] = [...short.slice(0, 2), 'controls', 'driers_seals', ...short.slice(2)];
  expect(walk('baseline_airflow', 'next', false)).toEqual(short);
  expect(walk('label', 'last', false)).toEqual(short.toReversed());
  expect(walk('baseline_airflow', 'next', true)).toEqual(whole);
  expect(walk('label', 'last', true)).toEqual(whole.toReversed());
});

it('a duct screening is taken for neither the baseline nor the tuned test', () => {
  // Each id is the position in the list, so the expected '2' shows that the duct test at 1 was
  // passed over.
  const tests = ['A/C System Snapshot', 'Return Duct Leakage Test', 'A/C System Snapshot'].map((type, at) => ({
    type,
    test_id: String(at),
  }));
  expect([partnerTest({ tests }, 'baseline')?.test_id, partnerTest({ tests }, 'tuned')?.test_id]).toEqual(['0', '2']);
  expect(partnerTest({ tests: tests.slice(0, 2) }, 'tuned')).toBeUndefined();
  expect(partnerTest({}, 'baseline')).toBeUndefined();
});

it.each([
  ['before', 'baseline_'],
  ['after', ''],
] as const)('each reading from %s the retrofit has a field of its own', (when, prefix) => {
  const data = {
    pressure_evaporator: 121,
    pressure_condenser: 322,
    temperature_suction_line_condenser: 53,
    temperature_liquid_line: 94,
    temperature_entering_dry_bulb: 75,
    temperature_leaving_dry_bulb: 57,
  };
  // The split is not among the data: it is the entering 75 less the leaving 57, thus 18.
  expect(partnerReadings({ data }, when)).toEqual({
    [`${prefix}low_pressure`]: 121,
    [`${prefix}high_pressure`]: 322,
    [`${prefix}suction_line_temperature`]: 53,
    [`${prefix}liquid_line_temperature`]: 94,
    [`${prefix}return_temperature`]: 75,
    [`${prefix}supply_temperature`]: 57,
    [`${prefix}temperature_split`]: 18,
  });
});

it('each control is ticked under its own name', () => {
  // Replaces character by character: 'Hot-Gas Bypass' becomes 'hot_gas_bypass'.
  const name = (label: string) => label.toLowerCase().replaceAll(/[^a-z]/g, '_');
  expect(CONTROLS.map(({ field }) => field)).toEqual(CONTROLS.map(({ label }) => name(label)));
  expect(CONTROLS).toHaveLength(8);
});
