/*
 * Loads the education pages on demand. Most entries import a module of their own, while the
 * articles and the news pages go through two shared functions, since several of their classes live
 * in one module each.
 */
import type { PageLoaders } from './page-loader';

/**
 * Called anew for each article, but the module is evaluated only once; opening one article
 * therefore loads the classes of the others with it.
 */
const articles = () => import('../../pages/education/articles/article.pages');
const news = () => import('../../pages/education/news/news.pages');

/**
 * `satisfies` checks the loaders but keeps the exact keys in the type, from which the complete
 * table can be checked for gaps.
 */
export const educationPages = {
  EducationPage: () => import('../../pages/education/tab/education.page').then((m) => m.EducationPage),
  ResourcesPage: () => import('../../pages/education/resources/resources.page').then((m) => m.ResourcesPage),
  ResourcesViewPage: () =>
    import('../../pages/education/resources/resources-view.page').then((m) => m.ResourcesViewPage),
  HelpSubPage: () => import('../../pages/education/help/help-sub.page').then((m) => m.HelpSubPage),
  CalculatorPage: () => import('../../pages/education/calculators/calculator.page').then((m) => m.CalculatorPage),
  MapHelpPage: () => import('../../pages/education/map-help/map-help.page').then((m) => m.MapHelpPage),
  VideoPage: () => news().then((m) => m.VideoPage),
  PostsPage: () => news().then((m) => m.PostsPage),
  VerificationCorrectVoltagePage: () => articles().then((m) => m.VerificationCorrectVoltagePage),
  TestingThermocoupleHVACSchoolPage: () => articles().then((m) => m.TestingThermocoupleHVACSchoolPage),
  SafetyPrecautionsPage: () => articles().then((m) => m.SafetyPrecautionsPage),
  FlameSensingHVACSchoolPage: () => articles().then((m) => m.FlameSensingHVACSchoolPage),
  CapacitorInformationPage: () => articles().then((m) => m.CapacitorInformationPage),
  BenefitsACHardStartsPage: () => articles().then((m) => m.BenefitsACHardStartsPage),
} satisfies PageLoaders;
