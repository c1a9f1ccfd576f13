import { Subject } from 'rxjs';
import { vi } from 'vitest';
import { startCloud } from './server.mjs';
import { FetchWebClient } from '../../src/platform/fetch-web-client';
import { MemoryStore } from '../../src/platform/storage/memory-store';
import type { RAVAzedavo } from '../../src/providers/engine/ravazedavo';
import { globalVarsForTests } from '../../src/providers/global-vars/for-tests';
import { nextUser } from '../../src/providers/global-vars/quick-tests/next-user';
import { CloudDataCallsProvider } from '../../src/providers/cloud/cloud-data-calls';
import type { CloudServices } from '../../src/providers/cloud/transport';

type Row = Record<string, unknown> & { id: number; o_json: string };

interface Phone {
  user?: string;
  onDevice?: boolean;
  /** A cloud that several phones share. */
  shared?: Awaited<ReturnType<typeof startCloud>>;
  /** What an earlier run of the app has left. */
  texts?: Map<string, string>;
}

/** The cloud client of a signed-in user, beside a local cloud of its own unless it shares one. */
export async function cloudForTests({ user = 'title24@example.com', onDevice = true, shared, texts }: Phone = {}) {
  const local = shared ?? (await startCloud({ port: 0, reusesConnections: false }));
  const ask = async (path: string, body?: object) => {
    const reply = await fetch(local.address + path, { method: body && 'POST', body: body && JSON.stringify(body) });
    return reply.json();
  };
  const client = { grant_type: 'password', client_id: 2, client_secret: 'local'.repeat(8), scope: '*' };
  const tokens = await ask('/oauth/token', { ...client, username: user, password: 'zelvora' });

  const store = new MemoryStore(texts);
  await store.set('auth_tokens', tokens);
  const { globals: vars } = globalVarsForTests({ store });
  Object.assign(vars, { cloudURL: local.address, zv_client_secret: client.client_secret });
  if (texts) await vars.recordKeeper.read();
  vars.recordKeeper.release();
  const network = { type: () => 'wifi', changes: new Subject<'lost' | 'back'>() };
  const told: string[] = [];
  const answer: { next: string | null } = { next: null };
  const signIn = async (username: string) =>
    store.set('auth_tokens', await ask('/oauth/token', { ...client, username, password: 'zelvora' }));
  const web = new FetchWebClient();
  const next: { path?: string; user: string } = { user: '' };
  web.send = async (request) => {
    // Not bound before: tests put their own in its place.
    const reply = await FetchWebClient.prototype.send.call(web, request);
    if (!next.path || !request.address.endsWith(next.path)) return reply;
    next.path = undefined;
    await signIn(next.user);
    return reply;
  };
  const services = {
    web,
    store,
    network,
    dialogs: {
      tell: vi.fn(async (title: string, text: string) => void told.push(`${title}: ${text}`)),
      ask: vi.fn(async (title: string, text: string) => (told.push(`${title}: ${text}`), answer.next)),
      brief: vi.fn(async (text: string) => void told.push(text)),
    },
    files: { write: vi.fn(async () => undefined) },
    device: { onDevice, system: onDevice ? 'android' : 'browser' },
    vars,
  } as unknown as CloudServices;
  const getBase64 = vi.fn(async (file_name: string, photo_section: string) => ({
    file_name,
    photo_section,
    aspect_ratio: 1,
    base64: `data:image/jpeg;base64,${btoa(file_name)}`,
  }));
  const beginUser = () => nextUser(vars, Date.now());
  const engine = { now: { mode: 'efficiency', beginUser } as unknown as RAVAzedavo };
  const cloud = new CloudDataCallsProvider(services, { photos: () => ({ getBase64 }), engine: () => engine.now });
  await cloud.getProjects();
  return {
    cloud,
    services,
    /** Takes the place of one that only knows its mode. */
    engine,
    vars,
    store,
    network,
    told,
    /** What the user answers to each question. */
    answer,
    getBase64,
    signIn,
    /** Another user signs in while the answer to the next call of a path is on its way. */
    signInDuring: (path: string, user: string) => void Object.assign(next, { path, user }),
    /** What the next call to a path is to do; see the local cloud's orders. */
    next: (path: string, order: object) => ask('/control/next', { path, ...order }),
    lose: (kind: string, id: unknown) => ask('/control/lose', { kind, id }),
    correct: (kind: string, id: unknown, record: object) => ask('/control/correct', { kind, id, record }),
    held: (kind: string): Promise<Row[]> => ask(`/control/records?kind=${kind}`),
    /** What the client has sent, look-ups aside. */
    sent: async (by = user): Promise<{ path: string; method: string; body: Record<string, unknown> }[]> =>
      (await ask(`/control/requests?user=${by}`)).filter(
        ({ method, path }: { method: string; path: string }) => method !== 'GET' && path !== '/oauth/token',
      ),
    close: () => local.close(),
  };
}

export type CloudForTests = Awaited<ReturnType<typeof cloudForTests>>;
