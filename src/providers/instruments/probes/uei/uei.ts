/*
 * Describes the UEi probes to the app and passes each advertised packet to the handlers for the
 * records it holds. The two letters before a serial tell the kind of record. The rest sets the
 * places a probe type may take and how its panel looks.
 */
import { letters, modelAndType, places, type AdvertisingMaker, type MappingChoice } from '../probe-maker';
import { UEIConnect, type UEIFamily } from './uei-connect';

const PLACES = new Map<string, MappingChoice[]>([
  [
    'Hygrometer',
    [
      { slot: 'relative_humidity_return' },
      { slot: 'relative_humidity_supply', isTooHotInFurnace: true },
      { slot: 'relative_humidity_outdoor' },
    ],
  ],
  [
    'Line Temperature',
    places(
      'temperature_liquid_line',
      'temperature_suction_line_condenser',
      'temperature_discharge_line',
      'temperature_vapor_line',
    ),
  ],
  ['Pressure', places('pressure_condenser', 'pressure_evaporator')],
]);

const BATTERY = [1, 2, 3, 4] as const;

export const UEI_PROBES = {
  kind: 'uei',
  hasNoService: true,
  look: { name: 'UEi HUB', type: 'UEi HUB', model: 'Bluetooth Tool Kit', src: 'assets/img/uei-hub.png' },
  scanType: 'UEi HUB',
  title: 'UEi HUB',
  pictogram: 'zv-probe',
  help: 'UEi HUB',
  row: 'UEi HUB',
  already: { title: 'UEi HUB', text: 'UEi HUB is' },
  create: (needs) => new UEIConnect(needs),
  marker: [0xff, 0x02],
  pushedTo: 3,
  /** A packet can hold two records. */
  hear(family, bytes, { rssi = null }) {
    // The first record's letters and serial end at byte 8, so anything shorter is refused. A
    // longer packet counts as heard even if none of the letters match.
    if (bytes.length < 9) return false;
    if (letters(bytes, 3, 2) === 'AD') family.handlerPressureProbe(bytes, rssi);
    if (letters(bytes, 3, 2) === 'AE') family.handlerHygrometerProbe(bytes, rssi);
    // This is tested independently of the first record, so one packet can reach two handlers.
    if (letters(bytes, 16, 2) === 'AF') family.handlerTemperatureProbe(bytes, rssi);
    return true;
  },
  panel: {
    heading: modelAndType,
    serialName: 'S/N',
    serial: (serial) => [serial, ''],
    blue: ['relative_humidity_supply', 'temperature_suction_line_condenser', 'pressure_evaporator'],
    red: ['relative_humidity_return', 'temperature_liquid_line', 'pressure_condenser'],
    // Levels count from 0: level 0 gives 1, level 3 gives 4, and a level beyond the table gives
    // null.
    battery: (level) => BATTERY[level] ?? null,
    zeroed: ['Pressure'],
    offset: ['Line Temperature'],
    label: 'while heard',
    canBeChosen: false,
  },
  places: ({ type }) => PLACES.get(type ?? ''),
} as const satisfies AdvertisingMaker<UEIFamily>;
