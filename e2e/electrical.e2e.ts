/*
 * Drives the electrical form with a simulated clamp meter and then with typed values, and checks
 * the two powers in the engine. Readings are played to the meter one at a time, and the form moves
 * from voltage to current as they come, so their order is part of the test. The form is opened
 * twice, and the second round relies on what the first one captured.
 */
import { expect, test } from './app';
import type {} from '../src/main.local';

test('a clamp meter measures the unit hands-free, the fan is typed, and both powers follow', async ({ app, page }) => {
  await app.start();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await page.evaluate(() => window.instruments?.power('iDVM510 clamp meter'));
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.locator('page-new-device').getByRole('button', { name: 'Dezorad iDVM510' }).click();
  await page.locator('page-bt-scan').getByRole('button', { name: 'Save' }).click();
  await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();
  await page.locator('zv-tool-row').getByRole('button', { name: 'Safety' }).click();
  await page.locator('page-dezorad-disclaimer').getByRole('button', { name: 'Accept' }).click();
  await page.locator('zv-tool-row').getByText('Connect', { exact: true }).click();
  await expect(page.locator('zv-tool-row')).toContainText('239.8');

  const form = page.locator('page-electrical-measurements');
  const open = async () => {
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('button', { name: 'Performance' }).first().click();
    await page.getByRole('button', { name: 'Electrical', exact: true }).click();
  };
  const shows = (reading: string) =>
    page.evaluate((shown) => window.instruments?.world.play('IDVM510', [[shown, 0]]), reading);
  await shows('0.0 V');
  await open();
  await form.getByRole('button', { name: 'Configuration' }).click();
  for (const [row, choice] of [
    ['Condensing Unit Phase', 'Single'],
    ['Condensing Unit Nom. Voltage', '230/240'],
    ['Evaporator Fan Phase', 'Single'],
    ['Evaporator Fan Nom. Voltage', '115/120'],
  ]) {
    await form.getByRole('button', { name: row }).click();
    await page.getByRole('button', { name: choice, exact: true }).click();
    // Single is chosen twice, so a sheet still closing could offer a second button of that name to
    // the next round.
    await expect(page.locator('ion-action-sheet')).toHaveCount(0);
  }
  await shows('239.8 V');
  await page.getByRole('button', { name: 'Ok' }).click();
  // The drop to zero in millivolts comes before the current, and the row must show 0 before 85.2
  // mV is played; otherwise the two readings could run together.
  await shows('0.0 mV');
  const unit = form.locator('zv-electrical-section').filter({ hasText: 'Condensing Unit' });
  await expect(unit.getByRole('button', { name: 'Amperage L1 or L2' }).locator('.zv-row-value')).toHaveText('0');
  await shows('85.2 mV');
  await expect(form.getByRole('button', { name: 'Voltage L1-N' })).toContainText('Waiting for zero....');
  await form.getByRole('button', { name: 'Submit' }).first().click();
  await expect(form).toHaveCount(0);

  // Without the meter the rows are typed; what was captured stays.
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await page.locator('zv-tool-row').getByRole('button', { name: 'Disconnect' }).click();
  await open();
  await expect(unit).toContainText('239.8');
  const fan = form.locator('zv-electrical-section').filter({ hasText: 'Evaporator Fan' }).getByRole('spinbutton');
  // entries() pairs each value with its index: 119.7 goes to the first entry, 4.1 to the second
  // and 0.65 to the third.
  for (const [entry, reading] of ['119.7', '4.1', '0.65'].entries()) await fan.nth(entry).fill(reading);
  await form.getByRole('button', { name: 'Submit' }).first().click();
  await expect(form).toHaveCount(0);
  const powers = () =>
    page.evaluate(() => [window.zelvora?.engine.data.power_condenser, window.zelvora?.engine.data.power_ahu]);
  // The 85.2 mV count as 8.5 A here. The unit gives 239.8 × 8.5 × 0.95 = 1936.385, rounded to
  // 1936, and the fan 119.7 × 4.1 × 0.65 = 319.0005, rounded to 319.
  await expect.poll(powers).toEqual([Math.round(239.8 * 8.5 * 0.95), Math.round(119.7 * 4.1 * 0.65)]);
});
