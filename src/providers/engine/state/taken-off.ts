import { isPartnerType, isZuzType } from '../../global-vars/project-types';
import { DRIVE } from '../../global-vars/quick-tests/quick-tests';
import { STAGING } from '../../global-vars/records';
import { readingOf, type Amount } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import { FIRING_STAGES, type HeatingKey } from './heating-keys';
import type { HeldSubmitted, InstrumentsOff, SubmittedCooling, Values } from './held-readings';
import {
  captureMark,
  CIRCUIT_QUANTITIES,
  circuitKey,
  CIRCUITS,
  type DataKey,
  type Reading,
  type StabilityQuantity,
} from './keys';
import { freeUnsent, stopSending, type ReadingSide, type Sender } from './live-readings';
import { submittedHere, submittedOf } from './submitted-readings';

/*
 * A running system makes a difference: between return and supply air, or between a gauge and the atmosphere. Where an
 * instrument shows none any more, it has been taken off, and goes on measuring in the van. Then what the technician has
 * submitted counts, as when the instrument falls silent. Once it measures a difference again, its readings are live.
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

interface Sign {
  /** The two readings that differ, or the one that differs from 0. */
  ends: readonly string[];
  /** What is taken off with them. */
  others?: readonly string[];
  /** While this gauge measures, they are still on: a system that has stopped makes no difference either. */
  gauge?: string;
  /** The difference that must have been submitted. Air that a failed system neither heats nor cools has none. */
  from: number;
  /** An instrument that was taken off shows less than this. */
  idle: number;
  /** From this difference on, it measures the system again: probes that lie side by side differ at times. */
  live: number;
}

/** °F, inH2O, psig and W */
const AIR = { from: 0, idle: 3, live: 6 };
const DUCT = { from: 0.05, idle: 0.01, live: 0.03 };
const GAS = { from: 1, idle: 0.1, live: 0.5 };
const STRONG = { from: 50, idle: 5, live: 25 };

const STATIC = ['return', 'supply', 'total'].map((side) => `pressure_static_${side}_external`);

const ofCircuit = (circuit: (typeof CIRCUITS)[number]): Sign[] => {
  const keys = CIRCUIT_QUANTITIES.map((quantity) => circuitKey(quantity, circuit));
  const [head, , suction, liquid] = keys;
  return [
    { ends: [head], others: [...keys, 'temperature_outdoor_dry_bulb'], ...STRONG },
    { ends: [liquid, suction], others: ['temperature_outdoor_dry_bulb'], gauge: head, ...AIR },
  ];
};

const SIGNS: Record<ReadingSide, Sign[]> = {
  cooling: [
    {
      ends: ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'],
      others: ['relative_humidity_entering', 'relative_humidity_leaving'],
      ...AIR,
    },
    ...STATIC.map((key) => ({ ends: [key], ...DUCT })),
    { ends: ['power_condenser'], others: ['voltage_l1', 'amperage_l1', 'power_factor'], ...STRONG },
    ...CIRCUITS.flatMap(ofCircuit),
  ],
  heating: [
    { ends: ['pressure_fuel'], ...GAS },
    { ends: ['pressure_manifold'], others: ['pressure_manifold_before', 'pressure_manifold_after'], ...GAS },
    { ends: ['pressure_manifold_low_fire'], ...GAS },
    ...FIRING_STAGES.flatMap((stage) => [
      { ends: [`temperature_supply${stage}`, `temperature_return${stage}`], ...AIR },
      ...STATIC.map((key) => ({ ends: [`${key}${stage}`], ...DUCT })),
    ]),
  ],
};

type Engine = Pick<EngineState, 'data' | 'data_heating' | 'furnaceOff' | 'submitted' | 'submittedCooling'>;

const nothing = (of: object): SubmittedCooling => ({ of, data: {}, source: {}, stable: {}, off: new Map() });

const coolingOff = (engine: Engine): SubmittedCooling =>
  engine.submittedCooling?.of === engine.data ? engine.submittedCooling : nothing(engine.data);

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
  const [submitted, present] = [submittedOf(engine, step)?.value as Reading, readingOf(value)];
  const isOff = (readingOf(submitted) ?? 0) >= GAS.from && present !== undefined && present < GAS.idle;
  return isOff ? submitted : value;
}

