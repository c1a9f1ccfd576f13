/*
 * Feeds the readings and disconnects of two clamp meters into the routing it inherits, from
 * enter() until leave(). On entry a meter with a device id is marked present and followed, while
 * one without an id is dropped as if its link had been lost. Incoming values pass through the
 * caller's show(), so the routing changes inside it. Both meters share one subscription, which
 * leave() ends as a whole.
 */
import { Subscription, type Observable } from 'rxjs';
import type { BluetoothConnect } from '../../../../providers/instruments/toolbox/bluetooth-connect';
import type { DezoradConnect } from '../../../../providers/instruments/meters/clamp-meter/dezorad-connect';
import { ClampRouting } from './clamp-routing';

interface ClampMeterNeeds {
  bluetooth: Pick<BluetoothConnect, 'active_dezorad_device' | 'active_dezorad550_device'>;
  dezorad: DezoradConnect;
  /** Runs work that changes what the screen shows: readings arrive outside Angular's zone. */
  show: (work: () => void) => void;
}

/** Follows the meters that are connected when the page is entered, until it is left. */
export class ClampMeters extends ClampRouting {
  /**
   * Already closed, so leave() does nothing if it runs before enter().
   */
  private readings = Subscription.EMPTY;

  constructor(private readonly needs: ClampMeterNeeds) {
    super();
  }

  enter(): void {
    const { bluetooth, dezorad } = this.needs;
    // A closed Subscription ends at once whatever is added to it, so each entry needs a new one.
    this.readings = new Subscription();
    if (bluetooth.active_dezorad_device.id) {
      // Set before a reading arrives, so that rows can already wait for this meter.
      this.present[510] = true;
      this.follow(dezorad.data_device_observable, (reading) => this.dezoradActive(reading));
      this.follow(dezorad.disconnect_observable, () => this.dezoradInactive(510));
    } else this.dezoradInactive(510);
    if (bluetooth.active_dezorad550_device.id) {
      this.present[550] = true;
      this.follow(dezorad.data_device_observable550, (reading) => this.dezoradActive550(reading));
      this.follow(dezorad.disconnect_observable550, () => this.dezoradInactive(550));
    } else this.dezoradInactive(550);
  }

  leave(): void {
    this.readings.unsubscribe();
  }

  private follow<T>(channel: Observable<T>, take: (value: T) => void): void {
    this.readings.add(channel.subscribe((value) => this.needs.show(() => take(value))));
  }
}
