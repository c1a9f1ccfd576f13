/*
 * Tests TestReports from the request to what leaves it, with a real engine, PhotoManager and
 * ExportFile on top of faked files, dialogs and PDF writer. The helper `reports` builds one
 * project with one system and one test, and hands out the live records, so a test can change them
 * before it asks for a report. Nearly everything that would leave the app is logged in `done` in
 * order, and the drawn pages gather in `pages`. Most expectations compare that log, which shows
 * both what happened and what didn't.
 */
import { expect, it, vi } from 'vitest';
import layout from '../../assets/pdf_templates/main.json' with { type: 'json' };
import { createEngine } from '../engine/create-engine';
import { SilentDialogs } from '../engine/stand-ins';
import { nextCustomer } from '../global-vars/quick-tests/next-customer';
import { renewSystem } from '../global-vars/quick-tests/renewed-system';
import { STAGING, type ProjectRecord, type StoredTest } from '../global-vars/records';
import { PhotoManager, type PhotoNeeds } from '../photos/photo-manager';
import { ExportFile } from './export/export-file';
import type { Page } from './paper/drawing';
import type { PdfWriter } from './paper/write-pdf';
import type { SavedTest } from './report-records';
import { proposedTemplate } from './report-template';
import { TestReports, type ReportChoice } from './test-reports';

/** The reports of a test in the project "job", or another, and what came of them. */
function reports(
  project: ProjectRecord = {},
  { choice, fails, key = 'job' }: { choice?: ReportChoice; fails?: string; key?: string } = {},
) {
  const { engine, globals } = createEngine();
  // The given project is spread last, so it can replace the equipment key. The key is also made
  // the active project, which is what decides whether a quick test asks for options.
  Object.assign(globals, { activeProject: key, projects: { [key]: { equipmentKey: 'unit', ...project } } });
  globals.equipment['unit'] = {
    photos: {
      a: { name: 'Filter', hasNotes: false, notes: null, photos: [{ tag: '', section: 'a', aspect_ratio: 1 }] },
    },
  };
  const done: string[] = [];
  const test: SavedTest = { test_id: 'record-1' };
  const pages: Page[] = [];
  // A step that is to fail throws before it is logged, so its name is missing from `done`.
  const step = async (name: string): Promise<void> => {
    if (name === fails) throw new Error(name);
    done.push(name);
  };
  const dialogs = new SilentDialogs();
  dialogs.tell = async (title) => void done.push(title);
  const made = new TestReports(
    {
      vars: globals,
      engine,
      dialogs,
      navigation: {
        // Logs the parameters as JSON, which drops those that are undefined, and closes the page
        // at once with the prepared choice.
        modal: async <T>(name: string, params: unknown) => {
          done.push(`${name} ${JSON.stringify(params)}`);
          return choice as T;
        },
      },
      browser: { outside: (address) => step(address.slice(0, 30)) },
      photos: new PhotoManager({
        vars: globals,
        files: { read: async (_: string, name: string) => name },
        pictures: { reduce: async (name: string) => ({ jpeg: `data:${name}`, full: { width: 1, height: 1 } }) },
      } as unknown as PhotoNeeds),
      exportFile: new ExportFile({
        device: { onDevice: true, system: 'ios' },
        lifecycle: { ready: async () => undefined },
        files: {
          exists: async () => true,
          makeFolder: async () => undefined,
          write: () => step('write'),
          // One fixed document for every read. A link carries only what follows the comma, a
          // callback the whole URL.
          readDataUrl: async () => 'data:application/pdf;base64,AA+/',
        },
        opener: { open: () => step('open') },
        download: () => undefined,
        failed: () => undefined,
      }),
      openWriter: async () =>
        ({
          face: { widthOf: (text: string) => text.length / 2 },
          // The pages come from a generator and are drawn only as they are asked for, so the fake
          // has to run through them all.
          write: async (drawn: AsyncIterable<Page>) => {
            for await (const page of drawn) pages.push(page);
            return new Blob();
          },
        }) as unknown as PdfWriter,
      readLayout: async () => layout,
    },
    {
      printer: { sendToPrinter: (lines) => void done.push(...lines.map(({ value }) => value ?? '')) },
      cloud: {
        sendToCallback: (document, to) => void done.push(`${String(document['pdf'])} to ${JSON.stringify(to)}`),
      },
      account: { sendPDF: (document) => void done.push(JSON.stringify(document)) },
    },
    key,
    test,
  );
  // These are the same objects that the reports read, not copies; changes to them show in the next
  // request.
  return {
    made,
    done,
    test,
    vars: globals,
    projects: globals.projects,
    sites: globals.sites,
    equipment: globals.equipment,
    units: globals.units,
    unit: globals.equipment['unit'],
    pages,
  };
}

