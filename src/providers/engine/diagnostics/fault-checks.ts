import { utilityProgram } from '../../global-vars/project-types';
import { calculationVoltageImbalance } from '../formulas/electrical';
import { SENSIBLE_HEAT_FACTOR, thinAirFactor } from '../formulas/airflow';
import { readingOrNaN } from '../formulas/loose-numbers';
import { hasReading, isEntered } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import type { DataKey, Reading, SystemFault } from '../state/keys';
import { knownPressure, knownReading, knowsHumidity } from '../state/known-reading';
import { fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { designAirflow } from '../formulas/estimated-airflow';
import { isMeteredOutdoors } from '../state/system-type';
import { followsChart, isFixedDevice, isHeatPumpHeating, isNonInvasive } from '../state/mode-and-device';
import { bandOf, isJudged } from '../targets/judged';
import { pressureAt } from '../targets/saturation-targets';
import { expectedHeat } from '../targets/wider-bands';
import { isMissing, sideOf } from './compare-targets';
import * as limits from './limits';
import { usualCoilOffset } from './sound-coil';

/*
 * Conditions that show a fault by themselves. Each vote for a fault counts 1, a condition as much as its check returns.
 * From 2 on a fault is listed, the highest first, and `fault-marks.ts` draws its sign from the same number:
 *
 *     2   a doubt: red, and the user can clear it
 *     5   a fault: red, and it stays until the readings change, unless `CLEARED_AT_FIVE` names it
 *     14  a condition under which the other readings say little: no number. `CAUTIONS` in `rank-faults.ts` must name
 *         it, too: then it has the caution triangle in place of a flag
 *     20  what can ruin the compressor: above all others, with the black flag
 *
 * While `stability` or `key_factors` counts, nothing else is listed but a failure: `failed-system.ts` finds those, and
 * then the other faults don't count. Where only the humidity is missing, the faults in `WITHOUT_HUMIDITY`
 * (`rank-faults.ts`) are listed all the same.
 */

/** The weight of the fault while it shows, 0 while it does not, and none while its readings are missing. */
type Check = (engine: EngineState) => number | undefined;

const outside = ({ diagnostics }: EngineState, quantity: DataKey): boolean =>
  Math.abs(diagnostics[quantity]?.target_ref ?? 0) === 1;

export const isExpansionValve = (device: string | null | undefined): boolean => device === 'TXV' || device === 'EXV';

/** The system still changes, so that its readings do not yet tell anything. */
function stability({ canRunStability, diagnostics, stable, metering_device, charge_airflow_precheck }: EngineState) {
  if (!canRunStability || diagnostics.stability_override) return 0;
  const settled = isFixedDevice(metering_device)
    ? stable.temperature_split && stable.temperature_liquid_line && stable.superheat
    : stable.temperature_liquid_line &&
      (stable.temperature_split || (charge_airflow_precheck && stable.temperature_leaving_dry_bulb));
  return settled ? 0 : 20;
}

const KEY_FACTORS: readonly DataKey[] = [
  'temperature_liquid_line',
  'temperature_suction_line_condenser',
  'superheat',
  'subcooling',
  'temperature_outdoor_dry_bulb',
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
];

/** No box has a coil as cold as this, °F. */
const COLDEST_COIL = -40;

/**
 * Whether hardly anything reaches the coil of a cold box. The refrigerant's table ends above such a vacuum, so there is
 * no superheat.
 */
export const isPumpedEmpty = (engine: EngineState): boolean =>
  engine.mode === 'Refrigeration' &&
  isMissing(knownReading(engine, 'superheat')) &&
  readingOrNaN(knownPressure(engine, 'evaporator')) < Number(pressureAt(engine, COLDEST_COIL, 'evaporator'));

/** Whether something is missing that every diagnosis needs. */
export function lacksReadings(engine: EngineState): boolean {
  const missing = KEY_FACTORS.filter((key) => isMissing(knownReading(engine, key)));
  return missing.some((key) => key !== 'superheat' || !isPumpedEmpty(engine));
}

/** Without the humidity, no chart tells the superheat of a fixed device. */
export const lacksHumidity = (engine: EngineState): boolean => followsChart(engine) && !knowsHumidity(engine.data);
export const lacksOnlyHumidity = (engine: EngineState): boolean => lacksHumidity(engine) && !lacksReadings(engine);

const keyFactors: Check = (engine) => (lacksReadings(engine) || lacksHumidity(engine) ? 5 : 0);

/** In great heat or in a warm house a line may have to be hot: then that is no fault. */
const mayBeHot = ({ diagnostics }: EngineState, line: DataKey): boolean => {
  const verdict = diagnostics[line]?.target_ref;
  return verdict === 0 || verdict === -1;
};

const liquidLineTooHot: Check = (engine) =>
  Number(engine.data.temperature_liquid_line) > limits.HOT_LIQUID_LINE && !mayBeHot(engine, 'temperature_liquid_line')
    ? 5
    : 0;

function liquidLineBelowAmbient(engine: EngineState) {
  const { data } = engine;
  if (isMeteredOutdoors(engine)) return 0;
  const { temperature_liquid_line: line, temperature_outdoor_dry_bulb: outdoor } = data;
  if (!hasReading(line) || !hasReading(outdoor)) return undefined;
  return Number(line) < Number(outdoor) ? 14 : 0;
}

function voltageImbalance(phase: string | null | undefined, legs: readonly Reading[]) {
  if (phase !== 'Three' || !legs.every(hasReading)) return undefined;
  const [l1, l2, l3] = legs.map(Number);
  return calculationVoltageImbalance(l1, l2, l3) > limits.VOLTAGE_IMBALANCE ? 5 : 0;
}

/** The measured airflow lies too far from the estimated one. */
function airflowMismatch(engine: EngineState, isTooFar: (measured: number, estimated: number) => boolean) {
  const { airflow, airflow_estimated: estimated } = engine.data;
  if (!isJudged(engine, 'airflow_estimated') || !isEntered(airflow) || !isEntered(estimated)) return undefined;
  return isTooFar(Number(airflow), Number(estimated)) ? 2 : 0;
}

function lowEvaporatorLoad({ mode, data }: EngineState) {
  if (mode === 'Refrigeration' || isHeatPumpHeating(mode)) return 0;
  const { temperature_entering_dry_bulb: dryBulb, temperature_entering_wet_bulb: wetBulb } = data;
  const cool = hasReading(dryBulb) && Number(dryBulb) < limits.COOL_RETURN_AIR;
  const dry = hasReading(wetBulb) && Number(wetBulb) < limits.LOW_RETURN_WET_BULB;
  return cool || dry ? 14 : 0;
}

const compressorPowerFactor: Check = ({ data: { power_factor } }) =>
  isEntered(power_factor) && Number(power_factor) < 0.94 ? 5 : 0;

/** How much further from its target a line may be where nobody has measured the pressure, °F. */
function slackWithoutGauges(engine: EngineState, quantity: DataKey): [below: number, above: number] {
  if (quantity === 'temperature_liquid_line') {
    // How much refrigerant is indoors in winter differs from house to house.
    if (isHeatPumpHeating(engine.mode)) return [7, Infinity];
    // Thin air makes the condenser hotter.
    const thin = thinAirFactor(nonZero(engine.data.pressure_atmospheric));
    // A good condenser cools its liquid nearly to the air.
    return [4, (Math.sqrt(thin) - 1) * Number(engine.targets.temperature_difference_condenser ?? 0)];
  }
  return [1 + Math.max(0 - usualCoilOffset(engine), 0), 0];
}

/**
 * Without liquid in the condenser, the air warms by less than this share of the difference between the liquid line and
 * the return air.
 */
const WITHOUT_LIQUID = 0.82;
/** The same, where the outdoor coil is starved as well. */
const WITH_LITTLE_LIQUID = 0.88;
/**
 * The suction line of a starved coil is nearly as warm as the outdoor air: the difference is less than this share of
 * the coil's usual one.
 */
const NEARLY_OUTDOOR_AIR = 0.35;

/** A heat pump that heats with too little refrigerant shows it in its lines, whatever its condenser. */
function lacksRefrigerant({ mode, metering_device, data, targets }: EngineState): boolean {
  if (!isHeatPumpHeating(mode)) return false;
  const difference = (warm: Reading, cold: Reading) => readingOrNaN(warm) - readingOrNaN(cold);
  const split = readingOrNaN(data.temperature_split);
  const most = difference(data.temperature_liquid_line, data.temperature_entering_dry_bulb);
  if (!isFixedDevice(metering_device) && split < WITHOUT_LIQUID * most) return true;
  const { temperature_outdoor_dry_bulb: outdoor, temperature_suction_line_condenser: suctionLine } = data;
  const usual = difference(outdoor, targets.temperature_saturation_evaporator);
  return difference(outdoor, suctionLine) < NEARLY_OUTDOOR_AIR * usual && split < WITH_LITTLE_LIQUID * most;
}

/** Without gauges one line temperature stands for the charge: the suction line, or the liquid line of a valve. */
const chargeWithoutGauges =
  (quantity: DataKey, ofValves: boolean): Check =>
  (engine) => {
    const { mode, metering_device, data } = engine;
    if (!isNonInvasive(mode) || isExpansionValve(metering_device) !== ofValves) return 0;
    if (lacksRefrigerant(engine)) return 5;
    const band = outside(engine, quantity) ? bandOf(engine, quantity) : undefined;
    const [below, above] = slackWithoutGauges(engine, quantity);
    return band && sideOf(Number(data[quantity]), band.idealFrom - below, band.idealTo + above) ? 5 : 0;
  };

/** Supply air nearly as cold as the coil: the probe sees the coil. */
function supplyProbeSeesCoil(engine: EngineState) {
  if (isNonInvasive(engine.mode)) return 0;
  const supply = engine.data.temperature_leaving_dry_bulb;
  const coil = knownReading(engine, 'temperature_saturation_evaporator');
  return hasReading(supply) && hasReading(coil) && Number(coil) + 8 >= Number(supply) ? 5 : 0;
}

/** In heating the suction line comes from the outdoor coil: only hot gas makes it warmer than the air there. */
const isAsWarmAsItsAir = ({ mode, data }: EngineState): boolean =>
  isHeatPumpHeating(mode) &&
  readingOrNaN(data.temperature_suction_line_condenser) <= readingOrNaN(data.temperature_outdoor_dry_bulb);

const suctionLineHot: Check = (engine) =>
  Number(engine.data.temperature_suction_line_condenser) >= limits.hotSuctionLine(engine) &&
  !mayBeHot(engine, 'temperature_suction_line_condenser') &&
  !isAsWarmAsItsAir(engine)
    ? 20
    : 0;

const dischargeLineHot: Check = ({ diagnostics }) =>
  diagnostics.temperature_discharge_line?.target_ref === 1 ? 20 : 0;

/**
 * The heat that a heat pump gives the air, Btu/h. Without the humidity no capacity is shown, but the split still tells
 * it. A small split doesn't tell the airflow: that is then the design's.
 */
function heatGiven(engine: EngineState): Amount {
  const { capacity_sensible: capacity, temperature_split: split, airflow } = engine.data;
  if (!isJudged(engine, 'capacity_sensible')) return undefined;
  const air = nonZero(airflow) ?? designAirflow(engine);
  return readingOf(capacity) ?? fromReadings([split], (difference) => SENSIBLE_HEAT_FACTOR * air * difference);
}

/** What is left of the sensible heat that the air should carry, as a share; nothing where it is right. */
function lowShareOfHeat(engine: EngineState): Amount {
  const { mode, data, targets, diagnostics } = engine;
  if (isHeatPumpHeating(mode))
    return fromReadings([heatGiven(engine), nonZero(expectedHeat(engine))], (heat, least) => heat / least);
  if (diagnostics.capacity_sensible?.target_ref !== -1) return undefined;
  // In humid air a sound coil takes out more water and less heat.
  if (isEntered(data.airflow) && diagnostics.capacity_total?.target_ref !== -1) return undefined;
  return fromReadings([data.capacity_sensible, nonZero(targets.capacity_sensible)], (heat, target) => heat / target);
}

/** Whether the air carries less than this share of the target. Each program says which share counts. */
const sensibleCapacityLow =
  (share: number): Check =>
  (engine) => {
    const least = utilityProgram(engine.globalVars.projectOf()?.specialProjectType)?.leastCapacity ?? 0.9;
    return least === share && Number(lowShareOfHeat(engine)) < share ? 5 : 0;
  };

/** The faults that one condition alone raises. */
export const FAULT_CHECKS: Partial<Record<SystemFault, Check>> = {
  stability,
  key_factors: keyFactors,
  check_liquid_line_probe_placement: liquidLineTooHot,
  liquid_line_below_ambient: liquidLineBelowAmbient,
  voltage_imbalance_ahu: ({ phase_ahu, data }) =>
    voltageImbalance(phase_ahu, [data.voltage_l1_ahu, data.voltage_l2_ahu, data.voltage_l3_ahu]),
  voltage_imbalance_condenser: ({ phase, data }) =>
    voltageImbalance(phase, [data.voltage_l1, data.voltage_l2, data.voltage_l3]),
  airflow_measured_vs_estimated_low: (engine) =>
    airflowMismatch(engine, (measured, estimated) => measured < (1 - limits.AIRFLOW_MISMATCH) * estimated),
  airflow_measured_vs_estimated_high: (engine) =>
    airflowMismatch(engine, (measured, estimated) => measured > (1 + limits.AIRFLOW_MISMATCH) * estimated),
  low_evaporator_load: lowEvaporatorLoad,
  power_factor_compressor_low: compressorPowerFactor,
  nist_suction_line: chargeWithoutGauges('temperature_suction_line_condenser', false),
  nist_liquid_line: chargeWithoutGauges('temperature_liquid_line', true),
  supply_air_probe_in_los: supplyProbeSeesCoil,
  suction_line_temp_high: suctionLineHot,
  temperature_discharge_line_temp: dischargeLineHot,
  sensible_capacity_low: sensibleCapacityLow(0.9),
  sensible_capacity_low_85: sensibleCapacityLow(0.85),
};
