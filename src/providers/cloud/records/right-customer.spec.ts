/*
 * Two phones, Ann's and Bob's, share one cloud server, and the tests check that both phones and
 * the cloud name the same customer for a job after its site was changed on a phone or in the
 * cloud's rows. A typical test syncs, changes the site on one side, syncs again in a chosen order
 * and compares the four names that `customers` gives. That order matters: the phone that syncs
 * later is the one that meets the other's change. Server, phones and Bob's store are made anew for
 * each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses, takeUpJob } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { WebError } from '../../../platform/web-client';
import { keepTestedUnit } from '../../engine/equipment/earlier-unit';
import { sendFilesAnew } from '../../global-vars/earlier-systems';
import type { Photo } from '../../global-vars/records';

let shared: Awaited<ReturnType<typeof startCloud>>;
let ann: CloudForTests;
let bob: CloudForTests;
/** What Bob's phone stores. */
let texts: Map<string, string>;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
  texts = new Map();
  // Ann takes up the job before Bob does. Only Bob gets `texts`, so that the restart test can
  // build a new phone from what his old one stored.
  [ann, bob] = [await takeUpJob(shared), await takeUpJob(shared, texts)];
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

const syncOne = ({ cloud }: CloudForTests, key = 'job') => cloud.saveCustomerSiteEquipment(undefined, false, key);
/**
 * One phone after the other, as two syncs at once would leave open whose change the other one
 * meets.
 */
async function sync(...phones: CloudForTests[]): Promise<void> {
  for (const phone of phones) await syncOne(phone);
}

/** Gives the job another site, as "Change Site" does it. */
function changeSite({ vars }: CloudForTests, name: string): void {
  // A site that is already there stays as it is, with the `cloud_id` that `addCustomer` got for
  // it; a new name makes a site that the cloud doesn't know yet.
  vars.sites[name] ??= { site_name: name, location: { address: name }, customer: { last_name: name } };
  sendFilesAnew(vars, 'job', name);
  vars.projects['job'].siteKey = name;
}

/** Adds a customer with a system of his own, whom the cloud knows. Gives the site's number there. */
async function addCustomer(phone: CloudForTests, name: string): Promise<unknown> {
  // Site, system and project share the name as their key. The sync gives the site its number,
  // which `correct` can then write into a project's row.
  const { vars } = phone;
  vars.sites[name] = { site_name: name, customer: { last_name: name } };
  vars.equipment[name] = { condenser_serial: name };
  vars.projects[name] = { siteKey: name, equipmentKey: name, tests: [] };
  await syncOne(phone, name);
  return vars.sites[name].cloud_id;
}

/** The office gives the job to another customer. */
const correct = (zv_site_id: unknown) => ann.correct('projects', ann.vars.projects['job'].cloud_id, { zv_site_id });

const test = ({ vars }: CloudForTests, test_id: string): void =>
  void vars.projects['job'].tests!.push({ test_id, testInfo: {} });

const inCloud = async (kind: string, id: unknown) => (await ann.held(kind)).find((row) => row.id === id);
/** The customers whom both reports and the cloud name, and the one with whom the system stands there. */
async function customers() {
  // Goes from the site's row to its customer's row. Where either is gone the name is undefined, so
  // a comparison fails instead of the helper throwing.
  const ofSite = async (id: unknown) =>
    (await inCloud('customers', (await inCloud('sites', id))?.['zv_customer_id']))?.['s_last_name'];
  // Found by the number that Ann's phone holds, so Ann must have synced the job before this is
  // called.
  const project = await inCloud('projects', ann.vars.projects['job'].cloud_id);
  const system = await inCloud('equipment', project?.['zv_equipment_id']);
  return [
    ...[ann, bob].map(({ vars }) => vars.siteOf('job')?.customer?.last_name),
    await ofSite(project?.['zv_site_id']),
    await ofSite(system?.['zv_site_id']),
  ];
}
const all = (name: string) => Array(4).fill(name);

