/*
 * Lets Angular's injector supply what the reports of a test need, so that callers pass only the
 * project's key, the test, the outlets and, for a test outside any project, its records.
 */
import { inject, InjectionToken } from '@angular/core';
import { BROWSER } from '../../platform/tokens';
import { Dialogs } from '../dialogs/dialogs';
import { RAVAzedavo } from '../engine/ravazedavo';
import { GlobalVars } from '../global-vars/global-vars';
import { Navigation } from '../navigation/navigation';
import { PHOTO_MANAGER } from '../photos/photo-manager.provider';
import { EXPORT_FILE } from './export/export-file.provider';
import { PDF_WRITER } from './paper/pdf-writer.provider';
import { readLayout } from './read-layout';
import type { RecordsOfTest } from './older-test';
import type { SavedTest } from './report-records';
import { TestReports, type ReportNeeds, type ReportOutlets } from './test-reports';

type OpenReports = (project: string, testInfo: SavedTest, outlets: ReportOutlets, older?: RecordsOfTest) => TestReports;

/** Gives the reports of a saved test, from the key of its project and the test's `testInfo`. */
export const TEST_REPORTS = new InjectionToken<OpenReports>('TestReports', {
  providedIn: 'root',
  factory: () => {
    // `inject` works only while the factory runs, so everything is fetched here and not in the
    // function returned. All reports opened through the token share these services.
    const needs: ReportNeeds = {
      vars: inject(GlobalVars),
      engine: inject(RAVAzedavo),
      navigation: inject(Navigation),
      browser: inject(BROWSER),
      dialogs: inject(Dialogs),
      photos: inject(PHOTO_MANAGER),
      exportFile: inject(EXPORT_FILE),
      openWriter: inject(PDF_WRITER),
      readLayout,
    };
    // Each call makes a new object, with its own progress and its own guard against a second
    // request.
    return (project, testInfo, outlets, older) => new TestReports(needs, outlets, project, testInfo, older);
  },
});
