/*
 * Lists the controls as tick rows, each with a button that folds its explanation in or out. Both
 * kinds of click write straight into objects that the parent passes in, the record and the
 * toggles, so there is no output to listen to and the parent holds the state. A toggle that has
 * not been set yet reads as folded, and the first click sets it to true.
 */
import { Component, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';
import { TickRow } from '../../../components/rows/tick-row';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import { CONTROLS } from './controls';

/** The controls to check for the new refrigerant, each with an explanation that folds out. */
@Component({
  selector: 'zv-partner-controls',
  imports: [Icon, TickRow],
  template: `
    <section class="zv-card">
      @for (control of controls; track control.field) {
        <div>
          <div class="item">
            <button
              type="button"
              [attr.aria-label]="'About ' + control.label"
              [attr.aria-expanded]="!!infoToggles()[control.info]"
              (click)="infoToggles()[control.info] = !infoToggles()[control.info]"
            >
              <zv-icon name="information-circle-outline" aria-hidden="true" />
            </button>
            <zv-tick-row
              [label]="control.label"
              [value]="record()[control.field]"
              (valueChange)="record()[control.field] = $event"
            />
          </div>
          @if (infoToggles()[control.info]) {
            <p>{{ control.text }}</p>
          }
        </div>
      }
    </section>
  `,
  styles: `
    :host {
      display: block;
    }
    .item {
      display: flex;
      align-items: center;
    }
    button {
      flex: none;
      width: 48px;
      height: 48px;
      padding: 0;
      border: 0;
      background: transparent;
      color: var(--ion-color-primary);
      font-size: 26px;
      line-height: 0;
    }
    zv-tick-row {
      flex: 1;
      margin-inline-start: -16px;
    }
    p {
      margin: 0;
      padding: 0 16px 14px 48px;
      color: var(--zv-ink-2);
    }
  `,
})
export class ControlsSection {
  /**
   * Changed in place under the control's field, so the parent must pass the project's own record
   * and not a copy.
   */
  readonly record = input.required<PartnerRecord>();
  /** The explanations that show. */
  readonly infoToggles = input.required<Record<string, boolean>>();
  /**
   * Its fields also serve as the keys by which the template tracks the rows, so they have to be
   * unique.
   */
  protected readonly controls = CONTROLS;

  constructor() {
    // Registers the icon before the template is rendered; the camel-case key also makes it known
    // as 'information-circle-outline', the name used there.
    addIcons({ informationCircleOutline });
  }
}
