import type { Page } from '@playwright/test';
import { App, expect, test } from './app';
import type {} from '../src/main.local';

/** Hundreds of kills, also while older records are taken over, are a matter for tools/kill-store.mjs. */
const KILLS = 3;

test('a page killed while it stores keeps all that was announced, and records of one moment', async ({ app, page }) => {
  test.slow();
  await app.open();
  await app.closeWelcome();
  await app.signIn();
  let announced = 0;
  await page.context().exposeFunction('announce', (generation: number) => (announced = generation));

  let current = page;
  for (let kill = 1; kill <= KILLS; kill++) {
    const before = announced;
    // Stores one generation of records after the other until the page ends.
    await current.evaluate(async (last) => {
      const { vars } = window.zelvora!;
      const { announce } = window as unknown as { announce(generation: number): Promise<void> };
      const storeNext = async (generation: number): Promise<void> => {
        for (const map of [vars.projects, vars.sites, vars.equipment])
          for (let i = 0; i < 100; i++)
            Object.assign((map[`record${i}`] ??= {}), { generation, notes: 'x'.repeat(i * 100) });
        if (await vars.storeProjectStructure()) await announce(generation);
        void storeNext(generation + 1);
      };
      void storeNext(last + 1);
    }, before);
    await expect.poll(() => announced).toBeGreaterThan(before + kill);
    const next = await page.context().newPage();
    await current.close({ runBeforeUnload: false });
    current = next;
    await current.goto(page.url());
    await expect(current.getByRole('tab', { name: 'Toolbox' })).toBeVisible();
    await current.waitForFunction(() => window.zelvora);
    const found = await current.evaluate(() => {
      const { projects, sites, equipment } = window.zelvora!.vars;
      const records = [projects, sites, equipment].flatMap((map) => Object.entries<object>(map));
      const stored = records.filter(([key]) => key.startsWith('record')).map(([, record]) => record);
      const generations = new Set(stored.map((record) => (record as { generation: number }).generation));
      return { count: stored.length, generations: [...generations] };
    });
    expect(found).toEqual({ count: 300, generations: [expect.any(Number)] });
    expect(found.generations[0]).toBeGreaterThanOrEqual(announced);
    announced = found.generations[0];
  }
});

test('of two tabs one stores: the other offers to take over, and finds what the first has kept', async ({
  app,
  page,
}) => {
  await app.open();
  await app.closeWelcome();
  await app.signIn();
  await page.evaluate(() => (window.zelvora!.vars.projects['job'] = { name: 'Mill Street' }));
  const other = await page.context().newPage();
  await new App(other, app.cloud).open();
  const elsewhere = (tab: Page) => tab.getByRole('heading', { name: 'Zelvora Is Open Elsewhere' });
  await expect(elsewhere(other)).toBeVisible();
  await other.getByRole('button', { name: 'Use Here' }).click();
  await expect(other.getByRole('tab', { name: 'Toolbox' })).toBeVisible();
  // A tab that nobody sees may not draw its question.
  await page.bringToFront();
  await expect(elsewhere(page)).toBeVisible();
  expect(await other.evaluate(() => window.zelvora!.vars.projects['job'].name)).toBe('Mill Street');
});
