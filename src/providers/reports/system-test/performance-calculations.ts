/*
 * Draws the bottom panel of performance figures, with capacities in the first column and air-side
 * values and energy efficiency in the second. Rows carry fixed heights instead of flowing, so a
 * line that moves must still clear its neighbours, headings and notes. How many lines end the
 * second column depends on the kind of system. `efficiencyRows` decides that, and
 * `notesBelowCalculations` calls it again to find where the notes of the test may begin.
 */
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import { isEntered, type Loose } from '../../engine/formulas/presence';
import type { TargetKey } from '../../engine/state/target-keys';
import { text, type Mark } from '../paper/drawing';
import { rightAligned } from '../paper/typeface';
import type { TestKey } from '../report-records';
import { capacityText, fanEfficacy, onScreen } from '../values';
import {
  BOTTOM_HEADING,
  comparisonOf,
  firstColumn,
  HEAD_TYPE,
  heading,
  isHeating,
  isRefrigeration,
  NOTE_SIZE,
  pair,
  panel,
  rowMarks,
  secondColumn,
  sectionPicture,
  type PlacedRow,
  type Report,
  type Slot,
} from './section';

/** Measured capacities; each has its share of the target below it. */
const CAPACITIES = [
  { label: 'Actual:', key: 'capacity_total', y: 5.5 },
  { label: 'Sensible:', key: 'capacity_sensible', y: 5.8 },
  { label: 'Latent:', key: 'capacity_latent', y: 6.1 },
] as const;
/**
 * Taken from the table itself, so that a capacity added there is accepted by `normalized` as well.
 */
type Capacity = (typeof CAPACITIES)[number]['key'];
/**
 * The note of the line at 5.5 lands at 5.62, which leaves 0.18 before the next line at 5.8.
 */
const NOTE_BELOW = 0.12;

function capacityMarks(report: Report, slot: Slot): Mark[] {
  const { test, settings, face } = report;
  const { data = {} } = test;
  // Both come from one comparison, so the 'Normalized' line and the shares below the capacities
  // refer to the same targets.
  const { shareOf, targetOf } = comparisonOf(test);
  const normalized = (key: Capacity): string => `(${onScreen(shareOf(key), 'percent', settings)} Normalized)`;
  const column = firstColumn(slot);
  const rows: PlacedRow[] = [
    {
      label: 'Nominal:',
      value: pair(
        onScreen(test.tonnage_nominal, 'tonnage', settings),
        onScreen(test.capacity_nominal, 'capacity', settings),
      ),
      y: 4.865,
    },
    { label: 'Normalized:', value: capacityText(targetOf('capacity_total'), settings), y: 5.2 },
    ...CAPACITIES.map(({ label, key, y }) => ({ label, value: capacityText(data[key], settings), y })),
    { label: 'Sensible Heat Ratio:', value: onScreen(data.sensible_heat_ratio, 'ratio', settings), y: 6.4 },
  ];
  return [
    text(column.left, 4.66, 'Capacity Calculations:', HEAD_TYPE),
    ...rows.flatMap((row) => rowMarks(report, column, row)),
    ...CAPACITIES.map(({ key, y }) =>
      rightAligned(face, column.right, y + NOTE_BELOW, normalized(key), { size: NOTE_SIZE }),
    ),
  ];
}

/** Water that leaves the air, or in winter the other way round. */
function moistureRows({ test: { data = {} }, settings }: Report): PlacedRow[] {
  // The test is negated because NaN compares as false: an absent value keeps the label
  // 'Dehumidification:', and only a value below 0, such as -2, turns it into 'Humidification:'.
  const dries = !(readingOrNaN(data.dehumidification) < 0);
  // The second row continues the first in gallons and so has no label. It picks its unit by the
  // sign of its own value, not by `dries`.
  return [
    {
      label: dries ? 'Dehumidification:' : 'Humidification:',
      value: onScreen(data.dehumidification, dries ? 'lbs_per_hour' : 'lbs_per_hour_h', settings),
      y: 5.265,
    },
    {
      label: '',
      value: onScreen(
        data.dehumidification_alt,
        readingOrNaN(data.dehumidification_alt) < 0 ? 'gal_per_hour_h' : 'gal_per_hour',
        settings,
      ),
      y: 5.465,
    },
  ];
}

