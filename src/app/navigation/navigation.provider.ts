/*
 * Connects the stack navigation to Angular's injector. Ionic asks for its delegate and gets the
 * page factory, which builds the pages of the stacks. The factory, the error handler and the
 * navigation share one OpenPages.
 */
import { ErrorHandler, inject, type Provider } from '@angular/core';
import { AngularDelegate } from '@ionic/angular/common';
import { DEVICE_KIND } from '../../platform/tokens';
import { Navigation } from '../../providers/navigation/navigation';
import { AppNavigation } from './app-navigation';
import { PageErrors } from './failing-pages';
import { OpenPages } from './open-pages';
import { PageFactory } from './page-factory';
import { PageModals } from './page-modals';

/** To stand after Ionic's own providers, since it takes the place of one of them. */
export const provideNavigation = (): Provider[] => [
  { provide: OpenPages, useFactory: () => new OpenPages() },
  { provide: ErrorHandler, useClass: PageErrors },
  PageFactory,
  PageModals,
  { provide: AngularDelegate, useExisting: PageFactory },
  {
    provide: AppNavigation,
    useFactory: () => {
      // Taken here because inject() works only while the factory runs, whereas the callback below
      // runs later, when a modal opens.
      const modals = inject(PageModals);
      const { system } = inject(DEVICE_KIND);
      return new AppNavigation(inject(OpenPages), (modal) => modals.open(modal), system !== 'android');
    },
  },
  { provide: Navigation, useExisting: AppNavigation },
];