it.each([
  ['a colleague', true],
  ['a colleague', false],
  ['the office', true],
  ['the office', false],
])('leaves a job with the customer to whom %s has given it (this phone has synced it: %s)', async (who, hasSynced) => {
  // Without this first sync, Bob's phone has no earlier state of the job to compare with when it
  // meets the change.
  await sync(ann, ...(hasSynced ? [bob] : []));
  // `addCustomer` syncs only the new customer's own project, and `correct` changes nothing but the
  // job's site. That the job's system stands with the new customer as well is up to the syncs
  // below.
  if (who === 'the office') await correct(await addCustomer(ann, 'Right'));
  else changeSite(ann, 'Right');
  if (who !== 'the office') await sync(ann);
  test(bob, 'late');
  // Bob goes first, with a test to send and the former site still on his phone: this is the sync
  // that could put the old customer back.
  await sync(bob, ann);
  expect(await customers()).toEqual(all('Right'));
  // It stays a choice of others: the next one counts as well.
  await correct(await addCustomer(bob, 'Next'));
  await sync(ann, bob);
  expect(await customers()).toEqual(all('Next'));
});

it.each([true, false])('keeps the site that was chosen here since the last sync (it has synced: %s)', async (has) => {
  await sync(ann, ...(has ? [bob] : []));
  changeSite(ann, 'Right');
  await sync(ann);
  // Bob chooses after Ann's choice has reached the cloud and before he has heard of it. His choice
  // is the later one and wins, also if this is his first sync.
  changeSite(bob, 'Chosen');
  await sync(bob, ann);
  expect(await customers()).toEqual(all('Chosen'));
});

it('keeps a chosen site that the office has deleted', async () => {
  await sync(ann, bob);
  // The site has a number on Bob's phone, but its row is gone by the time he chooses it. The cloud
  // can name "Chosen" at the end only if the site is saved again.
  await ann.lose('sites', await addCustomer(bob, 'Chosen'));
  changeSite(bob, 'Chosen');
  await sync(bob, ann);
  expect(await customers()).toEqual(all('Chosen'));
});

it.each([true, false])('follows though the first site was deleted, and the system too: %s', async (isSystemGone) => {
  await sync(ann, bob);
  // Read now, since after the sync `siteOf` gives the right site. The last check needs the old
  // number, to see that Bob's copy hasn't brought the deleted site back.
  const { cloud_id } = bob.vars.siteOf('job')!;
  await correct(await addCustomer(ann, 'Right'));
  await ann.lose('sites', cloud_id);
  if (isSystemGone) await ann.lose('equipment', bob.vars.equipmentOf('job')!.cloud_id);
  test(bob, 'late');
  await sync(bob, ann);
  expect(await customers()).toEqual(all('Right'));
  expect(await inCloud('sites', cloud_id)).toBeUndefined();
});

it('follows whichever request is lost on the way, also after a restart', async () => {
  await sync(ann, bob);
  const { send } = FetchWebClient.prototype;
  // `at` is the request whose reply gets lost. With 2, requests 0 and 1 succeed, the third reaches
  // the server but its reply is dropped, and later ones aren't sent at all. So each round breaks
  // off one step further on.
  for (let at = 0; at < 12; at++) {
    changeSite(ann, `Right ${at}`);
    await sync(ann);
    test(bob, `late ${at}`);
    let left = at;
    const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (request) {
      const reply = left < 0 ? undefined : await send.call(new FetchWebClient(), request);
      if (!reply || left-- === 0) throw new WebError(0, '');
      return reply;
    });
    await syncOne(bob).catch(() => undefined);
    line.mockRestore();
    // A restart: what the phone knows is written to `texts`, and a new phone reads it from there.
    // Whatever the broken sync had noted must be enough to go on.
    await bob.vars.storeProjectStructure();
    bob = await cloudForTests({ shared, texts, user: 'everything@example.com' });
    await sync(bob, ann);
    expect(await customers()).toEqual(all(`Right ${at}`));
  }
  // One test per round: none was lost, and none was sent twice when a sync was repeated.
  expect(ann.vars.projects['job'].tests).toHaveLength(12);
});

