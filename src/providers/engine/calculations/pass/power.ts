import { calculationFanWattDraw } from '../airflow';
import { getElectrical } from '../electrical';
import { isEntered } from '../presence';
import type { EngineState } from '../../state/engine-state';
import { entered, ofEntered } from '../../targets/amounts';
import { workingAirflow } from './air-side';

/** Whole W, or empty. */
const wholeWatts = (power: number | undefined): number | null => {
  const watts = entered(power);
  return watts === undefined ? null : Math.round(watts);
};

function condenserPower({ data, voltage_nominal, phase, system_type }: EngineState): number | undefined {
  const betweenPhases = isEntered(data.voltage_l1) && isEntered(data.amperage_l1);
  const to = betweenPhases ? '' : '_ph_to_gnd';
  return getElectrical(
    voltage_nominal,
    phase,
    system_type,
    data[`voltage_l1${to}`],
    data[`voltage_l2${to}`],
    data[`voltage_l3${to}`],
    data[`amperage_l1${to}`],
    data[`amperage_l2${to}`],
    data[`amperage_l3${to}`],
    data.power_factor,
    betweenPhases ? 'Phase to Phase' : 'Phase to Ground',
  );
}

function airHandlerPower(engine: EngineState): number | undefined {
  const { data, voltage_nominal_ahu, phase_ahu, system_type, electrical_capture_type_ahu } = engine;
  const to = isEntered(data.voltage_l1_ahu) && isEntered(data.amperage_l1_ahu) ? '' : '_ph_to_gnd';
  return getElectrical(
    voltage_nominal_ahu,
    phase_ahu,
    system_type,
    data[`voltage_l1_ahu${to}`],
    data[`voltage_l2_ahu${to}`],
    data[`voltage_l3_ahu${to}`],
    data[`amperage_l1_ahu${to}`],
    data[`amperage_l2_ahu${to}`],
    data[`amperage_l3_ahu${to}`],
    data.power_factor_ahu,
    electrical_capture_type_ahu,
  );
}

/** What the system draws, W. A power that was typed or metered as such stays. */
export function setPower(engine: EngineState): void {
  const { data } = engine;
  if (engine.electrical_capture_type !== 'Power') data.power_condenser = wholeWatts(condenserPower(engine));
  if (engine.electrical_capture_type_ahu !== 'Power') data.power_ahu = wholeWatts(airHandlerPower(engine));

  data.power_total =
    engine.system_type === 'Split'
      ? ofEntered([data.power_condenser, data.power_ahu], (condenser, airHandler) => condenser + airHandler)
      : Number(data.power_condenser);

  const airflowKnown = isEntered(data.airflow) || isEntered(data.airflow_estimated);
  data.power_fan_draw_ahu = airflowKnown
    ? ofEntered([data.power_ahu, workingAirflow(engine)], (power, airflow) =>
        calculationFanWattDraw(power, airflow, engine.globalVars.units.airflow_units),
      )
    : undefined;
}
