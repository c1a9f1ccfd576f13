/*
 * Renders options as rows in which choosing, explaining and starring are separate buttons, each
 * reporting the value of its option. The chosen value, the stars and the order belong to the
 * parent: the component emits what was asked and shows the result when its inputs change. Its own
 * state is the reorder switch, which enables dragging and shows the handles. Long lists are first
 * drawn in part and completed once begun turns true.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { addIcons } from 'ionicons';
import { arrowForward, create, informationCircleOutline, star, starOutline } from 'ionicons/icons';
import { begun } from '../frame/begun';
import { SectionHead } from '../frame/section-head';
import { Icon } from '../icons/icon';
import { addOwnIcons } from '../icons/own-icons';

export interface ListedChoice {
  /**
   * Identifies the row: it is the tracking key, it is compared with the chosen value, and the
   * outputs carry it. It has to be unique within a list.
   */
  value: string;
  text: string;
  /**
   * A second, smaller line of text under the first.
   */
  line?: string;
  /**
   * A tank icon, zv-refrigerant-tank, receives the colour only through the CSS variable
   * --zv-refrigerant; other icons also take it as their text colour.
   */
  icon?: string;
  /** Colour of the icon; of a refrigerant's tank, what is in it. */
  colour?: string;
  /** There is something to read about it. */
  explained?: boolean;
  /** Whether it is one of the user's favourites; without this it has no star. */
  favourite?: boolean;
}

/** Where a dragged row was, and where it was dropped. */
export interface Move {
  /**
   * Both positions count from 0. Dragging the first row to third place gives from 0 and to 2, so
   * the receiver takes the entry out at from and then inserts it at to.
   */
  from: number;
  to: number;
}

/** Rows. */
const UPPER_HALF = 8;

/**
 * Choices of which a tap takes one. A row may also have a star and an explanation: neither of the two chooses.
 * What narrows the list stands inside it, under the heading.
 */
@Component({
  selector: 'zv-choice-list',
  imports: [Icon, IonReorder, IonReorderGroup, SectionHead],
  template: `
    <section class="zv-card">
      @if (heading(); as text) {
        <zv-section-head colour="pale" [title]="text">
          @if (sortable()) {
            <button
              type="button"
              class="aside"
              aria-label="Change order"
              [attr.aria-pressed]="reorderToggle()"
              (click)="toggleReorder()"
            >
              <zv-icon name="create" aria-hidden="true" />
            </button>
          }
        </zv-section-head>
      }
      <ng-content />
      <ion-reorder-group class="zv-rows" [disabled]="!reorderToggle()" (ionReorderEnd)="drop($event.detail)">
        @for (option of standing(); track option.value) {
          <div class="zv-row" [class.current]="option.value === value()">
            <button
              type="button"
              class="choice"
              [attr.aria-pressed]="option.value === value()"
              (click)="choose.emit(option.value)"
            >
              <span class="arrow">
                @if (option.value === value()) {
                  <zv-icon name="arrow-forward" aria-hidden="true" />
                }
              </span>
              @if (option.icon; as icon) {
                <zv-icon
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
            @if (option.explained) {
              <button
                type="button"
                class="aside"
                [attr.aria-label]="'About ' + option.text"
                (click)="explain.emit(option.value)"
              >
                <zv-icon name="information-circle-outline" aria-hidden="true" />
              </button>
            }
            @if (option.favourite !== undefined) {
              <button
                type="button"
                class="aside star"
                [class.favourite]="option.favourite"
                [attr.aria-label]="'Favorite ' + option.text"
                [attr.aria-pressed]="option.favourite"
                (click)="starTap.emit(option.value)"
              >
                <zv-icon [name]="option.favourite ? 'star' : 'star-outline'" aria-hidden="true" />
              </button>
            }
            @if (reorderToggle()) {
              <ion-reorder />
            }
          </div>
        }
      </ion-reorder-group>
    </section>
  `,
  styles: `
    :host {
      display: block;
    }
    :host([hidden]) {
      display: none;
    }
    ion-reorder-group {
      display: block;
    }
    .zv-row {
      /* Ionic would make it a block while a row is dragged. */
      display: flex;
      gap: 0;
      padding: 0 4px 0 0;
    }
    .choice {
      flex: 1 1 auto;
      display: flex;
      align-items: center;
      gap: 8px;
      min-width: 0;
      min-height: 52px;
      padding: 4px 0 4px 8px;
      border: 0;
      background: transparent;
      color: inherit;
      font: inherit;
      text-align: start;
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
    .aside {
      flex: none;
      width: 44px;
      height: 48px;
      padding: 0;
      border: 0;
      border-radius: 10px;
      background: transparent;
      color: var(--ion-color-primary);
      font-size: 26px;
      line-height: 0;
    }
    .aside[aria-pressed='true']:not(.star) {
      background: var(--zv-current);
    }
    .star {
      color: var(--zv-ink-3);
    }
    .star.favourite {
      color: #b98900;
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-primary);
      outline-offset: -3px;
    }
    ion-reorder {
      flex: none;
      padding: 12px 8px;
      font-size: 24px;
    }
  `,
})
export class ChoiceList {
  /**
   * The button that switches on reordering sits inside the heading, so a list without a heading
   * does not offer it, even when sortable is set.
   */
  readonly heading = input<string>();
  readonly options = input.required<readonly ListedChoice[]>();
  /**
   * When this is undefined or matches no option, no row is marked as current.
   */
  readonly value = input<string>();
  /** The user may drag the rows into another order. */
  readonly sortable = input(false);

  /**
   * Emitted on a tap on the current row too, so the receiver must cope with a value that has not
   * changed.
   */
  readonly choose = output<string>();
  readonly explain = output<string>();
  /**
   * The star does not change by itself; it follows favourite in the options the parent passes
   * next.
   */
  readonly starTap = output<string>();
  readonly moved = output<Move>();

  /**
   * While this is off, the group is disabled and the rows have no handles. The sortable input only
   * decides whether the user gets the button for it.
   */
  protected readonly reorderToggle = signal(false);
  private readonly begun = begun();
  /**
   * With 20 options, 8 rows are drawn at first and all 20 once begun is true; a list of 5 is
   * complete from the start. The cut keeps the beginning of the list, so a row's position is also
   * its index in options, which drop relies on.
   */
  protected readonly standing = computed(() => (this.begun() ? this.options() : this.options().slice(0, UPPER_HALF)));

  constructor() {
    addOwnIcons();
    // The template uses the names in kebab case, such as arrow-forward for arrowForward.
    addIcons({ arrowForward, create, informationCircleOutline, star, starOutline });
  }

  protected toggleReorder(): void {
    this.reorderToggle.update((on) => !on);
  }

  /** The rows follow the list, so the group must not move them itself. */
  protected drop({ from, to, complete }: Move & { complete(moves: boolean): void }): void {
    // Ionic holds the group in its dragging state until complete is called, so this has to run on
    // every drop, including one that changes nothing. Passing false leaves the elements where
    // Angular put them; with true, Ionic would move an element behind Angular's back and the two
    // orders could drift apart.
    complete(false);
    // A row dropped in its old place is not reported. After a real move the row returns to its old
    // position until the parent passes options in the new order.
    if (from !== to) this.moved.emit({ from, to });
  }
}
