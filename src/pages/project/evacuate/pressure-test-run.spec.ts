/*
 * Drives PressureTestRun with an engine from createEngine and a real stopwatch, while dialogs,
 * storage and the result callback are mocks. Each test builds its own set through testWith, puts
 * readings into the engine, starts and stops the run, and checks what the record holds. The record
 * is the shared state: the run derives its result from it, so tests can also fill it by hand to
 * imitate an earlier session.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { listenAnew, noteSender, stopSending } from '../../../providers/engine/state/live-readings';
import { writeDate } from '../../../providers/global-vars/dates';
import type { PressureTestFields } from '../../../providers/global-vars/fields/partner';
import { Timer } from '../../../providers/location/stopwatch';
import { PressureTestRun } from './pressure-test-run';

/**
 * The answer is what the reset dialog returns. Both quantities begin with an instrument as their
 * source, so they count as live; tests of typed readings empty the sources first.
 */
function testWith(answer: string | null = 'Reset') {
  const { engine } = createEngine();
  const stored = vi.fn(async () => true);
  const judged = vi.fn();
  const said = vi.fn(async () => undefined);
  const record: PressureTestFields = {};
  const timer = new Timer();
  const run = new PressureTestRun(
    {
      engine,
      timer,
      dialogs: { ask: async <B>() => answer as B, brief: said },
      vars: { storeProjectStructure: stored },
    },
    () => record,
    'pressure_condenser',
    judged,
  );
  // Sets both readings each time: an argument left out clears that reading.
  const read = (temperature?: number, pressure?: number) =>
    Object.assign(engine.data, { temperature_suction_line_condenser: temperature, pressure_condenser: pressure });
  engine.source = { temperature_suction_line_condenser: 'Testo', pressure_condenser: 'Testo' };
  engine.data.pressure_atmospheric = 12.2;
  return { run, record, read, stored, judged, said, timer, engine };
}

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
});

it('judges the pressure with the atmosphere at the site, and stores each step', () => {
  const { run, record, read, stored } = testWith();
  read(60.04, 150);
  run.startTimer(true);
  expect(record).toMatchObject({ temperature_start: '60.0', pressure_start: '150.0' });
  read(90, 159.4);
  run.stopTimer(true);
  // The gas law needs absolute values: (150 + 12.2) × (90 + 459.67) / (60 + 459.67) − 12.2 is
  // about 159.4. With 14.7 for the atmosphere it would be 159.5, so the site's own value shows in
  // the result.
  expect(record).toMatchObject({ temperature_end: '90.0', pressure_end: '159.4', pressure_test: '159.4' });
  expect(run.leakCheck).toBe(1);
  expect(stored).toHaveBeenCalledTimes(2);
});

it('takes 0 psig as no pressure at the start, and as one at the end', () => {
  const { run, record, read } = testWith();
  read(0, 0);
  run.startTimer(true);
  // The text "0.0" is a reading, while the number 0 marks a missing one. The start pressure goes
  // through nonZero and so ends up as 0.
  expect(record).toMatchObject({ temperature_start: '0.0', pressure_start: 0 });
  run.stopTimer(true);
  expect(record).toMatchObject({ temperature_end: '0.0', pressure_end: '0.0', pressure_test: '' });
  read();
  run.stopTimer(true);
  // Now nothing is read at all, so both ends are the number 0 and no result can come of it.
  expect(record).toMatchObject({ temperature_end: 0, pressure_end: 0 });
  expect(run.leakCheck).toBe(0);
});

it('a test that begins at 0 °F ends like any other', () => {
  const { run, read } = testWith();
  read(0, 150);
  run.startTimer(true);
  run.stopTimer(true);
  expect(run.leakCheck).toBe(1);
});

it('typed readings are asked for again at the end, also after the stop', () => {
  const { run, engine, record } = testWith();
  engine.source = {};
  run.enter('temperature', 70);
  run.enter('pressure', 150);
  run.startTimer(true);
  // Starting clears what was typed, so the 150 of the start can't slip in as the end.
  expect([run.moment, run.entered('pressure')]).toEqual(['end', undefined]);
  run.enter('temperature', 70);
  run.stopTimer(true);
  // The pressure wasn't typed again, so the end lacks it and the test stays without a result. That
  // keeps the entries open.
  expect([record.pressure_start, run.leakCheck]).toEqual(['150.0', 0]);
  // The first half of the number, and a pause in typing.
  run.enter('pressure', 15);
  expect([run.leakCheck, run.moment]).toEqual([0, 'end']);
  run.enter('pressure', 150);
  run.leaveEntry();
  // Leaving the entry is what triggers the judgement. Had 15 been judged, it would have counted as
  // a big loss of pressure.
  expect([run.leakCheck, run.moment]).toEqual([1, undefined]);
});

