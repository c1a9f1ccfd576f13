import type { BleCentral } from '../../../../platform/ble-central';
import type { Timer } from '../../connection/driver';
import { CALDRIX } from './caldrix';

const SERVICE = CALDRIX.kind;
const COMMANDS = '49efe9f2-94e6-11e5-8994-feff819cdc9f';
const REPLIES = '82a395cc-94e7-11e5-8994-feff819cdc9f';

/** One link with the analyzer: its delayed steps and its frames in their order. All of it ends with the link. */
export class AnalyzerLink {
  isUp = true;
  private readonly timers = new Set<Timer>();
  private last: Promise<void> = Promise.resolve();
  private waiting = 0;

  constructor(
    private readonly ble: BleCentral,
    readonly id: string,
  ) {}

  /** Whether a frame is still on its way, or waits for its turn. */
  get isBusy(): boolean {
    return this.waiting > 0;
  }

  after(ms: number, step: () => void): Timer {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      step();
    }, ms);
    this.timers.add(timer);
    return timer;
  }

  cancel(timer: Timer | undefined): void {
    clearTimeout(timer);
    if (timer !== undefined) this.timers.delete(timer);
  }

  /** Frames go out one after another, each as a whole. */
  inTurn(send: () => Promise<void>): void {
    this.waiting++;
    this.last = this.last
      .then(() => (this.isUp ? send() : undefined))
      .catch((error: unknown) => console.info('A command did not reach the analyzer', error))
      .finally(() => this.waiting--);
  }

  /** Tells whether the bytes arrived. */
  async write(bytes: Uint8Array): Promise<boolean> {
    try {
      await this.ble.write(this.id, SERVICE, COMMANDS, bytes);
      return true;
    } catch (error) {
      console.info('The analyzer did not take a command', error);
      return false;
    }
  }

  listen(take: (piece: Uint8Array) => void): void {
    this.ble.notify(
      this.id,
      SERVICE,
      REPLIES,
      (piece) => {
        if (this.isUp) take(piece);
      },
      (error) => console.info('The replies of the analyzer do not come', error),
    );
  }

  end(): void {
    this.isUp = false;
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }
}
