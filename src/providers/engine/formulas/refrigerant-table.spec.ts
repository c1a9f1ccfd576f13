/*
 * Compares the shipped refrigerant table with property data from CSV files, and tests how names
 * are matched to its records. Everything is read from disk while the module loads, because the
 * cases per refrigerant are generated from the table itself. The CSV points are grouped by
 * refrigerant name, and two helpers reduce them to one worst error in °F, which the tests hold
 * against a tolerance.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { findRefrigerant, readRefrigerant, readRefrigerantTable, type RefrigerantRecord } from './refrigerant-table';
import { gaugeBounds, saturationForSHSC, saturationPressure } from './saturation';

const read = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8');
/**
 * The trim removes a final newline, which would otherwise yield a row with a single empty cell,
 * and the slice drops the header. Cells are split at every comma, so no value may contain one.
 */
const rows = (file: string) =>
  read(`../../../../tools/refrigerants/${file}`)
    .trim()
    .split('\n')
    .slice(1)
    .map((line) => line.split(','));

/**
 * A refused table becomes an empty list: the order test then fails, and no case per refrigerant is
 * generated.
 */
const table = readRefrigerantTable(JSON.parse(read('../../../assets/json/refrigerants.json'))) ?? [];
const names = rows('composition.csv').map(([name]) => name);

/** One row of a CSV file: name, kind, argument, dew value, bubble value. */
const pointsOf = (file: string) => {
  const points = new Map<string, { at: number; dew: number; bubble: number }[]>();
  // Rows of one name keep their order in the file; worstPressure relies on that when it takes
  // adjacent points as neighbours.
  for (const [name, , at, dew, bubble] of rows(file))
    points.set(name, [...(points.get(name) ?? []), { at: Number(at), dew: Number(dew), bubble: Number(bubble) }]);
  return points;
};
/**
 * Here the argument is a pressure and the dew and bubble values are temperatures; in the map below
 * it is the other way round.
 */
const byPressure = pointsOf('temperature_by_pressure.csv');
const byTemperature = pointsOf('saturation.csv');

/** How far the temperatures at given pressures are off at worst, °F, and over how many of the points there are any. */
function worstTemperature(refrigerant: RefrigerantRecord) {
  const { name } = refrigerant;
  // Both files are brought to the same form, with the roles swapped for the second. Dew goes with
  // the evaporator and bubble with the condenser, as in saturationForSHSC. Points below 6 psia are
  // left out.
  const points = [
    ...(byPressure.get(name) ?? []).flatMap(({ at, dew, bubble }) => [
      { side: 'evaporator', pressure: at, temperature: dew } as const,
      { side: 'condenser', pressure: at, temperature: bubble } as const,
    ]),
    ...(byTemperature.get(name) ?? []).flatMap(({ at, dew, bubble }) => [
      { side: 'evaporator', pressure: dew, temperature: at } as const,
      { side: 'condenser', pressure: bubble, temperature: at } as const,
    ]),
  ].filter(({ pressure }) => pressure >= 6);
  // A point without a result is not an error here; it lowers the share instead. The atmosphere of
  // 0 makes the pressures absolute.
  const errors = points.flatMap(({ side, pressure, temperature }) => {
    const found = saturationForSHSC(refrigerant, pressure, side, 0);
    return found === undefined ? [] : [Math.abs(found - temperature)];
  });
  // Without any result the maximum is -Infinity, which would pass a "less than" check, so the
  // share has to be tested as well.
  return { worst: Math.max(...errors), share: errors.length / points.length };
}

/** The same for the pressures: their error is turned into degrees by the slope between the neighbours. */
function worstPressure(refrigerant: RefrigerantRecord): number {
  const points = byTemperature.get(refrigerant.name) ?? [];
  const errors = points.map(({ at, dew, bubble }, i) => {
    // The first and the last point stand in for their own missing neighbour, which makes the slope
    // there one-sided.
    const [before, after] = [points[Math.max(i - 1, 0)], points[Math.min(i + 1, points.length - 1)]];
    // The slope is in psi per °F: an error of 0.5 psi where the pressure rises by 2 psi per °F
    // counts as 0.25 °F.
    const degrees = (expected: number, found: number, slope: number) => Math.abs(found - expected) / slope;
    const run = after.at - before.at;
    const low = saturationPressure(refrigerant, at, 'evaporator', 0);
    const high = saturationPressure(refrigerant, at, 'condenser', 0);
    // The expected pressures use the weights of saturationPressure, 0.4 bubble and 0.6 dew in the
    // evaporator and the midpoint in the condenser. Each slope is mixed in the same way as its
    // pressure.
    return Math.max(
      degrees(
        0.4 * bubble + 0.6 * dew,
        low,
        (0.4 * (after.bubble - before.bubble) + 0.6 * (after.dew - before.dew)) / run,
      ),
      degrees((bubble + dew) / 2, high, (after.bubble - before.bubble + after.dew - before.dew) / 2 / run),
    );
  });
  return Math.max(...errors);
}

