/*
 * Runs the whole path of live data against a local cloud server, with real HTTP and websocket
 * clients. The test plays the browser: it catches the sign-in address, fetches that page and hands
 * the link's query to takeAnswer. The tokens then open the channel, and its readings end up in the
 * engine's data. Leaving must clear both the active flag and the indoor readings.
 */
import { createRequire } from 'node:module';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startCloud, type LocalCloud } from '../../../../local/cloud/server.mjs';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { PhoenixChannels } from '../../../platform/live-channel/phoenix-channels';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { createEngine } from '../../engine/create-engine';
import { ThermostatLive, type ThermostatNeeds } from './thermostat-live';

let local: LocalCloud;
beforeEach(() => {
  // A browser's own, which not every Node has. All of jsdom would take a busy machine too long to load.
  const jsdom = createRequire(import.meta.url).resolve('jsdom');
  // Resolving from jsdom's own path finds the undici that jsdom depends on, without loading jsdom
  // itself.
  vi.stubGlobal('WebSocket', (createRequire(jsdom)('undici') as { WebSocket: unknown }).WebSocket);
});
afterEach(async () => {
  await local.close();
  vi.unstubAllGlobals();
});

it('signs in at the vendor, follows the thermostat over a websocket, and leaves', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  local = await startCloud({ port: 0 });
  const { engine, globals: vars } = createEngine();
  Object.assign(vars.zevar_live, {
    url: `${local.address}/auth/realms/zevar/protocol/openid-connect/`,
    client_id: 'zelvora',
    client_secret: 's',
    redirect_uri: 'zv%3A%2F%2Fzevar_live',
    device_id: 'T1',
  });
  const opened = vi.spyOn(vars, 'viewWebsite').mockResolvedValue();
  const thermostat = new ThermostatLive({
    vars,
    engine,
    store: new MemoryStore(),
    web: new FetchWebClient(),
    channels: new PhoenixChannels((work) => work()),
    socketURL: `${local.address.replace('http', 'ws')}/socket`,
  } as unknown as ThermostatNeeds);

  await thermostat.activateZevarPredict();
  const page = await (await fetch(opened.mock.lastCall?.[0] ?? '')).text();
  // In the page's HTML each & of the link is written as &#38;, so it is decoded before the query
  // is parsed.
  const answer = new URL((/href="([^"]+)"/.exec(page)?.[1] ?? '').replaceAll('&#38;', '&'));
  await thermostat.takeAnswer(Object.fromEntries(answer.searchParams));
  // takeAnswer settles once the tokens are saved; the channel is joined without being awaited, so
  // the first reading comes later.
  await vi.waitFor(() => expect(engine.data.temperature_entering_dry_bulb).toBe(75.2), 30_000);
  expect(vars.zevar_live).toMatchObject({ active: true, icdId: 'T1' });
  await thermostat.zevarLeaveAndDisconnect();
  expect(vars.zevar_live.active).toBe(false);
  expect(engine.data.temperature_entering_dry_bulb).toBeNull();
});
