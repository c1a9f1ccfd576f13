import { hasTwoTests } from '../../global-vars/project-types';
import { STAGING } from '../../global-vars/records';
import { readingOf, type Amount } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import type { HeatingKey } from './heating-keys';
import type { HeldSubmitted, InstrumentsOff, SubmittedCooling, Values } from './held-readings';
import { captureMark, type DataKey, type Reading, type StabilityQuantity } from './keys';
import { stopSending, type ReadingSide, type Sender } from './live-readings';
import { isHoseOff, withoutDifference } from './running-signs';
import { submittedHere, submittedOf } from './submitted-readings';

/*
 * What counts of a reading that the technician has submitted while an instrument supplied it:
 *
 *     the instrument                 until the test is saved    after that
 *     measures a running system      what it reads              what it reads
 *     has been taken off             what was submitted         what it reads, unless it was off already
 *     is silent                      what was submitted         nothing, unless it was silent already
 *
 * What was submitted stays for another test, of which some typed reading is corrected, but not for the next system: for
 * 20 minutes, and only until the instrument is heard again, back on a system or somewhere else. In the quick tests
 * nobody tells when another system begins: there it stays for an hour at most, and gauges that are put on again may be on
 * another system. A furnace's gauges show what its instruments read until the test is saved.
 *
 * Newer readings take the place of what was submitted when the guided charge ends, and as soon as they are steady after
 * a pressure has changed or the instruments were put on again, since the system may have been adjusted.
 */

/** Which readings each page submits, and whose steadiness is asked of that moment. */
const GROUPS = {
  indoor: {
    keys: /_(entering|leaving)|^pressure_static/,
    steady: ['temperature_split', 'temperature_leaving_dry_bulb'],
  },
  outdoor: {
    keys: /^pressure_(condenser|evaporator)|_line|^temperature_outdoor/,
    steady: ['temperature_liquid_line', 'superheat'],
  },
  electrical: { keys: /^(power|voltage|amperage)_/, steady: [] },
} satisfies Record<string, { keys: RegExp; steady: StabilityQuantity[] }>;
export type SubmittedGroup = keyof typeof GROUPS;
const groupOf = (key: string) => Object.values(GROUPS).find(({ keys }) => keys.test(key));

type Engine = Pick<EngineState, 'data' | 'data_heating' | 'furnaceOff' | 'submitted' | 'submittedCooling'>;

const coolingOff = ({ data, submittedCooling: kept }: Engine): SubmittedCooling =>
  kept?.of === data ? kept : { of: data, data: {}, source: {}, stable: {}, off: new Map() };

const furnaceOff = ({ data_heating: of, furnaceOff: own }: Engine): InstrumentsOff =>
  own?.of === of ? own : { of, off: new Map() };

/** Notes what an instrument reads, and tells whether it has been taken off. Then its reading doesn't count. */
export function isTakenOff(engine: Engine, side: ReadingSide, key: string, value: Reading): boolean {
  const own = (side === 'cooling' ? coolingOff(engine) : furnaceOff(engine)).off.get(key);
  if (own) own.now = value;
  return !!own;
}

/** The gas pressure that counts for a step of the valve's adjustment: once the hose is off, the one submitted for it. */
export function pressureOfStep(engine: Engine, step: HeatingKey, value: Reading): Reading {
  const submitted = submittedOf(engine, step)?.value as Reading;
  return isHoseOff(readingOf(submitted), readingOf(value)) ? submitted : value;
}

/** Whether an instrument supplies what the gauge shows. */
const isLive = ({ senders }: EngineState, { off }: InstrumentsOff, key: string): boolean =>
  !off.has(key) && senders.cooling.has(key as DataKey);

/** ms for which the quick tests wait for the test of what was submitted. Then it may be another customer's. */
const JOB = 60 * 60_000;

