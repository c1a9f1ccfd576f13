/** One tool of the toolbox, and a find of a scan before it is saved. Stored under "devices". */
export interface SavedDevice {
  /** The Bluetooth identifier: two entries with the same one are the same tool. Folded rows have none. */
  id?: string;
  name?: string;
  /** Chooses the driver and the controls of the row. */
  type?: string;
  model?: string;
  /** Path of the icon. */
  src?: string;
  /** Testo: "SN:" and the probe's serial; first-generation Sporlan: the `id`. */
  serial?: string;
  /** What a manifold hub reported of itself. */
  device_info?: Record<string, string | undefined>;
  /** Serial link only. */
  address?: string;
  rssi?: number;
  [reported: string]: unknown;
}
