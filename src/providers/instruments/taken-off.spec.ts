/*
 * Plays service visits second by second against the engine and checks which readings the display
 * and a saved test hold once instruments have been taken off. A test builds its bench with
 * technician, feeds fixed sets of readings through Probes, submits or captures somewhere in
 * between, and compares the outcome with one of those sets. The engine carries the state from step
 * to step, so the order of reads, submits and saves is the scenario itself. Time is faked, which
 * lets an hour of readings pass without waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { DataKey } from '../engine/state/keys';
import { submitCooling } from '../engine/state/taken-off';
import { heldReadings } from '../engine/visit/gather-held';
import { restoreReadings } from '../engine/visit/restore-readings';
import { STAGING, type TestMode } from '../global-vars/records';
import { probeBench } from './instruments.fixture';
import { SourceClaims } from './source-claims';

// The date is faked along with the timers, so each second that reads advances also moves the clock
// that code under test may ask for.
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2027, 6, 5, 14) }));
afterEach(() => void vi.useRealTimers());

type Readings = Partial<Record<DataKey, number>>;
const [AIR, GAUGES, CLAMPS] = [
  ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'],
  ['pressure_condenser', 'pressure_evaporator'],
  ['temperature_liquid_line', 'temperature_suction_line_condenser', 'temperature_outdoor_dry_bulb'],
] as const;
/**
 * The order here gives the numbers in reading() their meaning: two pressures, then liquid line,
 * suction line and outdoor air, then entering and leaving air. Reordering the groups would
 * silently change every set below.
 */
const KEYS: readonly DataKey[] = [...GAUGES, ...CLAMPS, ...AIR];
const reading = (...values: number[]): Readings => Object.fromEntries(KEYS.map((key, i) => [key, values[i]]));

/**
 * The sets are told apart by their numbers: the air drops by 13 degrees in LOW (75 to 62) and by
 * 20 in SOUND (75 to 55). In STOPPED the pressures are nearly equal (180 and 178) and the air
 * drops by 1. EMPTY differs from STOPPED in the two pressures alone, which are 0.
 */
const LOW = reading(361, 95, 107, 57, 95, 75, 62);
const SOUND = reading(392, 119, 105, 50, 95, 75, 55);
const STOPPED = reading(180, 178, 96, 95, 95, 76, 75);
const EMPTY = reading(0, 0, 96, 95, 95, 76, 75);
const IN_VAN = reading(0, 0, 95, 95, 110, 110, 110);
/**
 * Removes the keys altogether instead of setting them to 0 or null. Probes releases the slot of an
 * absent key, whereas a 0 is supplied as a measurement.
 */
const without = (readings: Readings, keys: readonly DataKey[]): Readings =>
  Object.fromEntries(Object.entries(readings).filter(([key]) => !keys.includes(key as DataKey)));

class Probes extends SourceClaims {
  read(readings: Readings): void {
    for (const key of KEYS)
      if (key in readings) this.supply(key, readings[key], key);
      else this.releaseSlot(key);
  }
}

