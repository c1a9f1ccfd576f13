import type { EquipmentRecord } from '../../global-vars/records';
import { hasReading, isSet } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';

/** A record keeps these when the engine has none. */
export const CHOICES = [
  'system_type',
  'tonnage_nominal',
  'refrigerant',
  'airflow_nominal',
  'metering_device',
  'phase',
  'voltage_nominal',
  'phase_ahu',
  'voltage_nominal_ahu',
  'blower_motor_type',
  'extended_performance_conditions',
] as const;

const TARGETS = ['superheat_non_fixed', 'subcooling_fixed', 'subcooling_non_fixed'] as const;

/** The record takes these over even when they are empty. */
const ENTRIES = [
  'outdoor_dry_bulb_rated',
  'temperature_entering_dry_bulb_rated',
  'temperature_entering_wet_bulb_rated',
  'airflow_rated',
  'capacity_rated',
  'capacity_sensible_rated',
  'capacity_latent_rated',
  'sensible_heat_ratio_rated',
  'line_set_length',
  'line_set_location',
  'line_set_lift',
  'line_set_liquid_line_diameter',
  'line_set_suction_line_diameter',
] as const;

/**
 * Copies the engine's system into a record under the names of the older layout, which begin with "active_". Fields that
 * are newer than that layout have no such name.
 */
export function copyUnderOlderNames(
  engine: EngineState,
  record: EquipmentRecord,
  choices: readonly ((typeof CHOICES)[number] | 'phase_strip' | 'voltage_nominal_strip')[] = CHOICES,
): void {
  for (const field of choices) if (isSet(engine[field])) record[`active_${field}`] = engine[field];
  for (const key of TARGETS) if (isSet(engine.targets[key])) record[`active_targets_${key}`] = engine.targets[key];
  for (const field of ENTRIES) record[`active_${field}`] = engine[field];

  const { efficiency_seasonal: band, evaporator_high_efficiency: largeCoil } = engine;
  if (isSet(band)) record.efficiency_seasonal = String(band);
  if (hasReading(largeCoil)) record['active_evaporator_high_efficiency'] = largeCoil;
}
