import type { DeviceKind } from '../../../platform/device-kind';
import { readDate } from '../../global-vars/dates';
import { aboutTest } from '../../global-vars/earlier-systems';
import { forOthers } from '../../global-vars/owners';
import type { GlobalVars } from '../../global-vars/global-vars';
import { isBrandvikType, projectKind } from '../../global-vars/project-types';
import {
  allFields,
  type EquipmentRecord,
  isRecord,
  type ProjectRecord,
  type SiteRecord,
} from '../../global-vars/records';
import { notesWithProjects } from '../../global-vars/quick-tests/notes';
import { isSet } from '../formulas/presence';
import { jsonCopy, withoutPictures } from '../../global-vars/copies';
import { customerBlock, equipmentBlock, projectBlock, siteBlock, type Block } from './blocks';
import { processImages, type PhotoBlock, type PhotoSource } from '../saved-tests/photos';
import { testsFor, withoutGain, type SubmittedTests } from './submitted-tests';

/** All that the cloud needs to process a project; made on demand, never kept. */
export interface ProjectSubmission {
  Object: {
    meta: { app_version: string; os_type: 'Android' | 'iOS' };
    projectObj: ProjectRecord;
    equipmentObj: EquipmentRecord;
    siteObj: SiteRecord;
    project: Block;
    customer: Block;
    site: Block;
    equipment: Block;
    tests: SubmittedTests;
    images: Block;
    /** Null when the photos could not be read. */
    imagesObj?: PhotoBlock | null;
  };
  ref_id?: unknown;
}

export interface SubmissionNeeds {
  globalVars: Pick<GlobalVars, 'projects' | 'equipment' | 'siteOf' | 'app_version' | 'recordKeeper' | 'bringUpToDate'>;
  deviceSystem: DeviceKind['system'];
  photo: PhotoSource;
}

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Month, day and year; a text that is no date stays. Only a text with a zone has another day elsewhere. */
function shortDate(stored: string): string {
  const iso = /^\d{4}-\d\d-\d\d(T.*)?$/.test(stored) ? new Date(stored) : null;
  if (iso && !Number.isNaN(iso.getTime()))
    return [twoDigits(iso.getUTCMonth() + 1), twoDigits(iso.getUTCDate()), iso.getUTCFullYear()].join('/');
  const date = readDate(stored);
  return date ? [twoDigits(date.getMonth() + 1), twoDigits(date.getDate()), date.getFullYear()].join('/') : stored;
}

const SIGNATURES = ['signature', 'pm_signature', 'ta_signature'];

const presentOf = (project: ProjectRecord, fields: readonly string[]): Block =>
  Object.fromEntries(Object.entries(project).filter(([field, value]) => fields.includes(field) && isSet(value)));

/** Gathers a project with its tests in their roles, or with the one given test. */
export async function gatherProjectData(
  { globalVars, deviceSystem, photo }: SubmissionNeeds,
  projectKey: string,
  testInfo?: Record<string, unknown>,
  isRepeated = false,
): Promise<ProjectSubmission> {
  // After a start, tests and photos are read back last.
  await globalVars.recordKeeper.records.complete;
  await globalVars.bringUpToDate?.(projectKey);
  const { project, equipment } = aboutTest(globalVars, projectKey, testInfo);
  if (!project) throw new Error('There is no such project.');
  const site = globalVars.siteOf(projectKey) ?? {};

  const type = project.specialProjectType;
  const office = projectKind(type)?.office;
  // The program counts submissions, so each has its own number. One that the app repeats by itself keeps it.
  if (office?.reference && !(isRepeated && project.ref_id))
    project.ref_id = office.reference + Math.floor(Math.random() * 1e10);

  const projectObj = jsonCopy(forOthers(project));
  if (projectObj.install_date) projectObj.install_date = shortDate(String(projectObj.install_date));
  const { tests, projectExtras, equipmentExtras, referenceId } = testInfo
    ? { tests: { system_test: jsonCopy({ ...testInfo, notes: notesWithProjects(testInfo['notes'], project.notes) }) } }
    : testsFor(office, project, equipment);
  Object.assign(projectObj, projectExtras);
  if (equipment) Object.assign(equipment, equipmentExtras);

  const content: ProjectSubmission['Object'] = {
    meta: { app_version: globalVars.app_version, os_type: deviceSystem === 'android' ? 'Android' : 'iOS' },
    projectObj,
    equipmentObj: jsonCopy({ ...withoutGain(equipment ?? {}), ...(equipment && equipmentExtras) }, withoutPictures),
    siteObj: jsonCopy(site),
    project: projectBlock(project, office, !testInfo),
    customer: customerBlock(site, type),
    site: siteBlock(site, project),
    equipment: equipmentBlock(equipment ?? {}, project, !testInfo),
    tests,
    images: isSet(project.mapImg) ? { map: project.mapImg } : {},
  };
  const submission: ProjectSubmission = { Object: content, ...(isSet(referenceId) && { ref_id: referenceId }) };
  if (office?.photosAndSignatures === false || isBrandvikType(type)) return submission;

  Object.assign(content.images, presentOf(project, SIGNATURES));
  content.imagesObj = await processImages(photo, projectKey, { project, equipment });
  return submission;
}

const withNull = <T extends object>(record: T, part: string, field: string): T => {
  const fields = allFields(record)[part];
  return isRecord(fields) ? { ...record, [part]: { ...fields, [field]: null } } : record;
};

/** A copy for the project's own cloud record: its site and project go without the customer's account and meter. */
export function stripZuzPii(submission: ProjectSubmission): ProjectSubmission {
  const { siteObj, projectObj } = submission.Object;
  return {
    ...submission,
    Object: {
      ...submission.Object,
      siteObj: withNull(withNull(siteObj, 'customer', 'account_number'), 'zuz', 'customer_meter_id'),
      projectObj: withNull(projectObj, 'zuz', 'customer_meter_id'),
    },
  };
}
