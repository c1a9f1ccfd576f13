const RESET = 0;
const RUNNING = 1;
const STOPPED = 2;

/** A stopwatch that shows tenths of a second. */
export class Timer {
  /** ms, as of the last tick. */
  time = 0;
  readonly delay = 100;
  /** 0 reset, 1 running, 2 stopped. */
  setting: typeof RESET | typeof RUNNING | typeof STOPPED = RESET;
  /** Seconds, such as "12.3"; the number 0 before it ever ran. */
  display: string | 0 = 0;
  /** The time of the last tick, ms since 1970. */
  offset = 0;
  private tick?: ReturnType<typeof setInterval>;

  /** From zero, or from an earlier moment, ms since 1970. */
  start(since = Date.now()): void {
    if (this.tick !== undefined) return;
    this.time = 0;
    this.setting = RUNNING;
    this.offset = since;
    this.tick = setInterval(() => this.count(), this.delay);
  }

  stop(): void {
    if (this.tick === undefined) return;
    clearInterval(this.tick);
    this.tick = undefined;
    this.setting = STOPPED;
  }

  reset(): void {
    this.stop();
    this.time = this.offset = 0;
    this.setting = RESET;
    this.display = '0.0';
  }

  private count(): void {
    const now = Date.now();
    this.time += now - this.offset;
    this.offset = now;
    this.display = (this.time / 1000).toFixed(1);
  }
}
