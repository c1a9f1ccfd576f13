/*
 * Runs `validateEmail` over a table of addresses with the expected answers. Pairs show the limits:
 * a blank passes inside quotes but not outside them.
 */
import { expect, it } from 'vitest';
import { validateEmail } from './valid-email';

it.each([
  ['ann.lee@cool-air.com', true],
  ['ÄNN@exämple.de', true],
  ['"ann lee"@example.com', true],
  ['ann@-air.com', true],
  ['ann@example.c', false],
  ['ann@example', false],
  ['ann lee@example.com', false],
  ['ann..lee@example.com', false],
  ['.ann@example.com', false],
  ['ann@[example].com', false],
  ['ann@example.com ', false],
  ['""@example.com', false],
  ['', false],
])('%s: %s', (address, valid) => {
  expect(validateEmail(address)).toBe(valid);
});
