import { conversionDegCToDegF, conversionPaToInH2O } from '../../engine/formulas/conversions';

/** What the hub can feed, each by one wireless device or by a channel of its own. */
export const HUB_KEYS = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_discharge_line',
  'temperature_outdoor_dry_bulb',
  'relative_humidity_entering',
  'temperature_entering_dry_bulb',
  'relative_humidity_leaving',
  'temperature_leaving_dry_bulb',
  'pressure_static_total_external',
] as const;

export type HubKey = (typeof HUB_KEYS)[number];
/** The number of the wireless device that feeds each value; "0" is one. */
export type HubProbeMap = Record<HubKey, string | null>;
/** On a heat pump the discharge channel measures the vapor line. */
export type HubValueKey = HubKey | 'temperature_vapor_line';

/** One value for each of the hub's keys. */
export const forEachKey = <T>(value: T): Record<HubKey, T> =>
  Object.fromEntries(HUB_KEYS.map((key) => [key, value])) as Record<HubKey, T>;

export interface Channel {
  key: HubKey;
  /** The element's name; that of a wireless device's channel has the device's number in front: "Z3P1". */
  element: string;
  isWireless?: true;
  /** The last value stays whatever the frames say. */
  neverReleased?: true;
}

const wireless = (key: HubKey, element: string): Channel => ({ key, element, isWireless: true });

const AIR = [
  wireless('relative_humidity_entering', 'RH'),
  wireless('temperature_entering_dry_bulb', 'RHT'),
  wireless('relative_humidity_leaving', 'RH'),
  wireless('temperature_leaving_dry_bulb', 'RHT'),
  wireless('pressure_static_total_external', 'MAN1'),
];

/** The receiver has no channels of its own. */
const RECEIVER: readonly Channel[] = [
  wireless('pressure_evaporator', 'P1'),
  wireless('temperature_suction_line_condenser', 'T1'),
  wireless('temperature_outdoor_dry_bulb', 'T2'),
  wireless('pressure_condenser', 'P1'),
  wireless('temperature_liquid_line', 'T1'),
  wireless('temperature_discharge_line', 'T2'),
  ...AIR,
];

const MANIFOLD: readonly Channel[] = [
  { key: 'pressure_evaporator', element: 'LoP', neverReleased: true },
  { key: 'pressure_condenser', element: 'HiP', neverReleased: true },
  { key: 'temperature_suction_line_condenser', element: 'T1' },
  { key: 'temperature_liquid_line', element: 'T2' },
  { key: 'temperature_discharge_line', element: 'T3' },
  { key: 'temperature_outdoor_dry_bulb', element: 'T4' },
  ...AIR,
];

/** The channels of each model, which is also the hub's name in the engine's sources. */
export const CHANNELS: ReadonlyMap<string, readonly Channel[]> = new Map([
  ['Tarnic Model 410C', RECEIVER],
  ['Velnor Model 410M', MANIFOLD],
]);

/** A reading as the hub writes it; anything else, "DISC" above all, is none. */
export const isReading = (text: string | undefined): text is string =>
  text !== undefined && /^[+-]?(\d+\.?\d*|\.\d+)$/.test(text) && Number.isFinite(Number(text));

/** psi that the hub's pressure probes show as nothing. */
const DEAD_BAND = 3;
export const applyDeadBand = (pressure: number): number => (Math.abs(pressure) < DEAD_BAND ? 0 : pressure);

/** From the hub's psi, °C, Pa and percent to the engine's psi, °F, inH2O and percent. */
export function engineValue(key: HubValueKey, value: number): number {
  if (key === 'pressure_static_total_external') return conversionPaToInH2O(value);
  if (key.startsWith('pressure')) return applyDeadBand(value);
  return key.startsWith('temperature') ? conversionDegCToDegF(value) : value;
}
