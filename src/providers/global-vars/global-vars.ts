import { Subject } from 'rxjs';
import type { AppLifecycle } from '../../platform/app-lifecycle';
import type { Browser } from '../../platform/browser';
import type { DeviceKind } from '../../platform/device-kind';
import type { KeyValueStore } from '../../platform/key-value-store';
import type { NetworkStatus } from '../../platform/network-status';
import type { Power } from '../../platform/power';
import type { TextCipher } from '../../platform/text-cipher';
import type { TouchIndicators } from '../../platform/touch-indicators';
import type { Navigation } from '../navigation/navigation';
import type { PageName } from '../navigation/page-names';
import type { AppSettings, ZevarLiveSettings } from '../settings/app-settings';
import { APP_VERSION } from './app-version';
import { LatestListener } from './channels';
import { writeDate } from './dates';
import type { ThermostatSession } from './fields/thermostat';
import { gasHeatContentByState } from './heat-content';
import { hasOffice, isArkansasType, isBrandvikType, isTitle24Type, isZuzType } from './project-types';
import {
  defaultEquipment,
  defaultSite,
  defaultProject,
  equipmentPhotoSection,
  fillSitePositions,
  restoreDefaultTargets,
} from './record-defaults';
import { RecordKeeper } from './record-keeper';
import {
  benchmarkOf,
  wasBenchmarked,
  newKey,
  STAGING,
  type CustomerRecord,
  type EquipmentRecord,
  type ProjectRecord,
  type RecordMap,
  type SiteRecord,
  type TestMode,
} from './records';
import type { ThemeName } from './settings-provider';
import { initialUnitSettings, type UnitSettings } from './unit-settings';

/** Program rights of the signed-in user. The last two exist only after a permission check. */
export interface PermissionFlags {
  title24: boolean;
  zuz: boolean;
  redozezu_low_income: boolean;
  redozezu_midstream: boolean;
  dozidaduzede: boolean;
  raz_technician: boolean;
  raz_lead_technician: boolean;
  entergy_arkansas: boolean;
  entergy_mississippi: boolean;
  vuzo_iemf?: boolean;
  vuzo_whole_house?: boolean;
}

export const noPermissions = (): PermissionFlags => ({
  title24: false,
  zuz: false,
  redozezu_low_income: false,
  redozezu_midstream: false,
  dozidaduzede: false,
  raz_technician: false,
  raz_lead_technician: false,
  entergy_arkansas: false,
  entergy_mississippi: false,
});

/** The cloud's profile reply, as it came. */
export interface UserProfile {
  id?: number;
  zv_company?: Company | null;
  /** Linked to the job-management service. */
  f_third_party_linked?: boolean | number | null;
  service_titan_id?: number | string | null;
}

/** The signed-in user's company, as the profile brings it. */
export interface Company {
  id?: number;
  /** The first one is the logo. */
  images?: { id: number; s_expiring_signed_uri?: string }[];
}

/** The vendor's sign-in settings, joined at run time by the connection's own state. */
export interface ZevarLive extends ZevarLiveSettings, ThermostatSession {}

/** What the service needs of the device and the app. */
export interface GlobalVarsNeeds {
  settings: Pick<
    AppSettings,
    'cloudURL' | 'lumetraURL' | 'zv_client_id' | 'zv_client_secret' | 'zevar_live' | 'sitePassphrase'
  >;
  store: KeyValueStore;
  cipher: TextCipher;
  device: DeviceKind;
  network: NetworkStatus;
  power: Power;
  touches: TouchIndicators;
  browser: Browser;
  lifecycle: AppLifecycle;
  navigation: Navigation;
}

const DEFAULT_MODE: TestMode = 'efficiency';
const defaultModeList = (): TestMode[] => ['efficiency', 'evacuation'];

/** The app's shared state: user, settings, units and records. Pages and services read and write its fields. */
export class GlobalVars {
  readonly cloudURL: string;
  readonly lumetraURL: string;
  readonly zv_client_id: number;
  readonly zv_client_secret: string;
  readonly zevar_live: ZevarLive;
  readonly app_version = APP_VERSION;
  /** The welcome slides show once for each value. */
  readonly update_notes_version = '10';

