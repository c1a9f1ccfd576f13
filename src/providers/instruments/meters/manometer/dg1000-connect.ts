/*
 * Finds the DG-1000 manometer, connects it and publishes what it measures. `scan` wraps `connect`
 * in a search with a time limit; once the link stands, `notify` subscribes to the characteristics,
 * and each packet is decoded, stored in a field and passed to its observable. A search can give up
 * while its connection is still under way, so `connect` checks the abort signal after waiting.
 * `connected` is shared by connecting, disconnecting and losing the link, and decides whether a
 * loss is announced.
 */
import { Subject } from 'rxjs';
import type { BleCentral, Uuid } from '../../../../platform/ble-central';
import { LatestListener } from '../../../global-vars/channels';
import type { SearchingDriver } from '../../connection/driver';
import type { SavedDevice } from '../../connection/saved-device';
import { findAndConnect, NOT_CONNECTED, NOT_FOUND } from '../../connection/find-and-connect';
import { readingText } from '../../reading-text';
import { DG1000 } from './dg1000';
import { decodeCode, decodeMeasurement, decodeNsop, type Nsop } from './decode-dg1000';

const SERVICE = DG1000.kind;
const MEASUREMENT = '91cc1160-4074-4808-b8f9-8b536c81cb7d';
const CHANNEL_B_MODE = 'a3d42a7f-187e-47bf-b98f-82f62e4f0321';
const FLOW_DEVICE = 'd8996d2f-0046-4263-98c4-fa2d311dc3df';
const FLOW_DEVICE_CONFIG = '6dbe3b2c-e3a3-4fc7-a222-9ede78e079d7';
const NSOP = 'f8e09cf6-571d-4887-ab4f-468cabeeb0b1';

const SEARCH_LIMIT = 7_000;

/** The DG-1000 digital manometer. Its readings outlive the link: `connected` alone tells whether they are live. */
export class TECConnect implements SearchingDriver {
  connected = false;
  channel_a_value: number | null = null;
  channel_b_value: number | null = null;
  readonly channel_a_units = 'Pa';
  readonly channel_b_units = 'cfm';
  /** 1 and 12 measure an airflow, 2 the airflow at 25 Pa. */
  channel_b_mode: string | null = null;
  flow_device: string | null = null;
  flow_device_config: string | null = null;
  nsop_state: string | null = null;
  nsop_value: number | null = null;

  readonly channel_a_observable = new LatestListener<number | null>();
  readonly channel_b_observable = new LatestListener<number | null>();
  readonly channel_b_mode_observable = new LatestListener<string>();
  readonly flow_device_observable = new LatestListener<string>();
  readonly flow_device_config_observable = new LatestListener<string>();
  readonly nsop_observable = new LatestListener<Nsop>();
  /** The standing link was lost. */
  readonly disconnect_observable = new Subject<true>();
  readonly prettifyData = readingText;

  /** Of the newest attempt to connect. */
  private newest?: AbortSignal;

  constructor(private readonly needs: { ble: BleCentral }) {}

  /**
   * Any DG-1000 in range shows that it is worth trying; the one asked for is connected. Rejects with the text to show.
   */
  async scan(device: SavedDevice): Promise<SavedDevice> {
    try {
      return await findAndConnect(
        this.needs.ble,
        { services: [SERVICE], accepts: () => true, listenFor: SEARCH_LIMIT, limit: SEARCH_LIMIT },
        (_id, givenUp) => this.connect(device, givenUp),
      );
    } catch (reason) {
      // A rejection without a reason still has to give the user a text.
      throw reason ?? NOT_FOUND;
    }
  }

