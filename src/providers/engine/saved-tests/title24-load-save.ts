import { isRecord } from '../../global-vars/records';
import { isSet, type Loose } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import { initialTitle24, type Title24 } from '../state/title24';
import { DUCT_TEST_FIELDS, partOf, type Fields } from './program-copies';

export type SystemFact = keyof Title24['system_information'];

const SYSTEM_FACTS = Object.keys(initialTitle24().system_information) as SystemFact[];
/** How the airflow of a test was measured; all else is said of the system, in whose form it stands as well. */
const OF_TEST: readonly SystemFact[] = ['pspp_hspp', 'airflow_type'];
const DUCT_TEST = ['source', 'tested_pressure_differential', ...DUCT_TEST_FIELDS];

const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {});

/** Whether the engine holds a duct test. After a restart, and after a saved test, it has none. */
const holdsDuctTest = ({ title24: { duct_test } }: EngineState): boolean =>
  isSet(duct_test.duct_test_type) || isSet(duct_test.tested_cfm);

/**
 * Pages that edit Title 24 facts call this when they open: it takes what the system's own form says, and fills in what
 * only the project knows. A duct test comes whole or not at all, so that two never mix.
 */
export function loadTitle24(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  const stored = fieldsOf(project.title24_system_information);
  const form = fieldsOf(fieldsOf(engine.globalVars.equipmentOf()?.title24)['system_information']);
  const facts = engine.title24.system_information;
  for (const fact of SYSTEM_FACTS)
    if (form[fact] !== undefined && !OF_TEST.includes(fact)) facts[fact] = form[fact] as Loose;
    else if (isSet(stored[fact]) && !isSet(facts[fact])) facts[fact] = stored[fact] as Loose;

  if (holdsDuctTest(engine)) return;
  const test = fieldsOf(project.title24_duct_test);
  // A field that was emptied for the next unit begins with its usual value.
  const unset: Fields = initialTitle24().duct_test;
  for (const field of DUCT_TEST)
    if (test[field] !== undefined) Object.assign(engine.title24.duct_test, { [field]: test[field] ?? unset[field] });
}

/**
 * Writes the Title 24 facts into the active project. Only the one just changed may empty what is stored there; a duct
 * test is written only while the engine holds one.
 */
export function saveTitle24(engine: EngineState, changed?: SystemFact): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  const stored = partOf(project, 'title24_system_information');
  const test = partOf(project, 'title24_duct_test');
  const { system_information: facts, duct_test } = engine.title24;
  for (const fact of SYSTEM_FACTS) if (fact === changed || isSet(facts[fact])) stored[fact] = facts[fact];
  if (holdsDuctTest(engine)) for (const field of DUCT_TEST) test[field] = (duct_test as Fields)[field];
  if (changed && !OF_TEST.includes(changed)) {
    const system = engine.globalVars.equipmentOf();
    if (system) partOf(partOf(system, 'title24'), 'system_information')[changed] = facts[changed];
  }
  void engine.globalVars.storeProjectStructure();
}
