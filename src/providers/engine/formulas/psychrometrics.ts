// Relations of moist air, after the ASHRAE Handbook of Fundamentals, chapter "Psychrometrics".
// SI units (Pa, °C, kJ/kg, kg/m³) unless a line says otherwise; humidity ratios are mass of water per mass of dry air.
import { conversionPaToPsi } from './conversions';

/** Saturation pressure of water vapour, Pa, at °C: Hyland and Wexler, over ice up to 0 °C and over water above. */
export function calculationSaturationPressure(temperature: number): number {
  const t = temperature + 273.15;
  if (temperature > 0)
    return Math.exp(
      -5800.2206 / t +
        1.3914993 +
        t * (-0.048640239 + t * (4.1764768e-5 + t * -1.4452093e-8)) +
        6.5459673 * Math.log(t),
    );
  return Math.exp(
    -5674.5359 / t +
      6.3925247 +
      t * (-0.009677843 + t * (6.2215701e-7 + t * (2.0747825e-9 + t * -9.484024e-13))) +
      4.1635019 * Math.log(t),
  );
}

/** Humidity ratio from the vapour's and the total pressure, both in Pa. */
export const calculationHumidityRatio = (vaporPressure: number, pressure: number): number =>
  (0.62198 * vaporPressure) / (pressure - vaporPressure);

/** Humidity ratio from the wet bulb, °C, the humidity ratio of saturated air there, and the dry bulb, °C: equation 35. */
export const calculationEquation35 = (wetBulb: number, saturatedRatio: number, dryBulb: number): number =>
  ((2501 - 2.381 * wetBulb) * saturatedRatio - 1.006 * (dryBulb - wetBulb)) /
  (2501 + 1.805 * dryBulb - 4.186 * wetBulb);

/** Degree of saturation: the humidity ratio over that of saturated air. */
export const calculationDegreesSaturation = (humidityRatio: number, saturatedRatio: number): number =>
  humidityRatio / saturatedRatio;

/** Relative humidity, %, from the degree of saturation, the saturation pressure and the total pressure, both in Pa. */
export const calculationRelativeHumidity = (
  degreeOfSaturation: number,
  saturationPressure: number,
  pressure: number,
): number => Math.max(0, (100 * degreeOfSaturation) / (1 - (saturationPressure / pressure) * (1 - degreeOfSaturation)));

/**
 * Wet bulb, °C, from the dry bulb, °C, the pressure, Pa, and the humidity ratio; undefined when it does not settle.
 * Each step goes one hundredth of the way to the wet bulb that equation 35 gives. It stops at 0.001 °C before that:
 * stored tests carry these digits, so a faster solver would change them.
 */
export function calculationWetBulb(dryBulb: number, pressure: number, humidityRatio: number): number | undefined {
  let estimate = dryBulb;
  let residual = 1;
  let step = 1;
  for (; step < 10000 && residual > 0.001; step++) {
    const saturated = calculationHumidityRatio(calculationSaturationPressure(estimate), pressure);
    const implied =
      (2501 * (saturated - humidityRatio) - dryBulb * (1.006 + 1.805 * humidityRatio)) /
      (2.381 * saturated - 1.006 - 4.186 * humidityRatio);
    residual = estimate - implied;
    estimate -= residual / 100;
  }
  return step > 9999 ? undefined : estimate;
}

/** Dew point, °C, from the vapour pressure, Pa. */
export function calculationDewpoint(vaporPressure: number): number {
  const p = vaporPressure / 1000;
  const a = Math.log(p);
  const dewPoint = 6.54 + 14.526 * a + 0.7389 * a ** 2 + 0.09486 * a ** 3 + 0.4569 * p ** 0.1984;
  return dewPoint < 0 ? 6.09 + 12.608 * a + 0.4959 * a ** 2 : dewPoint;
}

/** Enthalpy, kJ per kg of dry air, from the humidity ratio and the dry bulb, °C. */
export const calculationEnthalpy = (humidityRatio: number, temperature: number): number =>
  1.006 * temperature + humidityRatio * (2501 + 1.805 * temperature);

/** Specific volume, m³ per kg of dry air, from the dry bulb, °C, the humidity ratio and the pressure, Pa. */
export const calculationSpecificVolume = (temperature: number, humidityRatio: number, pressure: number): number =>
  (287.1 * (temperature + 273.15) * (1 + 1.6078 * humidityRatio)) / pressure;

/** Density of moist air, kg/m³. */
export const calculationDensity = (specificVolume: number, humidityRatio: number): number =>
  (1 / specificVolume) * (1 + humidityRatio);

/** Density of water vapour, lb/ft³, from its pressure, psi, and the temperature, °F. */
export const calculationVaporDensity = (vaporPressure: number, temperature: number): number =>
  (144 * vaporPressure) / (85.778 * (temperature + 459.67));

/** Pressure of the standard atmosphere, psia, at an elevation in m. */
export const calculationAtmosphericPressure = (elevation: number): number =>
  conversionPaToPsi(101325 * (1 - 2.25577e-5 * elevation) ** 5.25588);
