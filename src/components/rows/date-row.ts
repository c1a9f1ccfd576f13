/*
 * Shows a date as text and lays an invisible native date input over the row, so that a tap
 * anywhere reaches it. Three imported functions convert the value: one for display, one for the
 * input, and one from the input back to the form that valueChange emits. The row keeps no date of
 * its own and follows the value input.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { dateEntry, shownDate, storedDate } from '../entries/date-text';
import { FieldMarks } from '../entries/field-marks';
import { Icon } from '../icons/icon';
import { RowLabel } from './row-label';

/** A day, chosen in the phone's own calendar. The whole row opens it. */
@Component({
  selector: 'zv-date-row',
  imports: [Icon, RowLabel],
  template: `
    <div class="zv-row">
      <zv-row-label [label]="label()" />
      <span class="zv-row-value" [class.empty]="!shown(value())" aria-hidden="true">{{
        shown(value()) || (readOnly() ? '--' : placeholder())
      }}</span>
      @if (!readOnly()) {
        <zv-icon class="zv-row-end" name="calendar-outline" aria-hidden="true" />
        <input
          #field
          type="date"
          [attr.aria-label]="label()"
          [value]="entry(value())"
          (click)="open(field)"
          (change)="valueChange.emit(stored(field.value))"
        />
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      border: 0;
      opacity: 0;
      font-size: 18px;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DateRow {
  readonly label = input.required<string>();
  readonly value = input<unknown>();
  readonly placeholder = input('Tap to set date');
  /**
   * Leaves out the input and its icon, so the row cannot emit; an empty date then reads "--".
   */
  readonly readOnly = input(false);

  readonly valueChange = output<string>();

  /**
   * A template reaches only members of its class, so the imported functions are made available
   * through these fields.
   */
  protected readonly entry = dateEntry;
  protected readonly shown = shownDate;
  protected readonly stored = storedDate;

  constructor() {
    addIcons({ calendarOutline });
  }

  /** A tap beside the field's own small sign opens nothing in some browsers. */
  protected open(field: HTMLInputElement): void {
    try {
      // Browsers allow this only in response to a user's action, so it is called directly in the
      // click handler. It throws when refused, and also where the method does not exist.
      field.showPicker();
    } catch {
      // Focus still lets the date be entered in the field itself when the picker could not be
      // opened.
      field.focus();
    }
  }
}
