/**
 * Holds the formulas of the education pages as plain text: nothing here calculates. formulaList
 * builds a new array at each call, which ResourcesPage lists and searches by name and
 * ResourcesViewPage shows one entry at a time. The spec beside it reads the same text, evaluates
 * the right side of each formula and looks for the example's result in the description, so the
 * wording is bound to a form. An entry that changes has to change together with its example in the
 * spec, and a new one takes the same place in both.
 */
export interface Formula {
  /**
   * Serves as the text of the row, the title of the page and the key by which the spec finds the
   * entry. It must be unique, since that search stops at the first match.
   */
  name: string;
  /**
   * One equals sign with a blank on each side, then only numbers, brackets, the signs + − × ÷ ²
   * and names. A quantity keeps the same wording wherever it occurs in the formula, because the
   * spec puts in its value by text. The presence of this key is also how bodyOf and the view page
   * tell a formula from a term or a tip.
   */
  formula: string;
  /**
   * Must contain the example's result as the spec writes it, rounded and with its unit: 1.12 × 14
   * − 0.02 × 196 is 11.76, so the text says 11.8. The view page binds it as HTML, so a < or & in
   * it would be read as markup.
   */
  description: string;
}

/** The numbers of each example belong to the formula above it. Atmosphere: psia; pressures: psig; temperatures: °F. */
export const formulaList = (): Formula[] => [
  {
    name: 'Superheat',
    formula: 'Superheat = suction line temperature − dew point',
    description:
      'The dew point belongs to the suction pressure. A line of 55 °F at a dew point of 45 °F has 10 °F of superheat.',
  },
  {
    name: 'Subcooling',
    formula: 'Subcooling = bubble point − liquid line temperature',
    description:
      'The bubble point belongs to the liquid pressure. A line of 95 °F at a bubble point of 105 °F has 10 °F of subcooling.',
  },
  {
    name: 'Approach',
    formula: 'Approach = liquid line temperature − outdoor air temperature',
    description: 'Liquid of 95 °F on a day of 88 °F has an approach of 7 °F.',
  },
  {
    name: 'Compression Ratio',
    formula: 'Ratio = (discharge pressure + atmosphere) ÷ (suction pressure + atmosphere)',
    description:
      'Gauges count from the atmosphere, so it is added: 14.7 psi at sea level. 350 psig over 118 psig make a ratio of 2.75.',
  },
  {
    name: 'Temperature Split',
    formula: 'Split = return air temperature − supply air temperature',
    description: 'Air that enters at 75 °F and leaves at 55 °F has a split of 20 °F.',
  },
  {
    name: 'Estimated Airflow',
    formula: 'CFM = 400 × tons × (2 − split ÷ target split)',
    description:
      'The app’s estimate while no airflow is measured. A 3-ton system with a split of 22 °F against a target of 20 °F moves about 1,080 CFM.',
  },
  {
    name: 'Standard Airflow',
    formula: 'SCFM = ACFM × air density ÷ 0.075',
    description: 'In lb/ft³. 1,200 ACFM at a density of 0.0625 lb/ft³, as in the mountains, are 1,000 SCFM.',
  },
  {
    name: 'Sensible Capacity',
    formula: 'Btu/h = 1.08 × SCFM × split',
    description: 'The heat that changes the air temperature. 1,200 SCFM with a split of 20 °F carry 25,920 Btu/h.',
  },
  {
    name: 'Total Capacity',
    formula: 'Btu/h = 4.5 × SCFM × enthalpy difference',
    description:
      'Sensible and latent heat together; enthalpies in Btu/lb. 1,200 SCFM with a difference of 6.5 Btu/lb carry 35,100 Btu/h.',
  },
  {
    name: 'Sensible Heat Ratio',
    formula: 'SHR = sensible capacity ÷ total capacity',
    description: '27,000 Btu/h out of 36,000 Btu/h are a ratio of 0.75.',
  },
  {
    name: 'Tons of Cooling',
    formula: 'Tons = capacity ÷ 12,000',
    description: 'In Btu/h. 36,000 Btu/h are 3 tons.',
  },
  {
    name: 'EER',
    formula: 'EER = capacity ÷ watts',
    description: 'In Btu/h, with the power of the whole system. 36,000 Btu/h for 3,000 W are an EER of 12.',
  },
  {
    name: 'EER from SEER',
    formula: 'EER = 1.12 × SEER − 0.02 × SEER²',
    description: 'An approximation for ratings. A SEER of 14 is an EER of about 11.8.',
  },
  {
    name: 'COP',
    formula: 'COP = capacity ÷ (3.413 × watts)',
    description: 'In Btu/h; each watt is worth 3.413 Btu/h. 34,130 Btu/h for 2,500 W are a COP of 4.',
  },
  {
    name: 'Fan Efficacy',
    formula: 'Watts per CFM = blower watts ÷ CFM',
    description: 'A blower that draws 600 W for 1,200 CFM needs 0.5 W per CFM.',
  },
  {
    name: 'Filter Face Velocity',
    formula: 'Feet per minute = 144 × CFM ÷ (length × width)',
    description: 'The sizes of the filter in inches. 1,000 CFM through 20 by 25 inches pass at 288 feet per minute.',
  },
  {
    name: 'Single-Phase Power',
    formula: 'Watts = volts × amps × power factor',
    description: '240 V and 10 A at a power factor of 0.95 are 2,280 W.',
  },
  {
    name: 'Three-Phase Power',
    formula: 'Watts = 1.732 × volts × amps × power factor',
    description: 'With the mean of the three voltages and of the three currents. 460 V and 10 A at 0.85 are 6,772 W.',
  },
  {
    name: 'Gas Input',
    formula: 'Btu/h = 3,600 × cubic feet × heat content ÷ seconds',
    description:
      'Clock the gas meter with only this appliance running. 2 cubic feet of gas with 1,050 Btu each, in 72 seconds, are 105,000 Btu/h.',
  },
  {
    name: 'Pressure Test',
    formula:
      'Test pressure = (start pressure + atmosphere) × (end temperature + 459.67) ÷ (start temperature + 459.67) − atmosphere',
    description:
      'What a tight system reads after its temperature has changed. 150 psig at 70 °F become 153.1 psig at 80 °F.',
  },
];
