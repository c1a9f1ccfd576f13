import { noteMode } from '../../engine/pass/test-mode';
import { anotherLike, jsonCopy } from '../../global-vars/copies';
import type { GlobalVars } from '../../global-vars/global-vars';
import { datedName, newProjectRecords, newSite, newSystem } from '../../global-vars/new-records';
import { type ProjectType, utilityProgram } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import { CUSTOMER_FIELDS, fieldsOf, SITE_FIELDS, type SiteOwner } from '../../global-vars/owners';
import type { EquipmentRecord, SiteRecord } from '../../global-vars/records';
import { beginSystem } from '../../engine/equipment/resets';
import { programProject } from './special-test';
import type { StartServices } from './start-services';

/* For the same customer both projects have one site: what is put right shows in both. A neighbour has his own. */

/** A second system in the same home has these in common with the first. */
const SHARED_ANSWERS = [
  'phase',
  'voltage_nominal',
  'phase_ahu',
  'blower_motor_type',
  'all_electric',
  'zuz_cooling_system',
  'primary_heating_system',
  'primary_heating_fuel_type',
  'supplemental_heating',
  'dhw_fuel_type',
  'tonnage_nominal',
  'refrigerant',
  'capacity_rated',
] as const;

const pick = <T extends object>(record: T, fields: readonly (keyof T)[]): Partial<T> =>
  jsonCopy(Object.fromEntries(fields.map((field) => [field, record[field]])) as Partial<T>);

/** Adds the neighbour's site: the building is the same, but he, his flat and his meter are still to be entered. */
function siteNextDoor(vars: GlobalVars, { customer = {}, ...site }: SiteRecord): string {
  const owners: SiteOwner[] = ['building'];
  if (site.own_or_rent === 'Rent') owners.push('landlord');
  if (customer.property_owner_first_name || customer.property_owner_last_name) owners.push('payer');
  const key = newSite(vars);
  const next = Object.assign(vars.sites[key], pick(site, fieldsOf(SITE_FIELDS, ...owners)));
  Object.assign((next.customer ??= {}), pick(customer, fieldsOf(CUSTOMER_FIELDS, ...owners)));
  next.location = { ...next.location, address2: '' };
  return key;
}

/** Starts another project of the active one's kind in the same building, with what both have in common. */
export async function createDuplicateProject(
  services: StartServices,
  type: ProjectType,
  isNeighbour = false,
): Promise<ProjectType> {
  const { vars, engine, template, cloud } = services;
  const source = vars.activeProject;
  const loaded = await template.loadTemplate(type);
  const original = vars.projectOf(source);
  if (!original || vars.activeProject !== source) throw new Error('The project is no longer open');
  const system: EquipmentRecord = vars.equipmentOf(source) ?? {};

  const program = utilityProgram(type);
  const now = new Date();
  const key = (vars.activeProject = vars.newKey());
  void cloud.openProject(program?.openCode ?? undefined);
  const { equipment } = newProjectRecords(
    vars,
    {
      ...programProject(type, now),
      name: datedName(type, now),
      install_date: original.install_date,
      siteKey: isNeighbour ? siteNextDoor(vars, vars.siteOf(source) ?? {}) : original.siteKey,
      utility_information_submitted: !isNeighbour,
      // The next apartment's: only its nameplate is still to be entered.
      ...(program?.next === 'same kind' && {
        equipmentKey: newSystem(vars, anotherLike(system)),
        system_profile_submitted: true,
        electrical_information_submitted: true,
      }),
    },
    now,
    key,
  );
  noteMode(engine);
  if (program?.next === 'same answers')
    for (const field of SHARED_ANSWERS) Object.assign(equipment, { [field]: jsonCopy(system[field]) });
  // The utility's form counts as done, and its meter is the same.
  if (!isNeighbour && program?.next !== 'same kind' && system.photo_meter) equipment.photo_meter = system.photo_meter;
  equipment.name = `System ${countRecords(vars.equipment)}`;

  beginSystem(engine);
  engine.setActiveDisplay();
  template.useTemplate(loaded);
  void vars.storeProjectStructure();
  return type;
}
