import { calculationFanWattDraw } from '../formulas/airflow';
import { getElectrical } from '../formulas/electrical';
import { blowerPowerFactor } from '../formulas/electrical-rules';
import { isEntered, isSet } from '../formulas/presence';
import { USUAL_POWER_FACTOR } from '../state/cooling-defaults';
import type { EngineState } from '../state/engine-state';
import { isSplit } from '../state/system-type';
import { fromNonZero, nonZero } from '../formulas/amounts';
import { workingAirflow } from './air-side';

/** Whole W, or empty. */
const wholeWatts = (power: number | undefined): number | null => {
  const watts = nonZero(power);
  return watts === undefined ? null : Math.round(watts);
};

/** The power factor where nobody has measured it: a fan's goes by its motor. */
export const usualPowerFactor = (
  { blower_motor_type }: Pick<EngineState, 'blower_motor_type'>,
  side: '' | '_ahu',
): number => (side && blowerPowerFactor(blower_motor_type)) || USUAL_POWER_FACTOR;

/**
 * The power of one side, W, from the readings that its form shows. Readings between the phases count in any case if an
 * instrument has supplied them, or if there are no others.
 */
function measuredPower(engine: EngineState, side: '' | '_ahu'): number | undefined {
  const { data, source } = engine;
  const chosen = engine[`electrical_capture_type${side}`];
  const between = [`voltage_l1${side}`, `amperage_l1${side}`] as const;
  const toGround = [`voltage_l1${side}_ph_to_gnd`, `amperage_l1${side}_ph_to_gnd`] as const;
  const isBetweenPhases =
    chosen === 'Phase to Phase' ||
    between.every((key) => isSet(source[key])) ||
    (between.every((key) => isEntered(data[key])) && !toGround.some((key) => isEntered(data[key])));
  const readings = `${side}${isBetweenPhases ? '' : '_ph_to_gnd'}` as const;
  return getElectrical(
    engine[`voltage_nominal${side}`],
    engine[`phase${side}`],
    engine.system_type,
    data[`voltage_l1${readings}`],
    data[`voltage_l2${readings}`],
    data[`voltage_l3${readings}`],
    data[`amperage_l1${readings}`],
    data[`amperage_l2${readings}`],
    data[`amperage_l3${readings}`],
    // Hardly anybody measures the power factor beside volts and amperes.
    data[`power_factor${side}`] ?? usualPowerFactor(engine, side),
    isBetweenPhases ? 'Phase to Phase' : 'Phase to Ground',
  );
}

/** Whether each pass works this power out from volts and amperes: not if it was measured as such. */
export const followsFromLegs = (engine: EngineState, key: string): boolean =>
  (key === 'power_condenser' && engine.electrical_capture_type !== 'Power') ||
  (key === 'power_ahu' && engine.electrical_capture_type_ahu !== 'Power');

/** What the system draws, W. A power that was typed or metered as such stays. */
export function setPower(engine: EngineState): void {
  const { data, source } = engine;
  const workOut = (key: 'power_condenser' | 'power_ahu', power: number | undefined): void => {
    data[key] = wholeWatts(power);
    // The power is no longer the one of the clamp meter's document.
    if (source[key] === 'Testo') source[key] = null;
  };
  if (engine.electrical_capture_type !== 'Power') workOut('power_condenser', measuredPower(engine, ''));
  if (engine.electrical_capture_type_ahu !== 'Power') workOut('power_ahu', measuredPower(engine, '_ahu'));

  data.power_total = isSplit(engine.system_type)
    ? fromNonZero([data.power_condenser, data.power_ahu], (condenser, airHandler) => condenser + airHandler)
    : Number(data.power_condenser);

  const airflowKnown = isEntered(data.airflow) || isEntered(data.airflow_estimated);
  data.power_fan_draw_ahu = airflowKnown
    ? fromNonZero([data.power_ahu, workingAirflow(engine)], (power, airflow) => calculationFanWattDraw(power, airflow))
    : undefined;
}
