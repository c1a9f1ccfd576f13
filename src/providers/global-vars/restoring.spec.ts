/*
 * Runs whole starts of the app over an in-memory store and checks what is restored, what the user
 * is told and what is left stored. startApp wires a Restoring to the store and to recording
 * substitutes for dialogs, navigation and engine; a test then calls collectDBAndSetRoot or
 * collectDBWithoutSetRoot and often starts a second app over the same texts, to see what a later
 * run finds. The map of texts, with JSON text by storage key, is what passes from one run to the
 * next. WornStore can refuse reads and writes, which stands for a worn or full device. Some writes
 * end after the start has resolved, so their results are polled with eventually.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../platform/storage/memory-store';
import type { Dialogs } from '../dialogs/dialogs';
import { globalVarsForTests } from './for-tests';
import { Migration } from './migration';
import { Restoring } from './restoring';
import { SettingsProvider } from './settings-provider';

// Many tests damage data or make the store fail on purpose, so warnings and errors are silenced.
// When a test fails unexpectedly, take these two lines out to see what was logged.
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});

/**
 * Values by storage key before they become JSON text; the kill test also uses it for the records
 * inside an older list.
 */
type Stored = Record<string, unknown>;

/** A store that fails to read keys with some beginnings, or to write them. */
class WornStore extends MemoryStore {
  /**
   * Compared as a whole with the beginning given to list or the key given to read: 'records/'
   * fails the listing of exactly that beginning.
   */
  readonly failing = new Set<string>();
  /**
   * In change an entry refuses each key that starts with it, while in set it must be the whole
   * key. Clearing the set makes room again.
   */
  readonly full = new Set<string>();
  /** What lay in the store after each write: the app may be killed at any of these moments. */
  readonly states: Map<string, string>[] = [];
  override async change(values: ReadonlyMap<string, unknown>): Promise<void> {
    // One refused key fails the whole batch before anything is written, so a change that holds
    // both a refused and an accepted key stores neither.
    const refused = [...values.keys()].some((key) => [...this.full].some((beginning) => key.startsWith(beginning)));
    if (refused) throw new Error('No space left');
    await super.change(values);
    // Copied, because the same map goes on being written; without the copy each moment would show
    // the end of the run.
    this.states.push(new Map(this.texts));
  }
  override async set(key: string, value: unknown): Promise<void> {
    if (this.full.has(key)) throw new Error('No space left');
    await super.set(key, value);
    this.states.push(new Map(this.texts));
  }
  override async list(beginning: string, after?: string, count?: number): Promise<[string, unknown][]> {
    if (this.failing.has(beginning)) throw new Error('Read failed');
    return super.list(beginning, after, count);
  }
  override async read(key: string): Promise<unknown> {
    if (this.failing.has(key)) throw new Error('Read failed');
    return super.read(key);
  }
}

/** One run of the app over what earlier runs have left in `texts`. */
function startApp(texts = new Map<string, string>(), username = 'ann@example.com') {
  // The store writes into this very map, so a test can look into it while the app runs and hand it
  // to the next startApp as what the phone still holds.
  const store = new WornStore(texts);
  const { globals, opened } = globalVarsForTests({ store });
  // The disclaimer's mark lies under this name followed by EULA, and the first test reads it by
  // that key, so the two must stay in step.
  globals.username = username;
  const told: string[] = [];
  // The same object goes to the Restoring and back to the test, which can read the mode set on it
  // or add parts such as typedReadings before the start.
  const engine = { mode: '', setActiveDisplay: vi.fn() };
  const restoring = new Restoring({
    globals,
    store,
    theme: new SettingsProvider(),
    dialogs: { tell: async (_title: string, text: string) => void told.push(text) } as unknown as Dialogs,
    navigation: {
      // Root pages and modals go into one list, so that their order can be checked too: the tabs
      // first, then the disclaimer over them.
      setAppRoot: async (page: string) => void opened.push(page as 'TabsPage'),
      modal: async (page: string) => void opened.push(page as 'TabsPage'),
    } as unknown as ConstructorParameters<typeof Restoring>[0]['navigation'],
    engine: () => engine,
  });
  return { texts, store, globals, restoring, opened, told, engine };
}

/**
 * Encodes each value as the store does: the mode Turbo becomes "Turbo" with its quotes.
 */
const storedTexts = (values: Stored) =>
  new Map(Object.entries(values).map(([key, value]) => [key, JSON.stringify(value)]));
