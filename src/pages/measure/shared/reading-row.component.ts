/*
 * Binds one reading row to the shared value row and passes what the user types back to it. The row
 * object holds the state and the rules, so the component keeps none of its own. When the row has a
 * note, the template shows that as the value and withholds kind, display kind and engine, so the
 * text is not treated as a number.
 */
import { Component, inject, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { calculator } from 'ionicons/icons';
import type { SaveOn } from '../../../components/entries/unit-entry';
import { Icon } from '../../../components/icons/icon';
import { ValueRow } from '../../../components/rows/value-row';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { ReadingRow } from './reading-row';

/** Draws a reading. A derived one carries a calculator. */
@Component({
  selector: 'zv-reading-row',
  imports: [Icon, ValueRow],
  template: `
    <zv-value-row
      [label]="row().look.label"
      [unit]="row().unit"
      [kind]="row().note ? undefined : row().look.kind"
      [whole]="row().look.whole"
      [shownAs]="row().note ? undefined : row().look.shownAs"
      [units]="row().note ? undefined : engine"
      [value]="row().note ?? row().value"
      [source]="row().source"
      [known]="row().look.known"
      [measured]="!row().note"
      [readOnly]="row().readOnly"
      [placeholder]="row().look.placeholder"
      [required]="row().paths"
      [saveOn]="saveOn()"
      (changed)="take($event)"
      (left)="row().leave()"
    >
      @if (row().calculated) {
        <zv-icon class="zv-row-end" name="calculator" role="img" aria-label="Calculated" />
      }
    </zv-value-row>
  `,
  styles: ':host { display: block; }',
})
export class ReadingRowComponent {
  protected readonly engine = inject(RAVAzedavo);

  readonly row = input.required<ReadingRow<string>>();
  /**
   * By default a typed value is handed over when the entry is left.
   */
  readonly saveOn = input<SaveOn>('leave');

  constructor() {
    // The template asks for this icon by its name, so it has to be registered under that name
    // first.
    addIcons({ calculator });
  }

  /**
   * Takes a typed reading, unless an instrument has supplied one since the user began to type: that one shows once he
   * leaves the entry.
   */
  protected take(typed: number | null): void {
    if (!this.row().readOnly) this.row().saveData(typed);
  }
}
