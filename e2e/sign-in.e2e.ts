/*
 * Covers signing in, the ways it can fail, and a start with an unreliable network. Before each
 * test the app is opened and its welcome closed, which leaves the sign-in form on screen. Failures
 * are brought about from outside, by a prepared reply of the cloud, by an offline context or by
 * scripts that do not load, and the tests then look at what the user sees.
 */
import { expect, test } from './app';
import type {} from '../src/main.local';

test.beforeEach(async ({ app }) => {
  await app.open();
  await app.closeWelcome();
});

test('a technician signs in and is still signed in after a restart', async ({ app, page }) => {
  await app.signIn();
  await expect(page.getByRole('tab')).toHaveCount(5);
  await page.reload();
  await expect(page.getByRole('tab', { name: 'Toolbox' })).toBeVisible();
  await expect(page.getByPlaceholder('Password')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'I Understand and Accept' })).toHaveCount(0);
});

test('what the phone fills in by itself counts as typed', async ({ page }) => {
  for (const [field, text] of [
    ['Email', 'technician@example.com'],
    ['Password', 'zelvora'],
  ])
    await page.getByPlaceholder(field).evaluate((entry, value) => {
      // Sets the value and sends a lone `input` event without any key events, so a form that
      // waited for keys would take the entries for empty.
      (entry as HTMLInputElement).value = value;
      entry.dispatchEvent(new Event('input', { bubbles: true }));
    }, text);
  await page.getByRole('button', { name: 'Login' }).click();
  await expect(page.getByRole('button', { name: 'I Understand and Accept' })).toBeVisible();
});

// The second case answers with status 200 but in HTML, so a good status alone must not count as
// signed in.
for (const { what, reply } of [
  { what: 'a wrong password', reply: { status: 401, json: {} } },
  { what: 'a Wi-Fi log-in page', reply: { status: 200, text: '<html></html>' } },
  { what: 'no connection', reply: null },
]) {
  test(`${what} signs nobody in and leaves the entries`, async ({ app, page }) => {
    // The prepared reply has to be in place before the form is sent.
    if (reply) await app.control('next', { path: '/oauth/token', reply });
    else await page.context().setOffline(true);
    await app.fillIn('technician@example.com', 'zelvora');
    await expect(page.getByRole('alertdialog')).toContainText('Please Try Again');
    await expect(page.getByPlaceholder('Email')).toHaveValue('technician@example.com');
    await expect(page.getByPlaceholder('Password')).toHaveValue('zelvora');
    await expect(page.getByRole('tab')).toHaveCount(0);
  });
}

test('a start that loses its network goes on when it is back; a page that cannot come leaves no empty modal', async ({
  app,
  page,
}) => {
  const firstPage = await page.evaluate(async () => {
    // The script with the first page is found by a text it contains, because its file name is not
    // known beforehand.
    for (const { name } of performance.getEntriesByType('resource'))
      if (/chunk-.*js$/.test(name) && (await (await fetch(name)).text()).includes('Forgot password?')) return name;
    throw new Error('No script holds the first page');
  });
  await page.route(firstPage, (route) => route.abort());
  await page.reload();
  await expect(page.getByText('Waiting for the network...')).toBeVisible();
  // There is no reload after this: the waiting app has to try again by itself.
  await page.unroute(firstPage);
  await app.signIn();

  await page.getByRole('button', { name: 'About and account' }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // From here on no script can be loaded, so a modal whose code is still to come cannot be shown
  // and must not leave its frame behind.
  await page.route('**/*.js', (route) => route.abort());
  await page.evaluate(() => window.zelvora!.navigation.modal('BeltSizeCalculatorModal'));
  await expect(page.locator('ion-modal')).toHaveCount(0);
});
