import type { PluginListenerHandle } from '@capacitor/core';
import type { Enter } from '../capacitor/events';
import type { DeviceKind } from '../device-kind';
import type { SerialDevice, SerialLink } from '../serial-link';
import { asError } from './as-error';

/** The plugin reports no loss of the link, so it is asked for this often, ms. */
const LOOK_EVERY = 2_000;

// A plugin answers to any name, "then" too, so that a promise must not resolve to the bare plugin.
const load = async () => {
  const { BluetoothSerial } = await import('@e-is/capacitor-bluetooth-serial');
  return { serial: BluetoothSerial };
};

/** Classic Bluetooth with a paired device; Android alone offers it to apps. */
export class PhoneSerialLink implements SerialLink {
  private address?: string;
  private onDown?: (error?: Error) => void;
  private watch?: ReturnType<typeof setInterval>;
  private reading?: PluginListenerHandle;

  constructor(
    private readonly enter: Enter,
    private readonly device: DeviceKind,
  ) {}

  async list(): Promise<SerialDevice[]> {
    if (this.device.system !== 'android') throw new Error('This device has no Bluetooth serial link');
    const { BleClient } = await import('@capacitor-community/bluetooth-le');
    await BleClient.initialize({ androidNeverForLocation: true });
    const paired = await BleClient.getBondedDevices();
    return paired.map(({ deviceId, name }) => ({ id: deviceId, address: deviceId, name }));
  }

  connect(target: string, onUp: () => void, onDown: (error?: Error) => void): void {
    const former = this.address;
    clearInterval(this.watch);
    const open = async (): Promise<void> => {
      const { serial } = await load();
      // A device takes one link, and one that came up late may still stand.
      if (former !== undefined) await serial.disconnect({ address: former }).catch(() => undefined);
      await serial.connect({ address: target });
      if (this.onDown !== onDown) {
        // Given up meanwhile. A newer attempt at the same device takes the link over.
        if (this.address !== target) await serial.disconnect({ address: target });
        return;
      }
      this.watch = setInterval(() => void this.look(target), LOOK_EVERY);
      this.enter(onUp);
    };
    this.address = target;
    this.onDown = onDown;
    open().catch((error: unknown) => {
      if (this.onDown === onDown) this.down(asError(error));
    });
  }

  subscribe(delimiter: string, onText: (chunk: string) => void): void {
    const start = async (): Promise<void> => {
      const address = this.connected();
      const { serial } = await load();
      await this.reading?.remove();
      this.reading = await serial.addListener('onRead', ({ value }) => onText(value));
      await serial.startNotifications({ address, delimiter });
    };
    start().catch((error: unknown) => this.down(asError(error)));
  }

  async write(text: string): Promise<void> {
    const address = this.connected();
    const { serial } = await load();
    await serial.write({ address, value: atob(text) });
  }

  async disconnect(): Promise<void> {
    const address = this.address;
    this.down();
    if (address === undefined) return;
    const { serial } = await load();
    await serial.disconnect({ address });
  }

  private connected(): string {
    if (this.address === undefined) throw new Error('The Bluetooth serial link is not connected');
    return this.address;
  }

  private async look(address: string): Promise<void> {
    const { serial } = await load();
    const { connected } = await serial.isConnected({ address }).catch(() => ({ connected: false }));
    if (!connected && this.address === address) this.down(new Error('The Bluetooth serial link was lost'));
  }

  private down(error?: Error): void {
    clearInterval(this.watch);
    void this.reading?.remove();
    const tell = this.onDown;
    this.reading = this.onDown = this.address = undefined;
    if (tell) this.enter(() => tell(error));
  }
}
