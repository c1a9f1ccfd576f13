import { inject } from '@angular/core';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { Navigation } from '../../providers/navigation/navigation';
import { FieldRules } from '../../providers/project-template/field-rules';
import type { FormServices } from './form';

/** For a field of a component. */
export const injectFormServices = (): FormServices => ({
  vars: inject(GlobalVars),
  engine: inject(RAVAzedavo),
  navigation: inject(Navigation),
  dialogs: inject(Dialogs),
  rules: inject(FieldRules),
});
