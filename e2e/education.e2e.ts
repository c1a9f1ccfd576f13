/*
 * Walks the Education tab in one long test: it has a page fail, opens an article with pictures,
 * follows a link between articles and searches the terms. The later steps start from lists that
 * the earlier ones leave behind, so the articles must be closed again before the next group is
 * opened.
 */
import { expect, test } from './app';
import type {} from '../src/main.local';

test('the first tab teaches: groups, articles with their pictures, and terms to search', async ({ app, page }) => {
  await app.start();
  // A page that can't be built, here because it is given no calculator, is closed, and the next pages open as usual.
  await page.waitForFunction(() => window.zelvora);
  // Both ways to open a page are tried. A rejection by push is swallowed here, whereas one by
  // modal would reject the evaluate and fail the test.
  await page.evaluate(async () => {
    const { navigation } = window.zelvora!;
    await navigation.push('CalculatorPage').catch(() => undefined);
    await navigation.modal('CalculatorPage');
  });
  await page.getByRole('tab', { name: 'Education' }).click();
  await expect(page.getByRole('button', { name: 'Zevar Predict Resources' })).toHaveCount(0);

  const help = page.locator('page-sub');
  await page.getByRole('button', { name: 'System Evacuation Help' }).click();
  await page.getByRole('button', { name: 'Identifying Leaks Under Vacuum' }).click();
  await expect(help.getByRole('heading', { level: 1 })).toHaveText('Identifying Leaks Under Vacuum');
  const pictures = help.locator('zv-article img');
  await expect(pictures).toHaveCount(2);
  // naturalWidth stays 0 until a picture has loaded, so it is polled; that the img elements exist
  // proves nothing about their files.
  await expect
    .poll(() => pictures.evaluateAll((all) => all.every((picture) => (picture as HTMLImageElement).naturalWidth > 300)))
    .toBe(true);
  await help.getByRole('button', { name: 'Back' }).click();
  await expect(help).toHaveCount(0);

  await page.getByRole('button', { name: 'Helpful Resources' }).click();
  await page.getByRole('button', { name: 'Frequently Asked Questions' }).click();
  await help.getByRole('link', { name: 'non-invasive test' }).click();
  await expect(help.getByRole('heading', { name: 'Introduction to Non-Invasive System Testing' })).toBeVisible();
  // The linked article stands in a page-sub of its own, later in the document than the first;
  // last() closes that one, and the next line the one with the link.
  await help.last().getByRole('button', { name: 'Back' }).click();
  await help.getByRole('button', { name: 'Back' }).click();
  await expect(help).toHaveCount(0);

  await page.getByRole('button', { name: 'HVAC Resources' }).click();
  await page.getByRole('button', { name: 'Terms and Definitions' }).click();
  const terms = page.locator('page-resources');
  await terms.getByRole('searchbox').fill('dew point');
  await expect(terms.locator('.zv-card button')).toHaveText(['Dew Point (Air)', 'Dew Point (Refrigerant)']);
  await terms.getByRole('button', { name: 'Dew Point (Air)' }).click();
  await expect(page.locator('page-resources-view')).toContainText('begins to condense');
  await page.locator('page-resources-view').getByRole('button', { name: 'Back' }).click();
  // The list is still the filtered one.
  await expect(terms.locator('.zv-card button')).toHaveCount(2);
});
