// The app's own engine, with the readings of a simulated system.
import { bundled } from '../bundled.mjs';
import { USUAL_AIRFLOWS } from './cases.mjs';
import { HeatPump } from './heat-pump.mjs';

const { createEngine, evaluate, saturationForSHSC } = await bundled(`
export { createEngine } from './src/providers/engine/create-engine';
export { evaluate } from './src/providers/engine/formulas/polynomial';
export { saturationForSHSC } from './src/providers/engine/formulas/saturation';
`);

export const TONS = 3;

/** The boiling refrigerant, from the app's table: pressures in psia, and the width of its glide, °F. */
function fluidOf(refrigerant) {
  const { t_to_p, t_to_p_dew = t_to_p, t_to_p_bubble = t_to_p } = refrigerant;
  const dewPressure = (temperature) => evaluate(t_to_p_dew, temperature);
  const ends = ['evaporator', 'condenser'].map((side) => saturationForSHSC(refrigerant, dewPressure(60), side, 0));
  return { dewPressure, bubblePressure: (t) => evaluate(t_to_p_bubble, t), glide: ends[0] - ends[1] };
}

/** The system of a case, and an engine that knows what a technician would enter of it. */
export function start(house) {
  const { engine, globals } = createEngine();
  const [cooling, heating] =
    house.hasGauges === false ? ['nist-efficiency', 'nist-efficiency-hp'] : ['efficiency', 'Heat Pump'];
  engine.mode = globals.mode = house.heats ? heating : cooling;
  const unit = globals.equipmentOf();
  if (house.hasSize !== false) unit.tonnage_nominal = engine.tonnage_nominal = TONS;
  if (house.systemType) engine.system_type = unit.system_type = house.systemType;
  engine.metering_device = unit.metering_device = house.device;
  engine.makeRefrigerantActive(house.refrigerant);
  // Other airflows than these three have been designed.
  if (!USUAL_AIRFLOWS.includes(house.perTon)) engine.airflow_rated = unit.airflow_rated = house.perTon * TONS;
  engine.makeAirflowActive(String(between(house.perTon, 350, 450)));
  if (house.efficiency) engine.makeSEERActive(house.efficiency);
  engine.data.pressure_atmospheric = house.weather.atmosphere;
  if (house.fanEfficacy) engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Power';
  return { engine, system: new HeatPump(house, fluidOf(engine.refrigerant), house.change) };
}

/** Btu/h in a W, with what the motor loses. */
const HEAT_OF_POWER = 3.412 * 0.9;

/** What power meters show, W, and an airflow hood, CFM. */
export function metered({ fanEfficacy, measuresAir, perTon }, { state, airflow }) {
  const air = TONS * perTon * airflow;
  const power = fanEfficacy && {
    power_condenser: (TONS * (state.sheds - state.capacity)) / HEAT_OF_POWER,
    power_ahu: fanEfficacy * air,
  };
  return { ...power, ...(measuresAir && { airflow: air }) };
}

const between = (value, least, most) => Math.min(Math.max(value, least), most);
