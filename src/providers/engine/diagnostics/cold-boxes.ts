// Coolers and freezers vote like air conditioners. But a sound one that is still warm, whose condenser stands in the cold
// or whose suction line runs along the capillary tube reads like a faulty one. How far the coil is below its air tells
// them apart: it is much further than designed only where it lacks air or refrigerant.
import { readingOrNaN } from '../formulas/loose-numbers';
import type { EngineState } from '../state/engine-state';
import type { SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { condenserHeat, FAR_TOO_HOT, standingOf, withdraw } from './contradictions';
import { isExpansionValve, isPumpedEmpty } from './fault-checks';
import { show } from './rank-faults';

/** How far below its air a coil is, °F, where nobody has entered its design: hardly any is built to be further. */
const USUAL_DIFFERENCE = 20;
/** Up to so many °F further below its air than designed, a coil gets enough air and refrigerant. */
const WELL_FED = 8;
/** From here on a coil lacks air, °F, if its valve still holds the superheat. */
const WITHOUT_AIR = 15;
/** With less superheat than this, °F, liquid leaves the coil. */
const FLOODED = 3;
/** In cold weather the condenser is held up, but below this, °F. */
const HELD_UP = 100;
/** °F of condensing for each °F that the box is too warm. */
const BY_WARM_BOX = 0.35;

const OF_STARVED_COIL: readonly SystemFault[] = [
  'refrigerant_undercharge',
  'liquid_line_restriction',
  'txv_bulb_charge_lost',
  'suction_line_temp_high',
];

/** How much too warm the box is, °F. */
const warmthOf = ({ data, targets }: EngineState): number =>
  Math.max(readingOrNaN(data.temperature_entering_dry_bulb) - readingOrNaN(targets.temperature_entering_dry_bulb), 0) ||
  0;

function judgeCondenser(engine: EngineState): void {
  const heat = condenserHeat(engine);
  const isHeldUp = heat > FAR_TOO_HOT && Number(knownReading(engine, 'temperature_saturation_condenser')) < HELD_UP;
  const isWarm = standingOf(engine, 'temperature_entering_dry_bulb') === 'high';
  if (isHeldUp || (isWarm && heat - BY_WARM_BOX * warmthOf(engine) <= FAR_TOO_HOT))
    withdraw(engine.diagnostics.system_wide, 'dirty_condenser', 'refrigerant_overcharge');
}

function judgeCoil(engine: EngineState): void {
  const { targets, metering_device, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const designed =
    readingOrNaN(targets.temperature_entering_dry_bulb) - readingOrNaN(targets.temperature_saturation_evaporator);
  const below = readingOrNaN(knownReading(engine, 'temperature_difference_evaporator'));
  const further = below - (Number.isNaN(designed) ? USUAL_DIFFERENCE : designed);
  const superheat = standingOf(engine, 'superheat');
  const suction = standingOf(engine, 'pressure_evaporator');

  if (superheat === 'high') withdraw(faults, 'refrigerant_overcharge', 'low_airflow');
  else withdraw(faults, 'refrigerant_undercharge');
  if (further <= WELL_FED) withdraw(faults, 'low_airflow');
  if (further - warmthOf(engine) <= WELL_FED) {
    withdraw(faults, ...OF_STARVED_COIL);
    // The line may be as warm as the liquid that it cools.
    if (diagnostics.temperature_suction_line_condenser) diagnostics.temperature_suction_line_condenser.score = 0;
  }
  if (suction === 'high' && standingOf(engine, 'temperature_entering_dry_bulb') === 'high')
    withdraw(faults, 'txv_bulb_loose', 'oversized_or_missing_piston');

  if (!isExpansionValve(metering_device)) return;
  const isSteady = superheat === 'right' && standingOf(engine, 'subcooling') !== 'low';
  if (isSteady && suction !== 'high' && further > WITHOUT_AIR) show(engine, 'low_airflow');
  // While the compressor stands still, there is no superheat either. But then the coil is as warm as its air.
  const isFlooded = Number(knownReading(engine, 'superheat')) < FLOODED && below > 0;
  if (isFlooded && below - designed <= WELL_FED) show(engine, 'txv_bulb_loose');
}

/** Corrects what the votes say of a cooler or freezer. */
export function judgeColdBox(engine: EngineState): void {
  if (engine.mode !== 'Refrigeration') return;
  if (isPumpedEmpty(engine)) {
    withdraw(engine.diagnostics.system_wide, ...OF_STARVED_COIL, 'low_airflow');
    // Liquid in the condenser can't get out. Where there is none, it has leaked.
    const hasLiquid = Number(knownReading(engine, 'subcooling')) > 0;
    return show(engine, hasLiquid ? 'liquid_line_restriction' : 'refrigerant_undercharge');
  }
  judgeCondenser(engine);
  judgeCoil(engine);
}
