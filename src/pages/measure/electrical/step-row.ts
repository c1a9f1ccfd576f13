/*
 * Draws one captured step as a button that shows the label, the instruments' names and the text of
 * the reading handed in. It keeps no state: a tap only emits chosen, and the highlight follows
 * isCurrent in the next reading.
 */
import { Component, input, output } from '@angular/core';
import { RowLabel } from '../../../components/rows/row-label';
import { SourceBadge } from '../../../components/rows/source-badge';
import type { ShownStep } from './readings';

/** One step of the guided capture. A tap measures it next. */
@Component({
  selector: 'zv-step-row',
  imports: [RowLabel, SourceBadge],
  template: `
    <button
      type="button"
      class="zv-row measured"
      [class.current]="reading().isCurrent"
      [attr.aria-current]="reading().isCurrent ? 'step' : null"
      (click)="chosen.emit()"
    >
      <zv-row-label [label]="label()"><zv-source-badge [source]="reading().sources" /></zv-row-label>
      <span class="zv-row-value" [class.zv-reading]="isNumber()">{{ reading().text }}</span>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      color: inherit;
      font: inherit;
      text-align: start;
    }
  `,
})
export class StepRow {
  readonly label = input.required<string>();
  readonly reading = input.required<ShownStep>();
  readonly chosen = output<void>();

  /**
   * The text is parsed back into a number: '--', which stepReading gives for NaN, fails and goes
   * without the zv-reading class.
   */
  protected isNumber(): boolean {
    return !Number.isNaN(Number(this.reading().text));
  }
}
