/*
 * Plays days of a technician's quick tests, minute by minute, and checks that tests, nameplates,
 * photos, notes, evacuations and readings end up with the right customer. A day is a text such as
 * "8:00 type Ann | 8:30 test": `live` moves the clock to each time, lets the app keep its records
 * on the way, and runs the deed of that name on the engine and the global records. Most results
 * are read through the visit that a test names, so they show the records as they stand at the end
 * of the day. Two tests start the whole app from stored texts instead.
 */
import { describe, expect, it, vi } from 'vitest';
import { MemoryStore } from '../../../platform/storage/memory-store';
import type { GlobalVars } from '../../global-vars/global-vars';
import { lineOf } from '../../global-vars/names';
import { correctedNameplate } from '../../global-vars/quick-tests/system-of-test';
import { newProjectRecords, newSite } from '../../global-vars/new-records';
import { guessPlace } from '../../global-vars/quick-tests/on-site';
import { evacuated, isOfPastVisit, projectOfVisit, visitOf } from '../../global-vars/quick-tests/quick-tests';
import { nextUser } from '../../global-vars/quick-tests/next-user';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { equipmentPhotoSection } from '../../global-vars/record-defaults';
import { listedIn } from '../../global-vars/system-photos';
import { servedSites } from '../../global-vars/quick-tests/given-test';
import { STAGING, type EquipmentRecord, type TestMode } from '../../global-vars/records';
import { Restoring } from '../../global-vars/restoring';
import { SettingsProvider } from '../../global-vars/settings-provider';
import type { Navigation } from '../../navigation/navigation';
import type { DemoName } from '../demo/demo-data';
import { loadTitle24, saveTitle24 } from '../saved-tests/title24-load-save';
import { loadDemoSet } from '../demo/demo-sets';
import { createEngine } from '../create-engine';
import { noteMode } from '../pass/test-mode';
import { resetSettings } from '../equipment/resets';
import { keepCharge } from '../state/charge-progress';
import { forgetDemo } from '../equipment/running-demo';
import { makeHeatingActive } from '../state/heating-stage';
import { leaveToTest, noteSender, stopSending, takeResult } from '../state/live-readings';
import { makeCircuitActive } from '../state/active-circuit';
import { takeEntries } from '../equipment/active-system';
import { storeElectricalSettings } from '../equipment/electrical-settings';
import { makeRefrigerantActive } from '../system/refrigerant-choice';
import { SilentDialogs } from '../stand-ins';
import { engineInProject } from '../fixtures/records.fixture';

const MINUTE = 60_000;
/**
 * Customers who exist before the day begins, by the key of their site. `start` copies each of
 * them, so a test can change a site and still compare it with this table. `villa` has a first and
 * a last name but no `name`, which is why its reports read "Vera". `lot` and `plot` are the empty
 * sites to which `add` leads.
 */
const SAVED = {
  bakery: { name: 'Bakery' },
  school: { name: 'School' },
  villa: { first_name: 'Vera', last_name: 'Lund' },
  mill: { name: 'Mill' },
  // Added, and not named yet.
  lot: {},
  plot: {},
};

/** A technician's quick tests, on a phone that may be started anew. */
async function quickTests() {
  // Time is counted in ms from the first midnight, so "8:30" is minute 510 and "32:00" is minute
  // 1920, the next morning. It only grows: `live`, `doze` and `sleep` add to it. The engine gets
  // it as its clock, also after a restart, so the hours between two runs count like any others.
  let now = 0;
  /** Degrees; without any, the phone doesn't know where it is. */
  let here: { latitude: number; longitude: number; accuracy: number } | undefined;
  /** Answers a search for the phone's place. */
  let tell: ((place: typeof here & object) => void) | undefined;
  // Gives a promise that stays open until the script says where the phone is, and leaves its
  // `resolve` in `tell` for the deed `at`. If a second search begins meanwhile, `tell` belongs to
  // that one, and the first stays unanswered.
  const search = () => new Promise<typeof here & object>((resolve) => (tell = resolve));
  let isSearching = false;
  /** When the phone was asked for its place, ms. */
  const asked: number[] = [];
  // Notes the time before it answers. From the last entry, `live` can tell whether a search began
  // in the present minute and has to be awaited, and one test compares the whole list. Without a
  // place the promise is rejected; after the deed `search` it stays open until the next `at`.
  const position = async () => {
    asked.push(now);
    return isSearching ? search() : (here ?? Promise.reject(new Error('No position')));
  };
  // Waits for a timer, which fires after the promises that are ready have run. So a place that the
  // phone has found has reached the records before the script goes on.
  const answer = () => new Promise((resolve) => setTimeout(resolve));
  const store = new MemoryStore();
  // On a restart the store is the same, and the records of the former run replace those that the
  // new engine has just been given, the saved sites included. `evacuating` comes along, so that an
  // evacuation begun before the restart is still known. `renewSystem` has to follow that, since it
  // works on the records handed over, and it has to precede `restoreAtStart`, which gets its
  // result.
  const start = async (before?: GlobalVars) => {
    const phone = engineInProject({}, { store, position, clock: { now: () => now } });
    const { engine, globals } = phone;
    for (const [key, customer] of Object.entries(SAVED)) globals.sites[key] = { customer: { ...customer } };
    Object.assign(globals.sites['mill'], { latitude: 38.5, longitude: -121 });
    if (before) {
      const { projects, sites, equipment } = before;
      Object.assign(globals, { projects, sites, equipment, evacuating: before.evacuating });
    }
    globals.activeProject = STAGING;
    const renewed = before && renewSystem(globals);
    globals.setDefaultProject();
    engine.setActiveDisplay();
    await engine.typedReadings.restoreAtStart(renewed);
    return phone;
  };
  let phone = await start();

  // The words of the scripts. `live` looks a deed up by its name and passes the rest of the step
  // as one text, which is empty if there is none; numbers and pairs are taken from it by the deed
  // itself. Some deeds use others: `add` is `choose` with `isNew`, `probe` sets its value through
  // `suction`. A word that isn't in this table fails when it is called.
  const deeds: Record<string, (what: string, isNew?: boolean) => unknown> = {
    async test() {
      phone.engine.startSnapshot();
      await answer();
    },
    /** From now on the phone knows its place: a latitude, and within how many metres. */
    async at(place) {
      // "38.1 900" is a place known to within 900 m; without the second number the accuracy is 5
      // m. A degree of latitude is about 111 km, so 38 and 38.1 are 11 km apart and 38.001 is next
      // door. The longitude stays the same in all scripts, which makes the latitude the whole
      // distance.
      const [latitude, accuracy = 5] = place.split(' ').map(Number);
      here = { latitude, longitude: -121, accuracy };
      isSearching = false;
      tell?.(here);
      await answer();
    },
    search: () => void (isSearching = true),
    photo() {
      const photo = { tag: 'unit', section: 'unit', file_name: `staging_unit_${now}.jpg`, aspect_ratio: 1 };
      // The photo goes to the system that is present now, and the visit isn't told. Whose it is
      // must follow from times and places, and the reports show the result as a count. The time in
      // the file name keeps photos of different minutes apart.
      const sections = (phone.globals.equipmentOf()!.photos ??= {});
      (sections['unit'] ??= equipmentPhotoSection()).photos.push(photo);
    },
    /** The phone sleeps for so many minutes as soon as a nameplate is entered and photographed. */
    doze(minutes) {
      // No `keep` runs between the entries and the jump of the clock, so the app first sees the
      // nameplate and the photo when the phone wakes. After "8:00 doze 20" that is at 8:20, and
      // the phone's place by then says nothing about where they were entered.
      deeds['unit']('A-1');
      deeds['photo']('');
      now += Number(minutes) * MINUTE;
    },
    /** Types the customer's name and address on a form, and leaves it. */
    async type(what) {
      const [name, address] = what.split(', ');
      // Has to come before the form changes anything, so that the visit still knows the customer
      // as he was. `settleCustomer` at the end closes the entry; between the two calls the form
      // counts as open.
      phone.engine.visit.noteCustomer();
      const site = phone.globals.siteOf(STAGING)!;
      // For one `keep` the name is empty, as when somebody deletes it in order to type another.
      // The app must not take this moment for a customer without a name. If the phone is asked for
      // its place here, the answer arrives before the new name does.
      (site.customer ??= {}).name = '';
      phone.engine.typedReadings.keep();
      if (asked.at(-1) === now) await answer();
      Object.assign(site.customer, { name });
      // Without an address in the step, the one that is there stays: "type Bob" after "type Ann, 4
      // Elm" leaves 4 Elm on the form, and the visit has to settle whether it may be Bob's. The
      // other way round, "type , 9 Oak" gives an empty name with an address.
      if (address) Object.assign((site.location ??= {}), { address });
      phone.engine.typedReadings.keep();
      phone.engine.visit.settleCustomer();
    },
    /** Types a phone number on the customer's form, which stays open. */
    phone(number) {
      phone.engine.visit.noteCustomer();
      (phone.globals.siteOf(STAGING)!.customer ??= {}).phone = number;
    },
    choose(siteKey, isNew = false) {
      // The visit is told while `siteKey` still points to the previous customer's site. After the
      // next line the project itself would no longer say where he was.
      phone.engine.visit.chooseSite(siteKey, isNew);
      phone.globals.projects[STAGING].siteKey = siteKey;
    },
    /** "+", which leads to a site without a name. */
    add: (siteKey) => deeds['choose'](siteKey, true),
    /** The list of sites names those that have no name. */
    list: () => void (phone.globals.sites[STAGING].site_name ||= 'Site'),
    reset: () => resetSettings(phone.engine),
    restart: async () => (phone = await start(phone.globals)),
    evacuate(evacuation_time) {
      // The time is how long the pump has run, so "10:20 evacuate 0:30" means a start at about
      // 9:50. Several tables depend on this difference, because the start and not the arrival of
      // the results tells at whose house the pump stood. The results go straight into the project,
      // with no word to the visit.
      const results = { evacuation_time, evacuation_pdf: btoa(evacuation_time), zephlon_evacuation_completed: true };
      Object.assign(phone.globals.projects[STAGING], results);
    },
    /** Begins an evacuation in the vacuum gauge's own app, which hands over the results later. */
    vacuum() {
      // Replaces the result of the next call of `Date.now` only, so that the evacuation begins at
      // the time of the script. With the real time, its start would lie decades after a day that
      // begins at 0 ms. The promise below isn't awaited, since the results come with a later
      // `evacuate`, if at all.
      vi.spyOn(Date, 'now').mockReturnValueOnce(now);
      void phone.globals.beginEvacuation();
    },
    /** The pounds that were weighed in a guided charge; with "live", it still follows the readings. */
    charge(what) {
      const { engine } = phone;
      const [pounds, isLive] = what.split(' ');
      // Sets the state of a charge in step 7 without going through the steps before it. The number
      // is logged with the sign that the script gives it. "charge -1.37 live" leaves a charge that
      // follows the readings, "charge -1.37" one that doesn't, and `keepCharge` stores either, so
      // that it can be taken up again after a restart.
      engine.charge_airflow_current_step = 7;
      engine.charge_airflow_precheck = !!isLive;
      engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: Number(pounds), tank: null }];
      keepCharge(engine);
    },
    // Replaces all the notes, so a script repeats the earlier lines to keep them: "note Fan"
    // followed by "note Fan/Gate 12" adds one line. A slash is a line break.
    note: (lines) => Object.assign(phone.globals.projects[STAGING], { notes: lines.replaceAll('/', '\n') }),
    // Begins an entry and doesn't end it. The form counts as open until another deed, such as
    // `leave` or `type`, calls `settleCustomer`, even if that is the next morning.
    open: () => phone.engine.visit.noteCustomer(),
    /** A name, on a form that stays open. */
    write(name) {
      phone.engine.visit.noteCustomer();
      (phone.globals.siteOf(STAGING)!.customer ??= {}).name = name;
    },
    /** The app marks what has been done. */
    complete: () => Object.assign(phone.globals.projects[STAGING], { quick_tests_completed: true }),
    // An empty text ends the demo. That is why scripts write "demo " with a space at their end.
    demo: (set) => (set ? loadDemoSet(phone.engine, set as DemoName) : forgetDemo(phone.engine)),
    back: () => phone.engine.typedReadings.returnFromDemo(),
    permit: (permit_number) => Object.assign(phone.engine.title24.project_information, { permit_number }),
    ducts(tested_cfm) {
      Object.assign(phone.engine.title24.duct_test, { duct_test_type: 'cooling', tested_cfm });
      // Stores the answer in the records. The test about furnace and ducts reads it back from
      // there with `loadTitle24`, so an answer that was just put on the form would not count.
      saveTitle24(phone.engine);
    },
    furnace(furnace_input) {
      Object.assign(phone.engine.title24.system_information, { furnace_input });
      saveTitle24(phone.engine, 'furnace_input');
    },
    /** The site's map enters the address where the phone is. */
    find(address) {
      phone.engine.visit.noteCustomer();
      const site = phone.globals.siteOf(STAGING)!;
      // An address that is there already stays as it is. The coordinates are 38 and -121 whatever
      // the last `at` said. Unlike `type`, this also sets `googleAddress` and the coordinates,
      // which is how an address found by the phone differs in the records from one that was typed.
      if (!site.location?.address) {
        const location = { address, city: 'Davis', state: 'CA', zip: '95616' };
        Object.assign(site, { location, googleAddress: lineOf(location), latitude: 38, longitude: -121 });
      }
      phone.engine.visit.settleCustomer();
    },
    /** Moves the site's pin to a house in that latitude. */
    drag(what) {
      const [latitude, address] = what.split(', ');
      phone.engine.visit.noteCustomer();
      const location = { address, city: 'Davis', state: 'CA', zip: '95616' };
      // Replaces address and coordinates, also where there are some. A pin that moves from 38 to
      // 38.001, about 110 m, is expected to correct the site; one that moves to 38.1, about 11 km,
      // leads to the next customer's house.
      Object.assign(phone.globals.siteOf(STAGING)!, {
        location,
        googleAddress: lineOf(location),
        latitude: Number(latitude),
      });
      phone.engine.visit.settleCustomer();
    },
    /** The energy code's form asks for the address, too. */
    house(address) {
      phone.engine.visit.noteCustomer();
      // The same address goes to the site and to the form of the energy code. The form stays open
      // until `leave`, so a permit number that is typed last on it arrives just before
      // `settleCustomer` sorts out what was the previous customer's.
      Object.assign((phone.globals.siteOf(STAGING)!.location ??= {}), { address });
      Object.assign(phone.engine.title24.project_information, { address, city: 'Davis' });
      phone.engine.typedReadings.keep();
    },
    /** Leaves a form right after the last letter was typed. */
    leave(permit_number) {
      if (permit_number) Object.assign(phone.engine.title24.project_information, { permit_number });
      phone.engine.visit.settleCustomer();
    },
    unit: (condenser_serial) => Object.assign(phone.globals.equipmentOf()!, { condenser_serial }),
    stages: () => Object.assign(phone.globals.equipmentOf()!, { multi_stage_heat_system: true }),
    make: (condenser_make) => Object.assign(phone.globals.equipmentOf()!, { condenser_make }),
    refrigerant(name) {
      makeRefrigerantActive(phone.engine, name);
      // The record gets a copy, so a later change of the engine's own refrigerant object doesn't
      // reach it.
      phone.globals.equipmentOf(STAGING)!.refrigerant = { ...phone.engine.refrigerant };
    },
    // Sets the value without `noteTyped`, unlike `airflow` and `head`. So the value itself is all
    // that the app can go by. Rows in which the same number is typed again for another customer
    // use `head` for that reason.
    suction: (pressure) => Object.assign(phone.engine.data, { pressure_evaporator: Number(pressure) }),
    /** An instrument sends the suction pressure. */
    probe(pressure) {
      // The sender is noted before its value arrives, and the value is then marked with the same
      // label in `source`, so the reading counts as sent by an instrument and not as typed.
      // `silence` has to name the same label and reading to end the sending.
      noteSender(phone.engine, 'cooling', 'pressure_evaporator', { label: 'Fieldpiece', slot: null });
      deeds['suction'](pressure);
      phone.engine.source.pressure_evaporator = 'Fieldpiece';
      phone.engine.runCalculations('Fieldpiece');
    },
    sleep: (minutes) => void (now += Number(minutes) * MINUTE),
    silence: () => stopSending(phone.engine, 'cooling', 'pressure_evaporator', 'Fieldpiece'),
    airflow(cfm) {
      phone.engine.data.airflow = Number(cfm);
      phone.engine.visit.noteTyped('data', 'airflow');
    },
    capture: () => Object.assign(phone.engine.data, { pressure_condenser_captured: 1 }),
    head(pressure) {
      phone.engine.data.pressure_condenser = Number(pressure);
      phone.engine.visit.noteTyped('data', 'pressure_condenser');
    },
    /** Gives a test, by its number, to another customer of the quick tests, or to a saved one by his key. */
    async give(what) {
      const [number, to] = what.split(' ');
      const { globals, engine } = phone;
      const { tests = [] } = globals.projects[STAGING];
      const nameAt = (key: string) => globals.sites[key].customer?.name;
      // The second word is first taken as the name of a customer whom the quick tests have served,
      // and otherwise as the key of a saved site. "give 3 Bob" finds Bob's site by his name; "give
      // 2 bakery" falls through to the key, since the name there is "Bakery" with a capital. Tests
      // are counted from 1 in the scripts.
      const site = servedSites(globals).find((key) => nameAt(key) === to) ?? to;
      await engine.visit.giveTest(tests[Number(number) - 1], site);
    },
    /** Names the customer of the latest test on that test's page. */
    tell(name) {
      const { engine, globals } = phone;
      engine.visit.noteCustomer();
      Object.assign((globals.siteOf(STAGING)!.customer ??= {}), { name });
      // One `keep` passes with the new name before the visit hears on which test's page it was
      // typed. `nameByTest` ends the entry here, where the other forms call `settleCustomer`.
      phone.engine.typedReadings.keep();
      engine.visit.nameByTest(globals.projects[STAGING].tests!.at(-1)!);
    },
    /** Says that a test is of another unit than the others, and types its serial number. */
    other(what) {
      const [number, serial] = what.split(' ');
      const { engine, globals } = phone;
      const test = globals.projects[STAGING].tests![Number(number) - 1];
      // The test gets a unit of its own first, so the serial number below reaches that one and not
      // the unit of the other tests. What is changed between `beginCorrection` and `end` belongs
      // to the test with that timestamp and is no entry about the present system.
      engine.visit.partUnit(test);
      const end = engine.visit.beginCorrection(Number(test.timestamp_created));
      correctedNameplate(globals, test, {}).condenser_serial = serial;
      end();
    },
    /** Begins a project, and comes back to the quick tests. */
    project(key) {
      newProjectRecords(phone.globals, { name: key }, new Date(), key);
      phone.engine.visit.leaveFor(key, true);
    },
    /** Corrects the customer's name on the page of a test. */
    correct(what) {
      const [number, name] = what.split(' ');
      const { engine, globals } = phone;
      const { testInfo = {}, timestamp_created } = globals.projects[STAGING].tests![Number(number) - 1];
      const end = engine.visit.beginCorrection(Number(timestamp_created));
      // The name goes to the site of the test's own visit, which may be an earlier customer's.
      // `type` would write it to the present site.
      (globals.siteOf(visitOf(testInfo))!.customer ??= {}).name = name;
      end();
    },
    mode(mode) {
      // Both have to hold the new mode before `noteMode` runs, which is given just the engine.
      phone.globals.mode = phone.engine.mode = mode as TestMode;
      noteMode(phone.engine);
    },
  };
  return {
    asked,
    get globals() {
      return phone.globals;
    },
    get engine() {
      return phone.engine;
    },
    /** Plays a day, such as "8:00 type Ann | 8:30 test". 32:00 is 8:00 on the next morning. */
    async live(day: string) {
      for (const step of day.split(' | ')) {
        // Splits "8:40 at 38.1 900" into 8, 40, `at` and "38.1 900". The rest keeps its spaces and
        // commas for the deed. A step that doesn't have this form gives null here, and the test
        // fails at once.
        const [, hours, minutes, deed, what] = /^(\d+):(\d+) (\w+) ?(.*)$/.exec(step)!;
        // The app does this each second.
        for (const next = (Number(hours) * 60 + Number(minutes)) * MINUTE; now < next; now += MINUTE) {
          // Runs once a minute up to the time of the step but not at it, as the step has its own
          // `keep` after the deed. If the clock is later already, for instance after `sleep`, no
          // minute passes and the deed runs at once. A search that began in this minute is
          // awaited, so the place is known in the next one.
          phone.engine.typedReadings.keep();
          if (asked.at(-1) === now) await answer();
        }
        await deeds[deed](what);
        phone.engine.typedReadings.keep();
        if (asked.at(-1) === now) await answer();
      }
    },
    /** For each test: the serial number that it has itself, or else that of its system's record. */
    serials: () =>
      phone.globals.projects[STAGING].tests?.map(({ testInfo }) => {
        const { condenser_serial: serial } = testInfo!['equipment'] as EquipmentRecord;
        return serial || phone.globals.equipmentOf(visitOf(testInfo!))?.condenser_serial || '';
      }),
    /** For each test: whom its report names, and how many photos it shows. */
    reports: () =>
      phone.globals.projects[STAGING].tests?.map(({ testInfo }) => {
        const visit = visitOf(testInfo!);
        const { customer, location } = phone.globals.siteOf(visit) ?? {};
        const photos = Object.values(phone.globals.equipmentOf(visit)?.photos ?? {}).flatMap(
          (section) => section.photos,
        );
        const { name, first_name } = customer ?? {};
        // Empty parts and a count of 0 drop out: a name with one photo reads "Ann, 1", a photo
        // without a name "1", and a visit with nothing gives an empty text. The photos are those
        // of the visit's system, so two tests of one visit both show the same number.
        return [name || first_name, location?.address, photos.length].filter(Boolean).join(', ');
      }),
  };
}

