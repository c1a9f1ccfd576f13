/*
 * Runs `FetchWebClient` against a real server on this machine that sends back the content type and
 * the body it received. The tests thus compare what has really been sent, not the arguments of a
 * mock. Only the last test replaces `fetch`, to get a server that never answers.
 */
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { FetchWebClient } from './fetch-web-client';
import type { WebError, WebRequest } from './web-client';

let server: Server;
let address: string;

/** Answers with what it was sent; the path is the status. */
beforeAll(async () => {
  server = createServer(async (request, response) => {
    const pieces: Buffer[] = [];
    for await (const piece of request) pieces.push(piece as Buffer);
    const status = Number(request.url!.slice(1));
    // A 307 makes the client repeat the method and the body at the new address, here the one that
    // answers 200.
    response.writeHead(status, status === 307 ? { location: `${address}200` } : {});
    response.end(`${request.headers['content-type']}\n${Buffer.concat(pieces).toString()}`);
  });
  // Port 0 lets the system choose a free one, so the address can be read only after this wait.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
});
afterAll(() => void server.close());

/**
 * The request is spread last, so a test can replace the method or the address.
 */
const send = (request: Partial<WebRequest>, status = 200) =>
  new FetchWebClient().send({ method: 'POST', address: address + status, ...request });

it.each([
  [{ json: { n: 0 } }, 'application/json\n{"n":0}'],
  [
    {
      form: [
        ['code', 'a b&c'],
        ['state', 'ü'],
      ] as [string, string][],
    },
    'application/x-www-form-urlencoded\ncode=a+b%26c&state=%C3%BC',
  ],
])('sends %o in its own form', async (body, sent) => {
  expect((await send(body)).text).toBe(sent);
});

it('sends parts in order, with a boundary that the receiver can read, whatever type was asked for', async () => {
  const { text } = await send({
    headers: { 'Content-Type': 'multipart/form-data' },
    parts: [
      ['key', 'a'],
      ['file', new Blob(['photo'], { type: 'image/jpeg' })],
    ],
  });
  // The type asked for has no boundary, so this match fails if the client keeps that header.
  // Before the first boundary stands the type line, hence `key` is at 1 and `file` at 2.
  const boundary = /^multipart\/form-data; boundary=(.+)\n/.exec(text)![1];
  const parts = text.split(`--${boundary}`);
  expect(parts[1]).toContain('name="key"');
  expect(parts[2]).toMatch(/name="file"[^]*image\/jpeg[^]*photo/);
});

it('gives bytes when they are wanted', async () => {
  const reply = await send({ json: 1, want: 'bytes' });
  expect(await reply.bytes!.text()).toBe('application/json\n1');
});

it('rejects a failing status with the reply text, and nothing of the request', async () => {
  const error = await send({ json: 'secret-in-body', headers: { Authorization: 'Bearer t0ken' } }, 401).catch(
    (reason: WebError) => reason,
  );
  expect(error).toMatchObject({ name: 'WebError', status: 401 });
  expect(JSON.stringify(error)).not.toContain('t0ken');
});

it('hands a password to no other address', async () => {
  // Shows that the redirect does lead somewhere, so the rejection below comes from
  // `refusesRedirects`.
  await expect(send({ json: 'secret' }, 307)).resolves.toMatchObject({ status: 200 });
  await expect(send({ json: 'secret', refusesRedirects: true }, 307)).rejects.toMatchObject({ name: 'WebError' });
});

it('rejects with status 0 without a connection', async () => {
  await expect(send({ address: 'http://127.0.0.1:1/' })).rejects.toMatchObject({ name: 'WebError', status: 0 });
});

it('gives up on a server that never answers', async () => {
  // Must come before `send`, or its timeout would run on the real clock.
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => undefined));
  // Attached before the clock moves, so that the rejection finds a handler.
  const answer = expect(send({})).rejects.toMatchObject({ status: 0 });
  // The client's whole limit: 10 × 60,000 ms.
  await vi.advanceTimersByTimeAsync(600_000);
  await answer;
  expect(vi.getTimerCount()).toBe(0);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
