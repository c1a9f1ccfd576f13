/*
 * Chooses between two themes by the active project's type, and calls the theme service only if the
 * choice differs from `vars.selectedTheme`.
 */
import { isPartnerType } from '../../global-vars/project-types';
import type { StartServices } from './start-services';

/** The partner firm's projects have its colours. */
export function followTheme({ vars, theme }: Pick<StartServices, 'vars' | 'theme'>): void {
  const name = isPartnerType(vars.projectOf()?.specialProjectType) ? 'sarnell-theme' : 'zv-theme';
  if (vars.selectedTheme === name) return;
  vars.selectedTheme = name;
  theme.setActiveTheme(name);
}
