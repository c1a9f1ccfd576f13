/*
 * Checks what a technician finds on a phone that was used before him: empty gauges if it was
 * somebody else, and all his own readings if it was himself. Each test begins with Ann signed in
 * and her readings typed, and `LEFT` then brings the phone to one of four places. `type` and
 * `name` change the engine as a user would and store the result, so that a restart can find it.
 * `start` replaces `phone`, `engine` and `account`, so whatever was taken from them before belongs
 * to the old run.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { accountOn } from '../../../local/cloud/account.fixture';
import { cloudForTests, type CloudForTests } from '../../../local/cloud/cloud.fixture';
import { startCloud } from '../../../local/cloud/server.mjs';
import { RAVAzedavo } from '../engine/ravazedavo';
import { plainCollaborators } from '../engine/stand-ins';
import { keepCharge } from '../engine/state/charge-progress';
import { isNamed } from '../global-vars/names';
import { defaultEquipment } from '../global-vars/record-defaults';
import { STAGING } from '../global-vars/records';
import type { AuthProvider } from './auth';

const [ANN, COLLEAGUE, BOB] = ['title24@example.com', 'colleague@example.com', 'everything@example.com'];

let shared: Awaited<ReturnType<typeof startCloud>>;
let phone: CloudForTests;
let account: AuthProvider;
let engine: RAVAzedavo;
let texts: Map<string, string>;

/** Starts the app, perhaps anew. */
async function start(): Promise<void> {
  await phone?.vars.storeProjectStructure();
  // The old phone keeps the old map, so whatever it still writes doesn't reach the new one.
  texts = new Map(texts);
  const token = texts.get('auth_tokens');
  phone = await cloudForTests({ shared, texts });
  if (token) texts.set('auth_tokens', token);
  const { store, vars } = phone;
  vars.username = (await store.get<string>('username')) ?? undefined;
  // The active project and the default one are settled only when the stored records are there;
  // before that the quick tests could seem to be missing.
  await vars.recordKeeper.records.complete;
  vars.activeProject = (await store.get<string>('project_active')) || STAGING;
  if (!vars.projects[STAGING]) vars.setDefaultProject();
  // The phone and the tests have to share this one engine, or the account would clear the readings
  // of another.
  engine = phone.engine.now = new RAVAzedavo(plainCollaborators({ store, globalVars: vars }));
  account = accountOn(phone);
  engine.setActiveDisplay();
  // The cloud may answer earlier.
  const later = new Promise((resolve) => setTimeout(resolve, 100));
  // The promise is kept in `vars`, so that tests can wait until the typed readings are back before
  // they look at the gauges.
  vars.restored = later.then(() => engine.typedReadings.restoreAtStart());
}

/** `isHeard`: the app learns at once whose user this is. */
async function signIn(email: string, isHeard = true): Promise<void> {
  if (phone.vars.username) await account.logout();
  // Set up before the login, which itself asks whose user this is.
  if (!isHeard) await phone.next('/api/dt/users/whoami', { drop: true });
  expect(await account.login({ email, password: 'zelvora' })).toBe(true);
  if (isHeard) await account.loadProfile();
  else await vi.waitFor(() => expect(console.warn).toHaveBeenCalledWith('Profile:', expect.anything()));
}

/**
 * Each value is noted as typed, not only set, so that one equal to the value before still counts
 * as his. `keep` comes last and stores them together.
 */
function type(readings: Record<string, number>, family: 'data' | 'data_heating' = 'data'): void {
  for (const [key, value] of Object.entries(readings)) {
    Object.assign(engine[family], { [key]: value });
    engine.visit.noteTyped(family, key);
  }
  engine.typedReadings.keep();
}

/**
 * The name is changed between the two calls: the first is told before the customer changes, the
 * second when his name is complete.
 */
function name(customer: string): void {
  engine.visit.noteCustomer();
  phone.vars.siteOf(STAGING)!.customer!.name = customer;
  engine.visit.settleCustomer();
  engine.typedReadings.keep();
}

