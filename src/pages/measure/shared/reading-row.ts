import { unitLabel } from '../../../components/entries/unit-label';
import type { NumberKind } from '../../../components/entries/unit-text';
import { hasReading, isSet } from '../../../providers/engine/formulas/presence';
import type { DisplayKind } from '../../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { DataKey, Reading } from '../../../providers/engine/state/keys';

/** The source label of a value that a page has derived from others. */
export const CALCULATED = 'Calculated';

/** Readings that belong together, and the instruments that they come from. */
export interface Family<Key extends string> {
  data: { [K in Key]?: Reading };
  source: { [K in Key]?: string | null };
}

/** What the rows of a measurement page share. The engine's families are replaced at times, so each row asks it anew. */
export interface PageReadings<Key extends string = DataKey> {
  engine: RAVAzedavo;
  /** Which readings of the engine the page shows; those of the cooling side, unless given. */
  family?: (engine: RAVAzedavo) => Family<Key>;
  vars: { readonly lumetra: boolean };
  /** The readings of a finished test, which are only shown. */
  savedTestData?: Partial<Record<Key, Reading>>;
  /** What stands in the entries, in the engine's units. An entry that comes back finds its old value here. */
  entries: { [K in Key]?: Reading };
  /** How many customers the quick tests had served when these entries were made. */
  customers?: number;
}

export interface RowLook {
  label: string;
  /** Of a reading whose kind has none. */
  unit?: string;
  /** A reading without a kind stays as it is typed. */
  kind?: NumberKind;
  /** The most that a share can be. */
  whole?: number;
  /** What is only read, where that is not the kind. */
  shownAs?: DisplayKind;
  placeholder: string;
  /** The instruments whose names the row shows. */
  known: readonly string[];
  /** The name under which a project's template knows the reading; the key, unless given. */
  field?: string;
}

const HALVES = ['data.tests.ac_system_test_in.', 'data.tests.ac_system_test_out.'];
/** Where a project's template says whether the reading is required. */
export const templatePaths = (field: string): string[] => HALVES.map((half) => half + field);

/** One reading: typed, or shown when an instrument, a derivation or a finished test supplies it. */
export class ReadingRow<Key extends string = DataKey> {
  readonly paths: readonly string[];

  constructor(
    protected readonly page: PageReadings<Key>,
    readonly key: Key,
    readonly look: RowLook,
  ) {
    this.paths = templatePaths(look.field ?? key);
    page.customers ??= page.engine.visit.ages.customers;
    if (hasReading(this.live) && !isSet(this.source)) page.entries[key] ??= this.live;
  }

  private get family(): Family<Key> {
    const { engine, family } = this.page;
    return family?.(engine) ?? (engine as unknown as Family<Key>);
  }

  /** The user may choose another one in the settings while the page stays open in its tab. */
  get unit(): string | undefined {
    return this.look.unit ?? unitLabel(this.look.kind, this.page.engine.globalVars.units);
  }

  get source(): string | null | undefined {
    return this.family.source[this.key];
  }

  get supplied(): boolean {
    return isSet(this.source);
  }

  get calculated(): boolean {
    return this.source === CALCULATED;
  }

  /** Whether an instrument supplies the reading. */
  protected get measured(): boolean {
    return this.supplied && !this.calculated;
  }

  get readOnly(): boolean {
    return this.page.vars.lumetra || this.supplied || this.finished;
  }

  /** What stands in the entry, or is shown in its place. */
  get value(): Reading {
    if (this.finished) return this.page.savedTestData?.[this.key];
    this.forgetPrevious();
    // An instrument has measured the quantity: what was typed before doesn't come back.
    if (this.measured) delete this.page.entries[this.key];
    if (this.readOnly) return this.live;
    // When an instrument stops, its last reading stands in the entry.
    return this.key in this.page.entries ? this.page.entries[this.key] : (this.live ?? undefined);
  }

  /** Shown in place of a number. */
  get note(): string | undefined {
    return undefined;
  }

  saveData(value: Reading): void {
    this.page.entries[this.key] = value;
    this.live = value;
  }

  /** If the next customer has begun while the page is open, readings that have left the gauges leave its entries, too. */
  private forgetPrevious(): void {
    const { engine, entries, customers } = this.page;
    if (customers === engine.visit.ages.customers) return;
    this.page.customers = engine.visit.ages.customers;
    for (const key of Object.keys(entries) as Key[]) if (!hasReading(this.family.data[key])) delete entries[key];
  }

  /** Gives the engine back a reading that it has dropped, if the entry still shows it when it is left. */
  leave(): void {
    this.forgetPrevious();
    const shown = this.page.entries[this.key];
    if (!this.readOnly && !hasReading(this.live) && hasReading(shown)) this.saveData(shown);
  }

  protected get finished(): boolean {
    return hasReading(this.page.savedTestData?.[this.key]);
  }

  protected get live(): Reading {
    return this.family.data[this.key];
  }
  protected set live(value: Reading) {
    const { engine, family } = this.page;
    this.family.data[this.key] = value;
    engine.visit.noteTyped(family ? 'data_heating' : 'data', this.key);
  }
}

/** A row without an entry of its own: it edits what the engine holds at the moment. */
export class LiveRow<Key extends string = DataKey> extends ReadingRow<Key> {
  override get value(): Reading {
    return this.finished ? this.page.savedTestData?.[this.key] : this.live;
  }

  override saveData(value: Reading): void {
    this.live = value;
  }

  override leave(): void {}
}