// One text is expected for each test, in the order of the tests. In the first row they are 90
// minutes apart, so "Bob", typed ten minutes after the second one, names that one alone. "Bob
// Miller", typed three minutes after "Ann Lee", counts as a correction and names the test of 8:00.
// Customers without a test don't appear, such as Eve, who is typed at 10:00 after the last test.
it.each<[string, reports: string[]]>([
  ['8:00 type Ann | 8:30 test | 10:00 test | 10:10 type Bob', ['Ann', 'Bob']],
  ['8:00 type Ann | 8:30 test | 10:00 type Bob | 10:30 test', ['Ann', 'Bob']],
  ['8:00 type Ann | 8:10 test | 8:50 test | 10:00 test | 10:20 test | 10:30 type Bob', ['Ann', 'Ann', 'Bob', 'Bob']],
  // The technician names the customers after their tests.
  ['8:00 test | 8:10 test | 8:20 type Ann | 9:30 test | 9:55 test | 10:00 type Bob', ['Ann', 'Ann', 'Bob', 'Bob']],
  ['8:00 test | 8:20 choose bakery | 9:30 test | 9:40 choose school', ['Bakery', 'School']],
  // The next customer is entered before the drive, which may be short or long.
  ['8:00 type Ann | 8:30 test | 8:40 type Bob | 9:10 test | 9:20 type Eve', ['Ann', 'Bob']],
  ['8:00 type Ann | 8:30 test | 8:40 type Bob | 9:50 test | 10:00 type Eve', ['Ann', 'Bob']],
  // Ann is named between two of her tests.
  ['8:00 test | 8:10 type Ann | 8:25 test | 9:30 test | 9:40 type Bob', ['Ann', 'Ann', 'Bob']],
  // The next customer's house is known to be far away.
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 8:15 test | 8:20 choose mill | 9:20 at 38.5 | 9:30 test',
    ['Ann', 'Ann', 'Mill'],
  ],
  // The phone errs for a moment, while the technician types a reading.
  [
    '7:00 at 38 | 8:00 test | 8:01 type Ann | 8:25 at 38.2 | 8:26 photo | 8:40 at 38.206 | 8:41 suction 120 | 8:43 at 38.2 | 9:05 test | 9:06 type Bob',
    ['Ann', 'Bob, 1'],
  ],
  // A name that is changed within minutes is a correction.
  ['8:00 test | 8:25 type Ann Lee | 8:28 type Bob Miller', ['Bob Miller']],
  ['8:00 test | 8:05 choose bakery | 8:06 choose school', ['School']],
  // The first name is typed long after a test.
  ['8:00 test | 11:00 test | 11:10 type Ann', ['', 'Ann']],
  ['8:00 test | 9:15 type Ann | 9:40 test', ['Ann', 'Ann']],
  ['16:00 test | 32:00 type Ann | 32:10 test', ['', 'Ann']],
  ['8:00 test | 9:30 test | 32:00 restart | 32:10 choose bakery | 32:20 test', ['', '', 'Bakery']],
  // A name is corrected, completed, deleted or replaced.
  ['8:00 type Smith | 8:30 test | 12:00 type Smyth, 4 Elm', ['Smyth, 4 Elm']],
  ['8:00 type Smith | 8:30 test | 9:00 type Ann Smith', ['Ann Smith']],
  ['8:00 type Smith, 4 Elm | 8:30 test | 9:00 type Smith, 9 Oak | 9:10 test', ['Smith, 4 Elm', 'Smith, 9 Oak']],
  ['8:00 type Store 1 | 8:30 test | 9:00 type Store 2', ['Store 1']],
  ['8:00 type Ann | 8:30 test | 8:40 type  | 8:50 test', ['Ann', '']],
  ['8:00 type Ann | 8:30 test | 12:00 type Anne | 13:00 test | 18:00 type Bob', ['Anne', 'Anne']],
  ['8:00 test | 8:01 list | 8:30 type Ann', ['Ann']],
  // The customers are known only by their addresses. Beside a name, another number is a correction.
  ['8:00 type , 4 Elm Street | 8:30 test | 10:00 type , 9 Oak Street | 10:30 test', ['4 Elm Street', '9 Oak Street']],
  ['8:00 type , 4 Elm Street | 8:30 test | 10:00 type , 9 Elm Street | 10:30 test', ['4 Elm Street', '9 Elm Street']],
  ['8:00 type , 4 Elm Street | 8:30 test | 10:00 type , 4 Elm St. | 10:30 test', ['4 Elm St.', '4 Elm St.']],
  ['8:00 type Ann, 4 Elm Street | 8:30 test | 10:00 type Ann, 6 Elm Street', ['Ann, 6 Elm Street']],
  // The phone has found the address of a customer without a name.
  ['8:00 test | 8:10 find 4 Elm | 8:11 add lot | 8:12 type Ann', ['Ann']],
  ['8:00 test | 8:10 find 4 Elm | 8:12 type Ann', ['Ann, 4 Elm']],
  ['8:00 test | 8:10 find 4 Elm | 8:50 type Ann | 9:10 test', ['Ann, 4 Elm', 'Ann, 4 Elm']],
  ['8:00 test | 8:10 find 4 Elm | 9:30 test | 9:40 type Bob', ['4 Elm', 'Bob']],
  ['8:00 test | 8:10 find 4 Elm | 9:30 type , 9 Oak | 9:40 test', ['4 Elm', '9 Oak']],
  ['8:00 test | 8:10 find 4 Elm | 13:00 type Bob | 13:10 test', ['4 Elm', 'Bob']],
  ['8:00 test | 8:10 find 110 Main | 8:55 type , 5112 Park | 9:05 test', ['110 Main', '5112 Park']],
  ['8:00 test | 8:10 find 110 Main | 8:15 type , 112 Main | 8:25 test', ['112 Main', '112 Main']],
  // The next customer lives next door.
  ['8:00 test | 8:05 type Ann | 8:20 test | 8:35 type Bob | 9:10 test', ['Ann', 'Bob', 'Bob']],
  [
    '8:00 test | 8:05 choose bakery | 8:18 test | 8:21 choose school | 8:34 test | 8:38 type Eve',
    ['Bakery', 'School', 'Eve'],
  ],
  // The next customer is entered soon after the tests, before the drive.
  ['8:00 test | 8:01 type Ann | 8:07 test | 8:13 test | 8:15 type Bob | 8:50 test', ['Ann', 'Ann', 'Ann', 'Bob']],
  // Another flat is another customer, also under one landlord's name.
  [
    '8:00 test | 8:05 type Fox, 4 Elm Apt 1 | 8:18 test | 8:21 type Fox, 4 Elm Apt 2',
    ['Fox, 4 Elm Apt 1', 'Fox, 4 Elm Apt 2'],
  ],
  [
    '8:00 choose bakery | 8:01 type Bakery, 4 Elm #1 | 8:10 test | 8:20 type Bakery, 4 Elm #2 | 8:25 test',
    ['Bakery, 4 Elm #1', 'Bakery, 4 Elm #2'],
  ],
  ['8:00 type Fox, 4 Elm #4 B | 8:10 test | 8:20 type Fox, 4 Elm Apt. 4b', ['Fox, 4 Elm Apt. 4b']],
  ['8:00 type Fox, 4 Elm #4 | 8:10 test | 8:20 type Fox, 4 Elm #4 B', ['Fox, 4 Elm #4 B']],
  ['8:00 type Fox, 4 Elm #1 | 8:10 test | 8:20 type Fox, 4 Elm #12', ['Fox, 4 Elm #1']],
  // The technician enters a nameplate or takes a photo at home, or over lunch.
  ['7:00 at 38 | 8:00 test | 9:20 at 38.3 | 9:30 unit A-1 | 9:31 photo | 9:40 type Ann', ['Ann, 1']],
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 9:00 at 38.05 | 9:05 photo | 9:30 at 38.1 | 9:35 photo | 9:50 test | 9:55 type Bob',
    ['Ann, 1', 'Bob, 1'],
  ],
  // The technician fetches a part, and comes back.
  [
    '7:00 at 38 | 8:00 test | 8:20 at 38.05 | 8:21 photo | 8:50 at 38 | 9:20 test | 9:25 type Ann',
    ['Ann, 1', 'Ann, 1'],
  ],
  // What was entered on arrival belongs to the next customer, who is named there later.
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 9:00 at 38.1 | 9:10 photo | 11:30 type Bob | 11:40 test',
    ['Ann', 'Bob, 1'],
  ],
  // A form was left open over night.
  ['16:00 test | 16:10 open | 32:00 type Ann | 32:10 test', ['', 'Ann']],
  // Far from the previous house, the next customer begins with the first test there.
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 8:20 at 38.1 | 8:30 test | 9:20 test | 9:25 type Bob',
    ['Ann', 'Bob', 'Bob'],
  ],
  ['7:00 at 38 | 8:00 test | 8:05 type Ann | 8:20 at 38.1 | 8:30 test | 9:30 test', ['Ann', '', '']],
  ['7:00 at 38 | 8:00 test | 8:05 type Ann | 8:20 at 38.02 | 8:30 test', ['Ann', '']],
  // The next customer begins at once, since the report may be sent right after the test.
  ['7:00 at 38 | 7:30 type Ann | 8:00 test | 9:30 at 38.1 | 9:30 test', ['Ann', '']],
  // A customer who was named before his tests may have a large site, but not one of 2 km.
  ['7:00 at 38 | 7:30 type School | 8:00 test | 8:20 at 38.008 | 8:50 test | 9:45 type Bob', ['School', 'School']],
  ['7:00 at 38 | 7:30 type Ann | 8:00 test | 8:20 at 38.018 | 8:50 test | 9:45 type Bob', ['Ann', 'Bob']],
  // The phone's places tell the drive from a repair, which may take longer.
  [
    '7:00 at 38 | 8:00 test | 8:40 type Ann | 9:00 at 38.1 | 9:10 test | 9:50 type Bob | 10:10 at 38.2 | 10:20 test | 11:00 type Eve',
    ['Ann', 'Bob', 'Eve'],
  ],
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 9:30 test | 9:35 type Bob | 10:00 at 38.1 | 10:20 test',
    ['Ann', 'Ann', 'Bob'],
  ],
  [
    '7:00 at 38 | 8:00 test | 8:10 type Ann | 9:30 at 38.1 | 9:31 unit B-2 | 9:32 photo | 10:20 test | 10:25 type Bob',
    ['Ann', 'Bob, 1'],
  ],
  ['7:00 at 38 | 7:50 type Ann | 8:00 test | 8:50 photo | 8:55 type Bob | 9:10 at 38.1 | 9:20 test', ['Ann, 1', 'Bob']],
  // The next customer is named on arrival, after a long repair at the previous customer's house.
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 9:30 photo | 9:50 at 38.1 | 9:55 type Bob | 10:00 test',
    ['Ann, 1', 'Bob'],
  ],
  // Both customers live in one town, 1 km apart.
  ['7:00 at 38 | 7:50 type Ann | 8:00 test | 9:00 at 38.01 | 9:40 test | 9:45 type Bob', ['Ann', 'Bob']],
  ['7:00 at 38 | 7:50 type Ann | 8:00 test | 9:00 at 38.01 | 9:40 test | 9:45 choose bakery', ['Ann', 'Bakery']],
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 9:00 at 38.01 | 9:10 unit B-2 | 9:50 type Bob | 9:55 test',
    ['Ann', 'Bob'],
  ],
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 9:20 photo | 9:40 at 38.01 | 9:50 photo | 10:05 test | 11:15 test | 11:20 type Bob',
    ['Ann, 1', 'Bob, 1', 'Bob, 1'],
  ],
  // A guided charge was left open at the previous customer's house.
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 test | 8:30 charge -1.37 live | 8:40 photo | 9:05 at 38.1 | 9:06 photo | 9:15 test | 9:40 type Bob',
    ['Ann, 1', 'Bob, 1'],
  ],
  // Ann's name and a photo were entered before the drive to her.
  ['7:00 at 38 | 7:50 type Ann | 7:55 photo | 8:30 at 38.1 | 8:40 test', ['Ann, 1']],
  // Ann's system was only evacuated, and the test at the next house isn't hers.
  [
    '7:00 at 38 | 7:50 type Ann | 8:00 photo | 8:05 vacuum | 8:35 evacuate 0:30 | 9:10 at 38.1 | 9:20 photo | 9:50 test | 9:55 type Bob',
    ['Bob, 1'],
  ],
  // The phone knows its place only roughly: it may still be at the same house.
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 8:40 at 38.0055 450 | 8:41 photo | 8:50 at 38 | 8:51 test',
    ['Ann, 1', 'Ann, 1'],
  ],
  // Notes may be written at home.
  ['7:00 at 38 | 8:00 test | 8:05 type Ann | 10:00 at 38.1 | 10:05 note Dog | 10:10 type Anne', ['Anne']],
  // The phone knows its place only roughly, or finds it late: while a form is open, or after a customer was named.
  ['7:00 at 38 | 8:00 test | 8:05 type Ann | 8:30 at 38.1 900 | 8:40 test', ['Ann', 'Ann']],
  [
    '7:00 at 38 | 8:00 type Ann | 8:01 test | 8:20 at 38.1 | 8:25 note Dog | 8:40 at 38.1 900 | 8:50 photo | 9:05 test',
    ['Ann, 1', 'Ann, 1'],
  ],
  ['8:00 type Ann | 8:10 test | 8:12 at 38 | 9:20 at 38.1 | 9:30 test', ['Ann', '']],
  ['8:00 type Ann | 8:10 test | 9:20 at 38.1 | 9:25 photo | 9:45 type Bob | 9:50 test', ['Ann', 'Bob, 1']],
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 8:30 search | 8:40 test | 8:41 open | 8:42 at 38.1 | 8:45 type Bob',
    ['Ann', 'Bob'],
  ],
  [
    '7:00 at 38 | 8:00 test | 8:05 type Ann | 8:30 search | 8:40 test | 8:42 type Bob | 8:43 at 38.1 | 8:50 test',
    ['Ann', 'Bob', 'Bob'],
  ],
  // The first customer is known only by the address that the phone has found.
  ['7:00 at 38 | 8:00 test | 8:10 find 4 Elm | 9:20 at 38.1 | 9:30 test', ['4 Elm', '']],
  ['7:00 at 38 | 8:00 test | 8:10 find 4 Elm | 9:20 at 38.1 | 9:30 test | 9:40 type Bob', ['4 Elm', 'Bob']],
  ['8:00 test | 8:45 find 4 Elm | 8:46 choose bakery', ['Bakery']],
  ['8:00 test | 8:10 find 4 Elm | 8:50 test | 8:55 choose bakery', ['Bakery', 'Bakery']],
  ['8:00 test | 8:10 find 4 Elm | 8:50 choose bakery | 9:30 test', ['4 Elm', 'Bakery']],
  // The chosen customer lives at the house that was tested.
  ['7:00 at 38.5 | 8:00 test | 8:10 find 4 Elm | 8:50 choose mill', ['Mill']],
  // A new site is added after the drive.
  ['8:00 test | 8:10 find 4 Elm | 9:20 add lot | 9:30 test', ['4 Elm', '']],
  // The site's pin is corrected, or moved to the next house.
  ['8:00 test | 8:10 find 4 Elm | 9:20 drag 38.001, 6 Elm', ['6 Elm']],
  ['8:00 test | 8:10 find 4 Elm | 8:40 drag 38.1, 9 Oak | 8:50 test', ['4 Elm', '9 Oak']],
  // A saved site is chosen again, or another customer is typed over its own.
  ['8:00 choose bakery | 8:30 test | 32:00 choose bakery | 32:02 choose school', ['Bakery']],
  ['8:00 choose bakery | 8:30 test | 10:00 choose school | 12:00 choose bakery | 12:01 choose school', ['Bakery']],
  ['8:00 choose bakery | 8:30 test | 10:00 type Bob | 10:30 test', ['Bakery', 'Bob']],
  ['8:00 choose bakery | 8:01 type Baker | 8:30 test', ['Baker']],
  ['8:00 choose villa | 8:30 test | 10:30 type Bob Jones, 9 Oak | 10:40 test', ['Vera', 'Bob Jones, 9 Oak']],
  // What is typed the next morning belongs to another visit.
  ['17:00 type Ann | 17:30 test | 32:00 type Ann, 4 Elm', ['Ann']],
  ['17:00 type Ann | 17:30 test | 32:00 type Bob, 4 Elm', ['Ann']],
  // An added site belongs to another customer, even before that one is named.
  ['8:00 test | 8:10 choose lot | 8:30 test | 9:00 choose plot | 9:10 test | 9:20 type Bob', ['', '', 'Bob']],
  ['8:00 test | 8:10 choose lot | 8:11 choose plot | 8:20 type Bob', ['Bob']],
  // "+" never corrects a name: it adds the next customer, or the one who was tested without a name.
  ['8:00 test | 8:05 type Ann, 4 Elm | 8:07 add lot | 8:09 type Bob | 9:30 test', ['Ann, 4 Elm', 'Bob']],
  ['8:00 test | 8:05 choose bakery | 8:07 add lot | 9:30 test | 9:35 type Bob', ['Bakery', 'Bob']],
  ['8:00 test | 8:05 add lot | 8:07 add plot | 8:09 type Bob | 9:30 test', ['', 'Bob']],
  ['8:00 test | 8:05 add lot | 8:07 type Ann', ['Ann']],
  ['8:00 test | 8:05 type Ann | 8:18 test | 8:23 add lot | 8:25 type Bob | 9:30 test', ['Ann', 'Bob', 'Bob']],
  ['8:00 type Ann | 8:30 test | 10:00 test | 10:05 add lot | 10:07 type Bob', ['Ann', 'Bob']],
  ['8:00 test | 8:05 add lot | 8:06 choose bakery', ['Bakery']],
  // Two units of one house are tested, and the app is restarted in between.
  ['8:00 type Ann | 8:30 test | 8:40 reset | 9:00 test | 9:10 restart | 9:30 test', ['Ann', 'Ann', 'Ann']],
  ['8:00 test | 8:10 restart | 8:20 test | 8:30 type Ann', ['Ann', 'Ann']],
  // After four hours without work, the next customer begins.
  ['8:00 type Ann | 11:00 test | 14:50 test | 18:55 test', ['Ann', 'Ann', '']],
  ['8:00 type Ann | 11:00 test | 15:10 restart | 15:20 test', ['Ann', '']],
  ['8:00 choose bakery | 8:30 test | 13:00 test', ['Bakery', '']],
  ['17:00 type Ann | 17:30 test | 32:00 restart | 32:01 type Bob | 32:10 test', ['Ann', 'Bob']],
  // Photos go with their customer.
  ['8:00 photo | 8:05 type Ann | 10:00 test | 10:20 photo', ['Ann, 2']],
  [
    '8:00 type Ann | 8:30 test | 8:35 photo | 10:00 photo | 10:05 type Bob | 10:30 test | 10:35 photo',
    ['Ann, 1', 'Bob, 2'],
  ],
  ['8:00 type Ann | 8:30 photo | 8:40 test | 8:50 reset | 9:00 photo | 9:10 test', ['Ann, 1', 'Ann, 1']],
  ['8:00 photo | 8:10 test | 11:00 photo | 11:10 test | 11:20 restart | 11:30 type Ann', ['1', 'Ann, 1']],
  // The first customer has no name.
  ['8:00 test | 8:10 find 4 Elm | 13:00 test', ['4 Elm', '']],
  ['8:00 type , 4 N Elm | 8:30 test | 10:00 type , 4 N Oak | 10:30 test', ['4 N Elm', '4 N Oak']],
  ['8:00 test | 8:10 find 4 Elm | 8:50 test | 9:40 type , 9 Oak | 9:50 test', ['4 Elm', '4 Elm', '9 Oak']],
  ['8:00 test | 8:10 find 4 Elm | 9:20 test | 9:45 type , 9 Oak', ['4 Elm', '9 Oak']],
  ['8:00 test | 8:25 find 110 Main | 8:27 type , 112 Main', ['112 Main']],
  ['8:00 test | 8:20 photo | 9:10 test | 10:05 test | 10:10 type Bob', ['1', 'Bob', 'Bob']],
  // The phone finds its place after Ann was named there, or the next customer is known only by his address.
  [
    '7:00 at 38 | 8:00 test | 8:30 search | 8:40 test | 8:42 type Ann | 8:43 at 38.1 | 8:50 test',
    ['Ann', 'Ann', 'Ann'],
  ],
  [
    '7:00 at 38 | 8:00 test | 8:10 type Ann | 8:20 at 38.1 | 8:30 test | 8:40 find 9 Oak | 8:50 test',
    ['Ann', '9 Oak', '9 Oak'],
  ],
  // Bob's name was typed in time, but the form was left only the next morning.
  ['16:00 test | 16:10 write Bob | 32:00 leave | 32:10 test', ['Bob', '']],
  // A guided charge was left open.
  ['8:00 test | 8:05 type Ann | 8:30 charge -1.37 live | 8:40 test | 9:35 test | 9:40 type Bob', ['Ann', 'Ann', 'Bob']],
  ['8:00 test | 8:05 type Ann | 8:10 charge -1.37 live | 8:55 test | 9:00 type Bob', ['Ann', 'Bob']],
  ['8:00 type Ann | 8:10 test | 9:20 test | 9:25 charge -1.37 live | 10:10 type Bob', ['Ann', 'Ann']],
  // The first name is typed at the next house: the test before the drive gets it, too.
  ['7:00 at 38 | 8:00 test | 8:49 at 38.1 | 8:50 type Bob | 9:00 test', ['Bob', 'Bob']],
  // The form stays open for a while after the name was typed.
  ['8:00 test | 8:10 find 23 Cedar | 8:11 write Bob | 8:50 leave', ['Bob, 23 Cedar']],
  // The third customer is chosen more than four hours after the first one.
  [
    '8:00 choose bakery | 8:10 complete test | 8:15 test | 9:30 choose school | 9:40 test | 12:33 choose villa | 12:34 open | 12:40 test',
    ['Bakery', 'School', 'Vera'],
  ],
  // Ann was tested under her name, so Bob's is no correction.
  ['8:00 type Ann | 8:02 test | 8:04 type Bob', ['Ann']],
])('each report names the customer of its test: %s', async (day, reports) => {
  // Places refine what the times say. For a customer who was named before his tests, a second test
  // at 38.008, about 900 m away, is still at his site; at 38.018, about 2 km away, it belongs to
  // the next one. Places with an accuracy of 900 m don't separate two tests at all, even if they
  // seem 11 km apart.
  const phone = await quickTests();
  await phone.live(day);
  // Long pauses end a visit without any entry. Tests at 11:00 and 14:50 are 3 hours 50 minutes
  // apart and both Ann's; the one at 18:55 comes 4 hours 5 minutes later and has no name. The
  // whole list is compared, so a test too many or too few fails as well.
  expect(phone.reports()).toEqual(reports);
});

