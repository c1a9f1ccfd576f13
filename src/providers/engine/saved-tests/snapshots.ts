import { writeDate } from '../../global-vars/dates';
import { isDuctTestAlone } from '../../global-vars/duct-test-alone';
import { hasTwoTests, isEnergyStarType, isPartnerType, isVendorType } from '../../global-vars/project-types';
import { DRIVE } from '../../global-vars/quick-tests/quick-tests';
import { placeWithTest } from '../../global-vars/quick-tests/on-site';
import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { isRecord, type ProjectRecord, type StoredTest } from '../../global-vars/records';
import { exactPosition } from '../state/exact-position';
import { endCaptures } from '../state/capture';
import { clearAllCapturedValues, clearElectricalReadings, endFurnaceCaptures } from '../state/clearing';
import { returnFlueGas } from '../state/rising-oxygen';
import { expireSubmitted } from '../state/taken-off';
import { createProjectForTest } from './new-project';
import { appendToRun } from './older-records';
import { validateTuneUpData } from '../completion/completion-marks';
import { appendTest, placeTestInOrOut, replacesFurnaceTests } from './placement';
import { jsonCopy } from '../../global-vars/copies';
import { recalculateHeating } from '../pass/recalculate';
import { followFurnace } from '../pass/run-calculations';
import { noteMode } from '../pass/test-mode';
import { resetDuctTest, partOf } from './program-copies';
import type { RecordsState } from './records-state';
import { isOfEarlierUnit, operationIn } from '../completion/required-readings';
import { coolingInfo, ductInfo, heatingInfo } from './test-info';
import { ductTestResult } from './title24-checks';
import { newTestRecord, type TestKind, type TestRecord } from './test-record';
import { dropFurnaceReadings, keepSaved } from './furnace-readings';
import { endFirstTest, halfInHand } from './test-in-hand';
import { noteReadings } from './test-half';
import { withWritten } from './written-on-tests';

const RETURN_DUCT = 'Return Duct Leakage Test';

/** The tests that hold the state of the cooling side. */
const COOLING_TYPES: readonly string[] = [
  'A/C System Snapshot',
  'Heat Pump: Cooling Snapshot',
  'Heat Pump: Heating Snapshot',
  'Non-Invasive Heat Pump: Heating Snapshot',
  'Refrigeration',
  RETURN_DUCT,
];

/** What "Save Snapshot" saves in an ordinary project, by the test mode. */
const TYPES_BY_MODE: Partial<Record<string, string>> = {
  efficiency: 'A/C System Snapshot',
  'nist-efficiency': 'A/C System Snapshot',
  'Heat Pump': 'Heat Pump: Heating Snapshot',
  'nist-efficiency-hp': 'Non-Invasive Heat Pump: Heating Snapshot',
};

const createdAt = ({ timestamp_created }: TestRecord): string => writeDate(new Date(timestamp_created));

function namePrefix(
  { globalVars, multi_circuit_mode, circuit_number }: RecordsState,
  type: string,
  project: ProjectRecord | undefined,
): string {
  if (!COOLING_TYPES.includes(type)) return `${type} `;
  if (globalVars.projectIsT24()) return 'Test Results - ';
  if (isEnergyStarType(project?.specialProjectType)) return 'Energy Star - ';
  return multi_circuit_mode ? `${type}, Circuit ${circuit_number || 1} ` : `${type} `;
}

/**
 * Notes where the phone is as the place of the tested system, since the technician saves a test beside it. Doesn't ask
 * for permission now.
 */
async function noteWhereTested(engine: RecordsState): Promise<void> {
  const { collaborators, demo, globalVars } = engine;
  const place = demo ? undefined : placeWithTest(globalVars, globalVars.activeProject ?? '');
  const here = place && (await exactPosition(collaborators));
  if (!here) return;
  place(here);
  void globalVars.storeProjectStructure();
}

/** Announces a test only once everything is written: the technician may close the app as soon as he reads of it. */
async function announce(engine: RecordsState, record: TestRecord, ...written: Promise<void>[]): Promise<void> {
  engine.savedTest = record;
  // "Results" leaves whatever was looked up there, and shows the project with the new test.
  engine.globalVars.createProjectFunction();
  void noteWhereTested(engine);
  await Promise.all(written);
  engine.save.next(true);
}

const storeRecords = ({ globalVars }: RecordsState): Promise<void> =>
  globalVars.keepTrying(() => globalVars.storeProjectStructure(), true);

const addToRun = (engine: RecordsState, record: TestRecord): Promise<void> =>
  engine.globalVars.keepTrying(() => appendToRun(engine, record));

/** Which half of the work a test belongs to. The measuring screen names none. */
const halfOf = (engine: RecordsState, kind?: TestKind): TestHalf =>
  kind === 'Test In' ? 'test_in' : kind === 'Test Out' ? 'test_out' : halfInHand(engine);

