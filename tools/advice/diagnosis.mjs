// What the app names at first sight of a system.
import { start } from './test-engine.mjs';

/** The faults by which the app means a simulated one. */
const MEANS = {
  'low charge': ['refrigerant_undercharge'],
  'high charge': ['refrigerant_overcharge'],
  'clogged device': ['liquid_line_restriction', 'txv_bulb_charge_lost'],
  'dirty condenser': ['dirty_condenser'],
  'clogged filter': ['low_airflow'],
  'too much air': ['high_airflow', 'return_duct_leakage_suspected'],
  'loose bulb': ['txv_bulb_loose'],
  'piston too large': ['oversized_or_missing_piston'],
  'piston too small': ['liquid_line_restriction'],
};
/** What follows from faults. Only in a sound system it is wrong. */
const FOLLOWS = [
  'suction_line_temp_high',
  'temperature_discharge_line_temp',
  'sensible_capacity_low',
  'check_liquid_line_probe_placement',
  'supply_air_probe_in_los',
];

export function diagnose(house) {
  const { engine, system } = start(house);
  Object.assign(engine.data, system.readings);
  for (let turn = 0; turn < 3; turn++) engine.runCalculations();
  const named = engine.diagnostics.multi_point_analysis.filter(({ format }) => !format).map(({ type }) => type);
  const causes = house.fault === 'none' ? named : named.filter((type) => !FOLLOWS.includes(type));
  const meant = MEANS[house.fault] ?? [];
  return {
    named,
    place: causes.findIndex((type) => meant.includes(type)),
    isWrong: causes.some((type) => !meant.includes(type)),
  };
}
