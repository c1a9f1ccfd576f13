/**
 * The text of a list with one more item, or several joined by commas, made without reading the list. What is no list
 * starts anew; the lists of older records may be a text within the text.
 */
export function withItem(stored: unknown, item: string): string {
  if (typeof stored !== 'string') return `[${item}]`;
  if (stored.endsWith(']')) return `${stored.slice(0, -1)}${stored === '[]' ? '' : ','}${item}]`;
  return withItem(JSON.parse(stored), item);
}
