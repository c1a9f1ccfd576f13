import { sendFilesAnew } from '../../global-vars/earlier-systems';
import { countRecords, NOTED_SITE } from '../../global-vars/quick-tests';
import { CUSTOMER_FIELDS, fieldsOf, SITE_FIELDS, type SiteOwner } from '../../global-vars/owners';
import { allFields, isRecord, type ProjectRecord, type SiteRecord } from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';
import { copyOf, dropOtherName, hasOtherName, isReplaced, namesOf, restoreEntries, sharesName, wordsOf } from './names';

/*
 * A project that was duplicated stands at the site of the one before it, and what is put right shows in both. Once another
 * tenant is entered there, or another flat, it gets a site of its own in the same building.
 */

const NOTED = `${NOTED_SITE}_`;

/** "1 Elm, Apt 2": the number may stand in the street's line. */
const BEHIND_STREET = /(?:#|\b(?:apt|apartment|unit|suite|ste|lot)\b)(.*)/i;

/** "Apt 2B" is "2 b", as is "# 2 B"; "Upper" has only its word. */
function flatOf({ location: { address, address2 } = {} }: SiteRecord): string[] {
  const text = `${BEHIND_STREET.exec(address ?? '')?.[1] ?? ''} ${address2 ?? ''}`.toLowerCase();
  const number = text.match(/\d+|(?<!\p{L})\p{L}(?!\p{L})/gu);
  return number ? [number.join(' ')] : wordsOf(text);
}

const hasFirstTenant = ({ shares_site, shares_tenant }: ProjectRecord = {}): boolean =>
  !!(shares_site || shares_tenant);

/** A form about the site is about to write over the first tenant. The app may end before it is left. */
export function noteTenant(vars: EngineGlobals, project: string): void {
  const site = vars.siteOf(project);
  if (site && hasFirstTenant(vars.projects[project])) vars.sites[NOTED + project] ??= copyOf(site);
}

const isEmptied = (words: readonly string[], next: readonly string[]): boolean => words.length > 0 && !next.length;

/** The site as its form has it by now. */
function typedOver(before: SiteRecord, site: SiteRecord): SiteRecord {
  const next = copyOf(site);
  dropOtherName((next.customer ??= {}), before.customer);
  return next;
}

function isOtherFlat(before: SiteRecord, next: SiteRecord): boolean {
  const [flat, nextFlat] = [flatOf(before), flatOf(next)];
  return isReplaced(flat, nextFlat) || isReplaced(nextFlat, flat);
}

/** Not one whose number was only completed, or taken out. */
const hasMoved = (before: SiteRecord, next: SiteRecord): boolean =>
  isReplaced(flatOf(before), flatOf(next)) && flatOf(next).length > 0;

type Tenants = Pick<EngineGlobals, 'projects' | 'sites'>;

/** Where the tenant of that site is noted while forms are open. */
const notesOf = ({ projects, sites }: Tenants, key: string): string[] =>
  Object.keys(sites).filter((noted) => noted.startsWith(NOTED) && projects[noted.slice(NOTED.length)]?.siteKey === key);

/** Whether a form is writing the next tenant over the one of that site. */
export const isWrittenOver = (vars: Tenants, key: string): boolean =>
  notesOf(vars, key).some((noted) => {
    if (!vars.projects[noted.slice(NOTED.length)].shares_site) return false;
    const before = vars.sites[noted];
    const next = typedOver(before, vars.sites[key]);
    return hasOtherName(before, next) || isOtherFlat(before, next);
  });

/** What the office has corrected while a form was open makes nobody another tenant. */
export function noteCorrected(vars: Tenants, key: string): void {
  for (const noted of notesOf(vars, key)) vars.sites[noted] = copyOf(vars.sites[key]);
}

/**
 * A form about the site has been left: true when the project has got one of its own. `isLast`: nobody goes on with these
 * forms. Until then a name that was taken out may be typed anew.
 */
export function settleTenant(vars: EngineGlobals, project: string, isLast = false): boolean {
  const { projects, sites } = vars;
  const before = sites[NOTED + project] as SiteRecord | undefined;
  if (!before) return false;
  if (isLast) delete sites[NOTED + project];
  const site = vars.siteOf(project);
  const record = projects[project];
  if (!site || !hasFirstTenant(record)) return false;
  const next = typedOver(before, site);
  const { customer = {} } = next;
  const first = (before.customer ??= {});
  const isTakenOut =
    isEmptied(namesOf({ customer: first }), namesOf({ customer })) || isEmptied(flatOf(before), flatOf(next));
  if (isTakenOut && !isLast) return false;
  const isOther = hasOtherName(before, next);
  if (record.shares_tenant) {
    if (!isOther) return false;
    record.shares_tenant = false;
    delete sites[NOTED + project];
    Object.assign((site.customer ??= {}), customer);
    forgetTenant(site, before);
    return true;
  }
  if (!isOther && !isOtherFlat(before, next)) {
    // What was put right beside his name stays his, should his neighbour be entered next.
    Object.assign(first, copyOf(site).customer, { account_number: first.account_number });
    before.location = next.location;
    return false;
  }
  delete sites[NOTED + project];
  restoreEntries(site, before);
  giveSite(vars, project, next, before);
  record.shares_tenant = !isOther;
  void vars.storeProjectStructure();
  return true;
}

/** What nobody has entered anew was the first tenant's. The cloud may have it by now, and keeps what is not sent empty. */
function emptyUnchanged(now: object, before: object, fields: readonly string[]): void {
  const [entries, first] = [allFields(now), allFields(before)];
  for (const field of fields) {
    const [entry, other] = [entries[field], first[field]];
    if (isRecord(entry) && isRecord(other)) emptyUnchanged(entry, other, Object.keys(entry));
    else if (entry !== undefined && entry === other) entries[field] = typeof entry === 'string' ? '' : null;
  }
}

function forget(site: SiteRecord, first: SiteRecord, ...owners: SiteOwner[]): void {
  emptyUnchanged(site, first, fieldsOf(SITE_FIELDS, ...owners));
  emptyUnchanged((site.customer ??= {}), first.customer ?? {}, fieldsOf(CUSTOMER_FIELDS, ...owners));
}

function forgetTenant(site: SiteRecord, first: SiteRecord): void {
  forget(site, first, 'tenant');
  if (first.own_or_rent !== 'Rent') forget(site, first, 'landlord');
  const { property_owner_first_name, property_owner_last_name } = first.customer ?? {};
  if (!property_owner_first_name && !property_owner_last_name) forget(site, first, 'payer');
}

/** The building is the same. Where it can't be told whether flat and tenant are others, he need not be entered anew. */
function giveSite(vars: EngineGlobals, project: string, site: SiteRecord, first: SiteRecord): void {
  const isOtherTenant = hasOtherName(first, site) && (hasMoved(first, site) || !sharesName(first, site));
  if (isOtherTenant) forgetTenant(site, first);
  // Some programs ask for no name: then nothing but its number tells a flat from others.
  const isNamed = namesOf({ customer: first.customer }).length > 0;
  if (isOtherTenant || (isNamed ? hasMoved(first, site) : isOtherFlat(first, site))) forget(site, first, 'flat');
  emptyUnchanged(site, first, ['site_name']);
  site.site_name ||= `Site ${countRecords(vars.sites) + 1}`;
  const [key, record] = [vars.newKey(), vars.projects[project]];
  vars.sites[key] = { ...site, company_id: record.company_id };
  leaveSite(vars, project, key);
  record.siteKey = key;
}

/** To be called before a project turns to another site. */
export function leaveSite(vars: EngineGlobals, project: string, nextSite: string): void {
  sendFilesAnew(vars, project, nextSite);
  const [record, system] = [vars.projects[project], vars.equipmentOf(project)];
  if (!hasFirstTenant(record)) return;
  record.shares_site = record.shares_tenant = false;
  // It may show the first tenant's meter. Photos are named after the project that took them.
  const taker = system?.photo_meter?.split('_', 1)[0] ?? '';
  if (taker !== project && vars.projects[taker]?.siteKey === record.siteKey) delete system?.photo_meter;
}

/** Nobody goes on with any of these forms, or the app has ended while one was open. */
export function settleTenants(vars: EngineGlobals): boolean {
  const noted = Object.keys(vars.sites).filter((key) => key.startsWith(NOTED));
  return noted.filter((key) => settleTenant(vars, key.slice(NOTED.length), true)).length > 0;
}