it('nitrogen that was typed for the test is no reading of the gauges', () => {
  const { run, engine, record, read } = testWith();
  engine.source = {};
  const gauge = () => engine.data.pressure_condenser;
  // Without a source, these readings count as typed on another page.
  read(70, 150);
  run.startTimer(true);
  expect([record.pressure_start, gauge()]).toEqual(['150.0', undefined]);
  read(72, 151);
  run.stopTimer(true);
  run.enter('pressure', 150.5);
  run.leaveEntry();
  // The 72 outlives the clearing of the gauges because judging first moves it into the run's own
  // typed readings. The second judgement takes it from there, with the corrected pressure.
  expect([record.pressure_end, record.temperature_end, gauge()]).toEqual(['150.5', '72.0', undefined]);
});

it('the stopwatch shows the test whose page is open, and a result stays after a restart', () => {
  const { run, record, timer, engine } = testWith();
  const date = (second: number) => writeDate(new Date(2026, 4, 12, 15, 0, second));
  timer.start();
  run.resume();
  // This record has no start, so the stopwatch that ran for something else is reset.
  expect(timer.setting).toBe(0);
  const ended = { time_start: date(0), time_end: date(30), pressure_test: '150.0', pressure_end: '149.8' };
  Object.assign(record, ended);
  engine.source = {};
  run.resume();
  // The 30 seconds come from the two recorded times. The result needs no live reading, as it
  // follows from 149.8 against 150.0 in the record.
  expect([timer.setting, timer.display, run.leakCheck]).toEqual([2, '30.0', 1]);
});

it('a test that is started anew has no end yet, also after the app was started again', () => {
  const { run, record, read } = testWith();
  Object.assign(record, {
    time_end: 'yesterday',
    temperature_end: '75.0',
    pressure_end: '90.0',
    pressure_test: '151.5',
  });
  read(70, 150);
  run.startTimer(true);
  // The old end captures must be deleted, not just emptied: a leftover time_end would make resume
  // take the new test for an ended one.
  expect(Object.keys(record).sort()).toEqual(['pressure_start', 'temperature_start', 'time_start']);
});

it('a reset is asked for, and clears the captures only', async () => {
  for (const answer of [null, 'Cancel', 'Reset']) {
    const { run, record, read, judged } = testWith(answer);
    Object.assign(record, { elapsed_time: '12.3' });
    read(70, 150);
    run.startTimer(true);
    run.stopTimer(true);
    await run.resetTimer();
    // The elapsed time isn't among the captures, so the run leaves it alone; dropping it is up to
    // the callback. Any answer but "Reset" changes nothing.
    if (answer === 'Reset') expect([record, run.leakCheck]).toEqual([{ elapsed_time: '12.3' }, 0]);
    else expect([record.pressure_test, run.leakCheck]).toEqual(['150.0', 1]);
    // The project must drop the result together with the test.
    expect(judged).toHaveBeenCalledTimes(answer === 'Reset' ? 2 : 1);
  }
});

it('a test that outlived the app goes on; one that has ended, or was forgotten, does not', () => {
  const { run, record, timer } = testWith();
  const ago = (minutes: number) => writeDate(new Date(Date.now() - minutes * 60_000));
  const day = 24 * 60;
  // Each row is the expected setting, the start and the end: no test, an ended one, one that has
  // run for 7 days, and one of 9 days, which is beyond the limit of 8.
  for (const [setting, start, end] of [[0], [2, ago(5), ago(1)], [1, ago(7 * day)], [0, ago(9 * day)]]) {
    Object.assign(record, { time_start: start, time_end: end, pressure_start: '300.0' });
    run.resume();
    expect(timer.setting).toBe(setting);
  }
  // The last row was too old, so resume has deleted its captures, the start pressure included.
  expect(record).toEqual({});
  Object.assign(record, { time_start: ago(60), time_end: undefined });
  run.resume();
  expect(timer.setting).toBe(1);
  // The stopwatch counts from the recorded start an hour ago, 3,600,000 ms, and not from the
  // moment of resuming. One second is left as slack.
  expect(Date.now() - timer.offset).toBeGreaterThan(3_599_000);
  timer.reset();
  // The device's clock has been set back since the test began.
  record.time_start = ago(-60);
  run.resume();
  // The start lies an hour ahead here. The offset must not, or the elapsed time would be negative.
  expect([timer.setting, timer.offset <= Date.now()]).toEqual([1, true]);
  timer.stop();
});

