/*
 * Supplies the wording for the refrigerant readings and for the outdoor conditions that influence
 * them. Most quantities have a text below and above their band and share one general text inside
 * it; heating and cold box sets replace a band where the likely causes or the order of checks
 * change. Shared paragraphs are constants that are declared ahead of the sets that use them, and
 * that order has to stay, because a const cannot be read before its line has run. The outdoor
 * conditions at the end read the same in every band or have no bands.
 */
import type { Explanation, Explanations } from './explanation';

/**
 * The in-band text of the sets for pressures, line temperatures, superheat, subcooling and
 * approach. They all point to this one object, so an edit shows on each of them. Their heating and
 * cold box sets have no entry for other, so it has to suit those systems as well.
 */
export const OUTDOOR: Explanation = [
  'Outdoor Measurements',
  'These readings are taken at the condensing unit: pressures at the service ports, line temperatures on clean, bare copper. They show what the refrigerant is doing, so the diagnosis of the charge, the metering device and the condenser rests on them, and so do the system benchmarks. If one looks odd, check the probe before you touch the charge.',
];

/**
 * The order of the checks matters: poor airflow lowers the suction pressure just as a low charge
 * does, so refrigerant added before the filter and coil are checked could overcharge a sound
 * system. Heating moves these checks to the outdoor coil, where frost takes the place of the dirty
 * filter, and the cold box looks for ice and stopped fans.
 */
export const EVAPORATOR: Explanations = {
  low: [
    'Evaporator Pressure &amp; Saturation Temperature Low:',
    'The coil runs colder than it should. Low suction pressure rarely comes alone: a dirty filter, a dirty coil or weak airflow cause it as often as a low charge. Check the filter, coil and airflow first, then confirm with superheat and subcooling before you add any refrigerant.',
  ],
  high: [
    'Evaporator Pressure &amp; Saturation Temperature High:',
    'The coil runs warmer than it should, so it removes less moisture. Usual causes are a warm, humid house, too much charge on a piston or cap tube, an expansion valve that feeds too much, or a metering device that is too large. Verify the airflow and that indoor and outdoor units match before you change the charge.',
  ],
  other: OUTDOOR,
  heating: {
    low: [
      'Evaporator Pressure &amp; Saturation Temperature Low:',
      'The outdoor coil runs colder than it should. Frost, leaves or a weak outdoor fan cause it as often as a low charge. Let the coil defrost and clean it first, then confirm with superheat before you add any refrigerant.',
    ],
    high: [
      'Evaporator Pressure &amp; Saturation Temperature High:',
      'The outdoor coil runs warmer than it should, as it does right after a defrost. An expansion valve that feeds too much, a metering device that is too large or a weak compressor do it as well.',
    ],
  },
  coldBox: {
    low: [
      'Evaporator Pressure &amp; Saturation Temperature Low:',
      'The coil runs colder than it should. Ice on it or a fan that stands still causes that as often as a low charge. Melt the ice and check the fans first, then confirm with superheat before you add any refrigerant.',
    ],
    high: [
      'Evaporator Pressure &amp; Saturation Temperature High:',
      'The coil runs warmer than it should. That is normal after a defrost, and while warm goods cool down. If it stays so, look for a door that stands open or does not seal, an expansion valve that feeds too much, or a weak compressor.',
    ],
  },
};

/**
 * Subcooling separates the causes of a high value: if it is high too, there is too much charge; if
 * not, a foreign gas is suspected. In heating the airflow indoors comes first, because the indoor
 * coil sheds the heat. The cold box texts add the head pressure control, which floods the
 * condenser in cold weather, so refrigerant that looks like too much may be needed.
 */