/**
 * Puts a test in the place of its half of the work. False when it may not stand there; the technician is told why, unless
 * he has been told already that there is no first test.
 */
function placeHalf(engine: RecordsState, project: ProjectRecord, record: TestRecord, half: TestHalf): boolean {
  const obstacle = placeTestInOrOut(project, record, half === 'test_in' ? 'Test In' : 'Test Out');
  if (Array.isArray(obstacle)) {
    const missing = new Intl.ListFormat('en').format(obstacle.map((group) => group.split('_')[0]));
    const text = `The saved test stays, since it also holds these readings: ${missing}. Measure them, then save.`;
    void engine.collaborators.dialogs.tell('Readings Missing', text, 'OK');
  } else if (obstacle === 'too many tests') {
    const text = 'This program keeps two tests, and the project has more already. None was replaced.';
    void engine.collaborators.dialogs.tell('Snapshot Not Saved', text, 'OK');
  }
  return !obstacle;
}

function placeCoolingTest(
  engine: RecordsState,
  project: ProjectRecord,
  record: TestRecord,
  kind: TestKind | undefined,
): boolean {
  if (!engine.globalVars.projectIsZUZ()) appendTest(project, record);
  else if (record.type === RETURN_DUCT) {
    const { return_duct_leakage_test: earlier } = project;
    if (isRecord(earlier)) Object.assign(record, withWritten(record, earlier));
    project.return_duct_leakage_test = jsonCopy(record);
  } else return placeHalf(engine, project, record, halfOf(engine, kind));
  return true;
}

/** False when there is no place for the test. */
export function takeSnapshot(engine: RecordsState, type: string, kind?: TestKind): boolean {
  const { globalVars } = engine;
  engine.beforeTest();
  const project = globalVars.projectOf();
  const record = newTestRecord(engine, type);
  record.test_name = namePrefix(engine, type, project) + createdAt(record);
  const tested = engine.stateToSave?.() ?? engine;
  if (COOLING_TYPES.includes(type)) {
    record.specialTestType = type;
    record.testInfo = coolingInfo(tested, type, record.timestamp_created, project?.specialProjectType);
  }
  if (project) {
    if (!placeCoolingTest(engine, project, record, kind)) return false;
    noteMode(engine);
    validateTuneUpData(engine);
  }
  const stored = storeRecords(engine);
  if (type !== RETURN_DUCT) {
    if (kind === 'Test In' && project && hasTwoTests(project)) clearAllCapturedValues(engine);
    // Where no test after the work follows, the same readings may be saved once more.
    else endCaptures(engine);
    noteReadings(engine, record.test_id);
    expireSubmitted(engine, 'cooling', record.timestamp_created + DRIVE);
  }
  if (kind === 'Test In' && project?.ac_system_test_in_completed && globalVars.projectIsZUZ()) endFirstTest(engine);
  void announce(engine, record, stored, addToRun(engine, record));

  if (globalVars.projectIsT24()) resetDuctTest(engine);
  if (isPartnerType(project?.specialProjectType)) clearElectricalReadings(engine);
  return true;
}

/** As `takeSnapshot`, for a furnace or boiler. */
export function takeSnapshotHeating(engine: RecordsState, type: string, kind?: TestKind): boolean {
  const { globalVars, collaborators } = engine;
  engine.beforeTest();
  const project = globalVars.projectOf();
  if (returnFlueGas(engine)) recalculateHeating(engine);
  followFurnace(engine);
  const record = newTestRecord(engine, type);
  record.test_name = `Gas Furnace Test Results - ${createdAt(record)}`;
  record.specialTestType = 'Gas Furnace Test';
  record.testInfo = heatingInfo(engine, record.timestamp_created);
  const half = halfOf(engine, kind);
  if (project) {
    if (!replacesFurnaceTests(project)) appendTest(project, record);
    else if (!placeHalf(engine, project, record, half)) return false;
    else project.snapshot_being_taken = half;
    noteMode(engine);
    dropFurnaceReadings(project, half);
    keepSaved(engine, half, record, kind !== 'Test In');
    validateTuneUpData(engine);
  }
  const stored = storeRecords(engine);
  if (kind === 'Test In') clearAllCapturedValues(engine);
  else if (!project || !hasTwoTests(project)) endFurnaceCaptures(engine);
  expireSubmitted(engine, 'heating', record.timestamp_created + DRIVE);
  if (half === 'test_in' && project?.gas_furnace_system_test_in_completed && globalVars.projectIsZUZ())
    endFirstTest(engine);
  collaborators.store.remove('temporary_acrtest_references').catch(() => undefined);
  void announce(engine, record, stored, addToRun(engine, record));
  return true;
}

