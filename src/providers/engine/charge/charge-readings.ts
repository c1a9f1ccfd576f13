import { hasReading, isEntered } from '../formulas/presence';
import { readingOrNaN } from '../formulas/loose-numbers';
import { compareTargets } from '../diagnostics/compare-targets';
import { suspectedFaults } from '../diagnostics/rank-faults';
import { failureOf, listedFailure } from '../diagnostics/failed-system';
import { EMPTY, FAR_TOO_HOT, FLOODED, GAUGE_INACCURACY, STARVED } from '../diagnostics/limits';
import { condenserHeat, isCooledByCharge, isWeakCompressor } from '../diagnostics/picture';
import { sideOfSoundSplit } from '../diagnostics/sound-coil';
import { SPLIT_REACH } from '../targets/airflow-targets';
import { isAirflowJudged, isJudged } from '../targets/judged';
import { expectedSubcooling } from '../targets/liquid-line-targets';
import { pressureAt } from '../targets/saturation-targets';
import { isFixedDevice } from '../state/mode-and-device';
import { displaySettings } from '../display/display-settings';
import { prettifyData } from '../units/prettify-data';
import { newChargeProcedure, STEP } from '../state/charge-procedure';
import type { EngineState } from '../state/engine-state';
import type { DataKey, SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { chargeAmount } from '../formulas/charge-amount';
import { ENOUGH_SUBCOOLING, isCause, LEAST_CHART_SUPERHEAT } from './first-things';
import type { Moment } from './hunting-valve';
import type { ChargeReadings, Verdict } from './instructions';

export const KEY_READINGS: readonly (readonly [DataKey, string])[] = [
  ['pressure_evaporator', 'suction pressure'],
  ['pressure_condenser', 'head pressure'],
  ['temperature_suction_line_condenser', 'suction line'],
  ['temperature_liquid_line', 'liquid line'],
  ['temperature_entering_dry_bulb', 'return air'],
  ['temperature_leaving_dry_bulb', 'supply air'],
];
/** The chart of a fixed device needs these as well. */
export const CHART_READINGS: typeof KEY_READINGS = [
  ['temperature_outdoor_dry_bulb', 'outdoor air'],
  ['relative_humidity_entering', 'return air humidity'],
];

const missingReadings = ({ data, metering_device }: EngineState): string[] =>
  [...KEY_READINGS, ...(isFixedDevice(metering_device) ? CHART_READINGS : [])]
    // A system that can be charged has none of the others at 0: there a hose hangs in the air.
    .filter(([key]) => !(key === 'temperature_outdoor_dry_bulb' ? hasReading : isEntered)(data[key]))
    .map(([, name]) => name);

/** More subcooling than usual, °F, from which on it is worth asking where it comes from. */
const MUCH_SUBCOOLING = 4;
/** °F of condensing temperature above the usual one. */
const HIGH_HEAD = 3;
/** °F that the resting condenser may be above its air. */
const RESTING = 5;

/** In steps of 5, so that a text doesn't change with every reading. */
const steady = (value: number): number => 5 * Math.round(value / 5);

const asksToRemove = ({ metering_device }: EngineState, verdict: ChargeReadings['verdict']): boolean =>
  isFixedDevice(metering_device) ? verdict('superheat') === -1 : verdict('subcooling') === 1;

/** The head pressure that a resting system has at most; only where a foreign gas is suspected. */
function foreignGasPressure(engine: EngineState, verdict: ChargeReadings['verdict']): string | undefined {
  const { data, charge_airflow_procedure: procedure } = engine;
  const excess = Number(data.subcooling) - Number(expectedSubcooling(engine));
  const heat = condenserHeat(engine);
  const isStarved = verdict('superheat') === 1;
  // Neither a low charge, which leaves the condenser cool, nor a restriction explains this.
  const isUnexplained =
    isStarved && heat > 0 && excess >= 0 && checkedCauses(engine).includes('liquid_line_restriction');
  // Refrigerant that is removed because of a foreign gas would be missing afterwards.
  const isWorthAsking = asksToRemove(engine, verdict) || isStarved || excess >= MUCH_SUBCOOLING;
  const isLikely = heat > FAR_TOO_HOT || (heat > HIGH_HEAD && isWorthAsking);
  const suspected = !procedure[STEP.restingTest].result && (isLikely || isUnexplained) && !isCooledByCharge(engine);
  const resting = pressureAt(engine, Number(data.temperature_outdoor_dry_bulb) + RESTING, 'condenser');
  if (!suspected || resting === undefined) return undefined;
  const settings = displaySettings(engine);
  return `${prettifyData(steady(resting), 'pressurece0', settings)} ${settings.units.pressurece_units}`;
}

/** Two measures of one thing disagree: that is no fault of the system. */
const DISAGREEMENTS: readonly SystemFault[] = [
  'key_factors',
  'airflow_measured_vs_estimated_low',
  'airflow_measured_vs_estimated_high',
];

const TOO_MUCH_AIR: readonly SystemFault[] = ['high_airflow', 'return_duct_leakage_suspected'];

/** The faults that the technician has looked after in this run, or taken off the list. */
export const checkedCauses = ({ charge_airflow_procedure: procedure, diagnostics }: EngineState): string[] => [
  ...(procedure[STEP.lookAfter].result || '').split(' ').filter(Boolean),
  ...(diagnostics.multi_point_analysis_cleared ?? []),
];

/**
 * A charge changes superheat and subcooling in opposite directions. Where both of a fixed device are high it lets too
 * little through, and where both are low too much.
 */
function wrongDevice(engine: EngineState): SystemFault | undefined {
  const { data, targets, diagnostics } = engine;
  if (!isFixedDevice(engine.metering_device) || Number(targets.superheat) <= LEAST_CHART_SUPERHEAT) return undefined;
  const subcooling = Number(data.subcooling ?? 0);
  const isStarved = Number(data.superheat) >= Number(targets.superheat) + STARVED;
  if (isStarved && subcooling >= ENOUGH_SUBCOOLING) return 'liquid_line_restriction';
  const isFlooded = diagnostics.superheat?.target_ref === -1 && subcooling < EMPTY && !isWeakCompressor(engine);
  return isFlooded ? 'oversized_or_missing_piston' : undefined;
}

/** Neither a foreign gas nor extra charge makes the condenser so hot: the resting test has ruled out the one. */
const staysDirty = (engine: EngineState, verdict: ChargeReadings['verdict']): boolean =>
  Boolean(engine.charge_airflow_procedure[STEP.restingTest].result) &&
  condenserHeat(engine) > (asksToRemove(engine, verdict) ? HIGH_HEAD : FAR_TOO_HOT) &&
  !isCooledByCharge(engine);

/** Without outdoor air the diagnosis is not shown, but what it has seen still counts. */
function diagnosis(
  engine: EngineState,
  verdict: ChargeReadings['verdict'],
  hunting: Moment | undefined,
): Pick<ChargeReadings, 'cause' | 'finding' | 'isEmpty'> {
  const { data, targets, diagnostics } = engine;
  if (diagnostics.system_wide.stability && !hunting) return { cause: undefined, finding: undefined, isEmpty: false };
  const failure = listedFailure(engine);
  const isKnown = (fault: SystemFault) =>
    (!hunting || hunting.faults.includes(fault)) &&
    !DISAGREEMENTS.includes(fault) &&
    // How hot a condenser may be depends on its air.
    (fault !== 'dirty_condenser' || hasReading(data.temperature_outdoor_dry_bulb));
  const faults = suspectedFaults(engine).filter(({ format, type }) => !format && isKnown(type));
  const excess = Number(data.temperature_saturation_condenser) - Number(targets.temperature_saturation_condenser);
  const isOpen = (type: SystemFault) =>
    isCause(type) && !checkedCauses(engine).includes(type) && !(TOO_MUCH_AIR.includes(type) && hasNoMoreAir(engine));
  const device = wrongDevice(engine);
  const seen = faults.find(({ type }) => isOpen(type))?.type ?? (device && isOpen(device) ? device : undefined);
  return {
    // As long as it lasts, no other reading counts, whatever the technician has looked after.
    cause: failure ?? (staysDirty(engine, verdict) && isOpen('dirty_condenser') ? 'dirty_condenser' : seen),
    // Also if that fault was dismissed, as it may have been while the hoses weren't connected yet.
    isEmpty: failureOf(engine) === 'refrigerant_undercharge',
    finding: faults[0]?.title ?? (excess > FAR_TOO_HOT ? 'Head Pressure High' : undefined),
  };
}

/** More air dries the coil of a fixed device, and loads both coils: here the system is warm for another reason. */
const hasNoMoreAir = ({ metering_device, data, diagnostics }: EngineState): boolean =>
  diagnostics.pressure_condenser?.target_ref === -1 ||
  (isFixedDevice(metering_device) && Number(data.superheat) < FLOODED);

/** Whether the split asks for another airflow. Where its own gauge is green, the condenser's load must show it too. */
function sideOfSplit(engine: EngineState): ChargeReadings['splitSide'] {
  const side = sideOfSoundSplit(engine);
  if (!side || (side === -1 && hasNoMoreAir(engine))) return 0;
  const { data, targets } = engine;
  const isOffTarget = side * (Number(data.temperature_split) - Number(targets.temperature_split)) > SPLIT_REACH;
  return isOffTarget || -side * condenserHeat(engine) > GAUGE_INACCURACY ? side : 0;
}

/**
 * The equipment of the project. Until somebody chooses its size, amounts go by what the engine assumes: a small one can
 * be added twice.
 */
export const chargedEquipment = ({ globalVars, tonnage_nominal }: EngineState) => {
  const system = globalVars.equipmentOf();
  return { ...system, tonnage_nominal: system?.tonnage_nominal || (tonnage_nominal ?? undefined) };
};

export const momentOf = (engine: EngineState): Moment => ({
  superheat: readingOrNaN(knownReading(engine, 'superheat')),
  subcooling: readingOrNaN(knownReading(engine, 'subcooling')),
  faults: suspectedFaults(engine).map(({ type }) => type as SystemFault),
});

/** How long the charge must stay in range, in ticks of the engine's `delay`. */
export const CHECK_LENGTH = 300;

/** Minutes and seconds. */
export function timeLeft({ time, delay }: EngineState): string {
  const seconds = Math.round(((CHECK_LENGTH - time) * delay) / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

const UNWRITTEN = newChargeProcedure();
/** The amounts are written into a step when it is asked for. */
const wasShown = ({ charge_airflow_procedure: procedure }: EngineState, step: number): boolean =>
  procedure[step].description !== UNWRITTEN[step].description;

/** What the charge is judged by. `hunting` is how a valve that hunts runs on the average. */
export function chargeReadings(engine: EngineState, hunting?: Moment): ChargeReadings {
  const { data, targets, diagnostics, stable, charge_airflow_procedure: procedure } = engine;
  const { superheat, subcooling } = hunting ?? momentOf(engine);
  const electronicValve = engine.metering_device === 'EXV';
  // The band is made for valves with a bulb.
  const holdsLittle = electronicValve && superheat >= FLOODED && superheat < Number(targets.superheat);
  const verdict: ChargeReadings['verdict'] = (quantity) => {
    if (quantity === 'superheat' && holdsLittle) return 0;
    if (hunting && (quantity === 'superheat' || quantity === 'subcooling'))
      return compareTargets(engine, hunting[quantity], quantity).target_ref;
    const judged = diagnostics[quantity];
    if (!judged) throw new Error(`No diagnosis of ${quantity}`);
    return judged.target_ref;
  };
  const settings = displaySettings(engine);
  const degrees = (temperature: number) =>
    `${prettifyData(temperature, 'temperature0', settings)}°${settings.units.temperature}`;
  return {
    step: engine.charge_airflow_current_step,
    fixedDevice: isFixedDevice(engine.metering_device),
    electronicValve,
    missing: missingReadings(engine),
    ...diagnosis(engine, verdict, hunting),
    outdoorAir: readingOrNaN(data.temperature_outdoor_dry_bulb),
    foreignGasPressure: foreignGasPressure(engine, verdict),
    degrees,
    superheat,
    superheatTarget: readingOrNaN(targets.superheat),
    superheatIdealLow: readingOrNaN(targets.superheat_ideal_low),
    superheatIdealHigh: readingOrNaN(targets.superheat_ideal_high),
    subcooling,
    // The cold line of a mini-split says nothing of its charge.
    subcoolingTarget: isJudged(engine, 'subcooling') ? readingOrNaN(targets.subcooling) : NaN,
    splitSide: sideOfSplit(engine),
    compressorIsWeak: isWeakCompressor(engine),
    verdict,
    // A measured airflow outweighs the estimate.
    airflow: (asked: Verdict) =>
      isEntered(data.airflow)
        ? diagnostics.airflow?.target_ref === asked
        : isEntered(data.airflow_estimated) && verdict('airflow_estimated') === asked,
    airflowIsJudged: isAirflowJudged(engine),
    isChecked: (fault) => checkedCauses(engine).includes(fault),
    adjustable: procedure[STEP.valveAdjusts].result,
    blowerSpeed: procedure[STEP.blower].speed,
    canRunStability: engine.canRunStability,
    unsteadiness: Number(diagnostics.system_wide.stability),
    keyReadingsStable:
      Boolean(hunting) ||
      diagnostics.stability_override ||
      (stable.temperature_leaving_dry_bulb && stable.temperature_liquid_line),
    checkOn: engine.charge_airflow_timer_in_range_on,
    checkPassed: engine.charge_airflow_timer_in_range_complete,
    checkLeft: timeLeft(engine),
    turnedBack:
      [STEP.addMuch, STEP.addSome].some((step) => wasShown(engine, step)) && wasShown(engine, STEP.removeSome),
    amount: (percent) => chargeAmount(chargedEquipment(engine), percent, settings.units.weight_units),
  };
}
