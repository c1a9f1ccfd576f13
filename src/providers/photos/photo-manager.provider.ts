/*
 * Gives the whole app one PhotoManager through a root token. The factory gathers what the manager
 * needs with inject, which works there because Angular runs factories in an injection context.
 */
import { inject, InjectionToken } from '@angular/core';
import { CAMERA, DEVICE_KIND, FILE_STORE, PICTURE_TOOLS } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { GlobalVars } from '../global-vars/global-vars';
import { PhotoManager } from './photo-manager';

/** Made with the first page that needs it. */
export const PHOTO_MANAGER = new InjectionToken<PhotoManager>('PhotoManager', {
  providedIn: 'root',
  factory: () =>
    new PhotoManager({
      vars: inject(GlobalVars),
      camera: inject(CAMERA),
      files: inject(FILE_STORE),
      pictures: inject(PICTURE_TOOLS),
      dialogs: inject(Dialogs),
      device: inject(DEVICE_KIND),
    }),
});
