import { deflateSync, Inflate, inflateSync, strFromU8, strToU8 } from 'fflate';

/** Finds texts that were damaged in the store before anybody relies on them. */
function checksum(text: string): string {
  let sum = text.length;
  for (let i = 0; i < text.length; i++) sum = (sum * 31 + text.charCodeAt(i)) | 0;
  return (sum >>> 0).toString(36);
}

/** JSON texts, which have no line breaks of their own, as one text of a tenth of their length. */
export function pack(lines: readonly string[]): string {
  const packed = btoa(strFromU8(deflateSync(strToU8(lines.join('\n'))), true));
  return `${checksum(packed)}:${packed}`;
}

export function isPacked(text: unknown): text is string {
  if (typeof text !== 'string') return false;
  const [sum, packed] = text.split(':', 2);
  return packed !== undefined && sum === checksum(packed);
}

export function unpack(text: string): string[] {
  const bytes = strToU8(atob(text.slice(text.indexOf(':') + 1)), true);
  return strFromU8(inflateSync(bytes)).split('\n');
}

/** The lines of a damaged text that lie before the damage. */
export function unpackBeginning(text: string): string[] {
  const packed = /^\w*:([A-Za-z0-9+/]*)/.exec(text)?.[1] ?? '';
  const bytes = strToU8(atob(packed.slice(0, packed.length - (packed.length % 4))), true);
  let found = '';
  const stream = new Inflate((piece) => (found += strFromU8(piece, true)));
  try {
    for (let at = 0; at < bytes.length; at += 64) stream.push(bytes.subarray(at, at + 64));
  } catch {
    // What came before it stands in `found`.
  }
  return strFromU8(strToU8(found, true)).split('\n').slice(0, -1);
}
