/*
 * Holds the explanations for the air side as plain data. Each is a heading followed, in most
 * cases, by a paragraph. A quantity whose advice depends on the verdict has `low`, `high` and
 * `other`, and may add `heating` or `coldBox` variants that replace the matching parts in those
 * modes. The strings end up as markup on the card, so degree signs may be written as entities and
 * a literal angle bracket or ampersand needs care.
 */
import type { Explanation, Explanations } from './explanation';

/**
 * Serves as `other` for every quantity here that has several texts. It therefore appears when a
 * value is right and also when it has no verdict, so it must not claim that all is well.
 */
export const INDOOR: Explanation = [
  'Indoor Measurements',
  'These readings are taken in the return and supply air. Together they give the airflow, the total, sensible and latent capacity, the moisture removed and the benchmarks, and they reveal airflow and heat-transfer problems. Keep the supply probe well away from the coil, so that it reads mixed air and not the cold metal.',
];

/**
 * The one entry with both variants. Neither has an `other`, so a box at the right temperature
 * still shows the general text, while a verdict of -1 in refrigeration shows the one about the
 * cold box.
 */
export const RETURN_DRY_BULB: Explanations = {
  low: [
    'RADB Low:',
    'The return air is too cool for a conclusive test: a lightly loaded coil makes a good charge look bad. Add load first: raise the temperature in the space with the heat, or open some windows. Judge the charge after that.',
  ],
  high: [
    'RADB High:',
    'The return air is warmer than in normal operation, so pressures and superheat run high for now. Let the system bring the space down before you evaluate it. If the house is already cool, look for a return duct that draws in attic air.',
  ],
  other: INDOOR,
  coldBox: {
    low: [
      'RADB Low:',
      'The box is colder than it should be, so its coil finds little heat, and a good charge can look bad. Check the thermostat, and judge the charge once the box is back at its temperature.',
    ],
    high: [
      'RADB High:',
      'The box is warmer than it should be, so pressures and superheat run high for now. Keep its door shut and let it get cold before you evaluate it. If it does not, look for ice on the coil, a fan that stands still, and a door that does not seal.',
    ],
  },
  heating: {
    low: [
      'RADB Low:',
      'The return air is colder than in normal operation, as it is after a long standstill, so the head pressure runs low for now. Let the system warm the house before you judge the charge.',
    ],
    high: [
      'RADB High:',
      'The return air is warmer than in normal operation, so the head pressure and the power run high for now. Let the house cool down before you evaluate the system. If the rooms are no warmer than usual, see whether supply air slips back into the return.',
    ],
  },
};

/**
 * Has no `heating` part, so a heat pump that heats would show the ordinary low and high texts if
 * it got a verdict.
 */
export const RETURN_WET_BULB: Explanations = {
  low: [
    'RAWB Low:',
    'The air is dry, so the coil has little moisture to remove and total capacity drops. That is normal in a dry climate or at light load, not a fault. Where it is always dry, more airflow turns the spare capacity into cooling you can feel.',
  ],
  high: [
    'RAWB High:',
    'The air holds a lot of moisture, as it does after a long standstill or with doors open. High capacity and high superheat are normal while the system catches up. Wait until the space has settled, then evaluate.',
  ],
  other: INDOOR,
  coldBox: {
    low: [
      'RAWB Low:',
      'The air in the box is drier than its goods need. A coil that runs much colder than the air does that: compare the evaporator TD with its target.',
    ],
    high: [
      'RAWB High:',
      'The air in the box holds a lot of moisture, as it does after loading or with the door open, and that will freeze on the coil. Check whether the door seals, and evaluate once the box has settled.',
    ],
  },
};

/**
 * The causes change sides with the mode. Too little air makes the supply colder in cooling, so it
 * stands under `low`; in heating it makes the supply warmer and stands under `high`. Keep the two
 * pairs crossed when editing.
 */
export const SUPPLY_DRY_BULB: Explanations = {
  low: [
    'SADB Low:',
    'The supply air is colder than it should be, because too little air crosses the coil or supply air slips back into the return. Check the filter, the coil, closed registers and the blower speed. Leave the charge alone until the airflow is right.',
  ],
  high: [
    'SADB High:',
    'The system cools the air less than it should. A low charge, too much airflow and a dirty condenser are the usual causes; a restriction, air in the refrigerant, or air that goes around the coil come next. Superheat and subcooling tell you which way to look.',
  ],
  other: INDOOR,
  heating: {
    low: [
      'SADB Low:',
      'The system warms the air less than it should. A low charge, frost on the outdoor coil and too much airflow are the usual causes; a restriction or a weak compressor come next.',
    ],
    high: [
      'SADB High:',
      'The supply air is warmer than it should be, because too little air crosses the coil. Check the filter, the coil, closed registers and the blower speed. Leave the charge alone until the airflow is right.',
    ],
  },
};

