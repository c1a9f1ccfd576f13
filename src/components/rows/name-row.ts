import { ChangeDetectionStrategy, Component, input, linkedSignal, output, signal } from '@angular/core';

/** Characters that find room beside the label. */
const LONG_NAME = 18;
/** px; on such a phone they never do. */
const NARROW = 360;

/** A name that can be changed. A long one has a line of its own, and as many as it needs. */
@Component({
  selector: 'zv-name-row',
  template: `
    <label class="zv-row" [class.long]="isLong()">
      <span class="zv-row-label">{{ label() }}</span>
      <span class="name" [attr.data-name]="name()">
        <textarea
          #entry
          class="zv-entry"
          rows="1"
          autocomplete="off"
          autocapitalize="words"
          enterkeyhint="done"
          [value]="name()"
          (focus)="isEdited.set(true)"
          (input)="typed.emit(oneLine(entry.value))"
          (keydown.enter)="$event.preventDefault(); entry.blur()"
          (typingpaused)="left.emit(oneLine(entry.value))"
          (blur)="left.emit(oneLine(entry.value))"
        ></textarea>
      </span>
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
    .zv-row {
      gap: 14px;
      padding-block: 8px;
    }
    .zv-row-label {
      flex: none;
    }
    /* The entry grows with a copy of its text. */
    .name {
      display: grid;
      flex: 1;
      min-width: 0;
    }
    .name::after {
      content: attr(data-name) ' ';
      visibility: hidden;
      white-space: pre-wrap;
    }
    .name::after,
    textarea.zv-entry {
      grid-area: 1 / 1;
      box-sizing: border-box;
      min-height: 44px;
      padding: 10px 12px;
      border: 1.5px solid var(--zv-field);
      font-size: 18px;
      font-weight: 600;
      line-height: 1.2;
      overflow: hidden;
      overflow-wrap: anywhere;
    }
    .long {
      flex-direction: column;
      align-items: stretch;
      gap: 6px;
      padding-block: 10px 12px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameRow {
  readonly label = input.required<string>();
  readonly name = input('');

  readonly typed = output<string>();
  /** The name, when its entry is left. */
  readonly left = output<string>();

  protected readonly isEdited = signal(false);
  /** While the name is edited, the row keeps its form: otherwise the rows below would move away under the next tap. */
  protected readonly isLong = linkedSignal<{ name: string; isEdited: boolean }, boolean>({
    source: () => ({ name: this.name(), isEdited: this.isEdited() }),
    computation: ({ name, isEdited }, before) =>
      isEdited && before ? before.value : name.length > LONG_NAME || innerWidth < NARROW,
  });

  /** A pasted text may have several lines. */
  protected oneLine(text: string): string {
    return text.replace(/\s*[\r\n]+\s*/g, ' ');
  }
}
