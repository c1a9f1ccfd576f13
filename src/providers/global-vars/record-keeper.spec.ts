/*
 * Checks that records written in one run of the app come back whole in a later one, and that
 * failures in between lose nothing. A run is simulated by building fresh globals over a map of
 * texts; handing the same map to the next run plays a restart. Reading comes first, then writes
 * are released, then tests edit the records in memory and ask for a store. What they compare is
 * the next run's records, the keys that reached the table, or the answers of the store to the
 * older map names.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { breathe } from '../../platform/breathe';
import { MemoryStore, MemoryTable } from '../../platform/storage/memory-store';
import { QueuedStore } from '../../platform/storage/queued-store';
import { globalVarsForTests } from './for-tests';
import type { Photo, PhotoSection, ProjectRecord } from './records';

// The clock that jumps by 100 ms at each look and the muted console would otherwise leak into
// later tests.
afterEach(() => vi.restoreAllMocks());

/** Counts what is written, and may refuse it. */
class CountingTable extends MemoryTable {
  /**
   * Keys in the order of their writing. Deletions count too, since a key with a null text is
   * pushed like the others.
   */
  written: string[] = [];
  full = false;
  /**
   * Refuses before it notes or writes anything, so a refused change leaves both `written` and the
   * texts as they were.
   */
  override async change(texts: ReadonlyMap<string, string | null>): Promise<void> {
    if (this.full) throw new Error('No space left');
    this.written.push(...texts.keys());
    await super.change(texts);
  }
}

/** One run of the app over what earlier runs have left. */
async function run(texts = new Map<string, string>()) {
  const table = new CountingTable(texts);
  const store = new QueuedStore(async () => table);
  const { globals, paused } = globalVarsForTests({ store });
  // Reading gives back the records but not yet their long fields. Tests that need tests or photos
  // to be there also wait for `records.complete`; those about early edits deliberately don't.
  await globals.recordKeeper.read();
  // Until this call a store merely waits for the end of restoring, so a test that awaited one
  // would hang.
  globals.recordKeeper.release();
  return { texts, table, store, globals, paused };
}

const test = (id: number, length = 9000) => ({ test_id: `t${id}`, testInfo: { notes: 'x'.repeat(length), id } });
/**
 * Four of these hold 60,000 characters of notes, the number against which the cost of a small edit
 * is measured below.
 */
const longTests = (count: number) => Array.from({ length: count }, (_, id) => test(id, 15_000));

it('remembers over restarts who has a record as it is', async () => {
  const first = await run();
  Object.assign(first.globals.projects, { a: { name: 'Attic', tests: longTests(2) }, b: { name: 'Cellar' } });
  await first.globals.storeProjectStructure();
  const { records } = first.globals.recordKeeper;
  for (const key of ['a', 'b'])
    records.hold('projects', key, 'cloud', records.versionOf(first.globals, 'projects', key));
  // The cloud was told of "Cellar", and "Basement" is what gets stored. After the restart b must
  // therefore count as changed, while a is still held.
  first.globals.projects['b'].name = 'Basement';
  await first.globals.storeProjectStructure();

  const { globals } = await run(first.texts);
  await globals.recordKeeper.records.complete;
  const isHeld = (key: string) => globals.recordKeeper.records.isHeld('projects', key, 'cloud');
  expect([isHeld('a'), isHeld('b'), isHeld('c')]).toEqual([true, false, false]);
  // What a page completes when it opens, and what the cloud answers, is no change.
  Object.assign(globals.projects['a'], { notes: '', title24: {}, submitted: true, test_in_snapshot_taken: false });
  Object.assign(globals.projects['a'], { cloud_id: 7, record_key: 'k', company_id: 3, synced_at: 5, completed: true });
  Object.assign(globals.projects['a'], { photos_sent: ['f'], mapImg: 'map', maxTestLength: 2, photo_count: 4 });
  await globals.storeProjectStructure();
  expect(isHeld('a')).toBe(true);
  // A form may try something, and take it back.
  for (const name of ['Loft', 'Attic']) {
    // Held follows from the content: "Loft" ends it, and going back to "Attic" brings it back
    // without anything being sent again.
    globals.projects['a'].name = name;
    await globals.storeProjectStructure();
    expect(isHeld('a')).toBe(name === 'Attic');
  }
  // Not if the other name has been sent meanwhile.
  globals.projects['a'].name = 'Loft';
  // The result is dropped on purpose: asking for the version is what counts as sending "Loft".
  // From then on a return to "Attic" differs from what was sent last, so the record isn't held.
  globals.recordKeeper.records.versionOf(globals, 'projects', 'a');
  globals.projects['a'].name = 'Attic';
  await globals.storeProjectStructure();
  expect(isHeld('a')).toBe(false);

  const { records: now } = globals.recordKeeper;
  now.hold('projects', 'a', 'cloud', now.versionOf(globals, 'projects', 'a'));
  expect(isHeld('a')).toBe(true);
  // An edit deep inside a long field, with no assignment to the record itself, must end the hold
  // as well.
  globals.projects['a'].tests![0].test_name = 'After';
  await globals.storeProjectStructure();
  expect(isHeld('a')).toBe(false);
});

