import type { HeatingKey } from '../../../engine/state/heating-keys';
import type { DataKey } from '../../../engine/state/keys';
import { LINE_SLOTS, PRESSURE_SLOTS } from '../connected-probe-driver';
import type { Family } from '../probe-driver';

export const AIR_SLOTS = [
  'temperature_entering_dry_bulb',
  'temperature_leaving_dry_bulb',
  'temperature_outdoor_dry_bulb',
] as const;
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

/** What a slot's probe feeds and what is cleared when it goes; of staged heating values that is the first two stages. */
interface Cleared {
  data?: readonly DataKey[];
  heating?: readonly HeatingKey[];
  /** The engine's own value, which only loses its source. */
  heatingSources?: readonly HeatingKey[];
}

const RISE = ['temperature_rise', 'temperature_rise_low_fire'] as const;

export const CLEARED: Readonly<Record<string, Cleared>> = {
  pressure_static_total_external: {
    data: ['pressure_static_total_external'],
    heating: ['pressure_static_total_external', 'pressure_static_total_external_low_fire'],
  },
  pressure_static_return_external: {
    data: ['pressure_static_return_external'],
    heating: ['pressure_static_return_external', 'pressure_static_return_external_low_fire'],
  },
  pressure_static_supply_external: {
    data: ['pressure_static_supply_external'],
    heating: ['pressure_static_supply_external', 'pressure_static_supply_external_low_fire'],
  },
  pressure_caz: { heating: ['pressure_caz', 'pressure_caz_low_fire'] },
  draft: { heating: ['draft', 'draft_low_fire'] },
  draft_induced: { heating: ['draft_induced', 'draft_induced_low_fire'] },
  pressure_manifold: { heating: ['pressure_manifold'] },
  pressure_fuel: { heating: ['pressure_fuel'] },
  temperature_entering_dry_bulb: {
    data: ['temperature_entering_dry_bulb', 'relative_humidity_entering'],
    heating: ['temperature_return', 'temperature_return_low_fire'],
    heatingSources: RISE,
  },
  temperature_leaving_dry_bulb: {
    data: ['temperature_leaving_dry_bulb', 'relative_humidity_leaving'],
    heating: ['temperature_supply', 'temperature_supply_low_fire'],
    heatingSources: RISE,
  },
  temperature_outdoor_dry_bulb: { data: ['temperature_outdoor_dry_bulb'], heating: ['temperature_outdoor_air'] },
  ...Object.fromEntries(
    [...PRESSURE_SLOTS, ...LINE_SLOTS, 'relative_humidity_entering' as const, 'relative_humidity_leaving' as const].map(
      (slot) => [slot, { data: [slot] }],
    ),
  ),
};
