// A system that has failed, whose probes are in the wrong place or that is read by another refrigerant's curves often has
// readings that look like something else to all other rules: those are made for systems that run. So this is asked first.
import { readingOrNaN } from '../formulas/loose-numbers';
import type { Side } from '../formulas/refrigerant-table';
import type { EngineState } from '../state/engine-state';
import type { DataKey, SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { gaugePressure, isHeatPumpHeating, isNonInvasive } from '../state/mode-and-device';
import { isRestingBox } from './cold-boxes';

/** How far apart the pressures of a compressor that builds none may be, as a share of the suction pressure. */
const SAME = 0.15;
/** °F that a resting system condenses above the warmest air at most: its outdoor unit may stand in the sun. */
const IN_THE_SUN = 15;
/** °F that a system condenses below the coldest air at most, as long as it holds any liquid. */
const WITHOUT_LIQUID = 20;
/** °F. In cooling, the suction line of a coil without ice is hardly ever colder. */
const ICED_LINE = 26;
const FREEZING = 32;
/** °F that the suction line of a heat pump is below the outdoor air once ice has closed the outdoor coil. */
const ICED_OUTDOORS = 20;
/** °F. A coil that works cools its air by more than this. */
const NOT_COOLED = 1;
/** °F by which only a compressor that runs makes the air colder, and only something hot makes it warmer. */
const CHANGED = 10;
/** °F that a coil is below the return air at least when it gets so little refrigerant that the air stays warm. */
const STARVED_COIL = 45;
/** °F by which a line contradicts its own coil, or its air: clamps and gauges err by less. */
const IMPOSSIBLE = 8;
/** °F between the two lines when their clamps are swapped. */
const SWAPPED = 15;

const MISPLACED_PROBES: SystemFault = 'check_liquid_line_probe_placement';

const temperature = (engine: EngineState, key: DataKey): number => readingOrNaN(knownReading(engine, key));
const outdoorAir = (engine: EngineState) => temperature(engine, 'temperature_outdoor_dry_bulb');
const returnAir = (engine: EngineState) => temperature(engine, 'temperature_entering_dry_bulb');
const suctionLine = (engine: EngineState) => temperature(engine, 'temperature_suction_line_condenser');
const liquidLine = (engine: EngineState) => temperature(engine, 'temperature_liquid_line');
const condensing = (engine: EngineState) => temperature(engine, 'temperature_saturation_condenser');

/** The coldest or the warmest of the outdoor and the return air; not a number where neither is known. */
function airAt(end: 'coldest' | 'warmest', engine: EngineState): number {
  const known = [outdoorAir(engine), returnAir(engine)].filter((reading) => !Number.isNaN(reading));
  if (!known.length) return NaN;
  return end === 'coldest' ? Math.min(...known) : Math.max(...known);
}

/** °F by which the air is warmer behind the indoor unit. */
const heatedBy = (engine: EngineState): number =>
  temperature(engine, 'temperature_leaving_dry_bulb') - returnAir(engine);

/** Whether this circuit cools or heats the house. Strips heat it, too, and another circuit may cool it. */
const isAtWork = (engine: EngineState): boolean =>
  isHeatPumpHeating(engine.mode)
    ? heatedBy(engine) > CHANGED && liquidLine(engine) > returnAir(engine) + IMPOSSIBLE
    : heatedBy(engine) < -CHANGED && (!engine.multi_circuit_mode || suctionLine(engine) < returnAir(engine) - CHANGED);

/**
 * Whether the app goes by another refrigerant than the unit holds. At work, no condenser is colder than the air that it
 * heats and than its own liquid, and no coil warmer than the air that it cools and than its own gas.
 */
function isOtherRefrigerant(engine: EngineState): boolean {
  if (engine.mode === 'Refrigeration' || isNonInvasive(engine.mode) || !isAtWork(engine)) return false;
  const [outdoors, supplyAir] = [outdoorAir(engine), temperature(engine, 'temperature_leaving_dry_bulb')];
  const [heated, cooled] = isHeatPumpHeating(engine.mode) ? [supplyAir, outdoors] : [outdoors, supplyAir];
  const evaporating = temperature(engine, 'temperature_saturation_evaporator');
  // Where nobody has measured the air outdoors, the lines tell it alone.
  return (
    (condensing(engine) < liquidLine(engine) - IMPOSSIBLE && !(condensing(engine) >= heated)) ||
    (evaporating > suctionLine(engine) + IMPOSSIBLE && !(evaporating <= cooled))
  );
}

/** The head pressure over the suction pressure, both counted from vacuum; not a number without gauges. */
function pressureRatio(engine: EngineState): number {
  if (isNonInvasive(engine.mode)) return NaN;
  const atmosphere = readingOrNaN(engine.data.pressure_atmospheric);
  const absolute = (side: Side) => readingOrNaN(gaugePressure(engine, side)) + atmosphere;
  return absolute('condenser') / absolute('evaporator');
}

/** Whether none of the refrigerant is liquid any more. */
const isEmpty = (engine: EngineState): boolean =>
  pressureRatio(engine) >= 1 - SAME && condensing(engine) < airAt('coldest', engine) - WITHOUT_LIQUID;

/** The refrigerant's table ends above a deep vacuum, in which two gauges hardly agree. */
const isEvacuated = (engine: EngineState): boolean =>
  Number.isNaN(condensing(engine)) &&
  (['evaporator', 'condenser'] as const).every((side) => Number(gaugePressure(engine, side)) < 0);

function failureOfPressures(engine: EngineState): SystemFault | undefined {
  if (isEvacuated(engine)) return 'refrigerant_undercharge';
  const ratio = pressureRatio(engine);
  if (ratio < 1 - SAME) return MISPLACED_PROBES;
  const isSame = ratio <= 1 + SAME;
  // Only a compressor that runs makes the gas so hot, or the air so cold: then both gauges are on one side of it. But
  // the air may be cooled by another circuit.
  const cools = !engine.multi_circuit_mode && heatedBy(engine) < -CHANGED;
  const runs = condensing(engine) > airAt('warmest', engine) + IN_THE_SUN || cools;
  if (isSame && runs) return MISPLACED_PROBES;
  if (!isSame && isOtherRefrigerant(engine)) return MISPLACED_PROBES;
  if (isEmpty(engine)) return 'refrigerant_undercharge';
  return isSame ? 'compressor_bad_valves_open_bypass' : undefined;
}

const hasSwappedClamps = (engine: EngineState): boolean =>
  suctionLine(engine) > airAt('warmest', engine) &&
  liquidLine(engine) < outdoorAir(engine) &&
  liquidLine(engine) < suctionLine(engine) - SWAPPED;

/** Whether ice has closed the coil that is to take up heat. */
function isFrozen(engine: EngineState): boolean {
  const line = suctionLine(engine);
  if (isHeatPumpHeating(engine.mode)) return line < FREEZING && line < outdoorAir(engine) - ICED_OUTDOORS;
  const coil = isNonInvasive(engine.mode) ? NaN : temperature(engine, 'temperature_saturation_evaporator');
  // Liquid that is being added makes the line cold, too.
  return line < ICED_LINE && !(coil > FREEZING) && !(line >= outdoorAir(engine));
}

/** Whether the air stays as warm as it is, though the coil doesn't lack refrigerant. Right after a start it does. */
const isNotCooled = (engine: EngineState): boolean =>
  heatedBy(engine) > -NOT_COOLED &&
  // Air probes alone may still lie side by side.
  !Number.isNaN(suctionLine(engine)) &&
  temperature(engine, 'temperature_saturation_evaporator') > returnAir(engine) - STARVED_COIL &&
  !engine.diagnostics.system_wide.stability;

/**
 * What has failed, so that the other readings say nothing of the system; mostly nothing. A cold box has rules of its own
 * for its coil and its air.
 */
export function failureOf(engine: EngineState): SystemFault | undefined {
  if (isRestingBox(engine)) return undefined;
  const isCooling = engine.mode !== 'Refrigeration' && !isHeatPumpHeating(engine.mode);
  const ofPressures = failureOfPressures(engine);
  // A reversing valve that is stuck in heating also makes both of its gauges show hot gas.
  if (isCooling && heatedBy(engine) > CHANGED && (!ofPressures || ofPressures === MISPLACED_PROBES))
    return 'reversing_valve_bypassing';
  if (ofPressures) return ofPressures;
  if (hasSwappedClamps(engine)) return MISPLACED_PROBES;
  if (engine.mode === 'Refrigeration') return undefined;
  if (isFrozen(engine)) return 'low_airflow_evaporator_frozen';
  return isCooling && isNotCooled(engine) ? 'reversing_valve_bypassing' : undefined;
}

/** The same, unless the user has dismissed it. */
export function listedFailure(engine: EngineState): SystemFault | undefined {
  const failure = failureOf(engine);
  return failure && !engine.diagnostics.multi_point_analysis_cleared?.includes(failure) ? failure : undefined;
}
