import type { FileSent } from './fields/cloud';
import { VISIT_PHOTOS } from './fields/sign-off';
import { allFields, type EquipmentRecord, type Photo, type PhotoSection } from './records';

/*
 * A system's record names the photos of all its visits. The cloud files those of machines with the system, and all others
 * with the customer.
 */

export const listedIn = ({ photos = {} }: EquipmentRecord = {}): Photo[] =>
  Object.values(photos).flatMap((section) => section.photos);

/** Those that sections list, and those that stand under their tags. */
export const filesOf = (system: EquipmentRecord = {}): unknown[] => [
  // Other fields may be long, and are read only for whoever needs them.
  ...Object.keys(system).flatMap((field) => (field.startsWith('photo_') ? [allFields(system)[field]] : [])),
  ...listedIn(system).map(({ file_name }) => file_name),
];

/** The name of a photo's file begins with the key of the project that took it. */
const OWNER = /^([A-Za-z0-9]{14})_/;

export const isOfProject = (file: unknown, projectKey: string): boolean =>
  typeof file === 'string' && !!file && [undefined, projectKey].includes(OWNER.exec(file)?.[1]);

/** ms; the file's name tells when a photo was taken. */
export const takenAt = (file: unknown): number => Number(/_(\d+)\.jpg$/.exec(String(file))?.[1]);

/** The photos of a system that a project has taken. Papers belong to the visit. */
export function photosBy(projectKey: string, system: EquipmentRecord = {}): unknown[] {
  const papers: unknown[] = VISIT_PHOTOS.map((tag) => allFields(system)[`photo_${tag}`]);
  return [...new Set(filesOf(system))].filter(
    (file) => String(file).startsWith(`${projectKey}_`) && !papers.includes(file),
  );
}

const isOfMachine = ({ section, tag }: Photo): boolean => tag !== section;
const isOfVisit = ({ tag }: Photo): boolean => VISIT_PHOTOS.some((one) => one === tag);

const SERIALS = ['condenser_serial', 'ah_serial', 'evaporator_serial'] as const;

/**
 * A house may have two units, and not everybody types their nameplates. `tested`: what the quick tests say of their systems;
 * under `photo` stands the photo in question.
 */
export function isOneMachine([first, ...others]: readonly EquipmentRecord[], photo: string): boolean {
  const isSame = (other: EquipmentRecord): boolean =>
    [...SERIALS, photo].some(
      (field) => !!allFields(first)[field] && allFields(first)[field] === allFields(other)[field],
    );
  return others.every(isSame);
}

/**
 * A machine has been photographed anew since. In the quick tests the file stays, for it may be the last customer's, but no
 * report shows it beside the new one. How a system was found belongs to each visit.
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

/** The cloud is to have the file in another place, too. An upload that is under way still ends in the one before. */
const unsent = <File extends FileSent>({ id: _id, stored_id: _stored, ...file }: File) => file;

/** The cloud has a photo of a system that no longer lists it: it must not come back from there. */
export function noteGone(system: EquipmentRecord, { id, stored_id }: FileSent): void {
  const number = id ?? stored_id;
  if (number) system.photos_deleted = [...new Set([...(system.photos_deleted ?? []), number])];
}

/** Takes some of the photos out of a system's record, for another one; `isSameCustomer`: who has his own already. */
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
    // Of a machine's earlier photo the file may be gone.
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
  if (!isSameCustomer) nameNewest(system, tagged);
  return his;
}

/** What the next customer's photos had replaced stands under its tags again. */
function nameNewest(system: EquipmentRecord, replaced: [field: string, file: unknown][]): void {
  for (const [field] of replaced) {
    const last = listedIn(system).findLast((photo) => isOfMachine(photo) && `photo_${photo.tag}` === field);
    if (last) allFields(system)[field] = last.file_name;
  }
}

/** The customer turns out to be another one: what is filed with the one before goes to him as well. */
export function sendAnew(system: EquipmentRecord, isHis: (file: unknown) => boolean = () => true): void {
  const { photos = {}, photos_sent: sent = {} } = system;
  for (const file of Object.keys(sent)) if (isHis(file)) sent[file] = unsent(sent[file]);
  for (const section of Object.values(photos))
    section.photos = section.photos.map((photo) =>
      isOfMachine(photo) || !isHis(photo.file_name) ? photo : unsent(photo),
    );
}

/** The system turns out to be another one of the cloud's: the photos of its machines go there as well. */
export function sendMachinesAnew({ photos = {} }: EquipmentRecord): void {
  for (const section of Object.values(photos))
    section.photos = section.photos.map((photo) => (isOfMachine(photo) ? unsent(photo) : photo));
}

/** Whether the cloud has a machine's photo, for every phone that shows the system. */
export const isShared = (system: EquipmentRecord, file: unknown): boolean =>
  listedIn(system).some((photo) => photo.file_name === file && !!photo.id && isOfMachine(photo));

/** A visit's photos go along to the record that takes the place of the one before, and stand beside those that it has. */
export function movePhotos(from: EquipmentRecord, to: EquipmentRecord, files: readonly unknown[]): void {
  const listed = new Set<unknown>(listedIn(from).map(({ file_name }) => file_name));
  // What only stands under its tag replaces no other photo.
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
  // What is noted beside other visits' photos is about those.
  const isNoted = ({ notes, photos }: PhotoSection): boolean => !!notes && !photos.length;
  if (!moved.length && !sections.some(([, section]) => isNoted(section))) return;
  for (const [key, section] of sections) {
    const before = to.photos?.[key]?.notes;
    // They had come from there.
    if (before && section.notes?.endsWith(before)) section.notes = section.notes.slice(0, -before.length).trimEnd();
    const his = photos[key]?.photos ?? [];
    // Empty ones, too: a contractor's unit has one for each photo that it needs.
    const there = ((to.photos ??= {})[key] ??= { ...section, notes: null, photos: [] });
    there.photos.push(...his);
    for (const { file_name, tag } of his.filter(isOfMachine).toReversed()) allFields(to)[`photo_${tag}`] ||= file_name;
    if (!isNoted(section)) continue;
    there.notes = [there.notes, section.notes].filter(Boolean).join('\n');
    there.hasNotes ||= section.hasNotes;
  }
}
