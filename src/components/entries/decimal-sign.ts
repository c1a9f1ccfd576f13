const writesComma = (language: string): boolean => new Intl.NumberFormat(language).format(1.5).includes(',');

/**
 * A number as its reader writes it, with a decimal point and nothing between its thousands: "1.200,5" is 1200.5 where a
 * comma is the decimal sign, and "1,200.5" elsewhere.
 */
export function plainNumber(text: string, language: string): string {
  if (!writesComma(language)) return text.replaceAll(',', '');
  const thousands = /^-?[1-9]\d{0,2}(\.\d{3})+(,\d*)?$/.test(text.trim());
  return (thousands ? text.replaceAll('.', '') : text).replace(',', '.');
}

/**
 * What is typed, pasted or dictated into a number field, before it stands there. A number field has no other way to insert
 * a text where the cursor is.
 */
export function writePlainNumber(event: InputEvent): void {
  const { target, data, cancelable } = event;
  if (!data || !cancelable || !(target instanceof HTMLInputElement)) return;
  if (target.type !== 'number' && target.inputMode !== 'decimal') return;
  const plain = plainNumber(data, navigator.language);
  if (plain === data) return;
  event.preventDefault();
  document.execCommand('insertText', false, plain);
}
