/*
 * Holds the content of a tab as plain data: titled groups of rows, each row tied to what it opens.
 * A row has no access to pages or services of its own. Its open function gets the tab as an
 * argument and calls back into it, which lets the whole list be a constant that is built once when
 * the module loads. Four small builders make the usual rows, and rows that need another action are
 * written out in the list itself.
 */
import type { PageName } from '../../../providers/navigation/page-names';
import type { EducationPage } from '../../../providers/settings/education-pages';
import type { HelpType } from '../help/help-articles';

/** Reference material that the app brings along. */
const RESOURCE_GROUPS = ['Terms and Definitions', 'Calculators', 'Formulas', 'Standards', 'Photos'] as const;
/**
 * The union of the strings above. The rows are mapped from the same list, so a string added there
 * widens this type and gives a new row in one step.
 */
export type ResourceGroup = (typeof RESOURCE_GROUPS)[number];

/** What the rows of the tab can open. */
export interface EducationActions {
  goToResources(item: ResourceGroup): void;
  /**
   * The news rows of the last but two group pass the site: 'rf' for Dezorad News, 'zv' for Zelvora
   * News.
   */
  goToPosts(site: 'rf' | 'zv'): void;
  goToVideos(): void;
  openPage(name: PageName): void;
  /**
   * Takes a help type where openPage takes a page name, so the two can't stand in for each other.
   */
  openPageOld(type: HelpType): void;
  loadManual(): void;
  loadPDF(fileName: string): void;
  /**
   * Expects a finished address; the rows get it from the address method first.
   */
  viewWebsite(address: string): void;
  /** The address of a page that the settings name. */
  address(page: EducationPage | 'training' | 'product' | 'toolShop'): string;
}

export interface EducationRow {
  label: string;
  /** A page on the web or a document; rows without a mark open a page of the app. */
  mark?: 'link' | 'document';
  /**
   * The tab comes in with the call, so a row can be kept and shared without being bound to one
   * instance of the tab.
   */
  open(tab: EducationActions): void;
}

export interface EducationGroup {
  id: string;
  icon: string;
  label: string;
  /** Whether only users of the thermostat vendor's service see it. */
  forZevar?: true;
  rows: readonly EducationRow[];
}

/**
 * The key is turned into an address when the row is opened, not when the list is built, so the
 * module needs no settings while it loads. Its type is read off the address method: a key that the
 * method doesn't accept fails to compile here.
 */
const web = (label: string, page: Parameters<EducationActions['address']>[0]): EducationRow => ({
  label,
  mark: 'link',
  open: (tab) => tab.viewWebsite(tab.address(page)),
});
/**
 * Hands over the bare file name; where the document lies is left to loadPDF.
 */
const document = (label: string, fileName: string): EducationRow => ({
  label,
  mark: 'document',
  open: (tab) => tab.loadPDF(fileName),
});
const help = (label: string, type: HelpType): EducationRow => ({ label, open: (tab) => tab.openPageOld(type) });
const page = (label: string, name: PageName): EducationRow => ({ label, open: (tab) => tab.openPage(name) });

/**
 * The order here is the order of the groups and their rows. A group with forZevar stands in the
 * list like the others: the flag hides nothing by itself, so code that shows the groups has to
 * heed it.
 */
export const EDUCATION_GROUPS: readonly EducationGroup[] = [
  {
    id: 'hvac_resources',
    icon: 'bonfire',
    label: 'HVAC Resources',
    rows: [
      ...RESOURCE_GROUPS.map((item) => ({ label: item, open: (tab: EducationActions) => tab.goToResources(item) })),
      web('ACCA Standards', 'acca'),
      web('AHRI Certified Equipment', 'ahri'),
      web('EPA Refrigerant Rules', 'epa'),
    ],
  },
  {
    id: 'dozidaduzede_resources',
    icon: 'build',
    label: 'Zevar Predict Resources',
    forZevar: true,
    rows: [
      web('Contractor Portal', 'zevarPortal'),
      web('Support', 'zevarSupport'),
      document('Pairing Process - New Gateway', '160073_Pairing_Process_New_Gateway.pdf'),
      document('Pairing Process - Old Gateway', '160073_Pairing_Process_Old_Gateway.pdf'),
      document('Powerline Extender', '160073_Powerline_Extender.pdf'),
      document('Outdoor Hardware Installation', '160073_Outdoor_Hardware_Installation.pdf'),
      web('Indoor Hardware Installation', 'zevarIndoorGuide'),
    ],
  },
  {
    id: 'system_evac_help',
    icon: 'help-circle',
    label: 'System Evacuation Help',
    rows: [
      help('Evacuation Processes', 'processes'),
      help('Identifying Leaks Under Vacuum', 'leakage'),
      help('The Importance of a Proper Evacuation', 'importance'),
      help('Stages of Evacuation', 'stages'),
      help('Performing an Evacuation', 'performing'),
    ],
  },
  {
    id: 'news_feed',
    icon: 'newspaper',
    label: 'News Feed',
    rows: [
      { label: 'Dezorad News', mark: 'link', open: (tab) => tab.goToPosts('rf') },
      { label: 'Zelvora News', mark: 'link', open: (tab) => tab.goToPosts('zv') },
      { label: 'Videos', mark: 'link', open: (tab) => tab.goToVideos() },
    ],
  },
  {
    id: 'test_component_info',
    icon: 'checkmark',
    label: 'Test & Component Information',
    rows: [
      page('Verification of Correct Voltage', 'VerificationCorrectVoltagePage'),
      page('Testing a Thermocouple', 'TestingThermocoupleHVACSchoolPage'),
      page('Safety Precautions', 'SafetyPrecautionsPage'),
      page('Flame Sensing – The Basics', 'FlameSensingHVACSchoolPage'),
      page('Capacitor Information', 'CapacitorInformationPage'),
      page('Benefits of A/C Hard Starts', 'BenefitsACHardStartsPage'),
    ],
  },
  {
    id: 'helpful_resources',
    icon: 'help-buoy',
    label: 'Helpful Resources',
    rows: [
      help('Frequently Asked Questions', 'faq'),
      web('Training', 'training'),
      web('Tools for Zelvora', 'toolShop'),
      { label: 'Dezorad iDVM510 Manual', mark: 'document', open: (tab) => tab.loadManual() },
      document('Zelvora User Manual', 'user-manual.pdf'),
      web('Zelvora', 'product'),
      web('Orvantec', 'orvantec'),
      web('Halvex', 'halvex'),
      web('DEVA Durodi', 'publisher'),
    ],
  },
];
