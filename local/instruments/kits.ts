import type { AirConditioner } from './air-conditioner';
import type { Instrument, SerialWorld } from './bluetooth-world';
import { caldrix } from './caldrix';
import { dg1000 } from './dg-1000';
import { fieldpieceKit, fieldpieceManifoldOn, fieldpieceScaleAt } from './fieldpiece';
import { SimulatedPrinter } from './receipt-printer';
import { idvm510 } from './idvm510';
import { idvm550 } from './idvm550';
import { sporlanLegacyKit } from './sporlan-legacy';
import { sporlanProKit } from './sporlan-pro';
import { testoKit } from './testo';
import { ueiKit } from './uei';
import { tarnicReceiver, velnorManifold, type SimulatedHub } from './velnor-hub';

/** Every simulated instrument, by the name under which it is switched on. */
export const KITS: Record<string, (system: AirConditioner) => Instrument[]> = {
  'Fieldpiece probes': fieldpieceKit,
  'Fieldpiece manifold': (system) => [fieldpieceManifoldOn(system)],
  'Fieldpiece scale': (system) => [fieldpieceScaleAt(system)],
  'UEi HUB probes': ueiKit,
  'Sporlan Pro/R probes': sporlanProKit,
  'Testo probes': testoKit,
  'Sporlan sensors (Gen 1)': sporlanLegacyKit,
  'DG-1000 manometer': (system) => [dg1000(system)],
  'iDVM510 clamp meter': (system) => [idvm510(system)],
  'iDVM550 clamp meter': (system) => [idvm550(system)],
  'Caldrix analyzer': (system) => [caldrix(system)],
  'Receipt printer': () => [new SimulatedPrinter()],
};

/** The same for what is paired with the phone and reached over its serial link. */
export const HUBS: Record<string, (system: AirConditioner, serial: SerialWorld) => SimulatedHub> = {
  'Velnor manifold': velnorManifold,
  'Tarnic receiver': tarnicReceiver,
};
