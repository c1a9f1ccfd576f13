/*
 * Checks that clearing a benchmark resets the engine and the record together. The tests put
 * measured values into both, clear the benchmark, and then look at what a further copy or a new
 * band does to the targets.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { clearBenchmark } from './clear-benchmark';

it('does not let the next copy of the engine bring a cleared benchmark back', () => {
  const { engine, globals } = createEngine();
  const record = globals.equipmentOf()!;
  record.benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
  Object.assign(engine, { airflow_rated: '912', efficiency_seasonal: '14.2', efficiency_seasonal_ctoa: '14.2' });
  engine.targets.superheat_non_fixed = 17.3;
  // This first copy brings the measured values into the record, so that there is something to
  // clear on both sides.
  engine.setProjectFromActive();
  expect(record.airflow_rated).toBe('912');

  clearBenchmark(engine, globals, 'Standard');
  // The second copy is the point of the test: a measured value left in the engine would return to
  // the record here.
  engine.setProjectFromActive();
  expect(record).toMatchObject({
    airflow_rated: null,
    airflow_nominal: '400',
    efficiency_seasonal: '13-16',
    efficiency_seasonal_ctoa: null,
    targets: { superheat_non_fixed: 10, pressure_static_total_external: 0.5 },
  });
});

it('ends a benchmark for good, with its coil targets', async () => {
  const { engine, globals } = createEngine();
  const record = globals.equipmentOf()!;
  record.benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
  const measured = { temperature_difference_condenser: '17.6', temperature_difference_evaporator: '34.4' };
  record.targets = { ...record.targets, ...measured };
  Object.assign(engine.targets, measured);
  Object.assign(engine, { seerType: 'Benchmark', efficiency_seasonal: '17.6' });
  engine.setProjectFromActive();
  clearBenchmark(engine, globals, 'Standard');

  const usual = { temperature_difference_condenser: 20, temperature_difference_evaporator: 35 };
  expect(engine.targets).toMatchObject(usual);
  expect(record).toMatchObject({ seerType: 'Standard', targets: usual, benchmarks: [{ timestamp: 0 }] });
  expect(globals.isBenchmarked()).toBe(false);
  // The condenser target must follow the bands again: "10-12" moves it from the usual 20 to 25.
  engine.makeSEERActive('10-12', false);
  expect(engine.targets.temperature_difference_condenser).toBe(25);
  engine.saveBenchmarkHistory();
  expect(globals.isBenchmarked()).toBe(true);
});
