import type { GlobalVars } from '../../global-vars/global-vars';

/** ms; the pass is dear and readings arrive by the hundred. */
const PASS_EVERY = 900;

/** Runs one calculation pass at a time for all families together: at most one in 900 ms. */
export function runThrottled(stamps: Pick<GlobalVars, 'timeNow' | 'timeForLog'>, pass: () => void): void {
  const now = Date.now();
  stamps.timeNow = now;
  // A clock that was set back must not hold up the next pass.
  if (Math.abs(now - stamps.timeForLog) < PASS_EVERY) return;
  stamps.timeForLog = now;
  pass();
}
