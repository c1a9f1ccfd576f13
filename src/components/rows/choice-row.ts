/*
 * Shows a label with the chosen text and lets the user pick another option. An unseen control
 * covers the row: a native select, or with inSheet a button that opens a dialog. Options are first
 * brought into one form by toChoice, and current holds the index of the one that fits the stored
 * value. Both ways of picking end in valueChange, and the row shows the new text only when the
 * parent passes the value back in.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { Dialogs } from '../../providers/dialogs/dialogs';
import type { Loose } from '../../providers/engine/formulas/presence';
import { type ChoiceOption, chosen, toChoice } from '../entries/choices';
import { FieldMarks } from '../entries/field-marks';
import { Icon } from '../icons/icon';
import { addOwnIcons } from '../icons/own-icons';
import { RowLabel } from './row-label';

const UP_DOWN =
  "data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='currentColor' stroke-width='2.4' stroke-linecap='round' stroke-linejoin='round'><path d='m6 9 6-5 6 5M6 15l6 5 6-5'/></svg>";

/** One out of a few options, chosen in the phone's own list or in an action sheet. The whole row opens it. */
@Component({
  selector: 'zv-choice-row',
  imports: [Icon, RowLabel],
  template: `
    <div class="zv-row">
      @if (icon(); as name) {
        <zv-icon [name]="name" aria-hidden="true" />
      }
      <zv-row-label [label]="label()" [unit]="unit()" />
      <span class="zv-row-value" [class.empty]="!text()" aria-hidden="true">{{
        text() || (readOnly() ? '--' : placeholder())
      }}</span>
      @if (!readOnly()) {
        <zv-icon class="zv-row-end" name="zv-up-down" aria-hidden="true" />
        @if (inSheet()) {
          <button type="button" [attr.aria-label]="label() + ' ' + text()" (click)="openSheet()"></button>
        } @else {
          <select #list [attr.aria-label]="label()" (change)="choose(list)">
            <option value="" hidden disabled [selected]="current() < 0">{{ placeholder() }}</option>
            @for (choice of choices(); track $index) {
              <option [value]="choice.value" [selected]="$index === current()">{{ choice.text }}</option>
            }
          </select>
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    select,
    button {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      border: 0;
      opacity: 0;
      font-size: 18px;
    }
    button {
      outline: none;
      background: none;
      opacity: 1;
    }
  `,
  hostDirectives: [{ directive: FieldMarks, inputs: ['required', 'missing'] }],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChoiceRow<T extends Loose> {
  readonly label = input.required<string>();
  readonly unit = input<string>();
  readonly icon = input<string>();
  /**
   * Wider than T on purpose of the type: a stored value need not be one of the options.
   */
  readonly value = input<Loose>();
  readonly options = input.required<readonly ChoiceOption<T>[]>();
  readonly placeholder = input('Select');
  /**
   * Removes the select and the button altogether, and an empty value then shows as "--" instead of
   * the placeholder.
   */
  readonly readOnly = input(false);
  readonly inSheet = input(false);

  readonly valueChange = output<T>();

  protected readonly choices = computed(() => this.options().map((option) => toChoice<T>(option)));
  /**
   * When nothing fits, the rest of the class counts on -1: adding 1 gives 0, the index of the
   * placeholder in the select.
   */
  protected readonly current = computed(() => chosen(this.choices(), this.value()));
  /** A stored value that is no longer offered still shows. */
  protected readonly text = computed(() => this.choices()[this.current()]?.text ?? String(this.value() ?? ''));

  private readonly dialogs = inject(Dialogs);

  constructor() {
    addOwnIcons();
    addIcons({ 'zv-up-down': UP_DOWN });
  }

  /**
   * Works by index, not by the select's own value, which is a string; so a numeric option is
   * emitted as a number. With selectedIndex 2 the result is choices()[1], and index 0 finds
   * nothing. The reset waits for a timeout so that the parent can first answer the emitted value.
   */
  protected choose(list: HTMLSelectElement): void {
    // The first option stands for "none yet".
    const choice = this.choices()[list.selectedIndex - 1];
    if (choice) this.valueChange.emit(choice.value);
    // Shows the stored value again when the choice was not taken over.
    setTimeout(() => (list.selectedIndex = this.current() + 1));
  }

  protected async openSheet(): Promise<void> {
    // Kept from before the wait, so the answer is matched against the list the user saw, even if
    // the options change while the dialog is open.
    const choices = this.choices();
    const picked = await this.dialogs.choose(this.label(), [...choices.map(({ text }) => text), 'Cancel']);
    // The dialog's answer is matched by its text, so option texts should differ: of two equal ones
    // the first is taken. An answer that matches none of them emits nothing.
    const choice = choices.find(({ text }) => text === picked);
    if (choice) this.valueChange.emit(choice.value);
  }
}
