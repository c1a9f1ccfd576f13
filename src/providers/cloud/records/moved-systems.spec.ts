/*
 * Checks where customers, sites, systems and projects end up, in the cloud and on the phone, once
 * the office has given systems to other sites or deleted their first one. A test begins records on
 * the phone and sends them, so that they get the cloud ids that `move` and `numberOf` read. It
 * then changes the cloud's rows directly, sends again, and compares `there()` with the phone's own
 * `vars`. The tests share `phone`, which is made anew before each. The quick tests at the end do
 * the same with the present customer under `STAGING` and an earlier one under a key of his own.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../../local/cloud/phones.fixture';
import { nextCustomer } from '../../global-vars/quick-tests/next-customer';
import { renewSystem } from '../../global-vars/quick-tests/renewed-system';
import { STAGING } from '../../global-vars/records';
import type { CloudServices } from '../transport';

let phone: CloudForTests;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  phone = await cloudForTests();
  // Tests compare the complete list of sites, and `toMatchObject` also checks the length of an
  // array, so one site left in the cloud would fail them.
  for (const kind of ['customers', 'sites', 'equipment'])
    for (const { id } of await phone.held(kind)) await phone.lose(kind, id);
});
afterEach(async () => {
  await phone.close();
  vi.restoreAllMocks();
});

/** A project of its own system at a site, which may have others. */
function begin(key: string, siteKey: string): void {
  const { equipment, projects, sites } = phone.vars;
  // A second project at the same site shares the record: `one` and `two` both begin at `house`,
  // which is created once.
  sites[siteKey] ??= { site_name: siteKey, customer: { last_name: `Owner of ${siteKey}` } };
  // The key doubles as the serial number, by which `there()` names systems and projects.
  equipment[key] = { condenser_serial: key };
  projects[key] = { siteKey, equipmentKey: key, tests: [{ test_id: key, testInfo: {} }] };
}

async function send(...keys: string[]): Promise<void> {
  // One after another, since the result may depend on which project meets the deleted site first.
  for (const key of keys) await phone.cloud.saveCustomerSiteEquipment(undefined, false, key);
}
async function sync(...keys: string[]): Promise<void> {
  for (const key of keys) {
    await send(key);
    await vi.waitFor(() => expect(phone.vars.isSynced(key)).toBe(true));
  }
}

/**
 * Reads the phone's copy, so the number must be taken before the site is deleted here.
 */
const numberOf = (siteKey: string) => phone.vars.sites[siteKey].cloud_id;
/** The office gives systems to other sites. */
async function move(systems: Record<string, string>): Promise<void> {
  // Changes the system's row alone. The project's row still names the earlier site, so the phone
  // has to find the new one through the system.
  for (const [key, siteKey] of Object.entries(systems))
    await phone.correct('equipment', phone.vars.equipment[key].cloud_id, { zv_site_id: numberOf(siteKey) });
}

/**
 * Gives undefined for a site that the cloud no longer has, so a system left at a deleted site
 * shows up in the comparison.
 */
const nameOf = async (id: unknown) => (await phone.held('sites')).find((site) => site.id === id)?.['s_site_name'];
/** The sites that the cloud has, and at which of them each system and each project stands there. */
async function there() {
  const sites = (await phone.held('sites')).map(({ s_site_name }) => s_site_name);
  const systems = await phone.held('equipment');
  const at: Record<string, unknown> = {};
  for (const { s_condenser_serial: serial, zv_site_id } of systems) at[String(serial)] = await nameOf(zv_site_id);
  const projects: Record<string, unknown> = {};
  for (const { zv_equipment_id, zv_site_id } of (await phone.held('projects')).filter((row) => row['zv_site_id'])) {
    const system = systems.find(({ id }) => id === zv_equipment_id);
    // A project without a system in the cloud lands under the key `undefined`. Expectations pass
    // over it, since `toMatchObject` allows further keys in an object.
    projects[String(system?.['s_condenser_serial'])] = await nameOf(zv_site_id);
  }
  return { sites, systems: at, projects };
}
const ownerOf = (key: string) => phone.vars.siteOf(key)?.customer?.last_name;

