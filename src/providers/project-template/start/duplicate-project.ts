import { noteMode } from '../../engine/pass/test-mode';
import { anotherLike, jsonCopy } from '../../global-vars/copies';
import { datedName, newProjectRecords, newSystem } from '../../global-vars/new-records';
import { type ProjectType, utilityProgram } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests';
import type { EquipmentRecord } from '../../global-vars/records';
import { beginSystem } from '../../engine/equipment/resets';
import { programProject } from './special-test';
import type { StartServices } from './start-services';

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

/** Starts another project of the active one's kind at the same site, with what both have in common. */
export async function createDuplicateProject(services: StartServices, type: ProjectType): Promise<ProjectType> {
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
      siteKey: original.siteKey,
      shares_site: true,
      utility_information_submitted: true,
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
  if (program?.next !== 'same kind' && system.photo_meter) equipment.photo_meter = system.photo_meter;
  equipment.name = `System ${countRecords(vars.equipment)}`;

  beginSystem(engine);
  engine.setActiveDisplay();
  template.useTemplate(loaded);
  void vars.storeProjectStructure();
  return type;
}
