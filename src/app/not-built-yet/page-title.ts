/*
 * Turns the class-like name of a page into a title for people, by rule or from a short table of
 * exceptions.
 */
import type { PageName } from '../../providers/navigation/page-names';

/**
 * These win over the rule. VOZPage and VOZModal need an entry, because the rule strips them down
 * to nothing.
 */
const TITLES: Partial<Record<PageName, string>> = {
  VOZPage: 'Home',
  ProjectsPage: 'Results',
  TestModesPage: 'Project',
  DevicesPage: 'Toolbox',
  VOZModal: 'Measurements',
};

/** A page's name in words: "EquipmentRefrigerantsPage" is "Equipment Refrigerants". */
export function pageTitle(name: PageName): string {
  // The order counts: prefix and suffix go first, then words are split, and last a run of capitals
  // is parted from the word after it. "BenefitsACHardStartsPage" becomes "Benefits ACHard Starts"
  // and then "Benefits AC Hard Starts".
  const words = name
    .replace(/^(VozModalSubpage|VOZ)/, '')
    .replace(/(Page|Modal)$/, '')
    .replace(/([a-z])([A-Z0-9])/g, '$1 $2')
    .replace(/([A-Z])([A-Z][a-z])/g, '$1 $2');
  return TITLES[name] ?? words;
}