/** The lines below the power: what a system is judged by depends on what it does. */
function efficiencyRows(report: Report): PlacedRow[] {
  const { test, settings } = report;
  const { data = {}, targets = {} } = test;
  // Heating is left with this one line, so its notes begin at 6.37 + 0.2 = 6.57.
  if (isHeating(test)) return [{ label: 'COP:', value: onScreen(data.cop, 'ratio', settings), y: 6.37 }];
  const rows: PlacedRow[] = [
    { label: '{EFF}:', value: onScreen(data.efficiency, 'efficiency1', settings), y: 6.37 },
    { label: 'Approx. {ER}:', value: onScreen(data.efficiency_seasonal, 'energy_ratings_guage1', settings), y: 6.57 },
  ];
  if (isRefrigeration(test)) {
    // With 'COP' as the efficiency unit the first line is in that unit already, so a line of its
    // own is added only for other units.
    if (isEntered(data.cop) && settings.units.efficiency_units !== 'COP')
      rows.push({ label: 'COP:', value: onScreen(data.cop, '2', settings), y: 6.77 });
  } else if (isEntered(data.capacity_sensible) && isEntered(targets.capacity_sensible)) {
    // This is the share that also stands as a note below 'Sensible:', but here it needs both the
    // capacity and its target to be entered.
    const share = comparisonOf(test).shareOf('capacity_sensible');
    rows.push({ label: 'Sensible Efficiency:', value: onScreen(share, 'percent', settings), y: 6.77 });
  }
  // The lowest line must stay last and the list must not be empty, since `notesBelowCalculations`
  // reads its last element without a check. Two lines put the notes at 6.77, three at 6.97.
  return rows;
}

function airMarks(report: Report, slot: Slot): Mark[] {
  const { test, settings } = report;
  const { data = {}, targets = {} } = test;
  const column = secondColumn(slot);
  // Typed as a key of both the test and its targets, so that one name reads the measured split and
  // the wanted one.
  const split: TestKey & TargetKey = 'temperature_split';
  const difference = (value: Loose): string => onScreen(value, 'temperature_differential_report', settings);
  // Heating leaves out the two moisture rows. Their heights, 5.265 and 5.465, then stay empty, as
  // the rows below do not move up.
  const rows: PlacedRow[] = [
    { label: 'Temp Split Target:', value: difference(targets[split]), range: split, y: 4.865 },
    { label: 'Temp Split:', value: difference(data[split]), range: split, y: 5.065 },
    ...(isHeating(test) ? [] : moistureRows(report)),
    { label: 'Fan Efficacy:', value: onScreen(fanEfficacy(test), 'ratioEfficacy_report', settings), y: 5.97 },
    { label: 'Total Power:', value: onScreen(data.power_total, '0', settings), y: 6.17 },
    ...efficiencyRows(report),
  ];
  return [
    text(column.left, 4.66, 'Air-side Performance:', HEAD_TYPE),
    text(column.left, 5.765, 'Energy Efficiency:', HEAD_TYPE),
    ...rows.flatMap((row) => rowMarks(report, column, row)),
  ];
}

export const performanceCalculations = (report: Report, slot: Slot): Mark[] => [
  panel(slot),
  sectionPicture(slot, 'leaf.jpg'),
  heading(slot, BOTTOM_HEADING, 'Performance Calculations'),
  ...capacityMarks(report, slot),
  ...airMarks(report, slot),
];

/** The notes of a test begin below the last line. */
export const notesBelowCalculations = (report: Report): number => efficiencyRows(report).at(-1)!.y + 0.2;