it('draws an ordinary project’s report at once, with its photos when they are wanted', async () => {
  const { made, done, test, pages } = reports({ show_photo_documentation: true });
  // Both calls start before either has finished. The first sets `creatingPDF` before it waits for
  // anything, so the second returns at once and only one document is written.
  await Promise.all([made.createPDF(), made.createPDF()]);
  expect(done).toEqual(['write', 'open']);
  expect(test.template).toMatchObject({ theme: 'Dark', section5: 'Geolocation', json: layout });
  // Two pages are the system's and one of photos; 10 is the last step of a report that is opened
  // on the screen.
  expect([pages.length, made.submitTracker]).toEqual([2, 10]);
});

it('puts notes that need more room behind what they belong to', async () => {
  const { made, pages, test, unit } = reports({ show_photo_documentation: true });
  test.notes = 'Coil washed\n'.repeat(20);
  Object.assign(unit.photos!['a'], { hasNotes: true, notes: 'Filter replaced\n'.repeat(20) });
  await made.createPDF();
  // The first page is left out, and each later one is known by its first text. The test's own
  // notes come before the photos, and the notes of a photo section after them.
  const begins = pages.slice(1).map(({ marks }) => marks.find((mark) => mark.what === 'text')?.text);
  expect(begins).toEqual(['Notes (continued)', 'Filter', 'Filter: notes (continued)']);
});

it('shows the ducts where they alone were tested', async () => {
  const { made, test } = reports();
  test.specialTestType = 'Return Duct Leakage Test';
  await made.createPDF();
  expect(test.template).toMatchObject({ section4: 'Performance Calculations', section5: 'Pressure/Duct' });
});

it('asks for a program’s report, and makes none unless it is wanted', async () => {
  const template = proposedTemplate('RAZ');
  const asked = 'PDFOptionsPage {"type":"RAZ","projectSelected":"job","testID":"record-1"}';
  // Closing the page without a choice and declining a report both end after the question, with
  // nothing written.
  for (const { choice, result } of [
    { choice: undefined, result: [asked] },
    { choice: { generate: false, template }, result: [asked] },
    { choice: { generate: true, template }, result: [asked, 'write', 'open'] },
  ]) {
    const { made, done } = reports({ specialProjectType: 'RAZ' }, { choice });
    await made.createPDF();
    expect(done).toEqual(result);
  }
});

// The kind of test decides if it is the duct test, or if either the kind or the program is the
// furnace's. In the third row neither holds, so the program's type is offered.
it.each([
  ['A/C System Snapshot', 'Gas Furnace Test', 'A/C System Snapshot'],
  ['Gas Furnace Test', 'RAZ', 'Gas Furnace Test'],
  ['A/C System Snapshot', 'RAZ', 'RAZ'],
  ['Return Duct Leakage Test', 'RAZ', 'Return Duct Leakage Test'],
])('offers for a test of type "%s" in a project of type "%s" what belongs to "%s"', async (kind, program, type) => {
  const { made, done, test } = reports({ specialProjectType: program });
  test.specialTestType = kind;
  await made.createPDF();
  expect(done).toEqual([`PDFOptionsPage {"type":"${type}","projectSelected":"job","testID":"record-1"}`]);
});

it('asks for the report of a quick test, too', async () => {
  const choice = { generate: true, template: proposedTemplate(undefined) };
  const { made, done } = reports({}, { key: STAGING, choice });
  await made.createPDF();
  // The project has no program, so `type` is undefined and missing from the JSON. The staging
  // project alone makes the question necessary.
  expect(done).toEqual(['PDFOptionsPage {"projectSelected":"staging","testID":"record-1"}', 'write', 'open']);
});

