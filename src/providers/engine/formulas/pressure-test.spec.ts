/*
 * Runs pressureTest on recorded readings and compares both the expected pressure shown and the
 * verdict, covering temperature changes, the tolerance's edges and missing readings.
 */
import { expect, it, vi } from 'vitest';
import { pressureTest, type Recorded } from './pressure-test';

type Case = [what: string, recorded: [Recorded, Recorded, Recorded, Recorded], text: string, passed: boolean];

// The band is 1% of the rounded expected pressure, edges excluded: at 100.0 an end of 99.0 fails
// and 99.1 passes. The number 0 means no reading, while the text 0.0 is a real temperature.
it.each<Case>([
  ['warms, and is tight', ['70.0', '150.0', '80.0', '153.1'], '153.1', true],
  ['cools, and is tight', ['80.0', '153.1', '70.0', '150.0'], '150.0', true],
  ['cools, and leaks', ['80.0', '400.0', '60.0', '380.0'], '384.6', false],
  ['warms, and leaks behind a steady pressure', ['60.0', '150.0', '80.0', '150.0'], '156.3', false],
  ['stands at the edge of the band', ['70.0', '100.0', '70.0', '99.0'], '100.0', false],
  ['stands just inside', ['70.0', '100.0', '70.0', '99.1'], '100.0', true],
  ['stands just inside, above', ['70.0', '100.0', '70.0', '100.9'], '100.0', true],
  ['stands at the upper edge', ['70.0', '100.0', '70.0', '101.0'], '100.0', false],
  ['is tested in the cold', ['10.0', '150.0', '0.0', '146.5'], '146.5', true],
  ['had no thermometer', [0, '150.0', 0, '150.0'], '', false],
  ['lost its thermometer', ['70.0', '150.0', 0, '128.3'], '', false],
  ['was never under pressure', ['70.0', 0, '90.0', '0.6'], '', false],
  ['was never started', [undefined, undefined, '70.0', '150.0'], '', false],
])('a system that %s', (_, recorded, text, passed) => {
  // pressureTest logs its calculation on each call; this keeps the test output quiet.
  vi.spyOn(console, 'log').mockReturnValue();
  expect(pressureTest(...recorded)).toEqual({ text, passed });
});
