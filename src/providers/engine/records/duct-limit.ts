import { isRecord } from '../../global-vars/records';
import { AIRFLOW_PER_KBTU, AIRFLOW_PER_TON, allowedLeakage } from '../calculations/duct-leakage';
import type { CalculationSide } from '../calculations/pass/calculation-side';
import { isEntered, isSet, type Loose } from '../calculations/presence';
import type { EngineState } from '../state/engine-state';
import type { Data, Targets } from '../state/families';
import type { Reading } from '../state/keys';
import { isTonnageAssumed } from '../state/assumed-tonnage';
import type { Title24 } from '../state/title24';
import { airflowResult, ductTestResult } from './title24-checks';

type Ducts = Partial<Title24['duct_test']>;

/** What the leakage is a share of, CFM: 0 or no number while it isn't known, nothing while nobody has chosen it. */
function basisOf(engine: EngineState, { duct_test_type: type, btu_per_hour }: Ducts, airflow: Reading) {
  if (type === 'airflow') return Number(airflow);
  if (type === 'cooling') return isTonnageAssumed(engine) ? 0 : AIRFLOW_PER_TON * Number(engine.tonnage_nominal);
  return type === 'heating' ? (AIRFLOW_PER_KBTU * Number(btu_per_hour)) / 1000 : undefined;
}

/** Percent */
export const STANDARD_RATE = 15;

export function setDuctLimit(engine: EngineState, ducts: Ducts, airflow: Reading = engine.data.airflow): void {
  const basis = basisOf(engine, ducts, airflow);
  const { leakage_rate: rate = STANDARD_RATE } = ducts;
  if (basis !== undefined) ducts.target_airflow = allowedLeakage(basis, Number(rate ?? 0));
}

/** Smoke that shows no leak lets ducts pass, whatever they may leak. */
export function setDuctVerdict(ducts: Ducts): void {
  const { tested_cfm: tested, target_airflow: allowed, pass_by_smoke } = ducts;
  if (isEntered(tested) && isEntered(allowed) && Number(allowed) > Number(tested)) ducts.pass_non_compliant = 'Pass';
  else if (isEntered(tested) && pass_by_smoke) ducts.pass_non_compliant = 'Pass by Smoke';
  else ducts.pass_non_compliant = isEntered(tested) && isEntered(allowed) ? 'Fail' : '--';
}

/** A duct test after a correction. A basis that nobody knows any more leaves it as it was. */
export function followDucts(
  engine: EngineState,
  ducts: Ducts | undefined,
  airflow: Reading = engine.data.airflow,
  output?: Loose,
): boolean {
  if (!ducts || !isSet(ducts.duct_test_type)) return false;
  if (isSet(output)) ducts.btu_per_hour = Number(output);
  if (!basisOf(engine, ducts, airflow)) return false;
  setDuctLimit(engine, ducts, airflow);
  setDuctVerdict(ducts);
  return true;
}

interface SavedTitle24 {
  tonnage_nominal?: Reading;
  capacity_nominal?: Reading;
  data?: Data;
  targets?: Targets;
  title24?: Pick<Title24, 'duct_test' | 'test_results'> | false;
}

/** What a saved test has measured stays; what the energy code allows its system follows. */
function followTest(engine: CalculationSide, test: SavedTitle24, output?: Loose): void {
  const { title24, data = {}, targets } = test;
  if (!title24) return;
  const results = (title24.test_results ??= {});
  if (followDucts(engine, title24.duct_test, data.airflow, output))
    results.duct_test_pass_non_compliant = ductTestResult({ title24 });

  const { tonnage_nominal } = engine;
  if (!targets || isTonnageAssumed(engine) || String(test.tonnage_nominal) === String(tonnage_nominal)) return;
  engine.runCalculations();
  Object.assign(test, { tonnage_nominal, capacity_nominal: engine.capacity_nominal });
  for (const key of ['airflow', 'airflow_ideal_low', 'airflow_ideal_high'] as const) targets[key] = engine.targets[key];
  results.airflow_pass_non_compliant = airflowResult(engine, data);
}

/**
 * The system's tonnage, its airflow or its furnace's output has been corrected: the limits of the energy code follow in
 * the test in hand, in the project and in its saved tests.
 */
export function limitDuctsBySystem(engine: CalculationSide, output?: Loose): void {
  const { globalVars, data, title24 } = engine;
  const project = globalVars.projectOf();
  const stored: Ducts | undefined = project?.title24_duct_test;
  if (!project || !(stored || globalVars.projectIsT24())) return;
  const isInHand = followDucts(engine, title24.duct_test, data.airflow, output);
  // Once the test is saved, an airflow that is measured now is another one.
  if (isInHand || stored?.duct_test_type !== 'airflow') followDucts(engine, stored, data.airflow, output);
  for (const { testInfo } of project.tests ?? []) if (isRecord(testInfo)) followTest(engine, testInfo, output);
  void globalVars.storeProjectStructure();
}
