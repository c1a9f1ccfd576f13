import { hasReading } from '../../engine/formulas/presence';
import type { TestKey } from '../report-records';
import { valueText, type ValueFormat } from '../values';
import { CALCULATED, type Instrument } from './badges';
import { sourceBadge, type Report, type Row } from './section';

/** A line that shows one reading. What an absent or a zero reading prints stands with the line. */
export interface RowRule {
  /** Units stand in braces; see `unitWords`. */
  label: string;
  key: TestKey;
  as: ValueFormat;
  /** Unless it is kept, a zero prints "--". */
  zero?: 'missing' | 'kept';
  /** The instruments that are named by an icon; "calculated" marks any value that is there. */
  from?: readonly Instrument[] | 'calculated' | ((report: Report) => string | null);
  /** Without a rule the line is always printed. */
  printed?: 'when given' | ((report: Report) => boolean);
}

export function ruledRow(report: Report, rule: RowRule): Row | null {
  const { label, key, as, zero, printed } = rule;
  const value = report.test.data?.[key];
  const isPrinted = printed === 'when given' ? hasReading(value) : !printed || printed(report);
  if (!isPrinted) return null;
  return { label, value: valueText(value, as, report.settings, zero), range: key, badge: badge(report, rule) };
}

function badge(report: Report, { key, from }: RowRule): string | null {
  if (!from) return null;
  if (typeof from === 'function') return from(report);
  if (from !== 'calculated') return sourceBadge(report, key, from);
  return hasReading(report.test.data?.[key]) ? CALCULATED : null;
}
