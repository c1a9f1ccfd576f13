import type { KeyValueStore } from '../../../platform/key-value-store';
import { isRecord, type EquipmentRecord, type ProjectRecord, type RecordMap, type SiteRecord } from '../records';
import { unread } from './read-later';
import { LongValue, Parts, type PartContent } from './long-values';
import { isPacked, pack, unpackBeginning } from './packing';
import type { Writable } from './patient-writer';
import type { BundleContent } from './bundled-texts';
import { Bundles } from './bundles';
import { HOLDERS, type Holder } from './holders';
import { marksOf, movedOn, withUnsentTests, type Marks } from './marks';

/*
 * A technician has thousands of projects, and reading all of them as plain rows took 1.9 s. So some records are packed
 * together in one row, which the start reads without unpacking it, and long fields, such as a project's tests, lie in
 * rows of their own. `tools/measure-store.mjs` shows what years of records cost: run it before and after a change.
 */

export interface RecordMaps {
  projects: RecordMap<ProjectRecord>;
  equipment: RecordMap<EquipmentRecord>;
  sites: RecordMap<SiteRecord>;
}
export type MapName = keyof RecordMaps;
export const MAP_NAMES: readonly MapName[] = ['projects', 'equipment', 'sites'];

/** One row for each bundle, under the name of its map and its own. */
const BUNDLES = 'records/';
/** One row for each part of a long field. */
const PARTS = 'record_parts/';
/** Where damaged rows are kept. */
const DAMAGED = 'records_unreadable/';
/** Rows of long fields that are read at a time. */
const PORTION = 100;
/** ms until a failed reading is tried again. */
const RETRY_DELAY = 1000;

interface BundleRow {
  keys: BundleContent['keys'];
  packed: string;
}

/** Passphrase and cipher of the sites. */
export interface Seal {
  close(text: string): Promise<string>;
  open(text: string): Promise<string>;
}

/** The records as they lie in the store: read when they are needed, and written where they have changed. */
export class StoredRecords {
  private readonly parts = new Parts();
  private readonly maps: Record<MapName, Bundles> = {
    projects: new Bundles(this.parts),
    equipment: new Bundles(this.parts),
    // A site's fields stay with it, since they must be enciphered.
    sites: new Bundles(),
  };
  private reading?: Promise<void>;

  constructor(
    private readonly values: KeyValueStore,
    private readonly seal: Seal,
    /** Told when a long field turns out to be damaged. */
    damaged: () => void,
  ) {
    this.parts.damaged = damaged;
  }

  /** Fills the maps. Of damaged rows, the whole records are stored anew; `changes` keeps the rows themselves aside. */
  async read(state: RecordMaps): Promise<{ damaged: Set<MapName>; changes: Map<string, Writable> }> {
    const damaged = new Set<MapName>();
    const changes = new Map<string, Writable>();
    const rows = await this.values.list(BUNDLES);
    const rescued: [MapName, BundleRow | undefined][] = [];
    if (rows.length) this.parts.complete = false;
    await Promise.all(
      rows.map(async ([key, value]) => {
        const [, map, name] = key.split('/') as [string, MapName, string];
        const row = await this.opened(map, value);
        if (row && isPacked(row.packed)) return this.maps[map].put(name, row.keys, row.packed);
        rescued.push([map, row]);
        damaged.add(map);
        changes.set(DAMAGED + key, () => value).set(key, () => null);
      }),
    );
    for (const [map, row] of rescued) for (const [key, text] of textsIn(row)) this.maps[map].rescue(key, text);
    state.projects = this.maps.projects.watch(state.projects);
    state.equipment = this.maps.equipment.watch(state.equipment);
    state.sites = this.maps.sites.watch(state.sites);
    return { damaged, changes };
  }

  private async opened(map: MapName, value: unknown): Promise<BundleRow | undefined> {
    const row = isBundleRow(value) ? value : cutOff(value);
    if (!row || map !== 'sites') return row;
    const packed = await this.seal.open(row.packed).catch(() => '');
    return { keys: row.keys, packed };
  }

  /** The long fields of one record, before those of the others. */
  async readLongFields(record: object | undefined): Promise<void> {
    const values = Object.keys(record ?? {}).map((field) => unread(record!, field));
    const names = values.flatMap((value) => (value instanceof LongValue ? value.partNames : []));
    await Promise.all(names.map(async (name) => this.parts.arrive(name, String(await this.values.get(PARTS + name)))));
  }

  /**
   * Settles when every long field is here: whoever asks first has them read. They stay packed in memory, so that later
   * nobody has to wait for one.
   */
  get complete(): Promise<void> {
    return (this.reading ??= this.readParts());
  }