describe('what was entered with the previous name', () => {
  // Number, name and address are entered in the same minute and make one entry, at a house that
  // the phone knows. The rows differ in what may still be the next person's. At 38.2 nothing of it
  // can be. At the same house, or without a known place, 4 Elm stays, for he may live there, too,
  // but the phone number goes. If the name is merely corrected, all of it stays.
  const ANN = '7:55 at 38 | 8:00 phone 0101 | 8:00 type Ann Lee, 4 Elm | 8:30 test';
  it.each([
    ['an hour later, at another house', `${ANN} | 9:30 at 38.2 | 9:30 type Bob`, 'Bob'],
    ['next door', `${ANN} | 9:00 type Bob`, 'Bob, 4 Elm'],
    [
      'where the phone does not know its place',
      `8:00 phone 0101 | 8:00 type Ann, 4 Elm | 8:30 test | 9:30 type Bob`,
      'Bob, 4 Elm',
    ],
    ['after his own number, on the same form', `${ANN} | 9:30 at 38.2 | 9:30 phone 0202 | 9:31 type Bob`, 'Bob, 0202'],
    ['with his own street', `${ANN} | 9:30 at 38.2 | 9:30 type Bob, 9 Oak`, 'Bob, 9 Oak'],
    ['though nobody has tested the previous one', `8:00 phone 0101 | 8:00 type Ann | 9:30 type Bob`, 'Bob'],
    ['not if his name is only corrected', `${ANN} | 9:30 at 38.2 | 9:30 type Anne Lee`, 'Anne Lee, 0101, 4 Elm'],
    ['not if it was typed minutes ago', `8:00 phone 0101 | 8:00 type Lee | 8:03 type Miller`, 'Miller, 0101'],
    [
      'far from the house of a saved customer',
      `8:00 at 38 | 8:00 choose mill | 8:01 phone 0101 | 8:01 house 4 Elm | 8:02 leave | 9:30 type Bob`,
      'Bob',
    ],
  ])('is gone when another person is named, unless it may be his: %s', async (_, day, expected) => {
    const phone = await quickTests();
    await phone.live(day);
    // Reads the site that is present at the end and not that of the test. What the previous
    // customer keeps for himself isn't looked at here, just what is left over on the form that the
    // next one gets.
    const { customer, location } = phone.globals.siteOf(STAGING)!;
    expect([customer?.name, customer?.phone, location?.address].filter(Boolean).join(', ')).toBe(expected);
  });
});

it.each(['8:01', '10:30'])('another name never overwrites a saved customer: %s', async (time) => {
  const phone = await quickTests();
  // The other name comes one minute after the choice, when it might pass for a correction, or two
  // and a half hours after it. In both cases it has to go to a site other than `villa`, and the
  // one test, at 10:40, must report it.
  await phone.live(`8:00 choose villa | ${time} type Bob Jones | 10:40 test`);
  expect(phone.globals.sites['villa'].customer).toMatchObject(SAVED.villa);
  expect(phone.reports()).toEqual(['Bob Jones']);
});

it.each([
  ['8:00 type Ann, 4 Elm | 8:02 add lot | 8:03 type Bob | 8:05 add plot', ['Ann', 'Bob']],
  ['8:00 type Ann, 4 Elm | 8:02 choose bakery', ['Ann']],
  ['8:00 choose school | 8:10 test | 8:30 type Ann, 4 Elm | 8:31 photo | 8:50 choose bakery', ['Ann']],
  ['17:00 type Ann, 4 Elm | 32:00 restart | 32:10 type Bob', ['Ann']],
  // Overwritten, tested, or known only by an address.
  ['8:00 type Ann, 4 Elm | 8:02 type Bob, 9 Oak', []],
  ['8:00 type Ann, 4 Elm | 8:30 test | 8:40 add lot', []],
  ['8:00 find 4 Elm | 8:02 choose bakery | 8:10 find 9 Oak | 8:12 choose school', []],
])('a customer who was only entered in advance stays among the sites: %s', async (day, names) => {
  const phone = await quickTests();
  await phone.live(day);
  // Leaves out the present site, those of past visits, and the customers who were saved from the
  // start. `lot` is let through although it existed, because it had no name: if it has one at the
  // end, somebody was entered there.
  const isAdded = (key: string): boolean =>
    key !== STAGING && !isOfPastVisit(key) && (!(key in SAVED) || key === 'lot');
  const listed = Object.entries(phone.globals.sites).filter(([key, { customer }]) => isAdded(key) && customer?.name);
  expect(listed.map(([, { customer }]) => customer?.name).sort()).toEqual(names);
  // A customer who was moved among the sites gets a numbered site name, such as "Site 3"; `lot`
  // has its own entry and is exempt. For an empty list this is true by itself, so the rows without
  // any name depend on the comparison above.
  expect(listed.every(([key, { site_name }]) => key === 'lot' || /^Site \d+$/.test(site_name ?? ''))).toBe(true);
});

it.each([
  ['8:30 test | 9:30 type Bob', '', ''],
  // The next customer was tested with them, or Ann's name is only corrected.
  ['8:30 test | 9:30 unit B-2 | 9:40 test | 9:45 type Bob', '_low_fire', 2],
  ['8:30 test | 8:31 type Anne', '_low_fire', 2],
] as const)("shows a stage and a circuit that the next customer's system has: %s", async (day, stage, circuit) => {
  const phone = await quickTests();
  // Both calls of `live` share one clock: this one ends at 8:10 with Ann named, and `day` goes on
  // from there. In between, her system gets two stages and two circuits, and `takeEntries` brings
  // them to the engine before one of each is made active.
  await phone.live('8:00 mode Gas Furnace | 8:10 type Ann');
  const { engine, globals } = phone;
  const stages = { heat_type: '90+ Furnace', multi_stage_heat_system: true };
  Object.assign(globals.equipmentOf()!, { ...stages, multi_circuit: true, num_of_circuits: 2 });
  takeEntries(engine);
  makeHeatingActive(engine, '_low_fire');
  makeCircuitActive(engine, 2);
  await phone.live(day);
  // After a test at 8:30, naming Bob at 9:30 takes the display back to no stage and no circuit. If
  // a test at 9:40 lies in between, low fire and circuit 2 stay, since his system was tested with
  // them.
  expect([engine.active_heating_stage_or_cell, engine.circuit_number]).toEqual([stage, circuit]);
});

