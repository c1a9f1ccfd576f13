import { describe, expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { Data } from '../../../../providers/engine/state/families';
import type { ReturnLeakageFields } from '../../../../providers/global-vars/fields/furnace';
import { mapLabel } from './leakage-rows';
import { ReturnLeakage } from './return-leakage';

/**
 * The attic is text on purpose, as entries may arrive that way. The mixed air lies 5 of the 55
 * degrees between return and attic, which makes 9.09 %.
 */
const AIR: Data = {
  temperature_entering_dry_bulb: 75,
  temperature_attic_dry_bulb: '130',
  temperature_mixed_dry_bulb: 80,
  pressure_static_return_external: 0.1,
};
const ROUND = { duct_attic_outside_diameter: 14, duct_attic_r_value: '4.2', duct_attic_run_length: 20 };
const SQUARE = {
  duct_attic_rectangular: true,
  duct_attic_outside_height: 8,
  duct_attic_outside_width: 20,
  duct_attic_r_value: '0',
  duct_attic_run_length: 20,
};

/**
 * The test is opened while the engine is still without readings, and the values are put in
 * afterwards, so a case has no result until it calculates or opens again. Passing null as tonnage
 * stands for a system whose size is unknown; leaving it out means 3 tons.
 */
function open(data: Data = {}, duct: ReturnLeakageFields = {}, tonnage: string | null = '3') {
  const { engine, globals: vars } = createEngine();
  vars.equipmentOf()!.tonnage_nominal = tonnage;
  const told: string[] = [];
  const dialogs = { tell: async (title: string) => void told.push(title) };
  const test = new ReturnLeakage({
    engine,
    vars,
    dialogs,
    template: { entry: () => undefined, validateProject: () => undefined },
  });
  test.open();
  Object.assign(engine.data, AIR, data);
  Object.assign(test.duct, duct);
  return { engine, vars, test, told };
}

// With the static pressure, 9.09 is brought to 25 Pa and becomes 9.11; its sign makes no
// difference. A second place in the mixed air is averaged with the first: 80 and 82 make 81, so 6
// of 55 degrees. The duct changes only the capacity loss: 18 where it is unknown, 15.79 for the
// round one.
it.each<[string, Data, ReturnLeakageFields, number, number]>([
  ['a round duct', {}, ROUND, 15.79, 9.11],
  ['a second place in the mixed air', { temperature_mixed2_dry_bulb: 82 }, ROUND, 19.39, 10.93],
  ['a duct without insulation', {}, SQUARE, 1.92, 9.11],
  ['a suction as the manometer shows it', { pressure_static_return_external: -0.1 }, ROUND, 15.79, 9.11],
  ['no static pressure', { pressure_static_return_external: null }, ROUND, 15.79, 9.09],
  ['an unknown duct', {}, {}, 18, 9.11],
  ['a tight duct', { temperature_mixed_dry_bulb: 75 }, ROUND, 0, 0],
])('%s', (_case, data, duct, capacity, airflow) => {
  const { test } = open(data, duct);
  test.calculateLosses();
  expect(test.duct.capacity_loss).toBeCloseTo(capacity, 2);
  expect(test.duct.airflow_loss).toBeCloseTo(airflow, 2);
  expect(test.hasResults).toBe(true);
});

/**
 * Exactly 10 degrees above the return air of 75, and the attic must be more than 10 warmer.
 */
const COLD_ATTIC = { temperature_attic_dry_bulb: 85 };

it.each<[string, Data, boolean, number | null]>([
  ['an attic that is not warm enough leaves no earlier result', COLD_ATTIC, false, null],
  ['what probes measure later leaves a saved test alone', COLD_ATTIC, true, 12],
  ['without mixed air, the result stays', { temperature_mixed_dry_bulb: null }, false, 12],
])('%s', (_case, data, isSaved, capacity_loss) => {
  const { test, vars } = open(data, { ...ROUND, capacity_loss: 12, airflow_loss: 7 });
  // This flag marks the test as saved, and a calculation then leaves the 12 alone, although the
  // cold attic would otherwise clear it.
  vars.projectOf()!.duct_test_return_leakage_completed = isSaved;
  test.calculateLosses();
  expect(test.duct).toMatchObject({ capacity_loss });
});

it('without a tonnage there is nothing to save but that the test was skipped', () => {
  const { test } = open({}, ROUND, null);
  test.calculateLosses();
  expect([test.duct.capacity_loss, test.duct.airflow_loss, test.hasResults]).toEqual([null, null, false]);
});

it('the tonnage chosen here counts for the saved tests, and stays when other measurements are submitted', () => {
  const { engine, vars, test } = open();
  // One ton with 400 cfm: after the choice of 5 tons the target must have grown to 2000, not just
  // the tonnage.
  const saved = { tonnage_nominal: 1, targets: { airflow: 400 }, data: {} };
  vars.projects['job'] = { ...vars.projectOf(), tests: [{ testInfo: saved }] };
  vars.activeProject = 'job';
  test.chooseTonnage('5');
  expect(saved).toMatchObject({ tonnage_nominal: '5', targets: { airflow: 2000 } });
  // Submitting other measurements writes the engine's state into the project, which must not bring
  // back the former size.
  engine.setProjectFromActive();
  expect(vars.equipmentOf()?.tonnage_nominal).toBe('5');
});

it('an assumed tonnage is no choice, and the size that is chosen here is saved with its own capacity', async () => {
  const { engine, vars, test } = open({}, ROUND);
  vars.setDefaultProject();
  test.calculateLosses();
  // Without a choice the loss is 18, the same as for an unknown duct. Only the chosen 3 tons bring
  // the duct into the result, and 15.79 comes out.
  expect([test.tonnage, test.duct.capacity_loss]).toEqual([undefined, 18]);
  test.chooseTonnage('3');
  expect(test.duct.capacity_loss).toBeCloseTo(15.79, 2);
  await test.takeSnapshot();
  // Three tons at 12,000 each; the capacity has to be saved along with the size chosen here.
  expect(engine.savedTest?.testInfo).toMatchObject({ tonnage_nominal: '3', capacity_nominal: 36_000 });
});

it('is saved once, and again after its data was cleared', async () => {
  const { engine, vars, test, told } = open({}, ROUND);
  test.calculateLosses();
  expect(await test.takeSnapshot()).toBe(true);
  const project = vars.projectOf()!;
  expect(project).toMatchObject({
    duct_test_return_leakage_completed: true,
    leakage_at_25_pa: true,
    duct_attic_r_value: '4.2',
    temperature_attic_dry_bulb: '130',
  });
  expect([project.capacity_loss, project.airflow_loss]).toEqual([test.duct.capacity_loss, test.duct.airflow_loss]);
  // The engine receives the same results under names of its own; the airflow loss is called duct
  // leakage there.
  expect(engine.data).toMatchObject({
    duct_test_capacity_loss: project.capacity_loss,
    duct_test_duct_leakage: project.airflow_loss,
    duct_test_duct_leakage_at_25_pa: true,
  });
  // The second attempt is refused with a message, and the project still has a single saved test.
  expect(await test.takeSnapshot()).toBe(false);
  expect([told, project.tests?.length]).toEqual([['Cannot Save'], 1]);

  test.clearData();
  expect([test.duct.capacity_loss, engine.data.temperature_attic_dry_bulb]).toEqual([null, null]);
  // Clearing empties the entries and the readings, while the project keeps the result of the test
  // that was saved.
  expect(Number(project.capacity_loss)).toBeCloseTo(15.79, 2);
  expect(await test.takeSnapshot()).toBe(true);
  expect(project.tests).toHaveLength(2);
});

it('what was entered is there when the page is opened again, and an earlier test keeps its own', async () => {
  const { engine, vars, test } = open({}, ROUND);
  test.calculateLosses();
  await test.takeSnapshot();
  test.clearData();
  const template = { entry: () => undefined, validateProject: () => undefined };
  // Builds a further test on the same engine and project, as opening the page anew would, and
  // returns two of its duct entries.
  const reopened = (onlyResults: boolean) => {
    const next = new ReturnLeakage({ engine, vars, dialogs: { tell: async () => undefined }, template });
    next.open(onlyResults);
    return [next.duct.duct_attic_run_length, next.duct.duct_attic_outside_diameter];
  };
  expect(reopened(false)).toEqual([20, 14]);
  // Begins new entries after the clearing: from here the open page has only the length of 31 and
  // no diameter, whereas the results view still shows 20 and 14.
  test.edit({ duct_attic_run_length: 31 });
  expect([reopened(false), reopened(true)]).toEqual([
    [31, null],
    [20, 14],
  ]);
});

describe('the result belongs to the temperatures beside it', () => {
  // The attic is 40 degrees above the return air, enough for a result, and without a static
  // pressure nothing is converted to 25 Pa.
  const ATTIC_115 = { temperature_attic_dry_bulb: 115, pressure_static_return_external: null };
  const begin = () => {
    const begun = open(ATTIC_115);
    // Opens the same test once more and reads the loss, so a stale result would show up here.
    const again = () => {
      begun.test.open();
      return begun.test.duct.capacity_loss;
    };
    return { ...begun, again };
  };

  it('when the page is opened again, also where nothing else was entered', () => {
    const { engine, test, again } = begin();
    expect(again()).toBeCloseTo(18);
    test.edit({ duct_attic_outside_diameter: 14 });
    engine.data.temperature_mixed_dry_bulb = 77;
    // With the duct not fully described, each degree between return and mixed air counts 3.6: five
    // give 18, two give 7.2.
    expect(again()).toBeCloseTo(7.2);
    engine.data.temperature_mixed_dry_bulb = null;
    // Opening without a mixed air reading drops the result, whereas calculateLosses alone lets an
    // earlier one stay.
    expect([again(), test.hasResults]).toEqual([null, false]);
  });

  it('when an instrument moves one of them', () => {
    const { engine, test } = begin();
    test.open();
    engine.data.temperature_mixed_dry_bulb = 77;
    // No entry is edited here: follow has to notice by itself that the engine's reading has moved.
    test.follow();
    expect(test.duct.capacity_loss).toBeCloseTo(7.2);
  });

  it('but that of a saved test is its own, until another one begins', async () => {
    const { engine, test, again } = begin();
    again();
    await test.takeSnapshot();
    engine.data.temperature_mixed_dry_bulb = 77;
    expect(again()).toBeCloseTo(18);
    test.clearData();
    // Clearing alone does not begin another test, so the saved 18 is still shown on opening.
    expect(again()).toBeCloseTo(18);
    // The later objects win: the attic becomes 115 instead of 130, the static pressure null and
    // the mixed air 77. With these readings a new test begins.
    Object.assign(engine.data, AIR, ATTIC_115, { temperature_mixed_dry_bulb: 77 });
    expect(again()).toBeCloseTo(7.2);
  });
});

it('the button that maps a probe tells which one is there', () => {
  const mapped_to_serial = { temperature_attic_dry_bulb: '10000007', temperature_mixed2_dry_bulb: '10000008' };
  const source = {
    temperature_attic_dry_bulb: 'Testo',
    temperature_mixed2_dry_bulb: 'Testo',
    pressure_static_return_external: 'Testo',
  };
  // Reads `source` anew on each call, so the change made to it below shows in the next label.
  const label = (key: Parameters<typeof mapLabel>[0]) => mapLabel(key, { source }, { mapped_to_serial });
  expect(label('temperature_attic_dry_bulb')).toBe('S/N: 10000007');
  // A probe is mapped, but not one of the maker this place accepts, so the button still asks for
  // one.
  expect(label('temperature_mixed2_dry_bulb')).toBe('Map');
  source.temperature_mixed2_dry_bulb = 'Fieldpiece';
  // The second place shows only the last four characters: '10000008' becomes '0008'.
  expect(label('temperature_mixed2_dry_bulb')).toBe('S/N: 0008');
  // Mapped, but without a known serial, so there is no number to show.
  expect(label('pressure_static_return_external')).toBe('Mapped');
});

it('changes nothing that is to be sent by being opened', async () => {
  const { vars, test } = open();
  const { records } = vars.recordKeeper;
  const { equipmentKey = '' } = vars.projectOf()!;
  const system = vars.equipmentOf()!;
  // Takes out fields that opening fills in, as the fuel type below shows; otherwise open would
  // have nothing to add and the case would prove nothing.
  for (const field of ['dial', 'fuel_type', 'gas_heat_content'] as const) delete system[field];
  await records.complete;
  // Holds the equipment at its present version, after the pending record work is done. The
  // filled-in defaults must leave this hold in place, and a real change of fuel must end it.
  records.hold('equipment', equipmentKey, 'cloud', records.versionOf(vars, 'equipment', equipmentKey));
  test.open();
  await vars.storeProjectStructure();
  expect([system.fuel_type, records.isHeld('equipment', equipmentKey, 'cloud')]).toEqual(['Natural Gas', true]);
  system.fuel_type = 'Propane';
  await vars.storeProjectStructure();
  expect(records.isHeld('equipment', equipmentKey, 'cloud')).toBe(false);
});
