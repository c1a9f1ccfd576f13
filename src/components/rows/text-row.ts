import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { scanOutline } from 'ionicons/icons';
import { dateEntry } from '../entries/date-text';
import { FieldMarks } from '../entries/field-marks';
import { RowLabel } from './row-label';

/** "digits" is for numbers that are names, such as a postal code: "02139" stays as it is. */
type TextKind = 'text' | 'digits' | 'email' | 'tel' | 'url' | 'date' | 'lines';

/** A text entry. What is typed is handed on as text, at every key. */
@Component({
  selector: 'zv-text-row',
  imports: [IonIcon, RowLabel],
  template: `
    <div class="zv-row" [class.tall]="kind() === 'lines'">
      <zv-row-label [label]="label()" [unit]="unit()" />
      @if (readOnly()) {
        <span class="zv-row-value text" [class.empty]="!text()">{{ text() || '--' }}</span>
      } @else if (kind() === 'lines') {
        <textarea
          #field
          class="zv-entry"
          [attr.aria-label]="label()"
          [placeholder]="placeholder()"
          [value]="text()"
          (input)="valueChange.emit(field.value)"
          (blur)="leave(field)"
        ></textarea>
      } @else {
        <input
          #field
          class="zv-entry"
          autocomplete="off"
          [type]="type()"
          [attr.inputmode]="kind() === 'digits' ? 'numeric' : null"
          [attr.autocapitalize]="upperCase() ? 'characters' : kind() === 'text' ? 'sentences' : 'off'"
          [attr.aria-label]="label()"
          [placeholder]="placeholder()"
          [value]="text()"
          (input)="valueChange.emit(field.value)"
          (blur)="leave(field)"
        />
        @if (scan()) {
          <button type="button" class="scan" [attr.aria-label]="'Scan ' + label()" (click)="scanTap.emit()">
            <ion-icon name="scan-outline" aria-hidden="true" />
          </button>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    .zv-row {
      gap: 8px;
    }
    .zv-row-label {
      flex: 0 1 38%;
    }
    .zv-row.tall {
      flex-direction: column;
      align-items: stretch;
      padding-block: 12px;
    }
    .zv-row-value.text {
      flex: 1;
      font-family: inherit;
      font-size: 18px;
      white-space: pre-line;
    }
    .zv-row.tall .zv-row-value {
      max-width: none;
      text-align: start;
    }
    input {
      flex: 1 1 0;
    }
    .scan {
      flex: none;
      width: 44px;
      height: 44px;
      padding: 0;
      border: 0;
      border-radius: var(--zv-radius-entry);
      background: var(--ion-color-primary);
      color: #ffffff;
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
  readonly value = input<string | number | null>();
  readonly kind = input<TextKind>('text');
  readonly placeholder = input('');
  /** Turned into capitals when the field is left. */
  readonly upperCase = input(false);
  readonly scan = input(false);
  readonly readOnly = input(false);

  readonly valueChange = output<string>();
  readonly left = output<void>();
  readonly scanTap = output<void>();

  protected readonly text = computed(() =>
    this.kind() === 'date' ? dateEntry(this.value()) : String(this.value() ?? ''),
  );
  protected readonly type = computed(() => {
    const kind = this.kind();
    return kind === 'digits' || kind === 'lines' ? 'text' : kind;
  });

  constructor() {
    addIcons({ scanOutline });
  }

  protected leave(field: HTMLInputElement | HTMLTextAreaElement): void {
    const upper = field.value.toUpperCase();
    if (this.upperCase() && upper !== field.value) {
      field.value = upper;
      this.valueChange.emit(upper);
    }
    this.left.emit();
  }
}
