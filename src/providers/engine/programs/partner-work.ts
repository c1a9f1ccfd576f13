import type { PartnerRecord } from '../../global-vars/fields/partner';
import type { ProjectRecord, StoredTest } from '../../global-vars/records';
import { testsOfUnit } from '../completion/required-readings';
import type { EngineState } from '../state/engine-state';
import { readingOf } from '../formulas/amounts';
import { ownKey } from '../state/known-reading';

/** The test before the work, and the one after it. */
export const partnerTest = (project: ProjectRecord, which: 'baseline' | 'tuned'): StoredTest | undefined =>
  testsOfUnit(project)[which === 'tuned' ? 1 : 0];

/** Puts the test that was saved last where the partner finds it; all others of the unit stay behind it. */
export function placePartnerTest(project: ProjectRecord, which: 'baseline' | 'tuned'): void {
  const { tests = [] } = project;
  const saved = tests.pop();
  if (!saved) return;
  const [first] = testsOfUnit(project);
  const place = first ? tests.indexOf(first) + (which === 'tuned' ? 1 : 0) : tests.length;
  tests.splice(place, 0, saved);
}

/** The partner firm's fields, each with the reading that fills it. */
const READINGS = [
  ['low_pressure', 'pressure_evaporator'],
  ['high_pressure', 'pressure_condenser'],
  ['suction_line_temperature', 'temperature_suction_line_condenser'],
  ['liquid_line_temperature', 'temperature_liquid_line'],
  ['return_temperature', 'temperature_entering_dry_bulb'],
  ['supply_temperature', 'temperature_leaving_dry_bulb'],
] as const;

/** How the system runs now, in the words of the partner's record: before its retrofit, or after it. */
export function partnerReadings(
  { data, circuit_number }: Pick<EngineState, 'data'> & Partial<Pick<EngineState, 'circuit_number'>>,
  when: 'before' | 'after',
): PartnerRecord {
  const prefix = when === 'before' ? 'baseline_' : '';
  const [entering, leaving] = [
    readingOf(data.temperature_entering_dry_bulb),
    readingOf(data.temperature_leaving_dry_bulb),
  ];
  const split = entering !== undefined && leaving !== undefined ? entering - leaving : null;
  return Object.fromEntries([
    ...READINGS.map(([field, key]) => [prefix + field, data[ownKey({ circuit_number }, key)]]),
    [`${prefix}temperature_split`, split],
  ]) as PartnerRecord;
}
