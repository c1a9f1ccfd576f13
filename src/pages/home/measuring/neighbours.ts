import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';

export interface ScaleRequest {
  serial: string;
  type: 'Refrigerant Scale';
  /** Adds the reading to the charge log before the scale goes back to zero. */
  action?: 'log_tare';
}

/** The wireless probes, as far as the screen shows and zeroes them. */
export interface Probes {
  readonly probes_lost_connection: Partial<Record<string, boolean>>;
  readonly probes_mapped: { scale?: string };
  zeroPressure(request: ScaleRequest): void;
}

export interface ScannedCode {
  text: string;
  format: string;
  cancelled: boolean;
}

/** Services beside the engine that the screen uses. Each may be absent: the screen then goes without it. */
export interface MeasuringNeighbours {
  probes?: Probes;
  cloud?: { readonly stream_b_streaming?: boolean };
  /** Measurements that another app hands over. */
  imports?: Observable<unknown>;
  /** The address of a static map of the project's site. */
  siteMap?(projectKey: string): Promise<string>;
  scanCode?(): Promise<ScannedCode>;
}

export const MEASURING_NEIGHBOURS = new InjectionToken<MeasuringNeighbours>('MeasuringNeighbours', {
  providedIn: 'root',
  factory: () => ({}),
});
