import type { TestMode } from '../../global-vars/records';
import { isEntered } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import { hasReadings } from '../state/capture';
import type { AnalysisItem, DiagnosticEntry, Diagnostics, SingleFinding } from '../state/families';
import type { DataKey, SystemFault } from '../state/keys';
import { isMeteredOutdoors } from '../state/system-type';
import { isAirflowJudged } from '../targets/judged';
import { betterSide } from '../targets/wider-bands';
import { shownVerdict } from './compare-targets';
import { lacksOnlyHumidity } from './fault-checks';
import { isListed, SHOWS } from './fault-list';
import { sideOfSoundSplit } from './sound-coil';
import { getDiagnosticsTitle, getSingleAdditionalDiagnosticsTitle, getSingleDiagnosticsTitle } from './titles';

/** Conditions under which the other readings say little, rather than faults. */
const CAUTIONS: readonly SystemFault[] = ['stability', 'liquid_line_below_ambient', 'low_evaporator_load'];

const byScore = (one: { score: number }, other: { score: number }): number => other.score - one.score;

const itemOf = ({ system_wide }: Diagnostics, type: SystemFault): AnalysisItem => ({
  title: getDiagnosticsTitle(type) ?? type,
  score: system_wide[type] ?? 0,
  type,
  format: CAUTIONS.includes(type) ? 1 : 0,
});

/** The faults that the readings point to, as far as they go, the gravest first. */
export function suspectedFaults(engine: EngineState): AnalysisItem[] {
  const { diagnostics } = engine;
  const { system_wide, multi_point_analysis_cleared: cleared = [] } = diagnostics;
  // Unless a measured airflow decides, too much air looks like a leaking return duct. The technician is to look at the
  // duct first, unless it is a mini-split: too much air is listed once that has been dismissed.
  const isSecondGuess = (fault: SystemFault) =>
    fault === 'high_airflow' &&
    !isMeteredOutdoors(engine) &&
    !isAirflowJudged(engine) &&
    !cleared.includes('return_duct_leakage_suspected');
  // The estimate follows from the split, which differs from one sound system to the next.
  const isRight = (quantity: DataKey) => diagnostics[quantity]?.target_ref === 0;
  const isOfEstimate = (fault: SystemFault) =>
    fault === 'airflow_measured_vs_estimated_high' &&
    isRight('airflow') &&
    (isRight('temperature_split') || sideOfSoundSplit(engine) === 0);
  const isHidden = (fault: SystemFault) => isSecondGuess(fault) || isOfEstimate(fault) || cleared.includes(fault);
  return (Object.keys(system_wide) as SystemFault[])
    .filter((fault) => isListed(system_wide, fault) && !isHidden(fault))
    .map((fault) => itemOf(diagnostics, fault))
    .sort(byScore);
}

/** What is too hot is so in any air. */
const WITHOUT_HUMIDITY: readonly string[] = ['dirty_condenser', 'temperature_discharge_line_temp'];

function systemFaults(engine: EngineState, hasFailed: boolean): AnalysisItem[] {
  const { diagnostics } = engine;
  const { system_wide, stability_override } = diagnostics;
  const doubts = (['key_factors', 'stability'] as const).filter((doubt) => system_wide[doubt]);
  const isSteady = !system_wide.stability || Boolean(stability_override);
  if (hasFailed || (!system_wide.key_factors && isSteady)) return suspectedFaults(engine);
  const certain = isSteady && lacksOnlyHumidity(engine) ? suspectedFaults(engine) : [];
  return [
    ...certain.filter(({ type }) => WITHOUT_HUMIDITY.includes(type)),
    ...doubts.map((doubt) => itemOf(diagnostics, doubt)).sort(byScore),
  ];
}

/**
 * Lists the fault that the guided charge asks the technician to look after, though it has too few votes: both are to
 * say the same of a system.
 */
export function listFault({ diagnostics }: EngineState, fault: SystemFault | undefined): void {
  const { system_wide, multi_point_analysis: faults, multi_point_analysis_cleared: cleared } = diagnostics;
  if (!fault || !faults || system_wide.key_factors || system_wide.stability || cleared?.includes(fault)) return;
  if (faults.some(({ type }) => type === fault)) return;
  faults.push({ ...itemOf(diagnostics, fault), score: SHOWS });
  faults.sort(byScore);
}

const GAUGE_FINDINGS = ['pressure_condenser', 'pressure_evaporator', 'compression_ratio', 'superheat', 'subcooling'];
const HEATING_FINDINGS = ['cop', 'temperature_vapor_line'];
const COOLING_FINDINGS = ['efficiency', 'efficiency_seasonal', 'temperature_discharge_line'];

/** Quantities that a test mode does not measure or that mean nothing in it. */
const NOT_IN_MODE: Partial<Record<TestMode, readonly string[]>> = {
  efficiency: HEATING_FINDINGS,
  'Heat Pump': COOLING_FINDINGS,
  'nist-efficiency': [...GAUGE_FINDINGS, ...HEATING_FINDINGS],
  'nist-efficiency-hp': [...GAUGE_FINDINGS, ...HEATING_FINDINGS, ...COOLING_FINDINGS],
};

function singleFindings(engine: EngineState): SingleFinding[] {
  const { mode, data, diagnostics } = engine;
  const { stability, key_factors } = diagnostics.system_wide;
  if (stability) return [{ title: 'System Not Stable', type: 'stability', score: 0 }];
  if (key_factors) return [{ title: 'Key Measurements Missing', type: 'key_factors', score: 0 }];

  const skipped = new Set(NOT_IN_MODE[mode]);
  if (isEntered(data.airflow_estimated)) skipped.add('airflow');
  const findings: SingleFinding[] = [];
  const add = (type: string, entry: DiagnosticEntry | undefined, title: string | undefined) => {
    if (entry && title) findings.push({ title, type, score: entry.score });
  };

  for (const type of Object.keys(diagnostics) as DataKey[]) {
    if (skipped.has(type) || data[type] === undefined || data[type] === null) continue;
    const verdict = shownVerdict(engine, type) ?? 0;
    if (verdict && verdict !== betterSide(engine, type))
      add(type, diagnostics[type], getSingleDiagnosticsTitle(type, verdict));
  }
  for (const [type, entry] of Object.entries(diagnostics.minor_additional))
    if (entry?.target_ref) add(type, entry, getSingleAdditionalDiagnosticsTitle(type, entry.target_ref));
  return findings.sort(byScore);
}

/**
 * Lists the faults that several readings point to and the findings on single quantities, the gravest first. Before the
 * first reading there are no lists, since nothing can be said yet. A failure shows in a few readings, whatever is missing,
 * and though they still move.
 */
export function rankFaults(engine: EngineState, hasFailed = false): void {
  const { diagnostics } = engine;
  if (!hasReadings(engine)) {
    delete diagnostics.multi_point_analysis;
    delete diagnostics.single_point_analysis;
    return;
  }
  diagnostics.multi_point_analysis = systemFaults(engine, hasFailed);
  diagnostics.single_point_analysis = singleFindings(engine);
}
