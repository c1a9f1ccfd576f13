import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ProjectSubmission } from '../../engine/programs/submission';
import { writeDate } from '../../global-vars/dates';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { readAt } from '../../global-vars/answer-paths';
import { guessPlace } from '../../global-vars/quick-tests/on-site';
import { filledIn } from '../../global-vars/own-names.fixture';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../../global-vars/records';
import { customerOfRow, siteOfRow, systemOfRow } from './row-records';

const OWNED = ['customers', 'sites', 'equipment', 'projects', 'tests'] as const;

let test: CloudForTests;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  test = await cloudForTests();
  test.vars.activeProject = 'other';
  test.vars.projects = {
    job: { name: 'Attic', siteKey: 'house', equipmentKey: 'unit', specialProjectType: 'Brandvik - Upflow Split' },
    other: { name: 'Other', siteKey: 'shop', equipmentKey: 'freezer', tests: [] },
  };
  test.vars.sites = {
    house: { site_name: 'Бабушкин дом', customer: { phone: '(216) 555-01 23' }, location: { zip: '02139' } },
    shop: {},
  };
  test.vars.equipment = { unit: { name: 'Unit #2', ah_make: 'Halvex' }, freezer: {} };
  test.vars.projects['job'].tests = [{ test_id: 'first' }];
});
afterEach(async () => {
  await test.close();
  vi.restoreAllMocks();
});

/** What the cloud holds of one company, without what it had from the start. */
async function held() {
  const lists = await Promise.all(OWNED.map(test.held));
  return lists.map((rows) => rows.filter((row) => row['company_id'] === 2));
}

const sync = (project = 'job', alert = false) => test.cloud.saveCustomerSiteEquipment(undefined, alert, project);

async function expectAllArrived() {
  const { vars } = test;
  const lists = await held();
  expect(lists.map((rows) => rows.length)).toEqual([1, 1, 1, 1, 1]);
  const [[customer], [site], [unit], [project], [tests]] = lists;
  expect(vars.sites['house'].customer?.cloud_id).toBe(customer.id);
  expect(vars.sites['house'].cloud_id).toBe(site.id);
  expect(vars.equipment['unit'].cloud_id).toBe(unit.id);
  expect(vars.projects['job']).toMatchObject({ cloud_id: project.id, cloud_id_tests: tests.id });
  expect(vars.isSynced('job')).toBe(true);
  expect(site).toMatchObject({ zv_customer_id: customer.id, s_site_name: 'Бабушкин дом' });
  expect(project).toMatchObject({ zv_site_id: site.id, zv_equipment_id: unit.id, n_project_type: 601 });
  expect(JSON.parse(tests.o_json)).toEqual(vars.projects['job'].tests);
}

it('gives every record its place, from the given project, with ids stored on the way', async () => {
  const { vars, store } = test;
  await sync();
  await expectAllArrived();
  const [[customer], [site]] = await held();
  expect(customer).toMatchObject({ s_first_name: 'First Name', s_phone_number: '2165550123', email: null });
  expect(site).toMatchObject({ lat: '0', lng: '0', address: { line1: null, postal_code: '02139' } });
  expect(await store.get('equipment_list')).toEqual(vars.equipment);
  expect(vars.projects['other'].cloud_id).toBeUndefined();
});

it('puts a system that nobody has placed where its site is, and leaves any other where it is', async () => {
  const { vars } = test;
  const places = async () => (await held())[2].map(({ lat, lng }) => [Number(lat), Number(lng)]);
  // The project may have been begun at the office.
  guessPlace(vars.sites['house'], { latitude: 41, longitude: -81 });
  await sync();
  expect(await places()).toEqual([[0, 0]]);
  Object.assign(vars.sites['house'], { latitude: 41.1, longitude: -81.2 });
  await sync();
  expect([await places(), vars.isSynced('job')]).toEqual([[[41.1, -81.2]], true]);
  vars.sites['house'].latitude = 41.5;
  await sync();
  expect(await places()).toEqual([[41.1, -81.2]]);
});

