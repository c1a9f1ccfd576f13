/*
 * Subscribes to each connected sensor and turns its notifications into readings. The probe's type
 * decides both the characteristic listened to and the handler. A handler decodes the bytes,
 * applies the offset or zero kept in the probe's entry, supplies the value to the mapped slot and
 * then updates the entry, which happens for an unmapped probe too.
 */
import type { Uuid } from '../../../../platform/ble-central';
import type { ProbeStatus } from '../../connection/driver';
import {
  asText,
  ConnectedProbeDriver,
  inRange,
  LINE_SLOTS,
  PRESSURE_SLOTS,
  withoutNoise,
  type ConnectingNeeds,
} from '../connected-probe-driver';
import type { Family } from '../probe-driver';
import { decodePressure, decodeTemperature } from './decode-sporlan-legacy';

const SLOTS = [...PRESSURE_SLOTS, ...LINE_SLOTS] as const;

const SPORLAN_LEGACY: Family = {
  label: 'Sporlan Legacy',
  prefix: 'sporlan_legacy',
  serialName: 'ID',
  slots: SLOTS,
  labelColors: ['Blue', 'Red', 'Gray'],
};

const HIGH: [service: Uuid, characteristic: Uuid] = [
  '08341111-4242-1ef7-2901-7ab0ca2d2184',
  '08340003-4242-1ef7-2901-7ab0ca2d2184',
];
/**
 * High pressure sensors are absent here because notify falls back to HIGH for each type without an
 * entry.
 */
const PROFILES = new Map<string | null, typeof HIGH>([
  ['Temp Sensor', ['08343333-4242-1ef7-2901-7ab0ca2d2184', '08340005-4242-1ef7-2901-7ab0ca2d2184']],
  ['Low Pressure Sensor', ['08342222-4242-1ef7-2901-7ab0ca2d2184', '08340004-4242-1ef7-2901-7ab0ca2d2184']],
]);

/** First-generation Sporlan sensors. */
export class SporlanLegacyConnect extends ConnectedProbeDriver {
  /** The three kinds share no service, so that they are found by their identifier alone. */
  protected readonly searchedServices = [];

  constructor(needs: ConnectingNeeds) {
    super(needs, SPORLAN_LEGACY);
  }

  protected forgetBytes(): void {
    // Every notification is a whole reading.
  }

  protected notify(probe: ProbeStatus): void {
    const { serial, type } = probe;
    const [service, characteristic] = PROFILES.get(type) ?? HIGH;
    // The type is captured when listening begins. Notifications of a probe whose type is none of
    // these three are dropped.
    this.listen(probe, service, characteristic, (bytes) => {
      if (type === 'Temp Sensor') this.handlerLineTemperatureProbe(serial, bytes);
      else if (type === 'Low Pressure Sensor') this.handlerPressureProbe(serial, bytes, 'low');
      else if (type === 'High Pressure Sensor') this.handlerPressureProbe(serial, bytes, 'high');
    });
  }

  handlerLineTemperatureProbe(serial: string, bytes: Uint8Array): void {
    const measured = decodeTemperature(bytes);
    // The offset goes in before the range check, so the corrected temperature is what gets judged.
    // Digits 00FA are 250, so 25 °C or 77 °F, and an offset of 0.5 makes 77.5.
    const value = asText(inRange(measured === null ? null : measured + (this.find(serial)?.offset ?? 0)), 1);
    const slot = this.slotAmong(serial, LINE_SLOTS);
    if (slot) this.supply(slot, value, slot);
    this.setProbeActivity(serial, value);
  }

  /** A sensor feeds only its own side. */
  handlerPressureProbe(serial: string, bytes: Uint8Array, side: 'low' | 'high'): void {
    // Here the range check sees the pressure before the zero is taken off. On the low side 1A2B is
    // 6699, and (6699 - 1638) * 0.0228854 gives about 115.8 psig; a zero of 0.8 leaves about
    // 115.0.
    const measured = inRange(decodePressure(bytes, side));
    const value = measured === null ? null : withoutNoise(measured - (this.find(serial)?.zero ?? 0));
    const slot = side === 'low' ? 'pressure_evaporator' : 'pressure_condenser';
    if (this.probes_mapped[slot] === serial) this.supply(slot, value, slot);
    this.setProbeActivity(serial, value);
  }

  unsetValues(slot: string | null): void {
    if (slot) this.releaseSlot(slot);
  }
}
