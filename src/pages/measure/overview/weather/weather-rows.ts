/*
 * Prepares the five rows of the weather page, taking pressure and elevation from the engine's data
 * and the rest from the current weather. Labels and figures are made separately: the units are
 * chosen here from the settings, while `prettifyData` formats the numbers, so the two must agree.
 */
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { UnitSettings } from '../../../../providers/global-vars/unit-settings';

export interface WeatherRow {
  label: string;
  unit: string;
  value: string;
}

/** The unit stands in the label, the bare number at the right. */
export function weatherRows(
  engine: Pick<RAVAzedavo, 'data' | 'weather' | 'prettifyData'>,
  units: UnitSettings,
): WeatherRow[] {
  const { data } = engine;
  const { temperature, humidity, dewPoint } = engine.weather.currently;
  const degrees = `\u00B0${units.temperature}`;
  // Absolute already: the gauge's own scale would add the atmosphere once more.
  const pressure = engine.prettifyData(data.pressure_atmospheric_actual, 'pressure_atmospheric3', true);
  // The pressure is absolute, so 'PSIG' becomes 'PSIA', and another setting gets a suffix, as in
  // 'kPa (A)'. Elevation has no setting of its own here: it follows the temperature, with metres
  // for 'C' and feet otherwise.
  return [
    {
      label: 'Atmospheric Pressure',
      unit: units.pressurece_units === 'PSIG' ? 'PSIA' : `${units.pressurece_units} (A)`,
      value: pressure,
    },
    {
      label: 'Elevation',
      unit: units.temperature === 'C' ? 'm' : 'ft',
      value: engine.prettifyData(data.elevation, 'elevation'),
    },
    { label: 'Temperature', unit: degrees, value: engine.prettifyData(temperature, 'temperature1') },
    { label: 'Humidity', unit: '%', value: engine.prettifyData(humidity, 'percent_calculated') },
    { label: 'Dew Point', unit: degrees, value: engine.prettifyData(dewPoint, 'temperature1') },
  ];
}