/** Notes what instruments supply of a group that the technician submits. */
export function submitCooling(engine: EngineState, group: SubmittedGroup): void {
  const { canRunStability, collaborators, data, globalVars, senders, source, stable } = engine;
  if (engine.demoReadings.has(data)) return;
  const kept = (engine.submittedCooling = coolingOff(engine));
  const { keys, steady } = GROUPS[group];
  for (const [key, { label }] of senders.cooling) {
    if (!keys.test(key) || source[key] !== label || data[captureMark(key)]) continue;
    kept.data[key] = data[key];
    kept.source[key] = label;
  }
  // Without all of the readings that tell it, nobody knows.
  for (const quantity of steady) kept.stable[quantity] = !canRunStability || stable[quantity];
  kept.until = globalVars.activeProject === STAGING ? collaborators.clock.now() + JOB : undefined;
  kept.isAdjusted = kept.read = undefined;
}

/** Whether a saved test holds what counts in place of an instrument. */
const isInTest = ({ off }: InstrumentsOff, key: string): boolean => 'saved' in (off.get(key) ?? {});

/** What was submitted of a cooling test that is still to be saved, if instruments had supplied anything. */
export function unsavedSubmitted({ data: of, submittedCooling: kept }: EngineState): HeldSubmitted | undefined {
  if (kept?.of !== of) return undefined;
  const { data, source, stable, until } = kept;
  const isUnsaved = Object.keys(data).some((key) => !isInTest(kept, key));
  return isUnsaved ? { data, source, stable, ...(until && { until }) } : undefined;
}

/** Goes on with what was submitted before the app's restart. What counted in place of instruments is on the gauges. */
export function returnSubmitted(engine: EngineState, kept: HeldSubmitted): void {
  const data: Values = engine.data;
  const shown = Object.keys(kept.data).filter((key) => data[key] === kept.data[key]);
  engine.submittedCooling = { ...kept, of: engine.data, off: new Map(shown.map((key) => [key, {}])) };
}

/** Whether a test from before the work is still to be saved, which what is read during the work must not change. */
function isBeforeWork({ globalVars }: EngineState): boolean {
  const project = globalVars.projectOf() ?? {};
  return hasTwoTests(project) && !project.tests?.length;
}

/** Lets what instruments read now count in place of what was submitted: the system has been charged since. */
export function renewSubmitted(engine: EngineState): void {
  const { submittedCooling: kept } = engine;
  const data: Values = engine.data;
  if (kept?.of !== data || isBeforeWork(engine)) return;
  for (const key of Object.keys(kept.data)) if (isLive(engine, kept, key)) kept.data[key] = data[key];
}

/** A test has been saved. Only what counts in place of instruments at the moment stays for another one, until then, ms. */
export function expireSubmitted(engine: EngineState, side: ReadingSide, until: number): void {
  const { submittedCooling: kept } = engine;
  const own = side === 'cooling' ? kept : (engine.furnaceOff = furnaceOff(engine));
  if (!own) return;
  own.until = until;
  for (const one of own.off.values()) one.saved = one.now;
  if (side === 'cooling') for (const key of Object.keys(kept!.data)) if (!own.off.has(key)) delete kept!.data[key];
}

/** The quick tests' next customer, or a project that follows them, has nothing of what was submitted. */
export function dropSubmitted(engine: EngineState): void {
  for (const side of ['cooling', 'heating'] as const) expireSubmitted(engine, side, 0);
}

/** The instruments that were taken off don't tell any more whether the system is steady. */
export function keepSteadiness(engine: EngineState): void {
  const { off, stable } = coolingOff(engine);
  for (const { steady } of Object.values(GROUPS))
    if ([...off.keys()].some((key) => steady.some((quantity) => key.startsWith(quantity))))
      for (const quantity of steady) engine.stable[quantity] = stable[quantity] ?? engine.stable[quantity];
}

type Found = ReturnType<typeof withoutDifference>;

