import { newKey } from '../records';
import { HOLDERS, isHeldBy, marksTextOf, type Held, type Holder } from './holders';
import type { Parts } from './long-values';
import type { Marks } from './marks';
import { unpack } from './packing';
import { StoredRecord } from './stored-record';

/** Characters of text in one bundle: all of it is packed anew when one of its records changes. */
const BUNDLE_LENGTH = 15_000;

/** Some records that are packed together. */
interface Bundle {
  readonly name: string;
  readonly keys: Set<string>;
  /** As stored, until somebody reads one of its records. */
  packed?: string;
  /** While it is packed: the records whose marks lie behind the texts. */
  marked?: string[];
}

/** A stored record. A start makes thousands of these, so each is made of as little as possible. */
export interface Stored extends Held {
  record: StoredRecord;
  bundle: Bundle;
  /** Sorts the records as they stand in their map. */
  order: number;
  text: string;
}

/** A bundle as it is to be stored. */
export interface BundleContent {
  keys: [key: string, order: number, holders?: Holder[], isMarked?: true][];
  /** The text of each record, and then the marks of those that have some. */
  lines: string[];
}

const linesOf = ({ keys }: Bundle, lines: readonly string[]): [key: string, text: string][] =>
  [...keys].map((key, line) => [key, lines[line]]);

/** The stored texts of one map's records, some of them packed together in each bundle. */
export abstract class BundledTexts {
  protected readonly records = new Map<string, Stored>();
  protected highest = 0;
  /** The bundle to which new records are added. */
  private newest?: Bundle;
  private readonly changed = new Set<Bundle>();

  constructor(protected readonly parts?: Parts) {}

  protected abstract noteRead(key: string): void;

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

  protected addNew(key: string, order: number): Stored {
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

  /** The text of a record that is being read, and may be changed from then on. */
  protected textRead(key: string, stored: Stored): string {
    this.noteRead(key);
    return this.textIn(stored);
  }

  protected textIn(stored: Stored): string {
    this.open(stored);
    return stored.text;
  }

  /** Unpacks the record's bundle. */
  protected open({ bundle }: Pick<Stored, 'bundle'>): void {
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

  /** Reads the texts of many records, whose bundles stay packed. */
  protected textReader(): (key: string, stored: Stored) => string {
    const unpacked = new Map<Bundle, Map<string, string>>();
    return (key, { bundle, text }) => {
      if (bundle.packed === undefined) return text;
      const texts = unpacked.get(bundle) ?? new Map(linesOf(bundle, unpack(bundle.packed)));
      unpacked.set(bundle, texts);
      return texts.get(key) ?? '';
    };
  }

  /** Notes that the record's bundle is to be stored anew. */
  protected noteChange({ bundle }: Stored): void {
    this.changed.add(bundle);
  }

  protected remove(key: string, stored: Stored): void {
    stored.record.drop();
    this.open(stored);
    stored.bundle.keys.delete(key);
    this.records.delete(key);
    this.noteChange(stored);
  }

  private lengthOf(bundle: Bundle): number {
    this.open({ bundle });
    let length = 0;
    for (const key of bundle.keys) length += this.records.get(key)!.text.length;
    return length;
  }

  /** The bundles that have changed since the last call, by name; null for one that is empty now. */
  takeChanged(): Map<string, BundleContent | null> {
    const changed = new Map<string, BundleContent | null>();
    // `divide` adds bundles to this set, which the loop visits as well.
    for (const bundle of this.changed) {
      if (this.lengthOf(bundle) > 2 * BUNDLE_LENGTH && bundle.keys.size > 1) this.divide(bundle);
      const records = [...bundle.keys].map((key) => [key, this.records.get(key)!] as const);
      const content = {
        keys: records.map(([key, stored]): BundleContent['keys'][number] => {
          const holders = HOLDERS.filter((holder) => isHeldBy(stored, holder));
          if (marksTextOf(stored)) return [key, stored.order, holders, true];
          return holders.length ? [key, stored.order, holders] : [key, stored.order];
        }),
        lines: [...records.map(([, { text }]) => text), ...records.flatMap(([, stored]) => marksTextOf(stored) ?? [])],
      };
      changed.set(bundle.name, records.length ? content : null);
    }
    this.changed.clear();
    return changed;
  }

  /** Half of a bundle that has grown too long moves to a new one. */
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
