/*
 * Checks what a new project takes over from the quick tests, and what is left behind as another
 * customer's. Each case is a day written as text: `live` plays it step by step on a phone whose
 * clock and position are made up, and gives back that phone as it stands at the end. `heldBy` or
 * `ofVisit` then reduces its state to a short string, which is compared with the expected one. The
 * steps share one clock and one set of records, so they must stand in the order of their times.
 */
import { describe, expect, it } from 'vitest';
import { equipmentPhotoSection } from '../../global-vars/record-defaults';
import { visitOf } from '../../global-vars/quick-tests/quick-tests';
import { listedIn } from '../../global-vars/system-photos';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { GlobalVars } from '../../global-vars/global-vars';
import { STAGING, type TestMode } from '../../global-vars/records';
import { isOwnTest, openTest, setUpAsQuickTests, type OwnTest } from './open-test';
import { specialTest } from './special-test';
import { startForTests } from './start.fixture';

const MINUTE = 60_000;
/**
 * Waits in real time, which does not move the made-up clock of `live`. Even 0 ms lets pending
 * promises and timers that are due run before the day goes on.
 */
const pause = (ms = 0) => new Promise((done) => setTimeout(done, ms));

/**
 * The words that a day uses for readings, with the fields of `engine.data` that they fill. Each
 * becomes a deed of its own below.
 */
const READINGS = {
  airflow: 'airflow',
  static: 'pressure_static_total_external',
  suction: 'pressure_evaporator',
  head: 'pressure_condenser',
  entering: 'temperature_entering_dry_bulb',
  humidity: 'relative_humidity_entering',
  leaving: 'temperature_leaving_dry_bulb',
  moist: 'relative_humidity_leaving',
} as const;

