/*
 * Checks the measuring screen: gauges, trend, units, test mode, focus and the layout of the title.
 * Three tests fill the screen with a demo set and look for its known values; the others start the
 * plain app and look at keyboard focus and at the title on a small phone. Modals lie over the
 * screen, so the tests wait until one is gone before they go on beneath it.
 */
import { expect, test, type App } from './app';
import type {} from '../src/main.local';

/** A system in normal operation, without instruments. */
async function openDemo(app: App): Promise<void> {
  await app.start();
  await app.page.evaluate(() => {
    if (!window.zelvora) throw new Error('The local build offers its state.');
    window.zelvora.vars.toolboxData = 'default';
    // The call comes last, so that the engine runs with the set already chosen; in the other order
    // it would work from the choice before.
    window.zelvora.engine.functionForDidEnter();
  });
}

test('a demo set shows its readings on the gauges, and a tap on a gauge opens its card', async ({ app, page }) => {
  await openDemo(app);
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  const screen = page.locator('page-measuring');
  await expect(screen.locator('zv-top-dial.left')).toContainText('118.0');
  await expect(screen.locator('zv-top-dial.right')).toContainText('350.0');
  // No card may be open beforehand, or its being visible later would say nothing about the tap.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await screen.locator('#bottomGrid button').first().click();
  await expect(page.locator('ion-modal')).toBeVisible();
  // Android's back button.
  await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test('gauges and trend follow the units and the test mode', async ({ app, page }) => {
  await openDemo(app);
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await expect(page.getByRole('button', { name: 'Superheat: 10.2 °F' })).toBeVisible();

  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Temperature °F' }).click();
  await page.getByRole('button', { name: '°C', exact: true }).click();
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // Superheat is a difference, so only the scale changes and the offset of 32 stays out: 10.2 /
  // 1.8 = 5.67, shown as 5.7 K.
  await expect(page.getByRole('button', { name: 'Superheat: 5.7 K' })).toBeVisible();
  await expect(page.locator('zv-top-dial.left')).toContainText('4.3°C');

  await page.getByRole('button', { name: 'Show the trend' }).click();
  const trend = page.locator('zv-trend-chart');
  await expect(trend).toContainText('Subcooling');
  await page.getByRole('button', { name: 'Test mode: Cooling' }).click();
  await page.getByText('Gas Furnace or Boiler').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // The trend stays open while the mode changes, so its curves must be exchanged in place.
  await expect(trend).toContainText('COaf');
  await page.getByRole('button', { name: 'Show the dials' }).click();
  await expect(page.locator('zv-top-dial.left')).toContainText('ppm');
});

test('without a project the system information is that of the engine', async ({ app, page }) => {
  await openDemo(app);
  await page.evaluate(() => {
    if (window.zelvora) window.zelvora.vars.activeProject = undefined;
  });
  await page.getByRole('button', { name: 'System Info' }).click();
  await expect(page.locator('page-system-information')).toContainText('R410A');
});

test('by keyboard, the focus goes to a page that opens, and back to what opened it', async ({ app, page }) => {
  await app.start();
  const address = page.url();
  for (const name of ['Toolbox', 'Home']) {
    const tab = page.getByRole('tab', { name });
    // press gives the tab the focus first, as a keyboard user would. The address is compared after
    // both tabs, because changing tabs must leave it as it was.
    await tab.press('Enter');
    await expect(tab).toHaveAttribute('aria-selected', 'true');
  }
  expect(page.url()).toBe(address);
  await page.getByRole('button', { name: 'Outdoor unit' }).press('Enter');
  const opens = page.getByRole('button', { name: 'Outdoor Measurements' });
  await opens.press('Enter');
  await expect(page.getByRole('heading', { name: 'Outdoor Measurements' })).toBeFocused();
  await page.getByRole('button', { name: 'Close' }).press('Enter');
  await expect(opens).toBeFocused();
});

test.describe('on the smallest phone, with the largest texts', () => {
  test.use({ viewport: { width: 320, height: 568 }, isMobile: true });

  test('the title can be read in full beside its arrow, and leads to the customer', async ({ app, page }) => {
    await app.start();
    // Setting the style raises no event, so one is sent after it; a listener then finds the texts
    // already enlarged.
    await page.evaluate(() => {
      document.body.style.setProperty('-webkit-text-size-adjust', '150%');
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await page.getByRole('button', { name: 'Test mode: Cooling' }).click();
    await page.getByText('Non-Invasive A/C or Heat Pump: Cooling').click();
    await expect(page.locator('ion-modal')).toHaveCount(0);

    // Two buttons stand beside this one.
    const title = page.locator('page-measuring').getByRole('button', { name: 'Air Conditioning', exact: true });
    await expect(title.locator('zv-icon')).toBeVisible();
    const hidden = () =>
      title.evaluate((button) => {
        // The button must hold the text first and the arrow second, as they are taken by position.
        const [text, arrow] = button.children;
        const bar = button.closest('ion-toolbar')!;
        const next = bar.querySelector('[slot=end] button')!;
        // Each number is what is hidden, in pixels. A scroll size above the client size means text
        // cut off. An arrow ending at 210 beside a button that begins at 200 gives 10; if that
        // button begins at 230, the result is -20, which Math.max turns to 0, so free room isn't
        // counted.
        return {
          beside: text.scrollWidth - text.clientWidth,
          below: text.scrollHeight - text.clientHeight,
          underBar: Math.max(0, button.getBoundingClientRect().bottom - bar.getBoundingClientRect().bottom),
          underButton: Math.max(0, arrow.getBoundingClientRect().right - next.getBoundingClientRect().left),
        };
      });
    // Polled, since the enlarged title is laid out anew in its own time.
    await expect.poll(hidden).toEqual({ beside: 0, below: 0, underBar: 0, underButton: 0 });

    await title.click();
    await page.getByText('Project Info', { exact: true }).click();
    await expect(page.getByLabel('Customer Name')).toBeVisible();
  });
});
