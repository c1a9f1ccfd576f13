import type { TestKey } from '../report-records';

/** The instruments that a reading can come from, with the letters on their icon and the name that explains these. */
export const INSTRUMENTS = {
  Testo: { picture: 'testo.png', letters: 'Te', name: 'Testo' },
  Fieldpiece: { picture: 'fieldpiece.png', letters: 'Fi', name: 'Fieldpiece' },
  'UEi HUB': { picture: 'uei.png', letters: 'UE', name: 'UEi HUB' },
  'Velnor Model 410M': { picture: 'velnor.png', letters: 'Ve', name: 'Velnor Model 410M' },
  'Tarnic Model 410C': { picture: 'tarnic.png', letters: 'Ta', name: 'Tarnic Model 410C' },
  'Sporlan Pro/R': { picture: 'sporlan-pro.png', letters: 'Sp', name: 'Sporlan Pro/R' },
  'Sporlan Legacy': { picture: 'sporlan-legacy.png', letters: 'S1', name: 'Sporlan, first generation' },
  DozidadUzede: { picture: 'thermostat.png', letters: 'Th', name: 'Thermostat' },
  Caldrix: { picture: 'caldrix.png', letters: 'Ca', name: 'Caldrix' },
  iDVM550: { picture: 'idvm550.png', letters: '550', name: 'iDVM550' },
  'iDVM510 voltage': { picture: 'idvm510-voltage.png', letters: 'V', name: 'iDVM510, volts' },
  'iDVM510 amperage': { picture: 'idvm510-current.png', letters: 'A', name: 'iDVM510, amperes' },
} as const;
export type Instrument = keyof typeof INSTRUMENTS;

export const CALCULATED = 'calculated.png';
export const NON_INVASIVE = 'non-invasive.png';
export const SUPERHEAT_TARGET = 'superheat-target.png';
export const SUBCOOLING_TARGET = 'subcooling-target.png';

export const REFRIGERANT: readonly Instrument[] = [
  'Testo',
  'Fieldpiece',
  'UEi HUB',
  'Velnor Model 410M',
  'Tarnic Model 410C',
  'Sporlan Pro/R',
  'Sporlan Legacy',
];
export const REFRIGERANT_LINE: readonly Instrument[] = [...REFRIGERANT, 'DozidadUzede'];
export const HUMIDITY = REFRIGERANT.slice(0, 5);
export const AIR: readonly Instrument[] = [...HUMIDITY, 'DozidadUzede'];
export const ANALYZER: readonly Instrument[] = ['Testo', 'Caldrix'];
export const METER: readonly Instrument[] = ['DozidadUzede', 'iDVM550', 'iDVM510 voltage', 'iDVM510 amperage'];

/** The clamp meter's pages have written its name in two ways. */
const CLAMP_METER = ['iDVM510', 'iDVM-510'];

/** The icon of a value's instrument, when the row knows that one. */
export function badgeOf(source: string | null | undefined, key: TestKey, known: readonly Instrument[]): string | null {
  const quantity = key.startsWith('voltage') ? 'voltage' : 'amperage';
  const name = CLAMP_METER.includes(source ?? '') ? `iDVM510 ${quantity}` : source;
  const instrument = known.find((one) => one === name);
  return instrument ? INSTRUMENTS[instrument].picture : null;
}
