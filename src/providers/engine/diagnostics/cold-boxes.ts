// What is wrong with a cooler or freezer. The votes are made for air conditioners, and accuse each box that rests,
// defrosts or is still warm. So a few questions decide, in the order in which a technician asks them; the votes only say
// how grave it is. The first answer counts, since it explains what the next questions would find.
// The limits fit thousands of simulated boxes. Some 200 made-up service calls were put to them, too: the most telling
// ones are in the tests.
import { nonZero } from '../formulas/amounts';
import { readingOrNaN } from '../formulas/loose-numbers';
import type { EngineState } from '../state/engine-state';
import type { DataKey, SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { isFixedDevice } from '../state/mode-and-device';
import { isExpansionValve, isPumpedEmpty } from './fault-checks';
import { listInOrder } from './fault-list';
import { FLOODED } from './limits';

/** How cold a box is kept that nobody has described, °F. */
const usualBox = (air: number): number => (air < 32 ? 0 : 40);

/** Temperatures in °F, not a number where a probe is missing. */
interface ColdBox {
  air: number;
  coil: number;
  condensing: number;
  outdoor: number;
  liquidLine: number;
  superheat: number;
  subcooling: number;
  /** By how much the air leaves the coil colder. */
  cooled: number;
  /** How much too warm the box is. */
  warmth: number;
}

function readBox(engine: EngineState): ColdBox {
  const read = (key: DataKey) => readingOrNaN(knownReading(engine, key));
  const air = read('temperature_entering_dry_bulb');
  const described = readingOrNaN(engine.targets.temperature_entering_dry_bulb);
  return {
    air,
    coil: read('temperature_saturation_evaporator'),
    condensing: read('temperature_saturation_condenser'),
    outdoor: read('temperature_outdoor_dry_bulb'),
    liquidLine: read('temperature_liquid_line'),
    superheat: read('superheat'),
    subcooling: read('subcooling'),
    cooled: air - read('temperature_leaving_dry_bulb'),
    warmth: Math.max(air - (Number.isNaN(described) ? usualBox(air) : described), 0),
  };
}

// Does it run?

/** °F. A coil that works cools its air by more than this, and the ice on one that rests by less than that. */
const NOT_COOLED = 2.5;
const COOLED_BY_ICE = 10;
/** °F by which only a defrost heats the air. */
const HEATED = 5;
/** °F above the air around it: up to this a condenser may be after a run, and from that on it gets rid of heat. */
const IDLE = 3;
const WORKS = 8;
/** °F up to which a condenser is held in cold weather. */
const HELD_UP = 100;
/** °F by which a box that rests may be too warm, and one that defrosts. */
const TOO_WARM = 5;
const DEFROSTED = 11;
/** °F below the coldest air at which nothing in the condenser is liquid any more. */
const WITHOUT_LIQUID = 20;
/** °F below its air at which a coil boils liquid, unless its gas is warmer than this. */
const BOILS = 15;
const COOL_GAS = 12;
/** °F */
const FREE_OF_ICE = 36;

/** Whether its compressor is off, or its coil pumped empty, and the box is cold enough for that. */
function rests({ air, coil, condensing, outdoor, superheat, cooled, warmth }: ColdBox): boolean {
  const isEmpty = condensing < Math.min(air, outdoor) - WITHOUT_LIQUID;
  // Whichever hose is on which side.
  const isHot = Math.max(condensing, coil) > Math.max(outdoor + WORKS, HELD_UP);
  const boils = coil < air - BOILS && superheat < COOL_GAS;
  if (isEmpty || isHot || boils) return false;
  if (cooled < -HEATED) return true;
  if (!(cooled <= (condensing <= outdoor + IDLE ? COOLED_BY_ICE : NOT_COOLED)) || warmth > DEFROSTED) return false;
  return warmth <= TOO_WARM || (condensing <= outdoor + WORKS && Math.min(air, coil) <= FREE_OF_ICE);
}

/** °F below its air at which the coil of a compressor that stands still is at most. */
const STOPPED = 10;

/** Whether nothing is cooled nor heated. */
const standsStill = ({ cooled, condensing, outdoor }: ColdBox): boolean =>
  cooled <= NOT_COOLED && condensing <= outdoor + WORKS;

/** Whether this is a cooler or freezer that rests: its readings are those of a system that has failed. */
export const isRestingBox = (engine: EngineState): boolean => engine.mode === 'Refrigeration' && rests(readBox(engine));

// Can the readings be true?

/** °F by which only another refrigerant's curve, or a misplaced probe, makes a box contradict itself. */
const IMPOSSIBLE = 5;

/**
 * The coil is colder than the air that it cools. And liquid that is hotter than the air outdoors has left a condenser that
 * is hotter still.
 */
const isImpossible = ({ air, coil, condensing, outdoor, liquidLine, cooled }: ColdBox): boolean =>
  cooled > NOT_COOLED && (coil > air - NOT_COOLED || liquidLine > Math.max(condensing, outdoor) + IMPOSSIBLE);

// Does the condenser get rid of the heat?

/** °F above its target that a clean condenser reaches, and °F more for each °F that the box is too warm. */
const HOTTER = 12;
const HOTTER_BY_WARM_BOX = 0.5;
/** °F. No clean condenser comes so near to its high-pressure switch. */
const NEAR_CUT_OUT = 138;
/** °F of subcooling that only too much refrigerant explains, and more for each °F that the box is too warm. */
const OVERFULL = 16;
const FULLER_BY_WARM_BOX = 0.2;
/** °F above its target at which such a condenser is at least. */
const HOT_BY_CHARGE = 5;

/** What makes the condenser too hot, if anything does. */
function causeOfHeat(engine: EngineState, { condensing, subcooling, warmth }: ColdBox): SystemFault | undefined {
  if (condensing < HELD_UP) return undefined;
  const heat = condensing - readingOrNaN(engine.targets.temperature_saturation_condenser);
  const isHot = condensing > NEAR_CUT_OUT || heat > HOTTER + HOTTER_BY_WARM_BOX * warmth;
  const isOverfull = heat > HOT_BY_CHARGE && subcooling > OVERFULL + FULLER_BY_WARM_BOX * warmth;
  if (isOverfull) return 'refrigerant_overcharge';
  return isHot ? 'dirty_condenser' : undefined;
}

// Does the coil get refrigerant, and air?

/** How far below its air a coil is built to be, °F, where nobody has entered it, and with a capillary tube at least. */
const USUAL_DIFFERENCE = 20;
const LEAST_WITH_TUBE = 14;
/** °F that each °F of a warm box adds to it. */
const MORE_BY_WARM_BOX = 0.5;
/** °F beyond all that from which on a coil is too cold. */
const TOO_COLD = 10;
/** The same in a warm box, °F, if the last drops boil so late that they leave less superheat than this. */
const TOO_COLD_AND_WET = 3;
const WET = 5;
/** °F by which a box is too warm while a sound valve may flood its coil. */
const PULLED_DOWN = 20;
/** The gas of a starved coil is warmed by more than this share of the difference to its air. An iced one's is colder. */
const WARMED = 0.7;
/** The air of a starved coil is cooled by less than this share of the difference between both. */
const HARDLY_COOLED = 0.4;

/** How much colder the coil is than it should be in this air, °F. */
function coldnessOf({ globalVars, metering_device }: EngineState, { air, coil, warmth }: ColdBox): number {
  const designed = nonZero(globalVars.equipmentOf()?.targets?.temperature_difference_evaporator);
  const built = designed ?? USUAL_DIFFERENCE;
  const least = isFixedDevice(metering_device) ? LEAST_WITH_TUBE : 0;
  return air - coil - Math.max(built, least) - MORE_BY_WARM_BOX * warmth;
}

// Has it leaked, or does something hold the refrigerant back?

/** Behind a valve, an obstacle leaves at least so much subcooling, °F, and a leak less than a clamp errs by. */
const HELD_BACK = 4;
const LEAKED = 1;
/** The liquid before a plugged tube is cooled by more than this share of what its condenser could. */
const HELD_BACK_BY_TUBE = 0.5;

/** The likeliest cause comes first. */
function causesOfStarving({ metering_device }: EngineState, box: ColdBox): SystemFault[] {
  const { subcooling, condensing, outdoor } = box;
  if (isFixedDevice(metering_device)) {
    const isHeldBack = subcooling > HELD_BACK_BY_TUBE * Math.max(condensing - outdoor, 0);
    return [isHeldBack ? 'liquid_line_restriction' : 'refrigerant_undercharge'];
  }
  const obstacles: SystemFault[] = ['liquid_line_restriction'];
  if (isExpansionValve(metering_device)) obstacles.push('txv_bulb_charge_lost');
  if (subcooling >= HELD_BACK) return obstacles;
  // The solenoid valve may be shut.
  if (standsStill(box)) return [...obstacles, 'refrigerant_undercharge'];
  return subcooling < LEAKED ? ['refrigerant_undercharge'] : ['refrigerant_undercharge', ...obstacles];
}

/** What is wrong, the likeliest first. */
function faultsOf(engine: EngineState, box: ColdBox): SystemFault[] {
  const { air, coil, superheat, cooled, warmth } = box;
  if (isImpossible(box)) return ['check_liquid_line_probe_placement'];
  if (rests(box)) return [];
  if (standsStill(box) && coil > air - STOPPED) return ['compressor_bad_valves_open_bypass'];
  const ofHeat = causeOfHeat(engine, box);
  if (ofHeat) return [ofHeat];
  const coldness = coldnessOf(engine, box);
  // The less a starved coil cools its air, the surer it is.
  const share = Math.max(cooled / (air - coil), 0) / HARDLY_COOLED;
  const isStarved = share < 1 && superheat > WARMED * (air - coil) && coldness > TOO_COLD * share;
  if (isStarved || isPumpedEmpty(engine)) return causesOfStarving(engine, box);
  if (coldness > TOO_COLD) return ['low_airflow'];
  if (isExpansionValve(engine.metering_device) && superheat < FLOODED && warmth < PULLED_DOWN)
    return ['txv_bulb_loose'];
  return coldness > TOO_COLD_AND_WET && superheat < WET && warmth > TOO_WARM ? ['low_airflow'] : [];
}

/** The votes may name them, but here only the questions count. */
const ASKED: readonly SystemFault[] = [
  'refrigerant_undercharge',
  'refrigerant_overcharge',
  'dirty_condenser',
  'low_airflow',
  'liquid_line_restriction',
  'txv_bulb_loose',
  'txv_bulb_charge_lost',
  'oversized_or_missing_piston',
];

/** Replaces what the votes say of a cooler or freezer. */
export function judgeColdBox(engine: EngineState): void {
  const { diagnostics } = engine;
  const faults = diagnostics.system_wide;
  const box = readBox(engine);
  const found = faultsOf(engine, box);
  for (const fault of ASKED) if (!found.includes(fault)) faults[fault] = 0;
  listInOrder(engine, found);
  if (found.includes('dirty_condenser')) faults.check_liquid_line_probe_placement = 0;
  if (standsStill(box)) faults.liquid_line_below_ambient = 0;
  const isStarved = found.includes('liquid_line_restriction') || found.includes('refrigerant_undercharge');
  // Otherwise the suction line is as warm as the liquid that it cools, or, while nothing flows, as the air around it.
  const isTelling = isStarved && !standsStill(box) && !isPumpedEmpty(engine);
  if (isTelling) return;
  faults.suction_line_temp_high = 0;
  if (diagnostics.temperature_suction_line_condenser) diagnostics.temperature_suction_line_condenser.score = 0;
}
