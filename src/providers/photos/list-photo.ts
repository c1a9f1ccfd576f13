import type { GlobalVars } from '../global-vars/global-vars';
import type { Photo } from '../global-vars/records';
import type { PhotoManager, ReducedPhoto } from './photo-manager';
import type { PhotoUpload } from './photo-upload';

export interface ListingNeeds {
  vars: GlobalVars;
  photos: PhotoManager;
  upload: PhotoUpload;
}

/**
 * Lists a photo that has been taken with those of a section of its system, and sends it to the cloud. Rejects when it did
 * not arrive there.
 */
export async function listPhoto(
  { vars, photos, upload }: ListingNeeds,
  name: string,
  project: string,
  { tag, fileName, aspect_ratio, base64 }: ReducedPhoto,
): Promise<void> {
  vars.initializeEquipmentPhotos(project);
  const sections = vars.equipmentOf(project)?.photos ?? {};
  const section = name in sections ? name : 'equipment';
  const photo: Photo = { tag, section, file_name: fileName, aspect_ratio };
  sections[section]?.photos.push(photo);
  photos.brandvik_photo_observable.next(section);
  // The photo must be known after a restart, whether it reaches the cloud or not.
  void vars.storeProjectStructure();
  await upload.sendPhoto(project, photo, base64);
}
