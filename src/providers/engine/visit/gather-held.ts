import type { Dialogs } from '../../dialogs/dialogs';
import { defaultEquipment, knownTonnage } from '../../global-vars/record-defaults';
import { isRecord, measuredMode, STAGING, type TestMode } from '../../global-vars/records';
import { blowerPowerFactor } from '../formulas/electrical-rules';
import { hasReading, type Loose } from '../formulas/presence';
import { ownSystem, readSince } from '../equipment/running-demo';
import { followsFromLegs } from '../pass/power';
import { initialData } from '../state/cooling-defaults';
import type { Data } from '../state/families';
import type { Forms, HeldReadings, Values } from '../state/held-readings';
import { clockedMeter } from '../state/clocked-meter';
import { captureMark } from '../state/keys';
import { noResults, type Sender } from '../state/live-readings';
import { submittedOf } from '../state/submitted-readings';
import { unsavedSubmitted } from '../state/taken-off';
import { TICKED, TYPED } from '../system/system-inputs';
import { returnCircuits } from '../pass/circuit';
import { initialTitle24 } from '../state/title24';
import { AIR_STREAMS, changedSince } from './fresh-readings';
import { NOT_OF_FURNACE } from '../saved-tests/furnace-readings';
import type { RecordsState } from '../saved-tests/records-state';
import { clearedSince } from '../saved-tests/test-half';

/* Gathers what a technician has typed, captured or tested, so that it can be stored, and asks before it is lost. */

/** The source label of a value that was worked out from two others. */
const CALCULATED = 'Calculated';

/** Instruments that send live readings, but also finished results, which count without "Capture": makers and models. */
const TESTERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach', 'dg-1000', 'iDVM550', 'iDVM-510'];

export const NOTHING: HeldReadings = { data: {}, source: {}, data_heating: {}, source_heating: {}, grills: [] };

const isAnswer = (value: unknown): boolean =>
  value === true || (typeof value === 'string' ? value.trim() !== '' : hasReading(value as Loose));

/** Readings with their capture marks, and the labels that say where they come from. */
type Labelled = [data: Values, source: Values];

/** The readings that count as typed, captured or finished, and don't just follow an instrument. */
function heldOf(data: Values, source: Values, senders: ReadonlyMap<string, Sender>, keys: readonly string[]): Labelled {
  const isResult = (key: string): boolean => {
    const { label, isResult: isKept, outlasts, saved } = senders.get(key) ?? {};
    if (label === source[key] && outlasts && !saved) return true;
    const isLive = label === source[key] && (!isKept || !!saved);
    return TESTERS.includes(source[key]) && !isLive && Number.isFinite(Number(data[key]));
  };
  const held = keys.filter((key) => {
    const label = source[key];
    return isAnswer(data[key]) && (!label || label === CALCULATED || data[captureMark(key)] || isResult(key));
  });
  const marks = held.map(captureMark).filter((mark) => data[mark]);
  const pick = (values: Values, names: string[]) => Object.fromEntries(names.map((name) => [name, values[name]]));
  return [
    pick(data, [...held, ...marks]),
    pick(
      source,
      held.filter((key) => source[key]),
    ),
  ];
}

function coolingKeys(engine: RecordsState): string[] {
  const { data } = engine;
  const initial: Data = initialData();
  const air = AIR_STREAMS.map((stream) => {
    const humidity = `relative_humidity_${stream}` as const;
    return data.calculated?.[humidity] ? (`temperature_${stream}_wet_bulb` as const) : humidity;
  });
  const readings = [...TYPED, ...air].filter(
    (key) =>
      data[key] !== initial[key] &&
      (data[captureMark(key)] || !followsFromLegs(engine, key)) &&
      // This power factor comes with the choice of the motor.
      !(key === 'power_factor_ahu' && data[key] === blowerPowerFactor(engine.blower_motor_type)) &&
      // Without any measured grill, their sum is 0.
      !(key === 'airflow' && Number(data.airflow) === 0),
  );
  return [...readings, ...TICKED];
}

function furnaceKeys({ data_heating: data, source_heating: source }: RecordsState): string[] {
  const [readings, labels]: Values[] = [data, source];
  /** The temperature rise is live while a probe supplies one of its two temperatures, unless it is captured. */
  const isLive = (key: string): boolean =>
    key.startsWith('temperature_rise') &&
    !readings[`${key}_captured`] &&
    Boolean(labels[key.replace('rise', 'supply')] || labels[key.replace('rise', 'return')]);
  return Object.keys(data).filter((key) => !NOT_OF_FURNACE.test(key) && !isLive(key));
}

const hasKeys = (record: object): boolean => Object.keys(record).length > 0;

