/** The entry that follows in the same form. */
export function nextEntry(entry: HTMLElement): HTMLElement | undefined {
  const form = entry.closest('.zv-form, form');
  const entries = [...(form?.querySelectorAll<HTMLElement>('.zv-entry:not(:disabled)') ?? [])];
  const following = entries.slice(entries.indexOf(entry) + 1);
  return following.find((other) => other.offsetParent !== null);
}
