import type { SavedDevice } from '../../providers/instruments/connection/saved-device';

/** The pictogram of a tool, by its type. */
export function toolPictogram({ type = '' }: SavedDevice): string {
  if (type.startsWith('Dezorad')) return 'zv-clamp-meter';
  if (/^(Velnor|Tarnic)/.test(type)) return 'zv-manifold';
  if (/^(Fieldpiece|UEi|SMART|Testo)|Sensor$/.test(type)) return 'zv-probe';
  return 'zv-instrument';
}
