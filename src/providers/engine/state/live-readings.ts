import type { Data, HeatingData, HeatingSource, Source } from './families';
import type { HeatingKey } from './heating-keys';
import { captureMark, type DataKey } from './keys';
import { isFlueGas } from './heating-keys';
import { THERMOSTAT } from './probe-sources';
import { RETURNED, submittedOf, type SubmittedReadings } from './submitted-readings';

/** The instrument that sends a reading now: its family's label, and the slot there. */
export interface Sender {
  label: string;
  slot: string | null;
  /** The technician has submitted the reading: it goes on changing, and stays when the instrument disconnects. */
  isResult?: boolean;
  /**
   * The instrument goes on with another stage, or is out of the technician's reach: its last reading stays, unless a
   * quick test has saved it.
   */
  outlasts?: boolean;
  /** A quick test has saved the reading, which may therefore go when the instrument disconnects. */
  isSaved?: boolean;
  /** Its test has ended since: it stays until then, or until the next customer begins. */
  hasEnded?: boolean;
}
export interface Senders {
  cooling: Map<DataKey, Sender>;
  heating: Map<HeatingKey, Sender>;
}
/** The readings of the refrigerant cycle, or of a furnace or boiler. */
export type ReadingSide = keyof Senders;

/**
 * The labels of readings that no instrument sends any more, such as those of a document or of a test that has ended.
 */
export type Results = Record<ReadingSide, Map<string, string>>;
export const noResults = (): Results => ({ cooling: new Map(), heating: new Map() });

/** What the engine looks up or works out itself. */
const OWN_SOURCES: readonly unknown[] = ['Weather', 'Calculated'];
export const isOwnLabel = (label: unknown): boolean => OWN_SOURCES.includes(label);

/** What a combustion analyzer measures, until its test ends. */
export interface Analyzing {
  /** Since when, ms: another flue is something new. */
  since: number;
  /** The technician has gone on to another furnace: of the one that he has left, the key of its system. */
  left?: { system?: string };
}

/** The engine's readings, and where they come from. */
export interface LiveState {
  data: Data;
  source: Source;
  data_heating: HeatingData;
  source_heating: HeatingSource;
  senders: Senders;
  results: Results;
  /** A furnace's submitted readings, which come back when no instrument sends newer ones. */
  submitted?: SubmittedReadings;
  /** A furnace's readings that have stayed without their instrument, and that no test has saved yet. */
  outlasting: Map<string, unknown>;
  analyzing?: Analyzing;
  /** Which instruments were sending when the phone was last unlocked, and when that was, ms. */
  sentBefore: Map<DataKey, Sender>;
  unlocked: number;
}

interface Readings {
  data: Partial<Record<string, unknown>>;
  source: Partial<Record<string, string | null>>;
  senders: Map<string, Sender>;
  results: Map<string, string>;
}

/** The engine's families are replaced as a whole, so they are looked up each time. */
const readingsOf = (engine: LiveState, side: ReadingSide): Readings =>
  side === 'cooling'
    ? { data: engine.data, source: engine.source, senders: engine.senders.cooling, results: engine.results.cooling }
    : {
        data: engine.data_heating,
        source: engine.source_heating,
        senders: engine.senders.heating,
        results: engine.results.heating,
      };

/**
 * Whether an instrument may make a reading its own: the first one to send it keeps it for as long as it sends. What the
 * engine or a program has filled in gives way to any, and so does a document or the result of a test that is over.
 */
export function isFree(engine: LiveState, side: ReadingSide, key: string): boolean {
  const { data, source, senders, results } = readingsOf(engine, side);
  const label = source[key];
  if (!label) return true;
  const hasEnded = results.get(key) === label || !!senders.get(key)?.hasEnded;
  const givesWay = label === THERMOSTAT || OWN_SOURCES.includes(label) || hasEnded;
  return givesWay && !data[captureMark(key)];
}

/** Keeps a reading with its label, though its instrument no longer sends it. Any instrument may take it over. */
export function becomeResult(engine: LiveState, side: ReadingSide, key: string): void {
  const { source, senders, results } = readingsOf(engine, side);
  senders.delete(key);
  if (source[key]) results.set(key, source[key]);
}

/** Writes a reading that came once, such as one of a document. It takes the place of any before it. */
export function takeResult(engine: LiveState, side: ReadingSide, key: string, label: string, value: unknown): void {
  const { data, source } = readingsOf(engine, side);
  data[key] = value;
  source[key] = label;
  becomeResult(engine, side, key);
}

