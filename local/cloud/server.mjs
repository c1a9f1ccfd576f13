// The cloud service as far as the app uses it, with its records in memory: node local/cloud/server.mjs --port 4380
import { createServer } from 'node:http';
import { parseArgs } from 'node:util';
import { accountRoutes, userOf } from './accounts.mjs';
import { controlRoutes, takeOrder } from './control.mjs';
import { startingData } from './data.mjs';
import { fileRoutes } from './files.mjs';
import { jobRoutes } from './jobs.mjs';
import { lookUpRoutes } from './look-ups.mjs';
import { mapRoutes } from './maps.mjs';
import { olderRoutes } from './older-calls.mjs';
import { recordRoutes } from './records.mjs';
import { streamRoutes } from './streams.mjs';
import { submissionRoutes } from './submissions.mjs';
import { followThermostat, thermostatRoutes } from './thermostat.mjs';
import { weatherRoutes } from './weather.mjs';

/**
 * @typedef {object} Call
 * @property {string} method
 * @property {string} path
 * @property {string[]} ids the parts of the path that stand for `{}` in the route
 * @property {URLSearchParams} query
 * @property {any} body
 * @property {string} [authorization] the header as it came
 * @property {any} user whose token came with the request
 * @property {any} data
 * @property {string} origin of the cloud's own addresses
 * @property {{clientId: number, clientSecret: string}} client the app that may ask for tokens
 *
 * @typedef {{status?: number, json?: unknown, text?: string | Buffer, type?: string}} Reply
 * @typedef {[method: string, path: string, answer: (call: Call) => Reply | Promise<Reply>, access?: 'open']} Route
 */

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
  'Access-Control-Allow-Headers': 'authorization, content-type, accept, enctype',
  'Access-Control-Max-Age': '600',
};

/** @type {Route[]} */
const routes = [
  ...accountRoutes,
  ...recordRoutes,
  ...lookUpRoutes,
  ...fileRoutes,
  ...submissionRoutes,
  ...jobRoutes,
  ...olderRoutes,
  ...mapRoutes,
  ...weatherRoutes,
  ...thermostatRoutes,
  ...streamRoutes,
  ...controlRoutes,
];
const table = routes.map(([method, path, answer, access]) => ({
  method,
  pattern: new RegExp(`^${path.replaceAll('{}', '([^/]+)')}$`),
  answer,
  open: access === 'open',
}));

async function readBody(request) {
  const pieces = [];
  for await (const piece of request) pieces.push(piece);
  const bytes = Buffer.concat(pieces);
  const type = request.headers['content-type'] ?? '';
  if (type.startsWith('multipart/')) return new Response(bytes, { headers: { 'Content-Type': type } }).formData();
  if (type.startsWith('application/x-www-form-urlencoded')) return new URLSearchParams(bytes.toString('utf8'));
  return bytes.length ? JSON.parse(bytes.toString('utf8')) : undefined;
}

/** @returns {Reply | Promise<Reply>} */
function answer(call) {
  const here = table.map((route) => ({ ...route, found: route.pattern.exec(call.path) })).filter(({ found }) => found);
  const route = here.find(({ method }) => method === call.method);
  if (!route) return { status: here.length ? 405 : 404, json: { message: 'Not found.' } };
  if (!route.open && !call.user) return { status: 401, json: { message: 'Unauthenticated.' } };
  return route.answer({ ...call, ids: route.found.slice(1).map(decodeURIComponent) });
}

/**
 * @param {{port?: number, clientId?: number, clientSecret?: string, reusesConnections?: boolean}} [options] port 0 takes
 * any free one
 * @returns {Promise<{address: string, close: () => Promise<void>}>}
 */
export async function startCloud({
  port = 4380,
  clientId = 2,
  clientSecret = 'local'.repeat(8),
  reusesConnections = true,
} = {}) {
  const data = startingData();
  const client = { clientId, clientSecret };
  const waiting = new Set();

  const server = createServer(async (request, response) => {
    // A client sends a request again by itself when a connection breaks that it had used before.
    if (!reusesConnections) response.shouldKeepAlive = false;
    const send = ({ status = 200, json, text = JSON.stringify(json), type = 'application/json' }) =>
      response.writeHead(status, { ...CORS, 'Content-Type': type }).end(text);
    if (request.method === 'OPTIONS') return response.writeHead(204, CORS).end();

    let url, body;
    try {
      url = new URL(request.url, 'http://cloud');
      body = await readBody(request);
    } catch {
      return send({ status: 400, json: { message: 'The address or the body cannot be read.' } });
    }
    const user = userOf(data, request.headers.authorization);
    const call = {
      method: request.method,
      path: url.pathname,
      ids: [],
      query: url.searchParams,
      body,
      authorization: request.headers.authorization,
      user,
      data,
      client,
      origin: `http://${request.headers.host}`,
    };
    const order = takeOrder(call, request.headers);
    const finish = async () => {
      try {
        const reply = order?.drop ? undefined : (order?.reply ?? (await answer(call)));
        if (!reply || order?.lose) request.socket.destroy();
        else send(reply);
      } catch (error) {
        console.error(error);
        send({ status: 500, json: { message: 'Server Error' } });
      }
    };
    if (!order?.wait) return finish();
    const timer = setTimeout(() => {
      waiting.delete(timer);
      finish();
    }, order.wait);
    return waiting.add(timer);
  });

  const sockets = new Set();
  server.on('upgrade', (request, socket) => {
    if (!request.url.startsWith('/socket/websocket')) return socket.destroy();
    sockets.add(socket.on('close', () => sockets.delete(socket)));
    return followThermostat(request, socket, data);
  });

  await new Promise((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve));
  return {
    address: `http://localhost:${server.address().port}`,
    close: () =>
      new Promise((resolve) => {
        waiting.forEach(clearTimeout);
        sockets.forEach((socket) => socket.destroy());
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

if (import.meta.filename === process.argv[1]) {
  const { values } = parseArgs({ options: { port: { type: 'string', default: '4380' } } });
  const { address } = await startCloud({ port: Number(values.port) });
  console.log(`Local cloud  ${address}`);
}