/** The columns that the cloud searches, with the answer in each. */
const COLUMNS = {
  customers: {
    s_first_name: 'site.customer.first_name',
    s_last_name: 'site.customer.last_name',
    s_phone_number: 'site.customer.phone',
    email: 'site.customer.email',
    'billing_address.line1': 'site.customer.billing_address',
    'billing_address.line2': 'site.customer.billing_address2',
    'billing_address.city': 'site.customer.billing_city',
    'billing_address.state': 'site.customer.billing_state',
    'billing_address.postal_code': 'site.customer.billing_zip',
    'shipping_address.line1': 'site.location.address',
    'shipping_address.line2': 'site.location.address2',
    'shipping_address.city': 'site.location.city',
    'shipping_address.state': 'site.location.state',
    'shipping_address.postal_code': 'site.location.zip',
  },
  sites: {
    s_site_name: 'site.site_name',
    lat: 'site.latitude',
    lng: 'site.longitude',
    'address.line1': 'site.location.address',
    'address.line2': 'site.location.address2',
    'address.city': 'site.location.city',
    'address.state': 'site.location.state',
    'address.postal_code': 'site.location.zip',
  },
  equipment: {
    s_equipment_name: 'equipment.name',
    s_condenser_make: 'equipment.condenser_make',
    s_condenser_model: 'equipment.condenser_model',
    s_condenser_serial: 'equipment.condenser_serial',
    s_ah_make: 'equipment.ah_make',
    s_ah_model: 'equipment.ah_model',
    s_ah_serial: 'equipment.ah_serial',
    s_evaporator_make: 'equipment.evaporator_make',
    s_evaporator_model: 'equipment.evaporator_model',
    s_evaporator_serial: 'equipment.evaporator_serial',
    lat: 'equipment.latitude',
    lng: 'equipment.longitude',
    s_zevar_predict_serial: 'equipment.dozidaduzede_id',
  },
  projects: {
    s_project_type: 'project.specialProjectType',
    s_project_name: 'project.name',
    s_job_number: 'project.job_number',
    s_notes: 'project.notes',
    dt_job: 'project.created_timestamp_iso',
  },
};

it('finds each answer in the column of its name, and takes it back from there on another phone', async () => {
  const { vars } = test;
  const records = filledIn<{ project: ProjectRecord; site: SiteRecord; equipment: EquipmentRecord }>(
    Object.values(COLUMNS).flatMap((columns) => Object.values(columns)),
    {
      'site.customer.phone': '2165550123',
      'site.latitude': 41.1,
      'site.longitude': -81.2,
      'equipment.latitude': 41.3,
      'equipment.longitude': -81.4,
    },
  );
  Object.assign(vars.projects['job'], records.project);
  vars.sites['house'] = records.site;
  vars.equipment['unit'] = records.equipment;
  const sent = structuredClone(records);
  await sync();
  const [[customer], [site], [equipment], [project]] = await held();
  const rows = { customers: customer, sites: site, equipment, projects: project };
  for (const [kind, columns] of Object.entries(COLUMNS))
    for (const [column, answer] of Object.entries(columns))
      expect(readAt(rows, `${kind}.${column}`), `${column} of ${kind}`).toBe(readAt(sent, answer));
  expect(project).toMatchObject({ s_mode: 'efficiency', n_status: 3 });

  // The cloud may have nothing but the columns.
  const [owner, place, unit] = [customer, site, equipment].map((row) => ({ ...row, o_json: null }));
  const back = { site: { ...siteOfRow(place), customer: customerOfRow(owner) }, equipment: systemOfRow(unit) };
  for (const answer of [COLUMNS.customers, COLUMNS.sites, COLUMNS.equipment].flatMap((part) => Object.values(part)))
    expect(readAt(back, answer), answer).toBe(readAt(sent, answer));
  expect(back.site).toMatchObject({ lat: 41.1, lng: -81.2 });
});

