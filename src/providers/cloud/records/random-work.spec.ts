/*
 * Plays random work of three phones and an office on one customer, site and system, and checks
 * that phone and cloud agree after each completed sync. A seed fixes all rolls, so a run can be
 * repeated. Beside the real records the test keeps a model: copies has what each phone should
 * show, there what the cloud should hold, and photos the files that must remain. The steps type,
 * test, photograph, correct or sync, with lines that may break or hang; at the end all photos
 * arrive, all projects are synced, and the model is compared once more.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { cloudForTests, type CloudForTests } from '../../../../local/cloud/cloud.fixture';
import { dice, skipPauses, useCloudData } from '../../../../local/cloud/phones.fixture';
import { startCloud } from '../../../../local/cloud/server.mjs';
import { FetchWebClient } from '../../../platform/fetch-web-client';
import { WebError } from '../../../platform/web-client';
import type { Photo } from '../../global-vars/records';
import { noteColumns, withColumns } from './columns';
import { RecordSync } from './record-sync';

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

/** The kind of record, the field, and the column that repeats it. */
const FIELDS = [
  ['customers', 'email', 'email'],
  ['customers', 'last_name', 's_last_name'],
  ['sites', 'site_name', 's_site_name'],
  ['sites', 'house_square_feet', undefined],
  ['equipment', 'condenser_model', 's_condenser_model'],
  ['equipment', 'condenser_serial', 's_condenser_serial'],
  ['equipment', 'tonnage_nominal', undefined],
] as const;
type Field = (typeof FIELDS)[number];
type Row = Record<string, unknown> & { id: number; o_json: string };

/** What stands in a column where there is nothing. */
const textOf = (value: unknown): string => (value === 'Last Name' ? '' : String(value ?? ''));

/** A field as one phone has it. */
interface Copy {
  /**
   * The text as this phone should show it; an empty field is ''.
   */
  value: string;
  /** Typed here, and not yet sent for sure. */
  isTyped?: boolean;
  /** Sent since it was typed, without an answer. */
  hasGone?: boolean;
  /** What phone and cloud last had alike. */
  agreed?: string;
  /** Something was sent since then. */
  isOpen?: boolean;
}

/**
 * Half of the syncs run undisturbed. With 'lost' the cloud handles the request but its answer is
 * dropped, with 'not sent' the request never leaves, and 'killed' is like 'lost' with the phone
 * started anew afterwards.
 */
const ENDINGS = ['answered', 'answered', 'answered', 'lost', 'not sent', 'killed'] as const;

/**
 * SEEDS is a count and FROM the first seed: SEEDS=3 with FROM=10 runs 10, 11 and 12, and without
 * FROM it runs 1, 2 and 3.
 */
const SEEDS = process.env['SEEDS']
  ? Array.from({ length: Number(process.env['SEEDS']) }, (_, seed) => seed + Number(process.env['FROM'] ?? 1))
  : // Each has found a fault.
    [20, 26, 54];

