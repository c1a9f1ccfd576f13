/*
 * Takes a furnace through clocking, pressure capture, a saved test and two heating stages, and
 * ducts through a leakage test. Instruments are switched on in the simulation, saved through the
 * toolbox and then read by the screens, while other values are put straight into the engine or the
 * app's state. Results are checked on copies of the project or the heating data as well as on the
 * screen. Readings travel in their own time, so a test waits for a value before it captures it.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';
import type {} from '../src/main.local';

/** Saves an instrument of the simulation in the toolbox, and connects it. */
async function connect(page: Page, kit: string, kind: string, name: string): Promise<void> {
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  // The instrument must be on before the scan, or there would be nothing to find. The name goes in
  // as an argument because the function runs in the browser and can't see variables of the test.
  await page.evaluate((switched) => window.instruments?.power(switched), kit);
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.locator('page-new-device').getByRole('button', { name: kind }).click();
  await page.locator('page-bt-scan').getByRole('button', { name }).click();
  await expect(page.locator('page-bt-scan')).toHaveCount(0);
  await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();
  const tool = page.locator('zv-tool-row').filter({ hasText: name });
  await tool.getByText('Connect', { exact: true }).click();
  // Waiting for Disconnect keeps a caller from going on while the link is still being made.
  await expect(tool.getByRole('button', { name: 'Disconnect' })).toBeVisible();
}

/** Presses a key on the instrument itself. */
const press = (page: Page, instrument: string, key: string) =>
  page.evaluate(
    ([id, name]) => window.instruments?.world.instruments.find((one) => one.id === id)?.keys?.[name](),
    [instrument, key],
  );

/**
 * The spread makes a plain copy that can leave the browser; without a current project it is {},
 * not an error.
 */
const project = (page: Page) => page.evaluate(() => ({ ...window.zelvora?.vars.projectOf() }));

test.beforeEach(async ({ app }) => {
  await app.start();
});

test('a furnace is clocked at the meter and adjusted, and the step is done after a restart', async ({ page }) => {
  await connect(page, 'Caldrix analyzer', 'Caldrix Combustion Analyzer', 'Caldrix');
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'Gas Furnace Test' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await expect(page.locator('page-special-tests')).toBeVisible();

  await page.getByRole('tab', { name: 'Home' }).click();
  const screen = page.locator('page-measuring');
  await screen.getByRole('button', { name: 'Gas input' }).click();
  // Without a pressure there is nothing to capture yet.
  await screen.getByRole('button', { name: 'Capture Pressure' }).click();
  const readings = page.locator('page-furnace-readings');
  await readings.getByRole('button', { name: 'Activate' }).nth(1).click();
  await readings.getByRole('button', { name: 'Capture from Main Screen' }).click();
  await screen.getByRole('button', { name: 'Capture Pressure' }).click();

  await screen.getByRole('button', { name: 'Clock Meter' }).click();
  const meter = page.locator('page-clock-meter');
  await meter.getByRole('button', { name: /^Rated Input/ }).click();
  await page.getByRole('button', { name: '100,000 Btu/h' }).click();
  await expect(page.locator('ion-action-sheet')).toHaveCount(0);
  await meter.getByRole('button', { name: 'Start' }).click();
  // The clock is put 37 seconds ahead instead of waiting. The old now is kept first, since a
  // replacement that called Date.now would call itself without end.
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 37_000;
  });
  // Real time runs on too, so the pattern leaves room for the seconds above 37. Waiting for it
  // also makes sure that the jump was seen before Stop.
  await expect(meter.getByRole('timer')).toContainText(/^3\d/);
  await meter.getByRole('button', { name: 'Stop' }).click();
  await meter.getByRole('button', { name: 'Submit' }).last().click();
  await expect(meter).toHaveCount(0);

  await press(page, 'CALDRIX', 'Manifold 3.3 inH2O');
  const heating = () => page.evaluate(() => ({ ...window.zelvora!.engine.data_heating }));
  // Capturing before the new pressure has reached the engine would take the old one, and the ratio
  // below would not change.
  await expect.poll(async () => (await heating()).pressure_manifold).toBe(3.3);
  await screen.getByRole('button', { name: 'Capture Pressure' }).click();
  const { gas_input, gas_input_before } = await heating();
  // Flow through an orifice goes with the root of the pressure: from 3.5 down to 3.3 the input
  // must fall to √(3.3/3.5), about 0.971 of what it was.
  expect(Number(gas_input) / Number(gas_input_before)).toBeCloseTo(Math.sqrt(3.3 / 3.5), 6);

  await page.reload();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
  expect(await project(page)).toMatchObject({ test_in_gas_measurements_completed: true });
});

