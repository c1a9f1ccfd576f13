import { SENSIBLE_HEAT_FACTOR, STANDARD_DENSITY } from '../formulas/airflow';
import { getAdjustedTotalCapacity } from '../formulas/capacity';
import { ofLoose } from '../formulas/loose-numbers';
import { AIRFLOW_PER_TON, CAPACITY_PER_TON } from '../formulas/target-tables';
import type { EngineState } from '../state/engine-state';
import type { Targets } from '../state/families';
import { BAND_PARTS } from '../state/target-keys';
import { fromNonZero, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { chosenTonnage } from '../state/assumed-tonnage';
import { setGauge, setIdeal } from './band';
import { isHeatPumpHeating } from '../state/mode-and-device';

/** lb/h of standard air in a CFM. */
const POUNDS_PER_CFM = 4.5;

/** CFM per ton. */
export const airflowPerTon = (engine: EngineState): Amount =>
  fromNonZero([engine.airflow_rated, chosenTonnage(engine)], (airflow, tons) => airflow / tons) ??
  nonZero(engine.airflow_nominal);

/** How much air the system is built for, as a share of the usual. */
export const airflowShare = (engine: EngineState): number =>
  (airflowPerTon(engine) ?? AIRFLOW_PER_TON) / AIRFLOW_PER_TON;

/** The enthalpy that a ton of cooling takes from the air, Btu/lb, at an airflow in CFM per ton. */
export const getTargetEnthalpy = (airflow: number): number => CAPACITY_PER_TON / (POUNDS_PER_CFM * airflow);

/** Btu/lb */
const perPound = (capacity: number, airflow: number): number => capacity / (POUNDS_PER_CFM * airflow);

/** In heating, the target follows from the capacity target of the previous run. */
export function setEnthalpyTarget(engine: EngineState): void {
  const { mode, targets, airflow_rated } = engine;
  const perTon = airflowPerTon(engine);
  const cooling = perTon === undefined ? undefined : getTargetEnthalpy(perTon);
  const heating =
    fromNonZero([targets.capacity_total, airflow_rated], perPound) ??
    fromNonZero([targets.capacity_total, targets.airflow], perPound);
  const target = isHeatPumpHeating(mode) ? heating : cooling;
  const reach = fromNonZero([target], (enthalpy) => 0.1 * enthalpy);
  setIdeal(targets, 'enthalpy_delta', target, reach, reach);
}

const adjustedCapacity = ofLoose(getAdjustedTotalCapacity);

function totalCapacity(engine: EngineState, sensible: Amount): Amount {
  const { mode, data, tonnage_nominal, capacity_rated } = engine;
  // The compressor's heat adds to what the coil takes from outdoors.
  if (isHeatPumpHeating(mode)) return sensible === undefined ? undefined : 1.15 * sensible;
  if (engine.extended_performance_conditions === 'Custom')
    return (
      nonZero(capacity_rated) ?? fromNonZero([tonnage_nominal], (tons) => CAPACITY_PER_TON * tons) ?? CAPACITY_PER_TON
    );
  return adjustedCapacity(
    tonnage_nominal,
    data.temperature_outdoor_dry_bulb,
    data.temperature_entering_dry_bulb,
    data.temperature_entering_wet_bulb,
    engine.line_set_length,
    airflowPerTon(engine),
    engine.voltage_nominal,
    capacity_rated,
  );
}

/** A heat pump that heats moves no moisture: all of its capacity is sensible. */
function setHeatingShares(targets: Targets): void {
  targets.capacity_sensible = targets.capacity_total;
  for (const part of BAND_PARTS) targets[`capacity_sensible${part}`] = targets[`capacity_total${part}`];
  setIdeal(targets, 'capacity_latent', 0, 500, 500);
  setGauge(targets, 'capacity_latent', 1000, 5000);
  setIdeal(targets, 'sensible_heat_ratio', 1, 0.1, 0.1);
}

function setCoolingShares(targets: Targets, total: Amount, sensible: Amount): void {
  const share = (fraction: number) => fromNonZero([sensible], (capacity) => fraction * capacity) ?? 900;
  setIdeal(targets, 'capacity_sensible', sensible, share(0.1), share(0.1));
  setGauge(targets, 'capacity_sensible', share(0.7), share(1.3));

  const latent = fromNonZero([total, sensible], (whole, part) => whole - part) ?? 3000;
  setIdeal(targets, 'capacity_latent', latent, latent || 500, latent ? 1.1 * latent : 500);
  setGauge(targets, 'capacity_latent', latent ? 0 : 1000, (latent ? nonZero(total) : undefined) ?? 5000);
}

/** In great heat the capacity target asks for less than the usual enthalpy change: its band reaches down to that. */
function lowerEnthalpyBand(targets: Targets, total: Amount): void {
  const below = fromNonZero(
    [targets.enthalpy_delta, total, targets.airflow],
    (enthalpy, capacity, airflow) => enthalpy - perPound(capacity, airflow),
  );
  if (below !== undefined && below > Number(targets.enthalpy_delta_ideal_low)) targets.enthalpy_delta_ideal_low = below;
}

/** The ideal zone is what the airflow carries at a split 3 °F to either side of its target. */
function setRatioBand(targets: Targets, total: Amount, ratio: number, density: number): void {
  const ratioAt = (offset: number) =>
    fromNonZero(
      [total, ratio, targets.airflow, targets.temperature_split],
      (capacity, _, airflow, split) => (0.24 * density * 60 * airflow * (split + offset)) / capacity,
    );
  const [lowest, highest] = [ratioAt(-3), ratioAt(3)];
  const low = lowest === undefined ? 0.4 : ratio - lowest;
  const high = highest === undefined ? 0.25 : highest - ratio;
  setIdeal(targets, 'sensible_heat_ratio', ratio, low, high);
}

/** Total, sensible and latent capacity, Btu/h, and the share of the sensible one; the density of the air in lb/ft³. */
export function setCapacityTargets(engine: EngineState, density?: number): void {
  const { mode, targets, sensible_heat_ratio, blower_motor_type } = engine;
  const carriedAt = (offset: number) =>
    fromNonZero(
      [targets.airflow, targets.temperature_split],
      (airflow, split) => SENSIBLE_HEAT_FACTOR * airflow * (split + offset),
    );
  const carried = carriedAt(0);
  const total = readingOf(totalCapacity(engine, carried));
  const sensible = carried ?? fromNonZero([total, sensible_heat_ratio], (capacity, ratio) => capacity * ratio);
  const ratio = fromNonZero([sensible, total], (part, whole) => part / whole) ?? 0.72;

  const tenth = fromNonZero([total], (capacity) => Math.abs(0.1 * capacity));
  const latent = fromNonZero([total, sensible], (whole, part) => Math.abs(whole - part));
  setIdeal(targets, 'capacity_total', total, (ratio && ratio < 0.72 ? tenth : undefined) ?? latent ?? 4000, 0);
  const top = fromNonZero([total], (capacity) => 1.05 * capacity);
  setGauge(targets, 'capacity_total', carriedAt(-6) ?? 4000, top ?? 18000);

  if (isHeatPumpHeating(mode)) {
    setHeatingShares(targets);
    return;
  }
  setCoolingShares(targets, total, sensible);
  lowerEnthalpyBand(targets, total);
  setRatioBand(targets, total, ratio, blower_motor_type === 'ECM' ? STANDARD_DENSITY : (readingOf(density) ?? 0));
}
