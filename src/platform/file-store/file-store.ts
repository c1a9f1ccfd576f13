/**
 * Where files live: the app's own data; on Android also its folders outside, which other apps can read. What ships with
 * the app can only be read.
 */
export type Place = 'data' | 'externalData' | 'externalStorage' | 'externalCache' | 'shipped';

export interface FileStore {
  exists(place: Place, path: string): Promise<boolean>;
  /** Replaces a file of that name. */
  write(place: Place, path: string, content: Blob): Promise<void>;
  read(place: Place, path: string): Promise<Blob>;
  /** Any file that the device has handed to the app. */
  readText(address: string): Promise<string>;
  readDataUrl(place: Place, path: string): Promise<string>;
  /** Takes in a file from a temporary address, such as the camera's. */
  copyIn(address: string, place: Place, name: string): Promise<void>;
  copy(from: Place, fromPath: string, to: Place, toPath: string): Promise<void>;
  remove(place: Place, path: string): Promise<void>;
  makeFolder(place: Place, path: string): Promise<void>;
  /**
   * For the `src` of an `<img>`, from the app's data. Empty without a name, and for the moment in which the address is
   * still being made: ask again at each refresh.
   */
  pictureAddress(path: string | undefined): string;
}
