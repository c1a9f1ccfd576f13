import type { Choice } from '../../../../components/entries/choices';
import type { UnitChoice } from '../../../../providers/global-vars/unit-settings';

/** The test dials of gas meters, each with the turns that give a time long enough. */
const DIALS = {
  ft: ['0.5x2', '1x1', '1x2', '2x1', '5x1'],
  m: ['0.01x2m', '0.05x1m', '0.05x2m', '0.1x1m'],
} as const;
type DialUnit = UnitChoice<'gas_meter_dial_units'>;

const partsOf = (code: string): [size: number, turns: number] => {
  const [size, turns] = code.split('x').map(parseFloat);
  return [size, turns];
};

export const dialChoices = (unit: DialUnit): Choice<string>[] =>
  DIALS[unit].map((value) => {
    const [size, turns] = partsOf(value);
    return { value, text: `${size} ${unit}\u00B3 x ${turns} ${turns === 1 ? 'rev' : 'revs'}` };
  });

const isMetric = (code: string): boolean => code.endsWith('m');

/** The gas that goes by in one timing, ft³; 1 for an unknown dial. `fromMetres` converts m³. */
export function getDial(code: string | undefined, fromMetres: (volume: number) => number): number {
  if (!code || ![...DIALS.ft, ...DIALS.m].some((known) => known === code)) return 1;
  const [size, turns] = partsOf(code);
  return isMetric(code) ? fromMetres(size * turns) : size * turns;
}

/** The dial that was used last, as long as it has the user's unit. */
export const dialFor = (unit: DialUnit, code: string | undefined): string =>
  code && isMetric(code) === (unit === 'm') ? code : DIALS[unit][0];
