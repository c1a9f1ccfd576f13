import type { Data, HeatingData, HeatingSource, Source } from '../engine/state/families';
import type { HeatingKey } from '../engine/state/heating-keys';
import { captureMark, type DataKey, type Reading } from '../engine/state/keys';

/** Values filled in from a program's own records; an instrument may take them over. */
const PROGRAM_SOURCE = 'DozidadUzede';

/** The readings of the engine and who supplies each. Its families are replaced as a whole, so look them up each time. */
export interface ReadingHolder {
  data: Data;
  source: Source;
  data_heating: HeatingData;
  source_heating: HeatingSource;
}

const isFree = (owner: string | null | undefined): boolean => !owner || owner === PROGRAM_SOURCE;

/**
 * One instrument family's right to write into the engine. The first family to supply a value keeps it, and a value
 * that the user has captured stays as it is.
 */
export class SourceClaims {
  constructor(
    protected readonly readings: ReadingHolder,
    /** Names the family in `source`. A hub learns its own only once it is connected. */
    public label: string,
  ) {}

  setSource(key: DataKey): void {
    if (isFree(this.readings.source[key])) this.readings.source[key] = this.label;
  }

  setValue(key: DataKey, value: Reading): void {
    if (this.readings.source[key] === this.label) this.readings.data[key] = value;
  }

  unsetSource(key: DataKey): void {
    if (this.mayClear(key)) this.readings.source[key] = null;
  }

  unsetValue(key: DataKey): void {
    if (this.mayClear(key)) this.readings.data[key] = null;
  }

  setSourceHeat(key: HeatingKey): void {
    if (isFree(this.readings.source_heating[key])) this.readings.source_heating[key] = this.label;
  }

  setValueHeat(key: HeatingKey, value: Reading): void {
    if (this.readings.source_heating[key] === this.label) this.readings.data_heating[key] = value;
  }

  unsetSourceHeat(key: HeatingKey): void {
    if (this.mayClearHeat(key)) this.readings.source_heating[key] = null;
  }

  unsetValueHeat(key: HeatingKey): void {
    if (this.mayClearHeat(key)) this.readings.data_heating[key] = null;
  }

  isCaptured(key: DataKey): boolean {
    return Boolean(this.readings.data[captureMark(key)]);
  }

  isCapturedHeat(key: HeatingKey): boolean {
    return Boolean(this.readings.data_heating[captureMark(key)]);
  }

  /** Claims a value and writes the reading, unless the user captured the value or the one it belongs to. */
  protected supply(key: DataKey, value: Reading, capturedWith: DataKey = key): void {
    this.setSource(key);
    if (!this.isCaptured(capturedWith)) this.setValue(key, value);
  }

  protected supplyHeat(key: HeatingKey, value: Reading): void {
    this.setSourceHeat(key);
    if (!this.isCapturedHeat(key)) this.setValueHeat(key, value);
  }

  /** Clears a value and gives it free. The value goes first: once the source is empty, it is nobody's to clear. */
  protected release(key: DataKey): void {
    this.unsetValue(key);
    this.unsetSource(key);
  }

  protected releaseHeat(key: HeatingKey): void {
    this.unsetValueHeat(key);
    this.unsetSourceHeat(key);
  }

  /** An air stream whose humidity is measured has its wet bulb derived, not the other way round. */
  protected deriveWetBulb(isMeasured: (source: string | null | undefined) => boolean): void {
    const { data, source } = this.readings;
    for (const side of ['leaving', 'entering'] as const)
      if (
        isMeasured(source[`temperature_${side}_dry_bulb`]) &&
        isMeasured(source[`relative_humidity_${side}`]) &&
        data.calculated?.[`relative_humidity_${side}`]
      ) {
        data.calculated[`temperature_${side}_wet_bulb`] = true;
        data.calculated[`relative_humidity_${side}`] = false;
      }
  }

  private mayClear(key: DataKey): boolean {
    return this.readings.source[key] === this.label && !this.isCaptured(key);
  }

  private mayClearHeat(key: HeatingKey): boolean {
    return this.readings.source_heating[key] === this.label && !this.isCapturedHeat(key);
  }
}
