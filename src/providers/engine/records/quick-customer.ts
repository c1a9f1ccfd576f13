import { defaultSite } from '../../global-vars/record-defaults';
import { isRecord, STAGING, type SiteRecord } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';
import { jsonCopy } from './copies';

/* The quick tests serve one customer after the other, so each test keeps whose it was. */

type Customer = Pick<SiteRecord, 'site_name' | 'customer' | 'location' | 'latitude' | 'longitude'>;

/** ms after a test in which the technician is still where he took it. */
const ON_SITE = 60 * 60 * 1000;

const copyOf = ({ site_name, customer, location, latitude, longitude }: SiteRecord): Customer =>
  jsonCopy({ site_name, customer: { ...customer, cloud_id: undefined }, location, latitude, longitude });

/** What has been entered of a customer and his address. */
const textsOf = ({ customer, location }: Customer): Map<string, string> =>
  new Map(
    Object.entries({ customer, location }).flatMap(([part, fields]) =>
      Object.entries(fields ?? {}).flatMap(([field, text]): [string, string][] =>
        typeof text === 'string' && text.trim() ? [[`${part}.${field}`, text]] : [],
      ),
    ),
  );

const isNamed = (customer: Customer): boolean => textsOf(customer).size > 0;

/** Who is only completed is still the same one. */
function isSame(before: Customer, now: Customer): boolean {
  const texts = textsOf(now);
  return isNamed(before) && [...textsOf(before)].every(([field, text]) => texts.get(field) === text);
}

/** Whose a quick test is, while the quick tests serve `now`. One that was taken before any name was entered follows them. */
export const customerOfTest = <C extends Customer>(own: C | undefined, now: C | undefined): C | undefined =>
  own && !(now && isSame(own, now)) ? own : now;

/** Whom the quick tests serve, once somebody has said so. */
export function quickCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): Customer | undefined {
  const site = globalVars.siteOf(STAGING);
  return site && isNamed(site) ? copyOf(site) : undefined;
}

/** The customer has been entered, or is about to go: the tests that are his keep him as he stands there. */
export function keepCustomer(engine: EngineState, isGoing = false): void {
  const { collaborators, globalVars } = engine;
  const now = quickCustomer(engine);
  if (!now) return;
  for (const { testInfo, timestamp_created: taken } of globalVars.projectOf(STAGING)?.tests ?? []) {
    if (!isRecord(testInfo)) continue;
    const own = testInfo['site'] as Customer | undefined;
    const isHis = own ? isSame(own, now) : isGoing || collaborators.clock.now() - Number(taken) < ON_SITE;
    if (isHis) testInfo['site'] = now;
    else testInfo['site'] ??= {};
  }
}

/** The next customer's quick tests begin without a name. */
export function forgetCustomer(engine: EngineState): void {
  const { globalVars } = engine;
  const project = globalVars.projectOf(STAGING);
  if (!project || !quickCustomer(engine)) return;
  keepCustomer(engine, true);
  // A site that was chosen from the records stays there.
  project.siteKey = STAGING;
  globalVars.sites[STAGING] = defaultSite();
  void globalVars.storeProjectStructure();
}
