/*
 * Drives `noteTenant`, `settleTenant` and `settleTenants` on a cloud fixture, to pin down when a
 * duplicated project gets a site of its own and which answers go with it. Before each test, two
 * projects point to one site. A form is played by noting the tenant, writing answers straight into
 * that shared site and then settling, which returns whether the duplicate now stands apart. The
 * note has to come first, because the writes also change what the first project shows. The last
 * tests put a restart, a sync or a correction from the cloud between note and settling.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { writeAt } from '../../global-vars/answer-paths';
import type { SiteRecord } from '../../global-vars/records';
import { noteTenant, settleTenant, settleTenants } from './next-flat';

let phone: CloudForTests;

/**
 * A function rather than a constant: the tests write into the site in place, so every comparison
 * needs a fresh, unaltered Ann.
 */
const ann = (): SiteRecord => ({
  site_name: 'Site 1',
  building_type: 'Condo',
  latitude: 41.4,
  customer: { first_name: 'Ann', last_name: 'Whitaker', phone: '5550100', email: 'ann@x.org', account_number: '12' },
  location: { address: '1 Elm', address2: 'Apt 1', city: 'Jackson' },
  zuz: { customer_meter_id: 'M-1' },
});

/** Ann's flat, and the duplicate of its project. */
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  phone = await cloudForTests();
  const { vars } = phone;
  vars.sites = { elm: ann() };
  // The second system's photo bears the key of the first project in its name. A later test expects
  // it to be gone once a neighbour is entered.
  vars.equipment = {
    first: { condenser_serial: 'A' },
    second: { condenser_serial: 'B', photo_meter: 'first_meter_1.jpg' },
  };
  // Both have the `siteKey` "elm", so `siteOf` gives the same object for either until they are
  // split. Only the duplicate is marked with `shares_site`.
  vars.projects = {
    first: { siteKey: 'elm', equipmentKey: 'first', tests: [], completed: true },
    second: { siteKey: 'elm', equipmentKey: 'second', tests: [], shares_site: true },
  };
  await vars.storeProjectStructure();
});
afterEach(async () => {
  await phone.close();
  vi.restoreAllMocks();
});

/** Fills in a form for the duplicate and leaves it; true when it has a site of its own from then on. */
function fill(answers: Record<string, string>, isLast = false) {
  const { vars } = phone;
  // Has to precede the writes below: they go into the object that the first project uses too, and
  // overwrite the answers that it must get back.
  noteTenant(vars, 'second');
  for (const [path, answer] of Object.entries(answers)) writeAt(vars.siteOf('second')!, path, answer);
  return settleTenant(vars, 'second', isLast);
}

const BO = { 'customer.first_name': 'Bo', 'customer.last_name': 'Chan' };
const NOBODY = { 'customer.first_name': '', 'customer.last_name': '' };

// The flat counts by what it says, not by its spelling: "Apt 1", "#1" after the street and
// "Apartment # 1" are all the same one, even with the house number changed from 1 to 11. Anne for
// Ann is a mended name, and a new phone, account number or site name alone makes nobody a
// neighbour.
it.each<[answers: Record<string, string>, hasOwnSite: boolean]>([
  [BO, true],
  [{ 'customer.first_name': 'Bo' }, true],
  [{ 'customer.name': 'Bo Chan' }, true],
  [NOBODY, true],
  [{ 'location.address2': 'Apt 2' }, true],
  [{ 'location.address2': 'Apt 1B' }, true],
  [{ 'location.address2': 'Upper' }, true],
  [{ 'location.address2': '' }, true],
  [{ 'location.address2': '', 'location.address': '1 Elm, Unit 2' }, true],
  [{ 'location.address2': '', 'location.address': '1 Elm #1' }, false],
  [{ 'location.address2': 'Apartment # 1', 'location.address': '11 Elm' }, false],
  [{ 'customer.first_name': 'Anne', 'customer.phone': '5550199' }, false],
  [{ 'customer.account_number': '13', site_name: 'Elm Court' }, false],
])('%o in the duplicate gives it a site of its own: %s', (answers, hasOwnSite) => {
  const { vars } = phone;
  expect(fill(answers, true)).toBe(hasOwnSite);
  // Holds for either outcome, and shows that the answers of the row have reached the site at all.
  expect(vars.siteOf('second')).not.toEqual(ann());
  // After a split the first project has every old answer back, although the form wrote over them.
  // Otherwise both must still share the very same object, not an equal copy.
  if (hasOwnSite) expect(vars.siteOf('first')).toEqual(ann());
  else expect(vars.siteOf('first')).toBe(vars.siteOf('second'));
  expect(Object.keys(vars.sites)).toHaveLength(hasOwnSite ? 2 : 1);
});

