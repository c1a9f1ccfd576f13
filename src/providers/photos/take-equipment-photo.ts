import type { GlobalVars } from '../global-vars/global-vars';
import type { Photo } from '../global-vars/records';
import type { PhotoManager } from './photo-manager';
import type { PhotoUpload } from './photo-upload';

interface Needs {
  vars: GlobalVars;
  photos: PhotoManager;
  upload: PhotoUpload;
}

/** Takes a photo of a project's system, lists it with the system's photos, and sends it to the cloud. */
export async function takeEquipmentPhoto(
  { vars, photos, upload }: Needs,
  tag: string,
  project: string,
  fromLibrary = false,
): Promise<void> {
  let failure: unknown;
  const taken = await photos.takePictureOf(tag, project, fromLibrary).catch((error: unknown) => void (failure = error));
  const equipment = vars.equipmentOf(project);
  if (!taken || !equipment) {
    console.error('error taking picture: ' + JSON.stringify(failure));
    return;
  }
  vars.initializeEquipmentPhotos(project);
  const photo: Photo = { tag, section: 'equipment', file_name: taken.fileName, aspect_ratio: taken.aspect_ratio };
  console.log('photos: ' + JSON.stringify(equipment.photos));
  equipment.photos?.['equipment'].photos.push(photo);
  // The photo must be known after a restart, whether it reaches the cloud or not.
  void vars.storeProjectStructure();
  try {
    await upload.sendPhoto(project, photo, taken.base64);
    console.log('uploaded');
  } catch (error) {
    console.error('error uploading equipment photo: ' + JSON.stringify(error));
  }
}