export const CONDENSER: Explanations = {
  low: [
    'Condenser Pressure &amp; Saturation Temperature Low:',
    'The condenser gives off its heat more easily than expected. A coil still wet from cleaning, wind, a light load or a low charge all do that; so do a weak compressor and a condenser that is too large for the indoor coil. Let the coil dry, then look at subcooling and the compression ratio to tell them apart.',
  ],
  high: [
    'Condenser Pressure &amp; Saturation Temperature High:',
    'The condenser struggles to get rid of its heat, which costs power and capacity. Start with a dirty coil, a slow or failed fan, and hot discharge air that is drawn back in. If those are fine, high subcooling points to too much charge; air or another gas in the system is the next suspect.',
  ],
  other: OUTDOOR,
  heating: {
    low: [
      'Condenser Pressure &amp; Saturation Temperature Low:',
      'The indoor coil gives off its heat more easily than expected. Cool return air, much airflow or a low charge do that, and so does a weak compressor. Look at subcooling and the compression ratio to tell them apart.',
    ],
    high: [
      'Condenser Pressure &amp; Saturation Temperature High:',
      'In heating the indoor coil is the condenser, and it struggles to get rid of its heat. Start with the airflow: the filter, the coil, closed registers and the blower speed. If those are fine, high subcooling points to too much charge; air or another gas in the system is the next suspect.',
    ],
  },
  coldBox: {
    low: [
      'Condenser Pressure &amp; Saturation Temperature Low:',
      'The condenser gives off its heat more easily than expected. In cold weather its control has to hold the pressure up: check whether the fans stop, and how it is set. On a warm day a low charge or a weak compressor does that.',
    ],
    high: [
      'Condenser Pressure &amp; Saturation Temperature High:',
      'The condenser struggles to get rid of its heat. Start with dust and grease on its coil, a fan that stands still, and hot air that is drawn back in. A box that is still warm does it, too. In cold weather check the head pressure control before the charge: a flooded condenser needs all of its refrigerant.',
    ],
  },
};

/**
 * This temperature is the saturation temperature plus the superheat, so either can move it: 40 °F
 * and 12 °F of superheat give a line at 52 °F. That is why the low texts ask for superheat before
 * they warn of liquid: a cold line with normal superheat still carries vapor.
 */
export const SUCTION_LINE: Explanations = {
  low: [
    'Suction Line Temperature Low:',
    'The vapor comes back colder than it should, usually from low airflow, a light load, supply air that slips back into the return, or too much charge. If superheat and suction pressure are low as well, liquid may reach the compressor and damage it. Check the filter, coil and airflow before the charge.',
  ],
  high: [
    'Suction Line Temperature High:',
    'The vapor comes back too warm to cool the compressor well. Look for a low charge, and for bare or torn insulation where the line crosses a hot attic. A hot house does it too: then the flag clears by itself as the space nears its set point.',
  ],
  other: OUTDOOR,
  heating: {
    low: [
      'Suction Line Temperature Low:',
      'The vapor comes back from the outdoor coil colder than it should, usually from frost, a weak outdoor fan or too much charge. If superheat and suction pressure are low as well, liquid may reach the compressor and damage it. Check the outdoor coil before the charge.',
    ],
    high: [
      'Suction Line Temperature High:',
      'The vapor comes back too warm to cool the compressor well. Look for a low charge, or for a metering device that lets too little through.',
    ],
  },
  coldBox: {
    low: [
      'Suction Line Temperature Low:',
      'The vapor comes back colder than it should, usually from ice on the coil, a fan that stands still or an expansion valve that feeds too much. If superheat is low as well, liquid may reach the compressor and damage it. Check the coil and its fans before the charge.',
    ],
    high: [
      'Suction Line Temperature High:',
      'The vapor comes back too warm to cool the compressor well. Look for a low charge, a restriction, and bare or torn insulation on the line. A box that is still warm does it too: then the flag clears by itself as the box gets cold.',
    ],
  },
};

/**
 * The suction line temperature less the saturation temperature: a line at 42 °F over a coil at 40
 * °F leaves 2 °F, hardly any margin against liquid. A loose probe reads too warm or too cold and
 * shifts the result directly, so the high text starts with it. Heating and the cold box replace
 * only low, where the reason for too little heat at the coil differs.
 */
