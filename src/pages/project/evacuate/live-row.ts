import { Component, input } from '@angular/core';
import { RowLabel } from '../../../components/rows/row-label';
import { SourceBadge } from '../../../components/rows/source-badge';
import { type Family, familyPicture } from './instrument-families';

/** A value that follows an instrument, with the name and the sign of the family that supplies it. */
@Component({
  selector: 'zv-live-row',
  imports: [RowLabel, SourceBadge],
  template: `
    <div class="zv-row measured">
      <zv-row-label [label]="label()"><zv-source-badge [source]="source()" [known]="members()" /></zv-row-label>
      <ng-content />
      <span class="zv-row-value">{{ text() }}</span>
      @if (picture(); as address) {
        <img [src]="address" width="20" height="20" alt="" />
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    img {
      flex: none;
      margin-inline-start: -4px;
    }
  `,
})
export class LiveRow {
  readonly label = input.required<string>();
  readonly text = input.required<string>();
  readonly source = input<string | null>();
  readonly members = input.required<readonly Family[]>();

  protected picture(): string | undefined {
    return familyPicture(this.source(), this.members());
  }
}
