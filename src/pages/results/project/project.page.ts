/*
 * Shows one project, chosen by the key it gets from navigation, and leads on to its site,
 * equipment, notes, tests and reports. Everything is read from the shared records through that
 * key, so the page holds only derived lists and a few flags. The lists are built at once from what
 * is in memory and again when the long fields have been read from the store. While the page is
 * shown it runs the map and the location watch, and stops both when hidden. It can also make its
 * project the active one, which may cost the readings the engine holds.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircleOutline, checkmark, checkmarkCircle, chevronForward, clipboardOutline } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { GivesWay } from '../../../components/frame/short-screen';
import { Icon } from '../../../components/icons/icon';
import { MapComponent } from '../../../components/map/map-panel';
import { mapHost, NO_MAP } from '../../../components/map/map-host';
import { RecordList } from '../../../components/map/record-list';
import { DEVICE_KIND, KEY_VALUE_STORE } from '../../../platform/tokens';
import { NameRow } from '../../../components/rows/name-row';
import { NotesRow } from '../../../components/rows/notes-row';
import { forgetTests } from '../../../components/saved-test/forget-tests';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { partnerTest } from '../../../providers/engine/programs/partner-work';
import { confirmLosingReadings } from '../../../providers/engine/visit/gather-held';
import { writeDate } from '../../../providers/global-vars/dates';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import type { WorkOnSystem } from '../../../providers/global-vars/fields/project';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isPartnerType, utilityProgram } from '../../../providers/global-vars/project-types';
import { evacuationIn } from '../../../providers/global-vars/quick-tests/evacuations';
import { dropUnused, evacuated, visitOf } from '../../../providers/global-vars/quick-tests/quick-tests';
import { type ProjectRecord, STAGING, type StoredTest } from '../../../providers/global-vars/records';
import { LOCATION_PROVIDER } from '../../../providers/location/location.provider';
import { MARKERS } from '../../../providers/map-state/map-pin';
import { MAP_STATE } from '../../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { openSavedTest } from '../../../providers/reports/open-saved-test';
import { PDF_SERVICE } from '../../../providers/reports/pdf-service.provider';
import { shownSections, testedAt } from '../../../providers/reports/photos/equipment-photos';
import { followProject, goesOnOtherwise } from '../../../providers/project-template/start/change-mode';
import { customerAndStreet } from '../../sites/customer-and-street';
import { projectPin } from './project-pin';

/** ms in which an open project hub closes itself and the quick tests take its place. */
const HUB_CLOSES = 500;

/**
 * The keys double as report names: about() looks them up here, and viewReport() uses them to tell
 * a project's own reports from those of earlier systems.
 */
const REPORTS = {
  photos: { title: 'Photo Documentation PDF', line: 'Project Photo Documentation' },
  evacuation: { title: 'Evacuation PDF', line: 'Zephlon Evacuation Results' },
};
/** A report of `REPORTS`, or the key of an earlier system whose evacuation has one. */
type Report = string;

/** Whatever belongs to one project: its site and system, notes, tests and reports. */
@Component({
  selector: 'page-project',
  imports: [
    GivesWay,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    IonIcon,
    MapComponent,
    Note,
    NameRow,
    NotesRow,
    PageHeader,
    RecordList,
    SectionHead,
  ],
  templateUrl: './project.page.html',
  styleUrl: './project.page.css',
})
export class ProjectPage implements OnInit, PageHooks {
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  readonly template = inject(PROJECT_TEMPLATE);
  private readonly mapState = inject(MAP_STATE);
  private readonly location = inject(LOCATION_PROVIDER);
  private readonly pdf = inject(PDF_SERVICE);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly store = inject(KEY_VALUE_STORE);
  private readonly onDevice = inject(DEVICE_KIND).onDevice;

  protected readonly map = mapHost();
  protected readonly NO_MAP = NO_MAP;
  protected readonly STAGING = STAGING;
  /** Navigation parameter: the project's key. */
  project = '';
  /** The newest first. */
  testList: StoredTest[] = [];
  /**
   * Becomes true when readTests has loaded the long fields. Until then an empty test list may only
   * mean that the tests haven't been read yet.
   */
  protected isRead = false;
  /**
   * Keys of systems or, for the quick tests, of visits, which about() resolves to a name or a
   * customer. sortTests rebuilds the list.
   */
  private earlier: Report[] = [];
  /**
   * Held from the tap until the switch is due, through the question and the wait, so that a second
   * tap does nothing.
   */
  private activating = false;
  private creatingPDF = false;

