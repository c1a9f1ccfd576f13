import { PICTURE_QUALITY, type Camera, type PictureSource } from './camera';

export class DeviceCamera implements Camera {
  async take(from: PictureSource): Promise<string> {
    const { Camera: Plugin, MediaTypeSelection } = await import('@capacitor/camera');
    const options = { quality: PICTURE_QUALITY, correctOrientation: true };
    const picture =
      from === 'camera'
        ? await Plugin.takePhoto({ ...options, saveToGallery: false })
        : (await Plugin.chooseFromGallery({ ...options, mediaType: MediaTypeSelection.Photo })).results[0];
    if (!picture?.uri) throw new Error('No picture was taken');
    return picture.uri;
  }
}
