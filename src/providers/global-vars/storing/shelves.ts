import { isRecord, newKey, type RecordMap } from '../records';
import { lend, unread } from './lending';
import type { Parts } from './long-values';
import { unpack } from './packing';
import { Place } from './place';

/** Characters of text on one shelf: all of it is packed anew when one of its records changes. */
const SHELF_LENGTH = 60_000;

/** Some records that are packed together. */
interface Shelf {
  readonly name: string;
  readonly keys: Set<string>;
  /** As stored, until somebody reads one of its records. */
  packed?: string;
}

interface Stored {
  place: Place;
  shelf: Shelf;
  /** Sorts the records as they stand in their map. */
  order: number;
  text: string;
}

/** A shelf as it is to be stored. */
export interface ShelfContent {
  keys: [key: string, order: number][];
  /** The text of each record. */
  lines: string[];
}

/** What is stored of one map of records. */
export class Shelves {
  private readonly records = new Map<string, Stored>();
  private highest = 0;
  /** Takes new records. */
  private newest?: Shelf;
  private readonly changed = new Set<Shelf>();

  constructor(private readonly parts?: Parts) {}

  /** Puts up a shelf that was read back. */
  put(name: string, keys: ShelfContent['keys'], packed: string): void {
    const shelf: Shelf = { name, keys: new Set(), packed };
    for (const [key, order] of keys) {
      this.add(key, shelf, order);
      if (order >= this.highest) [this.highest, this.newest] = [order, shelf];
    }
  }

  /** Stores a text that was saved from a damaged shelf. */
  rescue(key: string, text: string): void {
    if (this.records.has(key)) return;
    this.addNew(key, ++this.highest).text = text;
  }

  private addNew(key: string, order: number): Stored {
    if (!this.newest || this.lengthOf(this.newest) > SHELF_LENGTH) this.newest = { name: newKey(), keys: new Set() };
    this.changed.add(this.newest);
    return this.add(key, this.newest, order);
  }

  private add(key: string, shelf: Shelf, order: number): Stored {
    const stored: Stored = { place: new Place(() => this.textIn(stored), this.parts), shelf, order, text: '{}' };
    shelf.keys.add(key);
    this.records.set(key, stored);
    return stored;
  }

  private textIn(stored: Stored): string {
    this.open(stored.shelf);
    return stored.text;
  }

  private open(shelf: Shelf): void {
    if (shelf.packed === undefined) return;
    const lines = unpack(shelf.packed);
    shelf.packed = undefined;
    [...shelf.keys].forEach((key, line) => {
      const stored = this.records.get(key);
      if (stored?.shelf === shelf) stored.text = lines[line];
      else shelf.keys.delete(key);
    });
  }

  /** Gives the map all stored records; each is read when it is first asked for. */
  lendTo(map: RecordMap<object>): void {
    const inOrder = [...this.records].sort(([, a], [, b]) => a.order - b.order);
    for (const [key, { place }] of inOrder) lend(map, key, place);
  }

  /** Takes records back that nobody holds, so that they need no memory. */
  lendAgain(map: RecordMap<object>, keys: readonly string[]): void {
    for (const key of keys) {
      const stored = this.records.get(key);
      if (!stored) continue;
      stored.place = new Place(() => this.textIn(stored), this.parts);
      lend(map, key, stored.place);
    }
  }

  /** Takes over what has changed in the map, and may be stopped at each record that it had to look at. */
  *take(map: RecordMap<object>): Generator<void, void, void> {
    let last = 0;
    let found = 0;
    for (const key of Object.keys(map)) {
      const stored = this.records.get(key);
      const isUnread = stored && unread(map, key) === stored.place;
      const record: unknown = isUnread ? undefined : map[key];
      if (!isUnread && !isRecord(record)) continue;
      found++;
      const inOrder = stored && stored.order > last;
      if (inOrder && !record) {
        last = stored.order;
        continue;
      }
      last = inOrder ? stored.order : ++this.highest;
      this.store(stored ?? this.addNew(key, last), last, isRecord(record) ? record : undefined);
      yield;
    }
    if (found === this.records.size) return;
    for (const [key, stored] of this.records)
      if (!Object.hasOwn(map, key) || !(unread(map, key) || isRecord(map[key]))) this.remove(key, stored);
  }

  private store(stored: Stored, order: number, record?: Record<string, unknown>): void {
    const before = this.textIn(stored);
    const text = record ? stored.place.textOf(record) : before;
    if (text === before && order === stored.order) return;
    stored.text = text;
    stored.order = order;
    this.changed.add(stored.shelf);
  }

  private remove(key: string, { place, shelf }: Stored): void {
    place.drop();
    this.open(shelf);
    shelf.keys.delete(key);
    this.records.delete(key);
    this.changed.add(shelf);
  }

  private lengthOf(shelf: Shelf): number {
    this.open(shelf);
    let length = 0;
    for (const key of shelf.keys) length += this.records.get(key)!.text.length;
    return length;
  }

  /** The shelves that have changed since the last call, by name; null for one that is empty now. */
  takeChanged(): Map<string, ShelfContent | null> {
    const changed = new Map<string, ShelfContent | null>();
    // Those that are divided off are visited as well.
    for (const shelf of this.changed) {
      if (this.lengthOf(shelf) > 2 * SHELF_LENGTH && shelf.keys.size > 1) this.divide(shelf);
      const records = [...shelf.keys].map((key) => [key, this.records.get(key)!] as const);
      const content = {
        keys: records.map(([key, { order }]): [string, number] => [key, order]),
        lines: records.map(([, { text }]) => text),
      };
      changed.set(shelf.name, records.length ? content : null);
    }
    this.changed.clear();
    return changed;
  }

  /** Records that have grown move to a shelf of their own. */
  private divide(shelf: Shelf): void {
    const other: Shelf = { name: newKey(), keys: new Set([...shelf.keys].slice(shelf.keys.size >> 1)) };
    for (const key of other.keys) {
      shelf.keys.delete(key);
      this.records.get(key)!.shelf = other;
    }
    if (this.newest === shelf) this.newest = other;
    this.changed.add(other);
  }
}