it("the neighbour lives in the same building, and gets nothing of the first tenant's", () => {
  const { vars } = phone;
  fill({ ...BO, 'location.address2': 'Apt 2', 'customer.email': 'bo@x.org' });
  expect(vars.siteOf('second')).toMatchObject({
    site_name: 'Site 2',
    building_type: 'Condo',
    latitude: 41.4,
    customer: { first_name: 'Bo', last_name: 'Chan', email: 'bo@x.org' },
    location: { address: '1 Elm', address2: 'Apt 2', city: 'Jackson' },
    zuz: {},
  });
  // `toMatchObject` lets additional fields pass, so leftovers are looked for in the text. The
  // quotes around 12 keep the pattern from matching these digits inside a longer value.
  expect(JSON.stringify([vars.siteOf('second'), vars.equipmentOf('second')])).not.toMatch(/5550100|"12"|M-1|meter_1/);
  // He is no longer somebody else's neighbour.
  expect(fill({ 'customer.first_name': 'Cy' }, true)).toBe(false);
});

it('a neighbour who is named after his flat has no phone number of the first tenant', () => {
  const { vars } = phone;
  // Another flat is enough for a site of its own, but with no new name Ann and her phone number
  // are still on it.
  fill({ 'location.address2': 'Apt 2' }, true);
  expect(vars.siteOf('second')?.customer).toMatchObject({ first_name: 'Ann', phone: '5550100' });
  fill({ 'location.address2': 'Apt 3' }, true);
  // True again, though the site was split before: naming him still counts. The two sites at the
  // end show that he stays on the one he has, without a third.
  expect(fill({ ...BO, 'customer.email': 'bo@x.org' }, true)).toBe(true);
  expect(vars.siteOf('second')?.customer).toMatchObject({ first_name: 'Bo', phone: '', email: 'bo@x.org' });
  expect(vars.siteOf('first')).toEqual(ann());
  expect(Object.keys(vars.sites)).toHaveLength(2);
});

/** What a program asks of the household, and of the house. */
const ANSWERS = { tenant_age_65: 'Yes', liheap_eligible: 'Yes', owner_phone: '5550177', approx_sq_footage: '900' };
const CONTACT = { first_name_primary: 'Ida', phone_primary: '5550188', primary_contact_same: true };
/**
 * Answers about the household are emptied, while the floor area belongs to the building and stays.
 * `owner_phone` is missing here because it depends on `own_or_rent`.
 */
const OTHERS = { tenant_age_65: '', liheap_eligible: '', approx_sq_footage: '900' };
const NOBODYS = { first_name_primary: '', phone_primary: '', primary_contact_same: true };

it.each(['Own', 'Rent'])('a neighbour has a household of his own; the landlord is his, too (%s)', (own_or_rent) => {
  const { vars } = phone;
  const first = vars.sites['elm'];
  Object.assign(first, ANSWERS, { own_or_rent });
  Object.assign(first.customer!, CONTACT);
  // A deep copy, since `first` is the live object that the form is about to write into.
  const before = structuredClone(first);
  // With "Rent" the number is the landlord's, whom both flats share; with "Own" it is the first
  // tenant's, and must go.
  const owner_phone = own_or_rent === 'Rent' ? '5550177' : '';
  fill({ 'location.address2': 'Apt 2' }, true);
  expect(vars.siteOf('second')).toMatchObject({ ...ANSWERS, customer: { ...CONTACT, account_number: '' } });
  fill(BO, true);
  expect(vars.siteOf('second')).toMatchObject({ ...OTHERS, own_or_rent: '', owner_phone, customer: NOBODYS });
  expect(vars.siteOf('first')).toEqual(before);
});

