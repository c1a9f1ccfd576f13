/** The sign of each instrument family by the source label that its driver writes. */
const PICTURES = {
  'Velnor Model 410M': 'velnor_logo.png',
  'Tarnic Model 410C': 'tarnic_icon.png',
  Testo: 'testo_logo.png',
  Fieldpiece: 'fp.png',
  'UEi HUB': 'uei-hub.png',
  'Sporlan Pro/R': 'sporlan_pro_logo.png',
  'Sporlan Legacy': 'sporlan_legacy_logo.png',
  DozidadUzede: 'zevar-icon.jpg',
} as const;

export type Family = keyof typeof PICTURES;

const ALL = Object.keys(PICTURES) as Family[];
const without = (...others: Family[]): Family[] => ALL.filter((family) => !others.includes(family));

/** Which families can supply a reading, by what it measures. */
export const FAMILIES = {
  line: ALL,
  /** The thermostat vendor's sensors measure air only. */
  pressure: without('DozidadUzede'),
  air: without('Sporlan Pro/R', 'Sporlan Legacy'),
  humidity: without('Sporlan Pro/R', 'Sporlan Legacy', 'DozidadUzede'),
} as const;

export function familyPicture(source: string | null | undefined, members: readonly Family[]): string | undefined {
  const family = members.find((member) => member === source);
  return family && `assets/img/${PICTURES[family]}`;
}
