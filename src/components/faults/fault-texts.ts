/*
 * Turns the key of a fault into paragraphs of HTML for a technician. The wording lies in constant
 * tables: a base table, and two smaller ones whose entries replace the base text for a heat pump
 * that heats or for a cooler. explainFault picks the table, falls back to the base one where the
 * special one has no entry, and then chooses the wording for the metering device. Two keys bypass
 * the tables, because their text is built from the readings and the steadiness of the system
 * itself. Sentences that several faults share stand first, since the tables splice them in while
 * the module loads.
 */
import { conversionDegFToDegC } from '../../providers/engine/formulas/conversions';
import { hasReading } from '../../providers/engine/formulas/presence';
import * as limits from '../../providers/engine/diagnostics/limits';
import type { Data } from '../../providers/engine/state/families';
import type { StabilityQuantity, SystemFault } from '../../providers/engine/state/keys';
import { knowsHumidity } from '../../providers/engine/state/known-reading';
import { HOT_DISCHARGE_LINE } from '../../providers/engine/state/target-defaults';
import { SPLIT_REACH } from '../../providers/engine/targets/airflow-targets';
import { isAdjustingDevice, isFixedDevice } from '../../providers/engine/state/mode-and-device';

/** What the explanations go by: the engine, or a saved test, which does not keep whether it was steady. */
interface TestedSystem {
  /**
   * Decides between the two wordings of a ByDevice text, and whether superheat may be named as
   * unsteady and humidity as missing.
   */
  metering_device?: string | null;
  /**
   * Absent as a whole, it leaves only the advice to wait. Present but without an entry for a
   * quantity, it counts that quantity as unsteady: an empty object names at least the temperature
   * split and the liquid line.
   */
  stable?: Partial<Record<StabilityQuantity, boolean>>;
  /**
   * Read only for the key_factors text, which looks for gaps in it. The other faults are explained
   * without a look at the readings.
   */
  data: Data;
  /** A heat pump that heats: its condenser is indoors. */
  heats?: boolean;
  /** A cooler or freezer. */
  refrigerates?: boolean;
}

/**
 * Two wordings of one fault, where the advice depends on the metering device. Both are required,
 * so neither kind of device can be left without a text; advice that suits both is a plain array
 * instead.
 */
interface ByDevice {
  valve: readonly string[];
  fixed: readonly string[];
}

/** A limit of the checks, which count in °F. */
const degrees = (limit: number, decimals = 0): string =>
  `${limit}&deg;F (${Number(conversionDegFToDegC(limit).toFixed(decimals))}&deg;C)`;
/**
 * Takes a fraction, not a percentage: 0.02 becomes 2%. The product is printed without rounding, so
 * 0.025 gives 2.5%.
 */
const percent = (fraction: number): string => `${100 * fraction}%`;

/**
 * Must stay whole sentences, because both wordings for a dirty condenser put it between two
 * others: the check of the fan before it, the note on split condensers after it.
 */
const HOW_TO_WASH =
  'Switch the power off and wash the coil from the inside out with low to medium water pressure, so that no fins bend. Use a coil cleaner when it is plugged.';
const DIRTY_CONDENSER_COSTS =
  'The condenser cannot shed its heat. That costs power and capacity, and it makes the discharge line so hot that the oil breaks down and the compressor overheats.';

const LOW_AIRFLOW_IS_COMMON =
  'Low airflow is the most common fault there is: about 7 of 10 systems have it. It costs capacity and power, freezes coils and shortens the life of the compressor.';
/**
 * Shared by three texts for low airflow: both wordings for cooling and the one for heating, so a
 * change here shows in all of them. Where the blower speed is to be raised, that sentence comes
 * behind this one, so that looking for a blockage precedes adjusting.
 */
const FIND_LOW_AIRFLOW =
  'Check the filter, the coil, the blower wheel and its speed, and on furnaces of 90+ AFUE the secondary heat exchanger. Open all registers and look for blocked grilles.';

const RESTRICTION_COSTS =
  'Something holds the refrigerant back in the liquid line. The coil starves, capacity drops, and the compressor runs hot because too little cool vapor comes back.';
/**
 * Carries no label of its own: the three texts that use it put one in front. The order of the
 * steps matters: the refrigerant comes out before the line is opened, and the system is evacuated
 * before the charge goes in, or air and moisture would stay inside.
 */
