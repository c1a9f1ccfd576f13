import { jsonCopy } from './copies';
import { CUSTOMER_FIELDS, fieldsOf } from './owners';
import { allFields, type CustomerRecord, type SiteLocation, type SiteRecord } from './records';
import { isNote } from './storing/content';

/* Whose a site is, and whether two entries of it are of the same customer. */

const wordsOf = (...texts: unknown[]): string[] => {
  const typed = texts.filter((text) => typeof text === 'string').join(' ');
  return typed.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
};

/** Names that the app gives to sites without one, such as "Site 3". */
const NO_NAME = /^site( \d+)?$/i;

export const namesOf = ({ customer, site_name = '' }: SiteRecord): string[] => {
  const names = wordsOf(customer?.name, customer?.first_name, customer?.last_name);
  return names.length || NO_NAME.test(site_name) ? names : wordsOf(site_name);
};

/**
 * Whether two words are the same, or differ by a slip: of two letters at most, beside two that are right. An initial
 * stands for its name. In numbers each digit counts.
 */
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

/** An address in one line, as it is noted when the phone has looked it up. */
export const lineOf = ({ address, city, state, zip }: SiteLocation): string => [address, city, state, zip].join(' ');

/** Whether the phone has entered the address, from its own position. Such an address names no customer. */
export const isLookedUp = ({ googleAddress, location = {} }: SiteRecord): boolean => googleAddress === lineOf(location);

/** What tells one house from another: its number, and the street's own name. */
function houseOf({ location }: SiteRecord): { number?: string; street?: string } {
  const words = wordsOf(location?.address);
  const number = words.find((word) => /^\d/.test(word));
  return { number, street: words.find((word) => word !== number && word.length > 1) };
}

const FLAT = /#|\b(?:apartment|apt|flat|suite|ste|unit)\b/i;

/** What tells one flat from another: "4" and "b" of "Apt. 4B", which may also stand behind the street. */
function flatOf({ location }: SiteRecord): string[] {
  const [line, second] = [location?.address, location?.address2].map((text) => String(text ?? '').split(FLAT));
  return wordsOf(...line.slice(1), ...second).flatMap((word) => word.match(/\d+|\D+/g) ?? []);
}

/** Whether two entries name different flats. "4" that was completed to "4B" is still the same. */
function isOtherFlat(before: readonly string[], now: readonly string[]): boolean {
  const [fewer, more] = [before, now].sort((a, b) => a.length - b.length);
  return fewer.some((part, index) => part !== more[index]);
}

/** Whether the previous name was deleted, or another customer's was typed over it. */
const isReplaced = (name: readonly string[], next: readonly string[]): boolean =>
  name.length > 0 && !(next.length && isSameName(name, next));

/** Another name, or another flat of the same landlord. */
export function hasOtherTenant(before: SiteRecord, now: SiteRecord): boolean {
  return isReplaced(namesOf(before), namesOf(now)) || isOtherFlat(flatOf(before), flatOf(now));
}

/** Whether two entries of a site that isn't saved mean different customers: another name, flat or house. */
export function isOtherCustomer(before: SiteRecord, now: SiteRecord): boolean {
  if (hasOtherTenant(before, now)) return true;
  const [house, there] = [houseOf(before), houseOf(now)];
  const isOtherNumber = !!house.number && !!there.number && house.number !== there.number;
  const isOtherStreet = !!house.street && !!there.street && !isSameWord(house.street, there.street);
  // If the customer has a name, another number or another street alone corrects his address.
  return namesOf(now).length ? isOtherNumber && isOtherStreet : isOtherNumber || isOtherStreet;
}

const entriesOf = <T extends object>(record: T): T =>
  Object.fromEntries(Object.entries(record).filter(([field]) => !isNote(field))) as T;

/** Whether a customer or his address was entered, other than by the phone. */
export function isNamed(site: SiteRecord = {}): boolean {
  const { customer, location } = site;
  const entries = Object.values({ ...entriesOf(customer ?? {}), ...(!isLookedUp(site) && location) });
  return namesOf(site).length > 0 || entries.some((text: unknown) => typeof text === 'string' && !!text.trim());
}

/** A copy of a site's entries, without what the cloud has answered. */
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

/**
 * Empties the fields that still hold the previous customer's name because the form didn't show them: some forms ask for
 * a name in one field, others in two.
 */
export function dropOtherName(now: CustomerRecord, before: CustomerRecord = {}): void {
  const isNew = (field: 'name' | 'first_name' | 'last_name') => (now[field] || '') !== (before[field] || '');
  if (isNew('first_name') && isNew('last_name')) {
    if (!isNew('name')) now.name = '';
  } else if (isNew('name') && !isNew('first_name') && !isNew('last_name')) now.first_name = now.last_name = '';
}

/** What belongs to a customer besides his name, such as his phone number. */
const DETAILS = fieldsOf(CUSTOMER_FIELDS, 'tenant').filter((field) => !/^(first_|last_)?name$/.test(field));

/**
 * Drops the previous customer's details where nobody has changed them, if another person's name was typed over his; his
 * address, too, if the next customer `livesElsewhere`.
 */
export function dropOtherDetails(now: SiteRecord, before: SiteRecord, livesElsewhere: boolean): void {
  if (!isReplaced(namesOf(before), namesOf(now))) return;
  const { customer = {} } = now;
  for (const field of DETAILS) if (customer[field] === before.customer?.[field]) delete customer[field];
  if (livesElsewhere && JSON.stringify(now.location) === JSON.stringify(before.location)) now.location = {};
}
