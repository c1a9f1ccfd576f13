import type { KeyValueStore } from '../../platform/key-value-store';
import type { RecordKeeper, StoredState } from './record-keeper';
import { isRecord, type ProjectRecord, type RecordMap } from './records';
import { mended } from './storing/kinds';
import { MAP_NAMES, type MapName } from './storing/stored-records';
import { wholeRecords } from './whole-records';

/** In the older layouts, each map is stored as one value. */
const LISTS: Record<MapName, string> = {
  projects: 'project_list',
  equipment: 'equipment_list',
  sites: 'site_list_secure',
};
/** Where the sites lie in the clear, if they were never enciphered. */
const PLAIN_SITES = 'site_list';
/** True from the first records that were taken over until the last. */
const TAKING_OVER = 'lists_taken_over';

/** Records that are written at a time, so that a killed app has not much to do again. */
const PORTION = 50;

interface Portion {
  map: MapName;
  list: RecordMap<object>;
  keys: string[];
}

interface OlderListsNeeds {
  state: StoredState;
  keeper: RecordKeeper;
  store: KeyValueStore;
  /** Told how far it is: taking over years of records takes some time, once. */
  progress(percent: number): void;
}

/** Takes over the lists of the older layouts. An interrupted start leaves the lists, and the next one goes on. */
export class OlderLists {
  /** Maps of which not everything could be read. */
  readonly damaged = new Set<MapName>();
  private sent = new Set<string>();
  /** Keys that are deleted together with the last write. */
  private readonly done = [TAKING_OVER];

  /** Read at once, since nearly every start finds none of them. */
  private readonly stored: Map<string, Promise<unknown>>;

  constructor(private readonly needs: OlderListsNeeds) {
    this.stored = new Map([...Object.values(LISTS), PLAIN_SITES].map((key) => [key, needs.store.read(key)]));
    // `read` handles a failure. Until it does, the failure must not count as an unhandled one.
    for (const list of this.stored.values()) list.catch(() => undefined);
  }

  /** False when there are no such lists. */
  async takeOver(): Promise<boolean> {
    const { keeper, store } = this.needs;
    const lists = await Promise.all(MAP_NAMES.map(async (map) => ({ map, list: await this.read(map, LISTS[map]) })));
    this.sent = sentRecords(Object.values(lists.find(({ map }) => map === 'projects')?.list ?? {}));
    const portions: Portion[] = [];
    for (const { map, list } of lists) {
      const keys = Object.keys(list ?? {});
      while (list && keys.length) portions.push({ map, list, keys: keys.splice(0, PORTION) });
    }
    if (!portions.length && !this.damaged.size) return false;

    // What was taken over before an interruption may have been edited since.
    const goesOn = (await store.get(TAKING_OVER).catch(() => null)) === true;
    keeper.writer.note(TAKING_OVER, () => true);
    let inPortions = portions.length > MAP_NAMES.length;
    for (const [index, portion] of portions.entries()) {
      this.put(portion, goesOn);
      if (!inPortions) continue;
      this.needs.progress(Math.floor((index * 100) / portions.length));
      // If a full device refuses one portion, it would refuse each of the next: then all are stored at the end.
      inPortions = await keeper.storeNow();
      this.free(portion);
    }
    for (const key of this.done) keeper.writer.note(key, () => null);
    await keeper.storeNow();
    portions.forEach((portion) => this.free(portion));
    return true;
  }

  private put({ map, list, keys }: Portion, goesOn: boolean): void {
    const { keeper, state } = this.needs;
    const records: RecordMap<object> = state[map];
    for (const key of keys) {
      if (!goesOn || !Object.hasOwn(records, key)) {
        records[key] = mended(map, list[key] as Record<string, unknown>);
        if (this.sent.has(key)) keeper.records.hold(map, key, 'cloud', keeper.records.versionOf(state, map, key));
      }
      delete list[key];
    }
  }

  private free({ map, keys }: Portion): void {
    this.needs.keeper.records.free(this.needs.state, map, keys);
  }

  /** Undefined when there is no list, or none that can be read. */
  private async read(map: MapName, key: string): Promise<RecordMap<object> | undefined> {
    const { keeper, store } = this.needs;
    let stored: unknown;
    try {
      stored = await this.stored.get(key);
      this.stored.delete(key);
    } catch {
      this.damaged.add(map);
      keeper.protect(map);
      return undefined;
    }
    if (map === 'sites' && typeof stored === 'string' && stored)
      stored = (await keeper.lookingglass(stored).catch(() => null)) ?? stored;
    const olderSites = map === 'sites' && key !== PLAIN_SITES;
    if (olderSites && (stored === undefined || stored === '')) return this.read(map, PLAIN_SITES);
    if (stored === undefined) return undefined;

    if (!isRecord(stored)) {
      this.damaged.add(map);
      // Without that copy, neither the list nor the map is touched in this run of the app.
      await store.set(`${key}_unreadable_${Date.now()}`, stored).catch(() => keeper.protect(map));
    }
    if (keeper.mayStore(map)) this.done.push(LISTS[map], ...(map === 'sites' ? [PLAIN_SITES] : []));
    if (isRecord(stored)) return onlyRecords(stored);
    if (olderSites) return this.read(map, PLAIN_SITES);
    return typeof stored === 'string' ? wholeRecords(stored) : undefined;
  }
}

/**
 * The sites and systems of projects that were synced, unless another project that wasn't has them, too. Colleagues may
 * have changed them in the cloud since, so only what is changed from now on is sent.
 */
function sentRecords(projects: readonly ProjectRecord[]): Set<string> {
  const keysOf = (isSent: boolean): string[] =>
    projects
      .filter(({ synced }) => (synced === true) === isSent)
      .flatMap(({ siteKey, equipmentKey }) => [siteKey ?? '', equipmentKey ?? '']);
  const open = new Set(keysOf(false));
  return new Set(keysOf(true).filter((key) => !open.has(key)));
}

const onlyRecords = (map: Record<string, unknown>): RecordMap<object> =>
  Object.fromEntries(Object.entries(map).filter((entry): entry is [string, object] => isRecord(entry[1])));
