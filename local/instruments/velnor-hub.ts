/*
 * Simulates a hub on a serial link that answers XML requests and streams frames of readings. A
 * request comes in through onText, which records it, sets the streaming flag and sends the
 * acknowledgement; notify sends a frame only while that flag is set. Frames are measured from the
 * shared system at the moment of sending, and join the hub's own channels with those of its
 * wireless probes.
 */
import type { AirConditioner, Readings } from './air-conditioner';
import type { SerialInstrument, SerialWorld } from './bluetooth-world';
import { celsius, pascalsOfInH2O } from './units';

/** What one channel measures; it can also be unplugged, or be left out of the frames. */
type Channels = Record<string, (readings: Readings) => number | 'DISC' | null>;

interface WirelessProbe {
  /** The probe's id, by which the app knows its kind. */
  kind: string;
  channels: Channels;
}

/**
 * Pressures go out in psig as the system holds them, while temperatures are turned into °C.
 */
const LOW_SIDE: WirelessProbe = {
  kind: 'Corvane-WP1-P16',
  channels: {
    P1: ({ lowPressure }) => lowPressure,
    T1: ({ suctionLine }) => celsius(suctionLine),
    T2: ({ outdoorAir }) => celsius(outdoorAir),
  },
};

const HIGH_SIDE: WirelessProbe = {
  kind: 'Corvane-WP1-P40',
  channels: {
    P1: ({ highPressure }) => highPressure,
    T1: ({ liquidLine }) => celsius(liquidLine),
    T2: ({ dischargeLine }) => celsius(dischargeLine),
  },
};

/**
 * Two probes share one kind here, so only their place in the list tells return from supply. Both
 * factories pass on these same objects, so a change to one probe's channels would show in every
 * hub. MAN1 is the rise across the unit: -0.3 on the return and 0.2 on the supply make 0.5 inH2O,
 * or 124.42 Pa.
 */
const AIR: WirelessProbe[] = [
  {
    kind: 'Corvane-WP2-RH',
    channels: { RH: ({ returnHumidity }) => returnHumidity, RHT: ({ returnAir }) => celsius(returnAir) },
  },
  {
    kind: 'Corvane-WP2-RH',
    channels: { RH: ({ supplyHumidity }) => supplyHumidity, RHT: ({ supplyAir }) => celsius(supplyAir) },
  },
  {
    kind: 'Corvane-WP1-MAN',
    channels: { MAN1: ({ returnStatic, supplyStatic }) => pascalsOfInH2O(supplyStatic - returnStatic) },
  },
];

/**
 * The control characters STX and ETX enclose each message, so that its end can be found in a
 * stream of text.
 */
const message = (content: string): string => `\x02<?xml version="1.0"?>\r\n${content}\n\x03`;

/** A paired hub: it answers requests, and sends its readings from `Strt` to `Stop`. */
export class SimulatedHub implements SerialInstrument {
  /** What the app has asked, in order. */
  readonly requests: string[] = [];
  readonly id: string;
  private isStreaming = false;

  constructor(
    private readonly system: AirConditioner,
    private readonly serial: Pick<SerialWorld, 'power'>,
    readonly name: string,
    readonly address: string,
    private readonly model: string,
    readonly channels: Channels,
    private readonly probes: WirelessProbe[],
  ) {
    this.id = address;
  }

  onText(text: string, send: (text: string) => void): void {
    // Takes the sequence number and the name of the first element inside the request. Text that
    // does not match is neither recorded nor answered.
    const [, sequence, name] = /<Rqst Seq="(\d+)">\s*<(\w+)/.exec(text) ?? [];
    if (!name) return;
    this.requests.push(name);
    if (name === 'Strt') this.isStreaming = true;
    // "Disc" has to clear the flag too: this object outlives the connection, and hangUp leaves the
    // flag as it is.
    if (name === 'Stop' || name === 'Disc') this.isStreaming = false;
    // The acknowledgement repeats the request's own number and goes out before a hang-up, while
    // the link still stands.
    send(message(`<Velnor><ACK Seq="${sequence}">${this.answer(name)}</ACK></Velnor>`));
    if (name === 'Disc') this.hangUp();
  }

  notify(send: (text: string) => void): void {
    if (this.isStreaming) send(this.frame());
  }

  frame(): string {
    // The number in the name is the probe's index, the same that answer gives as Dev. T1 of the
    // second probe becomes Z1T1, so reordering the probes renames their channels.
    const wireless = this.probes.flatMap(({ channels }, device) =>
      Object.entries(channels).map(([name, measure]) => [`Z${device}${name}`, measure] as const),
    );
    const elements = [...Object.entries(this.channels), ...wireless].map(([name, measure]) => {
      const value = measure(this.system.readings);
      // Null leaves the element out altogether, while DISC keeps it and stands where the number
      // would. Numbers get two decimals: 50 °F on T1 is sent as 10.00.
      return value === null ? '' : `<${name}>${value === 'DISC' ? value : value.toFixed(2)}</${name}>`;
    });
    return message(`<Vn>${elements.join('')}</Vn>`);
  }

  private answer(request: string): string {
    if (request === 'DIGet')
      return `<DI Model="${this.model}" SN="410000123"><BTVer>2.1</BTVer><Cert>A7</Cert><DateCode>2031</DateCode><HW>3</HW><Ver>1.24</Ver><ZBVer>1.9</ZBVer></DI>`;
    if (request !== 'ZGet') return '';
    const devices = this.probes.map(
      ({ kind }, device) => `<ZDev Name="Probe ${device}" Dev="${device}" DevID="${kind}" Addr="00A${device}"/>`,
    );
    return `<ZL>${devices.join('')}</ZL>`;
  }

  private hangUp(): void {
    // Switching on again at once lets the app find the hub for its next connection.
    this.serial.power(this.address, false);
    this.serial.power(this.address, true);
  }
}

/** The manifold has gauges and clamps of its own. */
export const velnorManifold = (system: AirConditioner, serial: Pick<SerialWorld, 'power'>): SimulatedHub =>
  new SimulatedHub(
    system,
    serial,
    'Vn410M-0123',
    '00:41:0M',
    'Velnor Model 410M',
    {
      LoP: ({ lowPressure }) => lowPressure,
      HiP: ({ highPressure }) => highPressure,
      T1: ({ suctionLine }) => celsius(suctionLine),
      T2: ({ liquidLine }) => celsius(liquidLine),
      T3: ({ dischargeLine }) => celsius(dischargeLine),
      T4: ({ outdoorAir }) => celsius(outdoorAir),
    },
    AIR,
  );

/** The receiver has wireless probes alone. */
export const tarnicReceiver = (system: AirConditioner, serial: Pick<SerialWorld, 'power'>): SimulatedHub =>
  new SimulatedHub(system, serial, 'Tn410C-0456', '00:41:0C', 'Tarnic Model 410C', {}, [LOW_SIDE, HIGH_SIDE, ...AIR]);
