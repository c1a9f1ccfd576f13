import type { UnsavedReadings } from '../../global-vars/fields/project';
import { jsonCopy } from '../../global-vars/copies';
import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { STAGING, type ProjectRecord, type StoredTest } from '../../global-vars/records';
import { markFurnaceGroups } from '../completion/completion-marks';
import {
  contentOf,
  furnaceGroupOf,
  hasTwoTests,
  holdsFurnaceGroup,
  operationOf,
  savedAt,
  savedTestOf,
  TESTS,
  type FurnaceGroup,
} from '../completion/required-readings';
import { fromReadings } from '../formulas/amounts';
import { hasReading, isEntered, type Loose } from '../formulas/presence';
import { recalculateHeating } from '../pass/recalculate';
import { VISIT } from '../state/charge-progress';
import { clockedMeter, manifoldTargets, takeClocked } from '../state/clocked-meter';
import {
  FIRING_STAGES,
  isFlueGas,
  SCANNED_COMBUSTION,
  stageKey,
  stageOf,
  type HeatingKey,
} from '../state/heating-keys';
import { firingKey, isOfStage } from '../state/heating-stage';
import type { ClockedMeter, Values } from '../state/held-readings';
import { captureMark, type Reading } from '../state/keys';
import { bringBack, leaveToTest } from '../state/live-readings';
import {
  labelOf,
  RETURNED,
  submittedHere,
  withLastingLabels,
  type SubmittedReadings,
} from '../state/submitted-readings';
import { initialHeatingTargets } from '../state/target-defaults';
import type { RecordsState } from './records-state';
import type { TestRecord } from './test-record';

/*
 * Which readings of a project's furnace count, until its test is saved. Its pages submit them one group at a time, and the
 * instruments may be in the van by then, still sending. The project's record keeps what was submitted; `engine.submitted` is the
 * same for the gauges on the screen:
 *
 *     on the gauge stands what …                        and what counts is …
 *     the technician has typed, captured or cleared     that
 *     he has just submitted                             that
 *     an instrument has left behind                     that, unless he has submitted something
 *     an instrument sends                               what counted before
 *
 * It takes the reading's place when the instrument is lost, or the furnace turned (`live-readings.ts`, `heating-stage.ts`).
 */

/** Of a furnace's values, those that come from the weather or from each pass, and marks. */
export const NOT_OF_FURNACE = /^(elevation|pressure_atmospheric|airflow|gas_output)|_(captured|submitted)$/;

/** What the place, the system and the weighed refrigerant give belongs to no single test. */
export const LASTING = /^(pressure_atmospheric|elevation|weight_|refrigerant_)|_strip$/;

export const fieldOf = (half: TestHalf) => `gas_furnace_system_${half}_data` as const;

const isKnown = (value: unknown): boolean => value !== false && hasReading(value as Loose);

export const known = (readings: object): Record<string, unknown> =>
  jsonCopy(Object.fromEntries(Object.entries(readings).filter(([, value]) => isKnown(value))));

const labelsIn = (labels: object, readings: Values): Values =>
  Object.fromEntries(Object.entries(labels).filter(([key, label]) => label && key in readings));

/** They count as long as typed ones: next winter's test begins with nothing. */
export const isOfVisit = ({ collaborators }: RecordsState, time: number | undefined): boolean =>
  Math.abs(collaborators.clock.now() - Number(time)) < VISIT;

/** Nobody can measure again how a system ran before the repair: the two tests of a program may go on for days. */
export const isGoingOn = (engine: RecordsState, project: ProjectRecord, time: number | undefined): boolean =>
  hasTwoTests(project) || isOfVisit(engine, time);

/** A colleague may have saved the test since something was submitted here for it. */
export function hasNewerSubmitted(project: ProjectRecord, half: TestHalf): boolean {
  const time = project[fieldOf(half)]?.time;
  return time !== undefined && !(savedAt(savedTestOf(project, half, 'furnace')) > time);
}

// Which reading counts

/** The pressure at the gas valve, at high fire and at low. */
const VALVE = FIRING_STAGES.map((stage) => stageKey('pressure_manifold', stage));
const isOfValve = (key: string): boolean => VALVE.some((one) => one === key);

export const isAlike = (one: unknown, other: unknown): boolean =>
  String(one ?? '') === String(other ?? '') ||
  ([one, other].every((value) => hasReading(value as Loose)) && Math.abs(Number(one) - Number(other)) < 1e-6);

