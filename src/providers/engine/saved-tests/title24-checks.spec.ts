import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';

it.each(['SCFM', 'm3/h', 'L/s'] as const)('judges the same blower alike in %s', (unit) => {
  const { engine, globals } = createEngine();
  globals.units.airflow_units = unit;
  engine.data.power_fan_draw_ahu = 0.5;
  expect(engine.t24FanWattDrawTest()).toBe('Pass');
  engine.data.power_fan_draw_ahu = 0.6;
  expect(engine.t24FanWattDrawTest()).toBe('Fail');
});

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
  engine.data.pressure_condenser = 330;
  Object.assign(engine.targets, { subcooling: '10.0', subcooling_ideal_low: 3, subcooling_ideal_high: 3 });
  for (const [subcooling, verdict] of [
    [6, 'Pass'],
    [14, 'Pass'],
    [14.1, 'Fail'],
    [undefined, '--'],
  ] as const) {
    engine.data.subcooling = subcooling;
    expect(engine.t24SubcoolTest()).toBe(verdict);
  }
});
