import { isPartnerType, isZuzType } from '../../global-vars/project-types';
import { DRIVE } from '../../global-vars/quick-tests/quick-tests';
import { STAGING } from '../../global-vars/records';
import { readingOf, type Amount } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import type { HeatingKey } from './heating-keys';
import type { HeldSubmitted, InstrumentsOff, SubmittedCooling, Values } from './held-readings';
import { captureMark, type DataKey, type Reading, type StabilityQuantity } from './keys';
import { freeUnsent, stopSending, type ReadingSide, type Sender } from './live-readings';
import { isHoseOff, withoutDifference } from './running-signs';
import { submittedHere, submittedOf } from './submitted-readings';

/*
 * What counts of a reading that the technician has submitted while an instrument supplied it:
 *
 *     the instrument                 until the test is saved    for 20 minutes after it
 *     measures a running system      what it reads              what it reads
 *     has been taken off             what was submitted         what it reads; in another test, what was submitted
 *     is silent                      what was submitted         nothing, unless it was off when the test was saved
 *
 * In the quick tests nobody tells when another system begins, so that the last column counts from "Submit" on. It also
 * counts for readings that were captured until their test was saved. A furnace's gauges show what its instruments read
 * until the test is saved, and then what was submitted, for as long as the instruments are off.
 *
 * Newer readings take the place of what was submitted: at once when a test is saved with them or the guided charge ends,
 * and as soon as they are steady after a saved test or after the instruments were put on again, since the system may
 * have been adjusted.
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

const furnaceOff = (engine: Engine): InstrumentsOff =>
  engine.furnaceOff?.of === engine.data_heating
    ? engine.furnaceOff
    : { of: engine.data_heating, off: new Map(), data: {} };

/** Notes what an instrument reads, and tells whether it has been taken off. Then its reading doesn't count. */
export function isTakenOff(engine: Engine, side: ReadingSide, key: string, value: Reading): boolean {
  const { off } = side === 'cooling' ? coolingOff(engine) : furnaceOff(engine);
  if (!off.has(key)) return false;
  off.set(key, value);
  return true;
}

/** The gas pressure that counts for a step of the valve's adjustment: once the hose is off, the one submitted for it. */
export function pressureOfStep(engine: Engine, step: HeatingKey, value: Reading): Reading {
  const submitted = submittedOf(engine, step)?.value as Reading;
  return isHoseOff(readingOf(submitted), readingOf(value)) ? submitted : value;
}

/** Whether an instrument supplies what the gauge shows. */
const isLive = ({ senders }: EngineState, { off }: InstrumentsOff, key: string): boolean =>
  !off.has(key) && senders.cooling.has(key as DataKey);

/**
 * Notes what instruments supply of a group that the technician submits. Those that are silent have left nothing for it
 * if a test has been saved since they were submitted.
 */
export function submitCooling(engine: EngineState, group: SubmittedGroup): void {
  const { canRunStability, collaborators, data, globalVars, senders, source, stable } = engine;
  if (engine.demoReadings.has(data)) return;
  const kept = (engine.submittedCooling = coolingOff(engine));
  if (kept.until) forget(kept, (key) => !senders.cooling.has(key as DataKey));
  const { keys, steady } = GROUPS[group];
  for (const [key, { label }] of senders.cooling) {
    if (!keys.test(key) || source[key] !== label || data[captureMark(key)]) continue;
    kept.data[key] = data[key];
    kept.source[key] = label;
  }
  // Without all of the readings that tell it, nobody knows.
  for (const quantity of steady) kept.stable[quantity] = !canRunStability || stable[quantity];
  kept.until = globalVars.activeProject === STAGING ? collaborators.clock.now() + DRIVE : undefined;
  kept.adjusted = undefined;
}

/** Forgets what was submitted, except for what is on the gauges. */
function forget({ data, off }: InstrumentsOff, isGone: (key: string) => boolean = () => true): void {
  for (const key of Object.keys(data)) if (!off.has(key) && isGone(key)) delete data[key];
}

