import type { UnsavedReadings } from '../../global-vars/fields/project';
import { jsonCopy } from '../../global-vars/copies';
import type { TestHalf } from '../../global-vars/fields/program-tasks';
import { hasTwoTests } from '../../global-vars/project-types';
import { STAGING, type ProjectRecord, type StoredTest } from '../../global-vars/records';
import { markFurnaceGroups } from '../completion/completion-marks';
import {
  contentOf,
  furnaceGroupOf,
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
import { VISIT_LENGTH } from '../state/visit-length';
import { endsWithTest } from '../state/clearing';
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
import { measureHere } from '../state/left-analyzer';
import { bringBack, leaveToTest } from '../state/live-readings';
import { returnFlueGas } from '../state/rising-oxygen';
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
 * Which readings of a project's furnace count, until its test is saved. Its pages submit them one group at a time, and
 * the instruments may be in the van by then, still sending. The project's record keeps what was submitted;
 * `engine.submitted` is the same for the gauges on the screen:
 *
 *     on the gauge stands what …                        and what counts is …
 *     the technician has typed, captured or cleared     that
 *     the technician has just submitted                 that
 *     an instrument has left behind                     that, unless one was submitted before
 *     an instrument sends                               what counted before
 *
 * What counts appears on the gauge again when the instrument is lost, or when the technician turns to another stage
 * (`live-readings.ts`, `heating-stage.ts`).
 */

/** Values that nobody measures at a furnace: those of the weather, those that each pass works out, and marks. */
export const NOT_OF_FURNACE = /^(elevation|pressure_atmospheric|airflow|gas_output)|_(captured|submitted)$/;

/** Values that belong to no single test: those of the place and of the system, and the weighed refrigerant. */
export const LASTING = /^(pressure_atmospheric|elevation|weight_|refrigerant_)|_strip$/;

export const fieldOf = (half: TestHalf) => `gas_furnace_system_${half}_data` as const;

const isKnown = (value: unknown): boolean => value !== false && hasReading(value as Loose);

export const known = (readings: object): Record<string, unknown> =>
  jsonCopy(Object.fromEntries(Object.entries(readings).filter(([, value]) => isKnown(value))));

const labelsIn = (labels: object, readings: Values): Values =>
  Object.fromEntries(Object.entries(labels).filter(([key, label]) => label && key in readings));

/**
 * Whether that time, ms, belongs to the present visit. Submitted readings expire like typed ones, after four hours:
 * next winter's test begins with nothing.
 */
export const isOfPresentVisit = ({ collaborators }: RecordsState, time: number | undefined): boolean =>
  Math.abs(collaborators.clock.now() - Number(time)) < VISIT_LENGTH;

/**
 * The same, but where a project has a test before the work and one after it, they may go on for days: nobody can
 * measure again how the system ran before.
 */
export const isGoingOn = (engine: RecordsState, project: ProjectRecord, time: number | undefined): boolean =>
  hasTwoTests(project) || isOfPresentVisit(engine, time);

/** Whether something was submitted here after the test was last saved, perhaps by a colleague. */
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

/** Who has set the reading on the gauge, or emptied it. `left`: an instrument that no longer sends it. */
function originOf(engine: RecordsState, key: string): 'technician' | 'left' | 'sent' {
  const { data_heating, outlasting, results, senders, source_heating } = engine;
  const [data, source]: Values[] = [data_heating, source_heating];
  if (data[captureMark(key)]) return 'technician';
  const [label, sender] = [source[key], senders.heating.get(key as HeatingKey)];
  const isEmpty = !hasReading(data[key] as Loose);
  if (sender && !sender.outlasts && (sender.label === 'Calculated' || sender.label === label || isEmpty)) return 'sent';
  if (sender || (label && label !== 'Calculated')) return 'left';
  // The gas input disappears for a moment when the manifold pressure does.
  if (key.startsWith('gas_input') && VALVE.some((one) => senders.heating.has(one)))
    return isEntered(data['gas_input_before'] as Loose) ? 'left' : 'technician';
  if (!isEmpty)
    return outlasting.get(key) === data[key] || (isOfValve(key) && results.heating.has(key)) ? 'left' : 'technician';
  // Nobody has cleared these: analyzers leave out some values of a flame, and a temperature rise follows from its ends.
  return isOfFlame(source, key) || riseOf(data, key) !== undefined ? 'left' : 'technician';
}

/** Whether an analyzer has read anything of the flame that a reading belongs to. It may have no value for this one. */
const isOfFlame = (labels: Values, key: string): boolean =>
  isFlueGas(key) && SCANNED_COMBUSTION.some((one) => labels[stageKey(one, stageOf(key))]);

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
 * Decides for each reading whether the one on the gauge counts from now on. `submit`: the technician is submitting
 * readings, and sees this group of them.
 */
function follow(engine: RecordsState, kept: SubmittedReadings, submit?: { group?: FurnaceGroup }): void {
  const { active_heating_stage_or_cell: stage, data_heating, globalVars, senders, source_heating } = engine;
  const { data, saved, source } = kept;
  const project = globalVars.projects[kept.project];
  // An ordinary project keeps the saved test and adds the next one. What instruments send from now on is measured for
  // that one, even if nobody submits it.
  const test = hasTwoTests(project) ? undefined : savedTestOf(project, kept.half, 'furnace');
  const inTest: Values | undefined = isOfPresentVisit(engine, test?.timestamp_created)
    ? contentOf(test)?.data
    : undefined;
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
    // The technician has cleared a captured reading. An instrument may have filled it again already.
    const wasCaptured = !!data[mark];
    if (wasCaptured && !gauges[mark]) forget(kept, key);
    note(data, mark, gauges[mark] || undefined);
    if (origin === 'sent' && !isSubmitted) {
      // Right after a test was saved, the gauges are empty until the instruments send again.
      const hasSent = !!labels[key] || isKnown(gauges[key]) || isOfFlame(labels, key);
      if (!inTest || !isInSight || !hasSent) continue;
      if (!project.measured_since?.includes(key)) (project.measured_since ??= []).push(key);
      if (saved.has(key) && isAlike(data[key], inTest[key])) forget(kept, key);
      continue;
    }
    const isOwn = key in data && !saved.has(key);
    if (origin === 'left' && isOwn && !submit) continue;
    // Not the weather's values: they would come back as if they had been typed.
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

/**
 * What counts, as the project's record stores it. What is gone is stored as null: the cloud would bring back a field
 * that is only missing.
 */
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

/**
 * Takes over what a colleague has submitted or cleared since, in place of what stood here before. False if there was
 * nothing.
 */
function takeColleaguesReadings(engine: RecordsState, kept: SubmittedReadings, record: UnsavedReadings): boolean {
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

/**
 * Takes the readings of a saved test off the gauges once the visit is over: the app may stay open until the next day.
 */
function dropSavedReadings(engine: RecordsState, kept: SubmittedReadings): void {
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
  // The targets that a clocked gas meter has given go with its reading.
  if (!isEntered(data_heating.gas_input)) engine.targets_heating = initialHeatingTargets();
  recalculateHeating(engine);
}

/**
 * Notes what the technician has typed, captured or cleared on the gauges, as readings that count. Called each second.
 */
export function followSubmitted(engine: RecordsState): void {
  const { demoReadings, globalVars } = engine;
  const kept = submittedHere(engine);
  // In a demo, the gauges hold something else.
  if (!kept || demoReadings.has(kept.of)) return;
  const project: ProjectRecord | undefined = globalVars.projects[kept.project];
  if (!project || !isGoingOn(engine, project, kept.time)) return dropSavedReadings(engine, kept);
  const field = fieldOf(kept.half);
  const record = project[field];
  const mayBeTheirs = kept.project === globalVars.activeProject && hasNewerSubmitted(project, kept.half);
  if (record && mayBeTheirs && isGoingOn(engine, project, record.time) && takeColleaguesReadings(engine, kept, record))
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
 * Keeps the readings on the gauges with the project until their test is saved. `group` has just been submitted, perhaps
 * without a reading. What instruments send is taken for that group alone: other instruments may lie in the van by now.
 * The quick tests, which have no groups, keep none.
 */
export function keepFurnaceReadings(engine: RecordsState, half: TestHalf, group?: FurnaceGroup): void {
  const { collaborators, data_heating, demoReadings, globalVars, openedTest, results } = engine;
  const { activeProject = '' } = globalVars;
  const project = globalVars.projectOf();
  if (group) measureHere(engine, group);
  returnFlueGas(engine);
  const isKept = !!project && activeProject !== STAGING && !demoReadings.has(data_heating);
  if (isKept) resumeFurnace(engine, project, half);
  // Submitting the valve's pressure confirms it, even if it had only come back from the record.
  if (group === 'pressure_measurements')
    results.heating.delete(firingKey('pressure_manifold', engine.active_heating_stage_or_cell));
  if (!isKept) return;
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

/** Brings back what was submitted, if another mode has taken it off the gauges. */
function resumeFurnace(engine: RecordsState, project: ProjectRecord, half: TestHalf): void {
  const record = project[fieldOf(half)];
  if (record && !submittedHere(engine) && isGoingOn(engine, project, record.time)) takeFurnaceReadings(engine, half);
}

/**
 * Brings back what was submitted, after the phone has ended the app or another mode was chosen. Readings that are too
 * old stay in the record until the next ones are submitted, since removing them would change a synced project. Their
 * groups are open again.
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
      const isBack = fillEmpty(engine, data, labels);
      if (clocked && isBack('gas_input')) takeClocked(engine, clocked);
      // A valve's pressure that an instrument had sent was not measured just now.
      for (const key of VALVE) if (source[key] && isBack(key)) engine.results.heating.set(key, RETURNED);
      const of = engine.data_heating;
      engine.submitted = { of, project: activeProject, half, time, data, source: labels, saved: new Set(saved) };
      // These readings go on from that test already: taken in again, it would fill what was cleared since.
      if (test) engine.openedTest = { test, data: of };
    }
  }
  // The last quick test may be the previous customer's.
  const goesOn = activeProject !== STAGING && !hasTwoTests(project);
  const test = goesOn ? savedTestOf(project, present, 'furnace') : undefined;
  if (
    !submittedHere(engine) &&
    test &&
    operationOf(test) === 'furnace' &&
    isOfPresentVisit(engine, test.timestamp_created)
  )
    engine.submitted = ofTest(engine, present, test);
}

/** Fills the gauges that are empty with a record's readings. The result tells which were filled. */
function fillEmpty(engine: RecordsState, readings: Values, labels: Values): (key: string) => boolean {
  const since = known(engine.data_heating);
  bringBack(engine, 'heating', withLastingLabels(readings, labels), (key) => key in since);
  return (key) => !(key in since);
}

/**
 * A furnace's test is often saved in several steps: when its page is opened again, the gauges take in what the saved
 * test holds. That happens only once for each saved test, so that what is cleared afterwards stays empty; and in an
 * ordinary project only during the same visit.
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
  // If a colleague has saved the test since something was submitted here, the test's readings take its place.
  const isNewer = hasNewerSubmitted(project, half);
  const submitted = isNewer ? {} : (project[fieldOf(half)] ?? {});
  for (const key of Object.keys(known(gauges)) as HeatingKey[])
    if (key in saved.data && submitted[key] === gauges[key]) gauges[key] = labels[key] = undefined;
  const isBack = fillEmpty(engine, saved.data, saved.source);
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
  // An ordinary project's next test begins, for which nothing is captured yet.
  const isOver = !hasTwoTests(globalVars.projectOf() ?? {});
  const held = Object.entries(known(contentOf(test)?.data ?? {})).filter(
    ([name]) => !LASTING.test(name) && !(isOver && endsWithTest(name)),
  );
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
 * The gauges have just been saved as `test`. `isShown`: they go on showing it, since the next one need not begin with
 * fresh readings. In the quick tests the next one may be another customer's, so what instruments have left there goes.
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
