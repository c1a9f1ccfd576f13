/*
 * Checks how a system's data gets from forms or the map into the app's state, and how its pages
 * lie between the bars of a phone. Each test begins after a full sign-in, and the system is read
 * through the state that the app puts on window. One test writes to that state directly instead of
 * filling in forms.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';

/**
 * Covers just what these tests touch. The records hold plain objects, so older layouts can be
 * written without a type error.
 */
interface Vars {
  activeEquipment: string;
  projects: Record<string, object>;
  sites: Record<string, object>;
  equipment: Record<string, object>;
  equipmentOf(): object | undefined;
}
type Developer = Window & { zelvora: { vars: Vars } };

/** What is measured now, as it is stored. */
const system = (page: Page) =>
  page.evaluate(() => ({ ...(window as unknown as Developer).zelvora.vars.equipmentOf() }));

test.beforeEach(async ({ app }) => {
  await app.start();
});

test('a system’s belts, returns and filters are written down from the project, and outlast a restart', async ({
  page,
}) => {
  await page.getByRole('tab', { name: 'Project' }).click();
  const tests = page.locator('page-test-modes');
  await tests.getByRole('button', { name: /^A\/C System Test/ }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.locator('page-special-tests').getByRole('button', { name: 'Equipment Information' }).click();
  await page.locator('page-equipment').getByRole('button', { name: 'Installation Information' }).click();
  await page.getByRole('button', { name: 'Calculate Belt Size' }).click();
  const calculator = page.locator('page-belt-size');
  for (const [label, inches] of [
    ['Shaft Distance Center to Center', '12'],
    ['Small Pulley Diameter', '3'],
    ['Large Pulley Diameter', '8'],
  ])
    await calculator.getByLabel(label).fill(inches);
  await calculator.getByRole('button', { name: 'Submit' }).last().click();
  const form = page.locator('page-equipment-install');
  // 12, 3 and 8 inches must come out as 43, and submitting the calculator must carry that number
  // into the install form.
  await expect(form.getByLabel('Belt Size')).toHaveValue('43');
  await form.getByRole('button', { name: 'Add Return' }).click();
  await form.getByRole('button', { name: 'Submit' }).last().click();
  await expect(form).toHaveCount(0);
  // Reloading throws away what was only in memory, so belt and filters must come from the store
  // afterwards. The pattern asks for exactly two filters: {} accepts the first as it is, the
  // second must carry its label.
  await page.reload();
  await expect(page.getByRole('tab', { name: 'Project' })).toBeVisible();
  await expect.poll(() => system(page)).toMatchObject({ belt_size: 43, filters: [{}, { label: 'Return 2' }] });
});

test('a system that is activated on the map is the one that is measured', async ({ page }) => {
  await page.evaluate(() => {
    const { vars } = (window as unknown as Developer).zelvora;
    const place = { latitude: 41.6, longitude: -81.69 };
    vars.sites['oak'] = { site_name: 'Oak', location: { address: '1 Oak Street' } };
    // As the older layout kept it: only the system knows its project.
    vars.projects['job'] = { name: 'Oak', type: 'open', specialProjectType: 'efficiency', tests: [] };
    vars.equipment['unit'] = { name: 'Oak unit', projectKey: 'job', siteKey: 'oak', ...place };
    vars.equipment['unit'] = { ...vars.equipment['unit'], refrigerant: { name: 'R22' }, targets: {} };
  });
  await page.locator('page-measuring').getByRole('button', { name: 'Air Conditioning' }).click();
  const map = page.locator('page-modes');
  await map.getByAltText('Open Project').click();
  await map.getByRole('button', { name: 'Activate' }).click();
  await expect.poll(() => system(page)).toMatchObject({ name: 'Oak unit' });
  await map.getByRole('banner').getByRole('button', { name: 'Close' }).click();
  // R22 was written to the unit alone, so this button proves that the measuring screen took over
  // the activated system and not just its name.
  await expect(page.getByRole('button', { name: 'Refrigerant: R22' })).toBeVisible();
});

test('between the bars of a phone, the first form to fill in is in sight, and a head leaves their room once', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 720 });
  // Safe area insets are set through the DevTools protocol, which ties this test to Chromium.
  const phone = await page.context().newCDPSession(page);
  const setBars = (top: number, bottom: number) =>
    phone.send('Emulation.setSafeAreaInsetsOverride', { insets: { top, bottom } });
  await setBars(24, 48);
  await page.getByRole('tab', { name: 'Project' }).click();
  await page
    .locator('page-test-modes')
    .getByRole('button', { name: /^A\/C System Test/ })
    .click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.locator('page-special-tests').getByRole('button', { name: 'Equipment Information' }).click();
  const equipment = page.locator('page-equipment');
  await expect(equipment.getByRole('button', { name: 'Missing System Information' })).toBeInViewport({ ratio: 1 });

  await equipment.getByRole('button', { name: 'Change Equipment' }).click();
  const head = page.locator('page-equipment-select ion-header');
  await expect(head.getByText('Map')).toBeInViewport();
  // boundingBox gives null while the head isn't visible; 0 then keeps the poll going instead of
  // throwing.
  const height = async () => (await head.boundingBox())?.height ?? 0;
  const between = await height();
  // Taking the bars away must shorten the head by the top inset once. A head of 104 pixels has to
  // become 80; one that had added the 24 twice would fall to 56. The height is polled because the
  // layout follows later.
  await setBars(0, 0);
  await expect.poll(height).toBe(between - 24);
});
