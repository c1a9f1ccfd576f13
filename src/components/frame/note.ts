import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline, refresh, warningOutline } from 'ionicons/icons';
import { Icon } from '../icons/icon';

/**
 * In place of content that is not there: one sign, one sentence, and at most one button.
 * `icon` names the sign of an empty list; while waiting, a spinner stands there.
 */
@Component({
  selector: 'zv-note',
  imports: [Icon, IonIcon, IonButton, IonSpinner],
  template: `
    @if (waiting()) {
      <ion-spinner name="crescent" aria-hidden="true" />
    } @else {
      <zv-icon [name]="icon()" aria-hidden="true" />
    }
    <p>{{ text() }}</p>
    @if (action(); as label) {
      <ion-button (click)="act.emit()"
        ><ion-icon slot="start" name="refresh" aria-hidden="true" />{{ label }}</ion-button
      >
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 14px;
      padding: 44px 24px;
      text-align: center;
    }
    zv-icon,
    ion-spinner {
      width: 48px;
      height: 48px;
      font-size: 48px;
      color: var(--zv-ink-2);
    }
    ion-spinner {
      color: var(--ion-color-primary);
    }
    p {
      max-width: 300px;
      margin: 0;
      font-size: 18px;
      font-weight: 600;
      text-wrap: balance;
    }
  `,
  host: { role: 'status' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Note {
  readonly text = input.required<string>();
  /** `cloud-offline-outline` and `warning-outline` are known here; a page adds its own. */
  readonly icon = input('warning-outline');
  readonly waiting = input(false);
  /** The button's text, such as "Retry Loading Map". */
  readonly action = input<string>();
  readonly act = output<void>();

  constructor() {
    addIcons({ cloudOfflineOutline, refresh, warningOutline });
  }
}
