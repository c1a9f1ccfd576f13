/*
 * Checks DuctTest against a real engine, with plain objects in place of the manometer and the
 * project template. The cases follow a test through its life: limit and verdict, capture and
 * reset, saving, and opening again after the furnace output or the airflow has changed. Most of
 * them prepare the record, call the method a page would call, and then compare the record with
 * what the project, the equipment or a saved test holds. A restart is played by a second engine
 * that is given the first one's projects.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { Data } from '../../../../providers/engine/state/families';
import type { Title24 } from '../../../../providers/engine/state/title24';
import type { TemplateEntry } from '../../../../providers/project-template/template-tree';
import { DuctTest } from './duct-test';

/**
 * Starts each case with 3 tons, which at 400 cfm per ton make 1200 cfm; the standard rate of 15 %
 * then gives the limit of 180 that many cases expect. The manometer and the task are returned as
 * well, so that a case can change or inspect the very objects the test uses.
 */
function open(record: Partial<Title24['duct_test']> = {}, data: Data = {}) {
  const { engine, globals: vars } = createEngine();
  engine.tonnage_nominal = '3';
  Object.assign(engine.title24.duct_test, record);
  Object.assign(engine.data, data);
  const task: TemplateEntry = { complete: false };
  const manometer = {
    connected: false,
    channel_a_value: null as number | null,
    channel_b_value: null as number | null,
    channel_b_mode: null as string | null,
  };
  const test = new DuctTest({ engine, vars, manometer, template: { entry: () => task } });
  return { engine, vars, task, manometer, test };
}

// The leakage must stay below the limit: 179.9 passes and 180 does not. Without a rate the whole
// 1200 cfm is the limit. For the airflow type, 15 % of 1150 is 172.5, rounded to 173. A heating
// test without a furnace output has the limit 0 and gets no verdict, not even by smoke.
it.each<[Partial<Title24['duct_test']>, Data, number, string]>([
  [{ duct_test_type: 'cooling', tested_cfm: 179.9 }, {}, 180, 'Pass'],
  [{ duct_test_type: 'cooling', tested_cfm: 180 }, {}, 180, 'Fail'],
  [{ duct_test_type: 'cooling', tested_cfm: 180, pass_by_smoke: true }, {}, 180, 'Pass by Smoke'],
  [{ duct_test_type: 'cooling', tested_cfm: 900, leakage_rate: null }, {}, 1200, 'Pass'],
  [{ duct_test_type: 'heating', tested_cfm: 100, btu_per_hour: '80000' }, {}, 260, 'Pass'],
  [{ duct_test_type: 'heating', tested_cfm: 100, pass_by_smoke: true }, {}, 0, '--'],
  [{ duct_test_type: 'airflow' }, { airflow: 1150 }, 173, '--'],
])('%o gives a verdict', (record, data, target, verdict) => {
  const { test } = open(record, data);
  test.changeDuctTestType();
  expect(test.record).toMatchObject({ target_airflow: target, pass_non_compliant: verdict });
});

it('a capture outlives the manometer, and an old reading is not taken for a new one', () => {
  const { test, manometer } = open({ duct_test_type: 'cooling' });
  test.changeDuctTestType();
  expect(test.action).toBeNull();
  // All values are present, but channel B is in another mode than 2, so its number is not the flow
  // at 25 Pa and must not be offered for capture.
  Object.assign(manometer, { connected: true, channel_a_value: 25, channel_b_value: 95, channel_b_mode: '1' });
  expect(test.action).toBeNull();
  manometer.channel_b_mode = '2';
  expect(test.action).toBe('capture');
  test.saveAndCalculateDuctTest();
  expect(test.record).toMatchObject({ tested_cfm: 95, tested_pressure_differential: 25, pass_non_compliant: 'Pass' });

  // The stored 95 is enough for a reset to be offered, whether or not the manometer is still
  // there.
  manometer.connected = false;
  expect(test.action).toBe('reset');
  // Captured while there was no reading yet.
  test.record.tested_cfm = null;
  // With the leakage gone, the source alone keeps the reset on offer; otherwise the user could not
  // get rid of an empty capture.
  expect(test.action).toBe('reset');
  test.resetAndCalculateDuctTest();
  expect([test.action, test.isCaptured, test.record.pass_non_compliant]).toEqual([null, false, '--']);
});

it('a failed test is done, stands in the project, and is there after a restart', () => {
  const first = open({ duct_test_type: 'heating', tested_cfm: 400, btu_per_hour: 80_000, leakage_rate: 10 });
  // Saving writes the record's output over the one in the equipment, so these 90,000 become
  // 80,000.
  first.vars.equipmentOf()!.title24 = { system_information: { furnace_output: 90_000 } };
  first.test.changeDuctTestType();
  first.test.takeSnapshot();
  expect(first.task.complete).toBe(true);
  expect(first.vars.equipmentOf()?.title24?.system_information?.furnace_output).toBe(80_000);

  const later = open();
  later.vars.projects = first.vars.projects;
  later.vars.equipment = first.vars.equipment;
  // Typed as text this time: open turns it into a number, sees that it differs from the stored
  // 80,000 and works out limit and verdict again.
  later.vars.equipmentOf()!.title24!.system_information!.furnace_output = '90000';
  later.test.open();
  expect(later.test.record).toMatchObject({ btu_per_hour: 90_000, leakage_rate: 10, pass_non_compliant: 'Fail' });
});

