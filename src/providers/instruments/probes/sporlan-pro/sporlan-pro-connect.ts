/*
 * Turns the packets that these probes broadcast into corrected readings. For each packet a handler
 * first lets the probe be mapped, then decodes and corrects the value, and ends in one shared step
 * that feeds the slot, updates the probe's entry and checks activity. Mapping comes first so that
 * a slot assigned by a packet can already receive that packet's reading.
 */
import type { DataKey } from '../../../engine/state/keys';
import type { AdvertisingFamily } from '../../connection/driver';
import { AdvertisingProbeDriver, type AdvertisingKind, type Heard, type ProbeKind } from '../advertising-probe-driver';
import type { ProbeNeeds } from '../probe-driver';
import { decodeBattery, decodePressure, decodeTemperature } from './decode-sporlan-pro';

/** Each slot bears the name of the value that it feeds. */
const SLOTS = [
  'temperature_liquid_line',
  'temperature_suction_line_condenser',
  'temperature_discharge_line',
  'temperature_vapor_line',
  'temperature_outdoor_dry_bulb',
  'temperature_entering_dry_bulb',
  'pressure_condenser',
  'pressure_evaporator',
] as const satisfies readonly DataKey[];

/**
 * The routes are built from SLOTS, so pressure_condenser leads to { data: 'pressure_condenser' }.
 * The order is written out by hand, and a slot added to SLOTS does not enter it by itself.
 */
const SPORLAN_PRO: AdvertisingKind = {
  label: 'Sporlan Pro/R',
  prefix: 'sporlan_pro',
  serialName: 'ID',
  slots: SLOTS,
  routes: Object.fromEntries(SLOTS.map((slot) => [slot, { data: slot }])),
  order: [
    'pressure_evaporator',
    'pressure_condenser',
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_discharge_line',
    'temperature_vapor_line',
    'temperature_outdoor_dry_bulb',
    'temperature_entering_dry_bulb',
  ],
  labelColors: ['Blue', 'Red', 'Gray'],
  silence: 'Sporlan Pro/R probes not detected. Please check probes.',
};

/**
 * The keys low and high must match the side given to handlerPressureProbe, which uses it as an
 * index here.
 */
const KINDS = {
  low: { name: 'Low Pressure', type: 'Low Pressure', model: '953703', unit: 'psi', corrected: 'zero' },
  high: { name: 'High Pressure', type: 'High Pressure', model: '953704', unit: 'psi', corrected: 'zero' },
  temperature: { name: 'Temperature', type: 'Temperature', model: '953702', unit: 'F', corrected: 'offset' },
} satisfies Record<string, ProbeKind>;

/** The serial comes from the advertised name. */
export interface SporlanProFamily extends AdvertisingFamily {
  handlerTemperatureProbe(bytes: Uint8Array, serial: string, rssi: number | null): void;
  handlerPressureProbe(bytes: Uint8Array, serial: string, rssi: number | null, side: 'low' | 'high'): void;
}

/** Sporlan SMART Pro/R probes. */
export class SporlanProConnect extends AdvertisingProbeDriver implements SporlanProFamily {
  constructor(needs: ProbeNeeds) {
    super(needs, SPORLAN_PRO);
  }

  handlerTemperatureProbe(bytes: Uint8Array, serial: string, rssi: number | null): void {
    // Without a serial nothing may be mapped or stored, as both are keyed by it.
    if (!serial) return;
    // Only these three line slots are candidates for automatic mapping; vapor line, outdoor and
    // entering air are not offered here.
    this.autoMap(serial, () =>
      this.clampSlot('temperature_liquid_line', 'temperature_suction_line_condenser', 'temperature_discharge_line'),
    );
    this.take(bytes, serial, rssi, KINDS.temperature, this.withOffset(serial, decodeTemperature(bytes)));
  }

  /** A pressure probe belongs to its side, and is never given the other one's slot. */
  handlerPressureProbe(bytes: Uint8Array, serial: string, rssi: number | null, side: 'low' | 'high'): void {
    if (!serial) return;
    // The two pressure slots are separated before a free one is sought, so that the search sees
    // the result. Only the slot of the probe's own side is asked for.
    this.autoMap(serial, () => {
      this.separate('pressure_condenser', 'pressure_evaporator');
      return this.firstFree(side === 'high' ? 'pressure_condenser' : 'pressure_evaporator');
    });
    const sent = decodePressure(bytes);
    // The sign is settled before the zero comes off, since the zero is a signed pressure. An
    // undecodable packet stays null and is not mistaken for 0 psi.
    this.take(bytes, serial, rssi, KINDS[side], sent === null ? null : this.withoutZero(serial, this.signed(sent)));
  }

  /** The dead band comes first, so that small negative readings show. */
  private signed(sent: number): number {
    const banded = this.applyDeadBand(sent);
    // Undoes a 16-bit two's complement in tenths: 6553.1 becomes 65531, less 65536 is -5, so -0.5
    // psi. Rounding removes the binary remainder of the multiplication. A reading such as 345.6
    // passes unchanged.
    return banded > 6000 ? (Math.round(banded * 10) - 0x10000) / 10 : banded;
  }

  /**
   * A null value is passed on as well, so the slot and the entry both learn that this packet held
   * no reading.
   */
  private take(bytes: Uint8Array, serial: string, rssi: number | null, kind: ProbeKind, value: number | null): void {
    const heard: Heard = { serial, firmware: 'n/a', battery: decodeBattery(bytes) };
    this.feed(serial, value);
    this.setProbeActivity(heard, rssi, kind, value);
    this.checkActivity();
  }
}
