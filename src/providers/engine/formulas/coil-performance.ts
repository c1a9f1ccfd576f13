import { wetBulbInFahrenheit, type AirState } from './air-state';
import { thinAirFactor } from './airflow';
import { isEntered, type Loose } from './presence';
import { AIRFLOW_PER_TON, CAPACITY_PER_TON } from './target-tables';

const LBS_PER_GALLON = 8.328676;
/** °F to °R */
const ABSOLUTE_ZERO = 459.67;

/** What a cooling coil does to the air that passes it. */
export interface PsychrometricsResult {
  /** °F */
  temperatureWetBulbEntering: number | undefined;
  temperatureWetBulbLeaving: number | undefined;
  /** Btu/h */
  capacityNominal: number;
  capacityTotal: number;
  capacitySensible: number;
  capacityLatent: number;
  /** Water removed, lb/h and US gal/h */
  dehumidificationLbPH: number;
  dehumidificationGPH: number;
  /** Total capacity in tons */
  tonnage: number;
  /** CFM */
  airflowNominal: number;
  sensibleHeatRatio: number;
  bypassFactor: number;
  /** Btu per lb of dry air */
  enthalpyEntering: number;
  enthalpyLeaving: number;
  enthalpyDelta: number;
  /** °F */
  dewPointEntering: number;
  dewPointLeaving: number;
  /** lb/ft³ */
  densityEntering: number;
  densityLeaving: number;
}

/** Airflow behind the coil, CFM: less than before it by the air's contraction and the water that stays. Pressures in psia, °F. */
export const calculationAirflowOut = (
  airflow: number,
  pressureOut: number,
  vaporPressureIn: number,
  vaporPressureOut: number,
  dryBulbIn: number,
  dryBulbOut: number,
): number =>
  (airflow * (pressureOut - vaporPressureIn) * (dryBulbOut + ABSOLUTE_ZERO)) /
  ((pressureOut - vaporPressureOut) * (dryBulbIn + ABSOLUTE_ZERO));

/** Sensible heat, Btu/h: the leaving air is taken with the entering air's moisture. lb/ft³, Btu/lb, CFM, °F. */
export const calculationBtuhSensible = (
  densityIn: number,
  densityOut: number,
  enthalpyIn: number,
  humidityRatioIn: number,
  airflowIn: number,
  airflowOut: number,
  dryBulbOut: number,
  _dryBulbIn?: number,
): number =>
  60 * airflowIn * densityIn * enthalpyIn -
  60 * airflowOut * densityOut * (0.24 * dryBulbOut + humidityRatioIn * (1061 + 0.444 * dryBulbOut));

/** Total heat, Btu/h, from lb/ft³, CFM and Btu/lb. */
export const calculationBtuhTotal = (
  densityIn: number,
  airflow: number,
  enthalpyOut: number,
  enthalpyIn: number,
): number => 60 * densityIn * airflow * (enthalpyIn - enthalpyOut);

/** Tons of cooling, from Btu/h. */
export const calculationTonnage = (capacity: number): number => capacity / CAPACITY_PER_TON;

export const calculationSensibleHeatRatio = (sensible: number, total: number): number => sensible / total;

/** The share of the air that passes the coil untouched; temperatures in °F. */
export const calculationBypassFactor = (dryBulbIn: number, dryBulbOut: number, dewPointOut: number): number =>
  (dryBulbOut - dewPointOut) / (dryBulbIn - dewPointOut);

/**
 * The coil's performance from the air before and after it, the airflow, CFM of standard air (400 when none is given),
 * and the nominal tonnage (1 when none is given).
 */
export function coilPerformance(
  before: AirState,
  after: AirState,
  airflowGiven: Loose,
  tonnageGiven: Loose,
): PsychrometricsResult {
  const standardAirflow = isEntered(airflowGiven) ? Number(airflowGiven) : AIRFLOW_PER_TON;
  const airflow = standardAirflow * thinAirFactor(before.pressureAtmospheric);
  const tonnage = isEntered(tonnageGiven) ? Number(tonnageGiven) : 1;
  const airflowOut = calculationAirflowOut(
    airflow,
    after.pressureAtmospheric,
    before.pressureVapor,
    after.pressureVapor,
    before.temperatureDryBulb,
    after.temperatureDryBulb,
  );
  const capacitySensible = calculationBtuhSensible(
    before.density,
    after.density,
    before.enthalpy,
    before.humidityRatio,
    airflow,
    airflowOut,
    after.temperatureDryBulb,
  );
  const capacityTotal = calculationBtuhTotal(before.density, airflow, after.enthalpy, before.enthalpy);
  const waterPerHour = 60 * (airflow * before.densityVapor - airflowOut * after.densityVapor);
  return {
    temperatureWetBulbEntering: wetBulbInFahrenheit(before),
    temperatureWetBulbLeaving: wetBulbInFahrenheit(after),
    capacityNominal: CAPACITY_PER_TON * tonnage,
    capacityTotal,
    capacitySensible,
    capacityLatent: capacityTotal - capacitySensible,
    dehumidificationLbPH: waterPerHour,
    dehumidificationGPH: waterPerHour / LBS_PER_GALLON,
    tonnage: calculationTonnage(capacityTotal),
    airflowNominal: AIRFLOW_PER_TON * tonnage,
    sensibleHeatRatio: calculationSensibleHeatRatio(capacitySensible, capacityTotal),
    bypassFactor: calculationBypassFactor(before.temperatureDryBulb, after.temperatureDryBulb, after.dewPoint),
    enthalpyEntering: before.enthalpy,
    enthalpyLeaving: after.enthalpy,
    enthalpyDelta: before.enthalpy - after.enthalpy,
    dewPointEntering: before.dewPoint,
    dewPointLeaving: after.dewPoint,
    densityEntering: before.density,
    densityLeaving: after.density,
  };
}
