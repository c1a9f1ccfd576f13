/** What somebody has opened the app with: a link of its scheme, or a file. */
export type Opened = { link: string; arguments: Partial<Record<string, string>> } | { file: string };

const LINK = /^zv:\/*([^/?#]*)[^?#]*\??([^#]*)/i;
const FILE = /^(file|content):\/\//i;

/** Undefined for an address that is neither. Only a file that was opened with the app names a place on the phone. */
export function readAddress(address: string): Opened | undefined {
  if (FILE.test(address)) return { file: address };
  const [, host, query] = LINK.exec(address) ?? [];
  if (host === undefined) return undefined;
  return { link: host.toLowerCase(), arguments: Object.fromEntries(new URLSearchParams(query)) };
}
