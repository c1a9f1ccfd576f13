import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';

/** Services of the cloud that the screen uses. Each may be absent: the screen then goes without it. */
export interface MeasuringNeighbours {
  cloud?: { readonly stream_b_streaming?: boolean };
  /** Measurements that another app hands over. */
  imports?: Observable<unknown>;
  /** The address of a static map of the project's site. */
  siteMap?(projectKey: string): Promise<string>;
}

export const MEASURING_NEIGHBOURS = new InjectionToken<MeasuringNeighbours>('MeasuringNeighbours', {
  providedIn: 'root',
  factory: () => ({}),
});
