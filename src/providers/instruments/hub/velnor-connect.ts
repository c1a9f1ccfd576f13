import { Subject } from 'rxjs';
import type { DeviceKind } from '../../../platform/device-kind';
import type { SerialDevice, SerialLink } from '../../../platform/serial-link';
import type { XmlReader } from '../../../platform/xml-reader/xml-reader';
import type { Dialogs } from '../../dialogs/dialogs';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { Timer, VelnorDriver } from '../connection/driver';
import type { SavedDevice } from '../connection/saved-device';
import { NOT_READY } from '../connection/find-and-connect';
import { MESSAGE_END, messageText, requestFrame, type HubMessage } from './hub-messages';
import { HubReadings } from './hub-readings';
import { HUB_NAME } from './velnor';

export interface HubNeeds {
  serial: SerialLink;
  device: DeviceKind;
  engine: RAVAzedavo;
  dialogs: Dialogs;
  loadXmlReader: () => Promise<XmlReader>;
}

const CONNECTION_LIMIT = 5_000;
/** The hub takes no requests right after the link has come up, ms. */
const SETTLING = 1_000;
const BETWEEN_REQUESTS = 100;
/** A search for the first hub in reach tries no more. */
const MOST_TRIED = 5;

/** What a caller gets of a search that has already told the user of its failure. */
const noResult = <T>(): Promise<T> => new Promise<T>(() => undefined);

/** One attempt to reach a hub, and what waits for its link. */
interface Link {
  timers: Set<Timer>;
  isUp?: boolean;
}

/**
 * The wireless manifold hub: a manifold with gauges of its own, or a receiver. Either passes on the readings of its
 * wireless probes, and is reached over the Bluetooth serial link.
 */
export class VelnorConnect extends HubReadings implements VelnorDriver {
  status: string | null = null;
  seq = 0;
  /** The app asked for the end of the link, so that its loss is no news. */
  forcedDisconnect = false;
  foundDevices?: number;
  triedDevices?: number;
  connection_timeout?: Timer;
  readonly disconnect_observable = new Subject<boolean>();

  private link?: Link;
  private reader?: Promise<XmlReader>;

  constructor(private readonly needs: HubNeeds) {
    super(needs.engine);
  }

  // Finding and connecting

  async listConnections(): Promise<SerialDevice[]> {
    this.status = 'scanning';
    const paired = await this.needs.serial.list().catch(() => null);
    if (paired) return paired.filter(({ name }) => HUB_NAME.test(name ?? ''));
    this.status = null;
    this.alertNotFound();
    return noResult();
  }

  /** Connects the first paired hub that answers. */
  async listConnectionsFirst(): Promise<boolean> {
    this.status = 'scanning';
    const paired = await this.needs.serial.list().catch(() => []);
    if (paired.length === 0) {
      this.status = null;
      this.alertNotFound();
      return noResult();
    }
    this.status = 'connecting';
    if (this.needs.device.system === 'ios')
      return this.connectFirst(paired[0].uuid ?? '').catch(() => noResult<boolean>());
    const hubs = paired.filter(({ name }) => /^(Manifold$|Vn|vN|Tarnic)/.test(name ?? ''));
    this.foundDevices = hubs.length;
    this.triedDevices = 0;
    for (const { address } of hubs.slice(0, MOST_TRIED)) {
      this.triedDevices++;
      if (await this.connectFirst(address ?? '').catch(() => false)) return true;
    }
    return noResult();
  }

  /** A link that comes up after the time limit is used all the same. */
  connect(device: SavedDevice): Promise<SavedDevice> {
    return new Promise((resolve, reject) => {
      const timeout = (this.connection_timeout = setTimeout(() => reject(NOT_READY), CONNECTION_LIMIT));
      this.open(
        device.address ?? '',
        () => {
          clearTimeout(timeout);
          resolve(device);
        },
        (isCurrent) => {
          clearTimeout(timeout);
          if (isCurrent) {
            if (this.status === 'connected') this.disconnect_observable.next(true);
            this.alertLoss();
            this.status = null;
            this.init();
          }
          reject();
        },
      );
    });
  }

  connectFirst(address: string): Promise<boolean> {
    return new Promise((resolve, reject) => {
      this.open(
        address,
        () => resolve(true),
        (isCurrent) => {
          if (isCurrent) {
            this.alertLoss();
            const isOver = this.status === 'connected' || this.foundDevices === this.triedDevices;
            this.status = isOver ? null : 'connecting';
            this.init();
          }
          reject();
        },
      );
    });
  }

