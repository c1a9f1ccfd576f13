/*
 * Sets readings on a fresh engine and checks the Title 24 verdict that comes back. Fan draw and
 * temperature split go through runCalculations first; airflow and subcooling are judged straight
 * from the fields as set.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';

it.each(['SCFM', 'm3/h', 'L/s'] as const)('judges the same blower alike in %s', (unit) => {
  const { engine, globals } = createEngine();
  globals.units.airflow_units = unit;
  engine.electrical_capture_type_ahu = 'Power';
  for (const [power_ahu, airflow, verdict] of [
    [580, 1000, 'Pass'],
    [590, 1000, 'Fail'],
    [590, undefined, '--'],
  ] as const) {
    // 580 W at 1000 CFM is 0.58 W per CFM and still passes; 590 W is 0.59. Over the estimated 1200
    // CFM it would be 0.49, but an estimate earns no verdict.
    Object.assign(engine.data, { power_ahu, airflow, airflow_estimated: 1200 });
    engine.runCalculations();
    expect(engine.t24FanWattDrawTest()).toBe(verdict);
  }
});

// Three tons need 3 × 350 = 1050 CFM, or 3 × 300 = 900 with a supplied target; the limit itself
// passes.
it.each([
  [{}, 1040, 'Fail'],
  [{}, 1050, 'Pass'],
  [{ airflow: 300 }, 900, 'Pass'],
  [{ airflow: 300 }, 890, 'Fail'],
])('with %j, judges %i CFM of a 3 ton system as %s', (supplied, airflow, verdict) => {
  const { engine } = createEngine();
  Object.assign(engine, { tonnage_nominal: '3', user_supplied_targets: supplied });
  engine.data.airflow = airflow;
  expect(engine.t24AirflowTest()).toBe(verdict);
});

it('allows 4 °F between a reading and its target, also a benchmarked one', () => {
  const { engine } = createEngine();
  engine.metering_device = 'TXV';
  Object.assign(engine.targets, { subcooling: '10.0', subcooling_ideal_low: 3, subcooling_ideal_high: 3 });
  // Readings of 6 and 14 lie exactly 4 from the target of 10. A subcooling of 0 is a real reading,
  // and fails, unless the condenser gauge reads 0 too.
  for (const [subcooling, pressure_condenser, verdict] of [
    [6, 330, 'Pass'],
    [14, 330, 'Pass'],
    [14.1, 330, 'Fail'],
    [0, 330, 'Fail'],
    [0, 0, '--'],
    [undefined, 330, '--'],
  ] as const) {
    Object.assign(engine.data, { subcooling, pressure_condenser });
    expect(engine.t24SubcoolTest()).toBe(verdict);
  }
});

it('fails a system whose supply air is as warm as the return air', () => {
  const { engine } = createEngine();
  const air = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50 };
  Object.assign(engine.data, air, { temperature_outdoor_dry_bulb: 90 });
  engine.runCalculations();
  expect(engine.t24SplitTest()).toBe('--');
  engine.data.temperature_leaving_dry_bulb = 75;
  engine.runCalculations();
  expect(engine.t24SplitTest()).toBe('Fail');
});
