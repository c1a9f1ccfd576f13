import { Directive, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { addOwnIcons } from '../icons/own-icons';

/** A row that is answered with yes or no. A tap anywhere on it changes the answer. */
@Directive()
export abstract class YesNoRow {
  readonly label = input.required<string>();
  readonly icon = input<string>();
  readonly value = input<unknown>();
  readonly readOnly = input(false);
  readonly disabled = input(false);
  /** There is something to read about it. */
  readonly explained = input(false);
  readonly valueChange = output<boolean>();
  readonly explain = output<void>();

  /** Unless given, a screen reader tells of a checkbox. */
  protected readonly role: 'switch' | null = null;

  constructor() {
    addOwnIcons();
    addIcons({ informationCircleOutline });
  }
}
