import { STAGING, type StoredTest } from '../../global-vars/records';
import type { Data, Grill, Source, Targets } from '../state/families';
import {
  captureMark,
  CIRCUIT_QUANTITIES,
  circuitKey,
  filled,
  INITIAL_DATA_KEYS,
  type DataKey,
  type Reading,
} from '../state/keys';
import { jsonCopy } from '../../global-vars/copies';
import { clearElectricalReadings } from '../state/clearing';
import type { RecordsState } from './records-state';
import { ofUnit, TESTS } from '../completion/required-readings';
import { returnCircuits } from '../pass/circuit';
import { recalculate } from '../pass/recalculate';
import { hasReading, isEntered } from '../formulas/presence';
import type { HeldHalf, Values } from '../state/held-readings';
import { halfInHand } from './test-in-hand';

const NOTHING: Data = filled(INITIAL_DATA_KEYS, () => undefined);

/** The groups of a test, each with its own page. */
export type MeasurementGroup = 'indoor' | 'outdoor' | 'electrical' | 'performance';

const INDOOR = [
  'temperature_entering_dry_bulb',
  'relative_humidity_entering',
  'temperature_entering_wet_bulb',
  'temperature_leaving_dry_bulb',
  'relative_humidity_leaving',
  'temperature_leaving_wet_bulb',
  'pressure_static_return_external',
  'pressure_static_supply_external',
  'pressure_static_total_external',
] as const satisfies readonly DataKey[];

/**
 * Also clears the mark of a captured reading, and the label of a derived or imported one: otherwise the row couldn't be
 * filled again. A connected instrument fills its reading by itself.
 */
function emptyReading({ data, source, results }: RecordsState, key: DataKey): void {
  data[key] = undefined;
  data[captureMark(key)] = null;
  const label = source[key];
  if (label && (label === 'Calculated' || results.cooling.get(key) === label)) source[key] = null;
}

/** Empties the readings of a group that has not been measured yet in this half. */
function emptyGroup(engine: RecordsState, group: MeasurementGroup, once: (what: string) => boolean): void {
  const { data, source, circuit_number } = engine;
  if (group === 'indoor' && once(group)) {
    for (const key of INDOOR) {
      emptyReading(engine, key);
      (data.calculated ??= {})[key] = false;
    }
    for (const grill of engine.grills) {
      grill.airflow = undefined;
      delete grill.hood;
    }
    emptyReading(engine, 'airflow');
    data.nsop = undefined;
    source.airflow = null;
  }
  if (group === 'outdoor') {
    const ofCircuit = CIRCUIT_QUANTITIES.map((quantity) => circuitKey(quantity, circuit_number));
    for (const key of [...ofCircuit, 'temperature_outdoor_dry_bulb'] as const) if (once(key)) emptyReading(engine, key);
  }
  if (group === 'electrical' && once(group)) clearElectricalReadings(engine);
}

interface SavedReadings {
  data: Data;
  source?: Source;
  targets?: Targets;
  specialTestType?: string;
  efficiency?: Reading;
  grills?: Grill[];
}

/** What a saved test of the cooling side holds. Undefined for a furnace's test, whose readings have the same names. */
export function savedReadings(test: StoredTest | undefined): SavedReadings | undefined {
  const info = test?.testInfo as Partial<SavedReadings> | null | undefined;
  return info?.data && info.specialTestType !== 'Gas Furnace Test' ? (info as SavedReadings) : undefined;
}

/** One grill has the whole airflow, unless the test tells those of several. */
export const grillsOf = ({ data, grills }: SavedReadings): Grill[] =>
  jsonCopy(grills) ?? [{ airflow: data.airflow, grillToFill: false }];

/**
 * Notes the present readings: as a test has saved or loaded them (`test`: its id), or as they come along into a
 * project. By that, later changes are told.
 */
export function noteReadings(engine: RecordsState, test?: string): void {
  const held = new Set(Object.keys(engine.heldReadings()?.data ?? {}) as DataKey[]);
  const sent = new Set(engine.senders.cooling.keys());
  engine.noted.set(engine.data, { test, data: { ...engine.data }, held, sent });
}

/**
 * The weighed refrigerant belongs to the system, not to a test: with the log of a saved test, an old amount would be
 * billed.
 */
const WEIGHED = /^(weight_|refrigerant_)/;

/** The engine goes on from what a saved test holds, at its circuit unless another one has been chosen. */
function goOnFrom(engine: RecordsState, saved: SavedReadings, before: Data, test?: string): void {
  engine.circuit_number ||= saved.data.tested_circuit ?? '';
  const readings: Values = { ...before, ...returnCircuits(jsonCopy(saved.data)) };
  const present: Values = engine.data;
  for (const key of Object.keys({ ...readings, ...present })) if (WEIGHED.test(key)) readings[key] = present[key];
  engine.data = readings;
  engine.grills = grillsOf(saved);
  noteReadings(engine, test);
}

/**
 * What the technician has cleared since he went on from a saved test. `held`: what is typed or captured now. Also notes
 * which readings instruments have taken over: these go with their instrument later, and don't count as cleared. For
 * that it is called each second.
 */
