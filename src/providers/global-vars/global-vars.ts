import { Subject } from 'rxjs';
import type { Browser } from '../../platform/browser';
import type { NetworkStatus } from '../../platform/network-status';
import type { Navigation } from '../navigation/navigation';
import type { PageName } from '../navigation/page-names';
import type { AppSettings, ZevarLiveSettings } from '../settings/app-settings';
import { APP_VERSION } from './app-version';
import { LatestListener } from './channels';
import { writeDate } from './dates';
import type { ThermostatSession } from './fields/thermostat';
import { gasHeatContentByState } from './heat-content';
import type { CustomerRecord } from './records';
import { noPermissions } from './rights';
import { SettingsSide, type SettingsNeeds } from './settings-side';
import type { ThemeName } from './settings-provider';

export { noPermissions };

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
export interface GlobalVarsNeeds extends SettingsNeeds {
  settings: Pick<
    AppSettings,
    'cloudURL' | 'lumetraURL' | 'zv_client_id' | 'zv_client_secret' | 'zevar_live' | 'sitePassphrase'
  >;
  network: NetworkStatus;
  browser: Browser;
  navigation: Navigation;
}

/**
 * The app's shared state, whose fields pages and services read and write: records and settings below, and here the user,
 * what is on the screen, and what one page asks of another.
 */
export class GlobalVars extends SettingsSide {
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
  /** When the probes' last calculation pass began, ms. Scripts from outside know the name, so it stays. */
  timeForLog = Date.now();
  timeNow?: number;
  location = { manual: false, address: '', address2: '', city: '', state: '', zip: '' };
  customer: CustomerRecord = { name: '', email: '', phone: '' };
  photo_company_logo_id?: number;
  collapsibles: Record<string, boolean> = {
    toolbox_quick: true,
    toolbox_my_tools: true,
    toolbox_supported_tools: false,
    toolbox_demo: false,
  };
  readonly gas_heat_content_by_state = gasHeatContentByState();

  readonly popSpecialTestsObservable = new LatestListener<boolean>();
  readonly returnToTestListObservable = new LatestListener<void>();
  readonly createProjectObservable = new LatestListener<void>();
  readonly sarnell_charge_observable = new Subject<boolean>();

  /** The cloud client sets this. It fetches what colleagues have changed of a project, before an office gets it. */
  bringUpToDate?: (project: string) => Promise<void>;

  constructor(protected override readonly needs: GlobalVarsNeeds) {
    super(needs);
    const { settings } = needs;
    this.cloudURL = settings.cloudURL;
    this.lumetraURL = settings.lumetraURL;
    this.zv_client_id = settings.zv_client_id;
    this.zv_client_secret = settings.zv_client_secret;
    this.zevar_live = { ...settings.zevar_live };
  }

  hasBrandvikAccess(): boolean {
    return ['brandvik', 'zelvora'].some((firm) => this.username?.includes(firm));
  }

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

  /** "Results" turns to the active project: it is new, or has a new test. */
  createProjectFunction(): void {
    this.createProjectObservable.next();
  }

  // The app itself calls none of the following.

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
