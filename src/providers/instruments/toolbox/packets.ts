import type { Advertisement } from '../../../platform/ble-central';
import { TOOL_FAMILIES } from './tool-families';

const ADVERTISING = TOOL_FAMILIES.filter((family) => 'marker' in family);
type Advertising = (typeof ADVERTISING)[number];

const begins = ({ marker }: Advertising, bytes: Uint8Array, at = 0): boolean =>
  bytes[at] === marker[0] && bytes[at + 1] === marker[1];

/**
 * The family that a packet belongs to, and the packet with its marker at the start. iOS gives just that; Android gives
 * the whole record, in which the maker's data stand behind 2 bytes, or further behind when other entries come first.
 */
export function packetOf({ raw, manufacturerData }: Advertisement): { family: Advertising; bytes: Uint8Array } | null {
  const bytes = raw?.subarray(2) ?? manufacturerData;
  if (!bytes) return null;
  const pushed = raw && ADVERTISING.find((family) => family.pushedTo && begins(family, bytes, family.pushedTo));
  if (pushed) return { family: pushed, bytes: bytes.subarray(pushed.pushedTo) };
  const family = ADVERTISING.find((one) => begins(one, bytes));
  return family ? { family, bytes } : null;
}