  constructor() {
    addIcons({ addCircleOutline, checkmark, checkmarkCircle, chevronForward, clipboardOutline });
  }

  ngOnInit(): void {
    // Gives the template a list from what is already in memory; readTests sorts again after
    // loading.
    this.sortTests();
  }

  pageShown(): void {
    // The project may have been completed and taken off the phone meanwhile.
    if (!this.vars.projects[this.project]) return void this.navigation.pop();
    // Comes after the check above, so a page whose project is gone leaves without starting the
    // map, the reading or the location watch.
    this.map.begin();
    void this.readTests();
    this.setMapPins();
    this.location.watchLocation();
  }

  pageHidden(): void {
    this.location.stopWatchingLocation();
    this.map.end();
  }

  /** An empty record, which isn't stored, if the project is deleted while its page is open. */
  protected get record(): ProjectRecord {
    return this.vars.projects[this.project] ?? {};
  }

  protected get hasPlace(): boolean {
    // Asks the same function as setMapPins, so the answer here and the pin on the map can't
    // disagree.
    return !!projectPin(this.vars, this.project);
  }

  protected get links() {
    return [
      {
        caption: 'Site:',
        text: this.vars.siteOf(this.project)?.site_name,
        add: 'Add Site Information',
        open: () => this.goToSite(),
      },
      {
        caption: 'Equipment:',
        text: this.vars.equipmentOf(this.project)?.name,
        add: 'Add Equipment Information',
        open: () => this.goToEquipment(),
      },
    ];
  }

  /** Only for quick tests: those of a project are all of one customer. */
  protected customerOf({ testInfo }: StoredTest): string {
    if (this.project !== STAGING) return '';
    return customerAndStreet(this.vars.siteOf(visitOf(testInfo ?? {})));
  }

  protected get active(): boolean {
    return this.project === this.vars.activeProject;
  }

  protected get reports(): Report[] {
    const own: Report[] = this.evacuationIn(this.record).evacuation_pdf ? ['photos', 'evacuation'] : ['photos'];
    return [...own, ...this.earlier];
  }

  protected evacuationIn(work: WorkOnSystem): PartnerRecord {
    // The kind is the project's even when the work belongs to one of its earlier systems, because
    // such work is looked up without a kind of its own.
    return evacuationIn(work, this.record.specialProjectType);
  }

  protected about(report: Report): { title: string; line: string } {
    // The two fixed names come first; any other report is a key. In a project it names a piece of
    // equipment, among the quick tests it leads to a site. Where no name is found, the general
    // evacuation line stands in.
    if (report === 'photos' || report === 'evacuation') return REPORTS[report];
    if (this.project !== STAGING)
      return { ...REPORTS.evacuation, line: this.vars.equipment[report]?.name || REPORTS.evacuation.line };
    return { ...REPORTS.evacuation, line: customerAndStreet(this.vars.siteOf(report)) || REPORTS.evacuation.line };
  }

  /** Right after the start, the tests of a project may still lie in the phone's store. */
  private async readTests(): Promise<void> {
    const { records } = this.vars.recordKeeper;
    // The pages that lead on from here also need signatures, papers and the system's photos.
    await Promise.all([this.record, this.vars.equipmentOf(this.project)].map((one) => records.readLongFields(one)));
    // Set before sorting, and only after both records have been read; if either reading fails,
    // neither step runs.
    this.isRead = true;
    this.sortTests();
  }

  private sortTests(): void {
    const { work_on_systems = {} } = this.record;
    this.earlier =
      this.project === STAGING
        ? evacuated(this.vars).reverse()
        : Object.keys(work_on_systems).filter(
            (system) => this.evacuationIn(work_on_systems[system] ?? {}).evacuation_pdf,
          );
    // Tests are stored oldest first, and deleteOne relies on that when it compares with tests[0].
    // The copy is what gets reversed, so the stored order stays.
    this.testList = [...(this.record.tests ?? [])].reverse();
  }

