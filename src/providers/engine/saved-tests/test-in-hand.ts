import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { hasTwoTests } from '../../global-vars/project-types';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { operationIn, savedTestOf } from '../completion/required-readings';
import { isEntered } from '../formulas/presence';
import { clockedMeter, takeClocked } from '../state/clocked-meter';
import { initialData } from '../state/cooling-defaults';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';
import { initialHeatingData } from '../state/heating-defaults';
import type { StageSuffix } from '../state/heating-keys';
import { makeHeatingActive } from '../state/heating-stage';
import { becomeResult, bringBack, stopAll } from '../state/live-readings';
import { initialHeatingTargets } from '../state/target-defaults';
import { followWeather } from '../system/weather';
import {
  fieldOf,
  hasNewerSubmitted,
  isGoingOn,
  isOfPresentVisit,
  keepFurnaceReadings,
  known,
  LASTING,
  takeFurnaceReadings,
} from './furnace-readings';
import type { RecordsState, Unsaved } from './records-state';

/** A part of a project that has a test of its own. */
export type ProjectTest = TestHalf | 'cooling' | 'heating';

const lasting = (data: object): object => Object.fromEntries(Object.entries(data).filter(([key]) => LASTING.test(key)));

/** The next test begins with nothing measured; instruments that are connected fill in theirs at once. */
export function beginReadings(engine: RecordsState): void {
  engine.enteredHalf = undefined;
  engine.data = { ...initialData(), ...(lasting(engine.data) as Data) };
  engine.data_heating = { ...initialHeatingData(), ...lasting(engine.data_heating) };
  engine.source = {};
  engine.source_heating = {};
  engine.grills = [{ airflow: undefined, grillToFill: false }];
  engine.targets_heating = initialHeatingTargets();
  engine.gas_clock_time = 0;
  engine.gas_clock_started = undefined;
}

/** What waits while the technician works on another test. */
export function unsavedOf(engine: RecordsState): Unsaved {
  const { data, source, data_heating, source_heating, grills, enteredHalf, openedTest, submitted } = engine;
  const { submittedCooling } = engine;
  const { targets_heating, gas_clock_time, gas_clock_started } = engine;
  const clocked = { targets_heating, gas_clock_time, gas_clock_started };
  return {
    data,
    source,
    data_heating,
    source_heating,
    grills,
    enteredHalf,
    openedTest,
    submitted,
    submittedCooling,
    ...clocked,
  };
}

/** The half that a project goes on with. */
function nextHalf(project?: ProjectRecord): TestHalf {
  if (project && !hasTwoTests(project)) return 'test_in';
  const isDone = project?.ac_system_test_in_completed || project?.gas_furnace_system_test_in_completed;
  const taken = project?.snapshot_being_taken ?? 'test_in';
  // Any marks are the previous unit's: for this one, nothing has been tested or submitted yet.
  if (project && !savedTestOf(project, 'test_in', 'cooling') && !project[fieldOf(taken)]) return 'test_in';
  // Unless the technician has gone back to the first test, and submitted something anew.
  return isDone && !hasNewerSubmitted(project, taken) ? 'test_out' : taken;
}

/**
 * Whether the project goes on with a program's saved test. Then no readings come along from elsewhere: nobody could
 * measure again what they replace.
 */
export function goesOnAlone({ globalVars }: Pick<EngineState, 'globalVars'>, projectKey: string): boolean {
  const project = globalVars.projectOf(projectKey);
  return !!project && globalVars.projectIsZUZ(projectKey) && !!savedTestOf(project, nextHalf(project), 'cooling');
}

/** The test that the present readings belong to as long as none has been chosen. */
function testInHand({ globalVars }: EngineState, test: ProjectTest): ProjectTest {
  if (test === 'cooling' || test === 'heating')
    return operationIn(globalVars.mode) === 'cooling' ? 'cooling' : 'heating';
  return nextHalf(globalVars.projectOf());
}

/** The half that the present readings belong to. */
export function halfInHand(engine: RecordsState): TestHalf {
  const { globalVars, inHand } = engine;
  const isPresent = inHand && inHand.projectKey === globalVars.activeProject;
  const test = isPresent ? inHand.test : testInHand(engine, 'test_in');
  return test === 'test_out' ? test : 'test_in';
}

