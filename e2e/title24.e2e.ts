/*
 * Opens a duct test job through a link, fills it in and follows it to the button that sends the
 * result back. The job's texts carry markup, which must appear on the page as plain text and load
 * nothing.
 */
import { expect, test } from './app';
import type {} from '../src/main.local';

/**
 * Put into a page as HTML, this would make the browser ask for the image.
 */
const MARKUP = '<img src="http://elsewhere.example/a.png">';

test('a job that asks for the duct test alone comes by a link, and has a result to send back', async ({
  app,
  page,
}) => {
  const foreign: string[] = [];
  // Listens before the app starts, so that no request goes unnoticed.
  page.on('request', (request) => request.url().includes('elsewhere') && foreign.push(request.url()));
  await app.start();
  const json = Buffer.from(
    JSON.stringify({
      job_information: {
        project: { title_24_type: 'aor', notes: MARKUP },
        equipment: { refrigerant: 'R-22' },
        ducts: { target_airflow: MARKUP },
      },
    }),
  ).toString('base64');
  // The padding of base64 travels as commas: "YQ==" becomes "YQ,,".
  const link = `zv://title24?${new URLSearchParams({ source: 'tol_vane', testing: 'ducts', id: 'T-77', json: json.replace(/=/g, ',') })}`;
  await page.evaluate((address) => window.zelvora!.open(address), link);

  const hub = page.locator('page-special-tests');
  await hub.getByRole('button', { name: /Missing Measurements/ }).click();
  const tasks = page.locator('page-tasks');
  // The job asks for ducts alone, so the system test must not be among its tasks.
  await expect(tasks.getByRole('button', { name: /System Test In/ })).toHaveCount(0);
  await tasks.getByRole('button', { name: /Missing Duct Test/ }).click();
  const ducts = page.locator('page-duct-test');
  await expect(ducts).toContainText(MARKUP);
  await ducts.getByRole('radio', { name: 'Airflow' }).click();
  await ducts.getByLabel('Measured Airflow').fill('400');
  await ducts.getByLabel('Tested CFM').fill('70');
  await ducts.getByText('Pass by smoke').click();
  await ducts.getByRole('button', { name: 'Save Data' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'View' }).click();

  const result = page.locator('page-voztest');
  await expect(result).toContainText('Pass by Smoke');
  await result.getByRole('button', { name: 'Share' }).click();
  await expect(page.getByRole('button', { name: 'Send to tol_vane' })).toBeVisible();
  // The link's "R-22" has been matched to the refrigerant that the engine calls "R22".
  expect(await page.evaluate(() => window.zelvora!.engine.refrigerant.name)).toBe('R22');
  expect(foreign).toEqual([]);
});
