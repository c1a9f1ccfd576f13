import { delimitNumbers, fixedDecimals } from '../engine/units/number-text';

const DECIMALS = ['0', '1', '2', '3', '4', '5'];

/** How the meters' and probes' readings are shown. An endless value is given back as it came. */
export function readingText(value: number | string | null | undefined, decimals?: string): string | number {
  const isMissing = value === null || value === undefined || String(value).trim() === '';
  const number = isMissing ? NaN : Number(value);
  if (Number.isNaN(number)) return '--';
  if (!Number.isFinite(number)) return number;
  const text = fixedDecimals(number, DECIMALS.includes(decimals ?? '') ? Number(decimals) : 1);
  return delimitNumbers(text);
}
