/*
 * Supplies the wording for capacity, efficiency and blower readings, mostly as sets with a text
 * below, above and inside the expected band. A set may add replacements for heating or for a
 * cooler or freezer, and it names just the cases whose advice differs there. Quantities without
 * such bands are single explanations. The module holds constant data: picking the band and the
 * kind of equipment is left to whoever reads it.
 */
import type { Explanation, Explanations } from './explanation';

/**
 * Appended to the in-band cold box texts for total, sensible and latent capacity and for EER,
 * since all four rest on the airflow. It is a full sentence, so the text before it must end with a
 * full stop and a space.
 */
const NEEDS_AIRFLOW =
  'In a cooler or freezer it is shown once you have measured the airflow, which nothing else can tell.';

/**
 * The low text has an empty title so that the remark on dry air can stand above the heading, which
 * is therefore written into the second paragraph. Heating replaces low and other, because the base
 * texts speak of removing heat and moisture; it has no entry for high. The cold box replaces only
 * other.
 */
export const TOTAL_CAPACITY: Explanations = {
  low: [
    '',
    '<em>Dry air lowers total capacity, because there is little moisture to remove. In a typical or humid climate a lower fan speed raises latent and total capacity, and efficiency with them.</em>',
    '<strong>Low Total Capacity</strong><br>The system removes less heat than it should under these conditions. Wrong airflow, a wrong charge, a dirty coil or condenser, a restriction and a worn compressor all show here first. Correct the airflow, then let superheat and subcooling lead you.',
  ],
  high: [
    'High Total Capactity:',
    'The system removes more heat than its size suggests. Usually the house is warmer or more humid than the design, and the value settles as it cools down. If it stays high, check the tonnage, the airflow and the probe positions that you entered.',
  ],
  other: [
    'Total Btu/h',
    'This is all the heat the system removes in an hour: the sensible part that cools the air plus the latent part that dries it. It depends on airflow, indoor load and outdoor temperature. That is why the app compares it with what this system should deliver right now, not with the nameplate.',
  ],
  heating: {
    low: [
      'Low Total Capacity',
      'The system gives the air less heat than it should under these conditions. Wrong airflow, a wrong charge, frost on the outdoor coil, a restriction and a worn compressor all show here first. Correct the airflow, then look at the refrigerant.',
    ],
    other: [
      'Total Btu/h',
      'This is all the heat the system gives the air in an hour. It depends on airflow and outdoor temperature. That is why the app compares it with what this system should deliver right now, not with the nameplate.',
    ],
  },
  coldBox: {
    other: ['Total Btu/h', `This is all the heat that the coil takes out of the box in an hour. ${NEEDS_AIRFLOW}`],
  },
};

/**
 * Heating replaces all three bands, since the base texts speak of lowering the air temperature and
 * here it rises. Frost on the outdoor coil joins the causes of a low value, because in heating
 * that coil is the evaporator.
 */
export const SENSIBLE_CAPACITY: Explanations = {
  low: [
    'Low Sensible Capacity',
    'The system lowers the air temperature less than it should. Low airflow and cool return air are the most common reasons. If both are fine, look at the charge, the coil and the condenser.',
  ],
  high: [
    'High Sensible Capacity:',
    'More of the work goes into lowering the temperature than designed. High airflow or a hot house cause it. If the rooms feel clammy, slow the blower down.',
  ],
  other: [
    'Sensible Btu/h',
    'This is the heat removed that you can read on a thermometer: it lowers the air temperature. Together with the latent part it makes up the total capacity.',
  ],
  heating: {
    low: [
      'Low Sensible Capacity',
      'The system warms the air less than it should. Low airflow and frost on the outdoor coil are the most common reasons. If both are fine, look at the charge.',
    ],
    other: [
      'Sensible Btu/h',
      'This is the heat given to the air that you can read on a thermometer. In heating it is all there is.',
    ],
    high: [
      'High Sensible Capacity:',
      'The system warms the air more than expected. Check the tonnage, the airflow and the probe positions that you entered.',
    ],
  },
  coldBox: {
    other: ['Sensible Btu/h', `This is the part of the capacity that cools the air. ${NEEDS_AIRFLOW}`],
  },
};

/**
 * There is no heating set, because heating takes no moisture out of the air: the sensible heat is
 * then the whole capacity. In a cold box the moisture freezes instead of draining away, so the
 * in-band text is replaced there.
 */
export const LATENT_CAPACITY: Explanations = {
  low: [
    'Low Latent Capacity',
    'The system takes little moisture out of the air. In dry air that is normal. If the house is humid, check for high airflow, a low charge or anything else that keeps the coil too warm.',
  ],
  high: [
    'High Latent Capacity',
    'The system takes more moisture out of the air than designed. A very humid house does that, but more often the airflow is low and the coil runs too cold. Check the filter, coil and blower speed.',
  ],
  other: [
    'Latent Btu/h',
    'This is the heat removed by drying the air: water condenses on the coil and drains away. It is zero while the coil stays above the dew point of the air, the temperature at which water begins to condense.',
  ],
  coldBox: {
    other: [
      'Latent Btu/h',
      `This is the part of the capacity that dries the air: its moisture freezes on the coil. ${NEEDS_AIRFLOW}`,
    ],
  },
};

