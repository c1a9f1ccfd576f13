import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';

/** The name of something saved, and the way to its notes. */
@Component({
  selector: 'zv-name-card',
  imports: [IonButton, Icon],
  template: `
    <label class="zv-row">
      Title
      <input
        #field
        class="zv-entry"
        autocomplete="off"
        [value]="name() ?? ''"
        (input)="nameChange.emit(field.value)"
        (blur)="left.emit(field.value)"
      />
    </label>
    @if (notes() && showsNotes()) {
      <button type="button" class="zv-row" aria-label="Edit Notes" (click)="edit.emit()">
        <span class="zv-row-label">{{ notes() }}</span>
        <zv-icon class="zv-row-end" name="create-outline" aria-hidden="true" />
      </button>
    } @else {
      <div>
        <ion-button expand="block" fill="outline" (click)="edit.emit()">{{
          notes() ? 'Edit Notes' : 'Add Notes'
        }}</ion-button>
      </div>
    }
  `,
  styles: `
    label {
      gap: 14px;
    }
    .zv-row-label {
      padding-block: 8px;
      white-space: pre-line;
      text-wrap: wrap;
    }
    div {
      padding: 10px 12px;
    }
    ion-button {
      margin: 0;
    }
  `,
  host: { class: 'zv-card' },
})
export class NameCard {
  readonly name = input<string>();
  readonly notes = input<string>();
  /** The notes stand in place of their button. */
  readonly showsNotes = input(false);

  /** At every key. */
  readonly nameChange = output<string>();
  readonly left = output<string>();
  readonly edit = output<void>();

  constructor() {
    addIcons({ createOutline });
  }
}
