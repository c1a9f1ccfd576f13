/*
 * Draws the combustion panel of a report: ambient CO, two yes or no checks, the flue readings and
 * the outdoor air, one row each. The flue rows come from a table of rules; flueRow reads a rule's
 * quantity once for each firing stage or cell and joins the results in one text. The other
 * readings go through ruledRow. The rows are then placed in the slot and turned into marks, which
 * follow those of panel, picture and heading.
 */
import { stageKey, type CombustionQuantity, type StageSuffix } from '../../engine/state/heating-keys';
import { NO_VALUE } from '../../engine/units/prettify-data';
import type { Mark } from '../paper/drawing';
import { rightAligned } from '../paper/typeface';
import type { TestKey } from '../report-records';
import { valueText, type ValueFormat } from '../values';
import { ANALYZER, type Instrument } from './badges';
import { cellsOf, firesOf, hasStages } from './firing';
import { ruledRow, type RowRule } from './row-rule';
import {
  firstColumn,
  heading,
  panel,
  placed,
  ROW_TYPE,
  rowMarks,
  sectionPicture,
  sourceBadge,
  TOP_HEADING,
  type Report,
  type Row,
  type Slot,
} from './section';

/** A flue reading, which every cell and both firing stages have. */
interface FlueRule {
  label: string;
  /** Shorter, beside the values of several cells. */
  inCells?: string;
  key: CombustionQuantity;
  as: ValueFormat;
  /**
   * Passed on for the first stage or cell alone; the others are read with 'kept' whatever stands
   * here.
   */
  zero?: 'kept';
  /** The low fire's, where it is written in another way. */
  lowFire?: ValueFormat;
  /** Marked by the worse of both fires, not only by the high fire's. */
  both?: true;
}

const FLUE_RULES: FlueRule[] = [
  { label: 'CO (ppm):', key: 'co', as: 0, zero: 'kept', both: true },
  { label: 'O2 (%):', key: 'o2', as: 1, lowFire: 0, both: true },
  { label: 'Air Temperature ({°T}):', inCells: 'Air ({°T}):', key: 'temperature_air', as: 'temperature1' },
  { label: 'Stack Temperature ({°T}):', inCells: 'Stack ({°T}):', key: 'temperature_stack', as: 'temperature1' },
  { label: 'COaf (ppm):', key: 'coaf', as: 0, zero: 'kept', both: true },
  { label: 'Excess Air (%):', inCells: 'Ex. Air (%):', key: 'excess_air', as: 1, lowFire: 0, both: true },
  { label: 'Efficiency, Gross (%):', inCells: 'Eff. GCV (%):', key: 'efficiency_gcv', as: 1, lowFire: 0 },
  { label: 'Efficiency, Net (%):', inCells: 'Eff. NCV (%):', key: 'efficiency_ncv', as: 1, lowFire: 0 },
  {
    label: 'Dew Point ({°T}):',
    inCells: 'Dew Pt ({°T}):',
    key: 'dew_point',
    as: 'temperature1',
    lowFire: 'temperature0',
  },
];

const AMBIENT: RowRule = { label: 'Ambient CO (ppm):', key: 'co_ambient', as: 0, zero: 'kept', from: ANALYZER };
const WITH_THERMOSTAT: readonly Instrument[] = [...ANALYZER, 'DozidadUzede'];
const OUTDOOR: RowRule = {
  label: 'Outdoor Air ({°T}):',
  key: 'temperature_outdoor_air',
  as: 'temperature1',
  zero: 'kept',
  from: WITH_THERMOSTAT,
};

/** The first stage or cell is the one without an ending; only the others keep a zero everywhere. */
function flueRow(report: Report, { label, inCells, key, as, zero, lowFire = as, both }: FlueRule): Row {
  const { test, settings } = report;
  const keyOf = (suffix: StageSuffix): TestKey => stageKey(key, suffix);
  // Format and treatment of zero both depend on the ending: O2 is read with format 1 without an
  // ending, and with format 0 and 'kept' for '_low_fire'. Other endings keep the first format.
  const read = (suffix: StageSuffix): string =>
    valueText(test.data?.[keyOf(suffix)], suffix === '_low_fire' ? lowFire : as, settings, suffix ? 'kept' : zero);
  const cells = cellsOf(report);
  const points = firesOf(report);
  // The row is judged by several keys when there is more than one cell or the rule says both, and
  // points without a value are then left out. Otherwise the plain key alone counts: two stack
  // temperatures may be printed, but only temperature_stack is judged. The badge comes from that
  // key too.
  return {
    label: (cells.length && inCells) || label,
    value: points.map(read).join(' / '),
    range: key,
    judged: cells.length > 1 || both ? points.filter((point) => read(point) !== NO_VALUE).map(keyOf) : [key],
    badge: sourceBadge(report, key, ANALYZER),
  };
}

/**
 * A check that was never recorded reads No, the same as one answered so.
 */
const answer = (label: string, value: unknown): Row => ({ label, value: value ? 'Yes' : 'No' });

export function combustionSection(report: Report, slot: Slot): Mark[] {
  const { data = {} } = report.test;
  const rows = [
    ruledRow(report, AMBIENT),
    answer('Gas Leak Test Completed:', data.gas_leak_test_completed),
    answer('Visual Inspection Completed:', data.visual_inspection_completed),
    ...FLUE_RULES.map((rule) => flueRow(report, rule)),
    ruledRow(report, OUTDOOR),
  ];
  const marks = [
    panel(slot),
    sectionPicture(slot, 'dial.jpg'),
    heading(slot, TOP_HEADING, 'Combustion'),
    ...placed(slot, rows).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
  ];
  // Tells the reader which side of the slash belongs to which stage.
  if (hasStages(report.equipment))
    marks.push(rightAligned(report.face, slot.right, TOP_HEADING, '1st / 2nd Stage', ROW_TYPE));
  return marks;
}
