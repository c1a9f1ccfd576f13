/**
 * A finite number with a fixed number of decimals. The exact value decides, halves go away from zero, and what rounds to
 * zero has no sign.
 */
export function fixedDecimals(value: number, decimals: number): string {
  // From here on toFixed would write an exponent; such a number has no decimals of its own.
  if (Math.abs(value) >= 1e21) return BigInt(value).toString() + (decimals > 0 ? '.'.padEnd(decimals + 1, '0') : '');
  return value.toFixed(decimals).replace(/^-(?=[0.]*$)/, '');
}

/**
 * Puts commas between the thousands of every number in a text. A number that begins with 0, and what only looks like
 * one (a version such as 1.2.3), stays as it is.
 */
export const delimitNumbers = (text: string | number): string =>
  String(text).replace(/(^|[^\w.])([1-9]\d{3,}(?:\.\d+)?)(?![\w]|\.\d)/g, (_, before: string, number: string) => {
    const [whole, ...decimals] = number.split('.');
    return before + [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.');
  });

const MARKUP: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** A text from a record, harmless among markup. */
export const escapeMarkup = (text: string): string => text.replace(/[&<>"']/g, (sign) => MARKUP[sign]);
