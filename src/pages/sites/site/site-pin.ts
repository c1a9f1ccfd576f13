import { lineOf } from '../../../providers/global-vars/names';
import { guessPlace } from '../../../providers/global-vars/quick-tests/on-site';
import type { SiteRecord } from '../../../providers/global-vars/records';
import { addressText } from '../../../providers/map-state/address-text';
import { type FoundAddress, MARKERS, type MapPin, type PinDragEvent } from '../../../providers/map-state/map-pin';
import type { Position } from '../../../providers/global-vars/positions';

/**
 * The site's one pin, which is dragged to where the site is. `here` is the phone's place. If that is not `known` to be
 * the site's, no address is looked up there.
 */
export function sitePin(id: string, site: SiteRecord, here: Position, known: boolean): MapPin {
  const { address, city, state, zip } = site.location ?? {};
  const name = site.site_name || 'Site';
  return {
    id,
    latitude: site.latitude || here.latitude,
    longitude: site.longitude || here.longitude,
    markerIcon: MARKERS.blue,
    draggable: true,
    infoPinOpen: true,
    toolTipHeader: address ? name : 'Drag to site location',
    infoText: address ? `${address},\n ${city ?? ''}, ${state ?? ''} ${zip ?? ''}` : '',
    infoTextIsPinAddress: true,
    changeHeaderOnDragTo: name,
    collectAddressOnLoad: known || !!(site.latitude && site.longitude),
    hasMakePinLocationCurrent: true,
    labelMakePinLocationCurrent: 'Actions',
  };
}

/** Takes over where the pin stands now and, once it is known, the address there. */
export class PinMoves {
  private addressBefore?: string;

  take(site: SiteRecord, { address: found, lat, lng }: PinDragEvent, isByHand = true): void {
    if (isByHand) {
      Object.assign(site, { latitude: lat, longitude: lng });
      delete site.guessed_at;
    } else if (Number(site.latitude) !== lat || Number(site.longitude) !== lng)
      guessPlace(site, { latitude: lat, longitude: lng });
    // Each move comes twice: at once, and again with its address. An address that was typed in between stays.
    const address = addressText(site.location);
    if (!found) this.addressBefore = address;
    else if (address === this.addressBefore) this.takeAddress(site, found);
  }

  private takeAddress(site: SiteRecord, { address, city, state, zip }: FoundAddress): void {
    site.googleAddress = lineOf({ address, city, state, zip });
    site.location = { ...site.location, address, city, state, zip, country: 'USA' };
  }
}
