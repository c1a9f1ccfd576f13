import { fixedDecimals } from '../../../engine/units/number-text';
import type { RAVAzedavo } from '../../../engine/ravazedavo';
import { recalculate } from '../../../engine/pass/recalculate';
import { noteSender, stopSlot } from '../../../engine/state/live-readings';
import { isTakenOff } from '../../../engine/state/taken-off';
import type { MeterReading, SubReading } from './meter-reading';

const POWER_SOURCE = 'iDVM550';
const NONE = '--';

export interface ShownSubReading {
  value: string;
  mode: SubReading['mode'];
  units: 'Volts' | 'Amps' | '';
}

const isOverloaded = (sub: SubReading | null): boolean => typeof sub?.value === 'string';

const shown = (
  sub: SubReading | null,
  decimals: number,
  [unit, name]: ['V', 'Volts'] | ['A', 'Amps'],
): ShownSubReading => ({
  value: typeof sub?.value === 'number' ? fixedDecimals(sub.value, decimals) : NONE,
  mode: sub?.mode ?? null,
  units: sub?.units === unit ? name : '',
});

/** From watts and what is shown of voltage and current: two decimals, at most "1.00", or "--". */
export function powerFactor(power: number, volts: string, amperes: string): string {
  const factor = power / (Number(volts) * Number(amperes));
  if (factor > 1) return '1.00';
  return factor >= 0 ? fixedDecimals(factor, 2) : NONE;
}

/** The power in watts with its voltage and current; both meters share what they show of it. */
export class PowerReadings {
  sub1?: ShownSubReading;
  sub2?: ShownSubReading;
  power_factor?: string;

  constructor(private readonly engine: RAVAzedavo) {}

  /** Gives false when voltage or current is beyond the range. */
  take({ base_value, sub1, sub2 }: MeterReading): boolean {
    if (isOverloaded(sub1) || isOverloaded(sub2)) return false;
    const volts = (this.sub1 = shown(sub1, 1, ['V', 'Volts']));
    const amperes = (this.sub2 = shown(sub2, 2, ['A', 'Amps']));
    const power = typeof base_value === 'number' ? Math.abs(base_value) : null;
    if (volts.units && amperes.units)
      this.power_factor = power === null ? NONE : powerFactor(power, volts.value, amperes.value);
    if (power !== null) this.feedCondensingUnit(power, volts.value, amperes.value);
    return true;
  }

  /** Once the fan's power is captured, the meter hangs on the condensing unit, until that is captured as well. */
  private feedCondensingUnit(power: number, volts: string, amperes: string): void {
    const { engine } = this;
    if (isTakenOff(engine, 'cooling', 'power_condenser', power)) return;
    if (!engine.data.power_ahu_captured || engine.data.power_condenser_captured) return;
    Object.assign(engine.data, {
      power_condenser: power,
      voltage_l1: volts,
      amperage_l1: amperes,
      power_factor: this.power_factor,
    });
    for (const key of ['power_condenser', 'voltage_l1', 'amperage_l1', 'power_factor'] as const) {
      engine.source[key] = POWER_SOURCE;
      noteSender(engine, 'cooling', key, { label: POWER_SOURCE, slot: null });
    }
    this.recalculate();
  }

  /**
   * Ends the readings, since the meter measures something else or is gone. If it was still measuring the fan, it has
   * fed nothing.
   */
  stop(): void {
    if (this.engine.senders.cooling.get('power_condenser')?.label !== POWER_SOURCE) return;
    stopSlot(this.engine, POWER_SOURCE);
    this.recalculate();
  }

  private recalculate(): void {
    if (this.engine.mode !== 'Gas Furnace') recalculate(this.engine);
  }
}
