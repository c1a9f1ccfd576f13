import type { Navigation } from '../../../providers/navigation/navigation';

export type TabName = Parameters<Navigation['selectTab']>[0];

/** What the app's navigation needs of the page that holds the tabs. */
export interface TabHost {
  chooseTab(tab: TabName): void;
}
