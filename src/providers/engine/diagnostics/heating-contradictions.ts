import { readingOrNaN } from '../formulas/loose-numbers';
import type { Loose } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import type { SystemFault } from '../state/keys';
import { isFixedDevice } from '../state/mode-and-device';
import { airflowShare } from '../targets/capacity-targets';
import { isListed } from './fault-list';
import { FULL_CONDENSER } from './limits';

/** A clean indoor coil gives the air more than this share of what it could. */
const CLEAN_COIL = 0.62;
/**
 * The highest subcooling of a right charge, °F. The charge is set for cooling, and how much of it subcools indoors
 * differs from house to house.
 */
const MOST_SUBCOOLING = 22;
/** The colder it is, the less refrigerant is outdoors: °F more per °F below this. */
const MILD_WINTER = 47;
const MORE_IN_FROST = 0.2;
/** A fixed device that is right in winter lets too little through in milder air than this, °F. */
const MILDEST = 52;
/**
 * Behind a starved coil, the superheat is more than this share of the difference between outdoor air and coil, and than
 * so many °F.
 */
const STARVED_COIL = 0.7;
const LEAST_SUPERHEAT = 10;
/**
 * A valve keeps its superheat steady as long as it can. So a low charge shows in less subcooling than this, °F, with a
 * superheat above this share of the difference between outdoor air and coil.
 */
const NO_LIQUID = 2;
const HOLDING = 0.55;

/** What a warm suction line otherwise speaks for. */
const LACKS_REFRIGERANT: readonly SystemFault[] = [
  'refrigerant_undercharge',
  'liquid_line_restriction',
  'txv_bulb_charge_lost',
  'nist_suction_line',
  'nist_liquid_line',
];

/** Withdraws what the readings of a heat pump that heats don't prove: its targets are those of an average house. */
export function dropInHeating(engine: EngineState): void {
  const { data, diagnostics, metering_device } = engine;
  const faults = diagnostics.system_wide;
  const difference = (warm: Loose, cold: Loose): number => readingOrNaN(warm) - readingOrNaN(cold);
  const indoors = difference(data.temperature_saturation_condenser, data.temperature_entering_dry_bulb);
  const outdoors = difference(data.temperature_outdoor_dry_bulb, data.temperature_saturation_evaporator);
  const [superheat, subcooling] = [Number(data.superheat ?? 0), Number(data.subcooling ?? 0)];

  // Too little air heats the condenser as well.
  if (isListed(faults, 'low_airflow') || Number(data.temperature_split) > CLEAN_COIL * indoors)
    faults.dirty_condenser = 0;
  const isStarved = superheat > STARVED_COIL * outdoors && superheat > LEAST_SUPERHEAT;
  const isEmpty = !isFixedDevice(metering_device) && subcooling < NO_LIQUID && superheat > HOLDING * outdoors;
  if (!isStarved && !isEmpty) faults.refrigerant_undercharge = 0;
  if (isFixedDevice(metering_device) && Number(data.temperature_outdoor_dry_bulb) > MILDEST)
    faults.liquid_line_restriction = 0;
  // With little air the condenser is hotter, and its liquid loses more.
  const frost = Math.max(MILD_WINTER - readingOrNaN(data.temperature_outdoor_dry_bulb), 0);
  const most = (MOST_SUBCOOLING + MORE_IN_FROST * frost) / Math.min(airflowShare(engine), 1);
  const isFull = subcooling > most && subcooling > FULL_CONDENSER * indoors;
  // Hot gas in the suction line says nothing of the charge.
  if (faults.suction_line_temp_high) for (const fault of LACKS_REFRIGERANT) faults[fault] = 0;
  if (!isFull || isStarved) faults.refrigerant_overcharge = 0;
}
