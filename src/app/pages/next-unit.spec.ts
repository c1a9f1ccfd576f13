/*
 * Replaces the equipment record of a project, by choosing another one or adding a new one, and
 * checks what stays with the old unit and what goes along. The answer to the page's question
 * decides: with 'Another Unit', the work stays with the earlier record and comes back with it;
 * with 'Same Unit', it goes on under the new record. Most tests start from `house`, which logs
 * questions and navigation in one list and answers the questions. Its `choose` and `add` also
 * advance the faked clock, so that delayed work is done before a test looks.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openPage, standInForBrowser } from './open-page.fixture';
import type { ProjectRecords } from '../../providers/global-vars/project-records';
import { defaultEquipment } from '../../providers/global-vars/record-defaults';
import { openProfile } from '../../pages/equipment/system-profile/open-profile';
import { takeEntries } from '../../providers/engine/equipment/active-system';
import { heirOf } from '../../providers/engine/equipment/earlier-unit';
import { beginDemo, lendToRecord } from '../../providers/engine/equipment/running-demo';
import { keepFurnaceReadings } from '../../providers/engine/saved-tests/furnace-readings';
import {
  allFields,
  NAMEPLATES,
  STAGING,
  type EquipmentRecord,
  type Photo,
  type ProjectRecord,
} from '../../providers/global-vars/records';

standInForBrowser();
// Just these three are faked, so promises go on as usual and `await` works without advancing the
// clock. `void` keeps the hooks from returning a value, as Vitest takes a returned function for a
// clean-up.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => void vi.useRealTimers());

/**
 * Each name is used twice: with `_submitted` as a flag of the project, and after
 * `equipment_information.` as an entry of the template.
 */
const FORMS = ['system_information', 'system_profile', 'electrical_information', 'current_condition'];
/**
 * Differs from a newly added system in tonnage, metering device and refrigerant (5, Piston, R22
 * against 2, TXV, R410A), so a mix-up of the two shows. The efficiency is the same in both and
 * tells nothing.
 */
const UPSTAIRS: EquipmentRecord = {
  name: 'Upstairs',
  tonnage_nominal: '5',
  refrigerant: { name: 'R22' },
  metering_device: 'Piston',
  condenser_make: 'A',
  condenser_model: 'B',
  condenser_serial: 'C',
  phase: 'Single',
  voltage_nominal: '240',
  efficiency_seasonal: '13-16',
};
const R22: EquipmentRecord = { refrigerant: { name: 'R22' } };
const AIR = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50, temperature_leaving_dry_bulb: 55 };
/**
 * Has no airflow, so `measure` leaves an airflow that a test has set before.
 */
const READINGS = {
  ...AIR,
  relative_humidity_leaving: 90,
  temperature_outdoor_dry_bulb: 95,
  temperature_liquid_line: 100,
  temperature_suction_line_condenser: 55,
  pressure_evaporator: 118,
  pressure_condenser: 340,
  voltage_l1: 240,
  amperage_l1: 12,
  voltage_l1_ahu: 120,
  amperage_l1_ahu: 4,
};

/** A house whose project has this system, and what a technician does there. */
async function house(type: string, system: EquipmentRecord) {
  // The four forms count as submitted from the start. A test that needs an unfinished project has
  // to take them back.
  const submitted = Object.fromEntries(FORMS.map((form) => [`${form}_submitted`, true])) as ProjectRecord;
  const project = { specialProjectType: type, ...submitted };
  const all = await openPage('EquipmentSelectPage', { project: 'job' }, project);
  const { engine, page, template, vars, went } = all;
  // Answers by the title of the question. The object is changed by `isSame` and `staysWithIt`,
  // which therefore have to be called before the choice they are meant for.
  const answers: Record<string, string> = { 'Another Unit?': 'Another Unit', 'Change Equipment?': 'Continue' };
  const asked: string[] = [];
  // The title goes into `went`, in quotes, so one list shows whether a question came before the
  // page was left. `asked` gets two entries for a question: its text and its last button. A title
  // without an answer gives undefined.
  page.dialogs.ask = async (title: string, text: string, buttons: string[]) => {
    went.push(`"${title}"`);
    asked.push(text, buttons.at(-1)!);
    return answers[title];
  };
  // 100 ms of faked time, enough for the short timeouts that a change of system starts. Nothing
  // runs by itself here, as the clock stands still between such calls.
  const settle = () => vi.advanceTimersByTime(100);
  // A copy, since the same constants serve many tests and the engine and the page change the
  // record.
  Object.assign(vars.equipment['unit'], structuredClone(system));
  engine.activateProject('job');
  settle();
  return {
    ...all,
    asked,
    /** From now on, whatever is chosen is a record of the same unit. */
    isSame: () => void (answers['Another Unit?'] = 'Same Unit'),
    staysWithIt: () => void (answers['Another Unit?'] = 'Cancel'),
    // Puts in the same readings each time, so a test calls it again after a change of system that
    // has emptied them.
    measure() {
      Object.assign(engine.data, READINGS);
      for (let pass = 0; pass < 3; pass++) engine.runCalculations();
    },
    async choose(key: string) {
      await page.newEquipmentSelect(key);
      settle();
    },
    async add() {
      await page.addNewEquipment();
      settle();
    },
    /** What the profile says, and what is measured by. */
    sides: () =>
      [vars.equipmentOf()!, engine].map((side) =>
        ['tonnage_nominal', 'metering_device', 'efficiency_seasonal']
          .map((field) => String(allFields(side)[field]))
          .concat(side.refrigerant?.name ?? ''),
      ),
    // An entry that the template doesn't have counts as not complete, and simply doesn't appear in
    // the list.
    forms: () => FORMS.filter((form) => template.entry(`equipment_information.${form}`)?.complete),
  };
}

