import { load } from '../file-store/blobs';
import { drawOnWhite } from './draw-on-white';
import type { PictureTools } from './picture-tools';
import { PictureViewer } from './picture-viewer';

const QUALITY = 0.8;

/** Pictures by the web view's own means, on a phone as in a browser. */
export class PagePictureTools implements PictureTools {
  /** `openOutside` shows a file in the device's viewer, for web views that cannot share. */
  constructor(private readonly openOutside?: (address: string) => Promise<void>) {}

  async show(address: string, title: string): Promise<void> {
    await decode(address);
    new PictureViewer(address, title, () => this.share(address, title)).open();
  }

  async size(address: string): Promise<{ width: number; height: number }> {
    const { naturalWidth: width, naturalHeight: height } = await decode(address);
    return { width, height };
  }

  async toJpeg(address: string, width: number, height: number): Promise<string> {
    return drawOnWhite(await decode(address), width, height).toDataURL('image/jpeg', QUALITY);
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