/**
 * Which readings belong to instruments that show no difference any more, though one was submitted: because they have been
 * taken off, or because the system stands still.
 */
function idleKeys(
  engine: EngineState,
  side: ReadingSide,
  own: InstrumentsOff,
  submitted: (key: string) => Amount,
): Record<'idle' | 'still', Set<string>> {
  const { off, idle: before } = own;
  const data: Values = side === 'cooling' ? engine.data : engine.data_heating;
  const senders: ReadonlyMap<string, unknown> = engine.senders[side];
  const now = (key: string): Amount => readingOf((senders.has(key) ? data[key] : off.get(key)) as Reading);
  const between = ([one, other]: readonly string[], of: (key: string) => Amount): number =>
    (of(one) ?? NaN) - (other ? (of(other) ?? NaN) : 0);
  const isIdle = ({ ends, from, idle, live }: Sign): boolean => {
    const [running, present] = [between(ends, submitted), between(ends, now)];
    if (!(Math.abs(running) >= from)) return false;
    const difference = Math.abs(running) < idle ? Math.abs(present) : Math.sign(running) * present;
    // If one of the two is silent by now, it was packed first.
    return !(difference >= (off.has(ends[0]) || before?.has(ends[0]) ? live : idle));
  };
  const keysOf = (signs: Sign[]): string[] => signs.flatMap(({ ends, others = [] }) => [...ends, ...others]);
  const isStill = ({ gauge, idle }: Sign): boolean => !!gauge && now(gauge)! >= idle;
  const signs = SIGNS[side].filter(isIdle);
  const idle = new Set(keysOf(signs.filter((sign) => !isStill(sign))));
  own.idle = new Set([...idle].filter((key) => now(key) !== undefined));
  return { idle, still: new Set(keysOf(signs.filter(isStill))) };
}

/** Forgets what was submitted, except for what is on the gauges. */
function forget({ data, off }: InstrumentsOff, isGone: (key: string) => boolean = () => true): void {
  for (const key of Object.keys(data)) if (!off.has(key) && isGone(key)) delete data[key];
}

/**
 * Notes what instruments supply of a group that the technician submits. The quick tests keep it as if a test had been
 * saved: their gauges go on, and it is gone when another system or customer begins.
 */
export function submitCooling(engine: EngineState, group: SubmittedGroup): void {
  const { canRunStability, collaborators, data, globalVars, senders, source, stable } = engine;
  if (engine.demoReadings.has(data)) return;
  const kept = coolingOff(engine);
  // Of a test that has been saved, silent instruments leave nothing for this one.
  if (kept.until) forget(kept, (key) => !senders.cooling.has(key as DataKey));
  const { keys, steady } = GROUPS[group];
  for (const [key, { label }] of senders.cooling) {
    if (!keys.test(key) || source[key] !== label || data[captureMark(key)]) continue;
    kept.data[key] = data[key];
    kept.source[key] = label;
  }
  // Without all of the readings that tell it, nobody knows.
  for (const quantity of steady) kept.stable[quantity] = !canRunStability || stable[quantity];
  const until = globalVars.activeProject === STAGING ? collaborators.clock.now() + DRIVE : undefined;
  engine.submittedCooling = { ...kept, until, isAdjusted: false };
}

/** Goes on with what was submitted before the app's restart. What was held of it is back on the gauges. */
export function returnSubmitted(engine: EngineState, kept: HeldSubmitted): void {
  const data: Values = engine.data;
  const held = Object.keys(kept.data).filter((key) => data[key] === kept.data[key]);
  engine.submittedCooling = { ...kept, of: engine.data, off: new Map(held.map((key) => [key, undefined])) };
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
  const { data, senders, submittedCooling: kept } = engine;
  if (kept?.of !== data || isBeforeWork(engine)) return;
  for (const key of Object.keys(kept.data))
    if (!kept.off.has(key) && senders.cooling.has(key as DataKey)) kept.data[key] = newer[key];
}

/** A saved test holds what was submitted. Where instruments are off, it stays for another one until then, ms. */
export function expireSubmitted(engine: EngineState, side: ReadingSide, until: number): void {
  if (side === 'heating') engine.furnaceOff = { ...furnaceOff(engine), until, isAdjusted: true };
  else if (engine.submittedCooling) {
    const { off } = Object.assign(engine.submittedCooling, { until, isAdjusted: true });
    // Those that still send are back on the gauges at once.
    for (const key of off.keys()) off.set(key, undefined);
  }
}