// Goes to an added system and back. The second case has no make, model or serial number, so the
// first unit has to be recognized as worth keeping by its name and its test alone.
it.each([
  ['has a nameplate', UPSTAIRS],
  ['has none', { ...UPSTAIRS, condenser_make: '', condenser_model: '', condenser_serial: '' }],
])('an added system begins empty; the first one, which %s, comes back with its tests and forms', async (_, system) => {
  const { add, choose, engine, forms, measure, project, sides, template, vars } = await house('RAZ', system);
  measure();
  engine.startSnapshot('test in');
  template.validateProject();
  const before = [forms(), project.ac_system_test_in_completed, sides()];
  // Makes sure that there is something to lose: without a completed first half, the comparison
  // after the return would also pass if nothing had been restored.
  expect(before[1]).toBe(true);

  template.data.complete = true;
  await add();
  // Nothing is submitted with an empty system.
  expect(template.data.complete).toBe(false);
  // Both sides are alike: the profile shows the defaults of an added system, and the engine
  // measures by them, not by the 5 tons and R22 of the previous one.
  expect(sides()).toEqual(Array(2).fill(['2', 'TXV', '13-16', 'R410A']));
  expect([forms(), project.ac_system_test_in_completed, project.measurements_completed]).toEqual([[], false, false]);
  expect(engine.enterTestHalf('ac_system_test_in', 'outdoor')).toBeUndefined();
  expect(engine.data.temperature_liquid_line).toBeUndefined();

  await choose('unit');
  expect([forms(), project.ac_system_test_in_completed, sides()]).toEqual(before);
  // A test without `equipmentKey` belongs to the system that the project has at present. While
  // another system is in place the test has to name its owner, and on the return the name is taken
  // away again.
  expect(project.tests?.[0].testInfo).not.toHaveProperty('equipmentKey');
  expect(vars.equipmentOf()).toMatchObject(system);
});

// The way to an added system and back must not cut the tie between test and record. After the
// correction to 3 tons, the target airflow has to be 900, which is 300 for each ton.
it('a test follows a corrected tonnage also after another system was added by mistake', async () => {
  const { add, choose, engine, measure, project, vars } = await house('Title 24 - AOR', UPSTAIRS);
  measure();
  engine.startSnapshot('test in');
  await add();
  await choose('unit');
  vars.equipmentOf()!.tonnage_nominal = '3';
  takeEntries(engine);
  expect(project.tests?.[0].testInfo).toMatchObject({ tonnage_nominal: '3', targets: { airflow: 900 } });
});

// Three records are in play. The unit of 'job' has 17+, the demo shows 13-16 over it, and the page
// is turned to 'old', which has 13-16 of its own. The copy has to come from 'old', even though
// 'job' is the project that the engine works on.
it("an added record of another project's unit copies that unit's record, whatever a demo shows", async () => {
  const { add, engine, isSame, page, vars } = await house('efficiency', { efficiency_seasonal: '17+' });
  beginDemo(engine);
  lendToRecord(engine, { efficiency_seasonal: '13-16' });
  vars.equipment['old'] = { efficiency_seasonal: '13-16' };
  // `TESTED` is declared further below. That works here because a test body runs after the whole
  // file has been loaded; a table given to `it.each` is read at once and needs its constants above
  // it.
  Object.assign(vars.projects['old'], { equipmentKey: 'old', ...structuredClone(TESTED) });
  page.project = 'old';
  isSame();
  await add();
  expect(vars.equipmentOf('old')!.efficiency_seasonal).toBe('13-16');
});

// The record has no tonnage, which the profile shows as empty while the engine calculates with 1.
// For the other fields both take the defaults. Had the engine kept the values of the previous
// system, its row would read 5, Piston and R22.
it('a system with an empty record is judged by the defaults in its profile, not like the previous one', async () => {
  const { choose, measure, sides, vars, went } = await house('efficiency', { ...UPSTAIRS, condenser_serial: 'C' });
  measure();
  vars.equipment['bare'] = { name: 'Downstairs', condenser_serial: 'D' };
  await choose('bare');
  expect(went).toEqual(['"Another Unit?"', 'back']);
  expect(sides()).toEqual([
    ['', 'TXV', '13-16', 'R410A'],
    ['1', 'TXV', '13-16', 'R410A'],
  ]);
});

// With 'Same Unit', the engine takes its settings from the new record and keeps the readings. The
// first step takes a saved record, the second adds one that copies the choices and the name from
// it.
it('readings stay when the unit gets a better record, be it a saved or an added one', async () => {
  const { add, choose, engine, isSame, measure, sides, vars, went } = await house('efficiency', { name: 'Roof' });
  isSame();
  measure();
  vars.equipment['known'] = structuredClone(UPSTAIRS);
  await choose('known');
  expect(sides()).toEqual(Array(2).fill(['5', 'Piston', '13-16', 'R22']));
  await add();
  expect(sides()).toEqual(Array(2).fill(['5', 'Piston', '13-16', 'R22']));
  expect(vars.equipmentOf()).toMatchObject({ name: 'Upstairs' });
  // Make, model and serial number belong to one machine and are not copied. A field may be missing
  // or empty, and both count as blank.
  for (const field of NAMEPLATES) expect(vars.equipmentOf()![field] ?? '').toBe('');
  expect(engine.data).toMatchObject(READINGS);
  expect(went).toEqual(['"Another Unit?"', 'back', '"Another Unit?"', 'back']);
});

// Nothing was measured or photographed, so there is nothing to ask about. The name 'System 2' is
// taken from the start, and two systems are added in a row, so a name made by mere counting could
// occur twice; the set would then be smaller than the list.
it('a record that is added before any work was done copies the choices, and gets a name of its own', async () => {
  const { add, asked, sides, vars } = await house('efficiency', { ...R22, name: 'System 2', tonnage_nominal: '5' });
  // One after the other.
  for (let count = 0; count < 2; count++) await add();
  expect(asked).toEqual([]);
  expect(sides()).toEqual(Array(2).fill(['5', 'TXV', '13-16', 'R22']));
  const names = Object.values(vars.equipment).map(({ name }) => name);
  expect(new Set(names).size).toBe(names.length);
});

// An added record gets `multi_circuit` and two circuits. A chosen one gets the two circuits
// without that flag, and the attic, which is known to have three, keeps them.
it('where each circuit is tested, the next unit has two as well, be it added or chosen, unless it is known to have more', async () => {
  const { add, choose, engine, project, vars } = await house('efficiency', UPSTAIRS);
  project.multi_circuit_mode = true;
  Object.assign(vars.equipment, { roof: { name: 'Roof' }, attic: { name: 'Attic', num_of_circuits: '3' } });
  const circuits = () => [vars.equipmentOf()?.multi_circuit, Number(vars.equipmentOf()?.num_of_circuits)];
  await add();
  expect(circuits()).toEqual([true, 2]);
  // `setActiveDisplay` has to accept circuit 2 for the added system and not fall back to another
  // one.
  engine.circuit_number = 2;
  engine.setActiveDisplay();
  expect(engine.circuit_number).toBe(2);
  // In an ordinary project, these are measured as before.
  await choose('roof');
  expect(circuits()).toEqual([undefined, 2]);
  await choose('attic');
  expect(circuits()).toEqual([undefined, 3]);
});

