import { take } from 'rxjs';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { Dialogs } from '../dialogs/dialogs';
import type { Navigation } from '../navigation/navigation';
import type { GlobalVars } from './global-vars';
import { readEvacuating } from './quick-tests/evacuations';
import { MIGRATED_KEY, Migration } from './migration';
import { OlderLists } from './older-lists';
import { isPartnerType, unitOf } from './project-types';
import { renewSystem, type RenewedSystem } from './quick-tests/renewed-system';
import { mendLinks } from './record-defaults';
import { STAGING, TEMP, TEST_MODES, type TestMode } from './records';
import type { SettingsProvider } from './settings-provider';
import { USER_SETTINGS } from './settings-side';
import { MAP_NAMES, type MapName } from './storing/stored-records';

/** What restoring tells the measuring engine. */
export interface RestoredEngine {
  mode: TestMode;
  /** Loads the active project's system. */
  setActiveDisplay(): void;
  /** What was typed before the phone ended the app, and the system of the quick tests that it was typed for. */
  readonly typedReadings?: { restoreAtStart(quickTests?: RenewedSystem): Promise<void> };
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

/** ms between the restored records and the engine's first look at them; the tests of other projects follow then. */
const ENGINE_DELAY = 100;

/** Reads the stored records and settings back at start, and moves records of the older layout once. */
export class Restoring {
  private records?: Promise<void>;

  constructor(private readonly needs: RestoringNeeds) {
    const { dialogs, globals } = needs;
    const { damaged, writer } = globals.recordKeeper;
    writer.refused.subscribe(() => void dialogs.tell('Records Not Saved', NOT_SAVED, 'OK'));
    damaged.pipe(take(1)).subscribe(() => void dialogs.tell('Stored Records', lossText(['tests'], true), 'OK'));
  }

  /** For a signed-in user: everything, then the tabs. */
  async collectDBAndSetRoot(): Promise<void> {
    const [settings, mode] = [this.readSettings(), this.read('active_mode')];
    await this.restoreRecords(true);
    await this.restoreSettings(settings);
    await this.displayMainPage(mode);
  }

  /** On the way to the login page: the records alone. */
  collectDBWithoutSetRoot(): Promise<void> {
    return this.restoreRecords(false);
  }

  /**
   * Everything that a start without a user leaves out. Run it right after signing in: the first setting that is
   * changed would otherwise overwrite the stored ones with those of a new installation.
   */
  async restoreSettings(stored = this.readSettings()): Promise<void> {
    const { globals, theme } = this.needs;
    await this.records;
    const project = globals.projectOf();
    if (isPartnerType(project?.specialProjectType)) {
      globals.selectedTheme = 'sarnell-theme';
      theme.setActiveTheme('sarnell-theme');
    }
    globals.setWorkflowMode();

    for (const takeBack of await stored) takeBack();
  }

  private readSettings(): Promise<(() => void)[]> {
    const { globals } = this.needs;
    return Promise.all(
      Object.entries(USER_SETTINGS).map(async ([key, takeBack]) => {
        const stored = await this.read(key);
        return () => takeBack(globals, stored);
      }),
    );
  }

