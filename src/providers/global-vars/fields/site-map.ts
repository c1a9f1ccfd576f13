/** What the lists and the maps of projects, sites and systems keep in the records. */

export interface SiteMapProject {
  /** All that its kind asks for is done. */
  completed?: boolean;
  /** A picture of the project's place as a data URL. */
  mapImg?: string;
  /** The place of which a picture was last requested. */
  mapImgLatitude?: number;
  mapImgLongitude?: number;
  /** The place that the stored picture shows. */
  lastMapImgLatitude?: number;
  lastMapImgLongitude?: number;
  lockLevel?: number;
  /** Of the older layout: "complete", "open" or another text. */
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
  /** Of the older layout, in which a system names its project and its site. */
  projectKey?: string;
  siteKey?: string;
  projectList?: string[];
  projectName?: string;
}
