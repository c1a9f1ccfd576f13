import type { Loose } from '../../engine/formulas/presence';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { SavedTest, TestKey } from '../report-records';
import { valueText, withUnits, type ValueFormat } from '../values';

/** One line for the printer: a heading, a value after its label, a value alone, or an empty line. */
export interface ReceiptLine {
  type?: 'header' | 'newline';
  label?: string;
  value?: string;
}

export const header = (value: string): ReceiptLine => ({ type: 'header', value });
export const NEW_LINE: ReceiptLine = { type: 'newline' };

/** A line that is there only with its value; without a label the value stands alone. */
export const given = (label: string, value: Loose): ReceiptLine[] =>
  value ? [{ ...(label && { label }), value: String(value) }] : [];

/** A reading of the test. Unless a zero is kept, it prints "--". */
export interface ReadingRule {
  /** Units stand in braces; see `unitWords`. */
  label: string;
  key: TestKey;
  as: ValueFormat;
  zero?: 'missing' | 'kept';
}

export const readings = (
  { data = {} }: SavedTest,
  settings: DisplaySettings,
  rules: readonly ReadingRule[],
): ReceiptLine[] =>
  rules.map(({ label, key, as, zero }) => ({
    label: withUnits(label, settings.units),
    value: valueText(data[key], as, settings, zero),
  }));
