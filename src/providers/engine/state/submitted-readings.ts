import type { HeatingData } from './families';
import type { Values } from './held-readings';
import { isFlueGas, SCANNED_COMBUSTION, stageKey, stageOf } from './heating-keys';
import { captureMark } from './keys';

/** What the technician has submitted or saved of a project's furnace, typed or sent. It outlasts its instruments. */
export interface SubmittedReadings {
  /** The gauges' readings that it was made of. */
  of: HeatingData;
  project: string;
  half: 'test_in' | 'test_out';
  /** ms */
  time: number;
  data: Values;
  source: Values;
  /** Those that are on the gauges again because nobody sends them any more. */
  returned: Set<string>;
  /** Those whose group he has submitted himself. They stay when he turns to another stage. */
  own: Set<string>;
  /** Those that only the saved test of an ordinary project holds. The next one stands beside it, and gets none of them back. */
  saved: Set<string>;
  /** What instruments have sent since that test: it was measured anew, if only in passing. */
  sent?: Set<string>;
}

interface Gauges {
  data_heating: HeatingData;
  submitted?: SubmittedReadings;
}

const isOfGauges = ({ data_heating, submitted }: Gauges): boolean => submitted?.of === data_heating;

/**
 * What takes the place of a reading that is no longer sent; undefined when nothing of it was submitted, or when only what
 * he has submitted himself counts, and it is none of that.
 */
export function submittedOf(
  engine: Gauges,
  key: string,
  onlyOwn = false,
): { value: unknown; label: unknown } | undefined {
  // The rise follows from its two ends.
  if (!engine.submitted || !isOfGauges(engine) || key.startsWith('temperature_rise')) return undefined;
  const { data, own, saved, source } = engine.submitted;
  const isThere = (one: string): boolean => one in data && !saved.has(one) && (!onlyOwn || own.has(one));
  // A flame's readings belong together: beside others, the air of the room would pass for one.
  const isOfFlame = isFlueGas(key) && SCANNED_COMBUSTION.some((one) => isThere(stageKey(one, stageOf(key))));
  return isThere(key) || isOfFlame ? { value: data[key], label: source[key] } : undefined;
}

/** It stands there like a typed one, but nobody has measured it just now. */
export const isReturned = (engine: Gauges, key: string): boolean =>
  isOfGauges(engine) && engine.submitted!.returned.has(key);

const ANALYZERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach'];

/**
 * Readings come back from a record with those labels that can be taken away again by a button of their row. With any other
 * one they could never be typed anew.
 */
export function withLastingLabels(readings: Values, labels: Values): { data: Values; source: Values } {
  const isLasting = (key: string): boolean => {
    const label = labels[key];
    if (!label) return false;
    if (label === 'Calculated') return key.startsWith('pressure_static');
    if (isFlueGas(key) || key === 'co_ambient') return ANALYZERS.includes(label);
    // The steps of the adjustment are captured without one.
    if (!readings[captureMark(key)] || /^(pressure_manifold|temperature_rise)/.test(key)) return false;
    const first = key.replace(/_low_fire$/, '');
    if (key.startsWith('temperature_') && label !== 'Testo') return false;
    // By the first stage's label the rows of both decide whether they have buttons.
    return first === key || label === 'Caldrix' || (labels[first] !== 'Calculated' && isLasting(first));
  };
  const source = Object.fromEntries(Object.entries(labels).filter(([key]) => isLasting(key)));
  const isFrozen = (name: string): boolean => {
    const key = name.replace(/_captured$/, '');
    return key !== name && !!labels[key] && !source[key] && !/^(pressure_manifold|temperature_rise)/.test(key);
  };
  return { data: Object.fromEntries(Object.entries(readings).filter(([name]) => !isFrozen(name))), source };
}