const REPAIR_RESTRICTION =
  'Recover the refrigerant, replace the filter dryer or the kinked piece of line, evacuate and weigh in the charge.';
/**
 * Builds the same three paragraphs for the air handler and the condenser. The argument begins a
 * sentence and is followed by a singular verb, so it must be capitalised and singular: 'The
 * compressor' gives 'The compressor overheats on imbalanced voltage'. The percentage comes from
 * the limits module, so the text follows when the limit changes.
 */
const voltageImbalance = (who: string): readonly string[] => [
  `${who} overheats on imbalanced voltage, and even a small imbalance heats the windings a lot.`,
  `Less than ${percent(limits.VOLTAGE_IMBALANCE)} between the legs is required.`,
  'Look for a supply where one leg feeds single-phase and three-phase loads, for single-phase loads that are not balanced, and for in-line reactors that are out of adjustment. You may need an electrician.',
];

/**
 * One array serves two faults of the base table. Differences in K are written by hand, since
 * degrees converts a reading and subtracts 32 first: 3°F apart is 3 × 5/9, about 1.7 K, whereas
 * degrees(3) would print -16°C. Coolers replace only the text of liquid_line_restriction, so
 * condenser_liquid_severe_restriction brings them here as well.
 */
const RESTRICTION = [
  RESTRICTION_COSTS,
  'Before you add any refrigerant, measure the temperature on both sides of the filter dryer. More than 3&deg;F (1.7 K) between them means that it is plugged.',
  'Refrigerant trapped in the condenser can still show low subcooling. If you add more then, the system is overcharged as soon as the restriction is gone.',
  `<strong>Repair:</strong> ${REPAIR_RESTRICTION}`,
  '<strong>Note:</strong> If there are several dryers, replace them with a single one directly ahead of the metering device.',
];

/**
 * Names no direction, because the faults for a low and for a high measurement share it. It is an
 * array even with one paragraph: explainFault maps over it, and the in operator of isByDevice
 * would throw on a bare string.
 */
const AIRFLOW_MISMATCH = [
  `The airflow that you entered and the one the app estimates are more than ${percent(limits.AIRFLOW_MISMATCH)} apart; the temperature split shows it too. Check first that the supply air probe reads mixed air, then measure the airflow again.`,
];

/**
 * Shared by pressure_condenser_low and pressure_condenser_slightly_low. Neither the device nor the
 * mode changes it, for the special tables have no entry for these keys. The airflow counts per
 * ton: a 3 ton system goes from 1200 CFM to between 1350 and 1575.
 */
const LOW_HEAD_PRESSURE = [
  'The head pressure is a little low, as it is in a dry climate, where the coil has hardly any moisture to remove.',
  '<strong>Repair:</strong> None is needed. At 400 CFM per ton a dry coil delivers only 73% to 78% of the total capacity, so the condenser has less heat to shed.',
  '<strong>Recommendation:</strong> Choose the next higher SEER rating of the condenser in the app, or benchmark the system once it runs well.',
  'If the sensible capacity is low, raise the airflow to 450 to 525 CFM per ton.',
];

/**
 * Closes the undercharge texts for cooling and heating, and the one for coolers with a valve. The
 * wording for coolers with a fixed device does without it, for its repair already asks to evacuate
 * and to weigh in the charge.
 */
const EMPTY_SYSTEM =
  'If both gauges read next to nothing, see first that their hoses are connected and open. An empty system must be evacuated before you weigh in its whole charge.';

/**
 * Both cooling wordings put a label in front of it. The condenser comes before the recovery
 * because dirt raises the head pressure just as excess refrigerant does, and a charge lowered for
 * that reason would be short once the coil is clean. Heating has its own sentence, since there the
 * condenser is the indoor coil.
 */
const RECOVER_EXCESS =
  'See first that the condenser is clean and its fan runs, for dirt can look the same, then recover the excess until the charge matches what the manufacturer asks for.';

