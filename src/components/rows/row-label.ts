/*
 * Puts a row's label first, then its unit if one is given, then whatever the caller nests in the
 * element, such as a badge.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A row's label, with its unit in parentheses. */
@Component({
  selector: 'zv-row-label',
  template: `{{ label() }}
    @if (unit(); as text) {
      <span class="zv-unit">({{ text }})</span>
    }
    <ng-content />`,
  host: { class: 'zv-row-label' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RowLabel {
  readonly label = input.required<string>();
  readonly unit = input<string>();
}
