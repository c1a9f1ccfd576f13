/*
 * These tests follow projects through starting, leaving, restarting, submitting, duplicating and
 * resuming from a job. They begin with the app open and its welcome closed, and work mainly
 * through the hub. Where filling in the forms is not the point, complete records are written
 * straight into `window.zelvora.vars`, and the tests check what the app makes of them. Server
 * answers are delayed and submissions read back through the test cloud.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';

const hub = (page: Page) => page.locator('page-special-tests');

/**
 * Returns only once the hub shows, so a caller can rely on the new project being active.
 */
async function start(page: Page, row: string): Promise<void> {
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: row }).first().click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await expect(hub(page)).toBeVisible();
}

/**
 * The part of the app's state that the casts below rely on. Without a key, `siteOf` is used for
 * the active project.
 */
interface Vars {
  activeProject: string;
  projectOf(): object;
  siteOf(key?: string): { customer?: { first_name?: string } };
  equipmentOf(): object;
  storeProjectStructure(): Promise<boolean>;
}

const activeProject = (page: Page) =>
  page.evaluate(() => (window as unknown as { zelvora: { vars: Vars } }).zelvora.vars.activeProject);

/** A test that the program takes: every reading above 0. */
const READINGS = Object.fromEntries(
  [
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_outdoor_dry_bulb',
    'temperature_entering_dry_bulb',
    'relative_humidity_entering',
    'temperature_leaving_dry_bulb',
    'relative_humidity_leaving',
    'power_ahu',
    'power_condenser',
    'capacity_total',
    'efficiency',
  ].map((key) => [key, 50]),
);
/**
 * The reading and the target for capacity are both 50, so the target is met exactly.
 */
const TEST = { type: 'A/C System Snapshot', testInfo: { data: READINGS, targets: { capacity_total: 50 } } };

/**
 * marks('a', 'b') gives { a: true, b: true }.
 */
const marks = (...names: string[]) => Object.fromEntries(names.map((name) => [name, true]));

/** What the forms and the measurements leave in the records of such a project. */
const FILLED_IN = {
  project: {
    ...marks('project_submitted', 'customer_information_submitted', 'building_information_submitted'),
    ...marks('utility_information_submitted', 'system_information_submitted', 'system_profile_submitted'),
    ...marks('electrical_information_submitted', 'corrective_actions_submitted', 'review_submitted'),
    ...marks('test_in_snapshot_taken', 'test_out_snapshot_taken'),
    ...marks('ac_system_test_in_completed', 'ac_system_test_out_completed'),
    program_type: 'AC',
    signature: 'data:image/png;base64,AA==',
    tests: [TEST, TEST],
  },
  site: {
    building_type: 'Condo',
    customer: { first_name: 'Ann', last_name: 'Whitaker', phone: '5550100', account_number: '000000012345' },
    location: { address: '1 Elm', city: 'Jackson', zip: '02139' },
  },
  equipment: {
    condenser_make: 'ACME',
    condenser_model: 'A1',
    condenser_serial: 'S1',
    photo_invoice: 'invoice.jpg',
    photos_sent: { 'invoice.jpg': { id: 1 } },
    tonnage_nominal: '3',
    phase: 'Single',
    voltage_nominal: '240',
  },
};

test.beforeEach(async ({ app }) => {
  await app.open();
  await app.closeWelcome();
});

