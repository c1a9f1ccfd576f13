import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FieldMarks } from '../entries/field-marks';
import { Icon } from '../icons/icon';
import { RowLabel } from './row-label';
import { YesNoRow } from './yes-no-row';

/** One item of a list to tick off. */
@Component({
  selector: 'zv-tick-row',
  imports: [Icon, RowLabel],
  templateUrl: './yes-no-row.html',
  styleUrl: './yes-no-row.css',
  styles: `
    input {
      width: 28px;
      height: 28px;
      border: 2px solid var(--zv-field);
      border-radius: 8px;
      background: #ffffff;
    }
    input:checked {
      border-color: var(--ion-color-secondary);
      background: var(--ion-color-secondary)
        url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23fff' stroke-width='3.4' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='m5 12.5 5 5L19.5 7'/%3E%3C/svg%3E")
        center / 20px no-repeat;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TickRow extends YesNoRow {}
