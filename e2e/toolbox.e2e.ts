/*
 * Takes simulated Bluetooth instruments through the toolbox: they are added, activated or
 * connected, read, lost and connected again. Each test powers an instrument in the simulation
 * before the app looks for it, then follows it by its row among the tools. The first test also
 * follows a reading from the probe through the engine to the measuring screen.
 */
import { expect, test } from './app';
import type {} from '../src/main.local';

test('a probe kit is found, saved and activated, feeds the gauges, and is still there after a restart', async ({
  app,
  page,
}) => {
  await app.start();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await expect(page.getByText('No Bluetooth Devices Saved')).toBeVisible();
  await page.evaluate(() => window.instruments?.power('Fieldpiece probes'));

  await app.saveFieldpiece();

  const tool = page.locator('zv-tool-row');
  await expect(tool).toHaveCount(1);
  await tool.getByText('Activate', { exact: true }).click();
  await tool.getByRole('button', { name: 'Probe Manager' }).click();
  // The kit has several probes under one tool, so the row is picked by its serial number.
  const suction = page.locator('zv-probe-row').filter({ hasText: 'S/N: 10000002' });
  await suction.getByText('Line Temperature').click();
  // The mapping decides which reading the probe feeds; the engine's suction line temperature below
  // depends on it.
  await page.getByRole('button', { name: 'Map to Suction Line' }).click();
  await expect(suction).toContainText('Suction Line');
  await expect(suction).toContainText('50.1');
  // The offset is added to what the probe sends: 50.1 + 0.1 = 50.2. The corrected number is the
  // one that must reach the engine and the gauges.
  await suction.getByRole('button', { name: 'Offset +0.1' }).click();
  await expect(suction).toContainText('50.2');

  // A reading that is not there yet becomes NaN, which is close to no number, so the poll goes on
  // until the probe's value arrives.
  const measured = () =>
    page.evaluate(() => Number(window.zelvora?.engine.data.temperature_suction_line_condenser ?? NaN));
  await expect.poll(measured).toBeCloseTo(50.2);
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await expect(page.locator('page-measuring').getByText('50.2').first()).toBeVisible();

  // The kit is stored but its activation is not carried over: the row comes back and offers
  // Activate again.
  await page.reload();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await expect(tool).toContainText('Fieldpiece Products');
  await expect(tool.getByText('Activate', { exact: true })).toBeVisible();
});

test('a clamp meter connects, streams, is lost and connects again, with its safety precautions at hand', async ({
  app,
  page,
}) => {
  await app.start();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  await page.evaluate(() => window.instruments?.power('iDVM550 clamp meter'));
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  // The shop below the tools sells one of the same name.
  await page.locator('page-new-device').getByRole('button', { name: 'Dezorad iDVM550' }).click();
  // This saves the meter without connecting it, so the precautions can be read and accepted before
  // the first connection below.
  await page.locator('page-bt-scan').getByRole('button', { name: 'Save' }).click();
  await expect(page.locator('page-bt-scan')).toHaveCount(0);
  await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();

  const tool = page.locator('zv-tool-row');
  await tool.getByRole('button', { name: 'Safety' }).click();
  const disclaimer = page.locator('page-dezorad-disclaimer');
  await disclaimer.getByRole('button', { name: 'Accept' }).click();
  await expect(disclaimer).toHaveCount(0);
  // The page closing is not enough; the acceptance must also be recorded.
  expect(await page.evaluate(() => window.zelvora?.vars.dezoradDisclaimerAccepted)).toBe(true);

  await tool.getByText('Connect', { exact: true }).click();
  await expect(tool).toContainText(/239\.8\s*V AC/);
  // Breaks the link but leaves the meter powered, which is why the second Connect can succeed.
  await page.evaluate(() => window.instruments?.world.dropLink('IDVM550'));
  await page.getByText('Your device has been disconnected').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await tool.getByText('Connect', { exact: true }).click();
  await expect(tool).toContainText(/239\.8\s*V AC/);
});

test('a clamp meter, an analyzer and a manifold hub connect from the toolbox', async ({ app, page }) => {
  await app.start();
  await page.getByRole('tab', { name: 'Toolbox' }).click();
  const tool = (name: string) => page.locator('zv-tool-row').filter({ hasText: name });
  // Each entry holds the name the simulation powers, the button on the page for new devices, and
  // the text that both the scan and the tool's row show.
  for (const [kit, kind, name] of [
    ['iDVM550 clamp meter', 'Dezorad iDVM550', 'iDVM550'],
    ['Caldrix analyzer', 'Caldrix Combustion Analyzer', 'Caldrix'],
    ['Velnor manifold', 'Velnor / Tarnic', 'Vn410M'],
  ]) {
    await page.evaluate((switched) => window.instruments?.power(switched), kit);
    await page.getByRole('button', { name: 'Add', exact: true }).click();
    await page.locator('page-new-device').getByRole('button', { name: kind }).click();
    const scan = page.locator('page-bt-scan');
    await scan.getByRole('button', { name }).click();
    await expect(tool(name)).toHaveCount(1);
    // Two hubs are paired with the phone: the page stays for the other one.
    if (name === 'Vn410M') await scan.getByRole('button', { name: 'Back' }).click();
    await expect(scan).toHaveCount(0);
    await page.locator('page-new-device').getByRole('button', { name: 'Back' }).click();
    await tool(name).getByText('Connect', { exact: true }).click();
    // A loading overlay would cover the Add button that the next round presses.
    await expect(page.locator('ion-loading')).toHaveCount(0);
  }
  // The first hub is greeted by a show of 14 s.
  await page.getByRole('button', { name: 'Start Using!' }).click();
  // Connecting one instrument must not cost another its link, so all three are counted together.
  await expect(page.locator('zv-tool-row').getByRole('button', { name: 'Disconnect' })).toHaveCount(3);
  await expect(tool('iDVM550')).toContainText('239.8');
  await expect(tool('Vn410M')).toContainText('Velnor Model 410M');

  // Here the meter itself goes off, not just its link, and the other two stay on.
  await page.evaluate(() => window.instruments?.power('iDVM550 clamp meter', false));
  await expect(page.getByText('Your device has been disconnected')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  // This comparison heeds upper and lower case, so a row that still says "Disconnect" does not
  // pass.
  await expect(tool('iDVM550')).toContainText('Connect');
});
