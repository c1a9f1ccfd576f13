import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { hasReading, isEntered } from '../formulas/presence';
import { initialData } from '../state/cooling-defaults';
import { VISIT } from '../state/charge-progress';
import { isOfStage } from '../state/heating-stage';
import type { EngineState } from '../state/engine-state';
import { clockedMeter, manifoldTargets, takeClocked } from '../state/clocked-meter';
import type { Data, HeatingSource } from '../state/families';
import type { Values } from '../state/held-readings';
import { initialHeatingData } from '../state/heating-defaults';
import type { HeatingKey } from '../state/heating-keys';
import { captureMark } from '../state/keys';
import { becomeResult, leaveToTest, stopAll } from '../state/live-readings';
import { submittedOf, withLastingLabels } from '../state/submitted-readings';
import { initialHeatingTargets } from '../state/target-defaults';
import { recalculateHeating } from '../pass/recalculate';
import { followWeather } from '../system/weather';
import { jsonCopy } from '../../global-vars/copies';
import type { RecordsState, Unsaved } from './records-state';
import { markFurnaceGroups } from '../completion/completion-marks';
import {
  contentOf,
  furnaceGroupOf,
  type FurnaceGroup,
  hasTwoTests,
  holdsFurnaceGroup,
  operationIn,
  operationOf,
  savedTestOf,
  TESTS,
  type TestHalf,
} from '../completion/required-readings';
import type { TestRecord } from './test-record';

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
  engine.targets_heating = initialHeatingTargets();
  engine.gas_clock_time = 0;
  engine.gas_clock_started = undefined;
}

/** What waits while the technician works on another test. */
export function unsavedOf(engine: RecordsState): Unsaved {
  const { data, source, data_heating, source_heating, grills, enteredHalf, openedTest, submitted } = engine;
  const { targets_heating, gas_clock_time, gas_clock_started } = engine;
  const clocked = { targets_heating, gas_clock_time, gas_clock_started };
  return { data, source, data_heating, source_heating, grills, enteredHalf, openedTest, submitted, ...clocked };
}

