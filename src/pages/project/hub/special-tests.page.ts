/*
 * Shows the active project and controls every way of ending it. On opening, the page derives its
 * texts from the type, sets the airflow target and registers its closing function with the hub
 * service; what it displays is read anew from the project record and the template. Leaving is
 * guarded by two flags, one that permits closing without a question and one that tells that the
 * page is destroyed. An end first closes the pages, then marks and uploads the project if asked
 * to, and only then returns to the quick tests.
 */
import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { addIcons } from 'ionicons';
import { checkmark, cloudUploadOutline } from 'ionicons/icons';
import type { Subscription } from 'rxjs';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { Icon } from '../../../components/icons/icon';
import { NameRow } from '../../../components/rows/name-row';
import { StatusRow } from '../../../components/rows/status-row';
import { testsOfSameUnit } from '../../../components/saved-test/stored-tests';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { completeProject } from '../../../providers/cloud/completed-projects';
import type { SyncAlert } from '../../../providers/cloud/records/record-sync';
import { DEVICE_KIND } from '../../../platform/tokens';
import { unsavedReadings } from '../../../providers/engine/visit/gather-held';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import {
  hasOffice,
  isBrandvikType,
  isPartnerType,
  isTitle24Type,
  isVendorType,
  isZuzType,
  projectKind,
  type ProjectType,
  utilityProgram,
} from '../../../providers/global-vars/project-types';
import { ProjectRecords } from '../../../providers/global-vars/project-records';
import type { ProjectRecord, StoredTest } from '../../../providers/global-vars/records';
import { SITE_PICTURES } from '../../../providers/map-state/map-state.provider';
import { LOCATION_PROVIDER } from '../../../providers/location/location.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { openSavedTest } from '../../../providers/reports/open-saved-test';
import { createDuplicateProject } from '../../../providers/project-template/start/duplicate-project';
import { followTheme } from '../../../providers/project-template/start/follow-theme';
import { showGuidedCharge } from '../../../providers/engine/state/charge-progress';
import { claimForCompany } from '../../../providers/project-template/start/new-project';
import { airflowTargets } from '../../../providers/engine/targets/code-airflow';
import { OpenHub } from '../open-hub';
import { CHARGE_RETURN } from '../partner/charge-return';
import { injectStartServices } from '../start-services';
import { loadCloudPhotos } from './cloud-photos';
import { INCOMPLETE, ProjectCompletion } from './completion';
import { leaveProject, returnUnlessReplaced } from './leave-project';
import { sectionsOf, type PartnerStep, type Section } from './sections';
import { turnToUnitTest } from './unit-test';

/** The other pages know three of the app's own tests by these names. */
const TEST_TYPES: Record<string, string> = {
  efficiency: 'System Test',
  'nist-efficiency': 'Non-Invasive System Test',
  'nist-efficiency-hp': 'Non-Invasive Heat Pump System Test',
};

/**
 * Shown for projects that cannot be completed from the exit question; the other text belongs to
 * the third button, "Exit & Sync".
 */
const LEAVING = 'This project will be deactivated and can be reactivated from the Results tab.';
const COMPLETING = `This project will be deactivated. Would you like to mark it as complete? Doing so will upload the \
project to the cloud. It stays on your device, on the Results tab.`;

/** The active project: what it consists of, how far it is, and the ways to end it. */
@Component({
  selector: 'page-special-tests',
  imports: [
    GivesWay,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    IonIcon,
    IonItem,
    IonItemOption,
    IonItemOptions,
    IonItemSliding,
    NameRow,
    PageHeader,
    StatusRow,
  ],
  templateUrl: './special-tests.page.html',
  styleUrl: './special-tests.page.css',
})
export class SpecialTests implements OnInit, OnDestroy, PageHooks {
  private readonly services = injectStartServices();
  protected readonly vars = this.services.vars;
  private readonly template = this.services.template;
  private readonly navigation = inject(Navigation);
  private readonly location = inject(LOCATION_PROVIDER);
  private readonly photos = inject(PHOTO_MANAGER);
  private readonly cloud = inject(CloudDataCallsProvider);
  private readonly hub = inject(OpenHub);
  private readonly sitePictures = inject(SITE_PICTURES);

  /**
   * Has to be set before ngOnInit, which derives the test type and the header from it.
   */
  type = '';
  testType = '';
  header = '';
  /** The hub may be left without a further question. */
  private isEnding = false;
  /**
   * Set only in ngOnDestroy. Whatever continues after waiting for an answer or for navigation
   * looks here to learn whether the page still exists.
   */
  private isGone = false;
  private requests?: Subscription;
  /**
   * Stands below the services and the cloud provider because field initialisers run in order and
   * this one reads both.
   */
  private readonly completion = new ProjectCompletion({
    ...this.services,
    cloud: this.cloud,
    device: inject(DEVICE_KIND),
    captureMap: (key) => this.sitePictures.take(key),
    // Ending through a submission takes the same path as "Exit & Sync": the project is completed
    // and uploaded.
    end: () => this.end(true),
  });

