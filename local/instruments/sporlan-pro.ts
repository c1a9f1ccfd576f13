import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { low16 } from './bytes';
import { celsius } from './units';

const SERVICES = {
  LP: 'EFBA0001-5257-4B6C-9F1E-0D2A6C3B7E10',
  HP: 'EFBA0002-5257-4B6C-9F1E-0D2A6C3B7E10',
  TF: 'EFBA0003-5257-4B6C-9F1E-0D2A6C3B7E10',
} as const;

/** psig, or °F, which the probe sends in °C. */
export function sporlanProPacket(kind: keyof typeof SERVICES, value: number, battery = 90): Uint8Array {
  return Uint8Array.of(0x48, 0x02, battery, 0x00, ...low16((kind === 'TF' ? celsius(value) : value) * 10));
}

/** On Android the kind is read from the name, whose letters 11 and 12 stand at bytes 18 and 19 of the packet. */
const probe = (kind: keyof typeof SERVICES, serial: string, value: () => number): Instrument => ({
  id: `SPORLAN-PRO-${serial}`,
  name: `SMARTPro/R${kind}_${serial}`,
  uuids: [SERVICES[kind]],
  advert: () => sporlanProPacket(kind, value()),
});

/** A kit on a running system. Switched on in this order, each probe is given the place that it measures. */
export const sporlanProKit = (system: AirConditioner): Instrument[] => [
  probe('HP', 'A00001', () => system.readings.highPressure),
  probe('LP', 'A00002', () => system.readings.lowPressure),
  probe('TF', 'A00003', () => system.readings.liquidLine),
  probe('TF', 'A00004', () => system.readings.suctionLine),
];
