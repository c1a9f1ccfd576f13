import type { EngineState } from '../state/engine-state';
import type { DataKey, SystemFault } from '../state/keys';
import { expectedSubcooling } from '../targets/liquid-line-targets';
import { followsChart, isHeatPump } from '../targets/system-under-test';

type Side = 'low' | 'right' | 'high';
type Signs = Partial<Record<DataKey, readonly Side[]>>;

const NOT_HIGH = ['low', 'right'] as const;
const NOT_LOW = ['right', 'high'] as const;

/** A device that lets too little through starves the coil, and holds the liquid back. */
const HELD_BACK: Signs = { superheat: ['low'], pressure_evaporator: NOT_LOW, subcooling: ['low'] };

/**
 * Faults that disturb the same readings get the same votes. Each of these readings alone shows that the fault isn't
 * there.
 */
const AGAINST: Partial<Record<SystemFault, Signs>> = {
  refrigerant_undercharge: { subcooling: NOT_LOW },
  refrigerant_overcharge: { subcooling: ['low'], approach: ['high'], pressure_evaporator: ['low'] },
  dirty_condenser: { pressure_condenser: NOT_HIGH, approach: NOT_HIGH, temperature_liquid_line: NOT_HIGH },
  liquid_line_restriction: HELD_BACK,
  txv_bulb_charge_lost: { ...HELD_BACK, superheat: NOT_HIGH },
  txv_bulb_loose: { superheat: NOT_LOW, pressure_evaporator: ['low'] },
  // The hot condenser explains the hot line.
  check_liquid_line_probe_placement: { pressure_condenser: ['high'] },
};
/** The indoor coil is the evaporator. */
const AGAINST_IN_COOLING: typeof AGAINST = {
  low_airflow: { superheat: ['high'], pressure_evaporator: ['high'] },
  high_airflow: { pressure_evaporator: ['low'] },
  return_duct_leakage_suspected: { pressure_evaporator: ['low'] },
  // The coil is too warm, not the supply air too cold.
  supply_air_probe_in_los: { pressure_evaporator: ['high'] },
};
/** A box that is still warm loads its system like these. */
const LIKE_A_WARM_BOX: readonly SystemFault[] = [
  'dirty_condenser',
  'refrigerant_overcharge',
  'txv_bulb_loose',
  'oversized_or_missing_piston',
];

const SIDES = { '-1': 'low', 0: 'right', 1: 'high' } as const;

/** The range of an air conditioner's fixed device says little: below this much less than usual, °F, liquid is missing. */
const LESS_SUBCOOLING = 3;

function sideOf(engine: EngineState, quantity: DataKey): Side | undefined {
  const verdict = engine.diagnostics[quantity]?.target_ref;
  const side = verdict === 0 || verdict === 1 || verdict === -1 ? SIDES[verdict] : undefined;
  if (quantity !== 'subcooling' || !followsChart(engine) || !side || side === 'high') return side;
  return Number(engine.data.subcooling) < Number(expectedSubcooling(engine)) - LESS_SUBCOOLING ? 'low' : 'right';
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
  if (isHeatPump(mode)) return;
  drop(AGAINST_IN_COOLING);
  const suction = sideOf(engine, 'pressure_evaporator');
  // Warm air loads both coils: it never raises the head pressure alone.
  if (sideOf(engine, 'pressure_condenser') === 'high' && suction === 'right')
    faults.high_airflow = faults.return_duct_leakage_suspected = 0;
  const warmBox = mode === 'Refrigeration' && sideOf(engine, 'temperature_entering_dry_bulb') === 'high';
  if (warmBox && suction === 'high') for (const fault of LIKE_A_WARM_BOX) faults[fault] = 0;
}
