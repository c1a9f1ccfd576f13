import { load } from '../file-store/blobs';
import { drawOnWhite } from './draw-on-white';
import type { PictureTools, ReducedPicture, Size } from './picture-tools';
import { PictureViewer } from './picture-viewer';
import { scaleApart } from './scale-apart';

const QUALITY = 0.8;
/** Bytes, in which most pictures have said how large they are; a camera's notes and its preview come first. */
const BEGINNING = 0x40000;

/** Pictures by the web view's own means, on a phone as in a browser. */
export class PagePictureTools implements PictureTools {
  /**
   * `openOutside` shows a file in the device's viewer, for web views that cannot share. `cannotOpen` tells the user that
   * there is none.
   */
  constructor(
    private readonly openOutside?: (address: string) => Promise<void>,
    private readonly cannotOpen?: () => void,
  ) {}

  async show(address: string, title: string): Promise<void> {
    await decode(address);
    new PictureViewer(address, title, (close) => this.share(address, title, close)).open();
  }

  async toJpeg(address: string, width: number, height: number): Promise<string> {
    try {
      return (await this.reduce(await load(address), () => ({ width, height }))).jpeg;
    } catch {
      return drawOnPage(address, { width, height });
    }
  }

  async reduce(file: Blob, to: (full: Size) => Size): Promise<ReducedPicture> {
    const full = await sizeOf(file.slice(0, BEGINNING, file.type)).catch(() => sizeOf(file));
    const size = to(full);
    // Older web views draw on the page alone.
    const jpeg = await scaleApart(file, full, size, QUALITY).catch(() =>
      withAddress(file, (address) => drawOnPage(address, size)),
    );
    return { jpeg, full };
  }

  private async share(address: string, title: string, close: () => void): Promise<void> {
    const name = `${title.replace(/[^\w.-]/g, '_').replace(/\.jpg$/, '')}.jpg`;
    const file = new File([await load(address)], name, { type: 'image/jpeg' });
    if (navigator.canShare?.({ files: [file] })) return navigator.share({ files: [file], title });
    if (this.openOutside)
      return this.openOutside(address).catch(() => {
        // It would cover the message.
        close();
        this.cannotOpen?.();
      });
    const link = document.createElement('a');
    link.href = URL.createObjectURL(file);
    link.download = name;
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  }
}

async function withAddress<T>(file: Blob, work: (address: string) => Promise<T>): Promise<T> {
  const address = URL.createObjectURL(file);
  try {
    return await work(address);
  } finally {
    URL.revokeObjectURL(address);
  }
}

const sizeOf = (file: Blob): Promise<Size> =>
  withAddress(file, async (address) => {
    const picture = new Image();
    await new Promise((resolve, reject) => {
      picture.onload = resolve;
      picture.onerror = reject;
      picture.src = address;
    });
    return { width: picture.naturalWidth, height: picture.naturalHeight };
  });

const drawOnPage = async (address: string, { width, height }: Size): Promise<string> =>
  drawOnWhite(await decode(address), width, height).toDataURL('image/jpeg', QUALITY);

async function decode(address: string): Promise<HTMLImageElement> {
  const picture = new Image();
  picture.crossOrigin = 'anonymous';
  picture.src = address;
  await picture.decode();
  return picture;
}
