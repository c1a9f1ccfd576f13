interface ProbeSign {
  /** Explains the letters on its icon in reports. */
  name: string;
  letters: string;
  /** Its icon in reports. */
  icon: string;
  /** Its icon on the screen. */
  picture: string;
  /** Whether its probes also measure air; all measure refrigerant. */
  air?: 'return' | 'everywhere';
}

/** The families of probes, by the label under which their readings stand in the engine and in saved tests. */
export const PROBES = {
  Testo: { name: 'Testo', letters: 'Te', icon: 'testo.png', picture: 'testo_logo.png', air: 'everywhere' },
  Fieldpiece: { name: 'Fieldpiece', letters: 'Fi', icon: 'fieldpiece.png', picture: 'fp.png', air: 'everywhere' },
  'UEi HUB': { name: 'UEi HUB', letters: 'UE', icon: 'uei.png', picture: 'uei-hub.png', air: 'everywhere' },
  'Velnor Model 410M': {
    name: 'Velnor Model 410M',
    letters: 'Ve',
    icon: 'velnor.png',
    picture: 'velnor_logo.png',
    air: 'everywhere',
  },
  'Tarnic Model 410C': {
    name: 'Tarnic Model 410C',
    letters: 'Ta',
    icon: 'tarnic.png',
    picture: 'tarnic_icon.png',
    air: 'everywhere',
  },
  'Sporlan Pro/R': {
    name: 'Sporlan Pro/R',
    letters: 'Sp',
    icon: 'sporlan-pro.png',
    picture: 'sporlan_pro_logo.png',
    air: 'return',
  },
  'Sporlan Legacy': {
    name: 'Sporlan, first generation',
    letters: 'S1',
    icon: 'sporlan-legacy.png',
    picture: 'sporlan_legacy_logo.png',
  },
} as const satisfies Record<string, ProbeSign>;
export type ProbeSource = keyof typeof PROBES;

const measuring = (...air: ProbeSign['air'][]): readonly ProbeSource[] =>
  (Object.keys(PROBES) as ProbeSource[]).filter((label) => air.includes((PROBES[label] as ProbeSign).air));

/** Probes for the pressures and temperatures of the refrigerant lines. */
export const REFRIGERANT_PROBES = measuring('everywhere', 'return', undefined);
export const RETURN_AIR_PROBES = measuring('everywhere', 'return');
export const AIR_PROBES = measuring('everywhere');

/** A thermostat's sensors measure air and lines, but neither humidity nor pressure. */
export const THERMOSTAT = 'DozidadUzede';
