// What the frameworks alone take: tabs with a stack in each, a page that opens in a modal, and a number that changes
// every second. `tools/measure-pages.mjs` measures the app beside it.
import { Component, inject, provideZoneChangeDetection, signal } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import {
  IonApp,
  IonContent,
  IonHeader,
  IonLabel,
  IonNav,
  IonTabBar,
  IonTabButton,
  IonTitle,
  IonToolbar,
  ModalController,
  provideIonicAngular,
} from '@ionic/angular';

const FRAME = [IonContent, IonHeader, IonTitle, IonToolbar];

/**
 * The content of the modal. Its button closes the modal through the same controller that opened
 * it, so the page needs no link to the tab behind it.
 */
@Component({
  selector: 'empty-page',
  imports: FRAME,
  template: `
    <ion-header
      ><ion-toolbar><ion-title>Page</ion-title></ion-toolbar></ion-header
    >
    <ion-content><button id="close" type="button" (click)="modals.dismiss()">Close</button></ion-content>
  `,
})
class EmptyPage {
  /**
   * Protected and not private, because the template calls it.
   */
  protected readonly modals = inject(ModalController);
}

/**
 * The modal gets a stack of its own, with the page as its root, as each tab has.
 */
@Component({ selector: 'empty-stack', imports: [IonNav], template: `<ion-nav [root]="page" />` })
class EmptyStack {
  /**
   * The class itself, not an instance: the stack creates the page.
   */
  protected readonly page = EmptyPage;
}

@Component({
  selector: 'empty-tab',
  imports: FRAME,
  template: `
    <ion-header
      ><ion-toolbar><ion-title>Tab</ion-title></ion-toolbar></ion-header
    >
    <ion-content>
      <button id="open" type="button" (click)="open()">Open</button>
      <p id="reading">{{ reading() }}</p>
    </ion-content>
  `,
})
class EmptyTab {
  private readonly modals = inject(ModalController);
  protected readonly reading = signal(0);

  constructor() {
    // Each instance counts for itself from 0. The template reads the signal, so an update makes
    // Angular draw the number again.
    setInterval(() => this.reading.update((value) => value + 1), 1000);
  }

  async open(): Promise<void> {
    // Creating the modal and presenting it are two asynchronous steps: the inner await yields the
    // modal, the outer one waits until it is presented.
    await (await this.modals.create({ component: EmptyStack })).present();
  }
}

/**
 * All five stacks are created, and four of them stay hidden. The name in the `hidden` binding and
 * the one in `selectedTab` must agree, or the bar marks another tab than the one on view.
 */
@Component({
  selector: 'empty-tabs',
  imports: [IonLabel, IonNav, IonTabBar, IonTabButton],
  template: `
    @for (tab of tabs; track tab) {
      <div [hidden]="tab !== 'Home'"><ion-nav [root]="page" /></div>
    }
    <ion-tab-bar selectedTab="Home">
      @for (tab of tabs; track tab) {
        <ion-tab-button [tab]="tab"
          ><ion-label>{{ tab }}</ion-label></ion-tab-button
        >
      }
    </ion-tab-bar>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    div:not([hidden]) {
      position: relative;
      flex: 1;
    }
  `,
})
class EmptyTabs {
  protected readonly page = EmptyTab;
  protected readonly tabs = ['Education', 'Results', 'Home', 'Project', 'Toolbox'];
}

@Component({
  selector: 'zv-root',
  imports: [IonApp, IonNav],
  template: `<ion-app><ion-nav [root]="page" /></ion-app>`,
})
class Root {
  protected readonly page = EmptyTabs;
}

// The fixed mode gives the iOS look in any browser, so measurements don't depend on the platform
// that Ionic detects.
bootstrapApplication(Root, {
  providers: [provideZoneChangeDetection({ eventCoalescing: true }), provideIonicAngular({ mode: 'ios' })],
}).catch((error: unknown) => console.error(error));
