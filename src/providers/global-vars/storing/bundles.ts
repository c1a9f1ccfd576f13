import { isRecord, newKey, type RecordMap } from '../records';
import { readLater, unread } from './read-later';
import { contentOf } from './content';
import type { Parts } from './long-values';
import { marksOf, type Marks } from './marks';
import { unpack } from './packing';
import { StoredRecord } from './stored-record';

/** Characters of text in one bundle: all of it is packed anew when one of its records changes. */
const BUNDLE_LENGTH = 15_000;

/** Who may have a record besides this phone: the cloud, and the office that a program's project is submitted to. */
export const HOLDERS = ['cloud', 'office'] as const;
export type Holder = (typeof HOLDERS)[number];

/** Some records that are packed together. */
interface Bundle {
  readonly name: string;
  readonly keys: Set<string>;
  /** As stored, until somebody reads one of its records. */
  packed?: string;
  /** While it is packed: the records whose marks lie behind the texts. */
  marked?: string[];
}

/** There are thousands of them at the start, so each is made of as little as possible. */
interface Stored {
  record: StoredRecord;
  bundle: Bundle;
  /** Sorts the records as they stand in their map. */
  order: number;
  text: string;
  /** Another one for each content. */
  version: number;
  /** The version that others have. */
  held?: Partial<Record<Holder, number>>;
  /** The content that others have, while the record has another one: forms try something, and take it back. */
  left?: { version: number; content: string };
  /** What the cloud has of the record, where that is not the present version. */
  inCloud?: Marks;
  /** The content that the cloud has, while it is being found out whether the record has another one. */
  before?: () => object;
}

/** A bundle as it is to be stored. */
export interface BundleContent {
  keys: [key: string, order: number, holders?: Holder[], isMarked?: true][];
  /** The text of each record, and then the marks of those that have some. */
  lines: string[];
}

const linesOf = ({ keys }: Bundle, lines: readonly string[]): [key: string, text: string][] =>
  [...keys].map((key, line) => [key, lines[line]]);

/** What is stored of one map of records. */
export class Bundles {
  private readonly records = new Map<string, Stored>();
  private highest = 0;
  private versions = 0;
  /** Takes new records. */
  private newest?: Bundle;
  private readonly changed = new Set<Bundle>();
  /** The map that tells by itself which of its records may have changed. */
  private watched?: RecordMap<object>;
  /** Its records that somebody has read, replaced or deleted since they were stored. */
  private readonly touched = new Set<string>();
  /** Those among them that have come to its end. */
  private readonly appended = new Set<string>();

  constructor(private readonly parts?: Parts) {}

  /** Takes a bundle that was read back. */
  put(name: string, keys: BundleContent['keys'], packed: string): void {
    const marked = keys.flatMap(([key, , , isMarked]) => (isMarked ? [key] : []));
    const bundle: Bundle = { name, keys: new Set(), packed, marked };
    for (const [key, order, holders] of keys) {
      const stored = this.add(key, bundle, order);
      if (holders?.length) stored.held = Object.fromEntries(holders.map((holder) => [holder, stored.version]));
      if (order >= this.highest) [this.highest, this.newest] = [order, bundle];
    }
  }

  /** Stores a text that was saved from a damaged bundle. */
  rescue(key: string, text: string): void {
    if (this.records.has(key)) return;
    this.addNew(key, ++this.highest).text = text;
  }

  private addNew(key: string, order: number): Stored {
    if (!this.newest || this.lengthOf(this.newest) > BUNDLE_LENGTH) this.newest = { name: newKey(), keys: new Set() };
    this.changed.add(this.newest);
    return this.add(key, this.newest, order);
  }

  private add(key: string, bundle: Bundle, order: number): Stored {
    const record = new StoredRecord(() => this.textRead(key, stored), this.parts);
    const stored: Stored = { record, bundle, order, text: '{}', version: 0, held: undefined };
    bundle.keys.add(key);
    this.records.set(key, stored);
    return stored;
  }

  /** For whoever reads the record, and may change it from then on. */
  private textRead(key: string, stored: Stored): string {
    this.touched.add(key);
    return this.textIn(stored);
  }

  private textIn(stored: Stored): string {
    this.open(stored.bundle);
    return stored.text;
  }

  private open(bundle: Bundle): void {
    if (bundle.packed === undefined) return;
    const lines = unpack(bundle.packed);
    bundle.packed = undefined;
    const marks = lines.slice(bundle.keys.size);
    bundle.marked?.forEach((key, line) => {
      const stored = this.records.get(key);
      if (stored?.bundle === bundle) stored.inCloud = JSON.parse(marks[line]) as Marks;
    });
    for (const [key, text] of linesOf(bundle, lines)) {
      const stored = this.records.get(key);
      if (stored?.bundle === bundle) stored.text = text;
      else bundle.keys.delete(key);
    }
  }

