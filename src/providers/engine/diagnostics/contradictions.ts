// Faults that disturb the same readings get the same votes. Here the whole picture speaks against some of them.
//
// Unit tests still pass without many of these rules. What they are good for shows in thousands of simulated systems:
// run `node tools/check-advice.mjs` before and after a change, and compare its tables.
import type { EngineState } from '../state/engine-state';
import type { FaultCounters } from '../state/families';
import type { SystemFault } from '../state/keys';
import { lacksHumidity } from './fault-checks';
import { isListed, listInOrder, show, withdraw } from './fault-list';
import { dropInHeating } from './heating-contradictions';
import * as limits from './limits';
import { isNotHigh, isNotLow, pictureOf, type Picture } from './picture';

/** Whether a fault can't be there. `lists` tells which faults are still on the list. */
type Rule = (seen: Picture, lists: (fault: SystemFault) => boolean) => boolean;
type Rules = Partial<Record<SystemFault, Rule>>;

/** A device that lets too little through starves the coil, and holds the liquid back. */
const letsEnoughThrough: Rule = ({ superheat, suctionPressure, subcooling }) =>
  isNotHigh(superheat) || suctionPressure === 'high' || subcooling === 'low';

/** Too much refrigerant makes the liquid of a dirty condenser colder. An overcharge alone may explain that, too. */
const hidesDirt: Rule = ({ isGauged, above, isCooledByCharge }, lists) =>
  isGauged && above.condenser > limits.HOT_BY_DIRT && !(isCooledByCharge && lists('refrigerant_overcharge'));

/** Too little air hides the superheat that a low charge causes. Then a subcooling near zero must tell of it. */
const hidesSuperheat: Rule = ({ soundSplit, degrees }, lists) =>
  lists('low_airflow') && !isNotHigh(soundSplit) && !(degrees.subcooling >= limits.HARDLY_ANY);

/** The chart gives the superheat of the right charge. */
const isFilledByChart: Rule = (seen, lists) =>
  seen.hasChart && isNotHigh(seen.superheat) && !hidesSuperheat(seen, lists);

const isFlooded = ({ degrees }: Picture): boolean => degrees.superheat < limits.FLOODED;

/** Whether liquid fills more of the condenser than its heat explains. */
const isOverfull = ({ degrees, condenserAboveAir }: Picture): boolean =>
  degrees.subcooling > limits.FULL_CONDENSER * condenserAboveAir;

/** An air conditioner's valve at part load: the condenser is cool. */
const isAtPartLoad = ({ isGauged, hasFixedDevice, above }: Picture): boolean =>
  isGauged && !hasFixedDevice && above.condenser < -limits.COOLER;

/** Sound valves hold little superheat at part load and in heating, electronic ones always: no bulb opens those. */
const holdsLittle = (seen: Picture): boolean =>
  seen.holdsSuperheat && (isAtPartLoad(seen) || seen.hasElectronicValve || (seen.heats && seen.hasExpansionValve));

/** At the low stage no suction pressure is low. There a valve that lacks refrigerant shows it in both lines. */
const lacksAtLowStage = ({ isGauged, hasExpansionValve, degrees }: Picture): boolean =>
  isGauged &&
  hasExpansionValve &&
  degrees.superheat >= limits.STARVED_VALVE &&
  degrees.subcooling <= limits.NEARLY_EMPTY;

/** Without a measured airflow, the capacity only follows from the split, and from what that is compared with. */
const isCapacityOfSplit: Rule = ({ heats, hasMeasuredAirflow, soundSplit, split, isUsualCoil }) =>
  !hasMeasuredAirflow &&
  (soundSplit === 'high' || (soundSplit === 'right' && (heats || !isUsualCoil || split !== 'right')));