/**
 * The same wording holds in every mode, as there are no variants. The change is per pound of air:
 * if the coil takes the same heat from half as many pounds, each pound gives up twice as much,
 * which is why a high value points to low airflow.
 */
export const ENTHALPY: Explanations = {
  low: [
    'Enthalpy Change Low:',
    'Enthalpy is the total heat in the air, warmth and moisture together. The coil takes less of it from each pound of air than designed. Almost any fault does that: the charge, the metering device, the condenser, the compressor, or simply too much airflow. Check the airflow first, then follow the refrigerant readings.',
  ],
  high: [
    'Enthalpy Change High:',
    'Each pound of air loses more heat than designed, because fewer pounds cross the coil. Usually the airflow is low; at high elevation the air itself is thin. Check the filter, coil and blower speed.',
  ],
  other: INDOOR,
};

/**
 * The verdict texts are headings without a paragraph, so whatever reads an explanation must accept
 * an array of one. Only a right or unjudged airflow shows advice, that of `INDOOR`.
 */
export const AIRFLOW: Explanations = { low: ['Airflow Low'], high: ['Airflow High'], other: INDOOR };

/**
 * A single explanation instead of a set, so `explain` returns it before any verdict is asked for.
 * Air at 35 over refrigerant that boils at 25 has a difference of 10.
 */
export const EVAPORATOR_TD: Explanation = [
  'Evaporator TD',
  'This is how much colder the refrigerant boils than the air in the box or the return. It is chosen for what the box holds: a small difference keeps the humidity high for fresh produce, a large one dries the air. If it has grown since the last visit, look for frost, a dirty coil or a failed fan.',
];

/**
 * Condensing at 115 &deg;F with 90 &deg;F outdoors gives 25, inside the standard span. The kelvin
 * figures are differences: divide by 1.8 and do not subtract 32, so 20 becomes 11 and 30 becomes
 * 17.
 */
export const CONDENSER_TD: Explanation = [
  'Condenser TD',
  'This is how far the refrigerant condenses above the outdoor air, also called CTOA. Standard condensers run about 20 to 30 &deg;F (11 to 17 K) above it, high-efficiency ones 10 to 20 &deg;F (6 to 11 K). A higher value means that heat does not get out: check for a dirty coil, a weak fan, hot air drawn back in, or too much charge. In cold weather a head pressure control keeps it higher on purpose: then leave the charge alone.',
];

/**
 * The split is taken as the size of the change, so `low` means too little change in both modes:
 * air that goes from 75 to 59 in cooling has a split of 16, and from 70 to 97 in heating one of
 * 27. Unlike the supply temperature, the causes therefore stay on the same side, and only the
 * wording and the frost differ.
 */
export const SPLIT: Explanations = {
  low: [
    'Low Temperature Split:',
    'The air cools down less on its way across the coil than it should. Either the system has lost capacity, from a wrong charge or a condenser that cannot shed its heat, or more air crosses the coil than designed. Check the airflow first, then superheat and subcooling.',
  ],
  high: [
    'High Temperature Split:',
    'The air cools down more than it should, because too little of it crosses the coil. Check the filter, the coil, closed registers and the blower speed before you look at the charge.',
  ],
  other: INDOOR,
  heating: {
    low: [
      'Low Temperature Split:',
      'The air warms up less on its way across the coil than it should. Either the system has lost capacity, from a wrong charge or frost on the outdoor coil, or more air crosses the coil than designed. Check the airflow first.',
    ],
    high: [
      'High Temperature Split:',
      'The air warms up more than it should, because too little of it crosses the coil. Check the filter, the coil, closed registers and the blower speed before you look at the charge.',
    ],
  },
};

/**
 * This text and the next describe opposite directions of the same exchange of moisture. Neither
 * depends on a verdict, so whoever shows them has to choose by the direction.
 */
export const HUMIDIFICATION: Explanation = [
  'Humidification:',
  'The air leaves with more moisture than it came with, and this is how much water it takes up each hour.',
];
/**
 * Both texts speak of an amount for each hour, so the figure beside them has to be a rate and not
 * a total.
 */
export const DEHUMIDIFICATION: Explanation = [
  'Dehumidification:',
  'This is how much water the coil takes out of the air each hour while it cools.',
];
