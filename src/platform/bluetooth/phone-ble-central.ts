import type { BleClientInterface, ScanResult } from '@capacitor-community/bluetooth-le';
import type { Advertisement, BleCentral, Peripheral, ScanHandle, ScanOptions, Uuid } from '../ble-central';
import { androidVersion } from '../capacitor/android-version';
import type { Enter } from '../capacitor/events';
import { bluetoothRefused, noScanWithoutPosition } from '../capacitor/refusals';
import type { DeviceKind } from '../device-kind';
import type { Refusal } from '../refusal';
import { asError } from './as-error';
import { SharedScan } from './shared-scan';
import { longUuid } from './uuid';

const bytesOf = (view: DataView): Uint8Array => new Uint8Array(view.buffer, view.byteOffset, view.byteLength);

/** The plugin takes the maker's number off the data and makes it the key: put it back in front, low byte first. */
function manufacturerData(result: ScanResult): Uint8Array | undefined {
  const [entry] = Object.entries(result.manufacturerData ?? {});
  if (!entry) return undefined;
  const maker = Number(entry[0]);
  return Uint8Array.of(maker & 0xff, maker >> 8, ...bytesOf(entry[1]));
}

export function toAdvertisement(result: ScanResult): Advertisement {
  return {
    id: result.device.deviceId,
    name: result.localName ?? result.device.name,
    rssi: result.rssi === 0 || result.rssi === 127 ? undefined : result.rssi,
    raw: result.rawAdvertisement && bytesOf(result.rawAdvertisement),
    manufacturerData: manufacturerData(result),
    serviceUuids: result.uuids,
  };
}

interface Link {
  /** "waiting" for its turn, and for the list of services. */
  state: 'waiting' | 'connecting' | 'up';
  /** Tells the caller of `connect` that the link has ended, or does not come about. */
  end: (error: Error) => void;
}

/** ms; an iPhone reports the end of an attempt a moment after the plugin has given it up. */
const LATE_REPORT = 500;

const ended = (): Error => new Error('The link has ended');

/** Bluetooth Low Energy of the phone. */
export class PhoneBleCentral implements BleCentral {
  refusal?: Refusal;
  private client?: Promise<{ ble: BleClientInterface }>;
  private readonly scans = new SharedScan({
    start: async (onResult) => {
      const { ble } = await this.ready();
      await ble.requestLEScan({ allowDuplicates: true, scanMode: 2 }, (result) => onResult(toAdvertisement(result)));
    },
    stop: async () => (await this.ready()).ble.stopLEScan(),
  });
  /** The last call of each device. Its next one waits for it, those of other devices do not. */
  private readonly queues = new Map<string, Promise<unknown>>();
  /** The newest link of each device, from the call of `connect` on. */
  private readonly links = new Map<string, Link>();

  constructor(
    private readonly enter: Enter,
    private readonly device: DeviceKind,
  ) {}

  async isEnabled(): Promise<boolean> {
    const { ble } = await this.ready();
    const isDeaf =
      this.device.system === 'android' && (await androidVersion()) < 12 && !(await ble.isLocationEnabled());
    this.refusal = isDeaf ? noScanWithoutPosition() : undefined;
    return !isDeaf && ble.isEnabled();
  }

  async requestEnable(): Promise<void> {
    await (await this.ready()).ble.requestEnable();
  }

  startScan(
    options: ScanOptions,
    onResult: (advertisement: Advertisement) => void,
    onError?: (error: Error) => void,
  ): ScanHandle {
    return this.scans.start(options, onResult, onError && ((error) => this.enter(() => onError(error))));
  }

  connect(id: string, onLost: (error?: Error) => void): Promise<Peripheral> {
    return new Promise((resolve, reject) => {
      const link: Link = { state: 'waiting', end: reject };
      this.links.set(id, link);
      this.overLink(id, async (ble) => {
        // The plugin would try all the same, for 10 s.
        if (!(await ble.isEnabled())) throw new Error('Bluetooth is off');
        link.state = 'connecting';
        // It calls back for the app's own disconnect too; by then the link is no longer listed.
        await ble
          .connect(id, () => this.lose(id, link))
          .catch(async (error: unknown) => {
            // The plugin passes on one report for each attempt: the next attempt would get this one's late report.
            if (this.device.system === 'ios') await new Promise((resolve) => setTimeout(resolve, LATE_REPORT));
            throw error;
          });
        link.state = 'waiting';
        const services = await ble.getServices(id).catch(async (error: unknown) => {
          await ble.disconnect(id).catch(() => undefined);
          throw error;
        });
        if (this.links.get(id) !== link) throw ended();
        Object.assign(link, { state: 'up', end: onLost });
        resolve({ id, services: services.map((service) => service.uuid) });
      }).catch((error: unknown) => {
        if (this.links.get(id) === link) this.links.delete(id);
        reject(error);
      });
    });
  }