it.each(SEEDS)(
  'has the same on the phone and in the cloud after each sync, from whoever was last to change it (%i)',
  async (seed) => {
    // All chance comes from this one sequence. A roll that is added, left out or moved changes
    // everything after it, and the listed seeds then no longer play the same course.
    const roll = dice(seed * 7919);
    for (let i = 0; i < 5; i++) roll(2);
    const log: string[] = [];
    // The storage of each phone. It outlives a restart, since start hands the same phone's map to
    // the new run.
    const texts = [0, 1, 2].map(() => new Map<string, string>());
    /** Photos that hang on a slow line, by phone, and the syncs that wait for them. */
    const hanging: (() => void)[][] = [[], [], []];
    const unfinished: Promise<void>[][] = [[], [], []];
    let isSlow = false;
    /** Files that other photos have replaced. */
    const gone = new Set<string>();
    const start = async (phone: number): Promise<CloudForTests> => {
      const run = await cloudForTests({ shared, texts: texts[phone] });
      const { web } = run.services;
      const { send } = web;
      // A new list for each start, which also marks the run: requests of an earlier run find
      // another list in its place and never get an answer.
      const mine = (hanging[phone] = []) as (() => void)[];
      unfinished[phone] = [];
      web.send = async (request) => {
        if (isSlow && request.address.endsWith('/storage')) await new Promise<void>((resolve) => mine.push(resolve));
        // The phone has ended the app.
        return hanging[phone] === mine ? send(request) : new Promise(() => undefined);
      };
      run.getBase64.mockImplementation(async (file_name, photo_section) => {
        // The content is made from the name, so each photo has bytes of its own. A file in gone
        // reads as empty, like one that was deleted on the phone.
        const base64 = gone.has(file_name) ? '' : `data:image/jpeg;base64,${btoa(file_name)}`;
        return { file_name, photo_section, aspect_ratio: 1, base64 };
      });
      await run.vars.recordKeeper.records.complete;
      run.vars.profile = { id: 1, zv_company: { id: 2 } };
      return run;
    };
    const phones = [await start(0), await start(1), await start(2)];
    // Remains the first run of phone 0, even after a restart has put another into phones[0]. Later
    // on it serves only to read and correct rows.
    const [office] = phones;
    const rowOf = async (kind: string): Promise<Row> => {
      const rows = (await office.held(kind)).filter((row) => row['company_id'] === 2);
      // All phones work on the same customer, site and system, so a second row of a kind would be
      // a duplicate and fails right here.
      expect(rows, kind).toHaveLength(1);
      return rows[0];
    };
    /** A field as the next phone reads it from the row. */
    const inCloud = async ([kind, name]: Field): Promise<string> => {
      const row = await rowOf(kind);
      return textOf(withColumns(kind, row, JSON.parse(row.o_json)).record[name]);
    };
    // Returns the live record, not a copy, so that a step can type into it. A missing customer is
    // created on the way.
    const recordOf = (phone: number, project: string, [kind]: Field): Record<string, unknown> => {
      const { vars } = phones[phone];
      const site = vars.siteOf(project)!;
      return ({ customers: (site.customer ??= {}), sites: site, equipment: vars.equipmentOf(project)! } as never)[kind];
    };
    const copies = new Map<string, Copy>();
    const copyOf = (phone: number, project: string, field: Field): Copy => {
      const { siteKey } = phones[phone].vars.projects[project];
      // Customer and site are shared by a phone's projects with the same siteKey, while the system
      // belongs to one project. A model of condenser_model on phone 1 in p3 has the key
      // "1,p3,condenser_model".
      const key = [phone, field[0] === 'equipment' ? project : siteKey, field[1]].join();
      const value = textOf(recordOf(phone, project, field)[field[1]]);
      // The first look takes the present text as agreed, so it has to happen before anything is
      // typed into the field.
      const copy = copies.get(key) ?? { value, agreed: value };
      copies.set(key, copy);
      return copy;
    };
    /** Each field as it was last written to the cloud. */
    const there = new Map<Field, string>();
    const photos = new Set<string>();
    /** Phones whose last sync broke off. */
    const broken = new Set<number>();

    // The method still runs; the spy only collects its promises, through which the test learns
    // when the work after a sync has ended.
    const finish = vi.spyOn(RecordSync.prototype as unknown as { finish(): Promise<void> }, 'finish');
    /** Waits for the photos, unless they hang. */
    const settle = async (phone: number, project: string, work: Promise<void>[]): Promise<void> => {
      let isDone = false;
      void Promise.all(work).then(() => (isDone = true));
      const { files } = phones[phone].cloud;
      const hangs = () => hanging[phone].length > 0 && !files.haveArrived(project);
      await vi.waitFor(() => expect(isDone || hangs()).toBe(true), { interval: 2, timeout: 10_000 });
    };
    /** What a phone has sent and taken over without saying that all is done. */
    const lookAgain = async (phone: number, project: string): Promise<void> => {
      for (const field of FIELDS) {
        const copy = copyOf(phone, project, field);
        const before = there.get(field)!;
        const now = await inCloud(field);
        const here = textOf(recordOf(phone, project, field)[field[1]]);
        if (now !== before && copy.isTyped && now === copy.value) there.set(field, copy.value);
        if (copy.isTyped) copy.hasGone = copy.isOpen = true;
        if (copy.isTyped && here !== copy.value)
          expect(here, [field[1], JSON.stringify({ now, copy }), ...log.slice(-25)].join('\n')).toBe(before);
        // It has been taken over.
        if (!copy.isTyped) copy.agreed = here;
        copy.value = here;
      }
    };

    const sync = async (phone: number, project: string, ending: (typeof ENDINGS)[number]): Promise<void> => {
      // Stores what was typed before the kill, so that the restarted phone still has it and the
      // model stays right.
      if (ending === 'killed') await phones[phone].vars.storeProjectStructure();
      // How many requests still pass. With 1 and 'lost', the first is answered and leaves 0; the
      // second reaches the cloud, makes it -1, and its answer is dropped.
      let left = ending === 'answered' ? Infinity : roll(18);
      let hasEnded = false;
      let isBroken = false;
      const { send } = FetchWebClient.prototype;
      const line = vi.spyOn(FetchWebClient.prototype, 'send').mockImplementation(async function (
        this: object,
        request,
      ) {
        isBroken ||= left <= 0;
        // Once an answer has been dropped, nothing goes out any more. With 'not sent', the request
        // that finds no passes left fails before it reaches the cloud.
        if (hasEnded || (left-- <= 0 && ending === 'not sent')) throw new WebError(0, '');
        const reply = await send.call(this as FetchWebClient, request);
        if (left >= 0) return reply;
        hasEnded = true;
        // Freezes the storage at the moment of the kill. The old run still stores into the old map
        // below, which the new run must not see.
        if (ending === 'killed') texts[phone] = new Map(texts[phone]);
        throw new WebError(0, '');
      });
      // The spy gathers calls of all syncs, so only those after this mark belong to the present
      // one.
      const begun = finish.mock.results.length;
      const isDone = await phones[phone].cloud.saveCustomerSiteEquipment(undefined, true, project).catch(() => false);
      const work = finish.mock.results.slice(begun).map(({ value }) => value as Promise<void>);
      unfinished[phone].push(...work);
      if (isDone) await settle(phone, project, work);
      await phones[phone].vars.storeProjectStructure();
      line.mockRestore();
      if (hasEnded && ending === 'killed') phones[phone] = await start(phone);
      if (isDone) broken.delete(phone);
      else broken.add(phone);
      log.push(`phone ${phone} syncs ${project}: ${ending}${isDone ? ', done' : ''}`);
      // Read only now, because a kill may have put a new run in place of the phone.
      const { vars } = phones[phone];
      // What is photographed again as soon as the line broke.
      for (const { file_name, stored_id } of vars.equipmentOf(project)?.photos?.['attic']?.photos ?? [])
        if (stored_id && roll(2)) gone.add(file_name!);
      for (const field of isDone ? FIELDS : []) {
        const copy = copyOf(phone, project, field);
        const before = there.get(field)!;
        const now = await inCloud(field);
        const here = textOf(recordOf(phone, project, field)[field[1]]);
        const said = () => [field[1], JSON.stringify({ here, now, before, copy }), ...log.slice(-25)].join('\n');
        if (isDone) {
          // Normally a typed text wins, and an untouched field keeps what the cloud had. If the
          // typed text was sent without an answer, somebody may have written over it since, so the
          // cloud's text is accepted as well.
          const wanted = copy.isTyped ? [copy.value] : [before];
          // It may have arrived, or not, before somebody else wrote over it.
          if (copy.hasGone || (copy.isOpen && copy.value === copy.agreed)) wanted.push(before);
          expect(wanted, said()).toContain(now);
          expect(here, said()).toBe(now);
          Object.assign(copy, { value: now, agreed: now, isTyped: false, hasGone: false, isOpen: false });
          there.set(field, now);
        }
      }
      if (!isDone) return lookAgain(phone, project);
      const sent = JSON.parse(
        (await office.held('tests')).find(({ id }) => id === vars.projects[project].cloud_id_tests)!.o_json,
      );
      const row = (await office.held('projects')).find(({ id }) => id === vars.projects[project].cloud_id)!;
      const own = vars.projects[project].tests!.map(({ test_id }) => test_id);
      const idsOf = (tests: { test_id: string }[]) => tests.map(({ test_id }) => test_id);
      // The tests are held twice, in a row of their own and within the project. Both must have the
      // phone's tests in the same order.
      expect([idsOf(sent), idsOf(JSON.parse(row.o_json).tests)], log.slice(-25).join('\n')).toEqual([own, own]);
      // On an unbroken line a project counts as synced exactly when its photos have arrived. After
      // a break no such claim can be made, as an upload may have failed.
      if (!isBroken) expect(vars.isSynced(project)).toBe(phones[phone].cloud.files.haveArrived(project));
    };

    const arrive = async (phone: number): Promise<void> => {
      // Has to come first, or further uploads would join the list that is being released.
      isSlow = false;
      const { vars } = phones[phone];
      await vars.storeProjectStructure();
      const synced = Object.keys(vars.projects).filter((project) => vars.isSynced(project));
      // Empties the list but keeps the array itself. With a new one the waiting requests would
      // take themselves for those of an ended run and never finish.
      for (const go of hanging[phone].splice(0)) go();
      await Promise.all(unfinished[phone]);
      log.push(`the photos of phone ${phone} arrive`);
      for (const project of Object.keys(vars.projects)) await lookAgain(phone, project);
      expect(
        synced.filter((project) => !vars.isSynced(project)),
        log.slice(-25).join('\n'),
      ).toEqual([]);
    };

    const correct = async (field: Field, value: string): Promise<void> => {
      const [kind, name, column] = field;
      const row = await rowOf(kind);
      const written = JSON.parse(row.o_json) as Record<string, unknown>;
      // Nobody can tell the order of two that were each corrected alone.
      const isWhole = noteColumns(kind, written).columns_written === written['columns_written'];
      // Only where the record and its column agree may the office change one alone; otherwise it
      // writes both.
      const isOne = column && isWhole && textOf(written[name]) === textOf(row[column]);
      const where = isOne ? (['column', 'record', 'both'] as const)[roll(3)] : 'both';
      await office.correct(kind, row.id, {
        ...(column && where !== 'record' && { [column]: value || null }),
        ...(where !== 'column' && { o_json: JSON.stringify({ ...written, [name]: value }) }),
      });
      there.set(field, value);
      log.push(`the office writes "${value}" in ${name}: ${where}`);
    };

    // Clears away the rows that the new cloud starts with, as rowOf expects exactly one of each
    // kind.
    for (const kind of ['customers', 'sites', 'equipment'])
      for (const { id } of await office.held(kind)) await office.lose(kind, id);
    const records = { name: 'first', siteKey: 'first', equipmentKey: 'first', tests: [] };
    office.vars.projects['first'] = records;
    office.vars.sites['first'] = { site_name: 'Mill', customer: { last_name: 'Okafor', email: 'a@example.com' } };
    office.vars.equipment['first'] = { condenser_serial: 'S0', condenser_model: 'M0' };
    for (const field of FIELDS) there.set(field, copyOf(0, 'first', field).value);
    // Has to succeed, because the other phones take their first project from what it puts into the
    // cloud.
    await sync(0, 'first', 'answered');

    for (let step = 0; step < 40; step++) {
      const phone = roll(3);
      const { vars } = phones[phone];
      const projects = Object.keys(vars.projects);
      const project = projects[roll(projects.length)];
      const field = FIELDS[roll(FIELDS.length)];
      const [, name] = field;
      // One text in six is empty, so that clearing a field is tried too. The step number makes the
      // others unique and easy to find in the log.
      const value = roll(6) ? `${name} ${step}` : '';
      const action = roll(10);
      // After a broken sync a phone begins another project more often, since that meets texts that
      // were sent without an answer.
      const isNext = action === 0 || (broken.has(phone) && !roll(3));
      if (!project || (isNext && projects.length < 5)) {
        // The office is at work, too.
        if (project && roll(2)) await correct(field, `${name} of ${step}`);
        await useCloudData(phones[phone], `p${step}`);
        for (const one of FIELDS) {
          const copy = copyOf(phone, `p${step}`, one);
          // What this phone has of the site already stays, if it is newer.
          const here = textOf(recordOf(phone, `p${step}`, one)[one[1]]);
          if (!copy.isTyped) copy.value = copy.agreed = here;
          // What had gone without an answer gives way to what was written over it.
          else if (copy.hasGone && here !== copy.value && here === there.get(one))
            Object.assign(copy, { value: here, agreed: here, isTyped: false, hasGone: false, isOpen: false });
        }
        log.push(`phone ${phone} begins p${step}`);
        if (project && roll(2)) await correct(field, value);
      } else if (action < 4) {
        const copy = copyOf(phone, project, field);
        // Also what was there before.
        const typed = roll(4) ? value : there.get(field)!;
        if (typed === copy.value) continue;
        recordOf(phone, project, field)[name] = typed;
        // Going back to the agreed text is no change as long as nothing was sent. Once something
        // was, the earlier text may have arrived, and the old one has to be sent after all.
        Object.assign(copy, { value: typed, isTyped: copy.isOpen || typed !== copy.agreed, hasGone: false });
        if (roll(2)) await vars.storeProjectStructure();
        log.push(`phone ${phone} types "${typed}" in ${name} of ${project}`);
      } else if (action === 4) {
        await correct(field, value);
      } else if (action === 5) {
        const tests = vars.projects[project].tests!;
        // The second place is used only if the first is filled, so the list never has a gap.
        const place = roll(2) && tests.length ? 1 : 0;
        tests[place] = { test_id: `t${step}`, testInfo: { notes: 'x'.repeat(roll(9000)) } };
        log.push(`phone ${phone} tests ${project}: ${place ? 'out' : 'in'}`);
      } else if (action === 6) {
        const system = vars.equipmentOf(project)!;
        const section = { name: 'Attic', hasNotes: false, notes: null, photos: [] };
        const attic = ((system.photos ??= {})['attic'] ??= section).photos;
        const last = attic.at(-1);
        // One that is taken again replaces the earlier one, unless that has arrived.
        const isAgain = !!last && !!roll(2);
        if (isAgain) gone.add(last.file_name!);
        // A photo that hasn't arrived is always replaced. One that has arrived stays in the list
        // half of the time, though its file is gone.
        if (isAgain && !((last.id || last.stored_id) && roll(2))) photos.delete(attic.pop()!.file_name!);
        const photo: Photo = { tag: 'attic', section: 'attic', file_name: `${phone}-${step}.jpg`, aspect_ratio: 1 };
        if (!isAgain || roll(2)) {
          attic.push(photo);
          photos.add(photo.file_name!);
        }
        // Applies to the uploads of all phones, until the next step with a photo rolls again or
        // some phone's photos arrive.
        isSlow = !roll(3);
        log.push(`phone ${phone} has of ${project} ${attic.map(({ file_name }) => file_name).join()}`);
      } else if (action === 7 && hanging[phone].length) await arrive(phone);
      else await sync(phone, project, ENDINGS[roll(ENDINGS.length)]);
    }
    // Releases everything that still hangs before the last syncs, so that each phone can finish
    // and the cloud has the final state.
    for (let phone = 0; phone < 3; phone++) await arrive(phone);
    for (let phone = 0; phone < 3; phone++)
      for (const project of Object.keys(phones[phone].vars.projects)) await sync(phone, project, 'answered');
    const system = JSON.parse((await rowOf('equipment')).o_json) as { photos?: Record<string, { photos: Photo[] }> };
    const files = (system.photos?.['attic']?.photos ?? []).map(({ file_name }) => file_name);
    // Compared as sets, because the phones may add photos in another order than the cloud lists
    // them. None may be lost, and none that was replaced may come back.
    expect(new Set(files), log.join('\n')).toEqual(photos);
    expect(phones.flatMap(({ told }) => told).filter((text) => text.includes('Missing Photos'))).toEqual([]);
  },
  60_000,
);
