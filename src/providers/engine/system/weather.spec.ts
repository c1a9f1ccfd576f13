import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { WebRequest } from '../../../platform/web-client';
import { createEngine } from '../create-engine';
import type { Collaborators } from '../state/collaborators';
import { SilentDialogs } from '../stand-ins';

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
    return { status: 200, text: JSON.stringify(reply) };
  };
  const position = async () => ({ latitude: 40, longitude: -105 });
  const made = createEngine({ web: { send }, dialogs, onDevice: true, position, ...others });
  return { ...made, dialogs, pass: vi.spyOn(made.engine, 'runCalculations') };
}

describe('the weather look-up', () => {
  it('takes elevation, pressure and outdoor air, and calculates once', async () => {
    const { engine, pass } = place(METRES, WARM);
    await engine.getWeatherData(true);
    expect(engine.data.elevation).toBeCloseTo(3280.84, 2);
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

  it('leaves an instrument its outdoor air', async () => {
    const { engine } = place(METRES, WARM);
    engine.data_heating.temperature_outdoor_air = 90;
    engine.source_heating.temperature_outdoor_air = 'Testo';
    await engine.getWeatherData(false);
    expect(engine.data_heating.temperature_outdoor_air).toBe(90);
  });
});
