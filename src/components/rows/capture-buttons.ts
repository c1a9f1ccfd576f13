import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';

/** Holds the readings of a row or a group, and lets them go again. */
@Component({
  selector: 'zv-capture-buttons',
  imports: [IonButton],
  template: `
    @if (visible()) {
      @if (captured()) {
        <ion-button size="small" shape="round" color="danger" (click)="clearTap.emit()">Clear</ion-button>
      } @else {
        <ion-button size="small" shape="round" (click)="captureTap.emit()">Capture</ion-button>
      }
    }
  `,
  styles: ':host { display: inline-block; flex: none; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CaptureButtons {
  readonly captured = input(false);
  readonly visible = input(true);

  readonly captureTap = output<void>();
  readonly clearTap = output<void>();
}
