import { firstValueFrom, Subject } from 'rxjs';
import { breathe } from '../../platform/breathe';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { TextCipher } from '../../platform/text-cipher';
import type { RecordMap, SiteRecord } from './records';
import { StillArriving } from './storing/place';
import { MAP_NAMES, StoredRecords, type Change, type MapName, type RecordMaps } from './storing/stored-records';

/** The part of the shared state that is stored together. */
export interface StoredState extends RecordMaps {
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  photo_company_logo?: string;
}

/** ms of work between two looks at the screen. */
const SLICE = 10;
/** ms for which new edits may put a store off. */
const LONGEST_WAIT = 2000;
/** ms until the device is asked again to take what it refused, for want of space for example. */
const RETRY_DELAY = 30_000;

/** The older names of the maps, by which anybody may still ask the key-value store for them. */
const LISTS = { project_list: 'projects', equipment_list: 'equipment' } as const;
const ACTIVE_KEYS: readonly [key: string, map: MapName][] = [
  ['equipment_active', 'equipment'],
  ['site_active', 'sites'],
  ['project_active', 'projects'],
];

/**
 * Stores what has changed of the records, all of it in one go, so that projects, systems and sites are always of one
 * moment. Holds everything back until restoring has ended.
 */
export class RecordKeeper {
  /** The device takes no data. Silent from then on until it has taken all again. */
  readonly refused = new Subject<void>();
  /** A test or another long field of a record cannot be read. */
  readonly damaged = new Subject<void>();
  readonly records: StoredRecords;

  private readonly opened: Promise<void>;
  private open!: () => void;
  private held = true;
  private firstStore?: Promise<boolean>;

  private turn = 0;
  private waitingSince?: number;
  private newest = Promise.resolve(true);

  /** By key: what the store does not hold yet. */
  private readonly unwritten = new Map<string, Change>();
  /** Single values as they were last noted. */
  private readonly noted = new Map<string, unknown>();
  private writing = Promise.resolve(true);
  private nextWrite?: Promise<boolean>;

  private refusing = false;
  private retry?: ReturnType<typeof setTimeout>;
  private readonly accepted = new Subject<void>();
  /** Writes that wait for the device to take data again. */
  private trying = 0;

  /** Maps whose stored form could not be read: what lies there must survive this run of the app. */
  private readonly untouchable = new Set<MapName>();

  constructor(
    private readonly values: KeyValueStore,
    private readonly cipher: TextCipher,
    private readonly passphrase: string,
    private readonly state: StoredState,
  ) {
    this.opened = new Promise((resolve) => (this.open = resolve));
    const seal = {
      close: (text: string) => this.armour(text),
      open: (text: string) => cipher.decipher(text, passphrase),
    };
    this.records = new StoredRecords(values, seal, () => this.damaged.next());
    for (const [key, map] of Object.entries(LISTS)) values.answer(key, () => this.storedMap(map));
    values.answer('site_list_secure', async () => {
      const sites = await this.storedMap('sites');
      return sites && this.armour(JSON.stringify(sites));
    });
  }

  /** Lets writes through from now on; a store that was asked for in the meantime is made up for. */
  release(): void {
    this.held = false;
    this.open();
  }

  /** Reads the records back, but for the long fields; gives the maps of which something is damaged. */
  async read(): Promise<Set<MapName>> {
    const { damaged, changes } = await this.records.read(this.state);
    for (const [key, change] of changes) this.unwritten.set(key, change);
    return damaged;
  }

  protect(map: MapName): void {
    this.untouchable.add(map);
  }

  mayStore(map: MapName): boolean {
    return !this.untouchable.has(map);
  }

  /**
   * Stores the records as they are at the call. Never rejects; false when the device refused something, which is then
   * tried again. `atOnce` is for when the app may be gone in a moment.
   */
  store(atOnce = false): Promise<boolean> {
    if (this.held) return (this.firstStore ??= this.opened.then(() => this.store()));
    return (this.newest = this.storeNow(atOnce));
  }

  /** For restoring itself, which does not wait for its own end. */
  async storeNow(atOnce = false): Promise<boolean> {
    const turn = ++this.turn;
    try {
      return (await this.take(turn, atOnce)) ? await this.write() : await this.newest;
    } catch (error) {
      console.error('The records cannot be turned into text', error);
      return this.follow(false);
    }
  }

  /** Writes a value together with the next records. */
  note(key: string, value: unknown): void {
    this.unwritten.set(key, { value });
  }