it('remembers over restarts what the cloud has of a record that has been changed since', async () => {
  const earlier = await run();
  Object.assign(earlier.globals, {
    sites: { s: { site_name: 'Mill' }, t: { site_name: 'Oak' } },
    equipment: { e: { name: 'Roof', ah_serial: '1' }, f: { name: 'Attic' } },
  });
  const { records: sent } = earlier.globals.recordKeeper;
  sent.hold('sites', 's', 'cloud', sent.versionOf(earlier.globals, 'sites', 's'));
  sent.hold('equipment', 'e', 'cloud', sent.versionOf(earlier.globals, 'equipment', 'e'));
  await earlier.globals.storeProjectStructure();
  const { globals, texts } = await run(earlier.texts);
  // The change is made one restart after the sending, and looked at after yet another. What the
  // cloud has must thus be carried along by a run that itself sent nothing.
  globals.equipment['e'].ah_serial = '2';
  await globals.storeProjectStructure();
  const { globals: next } = await run(texts);
  const { records } = next.recordKeeper;
  const known = (['s', 't'] as const).map((key) => records.isHeld('sites', key, 'cloud'));
  expect([...known, records.inCloud(next, 'equipment', 'f')]).toEqual([true, false, undefined]);
  // Each field stands as its JSON text, hence the inner quotes. The serial is still "1", as it was
  // sent, although "2" has been stored since.
  expect(records.inCloud(next, 'equipment', 'e')).toEqual({ name: '"Roof"', ah_serial: '"1"' });
});

it('finds the projects that name a system, alone or in a list, among those that nobody has read yet', async () => {
  const first = await run();
  const projects: Record<string, ProjectRecord> = {
    a: { equipmentKey: 'roof', earlier_systems: ['attic', 'cellar'] },
    b: { equipmentKey: 'attic', name: 'cellar' },
    c: { equipmentKey: 'cellar', earlier_systems: [] },
  };
  Object.assign(first.globals.projects, structuredClone(projects));
  await first.globals.storeProjectStructure();
  const { globals } = await run(first.texts);
  const { records } = globals.recordKeeper;
  // A project is found when at least one of the given fields is the key or lists it. That b is
  // named "cellar" must not matter, as `name` isn't among the fields asked for.
  const found = (...fields: string[]) => records.find(globals, 'projects', fields, 'cellar');
  expect([found('equipmentKey'), found('earlier_systems'), found('equipmentKey', 'earlier_systems')]).toEqual([
    ['c'],
    ['a'],
    ['a', 'c'],
  ]);
  // Nothing is stored after this push, so the search has to see edits in memory and not just the
  // stored rows.
  globals.projects['c'].earlier_systems!.push('cellar');
  expect(found('earlier_systems')).toEqual(['a', 'c']);
});

