/*
 * Turns Fieldpiece advertising packets into mapped readings and entries in the list of active
 * probes. Each handler decodes a packet, drops it when the serial is not whole, corrects the
 * value, lets the base class map the serial to a slot, feeds the engine if the slot suits the
 * reading, and then lists the probe. Air probes of one side pass through a table of latest
 * readings, so that the engine receives their mean. That table has to follow the mappings: each
 * override that forgets a mapping or a connection also drops the records behind it.
 */
import { firstValueFrom, timeout } from 'rxjs';
import { hasReading } from '../../../engine/formulas/presence';
import { STANDARD_ATMOSPHERE } from '../../../engine/formulas/saturation';
import type { AdvertisingFamily, PacketHandler, ProbeStatus } from '../../connection/driver';
import { NOT_FOUND } from '../../connection/find-and-connect';
import { AdvertisingProbeDriver, type Heard, type ProbeKind } from '../advertising-probe-driver';
import { plainMap, type ProbeNeeds } from '../probe-driver';
import {
  decodeHygrometer,
  decodeLineTemperature,
  decodeManifold,
  decodePressure,
  decodeProbe,
  decodeWeight,
} from './decode-fieldpiece';
import { AVERAGED, CLAMP_SLOTS, FIELDPIECE, PRESSURE_SLOTS } from './fieldpiece-slots';

const PROBES = {
  clamp: { type: 'Line Temperature', model: 'JL3PC', unit: 'F', decimals: '1', corrected: 'offset' },
  pressure: { type: 'Pressure', model: 'JL3PR', unit: 'psi', decimals: '1', corrected: 'zero' },
  hygrometer: { type: 'Hygrometer', model: 'JL3RH', unit: 'F', unit2: 'RH%', decimals: '1' },
  scale: { type: 'Refrigerant Scale', model: 'SRS3', unit: 'lbs', decimals: '2', corrected: 'zero' },
} satisfies Record<string, ProbeKind>;

/** The readings of a manifold, each of which is listed as a probe of its own. */
const MANIFOLD = {
  low: { type: 'Low Pressure', unit: 'psi', decimals: '1', corrected: 'zero' },
  high: { type: 'High Pressure', unit: 'psi', decimals: '1', corrected: 'zero' },
  suction: { type: 'Suction Temperature', unit: 'F', decimals: '1', corrected: 'offset' },
  liquid: { type: 'Liquid Temperature', unit: 'F', decimals: '1', corrected: 'offset' },
  third: { type: 'Temperature', unit: 'F', decimals: '1', corrected: 'offset' },
} satisfies Record<string, Omit<ProbeKind, 'model'>>;
type ManifoldReading = keyof typeof MANIFOLD;

/** The latest of an averaged air probe, °F and percent. */
interface AirRecord {
  val: number | null;
  val2: number | null;
}

/**
 * Nulls are left out of both sum and count, so 70, null and 74 give 72. With nothing read the
 * result is null, where a division by zero would give NaN.
 */
const mean = (values: (number | null)[]): number | null => {
  const read = values.filter((value) => value !== null);
  return read.length > 0 ? read.reduce((sum, value) => sum + value, 0) / read.length : null;
};

/** ms within which probes in reach are heard. */
const FIRST_PACKET = 5_000;

/** lb that the scale shows as nothing. */
const SCALE_DEAD_BAND = 0.005;

/**
 * The packet dispatcher picks these methods by name from the kind letter, so a renamed handler has
 * to be renamed in its table too.
 */
export interface FieldpieceFamily extends AdvertisingFamily {
  handlerManifold: PacketHandler;
  handlerTemperatureProbe: PacketHandler;
  handlerPressureProbe: PacketHandler;
  handlerHygrometerProbe: PacketHandler;
  handlerScale: PacketHandler;
}

/** Fieldpiece Job Link probes, scale and wireless manifolds. */
export class FPConnect extends AdvertisingProbeDriver implements FieldpieceFamily {
  /** The probe manager lists only probes that have a slot. */
  hideUnusedProbes = false;
  /** By averaged slot. */
  private probes_temp_measurement: Record<string, AirRecord> = plainMap();

