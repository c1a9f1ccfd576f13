import { inject, InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import { CloudDataCallsProvider } from '../../../providers/cloud/cloud-data-calls';
import { IMPORT_CONNECT } from '../../../providers/cloud/links/import-connect.provider';

/** Services of the cloud that the screen uses. Each may be absent: the screen then goes without it. */
export interface MeasuringNeighbours {
  cloud?: { readonly stream_b_streaming?: boolean };
  /** Measurements that another app hands over. */
  importConnect?: { readonly import: Observable<unknown> };
}

export const MEASURING_NEIGHBOURS = new InjectionToken<MeasuringNeighbours>('MeasuringNeighbours', {
  providedIn: 'root',
  factory: () => ({ cloud: inject(CloudDataCallsProvider).stream, importConnect: inject(IMPORT_CONNECT) }),
});
