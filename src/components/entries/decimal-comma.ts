/**
 * A comma typed into a number field stands as its decimal point. Browsers drop it instead, which turns 12,5 into 125.
 * A number field has no other way to insert a text where the cursor is.
 */
export function writeCommaAsPoint(event: InputEvent): void {
  const { target, data, cancelable } = event;
  if (data !== ',' || !cancelable || !(target instanceof HTMLInputElement) || target.type !== 'number') return;
  event.preventDefault();
  document.execCommand('insertText', false, '.');
}
