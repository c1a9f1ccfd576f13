import type { FileStore, Place } from '../file-store/file-store';
import type { FileOpener } from './file-opener';

/** A browser shows a file in a tab of its own. */
export class BrowserFileOpener implements FileOpener {
  constructor(private readonly files: FileStore) {}

  async open(place: Place, path: string, mimeType: string): Promise<void> {
    const content = await this.files.read(place, path);
    const address = URL.createObjectURL(new Blob([content], { type: mimeType }));
    window.open(address, '_blank', 'noopener');
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  }
}