/** The explanation of each fault, in paragraphs. */
const TEXTS: Partial<Record<SystemFault, readonly string[] | ByDevice>> = {
  check_liquid_line_probe_placement: [
    'The readings contradict each other, so nothing else can be said of the system. Most likely a line clamp or a gauge is in the wrong place, or the chosen refrigerant isn&#39;t the one that the unit holds: see its nameplate.',
    'The liquid line probe belongs to the outlet of the condenser, the thin line, and the suction line probe to the thick one; on a heat pump that heats, between the reversing valve and the compressor. Check that the hoses are open and not swapped, and that the low side gauge is not on a line with hot gas.',
    `This flag also comes up when the liquid line reads more than ${degrees(limits.HOT_LIQUID_LINE)}, which liquid hardly ever reaches. If everything is in its place, ignore it.`,
  ],
  dirty_condenser: {
    valve: [
      DIRTY_CONDENSER_COSTS,
      `<strong>Repair:</strong> See first that the fan runs. ${HOW_TO_WASH} Split multi-layer condensers must be taken apart, since the dirt sits between the layers.`,
    ],
    fixed: [
      DIRTY_CONDENSER_COSTS,
      `<strong>Repair:</strong> See first that the fan runs. ${HOW_TO_WASH} Split condensers must be taken apart, since the dirt sits between the coils.`,
    ],
  },
  refrigerant_overcharge: {
    valve: [
      'Too much refrigerant backs up in the condenser. The head pressure rises, which lowers capacity and costs power.',
      'An expansion valve hides this for a while at the coil, but the compressor already runs hotter.',
      `<strong>Repair:</strong> ${RECOVER_EXCESS}`,
    ],
    fixed: [`<strong>Refrigerant Overcharge:</strong> ${RECOVER_EXCESS}`],
  },
  refrigerant_overcharge_severe: [
    'There is far too much refrigerant. High suction and head pressure cost capacity and power, and liquid may flood the compressor and destroy it.',
    '<strong>Repair:</strong> Recover the excess now and adjust the charge to what the manufacturer asks for.',
  ],
  oversized_or_missing_piston: [
    'The metering device at the inlet of the coil may be missing or too large, so the coil gets more refrigerant than it can boil. Pump the system down or recover the charge, check the device and replace it, then evacuate and recharge.',
  ],
  check_humidity_probe_placement: [
    'The supply air probe is too close to the coil and reads air that has not mixed yet. Move it 6 to 10 ft (2 to 3 m) away, where it cannot see the coil. The stream of the closest supply register is ideal.',
  ],
  low_evaporator_load: [
    `The coil gets too little heat: the airflow is low, the return air is below ${degrees(limits.COOL_RETURN_AIR)}, or its wet bulb is below ${degrees(limits.LOW_RETURN_WET_BULB, 1)}. The coil may freeze, and a good charge looks bad. Raise the load: more airflow, the heat on for a while, or open windows. Otherwise come back on a warmer day, and do not adjust the charge under these conditions.`,
  ],
  low_airflow: {
    valve: [
      `The temperature split is ${SPLIT_REACH}&deg;F or more above its target: too little air crosses the coil, so this system does not pass the test for adequate airflow.`,
      'Do not change the charge until the airflow is right, or it will be wrong afterwards.',
      `<strong>Repair:</strong> ${FIND_LOW_AIRFLOW} Then raise the blower speed if that is not enough.`,
    ],
    fixed: [
      LOW_AIRFLOW_IS_COMMON,
      `<strong>Repair:</strong> ${FIND_LOW_AIRFLOW} If the coil is frozen, defrost it first.`,
    ],
  },
  high_airflow: [
    '<strong>Airflow High:</strong> More air crosses the coil than designed, so the system removes less moisture and the house feels clammy. Adjust the blower to the design airflow.',
  ],
  return_duct_leakage_suspected: [
    'The supply air is too warm and the temperature split too small, although the coil has enough to boil. Most likely warm air from an attic, a garage or a crawl space leaks into the return duct.',
    'That costs capacity and power, brings dust and moisture into the house, and can pull flue gas out of a water heater nearby.',
    '<strong>Repair:</strong> Measure the air at the return grille and right ahead of the coil. If it warms up by more than 2&deg;F (1.1 K) on its way, find the open joints of the return duct and of the air handler and seal them with mastic or foil tape.',
    '<strong>Note:</strong> If the duct is tight, too much air crosses the coil. Clear this flag to see what to do about that.',
  ],
  inadequate_compressor_cooling: [
    `The suction line is above ${degrees(limits.HOT_SUCTION_LINE, 1)}, too warm to cool the compressor, which may overheat. The coil may be overloaded, or the line picks up heat on its way. Compare the suction line temperature at the coil and at the condenser; if they differ by more than 5&deg;F (2.7 K), insulate the line anew.`,
  ],
  liquid_line_restriction: RESTRICTION,
  condenser_liquid_severe_restriction: RESTRICTION,
  liquid_line_dryer_plugged: [
    'The filter dryer in the liquid line is plugged. The coil starves, capacity drops, and the compressor runs hot.',
    `<strong>Repair:</strong> ${REPAIR_RESTRICTION}`,
    '<strong>Note:</strong> If there are several dryers, keep only one, ahead of the metering device.',
  ],
  refrigerant_undercharge: {
    valve: [
      '<strong>Repair:</strong> Find and mend the leak, then add refrigerant until the charge matches what the manufacturer asks for. Until then the system cools less, runs longer, and its compressor gets too hot.',
      EMPTY_SYSTEM,
    ],
    fixed: [
      'There is too little refrigerant. The coil starves, so the system cools less and costs more to run, and the discharge line gets hot.',
      '<strong>Repair:</strong> Make sure that the temperature drops by less than 3&deg;F (1.7 K) across the filter dryer, for a plugged one looks the same. Then find and mend the leak, and add refrigerant until the superheat reaches its target.',
      EMPTY_SYSTEM,
    ],
  },
  compressor_bad_valves_open_bypass: [
    'Suction and head pressure are nearly the same, so nothing is cooled or heated.',
    'Check first that the compressor runs: the thermostat, the breaker, the contactor, the capacitor, the pressure switches and the overload, which opens again only after it has cooled down.',
    'If it runs, make sure that the valves of your gauges are closed, that no hot gas bypass is open, and that the reversing valve does not leak: the suction line should differ by less than 6&deg;F (3.3 K) before and after it. A scroll may simply run backwards: check the phase order.',
    '<strong>Repair:</strong> Replace the compressor only if all of that is fine. On a semi-hermetic one, the valve plate can often be replaced.',
  ],
  txv_bulb_charge_lost: [
    '<strong>Repair:</strong> Check the charge first. If it is right, replace the expansion valve or its power head.',
    'The sensing bulb has lost its filling, so the valve stays closed. Capacity and amps are low, superheat is high, subcooling is low, the coil may run in a vacuum, and the discharge line is hot.',
    '<strong>Note:</strong> At first this looks just like a low charge. Adding refrigerant does not help.',
  ],
  low_airflow_evaporator_frozen: [
    'The suction line is so cold that ice must have closed the coil, or no air crosses it. The system no longer cools, and liquid may reach the compressor.',
    '<strong>Repair:</strong> Check that the blower runs, and defrost the coil before you test any further. Then check the filter, the coil, the blower wheel and the secondary heat exchanger, and only then the charge.',
  ],
  txv_bulb_loose: [
    'The sensing bulb of the expansion valve has lost its grip on the suction line. It reads too warm, so the valve feeds too much: subcooling is low, liquid may reach the compressor, the valve hunts, and capacity drops.',
    '<strong>Repair:</strong> Strap the bulb to a clean, straight, horizontal piece of the line, with full contact, at 4 or 8 o&#39;clock on thick lines and near the top on thin ones. Mount it ahead of the equalizer line, and insulate it.',
  ],
  reversing_valve_bypassing: [
    'The supply air is as warm as the return air, or warmer, so the charge and the airflow cannot be judged.',
    'Check that the compressor runs, that the heat strips are off, and that the air probes are not swapped.',
    'If the system is to heat, choose heating. If it heats although it is to cool, its reversing valve is stuck, or hot gas leaks through it: the suction line should differ by less than 6&deg;F (3.3 K) 4 to 12 in (10 to 30 cm) before and after the valve.',
  ],
  discharge_line_restriction: [
    `<strong>Caution:</strong> the discharge line is above ${degrees(HOT_DISCHARGE_LINE)}. A bent, kinked or restricted discharge line makes the compressor overheat. Follow the line from the compressor to the condenser and replace what is damaged.`,
  ],
  liquid_line_below_ambient: [
    'The liquid line is colder than the air that enters the condenser. Air alone cannot do that: either the condenser is wet, or a restriction makes the refrigerant boil early, most often a plugged dryer inside the unit.',
    'If the condenser is wet from cleaning or rain, dry it with a leaf blower or the exhaust of a shop vacuum.',
    'If it is dry, look for a restriction: a sudden drop in temperature along the line shows where it is.',
    'Disregard this on units that spray water onto the condenser.',
  ],
  discharge_line_high: [
    `A discharge line above ${degrees(HOT_DISCHARGE_LINE)} is too hot. At full load it should stay under 200&deg;F (93&deg;C).`,
    'Look for suction gas above 60&deg;F (16&deg;C), high superheat, a high compression ratio, a restriction, a dirty condenser or weak fan, too much charge, or air in the system.',
  ],
  voltage_imbalance_ahu: voltageImbalance('A motor or compressor'),
  voltage_imbalance_condenser: voltageImbalance('The compressor'),
  airflow_measured_vs_estimated_low: AIRFLOW_MISMATCH,
  airflow_measured_vs_estimated_high: AIRFLOW_MISMATCH,
  pressure_condenser_low: LOW_HEAD_PRESSURE,
  pressure_condenser_slightly_low: LOW_HEAD_PRESSURE,
  superheat_excessive: [
    'The vapor is much warmer at the condenser than it should be. Either the suction line picks up heat through poor insulation, or the expansion valve is partly blocked.',
    'Measure the suction line at the outlet of the coil as well. If it warms up by 5&deg;F (2.8 K) or more on its way, insulate it; if not, clean or replace the valve.',
  ],
  amps_excessive_compressor: [
    'The compressor draws more than its rated load amps. Check the run capacitor, the voltage and the connections, then the charge, the condenser, air in the system and the discharge line.',
    'If all of that is fine, the cause is mechanical, such as worn bearings. Compare the amps with the curve sheet of the compressor before you replace it.',
  ],
  supply_air_probe_in_los: [
    'The supply air reads nearly as cold as the coil, so the probe may see the coil or sit too close to it. Place it 6 to 10 ft (2 to 3 m) away, or at the closest supply register. If it is placed right, clear this flag.',
  ],
  suction_line_temp_high: [
    '<strong>Suction Line Temperature High:</strong> The vapor comes back too warm to cool the compressor. A low charge, a hot house, return air from a leak in the attic, or bare suction line can cause it.',
    'Inspect the insulation first. If the house is still hot, wait: the flag clears as the space nears its set point.',
  ],
  temperature_discharge_line_temp: [
    `<strong>High Discharge Line Temperature:</strong> Above ${degrees(HOT_DISCHARGE_LINE)} the oil breaks down; at full load the line should stay under 200&deg;F (93&deg;C). High superheat, a dirty condenser, a restriction or a high compression ratio are the usual causes. Repair it soon, or the compressor will fail.`,
  ],
};

