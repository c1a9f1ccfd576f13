import { isEntered } from '../../../providers/engine/formulas/presence';
import { findRefrigerant, type RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { saturationPressure, saturationTemperature } from '../../../providers/engine/formulas/saturation';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { SystemTargets } from '../../../providers/global-vars/fields/system-profile';
import type { EquipmentRecord } from '../../../providers/global-vars/records';

export const HEAD_PRESSURE_CONTROLS = ['None', 'Fan Cycling', 'Fan Speed Control', 'Air Dampers', 'Condensor Flooding'];

/** °F at which a new control starts to hold the pressure, and at which it lets go. */
const LOWEST = 90;
const FAN_CYCLING_TOP = 105;
const USUAL_TOP = 100;

/** The condenser's saturation curve of a system's own refrigerant: psig and °F. */
export class CondenserCurve {
  constructor(
    private readonly refrigerant: RefrigerantRecord,
    private readonly atmosphere?: number,
  ) {}

  static of(engine: RAVAzedavo, { refrigerant }: EquipmentRecord): CondenserCurve {
    const record = refrigerant && findRefrigerant(engine.refrigerants, refrigerant.name);
    const { pressure_atmospheric: atmosphere } = engine.data;
    return new CondenserCurve(record ?? engine.refrigerant, isEntered(atmosphere) ? Number(atmosphere) : undefined);
  }

  pressureAt = (temperature: number): number =>
    saturationPressure(this.refrigerant, temperature, 'condenser', this.atmosphere);
  temperatureAt = (pressure: number): number | undefined =>
    saturationTemperature(this.refrigerant, pressure, 'condenser', this.atmosphere);
}

const controls = (targets: SystemTargets): string | undefined =>
  targets.head_pressure_controls === 'None' ? undefined : targets.head_pressure_controls;

/** A newly chosen control starts with usual values. */
export function setHPCDefaults(targets: SystemTargets, curve: CondenserCurve): void {
  const control = controls(targets);
  if (!control) return;
  targets.head_pressure_controls_min_temp = LOWEST;
  const lowest = curve.pressureAt(LOWEST);
  targets.head_pressure_controls_min_pressure = lowest;
  const top = curve.pressureAt(control === 'Fan Cycling' ? FAN_CYCLING_TOP : USUAL_TOP);
  targets.head_pressure_controls_pressure_differential = Math.round((top - lowest) * 10) / 10;
  calcPressureDiff(targets, curve);
}

/** Works out the other values from the lowest temperature, once that has been typed. */
export function calculationPressure(targets: SystemTargets, curve: CondenserCurve): void {
  const { head_pressure_controls_min_temp: temperature } = targets;
  targets.head_pressure_controls_min_pressure = curve.pressureAt(Number(temperature));
  calcPressureDiff(targets, curve);
}

/**
 * Works out the other values from the lowest pressure, once that has been typed; a half-typed one may have no
 * temperature.
 */
export function calculationSaturationTemperature(targets: SystemTargets, curve: CondenserCurve): void {
  const { head_pressure_controls_min_pressure: pressure } = targets;
  targets.head_pressure_controls_min_temp = curve.temperatureAt(Number(pressure)) ?? null;
  calcPressureDiff(targets, curve);
}

/** Where the fan stops and starts. */
export function calcPressureDiff(targets: SystemTargets, curve: CondenserCurve): void {
  if (!controls(targets)) return;
  const cutOut = Number(targets.head_pressure_controls_min_pressure ?? 0);
  const cutIn = Number(targets.head_pressure_controls_pressure_differential ?? 0) + cutOut;
  const [top, lowest] = [curve.temperatureAt(cutIn), targets.head_pressure_controls_min_temp];
  targets.head_pressure_controls_pressure_cutoff = cutOut;
  targets.head_pressure_controls_pressure_cutin = cutIn;
  targets.head_pressure_controls_temperature_differential =
    top === undefined || lowest === null || lowest === undefined ? null : top - Number(lowest);
}

/** Another refrigerant has other pressures at the temperatures that the controls hold. */
export function changeControlledRefrigerant(engine: RAVAzedavo, equipment: EquipmentRecord): void {
  const { targets } = equipment;
  if (!targets || !controls(targets) || !isEntered(targets.head_pressure_controls_min_temp)) return;
  const curve = CondenserCurve.of(engine, equipment);
  const lowest = Number(targets.head_pressure_controls_min_temp);
  const range = targets.head_pressure_controls_temperature_differential;
  if (isEntered(range))
    targets.head_pressure_controls_pressure_differential =
      Math.round((curve.pressureAt(lowest + Number(range)) - curve.pressureAt(lowest)) * 10) / 10;
  calculationPressure(targets, curve);
}
