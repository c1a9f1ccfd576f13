/*
 * Checks that dial texts are worked out when called, so that bounds and readings changed after the
 * options were built still show.
 */
import { expect, it } from 'vitest';
import { displayEngine } from '../fixtures/display-engine.fixture';

it('dials write what the engine knows when they are drawn', () => {
  const engine = displayEngine();
  engine.chartOptions();
  // Tick 70 is the end of the scale, so its label equals the upper pressure bound: 70 * 240 / 70 =
  // 240.
  const end = () => engine.optionsTopLeft?.scales[0].labels?.text(70);
  const before = end();
  engine.refrigerant.evaporator_upper_bounds = 100;
  expect([before, end()]).toEqual(['240', '100']);

  engine.refrigerant.condenser_saturation_lower_bounds = -40;
  const temperature = engine.optionsTopRight?.scales[2].labels?.text;
  expect([temperature?.(0), temperature?.(100)]).toEqual(['-40', '140']);

  engine.getActiveDisplayFactors('outdoor');
  engine.data.superheat = 12.34;
  expect(engine.optionsBottom2?.valueLabel()).toContain('<div>12.3</div>');
  expect(engine.optionsBottom3?.valueLabel()).toContain('<div>--</div>');
});