it.each(['', 'Lou'])(
  'bills go to a neighbour himself, or to the owner of the building where one is named: "%s"',
  (owner) => {
    const { vars } = phone;
    Object.assign(vars.sites['elm'].customer!, { property_owner_first_name: owner, billing_address: '9 Oak' });
    fill(BO, true);
    // An empty `owner` makes this expect an empty address; "Lou" makes it expect "9 Oak".
    expect(vars.siteOf('second')?.customer?.billing_address).toBe(owner && '9 Oak');
    expect(vars.siteOf('first')?.customer?.billing_address).toBe('9 Oak');
  },
);

const HIS = { phone: '5550100', email: 'ann@x.org', account_number: '12' };
const NONE = { phone: '', email: '', account_number: '' };

// A changed last name in the same flat may be the same person, so all is kept; together with
// another flat it empties everything. Another flat alone costs only the account number, and not
// even that if no flat was given before.
it.each<[answers: Record<string, string>, flat: string, kept: object]>([
  [{ 'customer.last_name': 'Whitaker-Lee' }, 'Apt 1', HIS],
  [{ 'customer.last_name': 'Chan' }, 'Apt 1', HIS],
  [{ 'customer.last_name': 'Chan', 'location.address2': 'Apt 2' }, 'Apt 1', NONE],
  [BO, 'Apt 1', NONE],
  [{ 'location.address2': 'Apt 2' }, 'Apt 1', { ...HIS, account_number: '' }],
  [{ 'location.address2': 'Apt 2' }, '', HIS],
])('%o beside "%s" empties only what is surely another one’s', (answers, flat, kept) => {
  phone.vars.sites['elm'].location!.address2 = flat;
  fill(answers, true);
  expect(phone.vars.siteOf('second')?.customer).toMatchObject(kept);
});

it('where a program asks for no name, another flat has another account', () => {
  const { vars } = phone;
  vars.sites['elm'] = { location: { address: '1 Elm' }, customer: { account_number: '12' } };
  fill({ 'location.address2': 'Apt 2' }, true);
  // `toEqual` also rules out that empty names or phone numbers are added to a customer who never
  // had these fields.
  expect(vars.siteOf('second')?.customer).toEqual({ account_number: '' });
});

it('what was photographed before the neighbour was entered is filed with him, and his saved system keeps its photos', () => {
  const { vars } = phone;
  const photo = { tag: 'attic', section: 'attic', file_name: 'second_attic_1.jpg', aspect_ratio: 1 };
  const attic = { name: 'Attic', hasNotes: false, notes: null, photos: [{ ...photo, id: 7 }] };
  const saved = { condenser_serial: 'B', photo_meter: 'earlier_meter_1.jpg' };
  vars.equipment['second'] = { ...saved, photos: { attic } };
  fill(BO);
  // The photo goes along without its `id`. `photo_meter` stays here, unlike the one named after
  // the first project.
  expect(vars.equipment['second']).toEqual({ ...saved, photos: { attic: { ...attic, photos: [photo] } } });
});

it('what was put right before the neighbour was entered stays; what was entered for him goes along', () => {
  const { vars } = phone;
  // A correction of the first tenant, as the name is nearly the same. Anne and the new number are
  // what he must have at the end.
  fill({ 'customer.first_name': 'Anne', 'customer.phone': '5550199' });
  // Emptied names settle nothing yet without `isLast`: the account number written next still
  // counts as the neighbour's, and the first tenant gets Anne back, not the blank.
  fill(NOBODY);
  writeAt(vars.siteOf('second')!, 'customer.account_number', '13');
  expect(fill({ ...BO, site_name: 'Upstairs' })).toBe(true);
  expect(vars.siteOf('first')).toMatchObject({
    site_name: 'Site 1',
    customer: { first_name: 'Anne', phone: '5550199', account_number: '12' },
  });
  expect(vars.siteOf('second')).toMatchObject({ site_name: 'Upstairs', customer: { account_number: '13' } });
});

