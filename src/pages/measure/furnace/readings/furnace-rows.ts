import type { NumberKind } from '../../../../components/entries/unit-text';
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { FiringStage, FurnaceQuantity } from '../../../../providers/engine/state/heating-keys';
import { calculateTempRise, fillStaticPressures, handleManifoldPressure } from './follow-ups';
import * as buttons from './row-buttons';

/** A reading of a furnace as its row shows it. */
export interface FurnaceRow {
  /** Of the first stage; most have a second value for the low fire. */
  key:
    | FurnaceQuantity
    | 'co_ambient'
    | 'pressure_fuel'
    | 'pressure_static_return_external'
    | 'pressure_static_supply_external';
  hasLowFire?: boolean;
  label: string;
  /** Typed and shown in the user's unit. A reading without it is kept as it is typed. */
  kind?: NumberKind;
  /** Where that is not the kind. */
  shownAs?: DisplayKind;
  /** Where that is not the kind's. */
  unit?: string;
  /** Only read: it follows from others. */
  derived?: boolean;
  /** The instruments whose names the row shows, and those at low fire where they differ. */
  known: readonly string[];
  knownAtLowFire?: readonly string[];
  /** Runs whenever the entry is left. */
  left?: (engine: RAVAzedavo, stage: FiringStage) => void;
  buttons?: buttons.RowButtons;
  shown?: (heatType: string | undefined) => boolean;
}

const ANALYZER = ['Caldrix'];
const TESTED = ['Caldrix', 'Testo'];
const isTesto = (source: string): boolean => source === 'Testo';
const hasInducedDraft = (heatType = ''): boolean => ['90+ Furnace', '80+ Furnace'].includes(heatType);

const airTemperature = (key: 'temperature_supply' | 'temperature_return', label: string): FurnaceRow => ({
  key,
  hasLowFire: true,
  label,
  kind: 'temperature1',
  known: ['Caldrix', 'DozidadUzede', 'Testo'],
  knownAtLowFire: TESTED,
  left: calculateTempRise,
  buttons: buttons.probeCapture(key, isTesto),
});

const pressure = (key: FurnaceRow['key'], label: string, more: Partial<FurnaceRow>): FurnaceRow => ({
  key,
  label,
  kind: 'pressurestatic2',
  known: TESTED,
  ...more,
});

const ductPressure = (key: 'pressure_static_return_external' | 'pressure_static_supply_external', label: string) =>
  pressure(key, label, {
    hasLowFire: true,
    known: ['Testo'],
    left: fillStaticPressures,
    buttons: buttons.ductCapture(key),
  });

export const AMBIENT_ROWS: readonly FurnaceRow[] = [
  {
    key: 'co_ambient',
    label: 'Ambient CO',
    unit: 'ppm',
    shownAs: '0',
    known: ANALYZER,
    buttons: buttons.ambientTest,
  },
];

export const TEMPERATURE_ROWS: readonly FurnaceRow[] = [
  airTemperature('temperature_supply', 'Supply Dry Bulb'),
  airTemperature('temperature_return', 'Return Dry Bulb'),
  {
    key: 'temperature_rise',
    hasLowFire: true,
    label: 'Temperature Rise',
    kind: 'temperature_differential1',
    derived: true,
    known: [],
    buttons: buttons.temperatureTest,
  },
  { key: 'airflow', hasLowFire: true, label: 'Airflow', kind: 'airflow0', derived: true, known: [] },
];

export const PRESSURE_ROWS: readonly FurnaceRow[] = [
  pressure('pressure_fuel', 'Inlet Pressure', { buttons: buttons.inletTest }),
  pressure('pressure_manifold', 'Manifold Pressure', {
    hasLowFire: true,
    left: handleManifoldPressure,
    buttons: buttons.manifoldTest,
  }),
  pressure('draft', 'Draft', { hasLowFire: true, buttons: buttons.pressureTest('draft', 'draft') }),
  pressure('draft_induced', 'Induced Draft', {
    hasLowFire: true,
    buttons: buttons.pressureTest('draft_induced', 'draft_induced'),
    shown: hasInducedDraft,
  }),
  // In pascals, whatever the user's unit.
  pressure('pressure_caz', 'CAZ Pressure', {
    hasLowFire: true,
    kind: undefined,
    unit: 'Pa',
    shownAs: '1',
    buttons: buttons.pressureTest('pressure_caz', 'pressure'),
  }),
  ductPressure('pressure_static_return_external', 'RESP'),
  ductPressure('pressure_static_supply_external', 'SESP'),
  pressure('pressure_static_total_external', 'TESP', {
    hasLowFire: true,
    left: fillStaticPressures,
    buttons: buttons.pressureTest('pressure_static_total_external', 'pressure_differential'),
  }),
];
