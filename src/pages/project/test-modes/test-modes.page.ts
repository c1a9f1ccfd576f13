import { Component, type DoCheck, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  arrowBack,
  chevronForward,
  clipboardOutline,
  fileTrayOutline,
  flame,
  leaf,
  pencil,
  refresh,
  snow,
  stopwatchOutline,
} from 'ionicons/icons';
import { filter, merge, type Subscription } from 'rxjs';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import { POSITION_LIMIT } from '../../../platform/position/position';
import { APP_LIFECYCLE, NETWORK_STATUS } from '../../../platform/tokens';
import { AuthProvider } from '../../../providers/cloud/auth';
import type { OpenProject } from '../../../providers/cloud/cloud-data-calls';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { JobRow } from '../../../providers/cloud/look-ups';
import { isHeatPumpHeating } from '../../../providers/engine/state/mode-and-device';
import { confirmLosingReadings } from '../../../providers/engine/visit/gather-held';
import { projectKind, type ProjectType } from '../../../providers/global-vars/project-types';
import { STAGING, type TestMode } from '../../../providers/global-vars/records';
import { LOCATION_PROVIDER } from '../../../providers/location/location.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { followTheme } from '../../../providers/project-template/start/follow-theme';
import { changeMode, followProject, goesOnOtherwise } from '../../../providers/project-template/start/change-mode';
import { distanceText } from '../../sites/cloud-picker/row-texts';
import { OpenHub } from '../open-hub';
import { injectStartServices } from '../start-services';
import { JobSearch } from './job-search';
import { kindOf, ProjectStarter } from './project-starter';
import { programChoices, startSections, type StartRow, type StartSection, type StartType } from './start-rows';
import * as workflows from './workflows';

const ZEVAR = `You are creating a new Zevar Smart HVAC Maintenance Project. Click Continue to open the Zevar contractor \
portal and begin setting up your project.<br><br><i>Note: To activate an existing project, go to the Results tab.</i>\
<br><br>If you are not a Zevar contractor and would like to learn more, click Learn More.`;

/** ms for which the page waits to hear what the user may start. */
const PATIENCE = 6000;

/** ms after which the lists of jobs and open projects are asked for again: the app may stay open for days. */
const RENEW_AFTER = 60 * 60_000;

/** ms within which nobody can have seen that the rows have changed. */
const UNSEEN = 500;

/** Where projects start. It also brings the active project's hub back. */
@Component({
  selector: 'page-test-modes',
  imports: [IonButton, IonContent, IonHeader, Icon, IonIcon, Note, PageHeader, SectionHead],
  templateUrl: './test-modes.page.html',
  styleUrl: './test-modes.page.css',
})
export class TestModesPage implements OnInit, DoCheck, OnDestroy, PageHooks {
  private readonly services = injectStartServices();
  protected readonly vars = this.services.vars;
  private readonly navigation = inject(Navigation);
  private readonly auth = inject(AuthProvider);
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly settings = inject(APP_SETTINGS);
  private readonly hub = inject(OpenHub);
  private readonly location = inject(LOCATION_PROVIDER);

  modal = false;
  voz = false;
  fromProjectInfoSection = false;

  protected readonly jobs = new JobSearch(this.cloud, this.vars, this.services.dialogs, () =>
    this.location.getCurrentLocation(POSITION_LIMIT),
  );
  private readonly starter = new ProjectStarter({ ...this.services, cloud: this.cloud }, this.navigation, (type) =>
    this.openHub(type),
  );
  protected readonly workflows = workflows.WORKFLOWS;
  private returns?: Subscription;
  /** The rows wait until the user's rights are known: one that came later would move the others away under a finger. */
  protected isWaiting = true;
  private isShown = false;
  private hasSearched = false;
  /** When the lists were last asked for with success, ms. */
  private listed = Date.now();
  private isRenewing = false;
  /** The rows have just changed: a tap would be meant for what stood there before, and begin another customer's job. */
  protected haveRowsChanged = false;
  private changeTimer?: ReturnType<typeof setTimeout>;
  private lists: readonly unknown[] = [];
  /** How many projects are just being started. Their rows must not change meanwhile. */
  private starts = 0;
  /** The phone is unlocked, or finds its network again. */
  private readonly occasions = merge(
    inject(APP_LIFECYCLE).resumed,
    inject(NETWORK_STATUS).changes.pipe(filter((change) => change === 'back')),
  ).subscribe(() => void this.renewLists());

