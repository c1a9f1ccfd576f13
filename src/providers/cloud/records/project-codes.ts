/** The cloud's numbers for the types of projects. */
const CODES: Record<string, number> = {
  efficiency: 101,
  'efficiency-hp': 102,
  'Heat Pump': 102,
  'Heat Pump System Test': 102,
  'Gas Furnace': 103,
  'Gas Furnace Test': 103,
  'nist-efficiency': 104,
  'nist-efficiency-hp': 105,
  Refrigeration: 106,
  'REDozezu - Midstream': 201,
  'REDozezu - Low Income': 202,
  RAZ: 203,
  'Vuvaziz Azuvozuv - Mfg': 204,
  'Vuvaziz Azuvozuv - Multi': 205,
  'Dozevuz Arezozizave': 206,
  'VUZO Whole House': 207,
  'VUZO IEMF': 208,
  'Vuvaziz Azuvozuv - Low Income': 209,
  'Vuvaziz Azuvozuv - HES': 210,
  'Vuvaziz Azuvozuv - Commercial': 211,
  'Title 24 - AOR': 301,
  'Title 24 - RNC': 302,
  DozidadUzede: 401,
  'Energy Star': 501,
  'Brandvik - Gas Package Unit': 601,
  'Brandvik - Horizontal Split Gas': 601,
  'Brandvik - Upflow Gas Split': 601,
  'Brandvik - Package Heat Pump': 601,
  'Brandvik - Heat Pump Horizontal': 601,
  'Brandvik - Upflow Split': 601,
  Sarnell: 701,
};

/**
 * Fallback for a type that the table lacks. It is read from the table, so it stays equal to the
 * `efficiency` entry, 101.
 */
const ORDINARY = CODES['efficiency'];

/**
 * Names must match exactly: 'Heat Pump' gives 102, but 'heat pump' or no type at all gives 101,
 * without an error. `Object.hasOwn` skips inherited keys; with a plain lookup, 'constructor' would
 * return a function instead of a number.
 */
export const projectCode = (specialProjectType = ''): number =>
  Object.hasOwn(CODES, specialProjectType) ? CODES[specialProjectType] : ORDINARY;
