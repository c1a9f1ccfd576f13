// Where faults begin that one reading alone raises. The checks and what the user is told read the same numbers.
import type { EngineState } from '../state/engine-state';

/** A liquid line is hardly ever hotter, °F: then its probe is on the discharge line. */
export const HOT_LIQUID_LINE = 135;

/** A suction line this warm, °F, no longer cools the compressor. */
export const HOT_SUCTION_LINE = 65;
/** The same, where no gauges tell how warm the coil is. */
const HOT_WITHOUT_GAUGES = 70;

/** The one that counts. A mini-split without gauges shows a low charge only in its lines. */
export const hotSuctionLine = ({ mode, system_type }: Pick<EngineState, 'mode' | 'system_type'>): number =>
  mode === 'nist-efficiency' && system_type !== 'Mini-split' ? HOT_WITHOUT_GAUGES : HOT_SUCTION_LINE;

/** Return air that is cooler or drier than this, °F, loads the coil too little. */
export const COOL_RETURN_AIR = 68;
export const LOW_RETURN_WET_BULB = 55;

/** How far apart the voltages of three legs may be, as a fraction of their mean. */
export const VOLTAGE_IMBALANCE = 0.02;

/** How far the measured airflow may be from the estimated one, as a fraction of that. */
export const AIRFLOW_MISMATCH = 0.1;

/** From so much above the usual condensing temperature on, °F, a liquid line proves that the condenser is too hot. */
export const HOT_LIQUID = 8;
/** °F. Only the hot gas before the condenser is hotter. */
export const HOT_GAS = 155;

// What the whole picture must show of a fault, °F.

/** Above the usual temperature: neither a wrong guess at the condenser's size nor a heavy load explains it. */
export const FAR_TOO_HOT = 6;
/** Above the usual condensing temperature: a clean condenser reaches it only with too much refrigerant. */
export const HOT_BY_DIRT = 10;
/** The same: warm air at the coil raises it by less, a dead fan by more. */
export const HOT_BY_LOAD = 20;
/** Below the usual condensing temperature, as at part load. Whatever floods the coil makes the condenser hotter. */
export const COOLER = 5;
/** The same: only a compressor that hardly pumps explains it. */
export const FAR_TOO_COOL = 8;

/** With less superheat than this, liquid leaves the coil. */
export const FLOODED = 3;
/** Many sound valves hold no more superheat than this; electronic ones less. */
export const HELD = 5;
/** A starved coil has this much more superheat than its chart says; a charge that is nearly right has less. */
export const STARVED = 12;

/** No valve that gets enough refrigerant has so much superheat while its suction pressure is high. */
export const STARVED_VALVE = 15;
/** The same without gauges, by how much the thick line of a mini-split is warmer than the cold thin one. */
export const STARVED_MINI_SPLIT = 15;

/** Above the usual subcooling. With a high superheat, only liquid that is held back has so much. */
export const FULL = 5;
/** What a low charge takes from the usual subcooling at least. */
export const LESS = 2;
/** The subcooling that a piston leaves at most when it lets too much through. */
export const EMPTY = 5;
/** With less subcooling than this, the condenser holds hardly any liquid. */
export const HARDLY_ANY = 2;
/** The most that a low charge leaves at the low stage. */
export const NEARLY_EMPTY = 2.5;
/**
 * In a condenser that is too full, the subcooling is more than this share of the difference between condenser and air.
 */
export const FULL_CONDENSER = 0.6;

export const GAUGE_INACCURACY = 1;
export const CLAMP_INACCURACY = 3;
