import { allFields, type CustomerRecord, type SiteRecord } from '../../global-vars/records';
import { isNote } from '../../global-vars/storing/content';
import { jsonCopy } from '../../global-vars/copies';

/* Whether two entries of a site are of the same customer. */

const wordsOf = (...texts: unknown[]): string[] => {
  const typed = texts.filter((text) => typeof text === 'string').join(' ');
  return typed.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
};

/** The lists give one to a site that has none. */
const NO_NAME = /^site( \d+)?$/i;

export const namesOf = ({ customer, site_name = '' }: SiteRecord): string[] => {
  const names = wordsOf(customer?.name, customer?.first_name, customer?.last_name);
  return names.length || NO_NAME.test(site_name) ? names : wordsOf(site_name);
};

/** The same word, or one with a slip in it: of two letters at most, beside two that are right. Of numbers each digit counts. */
function isSameWord(one: string, other: string): boolean {
  if (one === other) return true;
  if (/\d/.test(one + other)) return false;
  const [short, long] = [one, other].sort((a, b) => a.length - b.length);
  if (short.length === 1) return long.startsWith(short);
  let [head, tail] = [0, 0];
  while (head < short.length && short[head] === long[head]) head++;
  while (tail < short.length - head && short.at(-1 - tail) === long.at(-1 - tail)) tail++;
  return head + tail >= 2 && long.length - head - tail <= 2;
}

/** A name that was completed, or in which a letter was mended, is still the same one. */
function isSameName(before: readonly string[], now: readonly string[]): boolean {
  const [fewer, more] = [before, now].sort((a, b) => a.length - b.length);
  return fewer.every((word) => more.some((other) => isSameWord(word, other)));
}

const addressOf = ({ location }: SiteRecord): string[] => wordsOf(location?.address);

/** Somebody has typed another name over the last one, or taken it out. */
const isReplaced = (name: readonly string[], next: readonly string[]): boolean =>
  name.length > 0 && !(next.length && isSameName(name, next));

export const hasOtherName = (before: SiteRecord, now: SiteRecord): boolean => isReplaced(namesOf(before), namesOf(now));

/** The same of whoever is known by his name and address alone. */
export function isOther(before: SiteRecord, now: SiteRecord): boolean {
  if (hasOtherName(before, now)) return true;
  const [address, there] = [addressOf(before), addressOf(now)];
  return !!address.length && !!there.length && !there.some((word) => address.includes(word));
}

export const isNamed = (site: SiteRecord): boolean => [...namesOf(site), ...addressOf(site)].length > 0;

const entriesOf = <T extends object>(record: T): T =>
  Object.fromEntries(Object.entries(record).filter(([field]) => !isNote(field))) as T;

/** What has been entered there, without what the cloud has answered. */
export function copyOf(site: SiteRecord): SiteRecord {
  const copy = entriesOf(jsonCopy(site));
  return { ...copy, customer: entriesOf(copy.customer ?? {}) };
}

/** Gives a record the texts that it had, and keeps what the cloud has answered meanwhile. */
export function restoreEntries(record: object, before: object): void {
  const [now, then] = [allFields(record), allFields(before)];
  for (const field of Object.keys({ ...now, ...then }))
    if (isNote(field)) continue;
    else if (field === 'customer') restoreEntries((now[field] ??= {}) as object, then[field] ?? {});
    else if (field in then) now[field] = then[field];
    else delete now[field];
}

/** Forms ask for a name in one field or in two. What stands in the other ones is the last customer's. */
export function dropOtherName(now: CustomerRecord, before: CustomerRecord = {}): void {
  const isNew = (field: 'name' | 'first_name' | 'last_name') => (now[field] || '') !== (before[field] || '');
  if (isNew('first_name') && isNew('last_name')) {
    if (!isNew('name')) now.name = '';
  } else if (isNew('name') && !isNew('first_name') && !isNew('last_name')) now.first_name = now.last_name = '';
}
