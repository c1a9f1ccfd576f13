import type { BluetoothWorld } from './bluetooth-world';
import type { ScanHandle } from '../../src/platform/ble-central';

type Options = Record<string, string>;

const after = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));
const hex = (bytes: Uint8Array): string => Buffer.from(bytes).toString('hex');

/**
 * The phone's side of the Bluetooth plugin, behind the plugin's own client. It answers as its sources for both systems
 * do, and reaches the instruments of a simulated world.
 */
export class BluetoothPlugin {
  permission = async (): Promise<void> => undefined;
  hasPosition = true;
  /** Some Android phones report every link that ends with Bluetooth; others, and iPhones, none. */
  reportsAll = false;
  /** The system withholds events from an app that sleeps. */
  isAsleep = false;

  private isOn = true;
  private scan?: ScanHandle;
  private readonly listeners = new Map<string, (event: unknown) => void>();
  private readonly links = new Map<string, 'connecting' | 'up'>();
  /** For each call to connect, the end of one link is passed on. */
  private readonly followed = new Set<string>();
  private readonly busy = new Set<string>();

  constructor(
    private readonly world: BluetoothWorld,
    private readonly system: 'android' | 'ios',
  ) {
    const methods = Object.keys(this.answers).map((name) => ({ name, rtype: 'promise' }));
    const bridge = {
      PluginHeaders: [
        { name: 'BluetoothLe', methods: [...methods, { name: 'addListener' }, { name: 'removeListener' }] },
      ],
      nativePromise: async (_plugin: string, method: keyof BluetoothPlugin['answers'], options: Options) =>
        this.answers[method](options),
      nativeCallback: (_plugin: string, method: string, { eventName }: Options, callback: () => void) => {
        if (method === 'addListener') this.listeners.set(eventName, callback);
        return eventName;
      },
    };
    // The framework takes over what it finds, and knows a phone by its bridge.
    const page = globalThis as { Capacitor?: object; androidBridge?: object };
    page.Capacitor = Object.assign(page.Capacitor ?? {}, bridge);
    page.androidBridge = {};
  }

  /** Switches Bluetooth off. Android reports that before the links end, and once more afterwards. */
  async switchOff(): Promise<void> {
    this.isOn = false;
    // The plugin forgets its links. On Android, the app's own native code makes it do so.
    this.links.clear();
    if (this.system === 'android') {
      this.emit('onEnabledChanged', { value: false });
      await after(10);
    }
    void this.scan?.stop();
    this.world.enabled = false;
    this.emit('onEnabledChanged', { value: false });
  }

  /** Switches Bluetooth on. The app may connect instruments before it hears of that. */
  switchOn({ isTold = true } = {}): void {
    this.isOn = this.world.enabled = true;
    if (isTold) this.emit('onEnabledChanged', { value: true });
  }

  private readonly answers = {
    initialize: () => this.permission(),
    isEnabled: async () => ({ value: this.isOn }),
    isLocationEnabled: async () => ({ value: this.hasPosition }),
    startEnabledNotifications: async () => undefined,
    /** Without Bluetooth it succeeds, and hears nothing ever after. */
    requestLEScan: async () => {
      if (!this.isOn) return;
      this.scan = this.world.ble.startScan({ services: [], duplicates: true }, ({ id, name, serviceUuids }) =>
        this.emit('onScanResult', { device: { deviceId: id, name }, uuids: serviceUuids }),
      );
    },
    stopLEScan: async () => void this.scan?.stop(),
    connect: ({ deviceId }: Options) => this.connect(deviceId),
    disconnect: ({ deviceId }: Options) => this.disconnect(deviceId),
    getServices: async ({ deviceId }: Options) => {
      this.mustBeUp(deviceId);
      const { uuids } = this.world.instruments.find(({ id }) => id === deviceId)!;
      return { services: uuids.map((uuid) => ({ uuid })) };
    },
    write: async ({ deviceId, service, characteristic, value }: Options) => {
      this.mustBeUp(deviceId);
      if (this.busy.has(deviceId)) throw new Error('Writing characteristic failed.');
      this.busy.add(deviceId);
      await this.world.ble.write(deviceId, service, characteristic, Uint8Array.from(Buffer.from(value, 'hex')));
      this.busy.delete(deviceId);
    },
    startNotifications: async ({ deviceId, service, characteristic }: Options) => {
      this.mustBeUp(deviceId);
      const event = `notification|${deviceId}|${service}|${characteristic}`;
      const tell = (value: Uint8Array): void => this.emit(event, { value: hex(value) });
      this.world.ble.notify(deviceId, service, characteristic, tell, () => undefined);
    },
  };

  private async connect(id: string): Promise<void> {
    if (this.links.get(id) === 'up') return;
    this.links.set(id, 'connecting');
    this.followed.add(id);
    const limit = after(10_000);
    try {
      await this.world.ble.connect(id, () => this.leave(id));
      this.links.set(id, 'up');
    } catch {
      await limit;
      this.links.delete(id);
      this.followed.delete(id);
      // An iPhone tells that it has stopped trying, as if a link had ended.
      if (this.system === 'ios') setTimeout(() => this.tellEnd(id), 50);
      throw new Error('Connection timeout.');
    }
  }

  private async disconnect(id: string): Promise<void> {
    const isUp = this.links.get(id) === 'up';
    // An iPhone goes on connecting, and says that all is done.
    if (!this.links.has(id) || (!isUp && this.system === 'ios')) return;
    await this.world.ble.disconnect(id);
    if (isUp) return this.leave(id);
    await after(5_000);
    throw new Error('Disconnection timeout.');
  }

  /** Called for the app's own disconnect, too. */
  private leave(id: string): void {
    this.links.delete(id);
    if (this.world.enabled || this.reportsAll) this.tellEnd(id);
  }

  private tellEnd(id: string): void {
    if (this.followed.delete(id)) this.emit(`disconnected|${id}`, null);
  }

  private mustBeUp(id: string): void {
    if (this.links.get(id) !== 'up') throw new Error('Not connected to device.');
  }

  private emit(event: string, data: unknown): void {
    if (!this.isAsleep) this.listeners.get(event)?.(data);
  }
}
