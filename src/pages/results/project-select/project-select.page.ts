import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { add, fileTrayOutline } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { RecordList } from '../../../components/map/record-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { writeDate } from '../../../providers/global-vars/dates';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { nameOf } from '../../../providers/global-vars/new-records';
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
  protected readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);

  protected readonly nameOf = nameOf;
  protected projects: string[] = [];

  constructor() {
    addIcons({ add, fileTrayOutline });
  }

  ngOnInit(): void {
    const project = this.vars.projectOf();
    if (project) project.timestamp ||= writeDate(new Date());
    this.projects = otherProjects(this.vars);
  }

  protected async projectSelected(key: string): Promise<void> {
    chooseProject(this.vars, key);
    await this.navigation.leave();
  }

  protected async deleteOne(key: string): Promise<void> {
    const question = 'Are you sure you want to delete this project?';
    if ((await this.dialogs.ask('Delete Project', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    deleteProject(this.vars, key);
    this.projects = otherProjects(this.vars);
  }

  protected async addProject(): Promise<void> {
    const name = await this.dialogs.askText('Enter a new project name', 'Project Name', 'Submit');
    if (name === null) return;
    addProject({ vars: this.vars, engine: this.engine }, name, new Date());
    await this.navigation.leave();
  }
}
