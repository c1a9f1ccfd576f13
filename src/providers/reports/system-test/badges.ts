import { AIR_PROBES, PROBES, REFRIGERANT_PROBES, THERMOSTAT } from '../../engine/state/probe-sources';
import type { TestKey } from '../report-records';

/** The instruments that a reading can come from, with the letters on their icon and the name that explains these. */
export const INSTRUMENTS = {
  ...PROBES,
  [THERMOSTAT]: { icon: 'thermostat.png', letters: 'Th', name: 'Thermostat' },
  Caldrix: { icon: 'caldrix.png', letters: 'Ca', name: 'Caldrix' },
  iDVM550: { icon: 'idvm550.png', letters: '550', name: 'iDVM550' },
  'iDVM510 voltage': { icon: 'idvm510-voltage.png', letters: 'V', name: 'iDVM510, volts' },
  'iDVM510 amperage': { icon: 'idvm510-current.png', letters: 'A', name: 'iDVM510, amperes' },
} as const;
export type Instrument = keyof typeof INSTRUMENTS;

export const CALCULATED = 'calculated.png';
export const NON_INVASIVE = 'non-invasive.png';
export const SUPERHEAT_TARGET = 'superheat-target.png';
export const SUBCOOLING_TARGET = 'subcooling-target.png';

export const REFRIGERANT: readonly Instrument[] = REFRIGERANT_PROBES;
export const REFRIGERANT_LINE: readonly Instrument[] = [...REFRIGERANT, THERMOSTAT];
export const HUMIDITY: readonly Instrument[] = AIR_PROBES;
export const AIR: readonly Instrument[] = [...HUMIDITY, THERMOSTAT];
export const ANALYZER: readonly Instrument[] = ['Testo', 'Caldrix'];
export const METER: readonly Instrument[] = ['DozidadUzede', 'iDVM550', 'iDVM510 voltage', 'iDVM510 amperage'];

/** The clamp meter's pages have written its name in two ways. */
const CLAMP_METER = ['iDVM510', 'iDVM-510'];

/** The icon of a value's instrument, when the row knows that one. */
export function badgeOf(source: string | null | undefined, key: TestKey, known: readonly Instrument[]): string | null {
  const quantity = key.startsWith('voltage') ? 'voltage' : 'amperage';
  const name = CLAMP_METER.includes(source ?? '') ? `iDVM510 ${quantity}` : source;
  const instrument = known.find((one) => one === name);
  return instrument ? INSTRUMENTS[instrument].icon : null;
}
