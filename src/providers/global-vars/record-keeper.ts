import { Subject } from 'rxjs';
import { breathe } from '../../platform/breathe';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { TextCipher } from '../../platform/text-cipher';
import type { RecordMap, SiteRecord } from './records';
import { StillArriving } from './storing/long-values';
import { PatientWriter } from './storing/patient-writer';
import { MAP_NAMES, StoredRecords, type MapName, type RecordMaps } from './storing/stored-records';

/** The part of the shared state that is stored together. */
export interface StoredState extends RecordMaps {
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  photo_company_logo?: string;
  evacuating?: readonly object[];
}

/** ms of work between two looks at the screen. */
const SLICE = 10;
/** ms for which new edits may put a store off. */
const LONGEST_WAIT = 2000;

/** The older names of the maps, by which anybody may still ask the key-value store for them. */
const LISTS = { project_list: 'projects', equipment_list: 'equipment' } as const;

/**
 * Stores what has changed of the records, all of it in one go, so that projects, systems and sites are always of one
 * moment. Holds everything back until restoring has ended.
 */
export class RecordKeeper {
  readonly writer: PatientWriter;
  readonly records: StoredRecords;
  /** Some test or another long field of a record cannot be read. */
  readonly damaged = new Subject<void>();

  private readonly opened: Promise<void>;
  private open!: () => void;
  /** Writes wait until restoring has ended. Scripts that try the app look at this field. */
  private held = true;
  private firstStore?: Promise<boolean>;

  private turn = 0;
  private waitingSince?: number;
  private newest = Promise.resolve(true);

  /** Single values as they were last noted. */
  private readonly noted = new Map<string, unknown>();
  /** Maps whose stored form could not be read: what lies there must survive this run of the app. */
  private readonly untouchable = new Set<MapName>();

  constructor(
    values: KeyValueStore,
    private readonly cipher: TextCipher,
    private readonly passphrase: string,
    private readonly state: StoredState,
  ) {
    this.opened = new Promise((resolve) => (this.open = resolve));
    this.writer = new PatientWriter(values, () => void this.store());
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

  /** Reads the records back, but for the long fields; gives the maps of which something is damaged. */
  async read(): Promise<Set<MapName>> {
    const { damaged, changes } = await this.records.read(this.state);
    for (const [key, value] of changes) this.writer.note(key, value);
    return damaged;
  }

  /** Lets writes through from now on; a store that was asked for in the meantime is made up for. */
  release(): void {
    this.held = false;
    this.open();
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

  /** Stores at once, also while other writes wait for the end of restoring: for restoring itself. */
  async storeNow(atOnce = false): Promise<boolean> {
    const turn = ++this.turn;
    try {
      return (await this.take(turn, atOnce)) ? await this.writer.write() : await this.newest;
    } catch (error) {
      console.error('The records cannot be turned into text', error);
      return this.writer.noteResult(false);
    }
  }

  /** Finds out what has changed. False when a newer call has begun to do so anew. */
  private async take(turn: number, atOnce: boolean): Promise<boolean> {
    if (this.records.isUsedEarly) await this.records.complete;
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
    for (const [key, value] of this.records.takeChanges()) this.writer.note(key, value);
    this.noteSingleValues();
    return true;
  }

  private noteSingleValues(): void {
    const { activeEquipment, activeSite, activeProject, evacuating, photo_company_logo } = this.state;
    const values: [key: string, value: unknown][] = [];
    if (this.mayStore('equipment')) values.push(['equipment_active', activeEquipment]);
    if (this.mayStore('sites')) values.push(['site_active', activeSite]);
    if (this.mayStore('projects')) values.push(['project_active', activeProject]);
    if (this.mayStore('projects')) values.push(['evacuating', evacuating?.length ? evacuating : null]);
    // Not every start reads the logo back, so an unset field says nothing about what is stored.
    if (photo_company_logo !== undefined) values.push(['company_logo', photo_company_logo]);
    for (const [key, value] of values) {
      if (this.noted.has(key) && this.noted.get(key) === value) continue;
      this.noted.set(key, value);
      this.writer.note(key, () => value);
    }
  }

  /** A whole map, which is asked for by its older name, such as "project_list", with everything stored before. */
  private async storedMap(map: MapName): Promise<RecordMap<object> | null> {
    await this.newest;
    const records = await this.records.wholeMap(map);
    return Object.keys(records).length ? records : null;
  }

  armour(text: string): Promise<string> {
    return this.cipher.encipher(text, this.passphrase);
  }

  /** Deciphers the sites that `armour` has enciphered. Rejects for another passphrase and for a damaged text. */
  async lookingglass(text: string | null | undefined): Promise<RecordMap<SiteRecord> | null> {
    return text ? (JSON.parse(await this.cipher.decipher(text, this.passphrase)) as RecordMap<SiteRecord>) : null;
  }
}
