/*
 * Starts StartUp with small in-memory services on a fake clock, and checks what it does and in
 * which order. A helper builds the services, sets the start going and hands back a log of events,
 * the flags set and the stored values; each test then moves the clock and reads these. The tests
 * of stored settings put the real settings object over a map of texts instead, and start twice on
 * the same map to see what survives.
 */
import { NEVER, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DeviceKind } from '../platform/device-kind';
import { onlyApp } from '../platform/only-window';
import { MemoryStore } from '../platform/storage/memory-store';
import { globalVarsForTests } from '../providers/global-vars/for-tests';
import { Restoring } from '../providers/global-vars/restoring';
import type { RecordsSide } from '../providers/global-vars/records-side';
import { SettingsProvider } from '../providers/global-vars/settings-provider';
import type { SettingsSide } from '../providers/global-vars/settings-side';
import { UNIT_CHOICES, type UnitField } from '../providers/global-vars/unit-settings';
import { TestDialogs } from '../providers/instruments/instruments.fixture';
import type { Navigation } from '../providers/navigation/navigation';
import type { PageName } from '../providers/navigation/page-names';
import { currentChannel, StartUp, type StartUpNeeds } from './startup';

const PHONE: DeviceKind = { onDevice: true, system: 'android' };
const BROWSER: DeviceKind = { onDevice: false, system: 'browser' };

/** An app around the start: what is stored, and what the update service and the user answer. */
function app({
  device = PHONE,
  stored = {} as Record<string, unknown>,
  network = 'wifi',
  found = () => Promise.resolve(false),
  answer = 'No',
  reload = () => Promise.resolve(),
  full = false,
  others = {} as Partial<StartUpNeeds>,
} = {}) {
  // One log for all services, so that the order between them can be checked too. An entry is the
  // name and the arguments joined by blanks: showWelcome(true, 'welcome') becomes "welcome true
  // welcome".
  const events: string[] = [];
  const note =
    (name: string) =>
    async (...values: unknown[]) =>
      void events.push([name, ...values].join(' '));
  // Holds the last value that each setter got. A setter that isn't called leaves no key.
  const flags: Record<string, unknown> = {};
  const flag = (name: string) => (value: unknown) => void (flags[name] = value);
  const appRootChanged = new Subject<PageName>();
  const backPressed = new Subject<void>();
  // An object rather than a plain value: canGoBack reads it at each call, so a test can change the
  // answer after the start.
  const depth = { canGoBack: false };
  // The page is logged before the subscribers hear of it, so whatever they log comes after the
  // root entry.
  const setAppRoot = async (page: PageName) => {
    events.push(`root ${page}`);
    appRootChanged.next(page);
  };
  // The engine getter returns this same object each time, so a test sees what the start has
  // changed on it.
  const engine = { bacharachActive: false } as Awaited<ReturnType<StartUpNeeds['engine']>>;
  const needs = {
    device,
    store: {
      ready: note('ready'),
      get: async (key: string) => {
        // An Error among the stored values makes reading that key fail; a key that isn't there
        // reads as null.
        if (stored[key] instanceof Error) throw stored[key];
        return stored[key] ?? null;
      },
      // Writes into the object that the test passed in, which is how a test can tell what was
      // stored or left alone.
      set: async (key: string, value: unknown) => void (stored[key] = value),
      remove: note('remove'),
    } as StartUpNeeds['store'],
    lifecycle: { ready: async () => undefined, paused: NEVER, resumed: NEVER, backPressed, exit: note('exit') },
    screen: { lightStatusBar: async () => undefined, hideSplash: async () => undefined },
    keyboard: { showAccessoryBar: async () => undefined, hide: async () => undefined, shown: NEVER },
    network: { type: () => network, changes: NEVER },
    window: onlyApp,
    update: {
      configure: async (id: string, channel: string) => void events.push(`configure ${id} ${channel}`),
      available: found,
      download: async (progress: (percent: number) => void) => progress(40),
      install: async (progress: (percent: number) => void) => progress(100),
      // Logged after the reload has succeeded, so a rejected one leaves no entry.
      reload: () => reload().then(() => void events.push('reload')),
      confirmStart: note('confirm'),
    },
    liveUpdateAppId: 'a1b2c3d4',
    dialogs: {
      busy: () => ({ say: (text: string) => void events.push(text), close: note('close') }),
      ask: async (title: string) => {
        events.push(`ask ${title}`);
        // Every question gets the same answer. With "Exit", a second question after "Exit App?" is
        // answered "Exit" as well.
        return answer;
      },
      tell: note('tell'),
    } as unknown as StartUpNeeds['dialogs'],
    navigation: { canGoBack: async () => depth.canGoBack, pop: note('pop') as never, setAppRoot, appRootChanged },
    vars: {
      zevar_live: {},
      update_notes_version: '10',
      showWelcome: note('welcome'),
      // The attempt is logged even when it fails; false stands for records that could not be
      // stored.
      storeProjectStructure: async () => {
        events.push('store records');
        return !full;
      },
      setTouchIndicators: flag('touches'),
      setSystemPulsaroDefault: flag('pulsaro'),
      setBetterQualityImagesSetting: flag('images'),
      setShowPopupSetting: flag('popup'),
      setScreenAwake: flag('awake'),
      setSeaLevel: flag('sea'),
      setDisableAutoMap: flag('map'),
      setAirMoistureIndicators: flag('moisture'),
    } as unknown as StartUpNeeds['vars'],
    restore: {
      collectDBAndSetRoot: () => setAppRoot('TabsPage'),
      collectDBWithoutSetRoot: note('restore records'),
    },
    auth: () => ({ loadProfile: note('profile') }),
    engine: () => engine,
  } satisfies StartUpNeeds;
  // Not awaited, because the start may wait on timers that move only when the test advances the
  // clock. Entries in others replace a whole service, not single methods of it.
  void new StartUp({ ...needs, ...others }).initializeApp();
  return { events, flags, stored, engine, vars: needs.vars, backPressed, depth };
}

