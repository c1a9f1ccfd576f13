/*
 * Checks on both the cooling and the heating side that writing and clearing follow the source and
 * the user's capture.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../engine/create-engine';
import { SourceClaims } from './source-claims';

// The expected values are the reading after writing, then the reading and the source after
// clearing. A capture does not stop setValue, so 7 is written, but it does stop the clearing.
it.each([
  ['its own reading', 'Own', false, [7, null, null]],
  ['its own, which the user has captured', 'Own', true, [7, 7, 'Own']],
  ["another maker's", 'Other', false, [5, 5, 'Other']],
])('an instrument writes and clears %s', (_, source, captured, expected) => {
  const { engine } = createEngine();
  const claims = new SourceClaims(engine, 'Own');
  Object.assign(engine.data, { power_ahu: 5, power_ahu_captured: captured });
  Object.assign(engine.data_heating, { pressure_fuel: 5, pressure_fuel_captured: captured });
  engine.source.power_ahu = engine.source_heating.pressure_fuel = source;

  claims.setValue('power_ahu', 7);
  claims.setValueHeat('pressure_fuel', 7);
  const written = [engine.data.power_ahu, engine.data_heating.pressure_fuel];
  // Values are cleared before sources, because clearing a value needs the source to be still its
  // own.
  claims.unsetValue('power_ahu');
  claims.unsetValueHeat('pressure_fuel');
  claims.unsetSource('power_ahu');
  claims.unsetSourceHeat('pressure_fuel');
  expect([written[0], engine.data.power_ahu, engine.source.power_ahu]).toEqual(expected);
  expect([written[1], engine.data_heating.pressure_fuel, engine.source_heating.pressure_fuel]).toEqual(expected);
});
