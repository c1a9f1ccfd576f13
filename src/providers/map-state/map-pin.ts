import type { Placed } from '../global-vars/positions';

const marker = <C extends string>(colour: C) => `assets/img/marker-${colour}-blk.png` as const;

/** Blue is the active record. */
export const MARKERS = {
  blue: marker('blue'),
  red: marker('red'),
  green: marker('green'),
  yellow: marker('yellow'),
};

/** A marker on the map. A missing flag is off, a missing text empty. */
export interface MapPin extends Placed {
  /** The key of the project, site or system that it stands for; every event carries it. */
  id: string;
  markerIcon: (typeof MARKERS)[keyof typeof MARKERS];
  draggable?: boolean;
  /** The user has moved the pin. */
  isMoved?: boolean;

  /** The window over the pin: its bold heading, the line under it, and whether it is open. */
  toolTipHeader?: string;
  infoText?: string;
  infoPinOpen?: boolean;
  /** After an address look-up, `infoText` becomes the address. */
  infoTextIsPinAddress?: boolean;

  /** Opens the pin's actions: move it to where the phone is, ask where that is. */
  hasMakePinLocationCurrent?: boolean;
  labelMakePinLocationCurrent?: string;
  /** The main button; raises `view`. */
  hasContinue?: boolean;
  labelContinue?: string;
  hasStart?: boolean;
  labelStart?: string;
  hasCopy?: boolean;
  labelCopy?: string;
  hasNavigation?: boolean;
  labelNavigation?: string;
  hasDelete?: boolean;
  labelDelete?: string;

  closeInfoBoxOnDragEnd?: boolean;
  /** The heading after a drag. */
  changeHeaderOnDragTo?: string;
  /** The only pin of a map, a site without a street, gets its address as soon as the map stands. */
  collectAddressOnLoad?: boolean;

  /** What the look-up found. */
  address?: string;
  address2?: string;
  city?: string;
  state?: string;
  zip?: string;
}

export interface FoundAddress {
  hasValue: true;
  address: string;
  city: string;
  state: string;
  zip: string;
}

/** A pin has been moved. */
export interface PinDragEvent {
  id: string;
  lat: number;
  lng: number;
  /** Empty while no address is known. */
  address: '' | FoundAddress;
}
