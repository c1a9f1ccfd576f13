/*
 * Puts the formulas of the neighbouring modules behind one object, so that callers need a single
 * instance and can pass values as they have them. Most fields wrap a numeric function in ofLoose,
 * which accepts texts, null and undefined in place of numbers; the rest hand a function on
 * unchanged. A coil is calculated in two steps: getAirsideConditions makes an air state for each
 * side, then getPsychrometrics compares the two. The only state is the reference to the unit
 * settings, which a single method reads.
 */
import type { UnitSettings } from '../../global-vars/unit-settings';
import * as airflow from './airflow';
import * as air from './air-state';
import * as capacity from './capacity';
import * as coil from './coil-performance';
import * as conversions from './conversions';
import * as crc from './crc';
import * as efficiency from './efficiency';
import * as electrical from './electrical';
import { ofLoose, readingOrNaN } from './loose-numbers';
import type { Loose } from './presence';
import * as moistAir from './psychrometrics';
import * as sensible from './sensible-capacity';
import * as statistics from './statistics';
import * as targets from './target-tables';

export type { AirState } from './air-state';
export type { PsychrometricsResult } from './coil-performance';

/** All formulas of the app by name. They take values as the engine keeps them, and never throw. */
export class Calculations {
  /**
   * The object is kept, not its present unit, so a later change of airflow_units in it takes
   * effect at the next call.
   */
  constructor(private readonly globalVars: { readonly units: Pick<UnitSettings, 'airflow_units'> }) {}

  // Moist air
  readonly getAirsideConditions = ofLoose(air.getAirsideConditions);
  /**
   * Expects Pa and °C, where getAirsideConditions takes psia and °F; both give the same kind of
   * air state. Mixing them up raises no error, only wrong numbers.
   */
  readonly calculationPsychrometrics = ofLoose(air.calculationPsychrometrics);
  /**
   * Gives °F, or undefined when no finite wet bulb is found.
   */
  readonly getWetBulb = ofLoose(air.getWetBulb);
  /**
   * Exceeds 100 when the wet bulb is above the dry bulb; callers that need a possible humidity
   * have to limit it themselves.
   */
  readonly getRelativeHumidity = ofLoose(air.getRelativeHumidity);
  readonly getAtmosphericPressure = ofLoose(air.getAtmosphericPressure);
  /**
   * From °C to Pa. Multiplied by the relative humidity / 100 it gives the vapour pressure from
   * which the humidity ratio is made.
   */
  readonly calculationSaturationPressure = ofLoose(moistAir.calculationSaturationPressure);
  readonly calculationHumidityRatio = ofLoose(moistAir.calculationHumidityRatio);
  /**
   * The first step from a wet bulb back to a relative humidity: it gives the humidity ratio,
   * calculationDegreesSaturation sets that against the saturated one, and
   * calculationRelativeHumidity turns the share into %.
   */
  readonly calculationEquation35 = ofLoose(moistAir.calculationEquation35);
  readonly calculationDegreesSaturation = ofLoose(moistAir.calculationDegreesSaturation);
  readonly calculationRelativeHumidity = ofLoose(moistAir.calculationRelativeHumidity);
  /**
   * Works in °C and Pa and takes a humidity ratio, not a relative humidity, as its third argument.
   */
  readonly calculationWetBulb = ofLoose(moistAir.calculationWetBulb);
  readonly calculationDewpoint = ofLoose(moistAir.calculationDewpoint);
  /**
   * Counts from dry air at 0 °C in kJ/kg. The enthalpy of an air state counts from 0 °F, so the
   * two differ by an offset as well as by the unit.
   */
  readonly calculationEnthalpy = ofLoose(moistAir.calculationEnthalpy);
  readonly calculationSpecificVolume = ofLoose(moistAir.calculationSpecificVolume);
  readonly calculationDensity = ofLoose(moistAir.calculationDensity);
  /**
   * Takes psia and °F, unlike the formulas around it.
   */
  readonly calculationVaporDensity = ofLoose(moistAir.calculationVaporDensity);
  /**
   * The same calculation as getAtmosphericPressure, from m to psia.
   */
  readonly calculationAtmosphericPressure = ofLoose(moistAir.calculationAtmosphericPressure);

  // The air on its way through the coil
  readonly calculationAirflowOut = ofLoose(coil.calculationAirflowOut);
  readonly calculationBtuhSensible = ofLoose(coil.calculationBtuhSensible);
  readonly calculationBtuhTotal = ofLoose(coil.calculationBtuhTotal);
  readonly calculationTonnage = ofLoose(coil.calculationTonnage);
  readonly calculationSensibleHeatRatio = ofLoose(coil.calculationSensibleHeatRatio);
  readonly calculationBypassFactor = ofLoose(coil.calculationBypassFactor);
  readonly calculationAirflowACFM = ofLoose(airflow.calculationAirflowACFM);
  /**
   * The inverse of calculationAirflowACFM: at 0.06 lb/ft³, 1000 actual CFM are 1000 × 0.06 / 0.075
   * = 800 standard CFM.
   */
  readonly calculationAirflowSCFM = ofLoose(airflow.calculationAirflowSCFM);
  /**
   * Only the fifth argument, the airflow, counts: 60 × 0.24 × 0.075 = 1.08, so 1200 CFM carry 1296
   * Btu/h per °F.
   */
  readonly calculationBtuhSensibleHeatPump = ofLoose(airflow.calculationBtuhSensibleHeatPump);