/**
 * A missing key reads as null, just like a stored null; where the difference matters, ask
 * texts.has instead.
 */
const read = (texts: Map<string, string>, key: string) => JSON.parse(texts.get(key) ?? 'null') as unknown;

/** What a first run leaves behind when a customer has been entered in it. */
async function usedApp() {
  const app = startApp();
  await app.restoring.collectDBAndSetRoot();
  const { globals } = app;
  globals.projects['p'] = { name: 'Mill Street', siteKey: 's', equipmentKey: 'e' };
  globals.sites['s'] = { site_name: 'Mill Street' };
  globals.equipment['e'] = { name: 'Roof unit' };
  globals.activeProject = 'p';
  await globals.storeProjectStructure();
  // The mark may be written after the start has resolved. Without this wait, the next run could
  // find records that are not yet marked as moved.
  await eventually(() => expect(read(app.texts, 'data_restructured')).toBe(true));
  return app.texts;
}

/** Storing goes on after restoring has ended. */
const eventually = (check: () => void | Promise<void>) => vi.waitFor(check);

describe('a start', () => {
  it('makes the quick-tests records on a new phone, marks them as moved, and shows the disclaimer once', async () => {
    const first = startApp();
    await first.restoring.collectDBAndSetRoot();
    expect(first.globals.siteOf()?.site_name).toBe('Site 1');
    expect(first.globals.equipmentOf()).toMatchObject({
      name: 'Equipment 1',
      metering_device: 'TXV',
      airflow_nominal: '400',
    });
    // Both marks may come after the start has resolved. They must be there before the pages are
    // compared and before the second run, which must not show the disclaimer again.
    await eventually(() => expect(read(first.texts, 'data_restructured')).toBe(true));
    await eventually(() => expect(read(first.texts, 'ann@example.comEULA')).toBe(true));
    expect(first.opened).toEqual(['TabsPage', 'ZVDisclaimerPage']);
    await eventually(() => expect(first.engine.setActiveDisplay).toHaveBeenCalledOnce());

    const second = startApp(first.texts);
    await second.restoring.collectDBAndSetRoot();
    expect(second.opened).toEqual(['TabsPage']);
  });

  it('finds records and settings again', async () => {
    const texts = await usedApp();
    // One good unit among bad ones: C stays, while the empty voltage becomes V and the unknown
    // furlong becomes A.
    texts.set(
      'unit_settings',
      JSON.stringify({ temperature: 'C', voltage: '', amperage: 'furlong', resistance: 'kΩ' }),
    );
    texts.set('active_mode', '"Heat Pump"');
    texts.set('company_logo', '"older.jpg"');
    const { globals, restoring, engine } = startApp(texts);
    // Set before the start, as if the cloud had answered sooner than the store; the stored
    // older.jpg must not replace it.
    globals.photo_company_logo = 'from the cloud';
    await restoring.collectDBAndSetRoot();
    expect(globals.photo_company_logo).toBe('from the cloud');
    // usedApp left p as the active project, and siteOf without a key answers for the active one,
    // so this also shows that the choice of project came back.
    expect(globals.siteOf()?.site_name).toBe('Mill Street');
    expect(globals.equipmentOf()?.name).toBe('Roof unit');
    expect(globals.units).toMatchObject({ temperature: 'C', voltage: 'V', amperage: 'A' });
    // The ohm sign and the Greek omega look alike but are different characters. NFKC turns the
    // first into the second, so either of them passes.
    expect(globals.units.resistance.normalize('NFKC')).toBe('kΩ');
    expect([globals.mode, engine.mode]).toEqual(['Heat Pump', 'Heat Pump']);
  });

  it('without a user keeps the stored settings for the one who signs in', async () => {
    const texts = await usedApp();
    texts.set('favorite_refrigerants', '["R32"]');
    texts.set('company_logo', '"company_logo"');
    const { globals, restoring } = startApp(texts);
    await restoring.collectDBWithoutSetRoot();
    await globals.storeProjectStructure();
    // Storing before the settings are restored must leave the stored ones as they are, or the next
    // user to sign in would lose them.
    expect(read(texts, 'company_logo')).toBe('company_logo');
    // An edit made in memory only: if restoreSettings read the records as well, it would be
    // overwritten.
    globals.projects['p'].name = 'edited since';
    await restoring.restoreSettings();
    expect(globals.favRefrigerants).toEqual(['R32']);
    expect(globals.photo_company_logo).toBe('company_logo');
    expect(globals.projects['p'].name).toBe('edited since');
  });

  it('stores nothing before the records are back', async () => {
    const texts = await usedApp();
    const { globals, restoring } = startApp(texts);
    // Called while the globals don't hold the stored records yet; writing them now would replace
    // the customer's data with nothing. It is awaited only after the start, since it may have to
    // wait for that.
    const early = globals.storeProjectStructure();
    await restoring.collectDBAndSetRoot();
    await early;
    const later = startApp(texts);
    await later.restoring.collectDBAndSetRoot();
    expect(later.globals.sites['s']).toEqual({ site_name: 'Mill Street' });
  });

  it('goes on when every stored value is broken', async () => {
    const texts = await usedApp();
    // The text ends inside a key, so parsing fails for each value, the mark of the move included.
    // Giving an existing key a new value adds no entry to the map, so the loop over its keys ends.
    for (const key of texts.keys()) texts.set(key, '{"a":{"na');
    const { globals, restoring, opened } = startApp(texts);
    await restoring.collectDBAndSetRoot();
    expect(opened[0]).toBe('TabsPage');
    expect(globals.activeProject).toBe('staging');
  });
});

