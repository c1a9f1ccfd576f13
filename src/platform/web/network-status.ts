import { fromEvent, map, merge } from 'rxjs';
import type { NetworkStatus } from '../network-status';

/** A browser knows only whether there is a network; it counts as "wifi". */
export class PageNetwork implements NetworkStatus {
  readonly changes = merge(
    fromEvent(window, 'offline').pipe(map(() => 'lost' as const)),
    fromEvent(window, 'online').pipe(map(() => 'back' as const)),
  );

  type(): string {
    return navigator.onLine ? 'wifi' : 'none';
  }
}
