// Unit tests still pass without many of these rules. What they are good for shows in thousands of simulated systems:
// run `node tools/check-advice.mjs` before and after a change, and compare its tables.
import { readingOrNaN } from '../formulas/loose-numbers';
import { isEntered } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import type { FaultCounters } from '../state/families';
import type { DataKey, SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { expectedSubcooling, usualApproach } from '../targets/liquid-line-targets';
import { followsChart, isFixedDevice, isHeatPumpHeating } from '../state/mode-and-device';
import { isRightAllTheSame, sideOfSoundSplit, usualCoilOffset } from './design-airflow';
import { lacksHumidity } from './fault-checks';
import { listInOrder, show } from './rank-faults';
import { dropInHeating, FULL_CONDENSER } from './heating-contradictions';

type Standing = 'low' | 'right' | 'high';
type Signs = Partial<Record<DataKey, readonly Standing[]>>;

const NOT_HIGH = ['low', 'right'] as const;
const NOT_LOW = ['right', 'high'] as const;

/** A device that lets too little through starves the coil, and holds the liquid back. */
const HELD_BACK: Signs = { superheat: NOT_HIGH, pressure_evaporator: ['high'], subcooling: ['low'] };

/**
 * Faults that disturb the same readings get the same votes. Each of these readings alone shows that the fault isn't
 * there.
 */
const AGAINST: Partial<Record<SystemFault, Signs>> = {
  refrigerant_undercharge: { subcooling: NOT_LOW, pressure_evaporator: ['high'] },
  refrigerant_overcharge: { subcooling: ['low'] },
  dirty_condenser: { approach: NOT_HIGH, temperature_liquid_line: NOT_HIGH },
  liquid_line_restriction: HELD_BACK,
  txv_bulb_charge_lost: HELD_BACK,
  // An oversized piston empties the condenser into the coil.
  oversized_or_missing_piston: { superheat: NOT_LOW, subcooling: NOT_LOW },
  txv_bulb_loose: { superheat: NOT_LOW, pressure_evaporator: ['low'] },
  // A hot condenser explains a hot liquid line.
  check_liquid_line_probe_placement: { pressure_condenser: ['high'] },
};
/** Not for an air conditioner, whose target head pressure has an allowance for humid air. */
const AGAINST_ELSEWHERE: typeof AGAINST = { dirty_condenser: { pressure_condenser: NOT_HIGH } };
/** For fixed devices, whose chart gives the superheat of the right charge. */
const AGAINST_BY_CHART: typeof AGAINST = {
  refrigerant_undercharge: { superheat: NOT_HIGH },
  suction_line_temp_high: { superheat: NOT_HIGH },
};
/** In cooling, where the indoor coil is the evaporator. */
const AGAINST_IN_COOLING: typeof AGAINST = {
  low_airflow: { pressure_evaporator: ['high'] },
  // Warm air loads the coil.
  high_airflow: { pressure_evaporator: ['low'] },
  return_duct_leakage_suspected: { pressure_evaporator: ['low'] },
  // The coil is too warm, or the air as cold as it should be.
  supply_air_probe_in_los: { pressure_evaporator: ['high'], temperature_split: NOT_HIGH },
};
/** A valve that gets too little refrigerant has a high superheat. */
const AGAINST_BY_VALVE: typeof AGAINST = { refrigerant_undercharge: { superheat: ['low'] } };

const STANDINGS = { '-1': 'low', 0: 'right', 1: 'high' } as const;

function standingOf(engine: EngineState, quantity: DataKey): Standing | undefined {
  const verdict = engine.diagnostics[quantity]?.target_ref;
  const side = verdict === 0 || verdict === 1 || verdict === -1 ? STANDINGS[verdict] : undefined;
  if (quantity === 'pressure_evaporator' && side && isRightAllTheSame(engine)) return 'right';
  if (quantity !== 'subcooling' || !isFixedDevice(engine.metering_device) || !side || side === 'high') return side;
  // The target range of a fixed device is so wide that it says little.
  return Number(engine.data.subcooling) < Number(expectedSubcooling(engine)) ? 'low' : 'right';
}

/** A compressor that lets gas back raises the pressure that it draws from, and lowers the other. */
export const isWeakCompressor = (engine: EngineState): boolean =>
  standingOf(engine, 'pressure_evaporator') === 'high' && standingOf(engine, 'pressure_condenser') === 'low';

/** °F above the usual temperature that neither a wrong guess at the condenser's size nor a heavy load explains. */
export const FAR_TOO_HOT = 6;
/** A starved coil has this much more superheat than its chart says, °F; a charge that is nearly right has less. */
export const STARVED = 12;
/** °F above the usual subcooling. With a high superheat, only liquid that is held back has so much. */
const FULL = 5;
/** The subcooling, °F, that a piston leaves at most when it lets too much through. */
const EMPTY = 5;
/** °F that a low charge takes from the usual subcooling at least. */
const LESS = 2;
/** °F of subcooling */
const HARDLY_ANY = 2;
/** °F */
export const GAUGE_INACCURACY = 1;
const CLAMP_INACCURACY = 3;

/** Warm air at the coil raises the condensing temperature by less than this, °F; a dead fan by more. */
const BY_ITS_LOAD = 20;
/** °F below the usual condensing temperature that only a compressor which hardly pumps explains. */
const FAR_TOO_COOL = 8;

/** The usual condensing temperature, °F, without the allowance for humid air, which would hide dirt. */
export const usualCondensing = ({ data, targets }: EngineState): number =>
  readingOrNaN(data.temperature_outdoor_dry_bulb) + readingOrNaN(targets.temperature_difference_condenser);

/** °F by which the liquid line is warmer than usual, for the air outdoors. */
function liquidHeat(engine: EngineState): number {
  const { temperature_liquid_line: liquidLine, temperature_outdoor_dry_bulb: outdoor } = engine.data;
  // `data.approach` is never negative.
  return readingOrNaN(liquidLine) - readingOrNaN(outdoor) - readingOrNaN(usualApproach(engine));
}

/** Extra charge cools the liquid by this part of the subcooling that it adds. Dirt and foreign gases don't. */
const COOLED_BY_CHARGE = 0.2;

export function isCooledByCharge(engine: EngineState): boolean {
  const excess = readingOrNaN(engine.data.subcooling) - readingOrNaN(expectedSubcooling(engine));
  return liquidHeat(engine) <= -COOLED_BY_CHARGE * excess;
}

/** °F by which the condenser is hotter than usual. */
const condenserHeat = (engine: EngineState): number =>
  readingOrNaN(knownReading(engine, 'temperature_saturation_condenser')) - usualCondensing(engine);

const isListed = (counters: FaultCounters, fault: SystemFault): boolean => (counters[fault] ?? 0) > 1;

/** °F above the usual condensing temperature that a clean condenser reaches only with too much refrigerant. */
const HOT_BY_DIRT = 10;

/**
 * Whether the condenser is dirty although its liquid isn't hot: too much refrigerant makes that colder. Where an
 * overcharge alone explains both temperatures, the condenser counts as clean.
 */
const hidesDirt = (engine: EngineState): boolean =>
  engine.mode === 'efficiency' &&
  condenserHeat(engine) > HOT_BY_DIRT &&
  !(isCooledByCharge(engine) && isListed(engine.diagnostics.system_wide, 'refrigerant_overcharge'));

/** Takes faults off the list. Those with too few votes to be listed keep their votes. */
function withdraw(counters: FaultCounters, ...faults: readonly SystemFault[]): void {
  for (const fault of faults) if (isListed(counters, fault)) counters[fault] = 0;
}

/** Withdraws the faults whose readings are out of range, but not as far as the fault would drive them. */
function dropExaggerated(engine: EngineState): void {
  const { data, targets, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const condensing = readingOrNaN(knownReading(engine, 'temperature_saturation_condenser'));
  const coil = readingOrNaN(knownReading(engine, 'temperature_saturation_evaporator'));
  const liquidLine = readingOrNaN(data.temperature_liquid_line);
  // Dirt raises the condensing temperature and the liquid's alike.
  if (condenserHeat(engine) <= FAR_TOO_HOT || liquidHeat(engine) <= FAR_TOO_HOT) withdraw(faults, 'dirty_condenser');
  // Only a clamp in the wrong place is hotter than the condenser.
  if (liquidLine < condensing + CLAMP_INACCURACY) withdraw(faults, 'check_liquid_line_probe_placement');
  // Too much air warms the coil.
  if (coil < readingOrNaN(targets.temperature_saturation_evaporator) - GAUGE_INACCURACY)
    withdraw(faults, 'high_airflow', 'return_duct_leakage_suspected');
  if (!followsChart(engine)) return;
  const [superheat, subcooling] = [readingOrNaN(data.superheat), readingOrNaN(data.subcooling)];
  if (superheat < readingOrNaN(targets.superheat) + STARVED && subcooling < Number(expectedSubcooling(engine)) + FULL)
    withdraw(faults, 'liquid_line_restriction');
  // Too much air raises the superheat, too, but not so far.
  if (superheat >= readingOrNaN(targets.superheat) + STARVED)
    withdraw(faults, 'high_airflow', 'return_duct_leakage_suspected');
  if (subcooling > EMPTY || condenserHeat(engine) < -FAR_TOO_COOL) withdraw(faults, 'oversized_or_missing_piston');
  // A wrong charge shows in the superheat and in the subcooling at once.
  const excess = subcooling - Number(expectedSubcooling(engine));
  if (excess > -LESS) withdraw(faults, 'refrigerant_undercharge');
}

/** Withdraws an overcharge where another fault explains that liquid fills the condenser. */
function dropExplained(engine: EngineState): void {
  const { data, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const condensing = readingOrNaN(knownReading(engine, 'temperature_saturation_condenser'));
  const most = FULL_CONDENSER * (condensing - readingOrNaN(data.temperature_outdoor_dry_bulb));
  const isHeldBack = isListed(faults, 'liquid_line_restriction') && standingOf(engine, 'superheat') === 'high';
  const isOnlyHot =
    isListed(faults, 'dirty_condenser') &&
    standingOf(engine, 'approach') === 'high' &&
    !(Number(data.subcooling) > most);
  if (isHeldBack || isOnlyHot) withdraw(faults, 'refrigerant_overcharge');
}

/** Withdraws the faults that would show in the split, but don't. */
function dropBySplit(engine: EngineState): void {
  const { mode, data, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const side = sideOfSoundSplit(engine);
  if (side === undefined) return;
  if (side !== 1) withdraw(faults, 'low_airflow');
  if (side !== -1) withdraw(faults, 'high_airflow', 'return_duct_leakage_suspected');
  // Without a measured airflow the capacity only follows from the split, and from what that is compared with.
  const isUsual =
    !isHeatPumpHeating(mode) && usualCoilOffset(engine) === 0 && diagnostics.temperature_split?.target_ref === 0;
  if (!isEntered(data.airflow) && (side === 1 || (side === 0 && !isUsual)))
    withdraw(faults, 'sensible_capacity_low', 'sensible_capacity_low_85');
}

/** With less superheat than this, °F, liquid leaves the coil. */
const FLOODED = 3;
/** Many sound valves hold no more than this, °F; electronic ones less. */
const HELD = 5;
/** °F below the usual condensing temperature, as at part load. Whatever floods the coil makes the condenser hotter. */
const COOLER = 5;
/** What lets so much through that liquid leaves the coil. */
const FLOODS: readonly SystemFault[] = ['txv_bulb_loose', 'oversized_or_missing_piston', 'refrigerant_overcharge'];
/** A valve that is too large looks like a loose bulb, but nobody can see it; the lost capacity only follows. */
const BEHIND_BULB: readonly SystemFault[] = [
  'oversized_or_missing_piston',
  'sensible_capacity_low',
  'sensible_capacity_low_85',
];

const isFlooded = ({ data }: EngineState): boolean => readingOrNaN(data.superheat) < FLOODED;

/** Judges a valve that seems to let too much through. Its bulb stands first in the list: that is soon fastened. */
function judgeBulb(engine: EngineState): void {
  const faults = engine.diagnostics.system_wide;
  const isHeld = readingOrNaN(engine.data.superheat) >= (engine.metering_device === 'EXV' ? FLOODED : HELD);
  const isCool = condenserHeat(engine) < -COOLER;
  if (isHeld && isCool) withdraw(faults, 'txv_bulb_loose', 'oversized_or_missing_piston');
  if (isCool && standingOf(engine, 'subcooling') === 'right') withdraw(faults, 'refrigerant_overcharge');
  const { txv_bulb_loose: bulb = 0 } = faults;
  if (bulb > 1) for (const fault of BEHIND_BULB) faults[fault] = Math.min(faults[fault] ?? 0, bulb);
}

/** In great heat the chart allows a fixed device any superheat: there only the subcooling tells of too much charge. */
function findOvercharge(engine: EngineState): void {
  const isFull = readingOrNaN(engine.data.subcooling) > Number(expectedSubcooling(engine)) + FULL;
  const hasAir = !isListed(engine.diagnostics.system_wide, 'low_airflow');
  if (isFlooded(engine) && isFull && hasAir && isCooledByCharge(engine)) show(engine, 'refrigerant_overcharge');
}

/**
 * Lists a dirty condenser before the overcharge that it looks like: too much refrigerant cools its liquid, and only dirt
 * makes that warmer than usual. If the user clears the overcharge, the condenser stays while the readings still look like
 * one.
 */
function suspectDirt(engine: EngineState, dismissed: FaultCounters): void {
  // Without the humidity, the overcharge of a fixed device can't stand beside it.
  if (lacksHumidity(engine)) return;
  const isDismissed = isListed(dismissed, 'refrigerant_overcharge') && standingOf(engine, 'subcooling') !== 'low';
  if ((isListed(engine.diagnostics.system_wide, 'refrigerant_overcharge') || isDismissed) && liquidHeat(engine) > 0)
    listInOrder(engine, ['dirty_condenser', 'refrigerant_overcharge']);
}

/** Whether something else than much or warm air makes the split small. */
function cannotBeTheAir(engine: EngineState): boolean {
  const { mode, data, targets, metering_device, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  // A coil that lacks refrigerant cools less air, however little there is.
  const isStarved = !isFixedDevice(metering_device) && standingOf(engine, 'superheat') === 'high';
  // A weak compressor floods the coil of a fixed device.
  const isDry = followsChart(engine) && readingOrNaN(data.superheat) >= readingOrNaN(targets.superheat);
  if (isStarved || isListed(faults, 'refrigerant_undercharge') || (isWeakCompressor(engine) && !isDry)) return true;
  if (condenserHeat(engine) > BY_ITS_LOAD) return true;
  // Warm air and much of it dry the coil.
  if (mode === 'efficiency' && isFlooded(engine) && FLOODS.some((fault) => isListed(faults, fault))) return true;
  // Warm air loads both coils: what raises the head pressure alone is in the condenser.
  if (diagnostics.pressure_condenser?.target_ref !== 1 || diagnostics.pressure_evaporator?.target_ref !== 0)
    return false;
  const isFull = readingOrNaN(data.subcooling) > readingOrNaN(expectedSubcooling(engine)) + FULL;
  return isFull || isListed(faults, 'dirty_condenser') || isListed(faults, 'refrigerant_overcharge');
}

/** Withdraws the faults that a reading speaks against. `dismissed`: what speaks for those that the user has cleared. */
export function dropContradicted(engine: EngineState, dismissed: FaultCounters): void {
  const { mode, diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const drop = (against: typeof AGAINST) => {
    for (const [fault, signs] of Object.entries(against))
      for (const [quantity, sides] of Object.entries(signs)) {
        const side = standingOf(engine, quantity as DataKey);
        if (side && sides.includes(side)) withdraw(faults, fault as SystemFault);
      }
  };
  const dirt = hidesDirt(engine) ? faults.dirty_condenser : 0;
  drop(AGAINST);
  if (mode !== 'efficiency') drop(AGAINST_ELSEWHERE);
  if (!isFixedDevice(engine.metering_device)) drop(AGAINST_BY_VALVE);
  dropBySplit(engine);
  if (isHeatPumpHeating(mode)) return dropInHeating(engine);
  // Too little air hides the superheat that a low charge causes. Then a subcooling near zero must tell of it.
  const isHidden = isListed(faults, 'low_airflow') && !(readingOrNaN(engine.data.subcooling) >= HARDLY_ANY);
  if (followsChart(engine) && !isHidden) drop(AGAINST_BY_CHART);
  dropExaggerated(engine);
  drop(AGAINST_IN_COOLING);
  faults.dirty_condenser ||= dirt;
  dropExplained(engine);
  if (mode === 'efficiency') {
    if (isFixedDevice(engine.metering_device)) findOvercharge(engine);
    else judgeBulb(engine);
    suspectDirt(engine, dismissed);
  }
  if (cannotBeTheAir(engine)) withdraw(faults, 'high_airflow', 'return_duct_leakage_suspected');
}
