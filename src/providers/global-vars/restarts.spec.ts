import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../platform/storage/memory-store';
import type { Dialogs } from '../dialogs/dialogs';
import type { Navigation } from '../navigation/navigation';
import { globalVarsForTests } from './for-tests';
import type { EquipmentRecord, Photo, PhotoSection, ProjectRecord, SiteRecord, StoredTest } from './records';
import { Restoring } from './restoring';
import { SettingsProvider } from './settings-provider';
import type { RecordMaps } from './storing/stored-records';

/** The records, and which of them are in use. */
interface World extends RecordMaps {
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
}

type Roll = (sides: number) => number;

/** Always the same row of numbers from 0 up to the given one. */
function dice(seed: number): Roll {
  let state = seed;
  return (sides) => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return Math.floor((((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32) * sides);
  };
}

/** Keeps what lay in it after each write: the app may be gone at any of these moments. */
class RememberingStore extends MemoryStore {
  moments: Map<string, string>[] = [];
  override async change(values: ReadonlyMap<string, unknown>): Promise<void> {
    await super.change(values);
    this.moments.push(new Map(this.texts));
  }
}

/** One start of the app over what earlier runs have left, with or without a user. */
async function start(texts: Map<string, string>, signedIn = true) {
  // A run that was ended writes nothing any more.
  const store = new RememberingStore(new Map(texts));
  const { globals } = globalVarsForTests({ store });
  const told: string[] = [];
  const restoring = new Restoring({
    globals,
    store,
    theme: new SettingsProvider(),
    dialogs: { tell: async (_title: string, text: string) => void told.push(text) } as unknown as Dialogs,
    navigation: { setAppRoot: async () => undefined, modal: async () => undefined } as unknown as Navigation,
  });
  await (signedIn ? restoring.collectDBAndSetRoot() : restoring.collectDBWithoutSetRoot());
  expect(told).toEqual([]);
  return { globals, restoring, store, texts: store.texts, records: globals.recordKeeper.records };
}
type App = Awaited<ReturnType<typeof start>>;

/** Its records with all their long fields. */
const complete = ({ globals, records }: App) => records.complete.then(() => globals);

const test = (step: number, length: number): StoredTest => ({ test_id: `t${step}`, type: 'x'.repeat(length) });
const photos = (step: number, length: number): Record<string, PhotoSection> => ({
  equipment: {
    name: 'Equipment Photos',
    hasNotes: true,
    notes: `${step}`,
    photos: [{ file_name: `f${step}`, base64: 'b'.repeat(length) } as Photo],
  },
});

/** What may be done while the long fields of the last run are still being read. */
const EARLY_EDITS: ((world: World, key: string, step: number, roll: Roll) => unknown)[] = [
  ({ projects }, key, step) => (projects[key].name = `renamed ${step}`),
  ({ projects }, key, step, roll) => (projects[key].tests ??= []).push(test(step, roll(40_000))),
  (world, key, step, roll) => {
    const { projects, sites, equipment } = world;
    projects[`p${step}`] = {
      name: `Project ${step}`,
      tests: [],
      notes: 'y'.repeat(roll(12_000)),
      siteKey: `s${step}`,
      equipmentKey: roll(3) ? `e${step}` : projects[key].equipmentKey,
      specialProjectType: roll(2) ? 'VUZO IEMF' : 'efficiency',
    };
    sites[`s${step}`] = { site_name: `Site ${step}`, customer: { name: `Owner ${step}`, email: '', phone: '' } };
    equipment[`e${step}`] = { name: `System ${step}`, targets: { approach: step } } as EquipmentRecord;
    if (roll(3)) return;
    world.activeProject = `p${step}`;
    world.activeSite = `s${step}`;
    world.activeEquipment = `e${step}`;
  },
  ({ projects, sites }, key, step) => (sites[projects[key].siteKey!] = { site_name: `moved out ${step}` }),
  ({ projects, equipment }, key, step) => (equipment[projects[key].equipmentKey!] = { name: `replaced ${step}` }),
  // Replaces a record that may not have been read yet.
  ({ projects }, key, step) => (projects[key] = { name: `Another ${step}`, tests: [test(step, 9000)] }),
];

/** Anything else that a page may do. Each leaves something that no record had before. */
const EDITS: typeof EARLY_EDITS = [
  ...EARLY_EDITS,
  ({ projects }, key, step, roll) => {
    projects[key].tests?.splice(roll(projects[key].tests.length), 1);
    projects[key].notes = `removed ${step}`;
  },
  ({ projects }, key, step, roll) => (projects[key].tests ??= []).unshift(test(step, roll(20_000))),
  // Years of tests, which take more than one row.
  ({ projects }, key, step) =>
    (projects[key].tests ??= []).push(...Array.from({ length: 5 }, (_, n) => test(step + n / 10, 30_000))),
  ({ projects }, key, step) => {
    const { tests } = projects[key];
    if (tests?.length) tests[tests.length >> 1].test_name = `renamed ${step}`;
  },
  ({ projects }, key, step) => {
    delete projects[key].tests;
    projects[key].notes = `emptied ${step}`;
  },
  ({ projects }, key, step) => (projects[`copy${step}`] = { ...projects[key], name: `Copy ${step}` }),
  ({ projects }, key) => (projects[key] = structuredClone(projects[key])),
  ({ projects }, key) => (projects[key].tests = projects[key].tests?.map((one) => ({ ...one }))),
  ({ projects, equipment }, key, step, roll) =>
    ((equipment[projects[key].equipmentKey!] ??= {}).photos = photos(step, roll(30_000))),
  (world, key, step) => {
    if (key !== world.activeProject) world.projects[`moved${step}`] = world.projects[key];
    if (key !== world.activeProject) delete world.projects[key];
  },
  (world, key) => {
    const { siteKey = '', equipmentKey = '' } = world.projects[key];
    if (key === world.activeProject) return;
    delete world.projects[key];
    delete world.sites[siteKey];
    delete world.equipment[equipmentKey];
  },
  // A season's notes: records that lay together no longer fit into one row.
  ({ projects }, _key, step) => {
    for (const project of Object.values(projects).slice(-30)) project.notes = `${step}`.padEnd(5000, '.');
  },
  ({ projects }, key, step) => (projects[key].title24 = { odd: [step, undefined, NaN], none: undefined } as object),
  // What the cloud answers is nobody's work.
  ({ projects }, key, step) => (projects[key]['cloud_id'] = step),
];

/** The key of a project: mostly one of the few that are worked on. */
const pick = ({ projects }: World, roll: Roll): string => {
  const keys = Object.keys(projects).filter((key) => key !== 'staging');
  return keys[roll(roll(2) ? 3 : keys.length)];
};

const textOf = ({ projects, sites, equipment, activeProject, activeSite, activeEquipment }: World): string =>
  JSON.stringify([projects, sites, equipment, activeProject, activeSite, activeEquipment]);

const recordsOf = ({ projects, sites, equipment }: World, key: string) => {
  const { siteKey = '', equipmentKey = '' } = projects[key] ?? {};
  return [
    ['projects', key, projects[key]],
    ['sites', siteKey, sites[siteKey]],
    ['equipment', equipmentKey, equipment[equipmentKey]],
  ] as const;
};
const HOLDERS = ['cloud', 'office'] as const;

/** Ordinary objects to which the same is done as to the app's records. */
class Twin implements World {
  projects: Record<string, ProjectRecord> = {};
  sites: Record<string, SiteRecord> = {};
  equipment: Record<string, EquipmentRecord> = {};
  activeProject?: string;
  activeSite?: string;
  activeEquipment?: string;
  /** What others have, by holder, map and key. */
  sent: Record<string, string> = {};

  static of(text: string, sent: Record<string, string>): Twin {
    const [projects, sites, equipment, activeProject, activeSite, activeEquipment] = JSON.parse(text);
    const fields = { projects, sites, equipment, sent: { ...sent } };
    return Object.assign(new Twin(), fields, {
      activeProject: activeProject ?? undefined,
      activeSite: activeSite ?? undefined,
      activeEquipment: activeEquipment ?? undefined,
    });
  }

  /** A record as others know it: what the cloud answers is nobody's work. */
  contentOf(record: object | undefined): string {
    return JSON.stringify(record, (field, value: unknown) => (field === 'cloud_id' ? undefined : value));
  }

  isSynced(key: string): boolean {
    const holders = this.projects[key].specialProjectType === 'VUZO IEMF' ? HOLDERS : (['cloud'] as const);
    return recordsOf(this, key).every(([map, name, record]) =>
      holders.every((holder) => record && this.sent[`${holder} ${map} ${name}`] === this.contentOf(record)),
    );
  }
}

const syncedIn = (world: World & { isSynced(key: string): boolean }): string =>
  Object.keys(world.projects)
    .filter((key) => world.isSynced(key))
    .join();

/** The phone sends a project with its site and system; sometimes somebody goes on working meanwhile. */
function send({ globals, records }: App, twin: Twin, key: string, toOffice: boolean, meanwhile: () => void): void {
  const versions = recordsOf(twin, key).map(([map, name, record]) => ({
    map,
    name,
    version: records.versionOf(globals, map, name),
    content: record && twin.contentOf(record),
  }));
  meanwhile();
  for (const { map, name, version, content } of versions)
    for (const holder of toOffice ? HOLDERS : (['cloud'] as const)) {
      records.hold(map, name, holder, version);
      if (content) twin.sent[`${holder} ${map} ${name}`] = content;
    }
}

beforeEach(() => {
  // Nothing that belongs to a run that has ended may come later.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const NOTHING_OLDER = new Map([['data_restructured', 'true']]);

it.each([1, 2, 3, 4, 5])('whatever is done to the records, a restart finds all of it (%i)', async (seed) => {
  const roll = dice(seed);
  const bytes = dice(seed + 100);
  vi.spyOn(crypto, 'getRandomValues').mockImplementation((array) => {
    if (array instanceof Uint8Array) for (let at = 0; at < array.length; at++) array[at] = bytes(256);
    return array;
  });
  // Storing stops now and then to let the screen have its turn.
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += bytes(8)));

  let app = await start(NOTHING_OLDER);
  let twin = Twin.of(textOf(app.globals), {});
  /** What may lie in the store: the last that was surely written, and all that was to be written since. */
  let stored: { text: string; sent: Record<string, string> }[] = [];
  const edit = (edits: typeof EDITS, step: number) => {
    const [which, choices] = [roll(edits.length), roll(1e6)];
    for (const world of [app.globals, twin]) {
      const own = dice(choices);
      edits[which](world, pick(world, own), step, own);
    }
  };
  const store = async (isAwaited: boolean) => {
    const [state, states] = [{ text: textOf(twin), sent: { ...twin.sent } }, stored];
    states.push(state);
    const written = app.globals.storeProjectStructure().then((isDone) => {
      expect(isDone).toBe(true);
      states.splice(0, states.indexOf(state));
    });
    if (isAwaited) await written;
  };
  const check = () => {
    expect(textOf(app.globals) === textOf(twin)).toBe(true);
    expect(syncedIn(app.globals)).toBe(syncedIn(twin));
  };

  // A season of small records.
  for (const world of [app.globals, twin]) {
    for (let n = 0; n < 150; n++) {
      world.projects[`a${n}`] = { name: `Job ${n}`, notes: 'z'.repeat(700), siteKey: `a${n}`, equipmentKey: `a${n}` };
      world.sites[`a${n}`] = { site_name: `House ${n}` };
      world.equipment[`a${n}`] = { name: `Unit ${n}` };
    }
    world.activeProject = 'a0';
  }
  await store(true);

  for (let step = 0; step < 80; step++) {
    edit(EDITS, step);
    if (!roll(4)) send(app, twin, pick(twin, roll), !roll(2), () => !roll(3) && edit(EDITS, 1000 + step));
    if (!roll(2)) await store(!roll(2));
    if (roll(8)) continue;

    // The app may be gone before, between or after the writes that are still to come.
    app.store.moments = [new Map(app.texts)];
    const possible = [...stored];
    const last = store(true);
    possible.push(stored.at(-1)!);
    await last;
    const { moments } = app.store;
    const end = roll(2) ? moments.length - 1 : roll(moments.length);
    if (end === moments.length - 1) possible.splice(0, possible.length - 1);
    app = await start(moments[end], !roll(3));
    const earlyEdits = roll(4);
    // Early edits don't wait for the long fields.
    const found = await complete(earlyEdits ? await start(app.texts) : app);
    const [text, synced] = [textOf(found), syncedIn(found)];
    const state = possible.find((one) => one.text === text && syncedIn(Twin.of(text, one.sent)) === synced);
    expect(state).toBeDefined();
    stored = [state!];
    // Records that shared a list no longer do.
    twin = Twin.of(state!.text, state!.sent);
    for (let early = 0; early < earlyEdits; early++) edit(EARLY_EDITS, 2000 + 10 * step + early);
    await complete(app);
    await store(true);
    check();
    // Older readers ask for whole lists.
    if (!roll(4)) expect(JSON.stringify(await app.store.get('project_list'))).toBe(JSON.stringify(twin.projects));
  }

  // Nothing is left of what was replaced or deleted on the way.
  Object.assign(app.globals, { projects: {}, sites: {}, equipment: {} });
  expect(await app.globals.storeProjectStructure()).toBe(true);
  expect([...app.texts.keys()].filter((key) => key.startsWith('record'))).toEqual([]);
  expect(await app.store.get('project_list')).toBeNull();
});
