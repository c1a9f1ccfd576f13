/*
 * Extends one clamp meter with a second one that it builds itself, and keeps no copy of the second
 * one's readings: getters look them up at each access, and methods hand their arguments on. Both
 * meters receive the same shared object, so they have one device list and one set of power
 * readings between them. Status, device id, latest reading and statistics stay separate for each
 * meter.
 */
import type { SavedDevice } from '../../connection/saved-device';
import { ClampMeter, type MeterModel, type MeterShared } from './clamp-meter';
import { Idvm550 } from './idvm550';
import type { MeterReading } from './meter-reading';
import type { PowerReadings } from './power-readings';

/** The iDVM510 under the plain names, the iDVM550 under those with its number, and what the two share. */
export abstract class ClampMeterPair extends ClampMeter {
  readonly idvm550: Idvm550;
  readonly disconnect_observable550: Idvm550['disconnect_observable'];
  readonly data_device_observable550: Idvm550['data_device_observable'];
  readonly data_observable550: Idvm550['data_observable'];
  readonly value_observable550: Idvm550['value_observable'];

  constructor(model: MeterModel, shared: MeterShared) {
    super(model, shared);
    this.idvm550 = new Idvm550(shared);
    // These are the same objects under a second name, so a subscriber to either name hears the
    // same events. They can be copied once because the meter never replaces them; status, value
    // and the like are reassigned with each reading and therefore need getters.
    this.disconnect_observable550 = this.idvm550.disconnect_observable;
    this.data_device_observable550 = this.idvm550.data_device_observable;
    this.data_observable550 = this.idvm550.data_observable;
    this.value_observable550 = this.idvm550.value_observable;
  }

  get device_list(): MeterShared['device_list'] {
    return this.shared.device_list;
  }
  /**
   * Read from the shared power, not from one meter's latest reading, so it does not tell which
   * meter measured it.
   */
  get sub1(): PowerReadings['sub1'] {
    return this.shared.power.sub1;
  }
  get sub2(): PowerReadings['sub2'] {
    return this.shared.power.sub2;
  }
  get power_factor(): string | undefined {
    return this.shared.power.power_factor;
  }

  get status550(): ClampMeter['status'] {
    return this.idvm550.status;
  }
  get device_id550(): ClampMeter['device_id'] {
    return this.idvm550.device_id;
  }
  get partial_value(): Idvm550['partial_value'] {
    return this.idvm550.partial_value;
  }
  get decoded_data550(): ClampMeter['decoded_data'] {
    return this.idvm550.decoded_data;
  }
  get value550(): ClampMeter['value'] {
    return this.idvm550.value;
  }
  get units550(): string {
    return this.idvm550.units;
  }
  get mode550(): ClampMeter['mode'] {
    return this.idvm550.mode;
  }
  get ac_dc550(): ClampMeter['ac_dc'] {
    return this.idvm550.ac_dc;
  }
  get i550(): number {
    return this.idvm550.i;
  }
  get timeStart550(): ClampMeter['timeStart'] {
    return this.idvm550.timeStart;
  }
  get recorded_data_objects550(): ClampMeter['recorded_data_objects'] {
    return this.idvm550.recorded_data_objects;
  }
  get trending_data_series550(): ClampMeter['trending_data_series'] {
    return this.idvm550.trending_data_series;
  }

  connect550(device: SavedDevice): Promise<SavedDevice> {
    return this.idvm550.connect(device);
  }

  disconnect550(device: SavedDevice): Promise<SavedDevice> {
    return this.idvm550.disconnect(device);
  }

  stream550(id: string): void {
    this.idvm550.stream(id);
  }

  getData550(): void {
    this.idvm550.getData();
  }

  /**
   * A reading in mode 9 goes through the shared power as well. If that does not take it, value550
   * becomes 'OL' and the reading is left out of the statistics.
   */
  saveData550(reading: MeterReading): void {
    this.idvm550.saveData(reading);
  }
}
