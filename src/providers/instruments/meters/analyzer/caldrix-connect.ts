import { Subject } from 'rxjs';
import type { BleCentral } from '../../../../platform/ble-central';
import type { SearchingDriver, Timer } from '../../connection/driver';
import type { SavedDevice } from '../../connection/saved-device';
import { findAndConnect, NOT_CONNECTED, NOT_FOUND } from '../../connection/find-and-connect';
import { AnalyzerLink } from './analyzer-link';
import { AnalyzerReplies } from './analyzer-replies';
import {
  BLOCKS,
  CHANNEL,
  inPieces,
  measureInfoFrame,
  measureListFrame,
  MODE,
  readFrame,
  type ReplyLabel,
} from './command-frames';
import { HeatingReadings, type HeatingNeeds, type TempVals } from './heating-readings';

export interface CaldrixNeeds extends HeatingNeeds {
  ble: BleCentral;
}

const WINDOWS = 2;
const WINDOW = 7_000;
const NOT_SIGHTED = `${NOT_FOUND} If it is, please try cycling Bluetooth OFF and ON and try again.`;

/** ms between two commands, and the pause around a test command and between two cycles. */
const STEP = 500;
const PAUSE = 1_500;

/**
 * The Caldrix combustion analyzer. Replies do not say what they answer: the command sent last decides how they are
 * read, so that commands keep their distance.
 */
export class CaldrixConnect implements SearchingDriver {
  connected = false;
  deviceConnectedObj?: SavedDevice;
  /** The reply that is expected now. */
  type: ReplyLabel | 'writemeasurelist' | 'writedevicestatus' | null = null;
  /** The standing link was lost. */
  readonly disconnect_observable = new Subject<true>();

  private link?: AnalyzerLink;
  private readonly heating: HeatingReadings;
  private readonly replies: AnalyzerReplies;
  /** Whether the analyzer has the measure list. Before that, nobody knows which reading stands where. */
  private isListWritten = false;
  private getMeasurementsTimeout?: Timer;
  private readDeviceStatusTimeout?: Timer;
  private readMeasureListTimeout?: Timer;

  constructor(private readonly needs: CaldrixNeeds) {
    this.heating = new HeatingReadings(needs);
    this.replies = new AnalyzerReplies(needs.engine, this.heating);
  }

  get dataReceived(): AnalyzerReplies['dataReceived'] {
    return this.replies.dataReceived;
  }

  get tempVals(): TempVals {
    return this.heating.tempVals;
  }

  /** Looks for the analyzer, twice if need be, and connects it. Rejects with the text to show. */
  async scan(device: SavedDevice): Promise<SavedDevice> {
    const { ble } = this.needs;
    for (let window = 0; window < WINDOWS; window++) {
      // A connected analyzer does not show itself.
      this.endLink();
      ble.disconnect(device.id ?? '').catch(() => undefined);
      try {
        return await findAndConnect(ble, { services: [], accepts: (id) => id === device.id, listenFor: WINDOW }, () =>
          this.connect(device),
        );
      } catch (reason) {
        if (reason !== null) throw reason;
      }
    }
    throw NOT_SIGHTED;
  }

  async connect(device: SavedDevice): Promise<SavedDevice> {
    const { ble } = this.needs;
    this.endLink();
    this.deviceConnectedObj = device;
    const link = (this.link = new AnalyzerLink(ble, device.id ?? ''));
    try {
      await ble.connect(link.id, () => this.lose(link));
    } catch (error) {
      console.info(`The analyzer did not connect: ${String(error)}`);
      this.lose(link);
      throw NOT_CONNECTED;
    }
    if (!link.isUp) {
      // Disconnected in the meantime. A newer attempt may already hold the link.
      if (!this.link) await ble.disconnect(link.id).catch(() => undefined);
      throw NOT_CONNECTED;
    }
    this.connected = true;
    link.listen((piece) => this.takePiece(piece));
    this.startUp(link);
    return device;
  }

  async disconnect(device: SavedDevice): Promise<SavedDevice> {
    try {
      await this.needs.ble.disconnect(device.id ?? '');
      return device;
    } finally {
      this.endLink();
    }
  }

  /** Bytes of a reply with one register for each value. */
  getMeasurementLength(): number {
    return 2 * (this.dataReceived.devicestatus?.count_measure_values ?? 0);
  }

  // Tests

