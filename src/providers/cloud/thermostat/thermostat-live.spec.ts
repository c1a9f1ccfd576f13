/*
 * Tests ThermostatLive on an engine from createEngine and a memory store, with the web, the
 * channels and the dialogs replaced by stubs. The readings tests hand events straight to
 * zevarMapData, which skips the sign-in and the check of the tested system. The sign-in tests go
 * through takeAnswer or zevarSaveTokens and follow what comes of it: the token request, the
 * channel joined and the refresh timer. Tests that wait for a timer switch to fake ones before the
 * call that sets it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { LiveChannelRequest } from '../../../platform/live-channel/live-channel';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { createEngine } from '../../engine/create-engine';
import { keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { ThermostatLive, type ThermostatNeeds } from './thermostat-live';

/**
 * The current of 0 is deliberate: it is a reading and must be written, yet no power factor can be
 * worked out from it.
 */
const indoor = { voltage: 21.3, current: 0, power: 40, supplyTemp: 55, returnTemp: 75, suctionTemp: 52 };
const event = (messageType: string, message: object) => ({
  payload: { icdId: 'T1', messageType, messages: [message] },
});

/**
 * Web and channels are missing by default, so a test that gets as far as a token request or a join
 * must pass its own.
 */
function live(needs: Partial<ThermostatNeeds> = {}) {
  const { engine, globals: vars } = createEngine();
  Object.assign(vars.zevar_live, { url: 'https://vendor/', client_id: 'zelvora', client_secret: 's' });
  vars.zevar_live.redirect_uri = 'zv%3A%2F%2Fzevar_live';
  const opened = vi.spyOn(vars, 'viewWebsite').mockResolvedValue();
  const tell = vi.fn();
  const thermostat = new ThermostatLive({
    vars,
    engine,
    store: new MemoryStore(),
    dialogs: { tell },
    onDevice: true,
    ...needs,
  } as unknown as ThermostatNeeds);
  return { thermostat, vars, engine, opened, tell };
}

beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());