/** They replace the texts above for a heat pump that heats. */
const TEXTS_IN_HEATING: Partial<Record<SystemFault, readonly string[]>> = {
  dirty_condenser: [
    'In heating the indoor coil is the condenser, and it cannot shed its heat. That costs power and capacity, and the compressor overheats.',
    '<strong>Repair:</strong> Check the airflow first: the filter, closed registers and the blower speed. Then clean the indoor coil. If it is clean, suspect air or another gas in the refrigerant.',
  ],
  low_airflow: [
    'The air warms up more than it should: too little of it crosses the indoor coil. That raises the head pressure, costs power and shortens the life of the compressor.',
    'Do not change the charge until the airflow is right, or it will be wrong afterwards.',
    `<strong>Repair:</strong> Switch the heat strips off first and measure again, since they warm the air, too. ${FIND_LOW_AIRFLOW} Then raise the blower speed if that is not enough.`,
  ],
  low_airflow_evaporator_frozen: [
    'The suction line is far colder than the outdoor air: ice has closed the outdoor coil, or its fan stands still. The system hardly heats.',
    '<strong>Repair:</strong> Wait until a defrost is over and measure again. If the ice stays, check the fan, the defrost control and its sensor, and clear the coil of snow and leaves before you judge the charge.',
  ],
  suction_line_temp_high: [
    '<strong>Suction Line Temperature High:</strong> The suction line is warmer than the outdoor air, so hot gas gets into it.',
    'Check first that the probe is on the line between the reversing valve and the compressor: in heating, the thick line to the house carries hot gas. Wait until a defrost is over.',
    'Otherwise the reversing valve leaks. Measure the suction line 4 to 12 in (10 to 30 cm) before and after it: a difference above 6&deg;F (3.3 K) means that it must be replaced. The charge cannot be judged until then.',
  ],
  refrigerant_overcharge: [
    'Too much refrigerant backs up in the indoor coil. The head pressure rises, which costs power and wears the compressor.',
    '<strong>Repair:</strong> Check the filter and the indoor coil first: too little air can look the same. Then recover the excess until the charge matches what the manufacturer asks for.',
  ],
  refrigerant_undercharge: [
    'There is too little refrigerant. The outdoor coil starves, so the system heats less, runs longer and costs more.',
    '<strong>Repair:</strong> Let the outdoor coil defrost and measure again. Then find and mend the leak, and weigh in the charge that the manufacturer asks for.',
    EMPTY_SYSTEM,
  ],
  high_airflow: [
    '<strong>Airflow High:</strong> More air crosses the indoor coil than designed, so the supply air feels cool. Adjust the blower to the design airflow.',
  ],
  liquid_line_below_ambient: [
    'The liquid line is colder than the outdoor air, though it comes from the warm indoor coil. So the refrigerant boils in it already.',
    'Check first that the probe sits ahead of the metering device of the outdoor coil: behind it, the line is always cold. Wait until a defrost is over.',
    'Otherwise look for a restriction: a sudden drop in temperature along the line shows where it is.',
  ],
  supply_air_probe_in_los: [
    'The supply air is hardly warmer than the outdoor coil, so nothing heats it. See that the air probes and the gauges are in their places, and that the system heats: if it cools, choose cooling. If all of that is right, clear this flag.',
  ],
};

