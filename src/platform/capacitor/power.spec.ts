/*
 * Checks that calls of `keepRunning` share one start of the Android service, and that a refused
 * start can be repeated. The service is mocked, so the tests count its starts and stops.
 */
import { ForegroundService } from '@capawesome-team/capacitor-android-foreground-service';
import { beforeEach, expect, it, vi } from 'vitest';
import { DevicePower } from './power';

// `Importance` has to be here as well: `power.ts` reads `Importance.Low` while it loads.
vi.mock('@capawesome-team/capacitor-android-foreground-service', () => ({
  Importance: { Low: 2 },
  ForegroundService: {
    createNotificationChannel: vi.fn(async () => undefined),
    startForegroundService: vi.fn(async () => undefined),
    stopForegroundService: vi.fn(async () => undefined),
  },
}));

beforeEach(() => vi.clearAllMocks());

const { startForegroundService: start, stopForegroundService: stop } = ForegroundService;

it('starts one service on Android however many instruments connect at once, and none on an iPhone', async () => {
  const android = new DevicePower({ onDevice: true, system: 'android' });
  // The second call comes while the first start is pending; the one below finds it done. All three
  // wait for the same promise.
  await Promise.all([android.keepRunning(), android.keepRunning()]);
  await android.keepRunning();
  expect(start).toHaveBeenCalledOnce();
  await new DevicePower({ onDevice: true, system: 'ios' }).keepRunning();
  expect(start).toHaveBeenCalledOnce();
});

it('asks again with the next instrument where Android has refused, and holds nothing meanwhile', async () => {
  const power = new DevicePower({ onDevice: true, system: 'android' });
  // Refuses one start alone, so the next call succeeds if the failed promise was dropped.
  vi.mocked(start).mockRejectedValueOnce(new Error('not allowed from the background'));
  await expect(power.keepRunning()).rejects.toThrow('not allowed');
  expect(stop).toHaveBeenCalledOnce();
  await power.keepRunning();
  expect(start).toHaveBeenCalledTimes(2);
});
