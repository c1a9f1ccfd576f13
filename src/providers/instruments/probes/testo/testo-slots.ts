/*
 * Groups the engine values that Testo probes can fill by the kind of probe. The driver looks for a
 * probe's mapped slot within the group that fits its frame, and the family entry gathers slots
 * under one label.
 */
import { LINE_SLOTS, PRESSURE_SLOTS } from '../connected-probe-driver';
import type { Family } from '../probe-driver';

/** The service by which probes are found, and through which they send. */
export const SERVICE = 'fff0';

export const AIR_SLOTS = [
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
  'temperature_outdoor_dry_bulb',
] as const;
/**
 * These are open to a probe just when its reading comes with a humidity.
 */
export const DUCT_SLOTS = [
  'temperature_attic_dry_bulb',
  'temperature_mixed_dry_bulb',
  'temperature_mixed2_dry_bulb',
] as const;
export const MANOMETER_SLOTS = [
  'pressure_static_total_external',
  'pressure_static_return_external',
  'pressure_static_supply_external',
  'pressure_caz',
  'pressure_manifold',
  'pressure_fuel',
  'draft',
  'draft_induced',
] as const;

export const TESTO: Family = {
  label: 'Testo',
  prefix: 'testo',
  serialName: 'ID',
  slots: [
    ...MANOMETER_SLOTS,
    'temperature_entering_dry_bulb',
    'temperature_leaving_dry_bulb',
    'relative_humidity_entering',
    'relative_humidity_leaving',
    ...PRESSURE_SLOTS,
    ...LINE_SLOTS,
    'temperature_outdoor_dry_bulb',
    'relative_humidity_outdoor',
  ],
};
