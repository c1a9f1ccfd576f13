import type { Size } from './picture-tools';

/**
 * Decodes, scales and encodes a picture on a thread of its own; on white, for a JPEG has no transparent parts. A JPEG can
 * be decoded at an eighth of its size or at several of them, which takes a tenth of the time; not all web views offer it.
 */
const SCRIPT = `
async function decode(file, width, height, full) {
  if (self.ImageDecoder && file.type === 'image/jpeg') {
    const eighths = Math.min(Math.ceil((width / full.width) * 8), 8);
    const decoder = new ImageDecoder({
      type: file.type,
      data: await file.arrayBuffer(),
      desiredWidth: Math.ceil((full.width * eighths) / 8),
      desiredHeight: Math.ceil((full.height * eighths) / 8),
    });
    const { image } = await decoder.decode();
    if (image.displayWidth >= Math.min(width, full.width)) return image;
  }
  return createImageBitmap(file, { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' });
}
onmessage = async ({ data: { file, width, height, full, quality } }) => {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { alpha: false });
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(await decode(file, width, height, full), 0, 0, width, height);
  postMessage(await canvas.convertToBlob({ type: 'image/jpeg', quality }));
};
addEventListener('unhandledrejection', ({ reason }) => { throw reason; });`;

/** A photo of a phone's camera takes a tenth of a second, during which the screen would stand still. */
export async function scaleApart(file: Blob, full: Size, size: Size, quality: number): Promise<Blob> {
  const address = URL.createObjectURL(new Blob([SCRIPT], { type: 'text/javascript' }));
  const worker = new Worker(address);
  try {
    return await new Promise((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<Blob>) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage({ file, full, quality, width: Math.round(size.width), height: Math.round(size.height) });
    });
  } finally {
    worker.terminate();
    URL.revokeObjectURL(address);
  }
}
