import { sendFilesAnew } from '../../global-vars/earlier-systems';
import { countRecords, NOTED_SITE } from '../../global-vars/quick-tests';
import { allFields, type ProjectRecord, type SiteRecord } from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';
import { copyOf, dropOtherName, hasOtherName, isReplaced, namesOf, putBack, wordsOf } from './customer';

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

/** Beside his name. */
const OF_TENANT = ['phone', 'email'] as const;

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
    // The cloud may have them by now, and keeps what is not sent empty.
    for (const field of OF_TENANT) if (customer[field] === first[field]) customer[field] = '';
    Object.assign((site.customer ??= {}), customer);
    return true;
  }
  if (isOther) dropUnchanged(customer, first, OF_TENANT);
  else if (!isOtherFlat(before, next)) {
    // What was put right beside his name stays his, should his neighbour be entered next.
    Object.assign(first, copyOf(site).customer, { account_number: first.account_number });
    before.location = next.location;
    return false;
  }
  delete sites[NOTED + project];
  putBack(site, before);
  giveSite(vars, project, next, before);
  record.shares_tenant = !isOther;
  void vars.storeProjectStructure();
  return true;
}

/** What nobody has entered anew was the first tenant's. */
function dropUnchanged(now: object, before: object, fields: readonly string[]): void {
  for (const field of fields) if (allFields(now)[field] === allFields(before)[field]) delete allFields(now)[field];
}

/** The building is the same, but each flat has its own account and its own meter. */
function giveSite(vars: EngineGlobals, project: string, site: SiteRecord, first: SiteRecord): void {
  dropUnchanged(site, first, ['site_name', 'service_titan_location_id']);
  dropUnchanged(site.customer ?? {}, first.customer ?? {}, ['account_number']);
  dropUnchanged(site.zuz ?? {}, first.zuz ?? {}, ['customer_meter_id', 'customer_meter_id_scanned']);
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
