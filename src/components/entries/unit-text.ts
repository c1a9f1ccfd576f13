import { hasReading, type Loose } from '../../providers/engine/calculations/presence';

/** The part of the engine that stands between internal units and the user's. */
export interface UnitDisplay {
  prettifyData(value: Loose, kind: string, raw?: boolean): string | number;
  convertData(entry: Loose, kind: string): Loose;
}

/** Texts of one kind of value. The display kinds are named after the entered kind and the decimals: "temperature1". */
export class UnitText {
  constructor(
    private readonly units: UnitDisplay | undefined,
    private readonly kind: string,
    private readonly decimals?: number,
  ) {}

  private get shownAs(): string {
    return `${this.kind}${this.decimals ?? ''}`;
  }

  /** For reading: thousands grouped, "--" when there is none. May hold markup such as "&deg;". */
  toReading(value: Loose): string {
    if (!hasReading(value)) return '--';
    return this.units && this.shownAs ? String(this.units.prettifyData(value, this.shownAs)) : String(value);
  }

  /** For a number field: digits only, empty when there is none. */
  toEntry(value: Loose): string {
    if (!hasReading(value)) return '';
    const text =
      this.units && this.shownAs ? String(this.units.prettifyData(value, this.shownAs, true)) : String(value);
    return Number.isFinite(Number(text)) ? text : '';
  }

  /** What the field holds, in internal units; null for an empty field. */
  toInternal(entry: string): number | null {
    if (!hasReading(entry)) return null;
    const value = Number(this.units && this.kind ? this.units.convertData(entry, this.kind) : entry);
    return Number.isFinite(value) ? value : null;
  }
}
