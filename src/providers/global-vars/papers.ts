import { type VisitPhoto, VISIT_PHOTOS } from './fields/sign-off';
import type { GlobalVars } from './global-vars';

type Records = Pick<GlobalVars, 'projects' | 'projectOf' | 'equipmentOf'>;
export type PaperField = `photo_${VisitPhoto}`;

export const isPaper = (tag: string): tag is VisitPhoto => (VISIT_PHOTOS as readonly string[]).includes(tag);

/** What stands in file names of a project's key, or of a user's own words. */
export const inFileName = (text: string): string => text.replace(/[^A-Za-z0-9_.-]/g, '_');

const OWNER = new RegExp(`^(.+)_(?:${VISIT_PHOTOS.join('|')})_\\d+\\.jpg$`);

/** The project in whose name a paper was photographed; undefined for a file that says nothing of it. */
const ownerOf = (file: string | undefined): string | undefined => OWNER.exec(file ?? '')?.[1];

/**
 * The file of a project's paper. It belongs to the visit, but systems are visited again: their record names the newest
 * of all its projects.
 */
export function paperOf(vars: Records, proof: VisitPhoto, key = ''): string | undefined {
  const field: PaperField = `photo_${proof}`;
  const owners = [undefined, inFileName(key)];
  return [vars.projectOf(key)?.[field], vars.equipmentOf(key)?.[field]].find(
    (file) => !!file && owners.includes(ownerOf(file)),
  );
}

/** What the template asks for under these names. */
export const papersOf = (vars: Records, key?: string): Partial<Record<PaperField, string>> =>
  Object.fromEntries(VISIT_PHOTOS.map((proof) => [`photo_${proof}`, paperOf(vars, proof, key)]));

/** Notes a project's new paper, and gives the one that it replaces. */
export function notePaper(vars: Records, proof: VisitPhoto, key: string, file: string): string | undefined {
  const field: PaperField = `photo_${proof}`;
  const [project, system] = [vars.projectOf(key), vars.equipmentOf(key)];
  const before = paperOf(vars, proof, key);
  // Another project's paper may be named there alone.
  const other = vars.projects[ownerOf(system?.[field]) ?? ''];
  if (other && other !== project) other[field] ??= system?.[field];
  for (const record of [project, system]) if (record) record[field] = file;
  return before;
}
