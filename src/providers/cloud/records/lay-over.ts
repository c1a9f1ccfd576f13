import { isNote, isNoteOfFile } from '../../global-vars/storing/content';
import { areSame, marksOf, namedItems, within, type Marks } from '../../global-vars/storing/marks';
import { isRecord } from '../../global-vars/records';

/**
 * The cloud's record with what was changed here laid over it. `known`: what the cloud had when this phone last sent or
 * read the record; without that, everything here counts as changed.
 */
export function layOver<T extends object>(theirs: object, ours: T, known: Marks | undefined, now = marksOf(ours)): T {
  const { record_key } = theirs as { record_key?: string };
  // Keeps the cloud's `record_key`: the phone that created the record may still need it, if it got no answer.
  return { ...(laidOver(theirs, ours, now, known) as T), ...(record_key && { record_key }) };
}

/** Readings of two tests must not be mixed. */
const isOtherTest = (one: Fields, other: Fields): boolean => one['test_id'] !== other['test_id'];

function laidOver(theirs: unknown, ours: unknown, now?: Marks, known?: Marks, name = ''): unknown {
  if (isRecord(theirs) && isRecord(ours) && !isOtherTest(theirs, ours)) {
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
  if (here && there && (theirs || (ours && !areSame(now, known)))) return bothLists(there, here, now, known);
  return areSame(now, known) ? theirs : ours;
}

/** Adds what this phone notes of the photo's file, such as its number: a photo gets that after its record was sent. */
function withNumber(theirs: unknown, ours: unknown): unknown {
  if (!isRecord(theirs) || !isRecord(ours) || !ours['file_name']) return theirs;
  const notes = Object.entries(ours).filter(([field, note]) => isNoteOfFile(field) && note !== undefined);
  return { ...theirs, ...Object.fromEntries(notes) };
}

const timeOf = (item: unknown): number => Number((item as { timestamp?: number }).timestamp);

type Items = Map<string, unknown>;
type Fields = Record<string, unknown>;

/**
 * The list with what either side has added, and without what either has deleted, in the order of the side that has
 * changed it.
 */
function bothLists(theirs: Items, ours: Items, now?: Marks, known?: Marks): unknown[] {
  const isChanged = (item: string): boolean => !areSame(within(now, item), within(known, item));
  const valueOf = (item: string): unknown => {
    if (isChanged(item)) return ours.get(item);
    return theirs.has(item) ? withNumber(theirs.get(item), ours.get(item)) : undefined;
  };
  const order = areSame(now, known) ? [...theirs.keys()] : orderOf(theirs, ours, Object.keys(known ?? {}));
  const values = order.map(valueOf).filter((value) => value !== undefined);
  // By time, since the last of a system's benchmarks counts.
  return values.sort((a, b) => timeOf(a) - timeOf(b) || 0);
}

/**
 * This phone's items, with each of the cloud's behind the one that it follows there. What replaces an item takes its
 * place.
 */
function orderOf(theirs: Items, ours: Items, known: readonly string[]): string[] {
  const here = [...ours.keys()];
  const order = [...here];
  let last = '';
  for (const item of theirs.keys()) {
    const heir = here[known.indexOf(item)];
    const isReplaced = !ours.has(item) && heir !== undefined && !known.includes(heir);
    if (!ours.has(item)) order.splice(order.indexOf(isReplaced ? heir : last) + 1, 0, item);
    last = item;
  }
  return order;
}

export const namesIn = (list: unknown): string => [...(namedItems(list)?.keys() ?? [])].join();

/**
 * A system's refrigerant may be an entry of the app's own table. It is replaced as a whole, since a correction must not
 * change the table.
 */
export const isRefrigerantField = (field: string): boolean => /^(active_)?refrigerant$/.test(field);

/**
 * The steps that turn this phone's record into the merged one. They write into it, since pages and the engine hold
 * parts of it. `isOwn`: fields that the phone has for itself.
 */
export function stepsTo(
  merged: object,
  ours: object,
  now: Marks | undefined,
  isOwn: (field: string) => boolean,
): (() => void)[] {
  const own = ours as Fields;
  return Object.entries(merged).flatMap(([field, value]): (() => void)[] => {
    const [before, mark] = [own[field], within(now, field)];
    if (isOwn(field) || value === before) return [];
    if (isRecord(before) && isRecord(value) && !isOtherTest(before, value) && !isRefrigerantField(field))
      return stepsTo(value, before, mark, field === 'customer' ? isNote : () => false);
    const next = marksOf(value, field);
    if (areSame(mark, next) && namesIn(before) === namesIn(value)) return [];
    const items = namedItems(before);
    if (!items || !Array.isArray(value)) return [() => (own[field] = value)];
    const isKept = (item: string): boolean => items.has(item) && areSame(within(mark, item), within(next, item));
    const list = [...(namedItems(value) ?? [])].map(([item, one]) => (isKept(item) ? items.get(item) : one));
    return [() => (before as unknown[]).splice(0, items.size, ...(list.length ? list : (value as unknown[])))];
  });
}