// The inner brackets make the order a single argument; without them, `it.each` would spread the
// two keys over two parameters.
it.each([[['one', 'two']], [['two', 'one']]])(
  'lets each project follow its own system when the office parts them between two customers (%s first)',
  async (order) => {
    for (const [key, site] of Object.entries({ one: 'house', two: 'house', mill: 'mill', shop: 'shop' }))
      begin(key, site);
    await sync('one', 'two', 'mill', 'shop');
    const shop = numberOf('shop');
    // The phone forgets the shop, so that it must build this site from the cloud's rows, while it
    // still knows the mill.
    delete phone.vars.projects['shop'];
    delete phone.vars.sites['shop'];
    await move({ one: 'mill' });
    // `move` can't be used here, because `numberOf` would look for the shop among the phone's
    // sites.
    await phone.correct('equipment', phone.vars.equipment['two'].cloud_id, { zv_site_id: shop });
    await phone.lose('sites', numberOf('house'));
    await sync(...order);
    expect(await there()).toMatchObject({
      sites: ['mill', 'shop'],
      systems: { one: 'mill', two: 'shop' },
      projects: { one: 'mill', two: 'shop' },
    });
    expect([ownerOf('one'), ownerOf('two')]).toEqual(['Owner of mill', 'Owner of shop']);
    expect(phone.vars.projects['one'].siteKey).toBe('mill');
    expect(phone.vars.sites).not.toHaveProperty('house');
  },
);

it('takes along what was entered for the same customer and not sent yet', async () => {
  begin('one', 'house');
  await sync('one');
  const { sites } = phone.vars;
  const { customer } = sites['house'];
  // The copy keeps the customer's cloud id, so both sites belong to one customer. Being a separate
  // object, it doesn't get the later e-mail address by itself.
  sites['mill'] = { site_name: 'mill', customer: structuredClone(customer) };
  phone.vars.projects['two'] = { siteKey: 'mill', equipmentKey: 'two', tests: [] };
  phone.vars.equipment['two'] = { condenser_serial: 'two' };
  await sync('two');
  await move({ one: 'mill' });
  await phone.lose('sites', numberOf('house'));
  // Entered after the last sync and only at the house, so both values reach the mill only if they
  // are carried over.
  sites['house'].building_type = 'Bakery';
  customer!.email = 'owner@example.com';
  await sync('one');
  expect(await phone.held('customers')).toMatchObject([{ email: 'owner@example.com' }]);
  const [{ id, o_json }, ...others] = await phone.held('sites');
  // The mill keeps its id and is the only site: the house was not sent again for the sake of the
  // new entries.
  expect([id, others]).toEqual([numberOf('mill'), []]);
  expect(JSON.parse(o_json)).toMatchObject({ site_name: 'mill', building_type: 'Bakery' });
});

it('brings a site back for a system that is new to the cloud, or was deleted with it, and for no other one', async () => {
  for (const [key, site] of Object.entries({ one: 'house', gone: 'house', mill: 'mill' })) begin(key, site);
  await sync('one', 'gone', 'mill');
  await move({ one: 'mill' });
  // With its system deleted too, `gone` has no other site to follow, so it needs the house again.
  await phone.lose('equipment', phone.vars.equipment['gone'].cloud_id);
  await phone.lose('sites', numberOf('house'));
  begin('new', 'house');
  // `one` comes last, when the house is back in the cloud. It must have left along with the first
  // sync, since by now nothing shows that the site was deleted.
  await sync('new', 'gone', 'one');
  expect(await there()).toMatchObject({
    sites: ['mill', 'house'],
    systems: { one: 'mill', gone: 'house', new: 'house' },
    projects: { one: 'mill', gone: 'house', new: 'house' },
  });
});

it('asks once for the system of many projects, while the technician measures in one of them', async () => {
  for (const key of ['first', 'second', 'third']) {
    begin(key, 'house');
    phone.vars.projects[key].equipmentKey = 'first';
  }
  begin('mill', 'mill');
  await sync('first', 'second', 'third', 'mill');
  await move({ first: 'mill' });
  await phone.lose('sites', numberOf('house'));
  phone.vars.activeProject = 'second';
  // Set up after the first syncs, so that only requests made while following the system are
  // counted.
  const asked = vi.spyOn((phone.services as CloudServices).web, 'send');
  await sync('first');
  const { cloud_id } = phone.vars.equipment['first'];
  const ofSystem = asked.mock.calls.filter(([{ address }]) => address.endsWith(`/equipments/get/${cloud_id}`));
  expect(ofSystem).toHaveLength(1);
  // Only `first` was synced, yet the other two have left the house as well, including the active
  // project.
  expect(['first', 'second', 'third'].map((key) => phone.vars.projects[key].siteKey)).toEqual(Array(3).fill('mill'));
});

