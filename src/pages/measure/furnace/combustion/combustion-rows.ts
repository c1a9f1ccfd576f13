import { UnitText } from '../../../../components/entries/unit-text';
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import {
  stageKey,
  type CombustionQuantity,
  type HeatingKey,
  type StageSuffix,
} from '../../../../providers/engine/state/heating-keys';
import type { Reading } from '../../../../providers/engine/state/keys';
import { LiveRow, type PageReadings } from '../../shared/reading-row';

interface Quantity {
  key: CombustionQuantity | 'temperature_outdoor_air';
  label: string;
  /** Of a number that stays as it is typed; all others are temperatures. */
  unit?: string;
  shownAs?: DisplayKind;
  known: readonly string[];
}

const CALDRIX = ['Caldrix'];
const SCANNED = ['Caldrix', 'Bacharach'];
const ALL = ['Caldrix', 'Bacharach', 'Testo'];

const number = (key: CombustionQuantity, label: string, unit: string, decimals: '0' | '1', known = ALL): Quantity => ({
  key,
  label,
  unit,
  shownAs: decimals,
  known,
});
const OF_STAGE: readonly Quantity[] = [
  number('co', 'CO', 'ppm', '0', SCANNED),
  number('o2', 'O2', '%', '1'),
  { key: 'temperature_air', label: 'Combustion Air', known: ALL },
  { key: 'temperature_stack', label: 'Stack Temperature', known: ALL },
  number('coaf', 'COaf', 'ppm', '0'),
  number('excess_air', 'Excess Air', '%', '1'),
  number('efficiency_ncv', 'Efficiency NCV', '%', '1', CALDRIX),
  number('efficiency_gcv', 'Efficiency GCV', '%', '1'),
  { key: 'dew_point', label: 'Dew Point', known: CALDRIX },
  number('co2', 'CO2', '%', '1'),
];
const OF_ALL: Quantity = { key: 'temperature_outdoor_air', label: 'Outdoor Air', known: ['Caldrix', 'Weather'] };

type Page = PageReadings<HeatingKey>;

/** A reading of the flue gas, as the engine holds it at the moment. */
export class CombustionRow extends LiveRow<HeatingKey> {
  /** No template asks for single readings of a furnace. */
  override readonly paths = [];
  private typed: Reading;

  constructor(page: Page, quantity: Quantity, stage: StageSuffix) {
    const { key, label, unit, shownAs, known } = quantity;
    const kind = unit ? undefined : 'temperature1';
    super(page, stageKey(key, stage) as HeatingKey, {
      label,
      unit,
      kind,
      // Only the first stage tells tenths of CO2.
      shownAs: key === 'co2' && stage ? '0' : shownAs,
      placeholder: '',
      known,
    });
  }

  /** A number that stays as it is typed is kept at every key. */
  get saveOn(): 'leave' | 'key' {
    return this.look.kind ? 'leave' : 'key';
  }

  override saveData(value: Reading): void {
    this.typed = value;
    super.saveData(value);
  }

  /** Saves a temperature as it is shown, rounded to its last digit, when its entry is left. */
  override leave(): void {
    const { kind } = this.look;
    if (!kind || this.readOnly || this.live === this.typed) return;
    const text = new UnitText(this.page.engine, kind);
    const shown = text.toInternal(text.toEntry(this.live));
    if (shown !== this.live) this.saveData(shown);
  }
}

/** The readings of one stage or cell, then that of the air outside. */
export const combustionRows = (page: Page, stage: StageSuffix): CombustionRow[] => [
  ...OF_STAGE.map((quantity) => new CombustionRow(page, quantity, stage)),
  new CombustionRow(page, OF_ALL, ''),
];
