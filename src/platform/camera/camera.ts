import type { Observable } from 'rxjs';

export type PictureSource = 'camera' | 'library';

/** Of 100: enough for a nameplate, small enough for years of photos. */
export const PICTURE_QUALITY = 40;

/** What a photo is for, in the words of whoever takes it. */
export type Purpose = Record<string, unknown>;

export interface Camera {
  /** Gives the address of a temporary JPEG file, the right way up. Rejects when nothing was taken. */
  take(from: PictureSource, purpose?: Purpose): Promise<string>;
  /** A photo that came too late: the phone had ended the app while its camera was open. It waits for the listener. */
  readonly late: Observable<{ address: string; purpose: Purpose }>;
}
