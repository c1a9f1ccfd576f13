/*
 * Drives the local cloud over real HTTP, from signing in to records, files, maps and ordered
 * failures. One server on a free port serves the whole file. Before each test its data are reset
 * and the technician signs in, which fills the shared token that call sends by default. Some tests
 * replace that token to act as someone else, and the next reset and sign-in undo it. Because
 * server and token are shared, the tests must run one after another.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { startCloud, type LocalCloud } from './server.mjs';

/**
 * Given to the server and sent in each sign-in; the two must agree or every token request is
 * refused.
 */
const clientSecret = 'local'.repeat(8);
let cloud: LocalCloud;
let token = '';

/**
 * One shape for several kinds of answer: record calls fill status and data, a sign-in fills
 * access_token, and the router's own refusals carry just a message.
 */
interface Answer {
  status: number;
  body: { status?: string; message?: string; access_token?: string; data?: { id: number } & Record<string, unknown> };
}

/**
 * The default is read at each call, so it follows the current token. Pass '' to send no
 * Authorization header; undefined would bring the default back.
 */
async function call(method: string, path: string, body?: unknown, bearer = token): Promise<Answer> {
  const reply = await fetch(cloud.address + path, {
    method,
    headers: { 'Content-Type': 'application/json', ...(bearer && { Authorization: `Bearer ${bearer}` }) },
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  // Fails on an answer that is not JSON, so pictures and uploaded files are fetched directly.
  return { status: reply.status, body: await reply.json() };
}
const post = (path: string, body: unknown) => call('POST', path, body);

/**
 * client_id has to be a number equal to the server's default of 2; the text '2' is refused, as a
 * case below shows.
 */
const grant = { grant_type: 'password', client_id: 2, client_secret: clientSecret, scope: '*' };
/**
 * `more` is spread last so that a case can replace any field of the grant. The empty bearer keeps
 * an earlier token out of the request.
 */
const signIn = (username: string, password = 'zelvora', more = {}) =>
  call('POST', '/oauth/token', { ...grant, username, password, ...more }, '');

const person = {
  email: 'new@example.com',
  password: 'secret1',
  company: 'Cool Air',
  name: 'Ann Lee',
  first_name: 'Ann',
  last_name: 'Lee',
  mailing_list: 1,
  num_of_bt_tools: '3',
  techs_in_company: '2',
  use_velnor: false,
  tools_reimbursed: true,
};

beforeAll(async () => {
  // Port 0 takes any free port, so a cloud already running on 4380 does not get in the way.
  cloud = await startCloud({ port: 0, clientSecret });
});
afterAll(() => cloud.close());
beforeEach(async () => {
  // Reset comes before the sign-in: the last test expects that sign-in to be the first request
  // listed for the technician.
  await call('POST', '/control/reset', {});
  token = (await signIn('technician@example.com')).body.access_token ?? '';
});

describe('accounts', () => {
  it.each([
    ['a wrong password', 'technician@example.com', 'wrong-one', {}],
    ['an unknown address', 'nobody@example.com', 'zelvora', {}],
    ['a wrong client secret', 'technician@example.com', 'zelvora', { client_secret: 'x' }],
    ['a client id that is a text', 'technician@example.com', 'zelvora', { client_id: '2' }],
  ])('refuses %s', async (_, user, password, more) => {
    expect(await signIn(user, password, more)).toMatchObject({ status: 401, body: { message: expect.any(String) } });
  });

  it('refuses calls without a token that it gave', async () => {
    // Two ways to have no user: no header here, and an unknown token in the next line.
    expect((await call('GET', '/api/dt/users/whoami', undefined, '')).status).toBe(401);
    expect((await call('GET', '/api/dt/permissions', undefined, 'made-up')).status).toBe(401);
  });

  it('registers a person once, who can then sign in and has no special rights', async () => {
    expect((await post('/api/dt/register', person)).body.status).toBe('success');
    // The same address again is refused in the body.
    expect((await post('/api/dt/register', person)).body.status).toBe('error');
    const bearer = (await signIn(person.email, person.password)).body.access_token;
    // The list of rights comes bare, without the status and data around it that record calls have.
    expect((await call('GET', '/api/dt/permissions', undefined, bearer)).body).toEqual([]);
  });
});

describe('records', () => {
  // The least that a record needs: o_json as readable JSON text. It holds no record_key, so two
  // posts of it are not taken for one record sent twice.
  const record = { o_json: '{}' };
  // Gives undefined when the creation is refused; JSON.stringify then leaves the id out, and the
  // step that needs it is refused in turn.
  const make = async (path: string, body: object) => (await post(path, { ...record, ...body })).body.data?.id;

  it('takes a project from its customer to its tests, and changes it', async () => {
    // Owners come first: a site names its customer, equipment lies under a site, and a project
    // names both site and equipment.
    const zv_customer_id = await make('/api/dt/customers', {});
    const zv_site_id = await make('/api/dt/sites', { zv_customer_id });
    const zv_equipment_id = await make(`/api/dt/sites/${zv_site_id}/equipment`, {});
    const project = await make('/api/dt/projects', { zv_site_id, zv_equipment_id, n_status: 3 });
    expect(await make(`/api/dt/projects/${project}/tests`, {})).toBeTypeOf('number');
    // The owners are named again because an update is checked like a creation. n_status is left
    // out on purpose, to see whether it survives.
    await post(`/api/dt/projects/${project}/update`, { ...record, zv_site_id, zv_equipment_id, s_notes: 'leak' });
    const { body } = await call('GET', '/api/dt/projects');
    // n_status is still 3, so an update merges into the record. Arrays must match in length too,
    // so this is the company's one project.
    expect(body.data).toMatchObject({ data: [{ id: project, n_status: 3, s_notes: 'leak' }] });
  });

  // Each row stops at a different check. The unknown project is refused before its body is looked
  // at, and the site for its missing customer before its o_json.
  it.each([
    ['an update of an unknown project', '/api/dt/projects/5/update', record, 'No query results for project'],
    ['a record that is no JSON text', '/api/dt/customers', { o_json: {} }, 'Validation failed: o_json'],
    ['a site without a known customer', '/api/dt/sites', record, 'Validation failed: zv_customer_id'],
    ['equipment under an unknown site', '/api/dt/sites/5/equipment', record, 'No query results for sites'],
  ])('refuses %s with status 200', async (_, path, body, message) => {
    // Refusals of records travel as status 200; the error is in the body.
    expect(await post(path, body)).toEqual({ status: 200, body: { status: 'error', message } });
  });

  it("keeps one company's records from another's", async () => {
    const customer = await make('/api/dt/customers', {});
    // This user belongs to another company, so the customer's id is as unknown to them as one that
    // was never given.
    token = (await signIn('title24@example.com')).body.access_token ?? '';
    expect((await post(`/api/dt/customers/${customer}/update`, record)).body.status).toBe('error');
  });
});

describe('files', () => {
  const asked = async (path: string) =>
    (await post(path, {})).body.data as unknown as {
      upload_form_data: { attributes: { action: string }; inputs: Record<string, string> };
      image: { id: number };
    };
  // Keeps the order of the fields, which the upload depends on. No Content-Type is set, since
  // fetch must add the multipart boundary itself.
  const send = (action: string, fields: [string, string | Blob][]) => {
    const form = new FormData();
    for (const [name, value] of fields) form.append(name, value);
    return fetch(action, { method: 'POST', body: form });
  };
  const picture = new Blob(['logo'], { type: 'image/png' });
  const images = async () =>
    (
      (await call('GET', '/api/dt/users/whoami?s_profile_image=true')).body as unknown as {
        zv_company: { images: { id: number; s_expiring_signed_uri: string }[] };
      }
    ).zv_company.images;

  it('keeps a company logo that arrives with its form, until it is deleted', async () => {
    const { upload_form_data: form, image } = await asked('/api/dt/companies/1/images');
    const done = () => post(`/api/dt/images/${image.id}/set_uploaded`, { s_mime_type: 'image/png', s_label: '' });
    // Reporting the upload before the file has arrived is refused.
    expect((await done()).body.status).toBe('error');
    const fields = Object.entries(form.inputs);
    // The same fields with the file ahead of them give 403; the form's inputs have to come before
    // the file.
    expect((await send(form.attributes.action, [['file', picture], ...fields])).status).toBe(403);
    expect((await send(form.attributes.action, [...fields, ['file', picture]])).ok).toBe(true);
    expect((await done()).body.data).toEqual({ id: image.id });
    const [logo] = await images();
    expect(logo.id).toBe(image.id);
    // Fetched without a token: the address alone opens the picture.
    expect(await (await fetch(logo.s_expiring_signed_uri)).text()).toBe('logo');
    await call('DELETE', `/api/dt/images/${image.id}`);
    expect(await images()).toEqual([]);
  });

  it("gives no form for another company's records", async () => {
    expect((await post('/api/dt/companies/2/images', {})).body.status).toBe('error');
    expect((await post('/api/dt/sites/5/equipment/6/images', {})).body.status).toBe('error');
  });
});

// Browsers send no token with a preflight, so OPTIONS must be answered even for a path that needs
// one.
it('answers the preflight of a browser', async () => {
  const reply = await fetch(`${cloud.address}/api/dt/permissions`, { method: 'OPTIONS' });
  expect(reply.ok).toBe(true);
  expect(reply.headers.get('access-control-allow-origin')).toBe('*');
  expect(reply.headers.get('access-control-allow-headers')).toContain('authorization');
});

it('gives weather and elevation of a place', async () => {
  const weather = await call('GET', '/forecast/key/35.1,-90.05');
  expect(weather.body).toMatchObject({ currently: { temperature: expect.any(Number), humidity: expect.any(Number) } });
  const height = await call('GET', '/maps/api/elevation/json?locations=35.1,-90.05&key=key');
  expect(height.body).toMatchObject({ results: [{ elevation: expect.any(Number) }] });
  // What an app sends when it puts missing coordinates into the address.
  expect((await call('GET', '/forecast/key/undefined,undefined')).status).toBe(400);
});

describe('look-ups', () => {
  type Rows = { id: number; d_km_dist?: number; s_site_name?: string }[];
  const rows = async (path: string) => (await call('GET', path)).body.data as unknown as Rows;

  it('lists sites page by page, or the nearest ones first', async () => {
    const { body } = await call('GET', '/api/dt/sites?page=3');
    expect(body.data).toMatchObject({ current_page: 3, last_page: 3, data: { length: 4 } });
    // The doubled & makes an empty pair, which URLSearchParams skips. A site lies at exactly this
    // point, hence the distance 0.
    const near = await rows('/api/dt/sites/search?lat=41.41&&lng=-81.69');
    expect(near[0].d_km_dist).toBe(0);
    // toSorted copies, so the order received is compared with the sorted one. The defaults of 0
    // satisfy the optional type.
    expect(near.map((row) => row.d_km_dist)).toEqual(
      near.map((row) => row.d_km_dist).toSorted((a = 0, b = 0) => a - b),
    );
    const [site] = near;
    expect((await call('GET', `/api/dt/sites/${site.id}/equipment`)).body.data).toMatchObject({ current_page: 1 });
    expect((await call('GET', '/api/dt/sites/5/equipment')).body.status).toBe('error');
  });

  it('turns a job into a project once', async () => {
    token = (await signIn('everything@example.com')).body.access_token ?? '';
    const jobs = await call('GET', '/api/dt/third_party/projects?lat=41.4&lng=-81.7');
    const { id } = (jobs.body.data as unknown as { projects: Rows }).projects[0];
    const first = await post('/api/dt/projects/from_third_party', { id });
    expect(first.body.data).toMatchObject({ service_titan_job_id: id, zv_site: { zv_customer: expect.anything() } });
    // The same job again brings back the first project's id instead of a second project.
    const again = await post('/api/dt/projects/from_third_party', { id });
    expect(again.body).toMatchObject({ message: 'Project Already Exists', data: { id: first.body.data?.id } });
  });

  it('knows addresses and places, and where there are none', async () => {
    const address = async (query: string) =>
      (await call('GET', `/maps/api/geocode/json?key=key&${query}`)).body as unknown as {
        status: string;
        results: { formatted_address: string; geometry: { location: { lat: number; lng: number } } }[];
      };
    const { results } = await address('latlng=41.41,-81.69');
    expect(results[0].formatted_address).toMatch(/^\d+ .+, Cleveland, OH 44114, USA$/);
    // With no house number the place stays in the centre's row, and Main Street is column 0, so
    // this is Denver's own latitude.
    expect((await address('address=Main%20Street%20Denver')).results[0].geometry.location.lat).toBeCloseTo(39.74, 1);
    // 0,0 is more than five degrees from every town.
    expect((await address('latlng=0,0')).status).toBe('ZERO_RESULTS');
  });

  // Column 2 and row 3 exist at zoom 3, which has 8 tiles a side. The jpg asked for in the second
  // address is ignored; both come as PNG.
  it.each([
    '/maps/tiles/hybrid/3/2/3.png',
    '/maps/api/staticmap?maptype=hybrid&center=41.4,-81.7&zoom=19&markers=x&size=406x337&format=jpg&key=key',
  ])('draws %s', async (path) => {
    const reply = await fetch(cloud.address + path);
    expect(reply.headers.get('content-type')).toBe('image/png');
    // A PNG begins with byte 0x89, then the letters "PNG".
    expect(new Uint8Array(await reply.arrayBuffer()).slice(1, 4)).toEqual(new TextEncoder().encode('PNG'));
  });
});

it("follows an order for one user's next call, once, and lists what came in", async () => {
  const path = '/api/dt/permissions';
  await post('/control/next', { path, user: 'technician@example.com', reply: { status: 503, json: {} } });
  const other = (await signIn('title24@example.com')).body.access_token;
  // Another user's call to the same path passes and leaves the order waiting.
  expect((await call('GET', path, undefined, other)).status).toBe(200);
  expect((await call('GET', path)).status).toBe(503);
  expect((await call('GET', path)).status).toBe(200);
  const seen = await call('GET', '/control/requests?user=technician@example.com');
  // The technician's sign-in before the test, then the 503 and the 200; the other user's requests
  // and the control calls are not among them.
  expect(seen.body).toMatchObject([{ path: '/oauth/token' }, { path }, { path }]);
});
