import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** The logo, while the app starts behind the greeting. */
@Component({
  selector: 'page-zv',
  imports: [IonContent],
  template: `
    <ion-content [scrollY]="false">
      <div class="middle"><img src="assets/img/logo.svg" alt="Zelvora" /></div>
    </ion-content>
  `,
  styles: `
    ion-content {
      --background: var(--zv-bar);
    }
    .middle {
      display: grid;
      place-items: center;
      height: 100%;
    }
    img {
      width: 70%;
      max-width: 400px;
    }
  `,
})
export class ZVPage {}
