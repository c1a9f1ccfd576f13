import { expect, test } from './app';
import { Phone } from './phone';

const PICTURE = 'src/images/unit 1.jpg';

test('on a phone, records and photos outlive the end of the app, and a refusal says what to do', async ({
  app,
  page,
}) => {
  const phone = new Phone(page);
  await phone.connect();
  await app.open();
  await app.closeWelcome();
  await app.signIn();

  await page.getByRole('tab', { name: 'Project' }).click();
  await page.getByRole('button', { name: 'A/C System Test' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.getByRole('button', { name: /Photo Documentation/ }).click();

  const takePhoto = async () => {
    await page.getByRole('button', { name: 'Add Photo' }).click();
    await page.getByRole('button', { name: 'Camera', exact: true }).click();
  };
  phone.answers['Camera.getPhoto'] = () => Promise.reject(new Error('User denied access to camera'));
  await takePhoto();
  await expect(page.getByRole('alertdialog')).toContainText('allow the camera');
  await phone.goBack();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  const opened = new Promise((resolve) => (phone.answers['Camera.getPhoto'] = () => new Promise(() => resolve(0))));
  await takePhoto();
  await opened;
  phone.answers['Filesystem.getUri'] = ({ path }) => ({ uri: `file:///data/${String(path)}` });
  await page.route('**/_capacitor_file_/**', (route) => route.fulfill({ path: PICTURE }));
  const photo = { pluginId: 'Camera', success: true, data: { path: 'file:///cache/1.jpg' } };
  await phone.restart({ 'App.appRestoredResult': photo });
  await expect(page.getByText('Your last photo has been saved.')).toBeVisible();

  await page.getByRole('tab', { name: 'Project' }).click();
  await page.getByRole('button', { name: /Photo Documentation/ }).click();
  await expect(page.locator('zv-photo-strip img')).toHaveCount(1);
  await phone.goBack();
  await expect(page.getByRole('button', { name: /Photo Documentation/ })).toBeVisible();
});
