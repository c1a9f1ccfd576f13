import { registerPlugin } from '@capacitor/core';
import type { Enter } from '../capacitor/events';
import type { DeviceKind } from '../device-kind';
import type { SerialDevice, SerialLink } from '../serial-link';
import { asError } from './as-error';

/** The app's own, on Android alone. */
const SerialPort = registerPlugin<{
  /** Ends the former link. Calls back with nothing once the link stands, then with each text, and last with an error. */
  open(options: { address: string }, tell: (part?: { text: string } | null, error?: Error) => void): Promise<string>;
  write(options: { text: string }): Promise<void>;
  close(): Promise<void>;
}>('SerialPort');

interface Link {
  onDown: (error?: Error) => void;
  /** What has arrived of the next chunk. */
  rest: string;
  take?: () => void;
}

/** Classic Bluetooth with a paired device; Android alone offers it to apps. */
export class PhoneSerialLink implements SerialLink {
  /** The latest attempt to connect. It replaces earlier ones, whose reports are ignored. */
  private link?: Link;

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
    const link: Link = { onDown, rest: '' };
    this.link = link;
    const fail = (error: unknown): void => {
      if (this.link === link) this.down(asError(error));
    };
    SerialPort.open({ address: target }, (part, error) => {
      if (error) return fail(error);
      if (this.link !== link) return;
      if (!part) return this.enter(onUp);
      link.rest += part.text;
      link.take?.();
    }).catch(fail);
  }

  subscribe(delimiter: string, onText: (chunk: string) => void): void {
    const link = this.connected();
    link.take = () => {
      const chunks = link.rest.split(delimiter);
      link.rest = chunks.pop() ?? '';
      for (const chunk of chunks) onText(chunk + delimiter);
    };
    link.take();
  }

  async write(text: string): Promise<void> {
    this.connected();
    await SerialPort.write({ text });
  }

  async disconnect(): Promise<void> {
    if (!this.link) return;
    this.down();
    await SerialPort.close();
  }

  private connected(): Link {
    if (!this.link) throw new Error('The Bluetooth serial link is not connected');
    return this.link;
  }

  private down(error?: Error): void {
    const link = this.link;
    this.link = undefined;
    if (link) this.enter(() => link.onDown(error));
  }
}