it("leaves a project's earlier system with the customer to whom the office has given it", async () => {
  for (const [key, site] of Object.entries({ one: 'house', mill: 'mill', shop: 'shop' })) begin(key, site);
  const { equipment, projects } = phone.vars;
  const photos = [{ tag: 'attic', section: 'attic', aspect_ratio: 1, file_name: 'one_attic_1000.jpg' }];
  equipment['before'] = {
    condenser_serial: 'before',
    photos: { attic: { name: 'Attic', hasNotes: false, notes: null, photos } },
  };
  projects['one'].earlier_systems = ['before'];
  await sync('one', 'mill', 'shop');
  await move({ one: 'mill', before: 'shop' });
  await phone.lose('sites', numberOf('house'));
  // The second round starts when the project is already at the mill, and checks that a later sync
  // doesn't pull the earlier system after it.
  for (const notes of ['Gate is locked', 'Gate is open']) {
    projects['one'].notes = notes;
    await sync('one');
    expect(await there()).toMatchObject({ sites: ['mill', 'shop'], systems: { one: 'mill', before: 'shop' } });
  }
});

/** Begins the next customer of the quick tests, and saves a test for him. */
async function serve(name: string, time: number): Promise<void> {
  const { vars } = phone;
  nextCustomer(vars, {
    since: time,
    site: { site_name: name, customer: { name } },
    system: { condenser_serial: name },
  });
  vars.projects[STAGING].tests = [
    ...(vars.projects[STAGING].tests ?? []),
    { test_id: name, timestamp_created: time + 1, testInfo: { equipment: { condenser_serial: name } } },
  ];
  await sync(STAGING);
}

describe('the quick tests', () => {
  /** The key of Ann's visit, which is over; Bob is served now. */
  let visit: string;

  beforeEach(async () => {
    const { vars } = phone;
    vars.activeProject = STAGING;
    vars.setDefaultProject();
    begin('mill', 'mill');
    begin('shop', 'shop');
    await sync('mill', 'shop');
    await serve('Ann', 1000);
    await serve('Bob', 2000);
    // The tests of both customers stay in the `STAGING` project. Ann's is the first, and names the
    // key under which her system is kept now.
    visit = String(vars.projects[STAGING].tests![0].testInfo!['equipmentKey']);
  });

  /** Something is put right in both, and synced. */
  async function change(): Promise<void> {
    // Gives both systems something to send.
    for (const key of [visit, STAGING]) phone.vars.equipmentOf(key)!.ah_model = 'M1';
    await send(visit, STAGING);
  }

  it.each([true, false])(
    'leave systems where the office has put them, their first sites deleted: %s',
    async (isGone) => {
      const { vars } = phone;
      // Covers both ways: a deleted site is left by all who name it, while one that still exists
      // is left by the system that was moved.
      if (isGone) for (const key of [visit, STAGING]) await phone.lose('sites', vars.siteOf(key)!.cloud_id);
      await move({ [visit]: 'mill', [STAGING]: 'shop' });
      await change();
      expect(await there()).toMatchObject({
        sites: ['mill', 'shop', ...(isGone ? [] : ['Ann', 'Bob'])],
        systems: { Ann: 'mill', Bob: 'shop' },
      });
      expect([ownerOf(visit), ownerOf(STAGING)]).toEqual(['Owner of mill', 'Owner of shop']);
    },
  );

  it('leave a unit with the present customer that he had before the one that the office has moved', async () => {
    const { vars } = phone;
    // `key` belongs to the unit that Bob had first; `STAGING` now holds `Bob 2`, the one that the
    // office moves.
    const { key = '' } = renewSystem(vars, { condenser_serial: 'Bob 2' });
    await send(key, STAGING);
    await move({ [STAGING]: 'shop' });
    await send(STAGING, key);
    expect((await there()).systems).toMatchObject({ Bob: 'Bob', 'Bob 2': 'shop' });
    expect([vars.siteOf(key)?.customer?.name, ownerOf(STAGING)]).toEqual(['Bob', 'Owner of shop']);
  });

  it("don't follow a system that a colleague has chosen for his project, or that has got another customer here", async () => {
    const { vars } = phone;
    await move({ [visit]: 'mill', [STAGING]: 'mill' });
    const zv_equipment_id = vars.equipment[visit].cloud_id;
    // The mill's project now names Ann's system in the cloud. That may be a colleague's mistake,
    // so her system stays with her.
    await phone.correct('projects', vars.projects['mill'].cloud_id, { zv_equipment_id });
    // The choice made here wins over the office's: Bob's system goes to the shop, not to the mill.
    vars.projects[STAGING].siteKey = 'shop';
    await change();
    expect((await there()).systems).toMatchObject({ Ann: 'Ann', Bob: 'shop' });
    expect([vars.siteOf(visit)?.customer?.name, ownerOf(STAGING)]).toEqual(['Ann', 'Owner of shop']);
  });
});
