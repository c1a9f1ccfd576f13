import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FieldMarks } from '../entries/field-marks';
import { RowLabel } from './row-label';

/** One item of a list to tick off. The whole row ticks it. */
@Component({
  selector: 'zv-tick-row',
  imports: [RowLabel],
  template: `
    @if (readOnly()) {
      <div class="zv-row">
        <zv-row-label [label]="label()" />
        <span class="zv-row-value">{{ value() ? 'Yes' : 'No' }}</span>
      </div>
    } @else {
      <label class="zv-row">
        <zv-row-label [label]="label()" />
        <input
          #field
          type="checkbox"
          [checked]="!!value()"
          [disabled]="disabled()"
          (change)="valueChange.emit(field.checked)"
        />
      </label>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    input {
      flex: none;
      width: 28px;
      height: 28px;
      margin: 0;
      border: 2px solid var(--zv-field);
      border-radius: 8px;
      background: #ffffff;
      appearance: none;
    }
    input:checked {
      border-color: var(--ion-color-secondary);
      background: var(--ion-color-secondary)
        url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23fff' stroke-width='3.4' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='m5 12.5 5 5L19.5 7'/%3E%3C/svg%3E")
        center / 20px no-repeat;
    }
    input:disabled {
      opacity: 0.45;
    }
    input:focus-visible {
      outline: 3px solid var(--ion-color-primary);
      outline-offset: 2px;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TickRow {
  readonly label = input.required<string>();
  readonly value = input<unknown>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly valueChange = output<boolean>();
}
