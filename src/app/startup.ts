/*
 * Brings the app from the device's ready event to its first page, by way of an optional live
 * update. `initializeApp()` settles which window may run, starts the storage reads without
 * waiting, and then checks for an update. The paths without an update, with a declined or failed
 * one, and with a silent service all meet in `startApp()`, where the stored tokens choose between
 * restoring the records and the login page. The first change of the root page confirms the running
 * version and closes the overlay, so that subscription has to exist before anything sets a page.
 */
import { take, type Observable } from 'rxjs';
import type { AppLifecycle } from '../platform/app-lifecycle';
import type { DeviceKind } from '../platform/device-kind';
import type { KeyValueStore } from '../platform/key-value-store';
import type { Keyboard } from '../platform/keyboard';
import type { LiveUpdate } from '../platform/live-update';
import type { NetworkStatus } from '../platform/network-status';
import type { OnlyWindow } from '../platform/only-window';
import type { ScreenFrame } from '../platform/screen-frame';
import type { AuthProvider } from '../providers/cloud/auth';
import type { Busy, Dialogs } from '../providers/dialogs/dialogs';
import { SHARING_KEYS, type SharingSwitches } from '../providers/engine/state/sharing-switches';
import type { GlobalVars } from '../providers/global-vars/global-vars';
import type { Restoring } from '../providers/global-vars/restoring';
import { SETTINGS } from '../providers/global-vars/settings-side';
import type { PageName } from '../providers/navigation/page-names';

export interface StartUpNeeds {
  device: DeviceKind;
  store: KeyValueStore;
  lifecycle: AppLifecycle;
  screen: ScreenFrame;
  keyboard: Keyboard;
  network: NetworkStatus;
  window: OnlyWindow;
  update: LiveUpdate;
  /** The app's name at the live update service; without one, nothing is asked. */
  liveUpdateAppId: string;
  dialogs: Dialogs;
  navigation: {
    canGoBack(): Promise<boolean>;
    pop(): Promise<boolean>;
    setAppRoot(page: PageName): Promise<void>;
    readonly appRootChanged: Observable<PageName>;
  };
  vars: GlobalVars;
  /**
   * The first call also sets the root page, and `startSignedIn()` counts on that. The second
   * leaves the page to `startSignedOut()`.
   */
  restore: Pick<Restoring, 'collectDBAndSetRoot' | 'collectDBWithoutSetRoot'>;
  /** Both are made when they are first asked for. */
  auth: () => Pick<AuthProvider, 'loadProfile'>;
  /**
   * Called only when a stored sharing switch is true, so reading the settings does not otherwise
   * create the engine.
   */
  engine: () => SharingSwitches;
}

const GREETING = 'Hello, welcome to Zelvora HVAC!';
/** ms */
const QUICK = 100;
const LAST_WARNING = 'This device could not store your latest changes. They are lost when you exit now.';
const OPEN_ELSEWHERE = 'Another tab is using your records, and only one at a time can store what you measure.';
const UPDATE_LIMIT = 5000;
/**
 * Used when the stored name is null or empty, and when the store cannot be read.
 */
const CHANNEL = 'Production4';

/** Older installations still hold the names of channels that have been replaced. */
export const currentChannel = (stored: string | null): string =>
  (stored || CHANNEL).replace(/^(Production|Development)[23]?$/, (_, kind: string) => `${kind}4`);

/** From the device's ready event to the first page: settings, a newer version, records. */
export class StartUp {
  /**
   * Set by the first `startApp()`. An update that finishes after that has to store the records
   * before it reloads.
   */
  private started = false;
  private running = false;
  /**
   * Undefined once a page has been shown. A later update then opens an overlay of its own.
   */
  private overlay?: Busy;
  /** The stored tokens and name. */
  private user?: Promise<(string | null)[]>;
  private checkForUpdatesTimeout?: ReturnType<typeof setTimeout>;

  constructor(private readonly needs: StartUpNeeds) {}

  async initializeApp(): Promise<void> {
    const { device, dialogs, keyboard, lifecycle, navigation, screen, vars } = this.needs;
    await lifecycle.ready();
    // Comes before any read of the store, so the tokens and settings are not fetched while another
    // tab may still be writing.
    await this.becomeOnlyWindow();
    // The same object goes into `vars.loading`, so other code that waits can change its text.
    // `closeOverlay()` later compares the two.
    this.overlay = vars.loading = unlessQuick(dialogs, GREETING);
    navigation.appRootChanged.subscribe(() => this.firstPageShown());
    // Not awaited here: the reads run alongside the update check, and `startApp()` waits for the
    // result.
    this.user = this.readAll('auth_tokens', 'username');
    this.readSettings();
    unheard(screen.lightStatusBar());
    unheard(keyboard.showAccessoryBar());
    if (device.system === 'android') lifecycle.backPressed.subscribe(() => void this.goBack());
    else unheard(screen.hideSplash());
    await this.runCheckForUpdates(await this.readChannel());
  }

