/*
 * Builds the records of a program project and brings vars and engine into the state it begins in.
 * beginProject gives the key with which newProjectRecords makes project, site and equipment, and
 * the later steps change those same objects in place. The program's defaults come after the chosen
 * records and look at the selection first where a choice may stand. The start itself is
 * synchronous: neither the call to the office nor the final storing is awaited.
 */
import { keepMode } from '../../engine/pass/test-mode';
import { jsonCopy } from '../../global-vars/copies';
import { completeSystem } from '../../global-vars/complete-system';
import { dayText } from '../../global-vars/dates';
import { datedName, newProjectRecords } from '../../global-vars/new-records';
import {
  isArkansasType,
  isTitle24Type,
  projectTitle,
  type ProjectType,
  title24Code,
  utilityProgram,
} from '../../global-vars/project-types';
import type { ProjectRecord } from '../../global-vars/records';
import { takeSelection, type CloudSelection } from './cloud-selection';
import { followTheme } from './follow-theme';
import { beginProject, claimForCompany, placeSite, R22, recalculateSoon, resetScreen } from './new-project';
import type { StartServices } from './start-services';

/** What a program's office gave when it opened the project. */
export interface ProgramData {
  program_id?: unknown;
  project_number?: unknown;
  project_reference_id?: string | number | null;
  address?: string;
  city?: string;
  state?: string;
  zip?: string;
}

/** What every program project begins with. All tests are wanted where a code asks for them. */
export function programProject(type: ProjectType, time: Date): ProjectRecord {
  // For a type outside Title 24 the four flags are stored as false rather than left out, and
  // spreading false further down adds no fields.
  const wanted = isTitle24Type(type);
  return {
    specialProjectType: type,
    title24: {
      project_information: {
        job_date: dayText(time),
        refrigerant_charge: wanted,
        airflow: wanted,
        fan_watt: wanted,
        duct_test: wanted,
      },
      system_information: {},
    },
    ...(wanted && { title24_system_information: {}, title24_duct_test: {} }),
    ...utilityProgram(type)?.begins,
  };
}

const addressOf = ({ address, city, state, zip }: ProgramData) => ({ address, city, state, zip });

/** Starts a project of a utility, of a code or of another program. */
export function specialTest(
  services: StartServices,
  type: ProjectType,
  program?: ProgramData,
  selection?: CloudSelection,
): void {
  const { vars, engine, cloud } = services;
  const rules = utilityProgram(type);
  const now = new Date();
  const key = beginProject(services);
  void cloud.openProject(rules?.openCode ?? undefined);

  vars.mode = engine.mode = type === 'Gas Furnace Test' ? 'Gas Furnace' : 'efficiency';
  resetScreen(services);
  keepMode(services.engine);

  // Later spreads win: the type's own fields replace those copied from a chosen project, and the
  // dated name replaces whatever name came with it.
  const records = newProjectRecords(
    vars,
    {
      ...jsonCopy(selection?.project),
      ...programProject(type, now),
      ...(program && {
        program_id: program.program_id,
        project_number: program.project_number,
        project_reference_id: program.project_reference_id,
      }),
      name: datedName(projectTitle(type), now),
    },
    now,
    key,
  );
  followTheme(services);
  placeSite(services, records);
  // Replaces the location as a whole, so a part that the office did not give is undefined here.
  if (program) records.site.location = addressOf(program);
  if (isTitle24Type(type)) Object.assign(records.equipment, { title24: { system_information: {} } });

  takeSelection(vars, records, selection, {
    name: '',
    phone: '',
    email: '',
    billing_address_same: true,
    ...(program && addressOf(program)),
  });
  const { project, site, equipment } = records;
  const { records: stored } = vars.recordKeeper;
  stored.changeQuietly(vars, 'sites', project.siteKey ?? '', () => {
    // A chosen site keeps its other Title 24 answers; only project_type is replaced, with an empty
    // string for a type that has no code.
    const title24 = (site.title24 ??= {});
    title24.system_information ??= {};
    // A chosen site may have served another code.
    title24.project_information = { ...title24.project_information, project_type: title24Code(type) ?? '' };
  });
  claimForCompany(services, equipment);

  const arkansas = isArkansasType(type);
  // What the program expects, until somebody says otherwise.
  stored.changeQuietly(vars, 'equipment', project.equipmentKey ?? '', () => {
    // Read from the selection and not from the record, so only a chosen value holds back a
    // default: a chosen 'Split' stays, while without one the first of the program's types is
    // taken.
    const { refrigerant, system_type } = selection?.equipment ?? {};
    if (rules?.systems.types && !system_type) equipment.system_type = rules.systems.types[0];
    if (!arkansas) return;
    // Set even over a chosen metering device, unlike the refrigerant below, which is copied so
    // that this record does not share the R22 object.
    equipment.metering_device = 'Fixed Orifice';
    if (!refrigerant) equipment.refrigerant = { ...R22 };
  });
  completeSystem(vars, key);
  engine.setActiveDisplay();
  if (arkansas) {
    engine.makeRefrigerantActive(engine.refrigerant.name);
    engine.data.power_factor = engine.data.power_factor_ahu = 0.95;
    recalculateSoon(services);
  }
  void vars.storeProjectStructure();
}
