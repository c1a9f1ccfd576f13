import { isEntered } from '../calculations/presence';
import { getSuperheatTargetForFixedMeteringDevices } from '../calculations/target-tables';
import { STAGING } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';
import { firstNonZero, fromNonZero, nonZero, readingOf, type Amount } from './amounts';
import { setGauge, setIdeal } from './band';
import { headPressureControl } from './head-pressure-control';
import { isFixedDevice, isHeatPump } from './system-under-test';

/** A reach that never goes below 0 on the gauge. */
const downToZero = (target: Amount, reach: number): Amount =>
  target !== undefined && target >= reach ? reach : target;

/**
 * The targets of fixed and adjustable devices stand side by side, so that the active one follows a change of the
 * device. A benchmark writes its own values there, and those stay.
 */
export function setSuperheatTarget({ data, targets, metering_device, globalVars }: EngineState): void {
  const fixed = isFixedDevice(metering_device);
  targets.superheat_fixed = fixed
    ? getSuperheatTargetForFixedMeteringDevices(data.temperature_outdoor_dry_bulb, data.temperature_entering_wet_bulb)
    : undefined;
  if (!globalVars.isBenchmarked()) targets.superheat_non_fixed = fixed ? 12 : readingOf(targets.superheat_non_fixed);

  const target = readingOf(fixed ? targets.superheat_fixed : targets.superheat_non_fixed);
  if (fixed) {
    setIdeal(targets, 'superheat', target, downToZero(target, 5), 5);
    setGauge(targets, 'superheat', 0, 45);
  } else {
    // Whatever the target, an expansion valve may hold anything from 6 to 24 °F.
    setIdeal(targets, 'superheat', target, target ? target - 6 : 5, target ? 24 - target : 5);
    setGauge(targets, 'superheat', 0, 30);
  }
}

export function setSubcoolingTarget({ targets, metering_device, mode, globalVars }: EngineState): void {
  const fixed = isFixedDevice(metering_device);
  const refrigeration = mode === 'Refrigeration';
  if (globalVars.activeProject === STAGING || !globalVars.isBenchmarked()) {
    const ownFixed = refrigeration ? 10 : readingOf(targets.subcooling_fixed);
    targets.subcooling_fixed = fixed ? ownFixed : 20;
    targets.subcooling_non_fixed = fixed ? 10 : readingOf(targets.subcooling_non_fixed);
  }
  const target = readingOf(fixed ? targets.subcooling_fixed : targets.subcooling_non_fixed);
  if (!fixed) setIdeal(targets, 'subcooling', target, downToZero(target, 3), 3);
  else if (refrigeration) setIdeal(targets, 'subcooling', target, 5, 5);
  else setIdeal(targets, 'subcooling', target, downToZero(target, 10), 25);
}

/** Above this suction line temperature, °F, a compressor is no longer cooled well. */
const WARMEST_SUCTION_LINE = 64;

export function setSuctionLineTarget({ data, targets, metering_device }: EngineState): void {
  const fixed = isFixedDevice(metering_device);
  const evaporator = fixed ? undefined : nonZero(data.temperature_saturation_evaporator);
  if (evaporator !== undefined) {
    const target = evaporator + 12;
    const low = evaporator + 6 <= WARMEST_SUCTION_LINE ? 6 : 5;
    const high = evaporator + 24 <= WARMEST_SUCTION_LINE ? 12 : WARMEST_SUCTION_LINE - target;
    setIdeal(targets, 'temperature_suction_line_condenser', target, low, high);
    return;
  }
  const expected = fromNonZero(
    [data.temperature_entering_dry_bulb, targets.temperature_difference_evaporator, targets.superheat],
    (air, difference, superheat) => air - difference + superheat,
  );
  setIdeal(targets, 'temperature_suction_line_condenser', (fixed ? expected : undefined) ?? 55, 5, 10);
}

function setLiquidLineTarget(engine: EngineState): void {
  const { data, targets, metering_device, mode } = engine;
  const { subcooling, temperature_saturation_condenser: condensing } = targets;
  const below = fromNonZero([condensing, subcooling], (temperature, difference) => temperature - difference);
  if (isHeatPump(mode)) {
    setIdeal(targets, 'temperature_liquid_line', below, 5, 5);
    return;
  }
  const expected = fromNonZero(
    [data.temperature_outdoor_dry_bulb, targets.temperature_difference_condenser, subcooling],
    (outdoor, difference, cooled) => outdoor + difference - cooled,
  );
  const [low, high] = isFixedDevice(metering_device) ? [4, 5] : [3, 3];
  const held = headPressureControl(engine)?.pressure !== undefined && isEntered(subcooling);
  setIdeal(
    targets,
    'temperature_liquid_line',
    (held ? below : undefined) ?? expected ?? 90,
    firstNonZero(held ? targets.temperature_saturation_condenser_ideal_low : undefined, low),
    firstNonZero(held ? targets.temperature_saturation_condenser_ideal_high : undefined, high),
  );
}

function setApproachTarget(engine: EngineState): void {
  const { targets, mode } = engine;
  const expected = fromNonZero(
    [targets.temperature_difference_condenser, targets.subcooling],
    (difference, cooled) => difference - cooled,
  );
  const [low, high] = expected === undefined ? [5, 6] : [3, 3];
  if (isHeatPump(mode)) setIdeal(targets, 'approach', 5, 3, 3);
  else if (headPressureControl(engine)?.pressure !== undefined) {
    setIdeal(targets, 'approach', undefined, undefined, undefined);
  } else if (mode === 'Refrigeration') setIdeal(targets, 'approach', expected ?? 7, low, high);
  else {
    const target = nonZero(targets.approach_user_defined) ?? expected ?? 7;
    if (target < 0) setIdeal(targets, 'approach', 0, 0, high);
    else setIdeal(targets, 'approach', target, low, high);
  }
}

export function setLiquidLineTargets(engine: EngineState): void {
  setLiquidLineTarget(engine);
  setApproachTarget(engine);
  const target = readingOf(engine.targets.temperature_liquid_line);
  if (target === undefined) setGauge(engine.targets, 'temperature_liquid_line', undefined, undefined);
  else setGauge(engine.targets, 'temperature_liquid_line', target - 40, target + 40);
}

/** Oil breaks down above 225 °F. The reach above the target stays as it is: none. */
export function setDischargeLineTarget({ targets }: EngineState): void {
  targets.temperature_discharge_line = 225;
  targets.temperature_discharge_line_ideal_low = 125;
  setGauge(targets, 'temperature_discharge_line', 35, 300);
}
