import type { TestHalf } from '../../global-vars/fields/program-tasks';
import type { HeatingData } from './families';
import type { Values } from './held-readings';
import { isFlueGas, SCANNED_COMBUSTION, stageKey, stageOf } from './heating-keys';
import { captureMark } from './keys';

/**
 * What the technician has submitted of a project's furnace, or a saved test holds. It counts wherever no instrument
 * sends a reading at the moment.
 */
export interface SubmittedReadings {
  /** The engine's `data_heating` to which this belongs. Once that has been replaced, this no longer counts. */
  of: HeatingData;
  project: string;
  half: TestHalf;
  /** ms */
  time: number;
  data: Values;
  /** Which instruments have supplied them. */
  source: Values;
  /**
   * Readings that nobody has typed or submitted: a saved test holds them or, despite the name, an instrument read them
   * last. Whatever is measured anew takes their place.
   */
  saved: Set<string>;
}

interface Gauges {
  data_heating: HeatingData;
  results: { heating: ReadonlyMap<string, string> };
  submitted?: SubmittedReadings;
}

/** The submitted readings, unless they belong to a `data_heating` that the engine no longer has. */
export const submittedHere = ({ data_heating, submitted }: Omit<Gauges, 'results'>): SubmittedReadings | undefined =>
  submitted?.of === data_heating ? submitted : undefined;

/**
 * What takes the place of a reading that is no longer sent; undefined where nothing was submitted. `isTurned`: the
 * screen turns to another stage. Then the newest reading gives way only to what the technician has submitted or typed,
 * not to a saved test's.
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
  // If one reading of a flame was submitted, all come back, even empty ones: what the analyzer has sent since may be
  // the air of the room.
  const isOfFlame = isFlueGas(key) && SCANNED_COMBUSTION.some((one) => isThere(stageKey(one, stageOf(key))));
  return isThere(key) || isOfFlame ? { value: kept.data[key], label: labelOf(kept, key) } : undefined;
}

/** Stands for the label of a reading that is on the gauge again because nobody sends it any more. */
export const RETURNED = 'Returned';

/** Whether the gauge shows a submitted reading that has come back. Nobody has measured that just now. */
export const isReturned = (engine: Gauges, key: string): boolean =>
  !!submittedHere(engine) && engine.results.heating.get(key) === RETURNED;

const ANALYZERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach'];

/**
 * Whether a reading that comes back keeps its label: only where its row has a button to clear it. Otherwise it could
 * never be typed anew.
 */
function isLasting(readings: Values, labels: Values, key: string): boolean {
  const label = labels[key];
  if (!label) return false;
  if (label === 'Calculated') return key.startsWith('pressure_static');
  if (isFlueGas(key) || key === 'co_ambient') return ANALYZERS.includes(label);
  // Only captured readings have such a button, and the steps of the gas valve's adjustment have none.
  if (!readings[captureMark(key)] || /^(pressure_manifold|temperature_rise)/.test(key)) return false;
  const first = key.replace(/_low_fire$/, '');
  if (key.startsWith('temperature_') && label !== 'Testo') return false;
  // The rows of both stages go by the label of the first one.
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
