/*
 * Lists the stored projects, opens or deletes them, and can show them as pins on a map. The list
 * and the pins are both derived from the shared records, so each change to those is followed by
 * building them anew. Rows and pins lead to the same methods for opening and deleting, and both
 * ways of deleting end in one private method that spares the active project. On its first start
 * the page goes straight on to the active project, and it does so again when a new project is
 * announced.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import {
  add,
  arrowForward,
  checkmarkCircle,
  flag,
  flagOutline,
  informationCircle,
  personCircleOutline,
  syncOutline,
  timerOutline,
  trash,
} from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { MapArea } from '../../../components/map/map-area';
import { mapHost } from '../../../components/map/map-host';
import { RecordList } from '../../../components/map/record-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STAGING, TEMP } from '../../../providers/global-vars/records';
import { LOCATION_PROVIDER } from '../../../providers/location/location.provider';
import { MAP_STATE } from '../../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { projectPins } from './project-pins';
import { SIGNS, signOf } from './project-signs';

const IN_USE =
  'Projects cannot be deleted if they are active. To deactivate, go to the Project tab and hit the back button at the top left until you have exited the project.';
/**
 * Stands in where the map's open and retry want an asynchronous step first and this page has none.
 */
const nowhere = async (): Promise<void> => undefined;

/** All that was ever measured with this phone: its projects, as a list and on a map. */
@Component({
  selector: 'page-projects',
  imports: [
    IonButton,
    IonContent,
    IonHeader,
    Icon,
    IonIcon,
    IonSegment,
    IonSegmentButton,
    IonToolbar,
    MapArea,
    PageHeader,
    RecordList,
  ],
  templateUrl: './projects.page.html',
  styleUrl: './projects.page.css',
})
export class ProjectsPage implements OnInit, PageHooks {
  protected readonly vars = inject(GlobalVars);
  private readonly mapState = inject(MAP_STATE);
  private readonly location = inject(LOCATION_PROVIDER);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);

  protected readonly map = mapHost();
  protected readonly signs = Object.values(SIGNS);
  protected readonly signOf = signOf;
  view: 'list' | 'map' = 'list';
  /** The newest first. */
  projectList: string[] = [];

  constructor() {
    addIcons({
      add,
      arrowForward,
      checkmarkCircle,
      flag,
      flagOutline,
      informationCircle,
      personCircleOutline,
      syncOutline,
      timerOutline,
      trash,
    });
    this.listProjects();
    // Without an argument, takeUntilDestroyed needs an injection context, so the subscription has
    // to be made in the constructor. It lasts as long as the page, hidden or not.
    this.vars.createProjectObservable.pipe(takeUntilDestroyed()).subscribe(() => void this.showNewProject());
  }

  ngOnInit(): void {
    this.showActiveProject();
  }

  pageShown(): void {
    this.map.begin();
    this.mapState.delete.subscribe((key) => void this.deleteOne(key));
    this.mapState.view.subscribe((key) => this.projectSelected(key));
    // Projects may have been added, deleted or made active on other pages since the list was last
    // built.
    this.listProjects();
    // The rows' signs follow from what is stored.
    void this.vars.storeProjectStructure();
    if (this.view === 'map') this.setMapPins();
  }

  pageHidden(): void {
    this.location.stopWatchingLocation();
    this.map.end();
  }

  protected readonly isActive = (key: string): boolean => key === this.vars.activeProject && key !== STAGING;
  /**
   * Differs from isActive for the quick tests: when STAGING is active, isActive gives false but
   * isKept true.
   */
  protected readonly isKept = (key: string): boolean => key === this.vars.activeProject || key === STAGING;

  private listProjects(): void {
    // Object.keys gives keys that aren't whole numbers in the order they were added, so reversing
    // puts the newest first. The scratch project under TEMP isn't listed.
    this.projectList = Object.keys(this.vars.projects)
      .filter((key) => key !== TEMP)
      .reverse();
  }

  private showActiveProject(): void {
    const { activeProject = '', projects } = this.vars;
    // The active key may be unset or name a project without a record; the list stays in view then.
    if (projects[activeProject]) this.projectSelected(activeProject);
  }

  private async showNewProject(): Promise<void> {
    // Must be finished before the project's page is pushed, so that the page lands on top of the
    // list.
    await this.navigation.returnToStart('results');
    this.showActiveProject();
  }

  protected projectSelected(key: string): void {
    void this.navigation.push('ProjectPage', { project: key });
  }

  protected openModal(): void {
    void this.navigation.modal('AboutPage', { modal: true });
  }

  protected toTests(): void {
    void this.navigation.selectTab('project');
  }

  protected async deleteOne(key: string): Promise<void> {
    // Answers before any question is asked. remove() checks again, since another project can
    // become active while the dialog is open.
    if (key === this.vars.activeProject) return this.dialogs.tell('Project is Active', IN_USE, 'OK', { in: 'message' });
    const question = 'Are you sure you want to delete this record?';
    if ((await this.dialogs.ask('Delete Record', question, ['No', 'Yes'], { in: 'message' })) === 'Yes')
      this.remove([key]);
  }

  protected async deleteSyncedProjects(): Promise<void> {
    const question = 'Are you sure you want to delete synced records from your device?';
    if ((await this.dialogs.ask('Delete Records', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    const { vars } = this;
    // Pages may not have stored their edits yet, which would be missed here.
    await vars.storeProjectStructure();
    // Being synced isn't enough: of two synced projects of which one is completed, only that one
    // goes. The quick tests are left out even if they are synced.
    const synced = Object.keys(vars.projects).filter((key) => key !== STAGING && vars.isSynced(key));
    this.remove(synced.filter((key) => vars.projects[key].completed));
  }

  /** Deletes projects, but not their sites and systems. One that has become active during the question stays. */
  private remove(keys: string[]): void {
    const gone = keys.filter((key) => key !== this.vars.activeProject);
    // Saves storing and redrawing when the only key was that of the active project.
    if (gone.length === 0) return;
    for (const key of gone) delete this.vars.projects[key];
    void this.vars.storeProjectStructure();
    this.listProjects();
    if (this.view === 'map') this.setMapPins();
  }

  protected viewList(): void {
    this.view = 'list';
    this.location.stopWatchingLocation();
    this.map.removeMap();
  }

  protected async viewMap(): Promise<void> {
    this.view = 'map';
    // The pins are handed over as a callback, to be set when the map is ready for them; view is
    // already 'map' by then.
    await this.map.open(nowhere, () => this.setMapPins());
  }

  protected async retryConnect(): Promise<void> {
    await this.map.retry(nowhere, () => this.setMapPins());
  }

  private setMapPins(): void {
    const { mapState } = this;
    // Read before clearAllData, so that the user's position and zoom can be put back if the map is
    // already open.
    const { latitude, longitude, zoom } = mapState;
    mapState.clearAllData();
    for (const pin of projectPins(this.vars)) mapState.addPin(pin);
    mapState.bottomBar = true;
    mapState.mapType = 'hybrid';
    mapState.mapDisplayType = 'projects';
    // A map that is open already stays where the user has moved it.
    if (this.map.shown) return void Object.assign(mapState, { latitude, longitude, zoom });
    // projectPins follows the order of the records, so the last pin is that of the newest project
    // with a place, and a new map starts there. Without pins the position is left alone.
    const last = mapState.pins.at(-1);
    if (last) Object.assign(mapState, { latitude: last.latitude, longitude: last.longitude });
    mapState.zoomWithLocation = false;
    this.map.createMap();
    // Reached only for a newly made map; viewList and pageHidden end the watch.
    this.location.watchLocation();
  }
}
