import { markOperations } from '../../providers/engine/completion/completion-marks';
import { partnerTest } from '../../providers/engine/programs/partner-work';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { RETURN_DUCT_READINGS } from '../../providers/global-vars/fields/furnace';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { isBrandvikType } from '../../providers/global-vars/project-types';
import { visitOf } from '../../providers/global-vars/quick-tests/quick-tests';
import { isRecord, STAGING, type ProjectRecord, type StoredTest } from '../../providers/global-vars/records';
import type { ProjectTemplate } from '../../providers/project-template/project-template';

interface Services {
  vars: GlobalVars;
  engine: RAVAzedavo;
  template: Pick<ProjectTemplate, 'validateProject'>;
}

/** A project's fields for the results of its return duct test, and the test's own names for them. */
const RESULTS = {
  capacity_loss: 'duct_test_capacity_loss',
  airflow_loss: 'duct_test_duct_leakage',
  leakage_at_25_pa: 'duct_test_duct_leakage_at_25_pa',
  ...Object.fromEntries(RETURN_DUCT_READINGS.map((key) => [key, key])),
};
const RETURN_DUCT = 'Return Duct Leakage Test';

const timeOf = ({ timestamp_created }: StoredTest): number => timestamp_created ?? 0;

/**
 * The record that notes what was done to a test's system: the project itself, or what it keeps of an earlier system.
 */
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

/** Replaces the results of a deleted duct test by those of the newest one that is left for the same system. */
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
  // Otherwise the next tests would save the deleted results again.
  const { capacity_loss, airflow_loss, leakage_at_25_pa } = RESULTS;
  for (const name of [capacity_loss, airflow_loss, leakage_at_25_pa])
    Object.assign(engine.data, { [name]: readings[name] ?? null });
}

/** Call it after saved tests have been taken out of a project: it removes what the project notes of them. */
export function forgetTests(services: Services, key: string, gone: readonly StoredTest[]): void {
  const { template, vars } = services;
  const project = vars.projects[key] as ProjectRecord | undefined;
  if (!project) return;
  for (const test of gone) if (test.type === RETURN_DUCT) followDuctTests(services, key, test);
  // The cloud may have them, although a full phone could not store that.
  const names = gone.flatMap(({ test_id }) => test_id ?? []);
  if (names.length && !project.cloud_id) project.tests_deleted = [...(project.tests_deleted ?? []), ...names];
  // Without its test, the partner's baseline counts as not yet taken.
  const { sarnell } = project;
  if (sarnell?.baselined && !partnerTest(project, 'baseline')) sarnell.baselined = false;
  if (isBrandvikType(project.specialProjectType)) markOperations(project);
  if (key === vars.activeProject) template.validateProject();
  void vars.storeProjectStructure();
}
