/*
 * Turns parsed hub messages into values, sources and calculations in the engine. The hub's answer
 * about itself sets the label, which selects the channel table, and its device list fills the map
 * that says which probe feeds which value. Measurement frames then run through both, so until the
 * label is set a frame writes no value and starts no calculation. A reset gives back the written
 * values before it forgets the label, the map and the counters.
 */
import { Subject } from 'rxjs';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { isHeatPumpHeating } from '../../engine/state/mode-and-device';
import { isTakenOff } from '../../engine/state/taken-off';
import { SourceClaims } from '../source-claims';
import {
  applyDeadBand,
  CHANNELS,
  engineValue,
  forEachKey,
  HUB_KEYS,
  isReading,
  type Channel,
  type HubProbeMap,
  type HubValueKey,
} from './hub-channels';
import {
  firstElement,
  firstText,
  readInformation,
  readWirelessDevices,
  slotsOf,
  type HubDeviceInfo,
  type HubMessage,
  type HubWirelessDevice,
} from './hub-messages';

/** A channel that misses from so many frames in a row has lost its probe. */
const SILENT_FRAMES = 30;

/** What the connected hub has told of itself, and its measurements on their way into the engine. */
export class HubReadings extends SourceClaims {
  /** Empty until the hub has told about itself. */
  deviceInfo: Partial<HubDeviceInfo> = {};
  deviceInfoSaved = false;
  deviceList: HubWirelessDevice[] = [];
  map: HubProbeMap = forEachKey(null);
  /** For how many frames each value has had no reading. */
  monitorDisconnects = forEachKey(0);
  readonly device_info_observable = new Subject<boolean>();
  readonly applyDeadBand = applyDeadBand;

  constructor(private readonly engine: RAVAzedavo) {
    super(engine, '');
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
      // Subscribers hear of the hub once until the next `init`, though a later answer has already
      // replaced the information and the label above.
      if (this.deviceInfoSaved) return;
      this.deviceInfoSaved = true;
      this.device_info_observable.next(true);
    } else if (answer['ZL'])
      for (const device of readWirelessDevices(answer['ZL'][0])) {
        // A repeated list must not assign a known probe again, or one humidity probe would take
        // the entering values and then the leaving ones too.
        if (this.deviceList.some(({ device_number }) => device_number === device.device_number)) continue;
        this.deviceList.push(device);
        for (const keys of slotsOf(device.device_id)) {
          // Of two RH probes, the first listed takes the entering values; the second finds those
          // filled and takes the leaving ones, and a third gets none.
          const free = keys.find((key) => this.map[key] === null);
          if (free) this.map[free] = device.device_number;
        }
      }
  }

  /** Brings one frame of measurements into the engine. */
  mapData(message: HubMessage): void {
    // Raised for every key up front and set back to 0 by a reading, so it counts frames in a row
    // without one. Because it is compared for equality with the limit, a silent channel is
    // released once and not again in each later frame.
    for (const key of HUB_KEYS) this.monitorDisconnects[key]++;
    for (const channel of CHANNELS.get(this.label) ?? []) {
      const { key, isWireless, element } = channel;
      const device = this.map[key];
      const isThere = !isWireless || device !== null;
      // The device number is part of the element name: device 0 with element P1 is looked up as
      // Z0P1. A wireless value without a probe has no text and counts as silent.
      const text = isThere ? firstText(message['Vn'], isWireless ? `Z${device}${element}` : element) : undefined;
      this.takeReading(channel, text);
    }
    this.deriveWetBulb((source) => CHANNELS.has(source ?? ''));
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

  /** Forgets the hub and takes back what it wrote. */
  init(): void {
    // Has to come before `initDeviceInfo`: once the label is empty, `unsetValue` and `unsetSource`
    // do nothing and the hub's values would stay in the engine.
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
    this.map = forEachKey(null);
  }

  initMonitorDisconnects(): void {
    this.monitorDisconnects = forEachKey(0);
  }

  private takeReading({ key, neverReleased }: Channel, text: string | undefined): void {
    const isDischarge = key === 'temperature_discharge_line';
    if (isReading(text)) {
      const heats = isHeatPumpHeating(this.engine.mode);
      const fed = isDischarge && heats ? 'temperature_vapor_line' : key;
      this.monitorDisconnects[key] = 0;
      // The count is already back at 0 here, so a value that is taken off does not make its probe
      // look lost.
      if (isTakenOff(this.engine, 'cooling', fed, engineValue(key, Number(text)))) return;
      this.setSource(fed);
      this.sends('cooling', fed, key);
      this.setValue(fed, text);
      // One probe serves two lines, one at a time: when the mode changes, the line it fed before
      // must not keep its last reading.
      if (isDischarge) this.release(heats ? key : 'temperature_vapor_line');
    } else if (!neverReleased && (text === 'DISC' || this.monitorDisconnects[key] === SILENT_FRAMES)) {
      if (isDischarge) this.release('temperature_vapor_line');
      this.release(key);
    }
  }

  private calculate(): void {
    this.engine.runCalculations('logit');
    this.engine.updatePoints();
  }
}