it('an app that ends in the middle has both tenants at its next start', () => {
  const { vars } = phone;
  noteTenant(vars, 'second');
  Object.assign(vars.siteOf('second')!.customer!, { first_name: 'Bo' });
  // The form is never settled by its key, as if the app had ended while it was open; this call has
  // to find the noted tenant by itself.
  settleTenants(vars);
  expect(['first', 'second'].map((key) => vars.siteOf(key)?.customer?.first_name)).toEqual(['Ann', 'Bo']);
  expect(Object.keys(vars.sites)).toHaveLength(2);
});

it('the first tenant stays as he is in the cloud, which gets another one with the second system', async () => {
  const { vars, cloud, held } = phone;
  const sync = (key: string) => cloud.saveCustomerSiteEquipment(undefined, false, key);
  const synced = () => ['first', 'second'].map((key) => vars.isSynced(key));
  await sync('first');
  await sync('second');
  await vi.waitFor(() => expect(synced()).toEqual([true, true]));
  noteTenant(vars, 'second');
  Object.assign(vars.siteOf('second')!.customer!, { first_name: 'Bo', last_name: 'Chan' });
  await vars.storeProjectStructure();
  // On a slow network a sync goes on while he is typed.
  await sync('first');
  // Both syncs run while the shared site already says Bo. The customers checked at the end show
  // that Ann was not renamed in the cloud by them.
  await sync('second');
  settleTenant(vars, 'second');
  await vars.storeProjectStructure();
  // Only the duplicate has something new to send; the split must not mark the first project as
  // changed.
  expect(synced()).toEqual([true, false]);
  await sync('second');
  await vi.waitFor(() => expect(synced()).toEqual([true, true]));
  const own = async (kind: string) => (await held(kind)).filter((row) => row['company_id'] === 2);
  const customers = await own('customers');
  expect(customers.map((row) => row['s_first_name'])).toEqual(['Ann', 'Bo']);
  const sites = await own('sites');
  // Compared in order: the first site belongs to Ann's row and the second to Bo's. The loop below
  // checks the same way that each system and project hangs on its own site.
  expect(sites.map((row) => row['zv_customer_id'])).toEqual(customers.map(({ id }) => id));
  for (const kind of ['equipment', 'projects'])
    expect((await own(kind)).map((row) => row['zv_site_id'])).toEqual(sites.map(({ id }) => id));
});

it('a tenant whom the office has named anew while his form was open is no neighbour', async () => {
  const { vars, cloud, correct, held } = phone;
  await cloud.saveCustomerSiteEquipment(undefined, false, 'second');
  await vi.waitFor(() => expect(vars.isSynced('second')).toBe(true));
  const [customer] = (await held('customers')).filter(({ id }) => id === vars.siteOf('second')!.customer!.cloud_id);
  noteTenant(vars, 'second');
  // The name stands in a column and again inside the JSON text, so the correction changes both
  // alike.
  const corrected = { ...JSON.parse(customer.o_json), last_name: 'Lund' };
  await correct('customers', customer.id, { s_last_name: 'Lund', o_json: JSON.stringify(corrected) });
  await cloud.saveCustomerSiteEquipment(undefined, false, 'second');
  expect(vars.siteOf('second')?.customer?.last_name).toBe('Lund');
  // The name differs from the noted one, but through the sync and not through the form, so the
  // projects go on sharing the site and both show Lund.
  expect(settleTenant(vars, 'second', true)).toBe(false);
  expect(vars.siteOf('first')?.customer?.last_name).toBe('Lund');
});
