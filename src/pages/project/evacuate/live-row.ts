/*
 * Lays out one measured value: label, source badge, whatever the parent projects, the text and the
 * picture. It passes its inputs on and computes nothing.
 */
import { Component, input } from '@angular/core';
import { RowLabel } from '../../../components/rows/row-label';
import { SourceBadge } from '../../../components/rows/source-badge';
import { FamilyPicture } from './family-picture';
import type { Family } from './instrument-families';

/** A value that follows an instrument, with the name and the sign of the family that supplies it. */
@Component({
  selector: 'zv-live-row',
  imports: [FamilyPicture, RowLabel, SourceBadge],
  template: `
    <div class="zv-row measured">
      <zv-row-label [label]="label()"><zv-source-badge [source]="source()" [known]="members()" /></zv-row-label>
      <ng-content />
      <span class="zv-row-value">{{ text() }}</span>
      <zv-family-picture [source]="source()" [members]="members()" />
    </div>
  `,
  styles: ':host { display: block; }',
})
export class LiveRow {
  readonly label = input.required<string>();
  /**
   * Already formatted, with its unit if it has one.
   */
  readonly text = input.required<string>();
  /**
   * Null or absent matches no member, so no picture appears.
   */
  readonly source = input<string | null>();
  /**
   * The badge and the picture get the same list.
   */
  readonly members = input.required<readonly Family[]>();
}
