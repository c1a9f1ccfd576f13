import { estimateAirflow, USUAL_SENSIBLE_HEAT_RATIO } from '../formulas/estimated-airflow';
import { filterFaceVelocities } from '../formulas/filter-velocity';
import type { Loose } from '../formulas/presence';
import {
  AIRFLOW_PER_TON,
  getSHROffset,
  getTemperatureDifferentialTarget,
  USUAL_SPLIT,
} from '../formulas/target-tables';
import type { EngineState } from '../state/engine-state';
import { firstNonZero, fromNonZero, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { chosenTonnage } from '../state/assumed-tonnage';
import { setGauge, setIdeal } from './band';
import { expectedSubcooling } from './liquid-line-targets';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { isMeteredOutdoors } from '../state/system-type';

/** The airflow that the system should move, CFM: a program's target goes before the rating. */
const airflowTarget = ({
  user_supplied_targets,
  tonnage_nominal,
  airflow_rated,
  airflow_nominal,
}: EngineState): number =>
  fromNonZero([user_supplied_targets.airflow, tonnage_nominal], (perTon, tons) => perTon * tons) ??
  nonZero(airflow_rated) ??
  fromNonZero([airflow_nominal, tonnage_nominal], (perTon, tons) => perTon * tons) ??
  AIRFLOW_PER_TON;

/** The reach of an airflow band, CFM: a program gives it as a fraction of the target, 0 included. */
const airflowReach = (target: number, fraction: Loose): number => {
  const supplied = readingOf(fraction);
  return supplied === undefined ? 0.1 * target : supplied * target;
};

function setAirflowBand(engine: EngineState, quantity: 'airflow' | 'airflow_estimated'): void {
  const { airflow_minus, airflow_plus } = engine.user_supplied_targets;
  const target = airflowTarget(engine);
  setIdeal(engine.targets, quantity, target, airflowReach(target, airflow_minus), airflowReach(target, airflow_plus));
  setGauge(engine.targets, quantity, 0.5 * target, 1.5 * target);
}

export const setAirflowTarget = (engine: EngineState): void => setAirflowBand(engine, 'airflow');

/** What the air of a heat pump gains at the indoor coil, °F, from the outdoor air: a line per range of return air. */
const HEATING_RISE: readonly { from: number; below: number; slope: number; base: number }[] = [
  { from: 55, below: 65, slope: 0.4545, base: 6.4 },
  { from: 65, below: 72.5, slope: 0.4545, base: 5.4 },
  { from: 72.5, below: 77.5, slope: 0.4291, base: 6.36 },
  { from: 77.5, below: 85, slope: 0.4352, base: 5.56 },
];

type AirConditions = Pick<EngineState, 'mode' | 'data' | 'targets'> &
  Partial<Pick<EngineState, 'metering_device' | 'system_type'>>;

/** The split that a normal airflow would give, °F. */
export function expectedSplit(engine: AirConditions): Amount {
  const { mode, data, targets } = engine;
  const indoor = nonZero(data.temperature_entering_dry_bulb);
  const outdoor = readingOf(data.temperature_outdoor_dry_bulb);
  if (isHeatPumpHeating(mode)) {
    if (indoor === undefined || outdoor === undefined) return undefined;
    const line = HEATING_RISE.find(({ from, below }) => from <= indoor && indoor < below);
    return line && line.slope * outdoor + line.base;
  }
  const wetBulb = nonZero(data.temperature_entering_wet_bulb);
  if (indoor === undefined || wetBulb === undefined) return USUAL_SPLIT;
  return getTemperatureDifferentialTarget(
    indoor,
    wetBulb,
    isMeteredOutdoors(engine) ? undefined : data.temperature_liquid_line,
    outdoor,
    targets.temperature_difference_condenser,
    expectedSubcooling(engine),
  );
}

/**
 * Estimates the airflow from the measured split against an expected one, or takes the design airflow. Both are those of
 * air conditioners: nothing tells the airflow of a cold box but a measurement.
 */
export function setEstimatedAirflow(engine: EngineState, split: Loose, fromDesign = false): void {
  const { data, diagnostics, mode } = engine;
  const { stability } = diagnostics.system_wide;
  data.airflow_estimated =
    mode === 'Refrigeration'
      ? undefined
      : estimateAirflow(engine, data.temperature_split, split, stability, fromDesign);
}

export function setFilterFaceVelocities({ data, grills, globalVars }: EngineState): void {
  const equipment = globalVars.equipmentOf();
  if (!equipment) return;
  const filters = Array.isArray(equipment.filters) ? equipment.filters : undefined;
  Object.assign(data, filterFaceVelocities(grills, filters, data.airflow, data.airflow_estimated));
}

/** In the hardest frost a heat pump still gives about half of its heat: the split of that, °F. */
export const FROST_SPLIT = 12;

export function setEstimatedAirflowTarget(engine: EngineState): void {
  const expected = expectedSplit(engine);
  const isBelow = isHeatPumpHeating(engine.mode) && expected !== undefined && expected < FROST_SPLIT;
  setEstimatedAirflow(engine, isBelow ? FROST_SPLIT : expected);
  setFilterFaceVelocities(engine);
  setAirflowBand(engine, 'airflow_estimated');
}

/** How far an air conditioner's split may be from its target, °F. */
export const SPLIT_REACH = 3;

export function setSplitTarget(engine: EngineState): void {
  const { mode, targets, airflow_rated, airflow_nominal } = engine;
  const expected = expectedSplit(engine);
  if (isHeatPumpHeating(mode)) {
    setIdeal(targets, 'temperature_split', expected, 5, 5);
    return;
  }
  const ratio = firstNonZero(engine.sensible_heat_ratio_rated, engine.sensible_heat_ratio, USUAL_SENSIBLE_HEAT_RATIO);
  const atUsualAirflow = getSHROffset(ratio, expected);
  const target =
    fromNonZero(
      [atUsualAirflow, airflow_rated, chosenTonnage(engine)],
      (split, airflow, tons) => (split * AIRFLOW_PER_TON) / (airflow / tons),
    ) ??
    fromNonZero([atUsualAirflow, airflow_nominal], (split, perTon) => (split * AIRFLOW_PER_TON) / perTon) ??
    USUAL_SPLIT;
  setIdeal(targets, 'temperature_split', target, SPLIT_REACH, SPLIT_REACH);
}
