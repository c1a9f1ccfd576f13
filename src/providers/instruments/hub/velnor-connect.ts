import { Subject } from 'rxjs';
import type { DeviceKind } from '../../../platform/device-kind';
import type { SerialDevice, SerialLink } from '../../../platform/serial-link';
import type { XmlReader } from '../../../platform/xml-reader/xml-reader';
import type { Dialogs } from '../../dialogs/dialogs';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { Timer, VelnorDriver } from '../connection/driver';
import { HUB_NAME } from '../connection/recognition';
import type { SavedDevice } from '../connection/saved-device';
import { SourceClaims } from '../probes/source-claims';
import {
  applyDeadBand,
  CHANNELS,
  engineValue,
  forEachKey,
  HUB_KEYS,
  isReading,
  type Channel,
  type HubKey,
  type HubValueKey,
} from './hub-channels';
import {
  firstElement,
  firstText,
  MESSAGE_END,
  messageText,
  readInformation,
  readWirelessDevices,
  requestFrame,
  slotsOf,
  type HubDeviceInfo,
  type HubMessage,
  type HubWirelessDevice,
} from './hub-messages';

export interface HubNeeds {
  serial: SerialLink;
  device: DeviceKind;
  engine: RAVAzedavo;
  dialogs: Dialogs;
  loadXmlReader: () => Promise<XmlReader>;
}

const CONNECTION_LIMIT = 5_000;
const NOT_CONNECTED =
  'The connection to the device could not be established. Please make sure the device is turned on and in range, ready to pair.';
/** The hub takes no requests right after the link has come up, ms. */
const SETTLING = 1_000;
const BETWEEN_REQUESTS = 100;
/** A channel that misses from so many frames in a row has lost its probe. */
const SILENT_FRAMES = 30;
/** A search for the first hub in reach tries no more. */
const MOST_TRIED = 5;
const HEAT_PUMP_MODES = ['Heat Pump', 'nist-efficiency-hp'];

/** What a caller gets of a search that has already told the user of its failure. */
const noResult = <T>(): Promise<T> => new Promise<T>(() => undefined);

/** One attempt to reach a hub, and what waits for its link. */
interface Link {
  timers: Set<Timer>;
}

/**
 * The wireless manifold hub: a manifold with gauges of its own, or a receiver. Either passes on the readings of its
 * wireless probes, and is reached over the Bluetooth serial link.
 */
export class VelnorConnect extends SourceClaims implements VelnorDriver {
  status: string | null = null;
  /** Empty until the hub has told about itself. */
  deviceInfo: Partial<HubDeviceInfo> = {};
  deviceInfoSaved = false;
  deviceList: HubWirelessDevice[] = [];
  /** The wireless device that feeds each value; "0" is one. */
  map = forEachKey<string | null>(null);
  /** For how many frames each value has had no reading. */
  monitorDisconnects = forEachKey(0);
  seq = 0;
  /** The app asked for the end of the link, so that its loss is no news. */
  forcedDisconnect = false;
  foundDevices?: number;
  triedDevices?: number;
  connection_timeout?: Timer;
  readonly disconnect_observable = new Subject<boolean>();
  readonly device_info_observable = new Subject<boolean>();

  private link?: Link;
  private reader?: Promise<XmlReader>;