  protected convertToDate(time: unknown): string {
    return writeDate(new Date(Number(time)));
  }

  private setMapPins(): void {
    const pin = projectPin(this.vars, this.project);
    if (!pin) return;
    const { mapState } = this;
    // The map state is shared with the list of projects, which puts its own pins there. They have
    // to go before this page adds its one pin, and createMap comes last, when the state is
    // complete.
    mapState.clearAllData();
    mapState.showInfoWindow = false;
    mapState.mapType = 'hybrid';
    mapState.mapDisplayType = 'projects';
    mapState.zoomWithLocation = false;
    Object.assign(mapState, { latitude: pin.latitude, longitude: pin.longitude });
    mapState.addPin(pin);
    this.map.createMap();
  }

  protected async retryConnect(): Promise<void> {
    if (this.onDevice) await this.map.tellWhy();
  }

  protected rename(): void {
    void this.vars.storeProjectStructure();
  }

  protected async goToSite(): Promise<void> {
    // The assignment yields the key itself, so it also answers whether a site is linked: 'house'
    // gives true and opens CustomerPage, while undefined is written as '' and gives false, which
    // opens SiteSelectPage.
    await this.goToRecord(!!(this.record.siteKey ||= ''), 'CustomerPage', 'SiteSelectPage');
  }

  protected async goToEquipment(): Promise<void> {
    await this.goToRecord(!!(this.record.equipmentKey ||= ''), 'EquipmentPage', 'EquipmentSelectPage');
  }

  private async goToRecord(
    linked: boolean,
    page: 'CustomerPage' | 'EquipmentPage',
    picker: 'SiteSelectPage' | 'EquipmentSelectPage',
  ): Promise<void> {
    const { project } = this;
    // A linked record is opened directly. The picker is also told which page it was called from.
    if (linked) await this.navigation.push(page, { project });
    else await this.navigation.push(picker, { project, lastPage: 'project' });
  }

  protected async modalNotes(): Promise<void> {
    await this.navigation.push('NotesPage', { id: this.project, type: 'project' });
  }

  // Tests

  protected async testSelect(test: StoredTest): Promise<void> {
    const { engine, navigation, vars } = this;
    await openSavedTest({ engine, navigation, vars }, this.project, test);
  }

