// The thermostat vendor: sign-in, tokens, and the sensors' readings on a channel of the Phoenix protocol.
import { randomBytes } from 'node:crypto';
import { acceptWebsocket } from './websocket.mjs';

const OPEN_ID = '/auth/realms/zevar/protocol/openid-connect';
/** ms between two messages */
const PACE = 1000;

/**
 * Writes the signs as numeric entities, & as &#38;, since the address goes into quoted attributes
 * and holds & between its parameters.
 */
const escape = (text) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** Signs everybody in: the page leads back to the app at once. */
function signIn({ query, data }) {
  const back = query.get('redirect_uri') ?? '';
  const asked = ['client_id', 'state', 'nonce'].every((name) => query.get(name));
  // The colon or slash after localhost ends the host name, so localhost.example does not match.
  if (!asked || query.get('response_type') !== 'code' || !/^(zv:|http:\/\/localhost[:/])/.test(back))
    return { status: 400, text: 'invalid_request', type: 'text/plain' };
  const code = randomBytes(12).toString('hex');
  // Kept until tokens() trades it in.
  data.vendorCodes.push(code);
  const answer = new URLSearchParams({
    state: query.get('state'),
    session_state: randomBytes(8).toString('hex'),
    code,
  });
  // An address that has a query already is continued with &, any other gets a ?.
  const address = escape(`${back}${back.includes('?') ? '&' : '?'}${answer}`);
  return {
    text: `<!doctype html><title>Thermostat</title><meta http-equiv="refresh" content="0;url=${address}"><a href="${address}">Back to the app</a>`,
    type: 'text/html',
  };
}

function tokens({ body, data }) {
  const refused = { status: 400, json: { error: 'invalid_grant' } };
  if (!(body instanceof URLSearchParams) || !body.get('client_secret')) return refused;
  // Only refresh_token looks among the tokens; any other grant_type is taken as the trade of a
  // sign-in code.
  const [grant, given] =
    body.get('grant_type') === 'refresh_token'
      ? [data.vendorTokens, body.get('refresh_token')]
      : [data.vendorCodes, body.get('code')];
  // Each serves once.
  if (!grant.includes(given)) return refused;
  grant.splice(grant.indexOf(given), 1);
  const [access_token, refresh_token] = [randomBytes(16).toString('hex'), randomBytes(16).toString('hex')];
  // Both go into one list: followThermostat looks there for the access token, and the next refresh
  // for the refresh token.
  data.vendorTokens.push(access_token, refresh_token);
  return { json: { access_token, refresh_token, expires_in: 300, refresh_expires_in: 1800, token_type: 'bearer' } };
}

/** A running system, in the sensors' own units. */
function message(count, icdId) {
  // Swings between -1 and 1, once in about 31 messages. Even counts give the outdoor sensor and
  // odd ones the indoor sensor, so a channel starts outdoors and each sensor reports every second
  // message.
  const drift = Math.sin(count / 5);
  const electric = { voltage: 21.8, current: 5 + drift / 10, power: 90 + drift };
  const air = { supplyTemp: 55.4 + drift, returnTemp: 75.2, suctionTemp: 52.1 + drift, liquidTemp: 96.5 };
  return count % 2
    ? { icdId, messageType: 'sensorDataIndoor', messages: [{ ...electric, current: 2.4, power: 40, ...air }] }
    : { icdId, messageType: 'sensorDataOutdoor', messages: [electric] };
}

/** Serves one websocket; `data` gives the newest data, since a reset replaces them. */
export function followThermostat(request, socket, data) {
  // One timer for each joined topic, so that a channel can be left while others on the same socket
  // go on.
  const timers = new Map();
  const stop = (topic) => (clearInterval(timers.get(topic)), timers.delete(topic));
  const send = acceptWebsocket(request, socket, {
    closed: () => [...timers.keys()].forEach(stop),
    heard: (text) => {
      const [joinRef, ref, topic, event, payload] = JSON.parse(text);
      const token = String(payload?.authorization ?? '').replace(/^bearer /, '');
      // Only a join needs a token that tokens() has given out; other events are answered with ok.
      const ok = event !== 'phx_join' || data.vendorTokens.includes(token);
      send(JSON.stringify([joinRef, ref, topic, 'phx_reply', { status: ok ? 'ok' : 'error', response: {} }]));
      if (event === 'phx_leave') stop(topic);
      if (event !== 'phx_join' || !ok) return;
      let count = 0;
      const next = () => {
        // The topic names the device: device:42 reports as icdId 42.
        const news = { payload: message(count++, topic.replace('device:', '')) };
        send(JSON.stringify([joinRef, null, topic, 'live-data', news]));
      };
      // A second join on a topic replaces its timer. Without this the old one would run on, with
      // nothing left to clear it by.
      stop(topic);
      timers.set(topic, setInterval(next, PACE));
      // The first reading follows the reply at once instead of a PACE later.
      next();
    },
  });
}

export const thermostatRoutes = [
  ['GET', `${OPEN_ID}/auth`, signIn, 'open'],
  ['POST', `${OPEN_ID}/token`, tokens, 'open'],
];