  async disconnect(device: SavedDevice): Promise<SavedDevice> {
    await this.sendDisconnect();
    await this.needs.serial.disconnect();
    this.init();
    return device;
  }

  /** Leaves the end of the link to the hub. */
  disconnectFirst(): void {
    this.sendDisconnect().then(
      () => this.init(),
      (error: unknown) => console.warn('The hub was not told to disconnect', error),
    );
  }

  // Requests

  /** Settles only once the hub has been told. */
  async stop(): Promise<boolean> {
    return (await this.send('Stop')) || noResult();
  }

  getDeviceInformation(): void {
    void this.send('DIGet');
  }

  getZigBeeDevices(): void {
    void this.send('ZGet');
  }

  startStreaming(): void {
    void this.send('Strt', ' UpRt="1000" Dur="0"');
    for (let device = 0; device < 12; device++) void this.send('ZStart', ` Dev="${device}" UpRt="1000"`);
  }

  /** Attributes have a blank before each. The serial link takes its text in Base64, except on iOS. */
  request(name: string, attributes = ''): string {
    const frame = requestFrame(++this.seq, name, attributes);
    return this.needs.device.system === 'ios' ? frame : btoa(frame);
  }

  // Messages of the hub

  async parseXML(chunk: string): Promise<HubMessage | null> {
    const text = messageText(chunk);
    if (text === null) return null;
    this.reader ??= this.needs.loadXmlReader();
    try {
      return (await this.reader).parse(text);
    } catch (error) {
      this.reader = undefined;
      throw error;
    }
  }

  // Alerts

  alertDisconnect(): void {
    const text = `Your ${this.label || 'Velnor'} has disconnected, please connect again to continue taking measurements.`;
    void this.needs.dialogs.tell('Disconnected', text, 'Dismiss');
  }

  alertNotFound(): void {
    const text = 'An Velnor 410M or 410C has not been found. Please ensure the device is in range and turned ON.';
    void this.needs.dialogs.tell('Device Not Found', text, 'Dismiss');
  }

  /** `onDown` is told whether a later attempt has taken the place of this one. */
  private open(address: string, onUp: () => void, onDown: (isCurrent: boolean) => void): void {
    this.dropTimers();
    if (this.link?.isUp) this.giveUpLink();
    const link: Link = { timers: new Set() };
    this.link = link;
    this.needs.serial.connect(
      address,
      () => {
        if (this.link !== link) return;
        link.isUp = true;
        this.status = 'connected';
        onUp();
        this.later(link, SETTLING, () => this.startUp(link));
      },
      () => {
        const isCurrent = this.link === link;
        if (isCurrent) {
          this.dropTimers();
          this.link = undefined;
        }
        onDown(isCurrent);
      },
    );
  }

  /** Forgets a link that came up after its attempt had been given up. The next attempt begins anew. */
  private giveUpLink(): void {
    if (this.status === 'connected') this.status = null;
    this.init();
  }

  private startUp(link: Link): void {
    this.later(link, BETWEEN_REQUESTS, () => {
      this.getDeviceInformation();
      this.getZigBeeDevices();
    });
    this.startStreaming();
    this.needs.serial.subscribe(MESSAGE_END, (chunk) => {
      this.parseXML(chunk).then(
        // What was still being read when the link broke belongs to no connection.
        (message) => message && this.link === link && this.routes(message),
        (error: unknown) => console.warn('A message of the hub could not be read', error),
      );
    });
  }

  private later(link: Link, ms: number, work: () => void): void {
    const timer = setTimeout(() => {
      link.timers.delete(timer);
      work();
    }, ms);
    link.timers.add(timer);
  }

  private dropTimers(): void {
    this.link?.timers.forEach(clearTimeout);
    this.link?.timers.clear();
  }

  private alertLoss(): void {
    const isConnected = this.status === 'connected';
    if (!isConnected && this.foundDevices === this.triedDevices) this.alertNotFound();
    else if (this.forcedDisconnect || !isConnected) this.forcedDisconnect = false;
    else this.alertDisconnect();
  }

  /** The hub may end the link before the write is reported as done, so the loss is announced first. */
  private async sendDisconnect(): Promise<void> {
    this.forcedDisconnect = true;
    try {
      await this.needs.serial.write(this.request('Disc'));
    } catch (error) {
      this.forcedDisconnect = false;
      throw error;
    }
  }

  private async send(name: string, attributes?: string): Promise<boolean> {
    try {
      await this.needs.serial.write(this.request(name, attributes));
      return true;
    } catch (error) {
      console.warn(`The request ${name} did not reach the hub`, error);
      return false;
    }
  }
}
