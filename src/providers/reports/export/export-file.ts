import type { AppLifecycle } from '../../../platform/app-lifecycle';
import type { DeviceKind } from '../../../platform/device-kind';
import type { FileOpener } from '../../../platform/file-opener/file-opener';
import type { FileStore } from '../../../platform/file-store/file-store';

export interface ExportNeeds {
  device: DeviceKind;
  lifecycle: Pick<AppLifecycle, 'ready'>;
  files: Pick<FileStore, 'exists' | 'makeFolder' | 'write' | 'readDataUrl'>;
  opener: FileOpener;
  /** What a browser does with a document in place of all this. */
  download(content: Blob, name: string): void;
  /** Tells the user that there is no document. */
  failed(): void;
}

export interface ExportedDocument {
  content: Blob;
  extension: 'pdf' | 'csv';
  /** Its name as a browser's download. */
  downloadName: string;
}

/** How far an export has come; the share menu shows these numbers. */
export const STEP = {
  started: 3,
  drawn: 4,
  ready: 5,
  folderFound: 6,
  folderMissing: 7,
  folderMade: 8,
  folderRefused: 9,
  written: 10,
  returning: 11,
  encoded: 12,
  fileRead: 13,
  linking: 14,
  returned: 15,
} as const;
export type ExportStep = (typeof STEP)[keyof typeof STEP];

export interface ExportOptions {
  progress?: (step: ExportStep) => void;
  /** What becomes of the written file; without it the device shows it. */
  handOn?: () => Promise<void>;
}

const PLACE = 'externalStorage';
const FOLDER = 'exports';
const TYPES = { pdf: 'application/pdf', csv: 'text/csv' };

/** Reports and tables leave the app through one file, "export.pdf" or "export.csv", which the next one replaces. */
export class ExportFile {
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly needs: ExportNeeds) {}

  /**
   * Makes a document and hands it on. One export waits for the other, since `handOn` reads the shared file back. Gives
   * whether the document got out; the user hears when it did not.
   */
  async export(make: () => Promise<ExportedDocument>, options: ExportOptions = {}): Promise<boolean> {
    const mine = this.last.then(async () => this.deliver(await make(), options));
    this.last = mine.catch(() => undefined);
    const isOut = await mine.catch((error: unknown) => {
      console.warn('The export failed', error);
      return false;
    });
    if (!isOut) this.needs.failed();
    return isOut;
  }

  /** The file as it was written last, as a data URL. */
  read(extension: ExportedDocument['extension'] = 'pdf'): Promise<string> {
    return this.needs.files.readDataUrl(PLACE, path(extension));
  }

  private async deliver(
    { content, extension, downloadName }: ExportedDocument,
    { progress = () => undefined, handOn }: ExportOptions,
  ): Promise<boolean> {
    const { device, files, lifecycle, opener } = this.needs;
    if (!device.onDevice) {
      this.needs.download(content, downloadName);
      return true;
    }
    await lifecycle.ready();
    progress(STEP.ready);
    if (await files.exists(PLACE, FOLDER)) progress(STEP.folderFound);
    else {
      progress(STEP.folderMissing);
      try {
        await files.makeFolder(PLACE, FOLDER);
      } catch (error) {
        console.warn('The folder for exports could not be made', error);
        progress(STEP.folderRefused);
        return false;
      }
      progress(STEP.folderMade);
    }
    await files.write(PLACE, path(extension), content);
    progress(STEP.written);
    await (handOn ? handOn().catch(withoutCause) : opener.open(PLACE, path(extension), TYPES[extension]));
    return true;
  }
}

const path = (extension: ExportedDocument['extension']): string => `${FOLDER}/export.${extension}`;

/** The cause may hold a link with a customer's data, and is not for the log. */
const withoutCause = (): never => {
  throw new Error('The document could not be handed on');
};
