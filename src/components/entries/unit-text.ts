import { hasReading, type Loose } from '../../providers/engine/formulas/presence';
import type { EntryKind } from '../../providers/engine/units/convert-data';
import type { DisplayKind } from '../../providers/engine/units/prettify-data';

/** The part of the engine that stands between its own units and the user's. */
export interface UnitDisplay {
  prettifyData(value: unknown, kind: DisplayKind, raw?: boolean): string;
  convertData(entry: string, kind: EntryKind): number | string | undefined;
}

/** The kinds whose shown number can be typed back: a quantity and its decimals ("temperature1"), or decimals alone. */
export type NumberKind = Extract<DisplayKind, `${EntryKind}${number}` | `${number}`>;

/** A value as text in the user's unit, and an entry as a value. Without a kind, numbers stay as they are. */
export class UnitText {
  constructor(
    private readonly units?: UnitDisplay,
    private readonly kind?: NumberKind,
  ) {}

  /** Empty when there is no value. */
  toEntry(value: Loose): string {
    if (!hasReading(value)) return '';
    const text = this.units && this.kind ? this.units.prettifyData(value, this.kind, true) : String(value);
    return Number.isFinite(Number(text)) ? text : '';
  }

  /** Null for an empty field. */
  toInternal(entry: string): number | null {
    if (!hasReading(entry)) return null;
    const quantity = this.kind?.replace(/\d$/, '') as EntryKind | '' | undefined;
    const value = Number(this.units && quantity ? this.units.convertData(entry, quantity) : entry);
    return Number.isFinite(value) ? value : null;
  }
}
