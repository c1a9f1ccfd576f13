import type { AppLifecycle } from '../../platform/app-lifecycle';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { TextCipher } from '../../platform/text-cipher';
import type { AppSettings } from '../settings/app-settings';
import { earlierSystems } from './earlier-systems';
import { evacuatingFrom, isSamePlace, setEvacuating } from './quick-tests/evacuations';
import type { Evacuating } from './fields/partner';
import { hasOffice, isArkansasType, isBrandvikType, isTitle24Type, isZuzType } from './project-types';
import { earlierVisit } from './quick-tests/quick-tests';
import { renewSystem } from './quick-tests/renewed-system';
import {
  defaultSite,
  defaultProject,
  equipmentPhotoSection,
  fillSitePositions,
  restoreDefaultTargets,
} from './record-defaults';
import { RecordKeeper } from './record-keeper';
import {
  benchmarkOf,
  newKey,
  STAGING,
  type EquipmentRecord,
  type ProjectRecord,
  type RecordMap,
  type SiteRecord,
  type TestMode,
  wasBenchmarked,
} from './records';

export interface RecordsNeeds {
  settings: Pick<AppSettings, 'sitePassphrase'>;
  store: KeyValueStore;
  cipher: TextCipher;
  lifecycle: AppLifecycle;
}

const DEFAULT_MODE: TestMode = 'efficiency';
const defaultModeList = (): TestMode[] => ['efficiency', 'evacuation'];

/** The records, which of them are active, and what follows from these. */
export abstract class RecordsSide {
  projects: RecordMap<ProjectRecord> = {};
  sites: RecordMap<SiteRecord> = {};
  equipment: RecordMap<EquipmentRecord> = {};
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  /** While false, nobody may write an `active_*` field into a record: the one-time migration still reads them. */
  recordsReady = false;
  mode: TestMode = DEFAULT_MODE;
  modeList?: TestMode[];
  photo_company_logo?: string;
  /** Where the vacuum gauge's app was opened since its last results, the newest last. */
  evacuating: readonly Evacuating[] = [];
  /** Settles when a start of the app has restored the typed readings and the quick tests' customer. */
  restored: Promise<unknown> = Promise.resolve();

  /** For restoring, which holds all record writes back while it reads. */
  readonly recordKeeper: RecordKeeper;

  constructor(protected readonly needs: RecordsNeeds) {
    this.recordKeeper = new RecordKeeper(needs.store, needs.cipher, needs.settings.sitePassphrase, this);
    // Many pages leave their edits in memory until the next store, and a paused app may never come back.
    needs.lifecycle.paused.subscribe(() => void this.recordKeeper.store(true));
  }

  newKey(): string {
    return newKey();
  }

  makeNewActiveSite(siteKey: string): void {
    this.activeSite = siteKey;
    this.projects[this.activeProject!].siteKey = siteKey;
  }

  /**
   * Notes from where the vacuum gauge's app is opened: its results may come when another project is active, or none.
   */
  beginEvacuation(project = this.activeProject ?? STAGING): Promise<boolean> {
    const begun = evacuatingFrom(this, project);
    setEvacuating(this, [...this.evacuating.filter((one) => !isSamePlace(one, begun)), begun]);
    return this.storeProjectStructure();
  }

  /** The project of that key, by default the active one; also an earlier visit of the quick tests. */
  projectOf(projectKey = this.activeProject): ProjectRecord | undefined {
    return this.projects[projectKey ?? ''] ?? earlierVisit(this, projectKey);
  }

  /** The system that a project names, by default the active one. */
  equipmentOf(projectKey?: string): EquipmentRecord | undefined {
    return this.equipment[this.projectOf(projectKey)?.equipmentKey ?? ''];
  }

  /** The site that a project names, by default the active one. */
  siteOf(projectKey?: string): SiteRecord | undefined {
    return this.sites[this.projectOf(projectKey)?.siteKey ?? ''];
  }

