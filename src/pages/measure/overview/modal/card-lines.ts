/*
 * Turns one card record into the texts of a detail card: a note, the value, its target, the range
 * and a verdict on where the value stands. `cardLines` drives the rest. It wraps the caller's
 * formatter so that the unit follows the main figures, asks `noteOf` for an explanation, and fills
 * a line only when the record holds what that line needs. A card with a general range ends after
 * the note and the value.
 */
import { sideOf } from '../../../../providers/engine/diagnostics/compare-targets';
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import { GENERAL_RANGE } from '../cards/card-row';
import type { CardRecord } from '../cards/detail-card';

export type Verdict = 'inside' | 'below' | 'above';

/** The lines of a detail card; a missing one is not shown. Values are markup. */
export interface CardLines {
  showsTargetSign: boolean;
  note?: string;
  value?: string;
  target?: string;
  range?: string;
  verdict?: Verdict;
}

/** Formats a value in the user's units. */
export type Show = (value: unknown, kind?: DisplayKind | '') => string;

const NOTES_OF_SHARE: Partial<Record<string, string>> = {
  capacity_total: 'Normalized',
  capacity_sensible: 'Normalized',
  capacity_latent: 'Normalized',
  airflow: 'of Target',
  airflow_estimated: 'of Target',
};

/** How much of its target a capacity or an airflow reaches. */
function showPercentFromTarget(name: string | undefined, percent: number | undefined, show: Show): string {
  const note = NOTES_OF_SHARE[name ?? ''];
  return note ? `<br><small>(${show(percent, 'percent')} ${note})</small>` : '';
}

/**
 * Absence is tested against undefined, so a value of 0 counts as measured. The truthiness tests
 * treat 0 differently: a target of 0 without a value gives no note, and neither does a value of 0
 * whose target is missing.
 */
function noteOf({ value, target, target_type, target_text, missing_text }: CardRecord): string | undefined {
  if (value === undefined && target === undefined) return 'No information available for this measurement';
  if (value === undefined) return target ? (missing_text ?? 'Measurement not entered.') : undefined;
  const expectsTarget = Boolean(target_type) && target_type !== GENERAL_RANGE;
  return value && target === undefined && expectsTarget ? target_text : undefined;
}

/**
 * Keyed by the number that `sideOf` returns: the side of the range on which the value lies.
 */
const VERDICTS = { [-1]: 'below', 0: 'inside', 1: 'above' } as const;

/** Compares what the engine holds, not what is shown. */
function verdictOf(link: CardRecord): Verdict | undefined {
  const { value, target, target_ideal_low: low, target_ideal_high: high, better } = link;
  if (value === undefined || target === undefined || low === undefined || high === undefined) return undefined;
  const side = sideOf(value, low, high);
  // A value off the range on its better side counts as inside. With `better` 1, side 1 becomes 0
  // and reads 'inside', while side -1 still reads 'below'.
  return VERDICTS[side === better ? 0 : side];
}

/** A range, whose line breaks only between its ends. */
function rangeText(low: string, high: string, better?: CardRecord['better']): string {
  const [from, to] = [low, high].map((end) => end.replaceAll(' ', '&nbsp;'));
  if (!better) return `${from} to ${to}`;
  // Only the end that matters is kept: ends of 10 and 20 give '10 or more' for `better` 1, and '20
  // or less' for the other side.
  return better === 1 ? `${from} or more` : `${to} or less`;
}

export function cardLines(link: CardRecord, write: Show): CardLines {
  const { format, format2, value, target, target_ideal_low: low, target_ideal_high: high } = link;
  const { target_ideal_low2: low2, target_ideal_high2: high2 } = link;
  // The unit goes only to figures shown in the card's main format, so the percentage and the
  // second figures stay without it unless they share that format.
  const show: Show = (amount, kind) => write(amount, kind) + (link.unit && kind === format ? ` ${link.unit}` : '');
  // Also shows 0: a freezer's coil may be at 0 °F.
  const second = (amount: number | undefined): string => (amount === undefined ? '' : ` / ${show(amount, format2)}`);
  const lines: CardLines = { showsTargetSign: false, note: noteOf(link) };

  if (value !== undefined)
    lines.value =
      show(value, format) + showPercentFromTarget(link.name, link.percent_from_target, show) + second(link.value2);
  if (link.target_type === GENERAL_RANGE) return lines;

  // A target of 0 gets no sign, yet its text is still written below, where only undefined counts
  // as missing.
  lines.showsTargetSign = Boolean(target);
  lines.verdict = verdictOf(link);
  if (target !== undefined) lines.target = show(target, format) + second(link.target2);
  if (low !== undefined && high !== undefined) {
    lines.range = rangeText(show(low, format), show(high, format), link.better);
    // `better` is not passed on, so the second range names both of its ends even when the first
    // shows one.
    if (low2 !== undefined && high2 !== undefined)
      lines.range += `<br>${rangeText(show(low2, format2), show(high2, format2))}`;
  }
  return lines;
}
