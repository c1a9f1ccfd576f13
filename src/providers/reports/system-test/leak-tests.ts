/*
 * Draws one panel with two groups of rows side by side, the pressure leak test and the duct
 * leakage test, both read mainly from the project. `leakTest` first brings the two ways of storing
 * a pressure test into one shape, so that `leakRows` needs a single path. Small formatters add the
 * units, and a row without a value becomes null before the list is placed.
 */
import { hasReading, isEntered, isSet, type Loose } from '../../engine/formulas/presence';
import { leakCheck } from '../../engine/formulas/pressure-test';
import { fixedDecimals } from '../../engine/units/number-text';
import type { DisplayKind } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import { readDate } from '../../global-vars/dates';
import { isPartnerType } from '../../global-vars/project-types';
import { text, type Mark } from '../paper/drawing';
import type { ReportedProject } from '../report-records';
import { onScreen } from '../values';
import { HEAD_TYPE, heading, panel, placed, rowMarks, type Column, type Report, type Row, type Slot } from './section';

/** A line that is there only with its value. */
const given = (label: string, value: Loose, show: (value: Loose) => string = String): Row | null =>
  isSet(value) ? { label, value: show(value) } : null;

/** The same for what was measured, which may be 0. */
const measured = (label: string, value: Loose, show: (value: Loose) => string): Row | null =>
  hasReading(value) ? { label, value: show(value) } : null;

/** In the user's units. */
const shown =
  (kind: DisplayKind, unit: string, settings: DisplaySettings) =>
  (value: Loose): string =>
    onScreen(value, kind, settings) + unit;

/** A retrofit keeps its pressure test beside its other steps, and notes no result: that follows from the readings. */
function leakTest(project: ReportedProject): ReportedProject {
  // Other projects hold these fields at their top level already and are returned as they are.
  if (!isPartnerType(project.specialProjectType)) return project;
  const sarnell = project.sarnell ?? {};
  // A time that gives no date ends up undefined here, and then no elapsed time is worked out.
  const [start, end] = [sarnell.time_start, sarnell.time_end].map((time) => readDate(time)?.getTime());
  // The two derived fields stand after the spread, so they replace stored ones of the same name.
  // Elapsed time is in seconds with one decimal: 90500 ms gives '90.5', and an end before the
  // start gives '0.0'. The number from `leakCheck` is an index: 1 is 'Pass', 2 is 'Fail', and 0
  // leaves the result undefined.
  return {
    ...sarnell,
    elapsed_time: start && end ? (Math.max(0, end - start) / 1000).toFixed(1) : undefined,
    leak_test_result: [undefined, 'Pass', 'Fail'][leakCheck(sarnell)],
  };
}

function leakRows({ project, settings }: Report): (Row | null)[] {
  const test = leakTest(project);
  // `shown` returns a function that waits for the value, so `given` formats only what is set.
  const degrees = shown('temperature1', ` °${settings.units.temperature}`, settings);
  const pressure = shown('pressurece1', ` ${settings.units.pressurece_units}`, settings);
  return [
    given('Elapsed Time', test.elapsed_time),
    given('Start Temperature', test.temperature_start, degrees),
    given('Start Pressure', test.pressure_start, pressure),
    given('End Temperature', test.temperature_end, degrees),
    given('End Pressure', test.pressure_end, pressure),
    given('Test Pressure', test.pressure_test, pressure),
    given('Result', test.leak_test_result),
  ];
}

function ductSize(project: ReportedProject): string {
  const { duct_attic_outside_width: width, duct_attic_outside_height: height } = project;
  // A duct that is not rectangular has one diameter; 0, null and undefined become an empty text
  // instead of being printed.
  if (!project.duct_attic_rectangular) return String(project.duct_attic_outside_diameter || '');
  // Both sides are needed: 12 and 8 give '12 x 8', while one alone gives an empty text. The row
  // adds the inches.
  return isEntered(width) && isEntered(height) ? `${String(width)} x ${String(height)}` : '';
}

/**
 * In `feet` the fixed text is turned back into a number to drop a trailing zero, so '25.0' is
 * printed as '25 ft.'.
 */
function ductRows({ project, equipment, settings }: Report): (Row | null)[] {
  const { temperature, static_pressure_units: staticUnit } = settings.units;
  const degrees = shown('temperature1', ` °${temperature}`, settings);
  const staticPressure = shown('pressurestatic2', ` ${staticUnit}`, settings);
  const percent = shown('ratio', '%', settings);
  const plain =
    (unit: string) =>
    (value: Loose): string =>
      `${String(value)}${unit}`;
  // A length that was typed in metres is no round number of feet.
  const feet = (value: Loose): string => `${Number(fixedDecimals(Number(value), 1))} ft.`;
  return [
    given('Return Dry Bulb', project.temperature_entering_dry_bulb, degrees),
    given('Mixed Air', project.temperature_mixed_dry_bulb, degrees),
    given('Mixed Air 2', project.temperature_mixed2_dry_bulb, degrees),
    given('Attic Air', project.temperature_attic_dry_bulb, degrees),
    measured('Return Air Static', project.pressure_static_return_external, staticPressure),
    given('Nominal Tonnage', equipment?.tonnage_nominal, plain(' tons')),
    given('Length of Run', project.duct_attic_run_length, feet),
    given('Duct Size', ductSize(project), plain(' in.')),
    given('R-value', project.duct_attic_r_value),
    measured('Capacity Loss', project.capacity_loss, percent),
    measured('Est. Duct Leakage', project.airflow_loss, percent),
  ];
}

/** The pressure leak test and the return duct leakage test, which a project keeps beside its snapshots. */
export function quickTests(report: Report, slot: Slot): Mark[] {
  const { left, top, spacing, width } = slot;
  // With a width of 10 the first group spans 0 to 3.5 and the second 4.5 to 8.5, measured from the
  // left edge, which keeps a gap of 1 between them.
  const right = left + 0.45 * width;
  // Each title stands one line below the panel's heading and its rows start one line further down,
  // so both groups begin at the same height.
  const group = (name: string, column: Column, rows: (Row | null)[]): Mark[] => [
    text(column.left, top + spacing, name, HEAD_TYPE),
    ...placed(slot, rows, top + 2 * spacing).flatMap((row) => rowMarks(report, column, row)),
  ];
  return [
    panel(slot),
    heading(slot, top, 'Quick Tests'),
    ...group('Pressure Leak Test', { left, right: left + 0.35 * width }, leakRows(report)),
    ...group('Duct Leakage Test', { left: right, right: right + 0.4 * width }, ductRows(report)),
  ];
}
