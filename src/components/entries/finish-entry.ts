/**
 * Ends the entry that is being typed, so that its value is saved before what a button does next:
 * not every phone takes the focus from a field when a button is tapped.
 */
export function finishEntry(): void {
  const { activeElement } = document;
  // Only an entry loses the focus: a button keeps it, for its page may stay open.
  if (activeElement instanceof HTMLElement && activeElement.matches('input, textarea, select')) activeElement.blur();
}

/** Has the entry that is being typed save its value, and stay open: the phone may end the app at any time. */
export function saveEntry(): void {
  document.activeElement?.dispatchEvent(new Event('typingpaused', { bubbles: true }));
}
