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

/** Returns to the quick tests. Nothing of the project stays behind in the engine, nor in the next test. */
export function leaveProject(services: Services): void {
  const { vars, engine } = services;
  returnToQuickTests(services);
  // If the quick tests use a saved system, its benchmark stays.
  if (vars.projectOf()?.equipmentKey === STAGING) vars.clearBenchmark();
  engine.resetDataHeating();
  engine.resetData();
  engine.setActiveDisplay();
  void vars.storeProjectStructure();
}

/**
 * Returns to the quick tests before another project becomes active, and keeps the readings. Does nothing if that has
 * already happened.
 */
export function returnUnlessReplaced(services: Services, projectKey: string | undefined): void {
  if (services.vars.activeProject !== projectKey) return;
  returnToQuickTests(services);
  services.engine.setActiveDisplay();
}
