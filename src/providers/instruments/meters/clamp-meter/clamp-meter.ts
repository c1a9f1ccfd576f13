import { Subject } from 'rxjs';
import type { BleCentral, Peripheral, Uuid } from '../../../../platform/ble-central';
import { LatestListener } from '../../../global-vars/channels';
import type { SavedDevice } from '../../connection/saved-device';
import { findAndConnect, NOT_CONNECTED, NOT_READY } from '../../connection/find-and-connect';
import { OVERLOAD, type Bit, type MeterMode, type MeterReading } from './meter-reading';
import { MeterStatistics } from './meter-statistics';
import type { PowerReadings } from './power-readings';

const STATUSES = {
  initializing: 'initializing',
  scanning: 'scanning',
  connecting: 'connecting',
  connected: 'connected',
  streaming: 'streaming',
  recording: 'recording',
  disconnecting: 'disconnecting',
  disconnected: 'disconnected',
  error: 'error',
  idle: 'idle',
} as const;
export type MeterStatus = keyof typeof STATUSES;

/** What tells one model from the other. */
export interface MeterModel {
  /** Announced when a streaming meter is lost. */
  number: 510 | 550;
  service: Uuid;
  readings: Uuid;
  /** ms; how long to look for it, and how long connecting may take in all. */
  listenFor: number;
  limit: number;
}

export interface MeterShared {
  ble: BleCentral;
  power: PowerReadings;
  /** Every meter that was found or connected, of either model. */
  device_list: Pick<Peripheral, 'id' | 'name'>[];
}

const POWER_MODE = 9;

/** What a meter holds of its latest reading under the same names. */
const KEPT = [
  'base_value',
  'base_units',
  'sign',
  'exponent',
  'rounding',
  'mode',
  'flag',
  'ac_dc',
  'hold',
  'continuity',
  'rel_or_ncv',
  'diode',
  'low_battery',
  'min_range',
  'max_range',
  'trend_min_range',
] as const satisfies readonly (keyof ClampMeter & keyof MeterReading)[];

/** One clamp meter: its link, its latest reading and the statistics of its readings. */
export abstract class ClampMeter extends MeterStatistics {
  readonly statuses = STATUSES;
  status: MeterStatus = 'idle';
  device_id: string | null = null;

  decoded_data: MeterReading | null = null;
  value: string | number | null = null;
  units = '';
  base_value: number | string = '';
  base_units = '';
  sign: 1 | -1 = 1;
  base_adjustment = 0;
  magnitude: number | null = null;
  exponent = 0;
  rounding = 1;
  mode: MeterMode = null;
  flag: string | null = null;
  ac_dc: Bit = 0;
  hold: Bit = 0;
  continuity: Bit = 0;
  rel_or_ncv: Bit = 0;
  diode: Bit = 0;
  low_battery: Bit = 0;
  min_range = 0;
  max_range = 0;
  trend_min_range = 10;

  /** The meter's number: its standing link was lost. */
  readonly disconnect_observable = new Subject<number>();
  readonly data_device_observable = new Subject<MeterReading>();
  readonly data_observable = new LatestListener<MeterReading>();
  readonly value_observable = new LatestListener<string | number | null>();

  private attempts = 0;

  constructor(
    protected readonly model: MeterModel,
    protected readonly shared: MeterShared,
  ) {
    super();
  }

  /** Gives nothing for a part of a reading, null for one that cannot be read. */
  protected abstract read(bytes: Uint8Array): MeterReading | null | undefined;
  /** The link stands; readings are about to come. */
  protected abstract begin(): void;
  /** The link is gone, or never stood. */
  protected abstract end(): void;

  /** Gives the first meter of the model that shows itself. Rejects with the text to show when none does. */
  async scan(): Promise<SavedDevice> {
    const { service, listenFor } = this.model;
    this.status = 'scanning';
    try {
      const search = { services: [service], accepts: () => true, listenFor };
      const device = await findAndConnect(this.shared.ble, search, async (id) => ({ id }));
      this.shared.device_list.push(device);
      return device;
    } catch {
      throw NOT_READY;
    } finally {
      this.status = 'idle';
    }
  }

