/*
 * Lists the projects of the active system and lets the user open, add or delete one. Opening and
 * adding both end in `turnTo`, which closes the hub, applies the change, refreshes the display and
 * leaves the page. Opening may first ask about readings that would be lost, and a refusal leaves
 * everything as it was. Deleting stays on the page and reads the list again.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { add, fileTrayOutline } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { RecordList } from '../../../components/map/record-list';
import { confirmLosingReadings } from '../../../providers/engine/visit/gather-held';
import { writeDate } from '../../../providers/global-vars/dates';
import { nameOf } from '../../../providers/global-vars/new-records';
import { STAGING } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import { placeSite } from '../../../providers/project-template/start/new-project';
import { modeOf } from '../../../providers/project-template/start/open-test';
import { followProject, goesOnOtherwise } from '../../../providers/project-template/start/change-mode';
import { OpenHub } from '../../project/open-hub';
import { injectStartServices } from '../../project/start-services';
import { addProject, chooseProject, deleteProject, otherProjects } from './system-projects';

/** The projects of the active system, as the older layout keeps them. */
@Component({
  selector: 'page-project-select',
  imports: [IonContent, IonHeader, Icon, Note, PageHeader, RecordList],
  template: `
    <ion-header>
      <zv-page-header title="Project Select">
        <button end type="button" class="zv-bar-button" aria-label="Add Project" (click)="addProject()">
          <zv-icon name="add" aria-hidden="true" />
        </button>
      </zv-page-header>
    </ion-header>
    <ion-content>
      <div class="zv-form">
        @if (projects.length) {
          <zv-record-list
            class="zv-card"
            [records]="projects"
            [locked]="isQuickTests"
            (pick)="projectSelected($event)"
            (act)="deleteOne($event)"
          >
            <ng-template let-key>
              <span class="zv-row-label"
                >{{ nameOf(vars.projects[key]) }}<small>{{ vars.projects[key]?.timestamp }}</small></span
              >
            </ng-template>
          </zv-record-list>
        } @else {
          <zv-note icon="file-tray-outline" text="No Projects Available" />
        }
      </div>
    </ion-content>
  `,
  styles: 'small { display: block; }',
})
export class ProjectSelectPage implements OnInit {
  private readonly services = injectStartServices();
  protected readonly vars = this.services.vars;
  private readonly engine = this.services.engine;
  private readonly dialogs = this.services.dialogs;
  private readonly navigation = inject(Navigation);
  private readonly hub = inject(OpenHub);

  /**
   * The list takes this as its test for locked rows; it holds for the staging project alone.
   */
  protected readonly isQuickTests = (key: string): boolean => key === STAGING;
  protected readonly nameOf = nameOf;
  /**
   * Keys into `vars.projects`, not the records. It is a copy that doesn't follow changes, so it is
   * read again after a deletion.
   */
  protected projects: string[] = [];

  constructor() {
    // Registered under names with hyphens: `fileTrayOutline` answers to "file-tray-outline", which
    // the note asks for.
    addIcons({ add, fileTrayOutline });
  }

  ngOnInit(): void {
    const project = this.vars.projectOf();
    // An active project with a missing or empty timestamp gets the current date; an existing one
    // is kept.
    if (project) project.timestamp ||= writeDate(new Date());
    this.projects = otherProjects(this.vars);
  }

  protected async projectSelected(key: string): Promise<void> {
    const { engine, vars } = this;
    // A key without a record counts as an empty project: it has no system, and its mode falls back
    // to the current one.
    const next = vars.projects[key] ?? {};
    // Another system or mode must not take over the readings.
    const isOther = next.equipmentKey !== vars.projectOf()?.equipmentKey || (modeOf(next) ?? vars.mode) !== vars.mode;
    // Readings taken while the staging project is active are kept, even when the chosen project
    // has another system or mode.
    const dropsReadings = isOther && vars.activeProject !== STAGING;
    // The question can also come when nothing is dropped here, if `goesOnOtherwise` says so for
    // this project.
    const isAsked = dropsReadings || goesOnOtherwise(engine, vars, key);
    // Must come before `turnTo`: after a refusal the hub is still open and the active project
    // unchanged.
    if (isAsked && !(await confirmLosingReadings(engine, this.dialogs))) return;
    await this.turnTo(() => {
      // The readings go while the previous project is still the active one.
      if (dropsReadings) {
        engine.resetDataHeating();
        engine.resetData();
      }
      chooseProject(vars, key);
      // Gets no key, so the project has to be chosen before this call. The callback stores the
      // settings that it hands over by name.
      followProject(engine, vars, (name, mode) => this.services.store.set(name, mode));
    });
  }

  protected async deleteOne(key: string): Promise<void> {
    const question = 'Are you sure you want to delete this project?';
    // Any answer but "Yes" keeps the project, also one that comes from closing the dialog without
    // a choice.
    if ((await this.dialogs.ask('Delete Project', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    deleteProject(this.vars, key);
    this.projects = otherProjects(this.vars);
  }

  protected async addProject(): Promise<void> {
    const name = await this.dialogs.askText('Enter a new project name', 'Project Name', 'Submit');
    // Only null ends it here; an empty text goes on as a name.
    if (name === null) return;
    // `addProject` without `this` is the imported function, not this method. It runs inside the
    // callback, so no project is created until the hub has closed, and its result goes straight to
    // `placeSite`.
    await this.turnTo(() => placeSite(this.services, addProject(this.services, name, new Date())));
  }

  /** Closes the hub first: the pages on the Project tab belong to the previous project. */
  private async turnTo(change: () => void): Promise<void> {
    // There may be no hub to close; then the change follows at once. If closing fails, the change
    // isn't made.
    await this.hub.close?.();
    change();
    // After the change, so that the display is set for the new project and not for the one left
    // behind.
    this.engine.setActiveDisplay();
    this.vars.returnToTestListFunction();
    // Last, when the new project is in place for the page that appears next.
    await this.navigation.leave();
  }
}
