/*
 * Checks the rhythm and the end of a live stream against a fake service and a fake clock, then
 * what a stream shows its viewers. The stream tests steer the service through the variables below
 * and compare two logs: the requests with their times, and the titles of the alerts. The payload
 * tests need neither service nor stream: they fill an engine and its records and parse the JSON
 * text.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createEngine } from '../../engine/create-engine';
import type { CloudTransport } from '../transport';
import { LiveStream } from './live-stream';
import { streamPayload } from './stream-payload';

/** What the service answers, and how long it takes, ms. */
let status: { s_status: string; n_status?: number };
let takes: number;
/**
 * As a value of `takes`, makes a request break after 999 ms instead of being answered.
 */
const CUT = 999;
let sent: string[];
let told: string[];
let stream: LiveStream;
let open: string;
let reason: readonly [string, string] | undefined;

/**
 * The delay is read when the request is sent, so a test that changes `takes` leaves requests under
 * way alone.
 */
const answer = async (what: string, reply: object) => {
  const wait = takes;
  sent.push(`${what} ${Math.round(performance.now() / 100) * 100}`);
  await new Promise((resolve) => setTimeout(resolve, wait));
  if (wait === CUT) throw new Error('Cut');
  return reply;
};

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  status = { s_status: 'Ready to Start' };
  takes = 0;
  sent = [];
  told = [];
  open = 'job';
  reason = undefined;
  const cloud = {
    apiCallPOST: (path: string) => {
      if (path.endsWith('/data')) return answer('push', {});
      // The spread copies `status`. The stream overwrites s_status in the record it gets here,
      // which must not change what the next poll answers.
      return path.endsWith('/update') ? answer('stop', {}) : answer('create', { id: 7, s_share_key: 'k', ...status });
    },
    apiCallGET: () => answer('poll', status),
    alertOther: (title: string) => told.push(title),
  } as unknown as CloudTransport;
  // Key and reason are read through functions, so a test can change `open` or `reason` while the
  // stream runs.
  stream = new LiveStream(
    cloud,
    () => undefined,
    () => '{}',
    () => [open],
    async () => reason,
  );
});
afterEach(() => void vi.useRealTimers());

/**
 * The clock must move before the start is awaited, since the answer hangs on a fake timer.
 */
const begin = async () => {
  const started = stream.streamStart();
  await vi.advanceTimersByTimeAsync(takes);
  await started;
};
const steps = () => sent.filter((step) => !step.startsWith('create'));

// An answer after 300 ms leaves 1700 ms to wait. A push sets a status that takes no data, so a
// poll follows, and its Ready to Start allows the next push.
it('sends and asks in turn, each 2 s after the start of the other', async () => {
  await begin();
  takes = 300;
  await vi.advanceTimersByTimeAsync(6500);
  expect(steps()).toEqual(['push 0', 'poll 2000', 'push 4000', 'poll 6000']);
});

// The push runs from 2500 to 5000, longer than the pace of 2000, so the wait is 0 and the poll
// goes out at 5000.
it('goes on at once after a slow answer, and never overlaps', async () => {
  takes = 2500;
  await begin();
  await vi.advanceTimersByTimeAsync(5100);
  expect(steps()).toEqual(['push 2500', 'poll 5000', 'push 7500']);
});

// The poll at 4000 brings n_status 90; the step at 6000 sees it and ends the stream without a
// request.
it('only asks while the service takes no data, and ends when it has closed the stream', async () => {
  status = { s_status: 'Waiting' };
  await begin();
  await vi.advanceTimersByTimeAsync(2100);
  status = { s_status: 'Closed', n_status: 90 };
  await vi.advanceTimersByTimeAsync(9000);
  expect(steps()).toEqual(['poll 0', 'poll 2000', 'poll 4000']);
  expect(told).toEqual(['Stream Closed']);
  expect(stream.stream_b_streaming).toBe(false);
});

// The poll sent at 2000 breaks at 2999, after the stop at 2100 has ended its run, so only the
// caller of the stop learns of a failure.
it('says that it broke off, but not when the user has stopped it', async () => {
  await begin();
  takes = CUT;
  await vi.advanceTimersByTimeAsync(2100);
  const stopped = stream.streamStop().catch(() => 'failed');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await stopped).toBe('failed');
  expect(told).toEqual([]);
  takes = 0;
  await begin();
  takes = CUT;
  await vi.advanceTimersByTimeAsync(4000);
  expect(told).toEqual(['Stream has closed']);
});

