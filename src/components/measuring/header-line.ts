/*
 * Draws the line it is given in one of two forms: a button when the line carries a tap, plain text
 * when it doesn't. The choice is made upstream by leaving `tap` out, so no separate switch for
 * disabling exists here. The host ignores pointers and the button alone takes them back, which
 * lets touches beside it reach the dials underneath.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { Icon } from '../icons/icon';
import type { HeaderLine } from './header-view';

/** The line above the dials: a button while a tap changes what it names. */
@Component({
  selector: 'zv-header-line',
  imports: [Icon],
  template: `
    @if (line(); as line) {
      <div id="refrigerant-header" [class]="faded() ? 'hidden' : 'shown'">
        @if (line.tap; as tap) {
          <button type="button" (click)="tapped.emit(tap)" [attr.aria-label]="'Change ' + line.text">
            @if (line.tank !== undefined) {
              <zv-icon name="zv-refrigerant-tank" [style.--zv-refrigerant]="line.tank" aria-hidden="true" />
            }
            <span [class.circuit-div]="tap === 'circuit'">{{ line.text }}</span>
          </button>
        } @else {
          <p>
            @if (line.tank !== undefined) {
              <zv-icon name="zv-refrigerant-tank" [style.--zv-refrigerant]="line.tank" aria-hidden="true" />
            }
            <span>{{ line.text }}</span>
          </p>
        }
      </div>
    }
  `,
  styles: `
    /* It is as wide as the screen, and the dials' target marks reach under it. */
    :host {
      pointer-events: none;
    }
    button {
      position: relative;
      pointer-events: auto;
    }
    div {
      transition: opacity 0.33s;
    }
    .hidden {
      opacity: 0;
    }
    button,
    p {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 10px;
      min-width: 48px;
      max-width: 100%;
      height: 48px;
      margin: 0 auto;
      padding: 0 6px;
      border: 0;
      border-radius: 12px;
      background: transparent;
      color: var(--zv-ink);
      font: 700 min(20px, 24px / var(--zv-text-scale, 1)) var(--zv-number-font);
    }
    /* Drawn smaller, and partly under the bar, it still needs a finger's width. */
    button {
      height: calc(48px + var(--more-below, 0px));
      padding-bottom: var(--more-below, 0px);
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-primary);
    }
    span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    zv-icon {
      flex: none;
      color: var(--zv-ink-2);
      font-size: 24px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HeaderLineComponent {
  /**
   * Without a line nothing is drawn at all. The tank is tested against undefined, so an empty
   * colour would still draw the picture. The text also ends up in the button's spoken name: R22 is
   * read as "Change R22".
   */
  readonly line = input<HeaderLine>();
  /** One dial stands alone and needs the room. */
  readonly faded = input(false);

  /**
   * Emitted from the button form alone, where `tap` is known to be set; NonNullable tells
   * listeners that they needn't handle undefined.
   */
  readonly tapped = output<NonNullable<HeaderLine['tap']>>();
}
