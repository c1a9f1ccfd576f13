import { expect, test } from './app';
import type {} from '../src/main.local';

test('a demo set shows its readings on the gauges, and a tap on a gauge opens its card', async ({ app, page }) => {
  await app.open();
  await app.closeWelcome();
  await app.signIn();
  await page.evaluate(() => {
    if (!window.zelvora) throw new Error('The local build offers its state.');
    window.zelvora.vars.toolboxData = 'default';
    window.zelvora.engine.functionForDidEnter();
  });
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  const screen = page.locator('page-measuring');
  await expect(screen.locator('zv-top-dial.left')).toContainText('118.0');
  await expect(screen.locator('zv-top-dial.right')).toContainText('350.0');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await screen.locator('#bottomGrid button').first().click();
  await expect(page.locator('ion-modal')).toBeVisible();
});
