import { explainRefusal } from '../../dialogs/explain-refusal';
import { isRecord } from '../../global-vars/records';
import { getAtmosphericPressure } from '../formulas/air-state';
import { STANDARD_ATMOSPHERE } from '../formulas/saturation';
import { readingOf } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import { VISIT_LENGTH } from '../state/visit-length';
import type { Coordinates } from '../state/collaborators';
import type { EngineState } from '../state/engine-state';
import type { Data, Weather } from '../state/families';
import { recalculate, recalculateHeating } from '../pass/recalculate';

const FEET_PER_METRE = 3.28084;
/** How long the look-up may take before the user hears of it, ms. */
const PATIENCE = 10_000;
/** ms for which a look-up holds: nobody has gone far by then, and the weather has hardly changed. */
const NEARBY = 30 * 60 * 1000;

/** An engine that may be at work on a half of a program's test. */
type WorkingEngine = EngineState & { enteredHalf?: { test: unknown; data: Data } };

async function getHTTPRequest({ collaborators }: EngineState, address: string): Promise<unknown> {
  return JSON.parse((await collaborators.web.send({ method: 'GET', address })).text);
}

async function atSeaLevel({ globalVars, collaborators }: EngineState): Promise<boolean> {
  return globalVars.seaLevel === true || (await collaborators.store.get('sea_level').catch(() => null)) === true;
}

/** Whether the readings go on from a saved test, which keeps the elevation at which it was taken. */
const isSavedTest = ({ data, enteredHalf }: WorkingEngine): boolean =>
  hasReading(data.elevation) && !!enteredHalf?.test && enteredHalf.data === data;

/**
 * Takes the air of the newest place that is known for what is read from now on. A saved test that goes on keeps its
 * own.
 */
function takeAir(engine: WorkingEngine, isAtSeaLevel = engine.globalVars.seaLevel === true): void {
  const { air } = engine.weatherLookUp;
  if (!air) return;
  const taken = { ...air, pressure_atmospheric: isAtSeaLevel ? STANDARD_ATMOSPHERE : air.pressure_atmospheric_actual };
  if (!isSavedTest(engine)) Object.assign(engine.data, taken);
  Object.assign(engine.data_heating, taken);
}

/** Takes the elevation and the pressure of the air there; fails when the reply holds none. */
async function lookUpElevation(engine: EngineState, place: Coordinates): Promise<void> {
  const { latitude, longitude } = place;
  const { mapsURL, mapsKey } = engine.collaborators.settings;
  const query = `locations=${latitude},${longitude}&key=${mapsKey}`;
  const reply = await getHTTPRequest(engine, `${mapsURL}/maps/api/elevation/json?${query}`);
  const first: unknown = isRecord(reply) && Array.isArray(reply['results']) ? reply['results'][0] : undefined;
  const metres = isRecord(first) ? first['elevation'] : undefined;
  if (typeof metres !== 'number') throw new Error('No elevation');

  const isAtSeaLevel = await atSeaLevel(engine);
  if (engine.weatherLookUp.place !== place) return;
  engine.weatherLookUp.air = {
    elevation: FEET_PER_METRE * metres,
    pressure_atmospheric_actual: getAtmosphericPressure(metres),
  };
  takeAir(engine, isAtSeaLevel);
}

/** A reply without current conditions, such as a service's error, is none. */
async function lookUpForecast(engine: EngineState, place: Coordinates): Promise<void> {
  const { latitude, longitude } = place;
  const { clock, settings } = engine.collaborators;
  const { weatherURL, weatherKey } = settings;
  const asked = clock.now();
  const reply = await getHTTPRequest(engine, `${weatherURL}/forecast/${weatherKey}/${latitude},${longitude}`);
  if (!isRecord(reply) || !isRecord(reply['currently'])) throw new Error('No weather');
  if (engine.weatherLookUp.place !== place) return;
  engine.weather = reply as unknown as Weather;
  engine.weatherLookUp.known = asked;
  setOutdoorAirTemp(engine, 'Weather');
}

