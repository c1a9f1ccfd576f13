import type { KeyValueStore } from '../../platform/key-value-store';
import { writeDate } from './dates';
import type { GlobalVars } from './global-vars';
import { title24Type } from './project-types';
import { copyPosition, defaultSite } from './record-defaults';
import { allFields, type EquipmentRecord, newKey, type ProjectRecord, type RecordMap, TEMP } from './records';

/** True once the records have the present layout. */
export const MIGRATED_KEY = 'data_restructured';

const BACKUPS = [
  ['site_list_secure', 'May2018Sites'],
  ['project_list', 'May2018Projects'],
  ['equipment_list', 'May2018Equipment'],
] as const;

const RENAMED_FIELDS = ['refrigerant', 'airflow_nominal', 'efficiency_seasonal', 'metering_device'] as const;

const TITLE_24_FIELDS = [
  'job_number',
  'job_date',
  'rater',
  'permit_number',
  'permit_date',
  'incentive_program',
  'refrigerant_charge',
  'airflow',
  'fan_watt',
  'duct_test',
];

const isEmpty = (map: object) => Object.keys(map).length === 0;

/**
 * Moves records of the older layout, where each system named its project and its site and the current records lay
 * under "temp", into the present one, where a project names its site and its system.
 */
export class Migration {
  constructor(
    private readonly globals: GlobalVars,
    private readonly store: KeyValueStore,
  ) {}

  /**
   * Backs the records up and moves them. False when there is nothing to move yet. They are stored with the next store,
   * together with the mark that this is done: a start in between finds everything as it was.
   */
  async run(): Promise<boolean> {
    const { sites, projects, equipment, recordKeeper } = this.globals;
    if (isEmpty(sites) || isEmpty(projects) || isEmpty(equipment)) return false;
    if (!(await recordKeeper.storeNow())) return false;
    for (const [key, backup] of BACKUPS) await this.store.set(backup, await this.store.get(key));
    const { activeProject, activeSite, activeEquipment } = this.globals;
    try {
      this.removeTemps();
    } catch (error) {
      // A damaged record; the others must not stay half moved.
      Object.assign(this.globals, { activeProject, activeSite, activeEquipment }, recordKeeper.records.readAnew());
      throw error;
    }
    recordKeeper.writer.note(MIGRATED_KEY, () => true);
    return true;
  }

  removeTemps(): void {
    const { globals } = this;
    const linked = linkedKeys(globals.projects);
    Object.entries(globals.sites).forEach(([key, site], index) => {
      if (!site.site_name || !linked.has(key)) site.site_name = `Site ${index + 1}`;
    });
    const siteKey = moveTemp(globals.sites);
    const projectKey = moveTemp(globals.projects);
    if (globals.activeSite === TEMP) globals.activeSite = siteKey;
    if (globals.activeProject === TEMP) globals.activeProject = projectKey;
    this.reconstructOldData(siteKey, projectKey);
  }

  /** Turns the links round. The keys are those of the former "temp" records, absent when there were none. */
  reconstructOldData(siteKey?: string, projectKey?: string): void {
    const { globals } = this;
    const { projects, sites, equipment } = globals;
    const records = Object.entries(equipment);
    const linked = linkedKeys(projects);
    const equipmentKey = moveTemp(equipment);
    if (globals.activeEquipment === TEMP) globals.activeEquipment = equipmentKey;

    records.forEach(([key, record], index) => {
      if (!record.name || !linked.has(key)) record.name = `Equipment ${index + 1}`;
      renameFields(record);

      const itsProject = record.projectKey === TEMP ? projectKey : asKey(record.projectKey);
      const project = itsProject ? projects[itsProject] : undefined;
      if (!itsProject || !project) {
        // A "temp" site whose system has lost its project still gets the system's position.
        if (record.siteKey === TEMP && record.projectKey !== TEMP && siteKey) copyPosition(record, sites[siteKey]);
        return;
      }
      project.equipmentKey = key === TEMP ? equipmentKey : key;
      copyPosition(record, project);

      const itsSite = record.siteKey === TEMP ? siteKey : asKey(record.siteKey);
      if (!itsSite) return;
      project.siteKey = itsSite;
      if (!sites[itsSite]) {
        // The site was deleted; an empty one keeps the project alive and usable.
        sites[itsSite] = { ...defaultSite(), site_name: `Site ${Object.keys(sites).length + 1}` };
      }
      copyPosition(record, sites[itsSite]);
      this.setProjectBySite(itsProject, itsSite);
    });
    this.removeDeletedProjects();
  }

  /** Name, time and type of a project from its site. */
  setProjectBySite(projectKey: string, siteKey: string): void {
    const project = this.globals.projects[projectKey];
    const site = this.globals.sites[siteKey];
    if (!project || !site) return;
    const { address, address2 } = site.location ?? {};
    project.name = [address, address2].filter(Boolean).join(' ') || 'Default Name';
    project.created_timestamp = writeDate(new Date());

    const from = site.title24?.project_information;
    project.specialProjectType = typeOf(from?.project_type);
    if (!from) return;
    const to = ((project.title24 ??= {}).project_information ??= {});
    Object.assign(to, Object.fromEntries(Object.entries(from).filter(([field]) => TITLE_24_FIELDS.includes(field))));
  }

  /** Deletes projects that have lost their system or their site in the older layout. */
  removeDeletedProjects(): void {
    const { projects } = this.globals;
    for (const [key, project] of Object.entries(projects))
      if (!project.equipmentKey || !project.siteKey) delete projects[key];
  }
}

const asKey = (value: unknown): string | undefined => (typeof value === 'string' && value ? value : undefined);

/**
 * Sites and systems that a project names belong to the present layout: they were made while the device had no room for
 * the backups, and keep the names that their owner gave them.
 */
const linkedKeys = (projects: RecordMap<ProjectRecord>): Set<string | undefined> =>
  new Set(Object.values(projects).flatMap((project) => [project.siteKey, project.equipmentKey]));

/** Puts the "temp" record under a new key, at the end of its map. */
function moveTemp<T>(map: RecordMap<T>): string | undefined {
  if (!map[TEMP]) return undefined;
  const key = newKey();
  map[key] = map[TEMP];
  delete map[TEMP];
  return key;
}

/** Only records of the older layout have the older names; the others keep what they hold. */
function renameFields(record: EquipmentRecord): void {
  for (const field of RENAMED_FIELDS) {
    const older = record[`active_${field}`];
    if (older !== undefined) allFields(record)[field] = older;
  }
}

const typeOf = (projectType: unknown): ProjectRecord['specialProjectType'] =>
  projectType ? title24Type(projectType) : 'efficiency';
