import type { RowRule } from './system-test/row-rule';

const RULES: readonly RowRule[] = [
  { label: 'Incoming Voltage:', key: 'voltage_incoming', as: 1, from: ['Testo'] },
  { label: 'Low Voltage:', key: 'voltage_low', as: 1, from: ['Testo'] },
  { label: 'Flame Rod (uA):', key: 'current_flame_rod', as: 1 },
  { label: 'Thermocouple (mV):', key: 'thermocouple', as: 1 },
  { label: 'Polarity (L1-R):', key: 'polarity', as: 1 },
  { label: 'Combustion Blower MFD', key: 'mfd_combustion_blower', as: 1 },
  { label: 'Combustion Blower Amps:', key: 'current_combustion_blower', as: 1 },
  { label: 'Indoor Fan MFD:', key: 'mfd_indoor_fan', as: 1 },
  { label: 'Indoor Fan Amps:', key: 'current_indoor_fan', as: 1 },
  { label: 'Indoor Fan PF:', key: 'pf_indoor_fan', as: 1 },
  { label: 'Indoor Fan Watts:', key: 'watts_indoor_fan', as: 0 },
];

/**
 * What a furnace's test measures with a meter, as the report and the receipt print it. A dead transformer, a missing flame
 * and a broken capacitor read 0.
 */
export const FURNACE_ELECTRICAL = RULES.map((rule): RowRule => ({ ...rule, zero: 'kept' }));