export const SUPERHEAT: Explanations = {
  low: [
    'Superheat Low:',
    'The refrigerant has barely finished boiling when it leaves the coil, so liquid may reach the compressor. The coil gets too little heat or too much refrigerant: a light load, low airflow or too much charge. Check the filter, blower and coil first, and only then the charge.',
  ],
  high: [
    'Superheat High:',
    'Check first that the suction line probe sits tight on clean copper. If the reading is right, the coil is starved: it runs out of liquid too early and loses capacity. Common causes are a low charge, a plugged filter dryer, an expansion valve that does not open, or heat that the line picks up on its way. After a long standstill the charge may need some minutes to return.',
  ],
  other: OUTDOOR,
  heating: {
    low: [
      'Superheat Low:',
      'The refrigerant has barely finished boiling when it leaves the outdoor coil, so liquid may reach the compressor. The coil gets too little heat or too much refrigerant: frost, a weak outdoor fan or too much charge. Check the outdoor coil and its fan first, and only then the charge.',
    ],
  },
  coldBox: {
    low: [
      'Superheat Low:',
      'The refrigerant has barely finished boiling when it leaves the coil, so liquid may reach the compressor. The coil gets too little heat or too much refrigerant: ice, a fan that stands still or an expansion valve with a loose bulb. Check those first, and only then the charge.',
    ],
  },
};

/**
 * The condensing temperature less the liquid temperature: 110 °F and 100 °F give 10 °F. It needs
 * superheat beside it to be read: low with high superheat suggests a leak, low with low superheat
 * a metering device that feeds too much, and high with high superheat a restriction. Heating
 * replaces only high, since some liquid backing up indoors is usual in winter.
 */
export const SUBCOOLING: Explanations = {
  low: [
    'Low Subcooling:',
    'There is too little liquid in the condenser, so vapor may reach the metering device and cost capacity. The usual cause is a low charge. Check superheat too: if it is high, look for a leak before you add refrigerant; if it is low, the metering device may feed too much.',
  ],
  high: [
    'High Subcooling:',
    'Liquid backs up in the condenser and leaves less room to condense. The usual cause is too much charge; with high superheat it is a restriction in the liquid line. On a high-efficiency condenser a dirty coil can look the same, so wash it before you recover refrigerant.',
  ],
  other: OUTDOOR,
  heating: {
    high: [
      'High Subcooling:',
      'Liquid backs up in the indoor coil and leaves less room to condense. In winter some of that is usual: how much differs from house to house. Check the airflow first, and set the charge in cooling.',
    ],
  },
};

/**
 * The outdoor air is the floor for the base texts: with air at 90 °F, liquid at 95 °F is
 * plausible, while 85 °F needs a wet coil or a restriction to explain it. In heating the liquid is
 * cooled by the return air instead, so the low text there names other causes.
 */
export const LIQUID_LINE: Explanations = {
  low: [
    'Low Liquid Line Temperature:',
    'The liquid should not be colder than the air that cools it. If it is, the condenser may still be wet from rain or cleaning, or a restriction ahead of the probe makes the refrigerant boil early. Let the coil dry and measure again, then look for a temperature drop across the filter dryer.',
  ],
  high: [
    'High Liquid Line Temperature:',
    'The condenser does not shed enough heat. Part of this liquid turns to vapor before it reaches the coil, and that capacity is lost. Check for a dirty condenser, a weak fan, or plants and walls that hold back the air.',
  ],
  other: OUTDOOR,
  heating: {
    low: [
      'Low Liquid Line Temperature:',
      'The liquid leaves the indoor coil cooler than expected. Cool return air, much airflow or too much refrigerant in the coil do that.',
    ],
    high: [
      'High Liquid Line Temperature:',
      'The indoor coil does not shed enough heat. Check the airflow: the filter, the coil, closed registers and the blower speed.',
    ],
  },
};

/**
 * Opens with the definition because it is the whole paragraph in the low text for the condenser,
 * while in the one for the charge it follows another sentence. Liquid at 97 °F with outdoor air at
 * 90 °F is an approach of 7 °F.
 */
const APPROACH_ABOUT_RESTRICTION =
  'Approach is how much warmer the liquid leaves than the outdoor air. With low suction pressure, high superheat and normal to high subcooling, a low value points to a restriction: measure the temperature on both sides of the filter dryer.';
/**
 * Ends the high text of both approach sets. On the view for the charge it limits the sentence
 * before it: a low charge is the usual cause, but not when superheat and subcooling are normal.
 */
const APPROACH_ABOUT_CONDENSER =
  'With normal superheat and subcooling the charge is fine: inspect the condenser coil and its fan.';

