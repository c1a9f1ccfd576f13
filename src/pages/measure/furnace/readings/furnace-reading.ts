import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { stageKey, type FiringStage, type HeatingKey } from '../../../../providers/engine/state/heating-keys';
import { LiveRow, ReadingRow, type Family, type PageReadings } from '../../shared/reading-row';
import type { FurnaceRow } from './furnace-rows';

export const heatingFamily = (engine: RAVAzedavo): Family<HeatingKey> => ({
  data: engine.data_heating,
  source: engine.source_heating,
});

type Page = PageReadings<HeatingKey>;

const look = (row: FurnaceRow, stage: FiringStage) => ({
  label: row.label,
  unit: row.unit,
  kind: row.kind,
  shownAs: row.shownAs,
  placeholder: '',
  known: (stage && row.knownAtLowFire) || row.known,
});

/** A reading that is typed in the user's unit. */
class ConvertedReading extends ReadingRow<HeatingKey> {
  /** No template asks for single readings of a furnace. */
  override readonly paths = [];

  constructor(
    page: Page,
    private readonly row: FurnaceRow,
    private readonly stage: FiringStage,
  ) {
    super(page, stageKey(row.key, stage) as HeatingKey, look(row, stage));
  }

  override leave(): void {
    super.leave();
    this.row.left?.(this.page.engine, this.stage);
  }
}

/** One that is kept as it is typed, or only shown. */
class PlainReading extends LiveRow<HeatingKey> {
  override readonly paths = [];

  constructor(
    page: Page,
    private readonly row: FurnaceRow,
    stage: FiringStage,
  ) {
    super(page, stageKey(row.key, stage) as HeatingKey, look(row, stage));
  }

  override get readOnly(): boolean {
    return !!this.row.derived || super.readOnly;
  }

  override get calculated(): boolean {
    return !!this.row.derived || super.calculated;
  }
}

/** A row of the table with its value in either firing stage. */
export class FurnaceReading {
  private readonly first: ReadingRow<HeatingKey>;
  private readonly lowFire: ReadingRow<HeatingKey>;

  constructor(
    private readonly page: Page,
    readonly row: FurnaceRow,
  ) {
    const Reading = row.kind && !row.derived ? ConvertedReading : PlainReading;
    this.first = new Reading(page, row, '');
    this.lowFire = row.hasLowFire ? new Reading(page, row, '_low_fire') : this.first;
  }

  /** Cells share the values of the first stage. */
  get shown(): ReadingRow<HeatingKey> {
    return this.page.engine.active_heating_stage_or_cell === '_low_fire' ? this.lowFire : this.first;
  }

  /** A value that is kept as it is typed is kept at every key. */
  get saveOn(): 'leave' | 'key' {
    return this.row.kind ? 'leave' : 'key';
  }
}