it('gives each customer the nameplate, the notes and the evacuation that were entered at his house', async () => {
  const phone = await quickTests();
  phone.globals.equipmentOf()!.name = 'Attic';
  await phone.live('8:00 type Ann | 8:05 unit A-1 | 8:10 test | 8:15 evacuate 0:20 | 8:16 note Dog | 8:20 restart');
  await phone.live('9:50 unit B-2 | 10:00 test | 10:05 type Bob | 10:10 note Cat');
  const [ann, bob] = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => testInfo!);
  // Reads the records of a visit and not the test itself. Ann's notes are empty there although she
  // had "Dog", because her test holds them by now. Bob is still being served: his "Cat" is in the
  // project, and his test has none yet. The checks below look at both places for that reason.
  const of = (test: object) => {
    const { evacuation_time, notes } = projectOfVisit(phone.globals, visitOf(test));
    return [phone.globals.equipmentOf(visitOf(test))?.condenser_serial, evacuation_time || '', notes || ''];
  };
  expect([of(ann), of(bob)]).toEqual([
    ['A-1', '0:20', ''],
    ['B-2', '', 'Cat'],
  ]);
  expect([ann['notes'], bob['notes']]).toEqual(['Dog', '']);
  expect(evacuated(phone.globals)).toEqual([visitOf(ann)]);
});

it.each([
  ['8:00 type Ann | 8:10 test | 9:45 note Gate 12 | 9:55 test | 10:05 type Bob', ['', 'Gate 12']],
  ['8:00 type Ann | 8:10 test | 9:40 note Fan | 9:55 photo | 10:05 test | 10:15 type Bob', ['Fan', '']],
  ['8:00 type Ann | 8:10 test | 9:52 note Gate 12 | 9:55 photo | 10:05 test | 10:15 type Bob', ['', 'Gate 12']],
  ['8:00 type Ann | 8:10 test | 9:50 photo | 9:55 note Gate 12 | 10:40 test | 10:50 type Bob', ['', 'Gate 12']],
  [
    '8:00 type Ann | 8:10 test | 10:00 note Gate 12 | 10:15 evacuate 0:45 | 10:40 test | 10:45 type Bob',
    ['', 'Gate 12'],
  ],
  // The technician hasn't left yet, and the next customer lives nearby.
  [
    '7:00 at 38 | 7:50 type Ann | 8:10 test | 9:07 note Fan | 9:10 evacuate 0:45 | 9:20 at 38.05 | 9:25 test',
    ['Fan', ''],
  ],
  // The phone knows whether the technician had arrived when he wrote the note.
  [
    '7:00 at 38 | 8:00 type Ann | 8:10 test | 9:00 at 38.1 | 9:01 note Gate 12 | 9:10 unit B-2 | 9:40 test | 9:45 type Bob',
    ['', 'Gate 12'],
  ],
  [
    '7:00 at 38 | 8:00 type Ann | 8:10 test | 9:00 at 38.3 | 9:01 note Fan | 9:30 at 38.1 | 9:40 unit B-2 | 9:50 test',
    ['Fan', ''],
  ],
  // The next customer is entered before the drive, or the first one has no name.
  ['8:00 type Ann | 8:10 test | 9:00 note Fan | 9:02 type Bob | 9:40 test', ['Fan', '']],
  ['8:00 test | 8:05 type Ann | 8:12 note Fan | 8:15 choose bakery | 9:40 test', ['Fan', '']],
  ['8:00 test | 9:00 note Fan | 9:40 test | 9:45 type Bob', ['Fan', '']],
  // The next customer lives next door.
  ['8:00 test | 8:05 type Ann | 8:06 note Fan | 8:15 test | 8:17 note Fan/Dog | 8:20 type Bob', ['Fan', 'Dog']],
  ['8:00 type Ann | 8:10 test | 8:12 note Fan | 8:20 type Bob | 8:30 test', ['Fan', '']],
  ['8:00 test | 8:20 note Fan | 8:22 type Ann | 8:30 test | 8:33 type Bob', ['Fan', '']],
  // Nobody was served before the note.
  ['8:20 note Gate 12 | 8:30 choose bakery | 8:40 test', ['Gate 12']],
  ['8:20 note Gate 12 | 9:30 photo | 9:35 choose bakery | 9:40 test', ['Gate 12']],
  // The next customer's line is written below the previous customer's lines, or above them.
  [
    '8:00 type Ann | 8:30 test | 8:40 note Fan | 9:55 note Fan/Gate 12 | 10:00 test | 10:05 type Bob',
    ['Fan', 'Gate 12'],
  ],
  [
    '8:00 type Ann | 8:30 test | 8:40 note Fan//Dog | 10:00 test | 10:02 note OK/Fan//Dog | 10:05 type Bob',
    ['Fan//Dog', 'OK'],
  ],
  [
    '8:00 test | 8:05 type Ann | 8:40 note OK | 10:00 test | 10:02 note OK/OK | 10:03 restart | 10:05 choose villa',
    ['OK', 'OK'],
  ],
])(
  "each line of the notes belongs to the customer who was tested last, unless the next one's system is photographed before it or tested right after: %s",
  async (day, notes) => {
    // Worked times from the rows: after Ann's test at 8:10, "Fan" is written at 9:40 and the next
    // photo is taken at 9:55, 15 minutes later, so the line stays hers. "Gate 12" is written at
    // 9:52, three minutes before the same photo, and goes to Bob. With a known place, the house at
    // which the line was written decides instead.
    const phone = await quickTests();
    await phone.live(day);
    const tests = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => testInfo!);
    const of = (test: object) => projectOfVisit(phone.globals, visitOf(test)).notes;
    // Takes the notes of the test and, if it has none, those of its visit, so a row needn't say
    // where they are kept by then. Line breaks become slashes again, as in the scripts. Where both
    // customers have the same line, as with "OK/OK", each is expected to get one.
    expect(tests.map((test) => String(test['notes'] || of(test) || '').replaceAll('\n', '/'))).toEqual(notes);
  },
);

// The start of the pump is reckoned from its results. 0:45 at 9:00 means a start at 8:15, five
// minutes after Ann's test, so it is hers. 0:30 at 10:20 means 9:50, and goes to the next
// customer. If `vacuum` has told the start, that counts: begun at 8:15, the same 0:30 at 10:20 is
// Ann's, as the results came late.
it.each<[string, last: string[], next: string[]]>([
  // Each customer is named before his tests.
  [
    '8:00 type Ann | 8:10 test | 9:00 evacuate 0:45 | 9:05 note Fan | 9:08 type Bob | 10:50 test',
    ['0:45', 'Fan'],
    ['', ''],
  ],
  // The pump was started long after the previous customer's test.
  ['8:00 type Ann | 8:10 test | 10:20 evacuate 1:15 | 10:30 choose bakery | 10:50 test', ['', ''], ['1:15', '']],
  ['8:00 type Ann | 8:10 test | 10:20 evacuate 0:30 | 10:30 choose bakery | 10:50 test', ['', ''], ['0:30', '']],
  [
    '8:00 type Ann | 8:10 test | 9:45 photo | 10:20 evacuate 0:30:10 | 10:30 restart | 10:35 type Bob | 10:50 test',
    ['', ''],
    ['0:30:10', ''],
  ],
  // The results of an evacuation may arrive late.
  [
    '8:00 type Ann | 8:10 test | 8:15 vacuum | 10:20 evacuate 0:30 | 10:30 type Bob | 10:50 test',
    ['0:30', ''],
    ['', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 9:45 vacuum | 10:20 evacuate 0:30 | 10:30 type Bob | 10:50 test',
    ['', ''],
    ['0:30', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 8:20 note 12 | 10:28 note 12, new fan | 10:30 type Bob | 10:50 test',
    ['', '12, new fan'],
    ['', ''],
  ],
  // Each customer is named after his tests.
  ['8:10 test | 8:15 type Ann | 8:35 evacuate 0:20 | 10:50 test | 10:55 type Bob', ['0:20', ''], ['', '']],
  ['8:10 test | 8:15 type Ann | 10:20 evacuate 0:30 | 10:50 test | 10:55 type Bob', ['', ''], ['0:30', '']],
  [
    '8:10 test | 8:15 type Ann | 10:20 evacuate 0:30 | 10:25 restart | 10:50 test | 10:55 type Bob',
    ['', ''],
    ['0:30', ''],
  ],
  [
    '8:10 test | 8:15 type Ann | 10:20 evacuate 0:30 | 10:50 test | 10:54 open form | 10:55 type Bob',
    ['', ''],
    ['0:30', ''],
  ],
  // The phone knows that the pump stands at the next customer's house.
  [
    '7:00 at 38 | 8:00 vacuum | 8:50 evacuate 0:45 | 8:55 test | 9:20 at 38.1 | 9:25 vacuum | 10:10 evacuate 0:40 | 10:20 test',
    ['0:45', ''],
    ['0:40', ''],
  ],
  [
    '7:00 at 38 | 7:50 type Ann | 8:50 evacuate 0:45 | 8:55 test | 9:20 at 38.1 | 9:25 vacuum | 10:10 evacuate 0:40 | 10:20 test',
    ['0:45', ''],
    ['0:40', ''],
  ],
  // The previous customer's results arrive only at the next customer's house.
  [
    '7:00 at 38 | 8:00 vacuum | 8:05 test | 8:06 type Ann | 9:20 at 38.1 | 9:25 evacuate 0:45 | 9:40 test',
    ['0:45', ''],
    ['', ''],
  ],
  // The next customer's name is corrected.
  [
    '8:10 test | 8:15 type Ann | 10:20 evacuate 0:30 | 10:50 test | 10:55 type Bob | 10:57 type Eve',
    ['', ''],
    ['0:30', ''],
  ],
])('work before the drive belongs to the previous customer, the rest to the next one: %s', async (day, ...of) => {
  const phone = await quickTests();
  await phone.live(day);
  // Gives one pair of evacuation and notes for each test. `of` holds the two lists of the row in
  // the order of the tests, so a row needs exactly two tests.
  const said = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => {
    const { evacuation_time, notes } = projectOfVisit(phone.globals, visitOf(testInfo!));
    return [evacuation_time || '', testInfo!['notes'] || notes || ''];
  });
  expect(said).toEqual(of);
});

it('notes and an evacuation after a long repair stay with the customer whose system was repaired', async () => {
  const phone = await quickTests();
  // The pump ran from about 9:20, 70 minutes after Ann's test, and still counts as hers. In the
  // table above, one that was started at 9:05, 55 minutes after the same test, goes to the next
  // customer. So the start alone doesn't decide; the time until the next customer is entered
  // differs as well, and here the note lies in between.
  await phone.live(
    '8:00 type Ann | 8:10 test | 9:40 evacuate 0:20 | 9:45 note Code 4711 | 10:15 type Bob | 10:30 test',
  );
  const [ann, bob] = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => {
    const { evacuation_time, notes } = projectOfVisit(phone.globals, visitOf(testInfo!));
    return [evacuation_time || '', testInfo!['notes'] || notes || ''];
  });
  expect([ann, bob]).toEqual([
    ['0:20', 'Code 4711'],
    ['', ''],
  ]);
});

// The same -1.37 lb at the end or none: a charge at 9:30 with Bob named at 10:15 is Ann's and must
// not go on under his name. At 9:50, ten minutes before he is named, it is his. If it still
// follows the readings, it is his even when it was begun at 9:30.
it.each<[string, log: number[]]>([
  ['8:00 type Ann | 8:10 charge -1.37 | 8:20 test | 8:50 type Bob', []],
  ['8:00 type Ann | 8:10 charge -1.37 | 8:20 test | 8:30 restart | 8:50 choose bakery', []],
  ['8:00 type Ann | 8:10 test | 9:30 charge -1.37 | 10:15 type Bob', []],
  // The charge is that of the customer who is named, however late.
  ['8:00 charge -1.37 | 8:30 type Ann', [-1.37]],
  ['8:00 type Smith | 8:10 charge -1.37 | 8:20 test | 8:50 type Smyth', [-1.37]],
  ['8:00 type Ann | 8:10 test | 9:50 charge -1.37 | 10:00 type Bob | 10:05 restart', [-1.37]],
  ['8:00 type Ann | 8:10 test | 9:30 charge -1.37 live | 10:00 type Bob', [-1.37]],
  ['8:00 test | 8:05 type Ann | 9:50 charge -1.37 | 10:00 test | 10:05 type Bob | 10:06 restart', [-1.37]],
])('goes on with a guided charge only for its customer: %s', async (day, log) => {
  const phone = await quickTests();
  await phone.live(day);
  const { charge_airflow_current_step: step, data } = phone.engine;
  // A row with an empty log expects step 0, any other step 7, which is what the deed `charge`
  // sets. The log has to be an empty list; if it were undefined, the comparison would fail.
  expect([step, data.refrigerant_charge_log?.map(({ value }) => value)]).toEqual([log.length ? 7 : 0, log]);
});

it('what was done on a day without a name stays with the tests of that day, even after a customer is named', async () => {
  const phone = await quickTests();
  const done = () =>
    phone.globals.projects[STAGING].tests!.map(({ testInfo }) => {
      const { evacuation_time, notes } = projectOfVisit(phone.globals, visitOf(testInfo!));
      return [evacuation_time || '', testInfo!['notes'] || notes || ''];
    });
  await phone.live('8:00 test | 8:15 evacuate 0:20 | 8:16 note Dog | 32:00 restart | 32:10 test');
  // This pair must come out the same on the second and the third morning, at 32:00 and 56:00,
  // although no name separates the days.
  const first = ['0:20', 'Dog'];
  expect(done()).toEqual([first, ['', '']]);
  await phone.live('32:15 evacuate 0:40 | 32:20 restart | 32:30 note Cat');
  expect(done()).toEqual([first, ['0:40', 'Cat']]);
  await phone.live('56:00 restart | 56:10 test | 56:15 evacuate 1:00 | 56:20 type Ann');
  expect(done()).toEqual([first, ['0:40', 'Cat'], ['1:00', '']]);
  // Ann is named at 56:20 and gets the test of that morning alone; the two before stay nameless.
  // Of the three evacuations, `evacuated` lists two, since the third belongs to the visit that is
  // still going on.
  expect(phone.reports()).toEqual(['', '', 'Ann']);
  expect(evacuated(phone.globals)).toHaveLength(2);
});

// In each row the gauge is started once and its results don't arrive, so the evacuation is still
// open at the end. Its entry has to follow the customer at whose house it was started: begun at
// 8:10 for Ann, it stays hers when Bob is named at 9:20 and when his test follows.
it.each([
  ['Ann', '8:00 type Ann | 8:30 test | 8:40 vacuum | 9:20 type Bob'],
  ['Ann', '8:00 type Ann | 8:10 vacuum | 9:20 type Bob | 9:30 test | 10:20 type Eve'],
  ['Vera', '8:00 choose villa | 8:10 vacuum | 9:20 choose school | 9:30 restart'],
  ['Ann', '17:00 type Ann | 17:10 vacuum | 32:00 restart | 32:10 test'],
  ['Ann', '8:00 test | 8:10 vacuum | 8:20 type Ann | 8:30 restart'],
  ['Ann', '8:00 test | 9:40 test | 9:50 vacuum | 10:00 type Ann'],
  ['Ann', '16:00 test | 32:00 vacuum | 32:10 type Ann'],
  ['Ann', '15:00 at 38 | 16:00 test | 32:00 vacuum | 32:10 type Ann'],
  ['Bob', '8:00 test | 8:05 type Ann | 9:30 vacuum | 10:20 test | 10:25 type Bob'],
])('knows that the vacuum gauge stands at the house of %s: %s', async (name, day) => {
  const phone = await quickTests();
  await phone.live(day);
  const { evacuating, siteOf } = phone.globals;
  // `siteOf` was taken off `globals` above and needs `call` to get its `this` back. The open
  // evacuation names a project, and that project's site tells whose house it is. `first_name` is
  // for the villa, which has no `name`.
  const { customer } = siteOf.call(phone.globals, evacuating[0].project) ?? {};
  expect(customer?.name || customer?.first_name).toBe(name);
});

it('goes on with the chosen workflow when another customer is named', async () => {
  const phone = await quickTests();
  const project = phone.globals.projects[STAGING];
  await phone.live('8:00 type Ann | 8:30 test');
  // Set on the project between the two customers. When Bob is named, Ann's records leave this
  // project, but the workflow is the technician's way of working and has to stay in it.
  project.workflow = { mode: 'nist-efficiency' };
  await phone.live('10:00 test | 10:05 type Bob');
  expect(phone.reports()).toEqual(['Ann', 'Bob']);
  expect(project.workflow).toEqual({ mode: 'nist-efficiency' });
});

it('a customer who is named while a demo is shown keeps his own system', async () => {
  const phone = await quickTests();
  await phone.live(
    '8:00 type Ann | 8:30 test | 10:00 unit B-2 | 10:01 demo refrigeration | 10:05 type Bob | 10:10 demo ',
  );
  // B-2 was typed at 10:00, a minute before the demo, and Bob's name while the demo was on the
  // screen. Once the demo is over, the present system must have that nameplate and R410A, and
  // nothing that came with the demo.
  expect(phone.globals.equipment[STAGING]).toMatchObject({ condenser_serial: 'B-2', refrigerant: { name: 'R410A' } });
});

