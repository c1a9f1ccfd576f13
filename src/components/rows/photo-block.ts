import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { camera } from 'ionicons/icons';

/**
 * The photo that belongs to a group of rows: a small picture that opens the large one, and the way to take it. What
 * stands inside the element stands between the two.
 */
@Component({
  selector: 'zv-photo-block',
  imports: [IonButton, IonIcon],
  template: `
    @if (picture(); as address) {
      <button type="button" class="thumbnail" aria-label="View Photo" (click)="view.emit()">
        <img [src]="address" alt="" />
      </button>
    }
    <ng-content />
    <ion-button expand="block" fill="outline" (click)="take.emit()">
      <ion-icon slot="start" name="camera" aria-hidden="true" />{{ picture() ? 'Re-take Photo' : 'Take Photo' }}
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: 12px;
    }
    .thumbnail {
      display: block;
      width: 144px;
      aspect-ratio: 4 / 3;
      margin: 0 auto 12px;
      padding: 0;
      border: 0;
      border-radius: 8px;
      background: var(--zv-chip);
      overflow: hidden;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    ion-button {
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PhotoBlock {
  /** Where the picture can be loaded from; empty before one was taken. */
  readonly picture = input<string | null>();
  readonly take = output<void>();
  readonly view = output<void>();

  constructor() {
    addIcons({ camera });
  }
}
