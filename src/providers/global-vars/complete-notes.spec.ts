/*
 * Runs the pass over one project with its site and system, and checks whether the project then
 * counts as synced. Each case takes three starts: the first prepares and saves the records, the
 * second completes the notes, the third reads what was stored. They hand over their state in the
 * map of texts, over which each start makes a new store.
 */
import { expect, it } from 'vitest';
import { MemoryStore } from '../../platform/storage/memory-store';
import { completeNotes } from './complete-notes';
import { globalVarsForTests } from './for-tests';
import type { EquipmentRecord, ProjectRecord } from './records';
import type { Holder } from './storing/bundles';
import type { MapName } from './storing/stored-records';

/** One run of the app over what earlier ones have left. */
async function start(texts: Map<string, string>) {
  const store = new MemoryStore(texts);
  const { globals: vars } = globalVarsForTests({ store });
  await vars.recordKeeper.read();
  vars.recordKeeper.release();
  return { vars, store };
}

type Held = Partial<Record<MapName, Holder[]>>;
/**
 * Submitted and not changed since: the pass notes project, site and system as the office's, unless
 * site or system already is.
 */
const PROGRAM: ProjectRecord = { specialProjectType: 'RAZ', submitted: true, synced: true };
const ALL: Held = { projects: ['cloud'], sites: ['cloud'], equipment: ['cloud'] };

// A photo that stands under a tag and in no list sets the project's hold for the cloud to version
// -1, so it isn't synced, unless its kind sends photos with the submission.
it.each<[string, ProjectRecord, EquipmentRecord, Held, boolean]>([
  ["a program's project, synced since by a later version", PROGRAM, {}, ALL, true],
  ['one whose office was noted alone', PROGRAM, {}, { ...ALL, projects: ['cloud', 'office'] }, true],
  ['one that was changed after it was submitted', { ...PROGRAM, synced: false }, {}, ALL, false],
  ['one whose site was corrected', PROGRAM, {}, { ...ALL, equipment: ['cloud', 'office'] }, false],
  ['one with a photo that nobody has got', PROGRAM, { photo_invoice: 'a.jpg' }, ALL, false],
  [
    'one with a photo that the office has got',
    { ...PROGRAM, specialProjectType: 'VUZO IEMF' },
    { photo_invoice: 'a.jpg' },
    ALL,
    true,
  ],
  ['an ordinary one', {}, {}, ALL, true],
])('counts after an update as synced: %s', async (_, project, system, held, isSynced) => {
  const texts = new Map<string, string>();
  const before = (await start(texts)).vars;
  before.projects['job'] = { ...project, siteKey: 'house', equipmentKey: 'unit' };
  before.sites['house'] = { site_name: 'House' };
  // Only the system names its company: the site must get the 2 from it.
  before.equipment['unit'] = { name: 'Unit', company_id: 2, ...system };
  const { records } = before.recordKeeper;
  for (const [map, key] of [
    ['projects', 'job'],
    ['sites', 'house'],
    ['equipment', 'unit'],
  ] as const)
    for (const holder of held[map] ?? []) records.hold(map, key, holder, records.versionOf(before, map, key));
  await before.storeProjectStructure();

  const first = await start(texts);
  await completeNotes(first.vars, first.store);
  const { vars, store } = await start(texts);
  expect([vars.isSynced('job'), vars.sites['house'].company_id]).toEqual([isSynced, 2]);
  // A later correction is one: nobody makes up for notes twice.
  vars.sites['house'].site_name = 'Mill Street';
  await vars.storeProjectStructure();
  // The first pass has stored its mark, so this call returns before it looks at a project, and the
  // new name still counts as unsent.
  await completeNotes(vars, store);
  expect(vars.isSynced('job')).toBe(false);
});
