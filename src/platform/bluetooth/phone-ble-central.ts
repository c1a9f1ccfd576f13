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
  /** The last call of each device; the next one waits for it. */
  private readonly queues = new Map<string, Promise<unknown>>();
  /** Devices whose loss is to be reported, and how. */
  private readonly links = new Map<string, (error?: Error) => void>();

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

  async connect(id: string, onLost: (error?: Error) => void): Promise<Peripheral> {
    const { ble } = await this.ready();
    return this.queued(id, async () => {
      // The plugin calls back for the app's own disconnect too; by then the link is no longer listed.
      await ble.connect(id, () => {
        const lost = this.links.get(id);
        this.links.delete(id);
        if (lost) this.enter(() => lost());
      });
      try {
        const services = await ble.getServices(id);
        this.links.set(id, onLost);
        return { id, services: services.map((service) => service.uuid) };
      } catch (error) {
        await ble.disconnect(id).catch(() => undefined);
        throw error;
      }
    });
  }

  async disconnect(id: string): Promise<void> {
    this.links.delete(id);
    try {
      await (await this.ready()).ble.disconnect(id);
    } catch (error) {
      console.info('Nothing to disconnect', error);
    }
  }

  async read(id: string, service: Uuid, characteristic: Uuid): Promise<Uint8Array> {
    const { ble } = await this.ready();
    return this.queued(id, async () => bytesOf(await ble.read(id, longUuid(service), longUuid(characteristic))));
  }

  async write(id: string, service: Uuid, characteristic: Uuid, value: Uint8Array): Promise<void> {
    const { ble } = await this.ready();
    const view = new DataView(value.slice().buffer);
    return this.queued(id, () => ble.write(id, longUuid(service), longUuid(characteristic), view));
  }

  notify(
    id: string,
    service: Uuid,
    characteristic: Uuid,
    onValue: (value: Uint8Array) => void,
    onError: (error: Error) => void,
  ): void {
    const start = async (): Promise<void> => {
      const { ble } = await this.ready();
      await ble.startNotifications(id, longUuid(service), longUuid(characteristic), (value) => onValue(bytesOf(value)));
    };
    this.queued(id, start).catch((error: unknown) => this.enter(() => onError(asError(error))));
  }

  private queued<T>(id: string, call: () => Promise<T>): Promise<T> {
    const next = (this.queues.get(id) ?? Promise.resolve()).then(call, call);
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
        await BleClient.initialize({ androidNeverForLocation: true });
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
