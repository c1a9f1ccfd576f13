export type PictureSource = 'camera' | 'library';

/** Of 100: enough for a nameplate, small enough for years of photos. */
export const PICTURE_QUALITY = 40;

export interface Camera {
  /** Gives the address of a temporary JPEG file, the right way up. Rejects when nothing was taken. */
  take(from: PictureSource): Promise<string>;
}
