import { VISIT_PHOTOS } from './fields/sign-off';
import { allFields, type EquipmentRecord, type ProjectRecord } from './records';

const VISIT_PHOTO = new RegExp(`^photo_(${VISIT_PHOTOS.join('|')})$`);

/** The files of a project's photos that stand under a tag: in its system's record, in the partner firm's, or in its own. */
export function taggedFiles(
  project: ProjectRecord | undefined,
  equipment: EquipmentRecord | undefined,
): { tag: string; file: string }[] {
  // Other fields may be long, and are read only for whoever needs them.
  const found = (record: object = {}, name: RegExp) =>
    Object.keys(record).flatMap((field) => {
      const tag = name.exec(field)?.[1];
      const file = tag && allFields(record)[field];
      return tag && typeof file === 'string' && file ? { tag, file } : [];
    });
  const system = found(equipment, /^photo_(.+)/);
  // The system's record names the newest such photo of all its visits.
  const visitPhotos = found(project, VISIT_PHOTO).filter(({ file }) => !system.some((one) => one.file === file));
  return [...system, ...visitPhotos, ...found(project?.sarnell, /(.+)_photo$/)];
}
