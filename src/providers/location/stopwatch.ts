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
  /** The same by a clock that nobody can set. */
  private steadyOffset = 0;
  private tick?: ReturnType<typeof setInterval>;

  /** From zero, or from an earlier moment, ms since 1970. */
  start(since = Date.now()): void {
    if (this.tick !== undefined) return;
    this.time = 0;
    this.setting = RUNNING;
    // The device's clock may have been set back since.
    this.offset = Math.min(since, Date.now());
    this.steadyOffset = performance.now();
    this.tick = setInterval(() => this.count(), this.delay);
  }

  stop(): void {
    if (this.tick === undefined) return;
    // A busy phone may owe a tick.
    if (this.sinceTick() > this.delay) this.count();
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

  /** The steady clock stands still while some phones sleep, and the device's own can be set back: the longer time counts. */
  private sinceTick(): number {
    return Math.max(Date.now() - this.offset, performance.now() - this.steadyOffset);
  }

  private count(): void {
    this.time += this.sinceTick();
    this.offset = Date.now();
    this.steadyOffset = performance.now();
    this.display = (this.time / 1000).toFixed(1);
  }
}
