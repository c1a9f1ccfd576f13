/*
 * Builds what the measurement modal shows for one cell: a title, an explanation and the figures.
 * `detailCard` gets the row that describes the cell from `findRow`, then `explain` picks the
 * wording by the verdict and `fill` gathers value, target and band through `readRow`. The engine
 * keeps a band as two distances from its target, and these become absolute limits here. A position
 * without a row still gives a card, with a general title and the default target text.
 */
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { shownVerdict } from '../../../../providers/engine/diagnostics/compare-targets';
import type { DataKey, Reading } from '../../../../providers/engine/state/keys';
import { judgedKey } from '../../../../providers/engine/state/heating-keys';
import { knownReading } from '../../../../providers/engine/state/known-reading';
import { BAND_PARTS } from '../../../../providers/engine/state/target-keys';
import { readingOf } from '../../../../providers/engine/formulas/amounts';
import { isOutOfReach } from '../../../../providers/engine/targets/furnace-zones';
import { isJudged, isOnlyDesigned } from '../../../../providers/engine/targets/judged';
import { betterSide, shownReach } from '../../../../providers/engine/targets/wider-bands';
import { isHeatPumpHeating, isNonInvasive } from '../../../../providers/engine/state/mode-and-device';
import { weatherCredit } from '../weather/weather-credit';
import { isCell, type CardRow, type CoolingRow } from './card-row';
import { findRow } from './find-row';
import { explanationMarkup, type Explanation } from './texts/explanation';

/** The figures of a card as they were when it was opened, in the engine's units. */
export interface CardRecord {
  /**
   * The engine's key of the quantity, not a title for the reader; empty for a row without a key.
   */
  name?: string;
  format?: DisplayKind | '';
  unit?: string;
  /**
   * Left undefined where `standInOf` has a message, so that an expected figure never passes for a
   * measured one.
   */
  value?: number;
  target?: number;
  target_ideal_low?: number;
  target_ideal_high?: number;
  /** On which side of its band the value is better than expected. */
  better?: 1 | -1;
  target_type?: string;
  range_type?: string;
  less_than?: string;
  /**
   * The one required field, so that even an empty card can say why it has no target.
   */
  target_text: string;
  /** Stands where nobody has measured the value. */
  missing_text?: string;
  /**
   * The value as a share of the target, not the deviation from it: 90 against a target of 100
   * gives 90.
   */
  percent_from_target?: number;
  web_link?: string;
  /**
   * The fields that end in 2 are set for rows with a `second` quantity, such as the saturation
   * temperature that belongs to a pressure.
   */
  name2?: string;
  format2?: DisplayKind;
  decimals2?: string;
  value2?: number;
  target2?: number;
  target_ideal_low2?: number;
  target_ideal_high2?: number;
}

export interface DetailCard {
  /** May hold markup. */
  type: string;
  description?: string;
  /** The view to which the card belongs, where it is another than the one on the screen. */
  activeBottomView?: string;
  link: CardRecord;
}

export interface CardAddresses {
  /** Without a final slash. */
  trainingURL: string;
  weatherAttributionURL: string;
}

export const emptyCard = (): CardRecord => ({ target_text: 'Target not specified or calculated' });

/**
 * Limits on the same scale as the value, not distances. Without a target all three are absent.
 */
interface Band {
  target?: number;
  low?: number;
  high?: number;
}
type Family = Partial<Record<string, Reading>>;

/**
 * The order counts: the first suffix names the distance below the target, the second the one
 * above.
 */
const [BELOW, ABOVE] = BAND_PARTS;

/** Targets may be kept as text. */
function bandOf(
  targets: Family,
  key: string,
  below = readingOf(targets[key + BELOW]),
  above = readingOf(targets[key + ABOVE]),
): Band {
  const target = readingOf(targets[key]);
  // The distances mean nothing without a target to start from. With a target of 45, 5 below and 10
  // above, the limits are 40 and 55; a missing distance leaves just that side open.
  if (target === undefined) return {};
  return {
    target,
    low: below === undefined ? undefined : target - below,
    high: above === undefined ? undefined : target + above,
  };
}

/**
 * Passes the reach that is shown instead of the stored distances. Where `shownReach` gives
 * undefined, the default parameters of `bandOf` apply and read the stored distance after all.
 */
const coolingBandOf = (engine: RAVAzedavo, key: DataKey): Band =>
  bandOf(engine.targets, key, shownReach(engine, key, '_ideal_low'), shownReach(engine, key, '_ideal_high'));

/**
 * A target of zero gives no percentage, which avoids a division by zero. The NaN of a hidden
 * furnace target is falsy too and ends the same way.
 */
const percentOf = (value: number | undefined, target: number | undefined): number | undefined =>
  value === undefined || !target ? undefined : (value / target) * 100;

/** What the screen shows, though nobody has measured it. */
function standInOf({ mode, data }: RAVAzedavo, { source, key }: CardRow): string | undefined {
  if (source !== 'cooling' || !key) return undefined;
  if (isOnlyDesigned(key, data)) return 'Not measured yet: until then the app uses the design airflow.';
  if (isNonInvasive(mode) && (key === 'pressure_evaporator' || key === 'pressure_condenser'))
    return 'No gauges are connected: the dial shows the pressure to expect.';
  if (mode === 'nist-efficiency' && (key === 'superheat' || key === 'subcooling'))
    return 'No gauges are connected: the screen shows the target.';
  return undefined;
}

