/*
 * Shows one stored test of a project and lets the user rename it, write notes, read fault
 * explanations, delete it or go back to the measuring screen. The test is looked up once, by
 * project key and test type, and kept as two linked objects: the stored record and its testInfo,
 * from which the readings, verdicts and explanations are worked out. Both belong to the project
 * held in GlobalVars, so an edit changes that project at once and is then written out by
 * storeProjectStructure. Moving between the views only changes position; no navigation takes
 * place.
 */
import { Component, inject, type OnInit, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { detailsFlag } from '../../../components/faults/fault-marks';
import { explainFault } from '../../../components/faults/fault-texts';
import { InfoCard } from '../../../components/frame/info-card';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { displaySettings } from '../../../providers/engine/display/display-settings';
import { prettifyData } from '../../../providers/engine/units/prettify-data';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { ProjectRecord, StoredTest } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import type { SavedTest } from '../../../providers/reports/report-records';
import { isHeating, isRefrigeration } from '../../../providers/reports/system-test/section';
import { forgetTests } from '../../../components/saved-test/forget-tests';
import { resultGroups, type ResultGroup, type ResultRow } from '../../../components/saved-test/result-groups';
import { TestHead } from '../../../components/saved-test/test-head';
import { TestView, type FaultLink, type TestPosition } from '../../../components/saved-test/test-view';
import {
  lockLevelWithout,
  removeTest,
  showsTests,
  testOf,
  verdictsOf,
  type TestType,
} from '../../../components/saved-test/stored-tests';

/** One test of a program's project, by its part in the project. */
@Component({
  selector: 'page-test-measurements',
  imports: [GivesWay, InfoCard, IonButton, IonContent, IonFooter, IonHeader, PageHeader, TestHead, TestView],
  templateUrl: './test-measurements.page.html',
})
export class TestMeasurementsPage implements OnInit, PageHooks {
  /**
   * Has to stay above projectSelected, whose initial value reads vars: field initializers run from
   * top to bottom.
   */
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  readonly template = inject(PROJECT_TEMPLATE);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  /**
   * A required query throws when read before the view exists, so switchModalView must not be
   * called as early as ngOnInit.
   */
  private readonly content = viewChild.required(IonContent);

  // Navigation parameters
  testType: TestType = 'Test In';
  /** Whether the test may be deleted here. */
  reset: boolean | 0 | 1 = false;
  /** The project's key; the active one, unless given. */
  projectSelected = this.vars.activeProject ?? '';

  position: TestPosition = 'list';
  fromDiagnostics = false;
  readonly activeInfo = { description: '' };
  readonly link: FaultLink = { diagnostics_details: '', flag: 'red' };
  /** The state that the test keeps; none while the test is still to be taken. */
  testInfo?: SavedTest;
  private stored?: StoredTest;

  ngOnInit(): void {
    const test = (this.stored = testOf(this.project, this.testType));
    if (!test) return;
    const { test_id, test_name, timestamp_created, type } = test;
    // Object.assign returns its target, so testInfo is the stored object itself and no copy: notes
    // written to it later land in the project. The four fields are copied in because resultGroups
    // and explainFault are handed testInfo without the record around it.
    this.testInfo = Object.assign((test.testInfo ??= {}), {
      test_id,
      test_name,
      timestamp_created,
      type,
    }) as SavedTest;
  }

  /** Closes the page if the test has been deleted or replaced meanwhile: "Reset" would delete another one. */
  pageShown(): void {
    const { navigation, project, stored, testType } = this;
    // If the test is gone, the left side is undefined and the page closes too. A page that was
    // opened without a test stays open.
    if (stored && testOf(project, testType)?.test_id !== stored.test_id) void navigation.pop();
  }

  protected get project(): ProjectRecord {
    // An unknown key gives a new empty object on each read, so the getters need no check of their
    // own, but nothing written to that object is kept.
    return this.vars.projects[this.projectSelected] ?? {};
  }

  protected get showsTests(): boolean {
    // The bare name is the imported function, not this getter, so the call does not recurse.
    return showsTests(this.project);
  }

  protected get groups(): ResultGroup[] {
    const { engine, vars, testInfo = {} } = this;
    // The settings are worked out from this test's own data, and the callback below passes them on
    // with each value that resultGroups formats.
    const settings = displaySettings(engine, testInfo.data ?? {});
    const groups = resultGroups(
      testInfo,
      vars.units,
      (value, kind) => prettifyData(value, kind, settings),
      'energy_ratings1',
    );
    if (!engine.canRunStability) return groups;
    // Tells whether the system is stable now, not during the saved test.
    const value = engine.diagnostics.system_wide.stability ? 'Unstable' : 'Stable';
    return [{ title: 'Stability', rows: [{ label: 'System Stability:', value }] }, ...groups];
  }

  protected get verdicts(): ResultRow[] | undefined {
    return this.testInfo && verdictsOf(this.project, this.testType, this.testInfo);
  }

  /** An explanation stays open beside the readings that it may be compared with. */
  protected get showsInfo(): boolean {
    return this.position === 'diagnostics_details' || this.position === 'list-environment';
  }

  // Views

  switchModalView(position: TestPosition): void {
    this.position = position;
    // Only the return to the diagnostics list clears the flag. Opened from a fault, it is true in
    // 'diagnostics_details' and stays so until 'diagnostics' is shown again.
    if (position === 'diagnostics') this.fromDiagnostics = false;
    void this.content().scrollToTop();
  }

  showMultiPointDiagnostics(type: string, title: string): void {
    this.switchModalView('diagnostics_details');
    this.fromDiagnostics = true;
    // Filled in place, since link is readonly: the object stays the same while its title and flag
    // change.
    Object.assign(this.link, { diagnostics_details: title, flag: detailsFlag(type) });
    this.activeInfo.description = this.getMultiPointInfo(type);
  }

  getMultiPointInfo(type: string): string {
    const { testInfo = {} } = this;
    // Passes a copy with data always present and two derived flags added, so that testInfo, which
    // gets stored, does not pick them up.
    return explainFault(type, {
      ...testInfo,
      data: testInfo.data ?? {},
      heats: isHeating(testInfo),
      refrigerates: isRefrigeration(testInfo),
    });
  }

  // What the page changes

  rename(name: string): void {
    const { stored, testInfo } = this;
    if (!stored || !testInfo || stored.test_name === name) return;
    // The name exists twice since ngOnInit copied it, so both have to change together; otherwise
    // the page and the project would disagree. An unchanged name has returned above and causes no
    // write.
    stored.test_name = testInfo.test_name = name;
    void this.vars.storeProjectStructure();
  }

  async modalNotes(): Promise<void> {
    const { navigation, testInfo, vars } = this;
    if (!testInfo) return;
    const { notes } = testInfo;
    // Handed to the notes page, which calls it with the text. It holds on to this testInfo, so the
    // text reaches the right test whatever the page shows by then.
    const keep = (text: string) => {
      testInfo.notes = text;
      void vars.storeProjectStructure();
    };
    await navigation.modal('NotesPage', { keep, ...(notes && { notes }) });
  }

  async resetTest(): Promise<void> {
    const { dialogs, engine, navigation, project, projectSelected, stored, testType } = this;
    const answer = await dialogs.ask('Reset Test', 'Are you sure you want to delete this test?', ['No', 'Yes']);
    // "No" and any other way out of the dialog end here, before anything has changed.
    if (answer !== 'Yes') return;
    removeTest(project, testType);
    // Worked out after the removal, so the function is given the project without the test.
    project.lockLevel = lockLevelWithout(project, testType);
    if (testType === 'Duct Test') engine.resetDuctTest();
    forgetTests(this, projectSelected, stored ? [stored] : []);
    await navigation.leave();
  }

  /** To the measuring screen, where the test is taken. */
  async goToMain(): Promise<void> {
    const { navigation, project, testType } = this;
    // Only these two types move the lock level; for others the project keeps the one it has.
    if (testType === 'Test In') project.lockLevel = 3.5;
    if (testType === 'Test Out') project.lockLevel = 4.5;
    // Each step waits for the one before: this page closes first, then 'home' returns to its
    // start, and only then is that tab selected.
    await navigation.leave();
    await navigation.returnToStart('home');
    await navigation.selectTab('home');
  }
}