  username?: string;
  profile: UserProfile = {};
  permissions = noPermissions();
  /** An overlay that can be closed, or a page's busy flag. */
  loading?: { say?(text: string): void; close(): Promise<void> } | boolean;
  selectedTheme: ThemeName = 'zv-theme';
  rootPage: PageName = 'VOZPage';
  homePage: PageName = 'VOZPage';
  mode: TestMode = DEFAULT_MODE;
  modeList?: TestMode[];
  projectTabEnabled = true;
  /** Watching another user's stream: inputs are read-only. */
  lumetra = false;
  dontLoadSpecialTest = false;
  completeProject = false;
  showMissingFieldsPopup = false;
  isInBackground = false;
  testList: unknown[] = [];
  toolboxData = '';
  demoRunning = '';
  /** The empty text leaves the engine's flag alone. */
  testoActive: boolean | '' = '';
  homePageRefresh = false;
  /** Where the phone was last found. */
  latitude?: number;
  longitude?: number;
  /** ms; when the probe drivers last logged a calculation pass. */
  timeForLog = Date.now();
  timeNow?: number;
  location = { manual: false, address: '', address2: '', city: '', state: '', zip: '' };
  customer: CustomerRecord = { name: '', email: '', phone: '' };
  photo_company_logo?: string;
  photo_company_logo_id?: number;
  dezoradDisclaimerAccepted?: boolean;

  touchIndicators?: boolean;
  systemPulsaroDefault?: boolean;
  betterQualityImages?: boolean;
  showPopup?: boolean;
  screenAwake?: boolean;
  seaLevel?: boolean;
  disableAutoMap?: boolean;
  airMoistureIndicators = 'WB';

  units: UnitSettings = initialUnitSettings();
  favRefrigerants: string[] = ['R410A', 'R22', 'R458A', 'R404A'];
  /** Whole entries, as the application list keeps them. */
  favApplications: unknown[] = [];
  popups_do_not_show = { high_glide_refrigerant_popup: false };
  collapsibles: Record<string, boolean> = {
    toolbox_quick: true,
    toolbox_my_tools: true,
    toolbox_supported_tools: false,
    toolbox_demo: false,
  };
  readonly gas_heat_content_by_state = gasHeatContentByState();

  projects: RecordMap<ProjectRecord> = {};
  sites: RecordMap<SiteRecord> = {};
  equipment: RecordMap<EquipmentRecord> = {};
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  /** Until then nobody writes an `active_*` field into a record: the one-time migration still reads them. */
  recordsReady = false;

  readonly popSpecialTestsObservable = new LatestListener<boolean>();
  readonly returnToTestListObservable = new LatestListener<void>();
  readonly createProjectObservable = new LatestListener<void>();
  readonly sarnell_charge_observable = new Subject<boolean>();

  /** For restoring, which holds all record writes back while it reads. */
  readonly recordKeeper: RecordKeeper;

  constructor(private readonly needs: GlobalVarsNeeds) {
    const { settings } = needs;
    this.cloudURL = settings.cloudURL;
    this.lumetraURL = settings.lumetraURL;
    this.zv_client_id = settings.zv_client_id;
    this.zv_client_secret = settings.zv_client_secret;
    this.zevar_live = { ...settings.zevar_live };
    this.recordKeeper = new RecordKeeper(needs.store, needs.cipher, settings.sitePassphrase, this);
    // Many pages leave their edits in memory until the next store, and a paused app may never come back.
    needs.lifecycle.paused.subscribe(() => void this.recordKeeper.store(true));
  }

  // Records

  newKey(): string {
    return newKey();
  }

  makeNewActiveSite(siteKey: string): void {
    this.activeSite = siteKey;
    this.projects[this.activeProject!].siteKey = siteKey;
  }

