import { writeDate } from '../../global-vars/dates';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import { defaultSite } from '../../global-vars/record-defaults';
import type { EquipmentRecord, ProjectRecord } from '../../global-vars/records';
import type { EngineState } from '../state/engine-state';

const newEquipment = (number: number): EquipmentRecord => ({
  targets: {
    superheat: 10,
    superheat_non_fixed: 10,
    subcooling: 10,
    subcooling_non_fixed: 10,
    subcooling_fixed: 20,
    pressure_static_total_external: '',
  },
  calculated: {},
  refrigerant: { hex: '#d68ca1', name: 'R410A' },
  system_type: 'Split',
  efficiency_seasonal: '13-16',
  tonnage_nominal: '',
  metering_device: 'TXV',
  airflow_nominal: '400',
  airflow_rated: undefined,
  evaporator_high_efficiency: false,
  name: `System ${number}`,
});

function newProject(now: Date, siteKey: string, equipmentKey: string): ProjectRecord {
  const created = writeDate(now);
  return {
    title24: { project_information: {} },
    specialProjectType: 'efficiency',
    name: `System Test ${now.toLocaleDateString()} ${now.toLocaleTimeString()}`,
    created_timestamp: created,
    updated_timestamp: created,
    tests: [],
    notes: '',
    siteKey,
    equipmentKey,
  };
}

/**
 * A project with its own site and system for a test that would otherwise belong to none. The engine keeps its system:
 * it is the one that has just been measured, and a look at the new record would replace it before the test is saved.
 */
export function createProjectForTest({ globalVars, collaborators }: EngineState): void {
  const { projects, sites, equipment } = globalVars;
  const [projectKey, siteKey, equipmentKey] = [globalVars.newKey(), globalVars.newKey(), globalVars.newKey()];
  projects[projectKey] = newProject(new Date(collaborators.clock.now()), siteKey, equipmentKey);
  const site = (sites[siteKey] = { ...defaultSite(), site_name: `Site ${countRecords(sites) + 1}` });
  equipment[equipmentKey] = newEquipment(countRecords(equipment) + 1);
  globalVars.activeProject = projectKey;
  collaborators.position().then(
    ({ latitude, longitude }) => Object.assign(site, { latitude, longitude }),
    () => undefined,
  );
}