/**
 * Both approach sets share it, so in heating the two views say the same. The liquid is compared
 * with the return air here, not with the outdoor air: liquid at 80 °F and return air at 70 °F make
 * 10 °F. The type is taken from the interface and follows it when the set of bands changes.
 */
const APPROACH_IN_HEATING: Explanations['heating'] = {
  low: [
    'Approach is Low:',
    'The liquid leaves the indoor coil hardly warmer than the return air: much of it stays in the coil and gives off its heat there. High subcooling confirms that.',
  ],
  high: [
    'Approach is High:',
    'The liquid leaves the indoor coil much warmer than the return air, so the coil does not shed its heat. Check the airflow first: the filter, the coil, closed registers and the blower speed. Then confirm the charge with subcooling.',
  ],
};

/** On the view that leads to the charge. */
export const APPROACH_OF_CHARGE: Explanations = {
  low: [
    'Approach is Low:',
    `A low approach usually means too much charge: the liquid stays in the condenser long enough to cool almost to the outdoor air. ${APPROACH_ABOUT_RESTRICTION}`,
  ],
  high: [
    'Approach is High:',
    `The liquid leaves much warmer than the outdoor air. Usually the charge is low, so look for a leak and check subcooling. ${APPROACH_ABOUT_CONDENSER}`,
  ],
  other: OUTDOOR,
  heating: APPROACH_IN_HEATING,
};

/** On the view that leads to the condenser. */
export const APPROACH_OF_CONDENSER: Explanations = {
  low: ['Approach is Low:', APPROACH_ABOUT_RESTRICTION],
  high: [
    'Approach is High:',
    `The liquid leaves much warmer than the outdoor air, so the condenser does not shed its heat. ${APPROACH_ABOUT_CONDENSER}`,
  ],
  other: OUTDOOR,
  heating: APPROACH_IN_HEATING,
};

/**
 * Gauge readings must have the air pressure added before they are divided. At sea level 340 and
 * 118 psi on the gauges become 354.7 and 132.7, a ratio of about 2.7; the bare gauge values would
 * give 2.9. The in-band text is its own, as it has to explain this ratio and its usual range.
 * Heating replaces only high, where the two coils trade their causes.
 */
export const COMPRESSION_RATIO: Explanations = {
  low: [
    'Compression Ratio Lower than Designed:',
    'The compressor raises the pressure less than it should. Worn valves, a leaking scroll or a reversing valve that lets gas through are the usual causes, and capacity drops with them. Check the power draw: low amps with high suction and low head pressure confirm it.',
  ],
  high: [
    'Compression Ratio Higher than Designed:',
    'The compressor works harder than it was built for. It runs hot, breaks down its oil, draws more power and moves less refrigerant. Look for what lowers suction pressure (airflow, charge, a restriction) or raises head pressure (a dirty condenser, a weak fan).',
  ],
  other: [
    'Compression Ratio:',
    'This is the discharge pressure divided by the suction pressure, both counted from vacuum. Air conditioners usually run between 2.3 and 3.5; refrigeration runs higher the colder the box. A steady value near the target says that the compressor works under normal conditions.',
  ],
  heating: {
    high: [
      'Compression Ratio Higher than Designed:',
      'The compressor works harder than it was built for. It runs hot, breaks down its oil, draws more power and moves less refrigerant. Look for what lowers suction pressure (frost on the outdoor coil, charge, a restriction) or raises head pressure (low airflow indoors).',
    ],
  },
};

/**
 * Out of band there is a heading and no advice; inside the band the general text appears.
 */
export const VAPOR_LINE: Explanations = {
  low: ['Low Vapor Line Temperature'],
  high: ['High Vapor Line Temperature'],
  other: OUTDOOR,
};

/**
 * A low value is the more urgent one: liquid in the compressor washes out the oil, so the text
 * asks for superheat at once. The same texts serve cooling, heating and cold boxes, as no variants
 * are given.
 */
