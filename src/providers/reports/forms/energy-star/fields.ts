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
/** A value with one decimal; 0 is one. */
export const oneDecimal = (value: Loose): string => (hasReading(value) ? fixedDecimals(Number(value), 1) : NO_VALUE);

/** A home's system under test has no pressure of 0 psig: there a hose hangs in the air. */
const readingAt = (records: TestRecords, key: TestKey): Loose => {
  const value = valueOf(records, key);
  return key.startsWith('pressure_') && !isEntered(value) ? undefined : value;
};

/** A line with a reading and its two boxes. The form's boxes do not stand in one line to the hundredth. */
export function reading(caption: string, key: TestKey, y: number, fulfilled: number, missing?: number): Field[] {
  return [
    { label: caption, x: MARGIN, y },
    line('', 5.1, y, 1, (records) => oneDecimal(readingAt(records, key))),
    box('', FULFILLED, fulfilled, (records) => hasSource(records, key)),
    ...(missing ? [box('', MISSING, missing, (records) => !hasReading(readingAt(records, key)))] : []),
  ];
}

/** A difference that rounds to nothing is none. */
export const withoutSign = (number: string): string => (/^-0\.?0*$/.test(number) ? number.slice(1) : number);

export const data = ({ test }: TestRecords): NonNullable<SavedTest['data']> => test.data ?? {};
