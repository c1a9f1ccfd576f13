/*
 * Warns about refrigerants that are marked as high glide, and tells the caller whether the choice
 * may go on. Both public methods end in one private method that builds the dialog, with another
 * text and one more button for the partner's refrigerant. One of them asks before a choice and can
 * be silenced for good through the popup settings; the other only informs, and still does so after
 * that.
 */
import { inject, InjectionToken } from '@angular/core';
import type { Browser } from '../../../platform/browser';
import { BROWSER } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { AppSettings } from '../../../providers/settings/app-settings';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { PARTNERS } from './refrigerant-rows';

const TITLE = 'High Glide Refrigerant';
const TEXT =
  'This is a high glide blend refrigerant. The saturation and condensing temperatures are the weighted center and midpoint of the refrigerant glide respectively. Superheat is calculated from the refrigerant dew point temperature and sub cooling from the refrigerant bubble point.';
const PARTNERS_TEXT = `<img src="assets/img/sarnell.png"><br>${TEXT}<br><br>Sarnell Kelmo-20 (R458A) refrigerant is a breakthrough R22 replacement with all the support you need.`;

/** The partner firm's web site, where one is set. */
type Settings = Partial<AppSettings> & { partnerURL?: string };

/** Says what a blend that boils over a range of temperatures means for the readings. */
export class HighGlide {
  /**
   * Takes narrow slices of its services, so plain objects with just these members are enough to
   * build one in a test.
   */
  constructor(
    private readonly dialogs: Dialogs,
    private readonly vars: Pick<GlobalVars, 'popups_do_not_show' | 'savePopupSettings'>,
    private readonly browser: Pick<Browser, 'outside'>,
    private readonly settings: Settings,
  ) {}

  /** Explains such a blend before it is chosen; false when the user went to read more instead. */
  async accepted(record: RefrigerantRecord): Promise<boolean> {
    const { popups_do_not_show } = this.vars;
    // Without the mark, or once silenced, the choice goes on with no dialog at all.
    if (!record.high_glide || popups_do_not_show.high_glide_refrigerant_popup) return true;
    const answer = await this.show(record, ['Dismiss', 'Do Not Show Again']);
    if (answer === 'Do Not Show Again') {
      popups_do_not_show.high_glide_refrigerant_popup = true;
      this.vars.savePopupSettings();
    }
    // Both closing buttons accept. Anything else refuses, including the null of a dialog that
    // ended without a button.
    return answer === 'Dismiss' || answer === 'Do Not Show Again';
  }

  async explain(record: RefrigerantRecord): Promise<void> {
    if (record.high_glide) await this.show(record, ['Dismiss']);
  }

  private async show(record: RefrigerantRecord, buttons: readonly string[]): Promise<string | null> {
    const partners = record.name === PARTNERS;
    const answer = await this.dialogs.ask(
      TITLE,
      partners ? PARTNERS_TEXT : TEXT,
      partners ? [...buttons, 'Learn More'] : buttons,
      { in: 'markup' },
    );
    // The answer is still returned after the site was opened, so 'Learn More' makes accepted()
    // give false and the refrigerant stays unchosen.
    if (answer === 'Learn More') await this.viewWebsite(this.settings.partnerURL);
    return answer;
  }

  private async viewWebsite(address = ''): Promise<void> {
    if (/^https:\/\//i.test(address)) await this.browser.outside(address);
  }
}

export const HIGH_GLIDE = new InjectionToken<HighGlide>('HighGlide', {
  providedIn: 'root',
  factory: () => new HighGlide(inject(Dialogs), inject(GlobalVars), inject(BROWSER), inject(APP_SETTINGS)),
});
