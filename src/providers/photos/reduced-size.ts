export interface Size {
  width: number;
  height: number;
}

/** The size in which a picture goes into a report and to the cloud, in pixels; smaller pictures grow to it. */
export function reducedSize({ width, height }: Size, betterQuality = false): Size {
  const factor = betterQuality ? 2 : 1;
  const ratio = width / height;
  const widest = 1400 * factor;
  const reduced = { width: 1000 * factor * ratio, height: 1000 * factor };
  return reduced.width > widest ? { width: widest, height: widest / ratio } : reduced;
}