  constructor() {
    addOwnIcons();
    addIcons({
      arrowBack,
      chevronForward,
      clipboardOutline,
      fileTrayOutline,
      flame,
      leaf,
      pencil,
      refresh,
      snow,
      stopwatchOutline,
    });
  }

  ngOnInit(): void {
    const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
    void Promise.race([this.auth.known, patience]).finally(() => (this.isWaiting = false));
    if (this.modal || this.fromProjectInfoSection) return;
    this.returns = this.vars.returnToTestListObservable.subscribe(() => void this.returnToHub());
    if (!this.vars.dontLoadSpecialTest) void this.returnToHub();
    void this.refreshOpenProjects();
  }

  ngOnDestroy(): void {
    this.returns?.unsubscribe();
    this.occasions.unsubscribe();
  }

  pageShown(): void {
    this.isShown = true;
    void this.renewLists();
  }

  pageHidden(): void {
    this.isShown = false;
  }

  /** Looks for jobs as soon as the user's profile is there, which may come after the page. */
  ngDoCheck(): void {
    this.followLists();
    if (!this.isShown || this.hasSearched || !this.isLinked) return;
    this.hasSearched = true;
    void this.checkForProjects();
  }

  private followLists(): void {
    // On a weak network, the user's rights come later than the page, and bring more programs.
    const rights = Object.values(this.vars.permissions).join();
    const lists = [this.jobs.projects_third_party, this.cloud.projects_open, rights];
    if (lists.every((list, i) => list === this.lists[i])) return;
    this.haveRowsChanged = this.lists.length > 0;
    this.lists = lists;
    // The other list may have changed a moment ago.
    clearTimeout(this.changeTimer);
    this.changeTimer = setTimeout(() => (this.haveRowsChanged = false), UNSEEN);
  }

  // What the screen shows

  protected get title(): string {
    if (this.fromProjectInfoSection) return 'Choose Workflow';
    return this.showChooseProject ? 'Choose Project Type' : 'Start a Project';
  }

  /** Whether the account is linked to the job-management service. */
  protected get isLinked(): boolean {
    return Boolean(this.vars.profile.f_third_party_linked);
  }

  protected get jobsTitle(): string {
    return this.vars.profile.service_titan_id ? 'Service Titan Projects' : 'My Projects';
  }

  get showChooseProject(): boolean {
    return !!this.jobs.selectedProject;
  }

  protected get sections(): StartSection[] {
    return startSections(this.vars.permissions, this.vars.hasBrandvikAccess());
  }

  getDistance(index: number): string {
    const distance = this.jobs.projects_third_party[index]?.d_km_dist;
    return distance ? distanceText(distance, this.vars.units) : '--';
  }

  /** Projects that a program's office has opened, and nobody has started yet. */
  protected get openProjects(): { open: OpenProject; title: string; line: string }[] {
    return this.cloud.projects_open.map((open) => {
      const { project_number, address, city } = open.json_object ?? {};
      return {
        open,
        title: [address, city].filter(Boolean).join(', ') || open.project_id,
        line: `Project ${project_number ?? open.project_id}`,
      };
    });
  }

  // Jobs

  askForProjectType(job: JobRow): void {
    this.jobs.selectedProject = job;
  }

  goBack(): void {
    this.jobs.selectedProject = undefined;
  }

  checkForProjects(): Promise<void> {
    return this.noteAnswer(this.jobs.checkForProjects());
  }

  refreshOpenProjects(): Promise<void> {
    return this.noteAnswer(this.cloud.getProjects());
  }

  /** Without an answer, the next occasion asks again. */
  private async noteAnswer(answer: Promise<boolean>): Promise<void> {
    if (!(await answer)) this.listed = 0;
  }

  /** Asks for both lists again if they are old. Without an answer they stay, and the next occasion tries again. */
  private async renewLists(): Promise<void> {
    const isOld = Math.abs(Date.now() - this.listed) >= RENEW_AFTER;
    if (!isOld || !this.isShown || this.isRenewing || this.starts) return;
    this.isRenewing = true;
    const answers = await Promise.all([this.cloud.getProjects(), !this.isLinked || this.jobs.renew()]);
    this.isRenewing = false;
    if (answers.every(Boolean)) this.listed = Date.now();
  }

  private async starting(work: Promise<void>): Promise<void> {
    this.starts++;
    await work.finally(() => this.starts--);
    // The technician may have thought better of it.
    void this.renewLists();
  }

