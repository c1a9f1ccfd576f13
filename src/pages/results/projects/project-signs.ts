import { isVendorType, isZuzType } from '../../../providers/global-vars/project-types';
import { STAGING, type ProjectRecord } from '../../../providers/global-vars/records';

export interface ProjectSign {
  icon: string;
  colour: string;
  /** As the key under the list explains it. */
  says: string;
}

/** How far a project has come; the order is the key's. */
export const SIGNS = {
  synced: { icon: 'checkmark-circle', colour: 'var(--ion-color-secondary)', says: 'Cloud Sync complete' },
  open: { icon: 'sync-outline', colour: 'var(--ion-color-medium)', says: 'Project not synced' },
  submitted: { icon: 'flag', colour: 'var(--ion-color-secondary)', says: 'Special project submitted' },
  unsubmitted: { icon: 'flag-outline', colour: 'var(--ion-color-danger)', says: 'Special project NOT submitted' },
  quick: { icon: 'timer-outline', colour: 'var(--ion-color-medium)', says: 'Quick Tests results' },
} as const satisfies Record<string, ProjectSign>;

const isProgram = ({ specialProjectType }: ProjectRecord): boolean =>
  isZuzType(specialProjectType) || isVendorType(specialProjectType);

/** None for an ordinary project that is in the cloud and still being worked on. */
export function signOf(key: string, project: ProjectRecord, isSynced: boolean): ProjectSign | null {
  const { completed, submitted } = project;
  if (key === STAGING) return SIGNS.quick;
  if (completed && isSynced) return SIGNS.synced;
  if (isProgram(project)) return submitted ? SIGNS.submitted : SIGNS.unsubmitted;
  return isSynced ? null : SIGNS.open;
}
