/**
 * Lists the two partner apps, each with its texts, its picture and a word of its own that code can
 * tell it by.
 */
export interface PartnerApp {
  /** Also the scheme of its links. */
  word: 'trevask' | 'zephlon';
  title: string;
  line: string;
  picture: string;
  name: string;
}

export const PARTNER_APPS: readonly PartnerApp[] = [
  {
    word: 'trevask',
    title: 'Electrical Diagnostics',
    line: 'via Halvex Trevask App',
    picture: 'assets/img/halvex-trevask.png',
    name: 'Halvex Trevask',
  },
  {
    word: 'zephlon',
    title: 'System Evacuation',
    line: 'via Zephlon App',
    picture: 'assets/img/zephlon-app-icon.png',
    name: 'Zephlon',
  },
];
