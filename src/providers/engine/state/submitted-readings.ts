import type { TestHalf } from '../../global-vars/fields/program-tasks';
import type { HeatingData } from './families';
import type { Values } from './held-readings';
import { isFlueGas, SCANNED_COMBUSTION, stageKey, stageOf } from './heating-keys';
import { captureMark } from './keys';

/** What counts of a project's furnace beside what instruments send at the moment. It outlasts them. */
export interface SubmittedReadings {
  /** The gauges' readings that it goes with. */
  of: HeatingData;
  project: string;
  half: TestHalf;
  /** ms */
  time: number;
  data: Values;
  /** Which instruments have supplied them. */
  source: Values;
  /** Those that only a saved test holds, or an instrument has left: whatever is measured anew takes their place. */
  saved: Set<string>;
}

interface Gauges {
  data_heating: HeatingData;
  results: { heating: ReadonlyMap<string, string> };
  submitted?: SubmittedReadings;
}

/** Unless the gauges hold something else by now. */
export const submittedHere = ({ data_heating, submitted }: Omit<Gauges, 'results'>): SubmittedReadings | undefined =>
  submitted?.of === data_heating ? submitted : undefined;

/**
 * What takes the place of a reading that is no longer sent; undefined where nothing counts. `isTurned`: the reading is the newest
 * of its stage, and gives way only to what the technician has submitted or typed.
 */
export function submittedOf(
  engine: Omit<Gauges, 'results'>,
  key: string,
  isTurned = false,
): { value: unknown; label: unknown } | undefined {
  const kept = submittedHere(engine);
  // The rise follows from its two ends.
  if (!kept || key.startsWith('temperature_rise')) return undefined;
  const isThere = (one: string): boolean => one in kept.data && !(isTurned && kept.saved.has(one));
  // A flame's readings belong together: beside others, the air of the room would pass for one.
  const isOfFlame = isFlueGas(key) && SCANNED_COMBUSTION.some((one) => isThere(stageKey(one, stageOf(key))));
  return isThere(key) || isOfFlame ? { value: kept.data[key], label: labelOf(kept, key) } : undefined;
}

/** Stands for the label of a reading that is on the gauge again because nobody sends it any more. */
export const RETURNED = 'Returned';

/** It stands there like a typed one, but nobody has measured it just now. */
export const isReturned = (engine: Gauges, key: string): boolean =>
  !!submittedHere(engine) && engine.results.heating.get(key) === RETURNED;

const ANALYZERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach'];

/** Only these can be taken away again by a button of their row. With any other label a reading could never be typed anew. */
function isLasting(readings: Values, labels: Values, key: string): boolean {
  const label = labels[key];
  if (!label) return false;
  if (label === 'Calculated') return key.startsWith('pressure_static');
  if (isFlueGas(key) || key === 'co_ambient') return ANALYZERS.includes(label);
  // The steps of the adjustment are captured without one.
  if (!readings[captureMark(key)] || /^(pressure_manifold|temperature_rise)/.test(key)) return false;
  const first = key.replace(/_low_fire$/, '');
  if (key.startsWith('temperature_') && label !== 'Testo') return false;
  // By the first stage's label the rows of both decide whether they have buttons.
  return first === key || label === 'Caldrix' || (labels[first] !== 'Calculated' && isLasting(readings, labels, first));
}

/** The label with which a reading comes back. */
export const labelOf = ({ data, source }: { data: Values; source: Values }, key: string): unknown =>
  isLasting(data, source, key) ? source[key] : undefined;

/** Readings as they come back from a record. */
export function withLastingLabels(readings: Values, labels: Values): { data: Values; source: Values } {
  const source = Object.fromEntries(Object.entries(labels).filter(([key]) => isLasting(readings, labels, key)));
  const isFrozen = (name: string): boolean => {
    const key = name.replace(/_captured$/, '');
    return key !== name && !!labels[key] && !source[key] && !/^(pressure_manifold|temperature_rise)/.test(key);
  };
  return { data: Object.fromEntries(Object.entries(readings).filter(([name]) => !isFrozen(name))), source };
}