it('counts what a synced project of the older lists names as sent, unless one that was not synced has it too', async () => {
  const { globals, restoring } = startApp(
    storedTexts({
      data_restructured: true,
      project_list: {
        sent: { synced: true, siteKey: 's', equipmentKey: 'e' },
        open: { siteKey: 's', equipmentKey: 'f' },
      },
      site_list: { s: { site_name: 'Mill Street' } },
      equipment_list: { e: { name: 'Roof unit' }, f: { name: 'Attic unit' } },
    }),
  );
  await restoring.collectDBAndSetRoot();
  const { records } = globals.recordKeeper;
  const known = [records.inCloud(globals, 'sites', 's'), records.inCloud(globals, 'equipment', 'f')];
  // Only the synced project uses e, so the cloud counts as holding it. The site s is shared with
  // the project that was not synced, and f belongs to that one alone, so neither may count as
  // sent: true, undefined, undefined.
  expect([records.isHeld('equipment', 'e', 'cloud'), ...known]).toEqual([true, undefined, undefined]);
});

it('says once that the device takes no records, and stores them as soon as it does', async () => {
  const { store, globals, restoring, told } = startApp(await usedApp());
  await restoring.collectDBAndSetRoot();
  // Faked only after the start, which thus runs on real timers. From here on a waiting new attempt
  // to store runs when the test says so.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    store.full.add('records/');
    globals.projects['p'].name = 'new name';
    await globals.storeProjectStructure();
    await globals.storeProjectStructure();
    // Two attempts have failed by now, but the user hears of it once.
    expect(told).toHaveLength(1);
    store.full.clear();
    // Nobody asks for storing again after room was made, so the new name can get into the store
    // only through a timer that was already waiting.
    await vi.runOnlyPendingTimersAsync();
  } finally {
    // In finally, so that a failed expectation doesn't leave fake timers to the tests that follow.
    vi.useRealTimers();
  }
  await eventually(async () => expect(await store.get('project_list')).toMatchObject({ p: { name: 'new name' } }));
});

// Cutting 12 characters ends the text inside the second project's siteKey, so only the first
// project is whole. Taking the closing quote from First lets that string run on into the next
// field, so only the second can be saved.
it.each([
  { fault: 'ends too early', damage: (text: string) => text.slice(0, -12), kept: 'Aa1Bb2Cc3Dd4Ee' },
  { fault: 'has a hole', damage: (text: string) => text.replace('First"', 'Fir'), kept: 'Ff5Gg6Hh7Ii8Jj' },
])('saves the whole projects of a list that $fault', async ({ damage, kept }) => {
  const texts = new Map([['data_restructured', 'true']]);
  // The lone brace within a string and the escaped quotes around it would mislead a search that
  // merely counts braces, while the nested info object has braces that do count.
  const job = (name: string) => ({ name, notes: 'A "{" in quotes', tests: [{ info: {} }], siteKey: 's' });
  const text = damage(JSON.stringify({ Aa1Bb2Cc3Dd4Ee: job('First'), Ff5Gg6Hh7Ii8Jj: job('Second') }));
  texts.set('project_list', text);
  const { globals, restoring, told } = startApp(texts);
  await restoring.collectDBAndSetRoot();
  expect(Object.keys(globals.projects)).toEqual([kept, 'staging']);
  expect(globals.projects[kept].tests).toHaveLength(1);
  expect(told).toHaveLength(1);
  // The damaged text is put aside as a JSON string, encoded once more, so nothing of it is lost.
  // The spare key is known here only by its beginning.
  expect([...texts].find(([key]) => key.startsWith('project_list_unreadable'))?.[1]).toBe(JSON.stringify(text));
});

