import { InjectionToken } from '@angular/core';

export interface EquipmentPhotoUpload {
  /** Sends a photo to the cloud's record of the system, by default the active project's, and gives the image's id. */
  createTmpForEquipmentPhotos(base64: string, tag: string, projectKey?: string): Promise<number>;
}

/** Until the cloud client sends photos of systems, they stay on the phone. */
export const EQUIPMENT_PHOTO_UPLOAD = new InjectionToken<EquipmentPhotoUpload>('EquipmentPhotoUpload', {
  providedIn: 'root',
  factory: () => ({
    createTmpForEquipmentPhotos: () => Promise.reject(new Error('Photos of systems are not uploaded yet')),
  }),
});
