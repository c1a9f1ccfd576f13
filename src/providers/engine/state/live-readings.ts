import type { Data, HeatingData, HeatingSource, Source } from './families';
import type { HeatingKey } from './heating-keys';
import { captureMark, type DataKey } from './keys';
import { THERMOSTAT } from './probe-sources';

/** The instrument that sends a reading now: its family's label, and the slot there. */
export interface Sender {
  label: string;
  slot: string | null;
  /** The user has submitted it, though it still changes. */
  isResult?: boolean;
}
export interface Senders {
  cooling: Map<DataKey, Sender>;
  heating: Map<HeatingKey, Sender>;
}
export type Side = keyof Senders;

/** What the engine looks up or works out itself. */
const OWN_SOURCES: readonly unknown[] = ['Weather', 'Calculated'];

/** The engine's readings, and where they come from. */
export interface LiveState {
  data: Data;
  source: Source;
  data_heating: HeatingData;
  source_heating: HeatingSource;
  senders: Senders;
}

interface Readings {
  data: Partial<Record<string, unknown>>;
  source: Partial<Record<string, string | null>>;
  senders: Map<string, Sender>;
}

/** The engine's families are replaced as a whole, so they are looked up each time. */
const readingsOf = (engine: LiveState, side: Side): Readings =>
  side === 'cooling'
    ? { data: engine.data, source: engine.source, senders: engine.senders.cooling }
    : { data: engine.data_heating, source: engine.source_heating, senders: engine.senders.heating };

/**
 * Whether an instrument may make a reading its own: the first one to send it keeps it, but what the engine or a
 * program has filled in gives way to any.
 */
export function isFree(engine: LiveState, side: Side, key: string): boolean {
  const { data, source } = readingsOf(engine, side);
  if (!source[key]) return true;
  return (source[key] === THERMOSTAT || OWN_SOURCES.includes(source[key])) && !data[captureMark(key)];
}

/** Notes that an instrument sends a reading. One that belongs to another instrument stays that one's. */
export function noteSender(engine: LiveState, side: Side, key: string, sender: Sender): void {
  const { source, senders } = readingsOf(engine, side);
  if (source[key] === sender.label) senders.set(key, { ...sender, isResult: senders.get(key)?.isResult });
}

/**
 * A reading that nobody has captured and no instrument sends is free: it is gone, can be typed, and any other
 * instrument may take its place.
 */
export function freeUnsent(engine: LiveState, side: Side, key: string): void {
  const { data, source, senders } = readingsOf(engine, side);
  const isSent = senders.get(key)?.label === source[key];
  if (!source[key] || OWN_SOURCES.includes(source[key]) || data[captureMark(key)] || isSent) return;
  data[key] = source[key] = null;
}

/** An instrument no longer sends a reading. */
export function stopSending(engine: LiveState, side: Side, key: string, label: string): void {
  const { source, senders } = readingsOf(engine, side);
  const sender = senders.get(key);
  if (sender?.label === label) senders.delete(key);
  if (source[key] === label && !sender?.isResult) freeUnsent(engine, side, key);
}

const sentBy = (engine: LiveState, label: string) =>
  (['cooling', 'heating'] as const).flatMap((side) =>
    [...readingsOf(engine, side).senders]
      .filter(([, sender]) => sender.label === label)
      .map(([key, sender]) => ({ side, key, sender })),
  );

/** An instrument no longer sends anything from one of its slots, or from any. */
export function stopSlot(engine: LiveState, label: string, slot?: string): void {
  for (const { side, key, sender } of sentBy(engine, label))
    if (slot === undefined || sender.slot === slot) stopSending(engine, side, key, label);
}

/** What an instrument has sent is the result of a test, and outlasts the link. */
export function keepResults(engine: LiveState, label: string): void {
  for (const { sender } of sentBy(engine, label)) sender.isResult = true;
}

/** An instrument has ended its test: the readings stay as they are. */
export function endTest(engine: LiveState, label: string): void {
  for (const { side, key } of sentBy(engine, label)) readingsOf(engine, side).senders.delete(key);
}
