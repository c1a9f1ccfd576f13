/*
 * Offers the groups of EDUCATION_GROUPS and carries out what their entries ask for. The class
 * implements EducationActions, which is declared beside the groups, so a method that belongs to
 * that interface cannot be renamed here alone. Most methods hand over to Navigation with the name
 * of a page and its parameters; web pages go through GlobalVars, and the PDF through the
 * platform's own opener. The only state that the page changes itself is which groups are folded.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import {
  bonfire,
  build,
  checkmark,
  chevronForward,
  documentOutline,
  helpBuoy,
  helpCircle,
  helpCircleOutline,
  link,
  newspaper,
  personCircleOutline,
} from 'ionicons/icons';
import { FoldSection } from '../../../components/frame/fold-section';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { APP_LIFECYCLE, SHIPPED_PDF } from '../../../platform/tokens';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import type { HelpType } from '../help/help-articles';
import { EDUCATION_GROUPS, type EducationActions, type ResourceGroup } from './groups';

/**
 * Translates the short keys that goToPosts accepts into the site names that PostsPage receives.
 */
const SITES = { rf: 'dezorad', zv: 'zelvora' } as const;

/** The first tab: what there is to read, in groups that fold. */
@Component({
  selector: 'page-education',
  imports: [IonHeader, IonContent, Icon, FoldSection, PageHeader],
  templateUrl: './education.page.html',
})
export class EducationPage implements EducationActions {
  protected readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly settings = inject(APP_SETTINGS);
  private readonly lifecycle = inject(APP_LIFECYCLE);
  private readonly openPdf = inject(SHIPPED_PDF);

  protected readonly groups = EDUCATION_GROUPS;
  /**
   * One entry for each group, by its id, and all of them start as false. Built from the groups
   * themselves, so a new group needs nothing here.
   */
  collapsibles: Record<string, boolean> = Object.fromEntries(EDUCATION_GROUPS.map(({ id }) => [id, false]));
  readonly filename = 'RF_Manual_iDVM510_1117.pdf';

  constructor() {
    addIcons({
      bonfire,
      build,
      checkmark,
      chevronForward,
      documentOutline,
      helpBuoy,
      helpCircle,
      helpCircleOutline,
      link,
      newspaper,
      personCircleOutline,
    });
  }

  collapseExpand(key: string): void {
    // A key that is not in the record yet counts as false and becomes true.
    this.collapsibles[key] = !this.collapsibles[key];
  }

  address(page: Parameters<EducationActions['address']>[0]): string {
    const { educationPages, trainingURL, productURL, toolShopURL } = this.settings;
    // Puts the three addresses that the settings keep apart from educationPages under one roof
    // with them. They come after the spread, so they win if educationPages ever has a key of the
    // same name. The object is built at each call and follows the settings as they are then.
    return { ...educationPages, training: trainingURL, product: productURL, toolShop: toolShopURL }[page];
  }

  async viewWebsite(address: string): Promise<void> {
    await this.vars.viewWebsite(address);
  }

  async loadPDF(fileName: string): Promise<void> {
    // The platform must be ready before the opener is called, so this wait has to stay first.
    await this.lifecycle.ready();
    await this.openPdf(fileName);
  }

  async loadManual(): Promise<void> {
    // Goes through loadPDF to get the same wait.
    await this.loadPDF(this.filename);
  }

  async goToVideos(): Promise<void> {
    await this.navigation.push('VideoPage');
  }

  async goToPosts(site: string): Promise<void> {
    // Any other site is ignored without a message. The comparison also narrows the string to the
    // keys of SITES, without which the lookup would not compile under strict types.
    if (site === 'rf' || site === 'zv') await this.navigation.push('PostsPage', { site: SITES[site] });
  }

  async goToResources(item: ResourceGroup): Promise<void> {
    // ResourcesPage picks its list by this name, so a group added to ResourceGroup also needs a
    // case in its wholeList; otherwise the page opens empty.
    await this.navigation.push('ResourcesPage', { item });
  }

  async openPage(name: PageName): Promise<void> {
    await this.navigation.push(name);
  }

  async openPageOld(type: HelpType): Promise<void> {
    await this.navigation.push('HelpSubPage', { type });
  }

  async openModal(): Promise<void> {
    // Opened as a modal, unlike the other pages here, and told so by its parameter.
    await this.navigation.modal('AboutPage', { modal: true });
  }

  async openQuickStartOnHome(): Promise<void> {
    await this.vars.showWelcome(false, 'fieldpiece');
  }
}
