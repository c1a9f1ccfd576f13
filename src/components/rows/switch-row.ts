/*
 * Draws the yes-or-no row as a sliding switch. Inputs, outputs and the registration of icons are
 * inherited, and the template and base styles are files shared with the tick row, so a change
 * there shows in both. Only the look of the input is its own: the knob is 28px wide, starts at 3px
 * and moves by 24px, which leaves 58 - 55 = 3px on the other side.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FieldMarks } from '../entries/field-marks';
import { Icon } from '../icons/icon';
import { RowLabel } from './row-label';
import { YesNoRow } from './yes-no-row';

/** Yes or no, as a switch with a check mark. */
@Component({
  selector: 'zv-switch-row',
  imports: [Icon, RowLabel],
  templateUrl: './yes-no-row.html',
  styleUrl: './yes-no-row.css',
  styles: `
    input {
      position: relative;
      width: 58px;
      height: 34px;
      border-radius: 17px;
      background: #8a98a7;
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
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SwitchRow extends YesNoRow {
  /**
   * Overrides the null of the base class, so that a screen reader tells of a switch.
   */
  protected override readonly role = 'switch';
}
