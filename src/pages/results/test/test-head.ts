import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';
import type { SavedTest } from '../../../providers/reports/report-records';

/** The name of a saved test, which can be changed, and its notes. */
@Component({
  selector: 'zv-test-head',
  imports: [IonButton, Icon],
  template: `
    <label class="zv-row">
      Title
      <input
        #name
        class="zv-entry"
        autocomplete="off"
        [value]="test().test_name ?? ''"
        (input)="test().test_name = name.value"
        (blur)="renamed.emit(name.value)"
      />
    </label>
    @if (hint(); as text) {
      <p>{{ text }}</p>
    } @else if (test().notes) {
      <button type="button" class="zv-row" aria-label="Edit notes" (click)="noted.emit()">
        <span class="zv-row-label notes"><b>Notes:</b>{{ test().notes }}</span>
        <zv-icon class="zv-row-end" name="create-outline" aria-hidden="true" />
      </button>
    } @else {
      <div class="action">
        <ion-button expand="block" fill="outline" (click)="noted.emit()">Add Notes</ion-button>
      </div>
    }
  `,
  styles: `
    label {
      gap: 14px;
    }
    p {
      margin: 0;
      padding: 20px var(--zv-inner);
      text-align: center;
    }
    .action {
      padding: 10px 12px;
    }
    .action ion-button {
      margin: 0;
    }
    .notes {
      padding-block: 8px;
      white-space: pre-line;
    }
    .notes b {
      display: block;
      color: var(--zv-ink-2);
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

  constructor() {
    addIcons({ createOutline });
  }
}
