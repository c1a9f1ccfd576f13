import type { ProbeStatus } from '../../../providers/instruments/connection/driver';
import type { FamilyDriver } from '../../../providers/instruments/connection/tool-families';

/** Quarters of a battery; null when the level is none of the family's. */
export type BatteryQuarters = 0 | 1 | 2 | 3 | 4 | null;

/** How the probes of a family are shown. */
export interface ProbePanel {
  title: string;
  /** Names the family in the question before a reset. */
  deviceType: string;
  heading(probe: ProbeStatus): string;
  serialName: 'S/N' | 'ID';
  /** The part in usual type, and the part in bold. */
  serial(serial: string): [string, string];
  /** Slots whose names are blue, and those whose names are red. */
  blue: readonly string[];
  red: readonly string[];
  battery?(level: number): BatteryQuarters;
  zeroed: readonly string[];
  offset: readonly string[];
  label?: 'while heard' | 'always';
  /** A partner's workflow can choose a probe of this family. */
  canBeChosen: boolean;
}

const levels =
  (...quarters: BatteryQuarters[]) =>
  (level: number): BatteryQuarters =>
    quarters[level] ?? null;

function percentage(level: number): BatteryQuarters {
  if (!(level > 0 && level <= 100)) return null;
  if (level > 85) return 4;
  if (level > 65) return 3;
  if (level > 45) return 2;
  return level > 25 ? 1 : 0;
}

const SPORLAN = {
  blue: ['temperature_suction_line_condenser', 'pressure_evaporator'],
  red: ['temperature_liquid_line', 'pressure_condenser'],
  label: 'always',
  canBeChosen: true,
} as const;

const modelAndType = ({ model, type }: ProbeStatus): string => `${model ?? ''} ${type ?? ''}`;

export const PANELS: Record<FamilyDriver, ProbePanel> = {
  fp: {
    title: 'Fieldpiece Products',
    deviceType: 'Fieldpiece',
    heading: modelAndType,
    serialName: 'S/N',
    // The five readings of a manifold share its serial, behind a digit of their own.
    serial: (serial) => [serial.slice(-8, -4), serial.slice(-4)],
    blue: ['hygrometer_blue', 'clamp_blue', 'pressure_blue'],
    red: ['hygrometer_red', 'clamp_red', 'pressure_red'],
    battery: levels(0, 1, 2, 3, 4),
    zeroed: ['Pressure', 'Refrigerant Scale'],
    offset: ['Line Temperature'],
    canBeChosen: true,
  },
  uei: {
    title: 'UEi HUB',
    deviceType: 'UEi HUB',
    heading: modelAndType,
    serialName: 'S/N',
    serial: (serial) => [serial, ''],
    blue: ['relative_humidity_supply', 'temperature_suction_line_condenser', 'pressure_evaporator'],
    red: ['relative_humidity_return', 'temperature_liquid_line', 'pressure_condenser'],
    battery: levels(1, 2, 3, 4),
    zeroed: ['Pressure'],
    offset: ['Line Temperature'],
    label: 'while heard',
    canBeChosen: false,
  },
  sporlan_pro: {
    ...SPORLAN,
    title: 'SMART Pro/R Service Tools',
    deviceType: 'Sporlan Pro/R',
    heading: ({ name }) => name ?? '',
    serialName: 'S/N',
    serial: (serial) => [serial.slice(-6), ''],
    battery: percentage,
    zeroed: ['Low Pressure', 'High Pressure'],
    offset: ['Temperature'],
  },
  testo: {
    title: 'Testo Smart Probes',
    deviceType: 'Testo',
    heading: modelAndType,
    serialName: 'S/N',
    serial: (serial) => [serial.slice(0, 5), serial.slice(-3)],
    blue: [],
    red: [],
    zeroed: ['Pressure', 'Manometer'],
    offset: ['Line Temperature'],
    canBeChosen: true,
  },
  sporlan_legacy: {
    ...SPORLAN,
    title: 'SMART Service Tool Kit',
    deviceType: 'Sporlan Legacy',
    heading: ({ type }) => type ?? '',
    serialName: 'ID',
    serial: (serial) => [serial.slice(-8), ''],
    zeroed: ['Low Pressure Sensor', 'High Pressure Sensor'],
    offset: ['Temp Sensor'],
  },
};

/** dBm from which on one more bar shows. */
const SIGNAL = [-57, -69, -81, -93, -105];
export const signalBars = (rssi: number | null | undefined): number =>
  SIGNAL.filter((limit) => (rssi ?? 0) >= limit).length;

export const formatFloat = (text: string): string => (text === '-0.0' ? '0.0' : text);

const LABEL_COLOURS: readonly [ending: string, colour: string][] = [
  ['Red', '#d32020'],
  ['Blue', '#0080ff'],
  ['Orange', '#c25700'],
  ['Light Purple', '#d09cd9'],
];
export const labelColour = (label: string): string =>
  LABEL_COLOURS.find(([ending]) => label.endsWith(ending))?.[1] ?? '#444444';
