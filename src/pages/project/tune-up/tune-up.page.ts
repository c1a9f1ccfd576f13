/*
 * Shows the groups of readings that make up one test of the active project, marks which are
 * complete, and saves the test as a snapshot. Each showing first brings the engine to the right
 * mode and test half and recalculates, so the marks and findings rest on current values. The
 * inputs set from outside select the section, and the section in turn selects the project's
 * completion flags and the engine's test half. Saving runs from the gates through the snapshot to
 * validation and storage, and then leaves the page. The project record is shared, so flags written
 * here are seen by whatever else reads it.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import {
  analytics,
  chevronForward,
  flagOutline,
  flame,
  flash,
  home,
  leaf,
  partlySunny,
  snow,
  sunny,
} from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { SubmitFooter } from '../../../components/frame/submit-footer';
import { GivesWay } from '../../../components/frame/short-screen';
import { Icon } from '../../../components/icons/icon';
import { addOwnIcons } from '../../../components/icons/own-icons';
import { StatusRow, type StatusMark } from '../../../components/rows/status-row';
import { SwitchRow } from '../../../components/rows/switch-row';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate, recalculateHeating } from '../../../providers/engine/pass/recalculate';
import { isFirstTestSaved } from '../../../providers/engine/saved-tests/test-in-hand';
import { partnerReadings, partnerTest, placePartnerTest } from '../../../providers/engine/programs/partner-work';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { asks, isFurnaceTested, isVendorType } from '../../../providers/global-vars/project-types';
import { measuredMode, type ProjectRecord, type TestMode } from '../../../providers/global-vars/records';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { OF_ANY_MODE } from '../../../providers/project-template/start/open-test';
import { withWritten } from '../../../providers/engine/saved-tests/written-on-tests';
import { answerSaves } from '../../../providers/reports/saved-notice';
import { leaveFurnace } from '../../../providers/project-template/start/change-mode';
import { MODES, type ModeRow } from '../../../components/measuring/modes';
import { operationIn } from '../../../providers/engine/completion/required-readings';
import { turnToUnitTest } from '../hub/unit-test';
import { FlagSign } from '../../../components/faults/flag-sign';
import { findingMarks } from './findings';
import { COOLING_GROUPS, FURNACE_GROUPS, type MeasurementGroup } from './measurement-groups';
import { SnapshotGates } from './snapshot-gates';

const NO_SNAPSHOTS =
  'This test mode saves no snapshots. Choose a system test as the test mode, then save again: your readings stay.';

/** What a test of the active project consists of, how much of it is there, and the way to save it. */
@Component({
  selector: 'page-tune-up',
  imports: [
    GivesWay,
    FlagSign,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    PageHeader,
    StatusRow,
    SubmitFooter,
    SwitchRow,
  ],
  templateUrl: './tune-up.page.html',
  styleUrl: './tune-up.page.css',
})
export class TuneUpPage implements PageHooks {
  private readonly vars = inject(GlobalVars);
  protected readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly template = inject(PROJECT_TEMPLATE);

  /**
   * Just 'test out' selects the half after the work; 'test in', 'measurement' and undefined all
   * count as the half before it.
   */
  type?: 'test in' | 'test out' | 'measurement';
  actionSet?: 'measurement';
  /**
   * Whether this is set at all matters here: any defined value, even false, means that the page
   * belongs to a task list.
   */
  preTest?: boolean;
  furnace = false;
  brandvikMeasurementType?: 'cooling' | 'heating';
  sarnellSection?: 'baseline_charge';

  protected modeHeading = '';
  /**
   * Held from the first question of a save to the end of its snapshot, so that a second tap cannot
   * start another one.
   */
  private isSaving = false;

  constructor() {
    addOwnIcons();
    addIcons({ analytics, chevronForward, flagOutline, flame, flash, home, leaf, partlySunny, snow, sunny });
  }

