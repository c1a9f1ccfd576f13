import type { Advertisement, BleCentral, ScanHandle, ScanOptions, Uuid } from '../../src/platform/ble-central';
import { longUuid } from '../../src/platform/bluetooth/uuid';
import type { SerialDevice, SerialLink } from '../../src/platform/serial-link';
import type { MeterScript } from './shown-readings';

/** Sends a value of a characteristic to the app, if the app listens to it. */
export type Send = (characteristic: Uuid, value: Uint8Array) => void;

/** An instrument with Bluetooth Low Energy. Identifiers of services and characteristics may be short. */
export interface Instrument {
  id: string;
  name?: string;
  /** The services it offers, and advertises. */
  uuids: Uuid[];
  /** Its maker's data, with the two bytes of the maker's number in front. */
  advert?(): Uint8Array;
  /** Android only: the record starts with the usual flags. They do unless this is false. */
  flags?: boolean;
  onRead?(characteristic: Uuid): Uint8Array;
  onWrite?(characteristic: Uuid, value: Uint8Array, send: Send): void;
  /** Called every `everyMs` while a link stands. */
  notify?(send: Send): void;
  /** What can be pressed on the instrument itself. */
  keys?: Record<string, () => void>;
  /** Lets a meter show one reading after the other. */
  play?(script: MeterScript): void;
  /** How often it advertises, or notifies; once a second unless told otherwise. */
  everyMs?: number;
}

/** A paired instrument on the Bluetooth serial link. */
export interface SerialInstrument extends SerialDevice {
  address: string;
  onText(text: string, send: (text: string) => void): void;
  /** Called every `everyMs` while the link stands. */
  notify?(send: (text: string) => void): void;
  everyMs?: number;
}

type Timer = ReturnType<typeof setTimeout>;

interface Scan {
  options: ScanOptions;
  reported: Set<string>;
  onResult: (advertisement: Advertisement) => void;
}

interface Running {
  instrument: Instrument;
  on: boolean;
  refuses: boolean;
  /** How many of the next packets are lost, and to how many bytes the next one is cut. */
  lose: number;
  cutTo?: number;
  beat?: Timer;
  onLost?: (error?: Error) => void;
  /** The newest attempt to connect it. */
  attempt?: object;
  listeners: Map<string, (value: Uint8Array) => void>;
}

const CONNECTING = 150;
const ANSWERING = 20;

const after = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

const entry = (kind: number, bytes: Iterable<number>): number[] => {
  const body = [...bytes];
  return body.length > 0 ? [body.length + 1, kind, ...body] : [];
};

const uuidBytes = (uuid: Uuid): number[] =>
  (/^[0-9a-f]{4}$/i.test(uuid) ? uuid : uuid.replaceAll('-', ''))
    .match(/../g)!
    .map((pair) => parseInt(pair, 16))
    .reverse();

/** The record as Android hands it over: flags, services, the maker's data, the name. */
function record(instrument: Instrument): Uint8Array {
  const { before, after } = frames.get(instrument) ?? frame(instrument);
  return Uint8Array.from([...before, ...entry(0xff, instrument.advert?.() ?? []), ...after]);
}

interface Frame {
  before: number[];
  after: number[];
}
const frames = new WeakMap<Instrument, Frame>();

/** What stays the same in an instrument's record is made once: the app is measured beside it. */
function frame(instrument: Instrument): Frame {
  const { uuids, name, flags = true } = instrument;
  const services = uuids.slice(0, 1).map(uuidBytes);
  const made = {
    before: [
      ...(flags ? entry(0x01, [0x06]) : []),
      ...services.flatMap((bytes) => entry(bytes.length === 2 ? 0x03 : 0x07, bytes)),
    ],
    after: entry(0x09, new TextEncoder().encode(name ?? '')),
  };
  frames.set(instrument, made);
  return made;
}

