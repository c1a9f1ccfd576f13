/*
 * Checks that the air handler's voltages and blower types follow its own phase, while the
 * condensing unit's phase stays Single in each case.
 */
import { expect, it } from 'vitest';
import { electricalChoices } from './options';

it.each([
  ['Single', ['115/120', '208', '240'], 3],
  ['Three', ['208', '240', '460/480', '575/600'], 1],
  [null, ['208', '240'], 3],
])('offers the voltages and blowers of the phase %s', (phase_ahu, shown, blowers) => {
  const [, , , voltage, blower] = electricalChoices({ phase: 'Single', phase_ahu });
  expect(voltage.options.map(({ text }) => text)).toEqual(shown);
  expect(blower.options).toHaveLength(blowers);
});
