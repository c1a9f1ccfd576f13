import { asks, isArkansasType } from '../global-vars/project-types';
import type { ProjectRecord } from '../global-vars/records';

const DUCTS = 'precheck_tasks.duct_test_return_leakage';
const TEST_IN = 'precheck_tasks.ac_system_test_in';

/** Whether the technician was there, but could not work. */
export const isFutileVisit = ({ installation_detail: detail, specialProjectType: type }: ProjectRecord): boolean =>
  isArkansasType(type) && !!detail && detail !== 'Installation Successful';

/** Pages and sections of the template that the project's own answers make unnecessary. */
export function waivedWork(project: ProjectRecord): readonly string[] {
  if (isFutileVisit(project)) return ['equipment_information', 'tasks', 'review'];
  if (!asks(project.specialProjectType, 'whether to tune up') || project.performTuneUp !== 'No') return [];
  // Without a tune-up one test is enough, whichever it is.
  const other = project.duct_test_return_leakage_completed ? [TEST_IN] : [];
  return ['tasks.ac_system_test_out', ...other, ...(project.ac_system_test_in_completed ? [DUCTS] : [])];
}
