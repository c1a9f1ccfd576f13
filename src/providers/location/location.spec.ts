/*
 * Drives the location service and the stopwatch through a fake clock, so that a minute of watching
 * passes at once. Fixes are pushed by hand through a subject, and the store is a spy, so a test
 * decides when the phone moves and counts how often the project is saved. The service reads the
 * same `vars` object that the tests change midway.
 */
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Fix } from '../../platform/position/position';
import { LocationProvider, type LocationNeeds } from './location-provider';
import { Timer } from './stopwatch';

const fix = (time: number): Fix => ({
  latitude: 40,
  longitude: -105,
  accuracy: 5,
  altitude: null,
  altitudeAccuracy: null,
  heading: null,
  speed: null,
  time,
});

function provider(once: () => Promise<Fix> = async () => fix(1)) {
  const fixes = new Subject<Fix>();
  const store = vi.fn(async () => true);
  const vars: LocationNeeds['vars'] = { projects: {}, storeProjectStructure: store };
  const location = new LocationProvider({
    position: { once, watch: () => fixes, servicesOn: async () => true },
    vars,
    fallback: { latitude: 1, longitude: 2, accuracy: 10 },
  });
  // Reads the log afresh at each call; undefined until a fix has been logged for `job`.
  const times = () => (vars.projects['job']?.['geolocation_log'] as { timestamp: number }[])?.map((e) => e.timestamp);
  return { location, vars, fixes, store, times };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('logs the way of the project that is active at the moment, for a minute after the last call', () => {
  const { location, vars, fixes, store, times } = provider();
  const heard = vi.fn();
  location.locationObservable.subscribe(heard);
  location.watchLocation();
  fixes.next(fix(1));
  location.logLocation();
  // Logging is on, but no project is active, so this fix reaches the listener and no log.
  fixes.next(fix(2));
  vars.projects = { job: {} };
  vars.activeProject = 'job';
  fixes.next(fix(3));
  vi.advanceTimersByTime(50_000);
  expect(store).not.toHaveBeenCalled();
  // The first call merely switched logging on; this one finds it running, so it stores and starts
  // the minute anew.
  location.logLocation();
  expect(store).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(59_999);
  fixes.next(fix(4));
  expect(times()).toEqual([3, 4]);
  vi.advanceTimersByTime(1);
  fixes.next(fix(5));
  expect(times()).toEqual([3, 4]);
  expect(heard).toHaveBeenCalledTimes(4);
  // The timer has ended the watch and stored once more; fix 5 reached nobody, hence four heard.
  expect(fixes.observed).toBe(false);
  expect(store).toHaveBeenCalledTimes(2);
});

it('answers a position in any case', async () => {
  const known = provider();
  expect(await known.location.getCurrentLocation()).toMatchObject({ latitude: 40, longitude: -105, found: true });
  expect(known.vars).toMatchObject({ latitude: 40, longitude: -105 });
  const refused = provider(() => Promise.reject(new Error('Refused')));
  // An old position must not outlive a refusal.
  refused.vars.latitude = 40;
  expect(await refused.location.getCurrentLocation(100)).toMatchObject({ latitude: 1, longitude: 2, found: false });
  expect(refused.vars.latitude).toBeUndefined();
});

it('stops the time in tenths of a second, from zero at each start', () => {
  const timer = new Timer();
  const seen: unknown[] = [timer.display];
  const after = (milliseconds: number, act: () => void) => {
    vi.advanceTimersByTime(milliseconds);
    act();
    seen.push(`${timer.setting} ${timer.display}`);
  };
  after(0, () => timer.start());
  // Twelve ticks make 1.2; a start while running changes nothing.
  after(1250, () => timer.start());
  // At 1340 ms the last tick was 40 ms ago, less than a full delay, so stopping adds nothing to
  // 1.3.
  after(90, () => timer.stop());
  // The time restarts at zero, but the display keeps 1.3 until the next tick.
  after(500, () => timer.start());
  after(300, () => timer.reset());
  expect(seen).toEqual([0, '1 0', '1 1.2', '2 1.3', '1 1.3', '0 0.0']);
});
