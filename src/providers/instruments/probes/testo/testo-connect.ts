/*
 * Turns the notifications of connected probes into engine readings. Each part goes through the
 * frame buffers; a completed frame is routed by its kind, then decoded, checked for range,
 * corrected, rounded and fed to the slot that the probe is mapped to. The same value is also
 * reported as the probe's activity, mapped or not. Readings are noted under the slot they came
 * from, and releasing that slot later stops them together. Temperature rise and total static
 * pressure depend on two slots, so they carry slot names of their own and are released separately.
 */
import { totalStaticPressure } from '../../../engine/formulas/airflow';
import { conversionInH2OToPa } from '../../../engine/formulas/conversions';
import { hasReading } from '../../../engine/formulas/presence';
import { firingKey, hasStage } from '../../../engine/state/heating-stage';
import type { Reading } from '../../../engine/state/keys';
import { stopSending, type ReadingSide, type Sender } from '../../../engine/state/live-readings';
import { pressureOfStep } from '../../../engine/state/taken-off';
import type { ProbeStatus } from '../../connection/driver';
import { MANIFOLD_SLOTS, manifoldSlot, rescaleGasInput } from '../../manifold-sequence';
import {
  asText,
  ConnectedProbeDriver,
  inRange,
  LINE_SLOTS,
  PRESSURE_SLOTS,
  withoutNoise,
  type ConnectingNeeds,
} from '../connected-probe-driver';
import {
  decodeAirTemperature,
  decodeHumidity,
  decodeLineTemperature,
  decodeManometer,
  decodePressure,
  FRAME,
} from './decode-testo';
import { FrameBuffers, type Frame } from './frame-buffers';
import { AIR_SLOTS, DUCT_SLOTS, MANOMETER_SLOTS, SERVICE, TESTO } from './testo-slots';

const COMMANDS = 'fff1';
const READINGS = 'fff2';
/** Makes a probe send its readings. */
const START = [
  [0x56, 0x00, 0x03, 0x00, 0x00, 0x00, 0x0c, 0x69, 0x02, 0x3e, 0x81],
  [0x11, 0x00, 0x00, 0x00, 0x00, 0x00, 0x03, 0x5a],
].map((bytes) => Uint8Array.from(bytes));

/** What two probes give together goes when one of them does. */
const TOTAL_OF_BOTH = 'return and supply';
/**
 * Releasing either of these slots must also release the total, which is noted under its own slot
 * name.
 */
const DUCT_PRESSURES = ['pressure_static_return_external', 'pressure_static_supply_external'];
const RISE_OF_BOTH = 'return and supply air';
const DUCT_AIR = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'];

/** The total of both static pressures, which may be texts; null when one of them is missing. */
const totalOf = (back: Reading, supply: Reading): number | null =>
  hasReading(back) && hasReading(supply) ? totalStaticPressure(Number(back), Number(supply)) : null;

/** Testo Smart Probes. */
export class TestoConnect extends ConnectedProbeDriver {
  protected readonly searchedServices = [SERVICE];
  private readonly buffers = new FrameBuffers();

  constructor(needs: ConnectingNeeds) {
    super(needs, TESTO);
  }

  /**
   * Bytes left here would be joined with the next part that arrives under the same serial.
   */
  protected forgetBytes(serial: string): void {
    this.buffers.forget(serial);
  }

  /**
   * The listener is set up before the start commands are written. The start is not awaited, which
   * leaves no unhandled rejection because it catches its own errors.
   */
  protected notify(probe: ProbeStatus): void {
    this.listen(probe, SERVICE, READINGS, (part) => {
      const frame = this.buffers.take(probe.serial, part, probe.type === 'Hygrometer');
      if (frame) this.takeFrame(probe, frame);
    });
    void this.start(probe);
  }

  private async start({ id = '', serial }: ProbeStatus): Promise<void> {
    try {
      // Each write is awaited, so the commands go out in order, and a failure of the first skips
      // the second.
      for (const command of START) await this.needs.ble.write(id, SERVICE, COMMANDS, command);
    } catch (error) {
      console.info(`${serial} did not take the start command`, error);
    }
  }

  /**
   * Manometers and pressure probes share one frame kind, so there the probe's type decides. A
   * pressure frame from a probe of another type is ignored.
   */
  private takeFrame({ serial, type }: ProbeStatus, { kind, bytes, temperature }: Frame): void {
    if (kind === FRAME.air) this.handlerAirTemperatureProbe(serial, bytes);
    else if (kind === FRAME.line) this.handlerLineTemperatureProbe(serial, bytes);
    else if (kind === FRAME.humidity && temperature) this.handlerHygrometerProbe(serial, bytes, temperature);
    else if (type === 'Manometer') this.handlerManometerProbe(serial, bytes);
    else if (type === 'Pressure') this.handlerPressureProbe(serial, bytes);
  }

  handlerAirTemperatureProbe(serial: string, frame: Uint8Array): void {
    const value = asText(inRange(decodeAirTemperature(frame)), 1);
    this.feedAir(serial, value);
    this.setProbeActivity(serial, value);
  }

