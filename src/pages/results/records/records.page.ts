/*
 * Lists the keys of the projects, newest change first, and changes the projects in the shared
 * GlobalVars directly. The page keeps its own array of keys, so each deletion or new project has
 * to update that as well. In edit mode a tap marks a row instead of opening it, and the marks are
 * what deleteSelected works on. Deleting and creating both wait for a confirmation before they
 * touch a record.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { checkbox, checkmark, chevronForward, fileTrayOutline, pencil, squareOutline } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { RecordList } from '../../../components/map/record-list';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { readDate, writeDate } from '../../../providers/global-vars/dates';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { newProjectRecords } from '../../../providers/global-vars/new-records';
import { defaultEquipment, defaultSite } from '../../../providers/global-vars/record-defaults';
import { STAGING } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import { newestFirst, removeProject } from './project-list';

/** Every project of the phone, to open, to delete, alone or several, and to begin. */
@Component({
  selector: 'page-records',
  imports: [IonButton, IonContent, IonFooter, IonHeader, Icon, Note, PageHeader, RecordList],
  templateUrl: './records.page.html',
  styleUrl: './records.page.css',
})
export class RecordsPage implements OnInit {
  protected readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly dialogs = inject(Dialogs);

  protected recordsArray: string[] = [];
  /**
   * Decides what a tap on a row does; change it through setEditMode, which also clears the marks.
   */
  protected editMode = false;
  /** The keys of the marked rows. */
  protected readonly selection = new Set<string>();

  constructor() {
    addIcons({ checkbox, checkmark, chevronForward, fileTrayOutline, pencil, squareOutline });
  }

  ngOnInit(): void {
    this.sortArray();
  }

  private sortArray(): void {
    this.recordsArray = newestFirst(this.vars.projects);
  }

  /**
   * An arrow function, so it keeps its this when it is passed on as a value. The staging project
   * is not shown as active even when it is.
   */
  protected readonly isActive = (key: string): boolean => key === this.vars.activeProject && key !== STAGING;

  protected convertToDate(text = ''): string {
    const date = readDate(text);
    // A text that cannot be read as a date is shown as it stands, and a missing one as nothing.
    return date ? writeDate(date) : text;
  }

  protected recordSelected(key: string): void {
    if (!this.editMode) void this.navigation.push('ProjectPage', { project: key });
    else if (!this.selection.delete(key)) this.selection.add(key);
  }

  /**
   * Called without an argument it switches to the other mode. The marks go either way, so none is
   * left over from the last time.
   */
  protected setEditMode(on = !this.editMode): void {
    this.editMode = on;
    this.selection.clear();
  }

  protected async deleteOne(key: string): Promise<void> {
    const question = 'Are you sure you want to delete this record?';
    if ((await this.dialogs.ask('Delete Record', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Runs first, because it may choose another active project or set up the default one.
    removeProject(this.vars, key);
    this.selection.delete(key);
    // Filtering keeps the order of the remaining rows without sorting again.
    this.recordsArray = this.recordsArray.filter((other) => other !== key);
    // After the last project has gone, removeProject has set up the default one, which is not in
    // the array yet.
    if (!this.recordsArray.length) this.sortArray();
  }

  protected async deleteSelected(): Promise<void> {
    const question = 'Are you sure you want to delete selected records?';
    if ((await this.dialogs.ask('Delete Records', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    // Collected before edit mode ends, as that clears the selection.
    const marked = this.recordsArray.filter((key) => this.selection.has(key));
    this.setEditMode(false);
    for (const key of marked.reverse()) await this.deleteOne(key);
  }

  protected async createNew(): Promise<void> {
    const question = 'Do you want to make a new project?';
    if ((await this.dialogs.ask('New', question, ['No', 'Yes'], { in: 'message' })) !== 'Yes') return;
    const name = await this.dialogs.askText('New', 'Project', 'Confirm', 'Enter a name for the project');
    // Only null ends it here; an empty text would go on as the name.
    if (name === null) return;
    const { vars } = this;
    // Both keys are drawn first, since the project's record refers to its site and its system by
    // them.
    const [siteKey, equipmentKey] = [vars.newKey(), vars.newKey()];
    vars.sites[siteKey] = defaultSite();
    // The nominal tonnage stands after the defaults, so it replaces theirs.
    vars.equipment[equipmentKey] = { ...defaultEquipment(), tonnage_nominal: '' };
    vars.activeProject = newProjectRecords(vars, { name, siteKey, equipmentKey }, new Date()).key;
    // Neither the site nor the system that was active before stays so beside the new project.
    vars.activeSite = vars.activeEquipment = '';
    void vars.storeProjectStructure();
    // The new project has to be put into the array of keys, which does not follow the map by
    // itself.
    this.sortArray();
  }
}