/** The furnace's outdoor air from the weather, unless it was typed or captured, or an instrument reads it. */
export function setOutdoorAirTemp({ data_heating, source_heating, weather }: EngineState, label: string): void {
  const { temperature_outdoor_air: source } = source_heating;
  const temperature = readingOf(weather.currently.temperature);
  if (temperature === undefined || data_heating.temperature_outdoor_air_captured) return;
  if (source !== 'Weather' && (source || hasReading(data_heating.temperature_outdoor_air))) return;
  data_heating.temperature_outdoor_air = temperature;
  source_heating.temperature_outdoor_air = label;
}

/**
 * Asks for elevation and weather at once, and calculates anew when both have answered or failed. With feedback an
 * overlay shows meanwhile, and the user hears when no elevation has come in time.
 */
async function lookUp(engine: EngineState, place: Coordinates, withFeedback: boolean): Promise<void> {
  const { dialogs } = engine.collaborators;
  engine.weatherLookUp.place = place;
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

/** Without feedback the phone asks the user for permission at most once in a run of the app. */
export async function getWeatherData(engine: EngineState, withFeedback: boolean): Promise<void> {
  const { weatherLookUp } = engine;
  const { clock, dialogs, onDevice, position } = engine.collaborators;
  // After a reset the last elevation counts until there is another one: the phone may no longer tell where it is.
  takeAir(engine);
  const isQuiet = !withFeedback && weatherLookUp.begun !== undefined;
  weatherLookUp.begun = clock.now();
  if (onDevice) {
    const place = await position(isQuiet).catch(async (error: unknown) => {
      console.error('Error getting weather data');
      if (withFeedback && !(await explainRefusal(dialogs, error))) await tellOfFailure(engine);
    });
    if (place) await lookUp(engine, place, withFeedback);
  } else await runDevWeather(engine);
  weatherLookUp.begun = 0;
}

/** In a browser on a developer's machine the place is a fixed one. */
export const runDevWeather = (engine: EngineState): Promise<void> =>
  lookUp(engine, engine.collaborators.developmentPosition, false);

/** Readings that begin, or have waited, get the elevation and a furnace's outdoor air as they are known now. */
export function followWeather(engine: WorkingEngine): void {
  const { data_heating, source_heating } = engine;
  takeAir(engine);
  if (source_heating.temperature_outdoor_air === 'Weather' && !data_heating.temperature_outdoor_air_captured)
    data_heating.temperature_outdoor_air = source_heating.temperature_outdoor_air = undefined;
  setOutdoorAirTemp(engine, 'Weather');
}

/** Forgets the weather of an earlier visit, and the outdoor air that came from it. */
function forgetWeather(engine: EngineState): void {
  engine.weather = { currently: {} };
  followWeather(engine);
  recalculateHeating(engine);
}

/**
 * Asks again for elevation and weather that are no longer new: the technician may be elsewhere by now, or it is another
 * day. The user hears nothing of it, and isn't asked for permission; the elevation stays until there is another one.
 * The app's start has its own first look-up.
 */
export async function renewWeather(engine: EngineState): Promise<void> {
  const { collaborators, demo, globalVars, weather, weatherLookUp } = engine;
  const { begun, known } = weatherLookUp;
  const sinceThen = (time = 0): number => Math.abs(collaborators.clock.now() - time);
  if (begun === undefined || demo || globalVars.lumetra) return;
  const isKnown = hasReading(weather.currently.temperature);
  // The readings in hand may have gone on from a saved test, with its elevation.
  if (isKnown && sinceThen(known) < NEARBY) return takeAir(engine);
  if (isKnown && sinceThen(known) > VISIT_LENGTH) forgetWeather(engine);
  if (sinceThen(begun) > PATIENCE) await getWeatherData(engine, false);
}
