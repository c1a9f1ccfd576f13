/*
 * Runs the retrofit as one page that switches between lists and steps by changing `section`, not
 * by navigating. Each switch goes through `show`, which prepares the new step and scrolls up; the
 * order comes from the step table. Entries go into the project's partner record, which is stored
 * when a step is submitted or left. Some list rows, the baseline charge and the guided charge open
 * other pages, so moving between steps can also leave this one.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, type OnInit, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowBack, arrowForward, home } from 'ionicons/icons';
import { finishEntry } from '../../../components/entries/finish-entry';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { PhotoBlock } from '../../../components/rows/photo-block';
import { StatusRow } from '../../../components/rows/status-row';
import { TickRow } from '../../../components/rows/tick-row';
import { KEYBOARD } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { partnerTest } from '../../../providers/engine/programs/partner-work';
import { isOnlyDesigned } from '../../../providers/engine/targets/judged';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { STOPWATCH } from '../../../providers/location/location.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PHOTO_MANAGER } from '../../../providers/photos/photo-manager.provider';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { showGuidedCharge } from '../../../providers/engine/state/charge-progress';
import { openSavedTest } from '../../../providers/reports/open-saved-test';
import { PDF_SERVICE } from '../../../providers/reports/pdf-service.provider';
import { EvacuationCard } from '../evacuate/evacuation-card';
import { PressureTestCard } from '../evacuate/pressure-test-card';
import { PressureTestRun } from '../evacuate/pressure-test-run';
import { airflowClass, type AirflowClass } from './airflow-class';
import { AirflowSection } from './airflow-section';
import { CHARGE_RETURN } from './charge-return';
import { ControlsSection } from './controls-section';
import { Recovery } from './recovery';
import { RecoverySection } from './recovery-section';
import { isMenu, MENUS, stepFrom, STEPS, type Menu, type Section } from './steps';

const NO_TIME = '00:00:00';

/** The partner firm's retrofit of a system, step by step. */
@Component({
  selector: 'page-sarnell',
  imports: [
    GivesWay,
    NgTemplateOutlet,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    AirflowSection,
    ControlsSection,
    EvacuationCard,
    PageHeader,
    PhotoBlock,
    PressureTestCard,
    RecoverySection,
    StatusRow,
    TickRow,
  ],
  templateUrl: './sarnell.page.html',
})
export class SarnellPage implements OnInit, PageHooks {
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);
  private readonly pdf = inject(PDF_SERVICE);
  protected readonly photos = inject(PHOTO_MANAGER);
  protected readonly keyboardShown = toSignal(inject(KEYBOARD).shown, { initialValue: false });

  /**
   * Can be read only once the view exists. That is why ngOnInit calls `init` directly and not
   * `show`, which scrolls.
   */
  private readonly content = viewChild.required(IonContent);

  /** The step or the list that shows. */
  section: Menu | Section = 'baseline';
  airflow: AirflowClass = 0;
  /**
   * Emptied whenever the controls step is prepared, so no explanation is still marked as open from
   * an earlier visit.
   */
  infoToggles: Record<string, boolean> = {};
  collapsed = false;

  protected readonly steps = STEPS;
  /**
   * Read once, when the page is created. The page keeps working on this project even if another
   * one becomes active.
   */
  protected readonly projectKey = this.vars.activeProject ?? '';
  /**
   * Takes the record as a function, so that it is looked up at each use. The fields above must be
   * initialised first, because the engine, the globals and the key are passed here.
   */
  protected readonly recovery = new Recovery(this.engine, this.vars, () => this.record, this.projectKey);
  protected readonly leakTest = new PressureTestRun(
    { engine: this.engine, timer: inject(STOPWATCH), dialogs: inject(Dialogs), vars: this.vars },
    () => this.record,
    'pressure_evaporator',
  );

  constructor() {
    // The result is not kept: asking for it makes Angular create it if it does not exist yet.
    inject(CHARGE_RETURN);
    addIcons({ arrowBack, arrowForward, home });
  }

  ngOnInit(): void {
    this.init();
  }

  protected get project(): ProjectRecord {
    return this.vars.projectOf(this.projectKey) ?? {};
  }

  protected get record(): PartnerRecord {
    // Even reading creates the record when the project has none, and hangs it on the project, so
    // that later reads get the same object.
    return (this.project.sarnell ??= {});
  }

  /** Prepares the step that shows now. */
  private init(): void {
    const { engine } = this;
    if (this.section === 'baseline_airflow') {
      const { airflow, airflow_ideal_low, airflow_ideal_high } = engine.targets;
      // An airflow that is merely designed is withheld, so that it is not judged like an estimated
      // one.
      const estimated = isOnlyDesigned('airflow_estimated', engine.data) ? undefined : engine.data.airflow_estimated;
      this.airflow = airflowClass(estimated, airflow, airflow_ideal_low, airflow_ideal_high);
    } else if (this.section === 'controls') this.infoToggles = {};
    // A project that is in sync with the cloud is changed only when the step is submitted.
    else if (!this.vars.isSynced(this.projectKey)) this.begin();
  }

  /** Called after a temperature or a humidity has been typed. */
  protected judgeAirflow(): void {
    // Comes first, because `init` judges the airflow by the engine's targets and data, which the
    // typed value may change.
    recalculate(this.engine);
    this.init();
  }

  /** Gives the record what its step begins with. */
  private begin(): void {
    const { record } = this;
    if (this.section === 'recover') this.recovery.setStartingCharge();
    if (this.section !== 'evacuate') return;
    // Fills in only a missing time; one that is there already stays when the step is opened again.
    record.evacuation_time ||= NO_TIME;
    record.decay_time ||= NO_TIME;
  }

  private show(section: Menu | Section): void {
    // Must precede `init`, which chooses what to prepare by this field.
    this.section = section;
    this.init();
    void this.content().scrollToTop();
  }

  // Lists

  protected rows() {
    return isMenu(this.section) ? MENUS[this.section] : undefined;
  }

  protected isDone(key: string): boolean {
    // The mark for the duct test lies on the project itself, not among the entries of the list.
    if (key === 'duct_leakage') return this.project.duct_test_return_leakage_completed === true;
    // Works while a list shows, since its name is the first half of the path: in 'tests' the leak
    // check is found as 'tests.leak_check'.
    return this.template.entry(`${this.section}.${key}`)?.complete === true;
  }

  async changeSection(key: (typeof MENUS)[Menu][number]['key']): Promise<void> {
    const { navigation, projectKey: project } = this;
    if (key === 'profile') await navigation.push('EquipmentSystemProfileModal', { project });
    else if (key === 'baseline_charge') await this.openBaselineCharge();
    else if (key === 'duct_leakage') await navigation.push('VozModalSubpageDuctLeakagePage', { preTest: false });
    else this.show(key);
  }

  private async openBaselineCharge(): Promise<void> {
    await this.navigation.push('TuneUpPage', { type: 'test in', sarnellSection: 'baseline_charge' });
  }

  // From step to step

  async continue(): Promise<void> {
    // Keeps the step that is being left, because `show` changes the field before the last line
    // compares it.
    const { section } = this;
    if (isMenu(section)) return;
    // Must come before `show`, since the mark is named after the step that is still showing.
    this.markSubmitted();
    const next = stepFrom(section, 'next', !!this.record.require_retrofit);
    if (next) this.show(next);
    // The page has already moved on to the label by now, as the charge comes between the two
    // steps.
    if (section === 'evacuate') await this.charge();
  }

  async previous(): Promise<void> {
    const { section } = this;
    if (isMenu(section)) return;
    finishEntry();
    this.store();
    // Before the first step there is nothing, so 'baseline_airflow' shows itself again and the
    // baseline charge is opened next. From the label the page goes back to 'evacuate', and the
    // guided charge that lies between them opens.
    this.show(stepFrom(section, 'last', !!this.record.require_retrofit) ?? section);
    if (section === 'baseline_airflow') await this.openBaselineCharge();
    if (section === 'label') await this.charge();
  }

  /** For the check mark and "Home". */
  async submit(): Promise<void> {
    this.markSubmitted();
    await this.onDismiss();
  }

  async onDismiss(): Promise<void> {
    // Not a mere question: `canLeave` also stores the project and may switch to a list. Within a
    // list's step this call therefore ends at the list, and a second one leaves the page.
    if (this.canLeave()) await this.navigation.leave();
  }

  /** From a step that belongs to a list, the way back leads to the list. */
  canLeave(): boolean {
    this.store();
    // For example 'leak_check' leads back to 'tests' and returns false, while 'recover' and the
    // lists themselves have no parent and return true.
    const { parent } = STEPS[this.section];
    if (parent) this.show(parent);
    return !parent;
  }

  private markSubmitted(): void {
    finishEntry();
    this.leakTest.leaveEntry();
    // For a synced project `init` left out these first values, so they are made up for here,
    // before the step counts as submitted.
    if (this.vars.isSynced(this.projectKey)) this.begin();
    // The field is named after the step: 'recover' sets `recover_submitted`. It has to be set
    // before the store below, or it would be missing from what is saved.
    Object.assign(this.record, { [`${this.section}_submitted`]: true });
    this.template.validateProject();
    this.store();
  }

  private store(): void {
    // Not awaited, so the callers go on while the storing may still be running.
    void this.vars.storeProjectStructure();
  }

  protected photoOf(tag: 'dryer' | 'evacuation' | 'label'): string | undefined {
    return this.record[`${tag}_photo`];
  }

  // Other places

  /** The guided charge, on the measuring screen. */
  async charge(): Promise<void> {
    // The guided charge is chosen in the engine first, and only then does the app turn to the home
    // tab.
    showGuidedCharge(this.engine);
    await this.viewHomeTab();
  }

  async viewHomeTab(): Promise<void> {
    await this.navigation.returnToStart('home');
    await this.navigation.selectTab('home');
  }

  protected hasTest(which: 'baseline' | 'tuned'): boolean {
    return !!partnerTest(this.project, which);
  }

  async displayTestData(which: 'baseline' | 'tuned'): Promise<void> {
    const test = partnerTest(this.project, which);
    // Without such a test nothing opens. The tuned one is missing until a second test besides the
    // duct screenings exists.
    if (!test) return;
    const { engine, navigation, vars } = this;
    await openSavedTest({ engine, navigation, vars }, this.projectKey, test);
  }

  async saveAndOpenPdf(): Promise<void> {
    await this.pdf.saveAndOpenPdf(this.record.evacuation_pdf ?? '', 'evac.pdf');
  }
}
