/*
 * Supplies the card addresses from the app settings as a root-wide token, handing on
 * weatherCreditURL under the name weatherAttributionURL that the cards use.
 */
import { inject, InjectionToken } from '@angular/core';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import type { CardAddresses } from './cards/detail-card';

/** Where the texts about measurements lead to. */
export const CARD_ADDRESSES = new InjectionToken<CardAddresses>('CardAddresses', {
  providedIn: 'root',
  factory: () => {
    const { trainingURL, weatherCreditURL } = inject(APP_SETTINGS);
    return { trainingURL, weatherAttributionURL: weatherCreditURL };
  },
});
