import type { AirState } from '../formulas/air-state';
import { calculationAirflowACFM, SENSIBLE_HEAT_FACTOR } from '../formulas/airflow';
import { coilPerformance, type PsychrometricsResult } from '../formulas/coil-performance';
import type { EngineState } from '../state/engine-state';
import type { DataKey } from '../state/keys';
import { firstNonZero, fromNonZero, fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { readingOrNaN } from '../formulas/loose-numbers';
import { saturationTemperature } from '../formulas/saturation';
import type { Data } from '../state/families';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { suctionPressures } from './circuit';

export interface AirStreams {
  entering?: AirState;
  leaving?: AirState;
}

/** The airflow to calculate with, CFM: measured, estimated, rated, or by the tonnage; that of a cold box only measured. */
export function workingAirflow(engine: EngineState): Amount {
  const { mode, data, airflow_rated, airflow_nominal, tonnage_nominal } = engine;
  if (mode === 'Refrigeration') return nonZero(data.airflow);
  return (
    firstNonZero(data.airflow, data.airflow_estimated, airflow_rated) ??
    fromNonZero([airflow_nominal, tonnage_nominal], (perTon, tons) => perTon * tons)
  );
}

/** How far the indoor coil cools the air, or heats it in the heat pump modes, °F. */
export function setTemperatureSplit({ mode, data }: EngineState): void {
  const split = fromReadings(
    [data.temperature_entering_dry_bulb, data.temperature_leaving_dry_bulb],
    (entering, leaving) => entering - leaving,
  );
  data.temperature_split = split !== undefined && isHeatPumpHeating(mode) ? -split : split;
}

/** What grows with the airflow. */
export const OF_AIRFLOW = [
  'capacity_total',
  'capacity_sensible',
  'capacity_latent',
  'tonnage',
  'dehumidification',
  'dehumidification_alt',
] as const satisfies readonly DataKey[];

/** Whether the split was worked out while a heat pump heated: only then is it positive if the air gets warmer. */
export function isSplitOfHeating(data: Data = {}): boolean {
  const { temperature_entering_dry_bulb: entering, temperature_leaving_dry_bulb: leaving } = data;
  return readingOrNaN(data.temperature_split) * (readingOrNaN(leaving) - readingOrNaN(entering)) > 0;
}

/** Heat, moisture and density of the air; nothing unless both streams are known. */
export function setAirSide(engine: EngineState, { entering, leaving }: AirStreams): void {
  const { data, mode } = engine;
  const heats = isHeatPumpHeating(mode);
  const airflow = workingAirflow(engine);
  // With the warmer air first, the heat that the coil moves is positive in both directions.
  const [first, second] = heats ? [leaving, entering] : [entering, leaving];
  const coil = first && second && coilPerformance(first, second, airflow, engine.tonnage_nominal);
  const [back, supply] = coil ? [entering, leaving] : [];
  setCapacities(engine, coil, airflow);
  data.bypass_factor = coil?.bypassFactor;
  data.enthalpy_entering = back?.enthalpy;
  data.enthalpy_leaving = supply?.enthalpy;
  data.enthalpy_delta = coil?.enthalpyDelta;
  data.dew_point_entering = back?.dewPoint;
  data.dew_point_leaving = supply?.dewPoint;
  data.density_entering = back?.density;
  data.density_leaving = supply?.density;
  data.tonnage = coil?.tonnage;
  data.dehumidification = coil && waterTaken(coil.dehumidificationLbPH, heats);
  data.dehumidification_alt = coil && waterTaken(coil.dehumidificationGPH, heats);
  data.airflow_estimated_actual =
    back && fromNonZero([data.airflow_estimated], (estimated) => calculationAirflowACFM(estimated, back.density));
  if (mode === 'Refrigeration' && airflow === undefined) for (const key of OF_AIRFLOW) data[key] = undefined;
}

/** What the supply air lacks of the return air's water; `difference` is that of the first stream and the second. */
const waterTaken = (difference: number, heats: boolean): number => (heats ? 0 - difference : difference);

function setCapacities(engine: EngineState, coil: PsychrometricsResult | undefined, airflow: Amount): void {
  const { data, mode } = engine;
  if (!coil) {
    data.capacity_total = data.capacity_sensible = data.capacity_latent = data.sensible_heat_ratio = undefined;
  } else if (isHeatPumpHeating(mode)) {
    data.capacity_total = SENSIBLE_HEAT_FACTOR * Number(airflow) * Number(data.temperature_split);
    data.capacity_sensible = data.capacity_total;
    data.capacity_latent = 0;
    data.sensible_heat_ratio = 1;
  } else {
    // Where only some of several coils dry the air, it may be so little that it reads as less than nothing.
    const dry =
      isDryCoil(coil.dewPointEntering, coldestCoil(engine)) || (engine.multi_circuit_mode && coil.capacityLatent < 0);
    data.capacity_total = dry ? coil.capacitySensible : coil.capacityTotal;
    data.capacity_sensible = coil.capacitySensible;
    data.capacity_latent = dry ? 0 : coil.capacityLatent;
    data.sensible_heat_ratio = dry ? 1 : coil.sensibleHeatRatio;
  }
}

/**
 * The temperature of the coldest coil that the air passes, °F. Several circuits have a coil each, of which one may rest.
 * Air that leaves colder than all coils that were measured was cooled by another one, of which nothing is known.
 */
function coldestCoil(engine: EngineState): Amount {
  const { data, multi_circuit_mode, refrigerant } = engine;
  const own = readingOf(data.temperature_saturation_evaporator);
  if (!multi_circuit_mode) return own;
  const pressures = suctionPressures(engine);
  const coldest = pressures.length
    ? saturationTemperature(refrigerant, Math.min(...pressures), 'evaporator', readingOf(data.pressure_atmospheric))
    : own;
  return Number(coldest) > Number(data.temperature_leaving_dry_bulb) ? undefined : coldest;
}

/** Nothing condenses on a coil that is warmer than the dew point, °F. */
const isDryCoil = (dewPoint: number, coil: Amount): boolean => coil !== undefined && dewPoint + 1 < coil;
