import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { PROVEN_SECTIONS } from '../../global-vars/fields/sign-off';
import { isBrandvikType, isZuzType, utilityProgram } from '../../global-vars/project-types';
import type { ProjectRecord, StoredTest } from '../../global-vars/records';
import {
  contentOf,
  COOLING_GROUPS,
  COOLING_NAMES,
  FURNACE_NAMES,
  hasPressures,
  isFinished,
  isFurnaceGroupDone,
  isMeasured,
  neededIn,
  operationIn,
  operationOf,
  savedTestOf,
  TESTS,
  testsOfUnit,
  type CoolingGroup,
  type Measured,
} from './required-readings';
import { knownData } from '../state/known-reading';
import { isNonInvasive } from '../state/mode-and-device';
import type { EngineState } from '../state/engine-state';

/** The place of a test in the project's list of saved ones. */
export type TestIndex = 0 | 1;

/** The readings of the active project's saved test before or after the work, unless that is a furnace's. */
function savedHalf({ globalVars }: EngineState, index: TestIndex): Measured | undefined {
  const project = globalVars.projectOf();
  const test = project && savedTestOf(project, TESTS[index], operationIn(globalVars.mode));
  return test && operationOf(test) !== 'furnace' ? contentOf(test) : undefined;
}

/**
 * Whether a program's saved test completes the group, whatever the probes read now. Any other project may get a further
 * test.
 */
const isSaved = (engine: EngineState, index: TestIndex, group: CoolingGroup): boolean => {
  const saved = engine.globalVars.projectIsZUZ() && savedHalf(engine, index);
  return Boolean(saved && COOLING_GROUPS[group](saved));
};

export function validateOutdoorMeasurements(engine: EngineState, test: TestIndex): boolean {
  if (isSaved(engine, test, 'outdoor_measurements')) return true;
  const { mode, targets } = engine;
  const data = knownData(engine);
  return COOLING_GROUPS.outdoor_measurements({ data, targets }) && (isNonInvasive(mode) || hasPressures(data));
}

export const validateIndoorMeasurements = (engine: EngineState, test: TestIndex): boolean =>
  isSaved(engine, test, 'indoor_measurements') || COOLING_GROUPS.indoor_measurements(engine);

export const validateElectricalMeasurements = (engine: EngineState, test: TestIndex): boolean =>
  isSaved(engine, test, 'electrical_measurements') || COOLING_GROUPS.electrical_measurements(engine);

export const validatePerformanceCalculations = (engine: EngineState, test: TestIndex): boolean =>
  isSaved(engine, test, 'performance_calculations') || COOLING_GROUPS.performance_calculations(engine);

const VALIDATORS = {
  outdoor_measurements: validateOutdoorMeasurements,
  indoor_measurements: validateIndoorMeasurements,
  electrical_measurements: validateElectricalMeasurements,
  performance_calculations: validatePerformanceCalculations,
};

/** The present readings count only for the half that is being tested; the other one has its saved test. */
function markCoolingGroups(engine: EngineState, project: ProjectRecord, index: TestIndex): void {
  const half = TESTS[index];
  const isWorkedOn = (project.snapshot_being_taken ?? half) === half;
  for (const group of COOLING_NAMES)
    project[`${half}_${group}_completed`] = isWorkedOn
      ? VALIDATORS[group](engine, index)
      : isSaved(engine, index, group);
}

/** A furnace's group is submitted by its page, and stays done as long as its readings are kept somewhere. */
export function markFurnaceGroups(
  project: ProjectRecord,
  half: TestHalf,
  unsaved: object = project[`gas_furnace_system_${half}_data`] ?? {},
): void {
  const saved = savedTestOf(project, half, 'furnace');
  const inTest = saved && operationOf(saved) === 'furnace' ? (contentOf(saved)?.data ?? {}) : {};
  for (const group of FURNACE_NAMES) {
    const mark = `${half}_${group}_completed` as const;
    const isDone = isFurnaceGroupDone(group, inTest) || (project[mark] === true && isFurnaceGroupDone(group, unsaved));
    if (isDone || project[mark]) project[mark] = isDone;
  }
}

/** Sets the marks of a half, and tells whether its saved test holds all that it must. */
function markHalf(engine: EngineState, project: ProjectRecord, index: TestIndex): boolean {
  const half = TESTS[index];
  const saved = savedTestOf(project, half, operationIn(engine.globalVars.mode));
  markCoolingGroups(engine, project, index);
  markFurnaceGroups(project, half);
  project[`${half}_snapshot_taken`] = Boolean(saved);

  const program = utilityProgram(project.specialProjectType);
  const minutes = program?.isStrict ? program.runningTime : null;
  const ranLongEnough =
    !minutes ||
    project.snapshot_being_taken !== 'test_out' ||
    half === 'test_in' ||
    Number(project.time_elapsed) >= minutes;
  const operation = saved && operationOf(saved);
  const isDone = Boolean(operation) && ranLongEnough && isFinished(operation!, contentOf(saved), neededIn(project));
  project[`ac_system_${half}_completed`] = isDone && operation !== 'furnace';
  const furnace = `gas_furnace_system_${half}_completed` as const;
  // Most projects have no furnace to test, and stay as they are.
  if (operation === 'furnace' || project[furnace]) project[furnace] = isDone && operation === 'furnace';
  return isDone;
}

const holdsReadings = (test: StoredTest): boolean => {
  const content = contentOf(test);
  return Boolean(content && isMeasured(operationOf(test), content));
};

/** A contractor's unit is tested cooling and heating. The photo documentation shows the test that cools. */
export function markOperations(project: ProjectRecord): void {
  for (const side of ['cooling', 'heating'] as const) {
    const isOfSide = (test: StoredTest): boolean => (operationOf(test) === 'cooling') === (side === 'cooling');
    const test = testsOfUnit(project).findLast((one) => isOfSide(one) && holdsReadings(one));
    const mark = `${side}_measurements_completed` as const;
    if (test || project[mark]) project[mark] = Boolean(test);
    if (test) project[`${side}_snapshot_index`] = project.tests!.indexOf(test);
    else delete project[`${side}_snapshot_index`];
  }
  // A photo may be missing only where the readings of such a test stand in its place.
  if (project.cooling_snapshot_index === undefined)
    for (const section of PROVEN_SECTIONS) delete project[`${section}_bypassed`];
}

/**
 * Sets all marks of the active project that say what has been measured. They follow from its saved tests, and for the
 * groups of the test that is being taken also from the present readings.
 */
export function validateTuneUpData(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  const done = [markHalf(engine, project, 0), markHalf(engine, project, 1)];
  if (isZuzType(project.specialProjectType)) {
    project.measurements_completed = done[project.snapshot_being_taken === 'test_out' ? 1 : 0];
    return;
  }
  project.measurements_completed = Boolean(testsOfUnit(project).findLast(holdsReadings));
  if (isBrandvikType(project.specialProjectType)) markOperations(project);
}
