/*
 * Expects newestFirst to put later changes first, to leave two projects of the same time in the
 * order of the map, and to treat an unreadable date like a missing one.
 */
import { expect, it } from 'vitest';
import { writeDate } from '../../../providers/global-vars/dates';
import { newestFirst } from './newest-first';

it('lists projects by their last change, and what has none at the end', () => {
  const at = (hour: number) => ({ updated_timestamp: writeDate(new Date(2026, 1, 3, hour)) });
  const projects = {
    old: at(8),
    none: {},
    one: at(10),
    odd: { updated_timestamp: 'yesterday' },
    two: at(10),
    newest: at(15),
  };
  expect(newestFirst(projects)).toEqual(['newest', 'one', 'two', 'old', 'none', 'odd']);
});
