/*
 * Leads one undercharged system through the guided charge, from its questions to the saved record.
 * The app's clock is driven by the test, so minutes of measuring pass in moments, while the
 * simulated system answers through its fault and the weight of its tank. Two reloads divide the
 * run: the first must keep the charge going, the second shows what was stored.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './app';
import type {} from '../src/main.local';

/** Lets the app's time pass until the technician is told what he is waiting for. */
async function waitForAdvice(page: Page, advice: string): Promise<void> {
  // Each look first moves the app's clock on by 5 seconds and then reads the message centre. A
  // hundred looks cover 500 seconds of app time, while the timeout of 60 seconds is real time.
  const advised = async () => {
    await page.clock.runFor(5000);
    return page.locator('zv-message-centre').innerText();
  };
  await expect.poll(advised, { intervals: [10], timeout: 60_000 }).toContain(advice);
}

test('an undercharged system is led from the first question to a record of what was added', async ({ app, page }) => {
  // Must come before the app loads, or its timers would run on the real clock and runFor couldn't
  // move them.
  await page.clock.install();
  await app.start();
  await page.evaluate(() => {
    if (!window.instruments) throw new Error('The local build has instruments.');
    window.instruments.system.fault = 'Too little refrigerant';
    window.instruments.power('Fieldpiece probes');
    window.instruments.power('Fieldpiece scale');
  });
  await app.saveFieldpiece();
  const activate = async (): Promise<void> => {
    await page.getByRole('tab', { name: 'Toolbox' }).click();
    await page.locator('zv-tool-row').getByText('Activate', { exact: true }).click();
    await expect(page.locator('zv-tool-row')).toContainText('Activated');
  };
  await activate();

  await page.getByRole('tab', { name: 'Home' }).click();
  const screen = page.locator('page-measuring');
  const centre = screen.locator('zv-message-centre');
  await screen.getByRole('button', { name: 'Show the trend' }).click();
  await screen.getByRole('button', { name: 'Show the guided charge' }).click();

  // Several questions share the label Confirm, so the question is awaited first; otherwise a quick
  // click could answer the one before.
  const answer = async (question: string, label = 'Confirm'): Promise<void> => {
    await expect(centre).toContainText(question);
    await centre.getByRole('button', { name: label, exact: true }).click();
  };
  await answer('Start Quick Charge');
  await answer('Confirm selected refrigerant');
  await answer('Choose charge method');
  await page.getByRole('button', { name: 'Subcooling (TXV)' }).click();
  await answer('Metering device adjustable?', 'No');
  await answer('Confirm subcooling target');
  // The browser gives no value for what is no number.
  await page.getByPlaceholder('Target Subcooling').click();
  await page.keyboard.type('10-12');
  await page.getByRole('button', { name: 'Submit' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Invalid entry');
  await page.getByRole('button', { name: 'Dismiss' }).click();
  // The refused entry must not count as an answer: the same question is still open.
  await answer('Confirm subcooling target');
  await page.getByPlaceholder('Target Subcooling').fill('10');
  await page.getByRole('button', { name: 'Submit' }).click();
  await answer('Confirm nominal airflow');
  await answer('Refrigerant already in system?', 'Yes');
  await answer('Enter nameplate charge', 'Enter');
  await page.getByPlaceholder('Pounds').fill('6');
  await page.getByRole('button', { name: 'Submit' }).click();
  await answer('Verify filters are clean');
  await answer('Verify blower is clean');
  await answer('Verify condenser is clean');
  await answer('Blower motor type', 'PSC');
  await page.getByRole('button', { name: 'High', exact: true }).click();
  await answer('Start the system');

  // 4.8 oz is a twentieth of the nameplate charge of 6 lb, which is 96 oz.
  await waitForAdvice(page, 'Slowly add 4.8oz refrigerant to suction line');
  await expect(screen).toContainText('25.00 lbs');
  await screen.getByRole('button', { name: 'Zero/Tare' }).click();
  await expect(screen).toContainText('0.00 lbs');
  // 1.5 lb leave the tank and the fault is gone, as if the technician had charged the system;
  // after the tare the scale therefore shows -1.50.
  await page.evaluate(() => {
    const { system } = window.instruments!;
    system.tank -= 1.5;
    system.fault = 'Runs well';
  });
  await expect(screen).toContainText('-1.50 lbs');
  await screen.getByRole('button', { name: 'Log+Tare' }).click();
  await expect(screen).toContainText('(T: -1.50 lbs)');

  // The phone ends the app: the charge goes on where it stood.
  await page.reload();
  // The simulated instruments need their power again after the reload before they can be
  // activated; until then the charge reports the pressure as missing.
  await page.evaluate(() => {
    window.instruments!.power('Fieldpiece probes');
    window.instruments!.power('Fieldpiece scale');
  });
  await expect(centre).toContainText('Missing: suction pressure');
  await activate();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(screen).toContainText('(T: -1.50 lbs)');

  await waitForAdvice(page, 'Charge Creep Check');
  await waitForAdvice(page, 'Charge & Airflow Complete');
  await answer('Charge & Airflow Complete', 'Finish');
  await expect(page.getByText('Measurements Saved')).toBeVisible();
  await expect(centre).toContainText('Start Quick Charge');

  await page.reload();
  const saved = () =>
    page.evaluate(() =>
      Object.values(window.zelvora?.vars.projects ?? {}).map(({ lbsAdjustment, tests }) => ({
        lbsAdjustment,
        tests: tests?.length,
      })),
    );
  // The scale counted -1.50 for the tank; the record holds the system's side, so the sign turns,
  // and it is text with two decimals.
  await expect.poll(saved).toContainEqual({ lbsAdjustment: '1.50', tests: 1 });
});
