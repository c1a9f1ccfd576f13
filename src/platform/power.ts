export interface Power {
  keepScreenOn(on: boolean): Promise<void>;
  /** From now on the app goes on working while another one shows. Rejects where the phone refuses. */
  keepRunning(): Promise<void>;
}