test('the dials of a furnace whose meter was clocked first show both steps, and come back from its saved test', async ({
  page,
}) => {
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'Gas Furnace Test' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.locator('page-special-tests').getByRole('button', { name: 'Measurements' }).click();
  // Stands in for a clocked meter, with no pressure captured. void keeps the assigned number from
  // being returned out of the browser.
  await page.evaluate(() => void (window.zelvora!.engine.data_heating.gas_input = 99_208));
  await page.getByRole('button', { name: 'View on ZV Home' }).click();
  const screen = page.locator('page-measuring');
  await screen.getByRole('button', { name: 'Gas input' }).click();
  const steps = screen.getByRole('button', { name: 'Capture Pressure' });
  await expect(steps).toHaveCount(2);
  // all() doesn't wait, so the count above has to settle first, or the loop could run over fewer
  // steps.
  for (const step of await steps.all()) await expect(step).toBeInViewport({ ratio: 1 });

  await screen.getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Save Snapshot' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'View' }).click();
  await expect(page.locator('page-voztest')).toBeVisible();
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.getByRole('button', { name: 'View on ZV Home' }).click();
  await expect(steps.first()).toBeVisible();
});

test('the pages of a furnace with two stages say which one is filled, and turn to the other', async ({ page }) => {
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'Gas Furnace Test' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.locator('page-special-tests').getByRole('button', { name: 'Measurements' }).click();
  // Set before the pressure page is opened, so that the page finds two stages when it is built.
  await page.evaluate(() => void (window.zelvora!.vars.equipmentOf()!.multi_stage_heat_system = true));
  const pressures = page.locator('page-furnace-readings');
  const typed = (name: string) => pressures.getByRole('spinbutton', { name, exact: true });
  // On some phones a tap leaves the focus in the entry.
  const turn = (from: string) => pressures.getByRole('button', { name: from }).dispatchEvent('click');

  await page.getByRole('button', { name: 'Pressure Measurements' }).click();
  await typed('Manifold Pressure').fill('3.5');
  await turn('2nd Stage');
  await expect(typed('Manifold Pressure')).toHaveValue('');
  await typed('Manifold Pressure').fill('1.7');
  await typed('CAZ Pressure').fill('-2');
  await turn('1st Stage');
  await expect(typed('Manifold Pressure')).toHaveValue('3.50');
  // -2 was typed in the second stage, so an empty entry here shows that the stages don't share
  // their values.
  await expect(typed('CAZ Pressure')).toHaveValue('');
  await typed('CAZ Pressure').fill('-3');
  await pressures.getByRole('button', { name: 'Submit' }).last().click();
  await expect(pressures).toHaveCount(0);
  // The first stage keeps the plain keys and the second the ones with _low_fire. The -3 was typed
  // just before Submit without turning the page, so submitting must take the open stage along.
  expect(await project(page)).toMatchObject({
    gas_furnace_system_test_in_data: {
      pressure_manifold: 3.5,
      pressure_manifold_low_fire: 1.7,
      pressure_caz: -3,
      pressure_caz_low_fire: -2,
    },
  });
});

test('ducts that leak are sealed and measured again, also after the manometer was lost', async ({ page }) => {
  await connect(page, 'DG-1000 manometer', 'TEC', 'DG-1000');
  // 3 tons lead to the target of 180 checked at the end. Against it the measured 412 fails, and
  // the typed 118 passes.
  await page.evaluate(() => {
    const { vars, engine } = window.zelvora!;
    vars.mode = 'title24';
    engine.tonnage_nominal = 3;
  });
  await page.getByRole('tab', { name: 'Home' }).click();
  // The footer is pulled up by 100 pixels, from 40 below its top edge to 60 above it, before the
  // duct test is chosen.
  const footer = (await page.locator('zv-screen-footer').boundingBox())!;
  await page.mouse.move(footer.x + 10, footer.y + 40);
  await page.mouse.down();
  await page.mouse.move(footer.x + 10, footer.y - 60);
  await page.mouse.up();
  await page.getByRole('button', { name: 'Duct Test' }).click();

  const form = page.locator('page-duct-test');
  await form.getByRole('radio', { name: 'Cooling' }).click();
  await expect(form).toContainText('412.0');
  await form.getByRole('button', { name: 'Capture Duct Leakage' }).click();
  await expect(form).toContainText('Non-Compliant');

  // The captured 412 must outlast the instrument; it is cleared by the reset, and then the new
  // value is typed.
  await page.evaluate(() => window.instruments?.power('DG-1000 manometer', false));
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(form).toContainText('412.0');
  await form.getByRole('button', { name: 'Reset Duct Leakage' }).click();
  await form.getByRole('spinbutton', { name: 'Tested CFM' }).fill('118');
  await expect(form.getByText('Pass', { exact: true })).toBeVisible();
  await form.getByRole('button', { name: 'Save Data' }).click();
  await expect(form).toHaveCount(0);
  expect(await project(page)).toMatchObject({
    title24_duct_test: { tested_cfm: 118, target_airflow: 180, pass_non_compliant: 'Pass' },
  });
});
