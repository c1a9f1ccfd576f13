import type { CloudDataCallsProvider, OpenProject } from '../../../providers/cloud/cloud-data-calls';
import type { Navigation } from '../../../providers/navigation/navigation';
import { isZuzType, type ProjectType } from '../../../providers/global-vars/project-types';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { CloudSelection } from '../../../providers/project-template/start/cloud-selection';
import { isOwnTest, openTest, type OwnTest } from '../../../providers/project-template/start/open-test';
import { rowTitle, type StartType } from './start-rows';
import { specialTest, type ProgramData } from '../../../providers/project-template/start/special-test';
import type { StartServices } from '../../../providers/project-template/start/start-services';

const ROW_TYPES: Partial<Record<StartType, OwnTest>> = {
  'Refrigeration Test': 'Refrigeration',
  'Multi-Circuit A/C': 'efficiency',
};

/** What tells the kind of a row's projects from others. */
export const kindOf = (type: StartType, isMultiCircuit = false): ProjectRecord => {
  const test = ROW_TYPES[type] ?? (type as OwnTest);
  return {
    specialProjectType: test === 'efficiency-hp' ? 'efficiency' : test,
    multi_circuit_mode: type === 'Multi-Circuit A/C' || (type === 'efficiency' && isMultiCircuit),
  };
};

/** ms to wait for the cloud; the records also reach it later. */
const SAVE_LIMIT = 20_000;

const ELSEWHERE = 'To activate an existing project, go to the Results tab.';

/** Turns a chosen row into a new active project and opens its hub. */
export class ProjectStarter {
  private starting = false;

  constructor(
    private readonly services: StartServices & { cloud: CloudDataCallsProvider },
    private readonly navigation: Navigation,
    private readonly openHub: (type: ProjectType) => Promise<void>,
  ) {}

  /**
   * Starts a project after a question. One that a program's office has opened may not say its kind: `kind` then asks
   * the technician.
   */
  async alertNewProject(kind: StartType | (() => Promise<StartType | undefined>), open?: OpenProject): Promise<void> {
    const [title, text] =
      typeof kind === 'string' && !open
        ? ['Create New Project', `Create new ${rowTitle(kind)} project.<br><br>${ELSEWHERE}`]
        : ['Start Project', 'This project will be marked as In Progress.<br><br>Continue?'];
    const answer = await this.services.dialogs.ask(title, text, ['Cancel', 'Use Cloud Data', 'Start Blank']);
    if (answer !== 'Use Cloud Data' && answer !== 'Start Blank') return;
    const type = typeof kind === 'string' ? kind : await kind();
    if (!type) return;
    if (answer === 'Use Cloud Data') await this.openSiteListModal(type, open);
    else await this.startProject(type, open);
  }

  /**
   * Lets the technician choose site and system from the cloud. If he closes the list without a choice, the project
   * starts without them.
   */
  async openSiteListModal(type: StartType, open?: OpenProject, job?: { third_party: object }): Promise<void> {
    const answer = await this.navigation.modal<CloudSelection | 'cancel'>('SitesListPage', {
      modal: true,
      project_data: job,
    });
    if (answer !== 'cancel') await this.startProject(type, open, answer);
  }

  async startProject(type: StartType, open?: OpenProject, selection?: CloudSelection): Promise<void> {
    if (this.starting) return;
    this.starting = true;
    try {
      const { vars, engine, cloud } = this.services;
      vars.projectTabEnabled = false;
      if (type === 'Refrigeration Test') {
        engine.targets.head_pressure_controls = 'None';
        delete engine.targets.application;
      }
      if (type === 'Multi-Circuit A/C') engine.multi_circuit_mode = true;
      if (open) {
        // The list may have been asked for again since the row was tapped.
        const isOther = (one: OpenProject) => one !== open && (!open.project_id || one.project_id !== open.project_id);
        cloud.projects_open = cloud.projects_open.filter(isOther);
        void cloud.startOpenProject(open);
      }
      await this.build(ROW_TYPES[type] ?? (type as OwnTest), open?.json_object, selection, open?.project_id);
    } finally {
      this.starting = false;
    }
  }

  /** Builds the project's records, takes its template and opens the hub. */
  private async build(
    type: OwnTest,
    program?: ProgramData,
    selection?: CloudSelection,
    project_id?: string,
  ): Promise<void> {
    const { services } = this;
    const { vars, template } = services;
    const loaded = await template.loadTemplate(type === 'efficiency-hp' ? 'efficiency' : type);
    let stored = type as ProjectType;
    if (isOwnTest(type)) stored = openTest(services, type, loaded, selection);
    else {
      specialTest(services, stored, program, selection);
      if (project_id) vars.projects[vars.activeProject ?? ''].project_id = project_id;
      if (isZuzType(stored)) await this.saveToCloud();
    }
    if (vars.projectOf()?.specialProjectType !== stored) return;
    template.useTemplate(loaded);
    await this.openHub(stored);
  }

  /** A program's office wants to know of the project at once. Without an answer the work begins all the same. */
  private async saveToCloud(): Promise<void> {
    const { cloud, dialogs, vars } = this.services;
    const overlay = (cloud.loading = dialogs.busy('Starting Project...'));
    const patience = new Promise((resolve) => setTimeout(resolve, SAVE_LIMIT));
    const saved = cloud.saveCustomerSiteEquipment(undefined, false, vars.activeProject).catch(() => undefined);
    await Promise.race([saved, patience]);
    await overlay.close();
  }
}
