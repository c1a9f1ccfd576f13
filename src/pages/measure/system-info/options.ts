import type { Choice } from '../../../components/entries/choices';

export const SYSTEM_TYPES = ['Split', 'Package', 'Mini-split'];

/** Tons */
export const TONNAGES =
  '.5 .75 1 1.5 2 2.5 3 3.5 4 5 6 7 7.5 8 8.5 10 12 12.5 14 15 16 17.5 20 25 30 35 40 50 60 70 75 80'.split(' ');

export const PHASES = ['Single', 'Three'];

const [V120, V208, V240, V480, V575]: Choice<string>[] = [
  { value: '120', text: '115/120' },
  { value: '208', text: '208' },
  { value: '240', text: '240' },
  { value: '480', text: '460/480' },
  { value: '575', text: '575/600' },
];
const ANY_PHASE = [V208, V240];
const SINGLE_PHASE = [V120, V208, V240];
const THREE_PHASE = [V208, V240, V480, V575];

export function voltages(phase: string | null | undefined): readonly Choice<string>[] {
  if (phase === 'Single') return SINGLE_PHASE;
  return phase === 'Three' ? THREE_PHASE : ANY_PHASE;
}

const THREE_PHASE_BLOWERS = ['Three Phase'];
const BLOWERS = ['PSC', 'ECM', 'X13'];

export const blowerTypes = (phase: string | null | undefined): readonly string[] =>
  phase === 'Three' ? THREE_PHASE_BLOWERS : BLOWERS;

export const RATING_CONDITIONS: Choice<string>[] = [
  { value: 'AHRI', text: 'AHRI Conditions' },
  { value: 'Custom', text: 'Custom Extended' },
];

/** Entries in the engine's own units. `ahri`: what the standard fixes. */
export const RATINGS = [
  { field: 'outdoor_dry_bulb_rated', label: 'Outdoor', unit: '\u00B0F', example: 95, ahri: '95' },
  { field: 'temperature_entering_dry_bulb_rated', label: 'Return Dry Bulb', unit: '\u00B0F', example: 80, ahri: '80' },
  { field: 'temperature_entering_wet_bulb_rated', label: 'Return Wet Bulb', unit: '\u00B0F', example: 67, ahri: '67' },
  { field: 'airflow_rated', label: 'Rated Airflow', unit: 'SCFM', example: 800, ahri: null },
  { field: 'capacity_rated', label: 'Rated Capacity', unit: 'Btu/hr', example: 23900, ahri: null },
  { field: 'capacity_sensible_rated', label: 'Rated Sensible', unit: 'Btu/hr', example: 18900, ahri: null },
  { field: 'capacity_latent_rated', label: 'Rated Latent', unit: 'Btu/hr', example: 5000, ahri: null },
  { field: 'sensible_heat_ratio_rated', label: 'Rated SHR', unit: undefined, example: '0.70', ahri: null },
] as const;

export const LINE_SET_LOCATIONS = ['Attic', 'Basement', 'Underground'];
/** Inches */
export const LIQUID_LINES = '1/4 5/16 3/8 1/2 5/8 3/4 7/8 1-1/8'.split(' ');
export const SUCTION_LINES = '3/8 1/2 5/8 3/4 7/8 1-1/8 1-1/4 1-3/8 1-1/2 1-5/8 1-7/8 2 2-1/2 3'.split(' ');
