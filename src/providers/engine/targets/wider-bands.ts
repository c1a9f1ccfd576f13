// Some bands begin where sound systems hardly ever lie. Their targets stay, and so does what votes for a fault. What the
// technician is shown goes by a wider band: the list of small findings, needles, cards, and the marks of a saved test.
import type { TestMode } from '../../global-vars/records';
import { fromNonZero, fromReadings, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { isEntered } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import { approach } from '../formulas/superheat';
import type { EngineState } from '../state/engine-state';
import type { Targets } from '../state/families';
import { isHeatPumpHeating } from '../state/mode-and-device';
import { bandKey, type TargetQuantity } from '../state/target-keys';
import { readBand, type TargetBand } from './band';
import { airflowShare } from './capacity-targets';
import { condenserAir, rightLiquid } from './liquid-line-targets';
import { COIL_REACH, pressureAt, saturationInDryAir } from './saturation-targets';

/** On which side of its band a quantity is better than expected. That is no fault. */
const BETTER: Partial<Record<string, 1 | -1>> = {
  capacity_total: 1,
  efficiency: 1,
  efficiency_seasonal: 1,
  cop: 1,
  power_fan_draw_ahu: -1,
};

/** The same for a mode: in heating, all of the capacity is sensible. */
export const betterSide = ({ mode }: Pick<EngineState, 'mode'>, quantity: string): 1 | -1 | undefined =>
  quantity === 'capacity_sensible' && isHeatPumpHeating(mode) ? 1 : BETTER[quantity];

/**
 * The least heat that a heat pump should give the air, Btu/h. The target adds the compressor's heat, and more air than
 * usual.
 */
export function expectedHeat(engine: EngineState): number {
  const { capacity_sensible: target, capacity_sensible_ideal_low: reach } = engine.targets;
  return (Number(target) - Number(reach)) / Math.max(airflowShare(engine), 1);
}

/** The share of the expected heat that is enough. Even of a sound system the split seldom tells the design's airflow. */
const ENOUGH = 0.95;
const ENOUGH_BY_SPLIT = 0.9;

/** In heating, these are the same. */
const HEAT: readonly TargetQuantity[] = ['capacity_total', 'capacity_sensible'];

/**
 * Humid return air raises the targets of both coils at once, by more than its load does: what is right in dry air stays
 * right. So a coil's lowest temperature is that of dry air, °F; nothing where the air isn't humid.
 */
function coolestCoil(engine: EngineState, side: Side): Amount {
  const dry = saturationInDryAir(engine, side);
  const isRaised = dry !== undefined && dry < Number(engine.targets[`temperature_saturation_${side}`]);
  return isRaised ? dry - COIL_REACH : undefined;
}

const lowestPressure = (engine: EngineState, side: Side): Amount =>
  nonZero(pressureAt(engine, coolestCoil(engine, side), side));

/** That of the lowest head pressure and the highest suction pressure. */
function lowestRatio(engine: EngineState): Amount {
  const { pressure_evaporator: suction, pressure_evaporator_ideal_high: reach } = engine.targets;
  return fromNonZero(
    [lowestPressure(engine, 'condenser'), suction, reach, engine.data.pressure_atmospheric],
    (head, target, above, atmosphere) => (head + atmosphere) / (target + above + atmosphere),
  );
}

const LOWEST_IN_COOLING: Partial<Record<TargetQuantity, (engine: EngineState) => Amount>> = {
  pressure_evaporator: (engine) => lowestPressure(engine, 'evaporator'),
  pressure_condenser: (engine) => lowestPressure(engine, 'condenser'),
  temperature_saturation_evaporator: (engine) => coolestCoil(engine, 'evaporator'),
  temperature_saturation_condenser: (engine) => coolestCoil(engine, 'condenser'),
  compression_ratio: lowestRatio,
};

const OF_LIQUID: readonly TargetQuantity[] = ['temperature_liquid_line', 'approach'];

/** An end of a band: how far it reaches below or above its target. */
type End = '_ideal_low' | '_ideal_high';

/**
 * How much of the charge subcools indoors in winter differs from house to house. So any liquid is right that a right head
 * pressure and a right subcooling give.
 */
function liquidInHeating(engine: EngineState, quantity: TargetQuantity, end: End): Amount {
  // Without gauges, the line itself may prove that a valve's charge is wrong.
  if (engine.diagnostics.system_wide.nist_liquid_line) return undefined;
  const { coldest, warmest } = rightLiquid(engine);
  const liquid = end === '_ideal_low' ? coldest : warmest;
  if (quantity === 'temperature_liquid_line') return liquid;
  // The approach is never negative.
  return fromReadings([liquid, condenserAir(engine)], (line, air) => Math.max(approach(line, air), 0));
}

/** Where the wider band of a quantity begins or ends; nothing where it is no wider there. */
export function furthestRight(engine: EngineState, quantity: TargetQuantity, end: End): Amount {
  const { mode, data } = engine;
  if (isHeatPumpHeating(mode) && OF_LIQUID.includes(quantity)) return liquidInHeating(engine, quantity, end);
  if (mode === 'Refrigeration' || end === '_ideal_high') return undefined;
  if (!isHeatPumpHeating(mode)) return LOWEST_IN_COOLING[quantity]?.(engine);
  const enough = isEntered(data.airflow) ? ENOUGH : ENOUGH_BY_SPLIT;
  return HEAT.includes(quantity) ? readingOf(enough * expectedHeat(engine)) : undefined;
}

/** How far the band that is shown reaches below or above its target. */
export function shownReach(engine: EngineState, quantity: TargetQuantity, end: End): Amount {
  const { targets } = engine;
  const narrow = readingOf(targets[bandKey(quantity, end)]);
  const wider = fromReadings([targets[quantity], furthestRight(engine, quantity, end)], (target, furthest) =>
    end === '_ideal_low' ? target - furthest : furthest - target,
  );
  return narrow === undefined || wider === undefined ? narrow : Math.max(narrow, wider);
}

/** The band that is shown. */
export function shownBand(engine: EngineState, quantity: TargetQuantity): TargetBand | undefined {
  const band = readBand(engine.targets, quantity);
  if (!band) return undefined;
  const idealFrom = band.target - Number(shownReach(engine, quantity, '_ideal_low'));
  const idealTo = band.target + Number(shownReach(engine, quantity, '_ideal_high'));
  // A capacity's scale begins shortly below its band, and that of the approach ends shortly above its own.
  const isHeat = HEAT.includes(quantity);
  const bottom = isHeat ? band.bottom - (band.idealFrom - idealFrom) : band.bottom;
  return { ...band, idealFrom, idealTo, bottom, top: band.top + (idealTo - band.idealTo) };
}

type WiderEnd = readonly [quantity: TargetQuantity, end: End];
const atEnd = (quantities: readonly TargetQuantity[], end: End): WiderEnd[] =>
  quantities.map((quantity) => [quantity, end]);

const WIDER = atEnd([...HEAT, ...(Object.keys(LOWEST_IN_COOLING) as TargetQuantity[])], '_ideal_low');
const WIDER_IN_HEATING = [...WIDER, ...atEnd(OF_LIQUID, '_ideal_low'), ...atEnd(OF_LIQUID, '_ideal_high')];
const widerIn = (mode: TestMode): WiderEnd[] => (isHeatPumpHeating(mode) ? WIDER_IN_HEATING : WIDER);

/** By these bands reports mark the readings of a saved test: as they are shown. */
export const targetsAsShown = (engine: EngineState): Targets => ({
  ...engine.targets,
  ...Object.fromEntries(
    widerIn(engine.mode).map(([quantity, end]) => [bandKey(quantity, end), shownReach(engine, quantity, end)]),
  ),
});

/**
 * The targets of a saved test for the diagnosis, which goes by the narrower bands that the engine holds. The test has no
 * band of what only votes for faults: there the engine's counts, too.
 */
export function targetsToJudge({ mode, targets }: EngineState, saved: Targets): Targets {
  const narrow = { ...targets, ...saved };
  for (const [quantity, end] of widerIn(mode)) {
    const key = bandKey(quantity, end);
    narrow[key] = fromReadings([saved[key], targets[key]], (shown, own) => Math.min(shown, own)) ?? saved[key];
  }
  return narrow;
}
