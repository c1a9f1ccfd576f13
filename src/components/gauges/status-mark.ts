/*
 * Turns the name of a status into an icon with a spoken label: the input picks an entry of a fixed
 * table, and the template takes both parts from it.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { Icon } from '../icons/icon';
import type { StatusMarkName } from './view-model/status-mark';

/**
 * The Record type demands an entry for every name, so a new status does not compile until it has
 * its icon and words.
 */
const MARKS: Record<StatusMarkName, { icon: string; says: string }> = {
  faults: { icon: 'zv-flag-black', says: 'Critical fault found' },
  caution: { icon: 'zv-caution', says: 'Caution' },
  minor: { icon: 'zv-flag-red', says: 'Faults found' },
  good: { icon: 'zv-flag-green', says: 'No faults found' },
  settling: { icon: 'zv-stability', says: 'Not yet stable' },
};

/** How the system stands, as a flag, a triangle or a settling wave. */
@Component({
  selector: 'zv-status-mark',
  imports: [Icon],
  template: `<zv-icon [name]="shown().icon" role="img" [attr.aria-label]="shown().says" />`,
  styles: `
    :host {
      display: inline-block;
      color: var(--zv-ink-2);
      font-size: 28px;
      line-height: 0;
    }
    :host(.settling) {
      font-size: 36px;
    }
  `,
  host: { '[class.settling]': 'mark() === "settling"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StatusMark {
  /**
   * 'settling' also sets a host class that enlarges the icon from 28 to 36 px.
   */
  readonly mark = input.required<StatusMarkName>();

  protected readonly shown = computed(() => MARKS[this.mark()]);
}