/**
 * Goes ahead of the repair in the valve wordings for an undercharge and for a restriction: both
 * faults show a starving coil, and so does low head pressure in the cold. Refrigerant added on
 * that sign alone would be too much in warm weather.
 */
const HEAD_PRESSURE_FIRST =
  'In cold weather check the head pressure first. If its control does not hold it up, the coil starves with the right charge, too.';

/** They replace the texts above for coolers and freezers. */
const TEXTS_IN_REFRIGERATION: Partial<Record<SystemFault, readonly string[] | ByDevice>> = {
  low_airflow: [
    'Too little air crosses the evaporator: it has iced up, or a fan stands still. The box gets warm, and liquid may reach the compressor.',
    'Do not change the charge until the air is right, or it will be wrong afterwards.',
    '<strong>Repair:</strong> Defrost the coil completely. See that all of its fans run, that it is clean, and that no goods block the air.',
    'If it ices up again, check the defrost heater and its timer, the drain, and whether the door closes tightly.',
  ],
  dirty_condenser: [
    DIRTY_CONDENSER_COSTS,
    'In cold weather check the control of the head pressure first: it may hold the pressure too high.',
    '<strong>Repair:</strong> See that the condenser fans run and that the warm air can get away. Then switch the power off and clean the coil. In kitchens, grease holds the dust: use a coil cleaner.',
  ],
  refrigerant_overcharge: {
    valve: [
      'Too much refrigerant backs up in the condenser. The head pressure rises, which lowers capacity and costs power.',
      'A clear sight glass does not rule this out: it only shows that there is enough.',
      '<strong>Repair:</strong> Check the condenser and its fans first. Then recover the excess, but leave what a condenser that is flooded in winter needs.',
    ],
    fixed: [
      'There is too much refrigerant. Liquid may reach the compressor and destroy it.',
      '<strong>Repair:</strong> With a capillary tube every ounce counts: recover the charge, and weigh in what the nameplate asks for.',
    ],
  },
  refrigerant_undercharge: {
    valve: [
      'There is too little refrigerant. The coil starves, the box gets warm, and the compressor runs hot.',
      HEAD_PRESSURE_FIRST,
      '<strong>Repair:</strong> Look at the sight glass: bubbles confirm it. Make sure that the temperature drops by less than 3&deg;F (1.7 K) across the filter dryer, for a plugged one looks the same. Then find and mend the leak, and add refrigerant until the sight glass stays clear.',
      EMPTY_SYSTEM,
    ],
    fixed: [
      'There is too little refrigerant. The coil starves, the box gets warm, and the compressor runs hot.',
      '<strong>Repair:</strong> Find and mend the leak, replace the filter dryer, evacuate, and weigh in what the nameplate asks for. With a capillary tube every ounce counts.',
    ],
  },
  liquid_line_restriction: {
    valve: [
      RESTRICTION_COSTS,
      'If the air is not cooled at all, see first whether the solenoid valve opens, and whether the thermostat or a defrost timer keeps it shut.',
      HEAD_PRESSURE_FIRST,
      'Before you add any refrigerant, measure the temperature on both sides of the filter dryer and of the solenoid valve. More than 3&deg;F (1.7 K) between them, or bubbles in the sight glass behind them, show where it is. If both are fine, check the strainer of the expansion valve, and whether water has frozen in it.',
      `<strong>Repair:</strong> ${REPAIR_RESTRICTION}`,
    ],
    fixed: [
      'The capillary tube or its filter dryer is plugged. The coil starves, the box gets warm, and the suction pressure may fall into a vacuum. Adding refrigerant does not help.',
      'Switch the system off and warm the end of the tube at the coil. If the refrigerant is heard to flow again, water had frozen there.',
      '<strong>Repair:</strong> Recover the refrigerant, replace the dryer, and the tube if it is plugged, evacuate and weigh in the charge.',
    ],
  },
  compressor_bad_valves_open_bypass: [
    'Nothing is cooled, and the condenser is as cool as the air around it: the compressor stands still, or builds no pressure.',
    'Check first what may have stopped it: the thermostat, a defrost timer, the breaker, the contactor, the capacitor, the overload, which opens again only after it has cooled down, and the pressure switches. The one for low pressure also opens after a leak, or behind a solenoid valve that stays shut.',
    '<strong>Repair:</strong> Replace the compressor only if all of that is fine. On a semi-hermetic one, the valve plate can often be replaced.',
  ],
  suction_line_temp_high: [
    'The vapor comes back too warm to cool the compressor. Too little refrigerant reaches the coil, or the suction line is bare.',
    'Inspect the insulation first. If the box is still warm, wait: the flag clears as it nears its temperature.',
  ],
};