/** Plays a technician's day, such as "8:00 at 38 | 8:10 airflow 1150 | 9:00 start RAZ". */
async function live(day: string) {
  // Milliseconds since midnight, beginning at 8:00, or 28,800,000. The engine reads it through the
  // clock that `open` hands over, so raising it is all it takes to let time pass.
  let now = 8 * 60 * MINUTE;
  /** Without a latitude, the phone doesn't know where it is. */
  let here: { latitude: number; longitude: number; accuracy: number } | undefined;
  const store = new MemoryStore();
  // Reads `here` anew at each call, so a later `at` shows at once. Without a place it rejects, as
  // a phone does that cannot find its position.
  const position = async () => here ?? Promise.reject(new Error('No position'));
  // Sets up a phone on the common store and clock. Given the records of an earlier one, it goes on
  // with those, as after a restart; otherwise it keeps its own.
  const open = async (before?: GlobalVars) => {
    const phone = startForTests(undefined, { store, position, clock: { now: () => now } });
    const { projects, sites, equipment, activeProject } = before ?? phone.vars;
    Object.assign(phone.vars, { projects, sites, equipment, activeProject });
    phone.engine.setActiveDisplay();
    await phone.engine.typedReadings.restoreAtStart();
    return phone;
  };
  // The deeds look this variable up when they run, not when they are made, so they act on
  // whichever phone is the present one.
  let phone = await open();

  const read = (key: string) => (value: string) => {
    Object.assign(phone.engine.data, { [key]: Number(value) });
    // The results settle the second time.
    for (let pass = 0; pass < 2; pass++) phone.engine.runCalculations();
  };
  // Writes a nameplate field straight into the active project's system, which is the quick tests'
  // own until a project is started, and then lets the engine show it.
  const enter = (field: string) => (value: string) => {
    Object.assign(phone.vars.equipmentOf()!, { [field]: value });
    phone.engine.setActiveDisplay();
  };
  const deeds: Record<string, (what: string) => unknown> = {
    ...Object.fromEntries(Object.entries(READINGS).map(([name, key]) => [name, read(key)])),
    /** Latitude, and within how many metres. */
    at(place) {
      // `39 400` means latitude 39, known within 400 metres; `38` alone is taken as exact to 5
      // metres. A latitude of 0 takes the place away.
      const [latitude, accuracy = 5] = place.split(' ').map(Number);
      // The longitude is fixed, so latitude alone makes the distance: a whole degree is about 111
      // km, 0.05 about 5.6 km and 0.01 about 1.1 km.
      here = latitude ? { latitude, longitude: -121, accuracy } : undefined;
    },
    mode: (mode) => void (phone.vars.mode = phone.engine.mode = mode as TestMode),
    draft: (value) => void (phone.engine.data_heating.draft = Number(value)),
    gas: (value) => void (phone.engine.data_heating.gas_input = Number(value)),
    make: enter('condenser_make'),
    serial: enter('condenser_serial'),
    photo() {
      // The time keeps the names apart: the photos of 8:06 and 8:51 are two files, though both
      // show the condenser.
      const file_name = `staging_condenser_${now}.jpg`;
      const photo = { tag: 'condenser', section: 'equipment', file_name, aspect_ratio: 1 };
      const system = phone.vars.equipmentOf()!;
      Object.assign(system, { photo_condenser: file_name });
      // The photo is noted twice, in the system's own field and in its section. A second one
      // replaces the field's value but is added to the section.
      ((system.photos ??= {})['equipment'] ??= equipmentPhotoSection()).photos.push(photo);
    },
    name(name) {
      // This has to run while the previous name is still in the site. The new name is written
      // next, and settled only after the readings have been kept.
      phone.engine.visit.noteCustomer();
      Object.assign((phone.vars.siteOf(STAGING)!.customer ??= {}), { name });
      phone.engine.typedReadings.keep();
      phone.engine.visit.settleCustomer();
    },
    test: () => phone.engine.startSnapshot(),
    async start(type) {
      // The cast is for the type checker alone: the words of the day are passed on unchanged, so
      // `start Title 24 - AOR` loads the template of that name.
      const loaded = await phone.template.loadTemplate(type as 'RAZ');
      if (isOwnTest(type as OwnTest)) openTest(phone.services, type as OwnTest, loaded);
      else specialTest(phone.services, type as 'RAZ');
      // The gauges show the new system a moment later.
      await pause(60);
    },
    /** A scheduled job with a new system, whose site the office has placed in that latitude. */
    async job(latitude) {
      const template = await phone.template.loadTemplate('efficiency');
      // With a selection, `openTest` begins with an empty system instead of a copy of the quick
      // tests' one. The site comes with latitude and longitude, so `placeSite` does not put the
      // phone's position in their place.
      openTest(phone.services, 'efficiency', template, {
        site: { cloud_id: 5, latitude: Number(latitude), longitude: -121 },
        customer: { cloud_id: 6, name: 'Bob' },
        equipment: { cloud_id: 7 },
        isNewSystem: true,
      });
      await pause(60);
    },
    /** A project of a system that was chosen in the list. */
    choose(condenser_serial) {
      // Goes round `openTest`: the system, with nothing but its serial number given, and the
      // project are written directly, and then the project is activated like one that was there
      // before.
      const { engine, vars } = phone;
      vars.equipment['chosen'] = setUpAsQuickTests(engine, { condenser_serial }, 'efficiency');
      vars.projects['job'] = { siteKey: 'job', equipmentKey: 'chosen', specialProjectType: 'efficiency' };
      engine.activateProject('job');
    },
    /** The project's site is a saved one. */
    site: (latitude) => Object.assign(phone.vars.siteOf()!, { latitude: Number(latitude), longitude: -121 }),
    quick: () => phone.engine.activateProject(STAGING),
    // Opens the project that was added last. After `start efficiency` and `start RAZ`, that is the
    // second one.
    return: () => phone.engine.activateProject(Object.keys(phone.vars.projects).at(-1)!),
    restart: async () => (phone = await open(phone.vars)),
  };
  // Lets the clock run minute by minute, keeping the typed readings each time, as jumping ahead
  // would skip what the engine does in between. From 8:00 to 8:10 that makes ten rounds, the last
  // at 8:09. If the time has been reached already, nothing happens, so several steps can share a
  // minute.
  const follow = async (until: number) => {
    for (; now < until; now += MINUTE) {
      phone.engine.typedReadings.keep();
      await pause();
    }
  };
  for (const step of day.split(' | ')) {
    // What follows the second word is joined again with blanks, so a deed can take `39 400` or a
    // project type of several words.
    const [time, name, ...what] = step.split(' ');
    const [hours, minutes] = time.split(':').map(Number);
    await follow((hours * 60 + minutes) * MINUTE);
    await deeds[name](what.join(' '));
    phone.engine.typedReadings.keep();
  }
  // Three more minutes after the last step, so that a position which changed only then can still
  // have its effect.
  await follow(now + 3 * MINUTE);
  return phone;
}