it('a demo goes on while the page is only looked at; the test records what was read before it', () => {
  const { run, record, read, engine, said } = testWith();
  const gauge = () => engine.data.pressure_condenser;
  engine.source = {};
  read(undefined, 150);
  engine.defaultData();
  run.resume();
  // The gauge shows the demo's 350, while the entry shows the 150 held aside from before it.
  expect([gauge(), run.entered('pressure'), run.entered('temperature')]).toEqual([350, 150, undefined]);
  run.enter('temperature', 70);
  expect(engine.demo).toBeDefined();
  run.startTimer(true);
  // The demo has to end before the readings are taken, or its 350 would be recorded as the start.
  expect([engine.demo, said.mock.calls.length]).toEqual([undefined, 1]);
  expect(record).toMatchObject({ temperature_start: '70.0', pressure_start: '150.0' });

  // While the test runs, the technician shows somebody a demo.
  engine.defaultData();
  run.resume();
  expect([gauge(), run.entered('pressure')]).toEqual([350, undefined]);
  run.enter('temperature', 70);
  run.enter('pressure', 150);
  run.stopTimer(true);
  // The typed 150 equals the start and still counts, because it was entered in the run after the
  // start. Only a reading found in the engine is ignored when it equals the start.
  expect([engine.demo, run.leakCheck, gauge(), said.mock.calls.length]).toEqual([undefined, 1, undefined, 2]);
});

it('after the phone was locked, nothing counts that the probes sent before', async () => {
  vi.useFakeTimers();
  const { run, said, engine, read } = testWith();
  const [line, gauge] = ['temperature_suction_line_condenser', 'pressure_condenser'] as const;
  const send = (...keys: string[]) => {
    for (const key of keys) noteSender(engine, 'cooling', key, { label: 'Testo', slot: null });
  };
  const answered = vi.fn();
  read(70, 150);
  send(line, gauge);
  run.startTimer(true);
  // From here on, readings sent earlier no longer count until their probes send again.
  listenAnew(engine);
  void run.heardAgain().then(answered);
  // One probe is heard. The other one's old reading is dropped meanwhile.
  send(line);
  stopSending(engine, 'cooling', gauge, 'Testo');
  // Two seconds are well within the 10 that heardAgain waits, so it must still be pending.
  await vi.advanceTimersByTimeAsync(2000);
  expect(answered).not.toHaveBeenCalled();
  engine.source[gauge] = 'Testo';
  send(gauge);
  // The wait checks every 100 ms, so 200 are enough for it to notice.
  await vi.advanceTimersByTimeAsync(200);
  expect(answered).toHaveBeenLastCalledWith(true);

  // The pressure probe has switched itself off: its reading can be typed.
  listenAnew(engine);
  void run.heardAgain().then(answered);
  send(line);
  // Longer than the 10 seconds of patience: the wait gives up on the silent probe and tells the
  // user once.
  await vi.advanceTimersByTimeAsync(12_000);
  expect(answered).toHaveBeenLastCalledWith(false);
  expect([said.mock.calls.length, run.isLive('pressure'), run.isLive('temperature')]).toEqual([1, false, true]);
  // The silent probe is no longer awaited. A further wait would hang here, since nothing advances
  // the fake clock.
  expect(await run.heardAgain()).toBe(true);
});

it('a test starts without waiting for probes that have been silent since the phone was unlocked', async () => {
  vi.useFakeTimers();
  const { run, said, engine, read } = testWith();
  const [line, gauge] = ['temperature_suction_line_condenser', 'pressure_condenser'] as const;
  for (const key of [line, gauge]) noteSender(engine, 'cooling', key, { label: 'Testo', slot: null });
  read(70, 150);
  listenAnew(engine);
  // More than 10 seconds after the unlocking, a probe without a sender counts as put away, so
  // neither key is waited for.
  await vi.advanceTimersByTimeAsync(15_000);
  for (const key of [line, gauge]) stopSending(engine, 'cooling', key, 'Testo');
  run.enter('pressure', 150);
  const started = vi.fn();
  void run.heardAgain().then(started);
  // Advancing by 0 lets pending promises settle but completes no 100 ms pause, so an answer by now
  // proves that there was no wait.
  await vi.advanceTimersByTimeAsync(0);
  expect([started.mock.calls, said.mock.calls]).toEqual([[[true]], []]);
});

it('a test that was stopped while a probe was off can be stopped again', () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 12, 15) });
  const { run, record, timer, engine, read } = testWith();
  read(70, 150);
  run.startTimer(true);
  read(70);
  engine.source.pressure_condenser = null;
  vi.advanceTimersByTime(60_000);
  run.stopTimer(true);
  // The missing end pressure is recorded as 0, but stopping again is offered only once a probe
  // supplies it.
  expect([run.leakCheck, run.canEndAgain]).toEqual([0, false]);
  engine.source.pressure_condenser = 'Testo';
  read(70, 120);
  expect(run.canEndAgain).toBe(true);
  vi.advanceTimersByTime(60_000);
  run.stopTimer(true);
  // The second stop moves the end: two minutes after the start, the display is 120.0 seconds. The
  // equal figure in pressure_end is the pressure, which fell from 150 and so fails the test.
  expect([run.leakCheck, run.canEndAgain, record.pressure_end, timer.display]).toEqual([2, false, '120.0', '120.0']);
});