/** Readings that show no difference any more, though one was submitted. */
function idleKeys(
  engine: EngineState,
  side: ReadingSide,
  own: InstrumentsOff,
  submitted: (key: string) => Amount,
): Found {
  const { off, idle: before } = own;
  const data: Values = side === 'cooling' ? engine.data : engine.data_heating;
  const senders: ReadonlyMap<string, unknown> = engine.senders[side];
  const now = (key: string): Amount => readingOf((senders.has(key) ? data[key] : off.get(key)?.now) as Reading);
  const wasOff = (key: string): boolean => off.has(key) || !!before?.has(key);
  const found = withoutDifference(side, { submitted, now, wasOff });
  own.idle = new Set([...found.idle].filter((key) => now(key) !== undefined));
  return found;
}

/** °F by which the air changes at most around probes that lie somewhere. */
const SAME_PLACE = 10;

/**
 * Whether instruments that were off when a test was saved may measure another system, which needn't run: one of them was
 * silent then, or at another place. Before that, they are only on their way to the van.
 */
const isElsewhere = (own: InstrumentsOff): boolean =>
  [...own.off].some(([key, { now, saved }]) => {
    if (!isInTest(own, key) || !hasReading(now as Reading)) return false;
    const hasMoved = key.startsWith('temperature') && Math.abs(Number(now) - Number(saved)) > SAME_PLACE;
    return hasMoved || !hasReading(saved as Reading);
  });

/**
 * How long a steady reading stays the same, ms, and the most by which it changes meanwhile, as a part of it. `adjusted`:
 * from which change of a pressure on somebody has charged the system.
 */
const STEADY = { time: 20_000, change: 0.01, adjusted: 0.05 };

/** A compressor raises the pressure at least so many times. Once it is switched off, the gauges meet. */
const COMPRESSION = 1.5;

const hasChanged = (from: unknown, to: unknown, part: number): boolean =>
  !(Math.abs(Number(to) - Number(from)) <= Math.abs(Number(from)) * part);

/** Once the system may be adjusted, what its instruments read steadily takes the place of what was submitted. */
function followAdjusted(engine: EngineState, kept: SubmittedCooling, { idle, stopped }: Found): void {
  const { data, read: before = { time: 0, data: {} } } = kept;
  const gauges: Values = engine.data;
  const now = engine.collaborators.clock.now();
  if (now - before.time < STEADY.time || isBeforeWork(engine)) return;
  // A system half of whose instruments are off tells nothing, and neither does one that stands still.
  const resting = [...idle, ...stopped].map(groupOf);
  const running = Object.keys(data).filter((key) => !resting.includes(groupOf(key)) && isLive(engine, kept, key));
  const heads = running.filter((key) => key.startsWith('pressure_condenser'));
  if (heads.some((key) => Number(gauges[key]) < COMPRESSION * Number(gauges[key.replace('condenser', 'evaporator')])))
    return;
  const steady = running.filter((key) => !hasChanged(before.data[key], gauges[key], STEADY.change));
  const isCharged = (key: string): boolean =>
    /^pressure_(condenser|evaporator)/.test(key) && hasChanged(data[key], gauges[key], STEADY.adjusted);
  kept.isAdjusted ||= steady.some(isCharged);
  if (kept.isAdjusted) for (const key of steady) data[key] = before.data[key];
  kept.read = { time: now, data: Object.fromEntries(running.map((key) => [key, gauges[key]])) };
}

/** Whether the technician has cleared, typed or captured a reading since it was submitted. */
function isReplaced({ data, source }: EngineState, kept: SubmittedCooling, key: DataKey): boolean {
  if (!kept.off.has(key)) return !!data[captureMark(key)];
  return !hasReading(data[key]) || (!source[key] && data[key] !== kept.data[key]);
}

