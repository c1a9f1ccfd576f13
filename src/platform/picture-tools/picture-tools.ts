export interface PictureTools {
  /** Full screen, with the title, and a button to hand the picture on. */
  show(address: string, title: string): Promise<void>;
  size(address: string): Promise<{ width: number; height: number }>;
  /** Scaled to exactly this size, as a data URL. */
  toJpeg(address: string, width: number, height: number): Promise<string>;
}
