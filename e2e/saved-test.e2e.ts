/*
 * Takes one saved test through what a technician does with it afterwards: rename it, add notes,
 * look at its diagnoses, export it as a PDF, and give it a customer and a system. The steps build
 * on each other within a single test, from demo data to a snapshot to the open result page. The
 * state behind `window.zelvora` is used to pretend that the cloud has the records and to learn
 * when they are stored. At the end the app is opened again, and the same entries must appear.
 */
import type {} from '../src/main.local';
import { expect, test } from './app';

test('a saved test keeps its new name, notes, customer and system, and leaves as a report', async ({
  app,
  page,
  phone,
}) => {
  await app.start();
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'A/C Overcharged TXV System' }).click();
  await expect(page.getByRole('heading', { name: 'Apply Demo Data' })).toHaveCount(0);
  await page.getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Save Snapshot' }).click();
  await page.locator('ion-alert').getByRole('button', { name: 'View' }).click();

  const result = page.locator('page-voztest');
  const isSynced = () => page.evaluate(() => window.zelvora!.vars.isSynced('staging'));
  // Notes the present versions of the project, its site and its equipment as those the cloud
  // holds. That makes the project count as synced without an upload, so the edits that follow can
  // be seen to undo it.
  await page.evaluate(() => {
    const { vars } = window.zelvora!;
    const { records } = vars.recordKeeper;
    const { siteKey = '', equipmentKey = '' } = vars.projects['staging'];
    for (const [map, key] of [
      ['projects', 'staging'],
      ['sites', siteKey],
      ['equipment', equipmentKey],
    ] as const)
      records.hold(map, key, 'cloud', records.versionOf(vars, map, key));
  });
  expect(await isSynced()).toBe(true);
  await result.getByLabel('Title').fill('Before the repair');
  // A finger rests on the button while the title's entry is left: nothing may move under it.
  await result.getByRole('button', { name: 'Add Notes' }).click({ delay: 100 });
  await page.getByPlaceholder('Type here').fill('Side gate is locked.');
  await page.locator('page-notes').getByRole('button', { name: 'Submit' }).last().click();
  // The notes must have closed before the result page is used again.
  await expect(page.locator('page-notes')).toHaveCount(0);
  await expect(result.getByText('Side gate is locked.')).toBeVisible();
  // The cloud has the earlier name and no notes: "Delete Synced Projects" must leave the project alone.
  await expect.poll(isSynced).toBe(false);

  await result.getByRole('button', { name: 'System Performance' }).click();
  await expect(result.getByText(/^Supply Dew Point:\s*[\d.]+°F$/)).toBeVisible();
  await result.getByRole('button', { name: 'Back' }).click();
  const diagnostics = result.getByRole('button', { name: 'Diagnostics' });
  await expect(diagnostics.getByRole('img', { name: 'Red flag' })).toBeVisible();
  await diagnostics.click();
  await result.getByRole('button', { name: 'Refrigerant Overcharge' }).click();
  await expect(result.getByRole('heading', { name: 'Refrigerant Overcharge' })).toBeVisible();
  // The way back leads to the list first.
  await result.getByRole('button', { name: 'Back' }).click();
  await result.getByRole('button', { name: 'Share' }).click();
  // Set up before the button is tapped, so that the app's call to the phone cannot be missed.
  const shown = phone.asked('FileOpener.open');
  await page.getByRole('button', { name: 'Export as PDF' }).click();
  await page.getByRole('button', { name: 'Generate PDF' }).click();
  const { options, goOn } = await shown;
  // A PDF begins with these five characters, which shows that a real document was written to the
  // path handed to the phone.
  expect(phone.files.get(options['filePath'])?.toString('latin1', 0, 5)).toBe('%PDF-');
  // Lets the app's pending call to the phone return, before the test goes on with the page.
  goOn();

  await result.getByRole('button', { name: 'Add Customer' }).click();
  await page.getByRole('button', { name: 'Saved Customer' }).click();
  await page.locator('page-site-select').getByRole('button', { name: 'Add' }).click();
  const form = page.locator('page-correct-test');
  await form.getByPlaceholder('Contact First Name').fill('Ann');
  await form.getByRole('button', { name: 'Back' }).click();
  // The form has no "Submit" tapped here: going back has to be enough to keep the name.
  await expect(result.getByRole('button', { name: 'Customer: Ann' })).toBeVisible();
  await result.getByRole('button', { name: 'Add System' }).click();
  await form.getByLabel('Serial Number').first().fill('5812E04471');
  await form.getByRole('button', { name: 'Back' }).click();
  await expect(result.getByRole('button', { name: 'System: S/N 5812E04471' })).toBeVisible();
  const isStored = () => page.evaluate(() => window.zelvora!.vars.storeProjectStructure());
  // Polled until the store answers true, since opening the app anew would lose what is only in
  // memory.
  await expect.poll(isStored).toBe(true);

  await app.open();
  await page.getByRole('tab', { name: 'Results' }).click();
  await expect(page.locator('page-project').getByText('Ann')).toBeVisible();
  await page.locator('page-project').getByText('Before the repair').click();
  await expect(result.getByText('Side gate is locked.')).toBeVisible();
  await expect(result.getByRole('button', { name: 'System: S/N 5812E04471' })).toBeVisible();
});
