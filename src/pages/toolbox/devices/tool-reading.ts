import type { BluetoothConnect } from '../../../providers/instruments/connection/bluetooth-connect';
import type { DezoradDriver, SearchingDriver } from '../../../providers/instruments/connection/driver';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolKind } from '../../../providers/instruments/connection/tool-kinds';
import { shownNumber } from '../shown-number';

export interface ShownReading {
  value: string;
  unit: string;
}

type Suffix = '' | '550';
/** What the clamp meters hold of their last reading. */
type MeterFields = Partial<Record<`${'value' | 'units' | 'ac_dc' | 'mode'}${Suffix}`, unknown>>;
/** What the manometer holds of its two channels. */
type ManometerFields = Partial<Record<`channel_${'a' | 'b'}_${'value' | 'units'}`, unknown>>;

const text = (value: unknown): string => (value === null || value === undefined ? '' : String(value));

function meterReading(meter: MeterFields, suffix: Suffix): ShownReading {
  const mode = meter[`mode${suffix}`];
  const current = meter[`ac_dc${suffix}`];
  // Only voltage and current are alternating or direct.
  const marker = mode === 1 || mode === 2 ? (current === 1 ? ' AC' : current === 0 ? ' DC' : '') : '';
  return { value: text(meter[`value${suffix}`]), unit: text(meter[`units${suffix}`]) + marker };
}

const channelReading = (manometer: ManometerFields, channel: 'a' | 'b'): ShownReading => ({
  value: shownNumber(manometer[`channel_${channel}_value`], 1),
  unit: text(manometer[`channel_${channel}_units`]),
});

/** What a connected meter measures now. */
export function toolReadings(bluetooth: BluetoothConnect, row: SavedDevice): ShownReading[] {
  const meter: (DezoradDriver & MeterFields) | undefined = bluetooth.dezorad;
  const manometer: (SearchingDriver & ManometerFields) | undefined = bluetooth.tec;
  switch (toolKind(row)?.active) {
    case 'active_dezorad_device':
      return meter ? [meterReading(meter, '')] : [];
    case 'active_dezorad550_device':
      return meter ? [meterReading(meter, '550')] : [];
    case 'active_dg1000_device':
      return manometer ? [channelReading(manometer, 'a'), channelReading(manometer, 'b')] : [];
    default:
      return [];
  }
}