/**
 * Items are taken as markup, so a name with an ampersand or an angle bracket must come as an
 * entity. An empty array gives an empty list element, not an empty string.
 */
const list = (items: readonly string[]): string => `<ul>${items.map((item) => `<li>${item}</li>`).join('')}</ul>`;
/**
 * Keeps the names whose condition holds, in the order in which they are written. True means that
 * the name is to be shown, so callers pass the negation of steady or present: Superheat with true
 * and Subcooling with false gives Superheat alone.
 */
const named = (items: readonly [name: string, applies: boolean][]): string[] =>
  items.filter(([, applies]) => applies).map(([name]) => name);

function unsteady({ stable, metering_device }: TestedSystem): string {
  const wait =
    '<p>The system is not stable yet, so its readings still move. Wait until it is before you evaluate it and capture results.</p>';
  // Where nothing is known of the steadiness, no measurement may be named as moving. The lookups
  // below would also throw on undefined.
  if (!stable) return wait;
  // False and a missing entry both count as moving. Superheat matters here only for fixed devices,
  // which are charged by it. With temperature_split true, superheat false and no entry for the
  // liquid line, a fixed device gets Liquid Line Temperature and Superheat, another device only
  // the former.
  const moving = named([
    ['Temperature Split', !stable.temperature_split],
    ['Liquid Line Temperature', !stable.temperature_liquid_line],
    ['Superheat', !stable.superheat && isFixedDevice(metering_device)],
  ]);
  return `${wait}<p>These measurements are not stable yet:</p>${list(moving)}`;
}