/**
 * Gives airflow, static pressure, suction pressure, make and serial number, in this order, with a
 * dash for what is empty. The readings come from the gauges, the other two from the active
 * project's system.
 */
function heldBy({ engine, vars }: Awaited<ReturnType<typeof live>>): string {
  const { condenser_make, condenser_serial } = vars.equipmentOf()!;
  const { airflow, pressure_evaporator, pressure_static_total_external: pressure } = engine.data;
  return [airflow, pressure, pressure_evaporator, condenser_make, condenser_serial].map((one) => one || '-').join(' ');
}

/** The previous customer's quick tests. */
const ANN = '8:00 at 38 | 8:00 make Halvex | 8:00 serial A-1 | 8:10 airflow 1150 | 8:10 static 0.9 | 8:20 test';
/**
 * What Ann's day leaves if all of it is taken along, and if none is. The suction pressure is a
 * dash in both, since she has none.
 */
const [ALL, NOTHING] = ['1150 0.9 - Halvex A-1', '- - - - -'];

// Two limits show in the expected values. A place 111 km away that is known only within 400 metres
// does not count as another house, and one that is found half an hour after the start takes
// nothing away any more.
it.each([
  ['at the same house', `${ANN} | 8:30 start efficiency`, ALL],
  [
    'at the same house after a long repair, though the phone is moved later',
    `${ANN} | 11:00 start efficiency | 11:30 at 39`,
    ALL,
  ],
  ['where the phone knows only the town', `${ANN} | 8:50 at 39 400 | 8:50 start efficiency`, ALL],
  [
    'where the phone finds its place too late',
    `${ANN} | 8:50 at 0 | 8:50 start efficiency | 9:20 at 39 | 9:20 suction 118`,
    '1150 0.9 118 Halvex A-1',
  ],
  [
    'for the customer whom he serves there, though the pin is some kilometres away',
    '8:00 at 38 | 8:01 name Ann | 8:01 site 38.05 | 8:05 serial A-1 | 8:10 airflow 1150 | 8:20 start efficiency',
    '1150 - - - A-1',
  ],
  ['at another house', `${ANN} | 8:50 at 39 | 8:50 start efficiency`, NOTHING],
  [
    'at another house, though no test was saved before',
    '8:10 at 38 | 8:10 serial A-1 | 8:12 airflow 1150 | 8:50 at 39 | 8:50 start efficiency',
    NOTHING,
  ],
  [
    'at another house, for a customer who was named before the drive',
    '8:10 at 38 | 8:10 name Ann | 8:12 airflow 1150 | 8:40 name Bob | 8:50 at 39 | 8:50 start efficiency',
    NOTHING,
  ],
  [
    'at the same house, for a customer whose name was corrected',
    '8:10 at 38 | 8:10 name Ann | 8:12 airflow 1150 | 8:40 name Bob | 8:50 start efficiency',
    '1150 - - - -',
  ],
  [
    'at another house, where a reading is typed first, though no test was saved before',
    '8:10 at 38 | 8:10 serial A-1 | 8:12 airflow 1150 | 8:50 at 39 | 8:50 suction 118 | 8:55 start efficiency',
    '- - 118 - -',
  ],
  ['at another house, for a program', `${ANN} | 8:50 at 39 | 8:50 start RAZ`, NOTHING],
  [
    'for a scheduled job some kilometres away, which is begun before the drive',
    '8:00 at 38 | 8:05 airflow 1150 | 8:10 job 38.054',
    NOTHING,
  ],
  ['two customers later', `${ANN} | 8:50 at 39 | 8:50 airflow 900 | 9:30 at 40 | 9:30 start efficiency`, NOTHING],
  [
    'for the same house, though the phone is elsewhere',
    `${ANN} | 8:50 at 0 | 8:50 start efficiency | 8:51 site 38 | 8:52 at 39`,
    ALL,
  ],
])('a project begins with what the quick tests hold, but nothing of a previous customer: %s', async (_, day, held) => {
  expect(heldBy(await live(day))).toBe(held);
});

