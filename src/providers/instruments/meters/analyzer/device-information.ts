/**
 * Maps numbers for fuel, device and country to names, and puts dots into version digits. Unlisted
 * numbers give a fallback text, and a version text of another length or with other characters
 * comes back unchanged.
 */
const FUELS: Readonly<Record<number, string>> = {
  0: 'SampleGas',
  2: 'Butane',
  3: 'Diesel',
  4: 'NaturalGas',
  5: 'NaturalGasLight',
  7: 'OilHeavy',
  8: 'OilLight',
  10: 'Coal',
  12: 'Propane',
  16: 'Pellets',
  17: 'Kerosine',
  20: 'Petrol',
  21: 'Coke',
  22: 'Anthracit',
  23: 'WoodAt0',
  24: 'WoodAt10',
  25: 'WoodAt20',
  26: 'WoodAt30',
  27: 'WoodAt40',
  28: 'WoodAt50',
};

/**
 * The table has gaps: 4 gives "NaturalGas", but 6 gives "NA".
 */
export const getFuelType = (number: number): string => FUELS[number] ?? 'NA';
export const getDeviceType = (number: number): string => (number === 11077 ? 'Caldrix' : 'N/A');
export const getCountryCode = (number: number): string => (number === 100 ? 'US' : 'NA');
/** "10203" is version 1.02.03. */
export const getSoftwareVersion = (text: string): string => text.replace(/^(\d)(\d\d)(\d\d)$/, '$1.$2.$3');
/** "102" is version 1.02. */
export const getHardwareVersion = (text: string): string => text.replace(/^(\d)(\d\d)$/, '$1.$2');
