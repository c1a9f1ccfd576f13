import { ChangeDetectionStrategy, Component } from '@angular/core';

/** The head of a card that does not fold, in the colour of those that do. What follows the text stands at the right. */
@Component({
  selector: 'zv-block-title',
  template: `<ng-content />`,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      min-height: 50px;
      padding: 10px 16px;
      background: var(--zv-bar);
      color: #ffffff;
      font-size: 18px;
      font-weight: 600;
    }
  `,
  host: { role: 'heading', 'aria-level': '2' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BlockTitle {}
