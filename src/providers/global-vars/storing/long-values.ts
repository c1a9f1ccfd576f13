import { isRecord, newKey } from '../records';
import { Unread } from './read-later';
import { isPacked, unpack, unpackBeginning } from './packing';

/** Characters of text in one part: some milliseconds of packing. */
const PART_LENGTH = 100_000;

/** Marks a reference to a long value in a record's text. */
const REFERENCE = 'long_value';

/** Some items of a long list, or a long value that is no list. What replaces a part gets a new name. */
interface Part {
  readonly name: string;
  readonly count: number;
  /** Characters, unpacked. */
  readonly length: number;
}

type Reference = [kind: Kind, ...parts: [name: string, count: number, length: number][]];

/** A list, a record, or anything else. */
type Kind = true | 'record' | false;
const kindOf = (value: unknown): Kind => Array.isArray(value) || (isRecord(value) && 'record');

/** A part as it is to be stored: its lines, or packed already. */
export type PartContent = string | readonly string[];

/** The texts of all long values. They stay packed until somebody reads them. */
export class Parts {
  private readonly contents = new Map<string, PartContent>();
  private readonly changed = new Map<string, PartContent | null>();
  private late: (() => void)[] = [];
  /** False while texts are still being read back. */
  complete = true;
  /** Called for each part that turns out to be damaged. */
  damaged: () => void = () => undefined;
  /** Damaged parts stay in the store for good. */
  private readonly untouched = new Set<string>();

  /** Undefined as long as the part has not arrived. */
  linesOf({ name, count }: Part): readonly string[] | undefined {
    const content = this.contents.get(name);
    if (content === undefined && !this.complete) return undefined;
    if (typeof content === 'object') return content;
    const lines = content !== undefined && isPacked(content) ? unpack(content) : [];
    if (lines.length === count) return lines;
    this.untouched.add(name);
    this.damaged();
    return content === undefined ? [] : unpackBeginning(content);
  }

  arrive(name: string, packed: string): void {
    if (!this.contents.has(name)) this.contents.set(name, packed);
  }

  /** Fills in what was used early, once all that is stored has arrived. */
  finish(): void {
    this.complete = true;
    for (const fill of this.late) fill();
    this.late = [];
  }

  whenComplete(fill: () => void): void {
    this.late.push(fill);
  }

  /** Whether a list or a record is in use, and perhaps edited, although its stored content has not arrived. */
  get isUsedEarly(): boolean {
    return this.late.length > 0;
  }

  add(lines: readonly string[], length: number): Part {
    const name = newKey();
    this.contents.set(name, lines);
    this.changed.set(name, lines);
    return { name, count: lines.length, length };
  }

  drop({ name }: Part): void {
    this.contents.delete(name);
    if (!this.untouched.has(name)) this.changed.set(name, null);
  }

  /** The parts that have changed since the last call, by name; null for those that nobody needs any more. */
  takeChanged(): Map<string, PartContent | null> {
    const changed = new Map(this.changed);
    this.changed.clear();
    return changed;
  }

  /** Keeps a part as it was stored: packed, it takes less memory than its lines. */
  keepPacked(name: string, packed: string): void {
    if (this.contents.has(name)) this.contents.set(name, packed);
  }
}

/** Something that is to be stored depends on texts that have not been read back yet. */
export class StillArriving extends Error {}

/** A field of a record that is too long to be written with every change around it, such as a project's tests. */
export class LongValue extends Unread {
  private constructor(
    private readonly store: Parts,
    private readonly kind: Kind,
    private parts: readonly Part[],
    /** Its items as they are stored, once they have been needed. */
    private lines?: readonly string[],
  ) {
    super();
  }

  static of(value: unknown, store: Parts): LongValue {
    const texts = textsOf(value);
    return new LongValue(store, kindOf(value), divide(texts, store), texts);
  }

  /** The long value that a field of a record's text refers to. */
  static referredTo(field: unknown, store: Parts): LongValue | undefined {
    const reference = (field as Record<string, Reference | undefined> | null)?.[REFERENCE];
    if (!Array.isArray(reference)) return undefined;
    const [kind, ...parts] = reference;
    return new LongValue(
      store,
      kind,
      parts.map(([name, count, length]) => ({ name, count, length })),
    );
  }

