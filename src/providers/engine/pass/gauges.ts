import type { EngineState } from '../state/engine-state';
import type { Reading } from '../state/keys';
import { hasReading, isEntered } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import { fromReadings, nonZero, readingOf } from '../formulas/amounts';
import { pressureAt } from '../targets/saturation-targets';
import { isNonInvasive } from '../state/mode-and-device';
import { GAUGE_CONNECTED } from './test-mode';

/**
 * The pressures that the gauges would show if the system ran as it should, psig: from the targets of the previous pass.
 * They stand in for the gauges in the non-invasive modes; 0 is none. When this pass has its own targets, they renew them
 * (`setSaturationTargets`).
 */
export function setGhostPressures(engine: EngineState): void {
  const { data, targets } = engine;
  const expected = (side: Side, air: Reading): number => {
    const known = hasReading(air) && isEntered(targets[`temperature_difference_${side}`]);
    const pressure = pressureAt(engine, readingOf(targets[`temperature_saturation_${side}`]), side);
    return (known ? pressure : undefined) ?? 0;
  };
  data.pressure_evaporator_ghost = expected('evaporator', data.temperature_entering_dry_bulb);
  data.pressure_condenser_ghost = expected('condenser', data.temperature_outdoor_dry_bulb);
}

/** Empties what is no pressure, shows or hides the live needles, and compares both sides. */
export function readGauges({ mode, data, screen }: EngineState): void {
  if (!hasReading(data.pressure_evaporator)) data.pressure_evaporator = null;
  if (!hasReading(data.pressure_condenser)) data.pressure_condenser = null;

  const { pressure_evaporator: evaporator, pressure_condenser: condenser } = data;
  const connected = Number(evaporator) >= GAUGE_CONNECTED || Number(condenser) >= GAUGE_CONNECTED;
  if (!isNonInvasive(mode) || connected) screen.hideGhostNeedles();
  else screen.showGhostNeedles();

  // The low side may be at 0 psig, the high side of a system under test is not.
  data.compression_ratio = fromReadings(
    [nonZero(condenser), evaporator, nonZero(data.pressure_atmospheric)],
    (high, low, atmosphere) => (high + atmosphere) / (low + atmosphere),
  );
}

/** No gauge can read less than a vacuum. */
export function limitVacuum({ data }: EngineState): void {
  const atmosphere = nonZero(data.pressure_atmospheric);
  if (atmosphere === undefined) return;
  for (const key of ['pressure_condenser', 'pressure_evaporator'] as const)
    if (Number(data[key]) < -atmosphere) data[key] = -atmosphere;
}
