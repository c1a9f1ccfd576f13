/** A number that is a name, such as a postal code, is corrected digit by digit, like any text. */
const holdsNumber = (node: EventTarget | null): node is HTMLInputElement =>
  node instanceof HTMLInputElement && (node.type === 'number' || node.inputMode === 'decimal');

/**
 * Whoever enters a number finds it selected, and what he types takes its place. The first tap puts the cursor somewhere, so
 * it selects anew; the next one places the cursor.
 */
export function selectNumbers(page: Document): void {
  let entered: EventTarget | null = null;
  let waiting: EventTarget | null = null;
  page.addEventListener('focusin', ({ target }) => {
    // The app comes back into sight: somebody goes on with what he has begun.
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
