import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { chevronForward, createOutline } from 'ionicons/icons';
import { Icon } from '../icons/icon';

/** The notes of something saved, or another text that is edited on a page of its own, or the way to the first one. */
@Component({
  selector: 'zv-notes-row',
  imports: [Icon, IonButton],
  template: `
    @if (notes()) {
      <button type="button" class="zv-row" [attr.aria-label]="'Edit ' + label() + ': ' + notes()" (click)="edit.emit()">
        <span class="zv-row-label"
          ><b>{{ label() }}:</b>{{ notes() }}</span
        >
        <zv-icon class="zv-row-end" [name]="icon()" aria-hidden="true" />
      </button>
    } @else {
      <ion-button expand="block" fill="outline" (click)="edit.emit()">{{ add() }}</ion-button>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .zv-row-label {
      padding-block: 8px;
      white-space: pre-line;
      text-wrap: wrap;
    }
    b {
      display: block;
      color: var(--zv-ink-2);
    }
    ion-button {
      margin: 10px 12px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotesRow {
  readonly notes = input<string | null>();
  readonly label = input('Notes');
  /** The button's text while there is nothing. */
  readonly add = input('Add Notes');
  readonly icon = input('create-outline');
  readonly edit = output<void>();

  constructor() {
    addIcons({ chevronForward, createOutline });
  }
}
