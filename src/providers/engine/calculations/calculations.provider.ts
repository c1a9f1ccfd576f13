/*
 * Lets Angular build Calculations when it is first asked for, with the injector's GlobalVars.
 */
import { inject, type Provider } from '@angular/core';
import { GlobalVars } from '../../global-vars/global-vars';
import { Calculations } from './calculations';

export const provideCalculations = (): Provider => ({
  provide: Calculations,
  useFactory: () => new Calculations(inject(GlobalVars)),
});
