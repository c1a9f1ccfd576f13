/*
 * Makes the photo documentation of a system, stores it as a file and opens it. `gatherImages`
 * reads the pictures, `createPhotoDocumentationPdf` lays them out and has them written, and
 * `saveAndOpenPdf` stores and shows the result. Errors in storing or opening end in
 * `saveAndOpenPdf`, earlier ones in `gatherImages`; both log them and tell the user once through
 * `fail`.
 */
import type { FileOpener } from '../../platform/file-opener/file-opener';
import type { FileStore } from '../../platform/file-store/file-store';
import type { EquipmentRecord, PhotoSection } from '../global-vars/records';
import type { PhotoManager } from '../photos/photo-manager';
import { letter } from './paper/drawing';
import { notesPages } from './paper/notes';
import type { PdfWriter } from './paper/write-pdf';
import { getImageBase64s, sectionsOfFiles } from './photos/equipment-photos';
import { photoPages } from './photos/photo-pages';

export interface PdfServiceNeeds {
  files: Pick<FileStore, 'write'>;
  opener: FileOpener;
  photos: Pick<PhotoManager, 'getBase64'>;
  openWriter: () => Promise<PdfWriter>;
  /** Tells the user that there is no document. */
  failed(): void;
}

const PDF = 'application/pdf';

/** Keeps PDFs under names of their own and shows them. */
export class PdfServiceProvider {
  /**
   * The writer comes as a function, so nothing of it is opened until a document is to be made.
   */
  constructor(private readonly needs: PdfServiceNeeds) {}

  /** `data` is Base64, with or without a data URL's header; with `ready` set it is the file itself. */
  async saveAndOpenPdf(data: string | Blob, fileName: string, ready = false): Promise<void> {
    const { files, opener } = this.needs;
    try {
      // The file must be stored before the opener is asked for it by name. The conversion is
      // inside the `try` too, since `atob` throws on text that is not Base64.
      await files.write('externalData', fileName, ready ? (data as Blob) : this.convertBase64ToBlob(String(data), PDF));
      await opener.open('externalData', fileName, PDF);
    } catch (error) {
      this.fail(error);
    }
  }

  private fail(error: unknown): void {
    console.warn('A PDF could not be made or opened', error);
    this.needs.failed();
  }

  convertBase64ToBlob(data: string, type = ''): Blob {
    // Base64 has no comma, so only a header can match: "data:application/pdf;base64,JVBE" becomes
    // "JVBE", and bare data stays whole.
    const text = atob(data.replace(/^[^,]+,/, '').replace(/\s/g, ''));
    return new Blob([Uint8Array.from(text, (character) => character.charCodeAt(0))], { type });
  }

  /** The photo documentation of a system. `progress` hears how many of its photos are ready. */
  async gatherImages(
    equipment: EquipmentRecord,
    _projectKey?: string,
    progress?: (done: number, all: number) => void,
  ): Promise<void> {
    // A record without photos ends here, with neither a document nor a message.
    if (!equipment.photos) return;
    // If reading the pictures fails as a whole, the document is made from the sections as the
    // record holds them.
    const photos = await sectionsOfFiles(this.needs.photos, equipment.photos, progress).catch((error: unknown) => {
      console.warn('error creating base64, still making pdf', error);
      return equipment.photos;
    });
    // `saveAndOpenPdf` deals with its own errors, so this hears only of those in opening the
    // writer, layout or writing.
    await this.createPhotoDocumentationPdf({ photos }).catch((error: unknown) => this.fail(error));
  }

  getImageBase64s(photos: Record<string, PhotoSection>): Promise<Record<string, PhotoSection>> {
    return getImageBase64s(this.needs.photos, photos);
  }

  async createPhotoDocumentationPdf({ photos = {} }: EquipmentRecord): Promise<void> {
    const writer = await this.needs.openWriter();
    // The face must be that of the writer that prints, or lines would be broken at other widths
    // than they get on paper.
    const { pages, further } = photoPages(writer.face, Object.values(photos));
    // Without a photo to show there are no pages, and one blank letter page stands in for them.
    // Notes that found no room follow at the end.
    const content = await writer.write([...(pages.length ? pages : [letter()]), ...notesPages(writer.face, further)]);
    await this.saveAndOpenPdf(content, 'photos.pdf', true);
  }
}
