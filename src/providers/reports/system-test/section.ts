import type { DisplaySettings } from '../../engine/units/unit-scales';
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import { isSplitOfHeating } from '../../engine/pass/air-side';
import { isFlueGas, judgedKey } from '../../engine/state/heating-keys';
import { bandKey } from '../../engine/state/target-keys';
import { compareSizes } from '../../engine/targets/compare-sizes';
import { isOnlyDesigned } from '../../engine/targets/judged';
import { box, picture, text, type Mark, type TextType } from '../paper/drawing';
import { fitType, rightAligned, textWidth, type Typeface } from '../paper/typeface';
import type { SavedTest, TestKey, TestRecords } from '../report-records';
import type { ReportTemplate, SectionSlot } from '../report-template';
import { withUnits } from '../values';
import { badgeOf, type Instrument } from './badges';

/** All that the drawing of a report needs to know. */
export interface Report extends TestRecords {
  template: ReportTemplate;
  /** The user's units, also where the test was taken in others. */
  settings: DisplaySettings;
  face: Typeface;
}

/** A slot's geometry in inches. */
export type Slot = Record<Exclude<keyof SectionSlot, 'size' | 'columns'>, number>;

export const readSlot = (slot: SectionSlot): Slot =>
  Object.fromEntries(Object.entries(slot).map(([field, value]) => [field, parseFloat(value)])) as Slot;

/** One printed line. */
export interface Row {
  label: string;
  value: string;
  /** The value whose target band marks the line. */
  range?: TestKey;
  /** The values that are marked, where others than the target's own are printed: the worst one counts. */
  judged?: readonly TestKey[];
  /** The icon that says where the value comes from. */
  badge?: string | null;
}

/** Only a line whose place is known can be drawn. */
export interface PlacedRow extends Row {
  /** Its baseline. */
  y: number;
}

export interface Column {
  left: number;
  right: number;
}
export const firstColumn = ({ left, right }: Slot): Column => ({ left, right });
export const secondColumn = ({ left2, right2 }: Slot): Column => ({ left: left2, right: right2 });

const PANEL = '#f2f2f2';
const PICTURE = 2;
export const ROW_TYPE: TextType = { size: 8 };
export const HEAD_TYPE: TextType = { size: 8, style: 'bold' };
const HEADING: TextType = { size: 9, style: 'bold' };
export const NOTE_SIZE = 6;
const ICON = 0.16;
const ICON_ABOVE = 0.115;
const RANGE_AT = 0.05;
const BADGE_AT = 0.25;
/** Stays free between a label and its value. */
const GAP = 0.06;

/** The baseline of the headings in the upper and the lower row of slots. */
export const TOP_HEADING = 1.33;
export const BOTTOM_HEADING = 4.455;

export const panel = ({ xOrigin, yOrigin, width, height }: Slot): Mark => box(xOrigin, yOrigin, width, height, PANEL);
export const sectionPicture = ({ xImg, yImg }: Slot, name: string): Mark => picture(name, xImg, yImg, PICTURE, PICTURE);
export const heading = ({ left }: Slot, y: number, words: string): Mark => text(left, y, words, HEADING);

/** From a panel's last baseline to its lower edge, at least. */
const BELOW = 0.1;

/**
 * Places lines below each other, from `top` on, and leaves out those that are not there. Other panels lie below this one:
 * where it has no room for so many lines, they stand closer.
 */
export function placed(slot: Slot, rows: readonly (Row | null)[], top = slot.top, step = slot.spacing): PlacedRow[] {
  const printed = rows.filter((row) => row !== null);
  const room = slot.yOrigin + slot.height - BELOW - top;
  const distance = Math.min(step, room / Math.max(printed.length - 1, 1));
  let next = top;
  return printed.map((row) => {
    const y = next;
    next = y + distance;
    return { ...row, y };
  });
}

/** A label with its value, which shrinks where it would run into the label, and the line's icons. */
export function rowMarks(report: Report, column: Column, row: PlacedRow): Mark[] {
  const { face, template, settings } = report;
  const { range, judged, badge, y, value } = row;
  const label = withUnits(row.label, settings.units);
  const room = column.right - column.left - (label ? textWidth(face, label, ROW_TYPE) + GAP : 0);
  const marks: Mark[] = [rightAligned(face, column.right, y, value, fitType(face, value, ROW_TYPE, room))];
  if (label) marks.unshift(text(column.left, y, label, ROW_TYPE));
  const icon = (name: string, after: number): Mark => picture(name, column.right + after, y - ICON_ABOVE, ICON, ICON);
  const verdict = range && template.show_range_indicators ? rangeIcon(report.test, range, judged) : null;
  if (verdict) marks.push(icon(verdict, RANGE_AT));
  if (badge) marks.push(icon(badge, BADGE_AT));
  return marks;
}

/** Where a line's value, or the worst of several, stands in the band of its target; nothing without a complete band. */
function rangeIcon({ data = {}, targets = {} }: SavedTest, key: TestKey, judged: readonly TestKey[] = [key]) {
  const places = judged.map((one) => {
    const by = isFlueGas(one) ? judgedKey(one, targets) : key;
    const [value, target] = [readingOrNaN(data[one]), readingOrNaN(targets[by])];
    const below = target - readingOrNaN(targets[bandKey(by, '_ideal_low')]) - value;
    const above = value - (target + readingOrNaN(targets[bandKey(by, '_ideal_high')]));
    return { below, above, outside: Math.max(below, above) };
  });
  const [worst] = places.filter(({ outside }) => !Number.isNaN(outside)).sort((a, b) => b.outside - a.outside);
  if (isOnlyDesigned(key, data) || !worst) return null;
  return worst.below > 0 ? 'low.png' : worst.above > 0 ? 'high.png' : 'normal.png';
}

/** The icon of the instrument that gave a value. */
export const sourceBadge = ({ test }: Report, key: TestKey, known: readonly Instrument[]): string | null =>
  badgeOf(test.source?.[key], key, known);

/** Two values in one line, each "--" on its own. */
export const pair = (first: string, second: string): string => `${first} / ${second}`;

/**
 * A program's tests are all named after air conditioners. One that heats has a COP in place of their efficiency; if
 * nobody has measured the power, its split tells it.
 */
const hasHeated = ({ data = {} }: SavedTest): boolean =>
  !(readingOrNaN(data.efficiency) > 0) && (readingOrNaN(data.cop) >= 0 || isSplitOfHeating(data));

export const isHeating = (test: SavedTest): boolean =>
  test.specialTestType === 'Heat Pump: Heating Snapshot' ||
  test.specialTestType === 'Non-Invasive Heat Pump: Heating Snapshot' ||
  (test.specialTestType === 'A/C System Snapshot' && hasHeated(test));
export const isRefrigeration = ({ specialTestType }: SavedTest): boolean => specialTestType === 'Refrigeration';

export const comparisonOf = (test: SavedTest) => compareSizes(test, isHeating(test));
