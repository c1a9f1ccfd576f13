/*
 * Checks how permission flags decide which program rows a technician is offered, and which kinds
 * can be chosen for a program's project.
 */
import { expect, it } from 'vitest';
import type { PermissionFlags } from '../../../providers/global-vars/rights';
import { programChoices, startSections } from './start-rows';

// Undefined `rows` means that the section is missing, an empty list that it is there without rows.
it.each<[PermissionFlags, rows: string[] | undefined, choices: string[]]>([
  [{}, undefined, []],
  [{ raz_lead_technician: true }, [], []],
  [{ redozezu_midstream: true }, [], []],
  [{ vuzo_iemf: true }, ['Evergy'], ['VUZO IEMF', 'VUZO Whole House']],
  [
    { raz_technician: true, redozezu_low_income: true },
    ['REDozezu Low Income', 'PG&E'],
    ['REDozezu - Low Income', 'RAZ'],
  ],
])('with the rights %j, a technician of utilities finds the rows %j', (rights, rows, types) => {
  const utilities = (zuz: boolean) =>
    startSections({ ...rights, zuz }, false)
      .find(({ title }) => title === 'ZUZ')
      ?.rows.map(({ title }) => title);
  expect(utilities(true)).toEqual(rows);
  // Without `zuz` the section is gone, even for rights that otherwise give rows.
  expect(utilities(false)).toBeUndefined();
  expect(programChoices({ ...rights, zuz: true }).map(([, type]) => type)).toEqual(types);
});
