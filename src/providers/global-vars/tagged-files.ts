import { allFields, type EquipmentRecord, type ProjectRecord } from './records';

/** The files of a project's photos that stand under a tag: in its system's record, and in the partner firm's. */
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
  return [...found(equipment, /^photo_(.+)/), ...found(project?.sarnell, /(.+)_photo$/)];
}