function hears({ options, reported }: Scan, { id, uuids }: Instrument): boolean {
  const wanted = options.services.map(longUuid);
  const isWanted = wanted.length === 0 || uuids.some((uuid) => wanted.includes(longUuid(uuid)));
  return isWanted && (options.duplicates || !reported.has(id));
}

/** Everything within range of the phone, behind the interfaces through which the app knows Bluetooth. */
export class BluetoothWorld {
  private isOn = true;
  /** How the phone hands over an advertisement. */
  shape: 'android' | 'ios' = 'android';
  readonly serial: SerialWorld = new SerialWorld();

  private readonly running = new Map<string, Running>();
  private readonly scans = new Set<Scan>();

  /** Puts instruments within reach, switched off. */
  add(...instruments: Instrument[]): void {
    for (const instrument of instruments)
      this.running.set(instrument.id, { instrument, on: false, refuses: false, lose: 0, listeners: new Map() });
  }

  get instruments(): Instrument[] {
    return [...this.running.values()].map(({ instrument }) => instrument);
  }

  get enabled(): boolean {
    return this.isOn;
  }

  /** No link outlasts Bluetooth. */
  set enabled(isOn: boolean) {
    this.isOn = isOn;
    if (isOn) return;
    for (const id of this.running.keys()) this.dropLink(id);
    void this.serial.disconnect();
  }

  isConnected = (id: string): boolean => Boolean(this.at(id).onLost);

  power(id: string, on: boolean): void {
    const device = this.at(id);
    if (device.on === on) return;
    device.on = on;
    clearTimeout(device.beat);
    if (on) this.beat(device);
    else this.dropLink(id);
  }

  /** The link breaks without the app's doing. */
  dropLink(id: string): void {
    const device = this.at(id);
    const lost = device.onLost;
    device.onLost = undefined;
    device.listeners.clear();
    lost?.(new Error('The link was lost'));
  }

  refuseConnections(id: string, refuses: boolean): void {
    this.at(id).refuses = refuses;
  }

  play(id: string, script: MeterScript): void {
    this.at(id).instrument.play?.(script);
  }

  losePackets(id: string, count: number): void {
    this.at(id).lose = count;
  }

  cutNextPacket(id: string, length: number): void {
    this.at(id).cutTo = length;
  }

  readonly ble: BleCentral = {
    isEnabled: async () => this.enabled,
    requestEnable: async () => void (this.enabled = true),
    startScan: (options, onResult, onError) => this.startScan(options, onResult, onError),
    connect: async (id, onLost) => {
      const device = this.running.get(id);
      const attempt = {};
      if (device) device.attempt = attempt;
      await after(CONNECTING);
      if (!this.enabled || !device?.on || device.refuses || device.attempt !== attempt)
        throw new Error('The device did not answer');
      device.onLost = onLost;
      return { id, name: device.instrument.name, services: device.instrument.uuids.map(longUuid) };
    },
    disconnect: async (id) => {
      const device = this.running.get(id);
      if (!device) return;
      device.onLost = device.attempt = undefined;
      device.listeners.clear();
    },
    read: async (id, _service, characteristic) => {
      const { instrument } = await this.linked(id);
      return instrument.onRead?.(characteristic) ?? new Uint8Array();
    },
    write: async (id, _service, characteristic, value) => {
      const device = await this.linked(id);
      device.instrument.onWrite?.(characteristic, value.slice(), this.sender(device));
    },
    notify: (id, _service, characteristic, onValue, onError) => {
      const device = this.running.get(id);
      if (device?.onLost) device.listeners.set(longUuid(characteristic), onValue);
      else setTimeout(() => onError(new Error('There is no link')), 0);
    },
  };

  private startScan(
    options: ScanOptions,
    onResult: (advertisement: Advertisement) => void,
    onError?: (error: Error) => void,
  ): ScanHandle {
    const scan: Scan = { options, reported: new Set(), onResult };
    this.scans.add(scan);
    if (!this.enabled) setTimeout(() => onError?.(new Error('Bluetooth is off')), 0);
    return { stop: async () => void this.scans.delete(scan) };
  }

