import { getAirsideConditions, possibleHumidity, wetBulbInFahrenheit, type AirState } from '../formulas/air-state';
import type { Data } from '../state/families';
import { fromReadings, nonZero, readingOf } from '../formulas/amounts';

export type AirStream = 'entering' | 'leaving';

/**
 * The state of an air stream, with its wet bulb and humidity made to agree: whichever of the two was measured gives
 * the other. A wet bulb that came without a humidity, and isn't marked as the measured one, is dropped.
 */
export function readAirStream(data: Data, stream: AirStream): AirState | undefined {
  const [dryBulbKey, wetBulbKey, humidityKey] = [
    `temperature_${stream}_dry_bulb`,
    `temperature_${stream}_wet_bulb`,
    `relative_humidity_${stream}`,
  ] as const;
  const fromWetBulb = Boolean(data.calculated?.[humidityKey]);
  const fromHumidity = Boolean(data.calculated?.[wetBulbKey]);
  const pressure = data.pressure_atmospheric;

  if (fromWetBulb && !fromHumidity)
    data[humidityKey] = fromReadings([nonZero(pressure), data[dryBulbKey], data[wetBulbKey]], (...air) =>
      Number(possibleHumidity(...air)),
    );

  const humidity = readingOf(data[humidityKey]);
  const atmosphere = nonZero(pressure);
  const dryBulb = readingOf(data[dryBulbKey]);
  const known = humidity !== undefined && atmosphere !== undefined && dryBulb !== undefined;
  const air = known ? getAirsideConditions(atmosphere, dryBulb, humidity) : undefined;
  if (!fromWetBulb) data[wetBulbKey] = air && readingOf(wetBulbInFahrenheit(air));
  return air;
}
