import type { Advertisement } from '../../../platform/ble-central';
import { KIND, SPORLAN_LEGACY_NAMES } from './recognition';

type Pair = readonly [first: number, second: number];

/** What the packets of each maker's probes begin with. */
export const MARKER = {
  fieldpiece: [0x46, 0x50],
  uei: [0xff, 0x02],
  sporlanPro: [0x48, 0x02],
} as const satisfies Record<string, Pair>;

/** Where other entries of the record can push the marker to. */
const UEI_AT = 3;
const SPORLAN_PRO_AT = 21;

export const hasPair = (bytes: Uint8Array, at: number, [first, second]: Pair): boolean =>
  bytes[at] === first && bytes[at + 1] === second;

/**
 * The packet with the maker's marker at its start. iOS gives just that; Android gives the whole record, in which the
 * maker's data stand behind 2 bytes, or behind 5 (UEi HUB) or 23 (Sporlan Pro/R) when other entries come first.
 */
export function packetOf({ raw, manufacturerData }: Advertisement): Uint8Array | null {
  if (!raw) return manufacturerData ?? null;
  const bytes = raw.subarray(2);
  if (hasPair(bytes, SPORLAN_PRO_AT, MARKER.sporlanPro)) return bytes.subarray(SPORLAN_PRO_AT);
  if (hasPair(bytes, UEI_AT, MARKER.uei)) return bytes.subarray(UEI_AT);
  return bytes;
}

/** Whether a result of a scan step is what the step looks for. */
export function isFind({ name = '', raw, manufacturerData }: Advertisement, kind: string): boolean {
  const bytes = raw?.subarray(2) ?? manufacturerData ?? new Uint8Array();
  switch (kind) {
    case KIND.fieldpiece:
      return hasPair(bytes, 0, MARKER.fieldpiece);
    case KIND.uei:
      return hasPair(bytes, raw ? UEI_AT : 0, MARKER.uei);
    case KIND.sporlanPro:
      return hasPair(bytes, 0, MARKER.sporlanPro) || hasPair(bytes, SPORLAN_PRO_AT, MARKER.sporlanPro);
    case KIND.sporlanLegacy:
      return SPORLAN_LEGACY_NAMES.includes(name);
    case KIND.dezorad550:
      return name !== '' && name !== 'VOLT-100';
    case KIND.testo:
      return name.startsWith('T');
    default:
      return true;
  }
}
