/*
 * Checks how the engine looks up weather and elevation, what it keeps when a service or the
 * position fails, and when it looks again. `place` builds an engine with fixed answers for single
 * look-ups. `atWork` builds one that has already looked up a first place and can then be moved,
 * taken offline or kept waiting. Both replace the web client and the position, so requests run
 * through the engine's own code up to the sending.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { WebRequest } from '../../../platform/web-client';
import { createEngine } from '../create-engine';
import type { Collaborators } from '../state/collaborators';
import { SilentDialogs } from '../stand-ins';

// The fake timers hold the date as well, so hours pass at once and the age of known weather can be
// tested.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const METRES = { results: [{ elevation: 1000 }] };
const WARM = { currently: { temperature: 88, humidity: 0.4, dewPoint: 60 } };

/** Answers each service with a text; an Error stands for no connection. */
function place(elevation: object | Error, weather: object | Error, others: Partial<Collaborators> = {}) {
  const dialogs = Object.assign(new SilentDialogs(), { tell: vi.fn(async () => undefined) });
  const send = async ({ address }: WebRequest) => {
    const reply = address.includes('elevation') ? elevation : weather;
    if (reply instanceof Error) throw reply;
    // A refusal arrives with status 200, too, so it can be told from weather by its body alone.
    return { status: 200, text: JSON.stringify(reply) };
  };
  const position = async () => ({ latitude: 40, longitude: -105 });
  const made = createEngine({ web: { send }, dialogs, onDevice: true, position, ...others });
  // The spy is set once the engine exists, so it counts no pass from the engine's creation.
  return { ...made, dialogs, pass: vi.spyOn(made.engine, 'runCalculations') };
}