/** Between the two ends of a temperature rise, °F; undefined for any other reading. */
function riseOf(data: Values, key: string): number | undefined {
  if (!key.startsWith('temperature_rise')) return undefined;
  const ends = ['supply', 'return'].map((end) => data[key.replace('rise', end)]);
  return fromReadings(ends as Reading[], (supply, back) => supply - back);
}

/** What has brought the reading that the gauge shows, or has emptied it. */
function originOf(engine: RecordsState, key: string): 'technician' | 'left' | 'sent' {
  const { data_heating, outlasting, results, senders, source_heating } = engine;
  const [data, source]: Values[] = [data_heating, source_heating];
  if (data[captureMark(key)]) return 'technician';
  const [label, sender] = [source[key], senders.heating.get(key as HeatingKey)];
  const isEmpty = !hasReading(data[key] as Loose);
  if (sender && !sender.outlasts && (sender.label === 'Calculated' || sender.label === label || isEmpty)) return 'sent';
  if (sender || (label && label !== 'Calculated')) return 'left';
  // Without a pressure for a moment, they have none either.
  if (key.startsWith('gas_input') && VALVE.some((one) => senders.heating.has(one)))
    return isEntered(data['gas_input_before'] as Loose) ? 'left' : 'technician';
  if (!isEmpty)
    return outlasting.get(key) === data[key] || (isOfValve(key) && results.heating.has(key)) ? 'left' : 'technician';
  // An analyzer doesn't tell everything of each flame. What no button clears says nothing.
  const isOfFlame = isFlueGas(key) && SCANNED_COMBUSTION.some((one) => source[stageKey(one, stageOf(key))]);
  return isOfFlame || riseOf(data, key) !== undefined ? 'left' : 'technician';
}

function note(values: Values, name: string, value: unknown): void {
  if (value === undefined) delete values[name];
  else values[name] = value;
}

function forget({ data, saved, source }: SubmittedReadings, key: string): void {
  delete data[key];
  delete data[captureMark(key)];
  delete source[key];
  saved.delete(key);
}

/**
 * Decides for each reading whether the one on the gauge counts by now. `submit` names the group that the technician has before
 * him.
 */
function follow(engine: RecordsState, kept: SubmittedReadings, submit?: { group?: FurnaceGroup }): void {
  const { active_heating_stage_or_cell: stage, data_heating, globalVars, senders, source_heating } = engine;
  const { data, saved, source } = kept;
  const project = globalVars.projects[kept.project];
  // The next test of an ordinary project stands beside the saved one, and has its own readings, if only in passing.
  const test = hasTwoTests(project) ? undefined : savedTestOf(project, kept.half, 'furnace');
  const inTest: Values | undefined = isOfVisit(engine, test?.timestamp_created) ? contentOf(test)?.data : undefined;
  const [gauges, labels]: Values[] = [data_heating, source_heating];
  for (const key of Object.keys({ ...data, ...gauges })) {
    if (NOT_OF_FURNACE.test(key)) continue;
    const isInSight = isOfStage(key, stage);
    const isSubmitted =
      isInSight &&
      !!submit?.group &&
      (furnaceGroupOf(key) === submit.group ||
        (submit.group === 'combustion_measurements' && senders.heating.get(key as HeatingKey)?.label === 'Caldrix'));
    const mark = captureMark(key);
    const origin = originOf(engine, key);
    // What has been cleared, an instrument may have filled again already.
    const wasCaptured = !!data[mark];
    if (wasCaptured && !gauges[mark]) forget(kept, key);
    note(data, mark, gauges[mark] || undefined);
    if (origin === 'sent' && !isSubmitted) {
      if (!inTest || !isInSight) continue;
      if (!project.measured_since?.includes(key)) (project.measured_since ??= []).push(key);
      if (saved.has(key) && isAlike(data[key], inTest[key])) forget(kept, key);
      continue;
    }
    const isOwn = key in data && !saved.has(key);
    if (origin === 'left' && isOwn && !submit) continue;
    // What the weather gives would come back as if it had been typed.
    const now = labels[key] !== 'Weather' && isKnown(gauges[key]) ? gauges[key] : undefined;
    const isSame = isAlike(data[key], now) && wasCaptured === !!gauges[mark];
    const hasLabel = isAlike(labelOf(kept, key), labelOf({ data: gauges, source: labels }, key));
    if (!isSubmitted && isSame && hasLabel) continue;
    note(data, key, now);
    note(source, key, now === undefined ? undefined : (labels[key] ?? undefined));
    if (origin === 'technician' || isOwn || isSubmitted) saved.delete(key);
    else saved.add(key);
  }
  // Nobody types the temperature rise: it goes with its two ends.
  for (const key of FIRING_STAGES.map((one) => stageKey('temperature_rise', one))) {
    const rise = riseOf(data, key);
    if (rise !== undefined && !data[captureMark(key)] && !isAlike(data[key], rise)) data[key] = rise;
  }
}