  constructor(needs: ProbeNeeds) {
    super(needs, FIELDPIECE);
    // The setting arrives after construction. Until then, and also when the read fails, unused
    // probes stay visible.
    needs.store.get<boolean>('fp_hide_unused_probes').then(
      (hides) => (this.hideUnusedProbes = hides === true),
      (error: unknown) => console.warn('fp_hide_unused_probes could not be read', error),
    );
  }

  connect(): Promise<void> {
    return this.startStreaming();
  }

  /** Switches the family on. Resolves once a probe is heard; rejects with the text to show when none is. */
  async startStreaming(): Promise<void> {
    const before = this.status;
    this.status = 'streaming';
    // `firstValueFrom` subscribes at once, so the wait is in place before the scan is asked for
    // and a packet that comes immediately is not missed.
    const heard = firstValueFrom(this.data_observable.pipe(timeout(FIRST_PACKET)));
    this.restartStream();
    try {
      await heard;
    } catch {
      // Reached by the timeout as well as by a stream that ends or fails early. The former status
      // comes back, and the caller sees the same text in each case.
      this.status = before;
      throw NOT_FOUND;
    }
  }

  restartStream(): void {
    this.scan_wanted.next();
  }

  /**
   * One packet becomes five probes, each mapped, fed and listed under its own serial.
   */
  handlerManifold(bytes: Uint8Array, rssi: number | null): void {
    const packet = decodeManifold(bytes);
    if (!packet) return;
    (Object.keys(MANIFOLD) as ManifoldReading[]).forEach((reading, digit) => {
      // The digit is the position of the reading in `MANIFOLD`: serial 12345678 is listed as
      // 012345678 for the low pressure and 412345678 for the third temperature. Reordering those
      // keys would attach existing mappings to other readings.
      const heard = { ...packet.heard, serial: `${digit}${packet.heard.serial}` };
      const kind = { ...MANIFOLD[reading], model: packet.model };
      const value = packet[reading];
      if (reading === 'low' || reading === 'high')
        this.takePressure(heard, rssi, kind, value === null ? null : this.applyDeadBand(this.signed(value)), reading);
      else this.takeTemperature(heard, rssi, kind, value, reading);
    });
    this.checkActivity();
  }

  handlerTemperatureProbe(bytes: Uint8Array, rssi: number | null): void {
    const heard = decodeProbe(bytes);
    if (!heard) return;
    const value = this.withOffset(heard.serial, decodeLineTemperature(bytes));
    this.takeTemperature(heard, rssi, PROBES.clamp, value);
    this.checkActivity();
  }

  handlerPressureProbe(bytes: Uint8Array, rssi: number | null): void {
    const heard = decodeProbe(bytes);
    if (!heard) return;
    const absolute = decodePressure(bytes);
    // A missing, zero or non-numeric atmosphere falls back to the standard one.
    const atmosphere = Number(this.readings.data.pressure_atmospheric) || STANDARD_ATMOSPHERE;
    // The probe sends absolute pressure. With an atmosphere of 14.7, a reading of 118.4 becomes
    // 103.7 and one of 4.7 becomes -10.0. The sign is settled before the stored zero is taken off,
    // because that correction would shift the value against the limit in `signed`.
    const value = absolute === null ? null : this.withoutZero(heard.serial, this.signed(absolute - atmosphere));
    this.takePressure(heard, rssi, PROBES.pressure, value === null ? null : this.applyDeadBand(value));
    this.checkActivity();
  }

