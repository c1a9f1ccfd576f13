/*
 * Plays the demo on fake timers and checks what reaches the engine, when the play ends and what a
 * restart does. The first two tests drive the timer that kickOffDemo starts, while the last one
 * reads recordedSample directly and needs no engine.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { demoEngine } from '../fixtures/demo.fixture';
import { recordedSample, SAMPLES } from './recorded-start';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('plays the recording once, a sample each second, without a trend', () => {
  const { engine } = demoEngine();
  const passes = vi.spyOn(engine, 'runCalculations');
  engine.kickOffDemo();
  vi.advanceTimersByTime(999);
  expect(passes).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(engine.data).toMatchObject({
    pressure_evaporator: 180.7,
    pressure_condenser: 180.8,
    temperature_entering_dry_bulb: 72.4,
    temperature_leaving_dry_bulb: 65.4,
    temperature_outdoor_dry_bulb: 72,
  });
  expect([engine.airflow_nominal, engine.metering_device, engine.demoRunning]).toEqual([400, 'Cap. Tube', true]);

  // Only 179 samples are left, so within these 600 seconds a timer that went on would show up as
  // extra passes.
  vi.advanceTimersByTime(600_000);
  expect(passes).toHaveBeenCalledTimes(SAMPLES);
  expect(engine.data.pressure_condenser).toBe(285.1);
  expect([engine.demoRunning, engine.interval]).toEqual([false, undefined]);
  expect(engine.datalog.time_elapsed).toEqual([]);
});

it('starts over without a second timer', () => {
  const { engine } = demoEngine();
  engine.kickOffDemo();
  vi.advanceTimersByTime(30_000);
  engine.kickOffDemo();
  expect(vi.getTimerCount()).toBe(1);
  // The first run has played samples 0 to 29. A counter that went on would now give sample 30,
  // which is 101.9, instead of 180.7.
  vi.advanceTimersByTime(1000);
  expect(engine.data.pressure_evaporator).toBe(180.7);
});

it('moves as smoothly as a real system once the compressor runs', () => {
  for (let second = 1; second < SAMPLES; second++) {
    const [before, now] = [recordedSample(second - 1), recordedSample(second)];
    const isStarting = second >= 9 && second <= 22;
    for (const key of Object.keys(now) as (keyof typeof now)[]) {
      // The steepest step is that of the condenser pressure from second 10 to 11, 226.2 - 200.9 =
      // 25.3 psig, so 25.5 leaves little room.
      const limit = isStarting && key.startsWith('pressure') ? 25.5 : 1.3;
      expect(Math.abs(now[key] - before[key]), `${key} at ${second}`).toBeLessThan(limit);
    }
  }
});
