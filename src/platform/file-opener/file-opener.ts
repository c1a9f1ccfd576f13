import type { Place } from '../file-store/file-store';

export interface FileOpener {
  /** Shows a file in the device's own viewer. */
  open(place: Place, path: string, mimeType: string): Promise<void>;
}