describe('the shipped refrigerant table', () => {
  it('holds the records in the order on which selections rely', () => {
    expect(table.map(({ name }) => name)).toEqual(names);
    // The first place matters beyond the order: findRefrigerant falls back on it.
    expect([table[0].name, table[32].name, table[33].name]).toEqual(['R12', 'R409B', 'R410A']);
  });

  it.each(table.map((refrigerant) => [refrigerant.name, refrigerant] as const))(
    '%s agrees with its property data',
    (_, refrigerant) => {
      const { worst, share } = worstTemperature(refrigerant);
      expect(worst).toBeLessThan(0.15);
      // A curve of one piece leaves out the points at its two ends.
      expect(share).toBeGreaterThan(0.8);
      expect(worstPressure(refrigerant)).toBeLessThan(0.3);
    },
  );

  it('gives every refrigerant gauges with a scale', () => {
    for (const refrigerant of table) {
      const gauges = gaugeBounds(refrigerant);
      // gaugeTop goes no lower than 10, so this and the next line catch a top that is missing or
      // not a number.
      expect(gauges.evaporator_upper_bounds, refrigerant.name).toBeGreaterThan(0);
      expect(gauges.condenser_upper_bounds, refrigerant.name).toBeGreaterThan(0);
      // 80 and 140 °F are the fixed upper ends in gaugeBounds, so a scale has to start below them.
      // A start that is NaN fails, too.
      expect(gauges.evaporator_saturation_lower_bounds, refrigerant.name).toBeLessThan(80);
      expect(gauges.condenser_saturation_lower_bounds, refrigerant.name).toBeLessThan(140);
    }
    // Tops are rounded up to tens: 150 means that R22 has more than 140 and at most 150 psig at 80
    // °F.
    expect(gaugeBounds(findRefrigerant(table, 'R22')!)).toMatchObject({
      evaporator_upper_bounds: 150,
      condenser_upper_bounds: 340,
    });
  });
});

describe('reading and searching', () => {
  it('takes the first record for a name that means none', () => {
    expect(findRefrigerant(table, 'R454B')?.name).toBe('R454B');
    expect(findRefrigerant(table, 'R999')?.name).toBe('R12');
    expect(findRefrigerant(table, 'r22')?.name).toBe('R22');
    expect(findRefrigerant([], 'R22')).toBeUndefined();
  });

  // One bad record is enough to refuse the whole table, as the last two cases show.
  it.each([null, 'R22', {}, { objects: [] }, { objects: [{ hex: '#777' }] }, { objects: [null] }])(
    'refuses %j as a table',
    (json) => expect(readRefrigerantTable(json)).toBeUndefined(),
  );
});

// "R-134" has no exact match and finds its single relative, while "R-407" has several and stays
// undefined. "R-600" does not reach that search, since R600 matches exactly. In "R-22 drop-in" the
// "d" is not taken as a suffix because another letter follows it.
it.each([
  ['R-410A', 'R410A'],
  ['r410a', 'R410A'],
  [' 410A ', 'R410A'],
  ['R 410', 'R410A'],
  ['HFC-410A', 'R410A'],
  ['R-22', 'R22'],
  ['HCFC-22', 'R22'],
  ['R-134', 'R134a'],
  ['R-1234yf', 'R1234yf'],
  ['R-454B', 'R454B'],
  ['R-600a', 'R600a'],
  ['R-600', 'R600'],
  ['R-410A (blend)', 'R410A'],
  ['R-1234ze(E)', 'R1234ze'],
  ['R-22 drop-in', 'R22'],
  ['Propane', 'R290'],
  ['CO2', 'R744'],
  ['R-407', undefined],
  ['R-999', undefined],
  ['TXV', undefined],
  ['.*', undefined],
  ['', undefined],
])('%j is read as %j', (written, name) => expect(readRefrigerant(table, written)?.name).toBe(name));