  /**
   * The humidity is passed on even when it is null: feedAir takes an undefined humidity, not a
   * null one, as the sign of a plain air probe.
   */
  handlerHygrometerProbe(serial: string, humidityFrame: Uint8Array, temperatureFrame: Uint8Array): void {
    const temperature = asText(inRange(decodeAirTemperature(temperatureFrame)), 1);
    const humidity = asText(inRange(decodeHumidity(humidityFrame)), 1);
    this.feedAir(serial, temperature, humidity);
    this.setProbeActivity(serial, temperature, humidity);
  }

  handlerLineTemperatureProbe(serial: string, frame: Uint8Array): void {
    const measured = decodeLineTemperature(frame);
    // The offset is added before the range check, so the corrected temperature is what has to be
    // in range. A probe without an offset counts as 0.
    const value = asText(inRange(measured === null ? null : measured + (this.find(serial)?.offset ?? 0)), 1);
    const slot = this.slotAmong(serial, LINE_SLOTS);
    if (slot) this.supply(slot, value, slot);
    this.setProbeActivity(serial, value);
  }

  handlerPressureProbe(serial: string, frame: Uint8Array): void {
    const measured = inRange(decodePressure(frame));
    // Here the range check judges the raw pressure, and the zero is subtracted afterwards: 118.4
    // with a zero of 0.4 becomes 118.0 before the noise step and the rounding.
    const value = asText(measured === null ? null : withoutNoise(measured - this.zeroOf(serial)), 1);
    const slot = this.slotAmong(serial, PRESSURE_SLOTS);
    if (slot) this.supply(slot, value, slot);
    this.setProbeActivity(serial, value);
  }

  handlerManometerProbe(serial: string, frame: Uint8Array): void {
    const measured = inRange(decodeManometer(frame));
    // Three decimals are kept and there is no noise step: 0.512 with a zero of 0.012 gives 0.500.
    const value = asText(measured === null ? null : measured - this.zeroOf(serial), 3);
    this.feedManometer(serial, value);
    this.setProbeActivity(serial, value);
  }

  /** The rise is the engine's value; it counts as measured when both of its ends are. */
  setTempRiseSource(): void {
    const stage = this.needs.engine.active_heating_stage_or_cell;
    const { source_heating } = this.readings;
    const ends = [firingKey('temperature_return', stage), firingKey('temperature_supply', stage)];
    // One end from another source is enough to leave the rise unclaimed.
    if (!ends.every((key) => source_heating[key] === this.label)) return;
    const rise = firingKey('temperature_rise', stage);
    this.setSourceHeat(rise);
    this.sends('heating', rise, RISE_OF_BOTH);
  }

  /** The total of both static pressures. One alone makes no total. */
  setTESPSource(): void {
    // Heating and cooling are judged separately, so one side can have a total while the other
    // gives its own up. On each side the source is claimed first, because the value is written on
    // the strength of that claim.
    const stage = this.needs.engine.active_heating_stage_or_cell;
    const { source, source_heating, data, data_heating } = this.readings;
    const back = firingKey('pressure_static_return_external', stage);
    const forth = firingKey('pressure_static_supply_external', stage);
    if (source_heating[back] === this.label && source_heating[forth] === this.label) {
      const total = firingKey('pressure_static_total_external', stage);
      this.setSourceHeat(total);
      this.sends('heating', total, TOTAL_OF_BOTH);
      this.setValueHeat(total, totalOf(data_heating[back], data_heating[forth]));
    } else this.leaveTotal('heating', firingKey('pressure_static_total_external', stage));
    const { pressure_static_return_external, pressure_static_supply_external } = data;
    if (
      source.pressure_static_return_external === this.label &&
      source.pressure_static_supply_external === this.label
    ) {
      this.setSource('pressure_static_total_external');
      this.sends('cooling', 'pressure_static_total_external', TOTAL_OF_BOTH);
      this.setValue(
        'pressure_static_total_external',
        totalOf(pressure_static_return_external, pressure_static_supply_external),
      );
    } else this.leaveTotal('cooling', 'pressure_static_total_external');
  }

  /** One of both pressures has been cleared, perhaps for the next test. */
  private leaveTotal(side: ReadingSide, total: string): void {
    // A total that a manometer measures directly is noted under its own slot and stays. Just a
    // total made from both pressures, and still shown under its sender's label, is stopped.
    // Without a sender the slot is undefined and nothing happens.
    const { senders, source, source_heating } = this.readings;
    const { label, slot } = (senders[side] as ReadonlyMap<string, Sender>).get(total) ?? {};
    const shown: Partial<Record<string, string | null>> = side === 'cooling' ? source : source_heating;
    if (slot === TOTAL_OF_BOTH && shown[total] === label) stopSending(this.readings, side, total, this.label);
  }

  override runCalcs(tag?: string): void {
    // Boolean accepts a source of any name, so the dry bulb and the humidity may come from
    // different makers. The flags are set before the inherited calculations run.
    this.deriveWetBulb(Boolean);
    super.runCalcs(tag);
  }

