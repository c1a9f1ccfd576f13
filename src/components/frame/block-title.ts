import { ChangeDetectionStrategy, Component } from '@angular/core';

/** The head of a card that does not fold, in the colour of those that do. */
@Component({
  selector: 'zv-block-title',
  template: `<ng-content />`,
  styles: `
    :host {
      display: flex;
      align-items: center;
      min-height: 50px;
      padding: 4px 16px;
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
