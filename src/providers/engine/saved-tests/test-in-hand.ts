import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { hasReading, isEntered } from '../formulas/presence';
import { initialData } from '../state/cooling-defaults';
import { VISIT } from '../state/charge-progress';
import type { EngineState } from '../state/engine-state';
import type { Data, HeatingSource } from '../state/families';
import { initialHeatingData } from '../state/heating-defaults';
import type { HeatingKey } from '../state/heating-keys';
import { becomeResult, stopAll } from '../state/live-readings';
import { initialHeatingTargets } from '../state/target-defaults';
import { recalculateHeating } from '../pass/recalculate';
import { followWeather } from '../system/weather';
import { jsonCopy } from '../../global-vars/copies';
import type { RecordsState, Unsaved } from './records-state';
import { markFurnaceGroups } from '../completion/completion-marks';
import {
  contentOf,
  type FurnaceGroup,
  hasTwoTests,
  holdsFurnaceGroup,
  operationIn,
  operationOf,
  savedTestOf,
  TESTS,
  type TestHalf,
} from '../completion/required-readings';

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

/** A colleague may have saved the test since something was submitted here for it. */
function hasNewerSubmitted(project: ProjectRecord, half: TestHalf): boolean {
  const time = project[fieldOf(half)]?.time;
  return time !== undefined && !(Number(savedTestOf(project, half, 'furnace')?.timestamp_created) > time);
}

/** The test that the present readings belong to as long as none has been chosen. */
function testInHand({ globalVars }: EngineState, test: ProjectTest): ProjectTest {
  if (test === 'cooling' || test === 'heating')
    return operationIn(globalVars.mode) === 'cooling' ? 'cooling' : 'heating';
  const project = globalVars.projectOf();
  if (project && !hasTwoTests(project)) return 'test_in';
  const isDone = project?.ac_system_test_in_completed || project?.gas_furnace_system_test_in_completed;
  const taken = project?.snapshot_being_taken ?? 'test_in';
  // Unless he has gone back to the first, and submitted something anew.
  return isDone && !hasNewerSubmitted(project, taken) ? 'test_out' : taken;
}

