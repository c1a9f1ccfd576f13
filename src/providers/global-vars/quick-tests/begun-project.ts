import { moveName } from '../contact';
import { renewed } from '../copies';
import { isNamed } from '../names';
import { asBefore, hasNameplate } from './system-nameplate';
import { nextCustomer } from './next-customer';
import { testsOf, type Records } from './quick-tests';
import { defaultEquipment } from '../record-defaults';
import { NAMEPLATES, STAGING, type EquipmentRecord, type ProjectRecord, type SiteRecord } from '../records';
import { noteMisfiled, numbersOf, takenAt, takePhotos } from '../system-photos';

/*
 * A project that is begun while the quick tests are active takes along what was entered there for it, and the quick
 * tests have again what they had before. The readings are on the gauges, and stay there.
 */

/** Moves photos that were taken since then to another system, beside those that it has. */
function movePhotosSince(from: EquipmentRecord, to: EquipmentRecord, since: number): void {
  const numbers = new Map(numbersOf(from));
  const { photos = {}, ...tagged } = takePhotos(from, ({ file_name }) => takenAt(file_name) >= since);
  Object.assign(to, tagged);
  for (const [key, section] of Object.entries(photos)) {
    const own = (to.photos ??= {})[key];
    if (own) own.photos.push(...section.photos);
    else to.photos[key] = section;
  }
  noteMisfiled(to, numbers);
}

/** Whether a site has no customer yet. One that was chosen from the cloud, or named by a program's office, has one. */
const isBlank = (site: SiteRecord = {}): boolean => !isNamed(site) && !site.cloud_id && !site.customer?.cloud_id;

/** Moves the quick tests' customer, who was entered but not tested yet, into the new project, and his site with him. */
function takeCustomer(vars: Records, project: ProjectRecord): void {
  const { equipment, projects, sites } = vars;
  const quickTests = projects[STAGING];
  const { siteKey: before = STAGING } = quickTests;
  const system = equipment[STAGING] ?? defaultEquipment();
  const isSomebody = before !== STAGING || isNamed(sites[STAGING]);
  if (!isSomebody && !hasNameplate(system)) return;
  project.notes = [project.notes, quickTests.notes].filter(Boolean).join('\n');
  quickTests.notes = '';
  const { siteKey: ownKey = '' } = project;
  const own = sites[ownKey];
  const isTaken = isSomebody && isBlank(own);
  if (isTaken) delete sites[ownKey];
  const key = nextCustomer(vars, { since: Infinity, system: renewed(system), isListed: isSomebody });
  if (!isTaken) return;
  project.siteKey = key;
  // A saved customer's name stays as it is: it may be a company's.
  const isTyped = before === STAGING;
  if (isTyped) moveName(sites[key].customer ?? {}, project.specialProjectType);
  // The project's type has written its own answers into its site.
  const { project_information, ...ofType } = own?.title24 ?? {};
  vars.recordKeeper.records.changeQuietly(vars, 'sites', key, () => {
    const { customer = {}, title24 } = sites[key];
    if (isTyped) customer.billing_address_same ??= own?.customer?.billing_address_same;
    sites[key].title24 = {
      ...title24,
      ...ofType,
      project_information: { ...title24?.project_information, ...project_information },
    };
  });
}

export interface TakenAlong {
  /** When the technician came to the project's house, ms; 0 if the quick tests' customer was only entered. */
  since: number;
  /** Whether a nameplate was entered since. */
  hasPlate: boolean;
  /** The quick tests' system before that, if it is known. */
  before?: EquipmentRecord;
}

export function takeAlong(vars: Records, key: string, { since, hasPlate, before }: TakenAlong): void {
  const { equipment, projects } = vars;
  const { [key]: project, [STAGING]: quickTests } = projects;
  const system = equipment[project.equipmentKey ?? ''];
  const entered = quickTests.equipmentKey === STAGING ? equipment[STAGING] : undefined;
  if (system && entered) {
    movePhotosSince(entered, system, since);
    // Only an ordinary project begins with a copy of the quick tests' system.
    if (hasPlate && !hasNameplate(system))
      for (const field of NAMEPLATES) if (entered[field]) Object.assign(system, { [field]: entered[field] });
    if (since && hasPlate) asBefore(entered, testsOf(vars, STAGING), before && { ...defaultEquipment(), ...before });
  }
  if (!since) takeCustomer(vars, project);
}