// The changes are noted after the snapshot and compared after both attempts, so a single write by
// either would show. `went` has two questions and no 'back': the page stays open.
it('if the question about another unit is cancelled, nothing changes', async () => {
  const { add, changes, choose, engine, measure, staysWithIt, vars, went } = await house('efficiency', UPSTAIRS);
  staysWithIt();
  measure();
  engine.startSnapshot();
  vars.equipment['next'] = { name: 'Roof' };
  const before = changes();
  await choose('next');
  await add();
  expect([changes(), went]).toEqual([before, ['"Another Unit?"', '"Another Unit?"']]);
  expect(engine.data).toMatchObject(READINGS);
});

// The reading was not submitted here, so it is dropped with the old furnace. The next test calls
// `keepFurnaceReadings` first, and there it comes back.
it('a furnace gets no readings of the previous furnace', async () => {
  const { choose, engine, vars, went } = await house('Gas Furnace Test', { ah_serial: 'A' });
  engine.data_heating.o2 = 7.7;
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  expect([went, engine.data_heating.o2]).toEqual([['"Another Unit?"', 'back'], undefined]);
});

it('the submitted readings of a furnace come back with it', async () => {
  const { choose, engine, vars } = await house('Gas Furnace Test', { ah_serial: 'A' });
  engine.data_heating.o2 = 7.7;
  keepFurnaceReadings(engine, 'test_in');
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  expect(engine.data_heating.o2).toBeUndefined();
  await choose('unit');
  expect(engine.data_heating.o2).toBe(7.7);
});

// Compare the wording with the test on unsaved readings further below: 'Work was done' has no
// warning, because what was submitted is kept for the unit.
it("the question about another unit doesn't call a furnace's submitted readings lost", async () => {
  const { asked, choose, engine, vars } = await house('Gas Furnace Test', { name: 'Attic' });
  engine.data_heating.o2 = 7.7;
  keepFurnaceReadings(engine, 'test_in');
  vars.equipment['next'] = { name: 'Roof' };
  await choose('next');
  expect(asked[0]).toBe('Work was done on Attic. Is Roof another unit?');
});

// The comma expression hides the page and then answers, as if a link had led elsewhere in the
// meantime. The change of system is still carried out, but there must be no 'back', which would
// now leave the page that the link has opened. This `ask` doesn't log its title, so `went` stays
// empty.
it.each(['choose', 'add'] as const)(
  'stays on the page of a job that a link has opened while the question about another unit stood: %s',
  async (way) => {
    const { add, choose, page, project, vars, went } = await house('efficiency', UPSTAIRS);
    Object.assign(project, structuredClone(TESTED));
    vars.equipment['next'] = { name: 'Roof' };
    page.dialogs.ask = async () => (page.pageHidden(), 'Another Unit');
    await (way === 'add' ? add() : choose('next'));
    expect([went, project.equipmentKey === 'unit']).toEqual([[], false]);
  },
);

// Such a project has cooling and furnace tests side by side. The second unit finishes the first
// half for cooling, and its completed flag must not keep the furnace readings of the first unit
// from returning.
it("a furnace's unsaved first test comes back with it, though the next unit's first test is done", async () => {
  const { choose, engine, measure, project, vars } = await house('VUZO IEMF', { ah_serial: 'A' });
  engine.data_heating.o2 = 7.7;
  keepFurnaceReadings(engine, 'test_in');
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  // A minute passes, so the second unit's test is later than the readings of the first and can be
  // told from them by its time.
  vi.advanceTimersByTime(60_000);
  measure();
  engine.startSnapshot('test in');
  expect(project.ac_system_test_in_completed).toBe(true);
  await choose('unit');
  engine.turnToTest('test_in');
  expect(engine.data_heating.o2).toBe(7.7);
});

// The engine works on 'staging', so it can't help with keeping the readings: they have to be moved
// in the record of 'job' itself. While the next unit is in place the field is null, not left with
// the old values.
it("a furnace's submitted readings come back with it, also while another project is being measured", async () => {
  const { choose, project, vars } = await house('VUZO IEMF', { ah_serial: 'A' });
  project.gas_furnace_system_test_in_data = { o2: 7.7 };
  vars.activeProject = 'staging';
  vars.equipment['next'] = { ah_serial: 'B' };
  await choose('next');
  expect(project.gas_furnace_system_test_in_data).toBeNull();
  await choose('unit');
  expect(project.gas_furnace_system_test_in_data).toEqual({ o2: 7.7 });
});

// `turnToTest` puts the 95 aside with the first half, where the engine's current readings no
// longer show it. The change of unit has to clear what is put aside too, or turning back would
// bring it to the next unit.
it("readings that wait for a project's other test are not taken over by its next unit", async () => {
  const { choose, engine, vars, went } = await house('RAZ', UPSTAIRS);
  engine.data.temperature_liquid_line = 95;
  engine.turnToTest('test_out');
  vars.equipment['next'] = { condenser_serial: 'D' };
  await choose('next');
  engine.turnToTest('test_in');
  expect([went, engine.data.temperature_liquid_line]).toEqual([['"Another Unit?"', 'back'], undefined]);
});

// Each system gets its own test, then the first is chosen again. Now the first test needs no key,
// while the second has to name the added system.
it('the test of an added system stays its own when the previous system is chosen again', async () => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', {
    condenser_serial: 'C',
    tonnage_nominal: '3',
  });
  const test = () => {
    measure();
    engine.startSnapshot();
  };
  test();
  await add();
  // Read while the added system is in place, since the choice of 'unit' below changes the
  // project's key.
  const { equipmentKey } = project;
  test();
  await choose('unit');
  // By its name it can be chosen again.
  expect(vars.equipment[equipmentKey!].name).toBe('System 4');
  expect(project.tests?.map(({ testInfo }) => testInfo?.['equipmentKey'])).toEqual([undefined, equipmentKey]);
  expect(engine.data.temperature_liquid_line).toBeUndefined();
});

// Recalculates the saved test with 1, 3 and at last the original 5 tons. The first result has to
// differ, which proves that the test was recalculated at all; the last has to match, so no step
// may build on the outcome of the one before.
it('a saved test that was recalculated with a wrong tonnage is as before once the tonnage is corrected', async () => {
  const { engine, measure, project, vars } = await house('Title 24 - AOR', UPSTAIRS);
  measure();
  engine.startSnapshot('test in');
  const saved = () => rounded(project.tests![0].testInfo);
  const before = saved();
  const results = ['1', '3', '5'].map((tons) => {
    vars.equipmentOf()!.tonnage_nominal = tons;
    takeEntries(engine);
    return saved();
  });
  expect(results[0]).not.toEqual(before);
  // Compared as a subset, so fields that the recalculation adds are allowed.
  expect(results[2]).toMatchObject(before as object);
});

