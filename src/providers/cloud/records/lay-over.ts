import { isNote, isNoteOfFile } from '../../global-vars/storing/content';
import { areSame, marksOf, namedItems, within, type Marks } from '../../global-vars/storing/marks';
import { isRecord } from '../../global-vars/records';

/**
 * The cloud's record with what was changed here laid over it. `known`: what the cloud had when this phone last sent or
 * read the record; without that, everything here counts as changed.
 */
export function layOver<T extends object>(theirs: object, ours: T, known: Marks | undefined): T {
  const { record_key } = theirs as { record_key?: string };
  // Its first phone may still be waiting to hear that the cloud has it.
  return { ...(laidOver(theirs, ours, marksOf(ours), known) as T), ...(record_key && { record_key }) };
}

function laidOver(theirs: unknown, ours: unknown, now?: Marks, known?: Marks, name = ''): unknown {
  if (isRecord(theirs) && isRecord(ours)) {
    const isNoted = (field: string): boolean => (name === '' || name === 'customer') && isNote(field);
    const fields = new Set([...Object.keys(theirs), ...Object.keys(ours)]);
    const laid = [...fields].map((field): [string, unknown] => [
      field,
      isNoted(field)
        ? (ours[field] ?? theirs[field])
        : laidOver(theirs[field], ours[field], within(now, field), within(known, field), field),
    ]);
    return Object.fromEntries(laid.filter(([, value]) => value !== undefined));
  }
  if (areSame(now, known)) return theirs;
  const [here, there] = [namedItems(ours ?? []), namedItems(theirs ?? [])];
  return here && there ? bothLists(there, here, now, known) : ours;
}

/** What either side has added, without what either has taken out. */
function bothLists(theirs: Map<string, unknown>, ours: Map<string, unknown>, now?: Marks, known?: Marks): unknown[] {
  const isChanged = (item: string): boolean => !areSame(within(now, item), within(known, item));
  const kept = [...theirs].flatMap(([item, value]) => {
    const own = ours.get(item);
    if (own === undefined) return within(known, item) === undefined ? [value] : [];
    if (isChanged(item) || !isRecord(own)) return [own];
    // A photo gets its number after its record has gone.
    const notes = Object.entries(own).filter(([field, note]) => isNoteOfFile(field) && note !== undefined);
    return [{ ...(value as object), ...Object.fromEntries(notes) }];
  });
  // A test is never lost because another phone did not know it.
  const added = [...ours].filter(
    ([item, value]) => !theirs.has(item) && (isChanged(item) || (isRecord(value) && value['test_id'])),
  );
  return [...kept, ...added.map(([, value]) => value)];
}
