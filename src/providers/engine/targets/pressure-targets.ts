/*
 * Turns the target saturation temperatures of both coils into gauge pressure targets with their
 * bands, and those into a target for the compression ratio. Everything is kept in
 * `engine.targets`, so order matters: the saturation targets come first, then both pressure
 * targets, and the ratio last. The needle angles are computed from the same targets and written
 * nowhere.
 */
import { hasReading } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import type { EngineState } from '../state/engine-state';
import { fromNonZero, readingOf, type Amount } from '../formulas/amounts';
import { setIdeal } from './band';
import { headPressureControl } from './head-pressure-control';
import { COIL_REACH, pressureAt } from './saturation-targets';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { shownReach } from './wider-bands';

/** The pressures between which a side's saturation temperature stays within reach of its target. */
function setPressureBand(engine: EngineState, side: Side, target: Amount, reach: number): void {
  const saturation = readingOf(engine.targets[`temperature_saturation_${side}`]) ?? NaN;
  const at = (temperature: number) => pressureAt(engine, temperature, side) ?? NaN;
  // Bands are stored as distances from the target, not as pressures. With a saturation target of
  // 40 °F and a reach of 3, the edges are the pressures at 37 and 43 °F. The upper distance is
  // usually the larger one, because saturation pressure climbs faster as it gets warmer.
  const low = fromNonZero([target], (pressure) => pressure - at(saturation - reach));
  const high = fromNonZero([target], (pressure) => at(saturation + reach) - pressure);
  setIdeal(engine.targets, `pressure_${side}`, target, low, high);
}

/** The pressure at the target temperature of a side. 0 °F counts: a freezer's coil may be as cold. */
const targetPressure = (engine: EngineState, side: Side): Amount =>
  pressureAt(engine, readingOf(engine.targets[`temperature_saturation_${side}`]), side);

export function setCondenserPressureTarget(engine: EngineState): void {
  const { targets, mode } = engine;
  const control = headPressureControl(engine);
  const target = control?.pressure ?? targetPressure(engine, 'condenser');
  // A control's own limits replace the temperature band: a target of 200 between 180 and 230
  // reaches 20 down and 30 up. A limit that is undefined leaves its reach undefined.
  if (control && target) {
    const { minimumPressure, maximumPressure } = control;
    const low = minimumPressure === undefined ? undefined : target - minimumPressure;
    const high = maximumPressure === undefined ? undefined : maximumPressure - target;
    setIdeal(targets, 'pressure_condenser', target, low, high);
  } else setPressureBand(engine, 'condenser', target, isHeatPumpHeating(mode) ? 11 : COIL_REACH);
  targets.pressure_condenser_upper_bounds = engine.getRefrigerantPressureUpperBounds('condenser');
}

/**
 * The reach of 4 °F in heating equals the one `setHeatPumpTargets` gives this coil's saturation
 * temperature, so both bands describe the same range.
 */
export function setEvaporatorPressureTarget(engine: EngineState): void {
  setPressureBand(
    engine,
    'evaporator',
    targetPressure(engine, 'evaporator'),
    isHeatPumpHeating(engine.mode) ? 4 : COIL_REACH,
  );
  engine.targets.pressure_evaporator_upper_bounds = engine.getRefrigerantPressureUpperBounds('evaporator');
}

/** The ideal zone runs from the lowest ratio that the two pressure bands allow to the highest. */
export function setCompressionRatioTarget({ data, targets }: EngineState): void {
  const atmosphere = data.pressure_atmospheric;
  const { pressure_condenser: head, pressure_evaporator: suction } = targets;
  // Gauge pressures need the atmosphere added before they can be divided: 235.3 and 110.3 psig at
  // 14.7 give 250 / 125 = 2.
  const ratio = fromNonZero([head, suction, atmosphere], (pc, pe, atm) => (pc + atm) / (pe + atm));
  // Lowest head over highest suction. With reaches of 10 psi all round, the example gives 240 /
  // 135, about 1.78, and below 260 / 115, about 2.26.
  const lowest = fromNonZero(
    [head, targets.pressure_condenser_ideal_low, suction, targets.pressure_evaporator_ideal_high, atmosphere],
    (pc, pcLow, pe, peHigh, atm) => (pc - pcLow + atm) / (pe + peHigh + atm),
  );
  const highest = fromNonZero(
    [head, targets.pressure_condenser_ideal_high, suction, targets.pressure_evaporator_ideal_low, atmosphere],
    (pc, pcHigh, pe, peLow, atm) => (pc + pcHigh + atm) / (pe - peLow + atm),
  );
  // Edges become distances again: about 0.22 down and 0.26 up in that example.
  const low = fromNonZero([ratio, lowest], (target, edge) => target - edge);
  const high = fromNonZero([ratio, highest], (target, edge) => edge - target);
  setIdeal(targets, 'compression_ratio', ratio, low, high);
}

/** The needle angles of the two edges of a side's pressure band, or undefined when one has no place on the gauge. */
export function getTargetSaturationTemperature(
  engine: EngineState,
  side: Side,
): { low: number; high: number } | undefined {
  const { screen, targets } = engine;
  if (!hasReading(targets[`temperature_saturation_${side}`])) return undefined;
  const target = targets[`pressure_${side}`];
  const angle = (pressure: number) => screen.getRefrigerantPressureRatio(pressure, side) ?? NaN;
  // The low edge takes the wider band that is shown, which in humid cooling extends down to the
  // dry-air pressure. The high edge needs no such call, since `furthestRight` never widens a
  // pressure band upwards.
  const low = fromNonZero([target, shownReach(engine, `pressure_${side}`, '_ideal_low')], (at, width) =>
    angle(at - width),
  );
  const high = fromNonZero([target, targets[`pressure_${side}_ideal_high`]], (at, width) => angle(at + width));
  return low && high ? { low, high } : undefined;
}
