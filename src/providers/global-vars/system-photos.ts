import type { FileSent } from './fields/cloud';
import { VISIT_PHOTOS } from './fields/sign-off';
import { allFields, SERIALS, type EquipmentRecord, type Photo, type PhotoSection } from './records';

/*
 * A system's record names the photos of all visits to it. In the cloud, photos of its machines, such as a nameplate,
 * are filed with the system, and all others with the customer.
 */

export const listedIn = ({ photos = {} }: EquipmentRecord = {}): Photo[] =>
  Object.values(photos).flatMap((section) => section.photos);

/** The files of all photos: those in the sections, and those in fields named after their tags. */
export const filesOf = (system: EquipmentRecord = {}): unknown[] => [
  // Only these fields, since reading the others may unpack long values.
  ...Object.keys(system).flatMap((field) => (field.startsWith('photo_') ? [allFields(system)[field]] : [])),
  ...listedIn(system).map(({ file_name }) => file_name),
];

/** The name of a photo's file begins with the key of the project that took it. */
const OWNER = /^([A-Za-z0-9]{14})_/;

export const isOfProject = (file: unknown, projectKey: string): boolean =>
  typeof file === 'string' && !!file && [undefined, projectKey].includes(OWNER.exec(file)?.[1]);

/** ms; the file's name tells when a photo was taken. */
export const takenAt = (file: unknown): number => Number(/_(\d+)\.jpg$/.exec(String(file))?.[1]);

export const hasPhotos = (system: EquipmentRecord | undefined): boolean =>
  filesOf(system).some((file) => takenAt(file));

/** The photos that a project has taken of a system, without those about the visit itself, such as an invoice. */
export function photosBy(projectKey: string, system: EquipmentRecord = {}): unknown[] {
  const visitPhotos: unknown[] = VISIT_PHOTOS.map((tag) => allFields(system)[`photo_${tag}`]);
  return [...new Set(filesOf(system))].filter(
    (file) => String(file).startsWith(`${projectKey}_`) && !visitPhotos.includes(file),
  );
}

const isOfMachine = ({ section, tag }: Photo): boolean => tag !== section;
const isOfVisit = ({ tag }: Photo): boolean => VISIT_PHOTOS.some((one) => one === tag);

/**
 * Whether quick tests were taken of one machine, and not of two units in one house. `tested`: the systems as the tests
 * recorded them. They are the same if a serial number, or the photo in the field `photo`, is.
 */
export function isOneMachine([first, ...others]: readonly EquipmentRecord[], photo: string): boolean {
  const isSame = (other: EquipmentRecord): boolean =>
    [...SERIALS, photo].some(
      (field) => !!allFields(first)[field] && allFields(first)[field] === allFields(other)[field],
    );
  return others.every(isSame);
}

/**
 * Whether there is a newer photo of the same machine, so that reports leave this one out. In the quick tests its file
 * stays, since it may be the previous customer's. Photos of how a system was found belong to their visit, and are
 * always shown.
 */
export function isRetaken(
  system: EquipmentRecord = {},
  photo: Photo,
  tested: readonly EquipmentRecord[] = [],
): boolean {
  const field = `photo_${photo.tag}`;
  const other = allFields(system)[field];
  if (!isOfMachine(photo) || isOfVisit(photo) || !isOneMachine(tested, field)) return false;
  return takenAt(other) > takenAt(photo.file_name) && listedIn(system).some(({ file_name }) => file_name === other);
}

/** A photo as if it had never been sent, so that it is sent once more, to another place in the cloud. */
const unsent = <File extends FileSent>({ id: _id, stored_id: _stored, ...file }: File) => file;

/** Notes that a photo was taken out of a system, so that it doesn't come back from the cloud. */
export function noteGone(system: EquipmentRecord, { id, stored_id }: FileSent): void {
  const number = id ?? stored_id;
  if (number) system.photos_deleted = [...new Set([...(system.photos_deleted ?? []), number])];
}

/**
 * Takes the photos for which `isHis` is true out of a system's record, and returns them as part of another one.
 * `isSameCustomer`: the cloud has filed some of them with the customer already, where they stay.
 */
export function takePhotos(
  system: EquipmentRecord,
  isHis: (photo: Partial<Photo>) => boolean,
  isSameCustomer = false,
): EquipmentRecord {
  const tagged = Object.entries(system).filter(
    ([field, file]) => field.startsWith('photo_') && isHis({ file_name: file }),
  );
  for (const [field] of tagged) delete allFields(system)[field];
  const his = Object.fromEntries(tagged) as EquipmentRecord;
  const sections = Object.entries(system.photos ?? {});
  if (!sections.some(([, { photos }]) => photos.some(isHis))) return his;
  his.photos = {};
  for (const [key, section] of sections) {
    const photos = section.photos.filter(isHis);
    for (const photo of photos) if (isOfMachine(photo)) noteGone(system, photo);
    // The file of a machine's earlier photo may be deleted, so that only the latest one can be sent again.
    const isLatest = ({ tag }: Photo, at: number): boolean => !photos.slice(at + 1).some((photo) => photo.tag === tag);
    const staysThere = (photo: Photo, at: number): boolean =>
      isSameCustomer && !(isOfMachine(photo) && isLatest(photo, at));
    his.photos[key] = {
      ...section,
      notes: null,
      photos: photos.map((photo, at) => (staysThere(photo, at) ? photo : unsent(photo))),
    };
    section.photos = section.photos.filter((photo) => !photos.includes(photo));
  }
  nameNewest(system, tagged);
  return his;
}