/** What was typed on the forms of two programs. Projects of these programs keep such answers in their own records. */
function formsOf({ energystar, filledDate, globalVars, title24 }: RecordsState): Forms | undefined {
  if (globalVars.projectIsT24() || globalVars.projectOf()?.specialProjectType === 'Energy Star') return undefined;
  const typed = (now: object, before?: object) =>
    Object.fromEntries(Object.entries(changedSince(now, before)).filter(([, value]) => value !== filledDate));
  const forms = {
    title24: typed(title24.project_information, initialTitle24().project_information),
    energystar: typed(energystar.project_information),
  };
  return Object.values(forms).some(hasKeys) ? forms : undefined;
}

/** Joins readings from before a demo with those since. The newer ones count, with their marks and labels. */
function joinReadings([data, source]: Labelled, [before, ofBefore]: Labelled): Labelled {
  const left = (values: Values): Values =>
    Object.fromEntries(Object.entries(values).filter(([key]) => !(key.replace(/_captured$/, '') in data)));
  return [
    { ...left(before), ...data },
    { ...left(ofBefore), ...source },
  ];
}

/**
 * A furnace's readings, with the instruments that send them. In place of a live reading, the one counts that the
 * technician has submitted.
 */
function furnaceOf(engine: RecordsState): [...Labelled, ReadonlyMap<string, Sender>] {
  const { analyzing, data_heating, senders, source_heating, submitted: kept } = engine;
  const [data, source]: Labelled = [{ ...data_heating }, { ...source_heating }];
  // The analyzer's probe may be on its way out of the flue.
  for (const [key, [value, label]] of analyzing?.flue ?? []) [data[key], source[key]] = [value, label];
  if (!kept) return [data, source, senders.heating];
  const sent = new Map<string, Sender>(senders.heating);
  for (const [key, { label }] of senders.heating) {
    const isSent = source[key] ? source[key] === label : !isAnswer(data[key]);
    const submitted = isSent && !data[captureMark(key)] ? submittedOf(engine, key) : undefined;
    if (!submitted) continue;
    [data[key], source[key]] = [submitted.value, submitted.label];
    sent.delete(key);
  }
  return [data, source, sent];
}

/** The circuit and the furnace's stage on the screen, where the next reading will be typed. */
export const placeOnScreen = (engine: RecordsState): Pick<HeldReadings, 'circuit' | 'stage'> => ({
  circuit: engine.circuit_number,
  stage: engine.active_heating_stage_or_cell,
});

/**
 * What the technician has typed, captured or tested; undefined if there is nothing. During a demo these are the
 * readings from before it and those since, but not the demo's own.
 */
export function heldReadings(engine: RecordsState): HeldReadings | undefined {
  const { demo, demoReadings, enteredHalf, grills, senders } = engine;
  const before = demo?.held ?? NOTHING;
  const since = demo ? readSince(engine) : NOTHING;
  const [cooling, ofCooling] = demoReadings.has(engine.data)
    ? joinReadings(heldOf(since.data, since.source, senders.cooling, coolingKeys(engine)), [before.data, before.source])
    : heldOf(engine.data, engine.source, senders.cooling, coolingKeys(engine));
  const [furnace, ofFurnace] = demoReadings.has(engine.data_heating)
    ? joinReadings(heldOf(since.data_heating, since.source_heating, senders.heating, furnaceKeys(engine)), [
        before.data_heating,
        before.source_heating,
      ])
    : heldOf(...furnaceOf(engine), furnaceKeys(engine));
  const clocking = engine.gas_clock_started;
  const forms = formsOf(engine);
  const isQuickTest = engine.globalVars.activeProject === STAGING;
  const own = ownSystem(engine);
  const submitted = unsavedSubmitted(engine);
  const isSizeChosen = Boolean(knownTonnage(own.tonnage_nominal));
  const isSetUp = isQuickTest && (isSizeChosen || hasKeys(changedSince(own, defaultEquipment())));
  // To be called even if nothing is held: it notes which readings instruments have taken over.
  const clearedNow = enteredHalf ? clearedSince(engine, cooling) : [];
  const { done = [], cleared = clearedNow } = (demoReadings.has(engine.data) && before.half) || {};
  if (!hasKeys({ ...cooling, ...furnace }) && !cleared.length && !clocking && !forms && !isSetUp && !submitted)
    return undefined;
  return {
    data: cooling,
    source: ofCooling,
    data_heating: furnace,
    source_heating: ofFurnace,
    grills: 'airflow' in cooling ? grills : [],
    calculated: { ...((demoReadings.has(engine.data) && before.calculated) || engine.data.calculated) },
    ...('gas_input' in furnace && {
      clocked: (demoReadings.has(engine.data_heating) && before.clocked) || clockedMeter(engine),
    }),
    ...(clocking && { clocking }),
    ...(forms && { forms }),
    ...(isSetUp && { isSetUp }),
    ...(submitted && { submitted }),
    ...(enteredHalf && { half: { index: enteredHalf.index, done: [...done, ...enteredHalf.done], cleared } }),
    ...placeOnScreen(engine),
  };
}

