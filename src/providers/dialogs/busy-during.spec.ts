/*
 * Checks with fake timers that the overlay closes with the work or after a minute, whichever is
 * first, and that the result still arrives.
 */
import { expect, it, vi } from 'vitest';
import { busyDuring } from './busy-during';

it.each([
  ['as long as the work lasts', 5000],
  ['a minute at most, while the work goes on', 600_000],
])('shows an overlay %s', async (_, duration) => {
  vi.useFakeTimers();
  const close = vi.fn(async () => undefined);
  const work = new Promise<string>((resolve) => setTimeout(() => resolve('sent'), duration));
  const done = busyDuring({ busy: () => ({ say: () => undefined, close }) }, 'Submitting Data...', work);
  await vi.advanceTimersByTimeAsync(4999);
  expect(close).not.toHaveBeenCalled();
  // 4999 + 55,001 = 60,000 ms, exactly the limit.
  await vi.advanceTimersByTimeAsync(55_001);
  expect(close).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(duration);
  expect(await done).toBe('sent');
  vi.useRealTimers();
});