const isSameMeter = (one: ClockedMeter, other: ClockedMeter | null | undefined): boolean =>
  one.time === other?.time &&
  Object.keys({ ...one.targets, ...other.targets }).every((key) => isAlike(one.targets[key], other.targets[key]));

const nulls = (values: object = {}): Values => Object.fromEntries(Object.keys(values).map((name) => [name, null]));

/** What counts, as the project's record has it. What is gone is emptied: the cloud would bring back what is only missing. */
function recordOf(
  engine: RecordsState,
  { data, saved, source: labels, time }: SubmittedReadings,
  { goes_on_from: _test, ...before }: UnsavedReadings,
  test: string | undefined,
): UnsavedReadings {
  const source = { ...nulls(before.source), ...labels };
  const clocked = clockedMeter(engine);
  return {
    ...nulls(before),
    ...jsonCopy(withLastingLabels(data, labels).data),
    time,
    ...(test && { goes_on_from: test }),
    ...(Object.keys(source).length && { source }),
    ...('gas_input' in data && { clocked: isSameMeter(clocked, before.clocked) ? before.clocked : jsonCopy(clocked) }),
    ...(saved.size && { saved: [...saved] }),
  };
}

/** A colleague has submitted or cleared something since: that takes the place of what stood here before. */
function hasFollowedColleague(engine: RecordsState, kept: SubmittedReadings, record: UnsavedReadings): boolean {
  const { time = 0, goes_on_from: _test, ...readings } = record;
  const [gauges, labels, theirs]: Values[] = [kept.of, engine.source_heating, known(readings)];
  const next = Object.keys(readings).filter(
    (key) => !NOT_OF_FURNACE.test(key) && !isAlike(theirs[key], kept.data[key]),
  );
  for (const key of next)
    if (isAlike(gauges[key], kept.data[key])) gauges[key] = gauges[captureMark(key)] = labels[key] = undefined;
  kept.time = time;
  if (next.length) takeFurnaceReadings(engine, kept.half);
  return next.length > 0;
}

/** The app may stay open until the next day: what a saved test holds leaves the gauges. */
function endVisit(engine: RecordsState, kept: SubmittedReadings): void {
  const { data_heating, globalVars, senders, source_heating } = engine;
  // An instrument may have left something since.
  if (globalVars.projects[kept.project]) follow(engine, kept);
  const { data, saved } = kept;
  const [gauges, labels]: Values[] = [data_heating, source_heating];
  engine.submitted = undefined;
  for (const key of Object.keys(data)) {
    if (!saved.has(key) && !key.endsWith('_submitted')) continue;
    if (!isAlike(gauges[key], data[key]) || labels[key] === 'Weather') continue;
    gauges[captureMark(key)] = undefined;
    if (!senders.heating.has(key as HeatingKey)) gauges[key] = labels[key] = undefined;
  }
  // Those of a clocked meter go with it.
  if (!isEntered(data_heating.gas_input)) engine.targets_heating = initialHeatingTargets();
  recalculateHeating(engine);
}

/** What counts follows what the technician types, captures or clears, but no instrument. Run it often. */
export function followSubmitted(engine: RecordsState): void {
  const { demoReadings, globalVars } = engine;
  const kept = submittedHere(engine);
  // In a demo, the gauges hold something else.
  if (!kept || demoReadings.has(kept.of)) return;
  const project: ProjectRecord | undefined = globalVars.projects[kept.project];
  if (!project || !isGoingOn(engine, project, kept.time)) return endVisit(engine, kept);
  const field = fieldOf(kept.half);
  const record = project[field];
  const mayBeTheirs = kept.project === globalVars.activeProject && hasNewerSubmitted(project, kept.half);
  if (record && mayBeTheirs && isGoingOn(engine, project, record.time) && hasFollowedColleague(engine, kept, record))
    return;
  const seen = project.measured_since?.length;
  follow(engine, kept);
  if (project.measured_since?.length !== seen) void globalVars.storeProjectStructure();
  if (!record || record.time !== kept.time) return;
  const next = recordOf(engine, kept, record, record.goes_on_from);
  if (Object.keys(next).every((name) => JSON.stringify(next[name]) === JSON.stringify(record[name]))) return;
  project[field] = next;
  void globalVars.storeProjectStructure();
}

