/*
 * Signs users in, registers them and tells the app who they are, all on the in-memory records of
 * the local cloud. A sign-in leaves a random token in data.tokens, and userOf later turns the
 * token of a request's header back into its user. Handlers take the call and return a plain
 * answer, and the table at the end binds them to their paths.
 */
import { randomBytes } from 'node:crypto';
import { add } from './data.mjs';
import { imagesOf } from './files.mjs';

const findUser = (data, email) => data.users.find((user) => user.email.toLowerCase() === String(email).toLowerCase());

/** The user of an "Authorization: Bearer ..." header. */
export function userOf(data, authorization = '') {
  // An unknown token gives an undefined id, which matches no user, so the result is undefined and
  // not an error.
  const id = data.tokens.get(authorization.replace(/^Bearer /, ''));
  return data.users.find((user) => user.id === id);
}

function token({ body, data, client }) {
  const refused = (error, message) => ({ status: 401, json: { error, message } });
  // The client is checked before the user, so a wrong client secret gives invalid_client even when
  // the password is right.
  if (body?.client_id !== client.clientId || body.client_secret !== client.clientSecret)
    return refused('invalid_client', 'Client authentication failed');
  const user = findUser(data, body.username);
  if (body.grant_type !== 'password' || body.scope !== '*' || !user || user.password !== body.password)
    return refused('invalid_credentials', 'The user credentials were incorrect.');
  // The app is told 31536000 seconds, which is 365 days, but the map keeps no time: the token
  // holds until it is removed.
  const access_token = randomBytes(32).toString('hex');
  data.tokens.set(access_token, user.id);
  return { json: { token_type: 'Bearer', expires_in: 31536000, access_token } };
}

const MUST_HAVE = [
  'email',
  'password',
  'company',
  'name',
  'first_name',
  'last_name',
  'num_of_bt_tools',
  'techs_in_company',
];

function register({ body, data }) {
  const refused = (message) => ({ json: { status: 'error', message } });
  // Zero counts as given, so num_of_bt_tools: 0 passes, while an empty text, null or false is
  // missing.
  const missing = MUST_HAVE.filter((field) => !body?.[field] && body?.[field] !== 0);
  if (missing.length) return refused(`Validation failed: ${missing.join(', ')}`);
  if (![0, 1].includes(body.mailing_list)) return refused('Validation failed: mailing_list');
  if (typeof body.use_velnor !== 'boolean' || typeof body.tools_reimbursed !== 'boolean')
    return refused('Validation failed: use_velnor, tools_reimbursed');
  if (findUser(data, body.email)) return refused('The email has already been taken.');
  // The company comes first because the user needs its id. On fresh data, where lastId is 1000,
  // they become 1001 and 1002.
  const company = add(data, 'companies', { s_company_name: body.company });
  const user = add(data, 'users', {
    email: body.email,
    password: body.password,
    company_id: company.id,
    permissions: [],
    f_third_party_linked: 0,
    service_titan_id: null,
  });
  return { json: { status: 'success', message: '', data: { id: user.id } } };
}

function whoAmI(call) {
  const { id, email, f_third_party_linked, service_titan_id, company_id } = call.user;
  const company = call.data.companies.find((one) => one.id === company_id);
  // A function, so that the pictures are gathered only when the query asks for them.
  const images = () => imagesOf(call, `companies/${company_id}`);
  const zv_company = call.query.get('s_profile_image') === 'true' ? { ...company, images: images() } : company;
  return { json: { id, email, f_third_party_linked, service_titan_id, zv_company } };
}

export const accountRoutes = [
  ['POST', '/oauth/token', token, 'open'],
  ['POST', '/api/dt/register', register, 'open'],
  ['GET', '/api/dt/users/whoami', whoAmI],
  ['GET', '/api/dt/permissions', ({ user }) => ({ json: user.permissions })],
  [
    'GET',
    '/password/reset',
    () => ({ text: '<!doctype html><title>Reset Password</title><h1>Reset Password</h1>', type: 'text/html' }),
    'open',
  ],
];
