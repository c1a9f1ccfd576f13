/*
 * Lays out a list of options as buttons and marks those that match the current value. The options
 * and the value come in through inputs, and a tap goes out as `choose` with the option's value.
 * Nothing is stored here: the mark moves only when the parent passes a new `value`. An empty list
 * draws no card, but the content projected before and after it still shows.
 */
import { Component, input, output } from '@angular/core';
import { IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { arrowForward } from 'ionicons/icons';
import { chosen, toChoice } from '../entries/choices';
import type { Loose } from '../../providers/engine/calculations/presence';
import { addOwnIcons } from '../icons/own-icons';
import { PageHeader } from './page-header';

export interface PickerOption<T extends Loose = string> {
  /**
   * Also the key by which the list tracks its rows, so no two options of one list should share it.
   */
  value: T;
  text: string;
  /**
   * A second, smaller line under the text; left out when empty.
   */
  line?: string;
  /**
   * With `zv-refrigerant-tank` the colour reaches the icon only through the `--zv-refrigerant`
   * property; another icon is also coloured as a whole.
   */
  icon?: string;
  /** Colour of the icon; of a refrigerant's tank, what is in it. */
  colour?: string;
}

/** A page's whole content for one choice out of a list: a tap chooses, and the page closes itself. */
@Component({
  selector: 'zv-picker-page',
  imports: [IonHeader, IonContent, IonIcon, PageHeader],
  template: `
    <ion-header><zv-page-header [title]="title()" [asModal]="asModal()" (closed)="closed.emit()" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <ng-content />
        @if (options().length) {
          <div class="zv-card">
            @for (option of options(); track option.value) {
              <button
                type="button"
                class="zv-row"
                [class.current]="isCurrent(option)"
                [attr.aria-pressed]="isCurrent(option)"
                (click)="choose.emit(option.value)"
              >
                <span class="arrow">
                  @if (isCurrent(option)) {
                    <ion-icon name="arrow-forward" aria-hidden="true" />
                  }
                </span>
                @if (option.icon; as icon) {
                  <ion-icon
                    class="sign"
                    [name]="icon"
                    [style.--zv-refrigerant]="option.colour"
                    [style.color]="icon === 'zv-refrigerant-tank' ? null : option.colour"
                    aria-hidden="true"
                  />
                }
                <span class="zv-row-label">
                  {{ option.text }}
                  @if (option.line; as line) {
                    <br /><small>{{ line }}</small>
                  }
                </span>
              </button>
            }
          </div>
        }
        <ng-content select="[after]" />
      </div>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .arrow {
      flex: none;
      width: 24px;
      font-size: 24px;
      line-height: 0;
      color: var(--ion-color-primary);
    }
    .sign {
      flex: none;
      font-size: 28px;
      color: var(--zv-ink-2);
    }
  `,
  host: { '[attr.title]': 'null' },
})
export class PickerPage<T extends Loose> {
  readonly title = input.required<string>();
  readonly asModal = input(false);
  readonly options = input.required<readonly PickerOption<T>[]>();
  readonly value = input<Loose>();

  readonly choose = output<T>();
  /**
   * The template always listens to the header's `closed`, so the header finds a listener and does
   * not leave by itself. Whoever uses this page has to act on the event.
   */
  readonly closed = output<void>();

  constructor() {
    addOwnIcons();
    addIcons({ arrowForward });
  }

  /**
   * Asks `chosen` about a list of one, so index 0 means that this option matches. Each row is
   * compared by itself, and several can be marked if they match the same value.
   */
  protected isCurrent(option: PickerOption<T>): boolean {
    return chosen([toChoice<T>(option)], this.value()) === 0;
  }
}
