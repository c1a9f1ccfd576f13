import { isEntered } from '../formulas/presence';
import { isTonnageAssumed } from '../state/assumed-tonnage';
import type { EngineState } from '../state/engine-state';
import type { Targets } from '../state/families';
import type { DataKey, Reading } from '../state/keys';
import { bandKey, type TargetQuantity } from '../state/target-keys';
import { readBand, setIdeal, type TargetBand } from './band';
import { compareSizes, SIZED } from './compare-sizes';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { isMeteredOutdoors } from '../state/system-type';
import { targetsAsShown } from './wider-bands';

/** How moist the air should be is a matter of cooling, and so is the heat that the coil takes from it. */
const NOT_IN_HEATING: readonly string[] = [
  'temperature_entering_wet_bulb',
  'relative_humidity_entering',
  'dew_point_entering',
  'temperature_leaving_wet_bulb',
  'relative_humidity_leaving',
  'dew_point_leaving',
  'enthalpy_delta',
];

/** What the coil of a cold box does to the air has no target. */
const WITHOUT_TARGET: readonly TargetQuantity[] = [
  'temperature_split',
  'enthalpy_delta',
  'capacity_total',
  'capacity_sensible',
  'capacity_latent',
];
/** Not judged in refrigeration: these targets are those of an air conditioner in summer. */
const NOT_IN_REFRIGERATION: readonly string[] = [
  ...WITHOUT_TARGET,
  'airflow',
  'airflow_estimated',
  'sensible_heat_ratio',
  'power_total',
  'efficiency',
  'efficiency_seasonal',
  'cop',
  'temperature_outdoor_dry_bulb',
];

export function dropTargetsOfOtherModes({ mode, targets }: EngineState): void {
  if (mode === 'Refrigeration')
    for (const quantity of WITHOUT_TARGET) setIdeal(targets, quantity, undefined, undefined, undefined);
}

/** They rest on the pressure outdoors, which nobody has measured. So they only vote for faults. */
const NOT_IN_HEATING_WITHOUT_GAUGES: readonly string[] = [
  'superheat',
  'subcooling',
  'temperature_suction_line_condenser',
];
/** What a warm liquid line tells of the condenser. */
const OF_LIQUID_LINE: readonly string[] = ['temperature_liquid_line', 'approach', 'subcooling'];

const FROM_SIZE: readonly string[] = [...SIZED, 'airflow_estimated', 'sensible_heat_ratio', 'power_total'];

/**
 * Whether a quantity would be compared with what an assumed tonnage gives. Its reading and its target must rest on the
 * same size: both on the true one, or both on the assumed one.
 */
function isOfUnknownSize(engine: EngineState, quantity: string): boolean {
  if (!FROM_SIZE.includes(quantity) || !isTonnageAssumed(engine)) return false;
  const { data, airflow_rated, capacity_rated } = engine;
  const [hasAirflow, hasCapacity] = [isEntered(airflow_rated), isEntered(capacity_rated)];
  const isMeasured = isEntered(data.airflow);
  switch (quantity) {
    case 'power_total':
      // The power is always measured. Its target follows from the capacity's.
      return !hasCapacity;
    case 'airflow_estimated':
      // The split tells the airflow of the assumed tonnage: a rated one, or one that was measured, is of another size.
      // Without a split there is no estimate.
      return hasAirflow || isMeasured || !isEntered(data.temperature_split);
    case 'sensible_heat_ratio':
      // Its target is that of the sensible capacity, which goes by the airflow, over that of the total one. In heating
      // it is always 1.
      return !isHeatPumpHeating(engine.mode) && hasAirflow !== hasCapacity;
    case 'airflow':
      // Until the airflow is measured, its target alone is shown: a rated one is true.
      if (!isMeasured) return !hasAirflow;
  }
  const sized = SIZED.find((one) => one === quantity);
  return sized !== undefined && !compareSizes(engine, isHeatPumpHeating(engine.mode)).isComparable(sized);
}

/** What isn't judged in every mode, or of every system. */
const NOT_EVERYWHERE = [
  ...FROM_SIZE,
  ...NOT_IN_HEATING,
  ...NOT_IN_HEATING_WITHOUT_GAUGES,
  ...NOT_IN_REFRIGERATION,
  ...OF_LIQUID_LINE,
] as DataKey[];

/** What a test keeps of the targets: the bands that are shown, and no ideal zone where nothing can be judged. */
export function targetsToSave(engine: EngineState): Targets {
  const targets = targetsAsShown(engine);
  for (const quantity of NOT_EVERYWHERE)
    if (!isJudged(engine, quantity))
      for (const part of ['_ideal_low', '_ideal_high'] as const) delete targets[bandKey(quantity, part)];
  return targets;
}

/** Whether a quantity is compared with its target, if only to vote for faults. */
function isCompared(engine: EngineState, quantity: string): boolean {
  const { mode } = engine;
  if (mode === 'Refrigeration') return !NOT_IN_REFRIGERATION.includes(quantity);
  if (isOfUnknownSize(engine, quantity)) return false;
  if (OF_LIQUID_LINE.includes(quantity) && isMeteredOutdoors(engine)) return false;
  return !isHeatPumpHeating(mode) || !NOT_IN_HEATING.includes(quantity);
}

/** Whether the technician is told that a quantity is right or wrong. Others are only shown. */
export const isJudged = (engine: EngineState, quantity: string): boolean =>
  isCompared(engine, quantity) &&
  !(engine.mode === 'nist-efficiency-hp' && NOT_IN_HEATING_WITHOUT_GAUGES.includes(quantity));

/** Whether the airflow has been measured, and the one to expect is known. */
export const isAirflowJudged = (engine: EngineState): boolean =>
  isEntered(engine.data.airflow) && isJudged(engine, 'airflow');

/** Until the air has been measured, the estimated airflow is what the system is designed for: that is no reading. */
export const isOnlyDesigned = (quantity: string, { temperature_split }: { temperature_split?: Reading }): boolean =>
  quantity === 'airflow_estimated' && !isEntered(temperature_split);

/** The band with which a cooling, heat pump or refrigeration value is compared; undefined when there is none. */
export const bandOf = (engine: EngineState, quantity: string): TargetBand | undefined =>
  isCompared(engine, quantity) ? readBand(engine.targets, quantity) : undefined;
