import type { Page } from '@playwright/test';
import { App, expect, test } from './app';
import type {} from '../src/main.local';

/** Hundreds of kills, also while older records are taken over, are a matter for tools/kill-store.mjs. */
const KILLS = 3;

test('a page killed while it stores keeps all that was announced, and records of one moment', async ({ app, page }) => {
  test.slow();
  await app.start();
  let announced = 0;
  // `announced` lives in the test process and so outlasts the page that reports it. The function
  // is exposed on the context, not on one page, because the page is replaced in each round and its
  // successor must find `announce` too.
  await page.context().exposeFunction('announce', (generation: number) => (announced = generation));

  let current = page;
  for (let kill = 1; kill <= KILLS; kill++) {
    const before = announced;
    // Stores one generation of records after the other until the page ends.
    await current.evaluate(async (last) => {
      const { vars } = window.zelvora!;
      const { announce } = window as unknown as { announce(generation: number): Promise<void> };
      const storeNext = async (generation: number): Promise<void> => {
        // One generation is 100 records in three maps, 300 in all. The notes grow from nothing to
        // 9,900 characters, about 1.5 million per generation, which gives the kill something to
        // interrupt.
        for (const map of [vars.projects, vars.sites, vars.equipment])
          for (let i = 0; i < 100; i++)
            Object.assign((map[`record${i}`] ??= {}), { generation, notes: 'x'.repeat(i * 100) });
        // A number is announced only once the store has answered true, so an announced generation
        // is one that the next page must find.
        if (await vars.storeProjectStructure()) await announce(generation);
        void storeNext(generation + 1);
      };
      // Not awaited, since the chain has no end and `evaluate` would never return.
      void storeNext(last + 1);
    }, before);
    // With 7 announced before the second round, the page starts at generation 8 and is killed only
    // after 10 is announced. Later rounds thus let more generations pass before the kill.
    await expect.poll(() => announced).toBeGreaterThan(before + kill);
    const next = await page.context().newPage();
    // The page's `beforeunload` handlers do not run, so it gets no such chance to finish its work.
    await current.close({ runBeforeUnload: false });
    current = next;
    await current.goto(page.url());
    await expect(current.getByRole('tab', { name: 'Toolbox' })).toBeVisible();
    await current.waitForFunction(() => window.zelvora);
    const found = await current.evaluate(() => {
      const { projects, sites, equipment } = window.zelvora!.vars;
      const records = [projects, sites, equipment].flatMap((map) => Object.entries<object>(map));
      const stored = records.filter(([key]) => key.startsWith('record')).map(([, record]) => record);
      // A store must be kept as a whole: were 150 records of generation 8 and 150 of generation 9
      // found, the set would hold two numbers and the comparison below would fail.
      const generations = new Set(stored.map((record) => (record as { generation: number }).generation));
      return { count: stored.length, generations: [...generations] };
    });
    expect(found).toEqual({ count: 300, generations: [expect.any(Number)] });
    // A higher number is right too: the page may have stored a generation and been closed before
    // it could announce it.
    expect(found.generations[0]).toBeGreaterThanOrEqual(announced);
    // The next round counts on from what is really stored, so its first generation is a new one.
    announced = found.generations[0];
  }
});

test('an entry is stored soon after it was typed, though nobody leaves its form', async ({ app, page, context }) => {
  await app.start();
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).first().click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.getByRole('button', { name: /Job Site/ }).click();
  await page.getByRole('button', { name: /Customer Information/ }).click();
  // Left pending on purpose: the wrapper has to be in place before the name is typed, and `stored`
  // is awaited only afterwards.
  const stored = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const { vars } = window.zelvora!;
        const values = vars.recordKeeper.writer['values'];
        const { change } = values;
        values.change = async (changes) => {
          // Asked before the write begins. A write that was already under way when the name
          // arrived might lack it, and must not count.
          const isTyped = vars.siteOf()?.customer?.first_name === 'Augusta';
          await change.call(values, changes);
          if (isTyped) resolve();
        };
      }),
  );
  await page.getByLabel('First Name').fill('Augusta');
  await stored;
  const crashed = page.waitForEvent('crash');
  const browser = await context.newCDPSession(page);
  // The command ends the very process that would answer it, so its promise is not awaited and its
  // failure is swallowed. The `crash` event, awaited from before, tells when the page is gone.
  void browser.send('Page.crash').catch(() => undefined);
  await crashed;

  const restarted = await context.newPage();
  await new App(restarted, app.cloud).open();
  const name = () => restarted.evaluate(() => window.zelvora?.vars.siteOf()?.customer?.first_name);
  await expect.poll(name).toBe('Augusta');
});

test.describe(() => {
  test.use({ inBrowser: true });
  test('of two tabs one stores: the other offers to take over, and finds what the first has kept', async ({
    app,
    page,
    context,
  }) => {
    // However busy the machine is, each tab has the time to answer the other one.
    await context.addInitScript(() => {
      const { now } = Date;
      const begun = now();
      // The page's clock runs at a tenth of its speed: after five real seconds `Date.now` has
      // moved on by half a second. The script only affects pages loaded later, so it must be added
      // before the app starts.
      Date.now = () => begun + (now() - begun) / 10;
    });
    await app.start();
    // Changed in memory only, without a call to store it. The other tab can find the name only if
    // the first one keeps it unasked.
    await page.evaluate(() => (window.zelvora!.vars.projects['job'] = { name: 'Mill Street' }));
    const other = await context.newPage();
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
});

test('looking at a site that came from the cloud sends nothing empty over what only the cloud knows', async ({
  app,
  page,
}) => {
  // Puts a record straight into the cloud and returns the number it got there, by which the site
  // below refers to its customer.
  const add = async (kind: string, record: object) => {
    const body = JSON.stringify({ kind, record: { ...record, company_id: 2 } });
    const headers = { 'Content-Type': 'application/json' };
    const reply = await fetch(`${app.cloud}/control/records`, { method: 'POST', headers, body });
    return ((await reply.json()) as { id: number }).id;
  };
  const known = { s_first_name: 'Ada', s_last_name: 'Byron', s_phone_number: '5550101', email: 'ada@example.com' };
  const owner = await add('customers', known);
  // Its row tells the customer's number alone.
  await add('sites', { zv_customer_id: owner, s_site_name: 'Warehouse', lat: 41.4, lng: -81.7 });
  await app.start('title24@example.com');
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).first().click();
  await page.getByRole('button', { name: 'Use Cloud Data' }).click();
  await page.getByRole('button', { name: 'Warehouse' }).click();
  await page.getByRole('button', { name: 'Create New System' }).click();

  const hub = page.locator('page-special-tests');
  await hub.getByRole('button', { name: /Job Site/ }).click();
  await page.getByRole('button', { name: /Customer Information/ }).click();
  await page.getByLabel('First Name').fill('Augusta');
  await page.locator('page-site-customer').getByRole('button', { name: 'Submit' }).last().click();
  await page.locator('page-customer').getByRole('button', { name: 'Submit' }).last().click();
  await hub.getByRole('button', { name: 'Save to the cloud' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('saved to the cloud');
  const reply = await fetch(`${app.cloud}/control/records?kind=customers&company=2`);
  // Only the first name may differ. An empty last name, phone number or email sent along would
  // fail here, and so would a second customer, since the array must have exactly one entry.
  expect(await reply.json()).toMatchObject([{ ...known, s_first_name: 'Augusta' }]);
});
