import { expect, test } from './app';

const MAPS = ['projects', 'sites', 'equipment'] as const;
/** Hundreds of kills at random moments are a matter for tools/measure-store.mjs. */
const KILLS = 3;

test('a page killed while records are stored leaves each map wholly old or wholly new', async ({ app, page }) => {
  test.slow();
  await app.open();
  await app.closeWelcome();
  await app.signIn();
  const context = page.context();
  const address = page.url();
  let current = page;
  let before: number[] = [0, 0, 0];

  for (let generation = 1; generation <= KILLS; generation++) {
    await current.waitForFunction(() => 'zelvora' in window);
    // Storing starts, and the page ends at another moment each time.
    await current.evaluate(
      ({ maps, generation }) => {
        const { vars } = (window as unknown as { zelvora: { vars: Vars } }).zelvora;
        for (const map of maps)
          for (let i = 0; i < 200; i++) vars[map][`record${i}`] = { generation, notes: 'x'.repeat(2000) };
        void vars.storeProjectStructure();
      },
      { maps: MAPS, generation },
    );
    await new Promise((resolve) => setTimeout(resolve, generation * 12));
    const next = await context.newPage();
    await current.close({ runBeforeUnload: false });
    current = next;
    await current.goto(address);
    await expect(current.getByRole('tab', { name: 'Toolbox' })).toBeVisible();
    await current.waitForFunction(() => 'zelvora' in window);
    const found = await current.evaluate((maps) => {
      const { vars } = (window as unknown as { zelvora: { vars: Vars } }).zelvora;
      return maps.map((map) => {
        const records = Object.entries(vars[map]).filter(([key]) => key.startsWith('record'));
        return { count: records.length, generations: [...new Set(records.map(([, record]) => record.generation))] };
      });
    }, MAPS);
    before = found.map(({ count, generations }, i) => {
      if (count === 0) {
        expect(before[i]).toBe(0);
        return 0;
      }
      expect(count).toBe(200);
      expect(generations).toHaveLength(1);
      expect([before[i], generation]).toContain(generations[0]);
      return Number(generations[0]);
    });
  }
  expect(Math.max(...before)).toBeGreaterThan(0);
});

type Vars = Record<(typeof MAPS)[number], Record<string, { generation?: number; notes?: string }>> & {
  storeProjectStructure(): Promise<void>;
};
