/*
 * Checks the texts offered by the airflow and application pickers in several units, and what a
 * chosen application leaves in the targets. The engine is a real one from createEngine, so its
 * number formatting is tested along with the rows.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { airflowRows, rowOf } from './airflow-rows';
import { applicationRow, APPLICATIONS, applicationTargets } from './applications';

// Without a rated airflow there are three rows; with one and a size, a single row, as in 1000 / 3
// = 333. With a rated airflow but no size the list is empty.
it.each([
  ['SCFM', {}, ['350 SCFM', '400 SCFM', '450 SCFM']],
  ['m3/h', {}, ['595 m³/h (S)', '680 m³/h (S)', '765 m³/h (S)']],
  ['L/s', { airflow_rated: 1200, tonnage_nominal: '3' }, ['188 L/s (S)']],
  ['SCFM', { airflow_rated: '1000', tonnage_nominal: 3 }, ['333 SCFM']],
  ['SCFM', { airflow_rated: 1000 }, []],
] as const)('offers airflows per ton in %s for %o', (unit, system, amounts) => {
  const { engine, globals } = createEngine();
  globals.units.airflow_units = unit;
  const rows = airflowRows(engine, globals.units, system).map(({ text }) => text.split('/Ton')[0].trim());
  expect(rows).toEqual(amounts);
});

it('marks the chosen airflow, and none for a number', () => {
  expect([rowOf('400'), rowOf(400), rowOf(undefined)]).toEqual(['400', '', '']);
});

// A case temperature and a difference convert differently: 36.5°F becomes (36.5 - 32) × 5/9 =
// 2.5°C, but a DTD of 15°F becomes 15 × 5/9 = 8.3 K, without the offset.
it.each([
  ['F', 'Beverage Cooler', 'Beverage Cooler (60%-75% RH)', 'Case Temp: 36.5°F - DTD: 15.0°F'],
  ['C', 'Beverage Cooler', 'Beverage Cooler (60%-75% RH)', 'Case Temp: 2.5°C - DTD: 8.3 K'],
  ['F', 'Walk-in Freezer', 'Walk-in Freezer', 'Case Temp: -5.0°F - DTD: 10.0°F'],
  ['F', 'Refrigeration Class 4', 'Refrigeration Class 4', 'Case Temp: Custom - DTD: 19.5°F'],
] as const)('in °%s, shows %s', (temperature, name, text, line) => {
  const { engine, globals } = createEngine();
  globals.units.temperature = temperature;
  const application = APPLICATIONS.find((entry) => entry.name === name)!;
  const units = { temperature, prettifyData: engine.prettifyData.bind(engine) };
  expect(applicationRow(application, units)).toMatchObject({ value: name, text, line });
});

it('replaces the targets of the application before', () => {
  const { engine, globals } = createEngine();
  engine.mode = 'Refrigeration';
  // Object.assign overwrites only the keys it is given. The second application must therefore
  // bring an explicit null for box_temperature, or a value from the first would remain.
  for (const name of ['Stout', 'Refrigeration Class 2']) Object.assign(engine.targets, applicationTargets(name));
  engine.setProjectFromActive();
  expect(globals.equipmentOf()!.targets).toMatchObject({
    application: 'Refrigeration Class 2',
    temperature_difference_evaporator: 12.5,
    box_temperature: null,
  });
});
