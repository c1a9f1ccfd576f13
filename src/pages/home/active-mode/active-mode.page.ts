/*
 * Lets the user choose a test mode, write feedback or go to a partner app. A choice goes through
 * mayChangeMode, which may put a question, and then changeMode, which is given a way to store it;
 * after that the page is left. Partner apps are opened or downloaded through the browser, and
 * clamp meters are let go before one opens.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { flame, leaf, snow } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import { BROWSER, DEVICE_KIND, KEY_VALUE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { mayChangeMode } from '../../../providers/engine/visit/gather-held';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STAGING, type TestMode } from '../../../providers/global-vars/records';
import { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import { Navigation } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { changeMode } from '../../../providers/project-template/start/change-mode';
import { isHeatPumpOnly, offeredModes, type ModeRow } from '../../../components/measuring/modes';
import { PARTNER_APPS } from './partner-apps';

/** ms in which a clamp meter is disconnected. */
const BEFORE_OPENING = 100;

/** Chooses what the measuring screen tests, and opens partner apps for what it does not. */
@Component({
  selector: 'page-active-mode',
  imports: [IonHeader, IonContent, Icon, PageHeader, SectionHead],
  templateUrl: './active-mode.page.html',
  styleUrl: './active-mode.page.css',
})
export class ActiveModePage {
  protected readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly store = inject(KEY_VALUE_STORE);
  private readonly browser = inject(BROWSER);
  private readonly device = inject(DEVICE_KIND);
  private readonly bluetooth = inject(BluetoothConnect);

  /**
   * Worked out once when the page is made. The modes getter passes this value on, so only the
   * globals are read anew there.
   */
  readonly heatPumpOnly = isHeatPumpOnly(this.vars);
  protected readonly partnerApps = PARTNER_APPS;
  private readonly settings = inject(APP_SETTINGS);
  /**
   * Fields are initialised in order, so settings has to stand above this line.
   */
  protected readonly feedback = this.settings.feedbackEmail;
  /**
   * True while a mode change waits for its answer, so that a second tap doesn't put another
   * question.
   */
  private isAsking = false;

  constructor() {
    addOwnIcons();
    addIcons({ flame, leaf, snow });
  }

  protected get modes(): ModeRow[] {
    return offeredModes(this.vars, this.heatPumpOnly);
  }

  protected get inProject(): boolean {
    return this.vars.activeProject !== STAGING;
  }

  async changeActiveTest(mode: TestMode): Promise<void> {
    // Noted before the wait, to be compared with the active project afterwards.
    const { activeProject } = this.vars;
    if (this.isAsking) return;
    this.isAsking = true;
    // finally clears the flag even if the question fails; otherwise later taps would be ignored
    // for as long as the page lives.
    const mayChange = await mayChangeMode(this.engine, mode, this.dialogs).finally(() => (this.isAsking = false));
    // A link may have opened another job while the question stood.
    if (!mayChange || this.vars.activeProject !== activeProject) return;
    // Comes before leaving, so the screen that follows already finds the new mode.
    changeMode(this.engine, this.vars, mode, (key, value) => this.store.set(key, value));
    await this.navigation.leave();
  }

  /** Opened outside the web view, which wouldn't tell that the phone has no app for mails. */
  protected writeFeedback(tap: Event): void {
    tap.preventDefault();
    void this.browser.outside('mailto:' + this.feedback);
  }

  async openApp(word: string): Promise<void> {
    // Only words on the list get any further, so no other scheme is opened below.
    const app = PARTNER_APPS.find((one) => one.word === word);
    if (!app) return;
    const text = `If you do not have ${app.name} installed, please click the button below to download.`;
    const answer = await this.dialogs.ask('NOTE:', text, ['Open App', 'Download App', 'Cancel']);
    if (answer === 'Open App') {
      // Not awaited: the app opens without waiting for this to finish.
      if (app.word === 'zephlon') void this.vars.beginEvacuation();
      // Has to come before the timer, which gives the meters BEFORE_OPENING ms to disconnect
      // before the other app takes over.
      this.bluetooth.letGoClampMeters();
      // The phone doesn't tell whether the app is installed: it opens, or nothing happens.
      setTimeout(() => this.browser.outside(`${app.word}://`).catch(() => undefined), BEFORE_OPENING);
    } else if (answer === 'Download App') {
      const store = this.settings.partnerApps[app.word];
      // Any system other than Android gets the iOS address.
      await this.browser.outside(this.device.system === 'android' ? store.android : store.ios);
    }
  }
}
