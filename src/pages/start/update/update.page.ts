/*
 * Shows the feature and product lists of the notes in a slide show and opens the shop's pages. The
 * lists hold only paths; the shop's address comes from the app settings and is joined to a path at
 * the moment of the tap. Moving on is left to the SlideShow child, closing to the navigation.
 */
import { Component, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark } from 'ionicons/icons';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { SlideShow } from '../welcome/slide-show';
import { Zoom } from '../welcome/zoom';
import { FEATURES, PRODUCTS, shopPage } from './notes';

/** What is new in this version, and the tools that support the app. */
@Component({
  selector: 'page-update',
  imports: [IonContent, IonButton, IonIcon, SlideShow, Zoom],
  templateUrl: './update.page.html',
  styleUrls: ['../welcome/slides.css', './update.page.css'],
})
export class VOZUpdatePage {
  private readonly navigation = inject(Navigation);
  private readonly vars = inject(GlobalVars);
  private readonly shop = inject(APP_SETTINGS).toolShopURL;
  /**
   * Required, so reading it before the view exists throws; viewProducts reads it only when called.
   */
  private readonly show = viewChild.required(SlideShow);

  protected readonly features = FEATURES;
  protected readonly products = PRODUCTS;
  protected readonly supportedTools = shopPage('/zelvora');

  constructor() {
    addIcons({ checkmark });
  }

  viewProducts(): void {
    this.show().next(1000);
  }

  /**
   * Expects a path that has already been through shopPage, since nothing but the address is added
   * here.
   */
  async viewWebsite(page: string): Promise<void> {
    await this.vars.viewWebsite(this.shop + page);
  }

  async closeModal(): Promise<void> {
    await this.navigation.closeModal();
  }
}