describe('the weather look-up', () => {
  it('takes elevation, pressure and outdoor air, and calculates once', async () => {
    const { engine, pass } = place(METRES, WARM);
    await engine.getWeatherData(true);
    expect(engine.data.elevation).toBeCloseTo(3280.84, 2);
    // 1000 m are 3280.84 ft, where the standard atmosphere has about 13.035 psi in place of the
    // 14.696 at sea level.
    expect(engine.data.pressure_atmospheric).toBeCloseTo(13.035, 3);
    expect(engine.data_heating.pressure_atmospheric).toBe(engine.data.pressure_atmospheric);
    expect(engine.data_heating.temperature_outdoor_air).toBe(88);
    expect(engine.source_heating.temperature_outdoor_air).toBe('Weather');
    expect(pass).toHaveBeenCalledTimes(1);
  });

  it('calculates at sea level when the stored setting says so', async () => {
    const { engine } = place(METRES, WARM);
    await engine.collaborators.store.set('sea_level', true);
    await engine.getWeatherData(false);
    expect(engine.data.pressure_atmospheric).toBe(14.696);
    // The pressure of the place is kept beside the one that the calculations use.
    expect(engine.data.pressure_atmospheric_actual).toBeCloseTo(13.035, 3);
  });

  it.each([
    ['an error in place of the weather', { code: 403, error: 'permission denied' }],
    ['no connection', new Error()],
  ])('keeps what it knew after %s', async (_, weather) => {
    const { engine, pass } = place(new Error(), weather);
    engine.weather = { currently: { temperature: 70 } };
    await engine.getWeatherData(false);
    expect(engine.weather.currently.temperature).toBe(70);
    expect(engine.data.pressure_atmospheric).toBe(14.696);
    expect(pass).toHaveBeenCalledTimes(1);
  });

  it('tells the user when no elevation came in time, and only then', async () => {
    const failed = place(new Error(), WARM);
    await failed.engine.getWeatherData(true);
    const found = place(METRES, new Error());
    await found.engine.getWeatherData(true);
    // Both engines share the fake clock, so these ten seconds bring out any warning that is still
    // pending: one for the missing elevation, none for the missing weather.
    vi.advanceTimersByTime(10_000);
    expect(failed.dialogs.tell).toHaveBeenCalledTimes(1);
    expect(found.dialogs.tell).not.toHaveBeenCalled();
  });

  it('tells a user who asks for it that the phone has no position', async () => {
    const { engine, dialogs } = place(METRES, WARM, { position: () => Promise.reject(new Error('No fix')) });
    await engine.getWeatherData(false);
    expect(dialogs.tell).not.toHaveBeenCalled();
    await engine.getWeatherData(true);
    expect(dialogs.tell).toHaveBeenCalledTimes(1);
  });

  // The last row shows that even a temperature from the weather stays at 90 once it is marked as
  // captured, though the service says 88.
  it.each([
    ['Testo', {}],
    ['', {}],
    ['Weather', { temperature_outdoor_air_captured: 1 }],
  ])('leaves an outdoor air of "%s" with %o as it is', async (source, marks) => {
    const { engine } = place(METRES, WARM);
    Object.assign(engine.data_heating, { temperature_outdoor_air: 90, ...marks });
    engine.source_heating.temperature_outdoor_air = source;
    await engine.getWeatherData(false);
    expect(engine.data_heating.temperature_outdoor_air).toBe(90);
  });
});

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** A phone that knows the weather of a job in the mountains; from then on it is wherever `moveTo` says. */
async function atWork() {
  const MOUNTAINS = { metres: 2200, temperature: -4 };
  let here: { metres: number; temperature: number } | undefined = MOUNTAINS;
  // The height serves as latitude, so each place has a position of its own. Being offline does not
  // stop the position, only the requests.
  const position = vi.fn(async (_quietly?: boolean) => ({ latitude: here?.metres ?? 0, longitude: -105 }));
  const waiting: (() => void)[] = [];
  let isSlow = false;
  const send = async ({ address }: WebRequest) => {
    if (!here) throw new Error('Offline');
    // Read before the wait, so a delayed answer still tells of the place where it was asked for.
    const { metres: elevation, temperature } = here;
    if (isSlow) await new Promise<void>((resolve) => waiting.push(resolve));
    const reply = address.includes('elevation') ? { results: [{ elevation }] } : { currently: { temperature } };
    return { status: 200, text: JSON.stringify(reply) };
  };
  const dialogs = Object.assign(new SilentDialogs(), { busy: vi.fn(), tell: vi.fn() });
  const { engine, globals } = createEngine({ web: { send }, onDevice: true, position, dialogs });
  for (const key of ['first', 'second']) {
    globals.projects[key] = { equipmentKey: key };
    globals.equipment[key] = {};
  }
  engine.activateProject('first');
  await engine.getWeatherData(false);
  return {
    engine,
    globals,
    position,
    dialogs,
    moveTo: (place: typeof here) => (here = place),
    /** Answers wait until they are let go. */
    slow: () => (isSlow = true),
    answer: async () => {
      // Lowered first, so that requests which follow from these answers do not wait in turn.
      isSlow = false;
      waiting
        .splice(0)
        .reverse()
        .forEach((go) => go());
      await vi.advanceTimersByTimeAsync(1);
    },
    // Elevation in metres again, the temperature of the weather, and the outdoor air on the
    // heating side.
    air: () => [
      Math.round(Number(engine.data.elevation) / 3.28084),
      engine.weather.currently.temperature,
      engine.data_heating.temperature_outdoor_air,
    ],
  };
}

const VALLEY = { metres: 200, temperature: 0 };

