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
  const [here, there] = [namedItems(ours ?? []), namedItems(theirs ?? [])];
  if (areSame(now, known))
    return here && there && theirs ? [...there].map(([item, value]) => withNumber(value, here.get(item))) : theirs;
  return here && there ? bothLists(there, here, now, known) : ours;
}

/** A photo gets its number after its record has gone. */
function withNumber(theirs: unknown, ours: unknown): unknown {
  if (!isRecord(theirs) || !isRecord(ours) || !ours['file_name']) return theirs;
  const notes = Object.entries(ours).filter(([field, note]) => isNoteOfFile(field) && note !== undefined);
  return { ...theirs, ...Object.fromEntries(notes) };
}

const timeOf = (item: unknown): number => Number((item as { timestamp?: number }).timestamp);

/** What either side has added, without what either has taken out. */
function bothLists(theirs: Map<string, unknown>, ours: Map<string, unknown>, now?: Marks, known?: Marks): unknown[] {
  const isChanged = (item: string): boolean => !areSame(within(now, item), within(known, item));
  const kept = [...theirs].flatMap(([item, value]) => {
    const own = ours.get(item);
    if (own === undefined) return within(known, item) === undefined ? [value] : [];
    return [isChanged(item) ? own : withNumber(value, own)];
  });
  // A test is never lost because another phone did not know it.
  const added = [...ours].filter(
    ([item, value]) => !theirs.has(item) && (isChanged(item) || (isRecord(value) && value['test_id'])),
  );
  // Of a system's benchmarks the last one counts.
  return [...kept, ...added.map(([, value]) => value)].sort((a, b) => timeOf(a) - timeOf(b) || 0);
}
