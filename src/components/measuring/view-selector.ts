/*
 * Shows one round button for each entry in views and reports which view a tap asks for. The button
 * is filled when current is among its pages, so a view of two pages keeps its button filled on
 * either page. The component does not switch views itself: the parent handles chosen and passes
 * the new current back in.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { flame, flash, home, information, partlySunny, snow, sunny, timerOutline } from 'ionicons/icons';
import { Icon } from '../icons/icon';
import type { ViewButton } from './view-buttons';

/** The row of round buttons that leads to the bottom views; the one on show is filled. */
@Component({
  selector: 'zv-view-selector',
  imports: [Icon],
  template: `
    <div id="iconsBot" [class.tiny-icons]="tiny()">
      @for (button of views(); track button.view) {
        @let shown = button.pages.includes(current());
        <button
          type="button"
          [class.round-icon-button]="size() === 'full'"
          [class.round-icon-button-tiny]="size() === 'compact'"
          [class.shown]="shown"
          [attr.aria-label]="button.says"
          [attr.aria-current]="shown ? 'true' : null"
          (click)="tap(button, shown)"
        >
          @if (button.icon) {
            <zv-icon [name]="button.icon" aria-hidden="true" />
          } @else {
            {{ button.text }}
          }
        </button>
      }
    </div>
  `,
  styles: `
    div {
      display: flex;
      justify-content: space-between;
      /* Between the arrows at both ends. */
      width: min(300px, 100vw - 88px);
      margin: 0 auto;
    }
    button {
      display: flex;
      flex: none;
      align-items: center;
      justify-content: center;
      width: 48px;
      height: 48px;
      padding: 0;
      border: 2px solid var(--ion-color-primary);
      border-radius: 50%;
      background: #ffffff;
      color: var(--ion-color-primary);
      font: 700 calc(17px / var(--zv-text-scale, 1)) var(--ion-font-family);
    }
    button.shown {
      background: var(--ion-color-primary);
      color: #ffffff;
    }
    button:focus-visible {
      outline: 3px solid var(--zv-ink);
      outline-offset: 2px;
    }
    zv-icon {
      font-size: 24px;
    }
    .round-icon-button-tiny {
      width: 44px;
      height: 44px;
      font-size: calc(15px / var(--zv-text-scale, 1));
    }
    div:has(.round-icon-button-tiny) {
      width: 232px;
    }
    @media (min-width: 700px) {
      div,
      div:has(.round-icon-button-tiny) {
        width: 420px;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewSelector {
  /**
   * The rows are tracked by their view name, so the names within one list have to differ.
   */
  readonly views = input.required<readonly ViewButton[]>();
  /**
   * Compared as an exact string with the pages of each button. A name found in none of them leaves
   * the whole row unfilled.
   */
  readonly current = input.required<string>();
  /**
   * Left unset, neither size class is applied and the buttons keep their basic 48 px; compact
   * makes them 44 px.
   */
  readonly size = input<'full' | 'compact'>();
  readonly tiny = input(false);

  readonly chosen = output<string>();

  constructor() {
    // The view lists name their icons as plain strings, which the compiler does not check against
    // this call. An icon newly used there has to be registered as well.
    addIcons({ flame, flash, home, information, partlySunny, snow, sunny, timerOutline });
  }

  protected tap(button: ViewButton, shown: boolean): void {
    // Emits the button's base name, not the page on show: with outdoor2 current, a tap on that
    // button emits outdoor, and the receiver has to work out the page. A button whose again is
    // false stays silent while its view is shown.
    if (!shown || button.again) this.chosen.emit(button.view);
  }
}
