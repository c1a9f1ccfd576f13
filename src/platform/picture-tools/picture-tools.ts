/** Pixels. */
export interface Size {
  width: number;
  height: number;
}

export interface ReducedPicture {
  /** A data URL. */
  jpeg: string;
  /** What the picture measured before. */
  full: Size;
}

export interface PictureTools {
  /** Full screen, with the title, and a button to hand the picture on. */
  show(address: string, title: string): Promise<void>;
  /** Scaled to exactly this size, as a data URL. */
  toJpeg(address: string, width: number, height: number): Promise<string>;
  /** Scales the picture of a file to the size that follows from its own. */
  reduce(file: Blob, to: (full: Size) => Size): Promise<ReducedPicture>;
}