  /** The stored text of each record. */
  *texts(): Generator<string, void, void> {
    for (const bundle of new Set([...this.records.values()].map((stored) => stored.bundle)))
      if (bundle.packed === undefined) for (const key of bundle.keys) yield this.records.get(key)!.text;
      else yield* unpack(bundle.packed).slice(0, bundle.keys.size);
  }

  /** The records with a field of that value. Of thousands, only those are read that may have it. */
  find(map: RecordMap<object>, field: string, value: string | number): string[] {
    const written = [`"${field}":${value},`, `"${field}":${value}}`, `"${field}":${JSON.stringify(String(value))}`];
    const unpacked = new Map<Bundle, Map<string, string>>();
    const textOf = (key: string, { bundle, text }: Stored): string => {
      if (bundle.packed === undefined) return text;
      const texts = unpacked.get(bundle) ?? new Map(linesOf(bundle, unpack(bundle.packed)));
      unpacked.set(bundle, texts);
      return texts.get(key) ?? '';
    };
    return Object.keys(map).filter((key) => {
      const stored = this.records.get(key);
      if (stored && unread(map, key) === stored.record) {
        const text = textOf(key, stored);
        if (!written.some((one) => text.includes(one))) return false;
      }
      const found = (map[key] as Record<string, unknown> | undefined)?.[field];
      return found !== undefined && found !== null && String(found) === String(value);
    });
  }

  /** Gives the map all stored records; each is read when it is first asked for. */
  fill(map: RecordMap<object>): void {
    const inOrder = [...this.records].sort(([, a], [, b]) => a.order - b.order);
    for (const [key, { record }] of inOrder) readLater(map, key, record);
  }

  /** The same, for a map that takes the place of the given one: a store then looks at no record that nobody has touched. */
  watch<Records extends RecordMap<object>>(map: Records): Records {
    for (const key of Object.keys(map)) this.noteTouched(key, !this.records.has(key));
    this.fill(map);
    const watched = new Proxy(map, {
      set: (records, key, record) => {
        this.noteTouched(String(key), !Object.hasOwn(records, key));
        return Reflect.set(records, key, record);
      },
      defineProperty: (records, key, content) => {
        this.noteTouched(String(key), !Object.hasOwn(records, key));
        return Reflect.defineProperty(records, key, content);
      },
      deleteProperty: (records, key) => {
        this.noteTouched(String(key), false);
        return Reflect.deleteProperty(records, key);
      },
    });
    this.watched = watched;
    return watched;
  }

  private noteTouched(key: string, isNew: boolean): void {
    this.touched.add(key);
    if (!isNew) return;
    // In the order in which they stand in the map.
    this.appended.delete(key);
    this.appended.add(key);
  }

  /** Takes records back that nobody holds, so that they need no memory. */
  free(map: RecordMap<object>, keys: readonly string[]): void {
    for (const key of keys) {
      const stored = this.records.get(key);
      if (!stored) continue;
      stored.record = new StoredRecord(() => this.textRead(key, stored), this.parts);
      readLater(map, key, stored.record);
    }
  }

