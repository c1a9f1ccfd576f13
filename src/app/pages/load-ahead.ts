import type { PageName } from '../../providers/navigation/page-names';
import { PAGES } from './index';

/** Fetches the scripts of pages that are soon to be opened, one after the other. */
export async function loadAhead(...pages: PageName[]): Promise<void> {
  // A failure is told when the page is opened.
  for (const page of pages) await PAGES[page]().catch(() => undefined);
}
