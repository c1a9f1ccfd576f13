/*
 * Checks the cloud data client against hand-made services, without a server or Angular's injector.
 * The `client` helper builds it around one stubbed `send`, which gives each request the same reply
 * unless a test overrides it, and hands back the stubs and the `vars` object where results are
 * looked for. The constructor itself asks for the open projects without waiting, so that request
 * goes through the same stub; some tests therefore look at the last calls, or clear the record
 * first.
 */
import { EMPTY } from 'rxjs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { WebReply, WebRequest } from '../../platform/web-client';
import { CloudDataCallsProvider } from './cloud-data-calls';
import type { CloudServices } from './transport';

function client(reply: object, { tokens = { access_token: 'abc' } as unknown, network = 'wifi' } = {}) {
  const send = vi.fn(async (_request: WebRequest): Promise<WebReply> => ({ status: 200, text: JSON.stringify(reply) }));
  const tell = vi.fn(async () => undefined);
  const write = vi.fn(async () => undefined);
  const vars: Partial<CloudServices['vars']> = { cloudURL: 'http://cloud', projects: {} };
  const services = {
    web: { send },
    store: { get: async (key: string) => (key === 'auth_tokens' ? tokens : null) },
    network: { type: () => network, changes: EMPTY },
    dialogs: { tell },
    files: { write },
    vars,
  } as unknown as CloudServices;
  // Throws when called, so building the client must only pass these two on, not use them.
  const absent = () => {
    throw new Error('Not needed here');
  };
  const cloud = new CloudDataCallsProvider(services, { photos: absent, engine: absent });
  return { cloud, send, tell, write, vars };
}

const JOBS = '/api/dt/projects/from_third_party';
const exists = { status: 'error', message: 'Project Already Exists', data: { id: 4 } };

afterEach(() => void vi.useRealTimers());

describe('calls', () => {
  it('resolve with the whole reply, and carry the token', async () => {
    const { cloud, send } = client({ data: { id: 4 } });
    expect(await cloud.apiCallPOST('/api/dt/sites', { lat: '0' })).toEqual({ data: { id: 4 } });
    expect(send.mock.lastCall?.[0]).toMatchObject({
      method: 'POST',
      address: 'http://cloud/api/dt/sites',
      headers: { Authorization: 'Bearer abc', 'Content-Type': 'application/json' },
      json: { lat: '0' },
    });
  });

  it("reject with a refusal's text, but for a job that is a project already", async () => {
    const { cloud } = client(exists);
    // The stub answers with HTTP 200, so the refusal is read from the body. It rejects with the
    // bare text instead of an `Error`, hence `toBe`.
    await expect(cloud.apiCallPOST('/api/dt/sites', {})).rejects.toBe('Project Already Exists');
    // The same path, but a GET: the exception for an existing project holds for the POST below.
    await expect(cloud.apiCallGET(JOBS)).rejects.toBe('Project Already Exists');
    expect(await cloud.apiCallPOST(JOBS, {})).toEqual(exists);
  });

  it.each([null, { _body: '<html>' }])(
    'send nothing and stay silent before anyone has signed in (%j)',
    async (tokens) => {
      const { cloud, send, tell } = client({}, { tokens });
      await expect(cloud.apiCallGET('/api/dt/sites')).rejects.toThrow();
      // Resolves where `apiCallGET` rejects, because `getProjects` catches `NotSignedIn` itself.
      await cloud.getProjects();
      expect(send).not.toHaveBeenCalled();
      expect(tell).not.toHaveBeenCalled();
    },
  );
});

it('keeps the open projects of the last list that was not empty', async () => {
  // Ids 0 to 3 get the statuses 1, 2, 1, 3. Only status 1 counts as open, which leaves ids 0 and
  // 2.
  const { cloud, send } = client({ data: { data: [1, 2, 1, 3].map((n_status, id) => ({ id, n_status })) } });
  await cloud.getProjects();
  expect(cloud.projects_open).toMatchObject([{ id: 0 }, { id: 2 }]);
  send.mockResolvedValue({ status: 200, text: '{"data":{"data":[]}}' });
  await cloud.getProjects();
  expect(cloud.projects_open).toHaveLength(2);
});

it('tells the office later of a project that was started without a network, and does not offer it again', async () => {
  const open = { n_status: 1, project_id: 'P1', json_object: { city: 'Reno' } };
  const { cloud, send, vars } = client({ data: { data: [open] } });
  await cloud.getProjects();
  expect(cloud.projects_open).toEqual([open]);
  // The device now holds a project with the office's `project_id`, which is what marks P1 as
  // started.
  vars.projects = { new: { project_id: 'P1' } };
  const told = () => send.mock.calls.map(([call]) => call as { json?: object }).filter(({ json }) => json);
  // Fails just the next request, the POST of the start. `saveProject` then gives false and P1
  // leaves `startsTold`, so a later list may try again.
  send.mockRejectedValueOnce(new Error('No network'));
  vi.spyOn(console, 'warn').mockReturnValue();
  await cloud.startOpenProject(open);
  send.mockClear();
  // This list finds P1 started but untold, and sends the POST without waiting for it. P1 enters
  // `startsTold` before that request goes out, so neither the next list nor the one that
  // `saveProject` loads after its success sends another.
  await cloud.getProjects();
  await cloud.getProjects();
  expect(cloud.projects_open).toEqual([]);
  // Arrays must match in length too, so this also shows that one POST went out, not two.
  expect(told()).toMatchObject([{ json: { project_id: 'P1', json_object: { city: 'Reno' }, status: 'In Progress' } }]);
});

