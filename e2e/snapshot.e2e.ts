/*
 * Saves a snapshot, crashes the page once the app says it is saved, and looks for it in a new page
 * of the same browser context. The test's id, read before the crash, ties the two pages together.
 * It must turn up both in a project and in the separately stored list of the current run.
 */
import { App, expect, test } from './app';
import type {} from '../src/main.local';

test('a snapshot outlives an app that is killed as soon as it is announced', async ({ app, page, context }) => {
  await app.start();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'A/C Overcharged TXV System' }).click();
  await expect(page.getByRole('heading', { name: 'Apply Demo Data' })).toHaveCount(0);
  await page.getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Save Snapshot' }).click();
  await expect(page.getByText('Measurements Saved')).toBeVisible();
  const saved = await page.evaluate(() => window.zelvora?.engine.savedTest?.test_id);
  expect(saved).toBeTruthy();

  // No event tells the page that it ends.
  const crashed = page.waitForEvent('crash');
  const browser = await context.newCDPSession(page);
  // The crash takes away the process that would reply, so the command is not awaited and its error
  // is ignored.
  void browser.send('Page.crash').catch(() => undefined);
  await crashed;

  const restarted = await context.newPage();
  await new App(restarted, app.cloud).open();
  const stored = () =>
    restarted.evaluate(() =>
      Object.values(window.zelvora?.vars.projects ?? {}).flatMap(({ tests }) => (tests ?? []).map((t) => t['test_id'])),
    );
  // Polled because the new page may still be loading its projects; until then the list is empty.
  await expect.poll(stored).toContain(saved);
  const run = await restarted.evaluate(() =>
    window.zelvora?.engine.collaborators.store.get<{ test_id: string }[]>('temporary_test_references'),
  );
  // Exactly this one test: neither lost nor entered twice.
  expect(run?.map((test) => test.test_id)).toEqual([saved]);

  await restarted.getByRole('button', { name: 'Air Conditioning' }).click();
  await restarted.locator('ion-segment-button', { hasText: 'Results' }).click();
  await expect(restarted.getByText('Saved tests are in the Results tab')).toBeVisible();
});
