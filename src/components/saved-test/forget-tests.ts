import { markOperations } from '../../providers/engine/completion/completion-marks';
import { partnerTest } from '../../providers/engine/programs/partner-work';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { RETURN_DUCT_READINGS } from '../../providers/global-vars/fields/furnace';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { isBrandvikType } from '../../providers/global-vars/project-types';
import { visitOf } from '../../providers/global-vars/quick-tests';
import { isRecord, STAGING, type ProjectRecord, type StoredTest } from '../../providers/global-vars/records';
import type { ProjectTemplate } from '../../providers/project-template/project-template';

interface Services {
  vars: GlobalVars;
  engine: RAVAzedavo;
  template: Pick<ProjectTemplate, 'validateProject'>;
}

/** What a project notes of its return duct's test, and what the test itself calls it. */
const RESULTS = {
  capacity_loss: 'duct_test_capacity_loss',
  airflow_loss: 'duct_test_duct_leakage',
  leakage_at_25_pa: 'duct_test_duct_leakage_at_25_pa',
  ...Object.fromEntries(RETURN_DUCT_READINGS.map((key) => [key, key])),
};
const RETURN_DUCT = 'Return Duct Leakage Test';

const timeOf = ({ timestamp_created }: StoredTest): number => timestamp_created ?? 0;

/** Where it is noted what was done to the system that a test is about. */
function workAround(
  { equipment, projects }: GlobalVars,
  key: string,
  { testInfo = {} }: StoredTest,
): object | undefined {
  const project = projects[key];
  if (key === STAGING) {
    const { quick_tests, siteKey } = equipment[visitOf(testInfo)] ?? {};
    return visitOf(testInfo) === STAGING || (siteKey === STAGING && !quick_tests) ? project : quick_tests;
  }
  const { equipmentKey: system = project.equipmentKey } = testInfo as { equipmentKey?: string };
  return system === project.equipmentKey ? project : (project.work_on_systems?.[system ?? ''] ?? undefined);
}

/** The results are those of the newest test that is left. */
function followDuctTests({ engine, vars }: Services, key: string, gone: StoredTest): void {
  const project = vars.projects[key];
  const work: ProjectRecord | undefined = workAround(vars, key, gone);
  const apart = project.return_duct_leakage_test;
  const left = [...(project.tests ?? []), ...(isRecord(apart) ? [apart as StoredTest] : [])]
    .filter((test) => test.type === RETURN_DUCT && workAround(vars, key, test) === work)
    .at(-1);
  if (!work || (left && timeOf(left) > timeOf(gone))) return;
  const data = left?.testInfo?.['data'];
  const readings = isRecord(data) ? data : {};
  for (const [field, name] of Object.entries(RESULTS)) Object.assign(work, { [field]: readings[name] ?? null });
  work.duct_test_return_leakage_completed &&= !!left;
  if (work !== vars.projectOf()) return;
  // Later tests would take it along.
  const { capacity_loss, airflow_loss, leakage_at_25_pa } = RESULTS;
  for (const name of [capacity_loss, airflow_loss, leakage_at_25_pa])
    Object.assign(engine.data, { [name]: readings[name] ?? null });
}

/** To be called once saved tests have been taken out of a project: what it notes of them goes, too. */
export function forgetTests(services: Services, key: string, gone: readonly StoredTest[]): void {
  const { template, vars } = services;
  const project = vars.projects[key] as ProjectRecord | undefined;
  if (!project) return;
  for (const test of gone) if (test.type === RETURN_DUCT) followDuctTests(services, key, test);
  // The partner's baseline is to be taken again.
  const { sarnell } = project;
  if (sarnell?.baselined && !partnerTest(project, 'baseline')) sarnell.baselined = false;
  if (isBrandvikType(project.specialProjectType)) markOperations(project);
  if (key === vars.activeProject) template.validateProject();
  void vars.storeProjectStructure();
}