  handlerHygrometerProbe(bytes: Uint8Array, rssi: number | null): void {
    const heard = decodeProbe(bytes);
    if (!heard) return;
    const { serial } = heard;
    this.autoMap(serial, () => this.firstFree('hygrometer_red', 'hygrometer_blue', 'hygrometer_outdoor'));
    const { temperature, humidity } = decodeHygrometer(bytes);
    const slot = this.getMapping(serial);
    const side = this.averagedWith(slot);
    if (slot && side) {
      // Stored before the mean is taken, so that this packet already counts in it.
      this.probes_temp_measurement[slot] = { val: temperature, val2: humidity };
      // Slots of the side without a record add nothing. With 74 in one red slot and 76 in another,
      // 75 is fed, whichever of the two has just sent.
      const records = side.flatMap((other) => this.probes_temp_measurement[other] ?? []);
      this.feedAir(slot, mean(records.map(({ val }) => val)), mean(records.map(({ val2 }) => val2)));
    } else if (slot?.startsWith('hygrometer') || slot?.startsWith('temperature')) {
      // The outdoor slot and those of the duct test have no partners and take the reading as it
      // is.
      this.feedAir(slot, temperature, humidity);
    }
    // The list shows what this probe measured itself, not the mean of its side.
    this.setProbeActivity(heard, rssi, PROBES.hygrometer, temperature, humidity);
    this.checkActivity();
  }

  handlerScale(bytes: Uint8Array, rssi: number | null): void {
    const heard = decodeProbe(bytes);
    if (!heard) return;
    const { serial } = heard;
    this.autoMap(serial, () => this.firstFree('scale'));
    const gross = decodeWeight(bytes);
    let weight = gross === null ? null : this.withoutZero(serial, gross);
    // Applied after the zero is taken off, so a load of 0.004 or -0.004 lb left over from taring
    // reads as exactly 0.
    if (weight !== null && Math.abs(weight) < SCALE_DEAD_BAND) weight = 0;
    if (this.getMapping(serial) === 'scale') this.feed(serial, weight);
    this.setProbeActivity(heard, rssi, PROBES.scale, weight);
    this.checkActivity();
  }

  /** The scale takes "save_gross" and "log_tare" as well. */
  override async zeroPressure(probe: Pick<ProbeStatus, 'serial' | 'type'>, action?: string): Promise<void> {
    // Other probe types go to the base class, without the action. For the scale, no action means a
    // plain zero.
    if (probe.type !== PROBES.scale.type) return super.zeroPressure(probe);
    const { data } = this.readings;
    if (action === 'save_gross') {
      if (!hasReading(data.weight_refrigerant)) return;
      // Keeps the present weight as the gross, both first and final; the scale's zero is not
      // touched.
      data.weight_refrigerant_gross = data.weight_refrigerant_gross_final = data.weight_refrigerant;
      return;
    }
    const entry = this.find(probe.serial);
    if (!entry || !hasReading(entry.value)) return;
    // Books the displayed weight as a charge adjustment and then zeroes the scale. The weight is
    // taken from the entry before the tare; a total of 1.5 and a weight of 2.25 give 3.75.
    if (action === 'log_tare') {
      const value = Number(entry.value);
      data.refrigerant_charge_log_total = Number(data.refrigerant_charge_log_total ?? 0) + value;
      (data.refrigerant_charge_log ??= []).push({ type: 'charge_adjustment', value, tank: null });
      this.tare(probe.serial);
      return;
    }
    // Remembered here because the gross is set to null below, yet still decides whether the
    // success message is shown.
    const hasGross = hasReading(data.weight_refrigerant_gross);
    if (hasGross) {
      const text = 'Please confirm the scale has nothing on it.';
      // Any answer other than "Zero" leaves both the scale and the saved gross as they were.
      if ((await this.needs.dialogs.ask('Confirm Zero', text, ['Cancel', 'Zero'])) !== 'Zero') return;
    }
    // When the tare does not succeed, the saved gross is kept.
    if (!this.tare(probe.serial)) return;
    this.readings.data.weight_refrigerant_gross = this.readings.data.weight_refrigerant_gross_final = null;
    if (hasGross) await this.sayZeroed(probe.serial);
  }

  async findProbeToZero(serial: string): Promise<void> {
    const entry = this.find(serial);
    if (entry) await this.zeroPressure(entry);
  }

  /**
   * The records are found through the mapping, so they are deleted before the base class clears
   * it. A record left behind would go on counting in the mean of its side.
   */
  override clearMapping(serial: string): void {
    for (const slot in this.probes_mapped)
      if (this.probes_mapped[slot] === serial) delete this.probes_temp_measurement[slot];
    super.clearMapping(serial);
  }

