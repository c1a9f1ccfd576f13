/*
 * Shows a notice under a title that is made from the page's name. ngOnInit passes the name through
 * pageTitle, and the template binds the result to the header.
 */
import { Component, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { constructOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/frame/page-header';
import { Icon } from '../../components/icons/icon';
import type { PageName } from '../../providers/navigation/page-names';
import { pageTitle } from './page-title';

@Component({
  selector: 'page-not-built-yet',
  imports: [IonContent, IonHeader, Icon, PageHeader],
  template: `
    <ion-header><zv-page-header [title]="title" /></ion-header>
    <ion-content>
      <div class="notice">
        <zv-icon name="construct-outline" aria-hidden="true" />
        <p>This page is not built yet.</p>
      </div>
    </ion-content>
  `,
  styles: `
    .notice {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 16px;
      min-height: 100%;
      color: var(--zv-ink-3);
      font-size: 17px;
      text-align: center;
    }
    .notice zv-icon {
      font-size: 56px;
    }
    .notice p {
      margin: 0;
    }
  `,
})
export class NotBuiltYetPage implements OnInit {
  /**
   * Whoever creates the page can assign another name, but only before ngOnInit, which reads it
   * once; a later change leaves the title as it is.
   */
  pageName: PageName = 'ZVPage';
  title = '';

  constructor() {
    // The template asks for the icon by name, so it has to be registered before the first
    // rendering; ionicons files a camelCase key under its kebab-case name, too.
    addIcons({ constructOutline });
  }

  /**
   * Runs after the creator has set its properties, which the constructor would be too early for.
   */
  ngOnInit(): void {
    this.title = pageTitle(this.pageName);
  }
}
