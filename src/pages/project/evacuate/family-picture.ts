import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { type Family, familyPicture } from './instrument-families';

/** The sign of the instrument family that supplies a value, at the end of the value's row. */
@Component({
  selector: 'zv-family-picture',
  template: `
    @if (picture(); as address) {
      <img [src]="address" width="20" height="20" alt="" />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    img {
      flex: none;
      margin-inline-start: -4px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FamilyPicture {
  readonly source = input<string | null>();
  readonly members = input.required<readonly Family[]>();

  protected readonly picture = computed(() => familyPicture(this.source(), this.members()));
}
