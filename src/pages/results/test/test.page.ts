/*
 * Shows one saved test in several views, lets the user correct its name, notes, customer and
 * system, and hands it to the reports and to the service that the job came from. The navigation
 * parameters must be set before `ngOnInit`, which builds `reports` from them. What is known of the
 * test lives in two places: `obj`, which the views read, and `stored`, its entry among the tests
 * of `record`, so name and notes are written to both before the project structure is stored.
 * `visit` decides whose place, photos and notes belong to the test, and the map is taken anew when
 * it changes.
 */
import { Component, inject, type OnInit, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { cameraOutline, chevronForward } from 'ionicons/icons';
import { detailsFlag } from '../../../components/faults/fault-marks';
import { explainFault } from '../../../components/faults/fault-texts';
import { InfoCard } from '../../../components/frame/info-card';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { GivesWay } from '../../../components/frame/short-screen';
import { Icon } from '../../../components/icons/icon';
import { NotesRow } from '../../../components/rows/notes-row';
import { TickRow } from '../../../components/rows/tick-row';
import { KEY_VALUE_STORE } from '../../../platform/tokens';
import { AuthProvider } from '../../../providers/cloud/auth';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import type { CloudId } from '../../../providers/global-vars/fields/cloud';
import { busyDuring } from '../../../providers/dialogs/busy-during';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { displaySettings } from '../../../providers/engine/display/display-settings';
import { prettifyData } from '../../../providers/engine/units/prettify-data';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { projectOfVisit, visitOf } from '../../../providers/global-vars/quick-tests/quick-tests';
import { isRecord, STAGING, type ProjectRecord, type StoredTest } from '../../../providers/global-vars/records';
import { PRINT_CONNECT } from '../../../providers/instruments/printer/print-connect.provider';
import { SITE_PICTURES } from '../../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { recordsOfOlderTest, type OlderTest, type RecordsOfTest } from '../../../providers/reports/older-test';
import type { SavedTest } from '../../../providers/reports/report-records';
import { isHeating, isRefrigeration } from '../../../providers/reports/system-test/section';
import type { TestReports } from '../../../providers/reports/test-reports';
import { TEST_REPORTS } from '../../../providers/reports/test-reports.provider';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { weatherNote } from '../../measure/overview/weather/weather-credit';
import { resultGroups, type ResultGroup } from '../../../components/saved-test/result-groups';
import { share } from './share-menu';
import { TestHead } from '../../../components/saved-test/test-head';
import { TestView, type FaultLink, type TestPosition } from '../../../components/saved-test/test-view';
import { askWhoseTest, correctSystem, customerOfTest, systemText } from './whose-test';
import { testsOfSameUnit } from '../../../components/saved-test/stored-tests';
import { title24Results } from '../../../components/saved-test/title24-results';

/** One saved test, as it was measured, and everything that leaves the phone with it. */
@Component({
  selector: 'page-voztest',
  imports: [
    GivesWay,
    InfoCard,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    Note,
    NotesRow,
    PageHeader,
    TestHead,
    TestView,
    TickRow,
  ],
  templateUrl: './test.page.html',
  styleUrl: './test.page.css',
})
export class VOZTestPage implements OnInit, PageHooks {
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  private readonly cloud = inject(CloudDataCallsProvider);
  readonly navigation = inject(Navigation);
  readonly dialogs = inject(Dialogs);
  private readonly sitePictures = inject(SITE_PICTURES);
  private readonly store = inject(KEY_VALUE_STORE);
  private readonly openReports = inject(TEST_REPORTS);
  /**
   * Reads `this.cloud`, so it has to stay below that field: class fields are initialised from top
   * to bottom.
   */
  private readonly outlets = { printer: inject(PRINT_CONNECT), cloud: this.cloud, account: inject(AuthProvider) };
  /**
   * Worked out while the instance is built, because `inject` works only then. `switchModalView`
   * shows it with the environment view.
   */
  private readonly weatherNote = weatherNote(inject(APP_SETTINGS).weatherCreditURL);
  /**
   * Can be read only after the template has been rendered; an earlier read throws.
   */
  private readonly content = viewChild.required(IonContent);

  // Navigation parameters
  /** The state that the test keeps. */
  obj: SavedTest = {};
  /**
   * Stays empty for tests that come with the parameters below. It is `STAGING` for quick tests,
   * and otherwise a key of `vars.projects`.
   */
  project = '';
  /** Navigation parameters in place of a project, for tests of older versions. */
  equip_obj?: OlderTest['equip_obj'];
  customer_obj?: OlderTest['customer_obj'];
  chartSrc?: string;

  position: TestPosition = 'list';
  /** The user has opened a fault's explanation, and not gone back to the list of faults yet. */
  fromDiagnostics = false;
  /**
   * True while a picture is being taken, so that a second request does nothing.
   */
  mapLoading = false;
  readonly link: FaultLink = { diagnostics_details: '', flag: 'red' };
  /**
   * The text that goes with the present view: the weather note, a fault's explanation, or nothing.
   */
  protected about = '';
  protected reports!: TestReports;
  /**
   * Set only if there is no project; `record` then reads from it and not from `vars.projects`.
   */
  private older?: RecordsOfTest;
  /**
   * Whether the test was among the records when the page opened. Without this, a test that was
   * never stored would look like a deleted one, and `pageShown` would close its page.
   */
  private wasStored = false;
  /**
   * The visit for which the map was last followed; `followCustomer` compares the present one with
   * it.
   */
  private shownVisit = '';

  constructor() {
    addIcons({ cameraOutline, chevronForward });
  }

  /**
   * The order counts: `older` comes first, because the reports, `record` and, through it, `stored`
   * depend on it.
   */
  ngOnInit(): void {
    if (!this.project) this.older = recordsOfOlderTest(this);
    this.reports = this.openReports(this.project, this.obj, this.outlets, this.older);
    // Switched on at each opening, so a "no" given to `attachPhotos` holds until the test is
    // opened again.
    this.record.show_photo_documentation = true;
    this.wasStored = !!this.stored;
    this.shownVisit = this.visit;
    this.followMap();
  }

  /** Shows the place where the test was taken. */
  private followMap(): void {
    // An older test has no project to take a picture for, and a picture that is still current is
    // kept.
    if (!this.project || this.sitePictures.isCurrent(this.project, this.visit)) return;
    // Where the place is unknown the picture is emptied, or the map of the former customer's house
    // would stay.
    if (this.sitePictures.knowsPlace(this.visit, this.obj.timestamp_created)) void this.getMapImage();
    else this.record.mapImg = '';
  }

  /** Closes the page if the test has been deleted or replaced meanwhile: it must not be sent any more. */
  pageShown(): void {
    if (!this.wasStored || this.stored) {
      // A test that was given to a new customer goes to him when all records are read.
      return void this.vars.recordKeeper.records.complete.then(() => this.followCustomer());
    }
    // `canLeave` refuses in any other view, so the page goes back to the list before it is popped.
    this.position = 'list';
    void this.navigation.pop();
  }

  /**
   * The last fallback is a new object at each read, so nothing written to it is kept.
   */
  protected get record(): ProjectRecord {
    return this.older?.project ?? this.vars.projects[this.project] ?? {};
  }

  /** The key under which the test's site and system are found. */
  private get visit(): string {
    // All quick tests share the project `STAGING`, so their visit has to come from the test
    // itself; elsewhere the project's key will do.
    return this.project === STAGING ? visitOf(this.obj) : this.project;
  }

  protected get isFurnace(): boolean {
    return this.obj.specialTestType === 'Gas Furnace Test';
  }

  /**
   * The first test of the same unit is handed over for comparison. The default in the pattern
   * covers an empty list, and a `testInfo` that is not a record is passed as undefined.
   */
  protected get title24() {
    const [{ testInfo: first } = {}] = testsOfSameUnit(this.record, this.obj);
    return this.obj.title24 ? title24Results(this.obj, isRecord(first) ? first : undefined) : undefined;
  }

  /**
   * The display settings come from the data saved with this test, not from what is being measured
   * now, while the units are the user's present ones.
   */
  protected get groups(): ResultGroup[] {
    const settings = displaySettings(this.engine, this.obj.data ?? {});
    return resultGroups(this.obj, this.vars.units, (value, kind) => prettifyData(value, kind, settings));
  }

  protected get hasPhotoPage(): boolean {
    return !!this.project && this.vars.projectIsBrandvik(this.project);
  }

  // Views

  /** Any view but the list leads back to the list first. */
  canLeave(): boolean {
    if (this.position === 'list') return true;
    this.switchToList();
    return false;
  }

  /**
   * Each switch sets `about` anew, so no text is carried over from the view before. The views
   * scroll in the same content, which is why it goes back to the top.
   */
  switchModalView(position: TestPosition): void {
    this.position = position;
    this.about = position === 'list-environment' ? this.weatherNote : '';
    if (position === 'diagnostics') this.fromDiagnostics = false;
    void this.content().scrollToTop();
  }

  switchToList(): void {
    this.switchModalView('list');
  }

  showMultiPointDiagnostics(type: string, title: string): void {
    // Must come first: the switch empties `about`, which is filled with the explanation at the
    // end.
    this.switchModalView('diagnostics_details');
    this.fromDiagnostics = true;
    this.link.diagnostics_details = title;
    this.link.flag = detailsFlag(type);
    this.about = this.getMultiPointInfo(type);
  }

  /**
   * Adds to the test what `explainFault` needs besides: an empty `data` if none was saved, and
   * whether the system heats or refrigerates.
   */
  getMultiPointInfo(type: string): string {
    return explainFault(type, {
      ...this.obj,
      data: this.obj.data ?? {},
      heats: isHeating(this.obj),
      refrigerates: isRefrigeration(this.obj),
    });
  }

  async reviewPhotos(): Promise<void> {
    // Passes the visit as the project, so a quick test opens the photos of its own customer and
    // not those of the one served now.
    await this.navigation.push('PhotoDocumentationPage', { project: this.visit });
  }

  // What the page changes

  private get stored(): StoredTest | undefined {
    // Looked up at each read, because the list can change while the page is open; undefined once
    // the test is gone.
    return this.record.tests?.find((test) => test.test_id === this.obj.test_id);
  }

  /**
   * Does nothing for a test that is not stored or a name that has not changed, which spares a
   * write.
   */
  rename(name: string): void {
    const { stored } = this;
    if (!stored || stored.test_name === name) return;
    stored.test_name = this.obj.test_name = name;
    void this.vars.storeProjectStructure();
  }

  async modalNotes(): Promise<void> {
    const { notes } = this.obj;
    const keep = (text: string) => void this.keepNotes(text);
    // The key `notes` is left out, not passed empty, if the test has none.
    await this.navigation.modal('NotesPage', { keep, ...(notes && { notes }) });
  }

  /** Whose test it is and of which system can be put right for quick tests: a project has pages of its own for that. */
  protected get quickTest(): StoredTest | undefined {
    return this.project === STAGING && !this.vars.lumetra ? this.stored : undefined;
  }

  protected customerOf(test: StoredTest): string {
    return customerOfTest(this.vars, test);
  }

  protected get system(): string {
    return systemText(this.reports.equipment);
  }

  protected async askWhose(test: StoredTest): Promise<void> {
    await askWhoseTest(this, test);
    // Covers a change that is complete once the question is answered; `pageShown` catches one that
    // comes later.
    this.followCustomer();
  }

  /** Shows another customer's house on the map if the test has been given to him. */
  private followCustomer(): void {
    const { visit } = this;
    // Compared before `shownVisit` is overwritten, so the map is followed once for each change of
    // visit.
    if (visit !== this.shownVisit) this.followMap();
    this.shownVisit = visit;
  }

  protected async correctSystem(test: StoredTest): Promise<void> {
    // The bare name means the imported function, not this method. The equipment is passed as a
    // function, so it is read when needed and not before the user has answered.
    await correctSystem(this, test, () => this.reports.equipment);
  }

  /**
   * Notes are kept in up to three places: the shown test, its stored `testInfo`, and the entry
   * under its id in the key-value store.
   */
  private async keepNotes(notes: string): Promise<void> {
    this.obj.notes = notes;
    const { stored } = this;
    if (isRecord(stored?.testInfo)) stored.testInfo['notes'] = notes;
    void this.vars.storeProjectStructure();
    const key = this.obj.test_id;
    // Only an entry that exists is replaced; a test without one does not get one through its
    // notes.
    if (key && (await this.store.get(key))) await this.store.set(key, this.obj);
  }

  /**
   * The project's notes, which are printed, too. In the quick tests they are the present customer's, and shown only
   * with his tests.
   */
  protected get projectNotes(): string | undefined {
    const { project, record, vars, visit } = this;
    // In the quick tests, notes are shown only if the test's visit leads to the very record that
    // the page reads.
    return project === STAGING && projectOfVisit(vars, visit) !== record ? undefined : record.notes?.trim();
  }

  protected async editProjectNotes(): Promise<void> {
    await this.navigation.push('NotesPage', { id: this.project, type: 'project' });
  }

  attachPhotos(attach: boolean): void {
    this.record.show_photo_documentation = attach;
    void this.vars.storeProjectStructure();
  }

  async getMapImage(): Promise<void> {
    if (this.mapLoading) return;
    this.mapLoading = true;
    await this.sitePictures.take(this.project, undefined, this.visit);
    this.mapLoading = false;
  }

  share(): Promise<void> {
    const { dialogs, record, reports } = this;
    // A function, so gathering and sending begin when it is called and not when the share menu
    // opens.
    const sendToThirdParty = () => busyDuring(dialogs, 'Submitting Data...', this.sendToThirdParty());
    return share(record, { dialogs, reports, sendToThirdParty });
  }

  private async sendToThirdParty(): Promise<void> {
    try {
      // Hands over a shallow copy, so fields set on it do not reach the test on the page.
      const o_report_data = await this.engine.gatherProjectData(this.project, { ...this.obj });
      const { job_project_id, cloud_id } = this.record;
      // The job's own id goes first; `cloud_id` stands in only if that is null or undefined.
      await this.cloud.sendReportToThirdParty((job_project_id ?? cloud_id) as CloudId, {
        n_report_type: 1,
        o_report_data,
      });
    } catch (error) {
      // The error ends here: the user gets an alert, and whoever awaits the sending sees it finish
      // normally.
      console.warn('A report did not reach the service that the job came from:', String(error));
      this.cloud.alertOther('Report Not Sent', 'The service that the job came from did not take it. Please try again.');
    }
  }
}