/**
 * Readings of both families in one object, and an empty one if the engine holds none, so that a
 * test can compare the whole gauges at once.
 */
const onGauges = () => {
  const { data, data_heating } = engine.heldReadings() ?? {};
  return { ...data, ...data_heating };
};

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  shared = await startCloud({ port: 0, reusesConnections: false });
  const record = { email: COLLEAGUE, password: 'zelvora', company_id: 2, permissions: [] };
  const body = JSON.stringify({ kind: 'users', record });
  await fetch(`${shared.address}/control/records`, { method: 'POST', body });
  texts = new Map();
  // Otherwise `start` would first store the records of the phone from the test before.
  phone = undefined!;
  await start();
  // Typing begins only after the restoring has ended, so that the two don't mix.
  await phone.vars.restored;
  await signIn(ANN);
  type({ pressure_evaporator: 118, pressure_condenser: 350, voltage_l1: 240 });
  type({ o2: 6.1, co: 12 }, 'data_heating');
  engine.diagnostics.multi_point_analysis_cleared = ['low_airflow'];
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

/** Where the phone was left, and what its user does there besides typing readings. */
const LEFT: Record<string, () => void> = {
  'the quick tests': () => name('Ann'),
  'a charge in the quick tests': () => {
    engine.charge_airflow_current_step = 2;
    keepCharge(engine);
  },
  'a project': () => beginProject(),
  'a demo in a project': () => {
    beginProject();
    // The demo is chosen before the page is entered, and lies over the project's own reading of
    // 351.
    phone.vars.toolboxData = 'overcharged-txv';
    engine.functionForDidEnter();
  },
};

/**
 * Its values differ from those of the quick tests, R22 instead of R410A and 351 instead of 350, so
 * that anything left over would show. The key `roof` stands for both the site and the system.
 */
function beginProject(): void {
  Object.assign(phone.vars.equipment, { roof: { ...defaultEquipment(), refrigerant: { name: 'R22' } } });
  Object.assign(phone.vars.projects, { job: { name: 'Bakery', siteKey: 'roof', equipmentKey: 'roof', tests: [] } });
  phone.vars.sites['roof'] = { customer: { name: 'Baker' } };
  engine.activateProject('job');
  type({ pressure_condenser: 351 });
  engine.keepFurnaceReadings('test_in', 'combustion_measurements');
  engine.charge_airflow_current_step = 2;
  keepCharge(engine);
}

describe.each(Object.keys(LEFT))('a phone that was left in %s', (place) => {
  beforeEach(() => LEFT[place]());

  it.each([
    [COLLEAGUE, 'at once'],
    [BOB, 'at once'],
    [COLLEAGUE, 'after a restart'],
  ])('lets %s begin in the quick tests, with nothing on the gauges, %s', async (user, when) => {
    // Taken before the sign-out, to show later that the project has kept them. In the quick tests
    // there is no `job`, and both are undefined.
    const { gas_furnace_system_test_in_data: furnace, guided_charge } = phone.vars.projects['job'] ?? {};
    await account.logout();
    // The restart falls between the two users, while nobody is signed in.
    if (when === 'after a restart') await start();
    await signIn(user);
    const { vars } = phone;
    expect([vars.activeProject, onGauges(), engine.refrigerant.name]).toEqual([STAGING, {}, 'R410A']);
    expect(engine.diagnostics.multi_point_analysis_cleared ?? []).toEqual([]);
    expect(engine.charge_airflow_current_step).toBe(0);
    expect(isNamed(vars.siteOf(STAGING))).toBe(false);
    const { job } = vars.projects;
    expect([job?.gas_furnace_system_test_in_data, job?.guided_charge]).toEqual([furnace, guided_charge]);
    // If the phone has no `job`, the expected value is undefined as well; otherwise the previous
    // user's R22 must be untouched though the engine has gone back to R410A.
    expect(vars.equipment['roof']?.refrigerant?.name).toBe(job && 'R22');
    // His test is his customer's, and the previous user's stay where they were.
    type({ pressure_condenser: 240 });
    name('Zoe');
    engine.startSnapshot();
    expect(vars.projects[STAGING].tests).toMatchObject([{ testInfo: { data: { pressure_condenser: 240 } } }]);
    const named = Object.values(vars.sites).flatMap(({ customer }) => customer?.name || []);
    // Ann's customer remains only if she had named one, and nobody remains after the unnamed
    // charge. Both places with a project fall back to 'Baker'. All of these sort before 'Zoe', as
    // the expected list needs.
    const left = { 'the quick tests': ['Ann'], 'a charge in the quick tests': [] }[place] ?? ['Baker'];
    expect(named.sort()).toEqual([...left, 'Zoe']);
  });

  it.each(['at once', 'after a restart'])('lets the same user go on, however he writes his name, %s', async (when) => {
    const before = [phone.vars.activeProject, onGauges()];
    await account.logout();
    if (when === 'after a restart') await start();
    // The name in capitals must count as the same user, not as a new one for whom the gauges are
    // cleared.
    await signIn(ANN.toUpperCase());
    await phone.vars.restored;
    expect([phone.vars.activeProject, onGauges()]).toEqual(before);
  });
});

