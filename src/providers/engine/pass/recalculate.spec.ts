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
  recalculate(engine);
  Object.assign(engine.data, entered);
  recalculate(engine);
  const shown = jsonCopy(engine.data);
  engine.runCalculations();
  expect(jsonCopy(engine.data)).toEqual(shown);
});

it('an entry gives one sample of the stability test, not two', () => {
  const { engine } = createEngine();
  for (const key of [
    'temperature_entering_dry_bulb',
    'temperature_leaving_dry_bulb',
    'temperature_liquid_line',
  ] as const)
    engine.source[key] = THERMOSTAT;
  const { temperature_split: samples } = engine.datalog_stability;
  recalculate(engine);
  expect(samples).toHaveLength(1);
});
