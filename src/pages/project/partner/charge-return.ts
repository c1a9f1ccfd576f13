import { inject, InjectionToken } from '@angular/core';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';

/**
 * Brings the technician back to the project when the guided charge has ended. Listens from the first project on, for as
 * long as the app runs.
 */
export const CHARGE_RETURN = new InjectionToken<unknown>('ChargeReturn', {
  providedIn: 'root',
  factory: () => {
    const template = inject(PROJECT_TEMPLATE);
    const navigation = inject(Navigation);
    return inject(GlobalVars).sarnell_charge_observable.subscribe((submitted) => {
      if (submitted) template.validateProject();
      void navigation.selectTab('project');
    });
  },
});
