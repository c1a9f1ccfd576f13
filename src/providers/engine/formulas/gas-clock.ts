/** Btu/ft³ */
const HEAT_CONTENTS: Partial<Record<string, number>> = { 'Natural Gas': 1050, Propane: 2500 };
export const heatContentOf = (fuel: string | undefined): number => HEAT_CONTENTS[fuel ?? ''] ?? 1050;

/** So much more than the rated input means that another appliance burns gas as well. */
const EXCESSIVE = 1.15;

/** Btu/h from the gas that the meter has counted, ft³, in a time in ms, and its heat content, Btu/ft³. */
export const clockedInput = (volume: number, time: number, heatContent: number): number =>
  Math.round((3600 * volume * heatContent) / (time / 1000));

/** The manifold pressure at which the furnace has its rated input, inH2O: gas flows with the root of the pressure. */
export const manifoldTarget = (pressure: number, rated: number, clocked: number): number =>
  pressure * (rated / clocked) ** 2;

export const isExcessive = (clocked: number, rated: number): boolean => clocked > EXCESSIVE * rated;