  /** A browser may have the app open in another tab, whose records would overwrite those of this one. */
  private async becomeOnlyWindow(): Promise<void> {
    const { dialogs, vars, window } = this.needs;
    if (!(await window.claim())) {
      // A dialog that closes without an answer is asked again. Only a truthy answer ends the loop.
      while (!(await dialogs.ask('Zelvora Is Open Elsewhere', OPEN_ELSEWHERE, ['Use Here'])));
      await window.takeOver();
    }
    // `leave()` waits until storing has resolved. The other way round, the next tab could begin
    // before this one has finished writing.
    window.wanted.subscribe(() => void vars.storeProjectStructure().then(() => window.leave()));
  }

  private readAll(...keys: string[]): Promise<(string | null)[]> {
    // Each key catches its own failure, so one unreadable value becomes null and does not reject
    // the rest. Results keep the order of the keys, which `startApp()` relies on when it unpacks
    // them.
    return Promise.all(keys.map((key) => this.needs.store.get<string>(key).catch(() => null)));
  }

  private async readChannel(): Promise<string> {
    const { store } = this.needs;
    try {
      // 'Production2' and plain 'Production' both become 'Production4', and 'Development3' becomes
      // 'Development4'. A name outside the pattern passes unchanged. The result is not written
      // back.
      return currentChannel(await store.get<string>('channel'));
    } catch {
      unheard(store.set('channel', CHANNEL));
      return CHANNEL;
    }
  }

  /** Nothing waits for these; what cannot be read keeps its first value. */
  private readSettings(): void {
    const { engine, store, vars } = this.needs;
    // Inside this helper `take` is the callback and hides the rxjs operator. After a failed read
    // it is not called.
    const read = (key: string, take: (value: unknown) => void) => unheard(store.get(key).then(take));
    for (const [key, takeBack] of Object.entries(SETTINGS)) read(key, (value) => takeBack(vars, value));
    read('zevar_live_state_sent', (value) => {
      if (value) vars.zevar_live.state_sent = String(value);
    });
    for (const [key, field] of Object.entries(SHARING_KEYS))
      read(key, (value) => {
        // Only the boolean true switches sharing on. A stored string 'true' is ignored.
        if (value === true) engine()[field] = true;
      });
  }

  private async goBack(): Promise<void> {
    const { dialogs, lifecycle, navigation, vars } = this.needs;
    if (await navigation.canGoBack()) {
      await navigation.pop();
      return;
    }
    const answer = await dialogs.ask('Exit App?', 'Back button pressed. Tap exit to close app.', ['Cancel', 'Exit']);
    // Cancel and a dismissed dialog both keep the app open.
    if (answer !== 'Exit') return;
    const safe = await vars.storeProjectStructure();
    // A second question comes only when storing returned false. Exiting needs either stored
    // records or an explicit 'Exit' here.
    if (safe || (await dialogs.ask('Records Not Saved', LAST_WARNING, ['Cancel', 'Exit'])) === 'Exit')
      await lifecycle.exit();
  }

  // A newer version

  private async runCheckForUpdates(channel: string): Promise<void> {
    const { device, liveUpdateAppId, network } = this.needs;
    // In a browser, offline or without an app id there is nobody to ask, so the app starts at once
    // and no timer is set.
    if (!device.onDevice || network.type() === 'none' || !liveUpdateAppId) return this.startApp();
    // The service may stay silent; an answer that comes later can still offer the update.
    this.checkForUpdatesTimeout = setTimeout(() => void this.startApp(), UPDATE_LIMIT);
    await this.configureDeploy(channel);
  }

  private async configureDeploy(channel: string): Promise<void> {
    const { liveUpdateAppId, update } = this.needs;
    try {
      await update.configure(liveUpdateAppId, channel);
    } catch (error) {
      console.warn('Live update cannot be configured', error);
    }
    await this.performManualUpdate();
  }

  private async performManualUpdate(): Promise<void> {
    const { dialogs, update } = this.needs;
    this.overlay?.say('Checking for updates');
    // A failed check counts as no update, so the start goes on.
    const found = await update.available().catch((error: unknown) => {
      console.warn('Updates cannot be checked', error);
      return false;
    });
    // Without this the time limit could start the app behind the open question. If it has already
    // fired, clearing does nothing, and `startApp()` returns early on its second call.
    clearTimeout(this.checkForUpdatesTimeout);
    if (!found) return this.startApp();
    // The question may stand for long, and a running version must not be taken back meanwhile.
    this.confirmStart();
    const answer = await dialogs.ask('Update Available', 'Would you like to update now?', ['No', 'Yes']);
    await (answer === 'Yes' ? this.manualUpdateTasks() : this.startApp());
  }