/** Goes on with what was submitted before the app's restart. What counted in place of instruments is on the gauges. */
export function returnSubmitted(engine: EngineState, kept: HeldSubmitted): void {
  const data: Values = engine.data;
  const shown = Object.keys(kept.data).filter((key) => data[key] === kept.data[key]);
  engine.submittedCooling = { ...kept, of: engine.data, off: new Map(shown.map((key) => [key, undefined])) };
}

/** Keeps a reading whose capture ends with its test. It counts for another one if its instrument is taken off soon. */
export function keepCaptured(engine: EngineState, side: ReadingSide, key: string): void {
  if (side === 'cooling') {
    const { data, source }: { data: Values; source: Values } = engine;
    const kept = (engine.submittedCooling = coolingOff(engine));
    [kept.data[key], kept.source[key]] = [data[key], source[key]];
  } else {
    const gauges: Values = engine.data_heating;
    engine.furnaceOff = furnaceOff(engine);
    engine.furnaceOff.data[key] = gauges[key];
  }
}

/** Whether a test from before the work is still to be saved, which what is read during the work must not change. */
function isBeforeWork({ globalVars }: EngineState): boolean {
  const { specialProjectType: type, tests = [] } = globalVars.projectOf() ?? {};
  return (isZuzType(type) || isPartnerType(type)) && !tests.length;
}

/** Lets newer readings count in place of what was submitted: the system has been charged since, or a test was saved. */
export function renewSubmitted(engine: EngineState, newer: Values = engine.data): void {
  const { data, submittedCooling: kept } = engine;
  if (kept?.of !== data || isBeforeWork(engine)) return;
  for (const key of Object.keys(kept.data)) if (isLive(engine, kept, key)) kept.data[key] = newer[key];
}

/** Notes that the system may be adjusted from now on. */
const mayBeAdjusted = (kept: InstrumentsOff): void => void (kept.adjusted ??= { time: 0, data: {} });

/** A saved test holds what was submitted. Where instruments are off, it stays for another one until then, ms. */
export function expireSubmitted(engine: EngineState, side: ReadingSide, until: number): void {
  const kept = side === 'cooling' ? engine.submittedCooling : (engine.furnaceOff = furnaceOff(engine));
  if (!kept) return;
  kept.until = until;
  mayBeAdjusted(kept);
  // Instruments that still send are back on the gauges at once.
  if (side === 'cooling') for (const key of kept.off.keys()) kept.off.set(key, undefined);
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
  const now = (key: string): Amount => readingOf((senders.has(key) ? data[key] : off.get(key)) as Reading);
  const wasOff = (key: string): boolean => off.has(key) || !!before?.has(key);
  const found = withoutDifference(side, { submitted, now, wasOff });
  own.idle = new Set([...found.idle].filter((key) => now(key) !== undefined));
  return found;
}

/** ms, and the most by which a steady reading changes meanwhile, as a part of it. */
const STEADY = { time: 20_000, change: 0.01 };

/** Once the system may be adjusted, what its instruments read steadily takes the place of what was submitted. */
function followAdjusted(kept: InstrumentsOff, gauges: Values, now: number, isRunning: (key: string) => boolean): void {
  const { adjusted: before, data } = kept;
  if (!before || now - before.time < STEADY.time) return;
  const running = Object.keys(data).filter(isRunning);
  for (const key of running) {
    const [earlier, present] = [before.data[key], gauges[key]].map(Number);
    if (Math.abs(present - earlier) <= Math.abs(earlier) * STEADY.change) data[key] = before.data[key];
  }
  kept.adjusted = { time: now, data: Object.fromEntries(running.map((key) => [key, gauges[key]])) };
}

/** Notices when the system may have been adjusted, or is another one. */
function followSystem(
  engine: EngineState,
  kept: SubmittedCooling,
  { idle, stopped }: Found,
  before?: Set<string>,
): void {
  // A temperature that is still drifting may seem to be back.
  const isBack = (key: string): boolean => /^(pressure|power)_/.test(key) && !!before?.has(key) && !idle.has(key);
  if (Object.keys(kept.data).some(isBack))
    // In the quick tests nobody tells whether this is another system.
    if (kept.until && engine.globalVars.activeProject === STAGING) forget(kept);
    else if (!isBeforeWork(engine)) mayBeAdjusted(kept);
  // A system that stands still, or half of whose instruments are off, tells nothing.
  const resting = [...idle, ...stopped].map(groupOf);
  const isRunning = (key: string): boolean => !resting.includes(groupOf(key)) && isLive(engine, kept, key);
  followAdjusted(kept, engine.data, engine.collaborators.clock.now(), isRunning);
}