it("brings a project's report with it", async () => {
  const report = { Object: { projectObj: {}, equipmentObj: {} } } as ProjectSubmission;
  await test.cloud.saveCustomerSiteEquipment(report, false, 'job');
  expect((await held())[3]).toMatchObject([{ n_report_type: 1, o_report_data: report }]);
});

it('makes a system of which only the place is known', async () => {
  await sync();
  const { cloud_id } = await test.cloud.equipmentSaveStandalone(test.vars.sites['house'].cloud_id!, 41.5, -81.6);
  const [, , rows] = await held();
  expect(rows.at(-1)).toMatchObject({ id: cloud_id, s_equipment_name: null, s_ah_make: null, lat: 41.5, lng: -81.6 });
});

it('leaves in the cloud what this phone never knew, and empties what was emptied here', async () => {
  const { vars } = test;
  const owner = vars.sites['house'].customer!;
  for (const email of ['ann@example.com', '', 'ann@example.com']) {
    owner.email = email;
    await sync();
    expect((await held())[0][0]).toMatchObject({ email: email || null, s_phone_number: '2165550123' });
  }
  const before = await held();
  const [customer, site, equipment] = before.map(([{ id }]) => ({ cloud_id: id }));
  vars.sites['house'] = { ...site, customer };
  vars.equipment['unit'] = equipment;
  await sync();
  const columns = (rows: object[][]) =>
    rows.slice(0, 3).map(([row]) => ({ ...row, o_json: undefined, shipping_address: undefined }));
  expect(columns(await held())).toEqual(columns(before));
});

it('gives a job the day on which it was made, with every sync', async () => {
  Object.assign(test.vars.projects['job'], { created_timestamp: writeDate(new Date(2026, 2, 7, 9, 41)) });
  for (let i = 0; i < 2; i++) {
    await sync();
    expect((await held())[3][0]['dt_job']).toBe(new Date(2026, 2, 7, 9, 41).toISOString());
  }
});

it('calls an expired sign-in by its name, once, and finishes after the next one', async () => {
  const { told, store } = test;
  const tokens = await store.get('auth_tokens');
  await store.set('auth_tokens', { access_token: 'expired' });
  await expect(sync('job', true)).rejects.toBe(false);
  expect(told).toEqual([expect.stringContaining('Authentication Error: ')]);
  await store.set('auth_tokens', tokens);
  await sync();
  await expectAllArrived();
});

/** Not the look-up of open projects, with which the client begins. */
const WRITES = { method: 'POST' };

describe.each([{ drop: true }, { lose: true }, { reply: { text: '' } }])('when the cloud is cut off by %j', (order) => {
  it.each(OWNED.map((kind, step) => [kind, step] as const))(
    'at the %s, nothing is marked as sent, and the next sync finishes it without a double',
    async (_kind, step) => {
      const { vars } = test;
      // The ids that the cloud will give are not known before, so the collections' paths are taken from a first sync.
      let path = ['/api/dt/customers', '/api/dt/sites', '', '/api/dt/projects', ''][step];
      if (!path) {
        await test.next(step === 2 ? '/api/dt/sites' : '/api/dt/projects', { ...WRITES, lose: true });
        await expect(sync()).rejects.toBe(false);
        const id = (await held())[step - 1][0].id;
        path = step === 2 ? `/api/dt/sites/${id}/equipment` : `/api/dt/projects/${id}/tests`;
      }
      await test.next(path, { ...WRITES, ...order });
      await expect(sync()).rejects.toBe(false);
      expect((await test.sent()).at(-1)?.path).toBe(path);
      expect(vars.isSynced('job')).toBe(false);
      await sync();
      await expectAllArrived();
    },
  );
});

it('makes one sync wait for the other, so that nothing is created twice', async () => {
  await Promise.all([sync(), sync()]);
  await expectAllArrived();
});