/**
 * Keeps them with the project until their test is saved; `group` has just been submitted, be it without a reading. Of what
 * instruments send, only that group is taken: the others may lie in the van by now. The quick tests have no such groups.
 */
export function keepFurnaceReadings(engine: RecordsState, half: TestHalf, group?: FurnaceGroup): void {
  const { collaborators, data_heating, demoReadings, globalVars, openedTest, results } = engine;
  const { activeProject = '' } = globalVars;
  const project = globalVars.projectOf();
  if (!project || activeProject === STAGING || demoReadings.has(data_heating)) return;
  resumeFurnace(engine, project, half);
  // Whoever submits the valve's pressure has it before him.
  if (group === 'pressure_measurements')
    results.heating.delete(firingKey('pressure_manifold', engine.active_heating_stage_or_cell));
  if (group) data_heating[`${group}_submitted`] = !holdsFurnaceGroup(group, data_heating) || undefined;
  const kept = submittedHere(engine) ?? { of: data_heating, data: {}, source: {}, saved: new Set() };
  // A colleague's clock may be ahead.
  const time = Math.max(collaborators.clock.now(), savedAt(savedTestOf(project, half, 'furnace')) || 0);
  engine.submitted = { ...kept, project: activeProject, half, time };
  follow(engine, engine.submitted, { group });
  const [data, gauges]: Values[] = [engine.submitted.data, data_heating];
  for (const name of Object.keys({ ...data, ...gauges }))
    if (NOT_OF_FURNACE.test(name) && !name.endsWith('_captured'))
      note(data, name, isKnown(gauges[name]) ? gauges[name] : undefined);
  const record = project[fieldOf(half)] ?? {};
  const before = isGoingOn(engine, project, record.time) ? record : {};
  const test = openedTest?.data === data_heating ? openedTest.test : undefined;
  project[fieldOf(half)] = recordOf(engine, engine.submitted, before, test);
}

/** Another mode may have taken what was submitted off the gauges. */
function resumeFurnace(engine: RecordsState, project: ProjectRecord, half: TestHalf): void {
  const record = project[fieldOf(half)];
  if (record && !submittedHere(engine) && isGoingOn(engine, project, record.time)) takeFurnaceReadings(engine, half);
}

/**
 * Brings back what the engine has lost since: the phone has ended the app, or another mode was chosen. What is too old
 * stays where it is until the next ones are submitted, or a synced project would have changed; its groups are open again.
 */
export function takeFurnaceReadings(engine: RecordsState, present: TestHalf): void {
  const { activeProject = '' } = engine.globalVars;
  const project = engine.globalVars.projectOf() ?? {};
  for (const half of TESTS.filter((one) => project[fieldOf(one)])) {
    const { time = 0, goes_on_from: test, source = {}, clocked, saved, ...readings } = project[fieldOf(half)]!;
    if (!isGoingOn(engine, project, time)) markFurnaceGroups(project, half, {});
    else if (half === present) {
      const data = known(readings);
      const labels = labelsIn(source, data);
      const isBack = laysUnder(engine, data, labels);
      if (clocked && isBack('gas_input')) takeClocked(engine, clocked);
      // An instrument had sent it.
      for (const key of VALVE) if (source[key] && isBack(key)) engine.results.heating.set(key, RETURNED);
      const of = engine.data_heating;
      engine.submitted = { of, project: activeProject, half, time, data, source: labels, saved: new Set(saved) };
      // What has been cleared since stays empty.
      if (test) engine.openedTest = { test, data: of };
    }
  }
  const test = hasTwoTests(project) ? undefined : savedTestOf(project, present, 'furnace');
  if (!submittedHere(engine) && test && operationOf(test) === 'furnace' && isOfVisit(engine, test.timestamp_created))
    engine.submitted = ofTest(engine, present, test);
}

