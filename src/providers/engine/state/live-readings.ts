import type { Collaborators } from './collaborators';
import type { Data, HeatingData, HeatingSource, Source } from './families';
import type { HeatingKey } from './heating-keys';
import { captureMark, type DataKey, type Reading } from './keys';
import { isFlueGas } from './heating-keys';
import { THERMOSTAT } from './probe-sources';
import { RETURNED, submittedOf, type SubmittedReadings } from './submitted-readings';

/**
 * The instrument that sends a reading now: its family's label, and the slot there. What becomes of the reading:
 *
 *                                          the instrument disconnects       its test ends
 *     nobody has kept it                   it goes, unless it `outlasts`    it stays
 *     submitted                            it stays                         it stays
 *     saved by a quick test                it goes                          it stays until the instrument disconnects
 *     submitted, then saved by one         it stays for this customer       it stays for this customer
 */
export interface Sender {
  label: string;
  slot: string | null;
  /** The technician has submitted the reading, though it goes on changing. */
  isResult?: boolean;
  /** The instrument goes on with another stage, or is out of the technician's reach: its last reading stays. */
  outlasts?: boolean;
  /** When a quick test has saved the reading, ms; undefined once it is submitted anew, or measured at another flue. */
  saved?: number;
  /** A saved reading that is no longer sent. The next customer begins without it. */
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

/** The analyzer whose results stay on the gauges when its test ends. */
export const ANALYZER = 'Caldrix';

/** What the engine looks up or works out itself. */
const OWN_SOURCES: readonly unknown[] = ['Weather', 'Calculated'];
export const isOwnLabel = (label: unknown): boolean => OWN_SOURCES.includes(label);

/** What a combustion analyzer measures, until its test ends. */
export interface Analyzing {
  /** Since when, ms: another flue is something new. */
  since: number;
  /** The technician has gone on to another furnace: of the one that he has left, the key of its system. */
  left?: { system?: string };
  /** The last flue gas before its oxygen began to rise, with its labels (`rising-oxygen.ts`). */
  flue?: Map<HeatingKey, [reading: Reading, label: string | null | undefined]>;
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
  // What an analyzer measures anew takes the place of what was submitted.
  const wasResult = sender.label === ANALYZER && results.get(key) === ANALYZER && !engine.outlasting.has(key);
  const { hasEnded, isResult = wasResult, saved } = senders.get(key) ?? {};
  senders.set(key, hasEnded ? sender : { ...sender, isResult, saved });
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
  if (sender?.label === label && sender.saved && sender.isResult) {
    sender.hasEnded = true;
    return;
  }
  if (sender?.label === label) senders.delete(key);
  const isSubmitted = side === 'heating' && !!submittedOf(engine, key);
  // The instrument's last message had no value for this reading.
  const wasSilent = !source[key] && (data[key] ?? null) === null && sender?.label === label;
  if (wasSilent && isSubmitted) return empty(engine, side, key);
  if (source[key] !== label) return;
  if (isSubmitted) freeUnsent(engine, side, key);
  else if (sender?.isResult) becomeResult(engine, side, key);
  else if (sender?.outlasts && !sender.saved) outlast(engine, side, key);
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

/** Empties a reading, also if it was to stay. */
function drop(engine: LiveState, side: ReadingSide, key: string, { label, slot }: Sender): void {
  readingsOf(engine, side).senders.set(key, { label, slot });
  stopSending(engine, side, key, label);
}

/** Empties what an instrument sends: it was read for another furnace. */
export function dropSent(engine: LiveState, label: string): void {
  for (const { side, key, sender } of sentBy(engine, label)) drop(engine, side, key, sender);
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

/**
 * Has an instrument's last readings stay when it disconnects: the technician has submitted them. What it has left of a
 * saved test may be the previous customer's.
 */
export function keepResults(engine: LiveState, label: string): void {
  for (const { sender } of sentBy(engine, label))
    if (!sender.hasEnded) Object.assign(sender, { isResult: true, saved: undefined });
}

/** Has the last readings of an instrument stay that still measures, when the technician walks out of its reach. */
export function keepLast(engine: LiveState, label: string): void {
  for (const { sender } of sentBy(engine, label)) sender.outlasts = true;
}

/**
 * Notes that a quick test has saved the furnace's readings. Those that have stayed without their instrument would wait on
 * the gauges for the next customer, and go. What was submitted stays until then, since the test may be corrected.
 */
export function leaveToTest(engine: LiveState & { collaborators: Pick<Collaborators, 'clock'> }): void {
  const { collaborators, data_heating, outlasting, results, senders, source_heating } = engine;
  const [data, source]: Partial<Record<string, unknown>>[] = [data_heating, source_heating];
  const saved = collaborators.clock.now();
  for (const [key, value] of outlasting)
    if (data[key] === value && !data[captureMark(key)] && !senders.heating.has(key as HeatingKey)) {
      data[key] = source[key] = null;
      // The temperature rise goes with the supply or return air that it was calculated from.
      const rise = key.replace(/^temperature_(supply|return)/, 'temperature_rise');
      if (!data[captureMark(rise)]) data[rise] = null;
    }
  outlasting.clear();
  for (const sender of senders.heating.values()) sender.saved = saved;
  for (const [key, label] of results.heating)
    if (label === ANALYZER && source[key] === label && !data[captureMark(key)]) {
      results.heating.delete(key);
      senders.heating.set(key as HeatingKey, { label, slot: null, isResult: true, saved, hasEnded: true });
    }
}

/** Keeps the readings of an instrument as they are, once it has ended its test. */
export function endTest(engine: LiveState, label: string): void {
  for (const { side, key, sender } of sentBy(engine, label))
    if (sender.saved) sender.hasEnded = true;
    else becomeResult(engine, side, key);
}

/** What was submitted of a furnace, and then saved by a quick test. */
export type SavedResult = readonly [key: HeatingKey, value: Reading, sender: Sender];

export const savedResults = ({ analyzing, data_heating, senders, source_heating }: LiveState): SavedResult[] =>
  [...senders.heating]
    .filter(([key, { isResult, label, saved }]) => saved && isResult && source_heating[key] === label)
    .map(([key, sender]) => {
      const [value] = analyzing?.flue?.get(key) ?? [data_heating[key]];
      return [key, value, { ...sender, hasEnded: true }];
    });

/** Puts them back on the gauges after a restart. */
export function returnResults(
  { data_heating, senders, source_heating }: LiveState,
  kept: readonly SavedResult[],
): void {
  for (const [key, value, sender] of kept) {
    [data_heating[key], source_heating[key]] = [value, sender.label];
    senders.heating.set(key, sender);
  }
}

/**
 * Takes what was saved until then, ms, and is no longer sent off the gauges: it is the previous customer's. True if there
 * was anything.
 */
export function dropEnded(engine: LiveState, until = Infinity): boolean {
  const ended = [...engine.senders.heating].filter(([, { hasEnded, saved = 0 }]) => hasEnded && saved <= until);
  for (const [key, sender] of ended) drop(engine, 'heating', key, sender);
  return ended.length > 0;
}

/** Lets a reading count as measured just now: no test holds it yet, and nobody has submitted it. */
export function renewSaved(sender: Sender): void {
  if (sender.saved) sender.isResult = sender.saved = undefined;
}

/** To be called when a customer or project begins that has no test yet: none holds what is on the gauges. */
export function forgetSaved(engine: LiveState): void {
  for (const [key, sender] of engine.senders.heating) {
    renewSaved(sender);
    if (sender.hasEnded) becomeResult(engine, 'heating', key);
  }
}