/**
 * Makes two results comparable: fields that begin with 'timestamp' are left out, and numbers are
 * cut to nine significant digits, so that 0.30000000000000004 and 0.3 are the same. The round trip
 * through JSON also drops undefined fields.
 */
const rounded = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (key, part: unknown) =>
      key.startsWith('timestamp') ? undefined : typeof part === 'number' ? Number(part.toPrecision(9)) : part,
    ),
  );

it.each([
  ['', undefined],
  ['1', undefined],
  ['1', 700],
  // The tonnage with which an added system begins.
  [2, undefined],
])(
  'a test that was saved before the tonnage was entered ("%s", airflow %s) is calculated with it afterwards',
  async (tons, airflow) => {
    // Opens a house of its own for each call. The airflow is set before `measure`, which leaves it
    // alone, and so the row with 700 tests a measured airflow beside a missing one.
    const tested = async (tonnage_nominal: string | number) => {
      const all = await house('efficiency', { ...UPSTAIRS, tonnage_nominal });
      all.engine.data.airflow = airflow;
      all.measure();
      all.engine.startSnapshot();
      return all;
    };
    // Two houses with the same readings: one has its tonnage entered after the test, the other
    // before it. The second provides the expected result.
    const [early, late] = [await tested(tons), await tested('3')];
    // The first choice is a slip.
    for (const tonnage_nominal of ['4', '3']) {
      Object.assign(early.vars.equipmentOf()!, { tonnage_nominal });
      takeEntries(early.engine);
    }
    const [test, expected] = [early, late].map(({ project }) => rounded(project.tests![0].testInfo));
    // The mark `tonnage_assumed` remains after the correction. It is the one difference from a
    // test that had the right tonnage from the start.
    expect(test).toEqual({ ...(expected as object), tonnage_assumed: true });
  },
);

// A quick test is tied to no job, so the record may by now describe another machine. After 10
// minutes a new tonnage still counts for the test, after 30 no longer, and a changed serial number
// rules it out at once.
it.each<[minutes: number, EquipmentRecord, isCorrected: boolean]>([
  [10, {}, true],
  [10, { condenser_serial: 'D' }, false],
  [30, {}, false],
])(
  'a quick test that was saved before the tonnage was chosen, %s minutes earlier, and %j since: corrected? %s',
  async (minutes, since, isCorrected) => {
    const tested = async (tonnage_nominal: string) => {
      const { engine, measure, vars } = await house('efficiency', {});
      // First the active project is changed, then its defaults are made, and then `equipmentOf`
      // without a key finds the record of the quick tests to fill in.
      vars.activeProject = STAGING;
      vars.setDefaultProject();
      Object.assign(vars.equipmentOf()!, structuredClone(UPSTAIRS), { tonnage_nominal });
      engine.activateProject(STAGING);
      vi.advanceTimersByTime(100);
      measure();
      engine.startSnapshot();
      return { engine, vars, test: () => rounded(vars.projects[STAGING].tests![0].testInfo) };
    };
    // Both tests are taken before the clock is moved on, so the waiting time lies between the
    // first test and its correction.
    const [early, late] = [await tested('1'), await tested('3')];
    const before = early.test();
    vi.advanceTimersByTime(minutes * 60_000);
    // The first choice is a slip.
    for (const tonnage_nominal of ['4', '3']) {
      // The serial number comes in the same step as the tonnage, so there is no moment at which
      // the new tonnage still seems to belong to the old machine.
      Object.assign(early.vars.equipmentOf()!, { tonnage_nominal, ...since });
      takeEntries(early.engine);
    }
    expect(early.test()).toEqual(isCorrected ? { ...(late.test() as object), tonnage_assumed: true } : before);
  },
);

// Work is what was done on a unit besides its tests: pressure test, evacuation, charge, replaced
// filter. It has to leave the project with its unit, and what is sent for a test has to hold the
// work of that test's unit.
it('work on a system is reported of that system alone, and comes back with it', async () => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', UPSTAIRS);
  // The guided charge has two traces in the engine, the step and the log. That is why both are
  // checked after the change: 10 becomes 0, and the log is empty.
  const charge = { time: Date.now(), step: 10, live: false, by_approach: false, steps: {}, log: [-1.5] };
  const work = {
    time_start: '3/7/2026, 9:00:00 AM',
    leak_test_result: 'Pass',
    ultimate_vacuum: '212',
    zephlon_evacuation_completed: true,
    lbsAdjustment: '2.50',
    replacedFilter: true,
    guided_charge: charge,
  } satisfies ProjectRecord;
  Object.assign(project, structuredClone(work));
  const test = () => {
    measure();
    engine.startSnapshot();
  };
  test();
  await add();
  // The fields have to be null, not merely absent: undefined would fail here.
  for (const field of Object.keys(work)) expect(allFields(project)[field]).toBeNull();
  expect([engine.charge_airflow_current_step, engine.data.refrigerant_charge_log]).toEqual([0, []]);
  project.leak_test_result = 'Fail';
  test();
  // Gathers what would be sent for each of the tests, with the serial number that the message
  // names. A null adjustment is turned into undefined, so that a cleared field and a missing one
  // compare alike.
  const said = async () => {
    const sent = await Promise.all(project.tests!.map(({ testInfo }) => engine.gatherProjectData('job', testInfo)));
    return sent.map(({ Object: { equipmentObj, projectObj } }) => [
      equipmentObj.condenser_serial,
      projectObj.leak_test_result,
      projectObj.lbsAdjustment ?? undefined,
    ]);
  };
  // The same expectation holds before and after the return to the first unit: what is sent depends
  // on the test and not on the system that happens to be in place.
  const both = [
    ['C', 'Pass', '2.50'],
    [undefined, 'Fail', undefined],
  ];
  expect(await said()).toEqual(both);
  await choose('unit');
  expect(vars.projects['job']).toMatchObject(work);
  expect(engine.charge_airflow_current_step).toBe(10);
  expect(await said()).toEqual(both);
});

it("a unit that comes back has its own duct test, and no readings from the next unit's ducts", async () => {
  const { add, choose, engine, project, went } = await house('RAZ', { tonnage_nominal: '3' });
  // Writes the attic temperature to the engine and to the project, then saves the test. After the
  // return, the project has to show 110 from the first unit, while the engine has no value, so the
  // 120 of the second unit can't slip into the next test.
  const testDucts = (attic: number) => {
    Object.assign(engine.data, { temperature_entering_dry_bulb: 75, temperature_attic_dry_bulb: attic });
    Object.assign(project, { duct_test_return_leakage_completed: true, temperature_attic_dry_bulb: attic });
    engine.saveTemporaryTest('Return Duct Leakage Test', 'Duct Test');
  };
  testDucts(110);
  await add();
  testDucts(120);
  await choose('unit');
  expect(project).toMatchObject({ duct_test_return_leakage_completed: true, temperature_attic_dry_bulb: 110 });
  expect(engine.data.temperature_attic_dry_bulb).toBeUndefined();
  // No question on the way back: both duct tests are saved, and the first unit is known.
  expect(went).toEqual(['"Another Unit?"', 'back', 'back']);
});

