/*
 * Has the user choose an image file and gives the address of a JPEG made from it, by decoding the
 * file, drawing it on a canvas and encoding that.
 */
import { NEVER } from 'rxjs';
import { drawOnWhite } from '../picture-tools/draw-on-white';
import { PICTURE_QUALITY, type Camera, type PictureSource } from './camera';

/** A file chooser; on a phone's browser it offers the camera itself. */
export class BrowserCamera implements Camera {
  readonly late = NEVER;

  async take(from: PictureSource): Promise<string> {
    const file = await chooseFile(from);
    const picture = await createImageBitmap(file);
    const canvas = drawOnWhite(picture, picture.width, picture.height);
    picture.close();
    // The canvas takes a quality from 0 to 1, so 40 becomes 0.4. It calls back with null when it
    // can't make the image.
    const jpeg = await new Promise<Blob | null>((resolve) =>
      canvas.toBlob(resolve, 'image/jpeg', PICTURE_QUALITY / 100),
    );
    if (!jpeg) throw new Error('The picture cannot be read');
    // The address keeps the JPEG in memory until it is revoked or the page goes away, so that is
    // left to the caller.
    return URL.createObjectURL(jpeg);
  }
}

function chooseFile(from: PictureSource): Promise<File> {
  return new Promise((resolve, reject) => {
    const chooser = document.createElement('input');
    chooser.type = 'file';
    chooser.accept = 'image/*';
    if (from === 'camera') chooser.setAttribute('capture', 'environment');
    chooser.hidden = true;
    // Every outcome passes through here, so the hidden input doesn't stay in the page.
    const done = (settle: () => void) => {
      chooser.remove();
      settle();
    };
    chooser.addEventListener('cancel', () => done(() => reject(new Error('No picture was chosen'))));
    chooser.addEventListener('change', () => {
      const file = chooser.files?.[0];
      done(() => (file ? resolve(file) : reject(new Error('No picture was chosen'))));
    });
    document.body.append(chooser);
    chooser.click();
  });
}
