/** New versions of the app's web content, fetched and checked by the device. */
export interface LiveUpdate {
  configure(appId: string, channel: string): Promise<void>;
  available(): Promise<boolean>;
  download(progress: (percent: number) => void): Promise<void>;
  install(progress: (percent: number) => void): Promise<void>;
  reload(): Promise<void>;
  /** Tells the device that this version starts, so that it is kept. */
  confirmStart(): Promise<void>;
}
