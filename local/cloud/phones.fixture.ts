import { vi } from 'vitest';
import { cloudForTests, type CloudForTests } from './cloud.fixture';
import type { startCloud } from './server.mjs';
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

/** A phone that has taken up the team's job, under the key "job". `texts`: what it stores. */
export async function takeUpJob(
  shared: Awaited<ReturnType<typeof startCloud>>,
  texts?: Map<string, string>,
): Promise<CloudForTests> {
  const phone = await cloudForTests({ shared, texts, user: 'everything@example.com' });
  await phone.vars.recordKeeper.records.complete;
  const { data: job } = await phone.cloud.newProjectFromThirdParty(30_000);
  const records = newProjectRecords(phone.vars, { specialProjectType: 'efficiency' }, new Date(), 'job');
  const equipment = job!.zv_equipment?.id ? systemOfRow(job!.zv_equipment as never) : undefined;
  takeSelection(phone.vars, records, { site: siteOfRow(job!.zv_site!), equipment, third_party: job }, {});
  return phone;
}

/** Skips the second for which the app waits before an upload or another try. */
export function skipPauses(): void {
  const { setTimeout } = globalThis;
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(((work: () => void, wait?: number, ...others: []) =>
    setTimeout(work, wait === 1000 ? 0 : wait, ...others)) as typeof setTimeout);
}
