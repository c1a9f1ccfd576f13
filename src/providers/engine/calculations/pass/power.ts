import { calculationFanWattDraw } from '../airflow';
import { getElectrical } from '../electrical';
import { isEntered } from '../presence';
import type { EngineState } from '../../state/engine-state';
import { fromNonZero, nonZero } from '../../targets/amounts';
import { workingAirflow } from './air-side';

/** Whole W, or empty. */
const wholeWatts = (power: number | undefined): number | null => {
  const watts = nonZero(power);
  return watts === undefined ? null : Math.round(watts);
};

/** The power of one side, W: from what was measured between the phases where that is there, else against ground. */
function measuredPower(engine: EngineState, side: '' | '_ahu'): number | undefined {
  const { data } = engine;
  const isBetweenPhases = isEntered(data[`voltage_l1${side}`]) && isEntered(data[`amperage_l1${side}`]);
  const readings = `${side}${isBetweenPhases ? '' : '_ph_to_gnd'}` as const;
  const captureType = isBetweenPhases ? 'Phase to Phase' : 'Phase to Ground';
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
    data[`power_factor${side}`],
    // How the air handler was measured stands in its form.
    side === '_ahu' ? engine.electrical_capture_type_ahu : captureType,
  );
}

/** What the system draws, W. A power that was typed or metered as such stays. */
export function setPower(engine: EngineState): void {
  const { data } = engine;
  if (engine.electrical_capture_type !== 'Power') data.power_condenser = wholeWatts(measuredPower(engine, ''));
  if (engine.electrical_capture_type_ahu !== 'Power') data.power_ahu = wholeWatts(measuredPower(engine, '_ahu'));

  data.power_total =
    engine.system_type === 'Split'
      ? fromNonZero([data.power_condenser, data.power_ahu], (condenser, airHandler) => condenser + airHandler)
      : Number(data.power_condenser);

  const airflowKnown = isEntered(data.airflow) || isEntered(data.airflow_estimated);
  data.power_fan_draw_ahu = airflowKnown
    ? fromNonZero([data.power_ahu, workingAirflow(engine)], (power, airflow) => calculationFanWattDraw(power, airflow))
    : undefined;
}
