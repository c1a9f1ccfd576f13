import type { StartServices } from './start-services';

/** The partner firm's projects have its colours. */
export function followTheme({ vars, theme }: Pick<StartServices, 'vars' | 'theme'>): void {
  const name = vars.projectOf()?.specialProjectType === 'Sarnell' ? 'sarnell-theme' : 'zv-theme';
  if (vars.selectedTheme === name) return;
  vars.selectedTheme = name;
  theme.setActiveTheme(name);
}
