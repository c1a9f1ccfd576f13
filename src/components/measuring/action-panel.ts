/*
 * Turns one panel object into a row of buttons, with a scale's reading above it and lines of notes
 * below it when the panel carries them. Data comes in through one input and a click goes out
 * through one output, so what a button does is up to the listener. A scale changes the buttons
 * too: they become solid and lose their round shape. Nothing is remembered between panels, so a
 * new object redraws the whole view.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircle, eye, fingerPrint, refreshOutline } from 'ionicons/icons';
import type { Panel, PanelTap } from './panels';

/** Characters of the scale's reading and total that stand beside each other in full size. */
const ROOM = 26;

/** The buttons of a bottom view, in one line. */
@Component({
  selector: 'zv-action-panel',
  imports: [IonButton, IonIcon],
  template: `
    @let shown = panel();
    @if (shown.scale; as scale) {
      <p class="scale" [class.long]="scale.weight.length + scale.total.length > ROOM">
        <b class="zv-number">{{ scale.weight }}</b>
        <span class="maker">Fieldpiece</span>
        @if (scale.total) {
          <span class="total zv-number">{{ scale.total }}</span>
        }
      </p>
    }
    <div class="buttons" [class.steps]="shown.buttons.length > 1 && shown.buttons[0].step">
      @for (button of shown.buttons; track button.label + button.step) {
        <ion-button
          [shape]="shown.scale ? undefined : 'round'"
          [fill]="shown.scale ? 'solid' : 'outline'"
          [color]="button.danger ? 'danger' : 'primary'"
          (click)="tapped.emit(button.tap)"
        >
          @if (button.icon) {
            <ion-icon slot="start" [name]="button.icon" aria-hidden="true" />
          }
          @if (button.step) {
            <span class="step">{{ button.step }}</span>
          }
          @if (button.maker) {
            <span class="maker">{{ button.maker }}</span>
          }
          {{ button.label }}
        </ion-button>
      }
    </div>
    @if (shown.note) {
      <p class="note">
        @for (line of shown.note; track line) {
          <span>{{ line }}</span>
        }
      </p>
    }
  `,
  styles: `
    .buttons {
      display: flex;
      justify-content: center;
      gap: 10px;
    }
    ion-button {
      --padding-start: 20px;
      --padding-end: 20px;
      flex: none;
      /* Where the panel is drawn smaller, a finger still finds its 44 px. */
      min-height: var(--panel-button, 48px);
      /* The line is as wide as the screen: large texts grow only a little, and beside a scale's weight not at all. */
      font-size: min(18px, 20px / var(--zv-text-scale, 1));
    }
    /* Two steps that are open at once. */
    .steps ion-button {
      --padding-start: 10px;
      --padding-end: 10px;
      font-size: calc(16px / var(--zv-text-scale, 1));
    }
    .scale + .buttons {
      gap: 8px;
    }
    .scale + .buttons ion-button {
      --padding-start: 13px;
      --padding-end: 13px;
      font-size: calc(17px / var(--zv-text-scale, 1));
    }
    .scale {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 10px;
      margin: 0 0 6px;
      font-size: calc(17px / var(--zv-text-scale, 1));
      white-space: nowrap;
    }
    .scale b {
      font-size: calc(32px / var(--zv-text-scale, 1));
      line-height: 1.15;
    }
    .scale.long {
      gap: 6px;
      font-size: calc(15px / var(--zv-text-scale, 1));
    }
    .scale.long b {
      font-size: calc(26px / var(--zv-text-scale, 1));
      line-height: 1.42;
    }
    .maker {
      margin-inline-end: 8px;
      padding: 1px 8px;
      border: 1px solid var(--zv-field);
      border-radius: 6px;
      background: #ffffff;
      color: var(--zv-ink-2);
      font-size: calc(15px / var(--zv-text-scale, 1));
      font-weight: 600;
    }
    .scale .maker {
      margin: 0;
    }
    .total {
      color: var(--zv-ink-2);
    }
    .step {
      display: inline-block;
      width: 26px;
      margin-inline-end: 8px;
      border-radius: 13px;
      background: var(--ion-color-primary);
      color: #ffffff;
      font-size: calc(16px / var(--zv-text-scale, 1));
      line-height: 1.625;
      text-align: center;
    }
    .note {
      margin: 0;
      color: var(--ion-color-danger);
      font-style: italic;
      font-weight: 700;
      text-align: center;
    }
    .note span {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ActionPanel {
  /**
   * Required because the template reads its fields without a fallback. Buttons are tracked by
   * label plus step and notes by their own text, so these must differ within one panel or Angular
   * finds duplicate keys. The first button decides on the narrow step layout: a row that starts
   * with Back and goes on with step 2 keeps its wide padding, because Back has no step.
   */
  readonly panel = input.required<Panel>();

  /**
   * Passes on the `tap` of the clicked button unchanged, so each button of a panel has to carry
   * everything the listener needs to tell it from the others.
   */
  readonly tapped = output<PanelTap>();

  /**
   * Templates see class members but not module constants, hence this copy. A weight of 12
   * characters and a total of 14 make 26 and stay large; one character more switches to the
   * smaller type. An empty total counts as 0 and isn't drawn.
   */
  protected readonly ROOM = ROOM;

  constructor() {
    // Ionicons finds a picture by name among those registered here or elsewhere. A panel that
    // names a new icon needs it added, or the button shows its label without the picture.
    addIcons({ addCircle, eye, fingerPrint, refreshOutline });
  }
}
