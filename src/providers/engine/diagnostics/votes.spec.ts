/*
 * Pins the three vote tables by turning them round: the tables are kept by quantity, while the
 * expectations are written by fault. The helper walks rows and sides in order and gathers one
 * string of signs per fault, and each case compares the whole result with its expected record. The
 * order of the faults in that record is free, but the order of signs inside a string counts, so
 * swapping two rows that speak for the same fault fails the test.
 */
import { expect, it } from 'vitest';
import { COMMON_VOTES, EXPANSION_VALVE_VOTES, OTHER_DEVICE_VOTES, type VoteRow } from './votes';

/**
 * The keys match the side names of a row, so a side can look up its own sign.
 */
const SIDES = { above: '+', inside: '0', below: '-' } as const;

/** By fault: the readings that speak for it, and with `!` those that clear it, in the order in which they are asked. */
function byFault(rows: readonly VoteRow[]): Record<string, string> {
  // A list begins when a fault is first named, so a fault that no row mentions has no entry at
  // all, and an expected entry for it would fail the comparison.
  const signs: Record<string, string[]> = {};
  // Everything but the quantity stays in `effects`, to be looked up by side.
  for (const { quantity, ...effects } of rows)
    for (const side of ['above', 'inside', 'below'] as const) {
      // A side that a row leaves out has no effect and adds no sign.
      const { clears = [], votes = [], confirmsRestriction } = effects[side] ?? {};
      const sign = `${quantity}${SIDES[side]}`;
      // A row that clears one fault and votes for another shows up under both: `airflow_estimated`
      // above its band gives `!airflow_estimated+` to low_airflow and `airflow_estimated+` to
      // high_airflow.
      for (const fault of clears) (signs[fault] ??= []).push(`!${sign}`);
      for (const fault of votes) (signs[fault] ??= []).push(sign);
      // The flag names no fault, so it gets a key of its own beside them; `approach` below its
      // band thus adds `approach-` both here and to oversized_or_missing_piston.
      if (confirmsRestriction) (signs['confirmsRestriction'] ??= []).push(sign);
    }
  // Joined into one string, a missing, added, repeated or moved vote shows as a difference in a
  // single readable line.
  return Object.fromEntries(Object.entries(signs).map(([fault, all]) => [fault, all.join(' ')]));
}

// Above its band +, inside 0, below -.
it.each<[string, readonly VoteRow[], Record<string, string>]>([
  [
    'a fixed device',
    OTHER_DEVICE_VOTES,
    {
      refrigerant_overcharge: 'pressure_evaporator+ pressure_condenser+ superheat- subcooling+',
      dirty_condenser:
        'pressure_evaporator+ pressure_condenser+ superheat- subcooling- temperature_liquid_line+ compression_ratio+ approach+ enthalpy_delta-',
      high_airflow: 'pressure_evaporator+ pressure_condenser+ superheat+',
      return_duct_leakage_suspected: 'pressure_evaporator+ pressure_condenser+ superheat+',
      oversized_or_missing_piston:
        'pressure_evaporator+ pressure_condenser0 pressure_condenser- superheat- subcooling-',
      refrigerant_undercharge: 'pressure_evaporator- pressure_condenser- superheat+ subcooling-',
      liquid_line_restriction: 'pressure_evaporator- pressure_condenser+ superheat+ subcooling+',
      low_airflow: 'pressure_evaporator- pressure_condenser- superheat- subcooling-',
    },
  ],
  [
    'an expansion valve',
    EXPANSION_VALVE_VOTES,
    {
      txv_bulb_loose: 'pressure_evaporator+ pressure_condenser+ superheat- subcooling-',
      dirty_condenser: 'pressure_evaporator+ pressure_condenser+ superheat- subcooling+',
      high_airflow: 'pressure_evaporator+ pressure_condenser+ superheat+',
      return_duct_leakage_suspected: 'pressure_evaporator+ pressure_condenser+ superheat+',
      oversized_or_missing_piston:
        'pressure_evaporator+ pressure_condenser0 pressure_condenser- superheat- subcooling-',
      refrigerant_undercharge: 'pressure_evaporator- pressure_condenser- superheat+ subcooling-',
      liquid_line_restriction: 'pressure_evaporator- pressure_condenser+ superheat+ subcooling+',
      low_airflow: 'pressure_evaporator- pressure_condenser- superheat- subcooling-',
      txv_bulb_charge_lost: 'pressure_evaporator- pressure_condenser- superheat+ subcooling-',
      refrigerant_overcharge: 'pressure_condenser+ subcooling+',
    },
  ],
  [
    'every system',
    COMMON_VOTES,
    {
      oversized_or_missing_piston: 'approach- compression_ratio-',
      confirmsRestriction:
        'approach- enthalpy_delta- temperature_liquid_line- compression_ratio+ temperature_suction_line_condenser+',
      high_airflow:
        'enthalpy_delta- power_fan_draw_ahu+ temperature_leaving_dry_bulb+ temperature_leaving_wet_bulb+ sensible_heat_ratio+ !temperature_split0 temperature_split- airflow_estimated+ !airflow_estimated0 !airflow_estimated-',
      return_duct_leakage_suspected:
        'enthalpy_delta- power_fan_draw_ahu+ temperature_leaving_dry_bulb+ temperature_leaving_wet_bulb+ sensible_heat_ratio+ !temperature_split0 temperature_split- airflow_estimated+ !airflow_estimated0 !airflow_estimated-',
      dirty_condenser: 'temperature_liquid_line+',
      refrigerant_undercharge: 'temperature_liquid_line+',
      low_airflow:
        'temperature_liquid_line+ temperature_suction_line_condenser- pressure_static_total_external+ power_fan_draw_ahu+ temperature_leaving_dry_bulb- temperature_split+ !temperature_split0 !airflow_estimated+ !airflow_estimated0',
      refrigerant_overcharge: 'temperature_liquid_line- temperature_suction_line_condenser-',
    },
  ],
])('what speaks for the faults of %s', (_, rows, expected) => {
  // The record must match in full: a fault that a table newly speaks for fails the case until it
  // is listed above.
  expect(byFault(rows)).toEqual(expected);
});
