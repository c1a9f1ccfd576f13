/*
 * Pins down the three-way merge of notes: each case gives the text both began with and two edited
 * versions, and expects one exact result, order included.
 */
import { expect, it } from 'vitest';
import { linesTogether } from './lines-together';
import { sumsOfLines } from './marks';

// With a line standing twice, counts decide: "ok" is there 2 times in theirs, 1 in ours, 2 before,
// so 2 + 1 - 2 = 1 stays.
it.each([
  ['both have added a line', 'A', 'A/theirs', 'A/ours', 'A/theirs/ours'],
  ['both have added the same one', 'A', 'A/same/theirs', 'A/ours/same', 'A/ours/same/theirs'],
  ['one has deleted, the other has added', 'A/B/C', 'A/C', 'A/B/C/D', 'A/C/D'],
  ['both have mended the same line', 'A/gate 12/B', 'A/gate 34/B', 'A/gate 56/B', 'A/gate 34/gate 56/B'],
  ['one has deleted what the other has mended', 'A/B', 'A', 'A/Bb', 'A/Bb'],
  ['a line stands there twice', 'Up:/ok/Down:/ok', 'Up:/ok/Down:/ok/New', 'Up:/bad/Down:/ok', 'Up:/bad/Down:/ok/New'],
  ['one has moved a line', 'A/B/C', 'A/B/C/D', 'B/C/A', 'A/B/C/D'],
  ['nobody has deleted the empty lines', 'A//B', 'A//B//C', 'A//B//D', 'A//B//C/D'],
  ['one has emptied all', 'A/B', '', 'A/B/C', 'C'],
])('notes come together line by line: %s', (_case, before, theirs, ours, both) => {
  // A slash stands for a line break, so no case may use one inside a line.
  const [known, there, here] = [before, theirs, ours].map((text) => text.replaceAll('/', '\n'));
  expect(linesTogether(there, here, sumsOfLines(known)).replaceAll('\n', '/')).toBe(both);
});

it('merges notes whose line ends differ', () => {
  // Lines must match whatever their ends, or A and B would count as deleted here and come back
  // with a carriage return.
  expect(linesTogether('A\r\nB\r\ntheirs', 'A\nB\nours', sumsOfLines('A\nB'))).toBe('A\nB\ntheirs\nours');
});
