import type { Dialogs } from '../../dialogs/dialogs';
import { defaultEquipment } from '../../global-vars/record-defaults';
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
import { TICKED, TYPED } from '../system/system-inputs';
import { returnCircuits } from '../pass/circuit';
import { initialTitle24 } from '../state/title24';
import { AIR_STREAMS, changedSince } from './fresh-readings';
import { NOT_OF_FURNACE } from '../saved-tests/furnace-readings';
import type { RecordsState } from '../saved-tests/records-state';
import { clearedSince } from '../saved-tests/test-half';

/* What a technician has typed, captured or tested. */

/** The source label of a value that a page has derived from two typed ones. */
const CALCULATED = 'Calculated';

/** From these come results of a test that has ended, which nobody needs to capture, beside live readings. */
const TESTERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach', 'dg-1000', 'iDVM550', 'iDVM-510'];

export const NOTHING: HeldReadings = { data: {}, source: {}, data_heating: {}, source_heating: {}, grills: [] };

const isAnswer = (value: unknown): boolean =>
  value === true || (typeof value === 'string' ? value.trim() !== '' : hasReading(value as Loose));

/** Readings with their marks, and the labels of what has supplied them. */
type Labelled = [data: Values, source: Values];

/** Those that no instrument supplies at the moment, with their marks and labels. */
function heldOf(data: Values, source: Values, senders: ReadonlyMap<string, Sender>, keys: readonly string[]): Labelled {
  const isResult = (key: string): boolean => {
    const { label, isResult: isKept, outlasts, isSaved } = senders.get(key) ?? {};
    if (label === source[key] && outlasts && !isSaved) return true;
    const isLive = label === source[key] && !isKept;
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
      // It comes with the choice of the motor.
      !(key === 'power_factor_ahu' && data[key] === blowerPowerFactor(engine.blower_motor_type)) &&
      // The sum of grills that nobody has measured.
      !(key === 'airflow' && Number(data.airflow) === 0),
  );
  return [...readings, ...TICKED];
}

function furnaceKeys({ data_heating: data, source_heating: source }: RecordsState): string[] {
  const [readings, labels]: Values[] = [data, source];
  /** While a probe supplies one of the temperatures, the rise follows them, unless it is captured. */
  const isLive = (key: string): boolean =>
    key.startsWith('temperature_rise') &&
    !readings[`${key}_captured`] &&
    Boolean(labels[key.replace('rise', 'supply')] || labels[key.replace('rise', 'return')]);
  return Object.keys(data).filter((key) => !NOT_OF_FURNACE.test(key) && !isLive(key));
}

const hasKeys = (record: object): boolean => Object.keys(record).length > 0;

/** A project of these programs keeps its answers in its own records. */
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

/** What has been read since takes the place of what was held before, with its marks and labels. */
function newest([data, source]: Labelled, [before, ofBefore]: Labelled): Labelled {
  const left = (values: Values): Values =>
    Object.fromEntries(Object.entries(values).filter(([key]) => !(key.replace(/_captured$/, '') in data)));
  return [
    { ...left(before), ...data },
    { ...left(ofBefore), ...source },
  ];
}

/** A furnace's readings. Of those that an instrument sends, what the technician has submitted counts. */
function furnaceOf(engine: RecordsState): [...Labelled, ReadonlyMap<string, Sender>] {
  const { data_heating, senders, source_heating, submitted: kept } = engine;
  if (!kept) return [data_heating, source_heating, senders.heating];
  const [data, source]: Labelled = [{ ...data_heating }, { ...source_heating }];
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

/** Where the next reading is typed, also when there is none yet. */
export const placeOnScreen = (engine: RecordsState): Pick<HeldReadings, 'circuit' | 'stage'> => ({
  circuit: engine.circuit_number,
  stage: engine.active_heating_stage_or_cell,
});

/** A demo's readings are nobody's: while it shows, what was held before it counts, and what has been read since. */
export function heldReadings(engine: RecordsState): HeldReadings | undefined {
  const { demo, demoReadings, enteredHalf, grills, senders } = engine;
  const before = demo?.held ?? NOTHING;
  const since = demo ? readSince(engine) : NOTHING;
  const [cooling, ofCooling] = demoReadings.has(engine.data)
    ? newest(heldOf(since.data, since.source, senders.cooling, coolingKeys(engine)), [before.data, before.source])
    : heldOf(engine.data, engine.source, senders.cooling, coolingKeys(engine));
  const [furnace, ofFurnace] = demoReadings.has(engine.data_heating)
    ? newest(heldOf(since.data_heating, since.source_heating, senders.heating, furnaceKeys(engine)), [
        before.data_heating,
        before.source_heating,
      ])
    : heldOf(...furnaceOf(engine), furnaceKeys(engine));
  const clocking = engine.gas_clock_started;
  const forms = formsOf(engine);
  const isQuickTest = engine.globalVars.activeProject === STAGING;
  const isSetUp = isQuickTest && hasKeys(changedSince(ownSystem(engine), defaultEquipment()));
  // Also while instruments send all readings: it notes what they take with them.
  const clearedNow = enteredHalf ? clearedSince(engine, cooling) : [];
  const { done = [], cleared = clearedNow } = (demoReadings.has(engine.data) && before.half) || {};
  if (!hasKeys({ ...cooling, ...furnace }) && !cleared.length && !clocking && !forms && !isSetUp) return undefined;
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
    ...(enteredHalf && { half: { index: enteredHalf.index, done: [...done, ...enteredHalf.done], cleared } }),
    ...placeOnScreen(engine),
  };
}

/** The tests of the active project hold them, or those that were taken since then, ms. */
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
 * The engine with the readings of another test, which no instrument sends. What is replaced here stays out of the one in
 * hand.
 */
export const withOther = (engine: RecordsState, readings: object = {}): RecordsState =>
  Object.assign(Object.create(engine) as RecordsState, readings, {
    demo: undefined,
    senders: { cooling: new Map(), heating: new Map() },
    results: noResults(),
  });

/** Which of the project's tests is in hand, and what has been read for the others. */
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

/** The technician has typed or captured something that no test of the project holds. */
export const hasUnsavedReadings = (engine: RecordsState, since?: number): boolean =>
  allHeld(engine).some((held) => !areSaved(engine, held, since));

/** The same of what is lost with the unit. What was submitted of a furnace stays with it. */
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

/** Told to whoever leaves a project with them. */
export const UNSAVED_READINGS =
  'The readings that you have typed or captured are in no saved test yet. They are lost when you leave this project.';

/** Another project is to become active: asks before that costs such readings. */
export async function mayLoseReadings(engine: RecordsState, dialogs: Dialogs): Promise<boolean> {
  if (!hasUnsavedReadings(engine)) return true;
  return (await dialogs.ask('Change Project?', UNSAVED_READINGS, ['Cancel', 'Continue'])) === 'Continue';
}

/**
 * Another test mode is to be chosen, which begins without readings: asks before that costs any. What has made room for a
 * demo comes back with its mode, and what has stepped aside for the project's other test stays there.
 */
export async function mayChangeMode(engine: RecordsState, mode: TestMode, dialogs: Dialogs): Promise<boolean> {
  const comesBack = [measuredMode(engine.mode), engine.demo?.mode].includes(mode);
  const inHand = Object.assign(Object.create(engine) as RecordsState, { inHand: undefined });
  if (comesBack || !losesWithUnit(inHand)) return true;
  const text =
    'The readings that you have typed or captured are in no saved test yet. They are lost in another test mode.';
  return (await dialogs.ask('Change Test Mode?', text, ['Cancel', 'Continue'])) === 'Continue';
}
