export interface Browser {
  /** The system browser, or the app that owns the address's scheme. */
  outside(address: string): Promise<void>;
  /** The in-app browser: toolbar below, no address bar. */
  inside(address: string): Promise<void>;
}
