import { inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import type { DeviceKind } from '../../platform/device-kind';
import type { NetworkStatus } from '../../platform/network-status';
import { POSITION_LIMIT, type PositionSource } from '../../platform/position/position';
import { DEVICE_KIND, NETWORK_STATUS, POSITION } from '../../platform/tokens';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { explainRefusal } from '../../providers/dialogs/explain-refusal';
import type { MapGlobalVars } from '../../providers/map-state/map-global-vars';
import { MAP_STATE } from '../../providers/map-state/map-state.provider';
import type { Position } from '../../providers/global-vars/positions';
import { APP_SETTINGS } from '../../providers/settings/app-settings.provider';

export interface MapHostNeeds {
  device: DeviceKind;
  network: NetworkStatus;
  position: PositionSource;
  dialogs: Pick<Dialogs, 'ask' | 'tell'>;
  map: MapGlobalVars;
  fallback: Position;
}

/** Where a map is built; `found` tells whether the phone is really there. */
export interface MapPlace extends Position {
  found: boolean;
}

export const NO_MAP = 'Be sure you have internet connection and your location services are turned on';

/**
 * What stands between a page and its map: the network, the location services, and where the phone is. The page calls
 * `begin` when it comes into sight and `end` when it goes; the map is there only in between.
 */
export class MapHost {
  missingInternet: boolean;
  missingLocation = false;
  /** The phone is still being asked for its place. */
  waiting = false;
  /** The number of the map on the page, 0 without one. A new number is a new map. */
  shown = 0;
  private made = 0;
  private attempt = 0;
  /** Opens the map that could not be shown without a network. */
  private missed?: () => unknown;
  private listening?: Subscription;

  constructor(private readonly needs: MapHostNeeds) {
    this.missingInternet = needs.network.type() === 'none';
  }

  begin(): void {
    this.missingInternet = this.needs.network.type() === 'none';
    this.listening?.unsubscribe();
    this.listening = this.needs.network.changes.subscribe((change) => {
      this.missingInternet = change === 'lost';
      if (change === 'back') this.missed?.();
    });
  }

  end(): void {
    this.listening?.unsubscribe();
    this.removeMap();
  }

  /** Replaces the map that may be there. */
  createMap(): void {
    this.shown = ++this.made;
  }

  /** Also drops an answer that is still on its way. */
  removeMap(): void {
    this.attempt++;
    this.missed = undefined;
    this.waiting = false;
    this.shown = 0;
  }

  /**
   * Builds the map at the place that the phone gives, unless the page has been left by then. In a browser, neither a
   * network nor location services are asked for.
   */
  async open<T>(place: () => Promise<T>, build: (place: T) => void): Promise<void> {
    await this.tryToOpen(place, build);
  }

  /** "Retry Loading Map". */
  async retry<T>(place: () => Promise<T>, build: (place: T) => void): Promise<void> {
    if (!this.needs.device.onDevice) return;
    if (!(await this.tryToOpen(place, build))) await this.tellWhy();
  }

  async tellWhy(): Promise<void> {
    const { dialogs, position } = this.needs;
    if (this.missingLocation && (await explainRefusal(dialogs, position.refusal))) return;
    await dialogs.tell('Cannot Load', `${NO_MAP}.`, 'ok', { in: 'message' });
  }

  /** Where the phone is; null when it does not say so in time. */
  locate(): Promise<Position | null> {
    return this.needs.position.once(POSITION_LIMIT).catch(() => null);
  }

  /** The phone's place, else the map's centre; a browser is not asked. */
  readonly here = async (): Promise<MapPlace> => {
    const { device, fallback, map } = this.needs;
    const found = device.onDevice ? await this.locate() : null;
    if (found) return { latitude: found.latitude, longitude: found.longitude, found: true };
    return {
      latitude: map.latitude || fallback.latitude,
      longitude: map.longitude || fallback.longitude,
      found: false,
    };
  };

  /** False when the phone cannot show a map now. */
  private async tryToOpen<T>(place: () => Promise<T>, build: (place: T) => void): Promise<boolean> {
    const attempt = ++this.attempt;
    const { device, position } = this.needs;
    const isOffline = device.onDevice && this.missingInternet;
    this.missed = isOffline ? () => this.tryToOpen(place, build) : undefined;
    if (isOffline) return false;
    this.waiting = true;
    const on = !device.onDevice || (await position.servicesOn().catch(() => false));
    if (attempt !== this.attempt) return true;
    this.missingLocation = !on;
    const where = on ? await place() : undefined;
    if (attempt !== this.attempt) return true;
    this.waiting = false;
    if (on) build(where as T);
    return on;
  }
}

/** For a field of a page. */
export const mapHost = (): MapHost =>
  new MapHost({
    device: inject(DEVICE_KIND),
    network: inject(NETWORK_STATUS),
    position: inject(POSITION),
    dialogs: inject(Dialogs),
    map: inject(MAP_STATE),
    fallback: inject(APP_SETTINGS).mapFallback,
  });