it.each([
  '8:00 type Ann | 8:05 unit A-1 | 8:10 test | 9:50 test | 10:00 type Bob',
  '8:00 type Ann | 8:10 test | 8:15 unit A-1 | 9:50 test | 10:00 type Bob',
  '8:00 type Ann | 8:05 unit A-1 | 8:10 test | 9:50 test | 9:55 reset | 10:00 type Bob',
  '8:00 test | 8:01 type Ann | 8:10 unit A-1 | 8:11 type Bob | 8:50 test',
])('leaves a nameplate with its customer when the next one is named: %s', async (day) => {
  const phone = await quickTests();
  await phone.live(day);
  const of = (test: object) => phone.globals.equipmentOf(visitOf(test))?.condenser_serial ?? '';
  const [ann, bob] = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => testInfo!);
  expect([of(ann), of(bob)]).toEqual(['A-1', '']);
  // A test can carry a nameplate of its own, which `serials` prefers to the record's. So a correct
  // record isn't enough: a copy of A-1 in this test would put Ann's unit into Bob's report.
  expect(bob['equipment']).not.toHaveProperty('condenser_serial');
});

it.each([
  '9:30 unit B-2 | 9:40 test | 9:45 type Bob',
  '9:30 unit B-2 | 9:55 make Zet | 10:00 test | 10:05 choose bakery',
])(
  'a nameplate that was entered after its test stays with that test, though the next one is written over it: %s',
  async (day) => {
    const phone = await quickTests();
    await phone.live(`7:00 at 38 | 8:00 test | 8:05 type Ann | 8:10 unit A-1 | ${day}`);
    // Ann's test was saved at 8:00 and A-1 typed at 8:10, so the test has no copy and the record
    // is the only place that knows it. B-2 is then typed into the same record at 9:30. The earlier
    // state has to be brought back for Ann's visit, and both systems keep the latitude 38, since
    // the phone hasn't moved.
    const systems = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => {
      const { condenser_make, condenser_serial, latitude } = phone.globals.equipmentOf(visitOf(testInfo!))!;
      return [condenser_serial, condenser_make || '', latitude];
    });
    expect(systems).toEqual([
      ['A-1', '', 38],
      ['B-2', day.includes('Zet') ? 'Zet' : '', 38],
    ]);
  },
);

it('the site that stays with the previous user gets a name that no other site has', async () => {
  const phone = await quickTests();
  newSite(phone.globals);
  await phone.live('8:00 type Ann | 8:10 test');
  nextUser(phone.globals, Infinity);
  newSite(phone.globals);
  // Sites without a name drop out through the empty list; the saved ones of this test have none.
  // What remains are the two from `newSite` and the one that went with the previous user. Three
  // different names show that the second new site didn't take one that was in use.
  const names = Object.values(phone.globals.sites).flatMap(({ site_name }) => site_name || []);
  expect(new Set(names).size).toBe(3);
});

it('still sends the photos of a nameless visit that found no network', async () => {
  const phone = await quickTests();
  await phone.live('8:00 test | 8:05 photo | 13:00 test | 13:10 type Ann');
  expect(phone.reports()).toEqual(['1', 'Ann']);
  const [{ testInfo }] = phone.globals.projects[STAGING].tests!;
  // At 13:00, almost five hours after the photo, a new visit has begun, and the first one is over
  // without a name. It has to be on the list of what is still to be sent, or its photo would stay
  // on the phone.
  expect(phone.globals.projects[STAGING].quick_tests_unsent).toEqual([visitOf(testInfo!)]);
});

it.each([
  ['the system', '8:00 test'],
  ['a renewed system', '8:00 test | 8:10 reset'],
])('sends a name that is typed after the cloud has got %s, but nothing if the form was only opened', async (_, day) => {
  const phone = await quickTests();
  await phone.live(day);
  const { equipment, projects } = phone.globals;
  const [visit] = projects[STAGING].tests!.map(({ testInfo }) => visitOf(testInfo!));
  equipment[visit].cloud_id = 7;
  // The cloud knows the system by now. Opening the form and leaving it changes nothing, so the
  // visit must not be listed for sending. The name at 8:30 is news, and the same visit is then
  // listed exactly once.
  await phone.live('8:20 open form | 8:21 leave');
  expect(projects[STAGING].quick_tests_unsent).toBeUndefined();
  await phone.live('8:30 type Ann');
  expect(projects[STAGING].quick_tests_unsent).toEqual([visit]);
});

it("restores the previous customer's name after another was typed over it, and keeps what the cloud has answered", async () => {
  const phone = await quickTests();
  await phone.live('8:00 type Ann, 4 Elm | 8:30 test');
  const { sites, projects } = phone.globals;
  const ann = sites[STAGING];
  phone.globals.projects['other'] = { siteKey: STAGING };
  Object.assign(ann, { cloud_id: 7, customer: Object.assign(ann.customer!, { cloud_id: 8 }) });
  await phone.live('10:00 type Bob');
  const [visit] = projects[STAGING].tests!.map(({ testInfo }) => visitOf(testInfo!));
  // `toBe` asks for the same object: Ann's site moves to her visit as it is, with both ids that
  // the cloud gave it, and the project that was begun at her site goes along. The staging key gets
  // another object. The search through its JSON makes sure that neither her name nor an id has
  // stayed there, as Bob would otherwise be sent as a change of her record.
  expect(phone.globals.siteOf(visit)).toBe(ann);
  expect(ann).toMatchObject({ cloud_id: 7, customer: { name: 'Ann', cloud_id: 8 }, location: { address: '4 Elm' } });
  expect(phone.globals.siteOf('other')).toBe(ann);
  expect(JSON.stringify(sites[STAGING])).not.toMatch(/Ann|cloud_id/);
});

it('begins the next customer though the app ended while his name was being typed', async () => {
  const phone = await quickTests();
  await phone.live('8:00 type Ann | 8:30 test | 10:00 unit B-2');
  // Puts the records into the state of a form that is open when the app ends: the customer as he
  // was is noted beside the name that is being typed. The restart has to complete the change, so
  // that Ann keeps her test and becomes one past visit, and the next test is Bob's.
  phone.globals.sites['staging_noted'] = { customer: { name: 'Ann' } };
  phone.globals.sites[STAGING].customer!.name = 'Bob';
  await phone.live('10:10 restart | 10:20 test');
  expect(phone.reports()).toEqual(['Ann', 'Bob']);
  expect(Object.keys(phone.globals.sites).filter(isOfPastVisit)).toHaveLength(1);
});

it('keeps only the latest customers without a test, though the technician never saves one', async () => {
  const phone = await quickTests();
  // Forty customers, from hour 8 to hour 47, one each hour. The airflow that is typed ten minutes
  // after each name is the work that makes him a customer, though no test is saved.
  for (let hour = 8; hour < 48; hour++)
    await phone.live(`${hour}:00 type Customer ${hour} | ${hour}:10 airflow ${hour}`);
  const past = Object.entries(phone.globals.sites).flatMap(([key, { customer }]) =>
    isOfPastVisit(key) ? customer?.name : [],
  );
  // Customer 47 is still the present one. Of the 39 before him the latest twenty are left, 27 to
  // 46; the older ones are dropped, so the records don't grow without end.
  expect(past).toEqual(Array.from({ length: 20 }, (_, at) => `Customer ${27 + at}`));
});

it("leaves a project its site, and empties the previous customer's name in fields that the form doesn't show", async () => {
  const phone = await quickTests();
  await phone.live('8:00 choose bakery | 8:30 test');
  const { projects, sites } = phone.globals;
  // Another project was begun at the quick tests' own site, which is empty so far.
  projects['other'] = { siteKey: STAGING };
  sites[STAGING].customer = { first_name: 'Ann', last_name: 'Lee' };
  // Four and a half hours after the bakery's test the next visit begins, and the quick tests
  // return to their own site. The other project lives at that same site, so its customer, Ann Lee,
  // has to be kept for it.
  await phone.live('13:00 test');
  expect(phone.globals.siteOf('other')?.customer).toEqual({ first_name: 'Ann', last_name: 'Lee' });
  Object.assign(sites[STAGING], { customer: { first_name: 'Eve', last_name: 'Fox' }, location: { address: '4 Elm' } });
  await phone.live('13:10 test | 15:00 type Bob, 9 Oak');
  // The form writes `name` and knows nothing of the two parts of a name. If they kept "Eve" and
  // "Fox", the site would name two people at once, so they have to be emptied with the change.
  expect(sites[STAGING].customer).toMatchObject({ name: 'Bob', first_name: '', last_name: '' });
});

it('a project at the site of a customer without tests stays synced when the next customer begins', async () => {
  const phone = await quickTests();
  await phone.live('17:00 type Ann');
  const { globals } = phone;
  globals.projects['job'] = { siteKey: STAGING, equipmentKey: 'unit' };
  globals.equipment['unit'] = {};
  const { records } = globals.recordKeeper;
  const synced = { projects: 'job', sites: STAGING, equipment: 'unit' } as const;
  // Marks the project, its site and its system as versions that the cloud has, each as it is at
  // this moment. From here on a change in one of the three would make the project count as not
  // synced.
  for (const [map, key] of Object.entries(synced) as [keyof typeof synced, string][])
    records.hold(map, key, 'cloud', records.versionOf(globals, map, key));
  // The test on the next morning begins another visit, and Ann's site moves away from the staging
  // key, together with the project that uses it. For the cloud nothing has changed by that, so
  // after the records are stored the project must still count as synced.
  await phone.live('32:00 test');
  await globals.storeProjectStructure();
  expect([globals.siteOf('job')?.customer?.name, globals.isSynced('job')]).toEqual(['Ann', true]);
});

/** The app's own start. */
async function startApp(now: number, texts = new Map<string, string>()) {
  // The store works on the given texts, so a later start can go on from them or from a copy.
  const store = new MemoryStore(texts);
  const list = store.list.bind(store);
  // Reading thousands of tests takes a while.
  store.list = async (...asked) => {
    // The delay holds for this one prefix, so the parts of large records come in later than the
    // rest. The next customer must not begin before they are there, for his predecessor's tests
    // are still to be given to their visit.
    if (asked[0] === 'record_parts/') await new Promise((resolve) => setTimeout(resolve, 100));
    return list(...asked);
  };
  const { engine, globals } = createEngine({ store, clock: { now: () => now } });
  const navigation = { setAppRoot: async () => undefined, modal: async () => undefined } as unknown as Navigation;
  const theme = new SettingsProvider();
  const needs = { globals, store, theme, navigation, dialogs: new SilentDialogs(), engine: () => engine };
  await new Restoring(needs).collectDBAndSetRoot();
  return globals;
}

it('the previous customer keeps his tests, also when the app starts with a project', async () => {
  const texts = new Map<string, string>();
  const before = await startApp(0, texts);
  before.sites[STAGING].customer = { name: 'Ann' };
  // The notes are 50,000 characters long. The length matters because only records that are stored
  // in parts meet the delay in `startApp`.
  const testInfo = { notes: 'long '.repeat(10_000) };
  before.projects[STAGING].tests = [{ test_id: 'one', timestamp_created: 1, testInfo }];
  before.projects['job'] = { siteKey: 'job', equipmentKey: 'job' };
  await before.storeProjectStructure();
  // A copy of the store, since the first run goes on writing.
  const globals = await startApp(20 * 60 * MINUTE, new Map(texts).set('project_active', '"job"'));
  // Twenty hours later Ann is no longer present, whichever project the app opens with. The change
  // may come after `startApp` has returned, so the name is polled until it is empty. Then her test
  // must lead to her through its visit, although its long text was read late.
  await vi.waitFor(() => expect(globals.sites[STAGING].customer?.name).toBe(''));
  const [test] = globals.projects[STAGING].tests!;
  expect(globals.siteOf(visitOf(test.testInfo!))?.customer?.name).toBe('Ann');
});

it("a project at the quick tests' site stays synced when the app starts the next day", async () => {
  const texts = new Map<string, string>();
  const before = await startApp(0, texts);
  before.sites[STAGING].customer = { name: 'Ann' };
  before.projects[STAGING].tests = [{ timestamp_created: 1, testInfo: {} }];
  before.projects['job'] = {
    siteKey: STAGING,
    equipmentKey: 'unit',
    tests: [{ testInfo: { notes: 'long '.repeat(9000) } }],
  };
  before.equipment['unit'] = {};
  const { records } = before.recordKeeper;
  // The marks are set before the records are stored, so that they are in the texts from which the
  // second start reads. Without them the project would count as never sent, and the last check
  // would say nothing about the change of customer.
  for (const [map, key] of [
    ['projects', 'job'],
    ['sites', STAGING],
    ['equipment', 'unit'],
  ] as const)
    records.hold(map, key, 'cloud', records.versionOf(before, map, key));
  await before.storeProjectStructure();
  const globals = await startApp(20 * 60 * MINUTE, new Map(texts));
  await vi.waitFor(() => expect(globals.sites[STAGING].customer?.name).toBe(''));
  await globals.storeProjectStructure();
  expect(globals.siteOf('job')?.customer?.name).toBe('Ann');
  expect(globals.isSynced('job')).toBe(true);
});

it.each([
  ["the previous customer's is gone", '8:00 type Ann | 8:05 permit 7 | 8:30 test | 10:00 type Bob', undefined],
  ['his own stays', '8:00 type Ann | 8:05 permit 7 | 8:30 test | 10:00 permit 8 | 10:05 type Bob', '8'],
  [
    "the previous customer's is gone, also if only the address on the same form is new",
    '8:00 house 1 Elm | 8:01 leave 7 | 8:30 test | 10:00 house 9 Oak | 10:01 leave',
    undefined,
  ],
  [
    'his own stays, typed last on that form',
    '8:00 house 1 Elm | 8:01 leave 7 | 8:30 test | 10:00 house 9 Oak | 10:01 leave 8',
    '8',
  ],
  [
    'his own stays, typed before the form was left',
    '8:00 house 1 Elm | 8:01 leave 7 | 8:30 test | 10:00 house 9 Oak | 10:01 permit 8 | 10:03 leave',
    '8',
  ],
  ['his own stays when his name is corrected', '8:00 type An | 8:01 permit 7 | 8:02 type Ann', '7'],
  [
    'his own stays, entered before the drive',
    '8:00 house 1 Elm | 8:01 leave 7 | 8:30 test | 8:40 house 9 Oak | 8:41 leave 8',
    '8',
  ],
])("the next customer's form shows no permit but his own: %s", async (_, day, permit) => {
  const phone = await quickTests();
  // "leave 8" types the permit and leaves the form at once; "permit 8" types it while the form
  // stays open. In the row with "10:01 leave" nothing is typed but the address 9 Oak: the form
  // still shows permit 7 from 1 Elm, and that has to go although no name was ever entered.
  await phone.live(day);
  expect(phone.engine.title24.project_information.permit_number).toBe(permit);
});

it.each(['9:30 photo | 9:40 test | 9:45 type Bob', '9:30 test | 9:40 photo', '9:30 photo | 9:35 unit B-2 | 9:40 test'])(
  "an evacuated system's nameplate stays with its customer: %s",
  async (day) => {
    const phone = await quickTests();
    await phone.live(`7:00 at 38 | 8:00 unit A-1 | 8:05 vacuum | 8:40 evacuate 0:30 | 9:20 at 38.1 | ${day}`);
    // The first customer has no test through which he could be found, just an evacuation, so his
    // visit is taken from this list. A-1 has to be in its system and must be gone from the present
    // one, which has B-2 if the row types it and is empty otherwise.
    const [last] = evacuated(phone.globals);
    const serials = [last, STAGING].map((visit) => phone.globals.equipmentOf(visit)?.condenser_serial || '');
    expect(serials).toEqual(['A-1', day.includes('unit') ? 'B-2' : '']);
  },
);

it.each([
  [
    "none of the previous customer's",
    '8:00 type Ann | 8:05 furnace 80 | 8:10 ducts 60 | 8:30 test | 10:00 type Bob',
    [],
  ],
  [
    'his own',
    '8:00 type Ann | 8:05 ducts 60 | 8:30 test | 9:50 furnace 90 | 9:55 ducts 70 | 10:00 test | 10:05 type Bob',
    ['90', '70'],
  ],
  [
    'only what was entered with his own unit',
    '8:00 type Ann | 8:05 furnace 80 | 8:30 test | 9:50 unit B-2 | 9:55 ducts 70 | 10:00 test | 10:05 type Bob',
    [undefined, '70'],
  ],
  [
    'all, if only his name is corrected',
    '8:00 type An | 8:01 furnace 80 | 8:02 ducts 60 | 8:03 type Ann',
    ['80', '60'],
  ],
])('of the answers about furnace and ducts, the next customer has %s: %s', async (_, day, [furnace, ducts]) => {
  const phone = await quickTests();
  await phone.live(day);
  // As the pages of the energy code do when they open.
  loadTitle24(phone.engine);
  const { duct_test, system_information } = phone.engine.title24;
  // Furnace and ducts are judged one by one. With B-2 typed at 9:50, the ducts of 9:55 are the
  // next customer's and stay, while the furnace of 8:05 was Ann's and goes. The values are texts,
  // as the scripts pass them on, and a row with an empty list expects both to be undefined.
  expect([system_information.furnace_input, duct_test.tested_cfm]).toEqual([furnace, ducts]);
});

