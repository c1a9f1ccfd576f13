import { designAirflow } from '../formulas/estimated-airflow';
import { noFaults } from '../state/cooling-defaults';
import type { EngineState } from '../state/engine-state';
import type { Diagnostics, FaultCounters } from '../state/families';
import { SYSTEM_FAULTS, type DataKey, type SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { isHeatPumpHeating, isNonInvasive } from '../state/mode-and-device';
import { isMeteredOutdoors } from '../state/system-type';
import { isAirflowJudged } from '../targets/judged';
import { judgeColdBox } from './cold-boxes';
import { compareTargets } from './compare-targets';
import { dropContradicted } from './contradictions';
import { hasChangedSplit, replaceDoubtfulEstimate } from './doubtful-estimate';
import { listedFailure } from './failed-system';
import { FAULT_CHECKS, isExpansionValve, lacksReadings } from './fault-checks';
import { show } from './fault-list';
import { rankFaults } from './rank-faults';
import { COMMON_VOTES, EXPANSION_VALVE_VOTES, OTHER_DEVICE_VOTES, type Effect, type VoteRow } from './votes';

const NO_FAULTS = noFaults();

export function resetSystemWideDiagnostics({ diagnostics }: EngineState): void {
  diagnostics.system_wide = { ...NO_FAULTS };
}

/** Judges every value that the engine holds. */
function judgeReadings(engine: EngineState): void {
  const { data, diagnostics, targets } = engine;
  for (const quantity of Object.keys(data) as DataKey[])
    diagnostics[quantity] = compareTargets(engine, knownReading(engine, quantity), quantity);

  const { superheat } = targets;
  diagnostics.minor_additional.superheat_target_fixed_md = {
    type: 'superheat_target_fixed_md',
    target_ref: typeof superheat === 'number' && superheat <= 5 ? -1 : undefined,
    score: 0,
  };
}

function checkSingleConditions(engine: EngineState): void {
  const faults = engine.diagnostics.system_wide;
  for (const [fault, check] of Object.entries(FAULT_CHECKS)) faults[fault as SystemFault] = check(engine);
}

/** How many votes a restriction needs before further readings may confirm it. */
const RESTRICTION_SHOWS = 4;

function apply(faults: FaultCounters, { clears = [], votes = [], confirmsRestriction }: Effect): void {
  const vote = (fault: SystemFault) => (faults[fault] = (faults[fault] ?? 0) + 1);
  for (const fault of clears) faults[fault] = 0;
  votes.forEach(vote);
  if (confirmsRestriction && (faults.liquid_line_restriction ?? 0) >= RESTRICTION_SHOWS)
    vote('liquid_line_restriction');
}

function castVotes(diagnostics: Diagnostics, rows: readonly VoteRow[]): void {
  for (const { quantity, above, inside, below } of rows) {
    const verdict = diagnostics[quantity]?.target_ref;
    const effect = verdict === 1 ? above : verdict === 0 ? inside : verdict === -1 ? below : undefined;
    if (effect) apply(diagnostics.system_wide, effect);
  }
}

/**
 * A wrong piston shows in the pressures and in the charge at once; fewer than four votes mean something else. Below 0,
 * the readings that are judged next can't bring it back.
 */
function dropWeakPistonFault(faults: FaultCounters): void {
  if ((faults.oversized_or_missing_piston ?? 0) < 4) faults.oversized_or_missing_piston = -2;
}

/** What a cold box does not have, or what its readings cannot tell. */
const NOT_IN_REFRIGERATION: readonly SystemFault[] = [
  'high_airflow',
  'return_duct_leakage_suspected',
  'supply_air_probe_in_los',
  'sensible_capacity_low',
  'sensible_capacity_low_85',
  'airflow_measured_vs_estimated_high',
  'airflow_measured_vs_estimated_low',
  'reversing_valve_bypassing',
  'low_airflow_evaporator_frozen',
];

function dropFaultsOfOtherSystems(engine: EngineState): void {
  const { mode, diagnostics } = engine;
  if (mode === 'Refrigeration') for (const fault of NOT_IN_REFRIGERATION) diagnostics.system_wide[fault] = 0;
  // A mini-split has no ducts.
  if (isHeatPumpHeating(mode) || isMeteredOutdoors(engine)) diagnostics.system_wide.return_duct_leakage_suspected = 0;
}

/** Of two faults that exclude each other only the one with more votes remains; a tie speaks for neither. */
function keepStronger(faults: FaultCounters, one: SystemFault, other: SystemFault): void {
  const [votes, against] = [faults[one] ?? 0, faults[other] ?? 0];
  if (votes <= against) faults[one] = 0;
  if (against <= votes) faults[other] = 0;
}

function decideCharge({ system_wide: faults, superheat, subcooling }: Diagnostics): void {
  const { refrigerant_overcharge: over = 0, refrigerant_undercharge: under = 0 } = faults;
  if (over > 0 && under > 0) keepStronger(faults, 'refrigerant_overcharge', 'refrigerant_undercharge');
  if (superheat?.target_ref === 0 && subcooling?.target_ref === 0) {
    faults.refrigerant_overcharge = 0;
    faults.refrigerant_undercharge = 0;
  }
}

/** Whether the split and the suction pressure both speak for much air. */
const isLoaded = ({ mode, diagnostics: { airflow_estimated: estimate, pressure_evaporator: suction } }: EngineState) =>
  !isHeatPumpHeating(mode) && estimate?.target_ref === 1 && suction?.target_ref === 1;

/**
 * Lists too much air and warm air from a leaking return duct, where both readings speak for them and the split itself
 * isn't right.
 */
function suspectAirflow(engine: EngineState): void {
  if (!isLoaded(engine) || engine.diagnostics.temperature_split?.target_ref === 0) return;
  show(engine, 'high_airflow');
  show(engine, 'return_duct_leakage_suspected');
}

/** Where the airflow has been measured and can be judged, it alone decides on the faults of the airflow. */
function judgeAirflow(engine: EngineState): void {
  if (!isAirflowJudged(engine)) return;
  const { system_wide: faults, airflow } = engine.diagnostics;
  faults.return_duct_leakage_suspected = 0;
  if (airflow?.target_ref !== 1) faults.high_airflow = 0;
  else show(engine, 'high_airflow');
  if (airflow?.target_ref !== -1) faults.low_airflow = 0;
  else show(engine, 'low_airflow');
}

/** The design airflow in place of an estimate clears no suspicion: nobody measured it. */
const knownRows = (engine: EngineState): readonly VoteRow[] =>
  engine.data.airflow_estimated === designAirflow(engine)
    ? COMMON_VOTES.filter(({ quantity }) => quantity !== 'airflow_estimated')
    : COMMON_VOTES;

/** Findings that hold however the system runs, or that say why it can't be judged. */
const BESIDE_FAILURE: readonly SystemFault[] = [
  'stability',
  'key_factors',
  'voltage_imbalance_ahu',
  'voltage_imbalance_condenser',
  'power_factor_compressor_low',
];
/** A failure is certain, but the user can still dismiss it, to see what else there is. */
const FAILED = 4;

/**
 * Whether the readings don't prove the failure yet: hoses and probes may still be on their way to their places, and a
 * defrost turns the pressures round.
 */
function isTooEarly(engine: EngineState, failure: SystemFault): boolean {
  if (failure === 'refrigerant_undercharge' && lacksReadings(engine)) return true;
  const isPlain =
    failure === 'low_airflow_evaporator_frozen' ||
    (failure === 'compressor_bad_valves_open_bypass' && !isHeatPumpHeating(engine.mode));
  return Boolean(engine.diagnostics.system_wide.stability) && !isPlain;
}

/** While something has failed, the readings say nothing else of the system. */
function listFailure(engine: EngineState): boolean {
  const failure = listedFailure(engine);
  if (!failure || isTooEarly(engine, failure)) return false;
  const { system_wide: faults } = engine.diagnostics;
  for (const fault of SYSTEM_FAULTS) if (!BESIDE_FAILURE.includes(fault)) faults[fault] = 0;
  faults[failure] = FAILED;
  return true;
}

/**
 * Judges every reading and turns the verdicts into ranked faults. Each quantity outside its band votes for the faults
 * that it may come from; later steps withdraw what the whole picture rules out.
 */
export function runDiagnostics(engine: EngineState): void {
  const { diagnostics, mode, metering_device } = engine;
  judgeReadings(engine);
  resetSystemWideDiagnostics(engine);
  checkSingleConditions(engine);
  const faults = diagnostics.system_wide;
  if (!isNonInvasive(mode))
    castVotes(diagnostics, isExpansionValve(metering_device) ? EXPANSION_VALVE_VOTES : OTHER_DEVICE_VOTES);
  dropWeakPistonFault(faults);
  castVotes(diagnostics, knownRows(engine));
  suspectAirflow(engine);
  dropFaultsOfOtherSystems(engine);
  decideCharge(diagnostics);
  const dismissed = { ...NO_FAULTS };
  for (const fault of diagnostics.multi_point_analysis_cleared ?? []) {
    dismissed[fault] = faults[fault];
    faults[fault] = 0;
  }
  keepStronger(faults, 'low_airflow', 'high_airflow');
  const isSplitDoubtful = hasChangedSplit(faults) || isLoaded(engine);
  if (mode === 'Refrigeration') judgeColdBox(engine);
  else {
    dropContradicted(engine, dismissed);
    judgeAirflow(engine);
  }
  replaceDoubtfulEstimate(engine, isSplitDoubtful);
  rankFaults(engine, listFailure(engine));
}
