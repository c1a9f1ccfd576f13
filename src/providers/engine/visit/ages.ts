import { VISIT } from '../state/charge-progress';
import { isRecord, type EquipmentRecord } from '../../global-vars/records';
import { sumsOfLines } from '../../global-vars/storing/marks';
import type { Values } from '../state/held-readings';

/** Values are the same however they are written: 4 and "4", a refrigerant with its colour and without. */
export const textOf = (value: unknown): string =>
  isRecord(value) && 'name' in value
    ? String(value['name'])
    : typeof value === 'object'
      ? JSON.stringify(value)
      : `${value}`;

/** Before the name of a field that the quick tests' project holds. */
export const OF_PROJECT = 'project.';
/** Before that of an answer to a program's questions. */
export const OF_FORMS = `${OF_PROJECT}forms.`;

/** Each line of its notes has an age. Of two that are alike it doesn't matter which is whose. */
export function agesOfLines(notes: unknown): string[] {
  const sums = sumsOfLines(notes);
  return sums.map(
    (sum, index) => `${OF_PROJECT}notes ${sums.slice(0, index).filter((one) => one === sum).length}${sum}`,
  );
}

/** These tell whose the visit is, and are no readings. */
const isOfCustomer = (name: string): boolean =>
  ['customer', 'entering', 'found', 'nameplate', 'named'].includes(name) || name.startsWith(OF_PROJECT);

/** Beside the readings, somebody has entered these. */
export const isEntry = (name: string): boolean =>
  ['entering', 'named', 'nameplate'].includes(name) || name.startsWith(OF_PROJECT);

/** Since when the quick tests hold what they hold. After a visit it belongs to an earlier customer. */
export class Ages {
  private readonly known = new Map<string, { time: number; text?: string }>();

  /** Each change of the nameplate, and what was known of the system before: the next customer's is written over it. */
  private plates: { time: number; before?: string }[] = [];

  constructor(private readonly now: () => number) {}

  /** Run it often: what has changed is new. */
  note(values: Values): void {
    for (const name of this.known.keys()) if (values[name] === undefined) this.known.delete(name);
    for (const [name, value] of Object.entries(values)) {
      if (value === undefined) continue;
      const text = textOf(value);
      const before = this.known.get(name);
      // After a restart the first value is the one from before.
      const isNew = !before || (before.text ?? text) !== text;
      const time = isNew ? this.now() : before.time;
      this.known.set(name, { text, time });
      if (name === 'nameplate' && isNew) this.plates.push({ time, before: this.known.get('system')?.text });
    }
  }

  readonly isFresh = (name: string): boolean =>
    Math.abs(this.now() - (this.known.get(name)?.time ?? this.now())) < VISIT;

  /** It was entered then, or later. */
  readonly isSince = (time: number, name: string): boolean => (this.known.get(name)?.time ?? 0) >= time;

  /** Something was measured after that. */
  readonly isReadSince = (time: number): boolean =>
    [...this.known].some(([name, { time: read }]) => /^data(_heating)?\./.test(name) && read > time);

  /** Nothing has changed for the length of a visit: whoever comes next is another customer. */
  get isOver(): boolean {
    return this.known.size > 0 && ![...this.known.keys()].some(this.isFresh);
  }

  /** When the nameplate was entered, as far as this run of the app knows. */
  get ofNameplate(): number[] {
    return this.plates.map(({ time }) => time);
  }

  /** What was known of the system until another nameplate was entered, at that time or later. */
  systemBefore(since: number): EquipmentRecord | undefined {
    const next = this.plates.find(({ time }) => time >= since);
    return next && (Object.fromEntries(JSON.parse(next.before ?? '[]') as [string, unknown][]) as EquipmentRecord);
  }

  /** Some readings are an earlier customer's. The system and the customer count as long as somebody works with them. */
  get hasOldReadings(): boolean {
    const isOld = (name: string) => name !== 'system' && !isOfCustomer(name) && !this.isFresh(name);
    return this.isOver || [...this.known.keys()].some(isOld);
  }

  /** From now on it is another one. */
  renew(name: string): void {
    if (this.known.has(name)) this.known.set(name, { time: this.now() });
  }

  /** What was entered of the system since then has gone along with a project. What is there again was known by `before`. */
  forgetSystem(since: number, before: number): void {
    this.plates = this.plates.filter(({ time }) => time < since);
    for (const name of ['nameplate', 'system']) if (this.known.has(name)) this.known.set(name, { time: before });
  }

  /** Another customer is served, who may have a name. What the app has just changed for him was not entered by anybody. */
  turn(isNamed: boolean): void {
    this.plates = [];
    for (const name of ['customer', 'found', 'named']) this.known.delete(name);
    if (isNamed) for (const name of ['customer', 'named']) this.known.set(name, { time: this.now() });
    for (const [name, { time }] of this.known) if (!isOfCustomer(name)) this.known.set(name, { time });
  }

  /** Of what lies in the records, and not among the readings. */
  get ofRecords(): object {
    return Object.fromEntries(Object.entries(this.times).filter(([name]) => name === 'system' || isOfCustomer(name)));
  }

  /** When anything was entered last, ms. */
  get newest(): number {
    return Math.max(...Object.values(this.times));
  }

  get times(): Record<string, number> {
    return Object.fromEntries([...this.known].map(([name, { time }]) => [name, time]));
  }

  /** Of a visit that is over, only whose it was. */
  restore(times: Record<string, number>, goesOn: boolean): void {
    for (const [name, time] of Object.entries(times)) if (goesOn || isOfCustomer(name)) this.known.set(name, { time });
  }
}
