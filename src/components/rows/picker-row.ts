import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { FieldMarks } from '../entries/field-marks';
import { Icon } from '../icons/icon';
import { addOwnIcons } from '../icons/own-icons';
import { Markup } from './markup';
import { RowLabel } from './row-label';

/** A value that is chosen on a page of its own. */
@Component({
  selector: 'zv-picker-row',
  imports: [Icon, Markup, RowLabel],
  template: `
    <button type="button" class="zv-row" [disabled]="!enabled()" (click)="pick.emit()">
      @if (icon(); as name) {
        <zv-icon [name]="name" aria-hidden="true" />
      }
      <zv-row-label [label]="label()" [unit]="unit()" />
      @if (valueIcon(); as name) {
        <zv-icon class="value-icon" [name]="name" [style.--zv-refrigerant]="valueColour()" aria-hidden="true" />
      }
      @if (html(); as markup) {
        <span class="zv-row-value" [zvMarkup]="markup"></span>
      } @else {
        <span class="zv-row-value" [class.empty]="!text()">{{ text() || placeholder() }}</span>
      }
      @if (enabled()) {
        <zv-icon class="zv-row-end" name="chevron-forward" aria-hidden="true" />
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .value-icon {
      flex: none;
      margin-inline-end: -4px;
      font-size: 26px;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PickerRow {
  readonly label = input.required<string>();
  readonly unit = input<string>();
  readonly icon = input<string>();
  /** What is chosen, or "Benchmarked". */
  readonly text = input<string | null>();
  /** In place of `text`: a value as the engine formats it, whose unit may hold markup. */
  readonly html = input<string>();
  readonly placeholder = input('Select');
  /** A sign before the text, such as the refrigerant's tank in its colour. */
  readonly valueIcon = input<string>();
  readonly valueColour = input<string>();
  readonly enabled = input(true);

  readonly pick = output<void>();

  constructor() {
    addOwnIcons();
    addIcons({ chevronForward });
  }
}