  override resetProbeMappings(): void {
    this.probes_temp_measurement = plainMap();
    super.resetProbeMappings();
  }

  override handlerDisconnect(silent = false): void {
    this.probes_temp_measurement = plainMap();
    super.handlerDisconnect(silent);
  }

  protected override forgetEntries(): void {
    super.forgetEntries();
    this.probes_temp_measurement = plainMap();
  }

  /**
   * Leaves a silent air probe out of its side's mean. The mean is cleared only once: the probes that still send write
   * it anew.
   */
  protected override clearSilent(slot: string | null): void {
    const side = this.averagedWith(slot);
    if (slot && side) {
      // Has to be asked before the delete, after which no slot would have a record.
      const wasRead = slot in this.probes_temp_measurement;
      delete this.probes_temp_measurement[slot];
      // On later calls the silent slot has no record any more. While another probe of the side
      // still has one, the engine value is that probe's and must stay; once none has, the base
      // class may clear it.
      if (!wasRead && side.some((other) => other in this.probes_temp_measurement)) return;
    }
    super.clearSilent(slot);
  }

  /**
   * Gives all slots of the side, the asked one included, or undefined for a slot that is not
   * averaged.
   */
  private averagedWith(slot: string | null): string[] | undefined {
    return slot === null ? undefined : Object.values(AVERAGED).find((side) => side.includes(slot));
  }

  /**
   * Expects a value that is already corrected. A probe without a slot, or with one outside
   * `CLAMP_SLOTS`, is still listed but feeds nothing.
   */
  private takeTemperature(
    heard: Heard,
    rssi: number | null,
    kind: ProbeKind,
    value: number | null,
    reading?: ManifoldReading,
  ): void {
    const { serial } = heard;
    this.autoMap(serial, () => this.temperatureSlot(reading));
    if (CLAMP_SLOTS.includes(this.getMapping(serial) ?? '')) this.feed(serial, value);
    this.setProbeActivity(heard, rssi, kind, value);
  }

  /**
   * The low side of a manifold prefers blue; its high side and single pressure probes prefer red.
   * Either takes the other colour when its own is occupied.
   */
  private takePressure(
    heard: Heard,
    rssi: number | null,
    kind: ProbeKind,
    value: number | null,
    side?: 'low' | 'high',
  ): void {
    const { serial } = heard;
    this.autoMap(serial, () => {
      this.separate('pressure_red', 'pressure_blue');
      return side === 'low'
        ? this.firstFree('pressure_blue', 'pressure_red')
        : this.firstFree('pressure_red', 'pressure_blue');
    });
    if (PRESSURE_SLOTS.includes(this.getMapping(serial) ?? '')) this.feed(serial, value);
    this.setProbeActivity(heard, rssi, kind, value);
  }

  private temperatureSlot(reading?: ManifoldReading): string | null {
    this.separate('clamp_red', 'clamp_blue');
    const { clamp_discharge, clamp_red, clamp_blue, hygrometer_outdoor } = this.probes_mapped;
    if (reading === 'suction' && !clamp_discharge && !clamp_blue) return 'clamp_blue';
    if (reading === 'third' && !hygrometer_outdoor) return 'hygrometer_outdoor';
    // With both line slots taken, a manifold reading that gets this far stays unmapped and does
    // not go on to the discharge slot.
    if (reading && clamp_red && clamp_blue) return null;
    return this.clampSlot('clamp_red', 'clamp_blue', 'clamp_discharge');
  }

  /** The dead band comes before the sign, and again after the last correction. */
  private signed(pressure: number): number {
    // Negative pressures arrive as 16-bit two's complement in tenths, hence the 6553.6, which is
    // 65536 tenths. A value of 6552.6 becomes -1.0, while 345.6 stays as it is.
    const banded = this.applyDeadBand(pressure);
    return banded > 6000 ? banded - 6553.6 : banded;
  }
}