it('does not count a test as sent that was saved while the others were being sent', async () => {
  const project = test.vars.projects['job'];
  await sync();
  project.notes = 'Gate is locked';
  await test.next(`/api/dt/projects/${project.cloud_id}/tests/${project.cloud_id_tests}/update`, { wait: 100 });
  const going = sync();
  await vi.waitFor(async () => expect((await test.sent()).at(-1)?.path).toContain('/tests/'));
  project.tests?.push({ test_id: 'second' });
  await going;
  await test.vars.storeProjectStructure();
  expect(test.vars.isSynced('job')).toBe(false);
  await sync();
  await expectAllArrived();
});

it('sends one site with its own customer, also when another one is chosen meanwhile', async () => {
  const { vars } = test;
  await test.next('/api/dt/customers', { wait: 100 });
  const going = sync();
  await vi.waitFor(async () => expect(await test.sent()).toHaveLength(1));
  vars.projects['job'].siteKey = 'shop';
  await going;
  const [, [site]] = await held();
  expect(site).toMatchObject({ s_site_name: 'Бабушкин дом', zv_customer_id: vars.sites['house'].customer?.cloud_id });
  expect(vars.sites['shop'].cloud_id).toBeUndefined();
  expect(vars.isSynced('job')).toBe(false);
});

it('waits for tests that have not been read back since the start', async () => {
  const { records } = test.vars.recordKeeper;
  const late = { test_id: 'late' };
  vi.spyOn(records, 'complete', 'get').mockImplementation(async () => {
    test.vars.projects['job'].tests = [late];
  });
  await sync();
  expect(JSON.parse((await held())[4][0].o_json)).toEqual([late]);
});

describe.each([
  ['in its own words', undefined],
  ['with status 404', { reply: { status: 404, json: { message: 'Not Found' } } }],
])('when the cloud has lost a record and says so %s', (_, answer) => {
  it.each(['customers', 'sites', 'equipment'] as const)('creates it anew (%s)', async (kind) => {
    await sync();
    const lists = await held();
    const [{ id }] = lists[OWNED.indexOf(kind)];
    const collection = kind === 'equipment' ? `sites/${lists[1][0].id}/equipment` : kind;
    await test.lose(kind, id);
    if (answer) await test.next(`/api/dt/${collection}/${id}/update`, answer);
    await sync();
    await expectAllArrived();
  });
});

it("sends nothing of another company's project, and says so", async () => {
  const { vars, told } = test;
  vars.profile = { id: 1, zv_company: { id: 5 } };
  vars.projects['job'].company_id = 2;
  await expect(sync('job', true)).rejects.toBe(false);
  expect([told.length, await test.sent()]).toEqual([1, []]);
  expect(told[0]).toContain('made for another company');
  // After a start without a network, the cloud says whose user this is.
  vars.profile = {};
  await sync();
  expect(vars.isSynced('job')).toBe(true);
});

it("sends no other company's customer with a project of one's own, and says why", async () => {
  const { vars, told } = test;
  await sync();
  vars.profile = { id: 1, zv_company: { id: 5 } };
  vars.projects['other'].siteKey = 'house';
  const before = (await test.sent()).length;
  await expect(sync('other', true)).rejects.toBe(false);
  expect([told.length, (await test.sent()).length]).toEqual([1, before]);
  expect(told[0]).toContain('Choose or add a site of your own company');
  vars.projects['other'].siteKey = 'shop';
  vars.profile = { id: 1, zv_company: { id: 2 } };
  await sync('other');
});

