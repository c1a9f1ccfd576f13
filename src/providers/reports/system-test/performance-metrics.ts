/*
 * Draws the bottom panel for a gas-fired appliance, with pressures in the first column and air and
 * energy values in the second. Tables of rules name the field of the high fire and, where there is
 * one, of the low fire; `stagedRow` turns a rule into a row, and a two-stage appliance gets both
 * values in it. Heights are fixed except for the drafts, which close up to those that have a
 * value.
 */
import type { Loose } from '../../engine/formulas/presence';
import type { HeatingKey } from '../../engine/state/heating-keys';
import { picture, text, type Mark } from '../paper/drawing';
import { onScreen, withUnits } from '../values';
import { bothStages, isTaken, MANIFOLD, stagedText, takenKey, type StagedRule } from './firing';
import {
  BOTTOM_HEADING,
  firstColumn,
  HEAD_TYPE,
  heading,
  NOTE_SIZE,
  panel,
  rowMarks,
  secondColumn,
  type PlacedRow,
  type Report,
  type Slot,
} from './section';

interface PlacedRule extends StagedRule {
  /**
   * May differ from the key that is read: the manifold rule looks for 'pressure_manifold_after'
   * first but has 'pressure_manifold' as its range.
   */
  range?: HeatingKey;
  y: number;
}

/**
 * The inlet pressure has no `lowFire`, so it prints a single value even with two stages.
 */
const PRESSURES: PlacedRule[] = [
  { label: 'Inlet Pressure:', key: 'pressure_fuel', as: 'pressurestatic3', range: 'pressure_fuel', y: 4.865 },
  {
    label: 'Manifold Press.:',
    ...MANIFOLD,
    as: 'pressurestatic2',
    range: 'pressure_manifold',
    y: 5.2,
  },
  {
    label: 'TESP:',
    key: 'pressure_static_total_external',
    lowFire: 'pressure_static_total_external_low_fire',
    as: 'pressurestatic3',
    range: 'pressure_static_total_external',
    y: 5.5,
  },
];
/** Printed below the others, each only with a value in one of the stages. */
const DRAFTS: StagedRule[] = [
  { label: 'CAZ Pressure (Pa):', key: 'pressure_caz', lowFire: 'pressure_caz_low_fire', as: '3' },
  { label: 'Draft:', key: 'draft', lowFire: 'draft_low_fire', as: 'pressurestatic3' },
  { label: 'Induced Draft:', key: 'draft_induced', lowFire: 'draft_induced_low_fire', as: 'pressurestatic3' },
];
const DRAFTS_FROM = 5.8;
const DRAFT_STEP = 0.3;

/**
 * The jump from 5.665 to 6.37 leaves room for the energy heading at 5.965 and the rated input at
 * 6.17, which are set elsewhere.
 */
const AIR: PlacedRule[] = [
  {
    label: 'Temp Rise:',
    key: 'temperature_rise',
    lowFire: 'temperature_rise_low_fire',
    as: 'temperature_differential_report',
    lowFireAs: 'temperature_differential1',
    range: 'temperature_rise',
    y: 5.065,
  },
  {
    label: 'Return Air ({°T}):',
    key: 'temperature_return',
    lowFire: 'temperature_return_low_fire',
    as: 'temperature1',
    y: 5.265,
  },
  {
    label: 'Supply Air ({°T}):',
    key: 'temperature_supply',
    lowFire: 'temperature_supply_low_fire',
    as: 'temperature1',
    y: 5.465,
  },
  { label: 'Airflow:', key: 'airflow', lowFire: 'airflow_low_fire', as: 'airflow', y: 5.665 },
  { label: 'Meter Input:', key: 'gas_input', lowFire: 'gas_input_low_fire', as: 'capacity0', y: 6.37 },
  { label: 'Heat Output:', key: 'gas_output', lowFire: 'gas_output_low_fire', as: 'capacity0', y: 6.57 },
];

/**
 * `judged` names the reading that is printed for the high fire, found with the same `takenKey`
 * that `stagedText` uses. If only 'pressure_manifold_before' was read, that key is passed on.
 */
const stagedRow = (report: Report, rule: PlacedRule): PlacedRow => ({
  label: rule.label,
  value: stagedText(report, rule, report.settings),
  range: rule.range,
  judged: [takenKey(report.test, rule)],
  y: rule.y,
});

/**
 * The drafts are filtered before they are numbered, so absent ones leave no gap. With only
 * 'Draft:' and 'Induced Draft:' taken, these stand at 5.8 and 6.1; all three end at 6.4.
 */
const pressureRows = (report: Report): PlacedRow[] => [
  ...PRESSURES.map((rule) => stagedRow(report, rule)),
  ...DRAFTS.filter((rule) => isTaken(report, rule)).map((rule, at) =>
    stagedRow(report, { ...rule, range: rule.key, y: DRAFTS_FROM + at * DRAFT_STEP }),
  ),
];

function airRows(report: Report): PlacedRow[] {
  const { test, equipment = {}, settings } = report;
  const rated = (btu: Loose): string => onScreen(btu, 'capacity0', settings);
  // The rated input for low fire is passed as a function, so it is formatted only for equipment
  // with a second stage.
  return [
    {
      label: 'Temp Rise Target:',
      value: onScreen(test.targets?.temperature_rise, 'temperature_differential_report', settings),
      range: 'temperature_rise',
      y: 4.865,
    },
    {
      label: 'Rated Input:',
      value: bothStages(equipment, rated(equipment.gas_input_rated), () => rated(equipment.gas_input_rated_low_fire)),
      y: 6.17,
    },
    ...AIR.map((rule) => stagedRow(report, rule)),
  ];
}

export function performanceMetrics(report: Report, slot: Slot): Mark[] {
  const [left, right] = [firstColumn(slot), secondColumn(slot)];
  const { units } = report.settings;
  // The small note on the order of the stages sits at 5.32, between the manifold pressure at 5.2
  // and TESP at 5.5, and is drawn for single-stage equipment too.
  return [
    panel(slot),
    picture('leaf.jpg', slot.xOrigin, slot.yOrigin, 2, 2),
    heading(slot, BOTTOM_HEADING, 'Performance Metrics'),
    text(left.left, 4.66, withUnits('Pressures ({SP}):', units), HEAD_TYPE),
    ...pressureRows(report).flatMap((row) => rowMarks(report, left, row)),
    text(left.left, 5.32, '(1st Stage / 2nd Stage)', { size: NOTE_SIZE }),
    text(right.left, 4.66, 'Air-side Performance:', HEAD_TYPE),
    text(right.left, 5.965, withUnits('Energy ({C}):', units), HEAD_TYPE),
    ...airRows(report).flatMap((row) => rowMarks(report, right, row)),
  ];
}

/**
 * A constant is enough here because no row goes below 6.57, the height of 'Heat Output:',
 * whichever drafts are printed.
 */
export const NOTES_BELOW_METRICS = 6.92;
