import { load, toDataUrl } from '../file-store/blobs';
import { drawOnWhite } from './draw-on-white';
import type { PictureTools, Size } from './picture-tools';
import { PictureViewer } from './picture-viewer';
import { scaleApart } from './scale-apart';

const QUALITY = 0.8;

/** Pictures by the web view's own means, on a phone as in a browser. */
export class PagePictureTools implements PictureTools {
  /** `openOutside` shows a file in the device's viewer, for web views that cannot share. */
  constructor(private readonly openOutside?: (address: string) => Promise<void>) {}

  async show(address: string, title: string): Promise<void> {
    await decode(address);
    new PictureViewer(address, title, () => this.share(address, title)).open();
  }

  /** Needs only the beginning of the file. */
  async size(address: string): Promise<Size> {
    const picture = new Image();
    await new Promise((resolve, reject) => {
      picture.onload = resolve;
      picture.onerror = reject;
      picture.src = address;
    });
    return { width: picture.naturalWidth, height: picture.naturalHeight };
  }

  async toJpeg(address: string, width: number, height: number): Promise<string> {
    try {
      const [file, full] = await Promise.all([load(address), this.size(address)]);
      return await toDataUrl(await scaleApart(file, full, { width, height }, QUALITY));
    } catch {
      // Older web views draw on the page alone.
      return drawOnWhite(await decode(address), width, height).toDataURL('image/jpeg', QUALITY);
    }
  }

  private async share(address: string, title: string): Promise<void> {
    const name = `${title.replace(/[^\w.-]/g, '_').replace(/\.jpg$/, '')}.jpg`;
    const file = new File([await load(address)], name, { type: 'image/jpeg' });
    if (navigator.canShare?.({ files: [file] })) return navigator.share({ files: [file], title });
    if (this.openOutside) return this.openOutside(address);
    const link = document.createElement('a');
    link.href = URL.createObjectURL(file);
    link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  }
}

async function decode(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.crossOrigin = 'anonymous';
  picture.src = address;
  await picture.decode();
  return picture;
}
