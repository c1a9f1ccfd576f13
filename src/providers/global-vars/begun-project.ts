import { renewed } from './copies';
import { isNamed } from './names';
import { asBefore, hasNameplate, nextCustomer } from './next-customer';
import { testsOf, type Records } from './quick-tests';
import { NAMEPLATES, STAGING, type EquipmentRecord, type ProjectRecord, type SiteRecord } from './records';
import { filesOf, movePhotos, sendAnew, takenAt } from './system-photos';

/*
 * A project that begins takes along what was entered for it in the quick tests, which have again what they had before. The
 * readings are on the gauges, and go on there.
 */

/** One that was chosen from the cloud, or that a program's office has named, keeps its customer. */
const isBlank = (site: SiteRecord = {}): boolean => !isNamed(site) && !site.cloud_id && !site.customer?.cloud_id;

/** Nobody was tested in the quick tests since their customer was entered: the project is his. */
function takeCustomer(vars: Records, project: ProjectRecord): void {
  const { equipment, projects, sites } = vars;
  const quickTests = projects[STAGING];
  const { siteKey: before = STAGING } = quickTests;
  const isSomebody = before !== STAGING || isNamed(sites[STAGING]);
  if (!isSomebody && !hasNameplate(equipment[STAGING] ?? {})) return;
  project.notes ||= quickTests.notes;
  quickTests.notes = '';
  const { siteKey: ownKey = '' } = project;
  const own = sites[ownKey];
  const isTaken = isSomebody && isBlank(own);
  if (isTaken) delete sites[ownKey];
  const key = nextCustomer(vars, { since: Infinity, system: renewed(equipment[STAGING]), isListed: isSomebody });
  if (!isTaken) return;
  project.siteKey = key;
  const { project_information, ...ofProgram } = own?.title24 ?? {};
  vars.recordKeeper.records.changeQuietly(vars, 'sites', key, () => {
    const { title24 } = sites[key];
    sites[key].title24 = {
      ...title24,
      ...ofProgram,
      project_information: { ...title24?.project_information, ...project_information },
    };
  });
}

export interface TakenAlong {
  /** ms: when the technician came to the project's house; 0 where the quick tests have no test of their customer. */
  since: number;
  /** A nameplate was entered since. */
  hasPlate: boolean;
  /** The quick tests' system before that, where it is known. */
  before?: EquipmentRecord;
}

export function takeAlong(vars: Records, key: string, { since, hasPlate, before }: TakenAlong): void {
  const { equipment, projects } = vars;
  const { [key]: project, [STAGING]: quickTests } = projects;
  const system = equipment[project.equipmentKey ?? ''];
  const entered = quickTests.equipmentKey === STAGING ? equipment[STAGING] : undefined;
  if (system && entered) {
    const taken = filesOf(entered).filter((file) => takenAt(file) >= since);
    if (taken.length) {
      movePhotos(entered, system, taken);
      sendAnew(system);
    }
    // A program's project begins with the usual system.
    if (hasPlate && !hasNameplate(system))
      for (const field of NAMEPLATES) if (entered[field]) Object.assign(system, { [field]: entered[field] });
    if (since && hasPlate) asBefore(entered, testsOf(vars, STAGING), before);
  }
  if (!since) takeCustomer(vars, project);
}
