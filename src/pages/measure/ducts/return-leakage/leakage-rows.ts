import type { NumberKind } from '../../../../components/entries/unit-text';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { GlobalFuncs } from '../../../../providers/instruments/probes/mapping-options';
import { ATTIC_AIR, MIXED_AIR, MIXED_AIR_2, RETURN_AIR, RETURN_PRESSURE, type LeakageKey } from './return-leakage';

/** What is measured around a return duct. */
export interface LeakageRow {
  key: LeakageKey;
  label: string;
  /** The probes that can measure it. */
  probe: 'Hygrometer' | 'Manometer';
  kind: NumberKind;
}

export const LEAKAGE_ROWS: readonly LeakageRow[] = [
  { key: RETURN_AIR, label: 'Return Dry Bulb', probe: 'Hygrometer', kind: 'temperature1' },
  { key: MIXED_AIR, label: 'Mixed Air Dry Bulb', probe: 'Hygrometer', kind: 'temperature1' },
  { key: MIXED_AIR_2, label: 'Mixed Air 2 Dry Bulb', probe: 'Hygrometer', kind: 'temperature1' },
  { key: ATTIC_AIR, label: 'Attic Dry Bulb', probe: 'Hygrometer', kind: 'temperature1' },
  { key: RETURN_PRESSURE, label: 'Return Static Pressure', probe: 'Manometer', kind: 'pressurestatic3' },
];

/**
 * Text of the button that chooses a probe. The second place in the mixed air takes probes of one maker only, and shows
 * the end of their serials.
 */
export function mapLabel(
  key: LeakageKey,
  { source }: Pick<RAVAzedavo, 'source'>,
  { mapped_to_serial }: Pick<GlobalFuncs, 'mapped_to_serial'>,
): string {
  const isSecond = key === MIXED_AIR_2;
  if (isSecond ? source[key] !== 'Fieldpiece' : !source[key]) return 'Map';
  const serial = mapped_to_serial[key];
  return serial ? `S/N: ${isSecond ? serial.slice(-4) : serial}` : 'Mapped';
}