  constructor(private readonly needs: HubNeeds) {
    super(needs.engine, '');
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
      const timeout = setTimeout(() => reject(NOT_CONNECTED), CONNECTION_LIMIT);
      this.connection_timeout = timeout;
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

  routes(message: HubMessage): void {
    if ('Vn' in message) this.mapData(message);
    else if ('Velnor' in message) this.readACK(message);
  }

  /** The hub's answer to a request: about itself, or about its wireless devices. */
  readACK(message: HubMessage): void {
    const answer = firstElement(message['Velnor'], 'ACK');
    if (!answer) return;
    if (answer['DI']) {
      const information = readInformation(answer['DI'][0]);
      if (!information) return;
      this.deviceInfo = information;
      this.label = information.model;
      if (this.deviceInfoSaved) return;
      this.deviceInfoSaved = true;
      this.device_info_observable.next(true);
    } else if (answer['ZL'])
      for (const device of readWirelessDevices(answer['ZL'][0])) {
        this.deviceList.push(device);
        for (const keys of slotsOf(device.device_id)) {
          const free = keys.find((key) => this.map[key] === null);
          if (free) this.map[free] = device.device_number;
        }
      }
  }

  /** Brings one frame of measurements into the engine. */
  mapData(message: HubMessage): void {
    for (const key of HUB_KEYS) this.monitorDisconnects[key]++;
    for (const channel of CHANNELS.get(this.label) ?? []) {
      const { key, isWireless, element } = channel;
      const device = this.map[key];
      const isThere = !isWireless || device !== null;
      const text = isThere ? firstText(message['Vn'], isWireless ? `Z${device}${element}` : element) : undefined;
      this.takeReading(channel, text);
    }
    this.deriveWetBulbs();
    if (this.label) this.calculate();
  }

  override setValue(key: HubValueKey, reading: string): void {
    if (this.label && !this.isCaptured(key)) super.setValue(key, engineValue(key, Number(reading)));
  }

  override unsetValue(key: HubValueKey): void {
    if (this.label) super.unsetValue(key);
  }

  override unsetSource(key: HubValueKey): void {
    if (this.label) super.unsetSource(key);
  }

  applyDeadBand(pressure: number): number {
    return applyDeadBand(pressure);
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

  // The end of a connection

  /** Forgets the hub and takes back what it wrote. */
  init(): void {
    this.initSourceAndValues();
    this.initDeviceInfo();
    this.initDeviceList();
    this.initMap();
    this.initMonitorDisconnects();
    this.deviceInfoSaved = false;
    this.calculate();
  }

  initSourceAndValues(): void {
    for (const key of [...HUB_KEYS, 'temperature_vapor_line'] as const) this.release(key);
  }

  initDeviceInfo(): void {
    this.deviceInfo = {};
    this.label = '';
  }

  initDeviceList(): void {
    this.deviceList = [];
  }

  initMap(): void {
    this.map = forEachKey<string | null>(null);
  }

  initMonitorDisconnects(): void {
    this.monitorDisconnects = forEachKey(0);
  }

  /** `onDown` is told whether a later attempt has taken the place of this one. */
  private open(address: string, onUp: () => void, onDown: (isCurrent: boolean) => void): void {
    this.dropTimers();
    const link: Link = { timers: new Set() };
    this.link = link;
    this.needs.serial.connect(
      address,
      () => {
        if (this.link !== link) return;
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

  private takeReading({ key, neverReleased }: Channel, text: string | undefined): void {
    const isDischarge = key === 'temperature_discharge_line';
    if (isReading(text)) {
      const isHeatPump = HEAT_PUMP_MODES.includes(this.needs.engine.mode ?? '');
      const fed = isDischarge && isHeatPump ? 'temperature_vapor_line' : key;
      this.setSource(fed);
      this.setValue(fed, text);
      if (isDischarge) this.release(isHeatPump ? key : 'temperature_vapor_line');
      this.monitorDisconnects[key] = 0;
    } else if (!neverReleased && (text === 'DISC' || this.monitorDisconnects[key] === SILENT_FRAMES)) {
      if (isDischarge) this.release('temperature_vapor_line');
      this.release(key);
    }
  }

  /** An air stream whose humidity the hub measures has its wet bulb derived, not the other way round. */
  private deriveWetBulbs(): void {
    const { source, data } = this.readings;
    const isFed = (key: HubKey): boolean => CHANNELS.has(source[key] ?? '');
    for (const side of ['leaving', 'entering'] as const) {
      const humidity = `relative_humidity_${side}` as const;
      if (!isFed(`temperature_${side}_dry_bulb`) || !isFed(humidity) || data.calculated?.[humidity] !== true) continue;
      data.calculated[`temperature_${side}_wet_bulb`] = true;
      data.calculated[humidity] = false;
    }
  }

  private calculate(): void {
    this.needs.engine.runCalculations('logit');
    this.needs.engine.updatePoints();
  }
}
