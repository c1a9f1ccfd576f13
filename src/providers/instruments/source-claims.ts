import type { HeatingKey } from '../engine/state/heating-keys';
import { captureMark, type DataKey, type Reading } from '../engine/state/keys';
import {
  isFree,
  noteSender,
  stopSending,
  stopSlot,
  type LiveState,
  type ReadingSide,
} from '../engine/state/live-readings';
import { isTakenOff } from '../engine/state/taken-off';

/**
 * One instrument family's right to write into the engine. The first family to supply a value keeps it, and a value
 * that the user has captured stays as it is.
 */
export class SourceClaims {
  constructor(
    protected readonly readings: LiveState & Parameters<typeof isTakenOff>[0],
    /** Names the family in `source`. A hub learns its own only once it is connected. */
    public label: string,
  ) {}

  setSource(key: DataKey): void {
    if (isFree(this.readings, 'cooling', key)) this.readings.source[key] = this.label;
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
    if (isFree(this.readings, 'heating', key)) this.readings.source_heating[key] = this.label;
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
  protected supply(key: DataKey, value: Reading, slot: string, capturedWith: DataKey = key): void {
    if (isTakenOff(this.readings, 'cooling', key, value)) return;
    this.setSource(key);
    this.sends('cooling', key, slot);
    if (!this.isCaptured(capturedWith)) this.setValue(key, value);
  }

  protected supplyHeat(key: HeatingKey, value: Reading, slot: string): void {
    if (isTakenOff(this.readings, 'heating', key, value)) return;
    this.setSourceHeat(key);
    this.sends('heating', key, slot);
    if (!this.isCapturedHeat(key)) this.setValueHeat(key, value);
  }

  /** From now until its slot is released, this family answers for the value. */
  protected sends(side: ReadingSide, key: DataKey | HeatingKey, slot: string): void {
    noteSender(this.readings, side, key, { label: this.label, slot });
  }

  /** The instrument no longer sends a value. */
  protected release(key: DataKey): void {
    stopSending(this.readings, 'cooling', key, this.label);
  }

  /** Nor anything that it sends from this slot, on either side, or from any of its slots. */
  protected releaseSlot(slot?: string): void {
    stopSlot(this.readings, this.label, slot);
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
