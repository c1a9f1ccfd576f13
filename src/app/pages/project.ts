/*
 * Maps the names of the project pages to functions that load them. Each function runs a dynamic
 * import of its page's module and picks the page class out of it, so the caller gets a promise of
 * the class and no page module is loaded before it is asked for. The one static import is of a
 * type and is erased when the code is built.
 */
import type { PageLoaders } from './page-loader';

/**
 * Checked against PageLoaders with satisfies, which leaves the exact keys in the object's own
 * type.
 */
export const projectPages = {
  SpecialTestsProjectInfoPage: () =>
    import('../../pages/project/information/project-information.page').then((m) => m.SpecialTestsProjectInfoPage),
  EvacuatePage: () => import('../../pages/project/evacuate/evacuate.page').then((m) => m.EvacuatePage),
  SignaturePage: () => import('../../pages/project/sign-off/signature/signature.page').then((m) => m.SignaturePage),
  CustomerReviewPage: () =>
    import('../../pages/project/sign-off/customer-review/customer-review.page').then((m) => m.CustomerReviewPage),
  ReviewPage: () => import('../../pages/project/sign-off/review/review.page').then((m) => m.ReviewPage),
  PhotoDocumentationPage: () =>
    import('../../pages/project/sign-off/photo-documentation/photo-documentation.page').then(
      (m) => m.PhotoDocumentationPage,
    ),
  SarnellPage: () => import('../../pages/project/partner/sarnell.page').then((m) => m.SarnellPage),
  TestModesPage: () => import('../../pages/project/test-modes/test-modes.page').then((m) => m.TestModesPage),
  // This key has no Page at its end, like the class it loads; ways.spec.ts opens the page by
  // exactly this name.
  SpecialTests: () => import('../../pages/project/hub/special-tests.page').then((m) => m.SpecialTests),
  QuickTestsPage: () => import('../../pages/project/quick-tests/quick-tests.page').then((m) => m.QuickTestsPage),
  SpecialTestsEquipmentPage: () =>
    import('../../pages/project/quick-tests/special-tests-equipment.page').then((m) => m.SpecialTestsEquipmentPage),
  CorrectiveActionPage: () =>
    import('../../pages/project/corrective-action/corrective-action.page').then((m) => m.CorrectiveActionPage),
  TasksPage: () => import('../../pages/project/tasks/tasks.page').then((m) => m.TasksPage),
  TuneUpPage: () => import('../../pages/project/tune-up/tune-up.page').then((m) => m.TuneUpPage),
  TestMeasurementsPage: () =>
    import('../../pages/project/saved-test/test-measurements.page').then((m) => m.TestMeasurementsPage),
} satisfies PageLoaders;
