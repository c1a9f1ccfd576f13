import { ApplicationRef, Directive, DoCheck, ElementRef, inject, input, output } from '@angular/core';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { hasReading, type Loose } from '../../providers/engine/formulas/presence';
import { isPossible } from './limits';
import { goToNext } from './next-entry';
import { NumberField } from './number-field';
import { type NumberKind, type UnitDisplay, UnitText } from './unit-text';

/** When an entry is handed on: on leaving the field or after a pause in typing, at every key, or at both. */
export type SaveOn = 'leave' | 'key' | 'both';

/** A number field in the user's unit over a value in the internal one. */
@Directive({
  selector: 'input[unitEntry]',
  host: {
    type: 'number',
    step: 'any',
    autocomplete: 'off',
    '[class.invalid]': 'field.invalid',
    '(focus)': 'enter()',
    '(input)': 'typed()',
    '(blur)': 'leave()',
    '(typingpaused)': 'pause()',
    enterkeyhint: 'next',
    '(keydown.enter)': 'goOn($event)',
  },
})
export class UnitEntry implements DoCheck {
  protected readonly element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected readonly field = new NumberField(this.element);
  private readonly app = inject(ApplicationRef);
  private readonly dialogs = inject(Dialogs);
  /** The value when the field got the focus, and whether an entry has replaced it since. */
  private before: Loose;
  private isChanged = false;

  readonly value = input<Loose>();
  /** What is entered, such as "temperature1"; without a kind the number stays as it is. */
  readonly kind = input<NumberKind>();
  readonly units = input<UnitDisplay>();
  /** Of a share, such as 100 for percent: nothing above it is taken, and nothing below 0. */
  readonly whole = input<number>();
  readonly saveOn = input<SaveOn>('leave');

  /** The entry in internal units; null when the field has been emptied. */
  readonly valueChange = output<number | null>();
  readonly left = output<void>();

  ngDoCheck(): void {
    this.field.show(this.value(), this.text());
  }

  private text(): UnitText {
    return new UnitText(this.units(), this.kind());
  }

  private isPossible(value: number | null): boolean {
    return isPossible(this.kind(), value, this.whole());
  }

  protected enter(): void {
    this.before = this.value();
    this.field.enter();
  }

  protected typed(): void {
    this.field.type();
    if (this.saveOn() !== 'leave') this.save();
  }

  protected pause(): void {
    if (this.saveOn() === 'leave' && this.field.isTyped) this.save();
  }

  protected leave(): void {
    if (this.field.leave()) {
      if (this.field.invalid || !this.isPossible(this.field.read(this.text()))) this.refuse();
      else if (this.saveOn() !== 'key') this.save();
    }
    this.isChanged = false;
    this.left.emit();
  }

  /** Keeps the value from before the entry, also where each key had been saved already. */
  private refuse(): void {
    const { before, element } = this;
    if (this.isChanged) this.valueChange.emit(hasReading(before) ? Number(before) : null);
    // For a text that is no number, such as "--", the browser gives an empty value.
    void this.dialogs.brief(`${element.value || 'That'} can’t be right: nothing was changed`);
  }

  /** Enter leads through a form without closing the keyboard, and closes it at the end. */
  protected goOn(event: Event): void {
    event.preventDefault();
    // Redrawn first, since the last keys may have hidden the entry that follows.
    this.app.tick();
    goToNext(this.element);
  }

  private save(): void {
    if (this.field.invalid) return;
    const value = this.field.read(this.text());
    if (!this.isPossible(value)) return;
    this.isChanged = true;
    this.valueChange.emit(value);
  }
}
