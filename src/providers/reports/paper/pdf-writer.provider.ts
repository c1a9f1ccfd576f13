import { InjectionToken } from '@angular/core';
import { load } from '../../../platform/file-store/blobs';
import { PageTextPictures } from './page-text-pictures';
import { PdfWriter } from './write-pdf';

/** Opens a writer; nothing of it is loaded before. */
export const PDF_WRITER = new InjectionToken<() => Promise<PdfWriter>>('PdfWriter', {
  providedIn: 'root',
  factory: () => () =>
    PdfWriter.open({
      load: async (address) => new Uint8Array(await (await load(address)).arrayBuffer()),
      textPictures: new PageTextPictures(),
    }),
});
