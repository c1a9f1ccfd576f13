import { InjectionToken } from '@angular/core';
import type { Photo } from '../global-vars/records';

/** What sends photos to the cloud. */
export interface PhotoUpload {
  /** Rejects when the photo did not arrive; it then goes with its project's next sync. */
  sendPhoto(project: string, photo: Photo, picture: string): Promise<void>;
}

/** The cloud client, which lies above this layer. */
export const PHOTO_UPLOAD = new InjectionToken<PhotoUpload>('PhotoUpload');
