/*
 * Tests the way from a cloud row to a new project: reading rows into records, switching the
 * options, picking what the project takes over, and saving the result. The list that loads the
 * rows page by page and the texts written for them are covered as well. Most cases call the
 * functions directly; the one about a customer's second site runs against a cloud made for tests
 * and compares the rows it holds after each sync.
 */
import { expect, it } from 'vitest';
import { cloudForTests } from '../../../../local/cloud/cloud.fixture';
import type { CloudSiteRow } from '../../../providers/cloud/look-ups';
import type { CloudList, CloudReply } from '../../../providers/cloud/transport';
import { siteOfRow, systemOfRow } from '../../../providers/cloud/records/row-records';
import { newProjectRecords } from '../../../providers/global-vars/new-records';
import { takeSelection } from '../../../providers/project-template/start/cloud-selection';
import { selectionOf } from './chosen-records';
import { CloudRows } from './cloud-rows';
import { FIRST_OPTIONS, switchOption, type ProjectOptions } from './project-options';
import { addressLines, getDistance } from './row-texts';

/**
 * `write` pairs these names with the letters of 'sejc' by position, so the keys of FIRST_OPTIONS
 * must stay in that order.
 */
const OPTIONS = Object.keys(FIRST_OPTIONS) as (keyof ProjectOptions)[];
/** "s" services the selected system; "e", "j" and "c" are a new system, job site and customer. */
const read = (text: string): ProjectOptions => ({
  serviceSelectedEquipment: text.includes('s'),
  newEquipment: text.includes('e'),
  newJobSite: text.includes('j'),
  newCustomer: text.includes('c'),
});
const write = (options: ProjectOptions) => OPTIONS.map((name, i) => (options[name] ? 'sejc'[i] : '')).join('');

// Each row has the options at the start, then the results of switching s, e, j and c, each from
// that same start. A new customer brings a new job site and system with him: c turns 'e' into
// 'ejc'. Switching j off in 'ejc' takes the customer away too and leaves 'e'.
it.each([
  ['s', 'ejc', 'se', 'sj', 'sjc'],
  ['e', 's', 's', 'ej', 'ejc'],
  ['ej', 's', 's', 'e', 'ejc'],
  ['ejc', 's', 's', 'e', 'ej'],
])('turns the options %s into what the switched one makes of them', (before, ...after) => {
  // What is hidden while the selected system is serviced cannot be switched.
  const shown = before === 's' ? OPTIONS.slice(0, 1) : OPTIONS;
  shown.forEach((option, i) => expect(write(switchOption(read(before), option))).toBe(after[i]));
});

it('keeps the chosen records for another try, and hands over what the options leave of them', () => {
  const site = siteOfRow({ id: 7, lat: 41, lng: -81, o_json: '{"site_name":"Okafor","customer":{"cloud_id":3}}' });
  const system = systemOfRow({
    id: 9,
    o_json:
      '{"condenser_make":"Halvex","condenser_serial":"S1","photo_condenser":"a.jpg","record_key":"k","latitude":41}',
  });
  // Taken before the first selection and compared after the last, so a change that any of the four
  // makes to the chosen records would show.
  const before = JSON.stringify([site, system]);
  const handed = (options: string) => {
    const { customer, equipment, site: place } = selectionOf(site, system, read(options));
    return [customer?.cloud_id, place?.cloud_id, equipment];
  };
  // Servicing the same system leaves out its photo but keeps the rest, such as the serial number.
  // A new system keeps only the make in this example.
  const { photo_condenser: _photo, ...serviced } = system;
  expect(handed('s')).toEqual([3, 7, serviced]);
  expect(handed('e')).toEqual([3, 7, { condenser_make: 'Halvex' }]);
  expect(handed('ej')).toEqual([3, undefined, { condenser_make: 'Halvex' }]);
  expect(handed('ejc')).toEqual([undefined, undefined, { condenser_make: 'Halvex' }]);
  expect(JSON.stringify([site, system])).toBe(before);
  // Text that isn't JSON must not throw; the row's id is still used.
  expect(siteOfRow({ id: 1, o_json: 'no record' })).toEqual({ cloud_id: 1 });
});