/** A colleague may have saved the test since something was submitted here for it. */
export function hasNewerSubmitted(project: ProjectRecord, half: TestHalf): boolean {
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
  if (!isEntered(engine.data_heating.gas_input)) takeClocked(engine, clockedMeter(kept));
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
  aside.set(before, unsavedOf(engine));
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

export const fieldOf = (half: TestHalf) => `gas_furnace_system_${half}_data` as const;

export const known = (readings: object): Record<string, unknown> =>
  jsonCopy(Object.fromEntries(Object.entries(readings).filter(([, value]) => value !== false && hasReading(value))));

/** They count as long as typed ones: next winter's test begins with nothing. */
const isOfVisit = ({ collaborators }: EngineState, time: number | undefined): boolean =>
  Math.abs(collaborators.clock.now() - Number(time)) < VISIT;

/** Nobody can measure again how a system ran before the repair: the two tests of a program may go on for days. */
export const isGoingOn = (engine: EngineState, project: ProjectRecord, time: number | undefined): boolean =>
  hasTwoTests(project) || isOfVisit(engine, time);

/** Notes what has been submitted or saved of the readings that are on the gauges now. */
function remember(
  engine: RecordsState,
  half: TestHalf,
  time: number,
  readings: { data: Values; source: Values },
  saved: readonly string[] = [],
): void {
  const project = engine.globalVars.activeProject ?? '';
  const gauges: Values = engine.data_heating;
  const before = engine.submitted?.of === gauges ? engine.submitted : undefined;
  // By a mark that is missing later, what has been cleared is known.
  const isThere = ([name]: [string, unknown]): boolean => !name.endsWith('_captured') || !!gauges[name];
  const data = Object.fromEntries(Object.entries(readings.data).filter(isThere));
  engine.submitted = {
    of: engine.data_heating,
    project,
    half,
    time,
    data,
    source: withLastingLabels(data, readings.source).source,
    returned: before?.returned ?? new Set(),
    own: before?.own ?? new Set(),
    saved: new Set(saved),
    sent: before?.sent,
  };
}

const labelsOf = (readings: Values, labels: Values): Values =>
  Object.fromEntries(Object.entries(labels).filter(([key, label]) => label && key in readings));

/** Instruments send these at the moment, or give them by what they send. */
function sentNow({ data_heating: data, senders, source_heating: source }: EngineState): HeatingKey[] {
  const isSent = (key: HeatingKey): boolean => {
    const { label, outlasts } = senders.heating.get(key)!;
    return (label === source[key] || label === 'Calculated') && !outlasts && !data[captureMark(key)];
  };
  return [...senders.heating.keys()].filter(isSent);
}

/**
 * Keeps them with the project until their test is saved; `group` has just been submitted, be it without a reading. Of what
 * instruments send, only that group is taken: the others may lie in the van by now. The quick tests have no such groups.
 */
export function keepFurnaceReadings(engine: RecordsState, half: TestHalf, group?: FurnaceGroup): void {
  const { collaborators, data_heating, demoReadings, globalVars, senders } = engine;
  const project = globalVars.projectOf();
  if (!project || globalVars.activeProject === STAGING || demoReadings.has(data_heating)) return;
  resumeFurnace(engine, project, half);
  const { active_heating_stage_or_cell: stage, openedTest, source_heating } = engine;
  // Those of another unit went with its gauges.
  const submitted = engine.submitted?.of === data_heating ? engine.submitted : undefined;
  // Whoever submits the valve's pressure has it before him.
  if (group === 'pressure_measurements') submitted?.returned.delete('pressure_manifold');
  if (group) data_heating[`${group}_submitted`] = !holdsFurnaceGroup(group, data_heating) || undefined;
  const [readings, labels]: Values[] = [known(data_heating), { ...source_heating }];
  const isOfGroup = (key: HeatingKey): boolean =>
    furnaceGroupOf(key) === group ||
    (group === 'combustion_measurements' && senders.heating.get(key)?.label === 'Caldrix');
  for (const key of sentNow(engine).filter((one) => !isOfGroup(one))) {
    const before = submitted?.saved.has(key) ? undefined : submitted;
    readings[key] = before?.data[key];
    labels[key] = before?.source[key];
  }
  // They were sent, and not typed.
  for (const key of submitted?.returned ?? []) labels[key] ??= project[fieldOf(half)]?.source?.[key];
  // It would come back as if it had been typed.
  if (source_heating.temperature_outdoor_air === 'Weather') delete readings['temperature_outdoor_air'];
  const data = known(readings);
  const source = labelsOf(data, labels);
  const time = collaborators.clock.now();
  const goes_on_from = openedTest?.data === data_heating ? openedTest.test : undefined;
  const isInSight = (key: string): boolean => isOfGroup(key as HeatingKey) && isOfStage(key, stage);
  const saved = onlySaved(engine, project, half, data).filter((key) => !isInSight(key));
  project[fieldOf(half)] = {
    ...emptied(engine, project, half),
    ...data,
    time,
    ...(Object.keys(source).length && { source }),
    ...('gas_input' in data && { clocked: jsonCopy(clockedMeter(engine)) }),
    ...(goes_on_from && { goes_on_from }),
    ...(saved.length && { saved }),
  };
  remember(engine, half, time, { data, source }, saved);
  for (const key of Object.keys(data)) if (isInSight(key)) engine.submitted!.own.add(key);
}

/** Of an ordinary project, the readings that nobody has submitted since the last test of this visit. */
function onlySaved(engine: EngineState, project: ProjectRecord, half: TestHalf, readings: Values): string[] {
  const test = hasTwoTests(project) ? undefined : savedTestOf(project, half, 'furnace');
  const saved = isOfVisit(engine, test?.timestamp_created) ? known(contentOf(test)?.data ?? {}) : {};
  const isOfTest = (key: string): boolean => readings[key] === saved[key] && !LASTING.test(key);
  return Object.keys(readings).filter((key) => isOfTest(key) && !submittedOf(engine, key));
}

/** Another mode may have taken what was submitted off the gauges. */
function resumeFurnace(engine: RecordsState, project: ProjectRecord, half: TestHalf): void {
  const kept = project[fieldOf(half)];
  if (kept && engine.submitted?.of !== engine.data_heating && isGoingOn(engine, project, kept.time))
    takeFurnaceReadings(engine, half);
}

/** The cloud would bring back what is only missing. */
function emptied(engine: EngineState, project: ProjectRecord, half: TestHalf): Values {
  const { time, goes_on_from: _test, source: _source, clocked: _clocked, ...readings } = project[fieldOf(half)] ?? {};
  return isGoingOn(engine, project, time) ? Object.fromEntries(Object.keys(readings).map((key) => [key, null])) : {};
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
    const { time, goes_on_from: test, source = {}, clocked, saved, ...readings } = project[fieldOf(half)]!;
    if (!isGoingOn(engine, project, time)) markFurnaceGroups(project, half, {});
    else if (half === present) {
      const kept = { data: known(readings), source };
      const isBack = laysUnder(engine, kept);
      if (clocked && isBack('gas_input')) takeClocked(engine, clocked);
      remember(engine, half, time!, kept, saved ?? []);
      engine.submitted!.own = new Set(Object.keys(kept.data));
      // An instrument had sent it.
      if (source['pressure_manifold'] && isBack('pressure_manifold'))
        engine.submitted!.returned.add('pressure_manifold');
      // What has been cleared since stays empty.
      if (test) engine.openedTest = { test, data: data_heating };
    }
  }
}

