/** The entry that follows in the same form. */
export function nextEntry(entry: HTMLElement): HTMLElement | undefined {
  const form = entry.closest('.zv-form, form');
  const entries = [...(form?.querySelectorAll<HTMLElement>('.zv-entry:not(:disabled)') ?? [])];
  const following = entries.slice(entries.indexOf(entry) + 1);
  return following.find((other) => other.offsetParent !== null);
}

/** What the keyboard's "next" does: it leads through a form, and closes the keyboard at the end. */
export function goToNext(entry: HTMLElement): void {
  const next = nextEntry(entry);
  if (next) next.focus();
  else entry.blur();
}