  override get reference(): Record<string, Reference> {
    const parts = this.parts.map(({ name, count, length }): [string, number, number] => [name, count, length]);
    return { [REFERENCE]: [this.kind, ...parts] };
  }

  get partNames(): string[] {
    return this.parts.map(({ name }) => name);
  }

  read(): unknown {
    if (this.stored()) return this.value();
    if (!this.kind) return undefined;
    const begun = this.kind === true ? [] : {};
    this.store.whenComplete(() => addStored(begun, this.value()));
    return begun;
  }

  /** The value as it was last stored; also once another one has taken its place, if it has been looked at before. */
  get content(): unknown {
    if (!this.stored()) throw new StillArriving();
    return this.value();
  }

  /** Undefined as long as a part has not arrived. */
  private stored(): readonly string[] | undefined {
    if (this.lines) return this.lines;
    const found = this.parts.map((part) => this.store.linesOf(part));
    if (found.includes(undefined)) return undefined;
    this.lines = (found as string[][]).flat();
    // What is left of damaged parts is stored anew.
    if (this.lines.length !== countOf(this.parts)) this.parts = [];
    return this.lines;
  }

  private value(): unknown {
    const items = (this.stored() ?? []).map((line) => JSON.parse(line) as unknown);
    return this.kind === true ? items : items[0];
  }

  /** What is to be stored for an edited value: this one itself when nothing has changed. */
  replacedBy(value: unknown): LongValue {
    const kind = kindOf(value);
    const texts = textsOf(value);
    const stored = this.stored();
    if (!stored) throw new StillArriving();
    const before = this.parts.length ? stored : [];
    const shorter = Math.min(texts.length, before.length);
    let start = 0;
    while (start < shorter && texts[start] === before[start]) start++;
    if (start === texts.length && start === before.length && kind === this.kind) return this;
    let end = 0;
    while (end < shorter - start && texts.at(-1 - end) === before.at(-1 - end)) end++;

    // Whole parts before and behind the change stay; a short one before it takes up what follows.
    const first = this.parts.slice(0, fitting(this.parts, start));
    while (first.length && first.at(-1)!.length < PART_LENGTH / 2) first.pop();
    const others = this.parts.slice(first.length);
    const last = others.slice(others.length - fitting([...others].reverse(), end));
    for (const part of others.slice(0, others.length - last.length)) this.store.drop(part);
    const middle = texts.slice(countOf(first), texts.length - countOf(last));
    return new LongValue(this.store, kind, [...first, ...divide(middle, this.store), ...last], texts);
  }

  drop(): void {
    for (const part of this.parts) this.store.drop(part);
  }
}

/** Adds a stored list or record, which has arrived late, to what was written in its place meanwhile: that counts. */
function addStored(begun: unknown, stored: unknown): void {
  if (Array.isArray(begun) && Array.isArray(stored)) begun.unshift(...(stored as unknown[]));
  else if (isRecord(begun) && isRecord(stored))
    for (const [field, value] of Object.entries(stored))
      if (!begun[field]) begun[field] = value;
      else addStored(begun[field], value);
}

const textsOf = (value: unknown): string[] =>
  (Array.isArray(value) ? value : [value]).map((item) => JSON.stringify(item) ?? 'null');

const countOf = (parts: readonly Part[]): number => parts.reduce((sum, { count }) => sum + count, 0);

/** How many of the parts hold no more than that many items together. */
function fitting(parts: readonly Part[], items: number): number {
  let left = items;
  const end = parts.findIndex(({ count }) => (left -= count) < 0);
  return end < 0 ? parts.length : end;
}

function divide(texts: readonly string[], store: Parts): Part[] {
  const parts: Part[] = [];
  for (let at = 0; at < texts.length;) {
    const start = at;
    let length = 0;
    do length += texts[at++].length;
    while (at < texts.length && length + texts[at].length <= PART_LENGTH);
    parts.push(store.add(texts.slice(start, at), length));
  }
  return parts;
}
