import { Component, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark } from 'ionicons/icons';
import { Navigation } from '../../../providers/navigation/navigation';
import { DECKS, type Slide } from './decks';
import { SlideShow } from './slide-show';
import { Zoom } from './zoom';

/** What is new in this version, or how to connect the probes. Closes with true, however it is closed. */
@Component({
  selector: 'page-welcome',
  imports: [IonContent, IonButton, IonIcon, SlideShow, Zoom],
  templateUrl: './welcome.page.html',
  styleUrls: ['./slides.css', './welcome.page.css'],
})
export class VOZWelcomePage {
  private readonly navigation = inject(Navigation);
  private readonly show = viewChild.required(SlideShow);

  /** True if the app's start has opened the page, false if the user has. */
  history = false;
  type = 'welcome';

  constructor() {
    addIcons({ checkmark });
  }

  protected get slides(): Slide[] {
    return this.type === 'fieldpiece' ? DECKS.fieldpiece : DECKS.welcome;
  }

  viewTutorial(): void {
    this.show().next(1000);
  }

  async closeModal(_reason: 'dismiss' | 'openSettings'): Promise<void> {
    await this.navigation.closeModal(true);
  }
}