/**
 * These stand above the tables that use them, because `it.each` reads its table while the file is
 * loaded.
 */
const ROOF: EquipmentRecord = { name: 'Roof', ...R22 };
/**
 * 'System 1' is a name of the kind that is given when nobody has entered one, so it says nothing
 * about which machine it is.
 */
const NAMELESS: EquipmentRecord = { name: 'System 1' };
const TESTED: ProjectRecord = { tests: [{ testInfo: {} }] };
const PHOTOS = { photo_condenser: 'job_condenser_1.jpg', photo_equipment: 'job_equipment_2.jpg' };

// The last column holds the text of the question and its last button, which follows what the
// records suggest; an empty list means that nothing is asked. Serial numbers are compared
// regardless of case and spaces, so 'A-1' equals 'a-1 '. 'N/A' and '000' count as no number, and
// two units that share them are not taken for the same one.
it.each<[string, EquipmentRecord, ProjectRecord, EquipmentRecord | undefined, string[]]>([
  ['a test', UPSTAIRS, TESTED, ROOF, ['1 test was taken for Upstairs. Is Roof another unit?', 'Another Unit']],
  ['the same, and nobody knows the unit', NAMELESS, TESTED, ROOF, [expect.stringContaining('System 1'), 'Same Unit']],
  [
    'a test and photos',
    { ...UPSTAIRS, ...PHOTOS },
    TESTED,
    undefined,
    ['1 test and 2 photos were taken for Upstairs. Is the new one another unit?', 'Another Unit'],
  ],
  ['photos of an unknown unit', { ...NAMELESS, ...PHOTOS }, {}, ROOF, []],
  [
    'the same, and one is added',
    { photo_condenser: 'job_condenser_1.jpg' },
    {},
    undefined,
    ['1 photo was taken for the present unit. Is the new one another unit?', 'Another Unit'],
  ],
  [
    'a pressure test, of a unit of the same name',
    { name: 'Roof', condenser_serial: 'A' },
    { leak_test_result: 'Pass' },
    ROOF,
    ['Work was done on Roof, S/N: A. Is Roof another unit?', 'Another Unit'],
  ],
  [
    'a test, of a unit that only its name tells',
    { name: 'Roof' },
    TESTED,
    ROOF,
    ['1 test was taken for Roof. Is the chosen one another unit?', 'Another Unit'],
  ],
  [
    'a test, of a unit with the same serial number',
    { name: 'Upstairs', condenser_serial: 'A-1' },
    TESTED,
    { name: 'Roof', condenser_serial: 'a-1 ' },
    ['1 test was taken for Upstairs. Is Roof another unit?', 'Same Unit'],
  ],
  [
    'a test, where no number can be read on either',
    { name: 'Upstairs', condenser_serial: 'N/A' },
    TESTED,
    { name: 'Roof', condenser_serial: 'N/A' },
    ['1 test was taken for Upstairs. Is Roof another unit?', 'Another Unit'],
  ],
  [
    'a test, where somebody has entered zeros for both',
    { name: 'Upstairs', condenser_serial: '000' },
    TESTED,
    { name: 'Roof', condenser_serial: '000' },
    ['1 test was taken for Upstairs. Is Roof another unit?', 'Another Unit'],
  ],
  ['only an invoice', { ...UPSTAIRS, photo_invoice: 'job_invoice_1.jpg' }, {}, ROOF, []],
  ['only forms', UPSTAIRS, { system_information_submitted: true }, ROOF, []],
])('asks before a project with %s gets another record', async (_, unit, done, next, question) => {
  const { add, asked, choose, project, vars } = await house('efficiency', unit);
  // Added after the house is open, so what was done is found in the project at the moment of the
  // choice.
  Object.assign(project, structuredClone(done));
  if (next) vars.equipment['next'] = structuredClone(next);
  await (next ? choose('next') : add());
  expect(asked).toEqual(question);
});

// Without work there is no question, and the records have to decide. Equal serial numbers mean the
// same unit. A name alone does not suffice when one side has a number that the other lacks.
it.each<[string, EquipmentRecord, EquipmentRecord | undefined, boolean]>([
  ['the same unit: the same serial number', { ah_serial: 'A-1' }, { name: 'Roof', ah_serial: 'A-1' }, true],
  ['another unit: the same name, but no number', { name: 'Roof', ah_serial: 'A-1' }, { name: 'Roof' }, false],
  ['the same unit: added where nothing was known of it', NAMELESS, undefined, true],
  ['another unit: added beside a known one', { ah_serial: 'A-1' }, undefined, false],
])('takes the next record without a question for %s', async (_, unit, next, isSame) => {
  const { add, asked, choose, project, vars } = await house('efficiency', unit);
  if (next) vars.equipment['next'] = next;
  await (next ? choose('next') : add());
  expect(asked).toEqual([]);
  // `heirOf` tells which record has taken the place of 'unit'. For the same unit that is the
  // project's new record; for another one, 'unit' still stands for itself.
  expect(heirOf(project, ['unit', {}])).toBe(isSame ? project.equipmentKey : 'unit');
  // What was submitted says nothing of a record that begins anew.
  expect(!!project.system_profile_submitted).toBe(isSame && !!next);
});

it('says that unsaved readings are lost with another unit', async () => {
  const { asked, choose, engine, vars } = await house('efficiency', UPSTAIRS);
  // Creates a record named like its key, then chooses it; the comma expression returns the promise
  // of the choice, which the caller has to await.
  const next = (key: string) => ((vars.equipment[key] = { name: key }), choose(key));
  engine.data.temperature_liquid_line = 99;
  await next('Roof');
  expect(asked[0]).toBe(
    'Unsaved readings were taken for Upstairs. Is Roof another unit? If so, the unsaved readings are lost.',
  );
  expect(engine.data.temperature_liquid_line).toBeUndefined();
});