it("a project gets the make of the next customer's unit, even if the previous customer's freezer had the same", async () => {
  const phone = await quickTests();
  // Ann's freezer gets its make after its test. At 9:35 the same "Zet" is typed for Bob's unit, so
  // a comparison of the two values shows no change. It still has to count as entered for him, and
  // a project in the other mode has to get it.
  const freezer = '8:00 mode Refrigeration | 8:01 type Ann | 8:10 test | 8:15 make Zet';
  await phone.live(`${freezer} | 8:20 mode efficiency | 9:30 type Bob | 9:35 make Zet`);
  const { engine, globals } = phone;
  const { condenser_make } = engine.visit.systemFor(globals.equipmentOf()!, 'efficiency');
  expect(condenser_make).toBe('Zet');
});

it.each([
  ['where his system was tested', '9:30 at 38.1 | 9:31 unit B-2 | 9:32 test | 9:36 type Bob', 38.1],
  ['next door', '9:30 at 38.001 | 9:32 test | 9:36 choose bakery', 38.001],
  [
    "where his system was tested, and not at yesterday's house",
    '32:00 at 38.1 | 32:05 choose bakery | 32:10 test',
    38.1,
  ],
  ['at no known place before his test', '9:30 at 38.1 | 9:31 unit B-2 | 9:36 type Bob', undefined],
])('the next customer lives %s', async (_, day, latitude) => {
  const phone = await quickTests();
  await phone.live(`7:00 at 38 | 8:00 test | 8:05 type Ann | ${day}`);
  const { equipment, projects } = phone.globals;
  const [ann, next] = projects[STAGING].tests!.map(({ testInfo }) => testInfo!);
  const places = [phone.globals.siteOf(visitOf(ann)), phone.globals.siteOf(STAGING), equipment[STAGING]];
  // Ann's site keeps 38 in each row. The next customer's site and system get the place of his
  // test, 38.1 or 38.001. In the last row he has just been named at 38.1 and not tested, so both
  // are without a latitude. The copy of the system in a test has none either, so there `next` may
  // also be undefined.
  expect(places.map((place) => place?.latitude)).toEqual([38, latitude, latitude]);
  expect(next?.['equipment'] ?? {}).not.toHaveProperty('latitude');
});

it.each([
  '10:00 photo',
  '10:00 photo | 10:02 reset',
  '8:40 reset | 10:00 photo',
  '8:40 reset | 10:00 photo | 10:02 reset',
])("sends the next customer's photo again if the cloud got it before he was named: %s", async (visits) => {
  const phone = await quickTests();
  await phone.live(`8:00 type Ann | 8:30 test | ${visits}`);
  // Gives every photo in every system an id, as if the cloud had them all. When Bob is named, the
  // photo of 10:00 becomes part of his system, and it has to lose the id to be sent again with it.
  // The list of exactly one photo without an id also shows that none is listed twice.
  for (const system of Object.values(phone.globals.equipment)) for (const photo of listedIn(system)) photo.id = 7;
  await phone.live('10:05 type Bob');
  const { quick_tests_unsent: visitsLeft = [] } = phone.globals.projects[STAGING];
  const unsent = visitsLeft.flatMap((visit) => listedIn(phone.globals.equipmentOf(visit)));
  expect(unsent.map(({ id }) => id)).toEqual([undefined]);
});

it('the next customer gets no refrigerant from a demo, even if nothing was entered about his system', async () => {
  const phone = await quickTests();
  await phone.live('8:00 type Ann | 8:30 test | 10:01 demo refrigeration | 10:05 type Bob | 10:10 demo ');
  // Unlike the earlier test with a demo, no nameplate was typed after Ann's test. So there is no
  // entry of Bob's that could hide a refrigerant left behind by the demo.
  expect(phone.globals.equipment[STAGING].refrigerant).toMatchObject({ name: 'R410A' });
});

it("if a site's place was only guessed, moving its pin corrects the address of the earlier test", async () => {
  const phone = await quickTests();
  await phone.live('7:00 find 4 Elm');
  // Marks the place as a guess. In the large table the same move of the pin to 38.1, after an
  // address that the phone had found, begins the next customer. Here there was no reliable place
  // to move away from, so the test of 8:00 gets the address 9 Oak.
  guessPlace(phone.globals.siteOf(STAGING)!, { latitude: 38, longitude: -121 });
  await phone.live('8:00 test | 8:40 drag 38.1, 9 Oak');
  expect(phone.reports()).toEqual(['9 Oak']);
});

it.each([
  ['R410A', '8:00 refrigerant R22 | 8:30 test | 13:00 at 38'],
  ['R410A', '7:00 at 38 | 8:00 refrigerant R22 | 8:30 test | 13:00 at 38'],
  ['R410A', '7:30 type Ann | 8:00 refrigerant R22 | 8:30 test | 32:00 at 38'],
  ['R22', '7:30 type Ann | 8:00 refrigerant R22 | 8:30 test | 9:30 type Bob'],
  ['R22', '7:30 type Ann | 8:00 refrigerant R22 | 11:00 test | 12:30 test'],
])('a project begins with %s: %s', async (name, day) => {
  const phone = await quickTests();
  await phone.live(day);
  const { engine, globals } = phone;
  // Asks what a new project would take over from the quick tests. R22 belongs to the test of 8:30.
  // By 13:00, four and a half hours later, it is no longer taken over and R410A is expected. When
  // Bob is named an hour after the test, or when tests follow at 11:00 and 12:30, R22 stays.
  expect(engine.visit.systemFor(globals.equipmentOf(STAGING)!, 'efficiency').refrigerant?.name).toBe(name);
});

it.each([
  ['one stage', '9:30 type Bob'],
  ['one stage', '9:20 unit B-2 | 9:30 type Bob'],
  ['one stage', '9:30 choose bakery'],
  ['two stages', '9:20 test | 9:30 type Bob'],
  ['two stages', '9:20 suction 120 | 9:30 type Bob'],
  ['two stages', '9:20 unit B-2 | 9:21 suction 120 | 9:30 type Bob'],
  ['two stages', '8:30 reset | 9:20 unit B-2 | 9:21 stages | 9:30 type Bob'],
  ['one stage', '12:30 photo'],
  ['one stage', '8:05 at 38 | 8:06 photo | 9:20 at 38.1 | 9:25 photo | 9:35 vacuum | 9:40 photo'],
  // The phone notices the new house late: the stages on the screen are the next customer's by then.
  ['two stages', '8:05 at 38 | 8:06 photo | 9:20 search | 9:25 vacuum | 9:28 at 38.1 | 9:40 photo'],
])("after a furnace with two stages, the next customer's has %s: %s", async (stages, day) => {
  const phone = await quickTests();
  // The two stages are entered for Ann's furnace, before her test. They pass on to the next
  // customer if something was measured after that test, such as "9:20 suction 120", because his
  // system was then measured with them. A nameplate alone, "9:20 unit B-2", isn't enough.
  await phone.live(`7:30 type Ann | 7:40 stages | 7:50 suction 118 | 8:00 test | ${day}`);
  expect(!!phone.globals.equipmentOf()?.multi_stage_heat_system).toBe(stages === 'two stages');
});

it.each([
  '8:30 stages | 8:31 type Bob',
  '8:30 stages | 8:31 unit B-2 | 8:32 choose bakery',
  '8:30 unit B-2 | 8:31 stages | 8:32 type Bob',
  '8:05 at 38 | 8:06 photo | 9:30 at 38.1 | 9:30 stages | 9:31 unit B-2 | 9:40 type Bob',
])("keeps the stages that were chosen after the previous customer's test: %s", async (day) => {
  const phone = await quickTests();
  const furnace = { heat_type: '90+ Furnace', fuel_type: 'Propane' };
  Object.assign(phone.globals.equipmentOf()!, furnace);
  // Type and fuel were set before the day began, but `stages` comes after the test of 8:00. That
  // choice shows that the furnace on the screen is the next customer's, so the three entries have
  // to stay together, whether his nameplate is typed before the stages, after them or not at all.
  await phone.live(`7:30 type Ann | 7:40 unit A-1 | 8:00 test | ${day}`);
  expect(phone.globals.equipmentOf()).toMatchObject({ ...furnace, multi_stage_heat_system: true });
});

it.each<[string, suction?: number, head?: number]>([
  ['8:30 type Bob'],
  ['8:30 choose bakery | 8:40 head 350', undefined, 350],
  // The next customer is named during a demo.
  ['8:30 demo refrigeration | 8:31 type Bob | 8:35 back'],
  // The next customer's system is evacuated or charged before he is named.
  ['8:05 at 38 | 8:06 photo | 9:20 at 38.2 | 9:25 vacuum | 9:40 type Bob'],
  ['8:05 at 38 | 8:06 photo | 9:20 at 38.2 | 9:25 charge 5 | 9:40 choose bakery'],
  // A reading of the next day has the same value as one in yesterday's test.
  ['32:00 restart | 32:01 head 340 | 32:05 choose bakery', undefined, 340],
  ['32:00 restart | 32:01 head 340 | 32:05 type Bob', undefined, 340],
  // What was typed since the last test is the next customer's.
  ['9:30 head 350 | 9:40 type Bob', undefined, 350],
  ['9:30 head 340 | 9:40 type Bob', undefined, 340],
  ['8:05 at 38 | 8:06 photo | 9:30 at 38.1 | 9:30 head 350 | 9:32 photo', undefined, 350],
  ['9:30 head 350 | 9:35 test | 9:40 type Bob', undefined, 350],
  // Ann is still served.
  ['8:30 type Anne', 118, 340],
  ['8:30 photo', 118, 340],
])('what was typed before a test leaves the gauges when the next customer begins: %s', async (day, suction, head) => {
  const phone = await quickTests();
  await phone.live(`7:30 type Ann | 7:50 suction 118 | 7:51 head 340 | 8:00 test | ${day}`);
  const { pressure_condenser, pressure_evaporator } = phone.engine.data;
  // A reading that was cleared may be null or undefined; both count as gone. In the row with "9:30
  // head 340" the head pressure stays although Ann's test had the same number, since `noteTyped`
  // has told that it was typed anew. The suction of 7:50 goes, because nobody entered it again.
  expect([pressure_evaporator ?? undefined, pressure_condenser ?? undefined]).toEqual([suction, head]);
});

/**
 * The place is about 33 km from 38, and the head pressure typed there is the first work at that
 * house. The test ten minutes later shows what was still on the gauges.
 */
const AT_BOBS_HOUSE = '9:00 at 38.3 | 9:00 head 350 | 9:10 test';
it.each<[string, day: string, airflow?: number]>([
  ['leaves the gauges at the next house', AT_BOBS_HOUSE],
  ['leaves them, too, if it was typed after a test', `8:01 test | 8:02 airflow 1500 | ${AT_BOBS_HOUSE}`],
  ['leaves them if the next customer was named in advance', `8:20 type Bob | 8:50 restart | ${AT_BOBS_HOUSE}`],
  ['leaves them if a project was begun for the previous customer', `8:10 project job | ${AT_BOBS_HOUSE}`],
  ['leaves them the next day', '32:00 at 38.3 | 32:00 head 350 | 32:10 test'],
  [
    'stays if the technician comes back after a photo at the office',
    '12:30 at 38.3 | 12:31 photo | 13:30 at 38 | 13:31 head 350 | 13:40 test',
    1400,
  ],
  ['stays if only the name was wrong', '8:20 type Bob | 9:00 head 350 | 9:10 test', 1400],
  // There the phone finds its place late, after a pause that was longer than the drive.
  [
    "stays if it was typed in the next customer's basement",
    '8:30 search | 8:40 airflow 1200 | 10:00 at 38.3 | 10:00 head 350 | 10:10 test',
    1200,
  ],
])('what was typed and is in no test %s', async (_, day, airflow) => {
  const phone = await quickTests();
  await phone.live(`7:00 at 38 | 7:50 type Ann | 8:00 airflow 1400 | ${day}`);
  // Looks into the latest test itself and not at the screen: a reading of the previous house that
  // is cleared only after the test was saved would still be wrong in the report. The airflow of
  // 8:00 is in no earlier test, so no comparison with one can show whose it is.
  const { data } = phone.globals.projects[STAGING].tests!.at(-1)!.testInfo as { data: Record<string, unknown> };
  expect([data['airflow'], data['pressure_condenser']]).toEqual([airflow, 350]);
});

it.each([
  ['stays if both were typed again', [0.3, 0.4], 0.7],
  ['is gone if only one of them was', [0.3], undefined],
])('the total of two static pressures %s', async (_, typed, total) => {
  const phone = await quickTests();
  // Types the return first and the supply second; a list of one leaves the supply alone. The total
  // isn't announced through `noteTyped` but is marked as calculated, so it is worth just as much
  // as its two parts.
  const type = (pressures: readonly number[]) => {
    const { engine } = phone;
    for (const [index, pressure] of pressures.entries()) {
      const key = (['pressure_static_return_external', 'pressure_static_supply_external'] as const)[index];
      engine.data[key] = pressure;
      engine.visit.noteTyped('data', key);
    }
    Object.assign(engine.data, { pressure_static_total_external: 0.7 });
    engine.source.pressure_static_total_external = 'Calculated';
  };
  await phone.live('7:30 type Ann');
  type([0.3, 0.4]);
  await phone.live('8:00 test | 9:20 photo');
  type(typed);
  await phone.live('9:25 type Bob');
  // With 0.3 and 0.4 typed again after the photo of 9:20, the total of 0.7 is Bob's, though not
  // one number has changed. With 0.3 alone, the 0.4 is still from Ann's system, and a total that
  // contains it has to go.
  expect(phone.engine.data.pressure_static_total_external ?? undefined).toBe(total);
});

/**
 * The order matters: `measureTwice` takes return, supply and total by their position, and the
 * total has to be the last.
 */
const DUCT_PRESSURES = (['return', 'supply', 'total'] as const).map(
  (place) => `pressure_static_${place}_external` as const,
);
/** One manometer measures the return, then the supply. Both are captured, and it goes on sending until `switchOff`. */
function measureTwice({ engine }: Awaited<ReturnType<typeof quickTests>>, side: 'cooling' | 'heating') {
  // The first is called `back` because `return` is a reserved word. The pressure on that side is
  // negative, so the total is 0.3 - (-0.2) = 0.5.
  const [back, supply, total] = DUCT_PRESSURES;
  const { source, source_heating } = engine;
  const readings = side === 'cooling' ? engine.data : engine.data_heating;
  Object.assign(readings, { [back]: -0.2, [supply]: 0.3, [total]: 0.5 });
  for (const end of [back, supply]) Object.assign(readings, { [`${end}_captured`]: 1 });
  for (const place of DUCT_PRESSURES) (side === 'cooling' ? source : source_heating)[place] = 'Testo';
  // The manometer is noted as sending the total alone, while both ends are captured. This is the
  // state from which it is switched off.
  noteSender(engine, side, total, { label: 'Testo', slot: null });
  return function switchOff() {
    // The calculations for both sides run after the sender is gone. They must not drop the total,
    // as the two captured ends still support it.
    stopSending(engine, side, total, 'Testo');
    engine.runCalculations();
    engine.checkHeatingTargets();
  };
}

it.each(['cooling', 'heating'] as const)(
  'the total of what one manometer has measured twice outlasts it and a restart, but not the customer: %s',
  async (side) => {
    const phone = await quickTests();
    const total = () =>
      (side === 'cooling' ? phone.engine.data : phone.engine.data_heating).pressure_static_total_external ?? null;
    await phone.live('7:50 type Ann');
    const switchOff = measureTwice(phone, side);
    await phone.live('8:00 test | 8:15 note gate');
    switchOff();
    await phone.live('8:16 restart');
    expect(total()).toBe(0.5);
    await phone.live('8:32 photo | 8:33 type Bob | 8:40 test');
    // By 8:16 the total has outlasted the switch-off and a restart. The photo of 8:32 already
    // belongs to Bob, who is named a minute later, and with him the total has to go, even though
    // its ends had been captured.
    expect([phone.reports(), total()]).toEqual([['Ann', 'Bob, 1'], null]);
  },
);

it('a visit is over four hours after the last entry, though a manometer was switched off later', async () => {
  const phone = await quickTests();
  await phone.live('7:50 head 340');
  const switchOff = measureTwice(phone, 'cooling');
  // "sleep 0" does nothing but bring the clock to 8:45, where the manometer is switched off. At
  // 12:20, 4 hours 20 minutes have passed since the test of 8:00, but 3 hours 35 minutes since the
  // switch-off. Head pressure and total have to be gone, so the switch-off must not have counted
  // as work.
  await phone.live('8:00 test | 8:45 sleep 0');
  switchOff();
  await phone.live('12:20 suction 121');
  const { pressure_condenser, pressure_evaporator, pressure_static_total_external: total } = phone.engine.data;
  expect([pressure_evaporator, pressure_condenser ?? null, total ?? null]).toEqual([121, null, null]);
});

