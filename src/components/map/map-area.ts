/*
 * Picks between two notes and, independently of them, the map panel, all from the state of the
 * host it is given. A missing connection or location wins over waiting, and a note can stand above
 * a map that is still shown. The retry button only emits, so the parent has to act on it.
 */
import { Component, input, output } from '@angular/core';
import { Note } from '../frame/note';
import { type MapHost, NO_MAP } from './map-host';
import { MapComponent } from './map-panel';

/** The place of a page's map, and what stands there instead while none can be shown. */
@Component({
  selector: 'zv-map-area',
  imports: [MapComponent, Note],
  template: `
    @if (host().missingInternet || host().missingLocation) {
      <zv-note icon="cloud-offline-outline" [text]="NO_MAP" action="Retry Loading Map" (act)="retry.emit()" />
    } @else if (host().waiting) {
      <zv-note [waiting]="true" text="Finding your location..." />
    }
    @for (map of host().shown ? [host().shown] : []; track map) {
      <zv-map-panel />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      justify-content: center;
    }
    zv-map-panel {
      flex: 1;
      min-height: 0;
    }
    zv-note {
      flex: none;
      padding-block: 20px;
    }
    @media (max-height: 750px) {
      zv-note {
        gap: 8px;
        padding-block: 8px;
      }
    }
    /* Where the place is too small for both, a page says so. */
    zv-note + zv-map-panel {
      display: var(--map-beside-note, flex);
    }
  `,
})
export class MapArea {
  /**
   * Templates reach only members of the class, so the imported constant is repeated here.
   */
  protected readonly NO_MAP = NO_MAP;
  /**
   * Its `shown` value is the tracking key of the panel: another value destroys the panel and
   * builds a new one.
   */
  readonly host = input.required<MapHost>();
  readonly retry = output<void>();
}
