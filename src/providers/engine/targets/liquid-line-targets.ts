import { isEntered } from '../formulas/presence';
import { approach, subcooling } from '../formulas/superheat';
import { STAGING, wasBenchmarked } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';
import { firstNonZero, fromNonZero, fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { downToZero, readBand, setGauge, setIdeal } from './band';
import { headPressureControl } from './head-pressure-control';
import { endOfGlide, glideOffset } from './saturation-targets';
import { isFixedDevice, isHeatPumpHeating } from '../state/mode-and-device';

const condenserPressure = ({ targets }: EngineState): Amount => readingOf(targets.pressure_condenser);

/** The air that cools the condenser: a heat pump that heats condenses indoors. */
export const condenserAir = ({ data, mode }: EngineState): Amount =>
  readingOf(isHeatPumpHeating(mode) ? data.temperature_entering_dry_bulb : data.temperature_outdoor_dry_bulb);

/** No condenser makes the liquid colder than its air: the subcooling that this leaves, °F. */
const mostSubcooling = (engine: EngineState): number =>
  fromReadings([condenserAir(engine), endOfGlide(engine, condenserPressure(engine), 'condenser')], subcooling) ??
  Infinity;

/** The liquid that leaves a receiver, as most cold boxes with a valve have one, is hardly subcooled, °F. */
const LEAST_WITH_RECEIVER = 1;

export function setSubcoolingTarget(engine: EngineState): void {
  const { targets, metering_device, mode, globalVars } = engine;
  const fixed = isFixedDevice(metering_device);
  const refrigeration = mode === 'Refrigeration';
  if (globalVars.activeProject === STAGING || !wasBenchmarked(globalVars.equipmentOf())) {
    const ownFixed = refrigeration ? 10 : readingOf(targets.subcooling_fixed);
    targets.subcooling_fixed = fixed ? ownFixed : 20;
    targets.subcooling_non_fixed = fixed ? 10 : readingOf(targets.subcooling_non_fixed);
  }
  const target = readingOf(fixed ? targets.subcooling_fixed : targets.subcooling_non_fixed);
  const valve = refrigeration && target ? [target - LEAST_WITH_RECEIVER, 3] : [downToZero(target, 3), 3];
  const [low, high] = fixed ? (refrigeration ? [5, 5] : [downToZero(target, 10), 25]) : valve;
  const missing = target === undefined ? 0 : target - mostSubcooling(engine);
  setIdeal(targets, 'subcooling', target, low === undefined ? undefined : Math.max(low, missing), high);
}

/** °F */
const COMMON_SUBCOOLING = 10;

/** The subcooling to reckon with: the target of a fixed device only marks the middle of a wide range. */
export function expectedSubcooling({
  targets,
  metering_device,
  mode,
}: Pick<EngineState, 'targets' | 'mode'> & Partial<Pick<EngineState, 'metering_device'>>): Amount {
  const target = readingOf(targets.subcooling);
  const isMiddle = isFixedDevice(metering_device) && mode !== 'Refrigeration';
  return target !== undefined && isMiddle ? Math.min(target, COMMON_SUBCOOLING) : target;
}

/** How much warmer than its target the liquid line may be, °F, since the subcooling may be less than its own target. */
function subcoolingAllowance(engine: EngineState): number {
  const { targets, mode } = engine;
  if (mode === 'Refrigeration') return readingOf(targets.subcooling_ideal_low) ?? 0;
  return (readingOf(targets.subcooling) ?? 0) - (expectedSubcooling(engine) ?? 0);
}

function setLiquidLineTarget(engine: EngineState): void {
  const { targets, metering_device, mode } = engine;
  const { subcooling, temperature_saturation_condenser: condensing } = targets;
  const glide = glideOffset(engine, condenserPressure(engine), 'condenser');
  const air = condenserAir(engine);
  const possible = (temperature: number): number => Math.max(temperature + glide, air ?? -Infinity);
  const below = fromReadings([condensing, nonZero(subcooling)], (temperature, difference) =>
    possible(temperature - difference),
  );
  if (isHeatPumpHeating(mode)) {
    setIdeal(targets, 'temperature_liquid_line', below, 5, 5);
    return;
  }
  const expected = fromReadings(
    [air, nonZero(targets.temperature_difference_condenser), nonZero(subcooling)],
    (outdoor, difference, cooled) => possible(outdoor + difference - cooled),
  );
  const [low, reach] = isFixedDevice(metering_device) ? [4, 5] : [3, 3];
  const high = reach + subcoolingAllowance(engine);
  const held = headPressureControl(engine)?.pressure !== undefined && isEntered(subcooling);
  setIdeal(
    targets,
    'temperature_liquid_line',
    (held ? below : undefined) ?? expected,
    firstNonZero(held ? targets.temperature_saturation_condenser_ideal_low : undefined, low),
    firstNonZero(held ? targets.temperature_saturation_condenser_ideal_high : undefined, high),
  );
}

/** How far above its air the liquid of a system with the usual subcooling is, °F. */
export const usualApproach = (engine: EngineState): Amount =>
  fromNonZero(
    [engine.targets.temperature_difference_condenser, expectedSubcooling(engine)],
    (difference, cooled) => difference - cooled + glideOffset(engine, condenserPressure(engine), 'condenser'),
  );

/** The coldest and the warmest liquid that a right head pressure and a right subcooling give, °F. */
export function rightLiquid(engine: EngineState): { coldest: Amount; warmest: Amount } {
  const { targets } = engine;
  const [head, cooled] = [readBand(targets, 'pressure_condenser'), readBand(targets, 'subcooling')];
  const liquid = (pressure: Amount, below: Amount): Amount =>
    fromReadings([endOfGlide(engine, pressure, 'condenser'), below], (condensing, less) => condensing - less);
  // No condenser makes it colder than its air, but it loses some heat on its way.
  const air = fromReadings(
    [condenserAir(engine), targets.temperature_liquid_line_ideal_low],
    (own, less) => own - less,
  );
  return {
    coldest: fromReadings([liquid(head?.idealFrom, cooled?.idealTo), air], Math.max),
    warmest: liquid(head?.idealTo, cooled?.idealFrom),
  };
}

function setApproachTarget(engine: EngineState): void {
  const { targets, mode } = engine;
  if (isHeatPumpHeating(mode)) {
    const expected = fromReadings([targets.temperature_liquid_line, condenserAir(engine)], approach);
    setIdeal(targets, 'approach', expected, 5, 5);
    return;
  }
  if (headPressureControl(engine)?.pressure !== undefined) {
    setIdeal(targets, 'approach', undefined, undefined, undefined);
    return;
  }
  const glide = glideOffset(engine, condenserPressure(engine), 'condenser');
  const expected = fromNonZero(
    [targets.temperature_difference_condenser, targets.subcooling],
    (difference, cooled) => difference - cooled + glide,
  );
  const [low, high] = expected === undefined ? [5, 6] : [3, 3 + subcoolingAllowance(engine)];
  const typed = mode === 'Refrigeration' ? undefined : nonZero(targets.approach_user_defined);
  const target = typed ?? expected ?? 7;
  if (target < 0) setIdeal(targets, 'approach', 0, 0, high);
  else setIdeal(targets, 'approach', target, low, high);
}

export function setLiquidLineTargets(engine: EngineState): void {
  setLiquidLineTarget(engine);
  setApproachTarget(engine);
  const target = readingOf(engine.targets.temperature_liquid_line);
  if (target === undefined) setGauge(engine.targets, 'temperature_liquid_line', undefined, undefined);
  else setGauge(engine.targets, 'temperature_liquid_line', target - 40, target + 40);
}
