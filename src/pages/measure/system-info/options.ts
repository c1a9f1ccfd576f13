/*
 * Holds the choices and the entry descriptions for the system's settings, from which a form builds
 * its rows. Most are plain constants. The electrical choices and the targets are functions,
 * because they depend on the phases and on the metering device.
 */
import type { Choice } from '../../../components/entries/choices';
import { blowersFor, PHASES, voltagesFor } from '../shared/phase-choices';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';

/**
 * These strings are stored and compared as they stand: 'Mini-split' triggers the airflow change
 * and 'Split' shows the installation block, so a new spelling has to be carried through there.
 */
export const SYSTEM_TYPES = ['Split', 'Package', 'Mini-split'];

/** Tons */
export const TONNAGES =
  '.5 .75 1 1.5 2 2.5 3 3.5 4 5 6 7 7.5 8 8.5 10 12 12.5 14 15 16 17.5 20 25 30 35 40 50 60 70 75 80'.split(' ');

/** Here a voltage that is named by one number shows it. */
const voltages = (phase: string | null | undefined): readonly Choice<string>[] =>
  voltagesFor(phase).map(({ value, text }) => ({ value, text: ['208', '240'].includes(value) ? value : text }));

/** What the phases of the two units leave to choose from. */
export const electricalChoices = ({ phase, phase_ahu }: Pick<RAVAzedavo, 'phase' | 'phase_ahu'>) =>
  [
    { field: 'phase', label: 'Condensing Unit Phase', options: PHASES },
    { field: 'voltage_nominal', label: 'Condensing Unit Voltage', options: voltages(phase) },
    { field: 'phase_ahu', label: 'Air Handler Phase', options: PHASES },
    { field: 'voltage_nominal_ahu', label: 'Air Handler Voltage', options: voltages(phase_ahu) },
    {
      field: 'blower_motor_type',
      label: 'Blower Motor Type',
      options: blowersFor(phase_ahu),
    },
  ] as const;

/**
 * The key names a field among the engine's targets, and the example only fills the placeholder, as
 * in "i.e. 10".
 */
const SUPERHEAT = {
  key: 'superheat_non_fixed',
  label: 'Superheat Target',
  kind: 'temperature_differential1',
  example: 10,
} as const;
/**
 * It has no key or example, because these differ by device: 10 in the non-fixed field, 15 in the
 * fixed one.
 */
const SUBCOOLING = { label: 'Subcooling Target', kind: 'temperature_differential1' } as const;
const STATIC_PRESSURE = {
  key: 'pressure_static_total_external',
  label: 'TESP Target',
  kind: 'pressurestatic2',
  example: 0.5,
} as const;
const VALVE_TARGETS = [
  SUPERHEAT,
  { ...SUBCOOLING, key: 'subcooling_non_fixed', example: 10 },
  STATIC_PRESSURE,
] as const;
/**
 * Superheat is left out here, and subcooling goes to a field of its own, so the two kinds of
 * device don't overwrite each other's target.
 */
const FIXED_DEVICE_TARGETS = [{ ...SUBCOOLING, key: 'subcooling_fixed', example: 15 }, STATIC_PRESSURE] as const;

/** With a fixed metering device, the superheat's target follows from the air and is not entered. */
export const targetEntries = (fixedDevice: boolean) => (fixedDevice ? FIXED_DEVICE_TARGETS : VALVE_TARGETS);

/**
 * The value 'AHRI' decides whether the ratings with a standard figure are shown as fixed or can be
 * entered.
 */
export const RATING_CONDITIONS: Choice<string>[] = [
  { value: 'AHRI', text: 'AHRI Conditions' },
  { value: 'Custom', text: 'Custom Extended' },
];

/** `ahri`: what the standard fixes, in °F. */
export const RATINGS = [
  { field: 'outdoor_dry_bulb_rated', label: 'Outdoor', kind: 'temperature1', example: 95, ahri: '95' },
  {
    field: 'temperature_entering_dry_bulb_rated',
    label: 'Return Dry Bulb',
    kind: 'temperature1',
    example: 80,
    ahri: '80',
  },
  {
    field: 'temperature_entering_wet_bulb_rated',
    label: 'Return Wet Bulb',
    kind: 'temperature1',
    example: 67,
    ahri: '67',
  },
  { field: 'airflow_rated', label: 'Rated Airflow', kind: 'airflow0', example: 800, ahri: null },
  { field: 'capacity_rated', label: 'Rated Capacity', kind: 'capacity0', example: 23900, ahri: null },
  { field: 'capacity_sensible_rated', label: 'Rated Sensible', kind: 'capacity0', example: 18900, ahri: null },
  { field: 'capacity_latent_rated', label: 'Rated Latent', kind: 'capacity0', example: 5000, ahri: null },
  { field: 'sensible_heat_ratio_rated', label: 'Rated SHR', kind: undefined, example: '0.70', ahri: null },
] as const;

export const LINE_SET_LOCATIONS = ['Attic', 'Basement', 'Underground'];
/** Inches */
export const LIQUID_LINES = '1/4 5/16 3/8 1/2 5/8 3/4 7/8 1-1/8'.split(' ');
/**
 * The list is split at spaces, so a mixed number needs its hyphen: "1-1/8" stays one choice.
 */
export const SUCTION_LINES = '3/8 1/2 5/8 3/4 7/8 1-1/8 1-1/4 1-3/8 1-1/2 1-5/8 1-7/8 2 2-1/2 3'.split(' ');