// Each day goes on from Ann's, so her 0.9 must be gone in the end. Her make, Halvex, stays where a
// new serial number was typed over hers, and goes together with her serial number where none was.
it.each([
  [
    'in the quick tests',
    '8:50 at 39 | 8:50 airflow 900 | 8:51 serial B-2 | 8:52 start efficiency',
    '900 - - Halvex B-2',
  ],
  [
    'in the quick tests, longer before the last reading than the drive took',
    '8:40 at 39 | 8:40 airflow 900 | 9:25 suction 118 | 9:26 start efficiency',
    '900 - 118 - -',
  ],
  [
    'in the quick tests, though the phone erred in between',
    '8:40 at 39 | 8:40 airflow 900 | 8:45 at 39.006 | 8:45 static 0.7 | 8:46 at 39 | 9:05 start efficiency',
    '900 0.7 - - -',
  ],
  [
    'in the quick tests, before the phone knew where it was',
    '8:50 at 0 | 8:50 airflow 900 | 8:51 serial B-2 | 8:52 start efficiency | 8:53 at 39',
    '900 - - Halvex B-2',
  ],
  [
    'in the quick tests, for a scheduled job whose site the office has placed a kilometre away',
    '8:50 at 39 | 8:50 airflow 900 | 8:51 serial B-2 | 8:52 job 39.01',
    '900 - - Halvex B-2',
  ],
  [
    'in the project, before the phone knew where it was',
    '8:50 at 0 | 8:50 start efficiency | 8:51 airflow 900 | 8:51 serial B-2 | 8:53 at 39',
    '900 - - Halvex B-2',
  ],
  [
    'at the office, before the drive to the job',
    '9:00 at 37 | 9:00 serial B-2 | 9:05 start efficiency | 9:40 at 39 | 9:45 suction 118',
    '- - 118 Halvex B-2',
  ],
])('what was entered for the next customer stays: %s', async (_, day, held) => {
  expect(heldBy(await live(`${ANN} | ${day}`))).toBe(held);
});

// The serial number was typed two degrees further south, yet it stays, as no reading was taken
// there. In the first table a serial number is dropped after such a drive, because an airflow had
// been measured beside it.
it('a nameplate that was entered before the drive goes along into the project', async () => {
  expect(
    heldBy(await live('8:00 at 37 | 8:00 serial B-2 | 8:30 at 39 | 8:30 airflow 900 | 8:31 start efficiency')),
  ).toBe('900 - - - B-2');
});

// The phone has moved since Ann's test, so her readings and her make go, but C-3 came with the
// chosen system and not from the quick tests.
it('a system that was chosen in the list keeps its nameplate', async () => {
  expect(heldBy(await live(`${ANN} | 8:50 at 39 | 8:50 choose C-3`))).toBe('- - - - C-3');
});

// The same serial number is typed at two houses on purpose. On return the project still has its
// A-1, while neither its own 118 nor the 1150 of the quick tests is on the gauges.
it('a project that goes on keeps its own nameplate, even if the quick tests have the same one', async () => {
  const own = '8:00 at 38 | 8:00 start efficiency | 8:01 serial A-1 | 8:02 suction 118 | 8:03 test | 8:10 quick';
  const day = `${own} | 8:40 at 39 | 8:40 serial A-1 | 8:41 airflow 1150 | 8:45 test | 9:30 at 38 | 9:30 return`;
  expect(heldBy(await live(day))).toBe('- - - - A-1');
});

// The place is found two minutes after the start. In the table above, one found after three
// minutes still removes Ann's 0.9; here the test saved in between prevents that.
it('a test that was saved before the phone knew its place stays as it is, and so do the gauges', async () => {
  expect(heldBy(await live(`${ANN} | 8:50 at 0 | 8:50 start efficiency | 8:51 test | 8:52 at 39`))).toBe(ALL);
});