/** The manifold pressures for which a clocked gas meter gives the target. */
const HIGH_FIRE = /^pressure_manifold(_before|_after)?$/;

function readRow(engine: RAVAzedavo, row: CardRow): [value: number | undefined, band: Band] {
  // Such rows, like the rated input of a furnace, consist of their text alone.
  if (row.key === undefined) return [undefined, {}];
  switch (row.source) {
    case 'furnace': {
      // The band may be stored under another key than the reading, so the value below is still
      // read by the row's own key.
      const band = bandOf(engine.targets_heating, judgedKey(row.key, engine.targets_heating));
      const isHidden = HIGH_FIRE.test(row.key) && isOutOfReach(band.target, engine.globalVars.equipmentOf());
      // Shown as "--".
      return [readingOf(engine.data_heating[row.key]), isHidden ? { target: NaN } : band];
    }
    // Station readings come from the weather, but their bands come from the same target family as
    // those of the cooling rows.
    case 'weather':
      return [readingOf(engine.weather.currently[row.key]), bandOf(engine.targets, row.key)];
    case 'cooling': {
      // A quantity that is not judged keeps its value and loses its whole band, so the card has
      // nothing to compare it with.
      const band = isJudged(engine, row.key) ? coolingBandOf(engine, row.key) : {};
      return [standInOf(engine, row) ? undefined : readingOf(knownReading(engine, row.key)), band];
    }
  }
}

function secondValue(engine: RAVAzedavo, key: CoolingRow['second']): Partial<CardRecord> {
  // Spreading the empty object in `fill` adds no fields, so the card has no second figure.
  if (!key) return {};
  const { target, low, high } = coolingBandOf(engine, key);
  return {
    name2: key,
    format2: 'temperature',
    decimals2: '1',
    value2: readingOf(knownReading(engine, key)),
    target2: target,
    target_ideal_low2: low,
    target_ideal_high2: high,
  };
}

function fill(engine: RAVAzedavo, row: CardRow, { trainingURL }: CardAddresses): CardRecord {
  const [value, { target, low, high }] = readRow(engine, row);
  // Narrows the row once: `better`, `less_than`, `missingTarget` and `second` are read from
  // cooling rows alone.
  const cooling = row.source === 'cooling' ? row : undefined;
  return {
    name: row.key ?? '',
    format: row.kind,
    unit: row.unit?.(engine.globalVars.units),
    value,
    target,
    target_ideal_low: low,
    target_ideal_high: high,
    better: cooling && betterSide(engine, cooling.key),
    target_type: row.targetLabel ?? 'Target',
    range_type: row.rangeLabel ?? 'Allowable Range',
    less_than: cooling?.lessThan ?? '',
    target_text: cooling?.missingTarget ?? emptyCard().target_text,
    missing_text: standInOf(engine, row),
    percent_from_target: percentOf(value, target),
    web_link: row.article && trainingURL + row.article,
    ...secondValue(engine, cooling?.second),
  };
}

/**
 * A text is either one explanation, which is an array, or an object with one for each verdict.
 */
const isExplanation = (text: CardRow['text']): text is Explanation => Array.isArray(text);

/** The verdict of the latest pass chooses the text; a missing value has none. */
function explain(engine: RAVAzedavo, row: CardRow, { weatherAttributionURL }: CardAddresses): string {
  if (row.source === 'weather') return `${explanationMarkup(row.text)}<p>${weatherCredit(weatherAttributionURL)}</p>`;
  if (isExplanation(row.text)) return explanationMarkup(row.text);
  // Furnace rows get no verdict here, so one with several texts would show `other`.
  const verdict = row.source === 'cooling' ? shownVerdict(engine, row.key) : undefined;
  // Later spreads win, and a false condition spreads nothing. The return dry bulb in refrigeration
  // takes `low` and `high` from `coldBox` but keeps the general `other`, because `coldBox` has
  // none.
  const { low, high, other } = {
    ...row.text,
    ...(isHeatPumpHeating(engine.mode) && row.text.heating),
    ...(engine.mode === 'Refrigeration' && row.text.coldBox),
  };
  return explanationMarkup(verdict === -1 ? low : verdict === 1 ? high : other);
}

/**
 * Having a second quantity is what marks the two saturation rows; giving `second` to another
 * cooling row would send its card to the outdoor view as well.
 */
const isSaturation = (row: CardRow): boolean => row.source === 'cooling' && row.second !== undefined;

/** What the measurement modal shows of a cell, or the title of its list. Changes nothing. */
export function detailCard(
  engine: RAVAzedavo,
  position: string | undefined,
  view: string,
  addresses: CardAddresses,
): DetailCard {
  // Must come before the cell lookup, since the list is a position of its own with no row behind
  // it.
  if (position === 'list') {
    const type = engine.globalVars.mode === 'Gas Furnace' ? 'Furnace Data' : 'A/C System Data';
    return { type, link: emptyCard() };
  }
  const row = isCell(position) ? findRow(engine, position, view) : undefined;
  if (!row) return { type: 'Information', link: emptyCard() };
  return {
    type: row.title,
    description: explain(engine, row, addresses),
    activeBottomView: isSaturation(row) ? 'outdoor' : undefined,
    link: fill(engine, row, addresses),
  };
}
