/*
 * Shows the place of the running test on a map, its customer and program answers as a form, or its
 * recordings as a list, one at a time as `view` says. On opening and on each return the page first
 * settles which system and site are meant and then fills the working customer, because forms and
 * map go by those active keys. Leaving ends the map and copies the customer back to the site. A
 * system tapped on the map can become the running one, after the questions that leaving the
 * present one may need. Recordings are held by RunResults, which is read once at the start and
 * then changed by deleting and finishing.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { addIcons } from 'ionicons';
import { checkmark, chevronForward, clipboardOutline, createOutline } from 'ionicons/icons';
import { FormBlockComponent } from '../../../components/form/form-block';
import { PageHeader } from '../../../components/frame/page-header';
import { SectionHead } from '../../../components/frame/section-head';
import { Icon } from '../../../components/icons/icon';
import { MapArea } from '../../../components/map/map-area';
import { linkRecord } from '../../../components/map/link-record';
import { mapHost, type MapPlace } from '../../../components/map/map-host';
import { RecordList } from '../../../components/map/record-list';
import { deleteUnlinked } from '../../../components/map/record-selection';
import { StatusRow } from '../../../components/rows/status-row';
import { TextRow } from '../../../components/rows/text-row';
import { forgetTests } from '../../../components/saved-test/forget-tests';
import { KEY_VALUE_STORE } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { takeProjectAnswers } from '../../../providers/engine/saved-tests/program-copies';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { confirmLosingReadings } from '../../../providers/engine/visit/gather-held';
import { writeDate } from '../../../providers/global-vars/dates';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { isRecord, STAGING, type SiteRecord, type StoredTest } from '../../../providers/global-vars/records';
import { MAP_STATE } from '../../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../providers/project-template/project-template.provider';
import { openSavedTest } from '../../../providers/reports/open-saved-test';
import { SYSTEMS } from '../../equipment/select/equipment-select.page';
import { leaveUnit } from '../../equipment/select/leave-unit';
import { nameOf } from '../../../providers/global-vars/new-records';
import { followProject, goesOnOtherwise } from '../../../providers/project-template/start/change-mode';
import { fillDates, InfoAnswers, infoBlocks } from './info-forms';
import { MODE_ENTRIES } from './mode-entries';
import { RunResults, setDefaultProjectList } from './run-results';
import { WorkingCustomer } from './working-customer';

/**
 * The keys are also the values that `view` can take, so a new segment starts with an entry here.
 */
const TITLES = { map: 'Geolocate Equipment', custInfo: 'Project Information', list: 'Results' };