describe('records that were read back', () => {
  const PROJECTS = 150;
  async function stored() {
    const first = await run();
    for (let i = 0; i < PROJECTS; i++)
      first.globals.projects[`p${i}`] = { name: `Project ${i}`, notes: 'z'.repeat(900), tests: longTests(4) };
    await first.globals.storeProjectStructure();
    const next = await run(first.texts);
    await next.globals.recordKeeper.records.complete;
    return next;
  }

  it('are ordinary ones to whoever reads, copies or replaces them', async () => {
    const { globals } = await stored();
    const expected = { name: 'Project 7', notes: 'z'.repeat(900), tests: longTests(4) };
    const { p1, p2, p3, p4, p5, p6, p7 } = globals.projects;
    // Both reads of `tests` must give the same objects; if each read built new ones, this edit
    // would vanish.
    p7.tests![0]['test_name'] = 'kept';
    expect(p7.tests![0]['test_name']).toBe('kept');
    const copies = [
      { ...p1 },
      Object.assign({}, p2),
      structuredClone(p3),
      JSON.parse(JSON.stringify(p4)) as ProjectRecord,
      Object.fromEntries(Object.entries(p5)),
    ];
    for (const copy of copies) {
      expect(copy).toEqual({ ...expected, name: copy['name'] });
      // A copy must carry the tests as a plain value, not as an accessor that still depends on the
      // record it was taken from.
      expect(Object.getOwnPropertyDescriptor(copy, 'tests')).toHaveProperty('value');
    }
    p6.tests = [];
    expect(p6.tests).toEqual([]);
    expect(Object.keys(globals.projects).slice(0, 3)).toEqual(['p0', 'p1', 'p2']);
  });

  it('cost nothing while nobody changes them, and little when somebody does', async () => {
    const { globals, table, texts } = await stored();
    await globals.storeProjectStructure();
    // What the first store after a start writes is left out of the count.
    table.written = [];
    // Looks at the tests of all 150 projects, since reading a long field must not pass for a
    // change.
    expect(Object.values(globals.projects).filter(({ tests }) => tests?.length === 4)).toHaveLength(PROJECTS);
    await globals.storeProjectStructure();
    expect(table.written).toEqual([]);

    globals.projects['p40'].tests!.push(test(9));
    await globals.storeProjectStructure();
    const length = table.written.reduce((sum, key) => sum + (texts.get(key)?.length ?? 0), 0);
    // Writing the project's four old tests again would alone take 4 × 15,000 = 60,000 characters,
    // so this bound holds only if unchanged tests stay unwritten. Deleted keys count as 0.
    expect(length).toBeLessThan(60_000);
  });

  it('may be edited before their tests have arrived', async () => {
    const { texts } = await stored();
    const { globals } = await run(texts);
    // Nobody has waited for the long fields here. The new test must end up behind the four stored
    // ones, not replace them.
    globals.projects['p5'].tests!.push(test(9));
    expect(await globals.storeProjectStructure()).toBe(true);
    const next = await run(texts);
    await next.globals.recordKeeper.records.complete;
    expect(next.globals.projects['p5'].tests).toEqual([...longTests(4), test(9)]);
  });

  it('keep their photos when another one is taken before those have arrived', async () => {
    const first = await run();
    const photo = (file_name: string) => ({
      tag: 'equipment',
      section: 'equipment',
      file_name,
      base64: 'x'.repeat(9000),
    });
    const section = { name: 'Equipment Photos', hasNotes: true, notes: 'wet', photos: [photo('old')] } as PhotoSection;
    first.globals.equipment['e'] = { photos: { equipment: section, roof: section } };
    await first.globals.storeProjectStructure();

    const { globals } = await run(first.texts);
    globals.projects['p'] = { equipmentKey: 'e' };
    // The photos are still on their way, so the system may seem to have no such section. The empty
    // one made here must not replace the stored one; its notes "wet" and the old photo would show
    // that.
    globals.initializeEquipmentPhotos('p');
    globals.equipment['e'].photos!['equipment'].photos.push(photo('new') as Photo);
    await globals.storeProjectStructure();
    const next = await run(first.texts);
    await next.globals.recordKeeper.records.complete;
    const both = { ...section, photos: [photo('old'), photo('new')] };
    expect(next.globals.equipment['e'].photos).toEqual({ equipment: both, roof: section });
  });

  it('survive damage to any of their rows, which is kept aside', async () => {
    const { texts } = await stored();
    const rows = [...texts.keys()].filter((key) => key.startsWith('record'));
    const damages = [
      (text: string) => text.slice(0, text.length * 0.7),
      (text: string) => text.replace(/(?<=^.{3000}).{50}/, ''),
      () => 'null',
      () => '{"keys":5}',
      () => '',
    ];
    for (const [index, damage] of damages.entries())
      for (const prefix of ['records/', 'record_parts/']) {
        // Each damage starts from a fresh copy, so that one row is broken at a time.
        const damaged = new Map(texts);
        const found = rows.filter((key) => key.startsWith(prefix));
        const row = found[index % found.length];
        const text = damage(texts.get(row)!);
        damaged.set(row, text);
        const { globals } = await run(damaged);
        const told = vi.fn();
        // The subject doesn't repeat what it has told, so this must come before the wait for the
        // long fields, during which damaged parts are found.
        globals.recordKeeper.damaged.subscribe(told);
        await globals.recordKeeper.records.complete;
        const projects = Object.values(globals.projects);
        const whole = projects.filter(({ tests }) => tests?.length === 4 && tests.every((one) => one['testInfo']));
        expect(whole.length).toBeGreaterThan(PROJECTS / 3);
        // Short rows have no such middle, and are whole.
        expect(told.mock.calls.length > 0).toBe(prefix === 'record_parts/' && text !== texts.get(row));
        expect(await globals.storeProjectStructure()).toBe(true);
        // The name of the damaged row may be part of a longer key. Its text may lie there as it
        // was or as a JSON string.
        const kept = [...damaged].filter(([key]) => key.includes(row)).map(([, value]) => value);
        if (text !== 'null') expect([text, JSON.stringify(text)]).toContain(kept[0]);
      }
  });
});

