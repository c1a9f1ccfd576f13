import { readingOrNaN } from '../calculations/loose-numbers';
import type { EngineState } from '../state/engine-state';
import type { DataKey, SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { expectedSubcooling, usualApproach } from '../targets/liquid-line-targets';
import { followsChart, isHeatPump } from '../targets/system-under-test';

type Side = 'low' | 'right' | 'high';
type Signs = Partial<Record<DataKey, readonly Side[]>>;

const NOT_HIGH = ['low', 'right'] as const;
const NOT_LOW = ['right', 'high'] as const;

/** A device that lets too little through starves the coil, and holds the liquid back. */
const HELD_BACK: Signs = { superheat: NOT_HIGH, pressure_evaporator: NOT_LOW, subcooling: ['low'] };

/**
 * Faults that disturb the same readings get the same votes. Each of these readings alone shows that the fault isn't
 * there.
 */
const AGAINST: Partial<Record<SystemFault, Signs>> = {
  refrigerant_undercharge: { subcooling: NOT_LOW, pressure_evaporator: ['high'] },
  refrigerant_overcharge: { subcooling: ['low'], approach: ['high'], pressure_evaporator: ['low'] },
  dirty_condenser: { approach: NOT_HIGH, temperature_liquid_line: NOT_HIGH },
  liquid_line_restriction: HELD_BACK,
  txv_bulb_charge_lost: HELD_BACK,
  // It empties the condenser into the coil.
  oversized_or_missing_piston: { superheat: NOT_LOW, subcooling: NOT_LOW },
  txv_bulb_loose: { superheat: NOT_LOW, pressure_evaporator: ['low'] },
  // The hot condenser explains the hot line.
  check_liquid_line_probe_placement: { pressure_condenser: ['high'] },
};
/** An air conditioner's head pressure has an allowance for humid air. */
const AGAINST_ELSEWHERE: typeof AGAINST = { dirty_condenser: { pressure_condenser: NOT_HIGH } };
/** The chart gives the superheat of the right charge. */
const AGAINST_BY_CHART: typeof AGAINST = {
  refrigerant_undercharge: { superheat: NOT_HIGH },
  refrigerant_overcharge: { superheat: NOT_LOW },
};
/** The indoor coil is the evaporator. */
const AGAINST_IN_COOLING: typeof AGAINST = {
  low_airflow: { superheat: ['high'], pressure_evaporator: ['high'] },
  high_airflow: { pressure_evaporator: ['low'] },
  return_duct_leakage_suspected: { pressure_evaporator: ['low'] },
  // The coil is too warm, or the air as cold as it should be.
  supply_air_probe_in_los: { pressure_evaporator: ['high'], temperature_split: NOT_HIGH },
};
/** A box that is still warm loads its system like these. */
const LIKE_A_WARM_BOX: readonly SystemFault[] = [
  'suction_line_temp_high',
  'refrigerant_overcharge',
  'txv_bulb_loose',
  'oversized_or_missing_piston',
];

const SIDES = { '-1': 'low', 0: 'right', 1: 'high' } as const;

function sideOf(engine: EngineState, quantity: DataKey): Side | undefined {
  const verdict = engine.diagnostics[quantity]?.target_ref;
  const side = verdict === 0 || verdict === 1 || verdict === -1 ? SIDES[verdict] : undefined;
  if (quantity !== 'subcooling' || !followsChart(engine) || !side || side === 'high') return side;
  // The range of an air conditioner's fixed device says little.
  return Number(engine.data.subcooling) < Number(expectedSubcooling(engine)) ? 'low' : 'right';
}

/** °F above its target that can't come from a wrong guess at the condenser's size, nor from a heavy load. */
export const FAR_TOO_HOT = 6;
/** A starved coil has this much more superheat than its chart says, °F; a charge that is nearly right has less. */
const STARVED = 12;
/** More subcooling than usual, °F, that only liquid which is held back can have beside a high superheat. */
const FULL = 5;
/** The subcooling, °F, that a piston leaves at most when it lets too much through. */
const EMPTY = 5;
/** °F */
const GAUGE_INACCURACY = 1;
const CLAMP_INACCURACY = 3;

/** A warm box raises the condensing temperature by less than this, °F; a dead fan by more. */
const PULLING_DOWN = 20;

/** Without the allowance for humid air, which would hide dirt. */
export const usualCondensing = ({ mode, data, targets }: EngineState): number =>
  mode === 'Refrigeration'
    ? readingOrNaN(targets.temperature_saturation_condenser)
    : readingOrNaN(data.temperature_outdoor_dry_bulb) + readingOrNaN(targets.temperature_difference_condenser);

/** Withdraws the faults whose readings are out of range, but not as far as the fault would drive them. */
function dropExaggerated(engine: EngineState): void {
  const { data, targets, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const condensing = readingOrNaN(knownReading(engine, 'temperature_saturation_condenser'));
  const coil = readingOrNaN(knownReading(engine, 'temperature_saturation_evaporator'));
  const liquidLine = readingOrNaN(data.temperature_liquid_line);
  // Dirt raises the condensing temperature and the liquid's alike.
  const approachExcess = readingOrNaN(data.approach) - readingOrNaN(usualApproach(engine));
  if (condensing - usualCondensing(engine) <= FAR_TOO_HOT || approachExcess <= FAR_TOO_HOT) faults.dirty_condenser = 0;
  // Only a clamp in the wrong place is hotter than the condenser.
  if (liquidLine < condensing + CLAMP_INACCURACY) faults.check_liquid_line_probe_placement = 0;
  // Too much air warms the coil.
  if (coil < readingOrNaN(targets.temperature_saturation_evaporator) - GAUGE_INACCURACY)
    faults.high_airflow = faults.return_duct_leakage_suspected = 0;
  if (!followsChart(engine)) return;
  const [superheat, subcooling] = [readingOrNaN(data.superheat), readingOrNaN(data.subcooling)];
  if (superheat < readingOrNaN(targets.superheat) + STARVED && subcooling < Number(expectedSubcooling(engine)) + FULL)
    faults.liquid_line_restriction = 0;
  if (subcooling > EMPTY) faults.oversized_or_missing_piston = 0;
}

/** Withdraws the faults that a reading speaks against. */
export function dropContradicted(engine: EngineState): void {
  const { mode, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const drop = (against: typeof AGAINST) => {
    for (const [fault, signs] of Object.entries(against))
      for (const [quantity, sides] of Object.entries(signs)) {
        const side = sideOf(engine, quantity as DataKey);
        if (side && sides.includes(side)) faults[fault as SystemFault] = 0;
      }
  };
  drop(AGAINST);
  if (mode !== 'efficiency') drop(AGAINST_ELSEWHERE);
  if (isHeatPump(mode)) return;
  // Too little air hides the superheat that a low charge causes.
  if (followsChart(engine) && !((faults.low_airflow ?? 0) > 1)) drop(AGAINST_BY_CHART);
  dropExaggerated(engine);
  drop(AGAINST_IN_COOLING);
  const suction = sideOf(engine, 'pressure_evaporator');
  // Warm air loads both coils: it never raises the head pressure alone.
  if (sideOf(engine, 'pressure_condenser') === 'high' && suction === 'right')
    faults.high_airflow = faults.return_duct_leakage_suspected = 0;
  const warmBox = mode === 'Refrigeration' && sideOf(engine, 'temperature_entering_dry_bulb') === 'high';
  if (!warmBox || suction !== 'high') return;
  for (const fault of LIKE_A_WARM_BOX) faults[fault] = 0;
  const condensing = readingOrNaN(knownReading(engine, 'temperature_saturation_condenser'));
  if (condensing - usualCondensing(engine) < PULLING_DOWN) faults.dirty_condenser = 0;
}
