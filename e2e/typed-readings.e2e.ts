/*
 * Types readings into the measuring pages and checks what the entries show, what the engine keeps
 * and when an instrument takes over. In the engine, data holds the numbers and source names the
 * instrument behind each; tests write to them directly to act as a probe that begins to send. A
 * reading has an entry as long as no instrument supplies it. Typed numbers also go to a store,
 * from which a new page brings them back.
 */
import { App, expect, test } from './app';
import type {} from '../src/main.local';

/** Each view of the measuring screen leads to its page; the readings follow in the order of its entries. */
const PAGES = [
  {
    view: 'Outdoor unit',
    opens: 'Outdoor Measurements',
    typed: ['118', '350', '50.5', '95', '170.3', '-4'],
    shown: ['118.0', '350.0', '50.5', '95.0', '170.3', '-4.0'],
  },
  {
    view: 'Indoor unit',
    opens: 'Indoor Measurements',
    // The comma between thousands is dropped. What follows from a typed humidity or from two static pressures offers no entry.
    typed: ['80', '50', '55', '90', '1,200', '0.2', '0.3'],
    shown: ['80.0', '50.0', '55.0', '90.0', '1200', '0.200', '0.300'],
  },
];

test('a technician types his readings without leaving the keyboard, and finds them again', async ({ app, page }) => {
  await app.start();
  for (const { view, opens, typed, shown } of PAGES) {
    // The view has to be on screen first, since the button that opens the page is found there. It
    // serves twice: for typing, and for looking again.
    const open = async () => page.getByRole('button', { name: opens }).click();
    const entries = page.getByRole('spinbutton');
    await page.getByRole('button', { name: view }).click();
    await open();
    await entries.first().click();
    for (const [i, reading] of typed.entries()) {
      // From the second entry on, this proves that Enter has moved the focus along; no entry but
      // the first is clicked.
      await expect(entries.nth(i)).toBeFocused();
      await page.keyboard.type(reading);
      // Right after typing, the text is still as typed, without its comma: "1,200" reads "1200".
      // The fixed decimals, such as "118.0" for "118", are checked after the page is opened again.
      await expect(entries.nth(i)).toHaveValue(reading.replace(',', ''));
      await page.keyboard.press('Enter');
    }
    // The page is closed without Submit, so the readings must be kept by typing alone.
    await page.getByRole('button', { name: 'Close' }).click();
    await expect(entries).toHaveCount(0);
    await open();
    // The count makes sure that the page has no entry beyond those listed.
    await expect(entries).toHaveCount(shown.length);
    for (const [i, reading] of shown.entries()) await expect(entries.nth(i)).toHaveValue(reading);
    await page.getByRole('button', { name: 'Submit' }).first().click();
    await expect(entries).toHaveCount(0);
  }
});

test("a tap on a reading's name leads into its entry, unless an instrument supplies it", async ({ app, page }) => {
  await app.start();
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  const entry = page.getByRole('spinbutton', { name: 'Low Pressure' });
  // Looks inside the modal alone, as the view behind it may show the same name.
  const name = page.locator('ion-modal').getByText('Low Pressure');
  await name.click();
  await expect(entry).toBeFocused();
  await page.keyboard.type('118');
  // What is typed next replaces the number, as after a tap on the entry.
  await name.click();
  // If the tap only placed the cursor, the entry would now hold both numbers, one after the other.
  await page.keyboard.type('121');
  await page.keyboard.press('Enter');
  await expect(entry).toHaveValue('121');
  // Naming a source is enough to take the entry away. The tap on the name that follows must then
  // put the focus in no input at all.
  await page.evaluate(() => (window.zelvora!.engine.source.pressure_evaporator = 'Testo'));
  await expect(entry).toHaveCount(0);
  await name.click();
  await expect(page.locator('input:focus')).toHaveCount(0);
});

test('a number that is typed again replaces the one before, and one that cannot be leaves it', async ({
  app,
  page,
}) => {
  await app.start();
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  const entry = page.getByRole('spinbutton', { name: 'Low Pressure' });
  /** The browser gives no value for it, but shows it. */
  const typeNoNumber = async () => {
    // The mark for an invalid entry is awaited before Enter, which shows that the text was
    // noticed, and must be gone after it.
    await entry.click();
    await page.keyboard.type('--');
    await expect(entry).toHaveClass(/invalid/);
    await page.keyboard.press('Enter');
    await expect(entry).not.toHaveClass(/invalid/);
  };
  // First with nothing entered before, and again at the end, where the 121.0 must survive it.
  await typeNoNumber();
  // Each pair is what is typed and what stands there after Enter. 121 replaces 118, but 121118 is
  // refused, and the entry falls back to the number before it, now with its decimal.
  for (const [typed, kept] of [
    ['118', '118'],
    ['121', '121'],
    ['121118', '121.0'],
  ] as const) {
    await entry.click();
    await page.keyboard.type(typed);
    await expect(entry).toHaveValue(typed);
    await page.keyboard.press('Enter');
    await expect(entry).toHaveValue(kept);
  }
  await expect(page.getByText('121118 can’t be right')).toBeVisible();
  await typeNoNumber();
  await expect(entry).toHaveValue('121.0');

  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Indoor unit' }).click();
  await page.getByRole('button', { name: 'Indoor Measurements' }).click();
  const humidity = page.getByRole('spinbutton', { name: 'Return %RH' });
  // 505 % can't be a humidity, so the 50 typed before it stays and is shown as 50.0.
  for (const typed of ['50', '505']) {
    await humidity.click();
    await page.keyboard.type(typed);
    await page.keyboard.press('Enter');
  }
  await expect(humidity).toHaveValue('50.0');
  await expect(page.getByText('505 can’t be right')).toBeVisible();
});