/** Whether saved tests of the active project hold these readings. `since`, ms: only tests from then on count. */
export function areSaved({ globalVars }: RecordsState, held: HeldReadings, since = 0): boolean {
  const project = globalVars.projectOf();
  const tests = (project?.tests ?? []).filter(({ timestamp_created: time }) => !(Number(time) < since));
  const saved = [...tests, project?.return_duct_leakage_test].map((test) =>
    isRecord(test) && isRecord(test['testInfo']) && isRecord(test['testInfo']['data'])
      ? returnCircuits({ ...test['testInfo']['data'] })
      : {},
  );
  const isSaved = (readings: Values): boolean => {
    const values = Object.entries(readings).filter(([key]) => !key.endsWith('_captured'));
    return (
      !values.length ||
      saved.some((data: Values) => values.every(([key, value]) => String(data[key]) === String(value)))
    );
  };
  return isSaved(held.data) && isSaved(held.data_heating);
}

/**
 * A view of the engine with the readings of another test, which no instrument sends. What is replaced here leaves the
 * real engine as it is.
 */
export const withOther = (engine: RecordsState, readings: object = {}): RecordsState =>
  Object.assign(Object.create(engine) as RecordsState, readings, {
    demo: undefined,
    senders: { cooling: new Map(), heating: new Map() },
    results: noResults(),
  });

/** Which of the project's tests the gauges show, and the readings that wait for its other tests. */
export interface WaitingReadings {
  inHand: string;
  others: Record<string, HeldReadings>;
}

export function waitingReadings(engine: RecordsState): WaitingReadings | undefined {
  const { globalVars, inHand } = engine;
  if (!inHand || inHand.projectKey !== globalVars.activeProject) return undefined;
  const others = [...inHand.aside].flatMap(([test, readings]) => {
    const held = test === inHand.test ? undefined : heldReadings(withOther(engine, readings));
    return held ? [[test, held] as const] : [];
  });
  return { inHand: inHand.test, others: Object.fromEntries(others) };
}

const allHeld = (engine: RecordsState): HeldReadings[] =>
  [heldReadings(engine), ...Object.values(waitingReadings(engine)?.others ?? {})].filter((held) => !!held);

/**
 * Whether the technician has typed or captured something that no test of the project holds. `since`: see `areSaved`.
 */
export const hasUnsavedReadings = (engine: RecordsState, since?: number): boolean =>
  allHeld(engine).some((held) => !areSaved(engine, held, since));

/** Whether unsaved readings would be lost with the project or its unit. A furnace's submitted readings are safe. */
export function losesWithUnit(engine: RecordsState): boolean {
  const { globalVars } = engine;
  const { gas_furnace_system_test_in_data: before, gas_furnace_system_test_out_data: after } =
    (globalVars.activeProject !== STAGING && globalVars.projectOf()) || {};
  const isSubmitted = ([key, value]: [string, unknown]): boolean =>
    [before, after].some((readings) => readings && String(readings[key]) === String(value));
  return allHeld(engine).some((held) => {
    const data_heating = Object.fromEntries(Object.entries(held.data_heating).filter((one) => !isSubmitted(one)));
    return !areSaved(engine, { ...held, data_heating });
  });
}

/** To be followed by when they are lost. */
export const UNSAVED = 'The readings that you have typed or captured are in no saved test yet.';

/**
 * What to say of unsaved readings before the project is left; undefined if there are none. A furnace's submitted readings
 * are there again when the technician comes back.
 */
export function unsavedReadings(engine: RecordsState): string | undefined {
  if (!hasUnsavedReadings(engine)) return undefined;
  return losesWithUnit(engine) ? `${UNSAVED} They are lost when you leave this project.` : UNSAVED;
}

/** Asks before a project with unsaved readings is left because another one becomes active. True if it may. */
export async function confirmLosingReadings(engine: RecordsState, dialogs: Dialogs): Promise<boolean> {
  const unsaved = unsavedReadings(engine);
  return !unsaved || (await dialogs.ask('Change Project?', unsaved, ['Cancel', 'Continue'])) === 'Continue';
}

/**
 * Asks before unsaved readings are lost because another test mode is chosen. True if it may be. Readings from before a
 * demo come back with their mode, and those of the project's other tests keep waiting.
 */
export async function mayChangeMode(engine: RecordsState, mode: TestMode, dialogs: Dialogs): Promise<boolean> {
  const comesBack = [measuredMode(engine.mode), engine.demo?.mode].includes(mode);
  const inHand = Object.assign(Object.create(engine) as RecordsState, { inHand: undefined });
  if (comesBack || !losesWithUnit(inHand)) return true;
  const text = `${UNSAVED} They are lost in another test mode.`;
  return (await dialogs.ask('Change Test Mode?', text, ['Cancel', 'Continue'])) === 'Continue';
}
