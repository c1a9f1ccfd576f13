import { hasReading, isEntered, isSet, type Loose } from '../../../engine/formulas/presence';
import { fixedDecimals } from '../../../engine/units/number-text';
import { NO_VALUE } from '../../../engine/units/prettify-data';
import type { SavedTest, TestKey, TestRecords } from '../../report-records';
import type { CheckField, FormField, TextField } from '../form';

export type Field = FormField<TestRecords>;
export type Asks = (records: TestRecords) => boolean;

/** The two columns of boxes down the right edge. */
export const FULFILLED = 7.33;
export const MISSING = 7.832;
export const MARGIN = 0.45;
/** From a line's baseline up to the top of its boxes. */
export const ABOVE = 0.148;

export const text = (value: Loose): string => (value ? String(value) : '');

export const line = (
  caption: string,
  x: number,
  y: number,
  length: number,
  answer: (records: TestRecords) => string | null,
): TextField<TestRecords> => ({ caption, x, y, length, answer });
export const box = (caption: string, x: number, y: number, isChecked: Asks): CheckField<TestRecords> => ({
  caption,
  x,
  y,
  isChecked,
});
export const heading = (label: string, y: number): Field => ({ label, x: MARGIN, y, as: 'heading' });

export const valueOf = ({ test }: TestRecords, key: TestKey): Loose => test.data?.[key];
export const hasSource = ({ test }: TestRecords, key: TestKey): boolean => isSet(test.source?.[key]);
/** A value with one decimal; a zero is one only where that is said. */
export const oneDecimal = (value: Loose, isThere = isEntered(value)): string =>
  isThere ? fixedDecimals(Number(value), 1) : NO_VALUE;

/** 0 °F is a temperature, and 0 psig a pressure. */
const isThere = (records: TestRecords, key: TestKey): boolean =>
  (/^(temperature|pressure)_(?!static|split)/.test(key) ? hasReading : isEntered)(valueOf(records, key));

/** A line with a reading and its two boxes. The form's boxes do not stand in one line to the hundredth. */
export function reading(caption: string, key: TestKey, y: number, fulfilled: number, missing?: number): Field[] {
  return [
    { label: caption, x: MARGIN, y },
    line('', 5.1, y, 1, (records) => oneDecimal(valueOf(records, key), isThere(records, key))),
    box('', FULFILLED, fulfilled, (records) => hasSource(records, key)),
    ...(missing ? [box('', MISSING, missing, (records) => !isThere(records, key))] : []),
  ];
}

/** A difference that rounds to nothing is none. */
export const withoutSign = (number: string): string => (/^-0\.?0*$/.test(number) ? number.slice(1) : number);

export const data = ({ test }: TestRecords): NonNullable<SavedTest['data']> => test.data ?? {};
