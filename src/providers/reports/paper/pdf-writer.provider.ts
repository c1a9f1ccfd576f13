import { InjectionToken } from '@angular/core';
import { load } from '../../../platform/file-store/blobs';
import { PageTextPictures } from './page-text-pictures';
import { PdfWriter } from './write-pdf';

/** Opens the app's writer. Nothing of it is loaded before; later documents find it open. */
export const PDF_WRITER = new InjectionToken<() => Promise<PdfWriter>>('PdfWriter', {
  providedIn: 'root',
  factory: () => {
    let writer: Promise<PdfWriter> | undefined;
    const open = () =>
      PdfWriter.open({
        load: async (address) => new Uint8Array(await (await load(address)).arrayBuffer()),
        textPictures: new PageTextPictures(),
      }).catch((error: unknown) => {
        // The next document tries again.
        writer = undefined;
        throw error;
      });
    return () => (writer ??= open());
  },
});
