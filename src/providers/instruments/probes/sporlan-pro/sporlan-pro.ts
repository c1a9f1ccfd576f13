/*
 * Describes the Pro/R probes to the toolbox and routes their packets. The serial is taken from the
 * advertised name and the kind from the packet or a service identifier; together they select the
 * family's handler, which does the decoding. The type names set there also key the places and the
 * panel's lists, so they have to agree.
 */
import type { Advertisement } from '../../../../platform/ble-central';
import { letters, places, type AdvertisingMaker, type BatteryQuarters } from '../probe-maker';
import { SporlanProConnect, type SporlanProFamily } from './sporlan-pro-connect';

/** "EFBA0002" from a service identifier (iOS), or two letters of the packet, "HP" (Android). */
function kindOf({ raw, serviceUuids }: Advertisement, bytes: Uint8Array): string {
  // A raw record takes precedence, and its letters stand at bytes 18 and 19. Otherwise the first
  // group of the first service identifier is used, in capitals to match the comparisons in hear.
  if (raw) return letters(bytes, 18, 2);
  return serviceUuids?.[0]?.split('-')[0].toUpperCase() ?? '';
}

const PLACES = new Map([
  [
    'Temperature',
    places(
      'temperature_liquid_line',
      'temperature_suction_line_condenser',
      'temperature_discharge_line',
      'temperature_vapor_line',
      'temperature_outdoor_dry_bulb',
      'temperature_entering_dry_bulb',
    ),
  ],
  ['Low Pressure', places('pressure_evaporator')],
  ['High Pressure', places('pressure_condenser')],
]);

/**
 * Each limit belongs to the lower step: 86 gives 4, 85 gives 3, and 25 gives 0. Zero, values above
 * 100 and NaN give null, which is why the range test is written as a negation.
 */
function battery(percent: number): BatteryQuarters {
  if (!(percent > 0 && percent <= 100)) return null;
  if (percent > 85) return 4;
  if (percent > 65) return 3;
  if (percent > 45) return 2;
  return percent > 25 ? 1 : 0;
}

export const SPORLAN_PRO_PROBES = {
  kind: 'sporlan_pro',
  hasNoService: true,
  look: {
    name: 'Parker Sporlan Pro/R Probes',
    type: 'SMART Pro/R Service Tools',
    model: 'SMART Pro/R Service Tools',
    src: 'assets/img/sporlan_pro_logo.png',
  },
  scanType: 'Sporlan Pro/R',
  title: 'SMART Pro/R Service Tools',
  pictogram: 'zv-probe',
  help: 'SMART Pro/R Service Tools',
  row: 'SMART Pro/R Service Tools',
  already: { title: 'Parker Sporlan Pro/R', text: 'Parker Sporlan Pro/R products are' },
  create: (needs) => new SporlanProConnect(needs),
  marker: [0x48, 0x02],
  pushedTo: 21,
  hear(family, bytes, advertisement) {
    const { name, rssi = null } = advertisement;
    // The serial is the piece between the first underscore and the next, so "A_123_B" gives 123. A
    // packet whose advertisement has no such name is refused with false.
    const serial = name?.split('_')[1];
    if (!serial) return false;
    const kind = kindOf(advertisement, bytes);
    // Each kind is accepted in both spellings, the service identifier and the two letters.
    if (kind === 'EFBA0003' || kind === 'TF') family.handlerTemperatureProbe(bytes, serial, rssi);
    else if (kind === 'EFBA0001' || kind === 'LP') family.handlerPressureProbe(bytes, serial, rssi, 'low');
    else if (kind === 'EFBA0002' || kind === 'HP') family.handlerPressureProbe(bytes, serial, rssi, 'high');
    // A packet with a serial counts as heard even if its kind matched no handler.
    return true;
  },
  panel: {
    heading: ({ name }) => name ?? '',
    serialName: 'S/N',
    // The list shows the last six characters, while mappings and settings use the full serial.
    serial: (serial) => [serial.slice(-6), ''],
    blue: ['temperature_suction_line_condenser', 'pressure_evaporator'],
    red: ['temperature_liquid_line', 'pressure_condenser'],
    battery,
    zeroed: ['Low Pressure', 'High Pressure'],
    offset: ['Temperature'],
    label: 'always',
    canBeChosen: true,
  },
  places: ({ type }) => PLACES.get(type ?? ''),
} as const satisfies AdvertisingMaker<SporlanProFamily>;
