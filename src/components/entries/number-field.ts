import type { Loose } from '../../providers/engine/formulas/presence';
import type { UnitText } from './unit-text';

type Field = Pick<HTMLInputElement, 'value'> & { validity: Pick<ValidityState, 'badInput'> };

/** Keeps what was typed into a number field as it was typed ("3.50"), until the value becomes another one. */
export class NumberField {
  private editing = false;
  private typed = false;
  private shown: string | null = null;

  constructor(private readonly field: Field) {}

  enter(): void {
    this.editing = true;
    this.typed = false;
  }

  type(): void {
    this.typed = true;
  }

  /** Whether something has been typed since the field got the focus. */
  get isTyped(): boolean {
    return this.typed;
  }

  /** Whether there is something to save. Where nothing was typed there isn't: the text shown may be a rounded value. */
  leave(): boolean {
    this.editing = false;
    const { typed } = this;
    this.typed = false;
    // An entry that can't be read is replaced by the stored value.
    if (this.invalid) this.shown = null;
    return typed;
  }

  /** Writes the field when the value's own text has changed, by a reading or another unit. */
  show(value: Loose, text: UnitText): void {
    if (this.editing) return;
    const entry = text.toEntry(value);
    if (entry === this.shown) return;
    this.shown = entry;
    this.field.value = entry;
  }

  get invalid(): boolean {
    return this.field.validity.badInput;
  }

  /** The entry in internal units; null when the field is empty. */
  read(text: UnitText): number | null {
    const value = text.toInternal(this.field.value);
    this.shown = text.toEntry(value);
    return value;
  }
}