/** Readings of a record come back where the gauges have none. Tells which. */
function laysUnder(engine: EngineState, kept: { data: Values; source: Values }): (key: string) => boolean {
  const { data_heating, source_heating } = engine;
  const since = known(data_heating);
  const isBack = (name: string): boolean => !(name.replace(/_captured$/, '') in since);
  const { data, source } = withLastingLabels(kept.data, kept.source);
  Object.assign(data_heating, Object.fromEntries(Object.entries(data).filter(([name]) => isBack(name))));
  for (const [key, label] of Object.entries(source)) {
    if (!isBack(key)) continue;
    Object.assign(source_heating, { [key]: label });
    becomeResult(engine, 'heating', key);
  }
  return isBack;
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
  if (project) resumeFurnace(engine, project, half);
  const test = project && savedTestOf(project, half, 'furnace');
  if (!test || operationOf(test) !== 'furnace') return;
  if (!isGoingOn(engine, project, test.timestamp_created)) return;
  if (openedTest?.test === test.test_id && openedTest?.data === data_heating) return;
  engine.openedTest = { test: test.test_id, data: data_heating };
  const { data = {}, targets } = contentOf(test) ?? {};
  const kept = engine.submitted?.of === data_heating ? engine.submitted : undefined;
  const isLaid = (name: string): boolean => !LASTING.test(name) && !kept?.sent?.has(name.replace(/_captured$/, ''));
  const saved = Object.fromEntries(Object.entries(known(data)).filter(([name]) => isLaid(name)));
  // What the weather gave stays the weather's: the next look-up replaces it.
  const labels = (test.testInfo?.['source'] ?? {}) as HeatingSource;
  if (!hasReading(data_heating.temperature_outdoor_air) && labels.temperature_outdoor_air === 'Weather')
    source_heating.temperature_outdoor_air = 'Weather';
  // A colleague's newer test takes the place of what was submitted here.
  const isNewer = hasNewerSubmitted(project, half);
  const submitted = isNewer ? {} : (project[fieldOf(half)] ?? {});
  for (const key of Object.keys(known(data_heating)) as HeatingKey[])
    if (key in saved && submitted[key] === data_heating[key]) data_heating[key] = source_heating[key] = undefined;
  const isBack = laysUnder(engine, { data: saved, source: labels });
  if ('gas_input' in saved && isBack('gas_input')) Object.assign(engine.targets_heating, manifoldTargets(targets));
  const readings = {
    data: isNewer ? { ...saved, ...kept?.data } : { ...kept?.data, ...saved },
    source: isNewer ? { ...labels, ...kept?.source } : { ...kept?.source, ...labels },
  };
  const time = kept?.time ?? test.timestamp_created ?? 0;
  remember(engine, half, time, readings, onlySaved(engine, project, half, readings.data));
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

/**
 * The gauges have just been saved as a test, which they still show, unless all readings of the next one are to be fresh. In
 * the quick tests that may be another customer's.
 */
export function keepSaved(engine: RecordsState, half: TestHalf, test: TestRecord, isShown: boolean): void {
  const { data_heating: data, globalVars, outlasting, source_heating } = engine;
  if (globalVars.activeProject === STAGING) {
    const hasLeft = outlasting.size > 0;
    leaveToTest(engine);
    if (hasLeft) recalculateHeating(engine);
    return;
  }
  const standsAlone = !hasTwoTests(globalVars.projectOf() ?? {});
  if (!isShown && !standsAlone) {
    engine.submitted = undefined;
    return;
  }
  const readings = known(data);
  // It would come back as if it had been typed.
  if (source_heating.temperature_outdoor_air === 'Weather') delete readings['temperature_outdoor_air'];
  const source = labelsOf(readings, source_heating);
  remember(engine, half, test.timestamp_created, { data: readings, source }, standsAlone ? Object.keys(readings) : []);
  // From now on he measures anew.
  engine.submitted!.own = new Set();
  if (standsAlone) engine.submitted!.sent = new Set();
  if (isShown) engine.openedTest = { test: test.test_id, data };
}

export function dropFurnaceReadings(project: ProjectRecord | undefined, ...halves: TestHalf[]): void {
  for (const half of halves.length ? halves : TESTS) delete project?.[fieldOf(half)];
}
