/*
 * Resolves a stored file to its address on the phone and hands that, with the file's type, to a
 * viewer. The content itself is not read here.
 */
import type { DeviceKind } from '../device-kind';
import type { Place } from '../file-store/file-store';
import { folderOf } from '../file-store/folders';
import type { FileOpener } from './file-opener';

export class DeviceFileOpener implements FileOpener {
  constructor(private readonly device: DeviceKind) {}

  async open(place: Place, path: string, mimeType: string): Promise<void> {
    // Both plugins load side by side, when a file is opened.
    const [{ Filesystem }, { FileOpener: Opener }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor-community/file-opener'),
    ]);
    const { uri } = await Filesystem.getUri({ path, directory: folderOf(place, this.device) });
    await Opener.open({ filePath: uri, contentType: mimeType });
  }
}
