/*
 * Shows one message of the guided charge with its answers and an optional sign, and reports which
 * answer was tapped. It doesn't advance the procedure itself: the listener does, and the next
 * message then arrives through the input. The length of the text steers the layout, from large
 * type with the answers below, through smaller type, to answers that stand beside the text.
 * Compact mode overrides these sizes and puts text and answers in one row that may wrap.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, refresh } from 'ionicons/icons';
import { Icon } from '../../icons/icon';
import { addOwnIcons } from '../../icons/own-icons';
import type { Message, MessageTap } from './message';

/** Shorter instructions stand in larger type. */
const LONG = 25;
/** These take two lines. */
const TWO_LINES = 36;

/** The instruction of the guided charge and its answers, in place of the view selector. */
@Component({
  selector: 'zv-message-centre',
  imports: [IonButton, Icon, IonIcon],
  template: `
    @if (message(); as shown) {
      <section [class.compact]="compact()" [class.full]="shown.buttons.length && shown.text.length >= TWO_LINES">
        <div class="text">
          <p id="message-center-message" aria-live="polite" [class.long]="long()" [innerHTML]="shown.text"></p>
          @if (shown.beside) {
            <small>{{ shown.beside }}</small>
          }
        </div>
        @if (shown.buttons.length || shown.sign) {
          <div class="answers">
            <!-- Each step has buttons of its own, or a double tap would answer the next one. -->
            @for (button of shown.buttons; track message()?.text + button.tap) {
              <ion-button color="primary" [fill]="button.aside && 'outline'" (click)="tapped.emit(button.tap)">
                @if (button.checked) {
                  <ion-icon slot="start" name="checkmark" aria-hidden="true" />
                }
                {{ button.label }}
              </ion-button>
            }
            @if (shown.sign; as sign) {
              <zv-icon [class]="'sign ' + sign.kind" [name]="sign.icon" role="img" [attr.aria-label]="sign.says" />
            }
          </div>
        }
      </section>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-self: stretch;
    }
    section {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      flex: 1;
      gap: 4px;
      min-width: 0;
      padding: 4px 0;
    }
    .text {
      text-align: center;
      text-wrap: balance;
    }
    p {
      margin: 0;
      /* Large texts grow only a little: a third line would push the instruments into each other. */
      font-size: min(24px, 28px / var(--zv-text-scale, 1));
      font-weight: 700;
      line-height: 1.15;
    }
    small {
      display: block;
      font-size: min(14px, 17px / var(--zv-text-scale, 1));
      line-height: 1.2;
    }
    p.long {
      font-size: min(20px, 24px / var(--zv-text-scale, 1));
    }
    .answers {
      display: flex;
      flex: none;
      align-items: center;
      justify-content: center;
      gap: 10px;
    }
    ion-button {
      min-width: 92px;
      height: 44px;
      min-height: 44px;
      margin: 0;
    }
    .sign {
      font-size: 25px;
    }
    .counter-clockwise {
      transform: scaleX(-1);
    }
    /* A long text leaves no room below it, and on small phones there never is: the answers then stand beside it. */
    .full,
    .compact {
      flex-direction: row;
      gap: 8px;
    }
    /* In large type, even that takes two lines. */
    .compact {
      flex-wrap: wrap;
      padding: 0;
    }
    .compact .text {
      flex: 1 1 70px;
      min-width: min-content;
    }
    .compact p,
    .compact p.long {
      font-size: min(16px, 20px / var(--zv-text-scale, 1));
    }
    .compact .answers {
      gap: 6px;
    }
    .compact ion-button {
      --padding-start: 8px;
      --padding-end: 8px;
      min-width: 50px;
      font-size: min(16px, 20px / var(--zv-text-scale, 1));
    }
    .compact ion-button ion-icon {
      margin-inline: 0 4px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MessageCentre {
  /**
   * Undefined draws nothing. The text is bound as HTML, which Angular sanitizes first, so simple
   * inline markup works while scripts are dropped. Since answers are tracked by text and tap
   * together, two answers of one message must have different taps.
   */
  readonly message = input<Message>();
  /** There is only room for one line. */
  readonly compact = input(false);

  /**
   * Carries the tap of the answer, not its label, so labels can be reworded without touching the
   * listeners.
   */
  readonly tapped = output<MessageTap>();

  /**
   * Copied for the template. A text of 36 characters or more moves the answers beside it, but a
   * message that has just a sign keeps the sign below.
   */
  protected readonly TWO_LINES = TWO_LINES;
  /**
   * Markup counts towards the length, because the raw text is measured. 24 characters stay in
   * large type and 25 get the smaller one; a missing message counts as 0.
   */
  protected readonly long = computed(() => (this.message()?.text.length ?? 0) >= LONG);

  constructor() {
    // Both registrations are needed before the first drawing: answers use the checkmark, while the
    // signs take their pictures by name from the message. The two turning signs share the refresh
    // picture, which the styles mirror for counterclockwise.
    addOwnIcons();
    addIcons({ checkmark, refresh });
  }
}