  /** Stores a setting at once. One that the device refuses goes along with the next records. */
  async keep(key: string, value: unknown): Promise<void> {
    try {
      await this.values.set(key, value);
      this.unwritten.delete(key);
    } catch {
      this.note(key, value);
      this.follow(false);
    }
  }

  /** Repeats a write until the device takes it. */
  async keepTrying(write: () => Promise<unknown>): Promise<void> {
    const succeeds = () =>
      write().then(
        (kept) => kept !== false,
        () => false,
      );
    while (!(await succeeds())) {
      this.trying++;
      this.follow(false);
      await firstValueFrom(this.accepted);
      this.trying--;
    }
  }

  armour(text: string): Promise<string> {
    return this.cipher.encipher(text, this.passphrase);
  }

  /** Rejects for a text of another passphrase and for a damaged one. */
  async lookingglass(text: string | null | undefined): Promise<RecordMap<SiteRecord> | null> {
    return text ? (JSON.parse(await this.cipher.decipher(text, this.passphrase)) as RecordMap<SiteRecord>) : null;
  }

  /** Finds out what has changed. False when a newer call has begun to do so anew. */
  private async take(turn: number, atOnce: boolean): Promise<boolean> {
    if (this.records.isMissed) await this.records.complete;
    const maps = MAP_NAMES.filter((map) => this.mayStore(map));
    let started = performance.now();
    this.waitingSince ??= started;
    const inOneGo = atOnce || started - this.waitingSince > LONGEST_WAIT;
    try {
      const pass = this.records.take(this.state, maps);
      while (!pass.next().done) {
        if (inOneGo || performance.now() - started < SLICE) continue;
        await breathe();
        // Records may have changed together since this pass began: half of an edit must not be written.
        if (turn !== this.turn) return false;
        started = performance.now();
      }
    } catch (error) {
      if (!(error instanceof StillArriving)) throw error;
      await this.records.complete;
      return this.take(turn, atOnce);
    }
    this.waitingSince = undefined;
    for (const [key, change] of this.records.takeChanges()) this.unwritten.set(key, change);
    this.noteOthers(maps);
    return true;
  }

  private noteOthers(maps: readonly MapName[]): void {
    const { activeProject, activeEquipment, activeSite, photo_company_logo } = this.state;
    const active = { projects: activeProject, equipment: activeEquipment, sites: activeSite };
    const values = ACTIVE_KEYS.filter(([, map]) => maps.includes(map)).map(([key, map]) => [key, active[map]] as const);
    // Not every start reads the logo back, so an unset field says nothing about what is stored.
    if (photo_company_logo !== undefined) values.push(['company_logo', photo_company_logo]);
    for (const [key, value] of values) {
      if (this.noted.has(key) && this.noted.get(key) === value) continue;
      this.noted.set(key, value);
      this.note(key, value);
    }
  }

  /** One write at a time; whoever asks for one while another goes on shares the next. */
  private write(): Promise<boolean> {
    return (this.nextWrite ??= this.writing.then(() => {
      this.nextWrite = undefined;
      return (this.writing = this.writeAll());
    }));
  }

  private async writeAll(): Promise<boolean> {
    const changes = [...this.unwritten];
    const values = new Map<string, unknown>();
    let started = performance.now();
    try {
      for (const [key, change] of changes) {
        values.set(key, await this.records.valueOf(change));
        if (performance.now() - started < SLICE) continue;
        await breathe();
        started = performance.now();
      }
      if (values.size) await this.values.change(values);
    } catch {
      return this.follow(false);
    }
    for (const [key, change] of changes) if (this.unwritten.get(key) === change) this.unwritten.delete(key);
    return this.follow(true);
  }

  /** Edits exist only in memory until a write succeeds, so a failed one is repeated. */
  private follow(kept: boolean): boolean {
    clearTimeout(this.retry);
    if (kept) {
      this.accepted.next();
      if (!this.trying) this.refusing = false;
      return true;
    }
    this.retry = setTimeout(() => void this.store(), RETRY_DELAY);
    const isNews = !this.refusing;
    this.refusing = true;
    if (isNews) this.refused.next();
    return false;
  }

  /** Such as "project_list", with everything that was stored before it is asked for. */
  private async storedMap(map: MapName): Promise<RecordMap<object> | null> {
    await this.newest;
    const records = await this.records.wholeMap(map);
    return Object.keys(records).length ? records : null;
  }
}
