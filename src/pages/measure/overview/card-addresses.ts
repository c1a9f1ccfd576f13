import { InjectionToken } from '@angular/core';
import type { CardAddresses } from './cards/detail-card';

/** Where the texts about measurements lead to. */
export const CARD_ADDRESSES = new InjectionToken<CardAddresses>('CardAddresses', {
  providedIn: 'root',
  factory: () => ({
    trainingURL: 'https://training.example',
    weatherAttributionURL: 'https://weather.example/poweredby',
  }),
});