  /**
   * The order matters: an already saved test closes the page before anything is changed, the mode
   * is settled before the heading is read from it, and the test half is opened before the
   * recalculation that works on it.
   */
  pageShown(): void {
    const { dialogs, engine, navigation, vars: globalVars } = this;
    const isOfList = this.preTest !== undefined;
    if (isOfList && isFirstTestSaved(engine, this.section)) return void navigation.pop();
    // Subscribed anew at each showing, since the measuring screen may have taken over. A task list's test is shown
    // beside the list.
    if (isOfList) answerSaves({ dialogs, engine, globalVars, navigation }, 'project');
    // Runs ahead of the reads of the mode below, which decide on the unit test, the heading and
    // the kind of test.
    leaveFurnace(engine, this.vars);
    const { brandvikMeasurementType: test } = this;
    // Both sides ask "is it cooling?", so they differ exactly when mode and test disagree. With
    // 'heating' wanted while the mode operates in cooling, true !== false holds and the mode is
    // turned; with 'cooling' wanted in that mode, nothing happens.
    if (test && (operationIn(this.vars.mode) === 'cooling') !== (test === 'cooling'))
      turnToUnitTest(engine, this.vars, test);
    this.modeHeading = modeRow(this.vars.mode)?.title ?? '';
    // The furnace takes the bare half, such as 'test_in', while other tests take the prefixed name
    // from testSection.
    if (this.testsFurnace) engine.openFurnaceTest(this.section);
    else engine.enterTestHalf(this.testSection);
    // Also counts what was typed on a page that was left without "Submit".
    (this.testsFurnace ? recalculateHeating : recalculate)(engine);
  }

  /**
   * Without an active project each read gives a new empty object, so the getters below work but
   * nothing written to it lasts.
   */
  protected get project(): ProjectRecord {
    return this.vars.projectOf() ?? {};
  }

  protected get title(): string {
    return isVendorType(this.project.specialProjectType) ? 'Measurements' : 'Tune Up';
  }

  /** Which of the project's two tests the page is about: the one before or after the work. */
  private get section(): TestHalf {
    return this.type === 'test out' ? 'test_out' : 'test_in';
  }

  /** The same for the pages of the groups, which tell furnaces apart. */
  private get testSection(): string {
    // Measurements have one section without halves. Otherwise system and half are joined: furnace
    // true with type 'test out' gives 'gas_furnace_system_test_out'.
    if (this.actionSet === 'measurement') return 'measurements';
    return `${this.furnace ? 'gas_furnace_system' : 'ac_system'}_${this.section}`;
  }

  // Mode

  protected get choosesMode(): boolean {
    return OF_ANY_MODE.includes(this.project.specialProjectType ?? '');
  }

  protected get modePicture(): ModeRow | undefined {
    return MODES.find(({ mode }) => mode === this.engine.mode);
  }

  async switchActiveMode(): Promise<void> {
    await this.navigation.push('ActiveModePage');
  }

  // Groups

  private get testsFurnace(): boolean {
    // Either the mode or the input is enough, so a furnace page stays one even while the mode says
    // something else.
    return this.vars.mode === 'Gas Furnace' || this.furnace;
  }

  /**
   * Project types that ask for a furnace do without the 'list-input' group; other furnace tests
   * show the full list.
   */
  protected get groups(): readonly MeasurementGroup[] {
    if (!this.testsFurnace) return COOLING_GROUPS;
    const isFamily = asks(this.project.specialProjectType, 'furnace');
    return isFamily ? FURNACE_GROUPS.filter(({ key }) => key !== 'list-input') : FURNACE_GROUPS;
  }

  protected titleOf({ key, title }: MeasurementGroup): string {
    return key === 'list-indoor' && this.engine.mode === 'Refrigeration' ? 'Case Measurements' : title;
  }

  /**
   * A group that names no `done` has nothing to complete and gets no mark. For the others the flag
   * is looked up by half, as in `test_in_${done}_completed`, so the two tests of a project are
   * marked independently.
   */
  protected markOf({ done }: MeasurementGroup): StatusMark | null {
    if (!done) return null;
    return this.project[`${this.section}_${done}_completed`] ? 'done' : 'missing';
  }

  protected get findings() {
    return findingMarks(this.engine);
  }

  /**
   * A key that is not among the groups shown now is ignored. The test's half goes along just to
   * groups with a `done`, the ones whose completion is recorded by half.
   */
  async goToSubPage(key: string): Promise<void> {
    const group = this.groups.find((one) => one.key === key);
    if (!group) return;
    const { done, page, type } = group;
    const { preTest, testSection } = this;
    await this.navigation.push(page, {
      isPushed: true,
      ...(type && { type }),
      ...(done && { preTest, testSection }),
    });
  }

  // A contractor's unit may do without one of its tests