it('a reading that is typed again outlasts a restart as the next customer’s', async () => {
  const phone = await quickTests();
  // The same 340 is typed before the test and again at 9:00, when it is already for the next
  // customer. That second typing has to be remembered across the restart. Otherwise the value
  // would look like the one in the test of 8:10 and would leave together with Ann when Bob is
  // named.
  await phone.live('8:01 head 340 | 8:10 test | 8:11 type Ann | 8:58 suction 121 | 9:00 head 340 | 9:01 restart');
  await phone.live('9:05 type Bob');
  expect(phone.engine.data).toMatchObject({ pressure_evaporator: 121, pressure_condenser: 340 });
});

it('a phone that errs by 600 m while a test is saved costs no reading', async () => {
  const phone = await quickTests();
  await phone.live('7:00 at 38 | 7:50 suction 118 | 7:51 head 340 | 8:00 test | 8:05 type Ann');
  // 38.0055 is about 600 m away, and it is the place at which the test of 8:31 is saved. A minute
  // later the phone is back at 38. Had the error passed for a drive, the head pressure of 7:51
  // would be gone, because it was typed before the apparent departure and not repeated.
  await phone.live('8:30 at 38.0055 | 8:30 suction 121 | 8:31 test | 8:32 at 38 | 8:40 photo');
  expect(phone.engine.data).toMatchObject({ pressure_evaporator: 121, pressure_condenser: 340 });
});

it.each([
  [
    'Phase to Ground',
    { voltage_l1_ph_to_gnd: 120, voltage_l2_ph_to_gnd: 120, amperage_l1_ph_to_gnd: 10, amperage_l2_ph_to_gnd: 10 },
  ],
  ['Power', { power_condenser: 1801 }],
])("the next customer's power stays as it was typed: %s", async (way, readings) => {
  const phone = await quickTests();
  await phone.live('7:30 type Ann | 7:50 suction 118 | 8:00 test | 9:20 photo');
  const { engine } = phone;
  engine.electrical_capture_type = way;
  storeElectricalSettings(engine);
  Object.assign(engine.data, readings);
  engine.runCalculations();
  const { power_condenser } = engine.data;
  // Makes sure that there is a power worth comparing. In the first row it has just been calculated
  // from volts and amperes, in the second it was typed.
  expect(power_condenser).toBeGreaterThan(1000);
  await phone.live('9:25 type Bob | 9:26 restart');
  expect(phone.engine.electrical_capture_type).toBe(way);
  // The power has to be the same number after the change of customer and a restart. For a
  // calculated one, that needs its four readings and the chosen way of measuring to survive as
  // well.
  expect(phone.engine.data.power_condenser).toBe(power_condenser);
});

it('the check of a charge goes on when its customer is named, with what the probes send', async () => {
  const phone = await quickTests();
  await phone.live(
    '7:30 type Ann | 7:50 suction 118 | 7:51 head 340 | 7:52 capture | 8:00 test | 9:10 probe 121 | 9:11 charge 5 live',
  );
  const { engine } = phone;
  // Puts the check in the middle of its run, with time already counted. The same engine is looked
  // at after Bob is named, so the counting must go on and not begin again.
  Object.assign(engine, { time: 220, charge_airflow_timer_in_range_on: true });
  engine.data.refrigerant_charge_log_total = 5;
  engine.diagnostics.multi_point_analysis_cleared = ['dirty_condenser'];
  const { datalog } = engine;
  await phone.live('9:15 type Bob');
  expect(engine).toMatchObject({ time: 220, charge_airflow_timer_in_range_on: true, charge_airflow_current_step: 7 });
  // The same object and not an equal one: the readings collected so far go on being used, and a
  // new log would make the check start over.
  expect(engine.datalog).toBe(datalog);
  const { pressure_condenser, pressure_condenser_captured, pressure_evaporator, refrigerant_charge_log_total } =
    engine.data;
  expect([pressure_evaporator, refrigerant_charge_log_total]).toEqual([121, 5]);
  // The head pressure and its capture were Ann's, from before the test of 8:00, so they go, while
  // the suction that the probe sends stays at 121. Null, undefined and 0 all count as gone here.
  expect([pressure_condenser, pressure_condenser_captured].filter(Boolean)).toEqual([]);
  expect(engine.diagnostics.multi_point_analysis_cleared).toEqual(['dirty_condenser']);
});

it('the tests of two units in one house each name their own unit, though the customer is chosen later', async () => {
  const phone = await quickTests();
  await phone.live('7:00 at 38 | 8:00 test | 8:05 choose bakery | 9:00 at 38.1 | 9:10 unit A-1 | 9:15 test');
  await phone.live('9:25 unit B-2 | 9:35 test | 9:45 choose school');
  const tests = phone.globals.projects[STAGING].tests!.map(({ testInfo }) => testInfo!['equipment']);
  // The empty object demands nothing of the first test. The other two belong to one visit, and B-2
  // was typed over A-1 in its system. So each test has to carry its own serial number, and
  // choosing the school at 9:45 must not level them.
  expect(tests).toMatchObject([{}, { condenser_serial: 'A-1' }, { condenser_serial: 'B-2' }]);
});

it.each<[string, TestMode]>([
  ['8:30 type Bob', 'Gas Furnace'],
  ['9:20 test | 9:30 type Bob', 'Gas Furnace'],
  ['8:30 type Bob', 'efficiency'],
  ['9:20 test | 9:30 type Bob', 'efficiency'],
])(
  "the next customer has no reading of the previous one's low fire or second circuit, even if his system has both: %s, %s",
  async (day, mode) => {
    const phone = await quickTests();
    await phone.live(`7:30 type Ann | 7:40 mode ${mode}`);
    const { data, data_heating } = phone.engine;
    // Puts a value where only a second circuit, or in the other mode a low fire, can have one.
    // Nothing is typed there again, so it remains Ann's in all rows.
    if (mode === 'efficiency') data.pressure_evaporator2 = 100;
    else data_heating.temperature_supply_low_fire = 100;
    phone.globals.equipmentOf()!.multi_circuit = phone.engine.multi_circuit_mode = mode === 'efficiency';
    await phone.live(`8:00 test | ${day}`);
    // The second circuit stays switched on when a test at 9:20 was already of the next customer's
    // system, and goes off when he is named right after Ann's test. The reading from that circuit
    // has to go in both cases.
    expect(phone.engine.multi_circuit_mode).toBe(mode === 'efficiency' && day.includes('test'));
    const { data: cooling, data_heating: furnace } = phone.engine;
    expect(cooling.pressure_evaporator2 ?? furnace.temperature_supply_low_fire ?? undefined).toBeUndefined();
  },
);

it.each([
  ['once a minute', '7:00 at 38 | 8:00 type Ann | 8:01 unit A-1 | 8:01 photo | 8:03 suction 118', [0, 1, 3]],
  ['not if the phone has slept since, for the technician may have driven away', '7:00 at 38 | 8:00 doze 20', []],
  ['for four minutes, if no place is found', '8:00 photo', [0, 1, 2, 3, 4]],
  [
    'when probes begin to send',
    '7:00 at 38 | 8:00 probe 118 | 8:10 probe 119 | 8:20 silence | 8:30 probe 120',
    [0, 30],
  ],
  ['when the phone wakes beside probes', '7:00 at 38 | 8:00 probe 118 | 8:01 sleep 20 | 8:30 probe 119', [0, 21]],
])("asks for the phone's place when something is entered: %s", async (_, day, minutes) => {
  const phone = await quickTests();
  // The added step makes the clock run on to 9:00, so that searches in the minutes after the last
  // entry are seen, too. The deed `search` itself asks for nothing.
  await phone.live(`${day} | 9:00 search`);
  // Counts minutes from 8:00, which is minute 480. In the first row nameplate and photo are both
  // entered at 8:01 and lead to one search: 0, 1, 3. With probes there is a search when they begin
  // at 8:00, none at 8:10 while they go on, and one at 8:30 after the silence.
  expect(phone.asked.map((time) => time / MINUTE - 480)).toEqual(minutes);
});

it.each([
  ["over lunch, near the next customer's house", '9:20 at 38.094 | 9:21 unit A-1 | 10:05 at 38.1'],
  [
    "back at his house, after a look at the next customer's",
    '9:00 at 38.1 | 9:01 photo | 9:30 at 38 | 9:31 unit A-1 | 10:05 at 38.1',
  ],
])('a nameplate belongs to the previous customer if it was typed %s', async (_, drive) => {
  const phone = await quickTests();
  // In the first row A-1 is typed at 38.094, about 670 m from the next house at 38.1. That is near
  // but not there, and the phone arrives at 10:05, so the nameplate is still Ann's. In the second
  // row it is typed after the return to 38. Bob's system has to stay empty in both.
  await phone.live(`8:00 at 38 | 8:30 test | 8:35 type Ann | ${drive} | 10:06 test | 10:15 type Bob`);
  const tests = phone.globals.projects[STAGING].tests!.map(({ testInfo }) =>
    phone.globals.equipmentOf(visitOf(testInfo!)),
  );
  expect(tests.map((system) => system?.condenser_serial || '')).toEqual(['A-1', '']);
});

it.each([
  [
    'is gone if only one of its two temperatures was typed anew',
    { temperature_supply: 130, temperature_rise: 60 },
    undefined,
  ],
  ['stays if it was typed itself', { temperature_rise: 60 }, 60],
])("a furnace's temperature rise %s", async (_, typed, rise) => {
  const phone = await quickTests();
  await phone.live('7:30 mode Gas Furnace | 7:31 type Ann');
  // The rise is the difference of the two temperatures: 120 - 70 = 50.
  Object.assign(phone.engine.data_heating, { temperature_supply: 120, temperature_return: 70, temperature_rise: 50 });
  await phone.live('8:00 test | 9:00 photo');
  Object.assign(phone.engine.data_heating, typed);
  await phone.live('9:10 type Bob');
  const { temperature_return, temperature_rise } = phone.engine.data_heating;
  // 130 - 70 = 60 contains Ann's return temperature, so when that goes the rise has to go with it,
  // although the supply was typed anew. In the other row 60 was typed as the rise itself, depends
  // on no other reading, and stays.
  expect([temperature_return ?? undefined, temperature_rise ?? undefined]).toEqual([undefined, rise]);
});

it("keeps the high-fire reading of the next customer's furnace, though the probe was on since the previous customer's", async () => {
  const phone = await quickTests();
  const probe = { label: 'Fieldpiece', slot: null };
  const send = (temperature_supply: number) => {
    noteSender(phone.engine, 'heating', 'temperature_supply', probe);
    Object.assign(phone.engine.data_heating, { temperature_supply });
    phone.engine.source_heating.temperature_supply = probe.label;
  };
  await phone.live('7:30 mode Gas Furnace | 7:31 type Ann');
  send(120);
  // Hands what the probe sends over to the test while the probe stays on, so there is no new
  // beginning of the sending when Bob's furnace is measured.
  leaveToTest(phone.engine);
  await phone.live('8:00 test | 8:30 type Bob | 8:31 stages');
  // This is the reading of Bob's high fire, sent before the display changes to low fire.
  send(130);
  makeHeatingActive(phone.engine, '_low_fire');
  stopSending(phone.engine, 'heating', 'temperature_supply', probe.label);
  // Switching off the probe may clear what it was sending, but not the 130 of the stage that was
  // measured before. An end of sending that reached back to Ann's time would take Bob's reading
  // with it.
  expect(phone.engine.data_heating.temperature_supply).toBe(130);
});

it("the next customer's first test has no flue gas of the previous one's, though only the test tells of the drive", async () => {
  const phone = await quickTests();
  await phone.live('7:00 at 38 | 7:30 mode Gas Furnace | 7:50 type Ann | 8:00 probe 118');
  takeResult(phone.engine, 'heating', 'co', 'Caldrix', 200);
  // The phone is at the next house from 8:16, but so far nothing has been entered there; new probe
  // values two minutes later are all that happens. The check below therefore still finds the 200
  // on the screen.
  await phone.live('8:10 test | 8:11 silence | 8:16 at 38.1 | 8:18 probe 120');
  expect(phone.engine.data_heating.co).toBe(200);
  // Saving the test makes it certain that another customer has begun. The readings have to be
  // sorted out before they are copied into the test, or the flue gas of Ann's furnace would be in
  // a report without her name.
  await phone.live('8:28 test');
  const { data } = phone.globals.projects[STAGING].tests!.at(-1)!.testInfo as { data: Record<string, unknown> };
  expect([phone.reports(), data['co'] ?? undefined]).toEqual([['Ann', ''], undefined]);
});

it.each(['13:00 head 0', '32:00 choose bakery', '32:00 type Bob'])(
  "a test holds none of yesterday's readings: %s",
  async (morning) => {
    const phone = await quickTests();
    // Each row begins the new visit in its own way: a zero typed at 13:00, almost five hours after
    // the test, or a customer entered the next morning. The suction of 32:10 is then the one
    // reading that was really taken on that day.
    await phone.live(`8:00 suction 118 | 8:01 head 340 | 8:10 test | ${morning} | 32:10 suction 125 | 32:20 test`);
    const { pressure_condenser: head, pressure_evaporator: suction } = phone.engine.data;
    // The zero typed in one row and a cleared reading are treated alike; what must not come back
    // is the 340 of the day before.
    expect([suction, head || undefined]).toEqual([125, undefined]);
  },
);

