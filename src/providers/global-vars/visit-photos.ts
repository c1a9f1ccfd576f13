import { type VisitPhoto, VISIT_PHOTOS } from './fields/sign-off';
import type { GlobalVars } from './global-vars';

type Records = Pick<GlobalVars, 'projects' | 'projectOf' | 'equipmentOf'>;
export type VisitPhotoField = `photo_${VisitPhoto}`;

export const isVisitPhoto = (tag: string): tag is VisitPhoto => (VISIT_PHOTOS as readonly string[]).includes(tag);

/** A project's key, or a user's own words, as they stand in file names. */
export const inFileName = (text: string): string => text.replace(/[^A-Za-z0-9_.-]/g, '_');

const OWNER = new RegExp(`^(.+)_(?:${VISIT_PHOTOS.join('|')})_\\d+\\.jpg$`);

/** The project for which such a photo was taken; undefined for a file that says nothing of it. */
const ownerOf = (file: string | undefined): string | undefined => OWNER.exec(file ?? '')?.[1];

/**
 * The file of a project's photo of its visit. The system's record names the newest one, which may be a later project's:
 * then it doesn't count here.
 */
export function visitPhotoOf(vars: Records, proof: VisitPhoto, key = ''): string | undefined {
  const field: VisitPhotoField = `photo_${proof}`;
  const owners = [undefined, inFileName(key)];
  return [vars.projectOf(key)?.[field], vars.equipmentOf(key)?.[field]].find(
    (file) => !!file && owners.includes(ownerOf(file)),
  );
}

/** The photos of a project's visit, by the names under which its template asks for them. */
export const visitPhotosOf = (vars: Records, key?: string): Partial<Record<VisitPhotoField, string>> =>
  Object.fromEntries(VISIT_PHOTOS.map((proof) => [`photo_${proof}`, visitPhotoOf(vars, proof, key)]));

/** Notes a new photo of a project's visit, and gives the one that it replaces. */
export function noteVisitPhoto(vars: Records, proof: VisitPhoto, key: string, file: string): string | undefined {
  const field: VisitPhotoField = `photo_${proof}`;
  const [project, system] = [vars.projectOf(key), vars.equipmentOf(key)];
  const before = visitPhotoOf(vars, proof, key);
  // The system's record may be the only one that names another project's photo: it moves to that project.
  const other = vars.projects[ownerOf(system?.[field]) ?? ''];
  if (other && other !== project) other[field] ??= system?.[field];
  for (const record of [project, system]) if (record) record[field] = file;
  return before;
}
