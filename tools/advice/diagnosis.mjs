// What the app names at first sight of a system.
import { metered, start } from './test-engine.mjs';

/** The app's names for each simulated fault. */
const MEANS = {
  'low charge': ['refrigerant_undercharge'],
  'high charge': ['refrigerant_overcharge'],
  'clogged device': ['liquid_line_restriction', 'txv_bulb_charge_lost'],
  // In heating the outdoor coil takes up the heat: without its air, it freezes.
  'dirty condenser': ['dirty_condenser', 'low_airflow_evaporator_frozen'],
  'clogged filter': ['low_airflow', 'low_airflow_evaporator_frozen'],
  'too much air': ['high_airflow', 'return_duct_leakage_suspected'],
  'loose bulb': ['txv_bulb_loose'],
  'piston too large': ['oversized_or_missing_piston'],
  'piston too small': ['liquid_line_restriction'],
  // Air takes up room in the condenser, as dirt and too much refrigerant do.
  'foreign gas': ['dirty_condenser', 'refrigerant_overcharge'],
  'worn compressor': ['sensible_capacity_low'],
};
/**
 * Without gauges, the app names the line whose temperature is wrong, whichever fault of the refrigerant circuit it is.
 */
const LINES = ['nist_liquid_line', 'nist_suction_line'];
const OF_AIR = ['clogged filter', 'too much air'];
/** Names of what follows from other faults. They are wrong only in a sound system. */
const FOLLOWS = [
  'suction_line_temp_high',
  'temperature_discharge_line_temp',
  'sensible_capacity_low',
  'check_liquid_line_probe_placement',
  'supply_air_probe_in_los',
];

/** What the app says of a house once its results have settled. */
function diagnosticsOf(house) {
  const { engine, system } = start(house);
  Object.assign(engine.data, system.readings, metered(house, system));
  for (let turn = 0; turn < 3; turn++) engine.runCalculations();
  return engine.diagnostics;
}

/** What stands in the list of faults, but for missing readings; the green flag where there is none. */
function namedIn(house) {
  return diagnosticsOf(house)
    .multi_point_analysis.filter(({ format, type }) => !format && type !== 'key_factors')
    .map(({ type }) => type);
}

export function diagnose(house) {
  const named = namedIn(house);
  const meant = MEANS[house.fault] ?? [];
  const isCause = (type) => house.fault === 'none' || meant.includes(type) || !FOLLOWS.includes(type);
  const causes = named.filter(isCause);
  return {
    named,
    place: causes.findIndex((type) => meant.includes(type)),
    isWrong: causes.some((type) => !meant.includes(type)),
  };
}

/** What is named in a house, and by which names one of its faults is meant. */
export function nameFaults(house) {
  const meant = house.faults.flatMap((fault) => [
    ...(MEANS[fault] ?? []),
    ...(house.hasGauges === false && !OF_AIR.includes(fault) ? LINES : []),
  ]);
  return { named: namedIn(house), meant };
}

/** All that is said against a system, down to the smallest finding. */
export function listFindings(house) {
  const { multi_point_analysis: faults, single_point_analysis: small } = diagnosticsOf(house);
  return {
    findings: [...new Set([...faults.map(({ title }) => `${title} (red)`), ...small.map(({ title }) => title)])],
  };
}
