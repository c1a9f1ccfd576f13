import type { UnsavedReadings } from '../../global-vars/fields/project';
import type { ProjectRecord } from '../../global-vars/records';
import { fromReadings } from '../formulas/amounts';
import { hasReading, isEntered, type Loose } from '../formulas/presence';
import { clockedMeter } from '../state/clocked-meter';
import type { ClockedMeter, HeldReadings, Values } from '../state/held-readings';
import {
  FIRING_STAGES,
  isFlueGas,
  SCANNED_COMBUSTION,
  stageKey,
  stageOf,
  type HeatingKey,
} from '../state/heating-keys';
import { isOfStage } from '../state/heating-stage';
import { captureMark, type Reading } from '../state/keys';
import { withLastingLabels, type SubmittedReadings } from '../state/submitted-readings';
import { jsonCopy } from '../../global-vars/copies';
import type { RecordsState } from './records-state';
import { fieldOf, hasNewerSubmitted, isGoingOn, known, takeFurnaceReadings } from './test-in-hand';

/** Of a furnace's values, those that come from the weather or from each pass, and marks. */
export const NOT_OF_FURNACE = /^(elevation|pressure_atmospheric|airflow|gas_output)|_(captured|submitted)$/;

const isAlike = (one: unknown, other: unknown): boolean =>
  String(one ?? '') === String(other ?? '') ||
  ([one, other].every((value) => hasReading(value as Loose)) && Math.abs(Number(one) - Number(other)) < 1e-6);

const isSameMeter = (one: ClockedMeter, other: ClockedMeter | null | undefined): boolean =>
  one.time === other?.time &&
  Object.keys({ ...one.targets, ...other.targets }).every((key) => isAlike(one.targets[key], other.targets[key]));

/** An instrument sends it, or has left it there: nobody has typed, captured or submitted that. */
function isOfInstrument(engine: RecordsState, key: string, held: Values): boolean {
  const { data_heating, outlasting, results, senders, source_heating } = engine;
  const [data, source]: Values[] = [data_heating, source_heating];
  if (data[captureMark(key)]) return false;
  if (senders.heating.has(key as HeatingKey) || (source[key] && source[key] !== 'Calculated')) return true;
  // Without a pressure for a moment, they have none either.
  if (key.startsWith('gas_input') && senders.heating.has('pressure_manifold'))
    return isEntered(data['gas_input_before'] as Loose);
  if (key in held)
    return outlasting.get(key) === data[key] || (key === 'pressure_manifold' && results.heating.has(key));
  // An analyzer doesn't tell everything of each flame. What no button clears says nothing.
  if (isFlueGas(key)) return SCANNED_COMBUSTION.some((one) => source[stageKey(one, stageOf(key))]);
  // The rise follows from its two ends.
  const ends = ['supply', 'return'].map((end) => data[key.replace('rise', end)] as Loose);
  return key.startsWith('temperature_rise') && ends.every(hasReading);
}

/** A colleague has submitted or cleared something since: that takes the place of what stood here before. */
function hasFollowedColleague(engine: RecordsState, submitted: SubmittedReadings, kept: UnsavedReadings): boolean {
  const { time = 0, goes_on_from: _test, ...readings } = kept;
  const [gauges, labels, before]: Values[] = [submitted.of, engine.source_heating, submitted.data];
  const theirs = known(readings);
  const next = Object.keys(readings).filter((key) => !NOT_OF_FURNACE.test(key) && !isAlike(theirs[key], before[key]));
  submitted.time = time;
  for (const key of next)
    if (isAlike(gauges[key], before[key])) gauges[key] = gauges[captureMark(key)] = labels[key] = undefined;
  if (next.length) takeFurnaceReadings(engine, submitted.half);
  return next.length > 0;
}

/**
 * What was submitted of a furnace follows what the technician types, captures or clears afterwards, but no instrument. Run
 * it often, with what is held.
 */
export function followSubmitted(
  engine: RecordsState,
  { data_heating = {}, source_heating = {} }: Partial<HeldReadings> = {},
): void {
  const { demoReadings, globalVars, submitted } = engine;
  // After another mode, or in a demo, the gauges hold something else.
  if (submitted?.of !== engine.data_heating || demoReadings.has(submitted.of)) return;
  const project: ProjectRecord | undefined = globalVars.projects[submitted.project];
  if (!project || !isGoingOn(engine, project, submitted.time)) {
    engine.submitted = undefined;
    return;
  }
  // At another stage they have only left something.
  for (const key of engine.senders.heating.keys())
    if (isOfStage(key, engine.active_heating_stage_or_cell)) submitted.sent?.add(key);
  const kept = project[fieldOf(submitted.half)];
  const mayBeTheirs = submitted.project === globalVars.activeProject && hasNewerSubmitted(project, submitted.half);
  if (kept && mayBeTheirs && isGoingOn(engine, project, kept.time) && hasFollowedColleague(engine, submitted, kept))
    return;
  const copy = kept?.time === submitted.time ? kept : undefined;
  const [gauges, before]: Values[] = [submitted.of, submitted.data];
  const lasting = withLastingLabels(data_heating, source_heating).source;
  let hasChanged = false;
  for (const key of Object.keys({ ...before, ...data_heating })) {
    if (NOT_OF_FURNACE.test(key)) continue;
    const mark = captureMark(key);
    const isSent = isOfInstrument(engine, key, data_heating);
    // What has been cleared, an instrument may have filled again already.
    if (isSent && (!before[mark] || gauges[mark])) continue;
    const [data, source, labels]: Values[] = isSent ? [{}, {}, {}] : [data_heating, source_heating, lasting];
    const isSame = isAlike(before[key], data[key]) && isAlike(before[mark], data[mark]);
    if (isSame && isAlike(submitted.source[key], labels[key])) continue;
    hasChanged = true;
    if (submitted.saved.delete(key) && copy?.saved) copy.saved = copy.saved.filter((one) => one !== key);
    for (const name of [key, mark])
      if (name in data) before[name] = data[name];
      else delete before[name];
    submitted.source[key] = labels[key];
    if (copy) noteIn(copy, key, data, source);
  }
  if (hasChanged) followEnds(before, copy);
  if (!copy) return;
  const clocked = 'gas_input' in before ? clockedMeter(engine) : undefined;
  if (clocked ? (hasChanged || copy.clocked) && !isSameMeter(clocked, copy.clocked) : copy.clocked) {
    hasChanged = true;
    Object.assign(copy, { clocked: clocked ? jsonCopy(clocked) : null });
  }
  if (hasChanged) void globalVars.storeProjectStructure();
}

/** The temperature rise, which nobody types, goes with its two ends. */
function followEnds(data: Values, copy: UnsavedReadings | undefined): void {
  for (const stage of FIRING_STAGES) {
    const key = stageKey('temperature_rise', stage);
    const ends = [data[stageKey('temperature_supply', stage)], data[stageKey('temperature_return', stage)]];
    const rise = fromReadings(ends as Reading[], (supply, back) => supply - back);
    if (rise === undefined || data[captureMark(key)] || isAlike(data[key], rise)) continue;
    data[key] = rise;
    if (copy) Object.assign(copy, { [key]: rise });
  }
}

/** What is gone is emptied: the cloud would bring back what is only missing. */
function noteIn(copy: UnsavedReadings, key: string, data: Values, source: Values): void {
  for (const name of [key, captureMark(key)]) if (name in copy || name in data) copy[name] = data[name] ?? null;
  const labels = copy.source ?? {};
  if (source[key] || labels[key]) copy.source = { ...labels, [key]: source[key] ?? null };
}