  constructor() {
    // The value is not needed; injecting it is enough for Angular to create it.
    inject(CHARGE_RETURN);
    addIcons({ checkmark, cloudUploadOutline });
  }

  ngOnInit(): void {
    const { vars, services, type } = this;
    // "efficiency" becomes "System Test", while a type that is not in the table, such as "RAZ",
    // keeps its own name.
    this.testType = TEST_TYPES[type] ?? type;
    this.header = projectKind(type)?.header ?? type;
    followTheme(services);
    this.setAirflowTarget();
    this.requests = vars.popSpecialTestsObservable.subscribe(() => this.closeOnRequest());
    // Lets other parts of the app close this hub without holding a reference to the page.
    this.hub.close = this.close;

    const equipment = vars.equipmentOf();
    // A unit that already has a company keeps it.
    if (equipment && !equipment.company_id) claimForCompany(services, equipment);
    // Not awaited, so the page does not wait for the pictures.
    if (vars.activeProject) void loadCloudPhotos({ vars, cloud: this.cloud, photos: this.photos }, vars.activeProject);
  }

  /** The energy code asks for an airflow of its own; in every other project the system's target counts. */
  private setAirflowTarget(): void {
    const { engine } = this.services;
    const isTested = this.project.title24?.project_information?.airflow === true;
    const isSet = Object.keys(engine.user_supplied_targets).length > 0;
    // Title 24 sets its targets and recalculates at every opening. Elsewhere there is work only if
    // targets are left, which are then emptied; with none set, the recalculation is saved.
    if (!this.isTitle24 && !isSet) return;
    engine.user_supplied_targets = this.isTitle24 ? airflowTargets(isTested) : {};
    recalculate(engine);
  }

  ngOnDestroy(): void {
    this.isGone = true;
    this.requests?.unsubscribe();
    // Another hub may have registered itself in the meantime, and its function must stay. The
    // comparison works because close is a field with one identity for the life of the page.
    if (this.hub.close === this.close) this.hub.close = undefined;
  }

  pageShown(): void {
    // A test may have been saved on the measuring screen.
    this.template.validateProject();
    this.location.logLocation();
  }

  pageHidden(): void {
    this.location.stopLoggingLocation();
  }

  // What the screen shows

  protected get project(): ProjectRecord {
    // Without an active project this is a new empty object each time, so anything written to it is
    // lost.
    return this.vars.projectOf() ?? {};
  }

  protected get sections(): Section[] {
    // Computed at each access, so a validation or a changed flag shows without any further notice.
    return sectionsOf(this.project, this.template.data);
  }

  protected get isSarnell(): boolean {
    return isPartnerType(this.type);
  }

  protected get isTitle24(): boolean {
    return isTitle24Type(this.type);
  }

  protected get isVendors(): boolean {
    return isVendorType(this.type);
  }

  protected get isComplete(): boolean {
    // Anything but a literal true, including a missing value, counts as incomplete.
    return this.template.data.complete === true;
  }

  protected get isProgram(): boolean {
    return isZuzType(this.type);
  }

  protected get isContractors(): boolean {
    return isBrandvikType(this.type);
  }

  /** Whether the project can be duplicated, for further systems at the same site. */
  protected get canDuplicate(): boolean {
    return !!utilityProgram(this.type)?.next;
  }

  protected get submitText(): string {
    // Comes before the program's own text, so a submitted project reads the same in every program.
    if (this.project.submitted) return 'Already Submitted';
    return utilityProgram(this.type)?.submitText ?? 'Complete';
  }

  protected rename(name: string): void {
    new ProjectRecords(this.vars, this.vars.activeProject ?? '').write('project.name', name);
  }

  protected storeName(): void {
    void this.vars.storeProjectStructure();
  }

  // Sections

  async open({ goal }: Section): Promise<void> {
    // The three returns leave only the page goal, which is why its fields can be read in the last
    // line. Heating measurements, for example, arrive as navigateTo('TuneUpPage', undefined,
    // true), where preTest falls back to false.
    if (goal.to === 'site') return this.goToSite();
    if (goal.to === 'equipment') return this.goToEquipment();
    if (goal.to === 'step') return this.routeSarnell(goal.step);
    return this.navigateTo(goal.page, goal.preTest, goal.heating);
  }

