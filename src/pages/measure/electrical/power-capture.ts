import { isEntered } from '../../../providers/engine/formulas/presence';
import { fixedDecimals } from '../../../providers/engine/units/number-text';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { DataKey } from '../../../providers/engine/state/keys';
import { takeResult, type LiveState } from '../../../providers/engine/state/live-readings';
import type { MeterReading, SubReading } from '../../../providers/instruments/meters/clamp-meter/meter-reading';
import { powerFactor } from '../../../providers/instruments/meters/clamp-meter/power-readings';

export const POWER_SOURCE = 'iDVM550';
const POWER_MODE = 9;
const NONE = '--';

type Engine = LiveState & Pick<RAVAzedavo, 'electrical_capture_type' | 'electrical_capture_type_ahu'>;
type Reading = Pick<MeterReading, 'mode' | 'true_value' | 'true_units' | 'sub1' | 'sub2'>;

const shown = (sub: SubReading | null, decimals: number): string =>
  typeof sub?.value === 'number' ? fixedDecimals(sub.value, decimals) : NONE;

/** The power that an iDVM550 measures now, until it is kept for one of the two units. */
export class PowerCapture {
  /** Watts; null when there is no reading, undefined until the meter has been heard. */
  power?: number | null;
  voltage?: string | null;
  amperage?: string | null;
  power_factor?: string | null;
  /** The meter stands on another quantity. */
  showRequiredMode = false;
  /** The meter measures power, so that there is nothing to choose. */
  hideCaptureTypes = false;

  constructor(private readonly engine: Engine) {}

  dezoradPower({ mode, true_value, true_units, sub1, sub2 }: Reading): void {
    this.showPowers(mode === POWER_MODE);
    this.showRequiredMode = mode !== POWER_MODE;
    this.hideCaptureTypes = mode === POWER_MODE;
    if (mode !== POWER_MODE) return this.empty();
    const power = Math.abs(Number(true_value));
    this.voltage = shown(sub1, 1);
    this.amperage = shown(sub2, 2);
    if (sub1?.units === 'V' && sub2?.units === 'A')
      this.power_factor = powerFactor(true_units === 'kW' ? power * 1000 : power, this.voltage, this.amperage);
    this.power = power || null;
    this.power_factor ??= null;
  }

  disconnected(): void {
    this.empty();
    this.showRequiredMode = this.hideCaptureTypes = false;
  }

  captureAHUMeasurements(): void {
    this.capture(['power_ahu', 'voltage_l1_ahu', 'amperage_l1_ahu', 'power_factor_ahu']);
    this.engine.data.power_ahu_captured = true;
  }

  captureCondenserMeasurements(): void {
    this.capture(['power_condenser', 'voltage_l1', 'amperage_l1', 'power_factor']);
    this.engine.data.power_condenser_captured = true;
  }

  /** Power, voltage, current and power factor, each under its key. */
  private capture(keys: readonly DataKey[]): void {
    const values = [this.power, this.voltage, this.amperage, this.power_factor];
    keys.forEach((key, place) => takeResult(this.engine, 'cooling', key, POWER_SOURCE, values[place]));
  }

  /** Volts and amperes that have been typed stay in sight until the meter measures power. */
  private showPowers(isPower: boolean): void {
    const { engine } = this;
    const isTyped = (...keys: DataKey[]): boolean => keys.some((key) => isEntered(engine.data[key]));
    if (isPower || !isTyped('voltage_l1', 'voltage_l1_ph_to_gnd', 'amperage_l1', 'amperage_l1_ph_to_gnd'))
      engine.electrical_capture_type = 'Power';
    if (
      isPower ||
      !isTyped('voltage_l1_ahu', 'voltage_l1_ahu_ph_to_gnd', 'amperage_l1_ahu', 'amperage_l1_ahu_ph_to_gnd')
    )
      engine.electrical_capture_type_ahu = 'Power';
  }

  private empty(): void {
    this.power = this.voltage = this.amperage = this.power_factor = null;
  }
}
