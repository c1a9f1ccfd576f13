// What tests steer the service with. Paths outside the service's own:
//   POST /control/reset     the starting records again
//   POST /control/records   {kind, record}: adds a record, for example a user
//   POST /control/correct   {kind, id, record}: what the company's office writes over one
//   POST /control/lose      {kind, id}: loses one
//   POST /control/expire    every sign-in: calls are refused with 401 until the user signs in again
//   POST /control/next      an order for the next call to a path, see takeOrder
//   GET  /control/records   what the service holds; ?kind=sites, and &company=4 for one company's alone
//   GET  /control/requests  what came in; ?user=EMAIL for one user's alone
import { add, startingData } from './data.mjs';

const ok = { json: { status: 'success' } };
const isControl = (path) => path.startsWith('/control/');

/** Whose request it is: by its token, or by the name that it signs in or registers with. */
const sender = ({ user, body }) => user?.email ?? body?.username ?? body?.email ?? null;

/**
 * Notes a request, and gives the first order that waits for it:
 * `{path, method?, user?}` choose the request; `wait` (ms) delays the answer, `drop` breaks the connection before the
 * service has done anything, `lose` when it has done all but answer, `refuse` (text) is a refusal in the service's
 * form, `reply` ({status?, json?, text?, type?}) any other answer.
 */
export function takeOrder(call, headers) {
  if (isControl(call.path)) return undefined;
  const { method, path, query, body, data } = call;
  const user = sender(call);
  const { accept, 'content-type': contentType } = headers;
  data.requests.push({
    method,
    path,
    query: query.toString(),
    accept,
    contentType,
    authorised: !!call.user,
    user,
    body,
  });

  const index = data.orders.findIndex(
    (order) => order.path === path && (order.method ?? method) === method && (order.user ?? user) === user,
  );
  if (index < 0) return undefined;
  const [order] = data.orders.splice(index, 1);
  return order.refuse === undefined ? order : { ...order, reply: { json: { status: 'error', message: order.refuse } } };
}

function addRecord({ body, data }) {
  if (!Array.isArray(data[body?.kind])) return { status: 400, json: { message: 'Unknown kind of record.' } };
  return { json: add(data, body.kind, body.record) };
}

function lose({ body, data }) {
  data[body.kind] = data[body.kind].filter(({ id }) => id !== body.id);
  return ok;
}

function correct({ body, data }) {
  const held = data[body.kind].find(({ id }) => id === body.id);
  return { json: Object.assign(held, body.record) };
}

function records({ data, query }) {
  const company = query.get('company');
  const held = data[query.get('kind')];
  if (!Array.isArray(held)) return { status: 400, json: { message: 'Unknown kind of record.' } };
  return { json: held.filter(({ company_id }) => company === null || String(company_id) === company) };
}

function requests({ data, query }) {
  const user = query.get('user');
  return { json: data.requests.filter((request) => user === null || request.user === user) };
}

export const controlRoutes = [
  ['POST', '/control/reset', ({ data }) => (Object.assign(data, startingData()), ok), 'open'],
  ['POST', '/control/records', addRecord, 'open'],
  ['GET', '/control/records', records, 'open'],
  ['POST', '/control/correct', correct, 'open'],
  ['POST', '/control/lose', lose, 'open'],
  ['POST', '/control/expire', ({ data }) => (data.tokens.clear(), ok), 'open'],
  ['POST', '/control/next', ({ body, data }) => (data.orders.push(body), ok), 'open'],
  ['GET', '/control/requests', requests, 'open'],
];
