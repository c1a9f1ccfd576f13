/*
 * Feeds the readings that UEi probes advertise into the engine. Each handler decodes its own
 * record of a packet, lets a new probe find a slot, corrects the value and feeds it, then reports
 * the activity. A record of another kind decodes to null and leaves everything as it was. The
 * mapping has to come before the feeding, so that a probe's first packet already has a place to
 * go.
 */
import type { AdvertisingFamily, PacketHandler } from '../../connection/driver';
import { AdvertisingProbeDriver, type AdvertisingKind, type ProbeKind } from '../advertising-probe-driver';
import type { ProbeNeeds } from '../probe-driver';
import { decodeHygrometer, decodeLineTemperature, decodePressure } from './decode-uei';

/**
 * Hygrometers are mapped by humidity slots, and the routes lead from there to the values:
 * relative_humidity_return fills the entering dry bulb, the entering humidity and the heating
 * return temperature. The outdoor route names no humidity.
 */
const UEI: AdvertisingKind = {
  label: 'UEi HUB',
  prefix: 'uei',
  serialName: 'S/N',
  slots: [
    'relative_humidity_return',
    'relative_humidity_supply',
    'temperature_liquid_line',
    'temperature_suction_line_condenser',
    'temperature_discharge_line',
    'temperature_vapor_line',
    'pressure_condenser',
    'pressure_evaporator',
    'relative_humidity_outdoor',
  ],
  routes: {
    relative_humidity_return: {
      data: 'temperature_entering_dry_bulb',
      humidity: 'relative_humidity_entering',
      heating: 'temperature_return',
    },
    relative_humidity_supply: {
      data: 'temperature_leaving_dry_bulb',
      humidity: 'relative_humidity_leaving',
      heating: 'temperature_supply',
    },
    relative_humidity_outdoor: { data: 'temperature_outdoor_dry_bulb', heating: 'temperature_outdoor_air' },
    temperature_liquid_line: { data: 'temperature_liquid_line' },
    temperature_suction_line_condenser: { data: 'temperature_suction_line_condenser' },
    temperature_discharge_line: { data: 'temperature_discharge_line' },
    temperature_vapor_line: { data: 'temperature_vapor_line' },
    pressure_condenser: { data: 'pressure_condenser' },
    pressure_evaporator: { data: 'pressure_evaporator' },
  },
  order: [
    'pressure_evaporator',
    'pressure_condenser',
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_discharge_line',
    'temperature_vapor_line',
    'relative_humidity_supply',
    'relative_humidity_return',
    'relative_humidity_outdoor',
  ],
  labelColors: ['Blue', 'Red', 'Orange', 'Light Purple', 'Gray'],
  silence: 'UEi HUB probes not detected. Please check probes.',
};

const PRESSURE: ProbeKind = { type: 'Pressure', model: 'WPP1', unit: 'psi', corrected: 'zero' };
const HYGROMETER: ProbeKind = { type: 'Hygrometer', model: 'WHP1', unit: 'F', unit2: 'RH%' };
const CLAMP: ProbeKind = { type: 'Line Temperature', model: 'WPC1', unit: 'F', corrected: 'offset' };

/** A packet holds two records: pressure or hygrometer from byte 3 on, temperature from byte 16 on. */
export interface UEIFamily extends AdvertisingFamily {
  handlerPressureProbe: PacketHandler;
  handlerHygrometerProbe: PacketHandler;
  handlerTemperatureProbe: PacketHandler;
}

/** UEi HUB probes. */
export class UEIConnect extends AdvertisingProbeDriver implements UEIFamily {
  constructor(needs: ProbeNeeds) {
    super(needs, UEI);
  }

  /**
   * A null pressure is passed on rather than skipped, so the probe still counts as heard while its
   * reading is empty.
   */
  handlerPressureProbe(bytes: Uint8Array, rssi: number | null): void {
    const packet = decodePressure(bytes);
    if (!packet) return;
    const { serial } = packet.heard;
    // The condenser is tried first, then the evaporator, after both have been separated.
    this.autoMap(serial, () => {
      this.separate('pressure_condenser', 'pressure_evaporator');
      return this.firstFree('pressure_condenser', 'pressure_evaporator');
    });
    // The zero is taken off first, so the dead band works on the corrected pressure.
    const value = packet.pressure === null ? null : this.applyDeadBand(this.withoutZero(serial, packet.pressure));
    this.feed(serial, value);
    this.setProbeActivity(packet.heard, rssi, PRESSURE, value);
    this.checkActivity();
  }

  handlerHygrometerProbe(bytes: Uint8Array, rssi: number | null): void {
    const packet = decodeHygrometer(bytes);
    if (!packet) return;
    const { heard, temperature, humidity } = packet;
    this.autoMap(heard.serial, () =>
      this.firstFree('relative_humidity_return', 'relative_humidity_supply', 'relative_humidity_outdoor'),
    );
    // The mapping is read after autoMap, since a probe heard for the first time may just have been
    // given it.
    this.feedAir(this.getMapping(heard.serial), temperature, humidity);
    this.setProbeActivity(heard, rssi, HYGROMETER, temperature, humidity);
    this.checkActivity();
  }

  /**
   * A clamp can share a packet with a pressure probe, yet it is a probe of its own: the letters
   * are part of the serial, as in 01AD2105123401 and 01AF2105432101.
   */
  handlerTemperatureProbe(bytes: Uint8Array, rssi: number | null): void {
    const packet = decodeLineTemperature(bytes);
    if (!packet) return;
    const { serial } = packet.heard;
    this.autoMap(serial, () =>
      this.clampSlot('temperature_liquid_line', 'temperature_suction_line_condenser', 'temperature_discharge_line'),
    );
    const value = this.withOffset(serial, packet.temperature);
    this.feed(serial, value);
    // The activity gets the temperature with the offset, the same value that was fed, not the one
    // in the packet.
    this.setProbeActivity(packet.heard, rssi, CLAMP, value);
    this.checkActivity();
  }
}