// With phone 330 the customer is unchanged, and with 216 he has a new number. In both cases the
// second site must join the existing customer instead of creating another.
it.each(['330', '216'])('gives a customer another site, but keeps his own address: phone %s', async (phone) => {
  const { close, cloud, held, vars } = await cloudForTests();
  const sync = (key: string) => cloud.saveCustomerSiteEquipment(undefined, false, key);
  const mill = newProjectRecords(vars, {}, new Date(), 'mill');
  Object.assign(mill.site, { customer: { last_name: 'Okafor', phone: '330' }, location: { address: '1 Elm Street' } });
  await sync('mill');
  const { company_id } = (await held('customers')).at(-1)!;
  // The rows are narrowed to the company of the customer just saved, so other rows in the test
  // cloud don't disturb the exact comparisons below.
  const ours = async (kind: string) => (await held(kind)).filter((row) => row['company_id'] === company_id);
  const [before] = await ours('customers');

  const { data } = await cloud.sitesList();
  const [row] = (data as { data: CloudSiteRow[] }).data;
  // 'ej' leaves the chosen site and its address behind but keeps the customer with his cloud id.
  const selection = selectionOf(siteOfRow(await cloud.withCustomer(row)), {}, read('ej'));
  const { site } = newProjectRecords(vars, {}, new Date(), 'job');
  takeSelection(vars, { key: 'job', project: vars.projects['job'], site, equipment: {} }, selection, {});
  site.location = { address: '9 New Road' };
  site.customer!.phone = phone;
  await sync('job');
  const customers = await ours('customers');
  // With the same phone, the whole customer row must be as it was. The next check holds for both
  // phones: still one customer, with his first address.
  if (phone === '330') expect(customers).toEqual([before]);
  const { shipping_address } = before;
  expect(customers).toMatchObject([{ s_last_name: 'Okafor', s_phone_number: phone, shipping_address }]);
  const sites = [{ address: { line1: '1 Elm Street' } }, { address: { line1: '9 New Road' } }];
  // Arrays must match in length here, so this also proves that there are exactly two sites, both
  // with the same customer.
  expect(await ours('sites')).toMatchObject(sites.map((one) => ({ ...one, zv_customer_id: before.id })));

  const addresses = async () => (await ours('customers')).map((row) => row['shipping_address']);
  // A corrected address at the second site must not reach the customer, even when his phone
  // changes in the same sync. The first site's address is his own, so correcting that one further
  // down does change his.
  site.location = { address: '9 New Rd.' };
  site.customer!.phone = '440';
  await sync('job');
  expect(await addresses()).toEqual([shipping_address]);
  mill.site.location = { address: '1 Elm Ct.' };
  await sync('mill');
  expect(await addresses()).toMatchObject([{ line1: '1 Elm Ct.' }]);
  await close();
});

// Measured targets belong to the one system they were taken from. A new system goes back to 10 and
// 10 and loses the benchmarks, while servicing the chosen one keeps everything.
it('begins a new system without the benchmark of the chosen one', () => {
  const usual = { superheat_non_fixed: 10, subcooling_non_fixed: 10 };
  const measured = { superheat_non_fixed: 17, subcooling_non_fixed: 4 };
  const benchmark = { targets: measured };
  const chosen = {
    targets: measured,
    seerType: 'Benchmark',
    efficiency_seasonal: '18.2',
    airflow_rated: '933',
    benchmarks: [{ timestamp: 1, mode: 'efficiency', benchmark }],
  };
  const { equipment } = selectionOf(undefined, chosen, read('e'));
  expect(equipment).toMatchObject({ targets: usual, efficiency_seasonal: '13-16', airflow_rated: null });
  expect([equipment?.benchmarks, equipment?.seerType]).toEqual([undefined, undefined]);
  expect(selectionOf(undefined, chosen, read('s')).equipment).toEqual(chosen);
});

