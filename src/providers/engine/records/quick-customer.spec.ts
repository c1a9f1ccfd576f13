/*
 * Plays through a technician's day of quick tests and checks whose name and which photos each
 * test's report shows. The helper quickTests starts an app on the STAGING project and returns
 * small steps: fill in the form, test, wait, photograph. All of them share one hand-moved clock
 * and one store, so a case can jump hours ahead or start the app again with what the last one
 * kept. The steps run keep() after each change, as the end of a visit is noticed there.
 */
import { beforeEach, expect, it } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { GlobalVars } from '../../global-vars/global-vars';
import { equipmentPhotoSection } from '../../global-vars/record-defaults';
import { STAGING, type SiteRecord } from '../../global-vars/records';
import { customerOfTest, photosOfTest, placeOfPhoto } from './quick-customer';
import { engineInProject } from './records.fixture';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/**
 * Read anew at each call of the clock, so raising it moves time for an engine that is already
 * running.
 */
let now: number;
let store: MemoryStore;

beforeEach(() => {
  now = Date.UTC(2026, 6, 7);
  store = new MemoryStore();
});

/** The quick tests of a started app; `before`: the app that ended. */
async function quickTests(before?: { globals: GlobalVars }) {
  const { engine, globals } = engineInProject({}, { store, clock: { now: () => now } });
  // A restart takes over projects and sites, while the typed readings come back through the shared
  // store. The equipment is new, so photos do not outlast a restart here.
  if (before) Object.assign(globals, { projects: before.globals.projects, sites: before.globals.sites });
  globals.activeProject = STAGING;
  globals.setDefaultProject();
  engine.setActiveDisplay();
  // Needed before the first step: keep() stores nothing until the start has read the store.
  await engine.typedReadings.giveBack();
  return {
    engine,
    globals,
    /** The form is filled in and left. */
    enter(site: Partial<SiteRecord>) {
      // Whole fields are replaced and absent ones stay. Whoever follows a customer with an address
      // therefore needs location: {} or an address of his own.
      Object.assign(globals.siteOf()!, site);
      engine.typedReadings.keep();
      engine.saveTemoraryCustomer('', '', '', '', '', '', '', '');
    },
    test() {
      engine.takeSnapshot('A/C System Snapshot', 'Open');
      engine.typedReadings.keep();
    },
    wait(time: number) {
      now += time;
      engine.typedReadings.keep();
    },
    photograph() {
      // The time in the file name counts: photosOfTest reads the digits before .jpg to find the
      // nearest test when the customer does not decide it.
      const photo = { tag: 'unit', section: 'unit', file_name: `staging_unit_${now}.jpg`, aspect_ratio: 1 };
      const sections = ((globals.equipmentOf()!.photos ??= {})['unit'] ??= { ...equipmentPhotoSection() });
      // Undefined while nobody is named; such a photo can be assigned by its time alone.
      sections.photos.push({ ...photo, customer: placeOfPhoto(engine) });
    },
    /** How many photos the report of each test shows. */
    photos: () =>
      globals
        .projectOf(STAGING)
        ?.tests?.map(
          ({ testInfo }) =>
            photosOfTest(globals, globals.equipmentOf()?.photos ?? {}, testInfo!)['unit']?.photos.length,
        ),
    /** Whom the reports of the tests name. */
    names: () =>
      globals.projectOf(STAGING)?.tests?.map(({ testInfo }) => {
        const { customer, location } = customerOfTest(globals, testInfo?.['site'] as string | undefined) ?? {};
        return [customer?.name, location?.address].filter(Boolean).join(', ');
      }),
  };
}

it('each test keeps its customer, who may be completed afterwards', async () => {
  const day = await quickTests();
  day.enter({ customer: { name: 'Smith' } });
  day.test();
  // An address added to the same name changes none of the texts entered before, so isSame still
  // holds and the test's kept customer is completed.
  day.enter({ customer: { name: 'Smith' }, location: { address: '4 Elm' } });
  expect(day.names()).toEqual(['Smith, 4 Elm']);
  day.wait(HOUR);
  day.enter({ customer: { name: 'Jones' }, location: {} });
  expect(day.names()).toEqual(['Smith, 4 Elm']);
  day.test();
  expect(day.names()).toEqual(['Smith, 4 Elm', 'Jones']);
});

it('whoever is named right after the test is its customer; a later one is not', async () => {
  const day = await quickTests();
  day.test();
  // 5 minutes lie within the hour of ON_SITE, so the name still goes to the test just taken.
  day.wait(5 * MINUTE);
  day.enter({ customer: { name: 'Smith' } });
  day.test();
  expect(day.names()).toEqual(['Smith', 'Smith']);
  day.enter({ customer: {} });
  day.test();
  // Two hours are past ON_SITE, so Jones is not taken for the customer of the third test.
  day.wait(2 * HOUR);
  day.enter({ customer: { name: 'Jones' } });
  expect(day.names()).toEqual(['Smith', 'Smith', '']);
});