// Equal serials mean the same machine, so the record's newer photo replaces the test's. A-1
// against B-2 means that the record has passed to another unit, and the test keeps its own.
it.each([
  ['the newest photo of its machine', 'A-1', 'staging_condenser_2.jpg'],
  ['the photo of its own machine, after which another one was entered', 'B-2', 'staging_condenser_1.jpg'],
])('shows with a quick test %s', async (_, condenser_serial, photo) => {
  const { made, done, test, unit } = reports({}, { key: STAGING });
  test.equipment = { condenser_serial: 'A-1', photo_condenser: 'staging_condenser_1.jpg' };
  Object.assign(unit, { condenser_serial, photo_condenser: 'staging_condenser_2.jpg' });
  await made.sendCaliforniaPDF();
  const { photos } = JSON.parse(done.pop()!) as { photos: { base64: string }[] };
  expect(photos.map(({ base64 }) => base64)).toEqual([`data:${photo}`]);
});

it('shows with each of two units its own photo, though nobody has typed their nameplates', async () => {
  const { made, done, test, projects, unit } = reports({}, { key: STAGING });
  // The first of these has the `test_id` of the test under report, which is how the tests from it
  // onwards can be found.
  const saved = (at: number, more = {}) => ({
    test_id: `record-${at}`,
    testInfo: { equipment: { photo_condenser: `staging_condenser_${at}.jpg`, ...more } },
  });
  test.equipment = { photo_condenser: 'staging_condenser_1.jpg' };
  unit.photo_condenser = 'staging_condenser_3.jpg';
  const shown = async () => {
    await made.sendCaliforniaPDF();
    return (JSON.parse(done.pop()!) as { photos: { base64: string }[] }).photos.map(({ base64 }) => base64);
  };
  projects[STAGING].tests = [saved(1)];
  // With a single test there is no sign of a second machine, so the newest photo in the record
  // counts.
  expect(await shown()).toEqual(['data:staging_condenser_3.jpg']);
  projects[STAGING].tests.push(saved(2));
  // A second test with another photo and no nameplate may be of another unit, so the first keeps
  // its own photo.
  expect(await shown()).toEqual(['data:staging_condenser_1.jpg']);
  // Before and after the work at one machine.
  projects[STAGING].tests = [1, 2].map((at) => saved(at, { ah_serial: 'A-1' }));
  // The same serial in both tests ties them to one machine, and the newest photo counts again.
  expect(await shown()).toEqual(['data:staging_condenser_3.jpg']);
});

it('has the state’s form printed from the test and its records, without the sender’s token', async () => {
  // The callback holds the sender's token, which the service that prints the form must not get.
  const project = { specialProjectType: 'Title 24 - RNC', name: 'Alder Lane', callback: { token: 'secret' } };
  const { made, done, test } = reports({ ...project, notes: 'Ring twice' });
  Object.assign(test, { data: { superheat: 12 }, notes: 'Coil washed' });
  expect(await made.sendCaliforniaPDF()).toBe(true);
  // The test's notes come before the project's. The type `rnc` is derived from the program, as the
  // test names none itself.
  expect(JSON.parse(done[0])).toMatchObject({
    test_id: 'record-1',
    data: { superheat: 12 },
    notes: 'Coil washed\nRing twice',
    project_type: 'rnc',
    project: { name: 'Alder Lane' },
    equipment: { photos: { a: { name: 'Filter' } } },
  });
  expect(done.join()).not.toContain('secret');
});

it('sends the test of a unit that was replaced with its own photos, and with the papers of the visit', async () => {
  const { made, done, equipment, projects, test } = reports({ specialProjectType: 'Title 24 - AOR' });
  equipment['before'] = { photo_condenser: 'job_condenser_1.jpg' };
  Object.assign(equipment['unit'], {
    photo_condenser: 'job_condenser_2.jpg',
    photo_evaporator: 'job_evaporator_2.jpg',
  });
  const sent = async () => {
    await made.sendCaliforniaPDF();
    const { photos } = JSON.parse(done.pop()!) as { photos?: { base64: string }[] };
    // Without photos the document has no `photos` key at all, hence undefined and not an empty
    // list.
    return photos?.map(({ base64 }) => base64);
  };
  expect(await sent()).toEqual(['data:job_condenser_2.jpg', 'data:job_evaporator_2.jpg']);
  Object.assign(test, { equipmentKey: 'before' });
  // The test now points to the replaced unit, so the photos of the new one must not appear.
  expect(await sent()).toEqual(['data:job_condenser_1.jpg']);
  // Another phone has taken the test, and has its system.
  Object.assign(test, { equipmentKey: 'elsewhere', equipment: { condenser_make: 'Acme' } });
  // The key has no record here, so the system comes from the test's own copy, which has no photos.
  // The project must still point to its own unit afterwards.
  expect([await sent(), projects['job'].equipmentKey]).toEqual([undefined, 'unit']);
});