  private async readParts(): Promise<void> {
    let after = '';
    let rows;
    do {
      rows = await this.values.list(PARTS, after, PORTION).catch(() => undefined);
      if (!rows) await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY));
      if (!rows) continue;
      for (const [key, packed] of rows) this.parts.arrive(key.slice(PARTS.length), String(packed));
      after = rows.at(-1)?.[0] ?? '';
    } while (!rows || rows.length === PORTION);
    this.parts.finish();
  }

  /** Whether a long field is in use although its stored content has not arrived. */
  get isUsedEarly(): boolean {
    return this.parts.isUsedEarly;
  }

  /** Takes over what has changed in the maps. It may be stopped and dropped at any time, and begins anew then. */
  *take(state: RecordMaps, maps: readonly MapName[]): Generator<void, void, void> {
    for (const map of maps) yield* this.maps[map].take(state[map]);
  }

  /** What has changed in the store since the last call. */
  takeChanges(): Map<string, Writable> {
    const changes = new Map<string, Writable>();
    for (const [part, content] of this.parts.takeChanged())
      changes.set(PARTS + part, () => content && this.packedPart(part, content));
    for (const map of MAP_NAMES)
      for (const [name, bundle] of this.maps[map].takeChanged())
        changes.set(`${BUNDLES}${map}/${name}`, () => bundle && this.bundleRow(map, bundle));
    return changes;
  }

  private packedPart(part: string, content: PartContent): string {
    if (typeof content === 'string') return content;
    const packed = pack(content);
    this.parts.keepPacked(part, packed);
    return packed;
  }

  private async bundleRow(map: MapName, { keys, lines }: BundleContent): Promise<BundleRow> {
    const packed = pack(lines);
    return { keys, packed: map === 'sites' ? await this.seal.close(packed) : packed };
  }

  /** The number of the record's present content, stored or not. Each content has another one. */
  versionOf(state: RecordMaps, map: MapName, key: string): number | undefined {
    return this.maps[map].versionOf(state[map], key);
  }

  /** Notes that somebody has that version of a record; the next store keeps it. */
  hold(map: MapName, key: string, holder: Holder, version: number | undefined): void {
    this.maps[map].hold(key, holder, version);
  }

  /** Whether somebody has the record as it was last stored. Cheap: no record is read. */
  isHeld(map: MapName, key: string, holder: Holder): boolean {
    return this.maps[map].isHeld(key, holder);
  }

  /** Whether the record was there when the app started. */
  isOfEarlierRun(map: MapName, key: string): boolean {
    return this.maps[map].isOfEarlierRun(key);
  }

  /** What the cloud has of a record, as far as this phone knows; undefined for one that was never sent nor read. */
  inCloud(state: RecordMaps, map: MapName, key: string): Marks | undefined {
    return this.maps[map].inCloud(state[map], key);
  }

  /** Notes what the cloud has of a record. What differs from that has been changed here, and is still to be sent. */
  noteInCloud(state: RecordMaps, map: MapName, key: string, marks: Marks | undefined): void {
    this.maps[map].noteInCloud(state[map], key, marks);
  }

  /** Changes a record by what nobody has entered here, such as an answer of the cloud: that need not be sent. */
  changeQuietly(state: RecordMaps, map: MapName, key: string, change: () => void): void {
    // Right after a start nobody can compare the long fields yet.
    if (!this.parts.complete) return change();
    const known = this.inCloud(state, map, key);
    const holders = HOLDERS.filter((holder) => this.isHeld(map, key, holder));
    const before = marksOf(state[map][key]);
    change();
    const after = withUnsentTests(known, before, marksOf(state[map][key]));
    if (known) this.noteInCloud(state, map, key, movedOn(known, before, after) ?? {});
    const version = this.versionOf(state, map, key);
    for (const holder of holders) this.hold(map, key, holder, version);
  }

  /** The records with a field of that value, or a list that holds it. Cheap: of thousands, only those are read that may have it. */
  find(state: RecordMaps, map: MapName, fields: string | readonly string[], value: string | number): string[] {
    return this.maps[map].find(state[map], fields, value);
  }

  /** Frees the memory of records that nobody is using. */
  free(state: RecordMaps, map: MapName, keys: readonly string[]): void {
    this.maps[map].free(state[map], keys);
  }

  /** The maps as they are stored, whatever has become of those that were given out. */
  readAnew(): RecordMaps {
    const maps: RecordMaps = { projects: {}, equipment: {}, sites: {} };
    for (const map of MAP_NAMES) this.maps[map].fill(maps[map]);
    return maps;
  }

  /** A whole map as it is stored. */
  async wholeMap(map: MapName): Promise<RecordMap<object>> {
    await this.complete;
    return structuredClone(this.readAnew()[map]);
  }
}

const isBundleRow = (value: unknown): value is BundleRow =>
  isRecord(value) && Array.isArray(value['keys']) && typeof value['packed'] === 'string';

/** The beginning of a row whose text ends too early. */
function cutOff(value: unknown): BundleRow | undefined {
  const [, keys, packed] = /^\{"keys":(\[\[.*?\]\]),"packed":"([^"]*)/.exec(String(value)) ?? [];
  return keys ? { keys: JSON.parse(keys) as BundleRow['keys'], packed } : undefined;
}

function textsIn(row: BundleRow | undefined): [key: string, text: string][] {
  const lines = row ? unpackBeginning(row.packed) : [];
  // Behind the records lie the marks of some.
  return lines.slice(0, row?.keys.length).flatMap((line, index): [string, string][] => {
    try {
      return isRecord(JSON.parse(line)) ? [[row!.keys[index][0], line]] : [];
    } catch {
      return [];
    }
  });
}
