// Targets follow the design airflow further than real coils do. So everything between the usual target and the system's
// own counts as right.
import { thinAirFactor } from '../formulas/airflow';
import { readingOrNaN } from '../formulas/loose-numbers';
import type { EngineState } from '../state/engine-state';
import { FROST_SPLIT } from '../targets/airflow-targets';
import { nonZero } from '../formulas/amounts';
import { airflowShare } from '../targets/capacity-targets';
import { COIL_REACH } from '../targets/saturation-targets';
import { knowsHumidity } from '../state/known-reading';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { sideOf } from './compare-targets';

/** How far below the return air a coil is with the usual airflow, °F, and how much nearer a large one is. */
const USUAL_DIFFERENCE = 35;
const LARGE_COIL = 5;

/** How much warmer than its target an air conditioner's coil would be with the usual airflow, °F. */
export function usualCoilOffset({ mode, targets, globalVars, evaporator_high_efficiency }: EngineState): number {
  const difference = nonZero(targets.temperature_difference_evaporator);
  if (mode === 'Refrigeration' || isHeatPumpHeating(mode) || globalVars.isBenchmarked() || difference === undefined)
    return 0;
  return difference - (USUAL_DIFFERENCE - (evaporator_high_efficiency ? LARGE_COIL : 0));
}

/** Whether a coil that is off its target is still right. */
export function isRightAllTheSame(engine: EngineState): boolean {
  const { data, targets } = engine;
  const offset = usualCoilOffset(engine);
  const excess =
    readingOrNaN(data.temperature_saturation_evaporator) - readingOrNaN(targets.temperature_saturation_evaporator);
  return offset !== 0 && sideOf(excess, Math.min(offset, 0) - COIL_REACH, Math.max(offset, 0) + COIL_REACH) === 0;
}

/** °F that a sound split may be from what its airflow gives, in cooling and in heating. */
const COOLING_REACH = 2.5;
const HEATING_REACH = 7;
/** °F from its target that are right in any case. */
const ON_TARGET = 1;
/** In a warmer house than this, °F, a sound coil cools the air further than its target: °F more per °F. */
const WARM_HOUSE = 82;
const MORE_IN_WARMTH = 0.8;
/** Without the humidity the target is that of dry air. In humid air a sound coil cools it by so much less, °F. */
const LESS_IN_HUMID_AIR = 4;

/**
 * The air outdoors is seldom drier than this dew point, °F. In a house where it is, a sound coil cools its air further:
 * 1 °F more for so many below it, up to a limit.
 */
const DESERT = 48;
const DRIER_PER_DEGREE = 3;
const MOST_IN_DESERT = 3;

/** How much further a sound coil may cool air of which only the weather tells how dry it is, °F. */
function moreInDesert({ weather }: EngineState): number {
  const dryness = DESERT - readingOrNaN(weather.currently.dewPoint);
  return dryness > 0 ? Math.min(dryness / DRIER_PER_DEGREE, MOST_IN_DESERT) : 0;
}

/** Whether the split lies below, inside or above what a sound system may have. */
export function sideOfSoundSplit(engine: EngineState): -1 | 0 | 1 | undefined {
  const { data, targets } = engine;
  const split = readingOrNaN(data.temperature_split);
  const target = readingOrNaN(targets.temperature_split);
  if (Number.isNaN(split - target)) return undefined;
  const share = airflowShare(engine);
  const thin = thinAirFactor(nonZero(data.pressure_atmospheric));
  if (isHeatPumpHeating(engine.mode)) {
    const [usual, reach] = [target / share, HEATING_REACH / Math.min(share, 1)];
    return sideOf(
      split,
      Math.min(target, usual) - reach,
      (Math.max(target, usual, FROST_SPLIT / share) + reach) * thin,
    );
  }
  // Less air is cooled further, but not in proportion. In thin air a colder coil takes out less water.
  const [expected, factor] = [target * Math.sqrt(share), Math.cbrt(thin)];
  const [from, to] = [expected - COOLING_REACH, expected + COOLING_REACH];
  const warmth = MORE_IN_WARMTH * Math.max(Number(data.temperature_entering_dry_bulb ?? 0) - WARM_HOUSE, 0);
  const [less, more] = knowsHumidity(data) ? [0, 0] : [LESS_IN_HUMID_AIR, moreInDesert(engine)];
  return sideOf(
    split,
    Math.min(from * factor, target - ON_TARGET) - less,
    Math.max(to * factor, target + ON_TARGET) + warmth + more,
  );
}