  /**
   * Whether the cloud has what was last stored of a project, its site and its systems. A program's office must have it,
   * too, but for the project's earlier systems. Nobody sets that: it follows from what was sent, and ends with any
   * change.
   */
  isSynced(projectKey: string): boolean {
    const { records } = this.recordKeeper;
    // This reads no record, and already tells of most projects that aren't synced.
    if (!records.isHeld('projects', projectKey, 'cloud')) return false;
    const project = this.projects[projectKey] ?? {};
    const { equipmentKey = '', siteKey = '', specialProjectType } = project;
    const holders = hasOffice(specialProjectType) ? (['cloud', 'office'] as const) : (['cloud'] as const);
    return (
      holders.every(
        (holder) =>
          records.isHeld('projects', projectKey, holder) &&
          records.isHeld('sites', siteKey, holder) &&
          records.isHeld('equipment', equipmentKey, holder),
      ) && earlierSystems(this, project).every((system) => records.isHeld('equipment', system, 'cloud'))
    );
  }

  /**
   * Stores all records. Callers need not wait: it never rejects, and tells once all is written; false when the device
   * refused something. While records are still being restored it only notes the wish.
   */
  storeProjectStructure(): Promise<boolean> {
    return this.recordKeeper.store();
  }

  /**
   * Repeats a write until the device takes it; the user hears of it once, or after each tap. False counts as refused.
   * Wait for this before you tell the user that something is saved.
   */
  keepTrying(write: () => Promise<unknown>, isTapped = false): Promise<void> {
    return this.recordKeeper.writer.keepTrying(write, isTapped);
  }

  armour(sites: RecordMap<SiteRecord>): Promise<string> {
    return this.recordKeeper.armour(JSON.stringify(sites));
  }

  lookingglass(text: string | null | undefined): Promise<RecordMap<SiteRecord> | null> {
    return this.recordKeeper.lookingglass(text);
  }

  /** Makes sure that a project is active and, while it is the quick-tests project, resets that project's system. */
  setDefaultProject(): void {
    this.activeProject ||= STAGING;
    if (this.activeProject !== STAGING) return;
    if (!this.projects[STAGING]?.created_timestamp) this.projects[STAGING] = defaultProject();
    const project = this.projects[STAGING];
    if (project.name === 'Default Project') project.name = 'Quick Tests';
    // The project may have been pointed at a customer's system, which must keep its data.
    renewSystem(this);
    const siteKey = (project.siteKey ||= STAGING);
    const site = this.sites[siteKey];
    if (!site || (siteKey === STAGING && !site.location)) this.sites[siteKey] = defaultSite();
  }

  async setSiteLatLng(): Promise<void> {
    fillSitePositions(this);
  }

  initializeEquipmentPhotos(projectKey: string): void {
    const equipment = this.equipmentOf(projectKey);
    if (!equipment || equipment.photos?.['equipment']) return;
    // The cloud's system may have notes there, which an empty section must not hide.
    this.recordKeeper.records.changeQuietly(this, 'equipment', this.projectOf(projectKey)?.equipmentKey ?? '', () => {
      (equipment.photos ??= {})['equipment'] = equipmentPhotoSection();
    });
  }

  clearBenchmark(): void {
    const equipment = this.equipmentOf();
    if (equipment && wasBenchmarked(equipment)) restoreDefaultTargets(equipment);
  }

  setWorkflowMode(): void {
    const workflow = this.projectOf()?.workflow;
    this.mode = workflow?.mode || DEFAULT_MODE;
    this.modeList = workflow?.modeList?.length ? workflow.modeList : defaultModeList();
  }

  // Kinds of projects

  projectIsT24(): boolean {
    return isTitle24Type(this.typeOf());
  }

  projectIsArkansas(projectKey?: string): boolean {
    return isArkansasType(this.typeOf(projectKey));
  }

  projectIsZUZ(projectKey?: string): boolean {
    return isZuzType(this.typeOf(projectKey));
  }

  projectIsBrandvik(projectKey?: string): boolean {
    return isBrandvikType(this.typeOf(projectKey));
  }

  isBenchmarked(projectKey?: string): boolean {
    return Boolean(benchmarkOf(this.equipmentOf(projectKey)));
  }

  private typeOf(projectKey?: string): string | undefined {
    return this.projectOf(projectKey)?.specialProjectType;
  }

  // The app itself calls none of the following.

  /** A key for a project that the caller is about to make. */
  storeNewProject(): string {
    return newKey();
  }

  storeNewEquipment(): void {
    this.projects[this.activeProject!].equipmentKey = newKey();
  }

  storeNewSite(): void {
    this.projects[this.activeProject!].siteKey = newKey();
  }
}