/** What belongs to the running test, over the measuring screen: its place, its customer, its results. */
@Component({
  selector: 'page-modes',
  imports: [
    FormBlockComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    Icon,
    IonSegment,
    IonSegmentButton,
    MapArea,
    PageHeader,
    RecordList,
    SectionHead,
    StatusRow,
    TextRow,
  ],
  templateUrl: './modes.page.html',
  styleUrl: './modes.page.css',
})
export class ModesPage implements OnInit, PageHooks {
  readonly vars = inject(GlobalVars);
  readonly engine = inject(RAVAzedavo);
  readonly template = inject(PROJECT_TEMPLATE);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);
  private readonly mapState = inject(MAP_STATE);
  private readonly store = inject(KEY_VALUE_STORE);
  /**
   * Field initialisers run from top to bottom: the injected services have to stand above this
   * line, and `working` above `answers`, which receives it.
   */
  private readonly working = new WorkingCustomer(this.vars);

  protected readonly map = mapHost();
  protected readonly results = new RunResults(this.vars, this.store);
  protected readonly answers = new InfoAnswers(this.vars, this.engine, this.working);
  protected readonly TITLES = TITLES;

  /** Navigation parameter: the newest result is to be shown at once. */
  viewClicked = false;
  view: keyof typeof TITLES = 'map';
  editMode = false;
  /**
   * Tests are held as objects and not by id, so ticks match only the very objects that the list
   * shows.
   */
  protected readonly ticked = new Set<StoredTest>();
  private isLeaving = false;
  private isTurning = false;
  /** The project, system and site for which the page last chose what it shows. */
  private running?: string;

  constructor() {
    addIcons({ checkmark, chevronForward, clipboardOutline, createOutline });
  }

  ngOnInit(): void {
    fillDates(this.engine);
    this.chooseOwnRecords();
    setDefaultProjectList(this.vars);
    // The view is switched at once, but the newest result can open only when the recordings have
    // been read, which showResults sees to without holding up the page.
    if (this.viewClicked) this.view = 'list';
    void this.showResults();
  }

  /** The page is about the running test, whatever site or system was last looked at. */
  private chooseOwnRecords(): void {
    const { vars } = this;
    const { equipmentKey, siteKey } = vars.projectOf() ?? {};
    // Project 'p1' with system 'e1' and no site gives 'p1,e1,'. A change in any of the three
    // counts as another test.
    const running = [vars.activeProject, equipmentKey, siteKey].join();
    // Only for another test: a site that was added from this page stays chosen, to be filled in, though the test keeps
    // its own.
    if (running !== this.running) {
      // A project of the older layout names no records: what was chosen last counts there.
      if (equipmentKey) [vars.activeEquipment, vars.activeSite] = [equipmentKey, vars.equipment[equipmentKey]?.siteKey];
      // The site named by the project outranks the one its system names, so this has to follow the
      // line above.
      if (siteKey) vars.activeSite = siteKey;
    }
    this.running = running;
    // Filled even for the same test, since the site may have been changed on a page opened from
    // here.
    this.working.fill();
  }

  /** Also on the way back from a page that was opened here. */
  pageShown(): void {
    if (this.vars.activeProject === STAGING) this.engine.visit.noteCustomer();
    this.chooseOwnRecords();
    this.map.begin();
    const { mapState } = this;
    mapState.navigate.subscribe(() => this.viewCustomerInfo());
    mapState.view.subscribe((key) => void this.activate(key));
    mapState.delete.subscribe((key) => void this.deleteSystem(key));
    // The other segments need no map, so it is opened again only where it was showing.
    if (this.view === 'map') void this.viewMap();
  }

  /** However the page is left, also by a tap beside it. */
  pageHidden(): void {
    this.map.end();
    this.keepCustomer();
  }

  private async showResults(): Promise<void> {
    await this.results.read();
    // The first entry is taken for the newest, so testArray has to keep that order. An empty list
    // opens nothing.
    const [newest] = this.results.testArray;
    if (this.viewClicked && newest) await this.testSelected(newest);
  }

  // Segments

  async viewMap(): Promise<void> {
    this.view = 'map';
    await this.map.open(this.map.here, (place) => this.saveGeolocation(place));
  }

  viewList(): void {
    this.view = 'list';
    this.map.removeMap();
  }

  viewCustomerInfo(): void {
    this.view = 'custInfo';
    this.map.removeMap();
    this.working.fill();
    takeProjectAnswers(this.engine);
    // Dates come last, so that those still unset after the project's answers were taken are filled
    // as well.
    fillDates(this.engine);
  }

  async closeModal(result?: unknown): Promise<void> {
    // The flag is not set back, so further calls on this page do nothing, even while the first is
    // still closing it.
    if (this.isLeaving) return;
    this.isLeaving = true;
    await this.navigation.closeModal(result);
  }

  private keepCustomer(): void {
    this.working.copyToSite();
    const { name, email, phone } = this.vars.customer;
    const { address, address2, city, state, zip } = this.vars.location;
    // The arguments go by position: the phone comes last, behind the address, and not next to the
    // email.
    this.engine.saveTemoraryCustomer(name, email, address, address2, city, state, zip, phone);
  }

  // Map

  saveGeolocation(here: MapPlace): void {
    const { mapState, vars } = this;
    // Clearing has to come first, or it would take away the position and the settings written
    // below.
    mapState.clearAllData();
    Object.assign(mapState, { latitude: here.latitude, longitude: here.longitude });
    mapState.placePhone(here, here.found);
    Object.assign(mapState, { mapOnAddPage: true, getTheAddress: true, mapType: 'hybrid' });
    // Pins are set up only if a system is active. The filter that follows keeps those whose system
    // leads to a known site.
    if (vars.activeEquipment) mapState.initPins();
    // A system of today's layout names neither its site nor its project.
    mapState.pins = mapState.pins.filter(({ id }) => vars.sites[vars.equipment[id].siteKey ?? '']);
    // The place can arrive after another segment was chosen. The map data is then up to date, but
    // no map is drawn behind the form or the list.
    if (this.view === 'map') this.map.createMap();
  }

  protected async retryConnect(): Promise<void> {
    await this.map.retry(this.map.here, (place) => this.saveGeolocation(place));
  }

  /**
   * Makes the tapped system the one that is measured. Questions may stand open in the middle, so
   * the active keys change only after they are answered and the situation has been checked again.
   * A system whose project is unknown is ignored.
   */
  private async activate(key: string): Promise<void> {
    const { dialogs, engine, vars } = this;
    const record = vars.equipment[key] ?? {};
    const { projectKey = '', siteKey } = record;
    const project = vars.projects[projectKey];
    if (!project || this.isTurning) return;
    // Remembered from before the questions, to notice afterwards whether the running project
    // changed meanwhile.
    const { activeProject } = vars;
    // A second tap does nothing meanwhile.
    this.isTurning = true;
    const dropsReadings = projectKey !== activeProject && goesOnOtherwise(engine, vars, projectKey);
    // The questions come one after the other: leaveUnit is reached only if no readings would be
    // lost or losing them was accepted. Refusing either leaves everything as it was.
    const leave = async (): Promise<boolean> =>
      (!dropsReadings || (await confirmLosingReadings(engine, dialogs))) &&
      leaveUnit({ dialogs, engine, vars }, projectKey, { key, record });
    // The flag is cleared even when a question fails with an error; otherwise the map would ignore
    // every later tap.
    const hasLeft = await leave().finally(() => (this.isTurning = false));
    if (!hasLeft) return;
    // The project may name no system yet, or another one: what was tapped is what is measured.
    project.equipmentKey = key;
    if (siteKey) linkRecord({ vars }, projectKey, { siteKey });
    // A link may have opened another job while the question stood.
    if (vars.activeProject !== activeProject) return void vars.storeProjectStructure();
    vars.activeEquipment = key;
    if (siteKey) vars.activeSite = siteKey;
    engine.activateProject(projectKey);
    followProject(engine, vars, (name, value) => this.store.set(name, value));
    void vars.storeProjectStructure();
    void this.viewMap();
  }

  private async deleteSystem(key: string): Promise<void> {
    // The map is opened again only after a deletion, which builds the pins anew without the
    // deleted system.
    if (await deleteUnlinked(SYSTEMS, { dialogs: this.dialogs, vars: this.vars }, key)) await this.viewMap();
  }

  // Project information

  protected get site(): SiteRecord | undefined {
    return this.vars.sites[this.vars.activeSite ?? ''];
  }

  /**
   * Undefined for a mode without an entry, such as 'Heat Pump', which the template has to allow
   * for.
   */
  protected get modeEntry() {
    return MODE_ENTRIES.find(({ mode }) => mode === this.vars.mode);
  }

  protected get blocks() {
    return infoBlocks(this.vars.mode);
  }

  async currentModeClicked(mode: string): Promise<void> {
    await this.navigation.push('TestModesPage', { fromProjectInfoSection: true, mode });
  }

  saveSiteName(): void {
    void this.vars.storeProjectStructure();
  }

  async goToSitesPage(): Promise<void> {
    // Awaited, so that the sites page does not open before this has finished.
    await this.vars.setSiteLatLng();
    await this.navigation.push('SitesPage');
  }

  // Results

  protected get projectName(): string {
    return nameOf(this.vars.projectOf());
  }

  /** Whether the project has saved tests. These are listed on its own page, recordings here. */
  protected get hasTests(): boolean {
    return !!this.vars.projectOf()?.tests?.length;
  }

  protected convertToDate(time: unknown): string {
    // The time counts milliseconds and may come as text. Date would try to parse the text
    // '1700000000000' as a written date, so it is made a number first.
    return writeDate(new Date(Number(time)));
  }

  async currentProjectClicked(): Promise<void> {
    await this.navigation.push('ProjectSelectPage');
  }

  async testSelected(test: StoredTest): Promise<void> {
    const { engine, navigation, vars } = this;
    const { test_id, test_name, testInfo, timestamp_created, type = '' } = test;
    // Without a record of details there is nothing to open, and the tap has no effect.
    if (!isRecord(testInfo)) return;
    // Two of the pages below receive only testInfo, so what identifies the test is written into
    // it. This changes the listed object itself, not a copy.
    Object.assign(testInfo, { test_id, test_name, timestamp_created, type });
    if (type === 'Evacuation') await navigation.push('TestPage', { obj: testInfo, record_id: '' });
    if (type === 'Electrical') await navigation.push('DezoradTestPage', { data: testInfo });
    if (type === 'A/C System Snapshot' || type === 'A/C Pulsaro')
      await openSavedTest({ engine, navigation, vars }, vars.activeProject ?? '', test);
  }

  /**
   * Ticks are dropped in both directions, so none made earlier can slip into a later deletion.
   */
  setEditMode(): void {
    this.editMode = !this.editMode;
    this.ticked.clear();
  }

  protected tick(test: StoredTest): void {
    // Set.delete tells whether the test was in the set: a ticked test is thereby unticked, and
    // only one that was not ticked is added.
    if (!this.ticked.delete(test)) this.ticked.add(test);
  }

  async deleteOne(test: StoredTest): Promise<void> {
    if (await this.confirm('Delete Record', 'Are you sure you want to delete this record?')) await this.remove([test]);
  }

  async deleteSelected(): Promise<void> {
    if (!(await this.confirm('Delete Records', 'Are you sure you want to delete the selected measurements?'))) return;
    await this.remove([...this.ticked]);
    // Reached only after a Yes, this ends the edit mode and clears the ticks. After a No both
    // stay, so the choice can still be changed.
    this.setEditMode();
  }

  private async remove(tests: readonly StoredTest[]): Promise<void> {
    // Awaited first: if removing the recordings fails, forgetTests is not reached.
    await this.results.remove(tests);
    forgetTests(this, this.vars.activeProject ?? '', tests);
  }

  private async confirm(title: string, question: string): Promise<boolean> {
    // Any answer other than 'Yes' counts as a refusal.
    return (await this.dialogs.ask(title, question, ['No', 'Yes'], { in: 'message' })) === 'Yes';
  }

  /** Ends the run, whose tests become a record of their own. */
  async finishTests(): Promise<void> {
    const { engine, results, vars } = this;
    const project = vars.projectOf();
    // Set before the return below, so a run without recordings is marked complete too.
    if (project) project.type = 'complete';
    if (results.testArray.length === 0 || !['VOZPage', 'HomePage'].includes(vars.homePage)) return;
    results.testArray = [];
    if (vars.homePage === 'VOZPage') {
      // Set before saving, so that the engine already counts as finished when saveData runs. From
      // HomePage nothing is saved here; the list is emptied and the map shown.
      engine.testsComplete = true;
      await engine.saveData();
    }
    await this.viewMap();
  }
}
