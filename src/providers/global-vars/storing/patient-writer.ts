import { firstValueFrom, Subject } from 'rxjs';
import { breathe } from '../../../platform/breathe';
import type { KeyValueStore } from '../../../platform/key-value-store';

/** ms of work between two looks at the screen. */
const SLICE = 10;
/** ms until the device is asked again to take what it refused, for want of space for example. */
const RETRY_DELAY = 30_000;

/** A value that is still to be made when it is written; null removes the key. */
export type Writable = () => unknown;

/** Writes what changes together in one go, and repeats what the device refuses: until then it exists only in memory. */
export class PatientWriter {
  /** Tells that the device takes no data: once until it has taken all again, and anew when the user saves by hand. */
  readonly refused = new Subject<void>();

  /** By key: what the store does not hold yet. */
  private readonly unwritten = new Map<string, Writable>();
  private writing = Promise.resolve(true);
  private nextWrite?: Promise<boolean>;

  private refusing = false;
  private retry?: ReturnType<typeof setTimeout>;
  private readonly accepted = new Subject<void>();
  /** Others that wait for the device to take data again. */
  private waiting = 0;

  constructor(
    private readonly values: KeyValueStore,
    /** Writes everything that is in memory. */
    private readonly writeAgain: () => void,
  ) {}

  /** Has a value written together with all others that are noted until the next write begins. */
  note(key: string, value: Writable): void {
    this.unwritten.set(key, value);
  }

  /** One write at a time; whoever asks for one while another goes on shares the next. False when it was refused. */
  write(): Promise<boolean> {
    return (this.nextWrite ??= this.writing.then(() => {
      this.nextWrite = undefined;
      return (this.writing = this.writeAll());
    }));
  }

  private async writeAll(): Promise<boolean> {
    const noted = [...this.unwritten];
    const values = new Map<string, unknown>();
    let started = performance.now();
    try {
      for (const [key, value] of noted) {
        values.set(key, await value());
        if (performance.now() - started < SLICE) continue;
        await breathe();
        started = performance.now();
      }
      if (values.size) await this.values.change(values);
    } catch (error) {
      warn(error);
      return this.noteResult(false);
    }
    for (const [key, value] of noted) if (this.unwritten.get(key) === value) this.unwritten.delete(key);
    return this.noteResult(true);
  }

  /** Writes a single value at once. One that the device refuses goes along with the next write. */
  async keep(key: string, value: unknown): Promise<void> {
    try {
      await this.values.set(key, value);
      this.unwritten.delete(key);
    } catch (error) {
      warn(error);
      this.note(key, () => value);
      this.noteResult(false);
    }
  }

  /**
   * Repeats anybody's write until the device takes it; false counts as refused. After a tap, the user is told of a
   * refusal even if he was told of an earlier one.
   */
  async keepTrying(write: () => Promise<unknown>, isTapped = false): Promise<void> {
    if (isTapped) this.refusing = false;
    const succeeds = () =>
      write().then(
        (kept) => kept !== false,
        (error: unknown) => {
          warn(error);
          return false;
        },
      );
    while (!(await succeeds())) {
      this.waiting++;
      this.noteResult(false);
      await firstValueFrom(this.accepted);
      this.waiting--;
    }
  }

  /** Notes whether the device took a write. What it refused is written again later. */
  noteResult(kept: boolean): boolean {
    clearTimeout(this.retry);
    if (kept) {
      this.accepted.next();
      if (!this.waiting) this.refusing = false;
      return true;
    }
    this.retry = setTimeout(this.writeAgain, RETRY_DELAY);
    const isNews = !this.refusing;
    this.refusing = true;
    if (isNews) this.refused.next();
    return false;
  }
}

const warn = (error: unknown): void => console.warn('Not stored yet', error);
