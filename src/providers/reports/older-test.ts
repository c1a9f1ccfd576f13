import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../global-vars/records';

/** What was stored beside the tests of a run before there were projects. */
export interface OlderTest {
  equip_obj?: object;
  customer_obj?: { name?: string; email?: string; custPhoneNum?: string; [field: string]: unknown };
  /** A picture of the place. */
  chartSrc?: string;
}

export interface RecordsOfTest {
  project: ProjectRecord;
  site?: SiteRecord;
  equipment?: EquipmentRecord;
}

/** Records for a test that belongs to no project, so that it is shown and printed like any other. Nothing stores them. */
export function recordsOfOlderTest({ equip_obj, customer_obj = {}, chartSrc }: OlderTest): RecordsOfTest {
  const { name, email, custPhoneNum: phone, address, address2, city, state, zip } = customer_obj;
  const location = { address, address2, city, state, zip } as SiteRecord['location'];
  return {
    project: { mapImg: chartSrc ?? '' },
    site: { customer: { name, email, phone }, location },
    equipment: { ...equip_obj },
  };
}