/** A technician whose probes are read each second, in a project of this type or in the quick tests. */
async function technician(type?: string, mode: TestMode = 'efficiency') {
  const { engine, globals } = probeBench();
  Object.assign(globals.projects, { job: { siteKey: 'house', equipmentKey: 'unit', specialProjectType: type } });
  Object.assign(globals.sites, { house: {} });
  Object.assign(globals.equipment, { unit: { tonnage_nominal: 3, metering_device: 'TXV' } });
  // Compares with undefined because an empty type is a project too: technician('') works in 'job',
  // technician() in the quick tests.
  globals.activeProject = type === undefined ? STAGING : 'job';
  if (type === undefined) globals.setDefaultProject();
  globals.mode = engine.mode = mode;
  engine.setActiveDisplay();
  await engine.typedReadings.restoreAtStart();
  const probes = new Probes(engine, 'Fieldpiece');
  // Drops null values and foreign keys, so that a slot without a reading compares equal to a key
  // that a set lacks. The default argument is evaluated at each call and therefore shows the
  // engine's present data.
  const shown = (data: object = engine.data): Readings =>
    Object.fromEntries(Object.entries(data).filter(([key, value]) => KEYS.includes(key as DataKey) && value !== null));
  return {
    engine,
    shown,
    // One round is one second: supply, calculate, let the second pass, keep the typed readings. A
    // call without a number of seconds therefore stands for a minute, and 1800 for half an hour.
    reads: async (readings: Readings, seconds = 60) => {
      for (let second = 0; second < seconds; second++) {
        probes.read(readings);
        engine.runCalculations('Probe');
        await vi.advanceTimersByTimeAsync(1000);
        engine.typedReadings.keep();
      }
    },
    submits: (...groups: ('outdoor' | 'indoor')[]) => groups.forEach((group) => submitCooling(engine, group)),
    captures: () => {
      for (const group of ['pressures-temperatures', 'airside'] as const) engine.captureMeasurements(group);
    },
    saves: async () => {
      // Both '' and undefined are falsy and start an unnamed snapshot; a project with a special
      // type saves its test as 'test in'.
      engine.startSnapshot(type ? 'test in' : undefined);
      // The snapshot finishes asynchronously, so the fake clock has to move before the last test
      // is looked up.
      await vi.advanceTimersByTimeAsync(10);
      return shown(globals.projectOf()!.tests!.at(-1)!.testInfo!['data'] as object);
    },
  };
}

it('a test without gauges has the outdoor air that was submitted', async () => {
  const { reads, saves, submits } = await technician('', 'nist-efficiency');
  await reads(without(SOUND, GAUGES));
  submits('outdoor', 'indoor');
  await reads(without(IN_VAN, GAUGES));
  expect(await saves()).toEqual(without(SOUND, GAUGES));
});

// With the outdoor group alone submitted, holding it would show 392 and 119 beside the air of a
// stopped system, 76 and 75. All seven readings must be the live ones.
it('a system that stops after "Submit" is not shown as half of it', async () => {
  const { reads, shown, submits } = await technician('');
  await reads(SOUND);
  submits('outdoor');
  await reads(STOPPED);
  expect(shown()).toEqual(STOPPED);
});

// Both rows go through the same visit and submit just once, with LOW. The plain project must save
// the later 392 and 119, while the test in of the other project keeps 361 and 95 from before the
// work.
it.each([
  ['', SOUND],
  ['VUZO IEMF', LOW],
])(
  'who puts the gauges on again and charges has that in his test, unless it is of before the work: "%s"',
  async (type, saved) => {
    const { reads, saves, submits } = await technician(type);
    await reads(LOW);
    submits('outdoor', 'indoor');
    await reads(IN_VAN);
    await reads(SOUND);
    await reads(IN_VAN);
    expect(await saves()).toEqual(saved);
  },
);

it.each([
  ['', SOUND],
  ['VUZO IEMF', LOW],
])(
  'a guided charge that has ended asks for nothing more once all is off, and counts after the work: "%s"',
  async (type, saved) => {
    const { engine, reads, saves, shown, submits } = await technician(type);
    await reads(LOW);
    submits('outdoor', 'indoor');
    // Enters the guided procedure at step 12 directly; the 700 seconds of sound readings that
    // follow must carry it to its closing text.
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    await reads(SOUND, 700);
    // Looks up the step at each call, since the step may move between the two checks.
    const says = () => engine.charge_airflow_procedure[engine.charge_airflow_current_step].description;
    expect(says()).toBe('Charge & Airflow Complete');
    await reads(IN_VAN);
    expect([says(), shown()]).toEqual(['Charge & Airflow Complete', saved]);
    expect(await saves()).toEqual(saved);
  },
);