  async navigateTo(page: Extract<Section['goal'], { to: 'page' }>['page'], preTest = false, heating?: boolean) {
    const { navigation, testType, vars } = this;
    // "measurement" is not a page of its own but the measuring page with other parameters. It
    // bypasses openMeasurements, so no unit test is set up.
    if (page === 'measurement') return navigation.push('TuneUpPage', { type: 'measurement', actionSet: 'measurement' });
    // A goal without a heating value, as the app's own tests have, counts as cooling.
    if (page === 'TuneUpPage') return this.openMeasurements(heating === true);
    if (page === 'TasksPage')
      return navigation.push(
        page,
        this.isSarnell
          ? { actionSet: preTest ? 'sarnell-precheck' : 'sarnell-tasks', preTest }
          : { type: 'measurement', preTest },
      );
    if (page === 'QuickTestsPage' || page === 'PhotoDocumentationPage')
      return navigation.push(page, { project: vars.activeProject, testType });
    return navigation.push(page);
  }

  private async openMeasurements(heating: boolean): Promise<void> {
    const actionSet = 'measurement';
    const brandvikMeasurementType = heating ? 'heating' : 'cooling';
    // Runs before the page is pushed, so that the engine is prepared when it opens. If the result
    // is false, spreading it adds nothing and the page gets no measurement type.
    const isUnits = turnToUnitTest(this.services.engine, this.vars, brandvikMeasurementType);
    await this.navigation.push('TuneUpPage', { actionSet, ...(isUnits && { brandvikMeasurementType }) });
  }

  async goToSite(): Promise<void> {
    const { project, vars } = this;
    // With a key the customer's page opens. A missing or empty one is set to an empty text, and
    // the user chooses a site instead; the equipment works in the same way.
    if (project.siteKey) return this.navigation.push('CustomerPage', { project: vars.activeProject });
    project.siteKey = '';
    await this.navigation.push('SiteSelectPage', { project: vars.activeProject, lastPage: 'project' });
  }

  /** Of the site, the partner firm asks only for the customer. */
  async goToCustomer(): Promise<void> {
    await this.navigation.push('SiteCustomerModal', { project: this.vars.activeProject });
  }

  async goToEquipment(): Promise<void> {
    const { project, vars } = this;
    if (project.equipmentKey) return this.navigation.push('EquipmentPage', { project: vars.activeProject });
    project.equipmentKey = '';
    await this.navigation.push('EquipmentSelectPage', { project: vars.activeProject, lastPage: 'project' });
  }

  async routeSarnell(section: PartnerStep): Promise<void> {
    // Charging happens on the home tab and not on a partner page, so the guided charge is switched
    // on before the tab is selected.
    if (section !== 'charge') return this.navigation.push('SarnellPage', { section });
    showGuidedCharge(this.services.engine);
    await this.navigation.selectTab('home');
  }

  async viewReports(): Promise<void> {
    await this.navigation.push('ProjectPage', { project: this.vars.activeProject });
  }

  /** Opens the test after the work or, without one, the test before it. */
  async reviewSnapshots(): Promise<void> {
    // Takes the first two tests of the unit as before and after. With one test, "after" is
    // undefined and the first is opened; with none, nothing happens.
    const [before, after] = testsOfSameUnit(this.project);
    await this.testSelect(after, before);
  }

  async testSelect(test?: StoredTest, otherwise?: StoredTest): Promise<void> {
    const { vars, navigation, services } = this;
    const shown = test ?? otherwise;
    if (!shown || !vars.activeProject) return;
    await openSavedTest({ engine: services.engine, navigation, vars }, vars.activeProject, shown);
  }

  // Ending

  /**
   * Judges the project anew before it is submitted: an answer may have been taken out again in a form that was left
   * without "Submit".
   */
  private async submitWhole(submit: () => Promise<void>): Promise<void> {
    // Must come first, because isComplete reads the result that this leaves in the template. A
    // project that was already submitted passes even if it is incomplete now, so it can be
    // submitted again.
    this.template.validateProject();
    if (this.isComplete || this.project.submitted) return submit();
    return this.services.dialogs.tell(...INCOMPLETE);
  }

  confirmSubmit(): Promise<void> {
    return this.submitWhole(() => this.completion.confirmSubmit());
  }

  complete(): Promise<void> {
    // Goes straight to the completion, without the check for missing answers that the submitting
    // methods share.
    return this.completion.complete();
  }

  submitBrandvik(): Promise<void> {
    return this.submitWhole(() => this.completion.submitBrandvik());
  }

  submitSarnell(): Promise<void> {
    return this.submitWhole(() => this.completion.submitSarnell());
  }