describe('a store that takes more than one slice of time', () => {
  async function slowApp() {
    const app = await run();
    let now = 0;
    // Each look at the clock finds 100 ms gone, more than a slice of 10, so a store pauses after
    // each step. Set after the start, which runs by the real clock.
    vi.spyOn(performance, 'now').mockImplementation(() => (now += 100));
    app.globals.projects = { a: { tests: [{ test_id: '1' }] }, b: { tests: [] }, c: {} };
    return app;
  }

  it('lets others work meanwhile, and never writes half of what they changed', async () => {
    const { globals, store, table } = await slowApp();
    const first = globals.storeProjectStructure();
    await breathe();
    expect(table.written).toEqual([]);
    // A test moves from a to b while the first store is pausing. A pass that went on would mix
    // both moments, and the test could be stored twice or not at all. The second call makes the
    // first give up and share its result.
    globals.projects['b'].tests = globals.projects['a'].tests;
    globals.projects['a'].tests = [];
    await Promise.all([first, globals.storeProjectStructure()]);
    expect(await store.get('project_list')).toEqual({ a: { tests: [] }, b: { tests: [{ test_id: '1' }] }, c: {} });
  });

  it('is done at once when the app is paused', async () => {
    const { globals, paused, store } = await slowApp();
    // The store that this sets off takes the records without a pause, before `next` returns. The
    // edits below therefore come too late for it.
    paused.next();
    globals.projects['c'].name = 'typed too late';
    globals.projects = {};
    expect(await store.get('project_list')).toEqual({ a: { tests: [{ test_id: '1' }] }, b: { tests: [] }, c: {} });
  });
});

describe('a full device', () => {
  it('is announced once, and gets all records as they are at one moment as soon as it has room', async () => {
    const { globals, store, table } = await run();
    const log = vi.spyOn(console, 'warn').mockReturnValue();
    const refused = vi.fn();
    globals.recordKeeper.writer.refused.subscribe(refused);
    // Just these two are faked, so that the next attempt comes when the test asks for it while
    // promises go on as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
      table.full = true;
      globals.storeUnitSettings();
      globals.sites = { a: { site_name: 'Mill Street' } };
      expect(await globals.storeProjectStructure()).toBe(false);
      const appended = vi.fn();
      // Not awaited, because it settles only once the device has taken the list.
      void globals.keepTrying(() => store.set('list', [1])).then(appended);
      globals.projects = { a: { siteKey: 'a' } };
      expect(await globals.storeProjectStructure()).toBe(false);
      // Several writes have been refused by now, yet the user is to hear of it once.
      expect(refused).toHaveBeenCalledOnce();
      expect(log.mock.lastCall?.join(' ')).toContain('No space left');
      expect(appended).not.toHaveBeenCalled();

      table.full = false;
      await vi.runOnlyPendingTimersAsync();
      await vi.waitFor(() => expect(appended).toHaveBeenCalled());
      expect(await store.get('unit_settings')).toEqual(globals.units);
      expect(await store.get('project_list')).toEqual({ a: { siteKey: 'a' } });
      expect(await globals.lookingglass(await store.get('site_list_secure'))).toEqual(globals.sites);
    } finally {
      // Restoring the mocks after each test doesn't bring the real timers back, so this must
      // happen even when an expectation fails.
      vi.useRealTimers();
    }
  });
});

it('keeps the sites from whoever reads the storage', async () => {
  const texts = new Map<string, string>();
  const { globals } = globalVarsForTests({ store: new MemoryStore(texts) });
  globals.recordKeeper.release();
  globals.sites = { a: { site_name: 'Mill Street' } };
  const stored = globals.storeProjectStructure();
  // The edit follows the call but precedes its end, while the sites may still be being enciphered.
  // The next run must find the name as it was at the call.
  globals.sites['a'].site_name = 'half typ';
  await stored;
  expect([...texts.values()].join()).not.toContain('Mill Street');
  const next = await run(texts);
  expect(next.globals.sites).toEqual({ a: { site_name: 'Mill Street' } });
});
