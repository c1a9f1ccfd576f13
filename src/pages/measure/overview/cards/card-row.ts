import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { HeatingKey } from '../../../../providers/engine/state/heating-keys';
import type { DataKey } from '../../../../providers/engine/state/keys';
import type { UnitSettings } from '../../../../providers/global-vars/unit-settings';
import type { Explanation, Explanations } from './texts/explanation';

export const CELLS = ['top1', 'top2', 'bottom1', 'bottom2', 'bottom3', 'bottom4'] as const;
export type Cell = (typeof CELLS)[number];
export type BottomCell = Exclude<Cell, 'top1' | 'top2'>;
export const isCell = (position: string | undefined): position is Cell => CELLS.some((cell) => cell === position);

interface Common {
  /** May hold markup. */
  title: string;
  kind: DisplayKind | '';
  /** After numbers of a kind that does not name it. */
  unit?: (units: UnitSettings) => string;
  targetLabel?: string;
  rangeLabel?: string;
  /** Path of the training article. */
  article?: string;
}

export interface CoolingRow extends Common {
  source: 'cooling';
  key: DataKey;
  /** A temperature that belongs to the value. */
  second?: DataKey;
  lessThan?: string;
  /** Stands where a value has no target. */
  missingTarget?: string;
  text: Explanation | Explanations;
}

export interface WeatherRow extends Common {
  source: 'weather';
  key: 'temperature' | 'humidity';
  text: Explanation;
}

export interface FurnaceRow extends Common {
  source: 'furnace';
  key?: HeatingKey;
  text: Explanation;
}

/** What a cell of the measuring screen says of itself. */
export type CardRow = CoolingRow | WeatherRow | FurnaceRow;

/** A cell whose quantity depends on the system or on the user's settings. */
export type RowChoice<Row extends CardRow = CardRow> = Row | ((engine: RAVAzedavo) => Row | undefined);
export type ViewRows<Row extends CardRow = CardRow> = Record<BottomCell, RowChoice<Row>>;

export const cooling = (
  title: string,
  key: DataKey,
  kind: DisplayKind,
  text: CoolingRow['text'],
  more: Partial<CoolingRow> = {},
): CoolingRow => ({ source: 'cooling', title, key, kind, text, ...more });

export const DESIGN = { targetLabel: 'Design Target', rangeLabel: 'Allowable Range' };
export const CALCULATED = { targetLabel: 'Calculated Target', rangeLabel: 'Ideal Range' };
export const NORMALIZED = { targetLabel: 'Normalized Target', rangeLabel: 'Allowable Range' };
export const NO_TARGET = { targetLabel: '', rangeLabel: 'Allowable Range' };
/** Such values are compared with nothing. */
export const GENERAL_RANGE = 'General Range';
