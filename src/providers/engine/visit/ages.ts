import { VISIT_LENGTH } from '../state/visit-length';
import { isRecord, type EquipmentRecord } from '../../global-vars/records';
import { sumsOfLines } from '../../global-vars/storing/marks';
import type { Values } from '../state/held-readings';

/** A text by which values are compared: 4 and "4" are the same, and so is a refrigerant with its colour and without. */
export const textOf = (value: unknown): string =>
  isRecord(value) && 'name' in value
    ? String(value['name'])
    : typeof value === 'object'
      ? JSON.stringify(value)
      : `${value}`;

/** Stands before the name of a field of the quick tests' project. */
export const OF_PROJECT = 'project.';
/** Stands before the name of an answer to a program's questions. */
export const OF_FORMS = `${OF_PROJECT}forms.`;

/**
 * A name for each line of the notes, by which `Ages` notes when it was written. Equal lines are numbered: which of them
 * is older doesn't matter.
 */
export function namesOfLines(notes: unknown): string[] {
  const sums = sumsOfLines(notes);
  return sums.map(
    (sum, index) => `${OF_PROJECT}notes ${sums.slice(0, index).filter((one) => one === sum).length}${sum}`,
  );
}

/** Whether a name stands for something about the customer, and not for a reading. */
const isOfCustomer = (name: string): boolean =>
  ['customer', 'entering', 'found', 'nameplate', 'named'].includes(name) || name.startsWith(OF_PROJECT);

/** Whether a name stands for something that the technician has entered, readings excepted. */
export const isEntry = (name: string): boolean =>
  ['entering', 'named', 'nameplate'].includes(name) || name.startsWith(OF_PROJECT);

const isReading = (name: string): boolean => /^data(_heating)?\./.test(name);

/**
 * Notes when each value in the quick tests was entered: its time, in ms, not its age. What is older than the present
 * visit is a previous customer's.
 */
export class Ages {
  private readonly known = new Map<string, { time: number; text?: string }>();

  /**
   * When each nameplate was entered, and what the system's record said before: the next customer's nameplate is written
   * over the previous one.
   */
  private plates: { time: number; before?: string }[] = [];

  /** How many customers have begun since the app was started. */
  customers = 0;

  /** When the present customer began, ms, if the phone has noticed that the previous one's house was left; else 0. */
  began = 0;

  /** How often an unchanged value was entered anew: its new age has to be stored, too. */
  renewals = 0;

  constructor(private readonly now: () => number) {}

  /** Notes what has changed since the last call, as entered just now. Called each second. */
  note(values: Values): void {
    for (const name of this.known.keys()) if (values[name] === undefined) this.known.delete(name);
    for (const [name, value] of Object.entries(values)) {
      if (value === undefined) continue;
      const text = textOf(value);
      const before = this.known.get(name);
      // After a restart only the age is known, and not the value: the first one that is seen keeps that age.
      const isNew = !before || (before.text ?? text) !== text;
      const time = isNew ? this.now() : before.time;
      this.known.set(name, { text, time });
      if (name === 'nameplate' && isNew) this.plates.push({ time, before: this.known.get('system')?.text });
    }
  }

  readonly isFresh = (name: string): boolean =>
    Math.abs(this.now() - (this.known.get(name)?.time ?? this.now())) < VISIT_LENGTH;

  /** Whether the value of that name was entered at that time or later, ms. */
  readonly isSince = (time: number, name: string): boolean => (this.known.get(name)?.time ?? 0) >= time;

  /** Whether any reading was typed or captured after that, ms. */
  readonly isReadSince = (time: number): boolean =>
    [...this.known].some(([name, { time: read }]) => isReading(name) && read > time);

  /** Whether nothing has changed for four hours, so that the next entry is about another customer. */
  get isOver(): boolean {
    return this.known.size > 0 && ![...this.known.keys()].some(this.isFresh);
  }

