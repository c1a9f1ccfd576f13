import { isRecord, type ProjectRecord } from '../../../global-vars/records';
import type { EngineState } from '../../state/engine-state';
import { isHeatPump, isNonInvasive } from '../../targets/system-under-test';

/** A program project is tested before and after the work. */
export const TESTS = ['test_in', 'test_out'] as const;
/** The place of a test in the project's list of saved ones. */
export type TestIndex = 0 | 1;

type Readings = Partial<Record<string, unknown>>;
const above0 = (readings: Readings, ...keys: string[]): boolean => keys.every((key) => Number(readings[key]) > 0);

/** Minutes that a system must run between the two tests of this program. */
const RUNNING_TIME = new Map<string, number>([['Dozevuz Arezozizave', 20]]);

interface SavedTest {
  data: Readings;
  targets: Readings;
}

/** A saved test counts in utility programs only, and only when it holds its readings. */
function savedTest({ globalVars }: EngineState, index: TestIndex): SavedTest | undefined {
  if (!globalVars.projectIsZUZ()) return undefined;
  const info = globalVars.projectOf()?.tests?.[index]?.testInfo;
  if (!isRecord(info)) return undefined;
  const { data, targets } = info;
  return isRecord(data) && isRecord(targets) ? { data, targets } : undefined;
}

export function validateOutdoorMeasurements(engine: EngineState, test: TestIndex): boolean {
  const keys = ['temperature_suction_line_condenser', 'temperature_liquid_line', 'temperature_outdoor_dry_bulb'];
  const gauges = isNonInvasive(engine.mode) || above0(engine.data, 'pressure_evaporator', 'pressure_condenser');
  return (gauges && above0(engine.data, ...keys)) || above0(savedTest(engine, test)?.data ?? {}, ...keys);
}

export function validateIndoorMeasurements(engine: EngineState, test: TestIndex): boolean {
  const keys = [
    'temperature_entering_dry_bulb',
    'relative_humidity_entering',
    'temperature_leaving_dry_bulb',
    'relative_humidity_leaving',
  ];
  return above0(engine.data, ...keys) || above0(savedTest(engine, test)?.data ?? {}, ...keys);
}

export function validateElectricalMeasurements(engine: EngineState, test: TestIndex): boolean {
  const keys = ['power_ahu', 'power_condenser'];
  return above0(engine.data, ...keys) || above0(savedTest(engine, test)?.data ?? {}, ...keys);
}

export function validatePerformanceCalculations(engine: EngineState, test: TestIndex): boolean {
  const { data, targets, globalVars, mode } = engine;
  if (!globalVars.projectOf()?.[`${TESTS[test]}_electrical_measurements_completed`]) return false;
  const live = above0(targets, 'capacity_total') && above0(data, 'capacity_total');
  if (live && (above0(data, 'efficiency') || above0(data, 'cop'))) return true;

  const saved = savedTest(engine, test);
  if (!saved) return false;
  if (isHeatPump(mode))
    return Boolean(saved.targets['capacity_total'] && saved.data['capacity_total']) && above0(saved.data, 'cop');
  return above0(saved.targets, 'capacity_total') && above0(saved.data, 'capacity_total', 'efficiency');
}

/** The groups of a test in the order in which they are judged: the performance counts only with the power. */
const GROUPS = {
  outdoor_measurements: validateOutdoorMeasurements,
  indoor_measurements: validateIndoorMeasurements,
  electrical_measurements: validateElectricalMeasurements,
  performance_calculations: validatePerformanceCalculations,
};
const GROUP_NAMES = Object.keys(GROUPS) as (keyof typeof GROUPS)[];

/** Sets the marks of one test's groups; true when all are there and the test has been saved. */
function validateTest(engine: EngineState, project: ProjectRecord, index: TestIndex): boolean {
  const test = TESTS[index];
  let isComplete = project[`${test}_snapshot_taken`] === true;
  for (const group of GROUP_NAMES) {
    const isMeasured = GROUPS[group](engine, index);
    project[`${test}_${group}_completed`] = isMeasured;
    isComplete &&= isMeasured;
  }
  return isComplete;
}

/** Outside the utility programs a test that has been saved stays done, whatever the probes read afterwards. */
function setMeasurementsCompleted({ globalVars }: EngineState, project: ProjectRecord, completed: boolean): void {
  const keeps = !globalVars.projectIsZUZ() && Boolean(project.tests?.length);
  if (completed || !keeps) project.measurements_completed = completed;
}

/** Keeps the active project's completion marks up to date with the readings. */
export function validateTuneUpData(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  const snapshot = project.snapshot_being_taken;
  if (snapshot === 'test_out') {
    const minutes = RUNNING_TIME.get(project.specialProjectType ?? '') ?? 0;
    const longEnough = !minutes || Number(project.time_elapsed) >= minutes;
    const completed = validateTest(engine, project, 1) && longEnough;
    project.ac_system_test_out_completed = completed;
    setMeasurementsCompleted(engine, project, completed);
    return;
  }
  const completed = validateTest(engine, project, 0);
  project.ac_system_test_in_completed = completed;
  if (snapshot !== 'test_in') project.ac_system_test_out_completed = validateTest(engine, project, 1);
  setMeasurementsCompleted(engine, project, completed);
}
