/*
 * Keeps files in IndexedDB and lends out object URLs for the pictures among them. Shipped files
 * are not in the database: `read` loads them from their address. `write` and `remove` also drop a
 * picture's URL, so the next `pictureAddress` reads the file anew.
 */
import { createStore, del, get, set, type UseStore } from 'idb-keyval';
import type { Enter } from '../capacitor/events';
import { load, toDataUrl } from './blobs';
import type { FileStore, Place } from './file-store';

/** A browser's files: blobs in its database "zelvora-files", under the place and the path. */
export class BrowserFileStore implements FileStore {
  private files?: UseStore;
  /** Addresses of pictures that have been asked for; empty while one is being made. */
  private readonly addresses = new Map<string, string>();

  constructor(private readonly enter: Enter) {}

  private get store(): UseStore {
    return (this.files ??= createStore('zelvora-files', 'files'));
  }

  async read(place: Place, path: string): Promise<Blob> {
    if (place === 'shipped') return load(path);
    const content = await get<Blob>(key(place, path), this.store);
    if (!content) throw new Error(`No file ${path}`);
    return content;
  }

  /**
   * Reads the whole file, and takes any failure for a missing one.
   */
  async exists(place: Place, path: string): Promise<boolean> {
    return this.read(place, path).then(
      () => true,
      () => false,
    );
  }

  async write(place: Place, path: string, content: Blob): Promise<void> {
    await set(key(place, path), content, this.store);
    // Only files under `data` ever get a picture address.
    if (place === 'data') this.forget(path);
  }

  async readText(address: string): Promise<string> {
    return (await load(address)).text();
  }

  async readDataUrl(place: Place, path: string): Promise<string> {
    return toDataUrl(await this.read(place, path));
  }

  async copyIn(address: string, place: Place, name: string): Promise<void> {
    await this.write(place, name, await load(address));
    // Released only after the write, so a failed copy leaves the address usable.
    if (address.startsWith('blob:')) URL.revokeObjectURL(address);
  }

  async copy(from: Place, fromPath: string, to: Place, toPath: string): Promise<void> {
    await this.write(to, toPath, await this.read(from, fromPath));
  }

  async remove(place: Place, path: string): Promise<void> {
    // `del` would pass over a missing key in silence.
    if (!(await this.exists(place, path))) throw new Error(`No file ${path}`);
    await del(key(place, path), this.store);
    if (place === 'data') this.forget(path);
  }

  /**
   * Folders need no making: `data` and `a/b.jpg` simply give the key `data/a/b.jpg`.
   */
  async makeFolder(): Promise<void> {}

  pictureAddress(path: string | undefined): string {
    if (!path) return '';
    const known = this.addresses.get(path);
    if (known !== undefined) return known;
    // Set before the read, so that further calls meanwhile do not start another. If the read
    // fails, the empty entry stays until `forget` removes it.
    this.addresses.set(path, '');
    this.read('data', path).then(
      (content) => this.enter(() => this.addresses.set(path, URL.createObjectURL(content))),
      () => undefined,
    );
    return '';
  }

  private forget(path: string): void {
    const address = this.addresses.get(path);
    // An empty entry has no URL to release yet.
    if (address) URL.revokeObjectURL(address);
    this.addresses.delete(path);
  }
}

const key = (place: Place, path: string): string => `${place}/${path}`;