  private async manualUpdateTasks(): Promise<void> {
    const { dialogs, update, vars } = this.needs;
    // The local constant keeps the overlay for the progress texts, even if a first page clears the
    // field during the download.
    const overlay = (this.overlay ??= dialogs.busy('Downloading... 0%'));
    try {
      await update.download((percent) => overlay.say(`Downloading... ${percent}%`));
      await update.install((percent) => overlay.say(`Installing... ${percent}%`));
      // After a start by the time limit the user may have new records in memory, which a reload
      // would drop. If they cannot be stored, the error leads to the catch below and there is no
      // reload.
      if (this.started && !(await vars.storeProjectStructure())) throw new Error('The records are not stored');
      await update.reload();
    } catch (error) {
      console.warn('The update failed', error);
      // Closed before the message, so the two do not stand on the screen together.
      await this.closeOverlay();
      await dialogs.tell('Update Failed', 'The update could not be installed. You can go on with this version.', 'OK');
      await this.startApp();
    }
  }

  private confirmStart(): void {
    if (this.running) return;
    this.running = true;
    unheard(this.needs.update.confirmStart());
  }

  // The app itself

  /** Starts the app, but only once: both the update check and its time limit call this. */
  private async startApp(): Promise<void> {
    if (this.started) return;
    // Set before the first await, so a second call made while the tokens are still being read
    // returns at once.
    this.started = true;
    clearTimeout(this.checkForUpdatesTimeout);
    const { navigation } = this.needs;
    // Missing or unreadable tokens are null here and lead to the login page.
    const [tokens, username] = (await this.user) ?? [];
    // Subscribed before either branch sets a page, and `take(1)` limits the offer to the first
    // one.
    navigation.appRootChanged.pipe(take(1)).subscribe(() => void this.offerWelcome());
    await (tokens ? this.startSignedIn(username) : this.startSignedOut());
  }

  private async startSignedIn(username?: string | null): Promise<void> {
    const { auth, navigation, restore, vars } = this.needs;
    vars.username = username ?? undefined;
    unheard(auth().loadProfile());
    try {
      await restore.collectDBAndSetRoot();
    } catch (error) {
      console.error('Restoring failed', error);
      if (!this.running) await navigation.setAppRoot('TabsPage');
    }
  }

  private async startSignedOut(): Promise<void> {
    const { navigation, restore, store } = this.needs;
    unheard(store.set('add_queue', []));
    // Not awaited, so the login page does not wait for the records.
    unheard(restore.collectDBWithoutSetRoot());
    await navigation.setAppRoot('LoginPage');
  }

  private async offerWelcome(): Promise<void> {
    const { store, vars } = this.needs;
    const seen = await store.get('updateNotesVersion').catch(() => null);
    // `String()` lets a stored number match the version text. A missing or unreadable value
    // becomes 'null', which differs, so the welcome is shown.
    if (String(seen) !== vars.update_notes_version) await vars.showWelcome(true, 'welcome');
  }

  /**
   * Runs at every change of the root page. Repeats do no harm: `confirmStart()` returns early and
   * the overlay is already gone.
   */
  private firstPageShown(): void {
    this.confirmStart();
    void this.closeOverlay();
  }

  private async closeOverlay(): Promise<void> {
    const { overlay } = this;
    // Cleared before the await, so a second call cannot close the same overlay again.
    // `vars.loading` is cleared only if no other code has replaced it.
    this.overlay = undefined;
    if (this.needs.vars.loading === overlay) this.needs.vars.loading = undefined;
    await overlay?.close();
  }
}

/** A greeting that would only flash is not shown. */
function unlessQuick(dialogs: Pick<Dialogs, 'busy'>, greeting: string): Busy {
  let text = greeting;
  let shown: Busy | undefined;
  // Opens with the latest text: if `say()` is called after 40 ms, its text is what appears at 100
  // ms, not the greeting. A `close()` before that cancels the timer and nothing is ever shown.
  const timer = setTimeout(() => (shown = dialogs.busy(text)), QUICK);
  return {
    say(next) {
      text = next;
      shown?.say(next);
    },
    async close() {
      clearTimeout(timer);
      await shown?.close();
    },
  };
}

/** For calls whose failure changes nothing for the user. */
const unheard = (work: Promise<unknown>): void =>
  void work.catch((error: unknown) => console.warn('At the start', error));
