import {
  conversionDegCToDegF,
  conversionDegFToDegC,
  conversionKgM3ToLbsFt3,
  conversionKJkgToBtuLb,
  conversionPaToPsi,
  conversionPsiToPa,
} from './conversions';
import {
  calculationAtmosphericPressure,
  calculationDegreesSaturation,
  calculationDensity,
  calculationDewpoint,
  calculationEnthalpy,
  calculationEquation35,
  calculationHumidityRatio,
  calculationRelativeHumidity,
  calculationSaturationPressure,
  calculationSpecificVolume,
  calculationVaporDensity,
  calculationWetBulb,
} from './psychrometrics';

/** The state of one air stream. */
export interface AirState {
  /** psia */
  pressureAtmospheric: number;
  /** psia */
  pressureVapor: number;
  /** lb of water per lb of dry air */
  humidityRatio: number;
  /** Btu per lb of dry air */
  enthalpy: number;
  /** Moist air, lb/ft³ */
  density: number;
  /** Water vapour, lb/ft³ */
  densityVapor: number;
  /** °F */
  dewPoint: number;
  /** °F */
  temperatureDryBulb: number;
  /** °C, alone among these */
  temperatureWetBulb: number | undefined;
}

/** The difference between the zero points of the two enthalpy scales, dry air at 0 °C and at 0 °F, Btu/lb. */
const ENTHALPY_OFFSET = 7.6653;

/** The air state at a pressure, Pa, a dry bulb, °C, and a relative humidity, %. */
export function calculationPsychrometrics(pressure: number, dryBulb: number, relativeHumidity: number): AirState {
  const vaporPressure = (calculationSaturationPressure(dryBulb) * relativeHumidity) / 100;
  const humidityRatio = calculationHumidityRatio(vaporPressure, pressure);
  const specificVolume = calculationSpecificVolume(dryBulb, humidityRatio, pressure);
  const temperatureDryBulb = conversionDegCToDegF(dryBulb);
  const pressureVapor = conversionPaToPsi(vaporPressure);
  return {
    pressureAtmospheric: conversionPaToPsi(pressure),
    pressureVapor,
    humidityRatio,
    enthalpy: conversionKJkgToBtuLb(calculationEnthalpy(humidityRatio, dryBulb)) + ENTHALPY_OFFSET,
    density: conversionKgM3ToLbsFt3(calculationDensity(specificVolume, humidityRatio)),
    densityVapor: calculationVaporDensity(pressureVapor, temperatureDryBulb),
    dewPoint: conversionDegCToDegF(calculationDewpoint(vaporPressure)),
    temperatureDryBulb,
    temperatureWetBulb: calculationWetBulb(dryBulb, pressure, humidityRatio),
  };
}

/** The wet bulb of an air state in the unit of its other temperatures, °F. */
export const wetBulbInFahrenheit = ({ temperatureWetBulb: celsius }: AirState): number | undefined =>
  celsius === undefined ? undefined : conversionDegCToDegF(celsius);

/** The air state at an atmospheric pressure, psia, a dry bulb, °F, and a relative humidity, %. */
export const getAirsideConditions = (pressure: number, dryBulb: number, relativeHumidity: number): AirState =>
  calculationPsychrometrics(conversionPsiToPa(pressure), conversionDegFToDegC(dryBulb), relativeHumidity);

/** Wet bulb, °F, from the atmospheric pressure, psia, the dry bulb, °F, and the relative humidity, %. */
export function getWetBulb(pressure: number, dryBulb: number, relativeHumidity: number): number | undefined {
  const temperature = conversionDegFToDegC(dryBulb);
  const total = conversionPsiToPa(pressure);
  const vaporPressure = (calculationSaturationPressure(temperature) * relativeHumidity) / 100;
  const wetBulb = calculationWetBulb(temperature, total, calculationHumidityRatio(vaporPressure, total));
  return wetBulb !== undefined && Number.isFinite(wetBulb) ? conversionDegCToDegF(wetBulb) : undefined;
}

/**
 * Relative humidity, %, from the atmospheric pressure, psia, and the dry and wet bulb, °F; more than 100 when the wet
 * bulb is the higher one.
 */
export function getRelativeHumidity(pressure: number, dryBulb: number, wetBulb: number): number | undefined {
  const [temperature, wet, total] = [
    conversionDegFToDegC(dryBulb),
    conversionDegFToDegC(wetBulb),
    conversionPsiToPa(pressure),
  ];
  const saturatedAtWetBulb = calculationHumidityRatio(calculationSaturationPressure(wet), total);
  const saturationPressure = calculationSaturationPressure(temperature);
  const degreeOfSaturation = calculationDegreesSaturation(
    calculationEquation35(wet, saturatedAtWetBulb, temperature),
    calculationHumidityRatio(saturationPressure, total),
  );
  const humidity = calculationRelativeHumidity(degreeOfSaturation, saturationPressure, total);
  return humidity > 0 && Number.isFinite(humidity) ? humidity : undefined;
}

/** Rounding must not turn saturated air into an impossible one. */
const ROUNDING = 0.01;

/** Relative humidity as above, at most 100 %: a wet bulb above the dry bulb has none. */
export function possibleHumidity(pressure: number, dryBulb: number, wetBulb: number): number | undefined {
  const humidity = getRelativeHumidity(pressure, dryBulb, wetBulb);
  return humidity !== undefined && humidity <= 100 + ROUNDING ? Math.min(humidity, 100) : undefined;
}

/** Atmospheric pressure, psia, at an elevation in m. */
export const getAtmosphericPressure = (elevation: number): number => calculationAtmosphericPressure(elevation);
