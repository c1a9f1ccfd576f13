/*
 * Hands a name and notes down to two rows and passes their events up unchanged; it stores nothing
 * itself, so whoever uses the card has to take over a new name and open the notes.
 */
import { Component, input, output } from '@angular/core';
import { NameRow } from '../../../components/rows/name-row';
import { NotesRow } from '../../../components/rows/notes-row';

/** The name of something saved, and its notes. */
@Component({
  selector: 'zv-name-card',
  imports: [NameRow, NotesRow],
  template: `
    <zv-name-row label="Title" [name]="name() ?? ''" (typed)="nameChange.emit($event)" (left)="left.emit($event)" />
    <zv-notes-row [notes]="notes()" (edit)="edit.emit()" />
  `,
  host: { class: 'zv-card' },
})
export class NameCard {
  readonly name = input<string>();
  readonly notes = input<string>();

  /** Emitted at every key. */
  readonly nameChange = output<string>();
  readonly left = output<string>();
  readonly edit = output<void>();
}