  private at(id: string): Running {
    const device = this.running.get(id);
    if (!device) throw new Error(`There is no instrument ${id}`);
    return device;
  }

  private async linked(id: string): Promise<Running> {
    await after(ANSWERING);
    const device = this.running.get(id);
    if (!device?.onLost) throw new Error('There is no link');
    return device;
  }

  private beat(device: Running): void {
    device.beat = setTimeout(() => {
      if (device.onLost) device.instrument.notify?.(this.sender(device));
      else this.advertise(device);
      this.beat(device);
    }, device.instrument.everyMs ?? 1000);
  }

  private sender(device: Running): Send {
    return (characteristic, value) => {
      const packet = this.onTheWay(device, value);
      if (packet) device.listeners.get(longUuid(characteristic))?.(packet);
    };
  }

  /** What arrives of a packet. */
  private onTheWay(device: Running, packet: Uint8Array): Uint8Array | null {
    if (device.lose > 0) {
      device.lose--;
      return null;
    }
    const arrived = packet.slice(0, device.cutTo ?? packet.length);
    device.cutTo = undefined;
    return arrived;
  }

  private advertise(device: Running): void {
    const { instrument } = device;
    const listening = this.enabled ? [...this.scans].filter((scan) => hears(scan, instrument)) : [];
    if (listening.length === 0) return;
    const android = this.shape === 'android';
    const bytes = this.onTheWay(device, android ? record(instrument) : (instrument.advert?.() ?? new Uint8Array()));
    if (!bytes) return;
    for (const scan of listening) {
      scan.reported.add(instrument.id);
      scan.onResult({
        id: instrument.id,
        name: instrument.name,
        rssi: -55,
        serviceUuids: instrument.uuids,
        ...(android ? { raw: bytes } : bytes.length > 0 && { manufacturerData: bytes }),
      });
    }
  }
}

/** The Bluetooth serial link and the devices paired with the phone. */
export class SerialWorld implements SerialLink {
  private readonly paired = new Map<string, SerialInstrument>();
  private readonly silent = new Set<string>();
  private link?: { device: SerialInstrument; onDown: (error?: Error) => void; beat?: Timer };
  private onText?: (chunk: string) => void;

  add(...devices: SerialInstrument[]): void {
    for (const device of devices) this.paired.set(device.address, device);
  }

  power(address: string, on: boolean): void {
    if (on) this.silent.delete(address);
    else {
      this.silent.add(address);
      if (this.link?.device.address === address) this.down(new Error('The link was lost'));
    }
  }

  async list(): Promise<SerialDevice[]> {
    return [...this.paired.values()].map(({ id, name, address }) => ({ id, name, address }));
  }

  connect(target: string, onUp: () => void, onDown: (error?: Error) => void): void {
    setTimeout(() => {
      const device = this.paired.get(target);
      if (!device || this.silent.has(target)) return onDown(new Error('The device did not answer'));
      this.link = { device, onDown };
      this.beat();
      onUp();
    }, CONNECTING);
  }

  subscribe(_delimiter: string, onText: (chunk: string) => void): void {
    this.onText = onText;
  }

  /** As on Android, where the text comes in Base64. */
  async write(text: string): Promise<void> {
    await after(ANSWERING);
    if (!this.link) throw new Error('There is no link');
    this.link.device.onText(atob(text), (answer) => this.onText?.(answer));
  }

  async disconnect(): Promise<void> {
    this.down();
  }

  private down(error?: Error): void {
    const link = this.link;
    clearTimeout(link?.beat);
    this.link = this.onText = undefined;
    link?.onDown(error);
  }

  private beat(): void {
    const { link } = this;
    if (!link?.device.notify) return;
    link.beat = setTimeout(() => {
      link.device.notify?.((text) => this.onText?.(text));
      this.beat();
    }, link.device.everyMs ?? 1000);
  }
}
