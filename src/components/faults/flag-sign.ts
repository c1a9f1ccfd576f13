/*
 * Draws one icon for the mark of a fault and gives its meaning to screen readers. The mark comes
 * in as an input, a computed value turns it into a pair of icon and label, and the template reads
 * both. The constructor registers the icons before the template is first drawn.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { flagOutline } from 'ionicons/icons';
import { Icon } from '../icons/icon';
import { addOwnIcons } from '../icons/own-icons';
import type { Mark } from './fault-marks';

const SIGNS: Record<Mark | 'none', [icon: string, says: string]> = {
  red: ['zv-flag-red', 'Red flag'],
  yellow: ['zv-flag-yellow', 'Yellow flag'],
  black: ['zv-flag-black', 'Black flag'],
  caution: ['zv-caution', 'Caution'],
  unstable: ['zv-stability', 'Not stable'],
  none: ['zv-flag-green', 'No faults'],
};

/** How serious a fault is; an empty flag where nothing has been judged. */
@Component({
  selector: 'zv-flag-sign',
  imports: [Icon],
  template: `<zv-icon [name]="sign()[0]" role="img" [attr.aria-label]="sign()[1]" />`,
  styles: `
    :host {
      display: inline-flex;
      flex: none;
    }
    zv-icon {
      width: 1em;
      height: 1em;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FlagSign {
  readonly mark = input.required<Mark | 'none' | undefined>();
  protected readonly sign = computed(() => {
    const mark = this.mark();
    // 'none' is a verdict and gets the green flag; undefined has no entry in SIGNS and falls to
    // the outline.
    return mark ? SIGNS[mark] : ['flag-outline', 'Not judged yet'];
  });

  constructor() {
    addOwnIcons();
    addIcons({ flagOutline });
  }
}