it("sends no other company's site or system that is chosen while the sync waits or runs", async () => {
  const { vars, told } = test;
  vars.profile = { id: 1, zv_company: { id: 2 } };
  vars.sites['others'] = { company_id: 5, site_name: 'Theirs' };
  vars.equipment['others'] = { company_id: 5, name: 'Theirs' };
  const hasSent = (path: string) => vi.waitFor(async () => expect((await test.sent()).at(-1)?.path).toBe(path));
  await test.next('/api/dt/customers', { wait: 100 });
  const [first, waiting] = [sync('other'), sync('job', true).catch(() => 'kept')];
  await hasSent('/api/dt/customers');
  vars.projects['job'].siteKey = 'others';
  expect([await first, await waiting]).toEqual([true, 'kept']);
  vars.projects['job'].siteKey = 'house';
  await test.next('/api/dt/sites', { wait: 100 });
  const running = sync('job', true).catch(() => 'kept');
  await hasSent('/api/dt/sites');
  vars.projects['job'].equipmentKey = 'others';
  expect(await running).toBe('kept');
  expect(JSON.stringify(await held())).not.toContain('Theirs');
  expect(told.map((text) => text.split(':')[0])).toEqual(['Site of Another Company', 'Project of Another Company']);
});

it.each(['/api/dt/customers', '/api/dt/sites', '/api/dt/projects'])(
  'ends with the sign-in that began it, also when %s hangs: nothing goes on for the next user',
  async (path) => {
    const { told } = test;
    test.signInDuring(path, 'technician@example.com');
    const syncs = ['job', 'other'].map((key) => sync(key, true).catch(() => 'ended'));
    expect(await Promise.all(syncs)).toEqual(['ended', 'ended']);
    expect([await test.sent('technician@example.com'), told]).toEqual([[], []]);
    await test.signIn('title24@example.com');
    await sync();
    await expectAllArrived();
  },
);

it('creates a project anew that the cloud has lost, once', async () => {
  const project = test.vars.projects['job'];
  await sync();
  const lost = project.cloud_id;
  const refuse = () =>
    test.next(`/api/dt/projects/${project.cloud_id}/update`, { refuse: 'No query results for model' });
  project.record_key = undefined;
  project.notes = 'first';
  await refuse();
  await sync();
  expect(project.special_test_cloud_id).toBe(lost);
  project.notes = 'second';
  await refuse();
  await expect(sync()).rejects.toBe('No query results for model');
  await sync();
  expect(test.vars.isSynced('job')).toBe(true);
});

it('finishes a project whose tests the cloud has lost', async () => {
  await sync();
  const project = test.vars.projects['job'];
  project.notes = 'Gate is locked';
  await test.next(`/api/dt/projects/${project.cloud_id}/tests/${project.cloud_id_tests}/update`, {
    refuse: 'No query results for test',
  });
  await sync();
  await expectAllArrived();
});

it('says what went wrong only when asked, and sends nothing without a network or for another company', async () => {
  const { cloud, told, network, vars } = test;
  network.type = () => 'none';
  await expect(sync()).rejects.toBe('No Internet Connection');
  expect(vars.isSynced('job')).toBe(false);
  expect(told).toEqual([]);
  await expect(sync('job', true)).rejects.toBe('No Internet Connection');
  expect(told).toEqual(['No Connection: Make sure you are connected to the Internet.']);
  network.type = () => 'wifi';
  vars.profile = { zv_company: { id: 2 } };
  const report = { Object: { equipmentObj: { company_id: 5 } } } as ProjectSubmission;
  await expect(cloud.saveCustomerSiteEquipment(report, true, 'job')).rejects.toBe(false);
  expect(await test.sent()).toEqual([]);
  expect(cloud.timeout).toBeUndefined();
  await test.next('/api/dt/sites', { reply: { status: 500, text: '<h1>Server Error</h1>', type: 'text/html' } });
  await expect(sync('job', true)).rejects.toBe(false);
  expect(told.at(-1)).toContain('Error Saving Job Site Data');
});

it.each([
  ['the page of a Wi-Fi network', { text: '<p>Log in</p>', type: 'text/html' }],
  ['an empty answer', { text: '' }],
  ['a list', { json: [] }],
])('says that a project was not saved when the cloud tells the user by %s', async (_, reply) => {
  const { told, vars } = test;
  vars.projects['job'].company_id = 2;
  await test.next('/api/dt/users/whoami', { reply });
  await expect(sync('job', true)).rejects.toBeInstanceOf(Error);
  expect([told.map((text) => text.split(':')[0]), vars.profile]).toEqual([['Error Saving Project Data'], {}]);
  await sync();
  await expectAllArrived();
});

