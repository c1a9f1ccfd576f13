/*
 * Builds the app-wide ProjectTemplate from injected services and hands it a loader that fetches
 * template files from the assets as JSON.
 */
import { inject, InjectionToken } from '@angular/core';
import { Dialogs } from '../dialogs/dialogs';
import { RAVAzedavo } from '../engine/ravazedavo';
import { GlobalVars } from '../global-vars/global-vars';
import { ProjectTemplate } from './project-template';

async function load(file: string): Promise<unknown> {
  const reply = await fetch(`assets/project_templates/${file}`);
  // fetch also resolves for a 404, so this check keeps an error page from being parsed as a
  // template.
  if (!reply.ok) throw new Error(`No file ${file} (${reply.status})`);
  return reply.json();
}

/** Made with the first page that needs it. */
export const PROJECT_TEMPLATE = new InjectionToken<ProjectTemplate>('ProjectTemplate', {
  providedIn: 'root',
  factory: () =>
    new ProjectTemplate({
      vars: inject(GlobalVars),
      engine: inject(RAVAzedavo),
      dialogs: inject(Dialogs),
      load,
    }),
});
