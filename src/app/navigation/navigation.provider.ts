import { inject, type Provider } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { AngularDelegate } from '@ionic/angular/common';
import { Navigation } from '../../providers/navigation/navigation';
import { AppNavigation } from './app-navigation';
import { ModalStack } from './modal-stack';
import { OpenPages } from './open-pages';
import { PageFactory } from './page-factory';

/** To stand after Ionic's own providers, since it takes the place of one of them. */
export const provideNavigation = (): Provider[] => [
  { provide: OpenPages, useFactory: () => new OpenPages() },
  PageFactory,
  { provide: AngularDelegate, useExisting: PageFactory },
  {
    provide: AppNavigation,
    useFactory: () => {
      const modals = inject(ModalController);
      return new AppNavigation(inject(OpenPages), ({ page, params, ...options }) =>
        modals.create({ component: ModalStack, componentProps: { page, params }, ...options }),
      );
    },
  },
  { provide: Navigation, useExisting: AppNavigation },
];
