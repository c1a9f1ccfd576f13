/*
 * Shows options as one joined bar of radio buttons and reports the value of the one that is
 * tapped. The options are first brought into one form with a value and a text, and the place of
 * the current value among them decides which button is marked. The row keeps no choice of its own:
 * a tap only emits, and the mark moves once the parent passes a new `value` in.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import type { Loose } from '../../providers/engine/formulas/presence';
import { type ChoiceOption, chosen, toChoice } from '../entries/choices';
import { FieldMarks } from '../entries/field-marks';

/** Two or three choices side by side. Every tap is told, also one on what is chosen already. */
@Component({
  selector: 'zv-segment-row',
  template: `
    @if (label(); as text) {
      <div class="label zv-row-label">{{ text }}</div>
    }
    <div class="choices" role="radiogroup" [attr.aria-label]="label()">
      @for (choice of choices(); track choice.value) {
        <button
          type="button"
          role="radio"
          [attr.aria-checked]="$index === current()"
          (click)="valueChange.emit(choice.value)"
        >
          {{ choice.text }}
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: 10px 12px;
    }
    .label {
      margin: 0 4px 8px;
    }
    .choices {
      display: flex;
      min-height: 48px;
      border: 2px solid var(--ion-color-primary);
      border-radius: 12px;
      background: #ffffff;
      overflow: hidden;
    }
    button {
      flex: 1 1 0;
      min-width: min-content;
      min-height: 44px;
      padding: 4px 6px;
      border: 0;
      background: transparent;
      color: var(--ion-color-primary);
      font: inherit;
      /* They share a line, also in the largest texts. */
      font-size: min(17px, 20px / var(--zv-text-scale, 1));
      font-weight: 600;
    }
    button[aria-checked='true'] {
      background: var(--ion-color-primary);
      color: #ffffff;
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-warning);
      outline-offset: -3px;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SegmentRow<T extends Loose> {
  readonly label = input<string>();
  readonly value = input<Loose>();
  readonly options = input.required<readonly ChoiceOption<T>[]>();
  readonly valueChange = output<T>();

  /**
   * The template tracks the buttons by `choice.value`, so two options should not share a value.
   */
  protected readonly choices = computed(() => this.options().map((option) => toChoice<T>(option)));
  /**
   * A place in `choices`, not a value, since the template compares it with `$index`: 1 marks the
   * second button, and a result that is no button's place leaves them all unmarked.
   */
  protected readonly current = computed(() => chosen(this.choices(), this.value()));
}
