import { letters, modelAndType, places, type AdvertisingMaker, type MappingChoice } from '../probe-maker';
import type { ProbeMapping } from '../probe-driver';
import { FPConnect, type FieldpieceFamily } from './fp-connect';

/** The letter that tells the kind of a packet, and what takes it. */
const HANDLERS = new Map<string, Extract<keyof FieldpieceFamily, `handler${string}`>>([
  ['T', 'handlerManifold'],
  ['R', 'handlerManifold'],
  ['F', 'handlerTemperatureProbe'],
  ['G', 'handlerPressureProbe'],
  ['H', 'handlerHygrometerProbe'],
  ['O', 'handlerScale'],
]);

/** Probes with a switch, which says red or blue. */
const SWITCHED = ['Hygrometer', 'Line Temperature', 'Pressure'];

const PLACES = new Map([
  ['Line Temperature', places('clamp_red', 'clamp_blue', 'clamp_discharge', 'clamp_vapor')],
  ['Pressure', places('pressure_red', 'pressure_blue')],
  ['Low Pressure', places('pressure_blue')],
  ['High Pressure', places('pressure_red')],
  ['Suction Temperature', places('clamp_blue')],
  ['Liquid Temperature', places('clamp_red')],
  ['Temperature', places('hygrometer_outdoor', 'clamp_discharge', 'clamp_vapor')],
  ['Refrigerant Scale', places('scale')],
]);

/** Further probes of a side are offered once its first slot is taken; their readings are averaged. */
const airPlaces = (mapped: ProbeMapping): MappingChoice[] => [
  { slot: 'hygrometer_red' },
  { slot: 'hygrometer_blue', isTooHotInFurnace: true },
  ...['hygrometer_red', 'hygrometer_blue']
    .filter((side) => mapped[side])
    .flatMap((side) => places(`${side}2`, `${side}3`, `${side}4`)),
  { slot: 'hygrometer_outdoor' },
];

const BATTERY = [0, 1, 2, 3, 4] as const;

export const FIELDPIECE_PROBES = {
  kind: 'fieldpiece',
  hasNoService: true,
  look: {
    name: 'Fieldpiece Job LinkⓇ Probes',
    type: 'Fieldpiece Job Link Probes',
    model: 'Bluetooth Tool Kit',
    src: 'assets/img/fp.png',
  },
  scanType: 'Fieldpiece',
  title: 'Fieldpiece Products',
  pictogram: 'zv-probe',
  help: 'Fieldpiece Job LinkⓇ Probes',
  // Saved tools may also be called "Fieldpiece Job Link™ Probes".
  row: 'Fieldpiece',
  already: { title: 'Fieldpiece', text: 'Fieldpiece products are' },
  create: (needs) => new FPConnect(needs),
  marker: [0x46, 0x50],
  hear(family, bytes, { rssi = null }) {
    if (bytes.length < 8) return false;
    const handler = HANDLERS.get(letters(bytes, 3, 1));
    if (handler) family[handler](bytes, rssi);
    return true;
  },
  panel: {
    heading: modelAndType,
    serialName: 'S/N',
    // The five readings of a manifold share its serial, behind a digit of their own.
    serial: (serial) => [serial.slice(-8, -4), serial.slice(-4)],
    blue: ['hygrometer_blue', 'clamp_blue', 'pressure_blue'],
    red: ['hygrometer_red', 'clamp_red', 'pressure_red'],
    battery: (level) => BATTERY[level] ?? null,
    zeroed: ['Pressure', 'Refrigerant Scale'],
    offset: ['Line Temperature'],
    canBeChosen: true,
  },
  places({ type, switch_position }, mapped) {
    if (SWITCHED.includes(type ?? '') && switch_position !== 0 && switch_position !== 1) return undefined;
    return type === 'Hygrometer' ? airPlaces(mapped) : PLACES.get(type ?? '');
  },
} as const satisfies AdvertisingMaker<FieldpieceFamily>;