// The stop raises the run number, so the answer at 500 ms belongs to an old run and starts no
// steps.
it('does not begin once it has been stopped, however late the answer comes', async () => {
  takes = 500;
  const started = stream.streamStart();
  await vi.advanceTimersByTimeAsync(100);
  void stream.streamStop();
  await vi.advanceTimersByTimeAsync(5000);
  await started;
  expect([steps().filter((step) => step.startsWith('push')), stream.stream_b_streaming]).toEqual([[], false]);
});

// The step at 4000 compares the key with the one noted at the start before it sends anything, and
// stops the stream instead.
it("ends with its project: the next customer's system is never sent", async () => {
  await begin();
  await vi.advanceTimersByTimeAsync(2100);
  open = 'next job';
  await vi.advanceTimersByTimeAsync(9000);
  expect(steps()).toEqual(['push 0', 'poll 2000', 'stop 4000']);
  expect([told, stream.stream_b_streaming]).toEqual([['Stream Closed'], false]);
});

it("ends when another company's site is chosen", async () => {
  await begin();
  reason = ['Site of Another Company', ''];
  await vi.advanceTimersByTimeAsync(9000);
  expect([steps(), told]).toEqual([['push 0', 'stop 2000'], ['Site of Another Company']]);
});

// A timer of the first stream may still fire at 2000. It carries run 1, while the stop and the
// second start have raised the number to 3, so it sends nothing.
it('runs once after a stop and a start within 2 s', async () => {
  await begin();
  void stream.streamStop();
  await begin();
  sent = [];
  await vi.advanceTimersByTimeAsync(4100);
  expect(sent).toEqual(['poll 2000', 'push 4000']);
});

it("shows viewers the measurement, but neither a partner's token nor the pictures of a report", () => {
  const { engine, globals } = createEngine();
  engine.data.superheat = null;
  const project = globals.projectOf();
  Object.assign(project ?? {}, { callback: { token: 'secret' } });
  Object.assign(globals.equipmentOf() ?? {}, { photos: { attic: { photos: [{ tag: 'a', base64: 'secret' }] } } });
  const text = streamPayload(engine, globals);
  expect(text).not.toContain('secret');
  expect(text).toContain('{"tag":"a"}');
  expect(Object.keys(JSON.parse(text))).toEqual(['active', 'diagnostics', 'project', 'equipment', 'site']);
  expect(JSON.parse(text)).toMatchObject({ active: { mode: 'efficiency', data: { superheat: null } } });
  // The token is missing only from what is sent; the project itself must keep it.
  expect(project?.callback).toEqual({ token: 'secret' });
});

it('shows the open project with its own system and site', () => {
  const { engine, globals } = createEngine();
  globals.projects['job'] = { name: 'Job', siteKey: 'house', equipmentKey: 'unit' };
  globals.sites['house'] = { site_name: 'House' };
  globals.equipment['unit'] = { name: 'Unit' };
  globals.activeProject = 'job';
  const { project, equipment, site } = JSON.parse(streamPayload(engine, globals)) as Record<string, object>;
  expect([project, equipment, site]).toEqual([globals.projects['job'], { name: 'Unit' }, { site_name: 'House' }]);
});

it('sends each of its values under its own name', () => {
  const { engine, globals } = createEngine();
  const FACTS = `metering_device airflow_rated airflow_nominal tonnage_nominal efficiency_seasonal
    efficiency_seasonal_benchmark efficiency_seasonal_ctoa capacity_nominal capacity_rated capacity_sensible_rated
    capacity_latent_rated temperature_entering_dry_bulb_rated temperature_entering_wet_bulb_rated outdoor_dry_bulb_rated
    electrical_capture_type electrical_capture_type_ahu voltage_nominal phase voltage_nominal_ahu phase_ahu
    evaporator_high_efficiency line_set_length line_set_location line_set_lift line_set_liquid_line_diameter
    line_set_suction_line_diameter sensible_heat_ratio sensible_heat_ratio_rated blower_motor_type
    extended_performance_conditions`.split(/\s+/);
  const FAMILIES = `data targets source weather refrigerant data_heating targets_heating diagnostics_heating
    source_heating`.split(/\s+/);
  const active = Object.fromEntries([
    ...FACTS.map((fact) => [fact, `own ${fact}`]),
    ...FAMILIES.map((family) => [family, { of: family }]),
  ]);
  // `diagnostics` is set apart because it travels beside `active`, not inside it.
  Object.assign(engine, active, { mode: 'Heat Pump', diagnostics: { of: 'cooling' } });
  const sent = JSON.parse(streamPayload(engine, globals)) as { active: object };
  expect(sent).toMatchObject({ active: { ...active, mode: 'Heat Pump' }, diagnostics: { of: 'cooling' } });
  // The order counts too: the mode first, then the facts and families as listed above.
  expect(Object.keys(sent.active)).toEqual(['mode', ...Object.keys(active)]);
});