/** Where a photo that is gone stood under a tag, the newest remaining one stands there again. */
function nameNewest(system: EquipmentRecord, replaced: [field: string, file: unknown][]): void {
  for (const [field] of replaced) {
    const last = listedIn(system).findLast((photo) => isOfMachine(photo) && `photo_${photo.tag}` === field);
    if (last) allFields(system)[field] = last.file_name;
  }
}

/**
 * Has photos that are filed with a customer sent again, when the system belongs to another one than the cloud knows.
 */
export function sendAnew(system: EquipmentRecord, isHis: (file: unknown) => boolean = () => true): void {
  const { photos = {}, photos_sent: sent = {} } = system;
  for (const file of Object.keys(sent)) if (isHis(file)) sent[file] = unsent(sent[file]);
  for (const section of Object.values(photos))
    section.photos = section.photos.map((photo) =>
      isOfMachine(photo) || !isHis(photo.file_name) ? photo : unsent(photo),
    );
}

/**
 * Has the photos of a system's machines sent again, when its record is another system of the cloud than was thought.
 */
export function sendMachinesAnew({ photos = {} }: EquipmentRecord): void {
  for (const section of Object.values(photos))
    section.photos = section.photos.map((photo) => (isOfMachine(photo) ? unsent(photo) : photo));
}

/** The cloud's numbers of photos, by file. It may have a photo though its answer was lost. */
export const numbersOf = (system: EquipmentRecord = {}): (readonly [file: unknown, id: number | undefined])[] => [
  ...Object.entries(system.photos_sent ?? {}).map(([file, { id, stored_id }]) => [file, id ?? stored_id] as const),
  ...listedIn(system).map(({ file_name, id, stored_id }) => [file_name, id ?? stored_id] as const),
];

/**
 * Notes which photos of a system the cloud has filed with the previous customer: they are sent anew, and then deleted
 * there. `before`: their numbers until now.
 */
export function noteMisfiled(system: EquipmentRecord, before: ReadonlyMap<unknown, number | undefined>): void {
  const left = numbersOf(system).flatMap(([file, id]) => (id === before.get(file) ? [] : (before.get(file) ?? [])));
  if (left.length) system.photos_misfiled = [...new Set([...(system.photos_misfiled ?? []), ...left])];
}

/** Whether a photo of a machine is in the cloud, so that every phone that shows the system has it. */
export const isShared = (system: EquipmentRecord, file: unknown): boolean =>
  listedIn(system).some((photo) => photo.file_name === file && !!photo.id && isOfMachine(photo));

/** Moves photos from one system's record to another one, where they stand beside those that it has. */
export function movePhotos(from: EquipmentRecord, to: EquipmentRecord, files: readonly unknown[]): void {
  const listed = new Set<unknown>(listedIn(from).map(({ file_name }) => file_name));
  // A photo that is in no section stays if another one stands under the same tag there.
  const left = Object.entries(from).flatMap(([field, file]) =>
    !listed.has(file) && allFields(to)[field] ? [file] : [],
  );
  const moved = files.filter((file) => !left.includes(file));
  const { photos = {}, ...tagged } = takePhotos(from, ({ file_name }) => moved.includes(file_name), true);
  for (const [field, file] of Object.entries(tagged)) {
    allFields(to)[field] ||= file;
    const sent = from.photos_sent?.[String(file)];
    if (sent) (to.photos_sent ??= {})[String(file)] = sent;
  }
  const sections = Object.entries(from.photos ?? {});
  // A section's notes go along only if no photo stays there: they may be about the remaining ones.
  const isNoted = ({ notes, photos }: PhotoSection): boolean => !!notes && !photos.length;
  if (!moved.length && !sections.some(([, section]) => isNoted(section))) return;
  for (const [key, section] of sections) {
    const before = to.photos?.[key]?.notes;
    // The other record's notes had been copied from there: not twice.
    if (before && section.notes?.endsWith(before)) section.notes = section.notes.slice(0, -before.length).trimEnd();
    const his = photos[key]?.photos ?? [];
    // Also empty sections: a contractor's unit has one for each photo that it needs.
    const there = ((to.photos ??= {})[key] ??= { ...section, notes: null, photos: [] });
    there.photos.push(...his);
    for (const { file_name, tag } of his.filter(isOfMachine).toReversed()) allFields(to)[`photo_${tag}`] ||= file_name;
    if (!isNoted(section)) continue;
    there.notes = [there.notes, section.notes].filter(Boolean).join('\n');
    there.hasNotes ||= section.hasNotes;
  }
}
