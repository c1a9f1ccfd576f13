/*
 * Builds the one PDF service of the app when it is first injected, from the platform's files and
 * opener, the photos and the PDF writer.
 */
import { inject, InjectionToken } from '@angular/core';
import { FILE_OPENER, FILE_STORE } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { PHOTO_MANAGER } from '../photos/photo-manager.provider';
import { tellFailure } from './export/tell-failure';
import { PDF_WRITER } from './paper/pdf-writer.provider';
import { PdfServiceProvider } from './pdf-service';

export const PDF_SERVICE = new InjectionToken<PdfServiceProvider>('PdfServiceProvider', {
  providedIn: 'root',
  factory: () => {
    // Taken while the factory runs, because `inject` works only then; `failed` is called much
    // later.
    const dialogs = inject(Dialogs);
    return new PdfServiceProvider({
      files: inject(FILE_STORE),
      opener: inject(FILE_OPENER),
      photos: inject(PHOTO_MANAGER),
      openWriter: inject(PDF_WRITER),
      failed: () => tellFailure(dialogs),
    });
  },
});
