/*
 * Follows a company logo between the device and a test cloud. `start` loads the profile and with
 * it the logo, `choose` puts a new file name into `vars`, and `cloud.logo.replace` sends that
 * file; the tests then compare `vars` with what the cloud holds. The shared `test` is made anew
 * before each test and already has logo 801 loaded.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../local/cloud/cloud.fixture';
import { skipPauses } from '../../../local/cloud/phones.fixture';

let test: CloudForTests;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  // A user whose company has a logo.
  test = await cloudForTests({ user: 'everything@example.com' });
  await start();
});
afterEach(async () => {
  await test.close();
  vi.restoreAllMocks();
});

/** As at each start, with what was stored. */
async function start(): Promise<void> {
  const { cloud, vars } = test;
  // `whoAmI` compares this id before and after its request. Undefined both times counts as
  // unchanged, so the logo is loaded again.
  vars.photo_company_logo_id = undefined;
  vars.profile = {};
  vars.profile = await cloud.whoAmI();
}

/** Chooses a logo, as the photo manager does. */
function choose(fileName: string) {
  test.vars.photo_company_logo = fileName;
  return { fileName };
}

/** The upload doesn't wait until the old logo has been deleted. */
const expectInCloud = (logo: object) =>
  vi.waitFor(async () => {
    const files = await test.held('files');
    // The array must match in length, so this keeps retrying until the old logo is gone and the
    // new one is the company's only file.
    expect(files.filter(({ owner }) => owner === 'companies/4')).toMatchObject([{ ...logo, uploaded: true }]);
  });

it('replaces the logo in the cloud by the last one chosen, and loads it from there at the next start', async () => {
  const { cloud, vars } = test;
  expect(vars).toMatchObject({ photo_company_logo: 'company_logo', photo_company_logo_id: 801 });
  await cloud.logo.replace(undefined);
  expect(await test.sent()).toEqual([]);
  // Both start without waiting for each other, so the second choice arrives before the first is
  // done.
  await Promise.all([cloud.logo.replace(choose('first.jpg')), cloud.logo.replace(choose('last.jpg'))]);
  await expectInCloud({ id: vars.photo_company_logo_id });
  expect(test.getBase64).toHaveBeenLastCalledWith('last.jpg', 'company_logo');
  await start();
  expect(vars.photo_company_logo).toBe('company_logo');
});

it('sends a logo that is chosen while an earlier one is on its way', async () => {
  const { cloud, getBase64, vars } = test;
  const read = getBase64.getMockImplementation()!;
  let second = Promise.resolve();
  getBase64.mockImplementationOnce(async (...photo) => {
    second = cloud.logo.replace(choose('second.jpg'));
    // Holds the first logo's reading back until the second is noted as unsent, so that the two
    // surely overlap.
    await vi.waitFor(async () => expect(await cloud.logo.unsent()).toBe('second.jpg'));
    return read(...photo);
  });
  await cloud.logo.replace(choose('first.jpg'));
  await second;
  expect(getBase64).toHaveBeenLastCalledWith('second.jpg', 'company_logo');
  await expectInCloud({ id: vars.photo_company_logo_id });
  expect(await cloud.logo.unsent()).toBeNull();
});

it.each([
  ['the app has not heard of', undefined],
  ['a colleague has replaced since', 800],
])('replaces a logo that %s', async (_, known) => {
  const { cloud, vars } = test;
  // The cloud holds logo 801, so neither value names the file that has to go.
  vars.photo_company_logo_id = known;
  await cloud.logo.replace(choose('new.jpg'));
  await expectInCloud({ id: vars.photo_company_logo_id, type: 'image/jpeg' });
});

it('keeps a new logo, though the cloud has told of the old one before, and answers late', async () => {
  const { cloud, services, vars } = test;
  const send = services.web.send.bind(services.web);
  vars.photo_company_logo_id = undefined;
  let answer = (): void => undefined;
  services.web.send = async (request) => {
    const reply = await send(request);
    // Only the first request is held back. Restoring `send` here lets the upload through, and
    // tells the wait below that the old answer has been fetched but not yet handed over.
    services.web.send = send;
    await new Promise<void>((resolve) => (answer = resolve));
    return reply;
  };
  const asked = cloud.whoAmI();
  await vi.waitFor(() => expect(services.web.send).toBe(send));
  await cloud.logo.replace(choose('new.jpg'));
  answer();
  await asked;
  // The upload changed the logo's id while `whoAmI` waited, so `whoAmI` returns before it
  // downloads the old logo over the new one.
  expect(vars.photo_company_logo).toBe('new.jpg');
});

it("does not send a logo for the next user's company", async () => {
  const { cloud, vars } = test;
  const read = test.getBase64.getMockImplementation()!;
  test.getBase64.mockImplementationOnce(async (...photo) => {
    // The user changes while the picture is being read, after `replace` has begun for the previous
    // user's company.
    await test.signIn('technician@example.com');
    vars.profile = { zv_company: { id: 1 } };
    return read(...photo);
  });
  await cloud.logo.replace(choose('new.jpg'));
  expect(await test.sent('technician@example.com')).toEqual([]);
});

it.each(['back', 'start'])('keeps a logo that is chosen without a network, and sends it later (%s)', async (when) => {
  const { cloud, network, told, vars } = test;
  network.type = () => 'none';
  await cloud.logo.replace(choose('new.jpg'));
  expect(told).toEqual(['No Connection: Make sure you are connected to the Internet.']);
  network.type = () => 'wifi';
  if (when === 'back') network.changes.next('back');
  else {
    await start();
    // As a logo is still unsent, `whoAmI` takes over the cloud's id 801 but downloads nothing, so
    // the chosen file keeps its place.
    expect(vars).toMatchObject({ photo_company_logo: 'new.jpg', photo_company_logo_id: 801 });
    // `whoAmI` doesn't send a waiting logo itself; the client does so only when the network comes
    // back.
    void cloud.logo.sendRest();
  }
  await vi.waitFor(() => expect(vars.photo_company_logo_id).toBeGreaterThan(801));
  await expectInCloud({ id: vars.photo_company_logo_id, type: 'image/jpeg' });
  expect(told).toHaveLength(1);
  const sent = (await test.sent()).length;
  // Once sent, the logo no longer waits, so another call must add no request.
  await cloud.logo.sendRest();
  expect(await test.sent()).toHaveLength(sent);
});
