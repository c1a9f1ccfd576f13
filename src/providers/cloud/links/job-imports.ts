import { callerScheme } from '../../../platform/links/caller-scheme';
import { keepMode, noteMode } from '../../engine/pass/test-mode';
import { beginSystem } from '../../engine/equipment/resets';
import { readRefrigerant, type RefrigerantRecord } from '../../engine/formulas/refrigerant-table';
import type { DataKey } from '../../engine/state/keys';
import { tellOfUnknownRefrigerant } from '../../engine/system/refrigerant-choice';
import { hasUnsavedReadings, confirmLosingReadings } from '../../engine/visit/gather-held';
import { isVendorType } from '../../global-vars/project-types';
import { countRecords } from '../../global-vars/quick-tests/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { isRecord, newKey, STAGING, type TestMode } from '../../global-vars/records';
import { modeOf, OF_ANY_MODE } from '../../project-template/start/open-test';
import type { CloudEquipmentRow } from '../look-ups';
import { fillIn } from '../thermostat/thermostat-readings';
import { builtRecords, mergeCloudSystem, type BuiltRecords } from './cloud-merge';
import { correctJob, saidBy } from './corrected-job';
import type { ImportNeeds } from './import-needs';
import { readArgument, Section } from '../records/job-document';
import type { Arrival, JobRecords } from './job-records';
import { jobType, projectJob } from './project-job';
import { title24Job } from './title24-job';

type Arguments = Partial<Record<string, string>>;

/** ms in which an open project can close before the new one takes its place. */
const TITLE_24_DELAY = 200;
const PROJECT_DELAY = 500;
/** ms for which a new project waits for the cloud before it opens. */
const SEARCH_LIMIT = 5000;

const passed = (wait: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, wait));

/** Modes in which an air conditioner or a heat pump can be tested, besides "efficiency". */
const OTHER_TESTS: readonly TestMode[] = ['Heat Pump', 'nist-efficiency', 'nist-efficiency-hp'];

/** What the thermostat measured when the job was handed over. */
const SENSORS = {
  outdoor_air_temperature: 'temperature_outdoor_dry_bulb',
  outdoor_voltage: 'voltage_l1',
  outdoor_current: 'amperage_l1',
  outdoor_power_factor: 'power_factor',
  indoor_voltage: 'voltage_l1_ahu',
  indoor_current: 'amperage_l1_ahu',
  indoor_power_factor: 'power_factor_ahu',
  supply_air_temperature: 'temperature_leaving_dry_bulb',
  return_air_temperature: 'temperature_entering_dry_bulb',
  suction_line_temperature: 'temperature_suction_line_condenser',
  liquid_line_temperature: 'temperature_liquid_line',
} as const satisfies Record<string, DataKey>;

