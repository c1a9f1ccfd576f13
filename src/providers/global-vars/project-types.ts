const TITLE_24 = ['Title 24 - AOR', 'Title 24 - RNC'];

const ARKANSAS = [
  'Vuvaziz Azuvozuv - Mfg',
  'Vuvaziz Azuvozuv - Multi',
  'Vuvaziz Azuvozuv - Low Income',
  'Vuvaziz Azuvozuv - HES',
  'Vuvaziz Azuvozuv - Commercial',
];

const ZUZ = [
  ...ARKANSAS,
  'VUZO IEMF',
  'VUZO Whole House',
  'Dozevuz Arezozizave',
  'REDozezu - Midstream',
  'REDozezu - Low Income',
  'RAZ',
];

const BRANDVIK = [
  'Brandvik - Gas Package Unit',
  'Brandvik - Horizontal Split Gas',
  'Brandvik - Upflow Gas Split',
  'Brandvik - Package Heat Pump',
  'Brandvik - Heat Pump Horizontal',
  'Brandvik - Upflow Split',
];

const among = (types: readonly string[]) => (type: string | undefined) => type !== undefined && types.includes(type);

/** Program projects by their exact type, case included. */
export const isTitle24Type = among(TITLE_24);
export const isArkansasType = among(ARKANSAS);
export const isZuzType = among(ZUZ);
export const isBrandvikType = among(BRANDVIK);
