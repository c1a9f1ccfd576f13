import { forgetMode } from '../../../providers/engine/pass/test-mode';
import { STAGING } from '../../../providers/global-vars/records';
import { followTheme } from '../../../providers/project-template/start/follow-theme';
import { resetScreen } from '../../../providers/project-template/start/new-project';
import type { StartServices } from '../../../providers/project-template/start/start-services';

type Services = Pick<StartServices, 'vars' | 'engine' | 'template' | 'theme'>;

function returnToQuickTests(services: Services): void {
  const { vars, engine } = services;
  vars.activeProject = STAGING;
  if (engine.demo) vars.mode = engine.mode = engine.demo.mode;
  if (!vars.projectOf()) vars.setDefaultProject();
  forgetMode(engine);
  services.template.initData();
  followTheme(services);
  resetScreen(services);
}

/** Nothing of the project stays behind in the engine, nor in the next test. */
export function leaveProject(services: Services): void {
  const { vars, engine } = services;
  returnToQuickTests(services);
  // They may point at a customer's system, which keeps its own.
  if (vars.projectOf()?.equipmentKey === STAGING) vars.clearBenchmark();
  engine.resetDataHeating();
  engine.resetData();
  engine.setActiveDisplay();
  void vars.storeProjectStructure();
}

/** Another project is about to become active; the readings stay. One that is active by now is left alone. */
export function makeRoom(services: Services, projectKey: string | undefined): void {
  if (services.vars.activeProject !== projectKey) return;
  returnToQuickTests(services);
  services.engine.setActiveDisplay();
}
