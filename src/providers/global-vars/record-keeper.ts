import { Subject } from 'rxjs';
import { breathe } from '../../platform/breathe';
import type { KeyValueStore } from '../../platform/key-value-store';
import { JsonText } from '../../platform/storage/json-text';
import type { TextCipher } from '../../platform/text-cipher';
import { recordTexts } from './record-texts';
import type { EquipmentRecord, ProjectRecord, RecordMap, SiteRecord } from './records';

/** The part of the shared state that is written as a whole. */
export interface StoredState {
  projects: RecordMap<ProjectRecord>;
  sites: RecordMap<SiteRecord>;
  equipment: RecordMap<EquipmentRecord>;
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  photo_company_logo?: string;
}

export type MapKey = 'project_list' | 'equipment_list' | 'site_list_secure';

/** ms for which new edits may put a store off. */
const LONGEST_WAIT = 2000;
/** ms until records that the device refused, for want of space for example, are stored again. */
const RETRY_DELAY = 30_000;

/** Writes the records, the sites enciphered, and holds all writes back until restoring has ended. */
export class RecordKeeper {
  /** The device takes no records. Silent from then on until it has taken them again. */
  readonly refused = new Subject<void>();
  private refusing = false;
  private retry?: ReturnType<typeof setTimeout>;

  private open!: () => void;
  private held = true;
  private readonly opened = new Promise<void>((resolve) => (this.open = resolve));
  private firstStore?: Promise<boolean>;
  private newestStore = Promise.resolve(true);
  private turn = 0;
  private waitingSince?: number;

  /** Maps whose stored form could not be read: what lies there must survive this run of the app. */
  private readonly untouchable = new Set<MapKey>();

  private waitingSites?: string;
  private siteWrites: Promise<void> = Promise.resolve();
  private plainSitesGone = false;

  constructor(
    private readonly values: KeyValueStore,
    private readonly cipher: TextCipher,
    private readonly passphrase: string,
    private readonly state: StoredState,
  ) {}

  /** Lets writes through from now on; a store that was asked for in the meantime is made up for. */
  release(): void {
    this.held = false;
    this.open();
  }

  protect(key: MapKey): void {
    this.untouchable.add(key);
  }

  get allReadable(): boolean {
    return this.untouchable.size === 0;
  }

  /**
   * Never rejects; false when something could not be written. `atOnce` takes all records within the call, for when
   * the app may be gone in a moment.
   */
  store(atOnce = false): Promise<boolean> {
    if (this.held) return (this.firstStore ??= this.opened.then(() => this.store()));
    const writing = this.write(atOnce);
    const { turn } = this;
    return (this.newestStore = writing.then(
      (kept) => this.follow(kept, turn),
      () => this.follow(false, turn),
    ));
  }

  /** Edits exist only in memory until a store succeeds, so a failed one is repeated. The newest store decides. */
  private follow(kept: boolean, turn: number): boolean {
    if (turn !== this.turn) return kept;
    clearTimeout(this.retry);
    if (!kept) this.retry = setTimeout(() => void this.store(), RETRY_DELAY);
    const fresh = !kept && !this.refusing;
    this.refusing = !kept;
    if (fresh) this.refused.next();
    return kept;
  }

  armour(text: string): Promise<string> {
    return this.cipher.encipher(text, this.passphrase);
  }

  /** Rejects for a text of another passphrase and for a damaged one. */
  async lookingglass(text: string | null | undefined): Promise<RecordMap<SiteRecord> | null> {
    return text ? (JSON.parse(await this.cipher.decipher(text, this.passphrase)) as RecordMap<SiteRecord>) : null;
  }

  private async write(atOnce: boolean): Promise<boolean> {
    const turn = ++this.turn;
    const { state, values } = this;
    const { activeProject, activeEquipment, activeSite, photo_company_logo } = state;
    this.waitingSince ??= performance.now();
    const inOneGo = atOnce || performance.now() - this.waitingSince > LONGEST_WAIT;
    const pass = recordTexts([state.projects, state.equipment, state.sites], inOneGo);
    let step = pass.next();
    const sliced = !step.done;
    while (!step.done) {
      await breathe();
      // Records may have changed together since this pass began: half of an edit must not be written.
      if (turn !== this.turn) return this.newestStore;
      step = pass.next();
    }

    const [projects, equipment, sites] = step.value;
    const writes: Promise<boolean>[] = [];
    const start = (write: Promise<void>) =>
      writes.push(
        write.then(
          () => true,
          () => false,
        ),
      );
    const maps = [
      ['project_list', () => values.set('project_list', new JsonText(projects)), 'project_active', activeProject],
      [
        'equipment_list',
        () => values.set('equipment_list', new JsonText(equipment)),
        'equipment_active',
        activeEquipment,
      ],
      ['site_list_secure', () => this.writeSites(sites), 'site_active', activeSite],
    ] as const;
    for (const [key, writeMap, activeKey, active] of maps) {
      if (this.untouchable.has(key)) continue;
      // The device takes a long text in one go, so each has a slice of its own.
      if (sliced) await breathe();
      if (turn !== this.turn) return this.newestStore;
      start(writeMap());
      start(values.set(activeKey, active));
    }
    this.waitingSince = undefined;
    // Not every start reads the logo back, so an unset field says nothing about what is stored.
    if (photo_company_logo !== undefined) start(values.set('company_logo', photo_company_logo));
    return (await Promise.all(writes)).every(Boolean);
  }

  /** Enciphers one text after the other, so that they land in order; a text that a newer one replaced is skipped. */
  private writeSites(text: string): Promise<void> {
    this.waitingSites = text;
    const work = this.siteWrites.then(async () => {
      const newest = this.waitingSites;
      if (newest === undefined) return;
      this.waitingSites = undefined;
      try {
        await this.values.set('site_list_secure', await this.armour(newest));
      } catch (error) {
        // The store that asked for this text may still be waiting for its turn.
        this.waitingSites ??= newest;
        throw error;
      }
      // Should this fail, the next store tries again.
      await this.dropPlainSites().catch(() => undefined);
    });
    this.siteWrites = work.catch(() => undefined);
    return work;
  }

  /** Older versions left the sites readable beside the enciphered list; it goes once that list has been read back. */
  private async dropPlainSites(): Promise<void> {
    if (this.plainSitesGone) return;
    if ((await this.values.get('site_list')) !== null) {
      await this.lookingglass(await this.values.get<string>('site_list_secure'));
      await this.values.remove('site_list');
    }
    this.plainSitesGone = true;
  }
}
