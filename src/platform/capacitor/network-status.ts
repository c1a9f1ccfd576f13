/*
 * Keeps the latest connection type and reports when the phone loses its connection or gets it
 * back. The plugin's event and the first query both end in `take`, so either may come first.
 */
import { Network, type ConnectionStatus } from '@capacitor/network';
import { Subject } from 'rxjs';
import type { NetworkStatus } from '../network-status';
import { pluginEvents, type Enter } from './events';

export class DeviceNetwork implements NetworkStatus {
  /**
   * Until the plugin answers, `unknown` counts as connected: a first `wifi` is silent, a first
   * `none` gives `lost`.
   */
  private current = navigator.onLine ? 'unknown' : 'none';
  private readonly moves = new Subject<'lost' | 'back'>();
  readonly changes = this.moves.asObservable();

  constructor(enter: Enter) {
    pluginEvents<ConnectionStatus>(enter, (callback) => Network.addListener('networkStatusChange', callback)).subscribe(
      (status) => this.take(status),
    );
    Network.getStatus().then(
      (status) => this.take(status),
      (error: unknown) => console.warn('The network status cannot be read', error),
    );
  }

  type(): string {
    return this.current;
  }

  private take(status: ConnectionStatus): void {
    const before = this.current;
    this.current = status.connectionType === 'cellular' ? '4g' : status.connectionType;
    // From `wifi` to `4g` nothing is sent; from `none` to `wifi` comes `back`.
    if ((before === 'none') !== (this.current === 'none')) this.moves.next(before === 'none' ? 'back' : 'lost');
  }
}
