import { Component, input, output } from '@angular/core';
import { NameRow } from '../rows/name-row';
import { NotesRow } from '../rows/notes-row';
import type { SavedTest } from '../../providers/reports/report-records';

/** The name of a saved test, which can be changed, and its notes. */
@Component({
  selector: 'zv-test-head',
  imports: [NameRow, NotesRow],
  template: `
    <zv-name-row
      label="Title"
      [name]="test().test_name ?? ''"
      (typed)="test().test_name = $event"
      (left)="renamed.emit($event)"
    />
    @if (hint(); as text) {
      <p>{{ text }}</p>
    } @else {
      <zv-notes-row [notes]="test().notes" (edit)="noted.emit()" />
    }
    <ng-content />
  `,
  styles: `
    p {
      margin: 0;
      padding: 20px var(--zv-inner);
      text-align: center;
    }
  `,
  host: { class: 'zv-card' },
})
export class TestHead {
  /** What is typed goes into it at once. */
  readonly test = input.required<SavedTest>();
  /** Stands in the place of the notes. */
  readonly hint = input<string>();

  /** The name, when its entry is left. */
  readonly renamed = output<string>();
  /** The notes are to be edited. */
  readonly noted = output<void>();
}
