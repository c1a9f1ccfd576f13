import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** Holds the readings of a row or a group, and lets them go again. */
@Component({
  selector: 'zv-capture-buttons',
  imports: [IonButton],
  template: `
    @if (visible()) {
      @if (!captured() || incomplete()) {
        <ion-button size="small" shape="round" (click)="captureTap.emit()">Capture</ion-button>
      }
      @if (captured()) {
        <ion-button size="small" shape="round" color="danger" (click)="clearTap.emit()">Clear</ion-button>
      }
    }
  `,
  styles: ':host { display: inline-flex; flex: none; gap: 8px; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CaptureButtons {
  readonly captured = input(false);
  /** Only some readings of the group are held: the others can be held as well. */
  readonly incomplete = input(false);
  readonly visible = input(true);

  readonly captureTap = output<void>();
  readonly clearTap = output<void>();
}
