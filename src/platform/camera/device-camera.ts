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
const NO_LIBRARY = /denied access to photos/;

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
    const isInApp = from === 'camera' && this.device.system === 'ios';
    const uri = await (isInApp ? this.photographInApp() : this.photograph(from, purpose)).catch(
      (error: { code?: string; message?: string }) => {
        const reason = `${error.code} ${error.message}`;
        throw NO_CAMERA.test(reason) ? cameraRefused() : NO_LIBRARY.test(reason) ? libraryRefused() : error;
      },
    );
    if (!uri) throw new Error('No picture was taken');
    return uri;
  }

  private async photographInApp(): Promise<string | undefined> {
    const { Camera: Plugin } = await plugin();
    return (await Plugin.takePhoto({ ...PICTURE, saveToGallery: false })).uri;
  }

  /**
   * Of the plugin's two ways only this one makes a JPEG of whatever the library holds, such as HEIC, which Android's web
   * view can't read. And Android's camera is an app of its own: only here its photo survives the end of this one.
   */
  private async photograph(from: PictureSource, purpose: Purpose): Promise<string | undefined> {
    const { Camera: Plugin, CameraResultType, CameraSource } = await plugin();
    await this.store.set(UNDER_WAY, purpose).catch(() => undefined);
    try {
      const source = from === 'library' ? CameraSource.Photos : CameraSource.Camera;
      return (await Plugin.getPhoto({ ...PICTURE, resultType: CameraResultType.Uri, source })).path;
    } finally {
      void this.store.remove(UNDER_WAY).catch(() => undefined);
    }
  }
}

const PICTURE = { quality: PICTURE_QUALITY, correctOrientation: true };
