import { Component, input, output, signal } from '@angular/core';
import type { Loose } from '../../providers/engine/formulas/presence';
import { escapeMarkup } from '../../providers/engine/units/number-text';
import type { DisplayKind } from '../../providers/engine/units/prettify-data';
import { FieldMarks } from '../entries/field-marks';
import { UnitEntry, type SaveOn } from '../entries/unit-entry';
import { UnitText, type NumberKind, type UnitDisplay } from '../entries/unit-text';
import { Icon } from '../icons/icon';
import { addOwnIcons } from '../icons/own-icons';
import { Markup } from './markup';
import { RowLabel } from './row-label';
import { SourceBadge } from './source-badge';

/** ms after the last key. A phone may hide its keyboard, or take a tap elsewhere, and leave the focus in the entry. */
const STILL_TYPING = 10_000;

/** A number with its unit: an entry, or a value that is only read. `value` and `changed` are in internal units. */
@Component({
  selector: 'zv-value-row',
  imports: [Icon, Markup, RowLabel, SourceBadge, UnitEntry],
  template: `
    <!-- Without an entry, a tap on the name leads nowhere, not even to a button in the row. -->
    <label class="zv-row" [class.measured]="measured()" [attr.for]="readOnly() && !isTyping() ? '' : null">
      @if (icon(); as name) {
        <zv-icon [name]="name" aria-hidden="true" />
      }
      <zv-row-label [label]="label()" [unit]="unit()">
        @if (source()) {
          <zv-source-badge [source]="source()" [known]="known()" />
        }
      </zv-row-label>
      @if (readOnly() && !isTyping()) {
        <span class="zv-row-value" [class.zv-reading]="measured()" [zvMarkup]="reading()"></span>
      } @else {
        <input
          unitEntry
          class="zv-entry number"
          [attr.aria-label]="label()"
          [placeholder]="example()"
          [value]="value()"
          [kind]="kind()"
          [units]="units()"
          [whole]="whole()"
          [saveOn]="saveOn()"
          (input)="type()"
          (valueChange)="changed.emit($event)"
          (left)="leave()"
        />
      }
      <ng-content />
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
    /* A number with far too many digits leaves the label its place. */
    .zv-row-value {
      max-width: 65%;
      overflow-wrap: anywhere;
      text-wrap: balance;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
})
export class ValueRow {
  readonly label = input.required<string>();
  readonly unit = input<string>();
  readonly value = input<Loose>();
  readonly icon = input<string>();

  /** Such as "temperature1"; `units`, the engine, turns it into the user's unit. */
  readonly kind = input<NumberKind>();
  readonly units = input<UnitDisplay>();
  /** The most that a share can be: 100 for a humidity, 1 for a power factor. */
  readonly whole = input<number>();
  /** A read-only value may be shown as another kind, such as one with its unit. */
  readonly shownAs = input<DisplayKind>();
  /** The engine has formatted `value` already; its units may hold markup. Any other text is shown as it stands. */
  readonly formatted = input(false);

  readonly source = input<string | null>();
  readonly known = input<readonly string[]>();
  /** A reading of the system under test: a higher row and a large number. */
  readonly measured = input(false);
  readonly readOnly = input(false);
  /** An example in it, such as "i.e. 90.4", is in internal units. */
  readonly placeholder = input('');
  readonly saveOn = input<SaveOn>('leave');

  /** May also come from a row that has become read-only since the user began to type. */
  readonly changed = output<number | null>();
  readonly left = output<void>();

  /** Whether the user is typing: an instrument that begins to send must not take the entry away then. */
  protected readonly isTyping = signal(false);
  private typingEnds?: ReturnType<typeof setTimeout>;

  constructor() {
    addOwnIcons();
  }

  protected type(): void {
    this.isTyping.set(true);
    clearTimeout(this.typingEnds);
    this.typingEnds = setTimeout(() => this.isTyping.set(false), STILL_TYPING);
  }

  protected leave(): void {
    clearTimeout(this.typingEnds);
    this.isTyping.set(false);
    this.left.emit();
  }

  protected example(): string {
    const [placeholder, kind] = [this.placeholder(), this.kind()];
    if (!kind) return placeholder;
    const text = new UnitText(this.units(), kind);
    return placeholder.replace(/^i\.e\. ([\d.]+)$/, (_, amount: string) => `i.e. ${Number(text.toEntry(amount))}`);
  }

  protected reading(): string {
    const [value, kind, units] = [this.value(), this.shownAs() ?? this.kind(), this.units()];
    if (units && kind) return units.prettifyData(value, kind);
    const text = String(value ?? '') || '--';
    return this.formatted() ? text : escapeMarkup(text);
  }
}
