/*
 * Lets two phones work on one job while the cloud fails a single request of Ann's sync, one
 * request later in each round, until a sync ends before the failure is reached. `work` gives each
 * colleague's own fields a new text and adds to the notes and tests they share. `contentOf` then
 * reads everything back in sorted order, and after three undisturbed syncs both phones must show
 * the same.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { skipPauses, takeUpJob } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { WebError, type WebReply, type WebRequest } from '../../../platform/web-client';

let shared: Awaited<ReturnType<typeof startCloud>>;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  skipPauses();
  shared = await startCloud({ port: 0, reusesConnections: false });
});
afterEach(async () => {
  await shared.close();
  vi.restoreAllMocks();
});

const takeUp = () => takeUpJob(shared);

const sync = ({ cloud }: CloudForTests) => cloud.saveCustomerSiteEquipment(undefined, true, 'job').catch(() => false);

/** What the two have to do with: the one half is Ann's, the other Bob's. */
const FIELDS = {
  ann: { project: 'job_number', site: 'building_type', customer: 'email', system: 'ah_model' },
  bob: { project: 'name', site: 'site_name', customer: 'last_name', system: 'condenser_model' },
};
type Who = keyof typeof FIELDS;

const recordsOf = ({ vars }: CloudForTests) => ({
  project: vars.projects['job'] as object,
  site: vars.siteOf('job') as object,
  customer: vars.siteOf('job')!.customer as object,
  system: vars.equipmentOf('job') as object,
});

function work(phone: CloudForTests, who: Who, text: string): void {
  const records = recordsOf(phone);
  for (const [record, field] of Object.entries(FIELDS[who]))
    Object.assign(records[record as keyof typeof records], { [field]: text });
  const project = phone.vars.projects['job'];
  // Leaves out notes that are missing or empty, so that no blank line turns up when `contentOf`
  // splits them.
  project.notes = [project.notes, text].filter(Boolean).join('\n');
  project.tests = [...(project.tests ?? []), { test_id: text, testInfo: {} }];
}

/** What a phone has of all that. */
function contentOf(phone: CloudForTests): unknown {
  const records = recordsOf(phone);
  const { notes, tests } = phone.vars.projects['job'];
  const fieldsOf = (who: Who) =>
    Object.entries(FIELDS[who]).map(([record, field]) => Reflect.get(records[record as keyof typeof records], field));
  const names = tests!.map(({ test_id }) => test_id).sort();
  return { ann: fieldsOf('ann'), bob: fieldsOf('bob'), notes: notes!.split('\n').sort(), tests: names };
}

/**
 * Gives a function, so that the error is thrown when a request is made and not while the table of
 * cases is built.
 */
const fails = (status: number) => (): WebReply => {
  throw new WebError(status, '');
};

it.each<[string, (request: WebRequest) => WebReply | false]>([
  ['has too much to do', fails(429)],
  ['stumbles', fails(500)],
  ['no longer takes the sign-in', fails(401)],
  ['is hidden behind a log-in page', () => ({ status: 200, text: '<!doctype html>' })],
  ['gives no record', ({ method }) => method === 'GET' && { status: 200, text: '{}' }],
])('keeps what two colleagues have done when the cloud %s for one request, whichever it is', async (_how, stumble) => {
  const ann = await takeUp();
  ann.vars.projects['job'].notes = '';
  await sync(ann);
  const bob = await takeUp();
  await sync(bob);
  const { web } = ann.services;
  const { send } = web;
  const all: string[] = [];
  // A `left` below zero means that the chosen request was reached, so there may be a later one to
  // try.
  for (let at = 0, left = -1; left < 0; at++) {
    work(bob, 'bob', `Bob ${at}`);
    await sync(bob);
    work(ann, 'ann', `Ann ${at}`);
    all.push(`Ann ${at}`, `Bob ${at}`);
    left = at;
    // With `at` 2 the third request stumbles. A stumble that gives false lets the request through.
    web.send = async (request) => (left-- === 0 && stumble(request)) || send(request);
    await sync(ann);
    web.send = send;
    // Bob sends his share, Ann gets it and sends what was held up, and Bob then gets hers.
    for (const phone of [bob, ann, bob]) await sync(phone);
    const fields = { ann: Array(4).fill(`Ann ${at}`), bob: Array(4).fill(`Bob ${at}`) };
    const wanted = { ...fields, notes: [...all].sort(), tests: [...all].sort() };
    expect([contentOf(ann), contentOf(bob)], `request ${at}`).toEqual([wanted, wanted]);
  }
  // Two entries a round make this at least six rounds, so at least five different requests were
  // chosen.
  expect(all.length).toBeGreaterThan(10);
});
