/**
 * Describes a calculator for a list: its name, a line about it, and the link that selects its
 * calculation. CALCULATIONS is a record over these links, so a link added here does not compile
 * until it has a calculation there.
 */
export interface Calculator {
  name: string;
  desc: string;
  /** The name by which the calculators' page tells them apart. */
  link: 'psy' | 'pt' | 'eer' | 'tts' | 'tth' | 'wbt' | 'tsh';
}

/**
 * Builds a new array with new objects on each call, so a caller that alters its copy leaves others
 * alone. No link occurs twice.
 */
export const getCalculators = (): Calculator[] => [
  { name: 'Psychrometrics Engine', desc: 'Calculate system performance.', link: 'psy' },
  { name: 'Refrigerant P/T Chart', desc: 'Calculate saturation temperatures.', link: 'pt' },
  { name: 'System Efficiency Calculator', desc: 'Calculate EER of a system.', link: 'eer' },
  {
    name: 'Target Temperature Split (Cooling)',
    desc: 'Calculate target temperature split of an air conditioning system.',
    link: 'tts',
  },
  {
    name: 'Target Temperature Split (H/P Heating)',
    desc: 'Calculate target temperature split of a heat pump in heating mode.',
    link: 'tth',
  },
  { name: 'Wet Bulb Calculator', desc: 'Calculate Wet Bulb Temperature using %Relative Humidity.', link: 'wbt' },
  {
    name: 'Target Superheat Calculator (Fixed M/D)',
    desc: 'Calculate target superheat on a system with a fixed metering device.',
    link: 'tsh',
  },
];
