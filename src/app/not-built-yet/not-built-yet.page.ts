import { Component, inject, type OnInit } from '@angular/core';
import { IonContent, IonHeader, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { chevronBack, close, constructOutline } from 'ionicons/icons';
import { Navigation } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';
import { pageTitle } from './page-title';

@Component({
  selector: 'page-not-built-yet',
  imports: [IonContent, IonHeader, IonIcon, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar>
        <button slot="start" class="zv-bar-button zv-back" type="button" aria-label="Back" (click)="navigation.pop()">
          <ion-icon name="chevron-back" aria-hidden="true" />
        </button>
        <ion-title>{{ title }}</ion-title>
        @if (asModal) {
          <button slot="end" class="zv-bar-button" type="button" aria-label="Close" (click)="navigation.closeModal()">
            <ion-icon name="close" aria-hidden="true" />
          </button>
        }
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="notice">
        <ion-icon name="construct-outline" aria-hidden="true" />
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
    .notice ion-icon {
      font-size: 56px;
    }
    .notice p {
      margin: 0;
    }
  `,
})
export class NotBuiltYetPage implements OnInit {
  readonly navigation = inject(Navigation);
  pageName: PageName = 'ZVPage';
  asModal = false;
  title = '';

  constructor() {
    addIcons({ chevronBack, close, constructOutline });
  }

  ngOnInit(): void {
    this.title = pageTitle(this.pageName);
  }
}
