import { giveOwnRecords, noteUnsent, takePhotos, type Records } from './quick-tests';
import { allFields, isRecord, STAGING, type SiteRecord } from './records';

const copiesIn = ({ sites }: Pick<Records, 'sites'>): unknown =>
  allFields(sites[STAGING] ?? {})['quick_test_customers'];

export const hasCustomers = (vars: Records): boolean => isRecord(copiesIn(vars));

/**
 * An earlier version kept the customers of all quick tests as copies in the present one's site, which was sent and
 * streamed. They become records like those of every earlier customer.
 */
export function takeOverCustomers(vars: Records): void {
  const { equipment, projects, sites } = vars;
  const site = sites[STAGING];
  const copies = copiesIn(vars);
  if (!isRecord(copies)) return;
  delete allFields(site)['quick_test_customers'];
  const now = textOf(site);
  const tests = projects[STAGING]?.tests ?? [];
  const places = new Set(tests.map(({ testInfo }) => testInfo?.['site']));
  for (const place of places) {
    const his = tests.filter(({ testInfo }) => testInfo?.['site'] === place);
    const customer = copies[String(place)];
    // Whoever is still served reads his records live.
    const isPresent = isRecord(customer) && textOf(customer) === now;
    if (place !== undefined && !isPresent) {
      const photos = takePhotos(equipment[STAGING] ?? {}, (photo) => allFields(photo)['customer'] === place);
      giveOwnRecords(vars, his, isRecord(customer) ? customer : {}, photos);
    }
    for (const { testInfo } of his) delete testInfo?.['site'];
  }
  for (const { photos } of Object.values(equipment[STAGING]?.photos ?? {}))
    for (const photo of photos) delete allFields(photo)['customer'];
  // The cloud's copy still has them.
  if (site.cloud_id) noteUnsent(projects[STAGING], STAGING);
}

const textOf = ({ customer, location }: SiteRecord): string =>
  JSON.stringify([customer, location], (_field, value: unknown) =>
    isRecord(value)
      ? Object.fromEntries(
          Object.entries(value).filter(([field, text]) => text && !/^(cloud_id|record_key)$/.test(field)),
        )
      : value,
  );
