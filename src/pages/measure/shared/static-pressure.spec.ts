/*
 * Plays typed pressures into the derivation one after another, as a user would, and compares the
 * three values and the names of the derived ones. After each entry the derivation runs first and
 * the engine's own pass second, on the same data and source objects, so both have to agree on the
 * result.
 */
import { expect, it } from 'vitest';
import { followStaticPressures } from '../../../providers/engine/pass/static-pressures';
import type { Data, Source } from '../../../providers/engine/state/families';
import { calculationStaticPressure } from './static-pressure';

const KEYS = {
  back: 'pressure_static_return_external',
  supply: 'pressure_static_supply_external',
  total: 'pressure_static_total_external',
} as const;
type Pressure = keyof typeof KEYS;

/**
 * The default objects are created anew for each call, so the cases share no state. A caller passes
 * its own to start with readings or sources in place.
 */
function type(entries: [Pressure, number | null][], source: Source = {}, data: Data = {}) {
  for (const [pressure, value] of entries) {
    data[KEYS[pressure]] = value;
    calculationStaticPressure({ data, source });
    // Each pass works it out anew.
    followStaticPressures(data, source);
  }
  // The source label is what tells a derived pressure from a typed one, whose source stays unset.
  const derived = (Object.keys(KEYS) as Pressure[]).filter((pressure) => source[KEYS[pressure]] === 'Calculated');
  // Rounding to six decimals removes floating-point noise before the comparison. The guard lets
  // null and undefined through, since Number(null) would turn an emptied pressure into 0.
  return {
    values: [data[KEYS.back], data[KEYS.supply], data[KEYS.total]].map((v) => v && +Number(v).toFixed(6)),
    derived,
  };
}

// Each case gives the entries in typing order, the expected return, supply and total, and which of
// them is derived. A return of -0.2 gives the same total as 0.2, namely 0.5 with a supply of 0.3.
it.each<[string, [Pressure, number | null][], (number | null | undefined)[], Pressure[]]>([
  [
    'total from both',
    [
      ['back', 0.2],
      ['supply', 0.3],
    ],
    [0.2, 0.3, 0.5],
    ['total'],
  ],
  [
    'total from a suction in the return',
    [
      ['back', -0.2],
      ['supply', 0.3],
    ],
    [-0.2, 0.3, 0.5],
    ['total'],
  ],
  [
    'total from a return without any',
    [
      ['back', 0],
      ['supply', 0.3],
    ],
    [0, 0.3, 0.3],
    ['total'],
  ],
  [
    'supply from a suction and the total',
    [
      ['back', -0.2],
      ['total', 0.5],
    ],
    [-0.2, 0.3, 0.5],
    ['supply'],
  ],
  [
    'supply from return and total',
    [
      ['back', 0.2],
      ['total', 0.5],
    ],
    [0.2, 0.3, 0.5],
    ['supply'],
  ],
  [
    'return from total and supply',
    [
      ['total', 0.5],
      ['supply', 0.3],
    ],
    [0.2, 0.3, 0.5],
    ['back'],
  ],
  [
    'a corrected input',
    [
      ['back', 0.2],
      ['supply', 0.3],
      ['back', 0.4],
    ],
    [0.4, 0.3, 0.7],
    ['total'],
  ],
  [
    'an emptied input',
    [
      ['back', 0.2],
      ['supply', 0.3],
      ['supply', null],
    ],
    [0.2, null, null],
    [],
  ],
])('derives %s', (_case, entries, values, derived) => {
  expect(type(entries)).toEqual({ values, derived });
});

// The supply already has an instrument as its source, so two present pressures are not enough: one
// input with a source blocks the derivation.
it('derives nothing from an instrument', () => {
  const data = { [KEYS.supply]: 0.3 };
  expect(type([['back', 0.2]], { [KEYS.supply]: 'Testo' }, data).derived).toEqual([]);
});
