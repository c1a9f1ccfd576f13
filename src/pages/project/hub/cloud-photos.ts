import type { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { CloudImage } from '../../../providers/cloud/look-ups';
import type { CloudId } from '../../../providers/global-vars/fields/cloud';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { Photo } from '../../../providers/global-vars/records';
import type { PhotoManager } from '../../../providers/photos/photo-manager';

interface PhotoServices {
  vars: GlobalVars;
  cloud: Pick<CloudDataCallsProvider, 'equipmentShow' | 'fetchPhoto'>;
  photos: Pick<PhotoManager, 'createFileName'>;
}

/**
 * Brings photos of a project's system that were taken on another phone. What is here already stays, also photos that
 * have not reached the cloud. Silent, for the next opening tries again.
 */
export async function loadCloudPhotos(services: PhotoServices, projectKey: string): Promise<void> {
  const { vars, cloud } = services;
  const site = vars.siteOf(projectKey)?.cloud_id;
  const system = vars.equipmentOf(projectKey)?.cloud_id;
  if (!site || !system) return;
  try {
    const { data } = await cloud.equipmentShow(site, system);
    await vars.recordKeeper.records.complete;
    await Promise.all((data?.images ?? []).map((image) => loadPhoto(services, projectKey, system, image)));
  } catch (error) {
    console.warn('Photos of the system:', String(error));
  }
}

async function loadPhoto(
  { vars, cloud, photos }: PhotoServices,
  projectKey: string,
  system: CloudId,
  { id, s_label: tag, s_expiring_signed_uri: address }: CloudImage,
): Promise<void> {
  const sections = () => Object.values(vars.equipmentOf(projectKey)?.photos ?? {});
  const isKnown = (): boolean =>
    sections().some((section) => section.photos.some((photo) => photo.id === id || photo.stored_id === id)) ||
    vars.equipmentOf(projectKey)?.photos_deleted?.includes(id) === true;
  if (!tag || !address || vars.equipmentOf(projectKey)?.cloud_id !== system || isKnown()) return;
  const { equipmentKey: shown = '' } = vars.projects[projectKey];
  // Named after the system, since another phone has taken it: a photo that is named after the project would go along to
  // its next system.
  const name = photos.createFileName(tag, shown);
  const file_name = await cloud.fetchPhoto(address, tag, name).catch(() => undefined);
  const equipment = vars.equipmentOf(projectKey);
  // The project may have turned to another system meanwhile.
  if (!file_name || equipment?.cloud_id !== system || isKnown()) return;

  const { equipmentKey = '' } = vars.projects[projectKey];
  vars.recordKeeper.records.changeQuietly(vars, 'equipment', equipmentKey, () => {
    vars.initializeEquipmentPhotos(projectKey);
    equipment.photos!['equipment'].photos.push({ id, tag, section: 'equipment', file_name } as Photo);
    const field = `photo_${tag}`;
    const latest = (equipment as Record<string, unknown>)[field];
    const shown = sections()
      .flatMap((section) => section.photos)
      .find((photo) => photo.file_name === latest);
    // The cloud counts upwards; a photo without a number is newer than all that it has.
    if (!latest || (shown?.id ?? Infinity) < id) Object.assign(equipment, { [field]: file_name });
  });
  void vars.storeProjectStructure();
}