// Columns fill in what the stored record lacks: the text '41.5' becomes a number and `postal_code`
// becomes `zip`. The fillers 'Last Name' and '0' are not taken for a name and a phone.
it('takes the columns of rows without a whole record, and the customer whom the company has given the site to', () => {
  const address = { line1: '1 Elm', line2: null, city: 'Akron', state: 'OH', postal_code: '44301' };
  const zv_customer = { id: 3, s_first_name: 'Ann', s_last_name: 'Last Name', s_phone_number: '0' };
  const row = { id: 7, s_site_name: 'Okafor', address, lat: '41.5', lng: -81, zv_customer };
  const location = { address: '1 Elm', city: 'Akron', state: 'OH', zip: '44301' };
  const site = { site_name: 'Okafor', latitude: 41.5, longitude: -81, location };
  expect(siteOfRow(row)).toMatchObject({ ...site, cloud_id: 7 });
  expect(siteOfRow(row).customer).toEqual({ cloud_id: 3, first_name: 'Ann' });
  // The record's own site name wins over the column, but its customer 2 gives way to customer 3 of
  // the row.
  expect(siteOfRow({ ...row, o_json: '{"site_name":"Mill","customer":{"cloud_id":2,"phone":"1"}}' })).toMatchObject({
    site_name: 'Mill',
    customer: { cloud_id: 3, first_name: 'Ann' },
  });
  // With the same customer id on both sides the two are merged, so the phone from the record
  // survives.
  const own = siteOfRow({ ...row, o_json: '{"customer":{"cloud_id":3,"phone":"1"}}' });
  expect(own.customer).toEqual({ cloud_id: 3, first_name: 'Ann', phone: '1' });
  expect(systemOfRow({ id: 9, s_ah_make: 'Halvex', s_ah_model: null, s_equipment_name: 'Attic', lat: '0' })).toEqual({
    cloud_id: 9,
    ah_make: 'Halvex',
    name: 'Attic',
  });
});

it('appends a page once, and drops answers that a newer question has overtaken', async () => {
  const list = new CloudRows<string>();
  const page = (current_page: number, ...data: string[]) => ({ data: { data, current_page, last_page: 3 } });
  type Reply = CloudReply<CloudList<string>>;
  // Holds the resolvers, so that the test can answer the requests in any order it likes.
  const waiting: ((reply: Reply) => void)[] = [];
  const ask = () => new Promise<Reply>((resolve) => waiting.push(resolve));
  const first = list.load(ask);
  const search = list.load(ask);
  // The newer question is answered first, and the late 'old' must be dropped. Indexing `waiting`
  // right away works only if `load` calls `ask` before it first waits.
  waiting[1](page(1, 'a'));
  waiting[0](page(1, 'old'));
  await Promise.all([first, search]);
  // Page 2 is asked for twice at once, yet 'b' may appear only once. Page 2 of 3 leaves more to
  // load.
  await Promise.all([list.load(async () => page(2, 'b'), 2), list.load(async () => page(2, 'b'), 2)]);
  expect([list.rows, list.hasMore, list.loading]).toEqual([['a', 'b'], true, false]);
  // `load` must not reject when a request fails: it sets `failed` and keeps the rows that are
  // already there.
  await list.load(() => Promise.reject(new Error('offline')));
  expect([list.rows, list.failed]).toEqual([['a', 'b'], true]);

  const late = list.load(ask);
  // Dropping the list also overtakes the request still under way, so its answer must not bring
  // rows back.
  list.drop();
  waiting[2](page(1, 'systems of another site'));
  await late;
  expect([list.rows, list.failed]).toEqual([undefined, false]);
});

// The cases sit on both sides of each limit: 804.67 km is 500.00 miles and still written out, 805
// km is 500.2. For '--' the change comes between 4023 km, or 2499.8 miles, and 4024 km, or 2500.4.
it.each([
  [0, '0.00 mi'],
  [10, '6.21 mi'],
  [804.67, '500.00 mi'],
  [805, '>500 mi'],
  [4023, '>500 mi'],
  [4024, '--'],
])('writes %s km as %s', (kilometres, text) => expect(getDistance(kilometres, { temperature: 'F' })).toBe(text));

// The temperature setting also decides the unit of distance. The upper limit is 800 km here, but
// 4024 km gives '--' as it does in miles.
it('writes kilometres where temperatures are in Celsius', () =>
  expect([10, 801, 4024].map((distance) => getDistance(distance, { temperature: 'C' }))).toEqual([
    '10.00 km',
    '>800 km',
    '--',
  ]));

// The state is missing on purpose: it must leave no empty place between the city and the postal
// code.
it('writes an address in two lines', () => {
  expect(addressLines({ line1: '1 Elm Street', line2: 'Unit 2', city: 'Akron', postal_code: '44301' })).toBe(
    '1 Elm Street, Unit 2\nAkron, 44301',
  );
});