test('a project goes on where it was after a restart, and ends only when the technician says so', async ({
  app,
  page,
}) => {
  await app.signIn();
  await start(page, 'Retrofit');
  const name = hub(page).getByRole('textbox', { name: 'Project Name' });
  await name.fill('Harbor Bakery');
  await name.blur();
  const key = await activeProject(page);

  await hub(page).getByRole('button', { name: 'Back' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await page.reload();
  await page.getByRole('tab', { name: 'Project' }).click();
  await expect(name).toHaveValue('Harbor Bakery');
  // The same key shows that the old project was reopened, not that a new one carries its name.
  expect(await activeProject(page)).toBe(key);

  await hub(page).getByRole('button', { name: 'Back' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Exit' }).click();
  await expect(hub(page)).toHaveCount(0);
  await expect(page.getByText('Create New Project')).toBeVisible();
  // 'staging' is the key awaited once no project is open. It is polled, since the screen may
  // change before the state does.
  await expect.poll(() => activeProject(page)).toBe('staging');
});

test('a finished program project reaches its office, with what was entered', async ({ app, page, cloud }) => {
  await app.signIn('everything@example.com');
  await start(page, 'Dozevuz Arezozizave');
  await page.evaluate(async (filled) => {
    const { vars } = (window as unknown as { zelvora: { vars: Vars } }).zelvora;
    // The app's own record objects are changed in place. Storing them and reloading then makes the
    // hub build itself from the saved records, as it would after real entries.
    Object.assign(vars.projectOf(), filled.project);
    Object.assign(vars.siteOf(), filled.site);
    Object.assign(vars.equipmentOf(), filled.equipment);
    await vars.storeProjectStructure();
  }, FILLED_IN);
  await page.reload();
  await page.getByRole('tab', { name: 'Project' }).click();
  // Without the exact match, a button whose name merely contains "Complete" would fit too.
  await hub(page).getByRole('button', { name: 'Complete', exact: true }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Project Submitted!');
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await expect(hub(page).getByRole('button', { name: 'Already Submitted' })).toBeDisabled();
  await expect(hub(page).getByRole('button', { name: 'Duplicate Project' })).toBeVisible();

  // The reply is searched as one text, so the check does not depend on where in the submission the
  // values stand.
  const reply = await fetch(`${cloud.address}/control/records?kind=submissions`);
  const submitted = JSON.stringify(await reply.json());
  // Both values begin with zeros, which are lost if they are turned into numbers on the way: 02139
  // would arrive as 2139.
  expect(submitted).toContain('000000012345');
  expect(submitted).toContain('02139');

  // A project for the flat next door, with another tenant.
  const first = await activeProject(page);
  await hub(page).getByRole('button', { name: 'Duplicate Project' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Neighbor' }).click();
  // Until the copy is active, the hub still belongs to the submitted project, and the new name
  // would be entered there.
  await expect.poll(() => activeProject(page)).not.toBe(first);
  await hub(page).getByRole('button', { name: 'Job Site' }).click();
  await page.getByRole('button', { name: 'Customer Information' }).click();
  const form = page.locator('page-site-customer');
  await form.getByLabel('First Name').first().fill('Bo');
  await form.getByRole('button', { name: 'Back' }).click();
  await expect(form).toHaveCount(0);
  // Reads the first project's site by key and then the active one. If the copy shared its customer
  // with the original, the result would be 'Bo' twice.
  const tenants = () =>
    page.evaluate((key) => {
      const { vars } = (window as unknown as { zelvora: { vars: Vars } }).zelvora;
      return [vars.siteOf(key), vars.siteOf()].map((site) => site.customer?.first_name);
    }, first);
  await expect.poll(tenants).toEqual(['Ann', 'Bo']);
});

test('a review is not marked as submitted by a signature alone: its mark and "Complete" come together', async ({
  app,
  page,
}) => {
  await app.signIn('everything@example.com');
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'Vuvaziz Azuvozuv' }).first().click();
  await page.getByRole('button', { name: 'Home Energy Solutions' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await expect(hub(page)).toBeVisible();
  await page.evaluate((filled) => {
    const { vars } = (window as unknown as { zelvora: { vars: Vars } }).zelvora;
    // Later sources win, so the review's mark and the signature are cleared again while the other
    // entries stay filled in. The review is then the step left to do.
    Object.assign(vars.projectOf(), filled.project, { review_submitted: false, signature: '' });
    Object.assign(vars.siteOf(), filled.site);
    Object.assign(vars.equipmentOf(), filled.equipment);
  }, FILLED_IN);

  const review = hub(page).getByRole('button', { name: 'Review Review test results' });
  await review.click();
  await page.getByRole('button', { name: 'Capture Signature' }).click();
  // The box is null for a canvas that is not visible. The stroke is drawn in page coordinates, and
  // its five steps send moves in between, as a finger would, not one jump.
  const pad = (await page.locator('page-signature canvas').boundingBox())!;
  await page.mouse.move(pad.x + 20, pad.y + 20);
  await page.mouse.down();
  await page.mouse.move(pad.x + 120, pad.y + 60, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('button', { name: 'Capture', exact: true }).click();
  await page.getByText('I agree to the terms').click();
  // Left by "Back", without submitting: the signature is given and the terms are accepted, yet the
  // row must still say "Missing".
  await page.locator('page-customer-review').getByRole('button', { name: 'Back' }).click();
  await expect(review).toContainText('Review');
  await expect(review.getByLabel('Missing')).toBeVisible();
});

// Each row names a program, the choice within it, and the exact list of what its review lacks.
for (const [program, choice, lacks] of [
  ['Vuvaziz Azuvozuv', 'Home Energy Solutions', ['Invoice']],
  ['Evergy', 'Whole House', ['Invoice', 'Customer Review']],
] as const)
  test(`${choice}: a review that was submitted too early says what it lacks`, async ({ app, page }) => {
    await app.signIn('everything@example.com');
    await page.getByRole('tab', { name: 'Project' }).click();
    await page.locator('page-test-modes').getByRole('button', { name: program }).first().click();
    await page.getByRole('button', { name: choice }).click();
    await page.getByRole('button', { name: 'Start Blank' }).click();
    const review = hub(page).getByRole('button', { name: /Missing (Review|Invoice)/ });
    await review.click();
    // The terms are ticked only for the first program; the Evergy run goes straight to "Submit".
    if (program !== 'Evergy') await page.getByText('I agree to the terms').click();
    await page.getByRole('button', { name: 'Submit' }).last().click();
    await review.click();
    // Given a list, `toHaveText` demands as many elements as entries, in the same order, so an
    // extra missing item fails as well.
    await expect(page.locator('.zv-missing')).toHaveText(lacks);
  });

test('what can be started stays under the finger while slow answers come in', async ({ app, page }) => {
  // The delays are ordered before signing in, so that the requests it sets off already meet them.
  for (const path of ['/api/dt/users/whoami', '/api/dt/permissions', '/api/dt/third_party/projects'])
    await app.control('next', { path, wait: 600 });
  await app.signIn('everything@example.com');
  await page.getByRole('tab', { name: 'Project' }).click();
  const row = page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).first();
  const place = async () => (await row.boundingBox())?.y;
  await row.waitFor();
  const first = await place();
  // The job comes with a delayed answer. Once it shows, a shift caused by its arrival has
  // happened, and the second measurement would reveal it.
  await expect(page.getByRole('button', { name: 'No cooling upstairs' })).toBeVisible();
  expect(await place()).toBe(first);
});

test('a job goes on with its tests and with the system that was chosen, also on a phone that does not know it', async ({
  app,
  page,
}) => {
  await app.signIn('everything@example.com');
  const startJob = async () => {
    await page.getByRole('tab', { name: 'Project' }).click();
    await page.getByRole('button', { name: 'No cooling upstairs' }).click();
    await page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).first().click();
  };
  const leave = async () => {
    await hub(page).getByRole('button', { name: 'Exit', exact: true }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Exit', exact: true }).click();
    await expect(hub(page)).toHaveCount(0);
  };
  // The order matters to the checks below: the project's key comes first and is split off,
  // followed by the number of tests, the system's cloud id and its serial number.
  const state = () =>
    page.evaluate(() => {
      const { vars } = window.zelvora!;
      const { cloud_id, condenser_serial } = vars.equipmentOf() ?? {};
      return [vars.activeProject, vars.projectOf()?.tests?.length, cloud_id, condenser_serial];
    });

  await startJob();
  await page.getByRole('button', { name: 'Create New System' }).click();
  await expect(hub(page)).toBeVisible();
  // These changes are made only in the page's memory; "Save to the cloud" is what has to carry
  // them on.
  await page.evaluate(() => {
    const { vars } = window.zelvora!;
    Object.assign(vars.equipmentOf()!, { name: 'Attic unit', condenser_serial: 'S1' });
    vars.projectOf()!.tests!.push({ test_id: 'first' });
  });
  await hub(page).getByRole('button', { name: 'Save to the cloud' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Dismiss' }).click();
  const [first, ...rest] = await state();
  await leave();

  await startJob();
  await expect(hub(page)).toBeVisible();
  // On the same phone the key must match too: the job reopens its own project and does not begin
  // another.
  expect(await state()).toEqual([first, ...rest]);
  await leave();

  await page.evaluate((key) => {
    const { vars } = window.zelvora!;
    // Removing the local record makes this phone one that does not know the project, while the
    // copy in the cloud stays.
    delete vars.projects[String(key)];
    void vars.storeProjectStructure();
  }, first);
  await startJob();
  await page.getByRole('button', { name: 'Attic unit' }).click();
  await page.getByRole('button', { name: 'Start Project' }).click();
  await expect(hub(page)).toBeVisible();
  // The key is left out, because the project is set up anew here. The 1 is written out, so that a
  // lost test list cannot pass by being equally absent on both sides; the cloud id and serial
  // number must equal those saved before.
  expect((await state()).slice(1)).toEqual([1, ...rest.slice(1)]);
});