/** Each row is asked in its turn, so that it knows what the rows above have left on the list. */
const REFRIGERANT: Rules = {
  dirty_condenser: (seen, lists) =>
    !hidesDirt(seen, lists) &&
    (isNotHigh(seen.approach) ||
      isNotHigh(seen.liquidLine) ||
      // The target of an air conditioner has an allowance for humid air.
      (!seen.isGauged && isNotHigh(seen.headPressure)) ||
      // Dirt raises the condensing temperature and the liquid's alike.
      seen.above.condenser <= limits.FAR_TOO_HOT ||
      seen.above.liquid <= limits.FAR_TOO_HOT),
  refrigerant_undercharge: (seen, lists) =>
    isNotLow(seen.subcooling) ||
    // Where nothing tells the subcooling, as the cold line of a mini-split, a low charge has to show in the superheat.
    (seen.subcooling === undefined && isNotHigh(seen.superheat)) ||
    (seen.suctionPressure === 'high' && !lacksAtLowStage(seen)) ||
    // A valve that gets too little refrigerant has a high superheat.
    (!seen.hasFixedDevice && seen.superheat === 'low') ||
    isFilledByChart(seen, lists) ||
    (seen.hasChart && seen.above.subcooling > -limits.LESS),
  suction_line_temp_high: isFilledByChart,
  low_airflow: ({ heats, soundSplit, suctionPressure }) =>
    isNotHigh(soundSplit) || (!heats && suctionPressure === 'high'),
  liquid_line_restriction: (seen, lists) =>
    letsEnoughThrough(seen, lists) ||
    (seen.hasChart && seen.above.superheat < limits.STARVED && seen.above.subcooling < limits.FULL),
  txv_bulb_charge_lost: letsEnoughThrough,
  // An oversized piston empties the condenser into the coil. Its votes already say that superheat and subcooling are low.
  oversized_or_missing_piston: (seen) =>
    (seen.hasChart && (seen.degrees.subcooling > limits.EMPTY || seen.above.condenser < -limits.FAR_TOO_COOL)) ||
    holdsLittle(seen),
  txv_bulb_loose: (seen) => isNotLow(seen.superheat) || seen.suctionPressure === 'low' || holdsLittle(seen),
  refrigerant_overcharge: (seen, lists) =>
    seen.subcooling === 'low' ||
    (!seen.heats &&
      // A restriction holds the liquid back, too.
      ((lists('liquid_line_restriction') && seen.superheat === 'high') ||
        (lists('dirty_condenser') && seen.approach === 'high' && !isOverfull(seen)))) ||
    (isAtPartLoad(seen) && seen.subcooling === 'right'),
  check_liquid_line_probe_placement: ({ heats, headPressure, hasHotLiquid, liquidAboveCondenser }) =>
    // A hot condenser explains a hot liquid line. Only a clamp in the wrong place is hotter than the condenser.
    headPressure === 'high' || hasHotLiquid || (!heats && liquidAboveCondenser < limits.CLAMP_INACCURACY),
  // The coil is too warm, or the air as cold as it should be.
  supply_air_probe_in_los: ({ heats, suctionPressure, split }) =>
    !heats && (suctionPressure === 'high' || isNotHigh(split)),
  // Where the line tells what is wrong, that it is out of range says no more.
  nist_liquid_line: ({ hasHotLiquid }) => hasHotLiquid,
  sensible_capacity_low: isCapacityOfSplit,
  sensible_capacity_low_85: isCapacityOfSplit,
};

/** What lets so much through that liquid leaves the coil. */
const FLOODS: readonly SystemFault[] = ['txv_bulb_loose', 'oversized_or_missing_piston', 'refrigerant_overcharge'];

/** Whether something else than much or warm air makes the split small. */
const isSmallWithoutAir: Rule = (seen, lists) => {
  const { hasFixedDevice, hasChart, superheat, headPressure, above } = seen;
  // A coil that lacks refrigerant cools less air, however little there is.
  if ((!hasFixedDevice && superheat === 'high') || lists('refrigerant_undercharge')) return true;
  // A weak compressor floods the coil of a fixed device.
  if (seen.isWeakCompressor && !(hasChart && above.superheat >= 0)) return true;
  if (above.condenser > limits.HOT_BY_LOAD || seen.hasHotLiquid || seen.isStarvedMiniSplit) return true;
  // Warm air and much of it dry the coil.
  if (seen.isGauged && isFlooded(seen) && FLOODS.some(lists)) return true;
  // Warm air loads both coils: what raises the head pressure alone is in the condenser.
  if (headPressure !== 'high' || !seen.isSuctionOnTarget) return false;
  return above.subcooling > limits.FULL || lists('dirty_condenser') || lists('refrigerant_overcharge');
};