/** Does nothing without a project: a duct test lies nowhere else. */
export function takeDuctTest(engine: RecordsState, type: string, kind: string, earlier?: StoredTest): void {
  const { globalVars } = engine;
  const project = globalVars.projectOf();
  if (!project) return;
  const record = newTestRecord(engine, type);
  if (globalVars.projectIsT24()) record.test_name = `Duct Test - ${createdAt(record)}`;
  record.specialTestType = kind;
  record.testInfo = ductInfo(engine);
  appendTest(project, Object.assign(record, withWritten(record, earlier)));
  void announce(engine, record, storeRecords(engine));
}

const DUCT_TEST = 'Duct Test';

/** Writes the duct test of the energy code into the tests that the unit has already. */
export function followDuctTest(engine: RecordsState): void {
  const project = engine.globalVars.projectOf();
  for (const test of project?.tests ?? []) {
    const block = isRecord(test.testInfo) ? test.testInfo['title24'] : undefined;
    if (!isRecord(block) || isOfEarlierUnit(project!, test)) continue;
    block['duct_test'] = jsonCopy(engine.title24.duct_test);
    partOf(block, 'test_results')['duct_test_pass_non_compliant'] = ductTestResult(engine);
  }
}

/**
 * Files the duct test of the energy code. It belongs to the tests that the project has already; a job that asks for
 * nothing else gets a test of its own, in place of an earlier one.
 */
export function fileDuctTest(engine: RecordsState): void {
  const project = engine.globalVars.projectOf();
  if (!project) return;
  if (isDuctTestAlone(project)) {
    const isEarlier = (test: StoredTest): boolean => test.type === DUCT_TEST && !isOfEarlierUnit(project, test);
    const earlier = project.tests?.find(isEarlier);
    project.tests = project.tests?.filter((test) => !isEarlier(test));
    return takeDuctTest(engine, DUCT_TEST, DUCT_TEST, earlier);
  }
  followDuctTest(engine);
  void engine.globalVars.storeProjectStructure();
}

/** Takes the test at once, or in the next turn in a project made for it. */
function inProject(engine: RecordsState, take: () => boolean): boolean {
  const { globalVars } = engine;
  if (globalVars.projectOf()) return take();
  createProjectForTest(engine);
  void globalVars.storeProjectStructure();
  globalVars.returnToTestListFunction();
  setTimeout(take);
  return true;
}

export const saveTemporaryTest = (engine: RecordsState, type: string, kind?: TestKind): boolean =>
  inProject(engine, () => takeSnapshot(engine, type, kind));

export const saveTemporaryTestHeating = (engine: RecordsState, type: string, kind?: TestKind): boolean =>
  inProject(engine, () => takeSnapshotHeating(engine, type, kind));

/** "Save Snapshot": the project and the test mode decide what kind of test it is. False when none is saved. */
export function startSnapshot(engine: RecordsState, action?: string): boolean {
  const { globalVars, collaborators } = engine;
  const { mode } = globalVars;
  engine.recording = false;
  const project = globalVars.projectOf();
  if (!project) {
    const type = mode === 'Heat Pump: Cooling' ? 'Heat Pump: Cooling Snapshot' : TYPES_BY_MODE[mode];
    return Boolean(type) && saveTemporaryTest(engine, type!);
  }

  const type = project.specialProjectType ?? '';
  if (globalVars.projectIsZUZ()) {
    if (action === 'test in') return saveTemporaryTest(engine, 'A/C System Snapshot', 'Test In');
    return action === 'test out' && saveTemporaryTest(engine, 'A/C System Snapshot', 'Test Out');
  }
  if (globalVars.projectIsT24()) {
    if (action !== 'test in') return false;
    if ((project.tests ?? []).filter((test) => !isOfEarlierUnit(project, test)).length <= 1)
      return saveTemporaryTest(engine, 'A/C System Snapshot', 'Test In');
    void collaborators.dialogs.tell('Not allowed', 'Not allowed to take multiple snapshots in test', 'Ok');
    return false;
  }
  if (isEnergyStarType(type)) return saveTemporaryTest(engine, 'A/C System Snapshot', 'measurement');
  if (mode === 'Gas Furnace') return saveTemporaryTestHeating(engine, 'Gas Furnace Data', 'Gas Furnace Test');
  // Saved as a cooling test, a heat pump's heating test would lose its COP.
  const heating = operationIn(mode) === 'heating' ? TYPES_BY_MODE[mode] : undefined;
  if (isVendorType(type)) return saveTemporaryTest(engine, heating ?? 'A/C System Snapshot', 'measurement');
  const cools = mode === 'efficiency' || mode === 'nist-efficiency';
  const isHeatPump = globalVars.equipmentOf()?.heat_type === 'Heat Pump';
  const test =
    cools && isHeatPump ? 'Heat Pump: Cooling Snapshot' : mode === 'Refrigeration' ? mode : TYPES_BY_MODE[mode];
  return Boolean(test) && saveTemporaryTest(engine, test!, 'Open');
}
