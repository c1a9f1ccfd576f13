import { Component, inject, type OnDestroy, type OnInit } from '@angular/core';
import { SubmitPage } from '../../../components/frame/submit-page';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { ProjectRecords } from '../../../providers/global-vars/project-records';
import { linesTogether } from '../../../providers/global-vars/storing/lines-together';
import { sumsOfLines } from '../../../providers/global-vars/storing/marks';
import { Navigation } from '../../../providers/navigation/navigation';

/** ms after the last letter. */
const ENTRY_PAUSE = 500;

/**
 * The editor of notes: either a project's, which it stores itself, or those of the page that opened it, which gets the
 * text. What is typed is kept, however the page is left.
 */
@Component({
  selector: 'page-notes',
  imports: [SubmitPage],
  template: `
    <zv-submit-page title="Notes" [inFooter]="true" (submitted)="submit()">
      <div class="zv-grows" [attr.data-text]="notes">
        <textarea
          #text
          class="zv-entry"
          aria-label="Notes"
          placeholder="Type here"
          autocapitalize="sentences"
          [value]="notes"
          (input)="edit(text.value)"
          (change)="keepNow()"
        ></textarea>
      </div>
    </zv-submit-page>
  `,
  styles: `
    textarea {
      min-height: 40vh;
    }
  `,
})
export class NotesPage implements OnInit, OnDestroy {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);

  // Navigation parameters
  type?: 'project';
  /** The project's key. */
  id = '';
  notes = '';
  /** From the page that opened this one: takes the text while it is being typed. */
  keep?: (notes: string) => void;

  private pause?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    const { id, type, vars } = this;
    if (type !== 'project') return;
    let before = (this.notes = vars.projects[id]?.notes ?? '');
    this.keep = (notes) => {
      // Lines that a sync has brought meanwhile stay.
      const both = linesTogether(vars.projects[id]?.notes, notes, sumsOfLines(before));
      before = notes;
      new ProjectRecords(vars, id).write('project.notes', both);
      void vars.storeProjectStructure();
    };
  }

  ngOnDestroy(): void {
    this.keepNow();
  }

  protected edit(notes: string): void {
    this.notes = notes;
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.keepNow(), ENTRY_PAUSE);
  }

  protected keepNow(): void {
    if (this.pause === undefined) return;
    clearTimeout(this.pause);
    this.pause = undefined;
    this.keep?.(this.notes);
  }

  async submit(): Promise<void> {
    this.keepNow();
    void this.vars.storeProjectStructure();
    await this.navigation.leave(this.notes);
  }
}
