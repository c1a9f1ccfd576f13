// Where faults begin that one reading alone raises. The checks and what the user is told read the same numbers.

/** A liquid line is hardly ever hotter, °F: then its probe is on the discharge line. */
export const HOT_LIQUID_LINE = 135;

/** A suction line this warm, °F, no longer cools the compressor. */
export const HOT_SUCTION_LINE = 65;

/** Return air that is cooler or drier than this, °F, loads the coil too little. */
export const COOL_RETURN_AIR = 68;
export const LOW_RETURN_WET_BULB = 55;

/** How far apart the voltages of three legs may be, as a fraction of their mean. */
export const VOLTAGE_IMBALANCE = 0.02;

/** How far the measured airflow may be from the estimated one, as a fraction of that. */
export const AIRFLOW_MISMATCH = 0.1;