export const DISCHARGE_LINE: Explanations = {
  low: [
    'Discharge Temperature Low:',
    'The gas leaves the compressor cooler than expected. Liquid refrigerant may be coming back and boiling off inside, which washes the oil from the bearings. Verify superheat now; if it is low, find out why before the system runs on.',
  ],
  high: [
    'High Discharge Line Temperature:',
    'Oil breaks down when the discharge line stays this hot, and the compressor wears out early. Usual causes are high superheat from a low charge or a restriction, a dirty condenser, or a high compression ratio. Fix the cause soon and check that the line cools down.',
  ],
  other: OUTDOOR,
};

/**
 * Without a heading, since it is used in two ways: as the paragraph under a title for measured
 * air, and behind a heading and a line break for the temperature from a weather station. It
 * describes cooling, where the outdoor air takes heat up.
 */
const AMBIENT =
  'Outdoor air carries away the heat of the condenser: the warmer it is, the higher the head pressure and the lower the capacity. It also sets how dense the air is, and with that how much air the blower must move to equal the standard airflow. Measure it in the shade, where the air enters the condenser.';

/**
 * One object for all three bands, because the text explains an influence on the system and not a
 * finding about it.
 */
const OUTDOOR_AIR_IN_COOLING: Explanation = ['Ambient or outdoor conditions', AMBIENT];
/**
 * The effect turns round in heating: cold air lowers suction pressure and capacity, whereas in
 * cooling warm air is what costs capacity. The probe moves with it, from the inlet of the
 * condenser to that of the outdoor coil.
 */
const OUTDOOR_AIR_IN_HEATING: Explanation = [
  'Ambient or outdoor conditions',
  'In heating the outdoor air gives the system its heat: the colder it is, the lower the suction pressure and the capacity. In mild air the system gives more heat than the house needs, and its head pressure runs high. Measure it in the shade, where the air enters the outdoor coil.',
];

/**
 * The interface demands low, high and other, so the same text fills them. The heating set names
 * all three as well, because a band left out would have no replacement for the cooling text.
 */
export const OUTDOOR_AIR: Explanations = {
  low: OUTDOOR_AIR_IN_COOLING,
  high: OUTDOOR_AIR_IN_COOLING,
  other: OUTDOOR_AIR_IN_COOLING,
  heating: { low: OUTDOOR_AIR_IN_HEATING, high: OUTDOOR_AIR_IN_HEATING, other: OUTDOOR_AIR_IN_HEATING },
};

/**
 * The empty title lets the remark in italics come first, so the reader learns that the value is
 * not used in the calculation before reading what outdoor air does. The heading is therefore part
 * of the second paragraph.
 */
export const STATION_TEMPERATURE: Explanation = [
  '',
  '<em>This temperature comes from a weather station. The app does not calculate with it.</em>',
  `<strong>Ambient or outdoor conditions</strong><br>${AMBIENT}`,
];

/**
 * Renders as one paragraph without a heading, because the title is empty. The text names the
 * single case in which the value matters to the test: a desert with no humidity measured indoors.
 */
export const STATION_HUMIDITY: Explanation = [
  '',
  'Outdoor humidity hardly matters for this test: only in a desert, where nobody has measured the humidity indoors, does it tell how far a sound system may cool the air. It is recorded for later: it helps to judge how the equipment is set up, whether an economizer pays, and whether leaky ducts draw in damp air.',
];

/**
 * Gauge pressure plus this value is the absolute pressure that fixes the saturation temperature.
 * With 118 psi on the gauge that makes 132.7 at sea level, but about 130.2 at 5,000 ft, where the
 * air weighs some 12.2 psi, so a wrong elevation shifts superheat and subcooling as well.
 */
export const ATMOSPHERE: Explanation = [
  '',
  'The weight of the air at your location. The app uses it to work out how dense the air is, and to match gauge pressures to the right temperatures, since gauges read against the air around them. If it looks wrong, check the elevation and the sea level setting.',
];

/**
 * A blower moves much the same volume at any height, but less mass. At 5,000 ft the air pressure
 * is about 83% of that at sea level, so at equal temperature 1,200 CFM carries only as much air as
 * about 1,000 CFM does down there.
 */
export const ELEVATION: Explanation = [
  '',
  'Air gets thinner with height, so the same blower moves fewer pounds of air and the system delivers less. The app corrects airflow and capacity for that. If the elevation is off, check that location services are on.',
];
