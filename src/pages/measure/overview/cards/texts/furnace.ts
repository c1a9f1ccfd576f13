/*
 * Keeps the help texts for the readings of a furnace or boiler in one keyed table, in the
 * title-first shape that explanationMarkup turns into a bold heading and paragraphs. The strings
 * are put together once, when the module loads: the carbon dioxide limits are read from the
 * furnace target data at that moment, and the manifold text is built first because two keys of the
 * table use it. A key has a single text whatever the reading is, so causes of low and of high
 * values stand side by side in it. The strings are markup and are not escaped on the way, so
 * special characters are written as entities.
 */
import { MOST_CARBON_DIOXIDE } from '../../../../../providers/engine/targets/furnace-zones';
import type { Explanation } from './explanation';

/**
 * Kept as a bare paragraph without a heading, because the two manifold entries below put the
 * heading in different places. Wording that is changed here changes in both. The altitude rule
 * counts only the height above 2,000 ft: at 5,000 ft that is three steps of 1,000 ft, so about 12%
 * comes off, and a nameplate of 100,000 Btu/h leads to a real input near 88,000. The last two
 * sentences are the exception for condensing boilers: there the steps before them do not apply, as
 * the pressure behind the valve follows the fan.
 */
const MANIFOLD =
  'Set the gas pressure so that the furnace burns its rated input, and stay within the range on the rating plate. Clock the meter to see the real input: it should come close to the nameplate, less about 4% for every 1,000 ft (300 m) above 2,000 ft (600 m). If the pressure has to leave its range to get there, check the orifices and the inlet pressure. The valve of most condensing boilers follows their fan: the pressure behind it is near zero, and is not to be set.';
/**
 * The form with the heading in the title slot: explanationMarkup makes one bold paragraph of it
 * and a second paragraph of the text. The type annotation checks the pair here, where it is
 * written, and not only inside the table. The entry manifoldAgain does not reuse this constant. It
 * builds its own paragraph from the same text, with the bold heading and a line break in front, so
 * that the paragraph still names its quantity when it is used without the title.
 */
const MANIFOLD_TEXT: Explanation = ['Manifold Pressure', MANIFOLD];

/**
 * The closing "as const satisfies" checks that every entry has a title and string paragraphs, yet
 * keeps the exact keys, so a misspelt key fails to compile; a plain Record annotation would accept
 * any string. An empty title, as in co, leaves out the heading paragraph. Butane's limit is typed
 * in by hand, while the other three follow the imported table. Mind the two kinds of conversion: a
 * difference is only scaled, so 200 °F more is about 110 K more, but a reading is shifted first,
 * so 60 °F is (60 - 32) × 5/9, about 16 °C.
 */