  unsetValues(slot: string | null): void {
    // The early return matters: a release without a slot reaches everything that this family
    // sends.
    if (!slot) return;
    // The steps have to be marked before the release, which would otherwise meet them unmarked.
    if (slot === 'pressure_manifold') this.keepSteps();
    this.releaseSlot(slot);
    if (DUCT_PRESSURES.includes(slot)) this.releaseSlot(TOTAL_OF_BOTH);
    if (DUCT_AIR.includes(slot)) this.releaseSlot(RISE_OF_BOTH);
  }

  /** What the adjustment of the gas valve has come to stays when the manometer is taken off. */
  private keepSteps(): void {
    for (const step of MANIFOLD_SLOTS) {
      // The sender is changed in place in the shared map, and steps sent by another family are
      // left alone.
      const sender = this.readings.senders.heating.get(step);
      if (sender?.label === this.label) sender.outlasts = true;
    }
  }

  private zeroOf(serial: string): number {
    const entry = this.find(serial);
    // A known probe without a zero gets 0 stored in its entry; an unknown one gives 0 and stores
    // nothing.
    return entry ? (entry.zero ??= 0) : 0;
  }

  /** Air probes without a humidity have no place in the ducts. */
  private feedAir(serial: string, temperature: string | null, humidity?: string | null): void {
    // With a humidity, even a null one, the attic and mixed air slots are open as well.
    const slot = this.slotAmong(serial, humidity === undefined ? AIR_SLOTS : [...AIR_SLOTS, ...DUCT_SLOTS]);
    if (!slot) return;
    const stage = this.needs.engine.active_heating_stage_or_cell;
    // Everything below is sent under the temperature's slot, humidity and heating value included,
    // so that one release covers them.
    this.supply(slot, temperature, slot);
    if (slot === 'temperature_entering_dry_bulb') {
      if (humidity !== undefined) this.supply('relative_humidity_entering', humidity, slot);
      this.supplyHeat(firingKey('temperature_return', stage), temperature, slot);
      // This follows the supply of the return temperature because it reads the source which that
      // call has just claimed.
      this.setTempRiseSource();
    } else if (slot === 'temperature_leaving_dry_bulb') {
      if (humidity !== undefined) this.supply('relative_humidity_leaving', humidity, slot);
      this.supplyHeat(firingKey('temperature_supply', stage), temperature, slot);
    } else if (slot === 'temperature_outdoor_dry_bulb') {
      this.supplyHeat('temperature_outdoor_air', temperature, slot);
    }
  }

  /** inH2O; the combustion air zone is kept in Pa. */
  private feedManometer(serial: string, value: string | null): void {
    const slot = this.slotAmong(serial, MANOMETER_SLOTS);
    const stage = this.needs.engine.active_heating_stage_or_cell;
    // Slots that need arithmetic take this number; the others take the text with its three
    // decimals.
    const number = value === null ? null : Number(value);
    switch (slot) {
      case undefined:
        return;
      case 'pressure_caz':
        // One inH2O is about 249 Pa, so 0.010 arrives as roughly 2.5.
        return this.supplyHeat(firingKey(slot, stage), number === null ? null : conversionInH2OToPa(number), slot);
      case 'draft_induced':
        // The sign is dropped here, so -0.35 is kept as 0.35, whereas the plain draft below keeps
        // its sign.
        return this.supplyHeat(firingKey(slot, stage), number === null ? null : Math.abs(number), slot);
      case 'draft':
        return this.supplyHeat(firingKey(slot, stage), value, slot);
      case 'pressure_fuel':
        return this.supplyHeat(slot, value, slot);
      case 'pressure_manifold':
        return this.feedManifold(value);
      default:
        // The static pressures end up here and serve both cooling and heating.
        this.supply(slot, value, slot);
        this.supplyHeat(firingKey(slot, stage), value, slot);
        // A total measured directly is not replaced by the sum of its parts; a return or supply
        // pressure may complete or end such a total.
        if (slot !== 'pressure_static_total_external') this.setTESPSource();
    }
  }

  /** The live gas pressure also fills the step that the adjustment has come to, with the input it gives. */
  private feedManifold(value: string | null): void {
    const { data_heating: data } = this.readings;
    const { engine } = this.needs;
    const stage = engine.active_heating_stage_or_cell;
    // The live pressure is supplied even when no adjustment step is found below.
    this.supplyHeat(firingKey('pressure_manifold', stage), value, 'pressure_manifold');
    const slot = manifoldSlot(data, stage, hasStage(engine, '_low_fire'));
    if (!slot) return;
    // The step is noted under the manometer's slot, so taking the manometer off reaches it too,
    // and keepSteps has to mark it first. The gas input is rescaled after the step has its
    // pressure.
    this.supplyHeat(slot, pressureOfStep(engine, slot, value), 'pressure_manifold');
    rescaleGasInput(data, slot);
  }
}