/** Puts readings back that were kept, unless there are newer ones. Whatever instrument sends takes their place. */
export function bringBack(
  engine: LiveState,
  side: ReadingSide,
  kept: { data: object; source: object },
  isNewer: (key: string) => boolean,
): void {
  const { data, source } = readingsOf(engine, side);
  const [readings, labels] = [kept.data, kept.source].map((values) =>
    Object.entries(values).filter(([name]) => !isNewer(name.replace(/_captured$/, ''))),
  );
  Object.assign(data, Object.fromEntries(readings));
  for (const [key, label] of labels) {
    source[key] = label;
    becomeResult(engine, side, key);
  }
}

/** Whether an instrument sends anything at the moment. */
export const isHeard = ({ senders }: LiveState, sides: readonly ReadingSide[] = ['cooling', 'heating']): boolean =>
  sides.some((side) =>
    [...senders[side].values()].some(({ hasEnded, label }) => !hasEnded && !OWN_SOURCES.includes(label)),
  );

/** Notes that an instrument sends a reading. One that belongs to another instrument stays that one's. */
export function noteSender(engine: LiveState, side: ReadingSide, key: string, sender: Sender): void {
  const { source, senders, results } = readingsOf(engine, side);
  // Without a label the reading may be this instrument's, too: an analyzer that has no value for it leaves none.
  if (source[key] && source[key] !== sender.label) return;
  const { hasEnded, isResult, isSaved } = senders.get(key) ?? {};
  senders.set(key, hasEnded ? sender : { ...sender, isResult, isSaved });
  results.delete(key);
}

/** A wet bulb that was worked out goes with the humidity and the temperature that gave it. */
function forgetWetBulb(data: Data, key: string): void {
  for (const stream of ['entering', 'leaving'] as const) {
    const humidity = `relative_humidity_${stream}` as const;
    const isOfStream = key === humidity || key === `temperature_${stream}_dry_bulb`;
    if (isOfStream && !data.calculated?.[humidity]) data[`temperature_${stream}_wet_bulb`] = null;
  }
}

/** Empties a reading. If the technician has submitted one for this furnace, that comes back. */
function empty(engine: LiveState, side: ReadingSide, key: string): void {
  const { data, source, results } = readingsOf(engine, side);
  const submitted = side === 'heating' ? submittedOf(engine, key) : undefined;
  data[key] = submitted?.value ?? null;
  source[key] = (submitted?.label as string | undefined) ?? null;
  if (submitted) results.set(key, source[key] ?? RETURNED);
}

/** Empties a reading that is neither captured nor sent, so that it can be typed, and any instrument may fill it. */
export function freeUnsent(engine: LiveState, side: ReadingSide, key: string): void {
  const { data, source, senders } = readingsOf(engine, side);
  const isSent = senders.get(key)?.label === source[key];
  if (!source[key] || OWN_SOURCES.includes(source[key]) || data[captureMark(key)] || isSent) return;
  empty(engine, side, key);
  if (side === 'cooling') forgetWetBulb(engine.data, key);
}

/** Keeps the last reading without its instrument. It can be typed anew, or cleared with the others of its flame. */
function outlast(engine: LiveState, side: ReadingSide, key: string): void {
  const { data, source } = readingsOf(engine, side);
  engine.outlasting.set(key, data[key]);
  if (isFlueGas(key) || data[captureMark(key)]) becomeResult(engine, side, key);
  else source[key] = null;
}

/** Notes that an instrument no longer sends a reading. */
export function stopSending(engine: LiveState, side: ReadingSide, key: string, label: string): void {
  const { data, source, senders } = readingsOf(engine, side);
  const sender = senders.get(key);
  if (sender?.label === label) senders.delete(key);
  const isSubmitted = side === 'heating' && !!submittedOf(engine, key);
  // The instrument's last message had no value for this reading.
  const wasSilent = !source[key] && (data[key] ?? null) === null && sender?.label === label;
  if (wasSilent && isSubmitted) return empty(engine, side, key);
  if (source[key] !== label) return;
  if (isSubmitted) freeUnsent(engine, side, key);
  else if (sender?.isResult) becomeResult(engine, side, key);
  else if (sender?.outlasts && !sender.isSaved) outlast(engine, side, key);
  else freeUnsent(engine, side, key);
}