  protected get isSkipped(): boolean {
    // Without a unit test type the cooling flag is read, the same fallback that
    // toggleSkipMeasurements writes to.
    return !!this.project[`skip_${this.brandvikMeasurementType ?? 'cooling'}`];
  }

  protected get canSkip(): boolean {
    return this.vars.projectIsBrandvik() && !!this.brandvikMeasurementType;
  }

  /**
   * The flag is set before settle(), so that validation and storage both see it. Skipping closes
   * the page, whereas taking the skip back stays on it, ready for measuring.
   */
  async toggleSkipMeasurements(skip: boolean): Promise<void> {
    this.project[`skip_${this.brandvikMeasurementType ?? 'cooling'}`] = skip;
    this.settle();
    if (skip) await this.navigation.leave();
  }

  // Saving

  /** Shows the dials, also if a saved test is open on the Home tab. */
  async viewOnHomeTab(): Promise<void> {
    await this.navigation.returnToStart('home');
    await this.navigation.selectTab('home');
  }

  /**
   * The gates may wait for answers, so the project's key is remembered before them and compared
   * after them. The flag is released in `finally`, which lets the user try again after a refusal
   * or an error.
   */
  async saveData(): Promise<void> {
    if (this.isSaving) return;
    this.isSaving = true;
    try {
      const { vars, engine, dialogs, section } = this;
      const { activeProject } = vars;
      const passes = await new SnapshotGates({ vars, engine, dialogs }, section).pass();
      // A link may have opened another project while a question stood.
      if (passes && vars.activeProject === activeProject) await this.takeSnapshot();
    } finally {
      this.isSaving = false;
    }
  }

  /**
   * Saves the readings and, for a baseline charge, also files them in the project's `sarnell`
   * record. What the baseline needs from the old state is gathered first, because the snapshot
   * changes it.
   */
  async takeSnapshot(): Promise<void> {
    const { engine, project, type, vars } = this;
    const isBaseline = this.sarnellSection === 'baseline_charge';
    // A repeated baseline replaces the first one, which would otherwise pass for the test after the work.
    const earlier = isBaseline && project.sarnell?.baselined ? partnerTest(project, 'baseline') : undefined;
    // Once the work is done, nobody can measure any more how the system ran before.
    const isTooLate = earlier && project.sarnell?.charge_submitted;
    // Stays undefined for ordinary tests and for a baseline repeated after the charge was
    // submitted. Such a late repeat is still saved as a snapshot, but the first baseline and its
    // readings remain in place.
    const record = isBaseline && !isTooLate ? (project.sarnell ??= {}) : undefined;
    // Before the snapshot, which empties the readings.
    const readings = record && partnerReadings(engine, 'before');
    // Both branches report whether a snapshot was made. The furnace branch turns any type but
    // 'test out' into 'Test In'.
    const isSaved =
      vars.mode === 'Gas Furnace' || isFurnaceTested(project)
        ? engine.takeSnapshotHeating('Gas Furnace Data', type === 'test out' ? 'Test Out' : 'Test In')
        : engine.startSnapshot(type);
    // Nothing has been filed or stored by now, and the page stays open.
    if (!isSaved) {
      // Other reasons have been told already.
      if (measuredMode(vars.mode) !== vars.mode) await this.dialogs.tell('Snapshot Not Saved', NO_SNAPSHOTS, 'OK');
      return;
    }
    // The new test is placed before the earlier one is dropped. The earlier one is removed by
    // identity, so that the lookup after it can no longer find it, and what was written on it is
    // then carried over to the new one.
    if (record) {
      placePartnerTest(project, 'baseline');
      project.tests = project.tests?.filter((test) => test !== earlier);
      const saved = partnerTest(project, 'baseline');
      if (saved) Object.assign(saved, withWritten(saved, earlier));
      // `baselined` is what makes the next baseline look for an earlier test to replace.
      Object.assign(record, readings, { baselined: true });
    }
    this.settle();
    await this.navigation.leave();
  }

  /**
   * Validates before storing. The storing is not awaited, so callers go on to leave the page
   * without waiting for it.
   */
  private settle(): void {
    this.template.validateProject();
    void this.vars.storeProjectStructure();
  }
}

/** The row that names a mode on the page; none for refrigeration. */
const modeRow = (wanted: TestMode): ModeRow | undefined =>
  MODES.find(({ mode }) => mode === wanted && mode !== 'Refrigeration');