it('ducts that are tested again go by the corrected output, and looking at them changes nothing', () => {
  // At 60,000 the limit is about 195, so 240 fails; at 80,000 it is 260, and the same 240 passes.
  const { engine, vars, test } = open({ duct_test_type: 'heating', tested_cfm: 240, btu_per_hour: 60_000 });
  test.changeDuctTestType();
  // The clone is needed because record and project are changed in place; without it, the later
  // comparison would hold the objects against themselves.
  const stored = () => structuredClone([vars.projectOf()?.title24_duct_test, engine.title24.duct_test]);
  const saved = stored();
  const facts = vars.equipmentOf()!.title24!.system_information!;
  facts.furnace_output = 80_000;
  test.open();
  expect(test.record).toMatchObject({ btu_per_hour: 80_000, target_airflow: 260, pass_non_compliant: 'Pass' });
  test.close();
  expect(stored()).toEqual(saved);
  test.open();
  test.record.tested_cfm = 270;
  // Calculating also saves, which drops the undo step: the close that follows leaves the 80,000
  // and the new verdict in place.
  test.calculateDuctTest();
  test.close();
  expect(vars.projectOf()?.title24_duct_test).toMatchObject({ target_airflow: 260, pass_non_compliant: 'Fail' });
  expect(facts.furnace_output).toBe(80_000);
});

it('ducts that were sealed and tested again pass in the saved test, too, without "Save Data"', () => {
  const { engine, vars, test } = open({ duct_test_type: 'cooling', tested_cfm: 240 });
  vars.projectOf()!.specialProjectType = 'Title 24 - AOR';
  engine.takeSnapshot('A/C System Snapshot');
  engine.title24.duct_test.duct_test_type = 'cooling';
  test.changeDuctTestType();
  test.record.tested_cfm = 120;
  // Enough to reach the saved test: calculateDuctTest saves, and saving calls followDuctTest. The
  // 240 of the snapshot was over the limit of 180, the 120 is below it.
  test.calculateDuctTest();
  expect(vars.projectOf()?.tests?.[0].testInfo).toMatchObject({
    title24: { duct_test: { tested_cfm: 120 }, test_results: { duct_test_pass_non_compliant: 'Pass' } },
  });
});

it('a saved test stays as it was stored, whatever airflow is measured later', () => {
  const { engine, vars, test } = open({ duct_test_type: 'airflow', tested_cfm: 160 }, { airflow: 1150 });
  const saved = { target_airflow: 173, pass_non_compliant: 'Pass' };
  test.changeDuctTestType();
  test.takeSnapshot();
  // At 900 the limit would be 135 and the 160 would fail, so a recalculation could not go
  // unnoticed.
  engine.data.airflow = 900;
  engine.setProjectFromActive();
  expect(vars.projectOf()?.title24_duct_test).toMatchObject(saved);

  const later = open();
  later.vars.projects = vars.projects;
  later.test.open();
  // Nothing was typed, so leaving the entry must not start a calculation; this engine has no
  // airflow to calculate with.
  later.test.leaveEntry();
  expect(later.test.record).toMatchObject(saved);
});

it('an airflow that is measured after the ducts gives their test its limit', () => {
  const { engine, test } = open({ duct_test_type: 'airflow', tested_cfm: 160 });
  test.changeDuctTestType();
  expect(test.record.pass_non_compliant).toBe('--');
  engine.data.airflow = 1150;
  // The leakage is there but no limit was entered yet, so open does not stop early and sets both
  // limit and verdict.
  test.open();
  expect(test.record).toMatchObject({ target_airflow: 173, pass_non_compliant: 'Pass' });
});

it('the limit follows a new airflow as long as nothing has been tested', () => {
  const { engine, test } = open({ duct_test_type: 'airflow' }, { airflow: 1150 });
  test.changeDuctTestType();
  engine.data.airflow = 1000;
  // No leakage is stored, so the limit of 173 gives way to 15 % of 1000.
  test.open();
  expect(test.record.target_airflow).toBe(150);
});

it("a rate of one's own ends with the override", () => {
  const { test } = open({ duct_test_type: 'cooling', manual_override: true, leakage_rate: 5 });
  // Returns at once while the override is on, which leaves the rate of 5 alone.
  test.resetLeakageRate();
  expect(test.record.leakage_rate).toBe(5);
  test.record.manual_override = false;
  test.resetLeakageRate();
  expect(test.record).toMatchObject({ leakage_rate: 15, target_airflow: 180 });
});

it('an airflow that is typed here takes the place of what the grills have measured', () => {
  const { engine, test } = open({ duct_test_type: 'airflow' }, { airflow: 900 });
  engine.source.airflow = 'dg-1000';
  engine.grills = [400, 500].map((airflow) => ({ airflow, grillToFill: false }));
  test.typeAirflow(1000);
  // typeAirflow only stores the number; leaving the entry is what brings the limit to 150. The two
  // grills, 900 together, are replaced by a single one with the typed total, so that their sum
  // agrees with it.
  test.leaveEntry();
  expect([engine.data.airflow, engine.source.airflow, test.record.target_airflow]).toEqual([1000, null, 150]);
  expect(engine.grills).toEqual([{ airflow: 1000, grillToFill: false }]);
});
