import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { hasReading } from '../formulas/presence';
import { initialData } from '../state/cooling-defaults';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';
import { initialHeatingData } from '../state/heating-defaults';
import { becomeResult, stopAll } from '../state/live-readings';
import { recalculateHeating } from '../pass/recalculate';
import { jsonCopy } from '../../global-vars/copies';
import type { RecordsState, Unsaved } from './records-state';
import {
  contentOf,
  hasTwoTests,
  operationIn,
  operationOf,
  savedTestOf,
  TESTS,
  type TestHalf,
} from '../completion/required-readings';
import { letGoOfStoredTest } from './test-half';

/** A part of a project that has a test of its own. */
export type ProjectTest = TestHalf | 'cooling' | 'heating';

/** What the place, the system and the weighed refrigerant give belongs to no single test. */
const LASTING = /^(pressure_atmospheric|elevation|weight_|refrigerant_)|_strip$/;

const lasting = (data: object): object => Object.fromEntries(Object.entries(data).filter(([key]) => LASTING.test(key)));

/** The next test begins with nothing measured; instruments that are connected fill in theirs at once. */
export function beginReadings(engine: RecordsState): void {
  engine.enteredHalf = undefined;
  engine.data = { ...initialData(), ...(lasting(engine.data) as Data) };
  engine.data_heating = { ...initialHeatingData(), ...lasting(engine.data_heating) };
  engine.source = {};
  engine.source_heating = {};
  engine.grills = [{ airflow: undefined, grillToFill: false }];
}

/** The test that the present readings belong to as long as none has been chosen. */
function testInHand({ globalVars }: EngineState, test: ProjectTest): ProjectTest {
  if (test === 'cooling' || test === 'heating')
    return operationIn(globalVars.mode) === 'cooling' ? 'cooling' : 'heating';
  const project = globalVars.projectOf();
  if (project && !hasTwoTests(project)) return 'test_in';
  const isDone = project?.ac_system_test_in_completed || project?.gas_furnace_system_test_in_completed;
  return isDone ? 'test_out' : (project?.snapshot_being_taken ?? 'test_in');
}

/** What has been read since takes the place of what was read before. */
function bringBack(engine: EngineState, kept: Unsaved): void {
  for (const [family, labels] of [
    ['data', 'source'],
    ['data_heating', 'source_heating'],
  ] as const) {
    const since = known(engine[family]);
    const isBack = ([key]: [string, unknown]): boolean => !(key.replace(/_captured$/, '') in since);
    Object.assign(engine[family], Object.fromEntries(Object.entries(kept[family]).filter(isBack)));
    Object.assign(engine[labels], Object.fromEntries(Object.entries(kept[labels]).filter(isBack)));
  }
}

/**
 * The technician turns to one of a project's tests. What he has read for another one steps aside until he comes back to
 * it: only what was measured for a test belongs to it.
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
    if (last !== test && kept) bringBack(engine, kept);
    return;
  }
  letGoOfStoredTest(engine);
  stopAll(engine);
  const { data, source, data_heating, source_heating, grills, enteredHalf } = engine;
  aside.set(before, { data, source, data_heating, source_heating, grills, enteredHalf });
  if (!kept) return beginReadings(engine);
  Object.assign(engine, kept);
  // What has waited gives way to whatever instrument sends by now.
  for (const key of Object.keys(kept.source)) becomeResult(engine, 'cooling', key);
  for (const key of Object.keys(kept.source_heating)) becomeResult(engine, 'heating', key);
}

/** The test before the work is saved, and its readings with it: whatever comes now belongs to the one after. */
export function endFirstTest(engine: RecordsState): void {
  const projectKey = engine.globalVars.activeProject;
  const aside = engine.inHand?.projectKey === projectKey ? engine.inHand!.aside : new Map();
  engine.inHand = { projectKey, test: 'test_in', aside };
  turnToTest(engine, 'test_out');
  aside.delete('test_in');
}

// A furnace's readings, which its pages submit one group at a time

const fieldOf = (half: TestHalf) => `gas_furnace_system_${half}_data` as const;

const known = (readings: object): Record<string, unknown> =>
  jsonCopy(Object.fromEntries(Object.entries(readings).filter(([, value]) => value !== false && hasReading(value))));

/** Keeps them with the project until their test is saved. The quick tests have no such groups. */
export function keepFurnaceReadings({ data_heating, globalVars }: EngineState, half: TestHalf): void {
  const project = globalVars.projectOf();
  if (project && globalVars.activeProject !== STAGING) project[fieldOf(half)] = known(data_heating);
}

/** A newer test of the flue gas takes the place of one that has been submitted already. */
export function keepNewerFurnaceReadings(engine: EngineState): void {
  const project = engine.globalVars.projectOf();
  const half = project?.snapshot_being_taken ?? 'test_in';
  if (project?.[fieldOf(half)]) keepFurnaceReadings(engine, half);
}

/** Brings back what the engine has lost since: the phone has ended the app, or another mode was chosen. */
export function takeFurnaceReadings({ data_heating, globalVars }: EngineState): void {
  const project = globalVars.projectOf();
  const kept = project?.[fieldOf(project.snapshot_being_taken ?? 'test_in')];
  if (kept) Object.assign(data_heating, kept, known(data_heating));
}

/** ms in which the test of an ordinary project may be completed. Next winter's begins with nothing. */
const ONE_JOB = 7 * 24 * 60 * 60 * 1000;

/**
 * A furnace's test is often saved in several steps: once it is opened again, the next one begins with what the saved one
 * holds. Each does so once, so that what has been cleared since stays empty.
 */
export function openFurnaceTest(engine: RecordsState, half: TestHalf): void {
  const { collaborators, data_heating, globalVars, openedTest } = engine;
  const project = globalVars.activeProject === STAGING ? undefined : globalVars.projectOf();
  const test = project && savedTestOf(project, half, 'furnace');
  if (!test || operationOf(test) !== 'furnace') return;
  const age = collaborators.clock.now() - Number(test.timestamp_created);
  if (age > ONE_JOB && !hasTwoTests(project)) return;
  if (openedTest?.test === test && openedTest.data === data_heating) return;
  engine.openedTest = { test, data: data_heating };
  const saved = Object.entries(known(contentOf(test)?.data ?? {})).filter(([key]) => !LASTING.test(key));
  Object.assign(data_heating, Object.fromEntries(saved), known(data_heating));
  recalculateHeating(engine);
}

export function dropFurnaceReadings(project: ProjectRecord | undefined, ...halves: TestHalf[]): void {
  for (const half of halves.length ? halves : TESTS) delete project?.[fieldOf(half)];
}
