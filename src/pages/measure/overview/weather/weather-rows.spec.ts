/*
 * Checks the label and the figure of the first weather row, the atmospheric pressure, under three
 * pressure settings.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import { weatherRows } from './weather-rows';

it.each([
  ['PSIG', 'PSIA', '12.228'],
  ['PSIA', 'PSIA (A)', '12.228'],
  ['kPa', 'kPa (A)', '84.309'],
] as const)('shows the absolute pressure of the air under %s', (setting, unit, value) => {
  const { engine, globals } = createEngine();
  globals.units.pressurece_units = setting;
  // In the kPa case the same 12.228 psi must come out converted, as 84.309.
  engine.data.pressure_atmospheric = engine.data.pressure_atmospheric_actual = 12.228;
  expect(weatherRows(engine, globals.units)[0]).toMatchObject({ unit, value });
});
