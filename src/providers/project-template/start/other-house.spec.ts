import { describe, expect, it } from 'vitest';
import { equipmentPhotoSection } from '../../global-vars/record-defaults';
import { visitOf } from '../../global-vars/quick-tests';
import { listedIn } from '../../global-vars/system-photos';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { GlobalVars } from '../../global-vars/global-vars';
import { STAGING, type TestMode } from '../../global-vars/records';
import { isOwnTest, openTest, setUpAsQuickTests, type OwnTest } from './open-test';
import { specialTest } from './special-test';
import { startForTests } from './start.fixture';

const MINUTE = 60_000;
const pause = (ms = 0) => new Promise((done) => setTimeout(done, ms));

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

/** A technician's day, such as "8:00 at 38 | 8:10 airflow 1150 | 9:00 start RAZ". Each minute the app looks after it. */
async function live(day: string) {
  let now = 8 * 60 * MINUTE;
  /** Without a latitude, the phone doesn't know where it is. */
  let here: { latitude: number; longitude: number; accuracy: number } | undefined;
  const store = new MemoryStore();
  const position = async () => here ?? Promise.reject(new Error('No position'));
  const open = async (before?: GlobalVars) => {
    const phone = startForTests(undefined, { store, position, clock: { now: () => now } });
    const { projects, sites, equipment, activeProject } = before ?? phone.vars;
    Object.assign(phone.vars, { projects, sites, equipment, activeProject });
    phone.engine.setActiveDisplay();
    await phone.engine.typedReadings.restoreAtStart();
    return phone;
  };
  let phone = await open();

  const read = (key: string) => (value: string) => {
    Object.assign(phone.engine.data, { [key]: Number(value) });
    // The results settle the second time.
    for (let pass = 0; pass < 2; pass++) phone.engine.runCalculations();
  };
  const enter = (field: string) => (value: string) => {
    Object.assign(phone.vars.equipmentOf()!, { [field]: value });
    phone.engine.setActiveDisplay();
  };
  const deeds: Record<string, (what: string) => unknown> = {
    ...Object.fromEntries(Object.entries(READINGS).map(([name, key]) => [name, read(key)])),
    /** Latitude, and within how many metres. */
    at(place) {
      const [latitude, accuracy = 5] = place.split(' ').map(Number);
      here = latitude ? { latitude, longitude: -121, accuracy } : undefined;
    },
    mode: (mode) => void (phone.vars.mode = phone.engine.mode = mode as TestMode),
    draft: (value) => void (phone.engine.data_heating.draft = Number(value)),
    gas: (value) => void (phone.engine.data_heating.gas_input = Number(value)),
    make: enter('condenser_make'),
    serial: enter('condenser_serial'),
    photo() {
      const file_name = `staging_condenser_${now}.jpg`;
      const photo = { tag: 'condenser', section: 'equipment', file_name, aspect_ratio: 1 };
      const system = phone.vars.equipmentOf()!;
      Object.assign(system, { photo_condenser: file_name });
      ((system.photos ??= {})['equipment'] ??= equipmentPhotoSection()).photos.push(photo);
    },
    name(name) {
      phone.engine.visit.noteCustomer();
      Object.assign((phone.vars.siteOf(STAGING)!.customer ??= {}), { name });
      phone.engine.typedReadings.keep();
      phone.engine.visit.settleCustomer();
    },
    test: () => phone.engine.startSnapshot(),
    async start(type) {
      const loaded = await phone.template.loadTemplate(type as 'RAZ');
      if (isOwnTest(type as OwnTest)) openTest(phone.services, type as OwnTest, loaded);
      else specialTest(phone.services, type as 'RAZ');
      // The gauges show the new system a moment later.
      await pause(60);
    },
    /** A project of a system that was chosen in the list. */
    choose(condenser_serial) {
      const { engine, vars } = phone;
      vars.equipment['chosen'] = setUpAsQuickTests(engine, { condenser_serial }, 'efficiency');
      vars.projects['job'] = { siteKey: 'job', equipmentKey: 'chosen', specialProjectType: 'efficiency' };
      engine.activateProject('job');
    },
    /** The project's site is a saved one. */
    site: (latitude) => Object.assign(phone.vars.siteOf()!, { latitude: Number(latitude), longitude: -121 }),
    quick: () => phone.engine.activateProject(STAGING),
    return: () => phone.engine.activateProject(Object.keys(phone.vars.projects).at(-1)!),
    restart: async () => (phone = await open(phone.vars)),
  };
  const follow = async (until: number) => {
    for (; now < until; now += MINUTE) {
      phone.engine.typedReadings.keep();
      await pause();
    }
  };
  for (const step of day.split(' | ')) {
    const [time, name, ...what] = step.split(' ');
    const [hours, minutes] = time.split(':').map(Number);
    await follow((hours * 60 + minutes) * MINUTE);
    await deeds[name](what.join(' '));
    phone.engine.typedReadings.keep();
  }
  await follow(now + 3 * MINUTE);
  return phone;
}

function heldBy({ engine, vars }: Awaited<ReturnType<typeof live>>): string {
  const { condenser_make, condenser_serial } = vars.equipmentOf()!;
  const { airflow, pressure_evaporator, pressure_static_total_external: pressure } = engine.data;
  return [airflow, pressure, pressure_evaporator, condenser_make, condenser_serial].map((one) => one || '-').join(' ');
}