it.each([
  ['the same day', '12/24/2026, 11:00:00 AM', '4'],
  ['half a year later', '6/25/2027, 9:00:00 AM', '3'],
])('says the tonnage as a project has corrected it %s, not as one has found it on a later visit', async (...given) => {
  const [, created_timestamp, tonnage_nominal] = given;
  const { made, done, projects, test, unit } = reports({ specialProjectType: 'Title 24 - AOR' });
  // Months count from 0, so 11 is the twelfth. The test is made two hours before the other project
  // of the first case.
  Object.assign(test, { tonnage_nominal: '3', timestamp_created: new Date(2026, 11, 24, 9).getTime() });
  Object.assign(unit, { tonnage_nominal: '4', condenser_serial: 'A-77' });
  // This project shares the equipment record. Whether it is a later visit decides which tonnage
  // holds: the record's 4 on the same day, the test's 3 after half a year. The serial comes from
  // the record either way.
  projects['next'] = { equipmentKey: 'unit', created_timestamp };
  await made.sendCaliforniaPDF();
  expect(JSON.parse(done[0])).toMatchObject({ equipment: { tonnage_nominal, condenser_serial: 'A-77' } });
});

it('proposes a furnace’s sections for its test, whatever the project', async () => {
  const { made, done, test } = reports({ specialProjectType: 'VUZO IEMF' });
  test.specialTestType = 'Gas Furnace Test';
  await made.createPDF();
  expect(done).toEqual([expect.stringContaining('{"type":"Gas Furnace Test",')]);
});

it.each([
  ['job', 'Propane'],
  [STAGING, 'Natural Gas'],
])('tells the system of a test in the project %s as its record says it, or as the quick test found it', (key, fuel) => {
  const { made, done, test, unit } = reports({}, { key });
  Object.assign(test, { specialTestType: 'Gas Furnace Test', equipment: { fuel_type: 'Natural Gas' } });
  unit.fuel_type = 'Propane';
  made.zVPrint();
  // Only one of the two fuels may be printed. An ordinary project reads the record, while a quick
  // test lays its own values over it.
  expect(done.filter((value) => ['Propane', 'Natural Gas'].includes(value))).toEqual([fuel]);
});

it('names the customer of a quick test, and the unit that was tested before another one came', () => {
  const quick = reports({ siteKey: STAGING }, { key: STAGING });
  const smith = { customer: { name: 'Smith' }, location: { address: '4 Elm' } };
  quick.sites[STAGING] = { customer: { name: 'Jones' } };
  quick.sites['staging_first'] = smith;
  quick.equipment['staging_unit'] = { siteKey: 'staging_first' };
  // Leads through the unit to the site `staging_first`, so Smith is printed although the staging
  // site is Jones's by now.
  quick.test.equipmentKey = 'staging_unit';
  quick.made.zVPrint();
  expect(quick.done).toEqual(expect.arrayContaining(['Smith', '4 Elm']));

  const { made, done, test, unit } = reports();
  Object.assign(unit, { system_type: 'Package', condenser_serial: 'B-88' });
  Object.assign(test, { equipmentKey: 'gone', equipment: { system_type: 'Package', condenser_serial: 'A-77' } });
  made.zVPrint();
  // No record exists under the key `gone`, so the nameplate in the test is printed and not that of
  // the project's present unit.
  expect(done.filter((value) => /^[AB]-/.test(value))).toEqual(['A-77']);
});

