import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolKind } from '../../../providers/instruments/connection/tool-kinds';
import type { ClampMeter } from '../../../providers/instruments/meters/clamp-meter/clamp-meter';
import type { DezoradConnect } from '../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import type { TECConnect } from '../../../providers/instruments/meters/manometer/dg1000-connect';
import { prettifyData } from '../../../providers/instruments/prettify-data';

interface ShownReading {
  value: string | number;
  unit: string;
}

interface Meters {
  dezorad: DezoradConnect;
  tec: TECConnect;
}

function meterReading({ value, units, mode, ac_dc }: ClampMeter): ShownReading {
  // Only voltage and current are alternating or direct.
  const marker = mode === 1 || mode === 2 ? (ac_dc ? ' AC' : ' DC') : '';
  return { value: value ?? '', unit: units + marker };
}

/** What a connected meter measures now. */
export function toolReadings({ dezorad, tec }: Meters, row: SavedDevice): ShownReading[] {
  switch (toolKind(row)?.active) {
    case 'active_dezorad_device':
      return [meterReading(dezorad)];
    case 'active_dezorad550_device':
      return [meterReading(dezorad.idvm550)];
    case 'active_dg1000_device':
      return [
        { value: prettifyData(tec.channel_a_value, '1'), unit: tec.channel_a_units },
        { value: prettifyData(tec.channel_b_value, '1'), unit: tec.channel_b_units },
      ];
    default:
      return [];
  }
}
