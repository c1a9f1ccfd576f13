/** What the app runs on. Injected, so that tests can set it. */
export interface DeviceKind {
  readonly onDevice: boolean;
  readonly system: 'android' | 'ios' | 'browser';
}