  /** Test mode, tabs and, once for each user, the disclaimer. */
  async displayMainPage(mode = this.read('active_mode')): Promise<void> {
    const { globals, navigation, engine } = this.needs;
    const stored = await mode;
    // A contractor's furnaces are tested under the names of their units.
    const isFurnace = unitOf(String(stored))?.heats === 'gas';
    globals.mode = isFurnace ? 'Gas Furnace' : (TEST_MODES.find((mode) => mode === stored) ?? 'efficiency');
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
    const { globals, store, engine } = this.needs;
    const keeper = globals.recordKeeper;
    const known = (key: unknown): string | undefined =>
      typeof key === 'string' && key && !(signedIn && key === TEMP) ? key : undefined;
    const { loading } = globals;
    const progress = (percent: number) =>
      typeof loading === 'object' && loading.say?.(`Preparing your records... ${percent}%`);
    const older = new OlderLists({ state: globals, keeper, store, progress });
    const [damaged, migrated, project, equipment, site, evacuating] = await Promise.all([
      this.readStored(),
      ...[MIGRATED_KEY, 'project_active', 'equipment_active', 'site_active', 'evacuating'].map((key) => this.read(key)),
    ]);
    globals.activeProject = known(project);
    globals.activeEquipment = known(equipment) ?? globals.activeEquipment;
    globals.activeSite = known(site) ?? globals.activeSite;
    globals.evacuating = readEvacuating(evacuating);

    const tookOver = await older.takeOver();
    for (const map of older.damaged) damaged.add(map);
    if (!Object.hasOwn(globals.projects, globals.activeProject ?? '')) globals.activeProject = undefined;
    // The quick tests' system is renewed only once the app is open, since that reads all of their tests.
    const goesOn = (globals.activeProject ??= STAGING) === STAGING && !!globals.projects[STAGING]?.created_timestamp;
    if (!goesOn) globals.setDefaultProject();
    const needed = [globals.projectOf(), globals.equipmentOf(), goesOn ? globals.equipment[STAGING] : undefined];
    await Promise.all(needed.map((record) => keeper.records.readLongFields(record)));

    const moved = await this.migrate(migrated, damaged.size === 0);
    if (tookOver || damaged.size) mendLinks(globals);
    keeper.release();
    const goOn = async () => {
      const quickTests = goesOn ? renewSystem(globals) : undefined;
      if (goesOn) globals.setDefaultProject();
      engine?.().setActiveDisplay();
      const restored = engine?.().typedReadings?.restoreAtStart(quickTests);
      void keeper.records.complete;
      await restored;
    };
    globals.restored = new Promise((resolve) => setTimeout(() => resolve(goOn()), ENGINE_DELAY));
    if (moved || tookOver || damaged.size) void globals.storeProjectStructure();
    if (damaged.size) this.tellLoss([...damaged]);
  }

  /** The maps of which not everything could be read. */
  private async readStored(): Promise<Set<MapName>> {
    const { globals } = this.needs;
    const keeper = globals.recordKeeper;
    try {
      return await keeper.read();
    } catch (error) {
      console.error('The records could not be read', error);
      for (const map of MAP_NAMES) keeper.protect(map);
      return new Set(MAP_NAMES);
    }
  }

  /**
   * Moves the records of older layouts before any page shows, so that no page holds one that is about to move. True
   * when records have moved.
   */
  private async migrate(migrated: unknown, complete: boolean): Promise<boolean> {
    const { globals, store } = this.needs;
    if (migrated === true) {
      globals.recordsReady = true;
      return false;
    }
    // A map that is missing today would cost its projects their links for good.
    if (migrated === UNREAD || !complete) return false;
    const moved = await new Migration(globals, store).run().catch((error: unknown) => {
      console.error('The records could not be moved; the next start tries again', error);
      return false;
    });
    if (!moved) return false;
    globals.recordsReady = true;
    if (!globals.projects[globals.activeProject ?? '']) {
      globals.activeProject = undefined;
      globals.setDefaultProject();
    }
    return true;
  }

  private tellLoss(damaged: readonly MapName[]): void {
    const { dialogs, globals } = this.needs;
    const kept = MAP_NAMES.every((map) => globals.recordKeeper.mayStore(map));
    void dialogs.tell(
      'Stored Records',
      lossText(
        damaged.map((map) => NAMES[map]),
        kept,
      ),
      'OK',
    );
  }

  /** `UNREAD` where the store failed, null where it holds nothing. For a setting both count as none. */
  private async read(key: string): Promise<unknown> {
    return this.needs.store.get<unknown>(key).catch(() => UNREAD);
  }
}

/** The store failed to give a value and may well hold one: never null, which says that nothing is stored. */
const UNREAD = undefined;

const NOT_SAVED =
  'This device could not store your latest changes. Free some storage and leave the app open: it goes on trying.';

const NAMES: Record<MapName, string> = { projects: 'projects', equipment: 'systems', sites: 'sites' };

function lossText(lost: string[], kept: boolean): string {
  const what = new Intl.ListFormat('en').format(lost);
  return kept
    ? `Not all of your stored ${what} could be read. The stored data has been kept aside; please contact support.`
    : `Your stored ${what} could not be read and are left untouched. Changes to them will not be kept until you restart the app.`;
}