describe('weather and elevation of the next place', () => {
  it('come with the next project, silently', async () => {
    const { engine, position, dialogs, moveTo, air } = await atWork();
    expect([air(), position.mock.lastCall]).toEqual([[2200, -4, -4], [false]]);
    moveTo(VALLEY);
    vi.advanceTimersByTime(14 * HOUR);
    engine.activateProject('second');
    await vi.advanceTimersByTimeAsync(1);
    // The look-up for a new project asks for the position quietly, unlike the first one.
    expect([air(), position.mock.lastCall]).toEqual([[200, 0, 0], [true]]);
    expect([dialogs.busy, dialogs.tell].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
    // Freezing weather is known, too.
    await engine.renewWeather();
    expect(position).toHaveBeenCalledTimes(2);
  });

  // Without a network, two hours leave everything as it was. After 14 hours the temperatures are
  // gone, but the elevation remains.
  it.each([
    ['within half an hour', 25 * MINUTE, [2200, -4, -4]],
    ['offline during the same visit', 2 * HOUR, [2200, -4, -4]],
    ['offline on the next day', 14 * HOUR, [2200, undefined, undefined]],
  ])('%s stay what is still known', async (_, later, expected) => {
    const { engine, moveTo, air } = await atWork();
    moveTo(undefined);
    vi.advanceTimersByTime(later);
    await engine.renewWeather();
    expect(air()).toEqual(expected);
    // The network is back.
    moveTo(VALLEY);
    // In the first row 25 and 10 minutes make 35, so that weather, too, is old enough to be looked
    // up again.
    vi.advanceTimersByTime(10 * MINUTE);
    await engine.renewWeather();
    expect(air()).toEqual([200, 0, 0]);
  });

  it('keep the elevation after a reset when the phone no longer tells where it is', async () => {
    const { engine, position, air } = await atWork();
    position.mockRejectedValue(new Error('No leave for the position'));
    engine.resetDataHeating();
    engine.resetData();
    await vi.advanceTimersByTimeAsync(1);
    expect(air()).toEqual([2200, undefined, undefined]);
    // The pressure is worked out from the kept 2200 m again and does not stay at the 14.696 of sea
    // level.
    expect(engine.data.pressure_atmospheric).toBeCloseTo(11.25, 2);
  });

  it('change no typed outdoor air, no demo, and no measurements of somebody else', async () => {
    const { engine, globals, position, moveTo, air } = await atWork();
    moveTo(VALLEY);
    vi.advanceTimersByTime(14 * HOUR);
    globals.lumetra = true;
    await engine.renewWeather();
    globals.lumetra = false;
    engine.gasFurnaceDemoData();
    await engine.renewWeather();
    // The one call is the look-up in `atWork`; neither renewal asked for the position.
    expect(position).toHaveBeenCalledTimes(1);
    engine.typedReadings.returnFromDemo();
    engine.data_heating.temperature_outdoor_air = 31;
    // With its source cleared, the 31 counts as typed. Elevation and weather move on to the valley
    // around it.
    engine.source_heating.temperature_outdoor_air = null;
    await engine.renewWeather();
    await vi.advanceTimersByTimeAsync(1);
    expect(air()).toEqual([200, 0, 31]);
  });

  it('a late answer for the place before changes nothing', async () => {
    const { engine, moveTo, slow, answer, air } = await atWork();
    vi.advanceTimersByTime(HOUR);
    slow();
    // Not awaited, since it cannot finish before `answer` lets its requests go.
    void engine.renewWeather();
    await vi.advanceTimersByTimeAsync(HOUR);
    moveTo(VALLEY);
    engine.activateProject('second');
    await vi.advanceTimersByTimeAsync(1);
    // The mountains' answers come in after the valley's and would overwrite them if they still
    // counted.
    await answer();
    expect(air()).toEqual([200, 0, 0]);
  });

  it('a saved test that goes on elsewhere keeps its elevation, but not the next project there', async () => {
    const { engine, globals, moveTo, air } = await atWork();
    // The saved readings carry the elevation at which they were taken, 2200 m.
    const data = { ...engine.data, temperature_liquid_line: 90 };
    Object.assign(globals.projects['first'], { specialProjectType: 'VUZO IEMF', tests: [{ testInfo: { data } }] });
    moveTo(VALLEY);
    vi.advanceTimersByTime(14 * HOUR);
    engine.enterTestHalf('ac_system_test_in', 'outdoor');
    await engine.renewWeather();
    // The weather is the valley's, while the elevation stays with the readings of the test.
    expect(air()).toEqual([2200, 0, 0]);
    vi.advanceTimersByTime(5 * MINUTE);
    engine.activateProject('second');
    // Nothing is awaited here: the valley's elevation was learnt by the renewal above and is at
    // hand for the next project.
    expect(air()).toEqual([200, 0, 0]);
  });
});