/**
 * Sensible capacity divided by total capacity: 27,000 of 36,000 Btu/h gives 0.75, and the other
 * 9,000 dry the air. A lower ratio means more drying, which is why less airflow brings it down.
 */
export const HEAT_RATIO: Explanation = [
  'SHR (Sensible Heat Ratio)',
  'This is the share of the capacity that lowers the temperature; the rest removes moisture. Humid regions usually run at 0.70 to 0.75, average ones near 0.75 to 0.80, dry ones at 0.85 and more. If it does not suit the climate, adjust the airflow: less air dries more.',
];

/**
 * A constant of its own, because a single Explanation has no slot for a cold box; the reader of
 * these texts has to choose between the two. At 0.80 a fifth of the capacity goes into moisture
 * that ends up as ice.
 */
export const HEAT_RATIO_OF_BOX: Explanation = [
  'SHR (Sensible Heat Ratio)',
  'This is the share of the capacity that cools the air; the rest takes moisture out of it, which freezes on the coil. Most coolers run at 0.80 or more, freezers close to 1. If it is lower, moist air gets in: look for a door that stands open or does not seal, and expect more ice.',
];

/**
 * Titles without paragraphs, which the type allows. explanationMarkup then returns the bold
 * heading alone.
 */
export const COP: Explanations = { low: ['Low COP:'], high: ['High COP:'], other: ['COP:'] };

/**
 * Capacity over power: 36,000 Btu/h at 3,000 W gives 12. An entry error moves it just as a real
 * fault does: with the amps entered at half their value the result doubles to 24, hence the advice
 * under high to check the entries.
 */
export const EER: Explanations = {
  low: [
    'Low EER',
    'The system uses too much power for the cooling it delivers. Either the watts are high, the capacity is low, or both. Compare each with its target to see which one to chase, and start with the condenser and the airflow.',
  ],
  high: [
    'High EER:',
    'The system looks better than it should. High suction pressure on a cool day can do that. More often a capacity or an electrical entry is wrong, so check the voltage, the amps, the power factor and the airflow.',
  ],
  other: [
    'EER:',
    'This is the cooling delivered for each watt, right now. It changes with the weather, so compare it with the same system before and after your work rather than with a nameplate.',
  ],
  coldBox: {
    other: ['EER:', `This is the cooling delivered for each watt, right now. ${NEEDS_AIRFLOW}`],
  },
};

/**
 * Just a heading, with no bands and no advice.
 */
export const POWER: Explanation = ['Power'];

/**
 * One text for any value, as it is an estimate built on the efficiency of the moment: whatever
 * distorts that measurement distorts this figure too. It therefore sends the reader to the other
 * findings.
 */
export const SEER: Explanation = [
  'SEER:',
  'This estimates the efficiency over a whole season from the efficiency measured now, so take it as a guide. Older equipment is rated from 6 to 10 SEER, current equipment from 13 to above 20. A value far below the rating means that something costs power or capacity: look at the other findings.',
];

/**
 * Has no variants for heating or a cold box. The furnace table explains the same pressure in its
 * own words, so a change of advice here does not reach it.
 */
export const TESP: Explanations = {
  low: [
    'Low TESP:',
    'The blower meets less resistance than usual, which is rare. A dirty or weak blower is the first thing to check; a dirty secondary heat exchanger can hide in this reading too. Make sure that both static pressure tips are in the right place.',
  ],
  high: [
    'High TESP:',
    'The blower pushes against too much resistance, so less air moves and it costs more power. Check the filter first, then the coil, then closed registers and ducts that are too small. Measure the pressure drop across each part to find the worst one.',
  ],
  other: [
    'TESP:',
    'Total external static pressure is the resistance that the ducts, the coil and the filter put in the way of the blower. With the fan table of the equipment it gives you the airflow. Compare it with the rated value in the system information.',
  ],
};

/**
 * Watts divided by airflow, so a high value is the bad one, the reverse of EER. At 1,200 CFM the
 * goal of 0.5 allows 600 W, and 0.58 allows 696 W. The cold box replaces only high, whose base
 * text blames filters, registers and ducts.
 */
export const FAN_EFFICACY: Explanations = {
  low: [
    'Low Fan Efficacy',
    'The blower uses little power for the air it moves. Together with low static pressure this may mean that air takes a shortcut: look for a bypass damper that stands open.',
  ],
  high: [
    'High Fan Efficacy',
    'The blower uses too much power for the air it moves. With high static pressure the cause is in the air path: a dirty filter or coil, closed registers or small ducts. A dirty blower wheel or an ageing motor does it too.',
  ],
  other: [
    'Fan Efficacy:',
    'This is the power the blower needs to move the air. It can be a fifth of what the whole system uses, so it matters. The goal is 0.5 watts per CFM; up to 0.58 is acceptable.',
  ],
  coldBox: {
    high: [
      'High Fan Efficacy',
      'The fans use too much power for the air they move. Look for ice or dirt on the coil, goods that are stacked in front of it, and a worn motor.',
    ],
  },
};
