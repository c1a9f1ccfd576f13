/*
 * Two browser tests drive one project from its hub through its step pages and end the app midway
 * by reloading the page. Readings do not come from instruments: they are written straight into the
 * engine's data through `window.zelvora`. Results are checked on the screen and in the project
 * records. A reload clears the page's memory, so whatever a test finds after it must have come
 * from storage.
 */
import type { Page } from '@playwright/test';
import { expect, test, type App } from './app';
import type {} from '../src/main.local';

/** What the instruments on the circuit read: °F and psig. */
const read = (page: Page, temperature: number, pressure: number) =>
  page.evaluate(
    ([temperature_suction_line_condenser, pressure_evaporator]) =>
      void Object.assign(window.zelvora!.engine.data, { temperature_suction_line_condenser, pressure_evaporator }),
    [temperature, pressure],
  );

/** Gives the project's hub, and the page of its steps. */
async function beginRetrofit(app: App) {
  const { page } = app;
  await app.start();
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'Baseline, recovery, retrofit & charge' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  const hub = page.locator('page-special-tests');
  const step = page.locator('page-sarnell');
  // Locators look up their element anew at each use, so both stay usable across the reloads in the
  // tests.
  return { hub, step };
}

test('a retrofit is led from the recovery to the label, though the phone ends the app during the leak check', async ({
  app,
  page,
}) => {
  const { hub, step } = await beginRetrofit(app);
  const next = step.getByRole('button', { name: 'Next' });

  await hub.getByRole('button', { name: 'Recover' }).click();
  await step.getByLabel('Weight').first().fill('10');
  await step.getByLabel('Weight').last().fill('8.5');
  // The figure expected here equals 0.8 × 8.5, the weight entered last.
  await expect(step).toContainText('6.8');
  // The pointer is parked on "Next" and pressed by raw mouse events, so the later second press
  // lands on the same spot, whatever the page shows there by then. A click through the locator
  // would look for the button again.
  await next.hover();
  await page.mouse.down();
  await page.mouse.up();
  await expect(step).toContainText('Leak Check');
  // The second tap of a hasty double tap does not finish the next step unseen.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await read(page, 70, 150);
  // Being rendered is not enough: with a ratio of 1 the check fails if part of the button lies
  // outside the small screen.
  await expect(step.getByRole('button', { name: 'Start' })).toBeInViewport({ ratio: 1 });
  await step.getByRole('button', { name: 'Start' }).click();
  await expect(step).toContainText('150.0');

  // The leak check is still running here. Its starting values of 70 °F and 150 psig have to
  // outlive the page, or "Stop" would have nothing to compare with.
  await page.reload();
  await page.getByRole('tab', { name: 'Project' }).click();
  await expect(hub.getByRole('button', { name: 'Recover' }).getByRole('img', { name: 'Complete' })).toBeVisible();
  await hub.getByRole('button', { name: 'Quick Tests' }).click();
  await step.getByRole('button', { name: 'Leak Check' }).click();
  // A tight system, ten degrees warmer.
  await read(page, 80, 153.1);
  // At a fixed volume, absolute pressure follows absolute temperature: (150 + 14.7) × 539.67 /
  // 529.67 − 14.7 ≈ 153.1 psig. The rise of 3.1 is thus due to warmth alone, and PASS is expected.
  await step.getByRole('button', { name: 'Stop' }).click();
  await expect(step).toContainText('PASS');
  await next.click();

  await step.getByLabel('Ultimate Vacuum').fill('250');
  await next.click();
  await expect(page.locator('page-measuring')).toContainText('System Pulsaro™ (BETA)');
  // The nitrogen of the leak check is no reading of the refrigerant.
  expect(await page.evaluate(() => window.zelvora!.engine.data.pressure_evaporator ?? null)).toBeNull();
  // These readings come after the check for null, so the 118 found in the project below can only
  // stem from this step, not from the leak check's 150 or 153.1.
  await read(page, 55, 118);
  await page.evaluate(() => window.zelvora!.engine.finishChargeAirflow());
  await page.getByRole('button', { name: 'Dismiss' }).click();
  expect(await page.evaluate(() => window.zelvora!.vars.projectOf()?.sarnell)).toMatchObject({ low_pressure: 118 });
  await expect(step).toContainText('Label equipment where clearly visible');
  await step.getByRole('button', { name: 'Home' }).click();
  await expect(hub.getByRole('button', { name: 'Charge' }).getByRole('img', { name: 'Complete' })).toBeVisible();

  // Another project becomes active while a step of this one shows.
  await hub.getByRole('button', { name: 'Quick Tests' }).click();
  await step.getByRole('button', { name: 'Evacuate' }).click();
  await page.evaluate(() => window.zelvora!.vars.popSpecialTestsFunction(true));
  // A count of zero demands that the hub has left the document, not merely that a step page covers
  // it.
  await expect(hub).toHaveCount(0);
});

test("the vacuum gauge's results find their project, though it was left and the phone has ended the app", async ({
  app,
  page,
}) => {
  const { hub, step } = await beginRetrofit(app);
  await hub.getByRole('button', { name: 'Quick Tests' }).click();
  await step.getByRole('button', { name: 'Evacuate' }).click();
  await step.getByRole('button', { name: 'Open Zephlon App' }).click();
  // `page.evaluate` waits for the returned promise, so the records are written before the reload
  // can cut the saving short.
  await page.evaluate(() => window.zelvora!.vars.storeProjectStructure());

  await page.reload();
  await page.getByRole('tab', { name: 'Project' }).click();
  await hub.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Exit' }).click();
  await expect(hub).toHaveCount(0);
  // The value of `uv` is the one awaited at the end, still as the string '212'. The document is
  // only the opening characters of a PDF, in base64.
  const link = `zv://evacuate?et=0:31:10&uv=212&pdf=${btoa('%PDF-1.')}`;
  await page.evaluate((address) => window.zelvora!.open(address), link);
  const question = page.getByRole('alertdialog', { name: 'Whose Evacuation?' });
  await expect(question.getByRole('button', { name: 'Quick Tests' })).toBeVisible();
  await question.getByRole('button', { name: 'Sarnell Test' }).click();
  await expect(question).toHaveCount(0);
  // A record with a `sarnell` part is read there, another at its top level. Of the two projects
  // only one may get the vacuum, and the other must stay null. The values are polled, because the
  // question may close before the records change.
  const vacuums = () =>
    page.evaluate(() =>
      Object.values(window.zelvora!.vars.projects).map((one) => (one.sarnell ?? one).ultimate_vacuum ?? null),
    );
  await expect.poll(vacuums).toEqual([null, '212']);
});