  async disconnect(id: string): Promise<void> {
    const link = this.links.get(id);
    this.links.delete(id);
    const leave = async (): Promise<void> => {
      try {
        await (await this.ready()).ble.disconnect(id);
      } catch (error) {
        console.info('Nothing to disconnect', error);
      }
    };
    const left = this.queued(id, leave);
    if (link?.state === 'up') return left;
    // The caller need not wait for a link that is still being made. Android gives it up now, an iPhone at the queued
    // call. In other states the plugin may be disconnecting already, and it answers only the latest of two such calls.
    if (link?.state === 'connecting') void leave();
    link?.end(ended());
  }

  read(id: string, service: Uuid, characteristic: Uuid): Promise<Uint8Array> {
    return this.overLink(id, async (ble) => bytesOf(await ble.read(id, longUuid(service), longUuid(characteristic))));
  }

  write(id: string, service: Uuid, characteristic: Uuid, value: Uint8Array): Promise<void> {
    const view = new DataView(value.slice().buffer);
    return this.overLink(id, (ble) => ble.write(id, longUuid(service), longUuid(characteristic), view));
  }

  notify(
    id: string,
    service: Uuid,
    characteristic: Uuid,
    onValue: (value: Uint8Array) => void,
    onError: (error: Error) => void,
  ): void {
    this.overLink(id, (ble) =>
      ble.startNotifications(id, longUuid(service), longUuid(characteristic), (value) => onValue(bytesOf(value))),
    ).catch((error: unknown) => this.enter(() => onError(asError(error))));
  }

  private lose(id: string, link: Link): void {
    if (link.state !== 'up' || this.links.get(id) !== link) return;
    this.links.delete(id);
    this.enter(() => link.end(ended()));
  }

  /** Many a phone does not report the links that have ended with Bluetooth itself. */
  private loseAll(): void {
    for (const [id, link] of this.links) {
      this.lose(id, link);
      void this.disconnect(id);
    }
  }

  /** A call that is still waiting when its link has ended is not made. */
  private overLink<T>(id: string, call: (ble: BleClientInterface) => Promise<T>): Promise<T> {
    const link = this.links.get(id);
    return this.queued(id, (ble) => (this.links.get(id) === link ? call(ble) : Promise.reject(ended())));
  }

  private queued<T>(id: string, call: (ble: BleClientInterface) => Promise<T>): Promise<T> {
    const inTurn = async (): Promise<T> => call((await this.ready()).ble);
    const next = (this.queues.get(id) ?? Promise.resolve()).then(inTurn);
    this.queues.set(
      id,
      next.catch(() => undefined),
    );
    return next;
  }

  /** Loaded when first needed. A refused permission is asked for again at the next use. */
  private ready(): Promise<{ ble: BleClientInterface }> {
    this.client ??= import('@capacitor-community/bluetooth-le')
      .then(async ({ BleClient }) => {
        // Its own queue is one for all devices, and a device out of reach holds it up for 10 s.
        BleClient.disableQueue();
        await BleClient.initialize({ androidNeverForLocation: true });
        let wasOn = true;
        await BleClient.startEnabledNotifications((isOn) => {
          // "On" without an "off" before it: the app was suspended while Bluetooth was off, and its links are gone.
          // After an "off", "on" may come late: the links that stand by then are new ones, and stay.
          if (wasOn || !isOn) this.loseAll();
          wasOn = isOn;
          if (isOn) this.scans.startAnew();
        });
        return { ble: BleClient };
      })
      .catch((error: unknown) => {
        this.client = undefined;
        if (/permission denied/i.test(asError(error).message)) this.refusal = bluetoothRefused(this.device);
        throw error;
      });
    return this.client;
  }
}
