import { addIcons } from 'ionicons';

const OWN_ICONS = [
  'zv-ac',
  'zv-caution',
  'zv-clamp-meter',
  'zv-coaf',
  'zv-delta',
  'zv-efficiency',
  'zv-fan',
  'zv-flag-black',
  'zv-flag-green',
  'zv-flag-red',
  'zv-flag-yellow',
  'zv-heat-pump',
  'zv-instrument',
  'zv-leaf',
  'zv-manifold',
  'zv-metering-device',
  'zv-printer',
  'zv-probe',
  'zv-refrigerant-tank',
  'zv-scale',
  'zv-stability',
  'zv-target',
  'zv-thermostat',
] as const;

/** Makes the app's own icons known to `ion-icon` by name, beside those of ionicons. */
export function addOwnIcons(): void {
  addIcons(Object.fromEntries(OWN_ICONS.map((name) => [name, `assets/icons/${name}.svg`])));
}
