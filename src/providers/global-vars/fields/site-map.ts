/** What the lists and the maps of projects, sites and systems keep in the records. */

export interface SiteMapProject {
  /** All that its kind asks for is done. */
  completed?: boolean;
  /** A picture of the project's place as a data URL. */
  mapImg?: string;
  /** The place of which a picture was last requested. `mapImg` may still show the one before. */
  mapImgLatitude?: number;
  mapImgLongitude?: number;
  /** The place that `mapImg` shows. */
  lastMapImgLatitude?: number;
  lastMapImgLongitude?: number;
  lockLevel?: number;
  /** The state that the older pages write: "open", "complete" or another text. */
  type?: string;
  projectName?: string;
  /** Its beginning, as the device's own date text. */
  timestamp?: string;
}

export interface SiteMapSite {
  /** The looked-up address in one line. */
  googleAddress?: string;
  /** The site's position, if it is only the phone's guess. */
  guessed_at?: string;
}

export interface SiteMapEquipment {
  model?: string;
  serial_number?: string;
  /**
   * The older pages still write these links from a system to its project and its site. In the quick tests, `siteKey`
   * also leads from an earlier customer's system to his site.
   */
  projectKey?: string;
  siteKey?: string;
  projectList?: string[];
  projectName?: string;
}
