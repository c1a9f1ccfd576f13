/*
 * Checks what is left of a job's saved results after one of its tests is deleted. `forget` sets up
 * an engine and a job, takes one test out of the list and hands it to `forgetTests`; the cases
 * then compare the stored job and, for duct tests, a value in the engine. Most of them run with
 * the job active and inactive, because the engine's own data may change only for the active one.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import type { ProjectRecord, StoredTest } from '../../providers/global-vars/records';
import { forgetTests } from './forget-tests';

/**
 * The attic temperature follows from the leakage, 9 giving 109, so a result mixed from two tests
 * would be noticed.
 */
const ductTest = (time: number, equipmentKey: string, leakage: number): StoredTest => ({
  type: 'Return Duct Leakage Test',
  timestamp_created: time,
  testInfo: { equipmentKey, data: { duct_test_duct_leakage: leakage, temperature_attic_dry_bulb: 100 + leakage } },
});
/**
 * The run length is expected unchanged after a deletion; `of` sets the completed mark anew.
 */
const SAVED = { duct_test_return_leakage_completed: true, duct_attic_run_length: 20 };
/**
 * The results expected for a leakage: 7 gives a loss of 7, 107 degrees and completed; null gives
 * null, null and not completed.
 */
const of = (leakage: number | null) => ({
  ...SAVED,
  airflow_loss: leakage,
  temperature_attic_dry_bulb: leakage && 100 + leakage,
  duct_test_return_leakage_completed: !!leakage,
});

/** Deletes one of a job's tests, by its place. */
function forget(project: ProjectRecord, at: number, isActive = true) {
  const { engine, globals: vars } = createEngine();
  // Cloned because the splice below changes the list, and the same table row is used again for the
  // inactive job.
  vars.projects['job'] = { equipmentKey: 'now', ...structuredClone(project) };
  if (isActive) vars.activeProject = 'job';
  engine.data.duct_test_duct_leakage = 9;
  // The test has to be out of the list before `forgetTests` is called, which receives the removed
  // ones separately.
  const gone = vars.projects['job'].tests!.splice(at, 1);
  const template = { validateProject: () => engine.validateTuneUpData() };
  forgetTests({ engine, template, vars }, 'job', gone);
  return { job: vars.projects['job'], leakage: engine.data.duct_test_duct_leakage };
}

// `now` and `before` are the leakages expected for the current unit and the earlier one. In the
// last row the earlier unit loses its only test, so its 5 becomes null while the current 9 stays.
it.each<[string, tests: StoredTest[], at: number, now: number | null, before: number | null]>([
  ['the only one', [ductTest(1, 'now', 9)], 0, null, 5],
  ['the newer one', [ductTest(1, 'now', 7), ductTest(2, 'now', 9)], 1, 7, 5],
  ['the older one', [ductTest(1, 'now', 7), ductTest(2, 'now', 9)], 0, 9, 5],
  ['that of the unit before', [ductTest(1, 'before', 5), ductTest(2, 'now', 9)], 0, 9, null],
])('when a duct test is deleted (%s), the results are those of the tests left', (_, tests, at, now, before) => {
  for (const isActive of [true, false]) {
    const { job, leakage } = forget({ tests, ...of(9), work_on_systems: { before: of(5) } }, at, isActive);
    expect(job).toMatchObject({ ...of(now), work_on_systems: { before: of(before) } });
    // The next tests would save it again.
    expect(leakage).toBe(isActive ? now : 9);
  }
});

it.each([true, false])("a unit's photos are no longer waived for a deleted test, active: %s", (isActive) => {
  const cooled = (superheat: number) => ({
    type: 'A/C System Snapshot',
    testInfo: { data: { superheat, airflow: 1 } },
  });
  const marks = { cooling_measurements_completed: true, cooling_snapshot_index: 1, photo_bulbs_bypassed: true };
  const unit = { specialProjectType: 'Brandvik - Upflow Split', ...marks };
  const two = forget({ ...unit, tests: [cooled(8), cooled(9)] }, 1, isActive).job;
  // One snapshot remains, so the index moves from 1 to 0 and the waiver stays.
  expect([two.cooling_snapshot_index, two.photo_bulbs_bypassed]).toEqual([0, true]);
  const one = forget({ ...unit, tests: [cooled(8)] }, 0, isActive).job;
  expect([one.cooling_snapshot_index, one.photo_bulbs_bypassed]).toEqual([undefined, undefined]);
  expect(one.cooling_measurements_completed).toBe(false);
});

it.each([
  [undefined, ['one']],
  [5, undefined],
])('names a deleted test if the cloud may have it without a number that is known here (%s)', (cloud_id, names) => {
  const { job } = forget({ cloud_id, tests: [{ test_id: 'one' }] }, 0);
  expect(job.tests_deleted).toEqual(names);
});