// Each row has the reports and then the serial numbers, test by test. An example of what goes
// along: B1 is typed before two tests, and the second copies it. When the first is given to the
// bakery, B1 goes with it and the second has none. Once the second is given there, too, both have
// B1 again.
it.each<[string, reports: string[], serials: string[]]>([
  // The photos go to the test that is nearest in time, and Ann's nameplate stays with her.
  [
    '8:00 type Bob | 8:10 test | 9:00 type Ann | 9:30 unit A1 | 9:35 photo | 9:40 test | 10:30 photo | 10:40 test | 11:00 give 3 Bob',
    ['Bob', 'Ann, 1', 'Bob, 1'],
    ['', 'A1', ''],
  ],
  // A nameplate that was typed for the test goes along; also if a later test, which had copied it, was given first.
  [
    '8:00 type Bob | 8:10 test | 9:00 type Ann | 9:10 test | 9:30 unit B1 | 9:40 test | 9:50 test | 10:00 give 4 Bob | 10:01 give 3 Bob',
    ['Bob', 'Ann', 'Bob', 'Bob'],
    ['', '', 'B1', 'B1'],
  ],
  // The later test had copied the nameplate, and has it again once both are with one customer.
  [
    '8:00 type Ann | 8:05 unit B1 | 8:10 test | 8:40 test | 8:50 give 1 bakery | 8:55 test',
    ['Bakery', 'Ann', 'Ann'],
    ['B1', '', ''],
  ],
  [
    '8:00 type Ann | 8:05 unit B1 | 8:10 test | 8:40 test | 9:20 type Eve | 9:30 test | 9:40 give 1 bakery | 9:41 restart | 9:42 give 2 bakery',
    ['Bakery', 'Bakery', 'Eve'],
    ['B1', 'B1', ''],
  ],
  // Ann and Bob are mixed up: each remains to be chosen without a test.
  [
    '8:00 type Ann | 8:10 unit B1 | 8:15 photo | 8:20 test | 9:00 type Bob | 9:10 unit A1 | 9:20 test | 10:00 type Eve | 10:20 test | 10:30 give 1 Bob | 10:31 give 2 Ann',
    ['Bob, 1', 'Ann', 'Eve'],
    ['B1', 'A1', ''],
  ],
  // Whoever gets the latest test is served from then on.
  [
    '8:00 type Ann | 8:10 test | 9:25 test | 9:30 give 2 bakery | 9:37 test | 10:30 type Eve | 10:40 test',
    ['Ann', 'Bakery', 'Bakery', 'Eve'],
    ['', '', '', ''],
  ],
  // His nameplate was typed after the longest pause before that test. The next customer is named right afterwards.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:10 test | 8:40 unit B1 | 8:41 photo | 8:50 test | 8:51 give 2 bakery | 8:52 type Eve | 9:30 test',
    ['Ann', 'Bakery, 1', 'Eve'],
    ['A1', 'B1', ''],
  ],
  // Nobody was named yet: all that counts as his then is his. In the evening, the test is.
  [
    '8:00 test | 8:40 test | 8:41 tell Ann | 8:50 test | 9:30 test | 9:31 tell Bob',
    ['Ann', 'Ann', 'Ann', 'Bob'],
    ['', '', '', ''],
  ],
  ['8:00 test | 9:15 test | 9:16 open | 29:00 tell Ann | 29:10 test', ['', 'Ann', 'Ann'], ['', '', '']],
  // The technician comes back to that form at the next house.
  [
    '8:00 at 38 | 8:10 test | 8:12 tell Ann | 9:00 at 38.2 | 9:05 head 300 | 9:07 tell Bob | 9:10 test',
    ['Ann', 'Bob'],
    ['', ''],
  ],
  // The present customer's only test, and back.
  [
    '8:00 type Ann | 8:10 test | 9:00 type Bob | 9:10 unit A1 | 9:20 test | 9:30 give 2 Ann | 9:40 unit B1 | 9:50 test',
    ['Ann', 'Ann', 'Ann'],
    ['', 'A1', 'B1'],
  ],
  // Bob was entered after his only test, and has none.
  [
    '8:00 type Ann | 8:10 test | 9:00 test | 9:05 type Bob | 10:20 type Eve | 10:25 test | 10:26 give 2 Bob',
    ['Ann', 'Bob', 'Eve'],
    ['', '', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 9:00 test | 9:05 type Bob | 9:10 unit B1 | 12:00 type Eve | 12:20 test | 12:30 give 2 Bob',
    ['Ann', 'Bob', 'Eve'],
    ['', '', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 9:00 type Bob | 9:20 test | 9:30 give 2 Ann | 9:31 give 2 Bob',
    ['Ann', 'Bob'],
    ['', ''],
  ],
  // Bob's only test was given to Ann by mistake, and Eve has begun meanwhile.
  [
    '8:00 type Ann | 8:10 test | 9:00 type Bob | 9:20 test | 9:30 give 2 Ann | 10:00 type Eve | 10:20 test | 10:21 restart | 10:30 give 2 Bob',
    ['Ann', 'Bob', 'Eve'],
    ['', '', ''],
  ],
  // Whatever the app thinks later, a test that was given to a customer stays his.
  [
    '8:00 test | 8:05 type Ann | 9:10 test | 9:15 type Bob | 9:16 give 1 Bob | 10:10 test | 10:15 type Eve',
    ['Bob', 'Bob', 'Eve'],
    ['', '', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 9:00 type Bob | 9:50 test | 9:51 give 2 Ann | 9:52 give 2 Bob | 9:55 type Eve | 10:00 test',
    ['Ann', 'Bob', 'Eve'],
    ['', '', ''],
  ],
  // A test that is given back has the nameplate again that it had copied.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:10 test | 8:20 test | 9:00 type Bob | 9:20 give 2 Bob | 9:21 give 2 Ann',
    ['Ann', 'Ann'],
    ['A1', 'A1'],
  ],
  // It is of its former system again, with the photos; also if both were given away, and the first one to two others.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:06 photo | 8:10 test | 8:20 test | 9:00 type Bob | 9:20 give 2 Bob | 9:21 restart | 9:22 give 2 Ann',
    ['Ann, 1', 'Ann, 1'],
    ['A1', 'A1'],
  ],
  [
    '8:00 type Ann | 8:05 unit A1 | 8:06 photo | 8:10 test | 8:20 test | 8:30 give 1 bakery | 8:31 give 2 school | 8:32 give 1 school | 8:33 give 2 Ann | 8:34 give 1 Ann | 8:40 test',
    ['Ann, 1', 'Ann, 1', 'Ann, 1'],
    ['A1', 'A1', 'A1'],
  ],
  // Bob keeps his photo, though it was taken soon after the test that he had for a moment.
  [
    '8:00 type Ann | 8:10 test | 8:30 test | 9:00 type Bob | 9:01 photo | 9:40 test | 9:50 give 2 Bob | 9:51 give 2 Ann',
    ['Ann', 'Ann', 'Bob, 1'],
    ['', '', ''],
  ],
  // Eve's test of an earlier visit doesn't tell when the present one began: Bob was tested in between.
  [
    '8:00 type Ann | 8:10 test | 9:00 type Bob | 9:10 test | 10:00 type Eve | 10:10 test | 10:40 test | 10:41 give 1 Eve | 11:00 type Ida',
    ['Eve', 'Bob', 'Eve', 'Eve'],
    ['', '', '', ''],
  ],
  // Without a place, the next one is named after his test. If the phone stays at one house, he is still expected.
  [
    '8:00 type Ann | 8:10 test | 8:50 test | 8:55 give 2 bakery | 9:25 test | 9:30 type Eve',
    ['Ann', 'Bakery', 'Eve'],
    ['', '', ''],
  ],
  [
    '8:00 type Ann | 8:10 test | 8:40 at 38 | 8:50 test | 8:55 give 2 bakery | 9:25 test | 9:30 type Eve',
    ['Ann', 'Bakery', 'Bakery'],
    ['', '', ''],
  ],
  // A saved customer's address stays with him.
  [
    '8:00 type Ann, 5 Elm | 8:10 test | 8:50 type Bob, 7 Oak Lane | 9:00 test | 9:01 give 2 Ann | 9:40 type Eve | 9:50 test',
    ['Ann, 5 Elm', 'Ann, 5 Elm', 'Eve'],
    ['', '', ''],
  ],
  // He lives next door, and his nameplate was photographed before it was typed.
  [
    '8:00 type Ann | 8:10 test | 8:18 photo | 8:20 unit B1 | 8:22 test | 8:30 give 2 bakery',
    ['Ann', 'Bakery, 1'],
    ['', 'B1'],
  ],
  // So does he, and Ann's nameplate was typed after her test.
  [
    '8:00 type Ann | 8:10 test | 8:24 unit A1 | 8:25 photo | 8:34 unit B1 | 8:36 test | 8:37 give 2 bakery',
    ['Ann, 1', 'Bakery'],
    ['A1', 'B1'],
  ],
  // The rest of his nameplate is typed later.
  [
    '8:00 type Ann | 8:10 test | 8:22 unit B1 | 8:28 make Brandvik | 8:30 test | 8:31 give 2 bakery',
    ['Ann', 'Bakery'],
    ['', 'B1'],
  ],
  // Both tests are given to him one after the other, and the next one is of his system.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:10 test | 8:50 unit B1 | 8:55 test | 9:00 test | 9:01 give 2 bakery | 9:02 give 3 bakery | 9:10 test',
    ['Ann', 'Bakery', 'Bakery', 'Bakery'],
    ['A1', 'B1', 'B1', 'B1'],
  ],
  // He is tested again after a repair, and the next one is named on arrival.
  [
    '8:00 type Ann | 8:10 test | 8:50 test | 8:55 give 2 bakery | 9:25 test | 10:05 type Eve | 10:15 test',
    ['Ann', 'Bakery', 'Bakery', 'Eve'],
    ['', '', '', ''],
  ],
  // A project was begun in between.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:10 test | 8:25 test | 9:10 unit P1 | 9:12 project job | 9:30 give 2 bakery',
    ['Ann', 'Bakery'],
    ['A1', ''],
  ],
  // The technician corrects the system first, and then the customer.
  [
    '8:00 type Ann | 8:05 unit A1 | 8:06 photo | 8:10 test | 8:50 photo | 8:52 test | 8:55 other 2 B1 | 8:57 give 2 bakery | 9:00 test',
    ['Ann, 1', 'Bakery, 1', 'Bakery, 1'],
    ['A1', 'B1', 'B1'],
  ],
  [
    '8:00 type Ann | 8:10 test | 8:12 unit A1 | 8:30 test | 9:10 unit B1 | 9:20 test | 9:21 other 3 B1 | 9:22 give 3 bakery',
    ['Ann', 'Ann', 'Bakery'],
    ['A1', 'A1', 'B1'],
  ],
  // He corrects Ann's second unit at Bob's, where he has begun already.
  [
    '8:00 type Ann | 8:10 test | 8:15 unit A1 | 8:30 test | 9:10 unit B1 | 9:11 photo | 9:12 other 2 A2 | 9:15 type Bob | 9:20 test',
    ['Ann', 'Ann', 'Bob, 1'],
    ['A1', 'A2', 'B1'],
  ],
  // The customers are named after their tests, the first one on the test's page.
  ['8:00 test | 8:05 correct 1 Ann | 8:40 test | 8:45 type Bob', ['Ann', 'Bob'], ['', '']],
  // A saved customer, also after a restart.
  [
    '8:00 test | 8:10 type Ann | 8:30 give 1 bakery | 8:31 restart | 8:40 test | 32:00 restart | 32:10 test',
    ['Bakery', 'Bakery', ''],
    ['', '', ''],
  ],
])('puts right whose a test is: %s', async (day, reports, serials) => {
  const phone = await quickTests();
  await phone.live(day);
  // Names and serial numbers are compared together, since a test that has changed its customer but
  // not its system, or the other way round, would pass one of the two checks.
  expect([phone.reports(), phone.serials()]).toEqual([reports, serials]);
});

it.each([
  ['the app moves it', '9:50 test | 10:00 type Bob', ['A1', undefined]],
  ['the technician gives it away', '8:40 test | 8:50 give 2 bakery', ['A1', undefined]],
  ['the technician gives it away and back', '8:40 test | 8:50 give 2 bakery | 8:51 give 2 Ann', ['A1', 'A1']],
  ['the technician gives the first one away', '8:40 test | 8:50 give 1 bakery', ['A1', undefined]],
])('a test repeats only the nameplate of its own system beside its readings: %s', async (_, day, serials) => {
  const phone = await quickTests();
  await phone.live('8:00 type Ann | 8:05 unit A1');
  // The deed `unit` writes to the record alone. The engine's own field has to be set by hand here,
  // as it is what a test copies beside its readings.
  phone.engine.condenser_serial = 'A1';
  await phone.live(`8:10 test | ${day}`);
  // Looks at the copy beside the readings, not at the one in `equipment`. It has to disappear when
  // the test moves to another system, and to return when the test is given back.
  expect(phone.globals.projects[STAGING].tests?.map(({ testInfo }) => testInfo!['condenser_serial'])).toEqual(serials);
});

it.each([
  // Bob was tested twice before the technician corrects his tests.
  ['8:01 note gate | 8:10 test | 9:10 test | 9:20 test | 9:25 give 3 bakery | 9:26 give 2 bakery', ['gate', '', '']],
  ['8:01 note gate | 8:10 test | 8:20 test | 8:25 give 2 bakery | 8:26 give 2 Ann | 10:00 type Eve', ['gate', 'gate']],
])("a test has its own customer's notes: %s", async (day, expected) => {
  const phone = await quickTests();
  await phone.live(`8:00 type Ann | ${day}`);
  // Reads the notes of the tests alone and not those of their visits. In the second row Eve is
  // named at the end so that Ann's visit is over and her tests have received "gate", the one that
  // went to the bakery and back included.
  expect(phone.globals.projects[STAGING].tests?.map(({ testInfo }) => testInfo!['notes'] ?? '')).toEqual(expected);
});

// The latest test gets to the bakery by a wrong tap.
it.each([
  ['his evacuation, 20 minutes before that test', '8:10 test | 9:20 evacuate 0:20 | 9:40 test', '0:20'],
  ['that of a customer with one test', '9:00 evacuate 0:30 | 9:40 test', '0:30'],
  ["and no demo's refrigerant", '8:10 test | 9:20 evacuate 0:20 | 9:40 test | 9:41 demo refrigeration', '0:20'],
])('whoever gets his test back has all that he had: %s', async (_, day, evacuation) => {
  const phone = await quickTests();
  await phone.live(`8:00 type Ann | 8:05 note gate | ${day}`);
  // The rows have one or two tests, so the number of the latest is counted after the day. One
  // minute lies between the wrong tap and the return.
  const last = phone.globals.projects[STAGING].tests!.length;
  await phone.live(`9:45 give ${last} bakery | 9:46 give ${last} Ann | 9:50 demo `);
  const { evacuation_time, notes } = phone.globals.projects[STAGING];
  const refrigerant = phone.globals.equipmentOf(STAGING)!.refrigerant?.name ?? 'R410A';
  // The evacuation and the note have to be in the project again, as Ann is the present customer
  // once more. A system without a refrigerant counts as R410A; in the last row a demo was running
  // during both moves, and its refrigerant must not have stuck.
  expect([evacuation_time, notes, refrigerant]).toEqual([evacuation, 'gate', 'R410A']);
});

// At the next house, he was tested twice before the technician corrects the latest test. That was begun there, too.
it.each([
  ['what was typed there', '9:10 airflow 1400 | 9:12 test | 9:20 test', 1400, 0],
  ['a guided charge', '9:10 test | 9:12 charge 5 live | 9:20 test', undefined, 7],
  ["but not the previous customer's reading", '8:05 airflow 1400 | 8:10 test | 9:12 test | 9:20 test', undefined, 0],
])('whoever gets the latest test keeps what is on the screen: %s', async (_, day, airflow, step) => {
  const phone = await quickTests();
  await phone.live(`8:00 type Ann | 8:01 test | ${day}`);
  await phone.live(`9:25 give ${phone.globals.projects[STAGING].tests!.length} bakery`);
  // The latest test is given away while its system is still being worked on, so readings and
  // charge have to stay for the bakery. The airflow of 8:05 is different: it was typed before the
  // previous customer's test of 8:10 and must be gone. Step 7 is the charge that was begun between
  // the two later tests.
  expect([phone.engine.data.airflow, phone.engine.charge_airflow_current_step]).toEqual([airflow, step]);
});

it.each([
  ['whose only test is given to another', '8:10 test | 8:30 type Bob | 8:35 test | 8:36 give 2 Ann', 1],
  ['whose name is corrected to a saved one', '8:10 test | 8:30 type Bob | 8:32 choose bakery', 1],
  ['but not if his test was his until then', '8:10 test | 10:00 test | 10:05 type Bob | 10:06 choose bakery', 0],
])('a customer who was entered in advance is a saved one: %s', async (_, day, count) => {
  const phone = await quickTests();
  await phone.live(`8:00 type Ann | ${day}`);
  const { sites } = phone.globals;
  // Past visits don't count, since those are kept for the sake of their records and not offered as
  // customers. Bob remains as a saved one if he loses his only test to Ann or has none when his
  // name is replaced. If the test was his until the correction, he was a wrong name, and nothing
  // of him may remain.
  const saved = Object.keys(sites).filter((key) => !isOfPastVisit(key) && sites[key].customer?.name === 'Bob');
  expect(saved).toHaveLength(count);
});

/**
 * Ann's test has one reading from a probe and one typed airflow. The airflow is what tells later
 * whether her readings were cleared. One row cuts off the first 13 characters, "7:00 at 38 | ", to
 * get the same day without a known place, so a change at the beginning has to be made there as
 * well.
 */
const ANN = '7:00 at 38 | 7:50 type Ann | 8:00 probe 118 | 8:05 airflow 1400 | 8:10 test';
/**
 * The next house is about 11 km away. Nothing is typed there: fresh values of the probe are the
 * only sign of work before the test.
 */
const AT_BOBS = '8:40 at 38.1 | 8:45 probe 120 | 9:00 test';
it.each<[string, day: string, reports: string[], airflow?: number]>([
  ['at the next house', `${ANN} | 8:12 silence | ${AT_BOBS}`, ['Ann', '']],
  [
    'at the next house, and another one, before he names the customer',
    `${ANN} | 8:12 silence | ${AT_BOBS} | 9:00 test | 9:05 type Bob`,
    ['Ann', 'Bob', 'Bob'],
  ],
  [
    'right after he unlocks the phone, which has not found its place again yet',
    `${ANN} | 8:12 silence | 8:40 at 38.1 | 8:45 probe 120 | 8:46 search | 8:46 sleep 20 | 9:06 test | 9:07 at 38.1`,
    ['Ann', ''],
  ],
  ['with probes that were never switched off', `${ANN} | 8:12 at 38.1 | 8:12 sleep 30 | ${AT_BOBS}`, ['Ann', '']],
  [
    'after a long pause, without a place',
    `${ANN.slice(13)} | 13:00 probe 119 | 13:01 probe 120 | 13:02 probe 120 | 13:10 test`,
    ['Ann', ''],
  ],
  // These tests are Ann's, too.
  ['after a break', `${ANN} | 8:12 silence | 9:00 probe 120 | 9:10 test`, ['Ann', 'Ann'], 1400],
  [
    'with probes that were on in the truck, before a shop',
    `${ANN} | 8:40 at 38.1 | 8:45 sleep 10 | 9:00 silence | 9:10 at 38 | 9:11 probe 120 | 9:25 test`,
    ['Ann', 'Ann'],
    1400,
  ],
  [
    'with probes that sent all the time, also when he looked at the phone before a shop',
    `${ANN} | 8:30 at 38.1 | 8:30 sleep 10 | 8:55 at 38 | 9:10 probe 120 | 9:11 test`,
    ['Ann', 'Ann'],
    1400,
  ],
])('a technician who only switches on his probes saves a test %s', async (_, day, reports, airflow) => {
  const phone = await quickTests();
  await phone.live(day);
  const { data } = phone.globals.projects[STAGING].tests!.at(-1)!.testInfo as { data: Record<string, unknown> };
  // The suction is 120 in each row, the last value that the probe has sent. The airflow of 1400
  // was typed once, for Ann: it has to be missing from a test at the next house and present in one
  // that is still hers, for example after a break at the same place or a return from a shop.
  expect([data['pressure_evaporator'], data['airflow'] ?? undefined]).toEqual([120, airflow]);
  expect(phone.reports()).toEqual(reports);
});