const isNotMuchAir: Rule = (seen, lists) =>
  isNotLow(seen.soundSplit) ||
  (!seen.heats &&
    // Warm air and much of it load the coil, and raise the superheat, but not so far as a lack of refrigerant.
    (seen.above.coil < -limits.GAUGE_INACCURACY ||
      (seen.hasChart && seen.above.superheat >= limits.STARVED) ||
      isSmallWithoutAir(seen, lists)));

const AIR: Rules = { high_airflow: isNotMuchAir, return_duct_leakage_suspected: isNotMuchAir };

const CAPACITY: readonly SystemFault[] = ['sensible_capacity_low', 'sensible_capacity_low_85'];
/** A valve that is too large looks like a loose bulb, but nobody can see it; the lost capacity only follows. */
const BEHIND_BULB: readonly SystemFault[] = ['oversized_or_missing_piston', ...CAPACITY];

/** The bulb stands first in the list: it is soon fastened. */
function putBulbFirst({ diagnostics: { system_wide: faults } }: EngineState): void {
  const { txv_bulb_loose: bulb = 0 } = faults;
  if (isListed(faults, 'txv_bulb_loose'))
    for (const fault of BEHIND_BULB) faults[fault] = Math.min(faults[fault] ?? 0, bulb);
}

/** In great heat the chart allows a fixed device any superheat: there only the subcooling tells of too much charge. */
const isOvercharged: Rule = (seen, lists) =>
  isFlooded(seen) && seen.above.subcooling > limits.FULL && !lists('low_airflow') && seen.isCooledByCharge;

/**
 * Whether dirt may look like an overcharge: too much refrigerant cools its liquid, and only dirt makes that warmer than
 * usual. If the user clears the overcharge, the condenser stays while the readings still look like one.
 */
const looksOvercharged = ({ above, subcooling }: Picture, listed: boolean, dismissed: boolean): boolean =>
  above.liquid > 0 && (listed || (dismissed && subcooling !== 'low'));

/** Withdraws the faults that a reading speaks against. `dismissed`: what speaks for those that the user has cleared. */
export function dropContradicted(engine: EngineState, dismissed: FaultCounters): void {
  const faults = engine.diagnostics.system_wide;
  const seen = pictureOf(engine);
  const lists = (fault: SystemFault) => isListed(faults, fault);
  const drop = (rules: Rules) => {
    for (const [fault, isContradicted] of Object.entries(rules))
      if (isContradicted(seen, lists)) withdraw(faults, fault as SystemFault);
  };
  drop(REFRIGERANT);
  // The lost capacity only follows.
  if (seen.hasHotLiquid) listInOrder(engine, ['dirty_condenser', ...CAPACITY.filter(lists)]);
  if (seen.isStarvedMiniSplit) listInOrder(engine, ['refrigerant_undercharge', ...CAPACITY.filter(lists)]);
  if (seen.isGauged) {
    if (!seen.hasFixedDevice) putBulbFirst(engine);
    else if (isOvercharged(seen, lists)) show(engine, 'refrigerant_overcharge');
    // Without the humidity, the overcharge of a fixed device can't stand beside the dirt.
    if (
      !lacksHumidity(engine) &&
      looksOvercharged(seen, lists('refrigerant_overcharge'), isListed(dismissed, 'refrigerant_overcharge'))
    )
      listInOrder(engine, ['dirty_condenser', 'refrigerant_overcharge']);
  }
  drop(AIR);
  if (seen.heats) dropInHeating(engine);
}
