/** A number that is a name, such as a postal code, is corrected digit by digit, like any text. */
const holdsNumber = (node: EventTarget | null): node is HTMLInputElement =>
  node instanceof HTMLInputElement && (node.type === 'number' || node.inputMode === 'decimal');

/**
 * Selects a number when its field gets the focus, so that what is typed replaces it. The first tap also places the
 * cursor, which ends the selection: it selects anew. The next tap only places the cursor.
 */
export function selectNumbers(page: Document): void {
  let entered: EventTarget | null = null;
  let waiting: EventTarget | null = null;
  page.addEventListener('focusin', ({ target }) => {
    // The app was in the background meanwhile: the user goes on typing where he was.
    if (target === waiting || !holdsNumber(target)) return;
    entered = target;
    target.select();
  });
  page.addEventListener('focusout', ({ target }) => (waiting = target === page.activeElement ? target : null));
  page.addEventListener('input', () => (entered = null));
  page.addEventListener('click', ({ target }) => {
    if (target === entered && holdsNumber(target)) target.select();
    entered = null;
  });
}
