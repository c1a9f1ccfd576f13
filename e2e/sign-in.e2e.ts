import { expect, test } from './app';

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

for (const { what, before } of [
  { what: 'a wrong password', before: { path: '/oauth/token', reply: { status: 401, json: {} } } },
  { what: 'a Wi-Fi log-in page', before: { path: '/oauth/token', reply: { status: 200, text: '<html></html>' } } },
  { what: 'a broken connection', before: { path: '/oauth/token', drop: true } },
]) {
  test(`${what} signs nobody in and leaves the entries`, async ({ app, page }) => {
    await app.control('next', before);
    await app.fillIn('technician@example.com', 'zelvora');
    await expect(page.getByRole('alertdialog')).toBeVisible();
    await expect(page.getByPlaceholder('Email')).toHaveValue('technician@example.com');
    await expect(page.getByPlaceholder('Password')).toHaveValue('zelvora');
    await expect(page.getByRole('tab')).toHaveCount(0);
  });
}