describe('sites that cannot be read', () => {
  it('are kept under a spare key, and the user is told once', async () => {
    const texts = await usedApp();
    // This parses as JSON but yields a plain string instead of sites, so the fault shows only
    // after parsing.
    texts.set('site_list_secure', '"damaged"');
    const first = startApp(texts);
    await first.restoring.collectDBAndSetRoot();
    await first.globals.storeProjectStructure();
    expect(first.told).toHaveLength(1);
    expect([...texts].find(([key]) => key.startsWith('site_list_secure_unreadable'))?.[1]).toBe('"damaged"');

    // The first run has already put the damaged value aside and said so; a message at each start
    // would be wrong.
    const second = startApp(texts);
    await second.restoring.collectDBAndSetRoot();
    expect(second.told).toHaveLength(0);
  });

  it.each([
    { kept: 'the records', beginning: 'records/' },
    { kept: 'an older list', beginning: 'site_list_secure' },
  ])('are not written over when the store itself failed to read $kept', async ({ beginning }) => {
    const texts = await usedApp();
    texts.set('site_list_secure', '"older"');
    // Taken before the start, to be compared with the texts after it. Further entries may be
    // added, but these must keep their exact texts.
    const before = [...texts].filter(([key]) => key.startsWith(beginning));
    const { store, globals, restoring, told } = startApp(texts);
    // A failed read says nothing about what is stored, which may be whole. So even an edit
    // followed by a request to store must not write over it.
    store.failing.add(beginning);
    await restoring.collectDBAndSetRoot();
    globals.sites['s'] = { site_name: 'new name' };
    await globals.storeProjectStructure();
    expect([...texts]).toEqual(expect.arrayContaining(before));
    expect(told).toHaveLength(1);
  });
});

