/*
 * Checks that a custom condenser difference is converted, kept in the record through the closing
 * of the page, and usable as the target afterwards.
 */
import { expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { FinishChoice } from '../shared/finish-choice';
import { keepCustomDifference } from './condenser-target';

// A difference converts by the factor alone, without the offset of 32: 10 in °C is 10 × 1.8 = 18
// °F.
it.each([
  ['F', '12.5', 12.5],
  ['C', '10', 18],
  ['F', '--', undefined],
  ['F', '', undefined],
] as const)('in °%s, a custom difference of "%s" reaches the target of the condenser', async (unit, entry, ctoa) => {
  const { engine, globals } = createEngine();
  globals.units.temperature = unit;
  const before = globals.equipmentOf()!['efficiency_seasonal_custom'];
  expect(keepCustomDifference(engine, globals, entry)).toBe(ctoa);

  const navigation = { leave: vi.fn() };
  const ending = new FinishChoice(engine, globals, navigation, { hide: vi.fn() });
  // Finishing twice must leave the page once, as after a double tap.
  await ending.finish({ result: {} });
  await ending.finish({ result: {} });
  expect(navigation.leave).toHaveBeenCalledTimes(1);
  // The engine has been copied into the record by now, before the opener applies the choice.
  expect(globals.equipmentOf()!['efficiency_seasonal_custom'] ?? undefined).toBe(ctoa ?? before ?? undefined);
  if (ctoa === undefined) return;
  engine.makeSEERActive('Custom', false, ctoa);
  expect(engine.targets.temperature_difference_condenser).toBe(ctoa);
});