/** What is missing of the air is named where nothing else is missing. */
function incomplete({ data, metering_device, heats, refrigerates }: TestedSystem): string {
  // A fixed device in cooling is charged to a superheat target that depends on the outdoor
  // temperature and the humidity of the return air, so only there does the humidity count as a key
  // reading. Heating and refrigeration switch this off whatever the device; absent flags mean
  // cooling.
  const followsChart = isFixedDevice(metering_device) && !heats && !refrigerates;
  // Superheat and subcooling are looked up as entries of their own, not worked out from the line
  // temperatures, so either can be named although both lines have a reading. A plain negation
  // instead of hasReading would call a value of 0 missing, which is a possible temperature or
  // subcooling.
  const missing = named([
    ['Suction Line Temperature', !hasReading(data.temperature_suction_line_condenser)],
    ['Liquid Line Temperature', !hasReading(data.temperature_liquid_line)],
    ['Superheat', !hasReading(data.superheat)],
    ['Subcooling', !hasReading(data.subcooling)],
  ]);
  // The three air temperatures are asked for in every mode, the humidity only where followsChart
  // holds. knowsHumidity gets all of the data rather than one field, so what counts as a known
  // humidity is settled there.
  const air = named([
    ['Outdoor Air Temperature', !hasReading(data.temperature_outdoor_dry_bulb)],
    ['Return Air Temperature', !hasReading(data.temperature_entering_dry_bulb)],
    ['Supply Air Temperature', !hasReading(data.temperature_leaving_dry_bulb)],
    ['Return Air Humidity', followsChart && !knowsHumidity(data)],
  ]);
  // One list or the other, not a mix: with the suction line and the outdoor air both missing, only
  // the suction line is named, and the outdoor air comes up once the first four readings are
  // there. The length is tested because even an empty array is truthy.
  const needed = list(missing.length ? missing : air);
  return `These measurements are not entered yet. The full diagnosis of the system needs them:<br>${needed}`;
}

