import type { KeyValueStore } from '../../platform/key-value-store';
import type { Dialogs } from '../dialogs/dialogs';
import type { Navigation } from '../navigation/navigation';
import type { GlobalVars } from './global-vars';
import { BACKUP_KEYS, MIGRATED_KEY, MIGRATING_KEY, Migration } from './migration';
import { mendLinks } from './record-defaults';
import type { MapKey } from './record-keeper';
import {
  isRecord,
  TEMP,
  type EquipmentRecord,
  type ProjectRecord,
  type RecordMap,
  type SiteRecord,
  type TestMode,
} from './records';
import type { SettingsProvider } from './settings-provider';
import { UNIT_CHOICES, type UnitField } from './unit-settings';
import { wholeRecords } from './whole-records';

/** What restoring tells the measuring engine. */
export interface RestoredEngine {
  mode: TestMode;
  /** Loads the active project's system. */
  setActiveDisplay(): void;
}

export interface RestoringNeeds {
  globals: GlobalVars;
  store: KeyValueStore;
  theme: SettingsProvider;
  navigation: Navigation;
  dialogs: Dialogs;
  /** Asked for when it is first needed, since building it takes time. */
  engine?: () => RestoredEngine;
}

/** ms between the restored records and the engine's first look at them. */
const ENGINE_DELAY = 100;

/** Reads the stored records and settings back at start, and moves records of the older layout once. */
export class Restoring {
  private records?: Promise<void>;

  constructor(private readonly needs: RestoringNeeds) {
    const { dialogs, globals } = needs;
    globals.recordKeeper.refused.subscribe(() => void dialogs.tell('Records Not Saved', NOT_SAVED, 'OK'));
  }

  /** For a signed-in user: everything, then the tabs. */
  async collectDBAndSetRoot(): Promise<void> {
    await this.restoreRecords(true);
    await this.restoreSettings();
    await this.displayMainPage();
  }

  /** On the way to the login page: the records alone. */
  collectDBWithoutSetRoot(): Promise<void> {
    return this.restoreRecords(false);
  }

  /**
   * Everything that a start without a user leaves out. Run it right after signing in: the first setting that is
   * changed would otherwise overwrite the stored ones with those of a new installation.
   */
  async restoreSettings(): Promise<void> {
    const { globals, theme } = this.needs;
    await this.records;
    const project = globals.projectOf();
    if (project?.specialProjectType === 'Sarnell') {
      globals.selectedTheme = 'sarnell-theme';
      theme.setActiveTheme('sarnell-theme');
    }
    globals.setWorkflowMode();

    const units = await this.read('unit_settings');
    if (isRecord(units))
      for (const field of Object.keys(UNIT_CHOICES) as UnitField[]) this.takeUnit(field, units[field]);
    const popups = await this.read('popups_do_not_show');
    if (isRecord(popups) && popups['high_glide_refrigerant_popup'] === true)
      globals.popups_do_not_show.high_glide_refrigerant_popup = true;
    const refrigerants = await this.read('favorite_refrigerants');
    if (isTextList(refrigerants)) globals.favRefrigerants = refrigerants;
    const applications = await this.read('favorite_applications');
    if (Array.isArray(applications)) globals.favApplications = applications;
    const logo = await this.read('company_logo');
    if (typeof logo === 'string' && logo) globals.photo_company_logo = logo;
  }

  /** Test mode, tabs and, once for each user, the disclaimer. */
  async displayMainPage(): Promise<void> {
    const { globals, navigation, engine } = this.needs;
    const mode = await this.read('active_mode');
    globals.mode = typeof mode === 'string' && mode ? mode : 'efficiency';
    if (engine) engine().mode = globals.mode;
    await navigation.setAppRoot('TabsPage');
    void this.showDisclaimer();
  }

  /** Shows the disclaimer unless this user has closed it before on this device. */
  async showDisclaimer(): Promise<void> {
    const key = `${this.needs.globals.username ?? ''}EULA`;
    if (await this.read(key)) return;
    await this.needs.navigation.modal('ZVDisclaimerPage', {});
    await this.needs.store.set(key, true).catch(() => undefined);
  }

  /** Runs once: signing in later finds the records in memory, perhaps edited since. */
  private restoreRecords(signedIn: boolean): Promise<void> {
    return (this.records ??= this.readRecords(signedIn));
  }