/** The half that the present readings belong to. */
export function halfInHand(engine: RecordsState): TestHalf {
  const { globalVars, inHand } = engine;
  const isPresent = inHand && inHand.projectKey === globalVars.activeProject;
  const test = isPresent ? inHand.test : testInHand(engine, 'test_in');
  return test === 'test_out' ? test : 'test_in';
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

/** The app may have ended since something was submitted for it. */
export function beginTest(engine: RecordsState, test: string): void {
  beginReadings(engine);
  if (test === 'test_in' || test === 'test_out') takeFurnaceReadings(engine, test);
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
  stopAll(engine);
  const { data, source, data_heating, source_heating, grills, enteredHalf, openedTest } = engine;
  aside.set(before, { data, source, data_heating, source_heating, grills, enteredHalf, openedTest });
  if (kept) {
    Object.assign(engine, kept);
    // What has waited gives way to whatever instrument sends by now.
    for (const key of Object.keys(kept.source)) becomeResult(engine, 'cooling', key);
    for (const key of Object.keys(kept.source_heating)) becomeResult(engine, 'heating', key);
  } else beginTest(engine, test);
  followWeather(engine);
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

/** They count as long as typed ones: next winter's test begins with nothing. */
const isOfVisit = ({ collaborators }: EngineState, time: number | undefined): boolean =>
  Math.abs(collaborators.clock.now() - Number(time)) < VISIT;

/** Nobody can measure again how a system ran before the repair: the two tests of a program may go on for days. */
const isGoingOn = (engine: EngineState, project: ProjectRecord, time: number | undefined): boolean =>
  hasTwoTests(project) || isOfVisit(engine, time);

/**
 * Keeps them with the project until their test is saved; `group` has just been submitted, be it without a reading. The
 * quick tests have no such groups.
 */
export function keepFurnaceReadings(engine: RecordsState, half: TestHalf, group?: FurnaceGroup): void {
  const { collaborators, data_heating, globalVars, openedTest, source_heating } = engine;
  const project = globalVars.projectOf();
  if (!project || globalVars.activeProject === STAGING) return;
  if (group) data_heating[`${group}_submitted`] = !holdsFurnaceGroup(group, data_heating) || undefined;
  const readings = known(data_heating);
  // It would come back as if it had been typed.
  if (source_heating.temperature_outdoor_air === 'Weather') delete readings['temperature_outdoor_air'];
  const goes_on_from = openedTest?.data === data_heating ? openedTest.test : undefined;
  project[fieldOf(half)] = { ...readings, time: collaborators.clock.now(), ...(goes_on_from && { goes_on_from }) };
}

/** A newer test of the flue gas takes the place of one that has been submitted already. */
export function keepNewerFurnaceReadings(engine: RecordsState): void {
  const project = engine.globalVars.projectOf();
  const half = halfInHand(engine);
  const kept = project?.[fieldOf(half)];
  if (kept && isGoingOn(engine, project, kept.time)) keepFurnaceReadings(engine, half);
}

/**
 * Brings back what the engine has lost since: the phone has ended the app, or another mode was chosen. What is too old
 * stays where it is until the next ones are submitted, or a synced project would have changed; its groups are open again.
 */
export function takeFurnaceReadings(engine: RecordsState, present = halfInHand(engine)): void {
  const { data_heating, globalVars } = engine;
  const project = globalVars.projectOf() ?? {};
  for (const half of TESTS.filter((one) => project[fieldOf(one)])) {
    const { time, goes_on_from: test, ...readings } = project[fieldOf(half)]!;
    if (!isGoingOn(engine, project, time)) markFurnaceGroups(project, half, {});
    else if (half === present) {
      Object.assign(data_heating, readings, known(data_heating));
      // What has been cleared since stays empty.
      if (test) engine.openedTest = { test, data: data_heating };
    }
  }
}

/**
 * A furnace's test is often saved in several steps: once it is opened again, the next one begins with what the saved one
 * holds. Each does so once, so that what has been cleared since stays empty. In an ordinary project that ends with the
 * visit.
 */
export function openFurnaceTest(engine: RecordsState, half: TestHalf): void {
  endFurnaceVisit(engine);
  const { data_heating, globalVars, openedTest, source_heating } = engine;
  const project = globalVars.activeProject === STAGING ? undefined : globalVars.projectOf();
  const test = project && savedTestOf(project, half, 'furnace');
  if (!test || operationOf(test) !== 'furnace') return;
  if (!isGoingOn(engine, project, test.timestamp_created)) return;
  if (openedTest?.test === test.test_id && openedTest?.data === data_heating) return;
  engine.openedTest = { test: test.test_id, data: data_heating };
  const saved = Object.entries(known(contentOf(test)?.data ?? {})).filter(([key]) => !LASTING.test(key));
  // What the weather gave stays the weather's: the next look-up replaces it.
  const labels = test.testInfo?.['source'] as HeatingSource | undefined;
  if (!hasReading(data_heating.temperature_outdoor_air) && labels?.temperature_outdoor_air === 'Weather')
    source_heating.temperature_outdoor_air = 'Weather';
  const submitted = hasNewerSubmitted(project, half) ? {} : (project[fieldOf(half)] ?? {});
  const since = Object.entries(known(data_heating)).filter(([key, value]) => submitted[key] !== value);
  Object.assign(data_heating, Object.fromEntries(saved), Object.fromEntries(since));
  recalculateHeating(engine);
}

/**
 * The app may stay open until the next day: with the visit, what an ordinary project's saved test holds leaves the gauges.
 * Whoever submits a group goes on with it. Run it often: it does so once, so that what is read again stays.
 */
export function endFurnaceVisit(engine: RecordsState): void {
  const { data_heating, demo, globalVars, inHand, senders, testOfVisit: before } = engine;
  const project = globalVars.activeProject === STAGING || demo ? undefined : globalVars.projectOf();
  const test = project && !hasTwoTests(project) ? savedTestOf(project, 'test_in', 'furnace') : undefined;
  const goesOn = before?.test_id === test?.test_id && isOfVisit(engine, project?.[fieldOf('test_in')]?.time);
  engine.testOfVisit = goesOn || isOfVisit(engine, test?.timestamp_created) ? test : undefined;
  if (!test || engine.testOfVisit || !before || before.test_id !== test.test_id) return;
  if (operationOf(test) !== 'furnace') return;
  const saved = Object.entries(known(contentOf(test)?.data ?? {})).filter(([key]) => !LASTING.test(key));
  // A contractor's unit may be cooling by then, and its furnace's readings wait.
  for (const readings of [engine, ...(inHand?.aside.values() ?? [])]) {
    const [data, source]: Record<string, unknown>[] = [readings.data_heating, readings.source_heating];
    for (const [key, value] of saved)
      if (data[key] === value && source[key] !== 'Weather' && !senders.heating.has(key as HeatingKey))
        data[key] = source[key] = undefined;
  }
  // Those of a clocked meter go with it.
  if (!isEntered(data_heating.gas_input)) engine.targets_heating = initialHeatingTargets();
  recalculateHeating(engine);
}

export function dropFurnaceReadings(project: ProjectRecord | undefined, ...halves: TestHalf[]): void {
  for (const half of halves.length ? halves : TESTS) delete project?.[fieldOf(half)];
}
