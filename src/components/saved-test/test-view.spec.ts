/*
 * Checks the text for a saved test's outdoor temperature by reading the getter of a TestView made
 * without its template. Stored values are in °F: 87.08 becomes (87.08 - 32) × 5 / 9 = 30.6 in °C.
 */
import '@angular/compiler';
import { Injector, runInInjectionContext } from '@angular/core';
import { expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { TestView } from './test-view';

it.each([
  ['C', 87.08000000000001, '30.6'],
  ['F', 87.08000000000001, '87.1'],
  ['F', 0, '0.0'],
  ['F', null, '--'],
  ['F', undefined, ' '],
] as const)('a saved test shows its outdoor air in °%s: %s as "%s"', (temperature, stored, shown) => {
  const { engine, globals } = createEngine();
  globals.units.temperature = temperature;
  const injector = Injector.create({ providers: [{ provide: RAVAzedavo, useValue: engine }] });
  const view = runInInjectionContext(injector, () => new TestView());
  // No parent sets the required input, and reading it unset would throw, so a plain function
  // replaces it.
  Object.assign(view, { test: () => ({ data: { temperature_outdoor_dry_bulb: stored } }) });
  expect(view['outdoorTemperature']).toBe(shown);
});
