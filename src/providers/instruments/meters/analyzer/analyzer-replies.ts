import type { RAVAzedavo } from '../../../engine/ravazedavo';
import { CHANNEL, MODE, type ReplyLabel } from './command-frames';
import {
  decodeDeviceInfo,
  decodeDeviceStatus,
  decodeDictionary,
  decodeMeasureInfo,
  decodeReading,
  MOST_VALUES,
  type DeviceInfo,
  type DeviceStatus,
  type DictionaryEntry,
  type MeasureInfo,
} from './decode-caldrix';
import type { HeatingReadings } from './heating-readings';
import { ReplyBuffers } from './reply-buffers';

/** Kept from the last reply of each kind. */
interface DataReceived {
  deviceinfo?: DeviceInfo;
  measureinfo?: MeasureInfo;
  devicestatus?: DeviceStatus;
  measureiddictionary: DictionaryEntry[];
}

/** Reads what the analyzer answers, and brings it into the engine. */
export class AnalyzerReplies {
  readonly dataReceived: DataReceived = { measureiddictionary: [] };
  private readonly buffers = new ReplyBuffers();

  constructor(
    private readonly engine: RAVAzedavo,
    private readonly heating: HeatingReadings,
  ) {}

  /** Takes the next piece of a reply, and tells whether it was the last. */
  take(label: ReplyLabel, piece: Uint8Array): boolean {
    const reply = this.buffers.take(label, piece, this.valueCount);
    if (reply) this.takeReply(label, reply);
    return reply !== null;
  }

  /** Drops what has arrived of a reply, or of all. */
  forget(label?: ReplyLabel): void {
    if (label) this.buffers.forget(label);
    else this.buffers.forgetAll();
  }

  /**
   * Whether the dictionary names every value. Read before the measure list was written, it covers only what the
   * analyzer was asked for last.
   */
  get isDictionaryWhole(): boolean {
    return this.dataReceived.measureiddictionary.length >= Math.max(this.valueCount, 1);
  }

  private get valueCount(): number {
    return Math.min(this.dataReceived.devicestatus?.count_measure_values ?? 0, MOST_VALUES);
  }

  private takeReply(label: ReplyLabel, reply: Uint8Array): void {
    const { dataReceived } = this;
    switch (label) {
      case 'deviceinfo':
        dataReceived.deviceinfo = decodeDeviceInfo(reply) ?? dataReceived.deviceinfo;
        return;
      case 'measureinfo':
        return this.takeMeasureInfo(decodeMeasureInfo(reply));
      case 'devicestatus':
        dataReceived.devicestatus = decodeDeviceStatus(reply) ?? dataReceived.devicestatus;
        return;
      case 'measureiddictionary':
        if (dataReceived.measureiddictionary.length < MOST_VALUES)
          dataReceived.measureiddictionary = decodeDictionary(reply, this.valueCount);
        return;
      case 'measurelist':
        return this.takeMeasureList(reply);
    }
  }

  /** The analyzer's own state wins over what a page has set. */
  private takeMeasureInfo(info: MeasureInfo | null): void {
    if (!info) return;
    this.dataReceived.measureinfo = info;
    this.engine.active_heating_mode = this.modeOf(info);
  }

  private modeOf({ measurement_status, o2_reference_value }: MeasureInfo): string | undefined {
    const started = this.engine.active_heating_mode_temporary;
    switch (measurement_status) {
      case MODE.combustion:
        return 'combustion';
      case MODE.pressure:
        if (o2_reference_value === CHANNEL.draft) return 'draft';
        if (o2_reference_value === CHANNEL.differential) return 'pressure_differential';
        return started || 'pressure';
      case MODE.gas:
        return started || 'co';
      case MODE.zero:
        return 'zero';
      default:
        return undefined;
    }
  }

  private takeMeasureList(reply: Uint8Array): void {
    const covered = this.dataReceived.measureiddictionary.slice(0, this.valueCount);
    covered.forEach((entry, position) => (entry.value = decodeReading(reply, position)));
    this.heating.take(covered);
  }
}