  /**
   * The defaults fit a call from the screen. end() passes the key itself, since by the time the
   * upload runs another project is active, and asks for "failures" only.
   */
  saveToCloud(key = this.vars.activeProject ?? '', alert: SyncAlert = true): Promise<void> {
    return this.completion.saveToCloud(key, alert);
  }

  /** Afterwards the hub shows the new project. */
  async duplicate(): Promise<void> {
    const text = 'Would you like to create a new project by duplicating data from this project?';
    const buttons = ['Cancel', 'Same Customer', 'Neighbor'] as const;
    // The labels are literal types, so the comparisons below are checked against the buttons
    // really offered.
    const answer = await this.services.dialogs.ask('Duplicate Project?', text, buttons);
    // A link may have opened another project while the question stood.
    if (!answer || answer === 'Cancel' || this.isGone) return;
    await createDuplicateProject(this.services, this.type as ProjectType, answer === 'Neighbor');
  }

  // Leaving

  /** The way back asks first, since it ends the project. */
  canLeave(): boolean {
    // The first attempt only starts the question and returns false, so the page stays. After a
    // confirmed exit, close() sets the flag before it navigates, and the same check then lets the
    // page go.
    if (!this.isEnding) void this.exit();
    return this.isEnding;
  }

  async exit(): Promise<void> {
    const type = this.project.specialProjectType;
    // For these types there is no "Exit & Sync", and the text does not mention completing.
    const endsElsewhere = isBrandvikType(type) || hasOffice(type);
    const buttons = endsElsewhere ? (['Cancel', 'Exit'] as const) : (['Cancel', 'Exit', 'Exit & Sync'] as const);
    const leaving = endsElsewhere ? LEAVING : COMPLETING;
    const unsaved = unsavedReadings(this.services.engine);
    // A warning about unsaved readings goes above the question, with an empty line between them.
    const text = unsaved ? `${unsaved}<br><br>${leaving}` : leaving;
    const answer = await this.services.dialogs.ask('Exit Project?', text, buttons);
    // Cancelling or dismissing the question matches neither label, and the project stays open.
    if (answer === 'Exit' || answer === 'Exit & Sync') await this.end(answer === 'Exit & Sync');
  }

  /** The quick tests become active only when the hub is gone, which still shows the project. */
  async end(isCompleted: boolean): Promise<void> {
    const { vars } = this;
    // A link has opened another project while the question stood.
    if (this.isGone) return;
    // Remembered now, because leaveProject makes the quick tests active while the upload still
    // needs this project.
    const key = vars.activeProject;
    this.photos.photo_listener?.unsubscribe();
    vars.projectTabEnabled = true;
    // Holds only while the pages are closing and is taken back directly afterwards.
    vars.dontLoadSpecialTest = true;
    await this.close();
    vars.dontLoadSpecialTest = false;
    // If a page refused to close, the hub is still there. The flag then returns to false, so that
    // the next way back asks again, and the project stays active.
    this.isEnding = this.isGone;
    if (!this.isGone) return;
    // The record may have been removed while the pages closed; then there is nothing to complete.
    if (isCompleted && key && vars.projects[key]) {
      completeProject(vars, key);
      void this.saveToCloud(key, 'failures');
    }
    // Follows the completion, which still works on the project's own record. The upload started
    // above is not awaited.
    leaveProject(this.services);
    await this.navigation.returnToStart('home');
  }

  /**
   * Closes the hub and the pages that lie on it. Some of these first show a list of their own, and close at the second
   * try.
   */
  private readonly close = async (): Promise<void> => {
    // Set before the first pop, or canLeave would stop it with the exit question.
    this.isEnding = true;
    // Each round tries up to two pops and goes on if one of them succeeds. With one page on top
    // that first closes its list, the first pop fails, the second removes the page, and the next
    // round removes the hub, which sets isGone. Two failures in a row end the loop, so a page that
    // refuses cannot keep it running.
    while (!this.isGone && ((await this.navigation.pop()) || (await this.navigation.pop())));
  };

  /** Closes the hub on request of a part of the app that makes another project active, at once or a moment later. */
  private closeOnRequest(): void {
    // Read before the part that asked has changed the active project, so that the later comparison
    // can tell whether it did.
    const key = this.vars.activeProject;
    this.isEnding = true;
    // The outer timer lets the caller finish its current work before the pages close. The inner
    // one gives it a further turn to activate its project: if key was "a" and "b" is active by
    // then, returnUnlessReplaced does nothing; if "a" is still active, the quick tests take over.
    setTimeout(() => {
      void this.close();
      void this.navigation.returnToStart('home');
      setTimeout(() => returnUnlessReplaced(this.services, key));
    });
  }
}
