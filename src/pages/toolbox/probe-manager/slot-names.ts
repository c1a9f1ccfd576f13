/** The measured place of each slot. Slots of further circuits bear the circuit's number behind the name. */
const NAMES = new Map([
  ['hygrometer_red', 'Return Air'],
  ['hygrometer_blue', 'Supply Air'],
  ['hygrometer_outdoor', 'Outdoor Air'],
  ['clamp_red', 'Liquid Line'],
  ['clamp_blue', 'Suction Line'],
  ['clamp_discharge', 'Discharge Line'],
  ['clamp_vapor', 'Vapor Line'],
  ['pressure_red', 'High Pressure'],
  ['pressure_blue', 'Low Pressure'],
  ['scale', 'Refrigerant Scale'],
  ['relative_humidity_return', 'Return Air'],
  ['relative_humidity_supply', 'Supply Air'],
  ['relative_humidity_entering', 'Return Air'],
  ['relative_humidity_leaving', 'Supply Air'],
  ['relative_humidity_outdoor', 'Outdoor Air'],
  ['humidity_entering', 'Return Air Humidity'],
  ['humidity_leaving', 'Supply Air Humidity'],
  ['humidity_outdoor', 'Outdoor Air Humidity'],
  ['temperature_entering_dry_bulb', 'Return Air'],
  ['temperature_leaving_dry_bulb', 'Supply Air'],
  ['temperature_outdoor_dry_bulb', 'Outdoor Air'],
  ['temperature_attic_dry_bulb', 'Attic Air'],
  ['temperature_mixed_dry_bulb', 'Mixed Air'],
  ['temperature_mixed2_dry_bulb', 'Mixed Air 2'],
  ['temperature_liquid_line', 'Liquid Line'],
  ['temperature_suction_line_condenser', 'Suction Line'],
  ['temperature_discharge_line', 'Discharge Line'],
  ['temperature_vapor_line', 'Vapor Line'],
  ['pressure_condenser', 'High Pressure'],
  ['pressure_evaporator', 'Low Pressure'],
  ['pressure_fuel', 'Fuel Pressure'],
  ['pressure_manifold', 'Manifold Pressure'],
  ['pressure_caz', 'Combustion Air Zone Pressure'],
  ['pressure_static_total_external', 'Total Static Pressure'],
  ['pressure_static_return_external', 'Return Static Pressure'],
  ['pressure_static_supply_external', 'Supply Static Pressure'],
  ['draft', 'Draft'],
  ['draft_induced', 'Induced Draft'],
]);

/**
 * Tries the slot whole before it takes digits at the end for a circuit, so a key that itself ended
 * in a digit would still be found.
 */
export function getMappingText(slot: string): string {
  const name = NAMES.get(slot);
  if (name) return name;
  const [, main, circuit] = /^(.*?)(\d*)$/.exec(slot) ?? [];
  const ofMain = NAMES.get(main);
  // The circuit is not empty when a name is found here, as the first lookup would have answered
  // otherwise. An unknown slot keeps its digits: 'foo_bar3' becomes 'foo bar3'.
  return ofMain ? `${ofMain} ${circuit}` : slot.replaceAll('_', ' ');
}