/** Adds readings that have waited to the present ones, which are newer and stay. */
function addTo(engine: EngineState, kept: Unsaved): void {
  if (!isEntered(engine.data_heating.gas_input)) takeClocked(engine, clockedMeter(kept));
  const [cooling, heating] = [known(engine.data), known(engine.data_heating)];
  bringBack(engine, 'cooling', kept, (key) => key in cooling);
  const furnace = { data: kept.data_heating, source: kept.source_heating };
  bringBack(engine, 'heating', furnace, (key) => key in heating);
}

/** Begins a test with what was submitted for it, perhaps before the app was restarted, and otherwise with nothing. */
export function beginTest(engine: RecordsState, test: string): void {
  beginReadings(engine);
  if (test === 'test_in' || test === 'test_out') takeFurnaceReadings(engine, test);
}

/**
 * Turns to one of a project's tests. What was read for another one steps aside until the technician comes back to it:
 * only what was measured for a test belongs to it.
 */
export function turnToTest(engine: RecordsState, test: ProjectTest): void {
  const projectKey = engine.globalVars.activeProject;
  if (engine.inHand?.projectKey !== projectKey)
    engine.inHand = { projectKey, test: testInHand(engine, test), aside: new Map() };
  const { aside, test: last } = engine.inHand!;
  const kept = aside.get(test);
  // Another mode may have been chosen on the measuring screen since.
  const before = test === 'cooling' || test === 'heating' ? testInHand(engine, test) : last;
  engine.inHand!.test = test;
  if (before === test) {
    if (last !== test && kept) addTo(engine, kept);
    return;
  }
  stopAll(engine);
  aside.set(before, unsavedOf(engine));
  if (kept) {
    Object.assign(engine, kept);
    // What has waited gives way to whatever instrument sends by now.
    for (const key of Object.keys(kept.source)) becomeResult(engine, 'cooling', key);
    for (const key of Object.keys(kept.source_heating)) becomeResult(engine, 'heating', key);
  } else beginTest(engine, test);
  followWeather(engine);
}

/** Turns to the test after the work, once the one before it is saved with its readings. */
export function endFirstTest(engine: RecordsState): void {
  const projectKey = engine.globalVars.activeProject;
  const aside = engine.inHand?.projectKey === projectKey ? engine.inHand!.aside : new Map();
  engine.inHand = { projectKey, test: 'test_in', aside };
  turnToTest(engine, 'test_out');
  aside.delete('test_in');
}

/**
 * Whether the test before the work has been saved on the measuring screen while its own pages were still open. They
 * have nothing left to do, and close.
 */
export const isFirstTestSaved = ({ inHand }: RecordsState, half: TestHalf): boolean =>
  half === 'test_in' && inHand?.test === 'test_out';

/**
 * Brings back the readings of a project's furnace and the stage at which the technician has left it, after the phone
 * has ended the app, or another project or mode was chosen.
 */
export function returnToFurnace(engine: RecordsState): void {
  takeFurnaceReadings(engine, halfInHand(engine));
  const { globalVars } = engine;
  const { stage = '', time } = globalVars.projectOf()?.stage_left ?? {};
  // In any other mode nothing on the screen tells the stage.
  const goesOn = globalVars.mode === 'Gas Furnace' && isOfPresentVisit(engine, time);
  makeHeatingActive(engine, goesOn ? (stage as StageSuffix) : '');
}

/** Puts a newer test of the flue gas in the place of one that has been submitted already. */
export function keepNewerFurnaceReadings(engine: RecordsState): void {
  const project = engine.globalVars.projectOf();
  const half = halfInHand(engine);
  const kept = project?.[fieldOf(half)];
  if (kept && isGoingOn(engine, project, kept.time)) keepFurnaceReadings(engine, half);
}

/**
 * Notes the stage or cell on the screen, for `returnToFurnace`. Called each second, since another project or mode
 * resets it.
 */
export function noteStage(engine: RecordsState): void {
  const { active_heating_stage_or_cell: stage, collaborators, demo, globalVars, loadedProject } = engine;
  const { activeProject } = globalVars;
  const project = globalVars.projectOf();
  if (!project || demo || activeProject === STAGING || activeProject !== loadedProject) return;
  if (globalVars.mode !== 'Gas Furnace' || (project.stage_left?.stage ?? '') === stage) return;
  if (stage) project.stage_left = { stage, time: collaborators.clock.now() };
  else delete project.stage_left;
  void globalVars.storeProjectStructure();
}