/** Turns jobs that other apps hand over by a link into projects, and opens them. */
export class JobImports {
  /** One job after the other: two may have waited for the sign-in, or the second came while a question stood open. */
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly needs: ImportNeeds) {}

  take(link: 'title24' | 'project', args: Arguments): Promise<void> {
    const taken = this.last.then(() => (link === 'project' ? this.takeProject(args) : this.takeTitle24(args)));
    this.last = taken.catch(() => undefined);
    return taken;
  }

  private async takeTitle24({ source, testing = '', id, json }: Arguments): Promise<void> {
    const document = this.read(json);
    if (!document || !(await this.mayLeave(id, source))) return;
    const built = await this.build({ id, source, wait: TITLE_24_DELAY }, (arrival) =>
      title24Job(document, testing.split(','), id, arrival),
    );
    this.show();
    if (built) this.openHub();
  }

  private async takeProject({ source, type, id, json }: Arguments): Promise<void> {
    const { vars } = this.needs;
    const document = this.read(json);
    if (json && !document) return;
    const kind = jobType(type);
    const { mode } = kind;
    if (!document) return mode && this.goOnIn(mode);
    if (!(await this.mayLeave(id, source))) return;
    const thermostat = Section.of(document, 'equipment').text('dozidaduzede_id');
    vars.zevar_live.device_id = thermostat ?? null;

    const built = await this.build({ id, source, mode, wait: PROJECT_DELAY }, (arrival) =>
      projectJob(document, kind, id, arrival),
    );
    if (isVendorType(kind.specialProjectType)) {
      this.takeSensors(document['sensor_data']);
      void this.offerLiveData();
    }
    this.show();
    if (thermostat)
      await Promise.race([this.searchCloud(thermostat, built?.isNew ? built.key : undefined), passed(SEARCH_LIMIT)]);
    if (built) this.openHub();
  }

  private goOnIn(mode: TestMode): void {
    const { vars, engine } = this.needs;
    vars.mode = engine.mode = mode;
    if (engine.demo) engine.demo.mode = mode;
    keepMode(engine);
  }

  /** The active job goes on in the mode that its link names, else in the one in which it was left. */
  private followJob(said: TestMode | undefined): void {
    const { vars, engine } = this.needs;
    this.goOnIn(said ?? modeOf(vars.projectOf() ?? {}) ?? 'efficiency');
    if (said) noteMode(engine);
  }

  /**
   * A new job goes on in the present mode, unless its link names another: in winter, that is heating. The modes of
   * freezers and furnaces are left, unless the quick tests have just measured the furnace.
   */
  private presentMode(projectType = ''): TestMode | undefined {
    const { engine, vars } = this.needs;
    const { activeProject, mode } = vars;
    const isOfFurnace = mode === 'Gas Furnace' && activeProject === STAGING && OF_ANY_MODE.includes(projectType);
    return OTHER_TESTS.includes(mode) || (isOfFurnace && hasUnsavedReadings(engine)) ? mode : undefined;
  }

  /** Only a project that this link has made takes over what the cloud knows. */
  private async searchCloud(thermostat: string, built: string | undefined): Promise<void> {
    const { cloud, vars } = this.needs;
    const records = built && builtRecords(vars, built);
    try {
      const { data } = await cloud.equipmentSearch(thermostat);
      if (records) this.merge(built, data ?? [], records);
    } catch (error) {
      console.warn('error searching for existing zevar system:', String(error));
    }
  }

  private read(json: string | undefined): Record<string, unknown> | undefined {
    const document = readArgument(json);
    if (json && !document) console.warn('A job that cannot be read');
    return document;
  }

  /** Whether a link means another project than the active one. Two partners may use the same number. */
  private isNew(id: string | undefined, source: string | undefined): boolean {
    const project = this.needs.vars.projectOf();
    return !project || !id || String(project.project_reference_id) !== id || project.source !== source;
  }

  /** The project that the same link has made before. */
  private earlier(id: string | undefined, source: string | undefined): string | undefined {
    const { vars } = this.needs;
    const found = id ? vars.recordKeeper.records.find(vars, 'projects', 'project_reference_id', id) : [];
    return found.findLast((key) => vars.projects[key].source === source);
  }

  /** Asks before readings would be lost. After a start, these may still be on their way from the store. */
  private async mayLeave(id: string | undefined, source: string | undefined): Promise<boolean> {
    const { dialogs, engine, vars } = this.needs;
    await vars.restored.catch(() => undefined);
    const leaves = vars.activeProject !== STAGING && this.isNew(id, callerScheme(source) ?? undefined);
    return !leaves || confirmLosingReadings(engine, dialogs);
  }

  /** Makes the job's project the active one; gives it, or nothing for the job that is active already. */
  private async build(
    { id, source, mode, wait }: { id?: string; source?: string; mode?: TestMode; wait: number },
    make: (arrival: Arrival) => JobRecords,
  ): Promise<{ key: string; isNew: boolean } | undefined> {
    const { vars, engine, navigation } = this.needs;
    const time = new Date();
    const caller = callerScheme(source) ?? undefined;
    const wanted = this.isNew(id, caller);
    // An open modal still shows the previous project, and would write into the new one.
    if (wanted) void navigation.closeModals();
    const leaves = wanted && vars.activeProject !== STAGING;
    if (leaves) vars.popSpecialTestsFunction();
    if (!wanted && mode) this.followJob(mode);
    // By its tests `modeOf` knows in which mode it goes on. After a start they may still lie in the store.
    const tests = vars.recordKeeper.records.readLongFields(vars.projects[this.earlier(id, caller) ?? '']);
    const [table] = await Promise.all([engine.getRefrigerants(), passed(wait), tests]);
    if (!wanted || !this.isNew(id, caller)) return undefined;
    // The demo ends here: back to the mode in which it was started.
    if (engine.demo) vars.mode = engine.mode = engine.demo.mode;
    if (leaves) {
      // These readings were taken at another customer's.
      engine.resetDataHeating();
      engine.resetData();
    } else engine.endDemo();

    const makeNow = () =>
      make({
        time,
        source: caller,
        sites: countRecords(vars.sites) + 1,
        systems: countRecords(vars.equipment) + 1,
        refrigerant: (written, staysAsWritten) => this.refrigerantOf(table, written, staysAsWritten),
      });
    const said = saidBy(make);
    const earlier = this.earlier(id, caller);
    if (earlier) {
      correctJob(vars, earlier, said, makeNow);
      const { mode: before } = vars;
      vars.activeProject = earlier;
      this.followJob(mode);
      // The quick tests' readings go along, but not into another mode.
      if (vars.mode !== before) beginSystem(engine);
      engine.activateProject(earlier);
      return { key: earlier, isNew: false };
    }

    const { project, site, equipment } = makeNow();
    const [key, siteKey, equipmentKey] = [newKey(), newKey(), newKey()];
    vars.projects[key] = { ...project, siteKey, equipmentKey, job_document: said.says, job_system: equipmentKey };
    vars.sites[siteKey] = site;
    vars.equipment[equipmentKey] = equipment;
    const present = this.presentMode(project.specialProjectType);
    vars.activeProject = key;
    this.followJob(mode ?? present);
    // Must come before the thermostat's readings, since it decides which readings the new project begins with.
    engine.typedReadings.turnToProject();
    return { key, isNew: true };
  }

  private refrigerantOf(
    table: readonly RefrigerantRecord[],
    written: string | undefined,
    staysAsWritten = false,
  ): { name: string; hex?: string } {
    const usual = defaultEquipment().refrigerant ?? { name: '' };
    if (!written) return usual;
    const known = readRefrigerant(table, written);
    const isWellWritten = /^R-\d+[A-Z]*$/.test(written);
    if (known) return { name: staysAsWritten && isWellWritten ? written : known.name, hex: known.hex };
    if (!table.length) return { name: written };
    tellOfUnknownRefrigerant(this.needs.engine, written, usual.name);
    return usual;
  }

  private takeSensors(readings: unknown): void {
    const first: unknown = Array.isArray(readings) ? readings[0] : undefined;
    const section = new Section(isRecord(first) ? first : {});
    for (const [sensor, key] of Object.entries(SENSORS))
      fillIn(this.needs.engine, 'cooling', key, section.reading(sensor));
  }

  private async offerLiveData(): Promise<void> {
    const answer = await this.needs.dialogs.ask('Live Stream Data?', '', ['No', 'Yes']);
    if (answer === 'Yes') await this.needs.thermostat.activateZevarPredict();
  }

  /** Takes over the newest of the cloud's records of the system. If the cloud has none, sends the new project. */
  private merge(project: string, systems: readonly CloudEquipmentRow[], built: BuiltRecords): void {
    const { vars, cloud } = this.needs;
    const system = systems.at(-1);
    // A failed sync has said so in the log; the project stays unsynced.
    if (!system) return void cloud.saveCustomerSiteEquipment(undefined, false, project).catch(() => undefined);
    mergeCloudSystem(vars, project, system, built);
    if (vars.activeProject === project) this.show();
    else void vars.storeProjectStructure();
  }

  private show(): void {
    const { vars, engine } = this.needs;
    void vars.storeProjectStructure();
    engine.setActiveDisplay();
  }

  private openHub(): void {
    void this.needs.navigation.selectTab('project');
    this.needs.vars.returnToTestListFunction();
  }
}
