import { isRecord, type RecordMap } from '../records';
import { BundledTexts, type Stored } from './bundled-texts';
import { contentOf } from './content';
import { isHeldBy, Versions, type Holder } from './holders';
import { marksOf, type Marks } from './marks';
import { readLater, unread } from './read-later';
import { StoredRecord } from './stored-record';
import { Touched } from './touched';

export type { Holder };

/** What is stored of one map of records, beside the map as it is now. */
export class Bundles extends BundledTexts {
  private readonly touched = new Touched();
  private readonly versions = new Versions();
  /** The last place that was taken when the app started. */
  private begun = 0;

  protected noteRead(key: string): void {
    this.touched.note(key);
  }

  /** The records with a field of that value, or a list that holds it. Of thousands, only those are read that may have it. */
  find(map: RecordMap<object>, fields: string | readonly string[], value: string | number): string[] {
    const names = [fields].flat();
    const text = JSON.stringify(String(value));
    const written = names.flatMap((name) => [`"${name}":${value},`, `"${name}":${value}}`, `"${name}":${text}`]);
    const lists = names.map((name) => `"${name}":[`);
    const mayHave = (record: string): boolean =>
      written.some((one) => record.includes(one)) ||
      (record.includes(text) && lists.some((list) => record.includes(list)));
    const textOf = this.textReader();
    return Object.keys(map).filter((key) => {
      const stored = this.records.get(key);
      if (stored && unread(map, key) === stored.record && !mayHave(textOf(key, stored))) return false;
      const record = map[key] as Record<string, unknown> | undefined;
      const found = names.flatMap((name) => record?.[name]);
      return found.some((one) => one !== undefined && one !== null && String(one) === String(value));
    });
  }

  /** Gives the map all stored records; each is read when it is first asked for. */
  fill(map: RecordMap<object>): void {
    const inOrder = [...this.records].sort(([, a], [, b]) => a.order - b.order);
    for (const [key, { record }] of inOrder) readLater(map, key, record);
  }

  /**
   * Like `fill`, but gives a map that takes the place of the given one and notes which records are touched. Saving then
   * checks only those.
   */
  watch<Records extends RecordMap<object>>(map: Records): Records {
    for (const key of Object.keys(map)) this.touched.note(key, !this.records.has(key));
    this.fill(map);
    this.begun = this.highest;
    return this.touched.watch(map);
  }

  /** Whether an earlier run of the app has stored a record under that key. */
  isOfEarlierRun(key: string): boolean {
    return (this.records.get(key)?.order ?? Infinity) <= this.begun;
  }

  /** Frees the memory of records that nobody is using. The map reads them again when they are needed. */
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
    if (this.touched.isWatched(map)) return yield* this.takeTouched(map);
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
    for (const key of this.touched.all()) {
      const stored = this.records.get(key);
      const isUnread = stored && unread(map, key) === stored.record;
      const record: unknown = isUnread ? undefined : map[key];
      const isNew = this.touched.isNew(key);
      if (isUnread && !isNew) this.touched.forget(key);
      else if (isUnread || isRecord(record)) {
        const order = stored && !isNew ? stored.order : ++this.highest;
        this.store(stored ?? this.addNew(key, order), order, isRecord(record) ? record : undefined);
        this.touched.settle(key);
        yield;
      } else gone.push(key);
    }
    // Last, since another record may have taken over their long fields.
    for (const key of gone) {
      if (isRecord(map[key])) continue;
      const stored = this.records.get(key);
      if (stored) this.remove(key, stored);
      this.touched.forget(key);
    }
  }

  private store(stored: Stored, order: number, record?: Record<string, unknown>): void {
    const before = this.textIn(stored);
    if (record && stored.held?.cloud === stored.version) stored.before ??= stored.record.keep();
    const text = record ? stored.record.textOf(record) : before;
    if (text !== before) this.versions.note(stored, contentOf(before), contentOf(text));
    stored.before = undefined;
    if (text === before && order === stored.order) return;
    stored.text = text;
    stored.order = order;
    this.noteChange(stored);
  }

  /** The version of the record as it is now; undefined where there is no record. */
  versionOf(map: RecordMap<object>, key: string): number | undefined {
    const record: unknown = map[key];
    if (!isRecord(record)) return undefined;
    const stored = this.records.get(key) ?? this.addNew(key, ++this.highest);
    this.store(stored, stored.order, record);
    // The caller may send this version. An edit that is undone afterwards then no longer gives what others have.
    if (stored.left?.version !== stored.version) stored.left = undefined;
    return stored.version;
  }

  /** Notes that somebody has that version of a record. */
  hold(key: string, holder: Holder, version: number | undefined): void {
    const stored = this.records.get(key);
    if (!stored || version === undefined) return;
    this.open(stored);
    stored.held = { ...stored.held, [holder]: version };
    if (this.isHeld(key, 'cloud')) stored.inCloud = undefined;
    this.noteChange(stored);
  }

  /** Notes what the cloud has of a record, which may have been changed here since. */
  noteInCloud(map: RecordMap<object>, key: string, marks: Marks | undefined): void {
    if (this.versionOf(map, key) === undefined) return;
    const stored = this.records.get(key)!;
    stored.inCloud = marks ?? {};
    this.noteChange(stored);
  }

  /** What the cloud has of a record, as far as this phone knows. */
  inCloud(map: RecordMap<object>, key: string): Marks | undefined {
    if (this.versionOf(map, key) === undefined) return undefined;
    return this.isHeld(key, 'cloud') ? (marksOf(map[key]) ?? {}) : this.records.get(key)!.inCloud;
  }

  /** Whether somebody has the record as it was last stored. */
  isHeld(key: string, holder: Holder): boolean {
    const stored = this.records.get(key);
    return stored !== undefined && isHeldBy(stored, holder);
  }
}
