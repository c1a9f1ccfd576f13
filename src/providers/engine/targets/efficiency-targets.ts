/*
 * Sets the targets for efficiency, outdoor air, vapor line and power on the engine's shared
 * targets object. The seasonal rating leads to the momentary efficiency, which in cooling divides
 * the capacity target to give the power target. So setPowerTarget has to run after
 * setEfficiencyTargets and setCapacityTargets, or it works with values of an earlier run.
 */
import { BTUH_PER_WATT, calculationSEERToEER } from '../formulas/efficiency';
import type { EngineState } from '../state/engine-state';
import type { Reading } from '../state/keys';
import { fromNonZero, fromReadings, nonZero, type Amount } from '../formulas/amounts';
import { setGauge, setIdeal } from './band';
import { isHeatPumpHeating } from '../state/mode-and-device';

/** The middle of a seasonal efficiency band such as "13-16", or the start of an open one ("17+"). */
export function getTargetSEER(band: Reading): Amount {
  // "13-16" gives 14.5 and "17+" gives 17; text of another form, even a bare "14", gives
  // undefined.
  const [, from, to] = /^(\d+)(?:-(\d+)|\+)$/.exec(String(band)) ?? [];
  return from === undefined ? undefined : (Number(from) + Number(to ?? from)) / 2;
}

/** The seasonal rating, and the efficiency at this moment that belongs to it. */
export function setEfficiencyTargets(engine: EngineState): void {
  const { targets, globalVars, efficiency_seasonal, efficiency_seasonal_benchmark } = engine;
  const measured = globalVars.isBenchmarked() ? nonZero(efficiency_seasonal_benchmark) : undefined;
  const seasonal = measured ?? getTargetSEER(efficiency_seasonal);
  const top = fromNonZero([seasonal], (rating) => rating + 8) ?? 20;
  setIdeal(targets, 'efficiency_seasonal', seasonal, 2.5, 2.5);
  targets.efficiency_seasonal_upper_bounds = top;
  // Without a rating the seasonal target stays undefined, but 13 here still leaves setPowerTarget
  // a divisor in cooling.
  const efficiency = fromNonZero([seasonal], (rating) => calculationSEERToEER(rating)) ?? 13;
  setIdeal(targets, 'efficiency', efficiency, 0.9 * 2.5, 0.9 * 2.5);
  targets.efficiency_upper_bounds = 0.9 * top;
}

export function setOutdoorTargets({ mode, data, targets }: EngineState): void {
  if (isHeatPumpHeating(mode)) {
    setIdeal(targets, 'temperature_outdoor_dry_bulb', 32.5, 32.5, 32.5);
    setGauge(targets, 'temperature_outdoor_dry_bulb', -30, 100);
    targets.temperature_vapor_line = fromReadings([data.temperature_outdoor_dry_bulb], (air) => air + 110);
  } else {
    setIdeal(targets, 'temperature_outdoor_dry_bulb', 82.5, 12.5, 32.5);
    setGauge(targets, 'temperature_outdoor_dry_bulb', 55, 125);
    // Targets outlast a run, so this clears what an earlier run in heating left.
    targets.temperature_vapor_line = undefined;
  }
}

export function setPowerTarget({ mode, targets }: EngineState): void {
  const { capacity_total: capacity, cop, efficiency } = targets;
  // The COP has no unit, so heat is first turned into watts; efficiency is already Btu/h per watt:
  // 36000 / 12 = 3000 W, with a reach of 600 W.
  const power = isHeatPumpHeating(mode)
    ? fromNonZero([capacity, cop], (heat, ratio) => heat / BTUH_PER_WATT / ratio)
    : fromNonZero([capacity, efficiency], (cooling, ratio) => cooling / ratio);
  const reach = fromNonZero([power], (watts) => 0.2 * watts);
  setIdeal(targets, 'power_total', power, reach, reach);
  setGauge(targets, 'power_total', 0, 50000);
}