const sentBy = (engine: LiveState, label: string) =>
  (['cooling', 'heating'] as const).flatMap((side) =>
    [...readingsOf(engine, side).senders]
      .filter(([, sender]) => sender.label === label)
      .map(([key, sender]) => ({ side, key, sender })),
  );

/** Notes that an instrument no longer sends anything from one of its slots, or from any. */
export function stopSlot(engine: LiveState, label: string, slot?: string): void {
  for (const { side, key, sender } of sentBy(engine, label))
    if (slot === undefined || sender.slot === slot) stopSending(engine, side, key, label);
}

/** Empties what an instrument sends, also if it was to stay: it was read for another furnace. */
export function dropSent(engine: LiveState, label: string): void {
  for (const { side, key, sender } of sentBy(engine, label)) {
    readingsOf(engine, side).senders.set(key, { label, slot: sender.slot });
    stopSending(engine, side, key, label);
  }
}

/**
 * Treats all instruments as if they had stopped, since what they send from now on belongs to another test. Values that
 * were calculated from their readings go, too.
 */
export function stopAll(engine: LiveState): void {
  for (const side of ['cooling', 'heating'] as const) {
    const { data, senders } = readingsOf(engine, side);
    for (const [key, { label }] of senders) {
      if (label === 'Calculated' && !data[captureMark(key)]) data[key] = null;
      stopSending(engine, side, key, label);
    }
  }
}

/** To be called when the phone is unlocked: while it was locked, no instrument was heard. */
export function listenAnew(engine: LiveState): void {
  engine.sentBefore = new Map(engine.senders.cooling);
  engine.unlocked = Date.now();
}

/** Whether a reading is still from before the phone was unlocked: its instrument has not been heard since. */
export function isAwaited({ senders, sentBefore }: LiveState, key: DataKey): boolean {
  const before = sentBefore.get(key);
  // Each packet brings a new entry, and a probe that has been silent for long has none.
  return before !== undefined && (senders.cooling.get(key) ?? before) === before;
}

/** Counts a reading as live no longer, since its instrument stays silent. */
export function stopAwaiting(engine: LiveState, key: DataKey): void {
  const sender = engine.sentBefore.get(key);
  engine.sentBefore.delete(key);
  if (sender) stopSending(engine, 'cooling', key, sender.label);
}

/** Has an instrument's last readings stay when it disconnects: the technician has submitted them. */
export function keepResults(engine: LiveState, label: string): void {
  for (const { sender } of sentBy(engine, label)) sender.isResult = true;
}

/** Has the last readings of an instrument stay that still measures, when the technician walks out of its reach. */
export function keepLast(engine: LiveState, label: string): void {
  for (const { sender } of sentBy(engine, label)) sender.outlasts = true;
}

/**
 * Empties the furnace's readings that have stayed without their instrument, once a quick test has saved them: they
 * would wait on the gauges for the next customer.
 */
export function leaveToTest({ data_heating, outlasting, senders, source_heating }: LiveState): void {
  const [data, source]: Partial<Record<string, unknown>>[] = [data_heating, source_heating];
  for (const sender of senders.heating.values()) Object.assign(sender, { isSaved: true, isResult: undefined });
  for (const [key, value] of outlasting)
    if (data[key] === value && !data[captureMark(key)] && !senders.heating.has(key as HeatingKey)) {
      data[key] = source[key] = null;
      // The temperature rise goes with the supply or return air that it was calculated from.
      const rise = key.replace(/^temperature_(supply|return)/, 'temperature_rise');
      if (!data[captureMark(rise)]) data[rise] = null;
    }
  outlasting.clear();
}

/**
 * Keeps the readings of an instrument as they are, once it has ended its test. Those that a quick test has saved go with
 * the instrument, unless the technician has submitted or captured them since.
 */
export function endTest(engine: LiveState, label: string): void {
  for (const { side, key, sender } of sentBy(engine, label))
    if (!sender.isSaved || sender.isResult) becomeResult(engine, side, key);
    else sender.hasEnded = true;
}

/** Takes the saved readings of tests that have ended off the gauges: they are the previous customer's. */
export function dropEnded(engine: LiveState): void {
  for (const [key, { hasEnded, label }] of engine.senders.heating)
    if (hasEnded) stopSending(engine, 'heating', key, label);
}

/** To be called when a customer or project begins that has no test yet: none holds what is on the gauges. */
export function forgetSaved(engine: LiveState): void {
  for (const [key, sender] of engine.senders.heating) {
    sender.isSaved = undefined;
    if (sender.hasEnded) becomeResult(engine, 'heating', key);
  }
}