// The first answer was given about Upstairs, but by then the project has the attic. It must not be
// applied to a unit it was not meant for, so a second question follows, and cancelling that one
// leaves the colleague's choice in place.
it('asks about another unit anew when a colleague has replaced the unit while the question stood', async () => {
  const { choose, page, project, vars } = await house('efficiency', UPSTAIRS);
  Object.assign(vars.equipment, { next: { name: 'Roof' }, attic: { name: 'Attic' } });
  Object.assign(project, structuredClone(TESTED));
  const asked: string[] = [];
  page.dialogs.ask = async (_title: string, text: string) => {
    asked.push(text);
    project.equipmentKey = 'attic';
    return asked.length === 1 ? 'Same Unit' : 'Cancel';
  };
  await choose('next');
  expect(asked.map((text) => /for (\w+)/.exec(text)?.[1])).toEqual(['Upstairs', 'Attic']);
  expect(project.equipmentKey).toBe('attic');
});

// The third column is the record to choose; undefined means that one is added. Where nothing is
// asked, the 99 stays, as the chosen record is seen as the same unit; where there is a question,
// 'Continue' drops the reading. The model 'ac-24 ' matches 'AC-24', and a name alone is enough
// here unless two numbers contradict each other.
it.each<[string, EquipmentRecord, string | undefined, string[]]>([
  ['the present unit is unknown', {}, 'roof', []],
  ['it is the same unit', { name: 'Roof' }, 'roof', []],
  ['only its model was typed', { condenser_model: 'ac-24 ' }, 'roof', []],
  [
    'it has the same name, and another number',
    { name: 'Roof', condenser_serial: 'A1' },
    'roof',
    ['"Change Equipment?"'],
  ],
  ['it has the same name, and no number', { name: 'Roof', condenser_serial: 'N/A' }, 'roof', []],
  ['it is another unit', { name: 'Attic' }, 'roof', ['"Change Equipment?"']],
  ['a unit is added', { condenser_serial: 'A' }, undefined, ['"Change Equipment?"']],
])('quick tests ask before another unit only if readings would be lost: %s', async (_, system, next, questions) => {
  const { add, choose, engine, page, vars, went } = await house('efficiency', {});
  vars.setDefaultProject();
  engine.activateProject('staging');
  // The page was opened for 'job' and has to be turned to the quick tests as well; activating the
  // project in the engine changes only the engine.
  page.project = 'staging';
  Object.assign(vars.equipment['staging'], system);
  vars.equipment['roof'] = { name: 'Roof', condenser_model: 'AC-24', condenser_serial: 'R1' };
  engine.data.temperature_liquid_line = 99;
  await (next ? choose(next) : add());
  expect(went).toEqual([...questions, 'back']);
  expect(engine.data.temperature_liquid_line).toBe(questions.length ? undefined : 99);
});

// The readings are safe in a saved test, so there is no question, just 'back'. They and the
// adjustment of the charge still have to be cleared for the added system.
it('a system that is added to the quick tests after a test begins without its readings and its charge', async () => {
  const { add, engine, measure, page, vars, went } = await house('efficiency', {});
  vars.setDefaultProject();
  engine.activateProject('staging');
  page.project = 'staging';
  measure();
  engine.startSnapshot();
  vars.projects['staging'].lbsAdjustment = 2;
  await add();
  expect([went, engine.data.temperature_liquid_line, vars.projects['staging'].lbsAdjustment]).toEqual([
    ['back'],
    undefined,
    null,
  ]);
});

it.each<[string, EquipmentRecord, boolean]>([
  ['of which only the size is known go along', { name: 'Equipment 1', tonnage_nominal: '3' }, true],
  ["that an office's job has left empty go along", {}, true],
  ['with a serial number go along to a better record', { name: 'Equipment 1', condenser_serial: 'A' }, true],
  ['stay with it when another unit is chosen', { name: 'Equipment 1', condenser_serial: 'A' }, false],
])('photos of a system %s', async (_, entered, goAlong) => {
  const answer = goAlong ? 'Same Unit' : 'Another Unit';
  const { page, vars } = await openPage('EquipmentSelectPage', { project: 'job' }, {}, answer);
  // Builds a photo section from short tuples. The id is the number under which the cloud knows a
  // photo; a photo without one is still to be sent.
  const section = (notes: string, ...photos: [tag: string, file_name: string, id: number][]) => ({
    name: 'Equipment Photos',
    hasNotes: true,
    notes,
    photos: photos.map(([tag, file_name, id]) => ({ tag, section: 'equipment', file_name, aspect_ratio: 1, id })),
  });
  const attic = ['equipment', 'job_attic_3.jpg', 3] as const;
  const before: EquipmentRecord = {
    ...entered,
    photo_condenser: 'job_new_4.jpg',
    photos: { equipment: section('Wet', [...attic], ['condenser', 'job_new_4.jpg', 4]) },
  };
  const roof: EquipmentRecord = {
    name: 'Roof',
    condenser_serial: 'R',
    photo_condenser: 'old_1.jpg',
    photos: { equipment: section('Last year', ['condenser', 'old_1.jpg', 1]) },
  };
  // Copies, so that `before` and `roof` remain as they were and can be compared with the records
  // after the change.
  Object.assign(vars.equipment, structuredClone({ unit: before, roof }));
  await page.newEquipmentSelect('roof');
  const { unit, roof: next } = vars.equipment;
  // With another unit, the test ends here: both records have to be untouched.
  if (!goAlong) return void expect([unit.photos, next]).toEqual([before.photos, expect.objectContaining(roof)]);
  expect(unit.photos!['equipment'].photos).toEqual([]);
  // The cloud files a machine's photo with its system: it is sent anew with this one, and stays away from the old.
  const photos = section(
    'Last year\nWet',
    ['condenser', 'old_1.jpg', 1],
    [...attic],
    ['condenser', 'job_new_4.jpg', 0],
  );
  // The helper demands a number, so this photo was built with a 0, which is removed here: it has
  // to be sent again under the new system. The photo of the attic isn't one of a machine and keeps
  // its id 3.
  delete (photos.photos[2] as Photo).id;
  // The new record's own condenser photo stays the one in use, and the other is just added to the
  // section. Id 4 is noted on the old record as deleted, because that photo is filed anew with the
  // new one.
  expect([next.photo_condenser, next.photos, unit.photos_deleted]).toEqual(['old_1.jpg', { equipment: photos }, [4]]);

  // That was the wrong system: back to the first one.
  await page.newEquipmentSelect('unit');
  expect(next).toMatchObject(roof);
  expect(unit.photo_condenser).toBe('job_new_4.jpg');
  expect(unit.photos!['equipment']).toMatchObject({
    notes: 'Wet',
    photos: [{ file_name: 'job_attic_3.jpg', id: 3 }, { file_name: 'job_new_4.jpg' }],
  });
});

