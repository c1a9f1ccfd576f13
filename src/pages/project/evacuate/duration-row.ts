/*
 * Turns a duration string into three native lists and turns each choice back into a complete
 * string. The value comes in through an input and is split and checked against the choices; a
 * choice replaces one part, and the joined text goes out. The row holds no copy of its own, so the
 * parent must hand the emitted value back before a further choice can build on it.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';

const two = (number: number): string => String(number).padStart(2, '0');
/**
 * The count itself is excluded: upTo(24) gives "00" to "23". Both digits matter, since parts are
 * compared as text.
 */
const upTo = (count: number): string[] => Array.from({ length: count }, (_, number) => two(number));

/**
 * The order is that of "HH:mm:ss": a part's index here is also its place in the split value. The
 * longest duration that can be chosen is 23:59:59.
 */
const PARTS = [
  { name: 'hours', choices: upTo(24) },
  { name: 'minutes', choices: upTo(60) },
  { name: 'seconds', choices: upTo(60) },
];

/** How long something took, as "HH:mm:ss". Each part opens the phone's own list. */
@Component({
  selector: 'zv-duration-row',
  template: `
    <div class="zv-row">
      <span class="zv-row-label">{{ label() }}</span>
      <span class="parts">
        @for (part of parts; track part.name; let place = $index) {
          @if (place) {
            <span aria-hidden="true">:</span>
          }
          <select #list [attr.aria-label]="label() + ', ' + part.name" (change)="choose(place, list.value)">
            @if (!value()) {
              <option value="" hidden [selected]="true">--</option>
            }
            @for (choice of part.choices; track choice) {
              <option [value]="choice" [selected]="value() && choice === shown()[place]">{{ choice }}</option>
            }
          </select>
        }
      </span>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    /* Large text takes a line of its own rather than breaking a word. */
    .zv-row {
      flex-wrap: wrap;
    }
    .zv-row-label {
      flex-basis: 0;
      min-width: min-content;
    }
    .parts {
      display: flex;
      align-items: center;
      gap: 4px;
      margin-inline-start: auto;
      font-weight: 700;
    }
    select {
      width: 46px;
      height: 44px;
      padding: 0;
      border: 1.5px solid var(--zv-field);
      border-radius: var(--zv-radius-entry);
      background: #ffffff;
      color: var(--zv-ink);
      font-family: var(--zv-number-font);
      font-size: 20px;
      font-variant-ligatures: none;
      font-weight: 600;
      text-align: center;
      text-align-last: center;
      appearance: none;
    }
    select:focus {
      outline: 3px solid var(--ion-color-primary);
      outline-offset: -2px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DurationRow {
  readonly label = input.required<string>();
  readonly value = input<string>();
  readonly valueChange = output<string>();

  protected readonly parts = PARTS;
  /**
   * A part that is missing or not among the choices becomes "00": "01:75:30" is shown as 01, 00,
   * 30. An absent value gives three times "00" here, while the template shows "--" until there is
   * a value.
   */
  protected readonly shown = computed(() => {
    const given = (this.value() ?? '').split(':');
    return PARTS.map(({ choices }, place) => choices.find((choice) => choice === given[place]) ?? '00');
  });

  /**
   * The first choice fills in the other parts as well: "05" for the minutes of an empty value
   * emits "00:05:00". The array belongs to the computed signal, so with() changes a copy.
   */
  protected choose(place: number, choice: string): void {
    this.valueChange.emit(this.shown().with(place, choice).join(':'));
  }
}
