import type { Size } from './picture-tools';

/**
 * Decodes, scales and encodes a picture on a thread of its own; on white, for a JPEG has no transparent parts. A JPEG can
 * be decoded at an eighth of its size or at several of them, which takes a tenth of the time; not all web views offer it.
 */
const SCRIPT = `
async function decode(file, width, height, full) {
  const size = { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' };
  if (self.ImageDecoder && file.type === 'image/jpeg') {
    const eighths = Math.min(Math.ceil((width / full.width) * 8), 8);
    const decoder = new ImageDecoder({
      type: file.type,
      data: await file.arrayBuffer(),
      desiredWidth: Math.ceil((full.width * eighths) / 8),
      desiredHeight: Math.ceil((full.height * eighths) / 8),
    });
    const { image } = await decoder.decode();
    decoder.close();
    try {
      // The web view keeps hundreds of MB of what is drawn without this step.
      if (image.displayWidth >= Math.min(width, full.width)) return await createImageBitmap(image, size);
    } finally {
      image.close();
    }
  }
  return createImageBitmap(file, size);
}
onmessage = async ({ data: { file, width, height, full, quality } }) => {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { alpha: false });
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  const picture = await decode(file, width, height, full);
  context.drawImage(picture, 0, 0, width, height);
  picture.close();
  postMessage(new FileReaderSync().readAsDataURL(await canvas.convertToBlob({ type: 'image/jpeg', quality })));
};
addEventListener('unhandledrejection', ({ reason }) => { throw reason; });`;

/** ms for which threads wait for further pictures. */
const PATIENCE = 2000;
const waiting: Worker[] = [];
let end: ReturnType<typeof setTimeout> | undefined;

function wait(worker: Worker): void {
  waiting.push(worker);
  clearTimeout(end);
  end = setTimeout(() => {
    for (const idle of waiting.splice(0)) idle.terminate();
  }, PATIENCE);
}

let address: string | undefined;

function newWorker(): Worker {
  address ??= URL.createObjectURL(new Blob([SCRIPT], { type: 'text/javascript' }));
  return new Worker(address);
}

/** Gives a data URL. A photo of a phone's camera takes a tenth of a second, during which the screen would stand still. */
export async function scaleApart(file: Blob, full: Size, size: Size, quality: number): Promise<string> {
  const worker = waiting.pop() ?? newWorker();
  try {
    const jpeg = await new Promise<string>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<string>) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage({ file, full, quality, width: Math.round(size.width), height: Math.round(size.height) });
    });
    wait(worker);
    return jpeg;
  } catch (error) {
    worker.terminate();
    throw error;
  }
}