describe('readings', () => {
  // The sensor's 21.8 V times 11 is 239.8 V. Power is scaled alike, so the power factor is 90 × 11
  // / (239.8 × 5) = 990 / 1199, about 0.826.
  it('come in the units of the engine', () => {
    const { thermostat, engine } = live();
    thermostat.zevarMapData(event('sensorDataOutdoor', { voltage: 21.8, current: 5, power: 90 }));
    expect(engine.data.voltage_l1).toBeCloseTo(239.8);
    expect(engine.data.amperage_l1).toBe(5);
    expect(engine.data.power_factor).toBeCloseTo(0.826, 3);
  });

  // The equipment type picks the factor: 21.3 × 5.64 is 120.13 V for a furnace, 21.3 × 11 is 234.3
  // V for anything else.
  it.each([
    ['Furnace', 120.13],
    ['Air Handler', 234.3],
  ])('of a %s have its voltage', (indoor_equipment_type, volts) => {
    const { thermostat, engine, vars } = live();
    Object.assign(vars.equipmentOf() ?? {}, { indoor_equipment_type });
    vars.mode = 'Gas Furnace';
    // The stage on the screen becomes part of the heating key, so the supply air is expected under
    // temperature_supply_low_fire.
    engine.active_heating_stage_or_cell = '_low_fire';
    thermostat.zevarMapData(event('sensorDataIndoor', indoor));
    expect(engine.data.voltage_l1_ahu).toBeCloseTo(volts);
    expect(engine.data_heating).toMatchObject({
      temperature_supply_low_fire: 55,
      current_indoor_fan: 0,
      watts_indoor_fan: 40,
    });
  });

  it('of the indoor unit go each to its own place, on both sides of the engine', () => {
    const { thermostat, engine } = live();
    const sensors = {
      voltage: 10,
      current: 5,
      power: 22,
      supplyTemp: 55,
      returnTemp: 75,
      suctionTemp: 52,
      liquidTemp: 95,
    };
    thermostat.zevarMapData(event('sensorDataIndoor', sensors));
    // Volts are elevenfold, and so is the power: 242 W of 550 VA.
    expect(engine.data).toMatchObject({
      voltage_l1_ahu: 110,
      amperage_l1_ahu: 5,
      power_factor_ahu: 0.44,
      temperature_leaving_dry_bulb: 55,
      temperature_entering_dry_bulb: 75,
      temperature_suction_line_condenser: 52,
      temperature_liquid_line: 95,
    });
    // The factor serves the power factor only: watts_indoor_fan keeps the 22 that the sensor
    // reported.
    expect(engine.data_heating).toMatchObject({
      temperature_supply: 55,
      temperature_return: 75,
      voltage_incoming: 110,
      current_indoor_fan: 5,
      pf_indoor_fan: 0.44,
      watts_indoor_fan: 22,
    });
  });

  // Three rules in one run: a key whose source is another instrument is not written, a captured
  // key keeps its value, and leaving takes back only uncaptured indoor readings. The outdoor 20 ×
  // 11 = 220 V therefore stays.
  it("leave other instruments' and captured values alone, and go when live data end", async () => {
    const { thermostat, engine } = live();
    Object.assign(engine.source, { temperature_leaving_dry_bulb: 'Testo' });
    thermostat.zevarMapData(event('sensorDataIndoor', indoor));
    expect(engine.data.temperature_leaving_dry_bulb).not.toBe(55);
    // Marked only after the first event has written 75, so the 80 that follows must bounce off and
    // 75 must outlive the disconnect.
    Object.assign(engine.data, { temperature_entering_dry_bulb_captured: 1 });
    thermostat.zevarMapData(event('sensorDataIndoor', { ...indoor, returnTemp: 80 }));
    thermostat.zevarMapData(event('sensorDataOutdoor', { voltage: 20 }));
    await thermostat.zevarLeaveAndDisconnect();
    expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: 75, voltage_l1: 220, voltage_l1_ahu: null });
    expect(engine.source.voltage_l1_ahu).toBeNull();
  });

  it('go when the thermostat has fallen silent, and come back with its next word', async () => {
    vi.useFakeTimers();
    const { thermostat, engine } = live();
    const supply = () => engine.data.temperature_leaving_dry_bulb;
    // Each message restarts the 120 s silence timer. Five minutes of messages one minute apart
    // must therefore never clear the reading, though together they last longer than the limit.
    for (let minute = 0; minute < 5; minute++) {
      thermostat.zevarMapData(event('sensorDataIndoor', indoor));
      await vi.advanceTimersByTimeAsync(60_000);
      expect(supply()).toBe(55);
    }
    // The last message is 60 s old here; another 60 s reaches the limit exactly.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(supply()).toBeNull();
    thermostat.zevarMapData(event('sensorDataIndoor', indoor));
    expect(supply()).toBe(55);
    vi.useRealTimers();
  });

  // Each of these lacks a first message that is a record, so takeReadings returns false and
  // zevarMapData stops before it recalculates or restarts the silence timer.
  it.each([undefined, {}, { payload: {} }, { payload: { messages: [] } }, { payload: { messages: ['x'] } }])(
    'ignore the event %j',
    (news) => {
      const { thermostat, engine } = live();
      const pass = vi.spyOn(engine, 'runCalculations');
      thermostat.zevarMapData(news);
      expect(pass).not.toHaveBeenCalled();
    },
  );
});