  /** The project of that key, by default the active one. */
  projectOf(projectKey = this.activeProject): ProjectRecord | undefined {
    return this.projects[projectKey ?? ''];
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
   * Whether the cloud, and a program's office too, has what was last stored of a project, its site and its system.
   * Nobody sets that: it follows from what was sent, and ends with any change.
   */
  isSynced(projectKey: string): boolean {
    const { records } = this.recordKeeper;
    // Most are not, and need not be read.
    if (!records.isHeld('projects', projectKey, 'cloud')) return false;
    const { equipmentKey = '', siteKey = '', specialProjectType } = this.projects[projectKey] ?? {};
    const holders = hasOffice(specialProjectType) ? (['cloud', 'office'] as const) : (['cloud'] as const);
    return holders.every(
      (holder) =>
        records.isHeld('projects', projectKey, holder) &&
        records.isHeld('sites', siteKey, holder) &&
        records.isHeld('equipment', equipmentKey, holder),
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
   * Whoever announces something as saved waits for this.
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
    project.equipmentKey = STAGING;
    this.equipment[STAGING] = defaultEquipment();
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
    this.recordKeeper.records.changeQuietly(this, 'equipment', this.projects[projectKey].equipmentKey ?? '', () => {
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

  hasBrandvikAccess(): boolean {
    return ['brandvik', 'zelvora'].some((firm) => this.username?.includes(firm));
  }

  private typeOf(projectKey?: string): string | undefined {
    return this.projectOf(projectKey)?.specialProjectType;
  }

  // Settings: kept here, and stored as they change

  setTouchIndicators(on: unknown): void {
    this.touchIndicators = on === true;
    this.needs.touches.show(this.touchIndicators);
    this.keep('touch_indicators', this.touchIndicators);
  }

  getTouchIndicators(): boolean | undefined {
    return this.touchIndicators;
  }

  setSystemPulsaroDefault(on: boolean): void {
    this.keep('system_pulsaro_default', (this.systemPulsaroDefault = on));
  }

  setBetterQualityImagesSetting(on: boolean): void {
    this.keep('better_quality_images', (this.betterQualityImages = on));
  }

  setShowPopupSetting(on: boolean): void {
    this.keep('show_popup', (this.showPopup = on));
  }

  setScreenAwake(on: boolean): void {
    this.keep('screen_awake', (this.screenAwake = on));
    if (this.needs.device.onDevice) void this.needs.power.keepScreenOn(on).catch(() => undefined);
  }

  getScreenAwake(): boolean | undefined {
    return this.screenAwake;
  }

  setSeaLevel(on: boolean): void {
    this.keep('sea_level', (this.seaLevel = on));
  }

  getSeaLevel(): boolean | undefined {
    return this.seaLevel;
  }

  setDisableAutoMap(on: boolean): void {
    this.keep('disable_auto_map', (this.disableAutoMap = on));
  }

  setAirMoistureIndicators(kind: string): void {
    this.keep('air_moisture_indicators', (this.airMoistureIndicators = kind));
  }

  getAirMoistureIndicators(): string {
    return this.airMoistureIndicators;
  }

  storeUnitSettings(): void {
    this.keep('unit_settings', this.units);
  }

  savePopupSettings(): void {
    this.keep('popups_do_not_show', this.popups_do_not_show);
  }

  saveFavRefrigerants(): void {
    this.keep('favorite_refrigerants', this.favRefrigerants);
  }

  saveFavApplications(): void {
    this.keep('favorite_applications', this.favApplications);
  }

  setDezoradDisclaimerAccepted(): void {
    this.keep('dezoradDisclaimerAccepted', (this.dezoradDisclaimerAccepted = true));
  }

  private keep(key: string, value: unknown): void {
    void this.recordKeeper.writer.keep(key, value);
  }

  // Small helps

  showValue<T>(value: T): T | '--' {
    return value || '--';
  }

  isConnected(): boolean {
    return this.needs.network.type() !== 'none';
  }

  /** Walks a dotted path; an absent or null step ends the walk and is the result. */
  checkForValue(object: unknown, path: string): unknown {
    let value = object;
    for (const name of path.split('.')) {
      if (value === null || value === undefined) return value;
      value = (value as Record<string, unknown>)[name];
    }
    return value;
  }

  /** An ISO 8601 text as the device's own date text; `readDate` reads it back. */
  convertToDate(text: string): string {
    return writeDate(new Date(text));
  }

  collapseExpand(name: string): void {
    this.collapsibles[name] = this.collapsibles[name] !== true;
  }

  async viewWebsite(address: string): Promise<void> {
    await this.needs.lifecycle.ready();
    await this.needs.browser.outside(address);
  }

  /** The welcome slides. Closed without a result, they show again at the next start. */
  async showWelcome(history: boolean, type: string): Promise<void> {
    const result = await this.needs.navigation.modal('VOZWelcomePage', { history, type }, { tapOutsideCloses: false });
    if (!result) return;
    this.keep('showed_welcome3', result);
    this.keep('updateNotesVersion', this.update_notes_version);
  }

  // Requests from page to page

  popSpecialTestsFunction(flag = false): void {
    this.popSpecialTestsObservable.next(flag);
  }

  returnToTestListFunction(): void {
    this.returnToTestListObservable.next();
  }

  createProjectFunction(): void {
    this.createProjectObservable.next();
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

  getDisableAutoMap(): boolean | undefined {
    return this.disableAutoMap;
  }

  /** The update channel, read at the next start. */
  setChannel(name: string): void {
    this.keep('channel', name);
  }

  showValueToggle(value: unknown): 'Yes' | 'No' {
    return value ? 'Yes' : 'No';
  }

  isJSONString(text: string): boolean {
    try {
      JSON.parse(text);
      return true;
    } catch {
      return false;
    }
  }
}