it('asks for no profile without a network', async () => {
  const { cloud, send, tell } = client({}, { network: 'none' });
  send.mockClear();
  await expect(cloud.whoAmI()).rejects.toBe('No Internet Connection');
  expect(tell).toHaveBeenCalledWith('No Connection', expect.any(String), 'Dismiss');
});

it('takes the profile of a user without a company, but not an answer that says nothing', async () => {
  // A field whose value is 0 still makes an answer; the empty object below is refused.
  expect(await client({ f_third_party_linked: 0 }).cloud.askWhoAmI()).toEqual({ f_third_party_linked: 0 });
  await expect(client({}).cloud.askWhoAmI()).rejects.toThrow('no user');
});

describe('the company logo', () => {
  const profile = { zv_company: { id: 3, images: [{ id: 8, s_expiring_signed_uri: 'http://files/8?signed' }] } };
  const picture = new Blob(['logo']);

  it('comes with the profile, from an address that gets no token', async () => {
    const { cloud, send, write, vars } = client(profile);
    // Bytes come only for a request that wants them, so the profile and the picture can share one
    // stub.
    send.mockImplementation(async ({ want }) => ({
      status: 200,
      text: JSON.stringify(profile),
      bytes: want && picture,
    }));
    expect(await cloud.whoAmI()).toEqual(profile);
    expect(send.mock.lastCall?.[0]).toEqual({ method: 'GET', address: 'http://files/8?signed', want: 'bytes' });
    expect(write).toHaveBeenCalledWith('data', 'company_logo', picture);
    expect(vars).toMatchObject({ photo_company_logo: 'company_logo', photo_company_logo_id: 8 });
  });

  it('stays as it is when the new one cannot be had, or the user has changed', async () => {
    const { cloud, write, vars } = client(profile);
    vi.spyOn(console, 'warn').mockReturnValue();
    // The stub's reply has no `bytes`, so `fetchPhoto` throws; `whoAmI` logs that and still gives
    // the profile.
    expect(await cloud.whoAmI()).toEqual(profile);
    const asked = cloud.whoAmI();
    // `whoAmI` notes the user before its first wait, so this change comes before it handles the
    // answer.
    vars.username = 'another';
    await asked;
    expect(write).not.toHaveBeenCalled();
    expect(vars).not.toHaveProperty('photo_company_logo');
  });

  it('goes up in three moves', async () => {
    vi.useFakeTimers();
    const inputs = { key: 'a/8', Policy: 'p', 'X-Amz-Signature': 's' };
    // One reply serves all three requests. The caller gets id 9, while image id 8 goes into the
    // `set_uploaded` address.
    const { cloud, send, vars } = client({
      data: { id: 9, image: { id: 8 }, upload_form_data: { attributes: { action: 'http://files' }, inputs } },
    });
    vars.profile = profile;
    const id = cloud.createTmpForCompanyLogo('data:image/png;base64,bG9nbw==');
    // Fake time passes only when moved on. One second stays well below the 20 s of the watchdog
    // that runs meanwhile.
    await vi.advanceTimersByTimeAsync(1000);
    expect(await id).toBe(9);
    const [form, storage, done] = send.mock.calls.slice(-3).map(([request]) => request);
    expect(form.address).toBe('http://cloud/api/dt/companies/3/images');
    expect(storage).toMatchObject({ method: 'POST', address: 'http://files' });
    expect(storage.headers).toBeUndefined();
    expect(storage.parts?.[0]).toEqual(['key', 'a/8']);
    // S3 ignores form fields that follow the file, so the file must be the last part.
    const [name, file] = storage.parts?.at(-1) ?? [];
    expect([name, (file as Blob).type, await (file as Blob).text()]).toEqual(['file', 'image/png', 'logo']);
    expect(done).toMatchObject({
      address: 'http://cloud/api/dt/images/8/set_uploaded',
      json: { s_mime_type: 'image/png', s_label: '' },
    });
    expect(cloud.timeout).toBeUndefined();
  });
});

it('runs one watchdog for all calls: 20 s from the last start, and the first to end stops it', async () => {
  vi.useFakeTimers();
  const { cloud, tell } = client({});
  const close = vi.fn(async () => undefined);
  cloud.loading = { say: () => undefined, close };
  cloud.setTimeoutForApiCall();
  await vi.advanceTimersByTimeAsync(15_000);
  cloud.setTimeoutForApiCall();
  // The start at 15 s has moved the alarm from 20 s to 35 s: at 34.999 s nothing has been told,
  // and one millisecond later it fires.
  await vi.advanceTimersByTimeAsync(19_999);
  expect(tell).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(tell).toHaveBeenCalledWith('Request Timed Out', expect.any(String), 'Dismiss');
  expect(close).toHaveBeenCalledOnce();
  cloud.setTimeoutForApiCall();
  cloud.clearTimeoutForApiCall();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(tell).toHaveBeenCalledOnce();
});
