/*
 * Shows the app's version and offers the update notes, the manual, the company's logo, a check of
 * permissions and logging out. The work is done by the injected services; the page itself holds
 * just the version and two flags for the app's channel, which are filled in after it has been
 * created. Logging out takes several steps: a question, the logout itself, and then closing the
 * page.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import {
  bookOutline,
  chevronForward,
  imageOutline,
  informationCircleOutline,
  lockClosedOutline,
  logOutOutline,
  personRemoveOutline,
  shieldCheckmarkOutline,
  sparklesOutline,
} from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { APP_LIFECYCLE, BROWSER, KEY_VALUE_STORE, SHIPPED_PDF } from '../../../platform/tokens';
import { AuthProvider } from '../../../providers/cloud/auth';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { losesWithUnit, UNSAVED } from '../../../providers/engine/visit/gather-held';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { COMPANY_LOGO } from '../../../providers/photos/photo-manager';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';

/**
 * Compared exactly, capitals included, so a further development channel has to be added here.
 */
const DEVELOPMENT_CHANNELS = ['Development', 'Development2', 'Development3'];

/** The version, the manual, the company's logo, and the account. */
@Component({
  selector: 'page-about',
  imports: [IonHeader, IonContent, Icon, PageHeader],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export class AboutPage {
  protected readonly vars = inject(GlobalVars);
  protected readonly photos = inject(PHOTO_MANAGER);
  protected readonly settings = inject(APP_SETTINGS);
  protected readonly browser = inject(BROWSER);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly auth = inject(AuthProvider);
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly engine = inject(RAVAzedavo);
  private readonly lifecycle = inject(APP_LIFECYCLE);
  private readonly openPdf = inject(SHIPPED_PDF);

  /**
   * Must stay below `vars`, since field initialisers run in the order in which they are written.
   */
  readonly version = this.vars.app_version;
  /**
   * This and `development` stay false until the channel is read, and also if none is stored or
   * reading fails.
   */
  internal = false;
  development = false;

  constructor() {
    addIcons({
      bookOutline,
      chevronForward,
      imageOutline,
      informationCircleOutline,
      lockClosedOutline,
      logOutOutline,
      personRemoveOutline,
      shieldCheckmarkOutline,
      sparklesOutline,
    });
    // `inject` works here because the constructor still runs in Angular's injection context;
    // inside the `then` callbacks it would throw. The reading isn't awaited, so the page can
    // appear before the flags are set.
    inject(KEY_VALUE_STORE)
      .get<string>('channel')
      .then((channel) => {
        this.internal = channel === 'Internal';
        // A missing channel is looked up as an empty text, which isn't in the list.
        this.development = DEVELOPMENT_CHANNELS.includes(channel ?? '');
      })
      .catch(() => undefined);
  }

  async getInfo(): Promise<void> {
    await this.dialogs.tell('About', `Version: ${this.version}`, 'Dismiss');
  }

  async viewUpdateNotes(): Promise<void> {
    await this.navigation.modal('VOZUpdatePage');
  }

  async viewManual(): Promise<void> {
    // The manual is opened only after the app reports that it is ready.
    await this.lifecycle.ready();
    await this.openPdf('user-manual.pdf');
  }

  async uploadCompanyLogo(): Promise<void> {
    // The picture is chosen first. If that fails with an error, `replace` isn't called and the
    // logo stays.
    await this.cloud.logo.replace(await this.photos.displayPhotoOptions(COMPANY_LOGO));
  }

  async checkPermissions(): Promise<void> {
    const { username } = this.vars;
    // The check is made for a user name, so without one the user is asked to log in again instead.
    if (username) await this.auth.checkPermissions(username, true);
    else
      await this.dialogs.tell(
        'Please Logout',
        'Your account needs to be reauthenticated. Please logout and re-login.',
        'OK',
        { in: 'message' },
      );
  }

  async logout(): Promise<void> {
    const sure = 'Are you sure you want to logout?';
    // The warning goes in front only if something would be lost. Both parts are one HTML text,
    // hence the line breaks as tags.
    const question = losesWithUnit(this.engine)
      ? `${UNSAVED} They are lost when another user logs in.<br><br>${sure}`
      : sure;
    // Compared with 'Yes' and not with 'No', so that any other outcome leaves the user logged in.
    if ((await this.dialogs.ask('Logout', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Awaited before closing: if logging out fails with an error, the page stays open.
    await this.auth.logout();
    await this.closeModal();
  }

  async closeModal(): Promise<void> {
    await this.navigation.closeModal();
  }
}