  startCombustionTest = (): void => this.writeMeasureInfo(MODE.combustion);
  startCOTest = (): void => this.startAs('co', MODE.gas);
  startDifferentialTemperatureTest = (): void => this.startAs('delta_t', MODE.gas);
  startDraftTest = (): void => this.writeMeasureInfo(MODE.pressure, CHANNEL.draft);
  startDifferentialPressureTest = (): void => this.writeMeasureInfo(MODE.pressure, CHANNEL.differential);
  startPressureTest = (): void => this.startAs('pressure', MODE.pressure, CHANNEL.pressure);
  startManifoldPressureTest = (): void => this.startAs('pressure_manifold', MODE.pressure, CHANNEL.pressure);
  startFuelPressureTest = (): void => this.startAs('pressure_fuel', MODE.pressure, CHANNEL.pressure);
  startInducedDraftPressureTest = (): void => this.startAs('draft_induced', MODE.pressure, CHANNEL.pressure);
  startZero = (): void => this.writeMeasureInfo(MODE.zero);
  stopTest = (): void => this.writeMeasureInfo(MODE.stopped);

  /** The analyzer reports some tests alike; the engine remembers which of them was started. */
  private startAs(test: string, mode: number, channel?: number): void {
    this.needs.engine.active_heating_mode_temporary = test;
    this.writeMeasureInfo(mode, channel);
  }

  private writeMeasureInfo(mode: number, channel?: number): void {
    this.queueStream();
    this.link?.after(STEP, () => this.writeCommand(measureInfoFrame(mode, channel), 'writedevicestatus'));
  }

  // Link

  private startUp(link: AnalyzerLink): void {
    this.read('deviceinfo');
    link.after(2 * STEP, () => this.read('measureinfo'));
    link.after(3 * STEP, () => this.read('devicestatus'));
    link.after(4 * STEP, () => {
      this.read('measureiddictionary');
      this.queueStream();
    });
    link.after(5 * STEP, () => this.writeMeasureList());
  }

  private lose(link: AnalyzerLink): void {
    link.end();
    if (link !== this.link) return;
    const wasConnected = this.connected;
    this.endLink();
    if (wasConnected) this.disconnect_observable.next(true);
  }

  private endLink(): void {
    this.link?.end();
    this.link = undefined;
    if (this.connected) this.heating.leave();
    this.connected = false;
    this.isListWritten = false;
    this.type = null;
    this.replies.forget();
  }

  // Polling

  private getMeasurements(): void {
    if (this.isListWritten && this.replies.isDictionaryWhole) return this.runCycle();
    // Both come once, at the start. Without either, the readings cannot be told apart.
    if (this.isListWritten) this.read('measureiddictionary');
    else this.writeMeasureList();
    this.getMeasurementsTimeout = this.link?.after(STEP, () => this.runCycle());
  }

  private runCycle(): void {
    const { link } = this;
    this.poll('measureinfo');
    this.readDeviceStatusTimeout = link?.after(STEP, () => {
      this.poll('devicestatus');
      this.readMeasureListTimeout = link.after(STEP, () => {
        if (this.isListWritten) this.poll('measurelist');
        this.getMeasurementsTimeout = link.after(PAUSE, () => this.getMeasurements());
      });
    });
  }

  private queueStream(): void {
    this.clearMeasurementTimeouts();
    this.getMeasurementsTimeout = this.link?.after(PAUSE, () => this.getMeasurements());
  }

  private clearMeasurementTimeouts(): void {
    for (const timer of [this.getMeasurementsTimeout, this.readDeviceStatusTimeout, this.readMeasureListTimeout])
      this.link?.cancel(timer);
  }

  /** On a slow link a reading is left out rather than asked for late. */
  private poll(block: ReplyLabel): void {
    if (!this.link?.isBusy) this.read(block);
  }

  // Commands

  private read(block: ReplyLabel): void {
    this.writeCommand(readFrame(block), block);
  }

  private writeCommand(frame: Uint8Array, label: NonNullable<CaldrixConnect['type']>): void {
    const { link } = this;
    link?.inTurn(async () => {
      // What is left of a long reply with a lost piece would shift every number of the next.
      if (label in BLOCKS && label !== 'measureinfo' && label !== 'devicestatus')
        this.replies.forget(label as ReplyLabel);
      await link.write(frame);
      if (link.isUp) this.type = label;
    });
  }

  private writeMeasureList(): void {
    const { link } = this;
    link?.inTurn(async () => {
      const pieces = inPieces(measureListFrame());
      const last = pieces.pop()!;
      for (const piece of pieces) if (!(await link.write(piece))) return;
      const isWritten = await link.write(last);
      if (!link.isUp) return;
      this.isListWritten = isWritten;
      this.type = 'writemeasurelist';
    });
  }

  // Replies

  private takePiece(piece: Uint8Array): void {
    const { type } = this;
    if (type === null || type === 'writemeasurelist' || type === 'writedevicestatus') return;
    if (this.replies.take(type, piece)) this.type = null;
  }
}
