/*
 * Runs the benchmark functions on an engine with an active project, and checks the targets, the
 * rated airflow and the stored history. Targets are checked before the timers run, because they
 * are set at once, whereas airflow, record and history follow in timeouts.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { engineInProject } from '../fixtures/records.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('makes the readings the targets of the system and notes how it was before', () => {
  const { engine, unit, globals } = engineInProject();
  // The values are chosen to show the rounding: 105.04 − 85 gives '20.0', 0.4567 gives '0.457',
  // and the superheat typed as text, '11.26', becomes the number 11.3.
  Object.assign(engine.data, {
    pressure_evaporator: 118,
    pressure_condenser: 330,
    temperature_saturation_condenser: 105.04,
    temperature_outdoor_dry_bulb: 85,
    temperature_entering_dry_bulb: 75,
    temperature_saturation_evaporator: 40,
    temperature_liquid_line: 95.2,
    pressure_static_total_external: 0.4567,
    efficiency_seasonal: 14.2,
    superheat: '11.26',
    subcooling: 9.04,
    airflow: 1199.6,
  });
  engine.benchmarkData();
  expect(engine.targets).toMatchObject({
    temperature_difference_condenser: '20.0',
    temperature_difference_evaporator: '35.0',
    approach: '10.2',
    pressure_static_total_external: '0.457',
    efficiency_seasonal: 14.2,
    superheat: 11.3,
    superheat_non_fixed: 11.3,
    subcooling: 9,
    subcooling_non_fixed: 9,
  });
  expect(engine).toMatchObject({ efficiency_seasonal: '20.0', efficiency_seasonal_ctoa: '20.0' });
  vi.runAllTimers();
  expect(unit).toMatchObject({ seerType: 'Benchmark', airflow_rated: '1200' });
  expect(globals.isBenchmarked()).toBe(true);
  engine.saveBenchmarkHistory();
  // One entry comes from the timers of benchmarkData, the second from the direct call above.
  expect(unit.benchmarks).toHaveLength(2);
  expect(unit.benchmarks?.[1]).toMatchObject({ mode: 'efficiency', benchmark: { airflow_rated: '1200' } });
  expect(unit.benchmarks?.[1]['benchmark']).not.toHaveProperty('benchmarks');
});

it('takes no superheat target from a fixed metering device, and estimates a missing airflow', () => {
  const { engine } = engineInProject();
  Object.assign(engine, { metering_device: 'Piston', tonnage_nominal: '2' });
  Object.assign(engine.data, { pressure_evaporator: 118, pressure_condenser: 330, superheat: 11.26, subcooling: 9.04 });
  engine.benchmarkData();
  // The superheat target is 12 and not the rounded reading 11.3, while the subcooling of 9.04 is
  // taken as 9.
  expect(engine.targets).toMatchObject({ superheat: 12, subcooling: 9, subcooling_fixed: 9 });
  vi.runAllTimers();
  expect(engine.airflow_rated).toBe('800');
});
