/*
 * Turns the current state of a connected meter into value and unit pairs for display. The slot
 * that belongs to the row's type picks the source: a clamp meter gives one reading in the user's
 * units, the manometer one for each of its two channels.
 */
import type { UnitSettings } from '../../../providers/global-vars/unit-settings';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { toolKind } from '../../../providers/instruments/toolbox/tool-kinds';
import type { ClampMeter } from '../../../providers/instruments/meters/clamp-meter/clamp-meter';
import type { DezoradConnect } from '../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import { inUserUnit } from '../../../providers/instruments/meters/clamp-meter/user-unit';
import type { TECConnect } from '../../../providers/instruments/meters/manometer/dg1000-connect';
import { readingText } from '../../../providers/instruments/reading-text';

interface ShownReading {
  value: string | number;
  unit: string;
}

interface Meters {
  dezorad: DezoradConnect;
  tec: TECConnect;
}

function meterReading(meter: ClampMeter, units: UnitSettings): ShownReading {
  // In mode 1 or 2 the marker follows the unit, so "V" with ac_dc set becomes "V AC"; in other
  // modes the unit stays bare.
  const { mode, ac_dc } = meter;
  // Only voltage and current are alternating or direct.
  const marker = mode === 1 || mode === 2 ? (ac_dc ? ' AC' : ' DC') : '';
  const { value, unit } = inUserUnit(meter, units);
  return { value, unit: unit + marker };
}

/** What a connected meter measures now. */
export function toolReadings({ dezorad, tec }: Meters, row: SavedDevice, units: UnitSettings): ShownReading[] {
  // Goes by the type of the row alone and doesn't check for a connection; the caller has to do
  // that. Other tools give an empty list.
  switch (toolKind(row)?.active) {
    case 'active_dezorad_device':
      return [meterReading(dezorad, units)];
    case 'active_dezorad550_device':
      return [meterReading(dezorad.idvm550, units)];
    case 'active_dg1000_device':
      return [
        { value: readingText(tec.channel_a_value, '1'), unit: tec.channel_a_units },
        { value: readingText(tec.channel_b_value, '1'), unit: tec.channel_b_units },
      ];
    default:
      return [];
  }
}
