/*
 * Runs a phone against a local cloud server and checks what a sync does after the phone's store
 * has refused writes and the app has restarted. Each test starts with one job held in memory,
 * stores it, lets later changes reach only memory and the cloud, then restarts from the older
 * stored state. The server and the stored texts outlive a restart within a test, while `phone` is
 * replaced, so records taken from it earlier belong to the ended app.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import type { Photo, PhotoSection } from '../../global-vars/records';

let shared: Awaited<ReturnType<typeof startCloud>>;
let phone: CloudForTests;
let texts: Map<string, string>;

/** Ends the app, makes room on the phone, and starts the app again. */
async function start(): Promise<void> {
  // The same `texts` carry over what was stored, and the same server keeps its rows.
  phone = await cloudForTests({ shared, texts });
  await phone.vars.recordKeeper.records.complete;
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
  texts = new Map();
  await start();
  const { equipment, projects, sites } = phone.vars;
  sites['house'] = { site_name: 'Mill', customer: { last_name: 'Okafor' } };
  equipment['unit'] = { condenser_serial: 'S1', photos: { attic: section('first.jpg') } };
  projects['job'] = { siteKey: 'house', equipmentKey: 'unit', notes: 'Gate is locked', tests: tests('one') };
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

const photo = (file_name: string): Photo => ({ tag: 'attic', section: 'attic', aspect_ratio: 1, file_name });
const section = (...files: string[]): PhotoSection => {
  return { name: 'Attic', hasNotes: false, notes: null, photos: files.map(photo) };
};
const tests = (...names: string[]) => names.map((test_id) => ({ test_id, testInfo: {} }));

async function fill(): Promise<void> {
  // This has to succeed before the store starts refusing, or the next start would have no job to
  // load.
  expect(await phone.vars.storeProjectStructure()).toBe(true);
  vi.spyOn(phone.store, 'change').mockRejectedValue(new Error('No space left'));
}

async function sync(): Promise<void> {
  await phone.cloud.saveCustomerSiteEquipment(undefined, false, 'job');
  // The checks read the cloud's rows right after this, so the job must count as synced first.
  await vi.waitFor(() => expect(phone.vars.isSynced('job')).toBe(true));
}

const testsHere = () => phone.vars.projects['job'].tests!.map(({ test_id }) => test_id);
/** What the cloud has of the phone's own records, and of the tests' own row. */
async function written(kind: string): Promise<Record<string, unknown>[]> {
  const rows = (await phone.held(kind)).filter(({ o_json }) => o_json?.includes('record_key'));
  return rows.map(({ o_json }) => JSON.parse(o_json) as Record<string, unknown>);
}
/**
 * One list for each row: an expected `[['one']]` also proves that the cloud has a single row of
 * tests.
 */
const testsThere = async () =>
  (await phone.held('tests')).map(({ o_json }) =>
    (JSON.parse(o_json) as { test_id: string }[]).map((one) => one.test_id),
  );

it.each(['new to the cloud', 'known there'])(
  'leaves in the cloud what it could not store of a project %s',
  async (how) => {
    const { equipment, projects, sites } = phone.vars;
    // Syncing before the store fills lets the cloud's numbers be stored too; in the other case
    // they are lost at the restart and the rows must be found by name.
    if (how === 'known there') await sync();
    await fill();
    projects['job'].tests!.push(...tests('two'));
    projects['job'].notes += '\nDog';
    sites['house'].building_type = 'Bakery';
    sites['house'].customer!.email = 'okafor@example.com';
    equipment['unit'].ah_model = 'M1';
    equipment['unit'].photos!['attic'].photos.push(photo('second.jpg'));
    await sync();
    await start();
    // 'two' was added after the last successful store, so only the cloud has it now.
    expect(testsHere()).toEqual(['one']);
    phone.vars.projects['job'].tests!.push(...tests('three'));
    phone.vars.sites['house'].site_name = 'Old Mill';
    await sync();
    expect(testsHere()).toEqual(['one', 'two', 'three']);
    expect(await testsThere()).toEqual([testsHere()]);
    expect(await written('customers')).toMatchObject([{ last_name: 'Okafor', email: 'okafor@example.com' }]);
    expect(await written('sites')).toMatchObject([{ site_name: 'Old Mill', building_type: 'Bakery' }]);
    const photos = ['first.jpg', 'second.jpg'].map((file_name) => expect.objectContaining({ file_name }) as unknown);
    expect(await written('equipment')).toMatchObject([{ ah_model: 'M1', photos: { attic: { photos } } }]);
    expect(await written('projects')).toMatchObject([{ notes: 'Gate is locked\nDog' }]);
    // One file for each photo: the sync after the restart must not add 'first.jpg' a second time.
    const files = (await phone.held('files')).filter(({ owner }) => !String(owner).startsWith('companies'));
    expect(files).toHaveLength(photos.length);
  },
);

it.each(['before it was sent', 'after it was sent', 'when there is room again'])(
  'keeps a test deleted that somebody has deleted %s',
  async (when) => {
    // Added before the store fills, so 'two' is on the phone again after the restart, even where
    // it was deleted earlier.
    phone.vars.projects['job'].tests!.push(...tests('two'));
    const remove = (): void => {
      const project = phone.vars.projects['job'];
      project.tests!.pop();
      // As the pages do it.
      if (!project.cloud_id) project.tests_deleted = ['two'];
    };
    await fill();
    if (when.startsWith('before')) remove();
    await sync();
    if (when.startsWith('after')) {
      remove();
      await sync();
    }
    await start();
    // The restart has lost the project's `cloud_id`, so `remove` notes the deletion in
    // `tests_deleted`, though the cloud already has 'two'.
    if (when.startsWith('when')) remove();
    await sync();
    expect([testsHere(), await testsThere()]).toEqual([['one'], [['one']]]);
  },
);

it('finds its project in the cloud though it has forgotten the second unit', async () => {
  await fill();
  await sync();
  const { equipment, projects } = phone.vars;
  equipment['next'] = { condenser_serial: 'S2' };
  // Only memory and the cloud learn of this turn; after the restart the job names 'unit' again,
  // and its row has to be looked for under the site's other units.
  Object.assign(projects['job'], { equipmentKey: 'next', earlier_systems: ['unit'] });
  projects['job'].tests!.push(...tests('two'));
  await sync();
  await start();
  await sync();
  expect([testsHere(), await testsThere()]).toEqual([['one', 'two'], [['one', 'two']]]);
  expect(phone.vars.equipmentOf('job')).toMatchObject({ condenser_serial: 'S2' });
});