test('a probe that begins to send leaves an entry alone while it is typed into, and counts afterwards', async ({
  app,
  page,
}) => {
  await page.clock.install();
  await app.start();
  const pressure = () => page.evaluate(() => window.zelvora!.engine.data.pressure_evaporator);
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  const entry = page.getByRole('spinbutton', { name: 'Low Pressure' });
  await entry.click();
  await page.keyboard.type('11');
  // The probe's 130 arrives between "11" and "8". The entry has to stay and take the last digit,
  // or the technician would lose it in the middle of a number.
  await page.evaluate(() => {
    const { data, source } = window.zelvora!.engine;
    data.pressure_evaporator = 130;
    source.pressure_evaporator = 'Fieldpiece';
  });
  await page.keyboard.type('8');
  await expect(entry).toHaveValue('118');
  await page.keyboard.press('Enter');
  // Enter ends the typing, and now the probe counts: the entry gives way to its 130.0, and the
  // typed 118 does not overwrite the engine's value.
  await expect(entry).toHaveCount(0);
  await expect(page.locator('zv-reading-row').first()).toContainText('130.0');
  expect(await pressure()).toBe(130);

  // A phone that hides its keyboard may leave the focus in the entry.
  const other = page.getByRole('spinbutton', { name: 'High Pressure' });
  await other.click();
  await page.keyboard.type('300');
  await page.evaluate(() => {
    const { data, source } = window.zelvora!.engine;
    data.pressure_condenser = 350;
    source.pressure_condenser = 'Fieldpiece';
  });
  // No Enter is pressed this time. An entry that is left idle must give way by itself within these
  // ten seconds.
  await page.clock.fastForward(10_000);
  await expect(other).toHaveCount(0);
  await expect(page.locator('zv-reading-row').nth(1)).toContainText('350.0');
});

test.describe('where a comma is the decimal sign', () => {
  test.use({ locale: 'de-DE' });

  test('it is typed and pasted as one', async ({ app, page }) => {
    await app.start();
    await page.getByRole('button', { name: 'Outdoor unit' }).click();
    await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
    const entry = page.getByRole('spinbutton').first();
    await entry.click();
    await page.keyboard.type('118,5');
    await expect(entry).toHaveValue('118.5');
    // Emptied first, so that the next text stands alone.
    await entry.fill('');
    // Inserts the whole text at once without key presses, as pasting does. The dot groups
    // thousands here and the comma is the decimal sign, so "1.118,5" is 1118.5.
    await page.keyboard.insertText('1.118,5');
    await expect(entry).toHaveValue('1118.5');
  });
});

test('what was typed is there again after the phone has ended the app, and is not left behind unasked', async ({
  app,
  page,
}) => {
  await app.start();
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'A/C System Test' }).first().click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await expect(page.locator('page-special-tests')).toBeVisible();
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  await page.getByRole('spinbutton').first().fill('118');
  await page.keyboard.press('Enter');
  // The page must not be closed before the reading is in the store, or there would be nothing to
  // find again.
  const kept = () => page.evaluate(() => window.zelvora!.engine.collaborators.store.get('typed_readings'));
  await expect.poll(kept).toMatchObject({ data: { pressure_evaporator: 118 } });

  // A page of the same context shares its storage, so it finds what the first one has written.
  const next = await page.context().newPage();
  // Closes the page without running its handlers for leaving, so the app gets no last chance there
  // to save.
  await page.close({ runBeforeUnload: false });
  await new App(next, app.cloud).open();
  // Until the records are back the screen may still turn to its first view.
  await next.getByRole('button', { name: /Low side 118/ }).waitFor();
  await next.getByRole('button', { name: 'Outdoor unit' }).click();
  await next.getByRole('button', { name: 'Outdoor Measurements' }).click();
  await expect(next.getByRole('spinbutton').first()).toHaveValue('118.0');
  await next.getByRole('button', { name: 'Close' }).click();
  await next.getByRole('tab', { name: 'Project' }).click();
  await next.locator('page-special-tests').getByRole('button', { name: 'Exit' }).click();
  const question = next.getByRole('alertdialog');
  await expect(question).toContainText('no saved test');
  // Its answers stay in reach on a phone on its side.
  await next.setViewportSize({ width: 568, height: 320 });
  // The list of buttons is taken at once, without waiting, so the dialog's text is awaited before
  // it. A ratio of 1 asks for the whole button to be visible.
  for (const answer of await question.getByRole('button').all()) await expect(answer).toBeInViewport({ ratio: 1 });
});

test('the question whose a guided charge is waits until the number is typed', async ({ app, page }) => {
  await app.start();
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  // Plants a guided charge that was begun 50 minutes ago, so that the app has reason to ask
  // whether it belongs to another system.
  await page.evaluate(() => {
    const { engine, vars } = window.zelvora!;
    const time = Date.now() - 50 * 60_000;
    engine.showChargeAirflow = true;
    vars.projects['staging'].guided_charge = { time, step: 7, live: false, by_approach: false, steps: {}, log: [-12] };
  });
  const entries = page.getByRole('spinbutton');
  const question = page.getByRole('alertdialog', { name: 'Another System?' });
  await entries.first().click();
  await page.keyboard.type('118');
  await page.keyboard.press('Enter');
  // The app looks each second whether the technician works again.
  await page.keyboard.type('131.5', { delay: 500 });
  await expect(entries.nth(1)).toHaveValue('131.5');
  await expect(question).toHaveCount(0);
  // Submitting ends the typing, and the question that was held back has to come now.
  await page.getByRole('button', { name: 'Submit' }).first().click();
  await expect(question).toBeVisible();
});
