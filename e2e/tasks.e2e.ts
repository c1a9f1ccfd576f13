/*
 * Takes one program through a test before the work, a corrective action and a test after it.
 * Readings are written straight into the engine, and the liquid line temperature serves as a
 * marker that tells the saves apart: 98, then 99 for the first test, 101 for the second. Saving
 * the first test again must replace its snapshot, so the project ends with [99, 101], after a
 * reload as well.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';

/**
 * Covers just what the callbacks in the page touch. The window is cast to it, so the compiler does
 * not notice when the app's own shape changes.
 */
interface Zelvora {
  vars: { projectOf(): { tests: { testInfo: { data: { temperature_liquid_line: number } } }[] } };
  engine: { data: object; runCalculations(): void };
}

/** A system that runs well; its powers were metered as such. */
const READINGS = {
  temperature_entering_dry_bulb: 75,
  relative_humidity_entering: 50,
  temperature_leaving_dry_bulb: 56,
  relative_humidity_leaving: 88,
  temperature_outdoor_dry_bulb: 88,
  temperature_suction_line_condenser: 54,
  temperature_liquid_line: 98,
  pressure_evaporator: 125,
  pressure_condenser: 350,
  power_ahu: 400,
  power_condenser: 2400,
};

/**
 * The later key wins in the spread, so the given liquid line replaces the 98 of READINGS while the
 * other readings stay the same.
 */
const measure = (page: Page, liquidLine: number) =>
  page.evaluate(
    (readings) => {
      const { engine } = (window as unknown as { zelvora: Zelvora }).zelvora;
      // Both capture types are set before the calculations run, as the readings bring powers and
      // no volts or amps.
      Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
      Object.assign(engine.data, readings);
      engine.runCalculations();
    },
    { ...READINGS, temperature_liquid_line: liquidLine },
  );

/**
 * Gives the values in the order of the project's tests, so a comparison checks their number and
 * their places at once.
 */
const savedLiquidLines = (page: Page) =>
  page.evaluate(() => {
    const { tests } = (window as unknown as { zelvora: Zelvora }).zelvora.vars.projectOf();
    return tests.map(({ testInfo }) => testInfo.data.temperature_liquid_line);
  });

test('a program is tested before and after the work, and each test keeps its place', async ({ app, page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const question = page.getByRole('alertdialog');
  // An answer is needed when the test has been saved before, since a question then comes ahead of
  // the message. Both are alert dialogs, so the same locator finds them in turn. The last one must
  // be gone before the next button is pressed.
  const save = async (answer?: string) => {
    await button('Save Data').click();
    if (answer) await question.getByRole('button', { name: answer }).click();
    await expect(question).toContainText('Measurements Saved');
    await question.getByRole('button', { name: 'Dismiss' }).click();
    await expect(question).toHaveCount(0);
  };

  await app.start('everything@example.com');
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'PG&E' }).first().click();
  await button('Start Blank').click();

  await button(/Missing Pre-Check Tasks/).click();
  await button(/Missing A\/C System Test In/).click();
  await measure(page, 98);
  await expect(button(/Complete Performance Calculations/)).toBeVisible();
  await save();
  await button(/Complete A\/C System Test In/).click();
  await measure(page, 99);
  // The second save of the same test: 99 takes the place of 98 and adds no entry.
  await save('Take Snapshot');
  await page.locator('page-tasks').getByRole('button', { name: 'Back' }).click();

  await button(/Missing Tasks/).click();
  await button(/Missing Corrective Actions/).click();
  await page.getByText('Adjusted Charge').click();
  await page.getByLabel('Lbs').fill('1.50');
  await page.locator('page-corrective-action').getByRole('button', { name: 'Submit' }).last().click();
  await expect(button(/Complete Corrective Actions/)).toBeVisible();
  await button(/Missing A\/C System Test Out/).click();
  await measure(page, 101);
  await save();
  await expect(button(/Complete A\/C System Test Out/)).toBeVisible();
  expect(await savedLiquidLines(page)).toEqual([99, 101]);

  // The page loses its memory here, so the tasks, the 1.50 lbs and both tests have to come from
  // what was stored.
  await page.reload();
  await page.getByRole('tab', { name: 'Project' }).click();
  await button(/Missing Tasks/).click();
  await button(/Complete Corrective Actions/).click();
  await expect(page.getByLabel('Lbs')).toHaveValue('1.50');
  expect(await savedLiquidLines(page)).toEqual([99, 101]);
});
