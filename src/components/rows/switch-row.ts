import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FieldMarks } from '../entries/field-marks';
import { RowLabel } from './row-label';

/** Yes or no, as a switch with a check mark. The whole row switches it. */
@Component({
  selector: 'zv-switch-row',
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
          role="switch"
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
      position: relative;
      width: 58px;
      height: 34px;
      margin: 0;
      border-radius: 17px;
      background: #8a98a7;
      appearance: none;
      transition: background 0.2s;
    }
    input::before {
      content: '';
      position: absolute;
      top: 3px;
      left: 3px;
      width: 28px;
      height: 28px;
      border-radius: 50%;
      background: #ffffff;
      transition: transform 0.2s;
    }
    input:checked {
      background: var(--ion-color-secondary)
        url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23fff' stroke-width='3.4' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='m5 12.5 5 5L19.5 7'/%3E%3C/svg%3E")
        8px center / 18px no-repeat;
    }
    input:checked::before {
      transform: translateX(24px);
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
export class SwitchRow {
  readonly label = input.required<string>();
  readonly value = input<unknown>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  readonly valueChange = output<boolean>();
}