/** The instruments that were taken off don't tell any more whether the system is steady. */
export function keepSteadiness(engine: EngineState): void {
  const { off, stable } = coolingOff(engine);
  const ends = { indoor: 'temperature_leaving_dry_bulb', outdoor: 'temperature_liquid_line' } as const;
  for (const [group, end] of Object.entries(ends) as [keyof typeof ends, string][])
    if ([...off.keys()].some((key) => key.startsWith(end)))
      for (const quantity of GROUPS[group].steady)
        engine.stable[quantity] = stable[quantity] ?? engine.stable[quantity];
}

/** ms, and the most by which a steady reading changes meanwhile, as a part of it. */
const STEADY = { time: 20_000, change: 0.01 };

/**
 * After a test was saved, or gauges were put on once more, the system may be adjusted. What its instruments read steadily
 * then is what counts.
 */
function followAdjusted(kept: InstrumentsOff, gauges: Values, now: number, isLive: (key: string) => boolean): void {
  const { data, isAdjusted, seen } = kept;
  if (!isAdjusted || now - (seen?.time ?? 0) < STEADY.time) return;
  const live = Object.keys(data).filter(isLive);
  for (const key of live) {
    const [before, present] = [seen?.data[key], gauges[key]].map(Number);
    if (Math.abs(present - before) <= Math.abs(before) * STEADY.change) data[key] = seen?.data[key];
  }
  kept.seen = { time: now, data: Object.fromEntries(live.map((key) => [key, gauges[key]])) };
}

/**
 * Holds what was submitted of a cooling test while its instruments are taken off or silent, as if it had been captured.
 * True if readings have changed.
 */
function followCooling(engine: EngineState, isSaving: boolean): boolean {
  const { collaborators, data, globalVars, senders, source, submittedCooling: kept } = engine;
  if (kept?.of !== data) return false;
  const { idle: before, off, until } = kept;
  const [gauges, labels]: Values[] = [data, source];
  const { idle, still } = idleKeys(engine, 'cooling', kept, (key) => readingOf(kept.data[key] as Reading));
  const now = collaborators.clock.now();
  const isOver = now > (until ?? Infinity);
  // A temperature that is still drifting may seem to be back.
  if (Object.keys(kept.data).some((key) => /^(pressure|power)_/.test(key) && before?.has(key) && !idle.has(key)))
    // In the quick tests nobody tells whether this is another system.
    if (until && globalVars.activeProject === STAGING) forget(kept);
    else kept.isAdjusted = !isBeforeWork(engine);
  // A system that stands still, or half of whose instruments are off, tells nothing.
  const isRunning = (key: string): boolean =>
    !Object.values(GROUPS).some(({ keys }) => keys.test(key) && [...idle, ...still].some((other) => keys.test(other)));
  followAdjusted(kept, gauges, now, (key) => isRunning(key) && !off.has(key) && senders.cooling.has(key as DataKey));
  // The gauges show what the instruments of a saved test read. In their place it counts once more when it is saved anew.
  const isAway = (key: string): boolean => idle.has(key) && (!until || isSaving);
  let hasChanged = false;
  for (const key of Object.keys(kept.data) as DataKey[]) {
    const [mark, sender] = [captureMark(key), senders.cooling.get(key)];
    if (off.has(key)) {
      const isCleared = !hasReading(data[key]) || (!labels[key] && data[key] !== kept.data[key]);
      const isOff = !sender && (isAway(key) || !hasReading(off.get(key) as Reading));
      if (isOff && !isOver && !isCleared) continue;
      off.delete(key);
      if (isCleared) delete kept.data[key];
      else gauges[mark] = labels[key] = null;
      if (isOff && !isCleared) gauges[key] = null;
    } else {
      // The technician has captured another one.
      if (gauges[mark]) delete kept.data[key];
      // Silent instruments leave nothing for another test.
      const isOff = sender ? isAway(key) : !until;
      if (!isOff || isOver || gauges[mark]) continue;
      off.set(key, sender && gauges[key]);
      if (sender) stopSending(engine, 'cooling', key, sender.label);
      [gauges[key], labels[key]] = [kept.data[key], kept.source[key]];
      gauges[mark] = until ? null : now;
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