/**
 * Uses setTimeout, so under fake timers the value comes when the test has advanced the clock that
 * far.
 */
const later = <T>(value: T, ms: number) => new Promise<T>((resolve) => setTimeout(() => resolve(value), ms));

// The fake clock must be in place before app() is called, or the timers of the start would run in
// real time.
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// Nothing stored, an empty name and older numbers all lead to the current channel of the same
// kind; a name such as "Internal" passes through unchanged.
it.each([
  [null, 'Production4'],
  ['', 'Production4'],
  ['Production', 'Production4'],
  ['Production2', 'Production4'],
  ['Development3', 'Development4'],
  ['Development4', 'Development4'],
  ['Internal', 'Internal'],
])('the stored channel %s means %s', (stored, used) => {
  expect(currentChannel(stored)).toBe(used);
});

it('asks the stored channel for updates and leaves the stored name alone', async () => {
  const { events, stored } = app({ stored: { channel: 'Production2' } });
  // Advancing by 0 ms lets pending promises and timers that are already due run, without any time
  // passing.
  await vi.advanceTimersByTimeAsync(0);
  expect(events).toContain('configure a1b2c3d4 Production4');
  expect(stored['channel']).toBe('Production2');
});

it.each([
  ['in a browser', { device: BROWSER }],
  ['in flight mode', { network: 'none' }],
])('starts at once %s, without asking for updates', async (_, where) => {
  const { events } = app(where);
  await vi.advanceTimersByTimeAsync(0);
  expect(events).toContain('root LoginPage');
  expect(events.join()).not.toContain('configure');
});

it('starts after 5 s when the update service is silent, and only once', async () => {
  const { events } = app({ found: () => later(true, 7000), stored: { auth_tokens: { access_token: 't' } } });
  // The service answers after 7000 ms. At 4900 ms no page may be there; at 5000 ms the tabs open,
  // as a token is stored. The question comes at 7000 ms, within the last step to 10000 ms, and
  // must not set a second root page.
  await vi.advanceTimersByTimeAsync(4900);
  expect(events.join()).not.toContain('root');
  await vi.advanceTimersByTimeAsync(100);
  expect(events).toContain('root TabsPage');
  await vi.advanceTimersByTimeAsync(5000);
  expect(events).toContain('ask Update Available');
  expect(events.filter((event) => event.startsWith('root'))).toHaveLength(1);
});