it('takes along what was entered of the same customer, but not the address', async () => {
  await sync(ann, bob);
  const { vars } = ann;
  // The copied customer keeps his `cloud_id`, so this is another site of the same person. Hence an
  // email typed at the old site still holds, whereas the address typed there describes the old
  // place.
  vars.sites['mill'] = { location: { address: 'Mill' }, customer: structuredClone(vars.siteOf('job')!.customer) };
  vars.projects['job'].siteKey = 'mill';
  await sync(ann);
  const before = bob.vars.siteOf('job')!;
  Object.assign(before.customer!, { email: 'owner@example.com' });
  Object.assign(before.location!, { address: 'Typed' });
  await sync(bob, ann);
  for (const phone of [ann, bob])
    expect(phone.vars.siteOf('job')).toMatchObject({
      customer: { email: 'owner@example.com' },
      location: { address: 'Mill' },
    });
});

it("leaves a unit that a colleague has replaced where it stands, and the project's earlier ones", async () => {
  await sync(ann, bob);
  const first = bob.vars.equipmentOf('job')!;
  const { zv_site_id: home } = (await inCloud('equipment', first.cloud_id))!;
  await addCustomer(ann, 'Right');
  const zv_equipment_id = ann.vars.equipment['Right'].cloud_id;
  await correct(ann.vars.sites['Right'].cloud_id);
  await ann.correct('projects', ann.vars.projects['job'].cloud_id, { zv_equipment_id });
  // Entered on the replaced unit after the office has put another in its place. It must reach that
  // unit's own row, whose site stays `home`. The second round checks this again once Bob's phone
  // knows of the new unit.
  first.ah_model = 'M1';
  for (const name of ['late', 'later']) {
    test(bob, name);
    await sync(bob, ann);
    expect(await customers()).toEqual(all('Right'));
    expect(await inCloud('equipment', first.cloud_id)).toMatchObject({ zv_site_id: home, s_ah_model: 'M1' });
  }
});

it('asks for none of many earlier systems by itself that stay with the previous customer', async () => {
  const { vars } = bob;
  for (let unit = 0; unit < 30; unit++) {
    test(bob, `${unit}`);
    vars.equipment[`unit ${unit}`] = { condenser_serial: `${unit}` };
    keepTestedUnit(vars, 'job', `unit ${unit}`);
    vars.projects['job'].equipmentKey = `unit ${unit}`;
  }
  await sync(bob);
  await correct(await addCustomer(bob, 'Right'));
  await sync(bob);
  // Counted only now, when the change of customer has been dealt with. One request for each of the
  // 30 earlier units would exceed the limit of 15.
  const asked = vi.spyOn(bob.services.web, 'send');
  await sync(bob);
  expect(asked.mock.calls.length).toBeLessThan(15);
});

it("files this phone's photos with the right customer", async () => {
  const photos: Photo[] = [{ tag: 'attic', section: 'attic', file_name: 'job_attic_1.jpg', aspect_ratio: 1 }];
  bob.vars.equipmentOf('job')!.photos = { attic: { name: 'Attic', hasNotes: false, notes: null, photos } };
  // A sync resolves before its photos are sent, so this polls until the phone counts the job as
  // synced.
  const synced = () => vi.waitFor(() => expect(bob.vars.isSynced('job')).toBe(true));
  await sync(bob);
  await synced();
  await sync(ann);
  changeSite(ann, 'Right');
  await sync(ann, bob);
  await synced();
  const owners = (await ann.held('files')).map(({ owner }) => owner);
  expect(owners.at(-1)).toBe(`customers/${ann.vars.sites['Right'].customer!.cloud_id}`);
});
