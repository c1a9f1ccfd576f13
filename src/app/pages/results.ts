/*
 * Maps the names of the results pages to functions that each import one page's module on demand
 * and resolve to its class, so the module is loaded at the first call and comes from the module
 * cache after that.
 */
import type { PageLoaders } from './page-loader';

export const resultsPages = {
  // TestPage comes from the evacuation folder; the page in the test folder is VOZTestPage, below.
  TestPage: () => import('../../pages/results/evacuation/evacuation.page').then((m) => m.TestPage),
  RecordPage: () => import('../../pages/results/record/record.page').then((m) => m.RecordPage),
  RecordsPage: () => import('../../pages/results/records/records.page').then((m) => m.RecordsPage),
  ProjectSelectPage: () =>
    import('../../pages/results/project-select/project-select.page').then((m) => m.ProjectSelectPage),
  PDFOptionsPage: () => import('../../pages/results/pdf-options/pdf-options.page').then((m) => m.PDFOptionsPage),
  VOZTestPage: () => import('../../pages/results/test/test.page').then((m) => m.VOZTestPage),
  CorrectTestPage: () => import('../../pages/results/test/correct-test.page').then((m) => m.CorrectTestPage),
  NotesPage: () => import('../../pages/results/notes/notes.page').then((m) => m.NotesPage),
  ProjectsPage: () => import('../../pages/results/projects/projects.page').then((m) => m.ProjectsPage),
  ProjectPage: () => import('../../pages/results/project/project.page').then((m) => m.ProjectPage),
} satisfies PageLoaders;