  protected async deleteOne(test: StoredTest): Promise<void> {
    const { specialProjectType, tests = [] } = this.record;
    // Without a program's first test, the second one would pass for it.
    const followed = this.vars.projectIsZUZ(this.project) && tests[0] === test && tests.length > 1;
    // Two rules meet here: in a ZUZ project the first test stays as long as others follow it, and
    // a program with keepsTests keeps each of its tests.
    if (followed || utilityProgram(specialProjectType)?.keepsTests)
      return this.dialogs.tell("Can't Delete", "You can't delete ZUZ test records.", 'Ok', { in: 'message' });
    // Without the partner's baseline, nothing would tell how the system ran before the work.
    if (
      isPartnerType(specialProjectType) &&
      test === partnerTest(this.record, 'baseline') &&
      partnerTest(this.record, 'tuned')
    ) {
      const text = 'This test shows how the system ran before the work. Delete the later ones first.';
      return this.dialogs.tell("Can't Delete", text, 'Ok', { in: 'message' });
    }
    const question = 'Are you sure you want to delete this record?';
    if ((await this.dialogs.ask('Delete Record', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Looked up only after the answer, since the list may have changed while the question was
    // open. The check for -1 matters: splice(-1, 1) would remove the last test instead.
    const at = this.record.tests?.indexOf(test) ?? -1;
    if (at < 0) return;
    this.record.tests?.splice(at, 1);
    // Has to follow the splice, so that dropUnused meets a list in which the deleted test no
    // longer stands.
    if (this.project === STAGING) dropUnused(this.vars, visitOf(test.testInfo ?? {}));
    forgetTests(this, this.project, [test]);
    this.sortTests();
  }

  // Reports

  protected async openReport(report: Report): Promise<void> {
    if (report === 'photos') return this.openPhotos();
    const earlier = this.vars.equipment[report];
    // Right after the start, the report may still lie in the phone's store.
    await this.vars.recordKeeper.records.readLongFields(earlier);
    // The project's own evacuation lies in its record, that of an earlier system in
    // work_on_systems, and that of a quick test in the equipment's quick_tests. For 'evacuation'
    // the first operand is always an object, so the equipment, which may be undefined then, isn't
    // touched.
    const work =
      (report === 'evacuation' && this.record) || this.record.work_on_systems?.[report] || (earlier.quick_tests ?? {});
    await this.pdf.saveAndOpenPdf(this.evacuationIn(work).evacuation_pdf ?? '', 'evacuation.pdf');
  }

  private async openPhotos(): Promise<void> {
    const system = this.vars.equipmentOf(this.project);
    await this.vars.recordKeeper.records.readLongFields(system);
    // Sections may exist with empty lists, so it takes at least one section with a photo to go on.
    if (!system || !Object.values(system.photos ?? {}).some(({ photos }) => photos.length))
      return this.dialogs.tell('No Photos', 'No photos of this system have been taken yet.', 'Ok', { in: 'message' });
    // Stands after the last await before the flag is set, so two quick taps can't both get past
    // it.
    if (this.creatingPDF) return;
    const photos = shownSections(system, testedAt(this.vars, this.project));
    this.creatingPDF = true;
    const busy = this.dialogs.busy('Creating PDF...');
    const progress = (done: number, all: number) => busy.say(`Creating PDF... ${done} of ${all}`);
    try {
      // The service gets a shallow copy with the chosen sections in place of all photos; the
      // stored system keeps its full set.
      await this.pdf.gatherImages({ ...system, photos }, this.project, progress);
    } finally {
      // Runs after a failure too, so the busy message closes and another try is possible; the
      // error still reaches the caller.
      this.creatingPDF = false;
      await busy.close();
    }
  }

  protected async viewReport(report: Report): Promise<void> {
    // An earlier system has no form to open any more, only its report. A retrofit's form is a step of its own page.
    const isReportOnly =
      report in (this.record.work_on_systems ?? {}) ||
      (report === 'evacuation' && isPartnerType(this.record.specialProjectType));
    if (isReportOnly) return this.openReport(report);
    const page = report === 'photos' ? 'PhotoDocumentationPage' : 'EvacuatePage';
    // 'photos' and 'evacuation' open their page with this project's key. Any other report is a key
    // itself and is passed on as it stands.
    await this.navigation.push(page, { project: report in REPORTS ? this.project : report });
  }

  // The active project

  protected async activateProject(): Promise<void> {
    if (this.activating) return;
    this.activating = true;
    const { engine, vars } = this;
    const isLeaving = vars.activeProject !== STAGING;
    // Leaving a project always counts as dropping readings. From the quick tests it depends on
    // goesOnOtherwise, and if that is false too, the question is skipped and activating stays
    // true.
    const dropsReadings = isLeaving || goesOnOtherwise(engine, vars, this.project);
    this.activating = !dropsReadings || (await confirmLosingReadings(engine, this.dialogs));
    if (!this.activating) return;
    vars.projectTabEnabled = true;
    // Still concerns the project that is being left, because activeProject changes only further
    // down.
    if (vars.projectOf()?.specialProjectType) vars.popSpecialTestsFunction(true);
    if (isLeaving) {
      engine.resetDataHeating();
      engine.resetData();
    }
    // Runs both at once, so the switch comes after 500 ms at the earliest, and later if reading
    // takes longer. The project's long fields are then in memory before it becomes active.
    await Promise.all([this.readTests(), new Promise((resolve) => setTimeout(resolve, HUB_CLOSES))]);
    this.activating = false;
    // The project may have been deleted during the wait; its key must not become the active one
    // then.
    if (!vars.projects[this.project]) return;
    vars.activeProject = this.project;
    // followProject gets no key, so activeProject has to be set before it is called.
    followProject(engine, vars, (key, value) => this.store.set(key, value));
    void vars.storeProjectStructure();
    engine.setActiveDisplay();
    // The pin was made red while the project wasn't active. An open map is recoloured in place;
    // otherwise projectPin picks the colour when the pins are next set.
    if (this.map.shown) for (const pin of this.mapState.pins) pin.markerIcon = MARKERS.blue;
    vars.returnToTestListFunction();
  }
}
