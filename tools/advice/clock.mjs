// A clock that a script moves on itself. Node's own mocked timers lose a timer when an interval ends itself.

const timers = new Map();
let now = 0;
let last = 0;

const start = (work, delay = 0, every) => {
  timers.set(++last, { work, at: now + delay, every });
  return last;
};

/** Takes the place of the real timers, for good. */
export function stopClock() {
  globalThis.setTimeout = (work, delay) => start(work, delay);
  globalThis.setInterval = (work, delay) => start(work, delay, Math.max(delay, 1));
  globalThis.clearTimeout = globalThis.clearInterval = (timer) => void timers.delete(timer);
}

export const forgetTimers = () => timers.clear();

/** Moves on by so many ms. */
export function pass(duration) {
  const end = now + duration;
  for (;;) {
    const [id, next] = [...timers].reduce(
      (one, other) => (other[1].at < one[1].at ? other : one),
      [0, { at: Infinity }],
    );
    if (next.at > end) break;
    now = Math.max(now, next.at);
    if (next.every) next.at += next.every;
    else timers.delete(id);
    next.work();
  }
  now = end;
}
