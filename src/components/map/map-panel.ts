import {
  type AfterViewChecked,
  type AfterViewInit,
  Component,
  type DoCheck,
  ElementRef,
  inject,
  NgZone,
  type OnDestroy,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { addIcons } from 'ionicons';
import { helpCircleOutline, locateOutline, searchOutline } from 'ionicons/icons';
import { filter, Subscription, take } from 'rxjs';
import { POSITION_LIMIT } from '../../platform/position/position';
import { NETWORK_STATUS } from '../../platform/tokens';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { LOCATION_PROVIDER } from '../../providers/location/location.provider';
import type { MapPin } from '../../providers/map-state/map-pin';
import { MAP_STATE, PLACES } from '../../providers/map-state/map-state.provider';
import type { Place } from '../../providers/map-state/places';
import { isOnEarth, type Position } from '../../providers/global-vars/positions';
import { Navigation } from '../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../providers/settings/app-settings.provider';
import { Icon } from '../icons/icon';
import type { MapCanvas } from './map-canvas';
import { NO_MAP } from './map-host';
import { PinWindow, type PinAct } from './pin-window';
import { PlaceSearch } from './place-search';
import { copySystem, startNewSystem, type ScratchNeeds } from './scratch-records';

/** ms by when a new map's page has its final size. */
const BEFORE_FIT = 200;
const NEAR = 18;

/**
 * The map of every record page. It draws what stands in the shared map state, and tells through that state's channels
 * what the user does with the pins. One at a time: a page takes it away when it is no longer in sight.
 */
@Component({
  selector: 'zv-map-panel',
  imports: [Icon, PinWindow, PlaceSearch],
  templateUrl: './map-panel.html',
  styleUrl: './map-panel.css',
  // Most of what is drawn here is made by Leaflet.
  encapsulation: ViewEncapsulation.None,
})
export class MapComponent implements AfterViewInit, DoCheck, AfterViewChecked, OnDestroy {
  protected readonly state = inject(MAP_STATE);
  private readonly places = inject(PLACES);
  private readonly location = inject(LOCATION_PROVIDER);
  private readonly vars = inject(GlobalVars);
  private readonly engine = inject(RAVAzedavo);
  private readonly dialogs = inject(Dialogs);
  private readonly navigation = inject(Navigation);
  private readonly zone = inject(NgZone);
  private readonly online = inject(NETWORK_STATUS).changes.pipe(filter((change) => change === 'back'));
  private readonly tiles = inject(APP_SETTINGS).mapTiles;

  private readonly ground = viewChild.required<ElementRef<HTMLElement>>('ground');
  private readonly window = viewChild.required('window', { read: ElementRef<HTMLElement> });

  /** The place search works only on a map that begins with a bar. */
  protected readonly canSearch = this.state.bottomBar;
  protected openPin?: MapPin;
  private canvas?: MapCanvas;
  private closed = false;
  private fitting?: ReturnType<typeof setTimeout>;
  private bestAccuracy?: number;
  private readonly listening = new Subscription();

  constructor() {
    addIcons({ helpCircleOutline, locateOutline, searchOutline });
  }

  async ngAfterViewInit(): Promise<void> {
    try {
      const { MapCanvas } = await import('./map-canvas');
      if (this.closed) return;
      this.canvas = this.zone.runOutsideAngular(
        () =>
          new MapCanvas(
            this.ground().nativeElement,
            this.window().nativeElement,
            this.tiles,
            {
              tapped: (pin) => this.zone.run(() => this.openInfoWindow(pin)),
              dropped: (pin, at) => this.zone.run(() => this.markerDragEnd(pin, at)),
              zoomed: (zoom) => this.zoomChange(zoom),
            },
            this.state,
          ),
      );
    } catch (error) {
      console.error('The map cannot be shown', error);
      // A browser, unlike a phone, may still have to load the library.
      this.listening.add(this.online.pipe(take(1)).subscribe(() => void this.ngAfterViewInit()));
      return;
    }
    // Before the pins are there, so that thousands of them are gathered only once.
    this.fitAll();
    this.ngAfterViewChecked();
    if (this.state.pins.length === 1) this.getPinLocation(this.state.pins[0]);
    this.listening.add(this.state.refresh.subscribe(() => this.state.clearPins()));
    this.listening.add(this.state.help.subscribe(() => void this.navigation.push('MapHelpPage')));
    this.listening.add(this.online.subscribe(() => this.canvas?.reloadGround()));
    this.watchPosition();
    this.fitting = setTimeout(() => this.fitAll(), BEFORE_FIT);
  }

  ngDoCheck(): void {
    this.openPin = this.state.pins.find((pin) => pin.infoPinOpen);
  }

  ngAfterViewChecked(): void {
    const { canvas } = this;
    if (!canvas) return;
    this.zone.runOutsideAngular(() => {
      canvas.draw(this.state);
      canvas.showWindow(this.openPin);
    });
  }

  ngOnDestroy(): void {
    this.closed = true;
    clearTimeout(this.fitting);
    this.listening.unsubscribe();
    this.canvas?.remove();
  }

  /** Shows every pin and, where the page wants it, the phone. */
  fitAll(): void {
    const { currentLat, currentLong, pins, zoomWithLocation } = this.state;
    const places = pins.map(({ latitude, longitude }) => ({
      latitude: Number(latitude),
      longitude: Number(longitude),
    }));
    if (zoomWithLocation) places.push({ latitude: currentLat, longitude: currentLong });
    this.zone.runOutsideAngular(() => this.canvas?.fit(places.filter(isOnEarth)));
  }

  private zoomChange(zoom: number): void {
    this.state.zoom = zoom;
  }

  private watchPosition(): void {
    this.listening.add(
      this.location.locationObservable.subscribe((fix) => {
        if (this.bestAccuracy !== undefined && fix.accuracy > this.bestAccuracy) return;
        this.bestAccuracy = fix.accuracy;
        this.state.placePhone(fix);
      }),
    );
  }

  // Pins

  private openInfoWindow(pin: MapPin): void {
    for (const other of this.state.pins) other.infoPinOpen = false;
    pin.infoPinOpen = this.state.showInfoWindow;
  }

  private markerDragEnd(pin: MapPin, at: Position): void {
    if (pin.closeInfoBoxOnDragEnd) pin.infoPinOpen = false;
    if (pin.changeHeaderOnDragTo) pin.toolTipHeader = pin.changeHeaderOnDragTo;
    this.move(pin, at);
  }

  private move(pin: MapPin, { latitude, longitude }: Position): void {
    Object.assign(pin, { latitude, longitude, isMoved: true });
    Object.assign(this.state, { latitude, longitude });
    // The position is stored before its address is known: that may take long, and the app may end meanwhile.
    this.state.dragFunction(pin.id, latitude, longitude, '');
    if (this.state.getTheAddress) void this.setPinAddress(pin);
  }

  /** A site that has no street yet gets the one at its pin. */
  private getPinLocation(pin: MapPin): void {
    if (!pin.collectAddressOnLoad || this.vars.sites[pin.id]?.location?.address) return;
    this.state.dragFunction(pin.id, Number(pin.latitude), Number(pin.longitude), '');
    void this.setPinAddress(pin);
  }

  private async setPinAddress(pin: MapPin): Promise<void> {
    const at = { latitude: Number(pin.latitude), longitude: Number(pin.longitude) };
    const isThere = () => Number(pin.latitude) === at.latitude && Number(pin.longitude) === at.longitude;
    const found = await this.places.addressAt(at).catch(() => null);
    if (!isThere()) return;
    if (!found) {
      if (!this.closed) alert('No address available');
      return;
    }
    this.state.dragFunction(pin.id, at.latitude, at.longitude, found);
    // Stored before it is shown: a user who has read the address may leave the app.
    await this.vars.storeProjectStructure();
    if (!isThere()) return;
    const { address, city, state, zip } = found;
    Object.assign(pin, { address, address2: '', city, state, zip });
    if (pin.infoTextIsPinAddress) pin.infoText = [address, city, state, zip].join(', ');
  }

  protected async act(act: PinAct, pin: MapPin): Promise<void> {
    if (act === 'close') pin.infoPinOpen = false;
    else if (act === 'actions') await this.makePinLocationCurrentFunction(pin);
    else if (act === 'view') this.state.viewFunction(pin.id);
    else if (act === 'delete') this.state.deleteFunction(pin.id);
    else if (act === 'navigate') this.state.navigationFunction(pin.id);
    else if (act === 'copy') await copySystem(this.scratch(), pin.id);
    else await startNewSystem(this.scratch());
  }

  private scratch(): ScratchNeeds {
    return { vars: this.vars, engine: this.engine, location: this.location, map: this.state };
  }

  private async makePinLocationCurrentFunction(pin: MapPin): Promise<void> {
    const answer = await this.dialogs.choose('What would you like to do?', [
      'Move Pin to Current Location',
      'Get Current Location',
      'Cancel',
    ]);
    const { state } = this;
    const isMoved = answer === 'Move Pin to Current Location';
    if (answer === 'Get Current Location' || (isMoved && !state.isPhoneFound)) {
      const here = await this.location.findPhone(POSITION_LIMIT);
      if (this.closed) return;
      if (!here) return this.dialogs.tell('Cannot Load', `${NO_MAP}.`, 'ok', { in: 'message' });
      state.placePhone(here);
    }
    if (isMoved) this.move(pin, { latitude: state.currentLat, longitude: state.currentLong });
  }

  protected goToHelpPage(): void {
    this.state.helpFunction();
  }

  // The bar, and the search that it opens

  protected getCurrentLocation(): void {
    const { currentLat: latitude, currentLong: longitude } = this.state;
    this.state.zoom = NEAR;
    this.zone.runOutsideAngular(() => this.canvas?.goTo({ latitude, longitude }, NEAR));
  }

  /** Whether the entry for a search shows: not while a pin's window is open, whose head it would cover. */
  protected get isSearching(): boolean {
    return this.state.hasSearchBar && !this.openPin;
  }

  protected toggleSearch(): void {
    this.state.hasSearchBar = !this.isSearching;
    if (this.openPin) this.openPin.infoPinOpen = false;
  }

  protected goToPlace({ latitude, longitude }: Place): void {
    Object.assign(this.state, { latitude, longitude });
    const { activePin, mapOnAddPage, pins, zoom } = this.state;
    // Also if the place is the one that was chosen last: the map may have been moved away since.
    this.zone.runOutsideAngular(() => this.canvas?.goTo({ latitude, longitude }, zoom));
    if (!mapOnAddPage || !activePin) return;
    for (const pin of pins) if (pin.id === activePin) Object.assign(pin, { latitude, longitude });
  }
}