/**
 * Arrays have no property called valve, so this tells the two shapes of an entry apart, and
 * renaming that key means changing this check too. It needs an object: the in operator throws on
 * undefined, which is why explainFault returns before it when there is no text.
 */
const isByDevice = (text: readonly string[] | ByDevice): text is ByDevice => 'valve' in text;

/** What a fault means, what it costs and how to repair it, as markup; empty for a fault without a text. */
export function explainFault(fault: string, system: TestedSystem): string {
  // This key and the next are answered before the tables are consulted, because their texts depend
  // on the state of the system. An entry for either of them in a table would not be shown.
  if (fault === 'stability') return unsteady(system);
  if (fault === 'key_factors') return incomplete(system);
  // Heating is asked first, so a system with both flags set is explained as a heat pump. With
  // neither flag this is the base table itself, and the fallback below changes nothing.
  const own = system.heats ? TEXTS_IN_HEATING : system.refrigerates ? TEXTS_IN_REFRIGERATION : TEXTS;
  // The fallback works fault by fault and an entry replaces the base one as a whole; nothing is
  // merged. In heating, refrigerant_overcharge has one text for all devices although the base
  // entry tells them apart, while txv_bulb_loose has no entry there and keeps its base text. So a
  // new special entry must repeat whatever still applies.
  const texts = Object.hasOwn(own, fault) ? own : TEXTS;
  // The fault may be any string. Object.hasOwn sees only the keys of the table itself, whereas a
  // plain lookup of 'toString' would find the inherited method and take it for a text. The cast
  // merely tells the compiler what the check has shown.
  const text = Object.hasOwn(texts, fault) ? texts[fault as SystemFault] : undefined;
  // The result is a string in every case, so a caller can join or show it without a test for
  // undefined.
  if (!text) return '';
  // A device that isAdjustingDevice does not accept gets the fixed wording; there is no third
  // case. For refrigerant_overcharge in cooling, this chooses between three paragraphs and one.
  // For a plain array the device is not asked.
  const paragraphs = isByDevice(text) ? text[isAdjustingDevice(system.metering_device) ? 'valve' : 'fixed'] : text;
  // Paragraphs go in as they are, with their strong tags and entities, so a text in the tables
  // must be markup that may stand inside a paragraph.
  return paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join('');
}

/** What the signs beside the faults mean. */
export const FLAG_LEGEND = [
  [
    'Black Flag:',
    'A critical problem that can lead to the failure of the system or its compressor. Address it as soon as possible.',
  ],
  [
    'Caution Triangle:',
    'A service alert: the system is not stable yet, or a condenser may still be wet from cleaning.',
  ],
  ['Red Flag:', 'A major fault of the system.'],
  ['Yellow Flag:', 'A minor fault that contributes to a major one.'],
  ['Green Checkered Flag:', 'No faults were found.'],
]
  .map(([flag, meaning]) => `<p><strong>${flag}</strong> ${meaning}</p>`)
  .join('');
