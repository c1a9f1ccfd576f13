import { STAGING } from '../../global-vars/records';
import { readingOf, type Amount } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import { FIRING_STAGES } from './heating-keys';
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
import { stopSending, type ReadingSide } from './live-readings';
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
    { ends: [liquid, suction], ...AIR },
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
    ...FIRING_STAGES.flatMap((stage) => [
      { ends: [`temperature_supply${stage}`, `temperature_return${stage}`], ...AIR },
      { ends: [`pressure_manifold${stage}`], ...GAS },
      ...STATIC.map((key) => ({ ends: [`${key}${stage}`], ...DUCT })),
    ]),
  ],
};

type Engine = Pick<EngineState, 'data' | 'furnaceOff' | 'submittedCooling'>;

const coolingOff = ({ data, submittedCooling: kept }: Engine): InstrumentsOff | undefined =>
  kept?.of === data ? kept.off : undefined;

/** Notes what an instrument reads, and tells whether it has been taken off. Then its reading doesn't count. */
export function isTakenOff(engine: Engine, side: ReadingSide, key: string, value: Reading): boolean {
  const off = side === 'cooling' ? coolingOff(engine) : engine.furnaceOff;
  if (!off?.has(key)) return false;
  off.set(key, value);
  return true;
}

/** Which readings belong to instruments that show no difference any more, though one was submitted. */
function idleKeys(
  engine: EngineState,
  side: ReadingSide,
  off: InstrumentsOff,
  submitted: (key: string) => Amount,
): Set<string> {
  const data: Values = side === 'cooling' ? engine.data : engine.data_heating;
  const senders: ReadonlyMap<string, unknown> = engine.senders[side];
  const now = (key: string): Amount =>
    readingOf((off.has(key) ? off.get(key) : senders.has(key) ? data[key] : undefined) as Reading);
  const between = ([one, other]: readonly string[], of: (key: string) => Amount): number =>
    (of(one) ?? NaN) - (other ? (of(other) ?? NaN) : 0);
  const isIdle = ({ ends, from, idle, live }: Sign): boolean => {
    const [before, present] = [between(ends, submitted), between(ends, now)];
    if (!(Math.abs(before) >= from)) return false;
    const difference = Math.abs(before) < idle ? Math.abs(present) : Math.sign(before) * present;
    // If one of the two is silent by now, it was packed first.
    return !(difference >= (off.has(ends[0]) ? live : idle));
  };
  return new Set(SIGNS[side].filter(isIdle).flatMap(({ ends, others = [] }) => [...ends, ...others]));
}

/** Notes what instruments supply of a group that the technician submits. The quick tests keep nothing of it. */
export function submitCooling(engine: EngineState, group: SubmittedGroup): void {
  const { canRunStability, data, globalVars, senders, source, stable } = engine;
  if (globalVars.activeProject === STAGING || engine.demoReadings.has(data)) return;
  const nothing: SubmittedCooling = { of: data, data: {}, source: {}, stable: {}, off: new Map() };
  const kept = engine.submittedCooling?.of === data ? engine.submittedCooling : nothing;
  const { keys, steady } = GROUPS[group];
  for (const [key, { label }] of senders.cooling) {
    if (!keys.test(key) || source[key] !== label || data[captureMark(key)]) continue;
    kept.data[key] = data[key];
    kept.source[key] = label;
  }
  // Without all of the readings that tell it, nobody knows.
  for (const quantity of steady) kept.stable[quantity] = !canRunStability || stable[quantity];
  engine.submittedCooling = { ...kept, until: undefined };
}

/** Goes on with what was submitted before the app's restart. What was held of it is back on the gauges. */
export function returnSubmitted(engine: EngineState, kept: HeldSubmitted): void {
  const data: Values = engine.data;
  const held = Object.keys(kept.data).filter((key) => data[key] === kept.data[key]);
  engine.submittedCooling = { ...kept, of: engine.data, off: new Map(held.map((key) => [key, undefined])) };
}

/** The instruments that were taken off don't tell any more whether the system is steady. */
export function keepSteadiness(engine: EngineState): void {
  const { stable, submittedCooling: kept } = engine;
  const off = [...(coolingOff(engine)?.keys() ?? [])];
  const ends = { indoor: 'temperature_leaving_dry_bulb', outdoor: 'temperature_liquid_line' } as const;
  for (const [group, end] of Object.entries(ends) as [keyof typeof ends, string][])
    if (off.some((key) => key.startsWith(end)))
      for (const quantity of GROUPS[group].steady) stable[quantity] = kept?.stable[quantity] ?? stable[quantity];
}

/**
 * Holds what was submitted of a cooling test, as if it had been captured, while its instruments are taken off or silent.
 * True if readings have changed.
 */
function followCooling(engine: EngineState): boolean {
  const { collaborators, data, senders, source, submittedCooling: kept } = engine;
  if (kept?.of !== data) return false;
  const { off } = kept;
  const [gauges, labels]: Values[] = [data, source];
  const idle = idleKeys(engine, 'cooling', off, (key) => readingOf(kept.data[key] as Reading));
  const now = collaborators.clock.now();
  const isOver = now > (kept.until ?? Infinity);
  let hasChanged = false;
  for (const key of Object.keys(kept.data) as DataKey[]) {
    const [mark, sender, isOff] = [captureMark(key), senders.cooling.get(key), off.has(key)];
    // The technician has cleared it, typed it anew or captured another one.
    const isOther = !hasReading(data[key]) || (!labels[key] && data[key] !== kept.data[key]);
    const isOwn = isOff ? isOther : !!gauges[mark];
    const isLive = !idle.has(key) && (isOff ? hasReading(off.get(key) as Reading) : !!sender);
    if (isOwn) off.delete(key);
    else if (isOff ? isLive || isOver : !isLive && !isOver) {
      hasChanged = true;
      if (isOff) {
        off.delete(key);
        gauges[mark] = labels[key] = null;
        if (!isLive) gauges[key] = null;
      } else {
        off.set(key, sender && gauges[key]);
        if (sender) stopSending(engine, 'cooling', key, sender.label);
        [gauges[key], labels[key], gauges[mark]] = [kept.data[key], kept.source[key], now];
      }
    }
    if (isOwn || isOver) delete kept.data[key];
  }
  return hasChanged;
}

/**
 * A furnace's submitted readings come back by themselves when an instrument stops. One that was taken off stops when the
 * test is saved.
 */
function followFurnace(engine: EngineState, isSaving: boolean): boolean {
  const { data_heating, furnaceOff: off, senders } = engine;
  const kept = submittedHere(engine);
  const submitted = (key: string): Amount =>
    off.has(key) || kept?.source[key]
      ? readingOf(submittedOf(engine, key, !off.has(key))?.value as Reading)
      : undefined;
  const idle = idleKeys(engine, 'heating', off, submitted);
  for (const key of off.keys()) if (!idle.has(key)) off.delete(key);
  const taken = isSaving ? [...senders.heating].filter(([key]) => idle.has(key) && !off.has(key)) : [];
  for (const [key, { label }] of taken) {
    off.set(key, data_heating[key]);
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
