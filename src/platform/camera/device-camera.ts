import { App, type RestoredListenerEvent } from '@capacitor/app';
import type { Photo } from '@capacitor/camera';
import { defer, filter, mergeMap } from 'rxjs';
import { pluginEvents, type Enter } from '../capacitor/events';
import { cameraRefused, libraryRefused } from '../capacitor/refusals';
import type { DeviceKind } from '../device-kind';
import type { KeyValueStore } from '../key-value-store';
import { PICTURE_QUALITY, type Camera, type PictureSource, type Purpose } from './camera';

const UNDER_WAY = 'photo_under_way';
const NO_CAMERA = /CAMR-0003|denied access to camera/;
const NO_LIBRARY = /CAMR-0005/;

/* The plugin loads with the first photo, not with the app. */
const plugin = () => import('@capacitor/camera');

export class DeviceCamera implements Camera {
  readonly late = defer(() =>
    pluginEvents<RestoredListenerEvent>(this.enter, (callback) => App.addListener('appRestoredResult', callback)),
  ).pipe(
    filter(({ pluginId, success }) => pluginId === 'Camera' && success),
    mergeMap(async ({ data }) => {
      const purpose = (await this.store.get<Purpose>(UNDER_WAY)) ?? {};
      await this.store.remove(UNDER_WAY);
      return { address: (data as Photo).path ?? '', purpose };
    }),
  );

  constructor(
    private readonly device: DeviceKind,
    private readonly store: Pick<KeyValueStore, 'get' | 'set' | 'remove'>,
    private readonly enter: Enter,
  ) {}

  async take(from: PictureSource, purpose: Purpose = {}): Promise<string> {
    const uri = await (
      from === 'library'
        ? this.choose()
        : this.device.system === 'android'
          ? this.photograph(purpose)
          : this.photographInApp()
    ).catch((error: { code?: string; message?: string }) => {
      const reason = `${error.code} ${error.message}`;
      throw NO_CAMERA.test(reason) ? cameraRefused() : NO_LIBRARY.test(reason) ? libraryRefused() : error;
    });
    if (!uri) throw new Error('No picture was taken');
    return uri;
  }

  private async choose(): Promise<string | undefined> {
    const { Camera: Plugin, MediaTypeSelection } = await plugin();
    const options = { ...PICTURE, mediaType: MediaTypeSelection.Photo };
    return (await Plugin.chooseFromGallery(options)).results[0]?.uri;
  }

  private async photographInApp(): Promise<string | undefined> {
    const { Camera: Plugin } = await plugin();
    return (await Plugin.takePhoto({ ...PICTURE, saveToGallery: false })).uri;
  }

  /** Android's camera is an app of its own. Of the plugin's two ways only this one survives the end of this app. */
  private async photograph(purpose: Purpose): Promise<string | undefined> {
    const { Camera: Plugin, CameraResultType, CameraSource } = await plugin();
    await this.store.set(UNDER_WAY, purpose).catch(() => undefined);
    try {
      const options = { ...PICTURE, resultType: CameraResultType.Uri, source: CameraSource.Camera };
      return (await Plugin.getPhoto(options)).path;
    } finally {
      void this.store.remove(UNDER_WAY).catch(() => undefined);
    }
  }
}

const PICTURE = { quality: PICTURE_QUALITY, correctOrientation: true };