describe('the sign-in', () => {
  it('accepts only the answer that was asked for', async () => {
    const send = vi.fn(async () => ({ status: 200, text: '' }));
    const { thermostat, vars, opened } = live({ web: { send } });
    await thermostat.activateZevarPredict();
    const address = opened.mock.lastCall?.[0] ?? '';
    expect(address).toContain(
      'https://vendor/auth?client_id=zelvora&redirect_uri=zv%3A%2F%2Fzevar_live&response_type=code',
    );
    const state = new URL(address).searchParams.get('state') ?? '';
    // A wrong state, a missing session_state and a missing state: each must be turned away before
    // any token request is sent.
    for (const wrong of [
      { state: 'x', session_state: 's', code: 'c' },
      { state, code: 'c' },
      { session_state: 's', code: 'c' },
    ])
      await thermostat.takeAnswer(wrong);
    expect(send).not.toHaveBeenCalled();
    await thermostat.takeAnswer({ state, session_state: 's', code: 'c' });
    // The redirect address is stored encoded, as the sign-in's query needs it, but the token form
    // takes it decoded.
    expect(send).toHaveBeenCalledWith(
      expect.objectContaining({
        form: expect.arrayContaining([
          ['redirect_uri', 'zv://zevar_live'],
          ['code', 'c'],
        ]),
      }),
    );
    // An empty reply saves no tokens, so live data never become active.
    expect(vars.zevar_live.active).toBeUndefined();
  });

  it('is for the thermostat of one system, though the app ended meanwhile; its readings go into no other one', async () => {
    const join = vi.fn(async (_request: LiveChannelRequest) => ({ leave: async () => undefined }));
    const { thermostat, vars, engine } = live({
      web: { send: async () => ({ status: 200, text: '{"access_token":"a"}' }) },
      channels: { join },
    });
    vars.projects['job'] = { equipmentKey: 'unit' };
    vars.equipment['unit'] = { dozidaduzede_id: 'T1' };
    vars.activeProject = 'job';
    // Only the sent state is there, as after a restart. With no device_id, takeAnswer falls back
    // on the id kept with the active system's equipment, which gives the topic device:T1.
    Object.assign(vars.zevar_live, { state_sent: 'x', device_id: null });
    await thermostat.takeAnswer({ state: 'x', session_state: 's', code: 'c' });
    // The join is started without being awaited, so it may come after takeAnswer has settled.
    await vi.waitFor(() => expect(join).toHaveBeenCalled());
    const { topic, heard } = join.mock.lastCall![0];
    expect(topic).toBe('device:T1');
    // Calls the listener that was given to the channel, which checks the tested system before it
    // maps anything. A new number for each expected change keeps an old reading from passing for a
    // new one.
    const hears = (current: number): boolean => {
      heard(event('sensorDataOutdoor', { current }));
      return engine.data.amperage_l1 === current;
    };
    vars.activeProject = 'another';
    expect(hears(5)).toBe(false);
    vars.activeProject = 'job';
    expect(hears(5)).toBe(true);

    // keepTestedUnit is called while the project still names the former record. With isOther false
    // the new record counts as the same unit and goes on getting readings; with true it is another
    // system and gets none.
    const turnTo = (key: string, isOther: boolean): void => {
      vars.equipment[key] = {};
      keepTestedUnit(vars, 'job', key, isOther);
      vars.projects['job'].equipmentKey = key;
    };
    turnTo('better record', false);
    expect(hears(6)).toBe(true);
    turnTo('next unit', true);
    expect(hears(7)).toBe(false);
  });

  // takeAnswer notes the tested system even though the empty reply brings no tokens. Once another
  // project is active, neither the silence timer, due at 120 s of the 180 s, nor the disconnect
  // may clear the engine: what it shows then belongs to that project.
  it('ends without taking the readings along that another job has brought', async () => {
    vi.useFakeTimers();
    const { thermostat, vars, engine } = live({ web: { send: async () => ({ status: 200, text: '' }) } });
    vars.zevar_live.state_sent = 'x';
    await thermostat.takeAnswer({ state: 'x', session_state: 's', code: 'c' });
    thermostat.zevarMapData(event('sensorDataIndoor', indoor));
    vars.projects['next'] = { equipmentKey: 'next' };
    vars.activeProject = 'next';
    await vi.advanceTimersByTimeAsync(180_000);
    await thermostat.zevarLeaveAndDisconnect();
    expect(engine.data.temperature_leaving_dry_bulb).toBe(55);
    vi.useRealTimers();
  });

  // The refresh comes 10 s before expiry but never sooner than 1 s: 300 s gives 290,000 ms, while
  // 5 s would give −5000 ms and is raised to 1000.
  it.each([
    [300, 290_000],
    [5, 1000],
  ])('that lasts %i s is renewed after %i ms', async (expires_in, wait) => {
    vi.useFakeTimers();
    const send = vi.fn(async () => Promise.reject(new Error('offline')));
    // Saving an access token also joins the channel at once, hence the stub for channels.
    const { thermostat, tell } = live({
      web: { send },
      channels: { join: async () => ({ leave: async () => undefined }) },
    });
    thermostat.zevarSaveTokens({ access_token: 'a', refresh_token: 'r', expires_in });
    await vi.advanceTimersByTimeAsync(wait - 1);
    expect(send).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(tell).toHaveBeenCalledWith('Error Getting Access Token', expect.any(String), 'OK');
    // Only saved tokens set the next refresh, so after a failed one there is no retry, however
    // long the wait.
    await vi.advanceTimersByTimeAsync(10 * wait);
    expect(send).toHaveBeenCalledOnce();
    vi.useRealTimers();
  });
});
