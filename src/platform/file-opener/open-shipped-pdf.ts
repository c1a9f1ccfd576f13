import type { Browser } from '../browser';
import type { DeviceKind } from '../device-kind';
import type { FileStore } from '../file-store/file-store';
import type { FileOpener } from './file-opener';

export interface PdfNeeds {
  device: DeviceKind;
  files: FileStore;
  opener: FileOpener;
  browser: Browser;
}

/**
 * Opens a PDF that ships with the app. A phone's viewer, and its in-app browser, cannot read the app's own files, so
 * there it opens a copy.
 */
export async function openShippedPdf({ device, files, opener, browser }: PdfNeeds, name: string): Promise<void> {
  const path = `assets/pdf/${name}`;
  if (!device.onDevice) return browser.inside(new URL(path, document.baseURI).href);
  await files.copy('shipped', path, 'externalCache', name);
  await opener.open('externalCache', name, 'application/pdf');
}
