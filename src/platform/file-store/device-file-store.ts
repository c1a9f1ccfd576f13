/*
 * Keeps files through Capacitor's Filesystem plugin, which takes and gives file contents as text.
 * Most calls load the plugin, turn the place into one of its directories and hand over the path.
 * Nothing can be written to 'shipped', and it has no directory: its files are read with `load`,
 * and asking for its folder throws. Picture addresses are needed at once, without a promise, so
 * the data folder's address is looked up once and kept.
 */
import { Capacitor } from '@capacitor/core';
import type { Directory } from '@capacitor/filesystem';
import type { Enter } from '../capacitor/events';
import type { DeviceKind } from '../device-kind';
import { load, toDataUrl } from './blobs';
import type { FileStore, Place } from './file-store';
import { folderOf } from './folders';

/* The plugin loads with the first call, not with the app. */
const plugin = () => import('@capacitor/filesystem');

/** Bytes that go to the device at a time: on the way they are text, several times over. Base64 joins threes of them. */
const PORTION = 3_000_000;

/** The files of a phone. */
export class DeviceFileStore implements FileStore {
  private dataFolder = '';
  private asked = false;

  constructor(
    private readonly device: DeviceKind,
    private readonly enter: Enter,
  ) {}

  private folder(place: Place): Directory {
    return folderOf(place, this.device);
  }

  /**
   * Every failure counts as "not there", whatever its reason.
   */
  async exists(place: Place, path: string): Promise<boolean> {
    const { Filesystem } = await plugin();
    const found = place === 'shipped' ? load(path) : Filesystem.stat({ path, directory: this.folder(place) });
    return found.then(
      () => true,
      () => false,
    );
  }

  /**
   * Only the first portion replaces the file; the rest are awaited one by one, because each must
   * land at the end of what is there. With 7,000,000 bytes, `writeFile` gets 3,000,000, then
   * `appendFile` gets 3,000,000 and 1,000,000. An empty blob still makes a file, since the first
   * call stands outside the loop.
   */
  async write(place: Place, path: string, content: Blob): Promise<void> {
    const { Filesystem } = await plugin();
    const file = { path, directory: this.folder(place) };
    const portion = async (start: number) => afterComma(await toDataUrl(content.slice(start, start + PORTION)));
    await Filesystem.writeFile({ ...file, data: await portion(0), recursive: true });
    for (let start = PORTION; start < content.size; start += PORTION)
      await Filesystem.appendFile({ ...file, data: await portion(start) });
  }

  async read(place: Place, path: string): Promise<Blob> {
    if (place === 'shipped') return load(path);
    const { Filesystem } = await plugin();
    const { uri } = await Filesystem.getUri({ path, directory: this.folder(place) });
    // The web view takes the bytes itself; through the plugin they would come as text.
    return load(Capacitor.convertFileSrc(uri));
  }

  async readText(address: string): Promise<string> {
    const { Filesystem, Encoding } = await plugin();
    return String((await Filesystem.readFile({ path: address, encoding: Encoding.UTF8 })).data);
  }

  async readDataUrl(place: Place, path: string): Promise<string> {
    if (place === 'shipped') return toDataUrl(await load(path));
    const { Filesystem } = await plugin();
    const { data } = await Filesystem.readFile({ path, directory: this.folder(place) });
    // Without an encoding the plugin gives bare Base64, so the head of the data URL is put on
    // here.
    return `data:${typeOf(path)};base64,${String(data)}`;
  }

  async copyIn(address: string, place: Place, name: string): Promise<void> {
    const { Filesystem } = await plugin();
    await Filesystem.copy({ from: address, to: name, toDirectory: this.folder(place) });
  }

  async copy(from: Place, fromPath: string, to: Place, toPath: string): Promise<void> {
    // The plugin has no directory to copy from here, so the content passes through memory.
    if (from === 'shipped') return this.write(to, toPath, await load(fromPath));
    const { Filesystem } = await plugin();
    const directory = this.folder(from);
    await Filesystem.copy({ from: fromPath, directory, to: toPath, toDirectory: this.folder(to) });
  }

  async remove(place: Place, path: string): Promise<void> {
    const { Filesystem } = await plugin();
    await Filesystem.deleteFile({ path, directory: this.folder(place) });
  }

  async makeFolder(place: Place, path: string): Promise<void> {
    if (await this.exists(place, path)) return;
    const { Filesystem } = await plugin();
    await Filesystem.mkdir({ path, directory: this.folder(place), recursive: true });
  }

  pictureAddress(path: string | undefined): string {
    if (!path) return '';
    // The lookup ends later, so this call still gives an empty string.
    if (!this.asked) void this.findDataFolder();
    return this.dataFolder && `${this.dataFolder}/${encodeURIComponent(path)}`;
  }

  private async findDataFolder(): Promise<void> {
    // Set before the first await, so that many pictures drawn in one refresh start a single
    // lookup. A failure clears it, and the next call tries again.
    this.asked = true;
    try {
      const { Filesystem } = await plugin();
      const { uri } = await Filesystem.getUri({ path: '', directory: this.folder('data') });
      // The slash at the end goes, because `pictureAddress` puts in its own.
      this.enter(() => (this.dataFolder = Capacitor.convertFileSrc(uri.replace(/\/$/, ''))));
    } catch {
      this.asked = false;
    }
  }
}

const afterComma = (dataUrl: string): string => dataUrl.slice(dataUrl.indexOf(',') + 1);
/**
 * The ending must be lower case; every other path is labelled a JPEG.
 */
const typeOf = (path: string): string => (path.endsWith('.pdf') ? 'application/pdf' : 'image/jpeg');