/** Puts what was submitted on the gauge, in a project as if it had been captured. */
function showSubmitted(engine: EngineState, kept: SubmittedCooling, key: DataKey): void {
  const [gauges, labels]: Values[] = [engine.data, engine.source];
  const sender = engine.senders.cooling.get(key);
  kept.off.set(key, { now: sender && gauges[key] });
  if (sender) stopSending(engine, 'cooling', key, sender.label);
  [gauges[key], labels[key]] = [kept.data[key], kept.source[key]];
  gauges[captureMark(key)] = kept.until ? null : engine.collaborators.clock.now();
}

/** Shows what was submitted of a cooling test wherever it counts. True if readings have changed. */
function followCooling(engine: EngineState): boolean {
  const { collaborators, data, senders, source, submittedCooling: kept } = engine;
  if (kept?.of !== data) return false;
  const { idle: before, off, until } = kept;
  const found = idleKeys(engine, 'cooling', kept, (key) => readingOf(kept.data[key] as Reading));
  // A temperature that is still drifting may seem to be back.
  const isBack = (key: string): boolean => /^(pressure|power)_/.test(key) && !!before?.has(key) && !found.idle.has(key);
  const hasReturned = Object.keys(kept.data).some(isBack);
  if (hasReturned) kept.isAdjusted = true;
  followAdjusted(engine, kept, found);
  // Then all that instruments read is live again, and nothing comes back.
  const isOther = isElsewhere(kept) || (until !== undefined && hasReturned);
  const isOver = collaborators.clock.now() > (until ?? Infinity);
  const counts = (key: DataKey): boolean => {
    const isHeard = senders.cooling.has(key) || hasReading(off.get(key)?.now as Reading);
    return !isOver && (!isHeard || (found.idle.has(key) && !isOther));
  };
  let isChanged = false;
  for (const key of Object.keys(kept.data) as DataKey[]) {
    const isShown = off.has(key);
    const isSaved = isInTest(kept, key);
    const isGone = isReplaced(engine, kept, key);
    if (!isGone && isShown !== counts(key)) {
      isChanged = true;
      if (isShown) {
        off.delete(key);
        data[captureMark(key)] = source[key] = null;
        if (isOver) data[key] = null;
      } else showSubmitted(engine, kept, key);
    }
    if (isGone && off.delete(key)) isChanged = true;
    if (isGone || ((isOther || isSaved) && !off.has(key))) delete kept.data[key];
  }
  if (isOver) engine.submittedCooling = undefined;
  return isChanged;
}

/**
 * A furnace's submitted readings come back by themselves when an instrument stops. One that was taken off stops when the
 * test is saved.
 */
function followFurnace(engine: EngineState, isSaving: boolean): boolean {
  const { collaborators, data_heating, source_heating } = engine;
  const senders: ReadonlyMap<string, Sender> = engine.senders.heating;
  const own = (engine.furnaceOff = furnaceOff(engine));
  const { off, until = Infinity } = own;
  const [gauges, labels]: Values[] = [data_heating, source_heating];
  const kept = submittedHere(engine);
  const submitted = (key: string): unknown =>
    off.has(key) ? gauges[key] : kept?.source[key] && submittedOf(engine, key, true)?.value;
  const { idle } = idleKeys(engine, 'heating', own, (key) => readingOf(submitted(key) as Reading));
  const isOver = collaborators.clock.now() > until || isElsewhere(own);
  for (const key of off.keys())
    if (isOver || !idle.has(key)) {
      off.delete(key);
      labels[key] = null;
    }
  const taken = isSaving ? [...senders].filter(([key]) => idle.has(key) && !off.has(key)) : [];
  for (const [key, { label }] of taken) {
    off.set(key, { now: gauges[key] });
    stopSending(engine, 'heating', key, label);
  }
  return taken.length > 0;
}

/**
 * Lets what was submitted count in place of instruments that were taken off. Called each second, and before a test is
 * saved. Tells on which side readings have changed.
 */
export const followTakenOff = (engine: EngineState, isSaving = false): Record<ReadingSide, boolean> => ({
  cooling: followCooling(engine),
  heating: followFurnace(engine, isSaving),
});
