import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { high16, high32, letters } from './bytes';

interface UEIRecords {
  /** The number of the hub's probes, behind the serial's first two parts 21 and 5. */
  number: number;
  /** psig */
  pressure?: number;
  /** °F */
  air?: number;
  /** % */
  humidity?: number;
  /** °F */
  line?: number;
}

/** A packet with a pressure probe or a hygrometer, and a clamp. */
export function ueiPacket({ number, pressure, air, humidity = 0, line }: UEIRecords): Uint8Array {
  const packet = new Uint8Array(30);
  packet.set([0xff, 0x02, 0x00]);
  if (pressure !== undefined) packet.set([...letters('AD'), 21, 5, ...high16(number), 0, ...high32(pressure * 100)], 3);
  else if (air !== undefined)
    packet.set([...letters('AE'), 21, 5, ...high16(number), 0, ...high16(air * 10), ...high16(humidity * 10)], 3);
  packet[14] = 3;
  if (line !== undefined) packet.set([...letters('AF'), 21, 5, ...high16(number + 1), 0, ...high16(line * 10)], 16);
  packet.set([0x01, 0x04], 25);
  return packet;
}

const probe = (id: string, records: () => UEIRecords): Instrument => ({
  id,
  uuids: [],
  advert: () => ueiPacket(records()),
});

/** A kit on a running system. Switched on in this order, each probe is given the place that it measures. */
export const ueiKit = (system: AirConditioner): Instrument[] => [
  probe('UEI-HIGH', () => ({
    number: 1234,
    pressure: system.readings.highPressure,
    line: system.readings.liquidLine,
  })),
  probe('UEI-LOW', () => ({ number: 1236, pressure: system.readings.lowPressure, line: system.readings.suctionLine })),
  probe('UEI-AIR-RETURN', () => ({
    number: 1238,
    air: system.readings.returnAir,
    humidity: system.readings.returnHumidity,
  })),
  probe('UEI-AIR-SUPPLY', () => ({
    number: 1240,
    air: system.readings.supplyAir,
    humidity: system.readings.supplyHumidity,
  })),
];