  /** Takes over what has changed in the map, and may be stopped at each record that it had to look at. */
  *take(map: RecordMap<object>): Generator<void, void, void> {
    if (map === this.watched) return yield* this.takeTouched(map);
    let last = 0;
    let found = 0;
    for (const key of Object.keys(map)) {
      const stored = this.records.get(key);
      const isUnread = stored && unread(map, key) === stored.record;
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

  private *takeTouched(map: RecordMap<object>): Generator<void, void, void> {
    const gone: string[] = [];
    const inPlace = [...this.touched].filter((key) => !this.appended.has(key));
    for (const key of [...inPlace, ...this.appended]) {
      const stored = this.records.get(key);
      const isUnread = stored && unread(map, key) === stored.record;
      const record: unknown = isUnread ? undefined : map[key];
      const isNew = this.appended.has(key);
      if (isUnread && !isNew) this.touched.delete(key);
      else if (isUnread || isRecord(record)) {
        const order = stored && !isNew ? stored.order : ++this.highest;
        this.store(stored ?? this.addNew(key, order), order, isRecord(record) ? record : undefined);
        this.appended.delete(key);
        yield;
      } else gone.push(key);
    }
    // Last, since another record may have taken over their long fields.
    for (const key of gone) {
      if (isRecord(map[key])) continue;
      const stored = this.records.get(key);
      if (stored) this.remove(key, stored);
      this.touched.delete(key);
      this.appended.delete(key);
    }
  }

  private store(stored: Stored, order: number, record?: Record<string, unknown>): void {
    const before = this.textIn(stored);
    if (record && stored.held?.cloud === stored.version) stored.before ??= stored.record.keep();
    const text = record ? stored.record.textOf(record) : before;
    if (text !== before) this.noteContent(stored, contentOf(before), contentOf(text));
    stored.before = undefined;
    if (text === before && order === stored.order) return;
    stored.text = text;
    stored.order = order;
    this.changed.add(stored.bundle);
  }

  private noteContent(stored: Stored, before: string, content: string): void {
    if (content === before) return;
    const { held = {}, version } = stored;
    if (stored.before) stored.inCloud = marksOf(stored.before());
    if (Object.values(held).includes(version)) stored.left = { version, content: before };
    stored.version = stored.left?.content === content ? stored.left.version : ++this.versions;
  }

  /** Of the record as it is now; none where there is no record. */
  versionOf(map: RecordMap<object>, key: string): number | undefined {
    const record: unknown = map[key];
    if (!isRecord(record)) return undefined;
    const stored = this.records.get(key) ?? this.addNew(key, ++this.highest);
    this.store(stored, stored.order, record);
    // Whoever asks sends it: nobody can count on what others had before.
    if (stored.left?.version !== stored.version) stored.left = undefined;
    return stored.version;
  }

  /** Notes that somebody has that version of a record. */
  hold(key: string, holder: Holder, version: number | undefined): void {
    const stored = this.records.get(key);
    if (!stored || version === undefined) return;
    this.open(stored.bundle);
    stored.held = { ...stored.held, [holder]: version };
    if (this.isHeld(key, 'cloud')) stored.inCloud = undefined;
    this.changed.add(stored.bundle);
  }

  /** Notes that somebody has what is stored. */
  holdStored(key: string, holder: Holder): void {
    this.hold(key, holder, this.records.get(key)?.version);
  }

  /** Notes what the cloud has of a record, which may have been changed here since. */
  noteInCloud(map: RecordMap<object>, key: string, marks: Marks | undefined): void {
    if (this.versionOf(map, key) === undefined) return;
    const stored = this.records.get(key)!;
    stored.inCloud = marks ?? {};
    this.changed.add(stored.bundle);
  }

  /** What the cloud has of a record, as far as this phone knows. */
  inCloud(map: RecordMap<object>, key: string): Marks | undefined {
    if (this.versionOf(map, key) === undefined) return undefined;
    return this.isHeld(key, 'cloud') ? (marksOf(map[key]) ?? {}) : this.records.get(key)!.inCloud;
  }

  /** Whether somebody has the record as it was last stored. */
  isHeld(key: string, holder: Holder): boolean {
    const stored = this.records.get(key);
    return stored?.held !== undefined && stored.held[holder] === stored.version;
  }

  private remove(key: string, { record, bundle }: Stored): void {
    record.drop();
    this.open(bundle);
    bundle.keys.delete(key);
    this.records.delete(key);
    this.changed.add(bundle);
  }

  private lengthOf(bundle: Bundle): number {
    this.open(bundle);
    let length = 0;
    for (const key of bundle.keys) length += this.records.get(key)!.text.length;
    return length;
  }

  /** The bundles that have changed since the last call, by name; null for one that is empty now. */
  takeChanged(): Map<string, BundleContent | null> {
    const changed = new Map<string, BundleContent | null>();
    // Those that are divided off are visited as well.
    for (const bundle of this.changed) {
      if (this.lengthOf(bundle) > 2 * BUNDLE_LENGTH && bundle.keys.size > 1) this.divide(bundle);
      const records = [...bundle.keys].map((key) => [key, this.records.get(key)!] as const);
      const content = {
        keys: records.map(([key, { order }]): BundleContent['keys'][number] => {
          const holders = HOLDERS.filter((holder) => this.isHeld(key, holder));
          if (this.marksFor(key)) return [key, order, holders, true];
          return holders.length ? [key, order, holders] : [key, order];
        }),
        lines: [...records.map(([, { text }]) => text), ...records.flatMap(([key]) => this.marksFor(key) ?? [])],
      };
      changed.set(bundle.name, records.length ? content : null);
    }
    this.changed.clear();
    return changed;
  }

  /** As a text; none where the cloud has the record as it is. */
  private marksFor(key: string): string | undefined {
    const { inCloud } = this.records.get(key)!;
    return inCloud && !this.isHeld(key, 'cloud') ? JSON.stringify(inCloud) : undefined;
  }

  /** Records that have grown move to a bundle of their own. */
  private divide(bundle: Bundle): void {
    const other: Bundle = { name: newKey(), keys: new Set([...bundle.keys].slice(bundle.keys.size >> 1)) };
    for (const key of other.keys) {
      bundle.keys.delete(key);
      this.records.get(key)!.bundle = other;
    }
    if (this.newest === bundle) this.newest = other;
    this.changed.add(other);
  }
}