export const FURNACE_TEXTS = {
  coaf: [
    'COaf (Appliance Safety)',
    'This is the carbon monoxide as if no extra air diluted the flue gas, so appliances can be compared whatever their air setting. It is higher than the raw reading until the excess air nears zero. If it rises while you watch, shut the burner down and check the flame, the air supply and the heat exchanger.',
  ],
  efficiencyGross: [
    'Efficiency (Gross)',
    'This is how much of the heat in the fuel stays out of the flue, as the analyzer sees it. It is not the seasonal AFUE, but comes close to it on condensing appliances, whose gain from condensing is included. If it is low, look at excess air and stack temperature.',
  ],
  efficiencyNet: [
    'Efficiency (Net)',
    'This is the combustion efficiency without the heat that condensing water gives back, so it reads higher than the gross value. It is not the seasonal AFUE. Use it to compare the same burner before and after your work.',
  ],
  co: [
    '',
    'This is the carbon monoxide as the sensor reads it, without correction. Some codes ask for this value. Much air thins it, and lowers the limit. Watch it from the start: a reading beyond the range harms the sensor, so take the probe out and let it clear in fresh air.',
  ],
  excessAir: [
    'Excess Air (Appliance Efficiency)',
    'This is the air beyond what the flame needs, and it says the most about efficiency; 20 to 50% is usual, and more at low fire. A high value carries heat up the flue: at high fire the burner is often under-fired, so check the gas pressure and clock the meter. A low value risks carbon monoxide from over-firing, too little primary air or a restricted vent.',
  ],
  combustionAir: [
    'Combustion Air Temperature',
    'Measure it where the air enters the burner; on sealed combustion put a second probe into the intake. It serves only to calculate the efficiency. If it is wrong, the efficiency is too.',
  ],
  stack: [
    'Stack Temperature',
    'Measure it in the middle of the flue, ahead of any draft hood, at the hottest point. On non-condensing appliances it should lie well above the supply temperature, or water condenses in the flue and eats it; expect 200 to 300 &deg;F (110 to 170 K) more with a draft hood and 100 to 200 &deg;F (55 to 110 K) more with an inducer. Condensing appliances stay close to the return temperature. If it is high, check for over-firing and low airflow.',
  ],
  dewPoint: [
    'Dew Point',
    'Below this temperature the water in the flue gas turns liquid. A condensing appliance should run below it, any other must stay above it, or the flue rusts. Compare it with the stack temperature.',
  ],
  oxygen: [
    'Oxygen',
    'This is the oxygen left after the flame. Safety, efficiency and excess air are all worked out from it, so a steady, believable value comes first. If it drifts or stands above 15%, look for a leaking probe hose or air drawn in ahead of the probe. At low fire a sound burner leaves more of it than at high fire.',
  ],
  carbonDioxide: [
    'Carbon Dioxide',
    'The more carbon dioxide, the less useless air goes through the burner, and the better the efficiency; at low fire there is less of it. Each fuel has a highest possible value:',
    `<ul><li>Natural gas: ${MOST_CARBON_DIOXIDE['Natural Gas']}%</li><li>Propane: ${MOST_CARBON_DIOXIDE.Propane}%</li><li>Butane: 14.1%</li><li>Heating oil: ${MOST_CARBON_DIOXIDE.Oil}%</li></ul>`,
    'Stay below it with some margin: close to the limit carbon monoxide rises quickly.',
  ],
  outdoorAir: [
    'Outdoor Air',
    'The app uses the outdoor temperature for the density of the air and for the least draft the flue must have. The colder it is outside, the stronger a warm flue pulls.',
  ],
  targetManifold: [
    'Target Manifold Pressure',
    'This target appears once you have measured the manifold pressure and clocked the gas meter. It tells you where to set the pressure so that the furnace burns its rated input. No target is shown if the valve cannot be set that far: clock the meter again, and check the orifices.',
  ],
  manifold: MANIFOLD_TEXT,
  manifoldAgain: ['Manifold Pressure', `<strong>Manifold Pressure</strong><br>${MANIFOLD}`],
  gasInput: [
    'Gas Input',
    'This is how much heat the burner takes in each hour. Adjust it to the nameplate, and less at altitude, where the air is thin. Too much overheats the furnace, too little wastes fuel and makes the flue condense.',
  ],
  gasInputMeasured: [
    'Gas Input',
    'For gas this comes from the heat content of the fuel and the time the meter took for one turn; for oil from the nozzle size and the pump pressure. If it is off, time the meter again with every other gas appliance switched off.',
  ],
  ratedInput: [
    'Rated Input',
    'Read this from the data plate of the appliance. Above 2,000 ft (600 m) it must be reduced, since thin air carries less oxygen to the flame. All other input values are compared with it.',
  ],
  supply: [
    'Supply Temperature',
    'The data plate gives the highest supply temperature allowed; above it the limit switch opens. High values come from low airflow, a dirty filter or coil, or over-firing. The right range is the return temperature plus the allowed rise.',
  ],
  return: [
    'Return Temperature',
    'The temperature rise is counted from here. Return air below about 60 &deg;F (16 &deg;C) can make the primary heat exchanger condense and rust; very warm return air raises the stack temperature. If it is odd, look for a leaking return duct.',
  ],
  rise: [
    'Temperature Rise',
    'This is how much the furnace warms the air; the data plate gives the range. Set a non-condensing furnace to the middle or the upper half, so that its flue stays dry, and a condensing one to the lower half, where it gains the most. More airflow lowers the rise.',
  ],
  airflow: [
    'Airflow',
    'The app works this out from the gas input, the efficiency and the temperature rise. Put the supply probe where it cannot see the heat exchanger: radiant heat makes the rise look larger and the airflow smaller.',
  ],
  inlet: [
    'Inlet Pressure',
    'This is the gas pressure ahead of the valve. Between the lowest and the highest value on the data plate the manifold pressure can be set; outside it cannot. Measure with all gas appliances running, then with all of them off.',
  ],
  draft: [
    'Draft',
    'Draft is the pull that takes the flue gases outside; without it they spill into the room, first at the draft hood of an atmospheric appliance. Under the ANSI standards an appliance has five minutes to prove its draft. Draft rises as the flue warms up, so read it when it is steady. The analyzer keeps the reading for its flue gas screen and its printout.',
  ],
  inducedDraft: [
    'Induced Draft',
    'Measure it between the inducer and the pressure switch. It should be clearly stronger than the setting of the switch, or the burner drops out in a gust of wind. A low value points to a blocked vent, a plugged drain or a weak inducer; a high one to a restriction at the heat exchanger or the intake.',
  ],
  caz: [
    'CAZ Pressure',
    'This is the pressure in the combustion air zone, the room the appliance takes its air from, against outdoors. Measure the worst case: every exhaust fan and the dryer on, doors closed. If fans pull the room too low, flue gases spill into the house, so give it more air before you leave.',
  ],
  tesp: [
    'Total External Static Pressure',
    'This is the resistance the blower works against. With the fan table it gives the airflow, and it shows restrictions in the ducts. Compare it with the rated value; if it is higher, start with the filter and the coil.',
  ],
  output: [
    'Heat Output',
    'This is the heat that reaches the house: the gas input times the combustion efficiency. If it is below the data plate, check the input first, then the efficiency.',
  ],
} as const satisfies Record<string, Explanation>;