export function clearedSince({ data, noted, senders }: RecordsState, held: Values): DataKey[] {
  const before = noted.get(data);
  if (!before?.test) return [];
  for (const key of senders.cooling.keys()) {
    before.held.delete(key);
    before.sent.add(key);
  }
  // Grills that have been emptied still have a sum.
  const isEmpty = (key: DataKey): boolean => !(key === 'airflow' ? isEntered : hasReading)(data[key]);
  return [...before.held].filter((key) => !(key in held) && isEmpty(key));
}

/**
 * As `goOnFrom`, while readings of that half are on the gauges already: what was typed, captured or cleared since stays
 * so.
 */
function goOnInHand(engine: RecordsState, saved: SavedReadings, test?: string): void {
  const { circuit_number, data, grills, noted } = engine;
  const { calculated, data: held = {} } = engine.heldReadings() ?? {};
  const before = noted.get(data);
  const isOwn = !!test && before?.test === test;
  const isNew = (name: string): boolean => held[name] !== (before?.data as Values | undefined)?.[name];
  const came = Object.keys(held).filter((key) => !key.endsWith('_captured') && (isNew(key) || isNew(captureMark(key))));
  const since = [...came, ...(isOwn ? clearedSince(engine, held) : [])];

  goOnFrom(engine, saved, NOTHING, test);
  // What instruments send just now, unless the test has captured another one.
  for (const key of engine.senders.cooling.keys())
    if (hasReading(data[key]) && !engine.data[captureMark(key)]) Object.assign(engine.data, { [key]: data[key] });
  if (isOwn) engine.circuit_number = circuit_number;
  if (!since.length) return;
  for (const name of since.flatMap((key) => [key, captureMark(key)]))
    Object.assign(engine.data, { [name]: held[name] });
  Object.assign((engine.data.calculated ??= {}), calculated);
  if (since.includes('airflow')) engine.grills = grills;
  recalculate(engine);
}

/** Brings back saved readings that an instrument had replaced, once it is gone and has left them empty. */
function refillFrom({ data, noted, senders }: RecordsState, saved: SavedReadings): void {
  const { held, sent } = noted.get(data) ?? {};
  const readings = returnCircuits(jsonCopy(saved.data));
  for (const key of sent ?? []) {
    if (hasReading(data[key]) || senders.cooling.has(key) || !hasReading(readings[key])) continue;
    Object.assign(data, { [key]: readings[key] });
    sent!.delete(key);
    held!.add(key);
  }
}

/**
 * After a restart the technician goes on with the same half of the test: its pages find their groups as they were, with
 * the readings of a test that was saved unfinished.
 */
export function resumeTestHalf(engine: RecordsState, { index, done, cleared = [] }: HeldHalf): void {
  const { activeProject: projectKey = '' } = engine.globalVars;
  const project = engine.globalVars.projectOf() ?? {};
  const test = ofUnit(project, project.tests?.[index]);
  const saved = savedReadings(test);
  if (saved) goOnFrom(engine, saved, engine.data, test?.test_id);
  for (const key of cleared) Object.assign(engine.data, { [key]: undefined, [captureMark(key)]: undefined });
  if (cleared.includes('airflow')) engine.grills = grillsOf({ data: engine.data });
  engine.enteredHalf = { projectKey, index, test, data: engine.data, done: new Set(done) };
}

/**
 * Makes the engine ready for a page of a utility program's test before or after the work: an unfinished saved test goes
 * on from its readings, and a group that has not been measured starts empty. Each happens once, so that what has been
 * read or typed since stays. Gives the readings of a finished test, which are only to be shown.
 */
export function enterTestHalf(
  engine: RecordsState,
  section: string | null | undefined,
  group?: MeasurementGroup,
): Data | undefined {
  const { globalVars } = engine;
  const projectKey = globalVars.activeProject;
  const project = globalVars.projectOf();
  if (!section || !project || !projectKey || projectKey === STAGING || !globalVars.projectIsZUZ()) return undefined;

  const index = section.endsWith('test_out') ? 1 : 0;
  const half = TESTS[index];
  const test = ofUnit(project, project.tests?.[index]);
  const saved = savedReadings(test);
  if (saved && project[`ac_system_${half}_completed`])
    return returnCircuits(jsonCopy(saved.data), engine.circuit_number);

  const before = engine.enteredHalf;
  const goesOn =
    before?.projectKey === projectKey && before.index === index && before.test === test && before.data === engine.data;
  if (goesOn && saved) refillFrom(engine, saved);
  else if (saved) {
    if (halfInHand(engine) === half) goOnInHand(engine, saved, test?.test_id);
    else goOnFrom(engine, saved, NOTHING, test?.test_id);
  }
  const entered = goesOn ? before : ({ projectKey, index, test, data: engine.data, done: new Set<string>() } as const);
  engine.enteredHalf = entered;
  const once = (what: string): boolean => !entered.done.has(what) && Boolean(entered.done.add(what));

  if (saved) {
    if (group === 'performance' && saved.targets && once(group)) engine.targets = jsonCopy(saved.targets);
  } else if (group) {
    // A group that was complete when its page first opened is never emptied, even if some of it is gone later.
    const isFound = group !== 'performance' && !!project[`${half}_${group}_measurements_completed`];
    emptyGroup(engine, group, (what) => once(what) && !isFound);
  }
  return undefined;
}
