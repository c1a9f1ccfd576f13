/*
 * Checks that one `recalculate` after an entry leaves results that agree with each other, although
 * parts of a pass start from what the previous one left. Each test fills a new engine,
 * recalculates, and looks at the data, the diagnostics or the stability log.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { jsonCopy } from '../../global-vars/copies';
import { THERMOSTAT } from '../state/probe-sources';
import { recalculate } from './recalculate';

it.each([
  ['much cooler', { temperature_leaving_dry_bulb: 50, relative_humidity_leaving: 95 }],
  // The split can't tell the airflow, so the design airflow takes its place.
  [
    'hardly cooler, with a warm coil',
    { temperature_leaving_dry_bulb: 64, pressure_evaporator: 160, pressure_condenser: 380 },
  ],
])('after an entry all results are those of the same readings: supply air that is %s', (_, entered) => {
  const { engine } = createEngine();
  engine.tonnage_nominal = 3;
  const returnAir = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50, pressure_atmospheric: 14.7 };
  Object.assign(engine.data, returnAir, { temperature_leaving_dry_bulb: 60, relative_humidity_leaving: 80 });
  // Leaves the results of supply air at 60 °F behind, which must not show in those of the next
  // entry.
  recalculate(engine);
  Object.assign(engine.data, entered);
  recalculate(engine);
  // A pass writes into `engine.data` itself, so without a copy the comparison would be of the
  // object with itself.
  const shown = jsonCopy(engine.data);
  engine.runCalculations();
  expect(jsonCopy(engine.data)).toEqual(shown);
});

it('a heat pump without gauges is judged at 0 °F outdoors as on any other day', () => {
  const { engine, globals } = createEngine();
  engine.mode = globals.mode = 'nist-efficiency-hp';
  const lines = { temperature_suction_line_condenser: 5, temperature_liquid_line: 70 };
  // 0 °F is a reading here; a check for truthiness would take it for a missing one.
  const air = { temperature_entering_dry_bulb: 70, temperature_leaving_dry_bulb: 82, temperature_outdoor_dry_bulb: 0 };
  Object.assign(engine.data, lines, air);
  recalculate(engine);
  expect(engine.data.temperature_saturation_condenser).toBeCloseTo(75.5, 0);
  expect(engine.diagnostics.system_wide.key_factors).toBe(0);
});

it('an entry gives one sample of the stability test, not two', () => {
  const { engine } = createEngine();
  for (const key of [
    'temperature_entering_dry_bulb',
    'temperature_leaving_dry_bulb',
    'temperature_liquid_line',
  ] as const)
    engine.source[key] = THERMOSTAT;
  // Taken before the call, so the sample has to be added to this same array.
  const { temperature_split: samples } = engine.datalog_stability;
  recalculate(engine);
  expect(samples).toHaveLength(1);
});
