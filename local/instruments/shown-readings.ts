import type { AirConditioner } from './air-conditioner';

/** What a meter shows, such as "239.8 V", and for how many seconds. The last one stays. */
export type MeterScript = readonly (readonly [shown: string, seconds: number])[];

/** The display of a meter: it plays a list of readings, or stays on one. */
export class ShownReadings {
  private since = Date.now();

  constructor(
    private script: MeterScript,
    private readonly system: AirConditioner,
  ) {}

  readonly play = (script: MeterScript): void => {
    this.script = script;
    this.since = Date.now();
  };

  /** Keys that put the meter on one of these. */
  keys(...shown: string[]): Record<string, () => void> {
    return Object.fromEntries(shown.map((reading) => [reading, () => this.play([[reading, 0]])]));
  }

  get now(): string {
    let left = (Date.now() - this.since) / 1000;
    const showing = this.script.find(([, seconds]) => (left -= seconds) < 0) ?? this.script.at(-1);
    const isOn = this.system.places.shown('Clamp meter', (place) => (place === 'in place' ? 1 : 0));
    return (showing?.[0] ?? '0.0 V').replace(/\d+(\.\d+)?/g, (number, decimals = '.') =>
      (Number(number) * isOn).toFixed(decimals.length - 1),
    );
  }
}

export interface Display {
  /** Two bytes of decimal digits, the high one first. */
  digits: [high: number, low: number];
  decimals: number;
  unit: string;
}

/** "35.4 mV" as the digits of a display. "OL" has none. */
export function displayed(reading: string): Display {
  const [number, unit = ''] = reading.split(' ');
  const decimals = number.split('.')[1]?.length ?? 0;
  const digits = /^[\d.]+$/.test(number) ? parseInt(number.replace('.', '').padStart(4, '0'), 16) : 0xffff;
  return { digits: [digits >> 8, digits & 0xff], decimals, unit };
}
