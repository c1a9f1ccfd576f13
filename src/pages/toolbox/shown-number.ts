import { delimitNumbers, fixedDecimals } from '../../providers/engine/display/number-text';

/** A reading in the instrument's own unit; "--" when there is none. */
export function shownNumber(value: unknown, decimals: number): string {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? delimitNumbers(fixedDecimals(number, decimals)) : '--';
}
