import type { Side } from '../formulas/refrigerant-table';
import { saturationForSHSC, saturationPressure, saturationTemperature } from '../formulas/saturation';
import type { EngineState } from '../state/engine-state';
import { fromNonZero, fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { setIdeal } from './band';
import { headPressureControl, type HeadPressureControl } from './head-pressure-control';
import { isHeatPumpHeating, workingPressure } from '../state/mode-and-device';

/** The gauge pressure, psig, at which the active refrigerant saturates at a temperature, °F. */
export const pressureAt = (engine: EngineState, temperature: Amount, side: Side): Amount =>
  temperature === undefined
    ? undefined
    : readingOf(saturationPressure(engine.refrigerant, temperature, side, readingOf(engine.data.pressure_atmospheric)));

/**
 * A blend boils and condenses over a range. Superheat is measured from its upper end, the dew point, and subcooling
 * from its lower one, the bubble point: that end for a gauge pressure, °F.
 */
export const endOfGlide = ({ refrigerant, data }: EngineState, pressure: Amount, side: Side): Amount =>
  pressure === undefined
    ? undefined
    : saturationForSHSC(refrigerant, pressure, side, readingOf(data.pressure_atmospheric));

const shownSaturation = ({ refrigerant, data }: EngineState, pressure: Amount, side: Side): Amount =>
  pressure === undefined
    ? undefined
    : saturationTemperature(refrigerant, pressure, side, readingOf(data.pressure_atmospheric));

/** From this glide on, °F, a blend counts as one of high glide, though the table doesn't mark it. */
const HIGH_GLIDE = 5;

/**
 * Whether the glide is too large to be ignored. That of most blends is a few degrees: their lines are compared with the
 * temperature that is shown.
 */
function isHighGlide(engine: EngineState, pressure: Amount): boolean {
  const [dew, bubble] = [endOfGlide(engine, pressure, 'evaporator'), endOfGlide(engine, pressure, 'condenser')];
  return (
    engine.refrigerant.high_glide ?? (fromReadings([dew, bubble], (top, bottom) => top - bottom) ?? 0) >= HIGH_GLIDE
  );
}

/** The saturation temperature with which the temperatures of the lines are compared, °F. */
export const lineSaturation = (engine: EngineState, pressure: Amount, side: Side): Amount =>
  isHighGlide(engine, pressure) ? endOfGlide(engine, pressure, side) : shownSaturation(engine, pressure, side);

/** How far `lineSaturation` lies above the temperature that is shown for the pressure, °F. */
export const glideOffset = (engine: EngineState, pressure: Amount, side: Side): number =>
  fromReadings(
    [lineSaturation(engine, pressure, side), shownSaturation(engine, pressure, side)],
    (line, shown) => line - shown,
  ) ?? 0;

/** Reads the saturation temperatures off the pressures: the target ones where no gauges are connected. */
export function setSaturationTemperatures(engine: EngineState): void {
  const { data, refrigerant } = engine;
  const at = (side: Side) =>
    saturationTemperature(
      refrigerant,
      readingOf(workingPressure(engine, side)) ?? 0,
      side,
      readingOf(data.pressure_atmospheric),
    );
  data.temperature_saturation_evaporator = at('evaporator');
  data.temperature_saturation_condenser = at('condenser');
}

/** The indoor coil condenses and the outdoor coil evaporates: both follow the outdoor air. */
function setHeatPumpTargets({ data, targets }: EngineState): void {
  const outdoor = data.temperature_outdoor_dry_bulb;
  const evaporator = fromReadings([outdoor], (air) => 0.7479 * air - 0.6864);
  const condenser = fromReadings([outdoor], (air) => 0.6 * air + 75.5);
  setIdeal(targets, 'temperature_saturation_evaporator', evaporator, 4, 4);
  setIdeal(targets, 'temperature_saturation_condenser', condenser, 11, 11);
}

/**
 * How far above its target the condenser's difference to the outdoor air may be, °F, while a control holds the head
 * pressure up: as far as that pressure may be.
 */
function reachWhileHeld(engine: EngineState, { maximumPressure, saturation }: HeadPressureControl): Amount {
  const { data, targets } = engine;
  const highest = saturation
    ? saturation.target + saturation.reach
    : shownSaturation(engine, maximumPressure, 'condenser');
  return fromReadings(
    [highest, data.temperature_outdoor_dry_bulb, targets.temperature_difference_condenser],
    (condensing, air, difference) => condensing - air - difference,
  );
}

function setRefrigerationTargets(engine: EngineState): void {
  const { data, targets } = engine;
  const record = engine.globalVars.equipmentOf()?.targets;
  // Most freezers are kept at 0 °F.
  const box = readingOf(record?.box_temperature);
  const evaporator = fromNonZero([record?.temperature_difference_evaporator], (difference) => Number(box) - difference);
  const condenser = fromReadings(
    [nonZero(targets.temperature_difference_condenser), data.temperature_outdoor_dry_bulb],
    (difference, air) => difference + air,
  );
  const control = headPressureControl(engine);
  const held = control?.saturation;
  const reach = held?.reach ?? 3;
  setIdeal(targets, 'temperature_saturation_evaporator', evaporator, 3, 3);
  setIdeal(targets, 'temperature_saturation_condenser', held?.target ?? condenser, reach, reach);
  targets.temperature_difference_evaporator_ideal_low = 3;
  targets.temperature_difference_evaporator_ideal_high = 3;
  targets.temperature_difference_condenser_ideal_low = reach;
  targets.temperature_difference_condenser_ideal_high = control ? reachWhileHeld(engine, control) : reach;
}

/** How far humid return air, whose latent heat loads the coils, raises both targets, °F. */
function humidityRise(
  { data, globalVars }: EngineState,
  evaporator: Amount,
): { evaporator: number; condenser: number } {
  const humidity = readingOf(data.relative_humidity_entering);
  const dewPoint = readingOf(data.dew_point_entering);
  const known = humidity !== undefined && dewPoint !== undefined && evaporator !== undefined;
  const excess = known && humidity > 65 && !globalVars.isBenchmarked() ? dewPoint - evaporator - 10 : 0;
  if (!(excess > 0)) return { evaporator: 0, condenser: 0 };
  return { evaporator: excess < 10 ? 0.6 * excess : 6, condenser: excess < 20 ? 0.55 * excess : 11 };
}

/** How far from its target a coil may be in cooling, °F. */
export const COIL_REACH = 3;

/** How warm an air conditioner's coil should be, °F, unless the return air is humid. */
export function saturationInDryAir({ data, targets }: EngineState, side: Side): Amount {
  const { temperature_entering_dry_bulb: indoor, temperature_outdoor_dry_bulb: outdoor } = data;
  const { temperature_difference_evaporator: below, temperature_difference_condenser: above } = targets;
  return side === 'condenser'
    ? fromReadings([nonZero(above), outdoor], (difference, air) => difference + air)
    : fromReadings([indoor, nonZero(below)], (air, difference) => air - difference);
}

function setCoolingTargets(engine: EngineState): void {
  const { data, targets } = engine;
  const condenser = saturationInDryAir(engine, 'condenser');
  const evaporator = saturationInDryAir(engine, 'evaporator');
  const rise = humidityRise(engine, evaporator);
  const evaporatorTarget = evaporator === undefined ? undefined : evaporator + rise.evaporator;
  const condenserTarget = condenser === undefined ? undefined : condenser + rise.condenser;
  setIdeal(targets, 'temperature_saturation_evaporator', evaporatorTarget, COIL_REACH, COIL_REACH);
  setIdeal(targets, 'temperature_saturation_condenser', condenserTarget, COIL_REACH, COIL_REACH);
  // The pass began with the ghost pressures of the previous targets. The needles and the saved test are to have those
  // of the present ones.
  data.pressure_evaporator_ghost = nonZero(pressureAt(engine, evaporatorTarget, 'evaporator')) ?? 0;
  data.pressure_condenser_ghost = nonZero(pressureAt(engine, condenserTarget, 'condenser')) ?? 0;
  setSaturationTemperatures(engine);
}

/**
 * The saturation temperatures at which the system should run; in the cooling modes also the pressures they stand for.
 */
export function setSaturationTargets(engine: EngineState): void {
  if (isHeatPumpHeating(engine.mode)) setHeatPumpTargets(engine);
  else if (engine.mode === 'Refrigeration') setRefrigerationTargets(engine);
  else setCoolingTargets(engine);
}
