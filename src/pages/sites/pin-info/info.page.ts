/*
 * Puts one draggable pin on a map beside a form and gives both back as a single record. The first
 * showing resets the injected map state, adds the pin at a fixed start and then asks for the
 * phone's position, which goes to the map state and not to the pin. Submitting reads the pin back
 * from that same state, so its address must have arrived there by then.
 */
import { Component, inject } from '@angular/core';
import { SubmitPage } from '../../../components/frame/submit-page';
import { SectionHead } from '../../../components/frame/section-head';
import { MapComponent } from '../../../components/map/map-panel';
import { SegmentRow } from '../../../components/rows/segment-row';
import { TextRow } from '../../../components/rows/text-row';
import { POSITION } from '../../../platform/tokens';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { MARKERS } from '../../../providers/map-state/map-pin';
import { MAP_STATE } from '../../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../../providers/navigation/navigation';
import { emptyEntries, pinInfoRecord } from './pin-info';

/** Where the pin stands until it is dragged. */
const START = { latitude: 20, longitude: 20 };
const ZOOM = 10;

/** Places a pin and describes what is there. The page that opened this form gets its record. */
@Component({
  selector: 'page-info',
  imports: [MapComponent, SectionHead, SegmentRow, SubmitPage, TextRow],
  templateUrl: './info.page.html',
  styles: `
    zv-map-panel {
      height: clamp(260px, 40vh, 420px);
      margin-bottom: var(--zv-margin);
    }
  `,
})
export class InfoPage implements PageHooks {
  private readonly mapState = inject(MAP_STATE);
  private readonly position = inject(POSITION);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);

  protected readonly entries = emptyEntries();
  /**
   * Keeps a later showing of the same page from resetting the map and the pin.
   */
  protected isShown = false;

  pageShown(): void {
    if (!this.isShown) this.showMap();
  }

  private showMap(): void {
    const { mapState } = this;
    // Comes before the settings and the new pin, because `submit` takes whichever pin is first in
    // the list.
    mapState.clearAllData();
    Object.assign(mapState, START);
    mapState.zoom = ZOOM;
    mapState.hasSearchBar = mapState.mapOnAddPage = mapState.getTheAddress = true;
    mapState.mapType = 'roadmap';
    mapState.addPin({ id: '', ...START, markerIcon: MARKERS.red, draggable: true });
    this.isShown = true;
    // Not awaited: the map stands at the start place, whether or not a position ever comes.
    void this.centre();
  }

  private async centre(): Promise<void> {
    try {
      const { latitude, longitude } = await this.position.once();
      Object.assign(this.mapState, { latitude, longitude });
    } catch {
      console.warn('Error getting location');
    }
  }

  /** Not for makes, which keep their makers' spelling. */
  protected upperCase(kind: string, text: string): void {
    // An emptied field is left alone, and a `kind` other than the two below changes nothing.
    if (!text) return;
    if (kind === 'model') this.entries.equipment_model = text.toUpperCase();
    if (kind === 'serial') this.entries.equipment_serial = text.toUpperCase();
  }

  protected async submit(): Promise<void> {
    const [pin] = this.mapState.pins;
    // Covers both a missing pin and one whose address is unset or empty. The page then stays open
    // with its entries.
    if (!pin?.address)
      return this.dialogs.tell('Location Not Found', 'Please enter a new location to continue.', 'Ok', {
        in: 'message',
      });
    await this.navigation.leave(pinInfoRecord(this.entries, pin));
  }
}