/** Whether the technician has cleared, typed or captured a reading since it was submitted. */
function isReplaced({ data, source }: EngineState, kept: SubmittedCooling, key: DataKey): boolean {
  if (!kept.off.has(key)) return !!data[captureMark(key)];
  return !hasReading(data[key]) || (!source[key] && data[key] !== kept.data[key]);
}

/** Puts what was submitted on the gauge, before its test is saved as if it had been captured. */
function showSubmitted(engine: EngineState, kept: SubmittedCooling, key: DataKey): void {
  const [gauges, labels]: Values[] = [engine.data, engine.source];
  const sender = engine.senders.cooling.get(key);
  kept.off.set(key, sender && gauges[key]);
  if (sender) stopSending(engine, 'cooling', key, sender.label);
  [gauges[key], labels[key]] = [kept.data[key], kept.source[key]];
  gauges[captureMark(key)] = kept.until ? null : engine.collaborators.clock.now();
}

/** Shows what was submitted of a cooling test wherever it counts. True if readings have changed. */
function followCooling(engine: EngineState, isSaving: boolean): boolean {
  const { collaborators, data, senders, source, submittedCooling: kept } = engine;
  if (kept?.of !== data) return false;
  const { idle: before, off, until } = kept;
  const found = idleKeys(engine, 'cooling', kept, (key) => readingOf(kept.data[key] as Reading));
  followSystem(engine, kept, found, before);
  const isOver = collaborators.clock.now() > (until ?? Infinity);
  // The head of this file has the same as a table.
  const counts = (key: DataKey): boolean => {
    const isHeard = senders.cooling.has(key) || hasReading(off.get(key) as Reading);
    return isHeard ? found.idle.has(key) && (!until || isSaving) : !until || off.has(key);
  };
  let hasChanged = false;
  for (const key of Object.keys(kept.data) as DataKey[]) {
    const isShown = off.has(key);
    if (isReplaced(engine, kept, key)) {
      delete kept.data[key];
      if (!off.delete(key)) continue;
    } else if (isShown === (counts(key) && !isOver)) continue;
    else if (!isShown) showSubmitted(engine, kept, key);
    else {
      off.delete(key);
      data[captureMark(key)] = source[key] = null;
      if (isOver) data[key] = null;
    }
    hasChanged = true;
  }
  if (isOver) engine.submittedCooling = undefined;
  return hasChanged;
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
  const now = collaborators.clock.now();
  if (now > until) {
    own.data = {};
    for (const key of off.keys()) freeUnsent(engine, 'heating', key);
    off.clear();
  }
  const kept = submittedHere(engine);
  const submitted = (key: string): unknown =>
    off.has(key) ? gauges[key] : ((kept?.source[key] && submittedOf(engine, key, true)?.value) ?? own.data[key]);
  const { idle } = idleKeys(engine, 'heating', own, (key) => readingOf(submitted(key) as Reading));
  followAdjusted(own, gauges, now, (key) => !idle.has(key) && !off.has(key) && senders.has(key));
  for (const [key, reads] of off)
    if (!idle.has(key) && hasReading(reads as Reading)) {
      off.delete(key);
      labels[key] = null;
    }
  const taken = isSaving ? [...senders].filter(([key]) => idle.has(key) && !off.has(key)) : [];
  for (const [key, { label }] of taken) {
    off.set(key, gauges[key]);
    stopSending(engine, 'heating', key, label);
    if (!hasReading(gauges[key] as Reading)) gauges[key] = own.data[key] ?? null;
  }
  return taken.length > 0;
}

/**
 * Lets what was submitted count in place of instruments that were taken off. Called each second, and before a test is
 * saved. Tells on which side readings have changed.
 */
export const followTakenOff = (engine: EngineState, isSaving = false): Record<ReadingSide, boolean> => ({
  cooling: followCooling(engine, isSaving),
  heating: followFurnace(engine, isSaving),
});
