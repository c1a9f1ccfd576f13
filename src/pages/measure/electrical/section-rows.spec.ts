/*
 * Pins down which voltage, current and transducer rows a wiring yields. Each table case holds
 * phase, volts and capture type, followed by the line numbers expected for voltages and currents.
 */
import { describe, expect, it } from 'vitest';
import { sectionRows } from './section-rows';

const typed = { isGuided: false, isViewing: false };

describe('the lines of a component', () => {
  it.each([
    ['Single', 120, 'Phase to Ground', '1', '1'],
    ['Single', 240, 'Phase to Ground', '12', '12'],
    ['Single', 240, 'Phase to Phase', '1', '1'],
    ['Three', 208, 'Phase to Phase', '123', '123'],
    ['Three', 240, 'Phase to Ground', '13', '123'],
    ['Three', 120, 'Phase to Phase', '13', '13'],
    ['Single', 240, undefined, '1', '12'],
    [undefined, 0, undefined, '1', '1'],
  ])('%s, %d V, %s: voltages %s, currents %s', (phase, volts, captureType, voltages, currents) => {
    const rows = sectionRows({ phase, volts, captureType }, typed);
    // The last character of a row's name is its line number, so 'voltage 1' and 'voltage 3' become
    // '13'.
    const lines = (quantity: string) => rows.flatMap((row) => (row.startsWith(quantity) ? row.slice(-1) : [])).join('');
    expect([lines('voltage'), lines('amperage')]).toEqual([voltages, currents]);
    expect(rows.at(-1)).toBe('power factor');
  });
});

it('tells the clamp before the currents that a meter captures', () => {
  const wiring = { phase: 'Single', volts: 240, captureType: 'Phase to Phase' };
  const guided = { isGuided: true, isViewing: false };
  expect(sectionRows(wiring, guided)).toEqual(['voltage 1', 'transducer', 'amperage 1', 'power factor']);
  const viewing = { isGuided: true, isViewing: true };
  // With isFan and isViewing both true the transducer row drops out, leaving three rows; without
  // isFan the same state keeps all four.
  expect([sectionRows(wiring, viewing, true), sectionRows(wiring, viewing)].map((rows) => rows.length)).toEqual([3, 4]);
});