describe('what a project takes along', () => {
  /** Customer, serial number and photos, by the key of a project or a quick test's system. */
  const ofVisit = ({ vars }: Awaited<ReturnType<typeof live>>, key: string): string => {
    const system = vars.equipmentOf(key);
    // A customer without a name, a missing serial number and a count of no photos all become a
    // dash, so `- B-2 1` is an unnamed customer's system with one photo.
    return [vars.siteOf(key)?.customer?.name, system?.condenser_serial, listedIn(system).length]
      .map((one) => one || '-')
      .join(' ');
  };
  // Follows every day below: back to the quick tests, on to a third house, one more test, and a
  // name for its customer. `Eve - -` as the last report proves that no nameplate or photo was left
  // behind for her.
  const AFTER = '9:00 quick | 9:30 at 40 | 9:40 test | 9:45 name Eve';

  // The columns are the title, the day, one report for each test saved in the quick tests, and the
  // project. Ann is named at 8:25, five minutes after her test, and her name still belongs to that
  // test's report.
  it.each([
    [
      'at the next house',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start efficiency`,
      ['Ann - -', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'at the next house, though the previous customer had a nameplate and a photo',
      `8:00 at 38 | 8:05 serial A-1 | 8:06 photo | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start efficiency`,
      ['Ann A-1 1', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'at the next house, for a program',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start RAZ`,
      ['Ann - -', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'on a phone that never knows its place',
      `8:20 test | 8:25 name Ann | 8:50 serial B-2 | 8:51 photo | 8:52 start efficiency`,
      ['Ann - -', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'with its customer, whom nobody has tested before',
      `8:00 at 38 | 8:00 name Ann | 8:05 serial A-1 | 8:06 photo | 8:20 start efficiency`,
      ['Eve - -'],
      'Ann A-1 1',
    ],
    [
      'with its customer, for a program',
      `8:00 at 38 | 8:00 name Ann | 8:05 serial A-1 | 8:06 photo | 8:20 start Title 24 - AOR`,
      ['Eve - -'],
      'Ann A-1 1',
    ],
    [
      'with its customer, though its form asks for the owner of the building',
      `8:00 at 38 | 8:00 name Ann | 8:05 serial A-1 | 8:06 photo | 8:20 start VUZO IEMF`,
      ['Eve - -'],
      'Ann A-1 1',
    ],
    [
      'with its customer, who was only measured before a long repair',
      `8:00 at 38 | 8:00 name Ann | 8:05 serial A-1 | 8:10 airflow 1000 | 8:45 start efficiency`,
      ['Eve - -'],
      'Ann A-1 -',
    ],
    [
      'for a scheduled job, whose site the office has placed a kilometre away',
      `8:00 at 38 | 8:05 serial A-1 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 job 39.01`,
      ['Ann A-1 -', 'Eve - -'],
      'Bob B-2 1',
    ],
    [
      'but not the previous nameplate, nor does the next customer',
      `8:00 at 38 | 8:05 serial A-1 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:52 start efficiency`,
      ['Ann A-1 -', 'Eve - -'],
      '- - -',
    ],
    [
      'but not a customer who was measured at another house, though not tested',
      `8:00 at 38 | 8:00 name Ann | 8:05 serial A-1 | 8:06 photo | 8:10 airflow 1000 | 8:50 at 39 | 8:50 suction 120 | 8:55 start efficiency`,
      ['Eve - -'],
      '- - -',
    ],
    [
      'but nothing for another customer, when it is opened again',
      `8:00 at 38 | 8:00 start efficiency | 8:05 start RAZ | 8:10 quick | 8:15 name Ann | 8:16 serial A-1 | 8:17 return | 8:18 quick | 8:20 test`,
      ['Ann A-1 -', 'Eve - -'],
      '- - -',
    ],
    [
      'at the house of the last test, which keeps it, too',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 serial A-1 | 8:52 start efficiency`,
      ['Ann A-1 -', 'Eve - -'],
      '- A-1 -',
    ],
  ])('a project takes along what was entered for it: %s', async (_, day, reports, project) => {
    const phone = await live(`${day} | ${AFTER}`);
    // Each saved quick test leads to the records of its own visit, so an earlier report can be
    // checked after the quick tests have gone on to other customers.
    const tests = phone.vars.projects[STAGING].tests!.map(({ testInfo }) => ofVisit(phone, visitOf(testInfo!)));
    expect(tests).toEqual(reports);
    // The project is looked up by its key, since the quick tests are the active ones again by now.
    expect(ofVisit(phone, Object.keys(phone.vars.projects).at(-1)!)).toBe(project);
  });
});
