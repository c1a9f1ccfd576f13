const WIDTH = 406;
const HEIGHT = 337;
const QUALITY = 0.65;
/** ms */
const PATIENCE = 10_000;

/** The picture behind an address as a JPEG data URL; undefined when it does not come. */
export async function capturePicture(address: string): Promise<string | undefined> {
  if (!address) return undefined;
  const picture = new Image();
  // Else its pixels could not be read back.
  picture.crossOrigin = 'anonymous';
  picture.src = address;
  const late = new Promise<never>((_, reject) => setTimeout(() => reject(new Error('It is late')), PATIENCE));
  try {
    await Promise.race([picture.decode(), late]);
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [WIDTH, HEIGHT];
    canvas.getContext('2d')!.drawImage(picture, 0, 0);
    return canvas.toDataURL('image/jpeg', QUALITY);
  } catch (error) {
    // The address holds a key, which no log may show.
    console.warn('No picture of the map:', error instanceof Error ? error.name : '');
    return undefined;
  }
}