/** Readings of a record come back where the gauges have none. Tells which. */
function laysUnder(engine: RecordsState, readings: Values, labels: Values): (key: string) => boolean {
  const since = known(engine.data_heating);
  bringBack(engine, 'heating', withLastingLabels(readings, labels), (key) => key in since);
  return (key) => !(key in since);
}

/**
 * A furnace's test is often saved in several steps: once it is opened again, the next one begins with what the saved one
 * holds. Each does so once, so that what has been cleared since stays empty. In an ordinary project that ends with the
 * visit.
 */
export function openFurnaceTest(engine: RecordsState, half: TestHalf): void {
  followSubmitted(engine);
  const { data_heating: gauges, globalVars, openedTest, source_heating: labels } = engine;
  const project = globalVars.activeProject === STAGING ? undefined : globalVars.projectOf();
  if (project) resumeFurnace(engine, project, half);
  const test = project && savedTestOf(project, half, 'furnace');
  if (!test || operationOf(test) !== 'furnace') return;
  if (!isGoingOn(engine, project, test.timestamp_created)) return;
  if (openedTest?.test === test.test_id && openedTest?.data === gauges) return;
  engine.openedTest = { test: test.test_id, data: gauges };
  const saved = ofTest(engine, half, test);
  for (const key of project.measured_since ?? []) forget(saved, key);
  // What the weather gave stays the weather's: the next look-up replaces it.
  if (!hasReading(gauges.temperature_outdoor_air) && saved.source['temperature_outdoor_air'] === 'Weather')
    labels.temperature_outdoor_air = 'Weather';
  // A colleague's newer test takes the place of what was submitted here.
  const isNewer = hasNewerSubmitted(project, half);
  const submitted = isNewer ? {} : (project[fieldOf(half)] ?? {});
  for (const key of Object.keys(known(gauges)) as HeatingKey[])
    if (key in saved.data && submitted[key] === gauges[key]) gauges[key] = labels[key] = undefined;
  const isBack = laysUnder(engine, saved.data, saved.source);
  if ('gas_input' in saved.data && isBack('gas_input'))
    Object.assign(engine.targets_heating, manifoldTargets(contentOf(test)?.targets));
  const kept = submittedHere(engine) ?? saved;
  const [under, over] = isNewer ? [saved, kept] : [kept, saved];
  const isOwn = (key: string): boolean => isNewer && key in kept.data && !kept.saved.has(key);
  engine.submitted = {
    ...kept,
    data: { ...under.data, ...over.data },
    source: { ...under.source, ...over.source },
    saved: new Set([...kept.saved, ...saved.saved].filter((key) => !isOwn(key))),
  };
  recalculateHeating(engine);
}

/** What a saved test holds of a furnace. */
function ofTest(engine: RecordsState, half: TestHalf, test: StoredTest): SubmittedReadings {
  const { data_heating: of, globalVars } = engine;
  const held = Object.entries(known(contentOf(test)?.data ?? {})).filter(([name]) => !LASTING.test(name));
  const data = Object.fromEntries(held);
  const source = labelsIn(test.testInfo?.['source'] ?? {}, data);
  const saved = new Set(Object.keys(data).filter((name) => !NOT_OF_FURNACE.test(name)));
  return {
    of,
    project: globalVars.activeProject ?? '',
    half,
    time: Number(test.timestamp_created),
    data,
    source,
    saved,
  };
}

/**
 * The gauges have just been saved as a test, which they still show, unless all readings of the next one are to be fresh. In
 * the quick tests that may be another customer's.
 */
export function keepSaved(engine: RecordsState, half: TestHalf, test: TestRecord, isShown: boolean): void {
  const { data_heating, globalVars, outlasting } = engine;
  const { activeProject: project = '' } = globalVars;
  if (project === STAGING) {
    const hasLeft = outlasting.size > 0;
    leaveToTest(engine);
    if (hasLeft) recalculateHeating(engine);
    return;
  }
  delete globalVars.projects[project].measured_since;
  if (!isShown && hasTwoTests(globalVars.projects[project])) {
    engine.submitted = undefined;
    return;
  }
  engine.submitted = ofTest(engine, half, test);
  if (isShown) engine.openedTest = { test: test.test_id, data: data_heating };
}

export function dropFurnaceReadings(project: ProjectRecord | undefined, ...halves: TestHalf[]): void {
  for (const half of halves.length ? halves : TESTS) delete project?.[fieldOf(half)];
}
