/** ms without a key after which nobody is in the middle of a number. */
const PAUSE = 3000;

/** When the last letter or digit was typed, ms, if the user has done nothing else since. */
let typed = -Infinity;

/**
 * Notes when somebody types. A tap, a key such as Enter, or Android's back button may ask for an answer: after that,
 * nobody types.
 */
export function followTyping(page: Document): void {
  for (const other of ['keydown', 'pointerdown', 'focusout', 'ionBackButton'])
    page.addEventListener(other, () => (typed = -Infinity), { capture: true });
  page.addEventListener('input', (event) => event instanceof InputEvent && (typed = Date.now()), { capture: true });
}

/** Settles when nobody is in the middle of a number. An alert takes the focus: the rest of the number would be lost. */
export async function pauseInTyping(): Promise<void> {
  while (Math.abs(Date.now() - typed) < PAUSE) await new Promise((resolve) => setTimeout(resolve, 100));
}

/** Whether the user is in an entry, perhaps between two numbers. */
export const isInEntry = (): boolean => !!document.activeElement?.matches('input, textarea');
