import { Component, inject, type OnInit } from '@angular/core';
import { SubmitPage } from '../../../components/frame/submit-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { ProjectRecords } from '../../../providers/global-vars/project-records';
import { Navigation } from '../../../providers/navigation/navigation';

/** The editor of notes: those of a project, which it stores, or those of whoever opened it, to whom it gives the text. */
@Component({
  selector: 'page-notes',
  imports: [SubmitPage],
  template: `
    <zv-submit-page title="Notes" [inFooter]="true" (submitted)="submit()">
      <textarea
        #text
        class="zv-entry"
        aria-label="Notes"
        placeholder="Type here"
        autocapitalize="sentences"
        [value]="notes"
        (input)="notes = text.value"
      ></textarea>
    </zv-submit-page>
  `,
  styles: `
    textarea {
      display: block;
      width: 100%;
      min-height: 40vh;
      line-height: 1.4;
    }
  `,
})
export class NotesPage implements OnInit {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);

  // Navigation parameters
  type?: 'project';
  /** The project's key. */
  id = '';
  notes = '';

  ngOnInit(): void {
    if (this.type === 'project') this.notes = this.vars.projects[this.id]?.notes ?? '';
  }

  async submit(): Promise<void> {
    const { id, notes, vars } = this;
    if (this.type === 'project') new ProjectRecords(vars, id).write('project.notes', notes);
    void vars.storeProjectStructure();
    await this.navigation.leave(notes);
  }
}