describe('records of the older layout', () => {
  // Here the equipment points to its project and site, and temp is the key in all three lists. No
  // equipment points to bare, and e3 points to records that don't exist. Each call makes new
  // objects, because the kill test adds to them.
  const older = (): Stored => ({
    project_list: { temp: { tests: [{}] }, t24: { name: 'x' }, bare: { name: 'lost its system' } },
    site_list: {
      temp: { location: { address: '7 Mill Street', address2: 'Unit 2' } },
      rnc: {
        location: { address: '9 Elm' },
        title24: { project_information: { project_type: 'rnc', job_number: '55' } },
      },
    },
    equipment_list: {
      temp: {
        projectKey: 'temp',
        siteKey: 'temp',
        active_refrigerant: 'R22',
        active_airflow_nominal: '350',
        latitude: 42,
        longitude: -71,
      },
      e2: { projectKey: 't24', siteKey: 'rnc', refrigerant: { name: 'R32' } },
      e3: { projectKey: 'gone', siteKey: 'gone' },
    },
    project_active: 'temp',
  });

  // What was under temp gets new keys, so its project is found by the name made from the two
  // address lines, and its site and equipment through the keys it now holds.
  function expectMoved({ globals }: ReturnType<typeof startApp>) {
    const moved = Object.values(globals.projects).find((project) => project.name === '7 Mill Street Unit 2')!;
    expect(moved).toMatchObject({ specialProjectType: 'efficiency', tests: [{}] });
    expect(globals.equipment[moved.equipmentKey!]).toMatchObject({
      refrigerant: { name: 'R22' },
      airflow_nominal: '350',
    });
    // The position lay with the equipment and now belongs to the site.
    expect(globals.sites[moved.siteKey!]).toMatchObject({ site_name: 'Site 1', latitude: 42, longitude: -71 });
    // The old name x gives way to the address of the site. The title24 data moves from the site to
    // the project, and its project type rnc shows in specialProjectType; temp had no such data and
    // became efficiency.
    expect(globals.projects['t24']).toMatchObject({
      name: '9 Elm',
      equipmentKey: 'e2',
      siteKey: 'rnc',
      specialProjectType: 'Title 24 - RNC',
      title24: { project_information: { job_number: '55' } },
    });
    expect(globals.equipment['e2'].refrigerant?.name).toBe('R32');
    for (const map of [globals.projects, globals.sites, globals.equipment])
      expect(Object.keys(map)).not.toContain('temp');
    // No equipment named this project, so the move leaves it out.
    expect(globals.projects['bare']).toBeUndefined();
  }

  it('are moved once, backed up, and no longer lie in the clear', async () => {
    const app = startApp(storedTexts(older()));
    await app.restoring.collectDBAndSetRoot();
    expectMoved(app);
    // The stored active project was temp, yet a start with a user that moves the records ends on
    // staging. The next test covers the login page, where the project stays active under its new
    // key.
    expect(app.globals.activeProject).toBe('staging');
    await eventually(() => expect(read(app.texts, 'data_restructured')).toBe(true));
    expect(app.texts.has('site_list')).toBe(false);
    // The backup of the sites must not show the street in readable form, while that of the
    // projects is plain JSON.
    expect(app.texts.get('May2018Sites')).not.toContain('Mill');
    expect(read(app.texts, 'May2018Projects')).toHaveProperty('temp');

    const again = startApp(app.texts);
    await again.restoring.collectDBAndSetRoot();
    expectMoved(again);
  });

  it('follow their new keys when they were active on the way to the login page', async () => {
    const app = startApp(storedTexts(older()));
    await app.restoring.collectDBWithoutSetRoot();
    expectMoved(app);
    expect(app.globals.projects[app.globals.activeProject!].name).toBe('7 Mill Street Unit 2');
  });

  it('stay as they are when one of them cannot be moved', async () => {
    // Throws on the first call only, which breaks the move off partway.
    vi.spyOn(Migration.prototype, 'removeDeletedProjects').mockImplementationOnce(() => {
      throw new Error('A damaged record');
    });
    const { globals, restoring, texts, opened } = startApp(storedTexts(older()));
    await restoring.collectDBAndSetRoot();
    expect(opened[0]).toBe('TabsPage');
    expect(globals.recordsReady).toBe(false);
    // The move is all or nothing in memory too: temp is still under its old key and has not been
    // given an equipmentKey. As the mark is also missing, a later start can try again.
    expect(globals.projects['temp'].equipmentKey).toBeUndefined();
    expect(texts.has('data_restructured')).toBe(false);
  });

  it('keep the names that were given while there was no room for the backups', async () => {
    const app = startApp(storedTexts(older()));
    // Only this backup is refused; other keys can still be written, so the new customer below can
    // reach the store although the move has not been completed.
    app.store.full.add('May2018Projects');
    await app.restoring.collectDBAndSetRoot();
    const { globals } = app;
    globals.projects['new'] = { siteKey: 's', equipmentKey: 'e' };
    globals.sites['s'] = { site_name: 'Bakery' };
    globals.equipment['e'] = { name: 'Oven room' };
    await globals.storeProjectStructure();

    // The new store refuses nothing, so the backups fit this time. The move now meets older
    // records next to one that already has its keys and names, and must keep those.
    const next = startApp(app.texts);
    await next.restoring.collectDBAndSetRoot();
    expectMoved(next);
    expect([next.globals.siteOf('new')?.site_name, next.globals.equipmentOf('new')?.name]).toEqual([
      'Bakery',
      'Oven room',
    ]);
  });

  it('are not announced as stored before the move is marked as done', async () => {
    const app = startApp(storedTexts(older()));
    app.store.full.add('data_restructured');
    await app.restoring.collectDBAndSetRoot();
    app.globals.projects['new'] = { name: 'New', siteKey: 'rnc', equipmentKey: 'e2' };
    // True is a promise that a restart finds the records. While the mark of the move cannot be
    // written the answer must be false, and it may become true only after room was made.
    expect(await app.globals.storeProjectStructure()).toBe(false);
    app.store.full.clear();
    expect(await app.globals.storeProjectStructure()).toBe(true);
    const next = startApp(app.texts);
    await next.restoring.collectDBAndSetRoot();
    expectMoved(next);
    expect(next.globals.projects['new'].name).toBe('New');
  });

  it('survive a kill between any two writes, and nothing that was announced is lost', async () => {
    const many = older();
    const list = many['project_list'] as Record<string, Stored>;
    const systems = many['equipment_list'] as Record<string, Stored>;
    // Enough records to spread the move over many writes, which gives more than eight moments at
    // which the app may be killed.
    for (let i = 0; i < 130; i++) {
      list[`p${i}`] = { tests: [{ i }] };
      systems[`unit${i}`] = { projectKey: `p${i}`, siteKey: 'rnc' };
    }
    const app = startApp(storedTexts(many));
    await app.restoring.collectDBAndSetRoot();
    const { globals, store } = app;
    expect(await globals.storeProjectStructure()).toBe(true);
    const moved = store.states.length;
    globals.projects['p7'].notes = 'announced';
    expect(await globals.storeProjectStructure()).toBe(true);
    // The number of states at the time of the promise. If it is 12, the state with index 11 was
    // the last one written before the answer came.
    const announced = store.states.length;
    globals.projects['p7'].notes = 'and later';
    await globals.storeProjectStructure();

    expect(moved).toBeGreaterThan(8);
    for (const [index, state] of store.states.entries()) {
      // Started from a copy, because the run writes into its map and would otherwise change the
      // recorded state.
      const next = startApp(new Map(state));
      await next.restoring.collectDBAndSetRoot();
      expectMoved(next);
      // Long fields such as tests may come after the start itself, so counting them earlier could
      // miss some.
      await next.globals.recordKeeper.records.complete;
      // The 130 added projects and the former temp have a test each; t24 has none.
      expect(Object.values(next.globals.projects).filter(({ tests }) => tests?.length)).toHaveLength(131);
      // Before the promise the note may be missing. From the last state before it onwards there
      // must be one, and the letters an occur in both announced and and later, so either version
      // passes.
      if (index >= announced - 1) expect(next.globals.projects['p7'].notes).toContain('an');
    }
  });
});

