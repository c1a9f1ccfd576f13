import { listPhoto, type ListingNeeds } from './list-photo';

/** Takes a photo of a project's system, lists it with the system's photos, and sends it to the cloud. */
export async function takeEquipmentPhoto(
  needs: ListingNeeds,
  tag: string,
  project: string,
  fromLibrary = false,
): Promise<void> {
  const { photos, vars } = needs;
  let failure: unknown;
  const taken = await photos
    .takePictureOf(tag, project, fromLibrary, false, 'equipment')
    .catch((error: unknown) => void (failure = error));
  if (!taken || !vars.equipmentOf(project)) {
    console.error('error taking picture: ' + JSON.stringify(failure));
    return;
  }
  console.log('photos: ' + JSON.stringify(vars.equipmentOf(project)?.photos));
  try {
    await listPhoto(needs, 'equipment', project, taken);
    console.log('uploaded');
  } catch (error) {
    console.error('error uploading equipment photo: ' + JSON.stringify(error));
  }
}
