import type { EducationPages } from './education-pages';

/** The thermostat vendor's sign-in. */
export interface ZevarLiveSettings {
  /** The app's own link, percent-encoded. */
  redirect_uri: string;
  client_id: string;
  client_secret: string;
  /** The vendor's OpenID Connect endpoints, with the final slash. */
  url: string;
}

/** Where an app is found in each system's store. */
export interface StoreLinks {
  android: string;
  ios: string;
}

export interface SettledPosition {
  latitude: number;
  longitude: number;
}

/** Addresses, client ids, keys and secrets: given when the app is built, never changed while it runs, never logged. */
export interface AppSettings {
  /** Scheme and host of the cloud service, without a final slash. */
  cloudURL: string;
  /** The live-stream viewer that a shared stream's link leads to. */
  lumetraURL: string;
  /** The cloud's password grant. */
  zv_client_id: number;
  zv_client_secret: string;
  zevar_live: ZevarLiveSettings;
  /** The same vendor's live data: a websocket address that ends in "/socket". */
  zevarSocketURL: string;
  /** Enciphers the stored site list. */
  sitePassphrase: string;
  /** Eight hex digits, or a UUID: the app's name at the live update service. */
  liveUpdateAppId: string;
  weatherURL: string;
  weatherKey: string;
  /** Where the weather service wants its name to lead. */
  weatherCreditURL: string;
  mapsURL: string;
  mapsKey: string;
  /** The ground of the maps, by address with {z}, {x} and {y}; `credit` is the line that their maker asks for. */
  mapTiles: { hybrid: string; roadmap: string; credit: string };
  /** The marker in the pictures that the maps service draws. */
  mapMarkerURL: string;
  /** Where a map begins. */
  mapStart: SettledPosition;
  /** Where a map stands while the phone's place is not known. */
  mapFallback: SettledPosition;
  /** What counts as the phone's place while it is not known. */
  fallbackPosition: SettledPosition;
  /** Apps for the tests that this one does not run, by the scheme of their links. */
  partnerApps: { trevask: StoreLinks; zephlon: StoreLinks };
  /** The training site that the detail cards lead to, without a final slash. */
  trainingURL: string;
  /** The product's own site, to which the code on a receipt leads. */
  productURL: string;
  /** The shop that sells the tools which work with the app, without a final slash. */
  toolShopURL: string;
  feedbackEmail: string;
  /** For makers and wholesalers who want to be in the toolbox. */
  marketingEmail: string;
  /** Where the partner's refrigerant is explained; only https is opened. */
  partnerURL?: string;
  /** The app stores ask for a way to both from within the app. */
  privacyURL?: string;
  accountDeletionURL?: string;
  educationPages: EducationPages;
}
