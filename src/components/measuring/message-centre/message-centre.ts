import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmark, refresh } from 'ionicons/icons';
import { addOwnIcons } from '../../icons/own-icons';
import type { Message, MessageTap } from './message';

/** Shorter instructions stand in larger type. */
const LONG = 25;
/** These take two lines. */
const TWO_LINES = 36;

/** The instruction of the guided charge and its answers, in place of the view selector. */
@Component({
  selector: 'zv-message-centre',
  imports: [IonButton, IonIcon],
  template: `
    @if (message(); as shown) {
      <section [class.full]="shown.buttons.length && shown.text.length >= TWO_LINES">
        <p id="message-center-message" aria-live="polite" [class.long]="long()" [innerHTML]="shown.text"></p>
        @if (shown.buttons.length || shown.sign) {
          <div class="answers">
            <!-- Each step has buttons of its own, or a double tap would answer the next one. -->
            @for (button of shown.buttons; track message()?.text + button.tap) {
              @if (button.label) {
                <ion-button color="primary" (click)="tapped.emit(button.tap)">
                  @if (button.checked) {
                    <ion-icon slot="start" name="checkmark" aria-hidden="true" />
                  }
                  {{ button.label }}
                </ion-button>
              } @else {
                <button type="button" aria-label="Confirm" (click)="tapped.emit(button.tap)">
                  <ion-icon name="checkmark" aria-hidden="true" />
                </button>
              }
            }
            @if (shown.sign; as sign) {
              <ion-icon [class]="'sign ' + sign.kind" [name]="sign.icon" role="img" [attr.aria-label]="sign.says" />
            }
          </div>
        }
      </section>
    }
  `,
  styles: `
    :host {
      align-self: stretch;
      container-type: size;
    }
    section {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 4px;
      height: 100%;
    }
    p {
      margin: 0;
      font-size: 24px;
      font-weight: 700;
      line-height: 1.15;
      text-align: center;
      text-wrap: balance;
    }
    p.long {
      font-size: 20px;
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
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      min-width: 72px;
      height: 44px;
      padding: 0;
      border: 0;
      border-radius: 14px;
      background: none;
      color: var(--ion-color-secondary);
      font-size: 38px;
    }
    button ion-icon {
      --ionicon-stroke-width: 56px;
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-primary);
    }
    .sign {
      font-size: 25px;
    }
    .counter-clockwise {
      transform: scaleX(-1);
    }
    /* Where there is no room below the text, the answers stand beside it. */
    @container (max-height: 95px) {
      section.full {
        flex-direction: row;
      }
    }
    /* On the smallest phones they always do. */
    @container (max-height: 72px) {
      section {
        flex-direction: row;
        gap: 8px;
      }
      p,
      p.long {
        font-size: 16px;
      }
      .answers {
        gap: 6px;
      }
      ion-button {
        --padding-start: 8px;
        --padding-end: 8px;
        min-width: 50px;
        font-size: 16px;
      }
      button {
        min-width: 44px;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MessageCentre {
  readonly message = input<Message>();

  readonly tapped = output<MessageTap>();

  protected readonly TWO_LINES = TWO_LINES;
  protected readonly long = computed(() => (this.message()?.text.length ?? 0) >= LONG);

  constructor() {
    addOwnIcons();
    addIcons({ checkmark, refresh });
  }
}
