/*
 * Two tests run the app against the simulated phone and change its plugin answers as they go: a
 * refusal, an unreadable picture, a call left open while the app ends. They check that the user is
 * told what happened and that a photo taken just before the end is still saved.
 */
import { expect, test } from './app';

test('on a phone, records and photos outlive the end of the app, and a refusal says what to do', async ({
  app,
  page,
  phone,
}) => {
  await app.start();

  await page.getByRole('tab', { name: 'Project' }).click();
  await page.getByRole('button', { name: 'A/C System Test' }).click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.getByRole('button', { name: /Photo Documentation/ }).click();

  const takePhoto = async (source = 'Camera') => {
    await page.getByRole('button', { name: 'Add Photo' }).click();
    await page.getByRole('button', { name: source, exact: true }).click();
  };
  phone.refuse('Camera.getPhoto', 'User denied access to camera');
  await takePhoto();
  await expect(page.getByRole('alertdialog')).toContainText('allow the camera');
  await phone.goBack();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);

  // The file exists, but its four bytes are no picture. The message must therefore come from
  // reading the image, not from a missing file.
  phone.answers['Camera.getPhoto'] = () => ({ path: phone.picture(Buffer.from('HEIC')) });
  await takePhoto('Library');
  await expect(page.getByText('The photo cannot be read.')).toBeVisible();
  await expect(page.locator('zv-photo-strip img')).toHaveCount(0);

  // The wait has to be set up before the tap, since it works by replacing the camera's answer.
  // `goOn` is not called, so the camera is still open when the app ends.
  const opened = phone.asked('Camera.getPhoto');
  await takePhoto();
  await opened;
  // The picture is stored among the phone's files now and outlives the restart. The new app learns
  // its path from the restored result alone, as the call that asked for it is gone.
  const photo = { pluginId: 'Camera', success: true, data: { path: phone.picture() } };
  await phone.restart({ 'App.appRestoredResult': photo });
  await expect(page.getByText('Your last photo has been saved.')).toBeVisible();

  await page.getByRole('tab', { name: 'Project' }).click();
  await page.getByRole('button', { name: /Photo Documentation/ }).click();
  await expect(page.locator('zv-photo-strip img')).toHaveCount(1);
  await phone.goBack();
  await expect(page.getByRole('button', { name: /Photo Documentation/ })).toBeVisible();
});

test('a manual that no app of the phone can show says so', async ({ app, page, phone }) => {
  await app.start();
  // The third argument becomes the `code` of the error that the app receives beside the message.
  phone.refuse('FileOpener.open', 'Activity not found', '8');
  await page.getByRole('button', { name: 'About and account' }).click();
  await page.getByRole('button', { name: 'User Manual' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Cannot Open');
});
