import { defaultSite } from '../../global-vars/record-defaults';
import { isRecord, STAGING, type Photo, type PhotoSection, type SiteRecord } from '../../global-vars/records';
import { VISIT } from '../state/charge-progress';
import type { EngineGlobals } from '../state/collaborators';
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

/** Where the customer of a test is kept that nobody has named. */
const NOBODY = '';

/** Whose a quick test is. One that was taken before any name was entered follows whom the quick tests serve now. */
export function customerOfTest(
  vars: Pick<EngineGlobals, 'sites' | 'siteOf'>,
  place: string | undefined,
): SiteRecord | undefined {
  const now = vars.siteOf(STAGING);
  if (place === undefined) return now;
  const own = vars.sites[STAGING]?.quick_test_customers?.[place] ?? {};
  return now && isSame(own, now) ? now : own;
}

/** Whom the quick tests serve, once somebody has said so. */
export function quickCustomer({ globalVars }: Pick<EngineState, 'globalVars'>): Customer | undefined {
  const site = globalVars.siteOf(STAGING);
  return site && isNamed(site) ? copyOf(site) : undefined;
}

/** Names and addresses lie with the sites, which are enciphered; a test only names its customer's place there. */
const customersOf = ({ globalVars }: Pick<EngineState, 'globalVars'>): Record<string, Customer> =>
  ((globalVars.sites[STAGING] ??= defaultSite()).quick_test_customers ??= {});

/** For a new test: where its customer is kept. */
export function placeOfCustomer(engine: Pick<EngineState, 'globalVars'>): string | undefined {
  const now = quickCustomer(engine);
  if (!now) return undefined;
  const place = engine.globalVars.newKey();
  customersOf(engine)[place] = now;
  return place;
}

/** For a new photo: where its customer is kept. */
export function placeOfPhoto(engine: Pick<EngineState, 'globalVars'>): string | undefined {
  const now = quickCustomer(engine);
  const known = now && Object.entries(customersOf(engine)).find(([, one]) => isSame(one, now) && isSame(now, one));
  return known ? known[0] : placeOfCustomer(engine);
}

/** ms; the file's name tells it. */
const takenAt = ({ file_name = '' }: Photo): number => Number(/_(\d+)\.jpg$/.exec(file_name)?.[1]);

const areOne = (one: Customer, other: Customer): boolean => isSame(one, other) || isSame(other, one);

/**
 * The photos that were taken for the customer of a quick test. One whose customer has no test, because he was named or
 * corrected later, belongs to the nearest test of the visit.
 */
export function photosOfTest(
  vars: Pick<EngineGlobals, 'projectOf' | 'sites' | 'siteOf'>,
  sections: Record<string, PhotoSection>,
  { site, timestamp_created: tested }: { site?: string; timestamp_created?: number },
): Record<string, PhotoSection> {
  const customer = customerOfTest(vars, site) ?? {};
  const customers = vars.sites[STAGING]?.quick_test_customers ?? {};
  const tests = (vars.projectOf(STAGING)?.tests ?? []).map(({ testInfo, timestamp_created }) => ({
    time: timestamp_created,
    customer: customerOfTest(vars, testInfo?.['site'] as string | undefined) ?? {},
  }));
  const isHis = (photo: Photo): boolean => {
    const own = customers[photo.customer ?? ''] ?? {};
    if (tests.some((test) => areOne(test.customer, own))) return areOne(customer, own);
    const apart = (time: unknown): number => Math.abs(takenAt(photo) - Number(time));
    const isNearer = tests.some((test) => apart(test.time) < apart(tested) && !areOne(test.customer, customer));
    return !(apart(tested) > VISIT) && !isNearer;
  };
  return Object.fromEntries(
    Object.entries(sections).map(([key, section]) => [key, { ...section, photos: section.photos.filter(isHis) }]),
  );
}

/** The customer has been entered, or is about to go: the tests that are his keep him as he stands there. */
export function keepCustomer(engine: EngineState, isGoing = false): void {
  const { collaborators, globalVars } = engine;
  const now = quickCustomer(engine);
  if (!now) return;
  const customers = customersOf(engine);
  for (const { testInfo, timestamp_created: taken } of globalVars.projectOf(STAGING)?.tests ?? []) {
    if (!isRecord(testInfo)) continue;
    const place = testInfo['site'];
    if (typeof place !== 'string') {
      const isHis = isGoing || collaborators.clock.now() - Number(taken) < ON_SITE;
      testInfo['site'] = isHis ? placeOfCustomer(engine) : NOBODY;
    } else if (customers[place] && isSame(customers[place], now)) customers[place] = now;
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
  const photos = Object.values(globalVars.equipment[STAGING]?.photos ?? {}).flatMap((section) => section.photos ?? []);
  const named = new Set([
    ...(project.tests ?? []).map(({ testInfo }) => testInfo?.['site']),
    ...photos.map(({ customer }) => customer),
  ]);
  const customers = Object.entries(customersOf(engine)).filter(([place]) => named.has(place));
  globalVars.sites[STAGING] = { ...defaultSite(), quick_test_customers: Object.fromEntries(customers) };
  void globalVars.storeProjectStructure();
}
