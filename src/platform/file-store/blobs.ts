/** A file's content as a data URL. */
export function toDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error ?? new Error('Unreadable'));
    reader.readAsDataURL(content);
  });
}

/** A file from an address that the web view itself can load. */
export async function load(address: string): Promise<Blob> {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`No file at ${address}`);
  return reply.blob();
}

/** The bytes of a text in which each character stands for one. */
export function bytesOf(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}

/** The content of a data URL. */
export const fromDataUrl = (dataUrl: string): Blob =>
  new Blob([bytesOf(atob(dataUrl.slice(dataUrl.indexOf(',') + 1)))]);
