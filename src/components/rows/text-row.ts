/*
 * Takes one line or several lines of text, or only shows it, depending on `kind` and `readOnly`.
 * The parent owns the value: it comes in through `value`, is made a string for the entry, and goes
 * back through `valueChange` at each input. When the entry is left, a version in capitals may
 * follow, and `left` comes last, so a parent that saves on `left` has been given the final text by
 * then.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { scanOutline } from 'ionicons/icons';
import { FieldMarks } from '../entries/field-marks';
import { goToNext } from '../entries/next-entry';
import { Icon } from '../icons/icon';
import { RowLabel } from './row-label';

/**
 * "digits" is for numbers that are names, such as a postal code: "02139" stays as it is. "number" keeps what was typed
 * too, for values that only a report prints or a formula converts.
 */
export type TextKind = 'text' | 'digits' | 'number' | 'email' | 'tel' | 'url' | 'lines';

/**
 * Handed to `autocapitalize` as they stand, but only for a one-line entry of kind "text" without
 * `scan` or `upperCase`.
 */
export type Capitals = 'words' | 'sentences' | 'off';

/**
 * Kinds that are not listed become "text", numbers included: an input of type "number" hands over
 * an empty string for whatever the browser cannot parse.
 */
const TYPES: Partial<Record<TextKind, string>> = { email: 'email', tel: 'tel', url: 'url' };
/**
 * A kind that is not listed gets no `inputmode` at all. The styles select on "decimal" to make
 * that entry narrower, 112px instead of 152px.
 */
const KEYBOARDS: Partial<Record<TextKind, string>> = { digits: 'numeric', number: 'decimal' };
/** They stand beside their label; names, addresses and the like get the whole width below it. */
const SHORT: readonly TextKind[] = ['digits', 'number'];

/** A text entry. What is typed is handed on as text, at every key. */
@Component({
  selector: 'zv-text-row',
  imports: [Icon, RowLabel],
  template: `
    <label class="zv-row" [class.wide]="!short()" [attr.for]="readOnly() ? '' : null">
      <zv-row-label [label]="label()" [unit]="unit()" />
      @if (readOnly()) {
        <span class="zv-row-value" [class.empty]="!text()">{{ text() || '--' }}</span>
      } @else if (kind() === 'lines') {
        <span class="zv-grows" [attr.data-text]="text()">
          <textarea
            #field
            class="zv-entry"
            [attr.aria-label]="label()"
            [placeholder]="placeholder()"
            [value]="text()"
            (input)="valueChange.emit(field.value)"
            (blur)="leave(field)"
          ></textarea>
        </span>
      } @else {
        <span class="place">
          <input
            #field
            class="zv-entry"
            autocomplete="off"
            enterkeyhint="next"
            [class.scanned]="scan()"
            [type]="type()"
            [attr.inputmode]="keyboard()"
            [attr.autocapitalize]="upperCase() ? 'characters' : kind() === 'text' && !scan() ? capitals() : 'off'"
            [attr.aria-label]="label()"
            [placeholder]="placeholder()"
            [value]="text()"
            (input)="valueChange.emit(field.value)"
            (keydown.enter)="goToNext(field)"
            (blur)="leave(field)"
          />
          @if (scan()) {
            <button type="button" [attr.aria-label]="'Scan ' + label()" (click)="scanTap.emit()">
              <zv-icon name="scan-outline" aria-hidden="true" />
            </button>
          }
        </span>
      }
      <ng-content />
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
    .wide {
      flex-direction: column;
      align-items: stretch;
      gap: 6px;
      padding: 10px 12px 12px;
    }
    .wide .zv-row-label {
      padding-inline: 4px;
    }
    .wide .zv-row-value {
      max-width: none;
      padding-inline: 4px;
      font-family: inherit;
      font-size: 18px;
      text-align: start;
      white-space: pre-line;
    }
    .place {
      position: relative;
      display: block;
    }
    .wide input {
      height: 48px;
    }
    .zv-row:not(.wide) input {
      width: 152px;
      font-family: var(--zv-number-font);
      font-size: 20px;
      text-align: end;
    }
    .zv-row:not(.wide) input[inputmode='decimal'] {
      width: 112px;
    }
    .wide input.scanned {
      padding-inline-end: 52px;
    }
    button {
      position: absolute;
      inset-block: 0;
      inset-inline-end: 0;
      width: 48px;
      padding: 0;
      border: 0;
      background: transparent;
      color: var(--ion-color-primary);
      font-size: 26px;
      line-height: 0;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TextRow {
  readonly label = input.required<string>();
  readonly unit = input<string>();
  /**
   * A number is accepted, but what comes back through `valueChange` is a string.
   */
  readonly value = input<string | number | null>();
  readonly kind = input<TextKind>('text');
  readonly placeholder = input('');
  /** Turned into capitals when the field is left. */
  readonly upperCase = input(false);
  /** What the keyboard begins with a capital by itself: most texts are names and addresses. */
  readonly capitals = input<Capitals>('words');
  /**
   * Adds the scan button to a one-line entry, switches automatic capitals off unless `upperCase`
   * is set, and gives even a short kind the full width.
   */
  readonly scan = input(false);
  /**
   * Text takes the place of the entry, "--" when it is empty. The label then gets an empty `for`,
   * so that a tap on it does not activate a button nested in the row.
   */
  readonly readOnly = input(false);

  readonly valueChange = output<string>();
  /**
   * Emitted at every blur, also when nothing was changed.
   */
  readonly left = output<void>();
  /**
   * Only the tap is told; scanned text has to come back through `value`.
   */
  readonly scanTap = output<void>();

  /**
   * A template reaches only members of its class, so the imported function needs this field.
   */
  protected readonly goToNext = goToNext;
  /**
   * Only null and undefined become empty: 0 is shown as "0".
   */
  protected readonly text = computed(() => String(this.value() ?? ''));
  protected readonly type = computed(() => TYPES[this.kind()] ?? 'text');
  protected readonly keyboard = computed(() => KEYBOARDS[this.kind()] ?? null);
  /**
   * "digits" stands beside its label, but with `scan` it moves below, where the button has room.
   */
  protected readonly short = computed(() => SHORT.includes(this.kind()) && !this.scan());

  constructor() {
    addIcons({ scanOutline });
  }

  /**
   * With `upperCase`, "ab12" becomes "AB12" in the entry, is emitted as such, and then `left`
   * follows. Text that is in capitals already causes no second `valueChange`.
   */
  protected leave(field: HTMLInputElement | HTMLTextAreaElement): void {
    const upper = field.value.toUpperCase();
    if (this.upperCase() && upper !== field.value) {
      // Written to the element directly, so the capitals show without waiting for the parent to
      // hand the value back.
      field.value = upper;
      this.valueChange.emit(upper);
    }
    // Must stay after the emit above, or a parent that saves here would save the text as it was
    // typed.
    this.left.emit();
  }
}