it('keeps the records before an accepted update takes over a running app', async () => {
  const { events } = app({ found: () => later(true, 7000), answer: 'Yes' });
  await vi.advanceTimersByTimeAsync(8000);
  // Compares the whole rest of the log, so the order counts and nothing may follow the reload, not
  // even the closing of the overlay.
  expect(events.slice(events.indexOf('ask Update Available') + 1)).toEqual([
    'Downloading... 40%',
    'Installing... 100%',
    'store records',
    'reload',
  ]);
});

it('says so and starts when an update fails', async () => {
  const { events } = app({
    found: () => later(true, 200),
    answer: 'Yes',
    reload: () => Promise.reject(new Error('full')),
  });
  // The answer comes at 200 ms, well before the 5 s limit, so here the login page follows the
  // failed update and not the timeout.
  await vi.advanceTimersByTimeAsync(200);
  const end = events.slice(events.indexOf('close'));
  expect(end[1]).toContain('tell Update Failed');
  expect(end).toContain('root LoginPage');
});

it('takes the stored settings, and true, 1 and "1" alone as on', async () => {
  const { engine, flags, vars } = app({
    stored: {
      touch_indicators: '1',
      show_popup: 'yes',
      sea_level: 1,
      screen_awake: new Error('unreadable'),
      tool_activated_bacharach: true,
      zevar_live_state_sent: 'abc',
    },
  });
  await vi.advanceTimersByTimeAsync(0);
  // "1" and 1 count as on, "yes" and absent values as off. The unreadable screen_awake gives no
  // flag and doesn't stop the others from being read.
  expect(flags).toEqual({ touches: true, pulsaro: false, images: false, popup: false, sea: true });
  expect(engine.bacharachActive).toBe(true);
  expect(vars.zevar_live.state_sent).toBe('abc');
});

/** The app's real settings, over what earlier runs have stored; a user is signed in. */
async function settingsAfterStart(texts: Map<string, string>) {
  // Each call makes a new store and new settings over the map it is given. The map alone links two
  // calls, so it acts as the storage that outlives a restart.
  const store = new MemoryStore(texts);
  const { globals } = globalVarsForTests({ store });
  const dialogs = new TestDialogs();
  const setAppRoot = vi.fn(async () => undefined);
  const navigation = { setAppRoot, modal: async () => undefined } as unknown as Navigation;
  const restore = new Restoring({ globals, store, theme: new SettingsProvider(), dialogs, navigation });
  // A browser start asks for no update, so the real records and settings are reached without that
  // wait.
  app({ device: BROWSER, others: { store, vars: globals, restore } });
  // The tabs come once everything has been read; ciphers take their time on threads of their own.
  await vi.waitFor(() => expect(setAppRoot).toHaveBeenCalledWith('TabsPage'));
  return globals;
}

/** A new switch that is missing below doesn't compile. */
type Setting = Exclude<keyof SettingsSide, keyof RecordsSide | 'dezoradDisclaimerAccepted'>;
/**
 * Keeps the names whose type accepts a boolean and turns the rest into never, which vanishes from
 * the union. The -? drops optional marks, which would otherwise let undefined in.
 */
type Switch = { [Name in Setting]-?: boolean extends SettingsSide[Name] ? Name : never }[Setting];
const SWITCHES = {
  touchIndicators: 'setTouchIndicators',
  systemPulsaroDefault: 'setSystemPulsaroDefault',
  betterQualityImages: 'setBetterQualityImagesSetting',
  showPopup: 'setShowPopupSetting',
  screenAwake: 'setScreenAwake',
  seaLevel: 'setSeaLevel',
  disableAutoMap: 'setDisableAutoMap',
} as const satisfies Record<Switch, Setting>;