  async startSTProject(type: StartType, job: JobRow): Promise<void> {
    const kind = kindOf(type, this.services.engine.multi_circuit_mode);
    const found = await this.jobs.makeProject(job, kind);
    if (found?.begun) await this.goOnWith(found.begun, type);
    else if (found) await this.starter.openSiteListModal(type, undefined, found);
  }

  private async goOnWith(key: string, type: StartType): Promise<void> {
    const { dialogs, engine, store } = this.services;
    const { vars } = this;
    const keep = (name: string, value: unknown) => store.set(name, value);
    // A project of a heat pump is tested cooling and heating, and has a row for each.
    const heats = type === 'efficiency-hp';
    const isOtherRow = (): boolean =>
      vars.projects[key].specialProjectType === 'efficiency' && heats !== isHeatPumpHeating(vars.mode);
    const dropsReadings = goesOnOtherwise(engine, vars, key) || isOtherRow();
    if (dropsReadings && !(await confirmLosingReadings(engine, dialogs))) return;
    engine.activateProject(key);
    followProject(engine, vars, keep);
    if (isOtherRow()) changeMode(engine, vars, heats ? 'Heat Pump' : 'efficiency', keep);
    void vars.storeProjectStructure();
    await this.returnToHub();
  }

  // Starts

  async pick({ start }: StartRow): Promise<void> {
    if (start === 'zevar') return this.alertDozidadUzede();
    if (typeof start === 'string') return this.alertNewProject(start);
    const texts = start.choices.map(([text]) => text);
    const choice = await this.services.dialogs.choose(start.title, [...texts, 'Cancel']);
    const type = start.choices.find(([text]) => text === choice)?.[1];
    if (type) await this.alertNewProject(type);
  }

  /** A chosen job needs no further question. */
  async alertNewProject(type: StartType): Promise<void> {
    const job = this.jobs.selectedProject;
    await this.starting(job ? this.startSTProject(type, job) : this.starter.alertNewProject(type));
  }

  startOpenProject(open: OpenProject): Promise<void> {
    const programs = programChoices(this.vars.permissions);
    const named = programs.find(([, type]) => type === open.s_project_type)?.[1];
    return this.starting(this.starter.alertNewProject(named ?? (() => this.chooseProgram(programs)), open));
  }

  private async chooseProgram(programs: ReturnType<typeof programChoices>): Promise<StartType | undefined> {
    const choice = await this.services.dialogs.choose('Project Type', [...programs.map(([text]) => text), 'Cancel']);
    return programs.find(([text]) => text === choice)?.[1];
  }

  /** The vendor's portal hands the project over by a link. */
  async alertDozidadUzede(): Promise<void> {
    const buttons = ['Cancel', 'Learn More', 'Continue'] as const;
    const answer = await this.services.dialogs.ask('Create New Project', ZEVAR, buttons, { in: 'markup' });
    if (answer === 'Learn More') await this.viewWebsite(this.settings.educationPages.zevarSupport);
    if (answer === 'Continue') await this.viewWebsite(this.settings.educationPages.zevarPortal);
  }

  viewWebsite(address: string): Promise<void> {
    return this.vars.viewWebsite(address);
  }

  /** Opens the active project's hub, after that project was made active elsewhere. */
  private async returnToHub(): Promise<void> {
    const { vars, services } = this;
    followTheme(services);
    const key = vars.activeProject;
    const type = vars.projectOf()?.specialProjectType;
    // Nothing to open: only clears the marks of an earlier project.
    if (key === STAGING || !projectKind(type)) return services.template.initData();
    const loaded = await services.template.setTemplate(type!).catch(() => false);
    if (loaded && key === vars.activeProject) await this.openHub(type as ProjectType);
  }

  private async openHub(type: ProjectType): Promise<void> {
    await this.hub.close?.();
    if (!this.modal) return this.navigation.push('SpecialTests', { type });
    await this.navigation.closeModal();
    await this.navigation.selectTab('project');
    this.vars.returnToTestListFunction();
  }

  // Workflows

  private get place(): workflows.WorkflowPlace {
    const { vars, navigation, modal, voz, fromProjectInfoSection } = this;
    return { vars, navigation, modal, voz, fromProjectInfoSection, engine: this.services.engine };
  }

  openWorkflow(mode: TestMode, modeList: TestMode[]): Promise<void> {
    return workflows.openWorkflow(this.place, mode, modeList);
  }
}