  /** When nameplates were entered since the app was started, ms. */
  get ofNameplate(): number[] {
    return this.plates.map(({ time }) => time);
  }

  /** What the system's record said before a nameplate was entered at that time or later. */
  systemBefore(since: number): EquipmentRecord | undefined {
    const next = this.plates.find(({ time }) => time >= since);
    return next && (Object.fromEntries(JSON.parse(next.before ?? '[]') as [string, unknown][]) as EquipmentRecord);
  }

  /**
   * Whether some readings are older than a visit, and so a previous customer's. The system and the customer's name may
   * be older: they count as long as somebody works with them.
   */
  get hasOldReadings(): boolean {
    const isOld = (name: string) => name !== 'system' && !isOfCustomer(name) && !this.isFresh(name);
    return this.isOver || [...this.known.keys()].some(isOld);
  }

  /** Lets a value count as entered just now, though it hasn't changed. */
  renew(name: string): void {
    if (!this.known.has(name)) return;
    this.known.set(name, { time: this.now() });
    this.renewals++;
  }

  /**
   * Forgets the nameplates that were entered `since` then, ms: a project has taken that system along. The record says
   * again what it said before, which counts as entered when it was, at the time `before` at the latest, ms.
   */
  forgetSystem(since: number, before: number): void {
    this.plates = this.plates.filter(({ time }) => time < since);
    const entered = { nameplate: this.plates.at(-1)?.time ?? before, system: before };
    for (const [name, time] of Object.entries(entered))
      if (this.known.has(name)) this.known.set(name, { time: Math.min(time, this.times[name]) });
  }

  /**
   * Begins the next customer. `isEntered`: the technician has entered or chosen him; `began`: see there. What the app
   * changes in the records now is no entry: the next call of `note` takes them as they are then. Only a reading that
   * changes by then was typed.
   */
  beginNextCustomer(isEntered: boolean, began = 0): void {
    this.customers++;
    this.began = began;
    this.plates = [];
    for (const name of ['customer', 'found', 'named']) this.known.delete(name);
    if (isEntered) for (const name of ['customer', 'named']) this.known.set(name, { time: this.now() });
    for (const [name, { time }] of this.known)
      if (!isOfCustomer(name) && !isReading(name)) this.known.set(name, { time });
  }

  /** Lets the present customer count as named at that time, ms. */
  noteNamed(time: number): void {
    this.known.set('named', { time });
  }

  /**
   * To be called before somebody corrects what was entered earlier. The returned function ends that: what was corrected
   * counts as entered when it was entered first, or else at the time `entered`, ms. `values`: what the quick tests hold
   * now, if they are active.
   */
  beginCorrection(): (entered: number, values?: Values) => void {
    const { customers, plates, times } = this;
    const platesBefore = [...plates];
    return (entered, values) => {
      // The next customer has begun meanwhile.
      if (customers !== this.customers) return;
      if (values) this.note(values);
      this.plates = platesBefore;
      for (const name of this.known.keys())
        if (!isReading(name)) this.known.set(name, { time: times[name] ?? entered });
    };
  }

  /** When the values were entered that are stored in the records, and not with the readings, ms. */
  get ofRecords(): object {
    return Object.fromEntries(Object.entries(this.times).filter(([name]) => name === 'system' || isOfCustomer(name)));
  }

  /** When anything was entered last, ms. */
  get newest(): number {
    return Math.max(...Object.values(this.times));
  }

  /** When each value was entered, ms. */
  get times(): Record<string, number> {
    return Object.fromEntries([...this.known].map(([name, { time }]) => [name, time]));
  }

  /** Takes back the stored times at the app's start: if the visit is over, only of what is known about its customer. */
  restore(times: Record<string, number>, goesOn: boolean): void {
    for (const [name, time] of Object.entries(times)) if (goesOn || isOfCustomer(name)) this.known.set(name, { time });
  }
}
