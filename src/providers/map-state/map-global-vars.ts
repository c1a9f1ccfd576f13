import { POSITION_LIMIT, type PositionSource } from '../../platform/position/position';
import { LatestListener } from '../global-vars/channels';
import type { GlobalVars } from '../global-vars/global-vars';
import { hasLeft } from '../global-vars/quick-tests/on-site';
import type { AppSettings } from '../settings/app-settings';
import type { FoundAddress, MapPin, PinDragEvent } from './map-pin';
import { olderPins } from './older-pins';
import type { Position } from '../global-vars/positions';
import { staticMapAddress } from './static-map';

export type MapType = 'hybrid' | 'roadmap' | '';

export interface MapStateNeeds {
  vars: GlobalVars;
  position: PositionSource;
  settings: Pick<AppSettings, 'mapsURL' | 'mapsKey' | 'mapMarkerURL' | 'mapStart'>;
}

const ZOOM = 19;
/** ms that `getStaticImage` waits, so that the picture can be loaded. */
const PICTURE_WAIT = 1000;

/**
 * What the map on screen shows. There is one map at a time; its page resets this state, fills it, and takes over the
 * channels that it listens to, each time it is shown.
 */
export class MapGlobalVars {
  /** The centre; also moved by a pin that is dragged and by the place search. */
  latitude: number;
  longitude: number;
  zoom = ZOOM;
  mapType: MapType = '';
  pins: MapPin[] = [];
  /** The place search shows. */
  hasSearchBar = false;
  /** The bar with "Current" and "Search"; the place search works only with it. */
  bottomBar = false;
  /** A place that is searched also moves the pin `activePin`. */
  mapOnAddPage = false;
  activePin = '';
  /** A pin that was moved gets the address of its new place. */
  getTheAddress = false;
  showInfoWindow = true;
  mapDisplayType = '';

  /** Where the phone is. This and what follows outlast `clearAllData`. */
  currentLat: number;
  currentLong: number;
  /** Whether the phone has found that place; otherwise it is only a place to begin with. */
  isPhoneFound = false;
  /** The phone's place is kept in view beside the pins. */
  zoomWithLocation = true;
  /** The newest static picture's address. It holds the maps key: hand it on, never log or store it. */
  chartSrc = '';

  readonly navigate = new LatestListener<string>();
  readonly refresh = new LatestListener<void>();
  readonly help = new LatestListener<void>();
  readonly delete = new LatestListener<string>();
  readonly view = new LatestListener<string>();
  readonly drag = new LatestListener<PinDragEvent>();

  private picture = 0;

  constructor(private readonly needs: MapStateNeeds) {
    ({ latitude: this.latitude, longitude: this.longitude } = needs.settings.mapStart);
    [this.currentLat, this.currentLong] = [this.latitude, this.longitude];
  }

  clearAllData(): void {
    ({ latitude: this.latitude, longitude: this.longitude } = this.needs.settings.mapStart);
    this.zoom = ZOOM;
    this.mapType = this.mapDisplayType = this.activePin = '';
    this.pins = [];
    this.hasSearchBar = this.bottomBar = this.mapOnAddPage = this.getTheAddress = false;
    this.showInfoWindow = true;
  }

  placePhone({ latitude, longitude }: Position, isFound = true): void {
    [this.currentLat, this.currentLong, this.isPhoneFound] = [latitude, longitude, isFound];
  }

  addPin(pin: MapPin): void {
    this.pins.push(pin);
  }

  clearPins(): void {
    this.pins = [];
  }

  /** One pin for each system of the older layout, in which a system names its site and its project. */
  initPins(): void {
    this.pins = olderPins(this.needs.vars, this);
  }

  /** Where a picture of the project would be taken. */
  placeOf(projectKey: string): { latitude?: number; longitude?: number } {
    const { vars } = this.needs;
    const records = [vars.equipmentOf(projectKey), vars.siteOf(projectKey), vars.projects[projectKey]];
    return {
      latitude: records.find((record) => record?.latitude)?.latitude,
      longitude: records.find((record) => record?.longitude)?.longitude,
    };
  }

  /** Makes the address of a picture of the project's place, also in `chartSrc`; empty when no place is known. */
  async getStaticImage(projectKey: string, visit = projectKey): Promise<string> {
    const turn = ++this.picture;
    const { position, settings, vars } = this.needs;
    const project = vars.projects[projectKey];
    const { latitude, longitude } = this.placeOf(visit);
    if (project) Object.assign(project, { mapImgLatitude: latitude, mapImgLongitude: longitude });

    const known = latitude && longitude ? { latitude, longitude } : null;
    const isThere = !known && !hasLeft(vars, projectKey);
    const place = isThere ? await position.once(POSITION_LIMIT).catch(() => null) : known;
    const address = place ? staticMapAddress(settings, place) : '';
    // A picture that was asked for since then belongs to another project.
    if (turn === this.picture) this.chartSrc = address;
    if (address) await new Promise((resolve) => setTimeout(resolve, PICTURE_WAIT));
    return address;
  }

  navigationFunction(id: string): void {
    this.navigate.next(id);
  }

  refreshFunction(): void {
    this.refresh.next();
  }

  helpFunction(): void {
    this.help.next();
  }

  deleteFunction(id: string): void {
    this.delete.next(id);
  }

  viewFunction(id: string): void {
    this.view.next(id);
  }

  dragFunction(id: string, lat: number, lng: number, address: '' | FoundAddress): void {
    this.drag.next({ id, lat, lng, address });
  }
}
