import type { CloudForTests } from './cloud.fixture';
import { newProjectRecords } from '../../src/providers/global-vars/new-records';
import { takeSelection, type CloudSelection } from '../../src/providers/project-template/start/cloud-selection';
import type { CloudEquipmentRow, CloudSiteRow } from '../../src/providers/cloud/look-ups';
import { siteOfRow, systemOfRow } from '../../src/providers/cloud/records/row-records';

/** Always the same row of numbers from 0 up to the given one. */
export function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return Math.floor((state / 2_147_483_648) * sides);
  };
}

/** Starts a project at the company's first site and system, as "Use Cloud Data" does. */
export async function useCloudData({ cloud, vars }: CloudForTests, key: string, third_party?: object): Promise<void> {
  const first = <Row>({ data }: { data?: unknown }) => (data as { data: Row[] }).data[0];
  const row = first<CloudSiteRow>(await cloud.sitesList());
  const site = siteOfRow(await cloud.withCustomer(row));
  const equipment = systemOfRow(first<CloudEquipmentRow>(await cloud.equipmentList(row.id)));
  const selection: CloudSelection = { site, customer: site.customer, equipment, third_party };
  takeSelection(vars, newProjectRecords(vars, { name: key }, new Date(), key), selection, {});
  await vars.storeProjectStructure();
}
