/**
 * A flue-gas test as a combustion analyzer shows it in a QR code. Readings are texts, converted temperatures numbers.
 */
export interface AnalyzerTest {
  analyzer_type: 'Insight Plus' | 'Intech';
  record_type: 'Combustion' | '';
  time: string;
  date: string;
  fuel_type: string | undefined;
  units_temperature: 'C' | 'F';
  units_pressure: string | undefined;
  co: string;
  co2: string;
  o2_ref: string;
  coaf: string;
  efficiency_gcv: string;
  excess_air: string;
  o2: string;
  temperature_air: string | number;
  temperature_stack: string | number;
  /** In `units_pressure`; the Insight Plus alone tells it. */
  pressure?: string;
}

/** By their two-digit codes from 00. */
const FUELS = {
  'Insight Plus': [
    'Natural Gas',
    'Oil #2',
    'Oil #4',
    'Oil #6',
    'Propane',
    'Coal',
    'Wood',
    'Kerosene',
    'B5',
    'Custom Fuel 1',
    'Custom Fuel 2',
  ],
  Intech: ['Natural Gas', 'Oil #2', 'Oil #6', 'Propane', 'Kerosene', 'B5'],
};
const PRESSURE_UNITS = ['inH2O', 'mbar', 'Pa', 'hPa', 'mmH2O'];

/** Codes are digits; anything else names nothing. */
const named = (names: readonly string[], code: string): string | undefined =>
  /^\d+$/.test(code) ? names[Number(code)] : undefined;

const HEADER_LENGTH = 19;
/** The letters before the readings, in their order. */
const MARKERS = ['B', 'C', 'H', 'D', 'E', 'F', 'G', 'I', 'J'];

export const isNumber = (reading: string | number): boolean =>
  String(reading).trim() !== '' && Number.isFinite(Number(reading));

/** The texts after each marker, or null unless the markers follow the header, all of them and in their order. */
function cutReadings(text: string): string[] | null {
  const places = MARKERS.map((marker) => text.indexOf(marker, HEADER_LENGTH));
  if (places[0] !== HEADER_LENGTH || places.some((place, index) => place < places[index - 1])) return null;
  return places.map((place, index) => text.slice(place + 1, places[index + 1]).trim());
}

const fahrenheit = (celsius: string): string | number => (isNumber(celsius) ? (9 * Number(celsius)) / 5 + 32 : celsius);

/**
 * Reads an analyzer's QR code: "00093015P0317200010B23C5.3H3D47E92F56G7.3I31J302K0.1". The header holds analyzer, kind
 * of record, time, date, fuel and units; null when the text is another code.
 */
export function readAnalyzerCode(text: string): AnalyzerTest | null {
  const readings = cutReadings(text);
  if (!readings?.some(isNumber)) return null;
  const [co, co2, o2_ref, coaf, efficiency_gcv, excess_air, o2, air, last] = readings;
  const analyzer_type = text[0] === '0' ? 'Insight Plus' : 'Intech';
  const isInsight = analyzer_type === 'Insight Plus';
  const [stack, pressure] = isInsight ? last.split('K') : [last];
  const pairAt = (place: number) => text.slice(place, place + 2);
  const units_temperature = text[17] === '0' ? 'C' : 'F';
  const temperature = units_temperature === 'C' ? fahrenheit : (reading: string) => reading;

  return {
    analyzer_type,
    record_type: text[1] === '0' ? 'Combustion' : '',
    time: `${[2, 4, 6].map(pairAt).join(':')} ${text[8] === 'Z' ? '' : `${text[8]}M`}`,
    date: [9, 11, 13].map(pairAt).join('/'),
    fuel_type: named(FUELS[analyzer_type], pairAt(15)),
    units_temperature,
    units_pressure: isInsight ? named(PRESSURE_UNITS, text[18]) : '',
    co,
    co2,
    o2_ref,
    coaf,
    efficiency_gcv,
    excess_air,
    o2,
    temperature_air: temperature(air),
    temperature_stack: temperature(stack),
    ...(isInsight && { pressure }),
  };
}