  private async readRecords(signedIn: boolean): Promise<void> {
    const { globals, dialogs, engine } = this.needs;
    const lost: string[] = [];
    const known = (key: unknown): string | undefined =>
      typeof key === 'string' && key && !(signedIn && key === TEMP) ? key : undefined;

    const migrated = await this.read(MIGRATED_KEY);
    const interrupted = migrated !== true && migrated !== UNREAD && (await this.read(MIGRATING_KEY)) === true;
    const keys = interrupted
      ? BACKUP_KEYS
      : { projects: 'project_list', equipment: 'equipment_list', sites: 'site_list_secure' };

    globals.projects = (await this.readMap<ProjectRecord>(keys.projects, 'project_list', lost)) ?? globals.projects;
    const project = known(await this.read('project_active'));
    if (project && globals.projects[project]) globals.activeProject = project;
    globals.equipment =
      (await this.readMap<EquipmentRecord>(keys.equipment, 'equipment_list', lost)) ?? globals.equipment;
    globals.activeEquipment = known(await this.read('equipment_active')) ?? globals.activeEquipment;
    globals.sites = (await this.readSites(keys.sites, lost)) ?? globals.sites;
    globals.activeSite = known(await this.read('site_active')) ?? globals.activeSite;
    globals.setDefaultProject();

    await this.migrate(migrated, lost.length === 0);
    mendLinks(globals);
    globals.recordKeeper.release();
    if (engine) setTimeout(() => engine().setActiveDisplay(), ENGINE_DELAY);
    if (lost.length) {
      // Stored anew, the readable records take the place of what was set aside, and the next start is quiet.
      void globals.storeProjectStructure();
      void dialogs.tell('Stored Records', lossText(lost, globals.recordKeeper.allReadable), 'OK');
    }
  }

  /** Before any page shows, so that no page holds a record that is about to move. */
  private async migrate(migrated: unknown, complete: boolean): Promise<void> {
    const { globals, store } = this.needs;
    if (migrated === true) {
      globals.recordsReady = true;
      return;
    }
    // A map that is missing today would cost its projects their links for good.
    if (migrated === UNREAD || !complete) return;
    const migration = new Migration(globals, store);
    try {
      if (!(await migration.run())) return;
    } catch {
      return; // Nothing has moved; the next start tries again.
    }
    globals.recordsReady = true;
    if (!globals.projectOf()) {
      globals.activeProject = undefined;
      globals.setDefaultProject();
    }
    void migration.finish().catch(() => undefined);
  }

  /** A setting that cannot be read counts as none. */
  private async read(key: string): Promise<unknown> {
    return this.needs.store.get<unknown>(key).catch(() => UNREAD);
  }

  private async readMap<T>(key: string, writtenAs: MapKey, lost: string[]): Promise<RecordMap<T> | null> {
    const stored = await this.read(key);
    if (stored === null) return null;
    if (isRecord(stored)) return onlyRecords<T>(stored);
    lost.push(NAMES[writtenAs]);
    await this.setAside(key, stored, writtenAs);
    return typeof stored === 'string' ? wholeRecords<T>(stored) : null;
  }

  private async readSites(key: string, lost: string[]): Promise<RecordMap<SiteRecord> | null> {
    const stored = await this.read(key);
    if (stored === null || stored === '') return this.readMap<SiteRecord>('site_list', 'site_list_secure', lost);
    // Backups of older versions stand in the clear.
    if (isRecord(stored)) return onlyRecords<SiteRecord>(stored);
    if (typeof stored === 'string') {
      const sites = await this.needs.globals.lookingglass(stored).catch(() => null);
      if (isRecord(sites)) return onlyRecords<SiteRecord>(sites);
    }
    lost.push(NAMES.site_list_secure);
    await this.setAside(key, stored, 'site_list_secure');
    return stored === UNREAD ? null : this.readMap<SiteRecord>('site_list', 'site_list_secure', []);
  }

  /** Keeps an unreadable map under a spare key. Without that copy, the map is not written in this run of the app. */
  private async setAside(key: string, stored: unknown, writtenAs: MapKey): Promise<void> {
    const { globals, store } = this.needs;
    try {
      if (stored === UNREAD) throw new Error('Nothing was read');
      await store.set(`${key}_unreadable_${Date.now()}`, stored);
    } catch {
      globals.recordKeeper.protect(writtenAs);
    }
  }

  private takeUnit(field: UnitField, stored: unknown): void {
    if (typeof stored !== 'string') return;
    // Ω and μ each have two characters that look the same.
    const choices: readonly string[] = UNIT_CHOICES[field];
    const choice = choices.find((unit) => unit.normalize('NFKC') === stored.normalize('NFKC'));
    if (choice) Object.assign(this.needs.globals.units, { [field]: choice });
  }
}

/** Stands for a value that the store failed to give. */
const UNREAD = undefined;

const NOT_SAVED =
  'This device could not store your latest changes. Free some storage and leave the app open: it goes on trying.';

const NAMES: Record<MapKey, string> = {
  project_list: 'projects',
  equipment_list: 'systems',
  site_list_secure: 'sites',
};

function lossText(lost: string[], kept: boolean): string {
  const what = new Intl.ListFormat('en').format(lost);
  return kept
    ? `Not all of your stored ${what} could be read. The stored data has been kept aside; please contact support.`
    : `Your stored ${what} could not be read and are left untouched. Changes to them will not be kept until you restart the app.`;
}

const isTextList = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'string');

const onlyRecords = <T>(map: Record<string, unknown>): RecordMap<T> =>
  Object.fromEntries(Object.entries(map).filter(([, record]) => isRecord(record))) as RecordMap<T>;
