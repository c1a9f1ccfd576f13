/*
 * Lists the instruments that reach the app without a direct connection, and switches them on and
 * off. Each entry names a storage key, and SHARING_KEYS gives the engine flag that belongs to it.
 * switchSharing flips that flag and stores the result under the key, so both hold the same value.
 */
import type { KeyValueStore } from '../../../platform/key-value-store';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { SHARING_KEYS, type SharingFlag, type SharingKey } from '../../../providers/engine/state/sharing-switches';

/** An instrument whose readings come through its maker's app or a code on its screen. */
export interface SharingTool {
  title: string;
  line: string;
  flag: SharingFlag;
  /** Where the choice is stored. */
  key: SharingKey;
  icon: string;
  sign: 'phone-portrait' | 'qr-code';
}

/**
 * Builds an entry for a maker's app; the flag is looked up by the key, so the two cannot drift
 * apart.
 */
const app = (title: string, line: string, key: SharingKey, icon = 'zv-probe'): SharingTool => ({
  title,
  line,
  flag: SHARING_KEYS[key],
  key,
  icon,
  sign: 'phone-portrait',
});

export const SHARING_TOOLS: readonly SharingTool[] = [
  app('Testo Smart Probes', 'App-to-App', 'tool_activated_testo'),
  app('Testo 420', 'App-to-App', 'tool_activated_testo_420', 'zv-fan'),
  app('Testo 770-3', 'App-to-App', 'tool_activated_testo_770', 'zv-clamp-meter'),
  app('Testo 550/557', 'Testo Refrigeration App', 'tool_activated_testo_557', 'zv-manifold'),
  app('Testo 330-2LX/327-LX', 'Testo Combustion App', 'tool_activated_testo_combustion', 'zv-instrument'),
  {
    title: 'Bacharach Combustion Analyzers',
    line: 'QR Code',
    flag: SHARING_KEYS.tool_activated_bacharach,
    key: 'tool_activated_bacharach',
    icon: 'zv-instrument',
    sign: 'qr-code',
  },
];

/**
 * Only the fields that switching touches, so a caller need not supply a whole engine.
 */
type Switched = Pick<RAVAzedavo, SharingFlag | 'electrical_capture_type' | 'electrical_capture_type_ahu'>;

export async function switchSharing(engine: Switched, store: KeyValueStore, { flag, key }: SharingTool): Promise<void> {
  // The engine changes at once, before the store is written. If writing fails, the flag stays
  // switched and the caller gets the error.
  const isOn = (engine[flag] = !engine[flag]);
  // This clamp meter measures the power itself.
  if (flag === 'testoActive770' && isOn) engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Power';
  await store.set(key, isOn);
}