it.each([
  [0.1, false, 'Smith'],
  [3.9, true, 'Smith'],
  [4.1, false, ''],
  [4.1, true, ''],
])('%s h after the last test, with a restart (%s), the next one is for "%s"', async (hours, restarts, name) => {
  let day = await quickTests();
  day.enter({ customer: { name: 'Smith' }, location: { address: '4 Elm' } });
  // The time since the last test counts, not since the name was entered: with 3.9 hours the next
  // test comes 6.9 hours after the entry and is still for Smith.
  day.wait(3 * HOUR);
  day.test();
  // No keep() here, since a closed app cannot notice that time passes; the next start has to find
  // out.
  if (restarts) now += hours * HOUR;
  else day.wait(hours * HOUR);
  if (restarts) day = await quickTests(day);
  day.test();
  expect(day.names()).toEqual(['Smith, 4 Elm', name && `${name}, 4 Elm`]);
});

it('a site that was chosen from the records stays there as it is', async () => {
  const day = await quickTests();
  day.globals.sites['bakery'] = { customer: { name: 'Bakery', cloud_id: 7 }, location: { city: 'Reno' } };
  // Points the quick tests at a saved site. After five hours they are back on a site without a
  // name, and the bakery's record has kept its cloud_id.
  day.globals.projectOf()!.siteKey = 'bakery';
  day.test();
  day.wait(5 * HOUR);
  expect(day.names()).toEqual(['Bakery']);
  expect(day.globals.siteOf()?.customer?.name).toBe('');
  expect(day.globals.sites['bakery']).toMatchObject({ customer: { name: 'Bakery', cloud_id: 7 } });
});

it('the report of a test shows no photo of another customer', async () => {
  const day = await quickTests();
  day.enter({ customer: { name: 'Smith' } });
  day.test();
  day.photograph();
  day.enter({ customer: { name: 'Smith' }, location: { address: '4 Elm' } });
  day.photograph();
  day.wait(HOUR / 2);
  day.enter({ customer: { name: 'Jones' }, location: {} });
  day.test();
  expect(day.photos()).toEqual([2, 0]);
  day.photograph();
  expect(day.photos()).toEqual([2, 1]);
  // The next one is never named; the first ones are forgotten by then.
  day.wait(5 * HOUR);
  day.test();
  // Has no customer, so the nearest test gets it. The third was taken at this very moment, the
  // others five hours ago or more.
  day.photograph();
  expect(day.photos()).toEqual([2, 1, 1]);
});

const SMITH = { customer: { name: 'Smith', phone: '555' }, location: { address: '4 Elm' } };
const JONES = { customer: { name: 'Jones' }, location: { address: '6 Elm' } };
type Day = Awaited<ReturnType<typeof quickTests>>;

it.each<[string, (day: Day) => void, photos: number[]]>([
  [
    'before he was named, long before the test',
    (day) => {
      day.photograph();
      day.enter(SMITH);
      day.wait(2 * HOUR);
      day.test();
    },
    [1],
  ],
  [
    'long before the test, after which he was named, and the next one soon after',
    (day) => {
      // Nobody is named yet, so time decides: the photo is 2 hours from the first test and 2.5
      // from that of Jones.
      day.photograph();
      day.wait(2 * HOUR);
      day.test();
      day.enter(SMITH);
      day.wait(HOUR / 2);
      day.enter(JONES);
      day.test();
    },
    [1, 0],
  ],
  ...[
    { ...SMITH, customer: { name: 'Smith', phone: '556' } },
    { ...SMITH, location: { address: '4 Elm Street' } },
    { ...SMITH, customer: { name: 'Smyth', phone: '555' } },
    { ...SMITH, customer: { name: 'Ann Smith' } },
  ].map((corrected): [string, (day: Day) => void, number[]] => [
    `before he was corrected to ${JSON.stringify(corrected)}`,
    (day) => {
      day.enter(SMITH);
      day.photograph();
      // The old texts no longer match those of any test, so the first photo goes by time: no
      // distance to this customer's test, half an hour to that of Jones.
      day.enter(corrected);
      day.test();
      day.photograph();
      day.wait(HOUR / 2);
      day.enter(JONES);
      day.test();
    },
    [2, 0],
  ]),
  ...[
    [SMITH, { ...SMITH, location: { address: '9 Oak' } }],
    [{ customer: { name: 'Store 1' } }, { customer: { name: 'Store 2' } }],
    [{ customer: { name: 'Store A' } }, { customer: { name: 'Store B' } }],
  ].map(([one, next]): [string, (day: Day) => void, number[]] => [
    `before the next visit, to ${JSON.stringify(next)}`,
    (day) => {
      day.enter(one!);
      day.test();
      day.photograph();
      // No time passes between the visits, so only the kept customer can part them. "Store 1" and
      // "Store 2" are as close as "Smith" and "Smyth" above, but here a test was taken before the
      // name changed.
      day.enter(next!);
      day.test();
    },
    [1, 0],
  ]),
])("a customer's photo is in his own report alone when it was taken %s", async (_, work, photos) => {
  const day = await quickTests();
  work(day);
  expect(day.photos()).toEqual(photos);
});
