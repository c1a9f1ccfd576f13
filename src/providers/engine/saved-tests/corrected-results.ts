import { allFields } from '../../global-vars/records';
import { OF_AIRFLOW } from '../pass/air-side';
import { setEfficiency } from '../pass/efficiency';
import { designAirflow } from '../formulas/estimated-airflow';
import { isEntered } from '../formulas/presence';
import { runDiagnostics } from '../diagnostics/run-diagnostics';
import type { EngineState } from '../state/engine-state';
import { targetsToJudge } from '../targets/wider-bands';
import type { Data, Diagnostics, Targets } from '../state/families';
import type { DataKey, Reading } from '../state/keys';
import { jsonCopy } from '../../global-vars/copies';
import { normalizedEfficiency } from './test-info';

/** What a saved test has worked out, beside its readings. */
export interface TestResults {
  data?: Data;
  targets?: Targets;
  diagnostics?: Diagnostics;
  efficiency?: Reading;
  system_efficiency_normalized?: number;
}

const OF_ESTIMATE = ['airflow_estimated', 'airflow_estimated_actual'] as const;
const OF_CAPACITY = ['efficiency', 'efficiency_seasonal', 'cop', 'hspf'] as const;

/** An estimated airflow grows with the system. Without a measured one, so does all that was worked out from it. */
function followEstimate(engine: EngineState, data: Data, growth: number): void {
  const isMeasured = isEntered(data.airflow);
  if (!(growth > 0) || Number(data.airflow_estimated) === Number(engine.airflow_rated)) return;
  const change = (keys: readonly DataKey[], factor: number) => {
    for (const key of keys) if (isEntered(data[key])) Object.assign(data, { [key]: Number(data[key]) * factor });
  };
  change(OF_ESTIMATE, growth);
  if (isMeasured) return;
  change(OF_AIRFLOW, growth);
  change(['power_fan_draw_ahu'], 1 / growth);
  Object.assign(engine.data, data);
  setEfficiency(engine);
  // Also what had no value: a wrong size may have been chosen in between, for which there is none.
  if (isEntered(data.power_total)) for (const key of OF_CAPACITY) Object.assign(data, { [key]: engine.data[key] });
}

const OF_JUDGEMENT = ['metering_device', 'phase', 'phase_ahu'] as const;

/**
 * Finds the faults anew that were found with another tonnage or other targets. The verdict on stability stays: nobody can
 * tell later whether the system ran steadily.
 */
export function judgeAnew(engine: EngineState, test: TestResults): void {
  const { data, diagnostics, targets } = test;
  if (!data || !diagnostics?.system_wide) return;
  const fields = [...OF_JUDGEMENT, 'diagnostics', 'targets', 'canRunStability', 'stable'] as const;
  const present = Object.fromEntries(fields.map((field) => [field, engine[field]]));
  const ofTest = Object.fromEntries(OF_JUDGEMENT.map((field) => [field, allFields(test)[field] ?? engine[field]]));
  const canRunStability = Boolean(diagnostics.system_wide.stability);
  const judged = targets && targetsToJudge(engine, targets);
  Object.assign(engine, jsonCopy({ diagnostics, targets: judged }), ofTest, { canRunStability, stable: {} });
  const { airflow_estimated } = engine.data;
  Object.assign(engine.data, data);
  // The design airflow takes the place of a doubtful estimate only once that has been judged.
  if (isEntered(data.airflow) && Number(data.airflow_estimated) === designAirflow(engine))
    Object.assign(engine.data, { airflow_estimated });
  try {
    runDiagnostics(engine);
    test.diagnostics = jsonCopy(engine.diagnostics);
  } finally {
    Object.assign(engine, present);
  }
}

/**
 * Corrects the results of a test whose system is `growth` times as large as it was taken for. To be called while the
 * engine holds copies of the test's readings, and its new targets.
 */
export function followSize(engine: EngineState, test: TestResults, growth: number): void {
  const { data } = test;
  if (!data) return;
  followEstimate(engine, data, growth);
  judgeAnew(engine, test);
  if ('efficiency' in test) test.efficiency = data.efficiency;
  if ('system_efficiency_normalized' in test) test.system_efficiency_normalized = normalizedEfficiency(test);
}