// Two changes as the same unit, first to a wrong record and then to the right one. Photos whose
// file names begin with the project's key, as 'job_1.jpg', move along each time;
// 'smithsProject1_1.jpg' was taken elsewhere and stays with the wrong record.
it("a wrong record that gives way to the right one keeps only its own photo, and none of the unit's work", async () => {
  const { choose, engine, isSame, measure, project, vars } = await house('efficiency', UPSTAIRS);
  isSame();
  const photo = { tag: 'condenser', section: 'equipment', aspect_ratio: 1 };
  // The section has to be made before a photo can be put into it, since a record may come without
  // any. The common fields are copied, so the photos don't share one object.
  const photograph = (file_name: string) => {
    vars.initializeEquipmentPhotos('job');
    vars.equipmentOf()!.photos!['equipment'].photos.push({ ...photo, file_name });
  };
  const filesOf = (key: string) => vars.equipment[key].photos?.['equipment'].photos.map(({ file_name }) => file_name);
  const photos = {
    equipment: { name: '', hasNotes: false, notes: null, photos: [{ ...photo, file_name: 'smithsProject1_1.jpg' }] },
  };
  Object.assign(vars.equipment, { wrong: { name: 'Roof', photos }, right: { name: 'Attic' } });
  photograph('job_1.jpg');
  project.leak_test_result = 'Pass';
  measure();
  engine.startSnapshot();
  await choose('wrong');
  photograph('job_2.jpg');
  await choose('right');
  expect(['unit', 'wrong', 'right'].map(filesOf)).toEqual([[], ['smithsProject1_1.jpg'], ['job_1.jpg', 'job_2.jpg']]);
  // The work stays in the project and no earlier system is noted, because for the project there
  // has been one unit throughout.
  expect([project.leak_test_result, project.earlier_systems]).toEqual(['Pass', undefined]);
  expect(project.tests![0].testInfo).not.toHaveProperty('equipmentKey');
  expect(engine.data).toMatchObject(READINGS);
});

it('the unit goes back from a wrong record to its first one, which has kept its photo of the meter', async () => {
  const { asked, choose, isSame, project, vars } = await house('efficiency', {
    ...UPSTAIRS,
    photo_meter: 'job_meter_1.jpg',
  });
  isSame();
  vars.equipment['wrong'] = { name: 'Roof', photo_meter: 'smithsProject1_meter_1.jpg' };
  project.tests = [{ testInfo: {} }];
  await choose('wrong');
  await choose('unit');
  // Two questions with two entries each. The first test needs no key, neither after the wrong
  // record nor after the return, since the unit is the same.
  expect(asked).toHaveLength(4);
  expect(project.tests[0].testInfo).toEqual({});
});

// The photo's name begins with 'staging', not with 'job', so it was not taken for this project.
// Neither it nor the note about the dog may go along to the right record.
it("another customer's system that was chosen by mistake keeps its photo and its note", async () => {
  const { choose, vars } = await house('efficiency', { name: 'System 1' });
  // Taken in the quick tests.
  const photo = { tag: 'condenser', section: 'equipment', file_name: 'staging_condenser_1.jpg', aspect_ratio: 1 };
  const photos = {
    equipment: { name: 'Equipment', hasNotes: false, notes: null, photos: [photo] },
    attic: { name: 'Attic', hasNotes: true, notes: 'Mind the dog', photos: [] },
  };
  Object.assign(vars.equipment, { wrong: { ...UPSTAIRS, photos }, right: { condenser_serial: 'R' } });
  await choose('wrong');
  await choose('right');
  expect([vars.equipment['wrong'].photos, vars.equipment['right'].photos]).toEqual([photos, undefined]);
  // `photos` was passed on without a copy, so this checks that the list itself was not emptied or
  // extended in place.
  expect(photos.equipment.photos).toEqual([photo]);
});

// `validateProject` creates the sections that this kind of project asks for. An added record has
// to get the same ones, and the system type with them, or the template would ask for other photos.
it("a contractor's unit is asked for the same photos when its system is added after the first one", async () => {
  const specialProjectType = 'Brandvik - Package Heat Pump';
  const { page, template, vars } = await openPage(
    'EquipmentSelectPage',
    { project: 'job' },
    { specialProjectType },
    'Same Unit',
  );
  const unit = (vars.equipment['unit'] = { name: 'Equipment 1' } as EquipmentRecord);
  template.validateProject();
  const [tag, ...others] = Object.keys(unit.photos!);
  // One photo in the first section, to tell a section that was carried over with its content from
  // one that was merely created again.
  unit.photos![tag].photos.push({ tag, section: tag, file_name: 'job_a_1.jpg', aspect_ratio: 1 });
  await page.addNewEquipment();
  const { photos, system_type } = vars.equipmentOf('job')!;
  expect([Object.keys(photos!), photos![tag].photos.length, system_type]).toEqual([[tag, ...others], 1, 'Package']);
});

// The photo form, the bypass and the skipped heating describe what was done on one unit. They have
// to be gone for the next and return unchanged with the first, including the two entries of the
// template that depend on them.
it("a contractor's next unit is photographed and measured on its own", async () => {
  const { add, choose, project, template } = await house('Brandvik - Package Heat Pump', UPSTAIRS);
  const done = { photo_documentation_submitted: true, photo_bulbs_bypassed: true, skip_heating: true } as const;
  project.tests = [{ type: 'A/C System Snapshot', testInfo: { data: { temperature_entering_dry_bulb: 76 } } }];
  Object.assign(project, done);
  const isDone = () =>
    ['photo_documentation', 'heating_measurements'].map((section) => template.entry(section)?.complete);
  template.validateProject();
  expect(isDone()).toEqual([true, true]);
  await add();
  expect([isDone(), project.photo_score]).toEqual([[false, false], 0]);
  await choose('unit');
  expect(isDone()).toEqual([true, true]);
  expect(project).toMatchObject(done);
});

// In one case the first unit is known by its name, in the other by its test. Either has to be
// enough for it to be kept as a unit of its own.
it.each<[string, EquipmentRecord]>([
  ['was named', { name: 'Upstairs' }],
  ['was tested', { name: 'Equipment 1' }],
])('two units keep their own tests, whichever is chosen again, when the first one only %s', async (_, first) => {
  const { page, project, vars } = await openPage('EquipmentSelectPage', { project: 'job' }, {}, 'Another Unit');
  const test = (test_id: string) => project.tests!.push({ test_id, testInfo: {} });
  // Finds the owner of each test: the key in the test, or the project's present system if there is
  // none. The keys are rewritten with every change of system, but the owners worked out this way
  // have to stay the same.
  const owners = () => project.tests!.map(({ testInfo }) => testInfo?.['equipmentKey'] ?? project.equipmentKey);
  vars.equipment['unit'] = first;
  if (first.name !== 'Upstairs') test('first');
  await page.addNewEquipment();
  const second = project.equipmentKey!;
  test('second');
  const before = owners();
  for (const key of ['unit', second]) {
    await page.newEquipmentSelect(key);
    expect(owners()).toEqual(before);
  }
});

