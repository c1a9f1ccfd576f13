/*
 * Builds the app's `ExportFile` from the platform's tokens and the browser download, so that
 * exports from different reports wait in one queue.
 */
import { inject, InjectionToken } from '@angular/core';
import { APP_LIFECYCLE, DEVICE_KIND, FILE_OPENER, FILE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../dialogs/dialogs';
import { download } from './download';
import { ExportFile } from './export-file';
import { tellFailure } from './tell-failure';

/** One for the whole app: all reports go through the same file. */
export const EXPORT_FILE = new InjectionToken<ExportFile>('ExportFile', {
  providedIn: 'root',
  factory: () => {
    // Taken here and not inside `failed`, which runs after the factory has returned, when `inject`
    // would throw.
    const dialogs = inject(Dialogs);
    return new ExportFile({
      device: inject(DEVICE_KIND),
      lifecycle: inject(APP_LIFECYCLE),
      files: inject(FILE_STORE),
      opener: inject(FILE_OPENER),
      download,
      failed: () => tellFailure(dialogs),
    });
  },
});
