/*
 * Shows a title bar with an optional icon and, if `open` has a value, a button that folds the
 * block. The fold state is a two-way model: a tap writes the opposite value, which goes to the
 * parent, and the parent shows or hides the rows. The button's `::before` is stretched over the
 * whole host, so content projected into the head lies under that area unless it is positioned
 * itself.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { Icon } from '../icons/icon';

/**
 * The head of a block of rows, solid on forms and pale on lists. With an `open` flag a tap anywhere on it folds the
 * block. What stands inside the element stands at the right of the title.
 */
@Component({
  selector: 'zv-section-head',
  imports: [Icon],
  template: `
    @if (icon(); as name) {
      <zv-icon [name]="name" aria-hidden="true" />
    }
    <span class="title" role="heading" aria-level="2">{{ title() }}</span>
    @if (open() !== undefined) {
      <button type="button" [attr.aria-label]="title()" [attr.aria-expanded]="open()" (click)="open.set(!open())">
        <zv-icon [name]="open() ? 'remove' : 'add'" aria-hidden="true" />
      </button>
    }
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      gap: 12px;
      min-height: 50px;
      padding: 4px 12px 4px var(--zv-inner);
      background: var(--zv-bar);
      color: #ffffff;
      font-size: 18px;
      font-weight: 600;
    }
    @media (max-width: 359px) {
      :host {
        font-size: min(18px, 22px / var(--zv-text-scale, 1));
      }
    }
    :host(.bar) {
      --zv-pressed: rgb(255 255 255 / 0.3);
    }
    :host(.pale) {
      background: var(--ion-color-light);
      color: var(--zv-ink);
    }
    :host(.plain) {
      background: transparent;
      color: var(--zv-ink);
    }
    zv-icon {
      flex: none;
      font-size: 24px;
    }
    .title {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    button {
      order: 1;
      display: flex;
      align-items: center;
      justify-content: end;
      padding: 0;
      border: 0;
      background: transparent;
      color: inherit;
    }
    /* The whole head is its target. */
    button::before {
      content: '';
      position: absolute;
      inset: 0;
    }
    button:active {
      box-shadow: none;
    }
    button:active::before {
      background: var(--zv-pressed);
    }
    button:focus-visible {
      outline: none;
    }
    button:focus-visible::before {
      outline: 3px solid var(--ion-color-warning);
      outline-offset: -3px;
    }
  `,
  host: { '[class]': 'colour()', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SectionHead {
  /**
   * Names the fold button for screen readers too, since that button holds only a sign.
   */
  readonly title = input.required<string>();
  /**
   * Only the plus and minus signs are registered here; other names have to be registered
   * elsewhere.
   */
  readonly icon = input<string>();
  /**
   * Becomes the host's class. `pale` and `plain` replace background and text colour, while `bar`
   * keeps the host's own and only sets the colour of a pressed head.
   */
  readonly colour = input<'bar' | 'pale' | 'plain'>('bar');
  /**
   * Undefined and false differ: undefined draws no button, false draws one with a plus for a
   * folded block. From false, a tap sets true, and the sign becomes a minus.
   */
  readonly open = model<boolean>();

  constructor() {
    addIcons({ add, remove });
  }
}