  /**
   * Works with or without a signal. Either way it rejects with a text to show, while the cause of
   * a failed connection only goes to the log.
   */
  async connect(device: SavedDevice, givenUp?: AbortSignal): Promise<SavedDevice> {
    const { ble } = this.needs;
    const id = device.id ?? '';
    // Must be set before the first wait: an older attempt that finishes late compares its own
    // signal with this one.
    this.newest = givenUp;
    try {
      // The callback is kept for the life of the link. `lose` ignores it until `connected` is
      // true.
      await ble.connect(id, () => this.lose());
    } catch (error) {
      console.info(`The manometer did not connect: ${String(error)}`);
      // An attempt that was given up leaves the flag alone, since a newer one may have set it by
      // now.
      if (!givenUp?.aborted) this.connected = false;
      throw NOT_CONNECTED;
    }
    // Say attempt A is given up at 7 s, B starts, and A's connection comes through at 8 s.
    // `newest` is then B's signal, so A rejects without cutting the link. Without a newer attempt
    // A disconnects, and an error in doing so is swallowed.
    if (givenUp?.aborted) {
      // The user was told that it failed. A newer attempt may already hold the link.
      if (this.newest === givenUp) await ble.disconnect(id).catch(() => undefined);
      throw NOT_FOUND;
    }
    this.connected = true;
    this.notify(id);
    return device;
  }

  /**
   * The measurement is only listened to. The other four values are read once as well, so that they
   * are known before their first change.
   */
  notify(id: string): void {
    this.listen(id, MEASUREMENT, 'Measurement Data Eror', (bytes) => this.takeMeasurement(bytes));
    this.follow(id, CHANNEL_B_MODE, ['read channel b mode error', 'Channel B Mode Eror'], (bytes) =>
      this.channel_b_mode_observable.next((this.channel_b_mode = decodeCode(bytes))),
    );
    this.follow(id, FLOW_DEVICE, ['read flow device error', 'Flow Device Data Eror'], (bytes) =>
      this.flow_device_observable.next((this.flow_device = decodeCode(bytes))),
    );
    this.follow(id, FLOW_DEVICE_CONFIG, ['read flow device config error', 'Flow Device Config Data Eror'], (bytes) =>
      this.flow_device_config_observable.next((this.flow_device_config = decodeCode(bytes))),
    );
    this.follow(id, NSOP, ['read nsop error', 'NSOP Data Eror'], (bytes) => {
      const nsop = decodeNsop(bytes);
      // A cut packet keeps the previous state and value and tells nobody.
      if (!nsop) return;
      // Relies on the fields of `Nsop` having the same names as those of this class; renaming one
      // side alone would leave the fields stale.
      Object.assign(this, nsop);
      this.nsop_observable.next(nsop);
    });
  }

  /**
   * If the disconnect fails, the error goes to the caller and `connected` stays true.
   */
  async disconnect(device: SavedDevice): Promise<SavedDevice> {
    await this.needs.ble.disconnect(device.id ?? '');
    this.connected = false;
    return device;
  }

  /**
   * Answers at once with the last value, even after the link is gone, and with null before the
   * first measurement.
   */
  getChannelAValue = (): Promise<number | null> => Promise.resolve(this.channel_a_value);
  getChannelBValue = (): Promise<number | null> => Promise.resolve(this.channel_b_value);

  private lose(): void {
    // Limits the announcement to a standing link: a failed attempt or a second call for the same
    // loss stays silent.
    if (!this.connected) return;
    this.connected = false;
    this.disconnect_observable.next(true);
  }

  private takeMeasurement(bytes: Uint8Array): void {
    const channels = decodeMeasurement(bytes);
    // After a cut packet both channels keep their old values, so they still come from one
    // measurement.
    if (!channels) return;
    this.channel_a_observable.next((this.channel_a_value = channels.a));
    this.channel_b_observable.next((this.channel_b_value = channels.b));
  }

  private listen(id: string, characteristic: Uuid, failure: string, take: (bytes: Uint8Array) => void): void {
    this.needs.ble.notify(id, SERVICE, characteristic, take, (error) => console.info(failure, error));
  }

  /** Reads a value once, and hears of its changes. */
  private follow(
    id: string,
    characteristic: Uuid,
    [readFailure, failure]: [string, string],
    take: (bytes: Uint8Array) => void,
  ): void {
    // The read and the subscription run side by side and feed the same `take`. If one fails, that
    // is logged and the other can still deliver. The catch also covers an error thrown by `take`
    // on the value read.
    this.needs.ble
      .read(id, SERVICE, characteristic)
      .then(take)
      .catch((error: unknown) => console.info(readFailure, error));
    this.listen(id, characteristic, failure, take);
  }
}
