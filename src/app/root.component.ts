/*
 * Shows one navigation stack inside the Ionic app frame, both carrying the active theme as their
 * class. Once the view exists, the stack's element goes to the front layer reader first, and then
 * navigation and start-up run side by side.
 */
import { type AfterViewInit, Component, ElementRef, inject, viewChild, ViewEncapsulation } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonApp } from '@ionic/angular/ion-app';
import { IonNav } from '@ionic/angular/ion-nav';
import { SettingsProvider } from '../providers/global-vars/settings-provider';
import { AppNavigation } from './navigation/app-navigation';
import { readFrontLayer } from './navigation/front-layer';
import { StartUp } from './startup';

/** The whole app: one stack of pages, in the colours of the active theme. */
@Component({
  selector: 'zv-root',
  imports: [IonApp, IonNav],
  template: `
    <ion-app [class]="selectedTheme()">
      <ion-nav #stack [class]="selectedTheme()" [swipeGesture]="false" />
    </ion-app>
  `,
  styles: `
    .zv-lines :is(.alert-sub-title, .alert-message, .loading-content, .toast-message) {
      white-space: pre-line;
    }
    /* A question must be answered even while the busy overlay shows. */
    ion-alert,
    ion-action-sheet {
      z-index: 50000 !important;
    }
  `,
  encapsulation: ViewEncapsulation.None,
})
export class RootComponent implements AfterViewInit {
  private readonly navigation = inject(AppNavigation);
  private readonly startUp = inject(StartUp);
  /**
   * Read as the DOM element, since the navigation takes the element and not the Angular component.
   * It can't be read before the view is made.
   */
  private readonly stack = viewChild.required('stack', { read: ElementRef<HTMLIonNavElement> });
  /**
   * The theme must emit as soon as it is subscribed to: with requireSync, toSignal throws
   * otherwise.
   */
  readonly selectedTheme = toSignal(inject(SettingsProvider).getActiveTheme(), { requireSync: true });

  async ngAfterViewInit(): Promise<void> {
    const stack = this.stack().nativeElement;
    readFrontLayer(stack);
    await Promise.all([this.navigation.begin(stack, 'ZVPage'), this.startUp.initializeApp()]);
  }
}
