import type { EngineState } from '../state/engine-state';
import type { HeatingTargets } from '../state/families';
import { FIRING_STAGES, stageKey, STAGE_SUFFIXES, type FiringStage, type HeatingKey } from '../state/heating-keys';
import { hasStage } from '../state/heating-stage';
import { initialHeatingTargets } from '../state/target-defaults';
import { bandKey } from '../state/target-keys';
import { nonZero, readingOf, type Amount } from '../formulas/amounts';
import { isEntered } from '../formulas/presence';
import * as zones from './furnace-zones';
import type { Appliance, Zone } from './furnace-zones';

const SCALES = initialHeatingTargets();

/** Without a zone a quantity has no verdict. Its gauge may have the scale of another one. */
function setZone(targets: HeatingTargets, key: HeatingKey, zone: Zone | undefined, scale = key): void {
  if (!zone) {
    targets[key] = targets[bandKey(key, '_ideal_low')] = targets[bandKey(key, '_ideal_high')] = undefined;
    return;
  }
  const [from, to, ideal = (from + to) / 2] = zone;
  targets[key] = ideal;
  targets[bandKey(key, '_ideal_low')] = ideal - from;
  targets[bandKey(key, '_ideal_high')] = to - ideal;
  setScale(targets, key, from, to, scale);
}

/** Sets the ends of the gauge scale: the usual ones, or further out where the zone reaches beyond them. */
function setScale(targets: HeatingTargets, key: HeatingKey, from: number, to: number, scale = key): void {
  const [bottom, top] = [SCALES[bandKey(scale, '_lower_bounds')], SCALES[bandKey(scale, '_upper_bounds')]];
  targets[bandKey(key, '_lower_bounds')] = typeof bottom === 'number' && bottom <= from ? bottom : 2 * from - to;
  targets[bandKey(key, '_upper_bounds')] = typeof top === 'number' && top >= to ? top : 2 * to - from;
}

const AIR_ZONES = [
  ['o2', zones.oxygenZone],
  ['co2', zones.carbonDioxideZone],
  ['excess_air', zones.excessAirZone],
] as const;

/** All stages and cells burn the same fuel into the same flue, but each with its own air. */
function setFlueGas(engine: EngineState, appliance: Appliance): void {
  const { targets_heating: targets, data_heating: data } = engine;
  for (const stage of STAGE_SUFFIXES) {
    const allowed = zones.thinnedMonoxideZone(appliance, readingOf(data[stageKey('o2', stage)]));
    setZone(targets, stageKey('co', stage), hasStage(engine, stage) ? allowed : undefined, 'co');
  }
  setZone(targets, 'coaf', zones.CARBON_MONOXIDE);
  for (const [quantity, zoneOf] of AIR_ZONES) {
    const lowFire = stageKey(quantity, '_low_fire');
    setZone(targets, quantity, zoneOf(appliance));
    setZone(targets, lowFire, zones.lowFireZone(appliance, zoneOf, readingOf(data[lowFire])), quantity);
  }
  setZone(targets, 'temperature_air', zones.COMBUSTION_AIR);
  setZone(targets, 'temperature_stack', zones.stackZone(appliance));
  setZone(targets, 'efficiency_gcv', zones.efficiencyZone(appliance, 'gross'));
  setZone(targets, 'efficiency_ncv', zones.efficiencyZone(appliance, 'net'));
}

const shifted = (zone: Zone | undefined, by: Amount): Zone | undefined =>
  zone && by !== undefined ? [zone[0] + by, zone[1] + by] : undefined;

function setStage(
  { targets_heating: targets, data_heating: data, data: { elevation } }: EngineState,
  appliance: Appliance,
  stage: FiringStage,
): void {
  const { plate, isBoiler } = appliance;
  const rise = zones.riseZone(appliance);
  const returnAir = stageKey('temperature_return', stage);
  const induced = stageKey('draft_induced', stage);
  const [pressureSwitch, input] = stage
    ? [plate.gas_pressure_switch_low_fire, plate.gas_input_rated_low_fire]
    : [plate.gas_pressure_switch, plate.gas_input_rated];
  setZone(targets, stageKey('temperature_rise', stage), rise);
  setZone(targets, returnAir, isBoiler ? undefined : zones.RETURN_AIR);
  setZone(targets, stageKey('temperature_supply', stage), shifted(rise, readingOf(data[returnAir])));
  setZone(targets, stageKey('draft', stage), zones.draftZone(appliance, readingOf(data.temperature_outdoor_air)));
  setZone(targets, induced, zones.inducedDraftZone(nonZero(pressureSwitch), readingOf(data[induced])));
  setZone(targets, stageKey('pressure_caz', stage), zones.roomPressureZone(appliance));
  setZone(targets, stageKey('pressure_static_total_external', stage), zones.staticPressureZone(appliance));
  setZone(targets, stageKey('gas_input', stage), zones.inputZone(nonZero(input), nonZero(elevation)));
}

const MANIFOLD_KEYS = [
  'pressure_manifold',
  'pressure_manifold_before',
  'pressure_manifold_after',
  'pressure_manifold_low_fire',
] as const;

/**
 * While the gas is off, or its manometer silent, there is no input. What the meter has told still holds, unless the
 * appliance was taken for one without such a pressure since.
 */
const isClocked = ({ data_heating: data, targets_heating: targets }: EngineState): boolean =>
  isEntered(targets.pressure_manifold) &&
  (isEntered(data.gas_input) || (isEntered(data.gas_input_before) && isEntered(targets.pressure_manifold_after)));

/**
 * Until the gas meter has been clocked, the plate or else the fuel says what the manifold pressure should be. The
 * clocked meter's targets stay; some come without a band.
 */
function setManifold(engine: EngineState, appliance: Appliance): void {
  const { targets_heating: targets } = engine;
  const rated = zones.ratedManifold(appliance);
  if (rated === undefined) {
    for (const key of MANIFOLD_KEYS) setZone(targets, key, undefined);
    return;
  }
  if (!isClocked(engine)) {
    const usual = zones.aroundManifold(rated);
    const lowFire = nonZero(appliance.plate.gas_manifold_pressure_low_fire);
    setZone(targets, 'pressure_manifold', usual);
    setZone(targets, 'pressure_manifold_before', usual);
    setZone(targets, 'pressure_manifold_after', undefined);
    setZone(targets, 'pressure_manifold_low_fire', lowFire === undefined ? undefined : zones.aroundManifold(lowFire));
    return;
  }
  for (const key of MANIFOLD_KEYS) {
    const target = nonZero(targets[key]);
    if (target === undefined) continue;
    const [low, high] = (['_ideal_low', '_ideal_high'] as const).map((part) => readingOf(targets[bandKey(key, part)]));
    if (low === undefined && high === undefined) setZone(targets, key, zones.aroundManifold(target));
    else setScale(targets, key, target - (low ?? 0), target + (high ?? 0));
  }
}

/** What a furnace or boiler should read, by its kind, fuel and rating plate. */
export function setHeatingTargets(engine: EngineState): void {
  const { targets_heating: targets } = engine;
  const appliance = zones.applianceOf(engine.globalVars.equipmentOf() ?? {});
  setFlueGas(engine, appliance);
  setZone(targets, 'co_ambient', zones.ROOM_CARBON_MONOXIDE);
  for (const stage of FIRING_STAGES) setStage(engine, appliance, stage);
  setManifold(engine, appliance);
  setZone(targets, 'pressure_fuel', zones.supplyZone(appliance));
  // What the pressure over the flame should be differs from maker to maker.
  setZone(targets, 'draft_over_fire', undefined);
}