  // Capacity and efficiency
  readonly getAdjustedTotalCapacity = ofLoose(capacity.getAdjustedTotalCapacity);
  /**
   * Can be undefined, so callers have to check before they calculate on.
   */
  readonly getAdjustedSensibleCapacity = ofLoose(sensible.getAdjustedSensibleCapacity);
  readonly getSensibleCapacityOffset = ofLoose(sensible.getSensibleCapacityOffset);
  readonly getSensibleCapacityMultiplier = ofLoose(sensible.getSensibleCapacityMultiplier);
  readonly getEfficiency = ofLoose(efficiency.getEfficiency);
  readonly calculationEfficiency = ofLoose(efficiency.calculationEfficiency);
  readonly calculationAdjustedEER = ofLoose(efficiency.calculationAdjustedEER);
  /**
   * NaN for an EER too high to have a SEER, such as 16.
   */
  readonly calculationEERToSEER = ofLoose(efficiency.calculationEERToSEER);
  readonly calculationSEERToEER = ofLoose(efficiency.calculationSEERToEER);
  readonly conversionSEERToEER = ofLoose(efficiency.conversionSEERToEER);

  // Electricity
  readonly getElectrical = electrical.getElectrical;
  readonly calculationVoltageImbalance = ofLoose(electrical.calculationVoltageImbalance);

  // Targets of a system by its conditions
  readonly calculationTemperatureDifferentialTarget = ofLoose(targets.calculationTemperatureDifferentialTarget);
  readonly getLiquidLineOffset = ofLoose(targets.getLiquidLineOffset);
  /**
   * This and the next four are handed on without ofLoose, so they have to cope with missing values
   * themselves.
   */
  readonly getTemperatureDifferentialTarget = targets.getTemperatureDifferentialTarget;
  readonly getSuperheatTargetForFixedMeteringDevices = targets.getSuperheatTargetForFixedMeteringDevices;
  readonly getSensibleHeatRatioTarget = targets.getSensibleHeatRatioTarget;
  readonly getSHROffset = targets.getSHROffset;
  readonly getEstimatedAirflow = targets.getEstimatedAirflow;

  // Units
  readonly conversionPsiToPa = ofLoose(conversions.conversionPsiToPa);
  readonly conversionPaToPsi = ofLoose(conversions.conversionPaToPsi);
  /**
   * A second spelling of conversionPaToPsi; 101325 Pa must make 14.696 psi by either name.
   */
  readonly conversionPaToPSI = ofLoose(conversions.conversionPaToPSI);
  readonly conversionHPaToPSI = ofLoose(conversions.conversionHPaToPSI);
  readonly conversionMbarToPSI = ofLoose(conversions.conversionMbarToPSI);
  readonly conversionBarToPSI = ofLoose(conversions.conversionBarToPSI);
  readonly conversionTorrToPSI = ofLoose(conversions.conversionTorrToPSI);
  readonly conversionInH2OToPa = ofLoose(conversions.conversionInH2OToPa);
  readonly conversionPaToInH2O = ofLoose(conversions.conversionPaToInH2O);
  readonly conversionHPaToInH2O = ofLoose(conversions.conversionHPaToInH2O);
  readonly conversionDegFToDegC = ofLoose(conversions.conversionDegFToDegC);
  readonly conversionDegCToDegF = ofLoose(conversions.conversionDegCToDegF);
  /**
   * Changes the unit alone, 2.326 kJ/kg to 1 Btu/lb; the zero point of the scale stays where it
   * was.
   */
  readonly conversionKJkgToBtuLb = ofLoose(conversions.conversionKJkgToBtuLb);
  readonly conversionKgM3ToLbsFt3 = ofLoose(conversions.conversionKgM3ToLbsFt3);
  readonly conversionKmToMi = ofLoose(conversions.conversionKmToMi);
  readonly conversionKgToLbs = ofLoose(conversions.conversionKgToLbs);

  // Statistics and checksum
  readonly mathsAverage = statistics.mathsAverage;
  /**
   * Divides by the number of values, not by one less.
   */
  readonly mathsStandardDeviation = statistics.mathsStandardDeviation;
  readonly createBuffer = crc.createBuffer;
  readonly crc16modbus = crc.crc16modbus;

  /** The coil's performance. The first five arguments are those from which the two air states were made. */
  getPsychrometrics(
    _pressure: Loose,
    _dryBulbIn: Loose,
    _relativeHumidityIn: Loose,
    _dryBulbOut: Loose,
    _relativeHumidityOut: Loose,
    cfm: Loose,
    tonnage: Loose,
    entering: air.AirState | null | undefined,
    leaving: air.AirState | null | undefined,
  ): coil.PsychrometricsResult {
    // Stands in for a missing air state: NaN runs on through the arithmetic, where reading a field
    // of null would throw.
    const unknown = air.calculationPsychrometrics(NaN, NaN, NaN);
    return coil.coilPerformance(entering ?? unknown, leaving ?? unknown, cfm, tonnage);
  }

  /** The blower's power, W, per airflow in the user's unit. */
  calculationFanWattDraw(power: Loose, cfm: Loose): number {
    // An airflow unit without a factor of its own counts as CFM: 600 W at 1200 CFM give 0.5, in
    // m3/h 600 / (1200 × 1.7) = 0.294.
    return airflow.calculationFanWattDraw(readingOrNaN(power), readingOrNaN(cfm), this.globalVars.units.airflow_units);
  }
}
