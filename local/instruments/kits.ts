import type { AirConditioner } from './air-conditioner';
import type { Instrument } from './bluetooth-world';
import { fieldpieceKit, fieldpieceManifoldOn } from './fieldpiece';
import { sporlanLegacyKit } from './sporlan-legacy';
import { sporlanProKit } from './sporlan-pro';
import { testoKit } from './testo';
import { ueiKit } from './uei';

/** Every simulated instrument, by the name under which it is switched on. */
export const KITS: Record<string, (system: AirConditioner) => Instrument[]> = {
  'Fieldpiece probes': fieldpieceKit,
  'Fieldpiece manifold': (system) => [fieldpieceManifoldOn(system)],
  'UEi HUB probes': ueiKit,
  'Sporlan Pro/R probes': sporlanProKit,
  'Testo probes': testoKit,
  'Sporlan sensors (Gen 1)': sporlanLegacyKit,
};