it('what instruments still measured when a test was saved does not come back', async () => {
  const { reads, saves, shown, submits } = await technician('');
  await reads(SOUND);
  submits('outdoor', 'indoor');
  expect(await saves()).toEqual(SOUND);
  // The save has used up the submission. IN_VAN, which would have been covered by SOUND before the
  // save, must now be shown as it is.
  for (const now of [STOPPED, EMPTY, IN_VAN]) {
    await reads(now);
    expect(shown()).toEqual(now);
  }
  expect(await saves()).toEqual(IN_VAN);
});

it.each([undefined, ''])(
  'who submits outdoors first, then indoors, and fetches his gauges last saves all of it',
  async (type) => {
    const { reads, saves, submits } = await technician(type);
    await reads(without(SOUND, AIR));
    submits('outdoor');
    const indoors = without(SOUND, [...GAUGES, ...CLAMPS]);
    await reads(indoors);
    submits('indoor');
    // Air readings while the probes are carried back out, followed by 95 and 94 beside the gauges
    // outdoors. Neither pair may replace the submitted 75 and 55.
    const carried = { temperature_entering_dry_bulb: 76, temperature_leaving_dry_bulb: 75 };
    await reads(carried);
    await reads({ ...SOUND, temperature_entering_dry_bulb: 95, temperature_leaving_dry_bulb: 94 });
    await reads(IN_VAN);
    expect(await saves()).toEqual(SOUND);
  },
);

it.each([
  ['a quick test', 'submitted', STOPPED],
  ['a quick test', 'submitted', EMPTY],
  ['a quick test', 'captured', STOPPED],
  ['a quick test', 'captured', EMPTY],
  ['a project', 'submitted', STOPPED],
  ['a project', 'submitted', EMPTY],
  ['a project', 'captured', EMPTY],
])('%s: after a sound system was %s and saved, one that has failed reads %j', async (place, how, failed) => {
  // Each row runs six visits, two modes times three kinds of readings between the saves, each on a
  // new bench.
  for (const mode of ['efficiency', 'nist-efficiency'] as const)
    for (const meanwhile of [SOUND, IN_VAN, {}]) {
      const { captures, reads, saves, submits } = await technician(place === 'a project' ? '' : undefined, mode);
      // Without gauges STOPPED and EMPTY become the same five readings, so the pressures make a
      // difference in 'efficiency' alone.
      const read = (readings: Readings) => reads(mode === 'efficiency' ? readings : without(readings, GAUGES));
      await read(SOUND);
      if (how === 'captured') captures();
      else submits('outdoor', 'indoor');
      await read(meanwhile);
      // The first save must have the air of 55, even if the probes read 110 in the meantime or
      // nothing at all.
      const { temperature_leaving_dry_bulb: air } = await saves();
      expect(air).toBe(SOUND.temperature_leaving_dry_bulb);
      await read(meanwhile);
      await read(failed);
      expect(await saves()).toEqual(mode === 'efficiency' ? failed : without(failed, GAUGES));
    }
});

it('what was submitted for an earlier test does not come back with the next "Submit"', async () => {
  const { reads, saves, submits } = await technician('');
  await reads(SOUND);
  submits('outdoor', 'indoor');
  await saves();
  // An empty set releases all slots for half an hour. The next outdoor submission must then bring
  // no air along: 75 and 55 belong to the test already saved.
  await reads({}, 1800);
  await reads(without(LOW, AIR));
  submits('outdoor');
  await reads(without(LOW, AIR));
  expect(await saves()).toEqual(without(LOW, AIR));
});

it('a second system that stands still has no readings of the first, whose test was captured', async () => {
  const { captures, reads, saves } = await technician();
  await reads(SOUND);
  captures();
  expect(await saves()).toEqual(SOUND);
  await reads(IN_VAN);
  await reads(STOPPED);
  expect(await saves()).toEqual(STOPPED);
});

