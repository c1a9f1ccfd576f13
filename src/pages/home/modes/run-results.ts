import type { KeyValueStore } from '../../../platform/key-value-store';
import { writeDate } from '../../../providers/global-vars/dates';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { nameOf } from '../../../providers/global-vars/new-records';
import { dropUnused, visitOf } from '../../../providers/global-vars/quick-tests/quick-tests';
import { STAGING, type StoredTest } from '../../../providers/global-vars/records';

const REFERENCES = 'temporary_test_references';

/** What has been measured since the app started, and the run's tests that wait to become a record. */
export class RunResults {
  /** The run's tests, the newest first. */
  testArray: StoredTest[] = [];

  constructor(
    private readonly vars: GlobalVars,
    private readonly store: KeyValueStore,
  ) {}

  get testList(): StoredTest[] {
    return this.vars.testList as StoredTest[];
  }

  async read(): Promise<void> {
    const stored = await this.store.get<StoredTest[] | string>(REFERENCES);
    const list: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored;
    this.testArray = Array.isArray(list) ? (list as StoredTest[]).reverse() : [];
  }

  /**
   * Removes tests from the list, the run and the project: exactly those that were shown, wherever they stand by now.
   */
  async remove(tests: readonly StoredTest[]): Promise<void> {
    const ids = new Set(tests.map(({ test_id }) => test_id));
    // A test may have been saved since the page was opened.
    await this.read();
    this.testArray = this.testArray.filter(({ test_id }) => !ids.has(test_id));
    const project = this.vars.projectOf();
    for (const test of tests) {
      const at = project?.tests?.indexOf(test) ?? -1;
      if (at >= 0) project?.tests?.splice(at, 1);
      if (this.vars.activeProject === STAGING) dropUnused(this.vars, visitOf(test.testInfo ?? {}));
    }
    this.vars.testList = this.testList.filter((test) => !tests.includes(test));
    void this.vars.storeProjectStructure();
    await this.store.set(REFERENCES, [...this.testArray].reverse());
    for (const id of ids) if (id) await this.store.remove(id);
  }
}

/** Gives the active system and project the names by which the older layout finds them. */
export function setDefaultProjectList(vars: GlobalVars): void {
  const now = writeDate(new Date());
  const project = vars.projectOf();
  const name = project?.name || `Project @ ${now}`;
  const { activeEquipment = '', activeProject = '' } = vars;
  const { records } = vars.recordKeeper;
  const system = vars.equipment[activeEquipment];
  if (system && !system.projectList)
    records.changeQuietly(vars, 'equipment', activeEquipment, () => {
      const key = system.projectKey || activeProject;
      system.projectList = key ? [key] : [];
      system.projectName = name;
    });
  if (project && !(project.timestamp && nameOf(project)))
    records.changeQuietly(vars, 'projects', activeProject, () => {
      // `projectName` goes before `name`: filled in here, it would hide a later change of the name.
      if (!project.name) project.projectName ||= name;
      project.timestamp ||= now;
    });
  void vars.storeProjectStructure();
}
