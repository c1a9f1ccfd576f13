import { expect, it } from 'vitest';
import { withItem } from './list-text';

it.each([
  { stored: undefined, then: '[3]' },
  { stored: 'null', then: '[3]' },
  { stored: '[]', then: '[3]' },
  { stored: '[[]]', then: '[[],3]' },
  { stored: '"[1,2]"', then: '[1,2,3]' },
])('adds an item to $stored', ({ stored, then }) => expect(withItem(stored, '3')).toBe(then));

it('leaves a damaged list alone', () => expect(() => withItem('[{"a', '3')).toThrow());
