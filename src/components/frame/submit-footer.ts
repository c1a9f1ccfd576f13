/*
 * Shows the submit button and, if it has a text, a second one below it. Both vanish together when
 * `hidden` is set, or when the keyboard is up and the element stands in a footer. A tap on the
 * first finishes the current entry and then emits `submitted`; the second emits `secondTap`
 * directly.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark } from 'ionicons/icons';
import { KEYBOARD } from '../../platform/tokens';
import { finishEntry } from '../entries/finish-entry';

/** The button that ends a form, at its end or in an `ion-footer`. Steps aside for the keyboard in a footer. */
@Component({
  selector: 'zv-submit-footer',
  imports: [IonButton, IonIcon],
  template: `
    @if (!hidden() && !(inFooter() && keyboardShown())) {
      <ion-button class="zv-submit" expand="block" color="secondary" [disabled]="disabled()" (click)="tap()">
        <ion-icon slot="start" name="checkmark" aria-hidden="true" />{{ text() }}
      </ion-button>
      @if (second(); as label) {
        <ion-button expand="block" fill="outline" (click)="secondTap.emit()">{{ label }}</ion-button>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.in-footer) ion-button:last-child {
      margin-bottom: 0;
    }
  `,
  host: { '[class.in-footer]': 'inFooter()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SubmitFooter {
  readonly text = input('Submit');
  /** The text of a second button, such as "Change Site". */
  readonly second = input<string>();
  readonly hidden = input(false);
  /**
   * Applies to the submit button alone; the second one stays active.
   */
  readonly disabled = input(false);
  /**
   * Has to be set by the parent, as the element does not find out by itself where it stands.
   */
  readonly inFooter = input(false);

  readonly submitted = output<void>();
  readonly secondTap = output<void>();

  /**
   * False until the keyboard first reports, so the buttons show at the start.
   */
  protected readonly keyboardShown = toSignal(inject(KEYBOARD).shown, { initialValue: false });

  constructor() {
    addIcons({ checkmark });
  }

  protected tap(): void {
    // Has to come first: listeners of `submitted` run within the `emit` call.
    finishEntry();
    this.submitted.emit();
  }
}