it('finds each setting again that the user has changed, and no other', async () => {
  const names = Object.keys(SWITCHES) as (keyof typeof SWITCHES)[];
  for (const changed of names) {
    // Empty tokens are enough for the start to open the tabs, which settingsAfterStart waits for.
    const texts = new Map([['auth_tokens', '{}']]);
    (await settingsAfterStart(texts))[SWITCHES[changed]](true);
    const next = await settingsAfterStart(texts);
    // Comparing the list of all switches that are on also catches a setter that writes under
    // another switch's key.
    expect(names.filter((name) => next[name])).toEqual([changed]);
  }

  const texts = new Map([['auth_tokens', '{}']]);
  const first = await settingsAfterStart(texts);
  // Takes for each unit the first choice that differs from the current one: if the first is set,
  // the second is taken. A unit that wasn't restored would then show its old value and fail.
  const units = Object.fromEntries(
    Object.entries(UNIT_CHOICES).map(([field, choices]) => [
      field,
      choices.find((unit) => unit !== first.units[field as UnitField]),
    ]),
  );
  Object.assign(first.units, units);
  first.storeUnitSettings();
  first.setAirMoistureIndicators('RH');
  first.favRefrigerants = ['R32', 'R454B'];
  first.saveFavRefrigerants();
  first.favApplications = [{ name: 'Ice cream' }];
  first.saveFavApplications();
  first.popups_do_not_show.high_glide_refrigerant_popup = true;
  first.savePopupSettings();
  first.photo_company_logo = 'logo.jpg';
  // The logo was only assigned above, without a save call of its own. Awaiting this makes sure
  // that the records are written before the next start reads the map.
  await first.storeProjectStructure();
  expect(await settingsAfterStart(texts)).toMatchObject({
    units,
    airMoistureIndicators: 'RH',
    favRefrigerants: ['R32', 'R454B'],
    favApplications: [{ name: 'Ice cream' }],
    popups_do_not_show: { high_glide_refrigerant_popup: true },
    photo_company_logo: 'logo.jpg',
  });
});

it('shows the login page when the tokens cannot be read', async () => {
  const { events } = app({ device: BROWSER, stored: { auth_tokens: new Error('unreadable') } });
  await vi.advanceTimersByTimeAsync(0);
  // The records are restored without opening a page, so that the login page can be the root.
  expect(events).toContain('restore records');
  expect(events).toContain('root LoginPage');
});

// The current notes have version "10". The text and the number 10 both count as seen; no version
// or an older one opens the slides.
it.each([
  [undefined, true],
  ['9', true],
  ['10', false],
  [10, false],
])('with the notes of version %s seen, the welcome slides open: %s', async (seen, opens) => {
  const { events } = app({ device: BROWSER, stored: { updateNotesVersion: seen } });
  await vi.advanceTimersByTimeAsync(0);
  expect(events.includes('welcome true welcome')).toBe(opens);
});

it("answers Android's back button with the page below, and on the last one with a question", async () => {
  const { backPressed, depth, events } = app({ answer: 'Exit' });
  await vi.advanceTimersByTimeAsync(0);
  // Changed after the start, so the way back must be looked up at each press and not once.
  depth.canGoBack = true;
  backPressed.next();
  await vi.advanceTimersByTimeAsync(0);
  expect(events.at(-1)).toBe('pop');
  depth.canGoBack = false;
  backPressed.next();
  await vi.advanceTimersByTimeAsync(0);
  expect(events.slice(-3)).toEqual(['ask Exit App?', 'store records', 'exit']);
});

it('warns before an exit that would lose records', async () => {
  const { backPressed, events } = app({ answer: 'Exit', full: true });
  await vi.advanceTimersByTimeAsync(0);
  backPressed.next();
  await vi.advanceTimersByTimeAsync(0);
  // Storing reports failure, which brings a second question. Its answer is "Exit" again, so the
  // app still ends, but not before the user was told.
  expect(events.slice(-3)).toEqual(['store records', 'ask Records Not Saved', 'exit']);
});
