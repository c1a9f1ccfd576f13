import { unitOf } from '../global-vars/project-types';
import { isRecord, type EquipmentRecord, type PhotoSection, type ProjectRecord } from '../global-vars/records';
import { childOf, type TemplateEntry } from './template-tree';

/** The template's own entries, which stand before those of the photos. */
const OWN_ENTRIES = 3;

/** The photos that a unit's documentation asks for, by their tags. */
const wantedPhotos = (tree: TemplateEntry): [string, TemplateEntry][] =>
  Object.entries(childOf(tree, 'photo_documentation') ?? {})
    .slice(OWN_ENTRIES)
    .filter((entry): entry is [string, TemplateEntry] => isRecord(entry[1]));

/** An empty section for each photo that a contractor's unit needs. */
export const emptyPhotoSections = (tree: TemplateEntry): Record<string, PhotoSection> =>
  Object.fromEntries(
    wantedPhotos(tree).map(([tag, { name }]) => [
      tag,
      { name: typeof name === 'string' ? name : tag, hasNotes: false, notes: null, photos: [] },
    ]),
  );

/** Starts a unit's photo documentation over. */
export function initBrandvik(tree: TemplateEntry, project: ProjectRecord, equipment: EquipmentRecord): void {
  equipment.photos = emptyPhotoSections(tree);
  if (unitOf(project.specialProjectType)?.isPackage) equipment.system_type = 'Package';
}

/**
 * Notes how much of a unit's photo documentation is there; readings that were taken may stand in for a photo. Sections
 * that the technician has added count too. Gives whether the documentation's form was submitted: only that makes it
 * complete.
 */
export function scorePhotos(tree: TemplateEntry, project: ProjectRecord, equipment?: EquipmentRecord): boolean {
  if (equipment && !equipment.photos) initBrandvik(tree, project, equipment);
  const isBypassed = (tag: string): boolean => Boolean((project as Record<string, unknown>)[`${tag}_bypassed`]);
  const present = Object.entries(equipment?.photos ?? {}).filter(
    ([tag, { photos }]) => photos.length || isBypassed(tag),
  );
  const wanted = wantedPhotos(tree).length;
  project.photo_count = present.length;
  project.photo_score = wanted ? Math.round((present.length / wanted) * 100) : 0;
  return project.photo_documentation_submitted === true;
}
