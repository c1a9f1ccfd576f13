import {
  refrigerationAirTargets,
  type AirTarget,
  type RefrigerationAirTargets,
} from '../formulas/refrigeration-air-targets';
import type { EngineState } from '../state/engine-state';
import type { TargetQuantity } from '../state/target-keys';
import { fromNonZero, nonZero, readingOf } from '../formulas/amounts';
import { setIdeal } from './band';
import { isHeatPumpHeating } from '../state/mode-and-device';

function setHeatPumpAir({ data, targets }: EngineState): void {
  const warmed = fromNonZero(
    [data.temperature_entering_dry_bulb, targets.temperature_split],
    (air, split) => air + split,
  );
  setIdeal(targets, 'temperature_leaving_dry_bulb', warmed, 3, 3);
  targets.temperature_leaving_dry_bulb_upper_bounds = 140;
  setIdeal(targets, 'temperature_entering_dry_bulb', 65, 10, 10);
}

/** What air the goods need that the active project's system keeps cold. */
export const airForGoods = ({ globalVars }: EngineState): RefrigerationAirTargets | undefined =>
  refrigerationAirTargets(globalVars.equipmentOf()?.targets?.application);

/** The goods decide what air the box needs; what leaves the coil has no target. */
function setRefrigerationAir(engine: EngineState): void {
  const { targets, globalVars } = engine;
  const box = globalVars.equipmentOf()?.targets?.box_temperature;
  const air = airForGoods(engine);
  const set = (quantity: TargetQuantity, range?: AirTarget) =>
    setIdeal(targets, quantity, range?.target, range?.limit, range?.limit);
  setIdeal(targets, 'temperature_entering_dry_bulb', readingOf(box), 3, 3);
  set('relative_humidity_entering', air?.relativeHumidity);
  set('dew_point_entering', air?.dewPoint);
  set('temperature_entering_wet_bulb', air?.wetBulb);
  set('temperature_leaving_dry_bulb');
  set('relative_humidity_leaving');
  set('dew_point_leaving');
  set('temperature_leaving_wet_bulb');
  targets.temperature_leaving_dry_bulb_upper_bounds = 80;
}

const COMFORT_AIR: readonly (readonly [quantity: TargetQuantity, target: number, low: number, high: number])[] = [
  ['temperature_entering_dry_bulb', 75, 5, 10],
  ['relative_humidity_entering', 47.5, 27.5, 27.5],
  ['dew_point_entering', 51.5, 24.5, 24.5],
  ['temperature_entering_wet_bulb', 63, 4, 8],
  ['relative_humidity_leaving', 70.5, 28.5, 28.5],
  ['dew_point_leaving', 53.9, 8.1, 8.1],
];

function setCoolingAir({ data, targets }: EngineState): void {
  const cooled = fromNonZero(
    [data.temperature_entering_dry_bulb, targets.temperature_split],
    (air, split) => air - split,
  );
  setIdeal(targets, 'temperature_leaving_dry_bulb', cooled, 3, 3);
  targets.temperature_leaving_dry_bulb_upper_bounds = 80;
  for (const [quantity, target, low, high] of COMFORT_AIR) setIdeal(targets, quantity, target, low, high);

  // The air that leaves a coil is nearly saturated: its wet bulb lies 3 °F below the dry bulb, from 13 below to 3 above.
  setIdeal(targets, 'temperature_leaving_wet_bulb', cooled === undefined ? undefined : cooled - 3, 10, 6);
  targets.temperature_leaving_wet_bulb_upper_bounds = nonZero(data.temperature_entering_wet_bulb) ?? 56;
}

/** The air that enters and leaves the indoor coil, or the evaporator of a cold box. */
export function setAirTargets(engine: EngineState): void {
  if (isHeatPumpHeating(engine.mode)) setHeatPumpAir(engine);
  else if (engine.mode === 'Refrigeration') setRefrigerationAir(engine);
  else setCoolingAir(engine);
}
