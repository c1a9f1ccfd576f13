import { BTUH_PER_WATT, getEfficiency } from '../formulas/efficiency';
import type { EngineState } from '../state/engine-state';
import { fromReadings, nonZero, type Amount } from '../formulas/amounts';
import { isHeatPumpHeating } from '../state/mode-and-device';

/** Btu/h per W as the seasonal figure takes it. */
const HSPF_PER_COP = 3.412;

/** 0 where the air leaves the coil as it came. */
const performance = ({ data }: EngineState): Amount =>
  fromReadings(
    [data.capacity_total, nonZero(data.power_total)],
    (capacity, power) => Math.abs(capacity) / (BTUH_PER_WATT * power),
  );

/** Heat moved per power drawn: EER and SEER when cooling, COP and HSPF when heating. */
export function setEfficiency(engine: EngineState): void {
  const { data, targets, mode } = engine;
  if (isHeatPumpHeating(mode)) {
    data.cop = performance(engine);
    data.hspf = fromReadings([data.cop], (cop) => HSPF_PER_COP * cop);
    data.efficiency = undefined;
    return;
  }
  const { efficiency, efficiencySeasonal } = getEfficiency(
    Number(data.capacity_total),
    Number(data.power_total),
    Number(data.capacity_sensible),
    Number(targets.sensible_heat_ratio),
  );
  data.efficiency = efficiency;
  data.efficiency_seasonal = efficiencySeasonal;
  if (mode === 'Refrigeration') data.cop = performance(engine);
  else data.cop = data.hspf = undefined;
}