it('prints what is noted in the quick tests with each test of their customer, also when the next one is served', () => {
  const { done, made, test, vars } = reports({ notes: 'Side gate is locked' }, { key: STAGING });
  test.notes = 'Filter changed';
  // The test is dated 1000 and the next customer starts at 2000, so it belongs to the earlier
  // visit.
  vars.projects[STAGING].tests = [{ timestamp_created: 1000, testInfo: test as StoredTest['testInfo'] }];
  const printed = () => {
    done.length = 0;
    made.zVPrint();
    return done.filter((value) => /gate|Filter|Dog/.test(value));
  };
  const notes = ['Filter changed\nSide gate is locked'];
  expect(printed()).toEqual(notes);
  renewSystem(vars);
  expect(printed()).toEqual(notes);
  nextCustomer(vars, { since: 2000, system: {} });
  vars.projects[STAGING].notes = 'Dog in the garden';
  // The new customer's note would pass the filter in `printed`, so this also proves that it stays
  // off the earlier customer's receipt.
  expect(printed()).toEqual(notes);
});

it('says of a test what was done to its own system', async () => {
  const { made, done, test } = reports({
    leak_test_result: 'Fail',
    work_on_systems: { first: { leak_test_result: 'Pass' } },
  });
  const said = async () => {
    await made.sendCaliforniaPDF();
    return (JSON.parse(done.at(-1)!) as { project: ProjectRecord }).project.leak_test_result;
  };
  // A test without an equipment key gets the project's own result, and one with a key gets what is
  // noted for that system. For `second` nothing is noted, and the project's Fail must not stand in
  // for it.
  expect(await said()).toBe('Fail');
  test.equipmentKey = 'first';
  expect(await said()).toBe('Pass');
  test.equipmentKey = 'second';
  expect(await said()).toBeUndefined();
});

it('hands the report to the app or the address that the job came from', async () => {
  const { made, done } = reports({ source: 'tolvane', callback: { token: 'office' } });
  await made.createPDF('export');
  await made.createPDF('exporttocallback');
  // The link is logged by its first 30 characters. Neither way opens the document on the phone.
  expect(done).toEqual([
    'write',
    'tolvane://data?source=zv&test_',
    'write',
    'data:application/pdf;base64,AA+/ to {"token":"office"}',
  ]);
  const stranger = reports({ source: 'https' });
  await stranger.made.createPDF('export');
  expect(stranger.done).toEqual(['write', 'Source Not Received']);
  // The last step is reached even though there was no app to return to, only a message.
  expect(stranger.made.submitTracker).toBe(15);
  // The name of the failing step is the link's first 30 characters, so opening it throws. The
  // request then stops at step 14, one short of the end.
  const large = reports({ source: 'tolvane' }, { fails: 'tolvane://data?source=zv&test_' });
  await large.made.createPDF('export');
  expect([large.done, large.made.submitTracker]).toEqual([['write', 'Send Failed'], 14]);
});

it.each(['write', 'open'])('serves the next request after a failed one: %s', async (fails) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { made, done } = reports({}, { fails });
  await made.createPDF();
  await made.createPDF();
  expect(made.creatingPDF).toBe(false);
  // A failed `open` still leaves a `write` from each request, which shows that the second one ran.
  // A failed `write` leaves no entry.
  expect(done).toEqual(fails === 'open' ? ['write', 'write'] : []);
});

it('adds the air of the test to its gauge pressures, wherever the phone is by now', () => {
  const { made, done, test, units } = reports();
  units.pressurece_units = 'PSIA';
  test.data = { pressure_evaporator: 130, pressure_atmospheric: 12.1 };
  made.zVPrint();
  // 130 + 12.1 = 142.1: the gauge pressure is shown as absolute with the air pressure stored in
  // the test.
  expect(done.filter((value) => value.startsWith('142'))).toHaveLength(1);
});

it('tells a cold box of the quick tests by what its record said', () => {
  const { made, done, test } = reports({}, { key: STAGING });
  const targets = { application: 'Beverage Cooler', box_temperature: 33 };
  // Both sets of targets are merged, with those in the equipment winning. The application is found
  // only there, the superheat only in the test's own.
  Object.assign(test, { specialTestType: 'Refrigeration', equipment: { targets }, targets: { superheat: 10 } });
  made.zVPrint();
  expect(done).toContain('Beverage Cooler');
});
