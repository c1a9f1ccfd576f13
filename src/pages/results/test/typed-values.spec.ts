/*
 * Types one value at a time into an otherwise empty furnace test, prints it as a report and as a
 * receipt, and checks that the value turns up. `typedKeys` gathers the keys from the rows of the
 * measuring pages, `PAPERS` turns records into printed texts, and `missing` returns the keys whose
 * value added nothing to the paper. These must be exactly the keys that the patterns except.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { STAGE_SUFFIXES, stageKey } from '../../../providers/engine/state/heating-keys';
import type { Typeface } from '../../../providers/reports/paper/typeface';
import { receiptReport } from '../../../providers/reports/receipt/receipt-report';
import type { TestRecords } from '../../../providers/reports/report-records';
import { templateFor, usersUnits } from '../../../providers/reports/saved-tests.fixture';
import { systemReport } from '../../../providers/reports/system-test/system-report';
import { combustionRows } from '../../measure/furnace/combustion/combustion-rows';
import { ELECTRICAL_ROWS } from '../../measure/furnace/readings/electrical-rows';
import { AMBIENT_ROWS, PRESSURE_ROWS, TEMPERATURE_ROWS } from '../../measure/furnace/readings/furnace-rows';

/**
 * Stands in for a real typeface: each character is half a unit wide, so ten characters measure 5.
 */
const FACE = { widthOf: (text: string) => text.length / 2 } as Typeface;
const FURNACE = { heat_type: '90+ Furnace', multi_stage_heat_system: true };

/** All that can be typed at a furnace with two stages. */
function typedKeys(): string[] {
  const { engine } = createEngine();
  const page = { engine, vars: engine.globalVars, entries: {} };
  // Derived rows are calculated, not typed, so they are left out.
  const readings = [...AMBIENT_ROWS, ...TEMPERATURE_ROWS, ...PRESSURE_ROWS].filter(({ derived }) => !derived);
  const keys = [
    ...readings.flatMap(({ key, hasLowFire }) => (hasLowFire ? [key, stageKey(key, '_low_fire')] : [key])),
    ...STAGE_SUFFIXES.slice(0, 2).flatMap((stage) => combustionRows(page, stage).map(({ key }) => key)),
    ...ELECTRICAL_ROWS.map(({ key }) => key),
  ];
  // A key that occurs in several rows is tested once.
  return [...new Set<string>(keys)];
}

const PAPERS: Record<string, (records: TestRecords) => string[]> = {
  report: (records) =>
    systemReport({
      ...records,
      template: templateFor(records.test.specialTestType),
      settings: usersUnits(),
      face: FACE,
    }).page.marks.flatMap((mark) => (mark.what === 'text' ? mark.text : [])),
  receipt: (records) => receiptReport(records, usersUnits()).map(({ value = '' }) => value),
};

/** What nobody finds on paper who has typed it alone. */
function missing(paper: string, value: number): string[] {
  const print = (data: object): string[] =>
    PAPERS[paper]!({ test: { specialTestType: 'Gas Furnace Test', data }, project: {}, equipment: FURNACE });
  // Counts texts, not places: "37 / 5" is split and counts once for 37. `parseFloat` ignores a
  // unit behind the number and makes "0.0" equal to 0, while "--" gives NaN and never counts.
  const count = (data: object): number =>
    print(data).filter((text) => text.split(' / ').some((one) => one !== '' && parseFloat(one) === value)).length;
  // The paper may show the value without anything typed, above all 0, so only a changed count
  // proves that a key is printed.
  const before = count({});
  return typedKeys().filter((key) => count({ [key]: value }) === before);
}

/** The total of both is printed. */
const DUCTS = /^pressure_static_(return|supply)_external/;
/** The receipt has room for one stage. */
const LOW_FIRE = /^(co|o2|temperature_air|temperature_stack|coaf|excess_air|efficiency_.cv|dew_point)_low_fire$/;
/** A flame that leaves no oxygen, or makes no heat, has not been measured. */
const NEVER_0 = /^(o2|excess_air|efficiency_.cv)$/;

it.each([
  ['report', 37, [DUCTS, /^co2/]],
  ['report', 0, [DUCTS, /^co2/, NEVER_0]],
  ['receipt', 37, [DUCTS, /^co2/, LOW_FIRE]],
  ['receipt', 0, [DUCTS, /^co2/, LOW_FIRE, NEVER_0]],
])('what was typed at a furnace, and nothing else, stands on the %s: %d', (paper, value, never) => {
  // Equality works both ways: an excepted key that does get printed fails as well.
  expect(missing(paper, value)).toEqual(typedKeys().filter((key) => never.some((pattern) => pattern.test(key))));
});
