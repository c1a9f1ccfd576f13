import { hasReading, isSet, type Loose } from '../../calculations/presence';
import { activeEquipment, activeProject } from '../../targets/system-under-test';
import type { Title24 } from '../title24';
import { isFields, within, type Fields } from './program-copies';
import type { RecordsSide } from './records-side';

export type SystemFact = keyof Title24['system_information'];

const SYSTEM_FACTS = [
  'furnace_or_heat_pump',
  'furnace_new_or_existing',
  'condenser_new_or_existing',
  'coil_new_or_existing',
  'ducts_new_or_existing',
  'furnace_efficiency',
  'furnace_input',
  'furnace_output',
  'pspp_hspp',
  'airflow_type',
  'no_cooling_system_present',
  'asbestos',
  'less_than_40_feet_unconditioned',
  'new_but_non_accessible',
] as const satisfies readonly SystemFact[];

const DUCT_TEST = [
  'source',
  'location',
  'r_value',
  'duct_test_type',
  'btu_per_hour',
  'target_airflow',
  'leakage_rate',
  'manual_override',
  'tested_pressure_differential',
  'tested_cfm',
  'pass_non_compliant',
  'pass_by_smoke',
];

const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});

/** After a restart, and after a saved test, the engine has none. */
const holdsDuctTest = ({ title24: { duct_test } }: RecordsSide): boolean =>
  isSet(duct_test.duct_test_type) || isSet(duct_test.tested_cfm);

/**
 * Pages that edit Title 24 facts call this when they open: it fills in what the project already knows and the engine
 * does not. What the system's own form says goes before. A duct test comes whole or not at all, so that two never mix.
 */
export function loadTitle24(engine: RecordsSide): void {
  const project = activeProject(engine.globalVars);
  if (!project) return;
  const stored = fieldsOf(project['title24_system_information']);
  const form = fieldsOf(fieldsOf(activeEquipment(engine.globalVars)?.['title24'])['system_information']);
  const facts = engine.title24.system_information;
  for (const fact of SYSTEM_FACTS)
    if (isSet(stored[fact]) && !isSet(facts[fact]) && !hasReading(form[fact] as Loose))
      facts[fact] = stored[fact] as Loose;

  if (holdsDuctTest(engine)) return;
  const test = fieldsOf(project['title24_duct_test']);
  for (const field of DUCT_TEST)
    if (test[field] !== undefined) Object.assign(engine.title24.duct_test, { [field]: test[field] });
}

/**
 * Writes the Title 24 facts into the active project. Only the one just changed may empty what is stored there; a duct
 * test is written only while the engine holds one.
 */
export function saveTitle24(engine: RecordsSide, changed?: SystemFact): void {
  const project = activeProject(engine.globalVars);
  if (!project) return;
  const stored = within(project, 'title24_system_information');
  const test = within(project, 'title24_duct_test');
  const { system_information: facts, duct_test } = engine.title24;
  for (const fact of SYSTEM_FACTS) if (fact === changed || isSet(facts[fact])) stored[fact] = facts[fact];
  if (holdsDuctTest(engine)) for (const field of DUCT_TEST) test[field] = (duct_test as Fields)[field];
  void engine.globalVars.storeProjectStructure();
}
