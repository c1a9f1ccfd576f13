/** Pixels. */
export interface Size {
  width: number;
  height: number;
}

export interface PictureTools {
  /** Full screen, with the title, and a button to hand the picture on. */
  show(address: string, title: string): Promise<void>;
  size(address: string): Promise<Size>;
  /** Scaled to exactly this size, as a data URL. */
  toJpeg(address: string, width: number, height: number): Promise<string>;
}
