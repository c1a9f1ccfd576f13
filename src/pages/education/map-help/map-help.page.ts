/*
 * Explains the map pins in a fixed list, one row for each pin with its picture, name and meaning.
 * The rows come from a constant, so the page needs no data from outside and has no state that
 * changes.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../components/frame/page-header';

/**
 * The pictures are file names under assets/img, a folder that the template puts in front. Names
 * have to be unique, as the list is tracked by them. They also stand beside the pictures as text,
 * which is why the images have an empty alt.
 */
const PINS = [
  { picture: 'marker-blue-blk.png', name: 'Active Pin', text: 'A pin currently being worked in.' },
  { picture: 'marker-green-blk.png', name: 'Completed Pin', text: 'A pin that has been finished.' },
  { picture: 'marker-yellow-blk.png', name: 'Open Pin', text: 'A pin that has been created.' },
  { picture: 'marker-red-blk.png', name: 'Unstarted Open Pin', text: 'A pin that has been created but not started' },
  { picture: 'map-current-location.png', name: 'Current Location', text: "Shows a person's current location." },
];

/** What the pins on the maps mean, shown with the very pictures of the maps. */
@Component({
  selector: 'page-map-help',
  imports: [IonHeader, IonContent, PageHeader],
  template: `
    <ion-header><zv-page-header title="Map Help" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <section class="zv-card">
          @for (pin of pins; track pin.name) {
            <div class="zv-row">
              <img [src]="'assets/img/' + pin.picture" alt="" />
              <span class="zv-row-label"
                ><b>{{ pin.name }}</b
                ><br /><small>{{ pin.text }}</small></span
              >
            </div>
          }
        </section>
      </div>
    </ion-content>
  `,
  styles: `
    .zv-row {
      min-height: 69px;
    }
    img {
      width: 23px;
      height: 30.5px;
      object-fit: contain;
    }
  `,
})
export class MapHelpPage {
  /**
   * Makes the constant of the module reachable for the template.
   */
  protected readonly pins = PINS;
}