// A number as name can be turned into text, so 5 becomes '5'. The word none cannot become a list
// of tests and is taken out, and a null among the tests is dropped while its neighbour stays.
it.each([
  {
    list: 'project_list',
    damaged: { p: { name: 5, tests: 'none', workflow: [] } },
    then: { name: '5', tests: undefined },
  },
  { list: 'project_list', damaged: { p: { tests: [null, { test_id: 't' }] } }, then: { tests: [{ test_id: 't' }] } },
])('puts fields of the wrong kind right or aside: $damaged', async ({ list, damaged, then }) => {
  const { globals, restoring } = startApp(storedTexts({ [list]: damaged, data_restructured: true }));
  await restoring.collectDBAndSetRoot();
  // The round trip through JSON drops fields that are undefined, so a missing list of tests is
  // left to the next check, which accepts no list but nothing that isn't one.
  expect(globals.projects['p']).toMatchObject(JSON.parse(JSON.stringify(then)) as object);
  expect(Array.isArray(globals.projects['p'].tests ?? [])).toBe(true);
  // What could not be used is kept with the record instead of being thrown away.
  expect(globals.projects['p']).toHaveProperty('unreadable');
});

it('has restored all only once the typed readings are back', async () => {
  const { globals, restoring, engine } = startApp();
  const steps: string[] = [];
  const restoreAtStart = async () => {
    // The delay makes the readings come later than the rest, so a restored promise that didn't
    // wait for them would leave steps empty.
    await new Promise((resolve) => setTimeout(resolve, 10));
    steps.push('readings');
  };
  Object.assign(engine, { typedReadings: { restoreAtStart } });
  await restoring.collectDBAndSetRoot();
  await globals.restored;
  expect(steps).toEqual(['readings']);
});

it("goes on with a contractor's furnace", async () => {
  const { globals, restoring, engine } = startApp(storedTexts({ active_mode: 'Brandvik - Upflow Gas Split' }));
  await restoring.collectDBAndSetRoot();
  // The stored mode is a contractor's own name for a furnace; both the globals and the engine must
  // end with the general one.
  expect([globals.mode, engine.mode]).toEqual(['Gas Furnace', 'Gas Furnace']);
});

it('tells the user that a stored list is empty, and replaces a test mode that does not exist', async () => {
  // The key exists and holds the text null, which is not the same as a key that was never written:
  // a list was stored here, and its loss must be told.
  const texts = storedTexts({ project_list: null, data_restructured: true, active_mode: 'Turbo' });
  const { globals, restoring, told } = startApp(texts);
  await restoring.collectDBAndSetRoot();
  expect(told).toHaveLength(1);
  expect(globals.mode).toBe('efficiency');
});