it.each([
  ['a moment later', ''],
  ['a moment later', 'Ann'],
  ['after a restart', ''],
])(
  'a technician keeps his customer, and what he has typed before the cloud tells his company, %s, after "%s"',
  async (when, before) => {
    if (before) name(before);
    await signIn(BOB, false);
    // The same value as before: he has typed it all the same.
    type({ pressure_evaporator: 118, temperature_liquid_line: 95 });
    name('Bob');
    if (when === 'after a restart') await start();
    await account.loadProfile();
    await phone.vars.restored;
    // Only his two values are left. Ann's 350 and 240 and her furnace readings are gone, while 118
    // stays because he typed it again.
    expect(onGauges()).toEqual({ pressure_evaporator: 118, temperature_liquid_line: 95 });
    const named = Object.entries(phone.vars.sites).filter(([, { customer }]) => customer?.name === 'Bob');
    // His customer stands once, and still in the quick tests, so he wasn't put away with what
    // belonged to Ann.
    expect(named.map(([key]) => key)).toEqual([STAGING]);
  },
);

it('a technician keeps the system, the charge and the notes with which he works when the cloud tells his company', async () => {
  await signIn(BOB, false);
  phone.vars.equipmentOf()!.condenser_serial = 'B-2';
  engine.makeRefrigerantActive('R22');
  // The refrigerant is made active in the engine first, and this call brings it into the records
  // that are compared below.
  engine.setProjectFromActive();
  phone.vars.projectOf()!.notes = 'Side gate';
  engine.charge_airflow_current_step = 2;
  keepCharge(engine);
  engine.typedReadings.keep();
  await account.loadProfile();
  expect(phone.vars.equipmentOf()).toMatchObject({ condenser_serial: 'B-2', refrigerant: { name: 'R22' } });
  expect(phone.vars.projectOf()).toMatchObject({ notes: 'Side gate', guided_charge: { step: 2 } });
  expect(engine.charge_airflow_current_step).toBe(2);
});

it('lets the previous user go on if the phone is too full for another one', async () => {
  const { store, vars } = phone;
  const before = [vars.activeProject, onGauges()];
  await account.logout();
  // Storing fails only from here on, so the sign-out before it could still write.
  const full = vi.spyOn(store, 'set').mockRejectedValue(new Error('The phone is full'));
  expect(await account.login({ email: COLLEAGUE, password: 'zelvora' })).toBe(false);
  full.mockRestore();
  // No restart comes in between, so `vars` is still the same object and shows what Ann gets back.
  await signIn(ANN);
  expect([vars.activeProject, onGauges()]).toEqual(before);
});