  /** Any meter of the model will do for a device without an id. Rejects with the text to show. */
  async connect(device: SavedDevice): Promise<SavedDevice> {
    const { service, listenFor, limit } = this.model;
    // An attempt that was given up may have connected all the same. A meter with a link does not show itself.
    if (this.hasLink && this.device_id) await this.disconnect({ id: this.device_id });
    this.status = 'connecting';
    try {
      await findAndConnect(
        this.shared.ble,
        { services: [service], accepts: (id) => !device.id || device.id === id, listenFor, limit },
        (id) => this.open(id),
      );
      return device;
    } catch (reason) {
      if (reason !== null) throw reason;
      this.status = 'error';
      throw NOT_READY;
    }
  }

  async disconnect(device: SavedDevice): Promise<SavedDevice> {
    this.status = 'disconnecting';
    try {
      await this.shared.ble.disconnect(device.id ?? '');
      this.status = 'disconnected';
      this.stopPower();
      return device;
    } catch (error) {
      this.status = 'error';
      throw error;
    }
  }

  stream(id: string): void {
    const { service, readings } = this.model;
    this.shared.ble.notify(
      id,
      service,
      readings,
      (bytes) => this.takePacket(bytes),
      (error) => console.info(`The readings of the iDVM${this.model.number} do not come`, error),
    );
  }

  getData(): void {
    const reading = this.decoded_data;
    if (!reading) return;
    this.value = reading.true_value;
    this.units = reading.true_units;
    this.data_observable.next(reading);
    this.data_device_observable.next(reading);
  }

  saveData(reading: MeterReading): void {
    this.timeStart ??= Date.now();
    if (reading.mode !== POWER_MODE) this.stopPower();
    this.copy(reading);
    if (reading.mode === POWER_MODE) {
      if (!this.shared.power.take(reading)) return this.showOverload();
      if (typeof reading.base_value === 'number') this.value = Math.abs(reading.base_value);
    }
    this.sample(reading, this.value);
    this.value_observable.next(this.value);
  }

  private async open(id: string): Promise<void> {
    const attempt = ++this.attempts;
    // What becomes of an older attempt says nothing about the link of a newer one.
    const leave = (): void => {
      if (attempt === this.attempts) this.leave();
    };
    try {
      this.shared.device_list.push(await this.shared.ble.connect(id, leave));
    } catch (error) {
      console.info(`The iDVM${this.model.number} did not connect: ${String(error)}`);
      leave();
      throw NOT_CONNECTED;
    }
    this.status = 'connected';
    this.device_id = id;
    this.begin();
    this.stream(id);
  }

  private get hasLink(): boolean {
    return this.status === 'connected' || this.status === 'streaming' || this.status === 'recording';
  }

  private leave(): void {
    if (this.hasLink) this.disconnect_observable.next(this.model.number);
    this.status = 'error';
    this.stopPower();
    this.end();
  }

  /** Ends the power if this meter has measured it: the other one may do so now. */
  private stopPower(): void {
    if (this.mode === POWER_MODE) this.shared.power.stop();
  }

  private takePacket(bytes: Uint8Array): void {
    if (this.status !== 'recording' && this.status !== 'disconnected') this.status = 'streaming';
    const reading = this.read(bytes);
    if (reading === undefined) return;
    if (reading === null) return this.showOverload();
    this.decoded_data = reading;
    this.getData();
    this.saveData({ ...reading });
  }

  private showOverload(): void {
    this.value = OVERLOAD;
    this.units = '';
  }

  private copy(reading: MeterReading): void {
    const {
      true_value: value,
      true_units: units,
      unit_base_adjustment: base_adjustment,
      exponent: magnitude,
    } = reading;
    const latest = Object.fromEntries(KEPT.map((field) => [field, reading[field]]));
    Object.assign(this, latest, { value, units, base_adjustment, magnitude });
  }
}