it.each([
  [2, true],
  ['2', true],
  [null, true],
  [5, false],
])('a system of company %j may be reported by company 2: %s', (company_id, may) => {
  test.vars.profile = { zv_company: { id: 2 } };
  const report = { Object: { equipmentObj: { company_id } } } as ProjectSubmission;
  expect(test.cloud.companyMatchesOnUserAndEquipment(report)).toBe(may);
});

describe('a project that the cloud has', () => {
  const signed = { signature: 'data:image/png;base64,AA==' };
  const photo = { tag: 'attic', section: 'attic', file_name: 'attic.jpg', aspect_ratio: 1 };

  it.each<[string, (vars: CloudForTests['vars']) => unknown, boolean]>([
    ['a step of its tasks', ({ projects }) => (projects['job'].sarnell_charge_completed = true), false],
    ['a signature', ({ projects }) => Object.assign(projects['job'], signed), false],
    ['a test', ({ projects }) => projects['job'].tests!.push({ test_id: 'second' }), false],
    ['a letter of a test', ({ projects }) => (projects['job'].tests![0].test_name = 'After'), false],
    ["the customer's address", ({ sites }) => (sites['house'].customer!.email = 'a@example.com'), false],
    ['a serial number', ({ equipment }) => (equipment['unit'].ah_serial = '7'), false],
    ['another system', ({ projects }) => (projects['job'].equipmentKey = 'freezer'), false],
    [
      'a photo',
      ({ equipment }) =>
        (equipment['unit'].photos = { attic: { name: 'Attic', hasNotes: false, notes: null, photos: [photo] } }),
      false,
    ],
    [
      "the program's answer",
      ({ projects }) => Object.assign(projects['job'], { submitted: true, completed: true }),
      true,
    ],
    ['another project', ({ projects }) => (projects['other'].name = 'Cellar'), true],
  ])('stays so after a change of %s: %s', async (_, change, stays) => {
    const { vars } = test;
    await sync();
    await vars.storeProjectStructure();
    expect(vars.isSynced('job')).toBe(true);
    change(vars);
    await vars.storeProjectStructure();
    expect(vars.isSynced('job')).toBe(stays);
  });

  it("shares the customer with another one, whose sync brings the customer's change for both", async () => {
    const { vars } = test;
    await sync();
    Object.assign(vars.projects['other'], { siteKey: 'house' });
    vars.sites['house'].customer!.email = 'a@example.com';
    await sync('other');
    expect(vars.isSynced('job')).toBe(true);
  });

  it("of a program is also its office's, in the version that the office has accepted", async () => {
    const { cloud, vars } = test;
    const report = { Object: { projectObj: {}, siteObj: {}, equipmentObj: {} } } as ProjectSubmission;
    vars.projects['job'].specialProjectType = 'RAZ';
    vars.projects['job'].tests = [{ test_id: 'first', testInfo: { data: {} } }];
    await test.next('/api/dt/saveJson', { reply: { status: 503, text: '' } });
    await Promise.all([cloud.submitProject(report, 'job'), sync()]);
    expect(vars.isSynced('job')).toBe(false);
    await cloud.submitProject(report, 'job');
    expect(vars.isSynced('job')).toBe(true);
    const corrections = [
      () => (vars.projects['job'].notes = 'Gate is locked'),
      () => (vars.sites['house'].customer!.email = 'a@example.com'),
      () => (vars.equipment['unit'].ah_serial = 'S-2'),
    ];
    for (const correct of corrections) {
      correct();
      await sync();
      expect(vars.isSynced('job')).toBe(false);
      await cloud.submitProject(report, 'job');
      expect(vars.isSynced('job')).toBe(true);
    }
  });
});
