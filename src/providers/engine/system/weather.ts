import { explainRefusal } from '../../dialogs/explain-refusal';
import { isRecord } from '../../global-vars/records';
import { getAtmosphericPressure } from '../formulas/air-state';
import { STANDARD_ATMOSPHERE } from '../formulas/saturation';
import { readingOf } from '../formulas/amounts';
import type { Coordinates } from '../state/collaborators';
import type { EngineState } from '../state/engine-state';
import type { Weather } from '../state/families';
import { recalculate, recalculateHeating } from '../pass/recalculate';

const FEET_PER_METRE = 3.28084;
/** How long the look-up may take before the user hears of it, ms. */
const PATIENCE = 10_000;

async function getHTTPRequest({ collaborators }: EngineState, address: string): Promise<unknown> {
  return JSON.parse((await collaborators.web.send({ method: 'GET', address })).text);
}

async function atSeaLevel({ globalVars, collaborators }: EngineState): Promise<boolean> {
  return globalVars.seaLevel === true || (await collaborators.store.get('sea_level').catch(() => null)) === true;
}

/** Takes the elevation and the pressure of the air there; fails when the reply holds none. */
async function lookUpElevation(engine: EngineState, { latitude, longitude }: Coordinates): Promise<void> {
  const { mapsURL, mapsKey } = engine.collaborators.settings;
  const query = `locations=${latitude},${longitude}&key=${mapsKey}`;
  const reply = await getHTTPRequest(engine, `${mapsURL}/maps/api/elevation/json?${query}`);
  const first: unknown = isRecord(reply) && Array.isArray(reply['results']) ? reply['results'][0] : undefined;
  const metres = isRecord(first) ? first['elevation'] : undefined;
  if (typeof metres !== 'number') throw new Error('No elevation');

  const actual = getAtmosphericPressure(metres);
  const air = {
    elevation: FEET_PER_METRE * metres,
    pressure_atmospheric_actual: actual,
    pressure_atmospheric: (await atSeaLevel(engine)) ? STANDARD_ATMOSPHERE : actual,
  };
  Object.assign(engine.data, air);
  Object.assign(engine.data_heating, air);
}

/** A reply without current conditions, such as a service's error, is none. */
async function lookUpForecast(engine: EngineState, { latitude, longitude }: Coordinates): Promise<void> {
  const { weatherURL, weatherKey } = engine.collaborators.settings;
  const reply = await getHTTPRequest(engine, `${weatherURL}/forecast/${weatherKey}/${latitude},${longitude}`);
  if (!isRecord(reply) || !isRecord(reply['currently'])) throw new Error('No weather');
  engine.weather = reply as unknown as Weather;
  setOutdoorAirTemp(engine, 'Weather');
}

/** The furnace's outdoor air from the weather, unless it was captured or an instrument reads it. */
export function setOutdoorAirTemp({ data_heating, source_heating, weather }: EngineState, label: string): void {
  const { temperature_outdoor_air: source } = source_heating;
  const temperature = readingOf(weather.currently.temperature);
  if (temperature === undefined || data_heating.temperature_outdoor_air_captured) return;
  if (source && source !== 'Weather') return;
  data_heating.temperature_outdoor_air = temperature;
  source_heating.temperature_outdoor_air = label;
}

/**
 * Asks for elevation and weather at once, and calculates anew when both have answered or failed. With feedback an
 * overlay shows meanwhile, and the user hears when no elevation has come in time.
 */
async function lookUp(engine: EngineState, place: Coordinates, withFeedback: boolean): Promise<void> {
  const { dialogs } = engine.collaborators;
  const busy = withFeedback ? dialogs.busy('Getting weather data...') : undefined;
  const alarm = withFeedback ? setTimeout(() => void tellOfFailure(engine), PATIENCE) : undefined;
  await Promise.allSettled([
    lookUpElevation(engine, place).then(() => clearTimeout(alarm)),
    lookUpForecast(engine, place),
  ]);
  void busy?.close();
  if (engine.globalVars.mode === 'Gas Furnace') recalculateHeating(engine);
  else recalculate(engine);
}

const tellOfFailure = ({ collaborators }: EngineState): Promise<void> =>
  collaborators.dialogs.tell(
    'Location & Weather Error',
    'Please check that location services is enabled on your device and that you have a connection to the Internet.',
    'Dismiss',
    { in: 'subtitle' },
  );

export async function getWeatherData(engine: EngineState, withFeedback: boolean): Promise<void> {
  const { dialogs, onDevice, position } = engine.collaborators;
  if (!onDevice) return runDevWeather(engine);
  const place = await position().catch(async (error: unknown) => {
    console.error('Error getting weather data');
    if (withFeedback && !(await explainRefusal(dialogs, error))) await tellOfFailure(engine);
  });
  if (place) await lookUp(engine, place, withFeedback);
}

/** In a browser on a developer's machine the place is a fixed one. */
export const runDevWeather = (engine: EngineState): Promise<void> =>
  lookUp(engine, engine.collaborators.developmentPosition, false);
