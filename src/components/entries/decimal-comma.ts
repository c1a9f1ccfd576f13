/**
 * A comma typed into a number field stands as its decimal point. Browsers drop it instead, which turns 12,5 into 125.
 * Entries that keep their number as text follow, or no formula could read it. A number field has no other way to insert a
 * text where the cursor is.
 */
export function writeCommaAsPoint(event: InputEvent): void {
  const { target, data, cancelable } = event;
  if (data !== ',' || !cancelable || !(target instanceof HTMLInputElement)) return;
  if (target.type !== 'number' && target.inputMode !== 'decimal') return;
  event.preventDefault();
  document.execCommand('insertText', false, '.');
}
