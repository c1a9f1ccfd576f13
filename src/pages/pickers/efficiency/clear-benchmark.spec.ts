import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { clearBenchmark, returnToStandard } from './clear-benchmark';
import { replaceBenchmarkDifference } from './condenser-target';

it('does not let the next copy of the engine bring a cleared benchmark back', () => {
  const { engine, globals } = createEngine();
  const record = globals.equipmentOf()!;
  record.benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
  Object.assign(engine, { airflow_rated: '912', efficiency_seasonal: '14.2', efficiency_seasonal_ctoa: '14.2' });
  engine.targets.superheat_non_fixed = 17.3;
  engine.setProjectFromActive();
  expect(record.airflow_rated).toBe('912');

  clearBenchmark(engine, globals);
  engine.setProjectFromActive();
  expect(record).toMatchObject({
    airflow_rated: null,
    airflow_nominal: '400',
    efficiency_seasonal: '13-16',
    efficiency_seasonal_ctoa: null,
    targets: { superheat_non_fixed: 10, pressure_static_total_external: 0.5 },
  });
});

it('measures by the band that is chosen after a benchmark has been cleared', () => {
  const { engine, globals } = createEngine();
  globals.equipmentOf()!.benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
  engine.targets.temperature_difference_condenser = '14.2';
  engine.setProjectFromActive();
  returnToStandard(engine, globals);

  replaceBenchmarkDifference(engine, globals, 25);
  engine.setProjectFromActive();
  engine.makeSEERActive('10-12', false);
  expect(engine.targets.temperature_difference_condenser).toBe(25);
});