// A unit can be known by its number or by its test, so those without a number are tested first.
// Otherwise the added record would pass for the same unit, and its photo and test would move to
// the first one.
it.each<[string, EquipmentRecord]>([
  ['whose number was entered', { condenser_serial: 'C' }],
  ['that was only tested', { name: 'System 1' }],
  ['of a job, that was only tested', {}],
])('a unit that was added beside the first one, %s, keeps its photo and its test', async (_, first) => {
  const { add, choose, engine, measure, project, vars } = await house('efficiency', first);
  const photograph = () => {
    const photo = { tag: 'condenser', section: 'equipment', aspect_ratio: 1 };
    vars.initializeEquipmentPhotos('job');
    const { photos } = vars.equipmentOf()!.photos!['equipment'];
    // The file name begins with the project's key, which marks the photo as taken in this job and
    // so as one that could be moved.
    photos.push({ ...photo, file_name: `job_condenser_${project.equipmentKey}.jpg` });
  };
  if (!first.condenser_serial) {
    measure();
    engine.startSnapshot();
  }
  await add();
  const added = project.equipmentKey!;
  photograph();
  measure();
  engine.startSnapshot();
  const owner = () => project.tests!.at(-1)!.testInfo?.['equipmentKey'] ?? project.equipmentKey;
  const shown = () => ['unit', added].map((key) => vars.equipment[key].photos?.['equipment'].photos.length ?? 0);
  // Goes back and forth more than once, because a mistake in the ownership may show only on the
  // second return.
  for (const key of ['unit', added, 'unit']) {
    await choose(key);
    expect([owner(), shown()]).toEqual([added, [0, 1]]);
  }
});

// The first unit gets a name of its own when it is left. The added one is still in place and has
// none, so the list shows 'D S/N: E' from its nameplate. The untouched default record doesn't
// appear.
it('the list of systems offers an unnamed unit by its nameplate, and leaves out an empty record', async () => {
  const { add, page, vars } = await house('efficiency', { ...UPSTAIRS, name: '' });
  await add();
  const last = vars.equipmentOf()!;
  Object.assign(last, { evaporator_make: 'D', evaporator_serial: 'E' });
  vars.equipment['empty'] = defaultEquipment();
  await page.systems.begin(() => undefined);
  const { keys, table } = page.systems;
  const rows = keys.map((key: string) => [table.name(vars.equipment[key]), table.line(vars.equipment[key])]);
  expect(rows).toEqual([
    [expect.stringMatching(/^System \d$/), 'A B S/N: C'],
    ['Unused', ''],
    ['D S/N: E', ''],
  ]);
  // The nameplate is only shown in place of a name; it must not be written into the record.
  expect(last.name).toBeUndefined();
});

// The job's record has no name at first and would be hard to find in a list. It gets one when it
// is left, and can then be chosen again. Through all three changes it is one unit, so the test
// stays without a key.
it("a job's own system gets a name once another record is chosen, so that it can be chosen again", async () => {
  const { choose, engine, isSame, measure, project, vars } = await house('efficiency', {});
  isSame();
  measure();
  engine.startSnapshot();
  Object.assign(vars.equipment, { up: { ...UPSTAIRS, refrigerant: undefined }, down: { condenser_serial: 'D' } });
  await choose('up');
  expect(vars.equipment['unit'].name).toMatch(/^System \d+$/);
  await choose('unit');
  await choose('down');
  expect(project.tests![0].testInfo).not.toHaveProperty('equipmentKey');
});

// With 'Same Unit' the work goes along to the wrong record, and on the way back it has to return
// in full: the results, the submitted profile and the completed first half of the test.
it('all work comes back with the record that was left for a wrong one', async () => {
  const { choose, engine, isSame, measure, project, vars } = await house('RAZ', { tonnage_nominal: '5' });
  isSame();
  const work = { leak_test_result: 'Pass', ultimate_vacuum: '212', system_profile_submitted: true } as const;
  Object.assign(project, work);
  measure();
  engine.startSnapshot('test in');
  vars.equipment['wrong'] = structuredClone(UPSTAIRS);
  await choose('wrong');
  await choose('unit');
  expect(project).toMatchObject({ ...work, ac_system_test_in_completed: true });
  expect(project.tests?.[0].testInfo).not.toHaveProperty('equipmentKey');
});

it("a test that the start hasn't read yet stays with its system when another one is chosen", async () => {
  const { choose, engine, measure, project, vars } = await house('efficiency', { condenser_serial: 'C' });
  measure();
  engine.startSnapshot();
  const { tests } = project;
  delete project.tests;
  // Simulates records that are still being read: the tests are missing until `complete` is asked
  // for. The change of system has to wait for it before it marks the tests with their owner;
  // otherwise this one would later count for the new system.
  vi.spyOn(vars.recordKeeper.records, 'complete', 'get').mockImplementation(async () => void (project.tests = tests));
  vars.equipment['bare'] = { name: 'Downstairs' };
  await choose('bare');
  expect(tests?.[0].testInfo?.['equipmentKey']).toBe('unit');
});

// A profile alone is no work, so the system is not filed among the earlier ones that are sent. Its
// choices are kept all the same and appear again once it is chosen.
it.each(['efficiency', 'Sarnell', 'Title 24 - AOR'])(
  'a system with nothing but a profile is not sent with the project, and its profile comes back with it (%s)',
  async (type) => {
    const { choose, project, vars } = await house(type, {});
    // Filled in by the job, or by the page when it was opened.
    project.title24_duct_test = { location: 'Attic', leakage_rate: 15, manual_override: false };
    const equipment = vars.equipmentOf()!;
    // The cast is needed because just these three parts of the records are given. Opening the
    // profile fills in defaults, and these must not be mistaken for work that somebody has done.
    openProfile({ type, project, equipment } as ProjectRecords);
    equipment.tonnage_nominal = '3';
    vars.equipment['other'] = UPSTAIRS;
    await choose('other');
    expect(project.earlier_systems).toBeUndefined();
    await choose('unit');
    expect(project.sarnell).toMatchObject({ system_profile_toggle: 'basic' });
  },
);
