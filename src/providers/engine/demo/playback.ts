import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import type { EngineState } from '../state/engine-state';
import { isQuickTest } from '../equipment/resets';
import { recalculate } from '../pass/recalculate';
import { beginDemo, markDemo, stopDemo } from '../equipment/running-demo';
import { recordedSample, SAMPLES } from './recorded-start';

/** The system that the start was recorded on. It never takes the place of a customer's, which would be stored so. */
const RECORDED_SYSTEM = {
  efficiency_seasonal: '10-12',
  efficiency_seasonal_benchmark: null,
  efficiency_seasonal_ctoa: null,
  metering_device: 'Cap. Tube',
  line_set_length: 0,
  airflow_nominal: 400,
  blower_motor_type: 'PSC',
};

/** Plays the recorded start of a system as if its probes were connected. */
export function kickOffDemo(engine: EngineState): void {
  beginDemo(engine);
  if (isQuickTest(engine)) Object.assign(engine, RECORDED_SYSTEM);
  markDemo(engine, {});
  engine.timestampStart = engine.collaborators.clock.now();
  engine.demoRunning = engine.recording = true;
  engine.demoReadings.add(engine.data);
  let second = 0;
  engine.interval = setInterval(() => {
    const data = { ...recordedSample(second), temperature_outdoor_dry_bulb: 72 };
    Object.assign(engine.data, data);
    if (engine.demo) engine.demo.data = { ...engine.demo.data, ...data };
    engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
    second++;
    if (second === SAMPLES) stopDemo(engine);
    recalculate(engine);
  }, 1000);
}
