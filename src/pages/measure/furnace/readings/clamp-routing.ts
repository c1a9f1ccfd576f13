import type { MeterReading } from '../../../../providers/instruments/meters/clamp-meter/meter-reading';

export type Meter = 510 | 550;

/** What the meters measure of a furnace: V, mV, A, µA, µF and W. */
const QUANTITIES = [
  'voltage',
  'volts_mv',
  'volts_mv_ac',
  'amps',
  'amps_micro',
  'capacitance',
  'power',
  'power_factor',
] as const;
export type Quantity = (typeof QUANTITIES)[number];

/** The text of a display, also "OL", or a number that was worked out. */
export type Live = string | number | null;

/** What a meter shows; without `ac_dc` in any kind of current. */
interface Shown {
  mode: number;
  ac_dc?: 0 | 1;
  /** 3 milli, 6 micro. */
  unit: number;
  quantity: Quantity;
}
const POWER = 9;
const AC = 1;
const DC = 0;
const SHOWN_550: readonly Shown[] = [
  { mode: 1, ac_dc: DC, unit: 3, quantity: 'volts_mv' },
  { mode: 1, ac_dc: AC, unit: 0, quantity: 'voltage' },
  { mode: 2, ac_dc: AC, unit: 0, quantity: 'amps' },
  { mode: 5, unit: 6, quantity: 'capacitance' },
];
const SHOWN_510: readonly Shown[] = [
  ...SHOWN_550,
  { mode: 1, ac_dc: AC, unit: 3, quantity: 'volts_mv_ac' },
  { mode: 2, ac_dc: DC, unit: 6, quantity: 'amps_micro' },
];

/** A meter on power also tells voltage and current. */
const WITH_POWER: readonly Quantity[] = ['power', 'power_factor', 'voltage', 'amps'];

type Reading = Pick<MeterReading, 'mode' | 'ac_dc' | 'unit_base_adjustment' | 'true_value' | 'base_value'> &
  Partial<Pick<MeterReading, 'sub1' | 'sub2'>>;

const quantityOf = (reading: Reading, table: readonly Shown[]): Quantity | undefined =>
  table.find(
    ({ mode, ac_dc = reading.ac_dc, unit }) =>
      mode === reading.mode && ac_dc === reading.ac_dc && unit === reading.unit_base_adjustment,
  )?.quantity;

const finite = (value: number): number | null => (Number.isFinite(value) ? value : null);

/** What two clamp meters measure at the moment. Where both measure the same, that of the iDVM550 counts. */
export class ClampRouting {
  /** Which meters were connected when the page was entered. */
  readonly present: Record<Meter, boolean> = { 510: false, 550: false };
  /** mV for each ampere of a clamp on the iDVM510; none until it is chosen. */
  clampFactor: 1 | 10 | null = null;

  private readonly live: Partial<Record<Quantity, Live>> = {};
  private readonly supplied: Record<Meter, Set<Quantity>> = { 510: new Set(), 550: new Set() };

  supplies(meter: Meter, quantity: Quantity): boolean {
    return this.supplied[meter].has(quantity);
  }

  value(quantity: Quantity): Live {
    return this.live[quantity] ?? null;
  }

  /** A zero on a display is a reading; one that was worked out is none, but for the power. */
  hasValue(quantity: Quantity): boolean {
    const value = this.value(quantity);
    return value !== null && (value !== 0 || quantity === 'power');
  }

  dezoradActive(reading: Reading): void {
    const quantity = quantityOf(reading, SHOWN_510);
    const isTaken = quantity === undefined || this.supplies(550, quantity);
    if (!isTaken) {
      this.live[quantity] = reading.true_value;
      if (quantity === 'volts_mv_ac') this.live.amps = this.clampCurrent(Number(reading.true_value));
    }
    this.unmapEverythingBut(isTaken ? undefined : quantity, 510);
    this.clearEverythingBut();
  }

  dezoradActive550(reading: Reading): void {
    const quantity = reading.mode === POWER ? 'power' : quantityOf(reading, SHOWN_550);
    if (quantity === 'power') this.takePower(reading);
    else if (quantity) this.live[quantity] = reading.true_value;
    this.unmapEverythingBut(quantity, 550);
    for (const taken of this.supplied[550]) this.supplied[510].delete(taken);
    this.clearEverythingBut();
  }

  /** Drops what a meter has supplied, once its link is lost. */
  dezoradInactive(meter: Meter): void {
    this.present[meter] = false;
    this.unmapEverythingBut(undefined, meter);
    this.clearEverythingBut();
  }

  /** Counts from the next reading. */
  mVAsAmps(on: boolean, factor: 1 | 10): void {
    this.clampFactor = on ? factor : null;
  }

  private clampCurrent(millivolts: number): number | null {
    return this.clampFactor && finite(millivolts / this.clampFactor);
  }

  private takePower({ base_value, sub1, sub2 }: Reading): void {
    const [volts, amperes, watts] = [sub1?.value ?? null, sub2?.value ?? null, Number(base_value)];
    const factor = watts / (Number(volts) * Number(amperes));
    Object.assign(this.live, {
      voltage: volts,
      amps: amperes,
      power: finite(Math.abs(watts)),
      power_factor: factor > 0 && factor <= 1 ? factor : null,
    });
  }

  /** A meter measures one quantity at a time, but for the power. */
  private unmapEverythingBut(kept: Quantity | undefined, meter: Meter): void {
    this.supplied[meter] = new Set(kept === 'power' ? WITH_POWER : kept && [kept]);
  }

  /** Drops readings that neither meter supplies any more. */
  private clearEverythingBut(): void {
    for (const quantity of QUANTITIES) {
      const isFromClamp = quantity === 'amps' && this.supplies(510, 'volts_mv_ac');
      if (!isFromClamp && !this.supplies(510, quantity) && !this.supplies(550, quantity)) this.live[quantity] = null;
    }
  }
}
