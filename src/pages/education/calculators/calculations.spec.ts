/*
 * Runs each calculator with sample entries at 14.696 psia and compares the rounded results with
 * known figures. The refrigerant record comes from an engine set up for the name in the case.
 */
import { expect, it } from 'vitest';
import { engineWith } from '../../../providers/engine/fixtures/engine.fixture';
import { CALCULATIONS } from './calculations';
import type { Calculator } from './calculators';

const refrigerant = (name: string) => engineWith({ refrigerant: name }).refrigerant;

type Case = [link: Calculator['link'], values: Record<string, number>, refrigerant: string, results: string[]];

it.each<Case>([
  ['psy', { return: 75, humidity: 50, supply: 55, supplyHumidity: 90, airflow: 1200 }, 'R410A', ['32', '26']],
  ['pt', { pressure: 118 }, 'R410A', ['40', '40']],
  ['pt', { pressure: 68.5 }, 'R22', ['40']],
  ['eer', { capacity: 36000, power: 3000 }, 'R410A', ['12', '14', '4']],
  ['tts', { return: 75, wetBulb: 63 }, 'R410A', ['19']],
  ['tth', { return: 70, outdoor: 47 }, 'R410A', ['27']],
  ['wbt', { return: 80, humidity: 50 }, 'R410A', ['67']],
  ['tsh', { outdoor: 95, wetBulb: 67 }, 'R410A', ['12']],
])('%s: %o gives what the tables of the trade say', (link, values, name, expected) => {
  const results = CALCULATIONS[link].results(values, { atmosphere: 14.696, refrigerant: refrigerant(name) });
  // Results above 1000 are put in thousands before rounding, so a capacity near 32,000 Btu/h reads
  // '32', while a split of 19 stays '19'.
  const shown = results.map(({ value }) => (Number(value) / (Number(value) > 1000 ? 1000 : 1)).toFixed(0));
  // A case may list just the leading results: psy yields six, and its case checks the first two.
  expect(shown.slice(0, expected.length)).toEqual(expected);
});