it('a project that begins soon after a quick test has nothing of what was captured there', async () => {
  const { captures, engine, reads, saves, shown } = await technician();
  await reads(SOUND);
  captures();
  await saves();
  await reads(IN_VAN);
  engine.activateProject('job');
  await reads(IN_VAN, 5);
  expect(shown()).toEqual(IN_VAN);
  expect(await saves()).toEqual(IN_VAN);
});

// The first column is both the title and the switch for the branches below. A row whose text
// matches no branch, like 'saves', goes straight to saving, so rename a text in both places.
it.each([
  ['saves', SOUND],
  ['names the next customer', IN_VAN],
  ['works for half an hour', SOUND],
  ['works for an hour and a half', IN_VAN],
  ['turns to a system that stands still', STOPPED],
  ['begins a project', IN_VAN],
])('in the quick tests, who has submitted all and taken it off, and then %s, saves %j', async (then, saved) => {
  const { engine, reads, saves, shown, submits } = await technician();
  const names = (first_name: string) => {
    // The name has to change between these two calls, noteCustomer before and settleCustomer
    // after.
    engine.visit.noteCustomer();
    Object.assign(engine.globalVars.siteOf(STAGING)!, { customer: { first_name } });
    engine.visit.settleCustomer();
  };
  names('Ann');
  await reads(SOUND);
  submits('outdoor', 'indoor');
  await reads(IN_VAN);
  expect(shown()).toEqual(SOUND);
  if (then === 'names the next customer') {
    expect(await saves()).toEqual(SOUND);
    await reads(IN_VAN, 600);
    names('Eve');
    await reads(IN_VAN, 5);
  }
  // Together with the first minute in the van, the submission must survive 1860 seconds and be
  // gone after 5460 in the next case.
  if (then === 'works for half an hour') await reads(IN_VAN, 1800);
  if (then === 'works for an hour and a half') await reads(IN_VAN, 5400);
  if (then === 'turns to a system that stands still') await reads(STOPPED);
  if (then === 'begins a project') {
    engine.activateProject('job');
    await reads(IN_VAN, 5);
  }
  expect(await saves()).toEqual(saved);
});

it('a quick test has what was submitted, though the instruments came off one by one, and the phone ended the app', async () => {
  const { engine, reads, shown, submits } = await technician();
  await reads(SOUND);
  submits('outdoor');
  // First the gauges read 0 while the rest is still SOUND, then the clamps are off as well and the
  // air alone is still SOUND.
  for (const off of [GAUGES, [...GAUGES, ...CLAMPS]])
    await reads({ ...SOUND, ...Object.fromEntries(off.map((key) => [key, EMPTY[key]])) });
  // Indoors, the instruments in the van are out of reach.
  await reads(without(SOUND, [...GAUGES, ...CLAMPS]));
  submits('indoor');
  await reads({});
  await reads(IN_VAN);
  expect(shown()).toEqual(SOUND);

  // A second bench plays the restarted app. The clone keeps the two engines from sharing objects,
  // as data read back from storage would.
  const restarted = await technician();
  restoreReadings(restarted.engine, structuredClone(heldReadings(engine)!));
  await restarted.reads(IN_VAN);
  expect(await restarted.saves()).toEqual(SOUND);
  expect(heldReadings(restarted.engine)?.submitted).toBeUndefined();
});

it('air that was saved for one system is not in the test of the next one, which nobody has submitted', async () => {
  const { reads, saves, submits } = await technician(undefined, 'nist-efficiency');
  const air = (back: number, supply: number): Readings => ({
    temperature_entering_dry_bulb: back,
    temperature_leaving_dry_bulb: supply,
  });
  await reads(air(75, 57));
  submits('indoor');
  const inVan = air(67, 67);
  await reads(inVan);
  expect(await saves()).toEqual(air(75, 57));
  // This second system reads 74 and 60 but is not submitted, so its test has what the probes read
  // last, 67 and 67, and not the earlier 75 and 57.
  await reads(air(74, 60));
  await reads(inVan);
  expect(await saves()).toEqual(inVan);
});