/** The last customer's quick tests. */
const ANN = '8:00 at 38 | 8:00 make Halvex | 8:00 serial A-1 | 8:10 airflow 1150 | 8:10 static 0.9 | 8:20 test';
const [ALL, NOTHING] = ['1150 0.9 - Halvex A-1', '- - - - -'];

it.each([
  ['at the same house', `${ANN} | 8:30 start efficiency`, ALL],
  ['there after a long repair, though the phone is moved later', `${ANN} | 11:00 start efficiency | 11:30 at 39`, ALL],
  ['where the phone knows only the town', `${ANN} | 8:50 at 39 400 | 8:50 start efficiency`, ALL],
  [
    'where it finds itself too late',
    `${ANN} | 8:50 at 0 | 8:50 start efficiency | 9:20 at 39 | 9:20 suction 118`,
    '1150 0.9 118 Halvex A-1',
  ],
  ['at another one', `${ANN} | 8:50 at 39 | 8:50 start efficiency`, NOTHING],
  [
    'there, where nothing had been saved',
    '8:10 at 38 | 8:10 serial A-1 | 8:12 airflow 1150 | 8:50 at 39 | 8:50 start efficiency',
    NOTHING,
  ],
  ['there, for a program', `${ANN} | 8:50 at 39 | 8:50 start RAZ`, NOTHING],
  ['two customers later', `${ANN} | 8:50 at 39 | 8:50 airflow 900 | 9:30 at 40 | 9:30 start efficiency`, NOTHING],
  ['for his own site, at the office', `${ANN} | 8:50 at 0 | 8:50 start efficiency | 8:51 site 38 | 8:52 at 39`, ALL],
])('a project begins with what the quick tests hold, unless it is the last customer’s: %s', async (_, day, held) => {
  expect(heldBy(await live(day))).toBe(held);
});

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
    'in the project, before it knew',
    '8:50 at 0 | 8:50 start efficiency | 8:51 airflow 900 | 8:51 serial B-2 | 8:53 at 39',
    '900 - - Halvex B-2',
  ],
  [
    'at the office, before he drives to the job',
    '9:00 at 37 | 9:00 serial B-2 | 9:05 start efficiency | 9:40 at 39 | 9:45 suction 118',
    '- - 118 Halvex B-2',
  ],
])('what was entered for the next customer stays: %s', async (_, day, held) => {
  expect(heldBy(await live(`${ANN} | ${day}`))).toBe(held);
});

it('a nameplate that was entered ahead goes along to its house', async () => {
  expect(
    heldBy(await live('8:00 at 37 | 8:00 serial B-2 | 8:30 at 39 | 8:30 airflow 900 | 8:31 start efficiency')),
  ).toBe('900 - - - B-2');
});

it('a system that was chosen in the list keeps its nameplate', async () => {
  expect(heldBy(await live(`${ANN} | 8:50 at 39 | 8:50 choose C-3`))).toBe('- - - - C-3');
});

it('a project that goes on keeps its own nameplate, which the quick tests may have as well', async () => {
  const own = '8:00 at 38 | 8:00 start efficiency | 8:01 serial A-1 | 8:02 suction 118 | 8:03 test | 8:10 quick';
  const day = `${own} | 8:40 at 39 | 8:40 serial A-1 | 8:41 airflow 1150 | 8:45 test | 9:30 at 38 | 9:30 return`;
  expect(heldBy(await live(day))).toBe('- - - - A-1');
});

it('a test that was saved before the phone knew its place stays as it is, and so do the gauges', async () => {
  expect(heldBy(await live(`${ANN} | 8:50 at 0 | 8:50 start efficiency | 8:51 test | 8:52 at 39`))).toBe(ALL);
});

describe('what was entered for a project goes along with it', () => {
  /** Customer, serial number and photos, by the key of a project or a quick test's system. */
  const ofVisit = ({ vars }: Awaited<ReturnType<typeof live>>, key: string): string => {
    const system = vars.equipmentOf(key);
    return [vars.siteOf(key)?.customer?.name, system?.condenser_serial, listedIn(system).length]
      .map((one) => one || '-')
      .join(' ');
  };
  const AFTER = '9:00 quick | 9:30 at 40 | 9:40 test | 9:45 name Eve';

  it.each([
    [
      'of the next house',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start efficiency`,
      ['Ann - -', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'of the next house, though the previous customer had a nameplate and a photo',
      `8:00 at 38 | 8:05 serial A-1 | 8:06 photo | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start efficiency`,
      ['Ann A-1 1', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'of the next house, for a program',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 at 39 | 8:50 serial B-2 | 8:51 photo | 8:52 start RAZ`,
      ['Ann - -', 'Eve - -'],
      '- B-2 1',
    ],
    [
      'of a phone that never knows its place',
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
      'and stays with the test that was taken at the same house',
      `8:00 at 38 | 8:20 test | 8:25 name Ann | 8:50 serial A-1 | 8:52 start efficiency`,
      ['Ann A-1 -', 'Eve - -'],
      '- A-1 -',
    ],
  ])('%s', async (_, day, reports, project) => {
    const phone = await live(`${day} | ${AFTER}`);
    const tests = phone.vars.projects[STAGING].tests!.map(({ testInfo }) => ofVisit(phone, visitOf(testInfo!)));
    expect(tests).toEqual(reports);
    expect(ofVisit(phone, Object.keys(phone.vars.projects).at(-1)!)).toBe(project);
  });
});
