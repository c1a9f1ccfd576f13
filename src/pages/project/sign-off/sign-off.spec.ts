/*
 * Checks the rules of the sign-off pages without drawing any page. The first part covers photos:
 * when saved readings stand in for one, which test the readings come from, and which rows and
 * sources the panel shows beside it. The rest covers the papers that a program asks for, the lines
 * of finished work, and the geometry of a signature pad. Snapshots are built by hand and hold just
 * the fields that a case needs.
 */
import { describe, expect, it } from 'vitest';
import { PROJECT_TYPES } from '../../../providers/global-vars/project-types';
import { panelOf } from './photo-documentation/panels';
import { coolingSnapshot, isProven, type Snapshot } from './photo-documentation/snapshot';
import { proofsOf } from './proofs';
import { workDone } from './review/work-done';
import { padSize, scaleStrokes } from './signature/strokes';

/**
 * Gives each named reading the value 7. The cases depend on which readings are there, so any
 * number but 0 would do.
 */
const readings = (...keys: string[]): Snapshot => ({ data: Object.fromEntries(keys.map((key) => [key, 7])) });
const three = ['voltage_l1', 'voltage_l2', 'voltage_l3', 'amperage_l1', 'amperage_l2', 'amperage_l3'];
const toGround = ['voltage_l1_ph_to_gnd', 'amperage_l1_ph_to_gnd'];

describe('readings that stand for a photo', () => {
  it.each<[string, Snapshot, boolean]>([
    ['three phases', { phase: 'Three', ...readings(...three) }, true],
    ['three phases, one amperage missing', { phase: 'Three', ...readings(...three.slice(1), 'voltage_l1_ahu') }, false],
    ['120 V, whatever the capture', { phase: 'Single', voltage_nominal: '120', ...readings(...toGround) }, true],
    [
      '120 V, measured across',
      {
        phase: 'Single',
        voltage_nominal: 120,
        electrical_capture_type: 'Phase to Phase',
        ...readings('voltage_l1', 'amperage_l1'),
      },
      false,
    ],
    [
      '240 V to ground, one line missing',
      { phase: 'Single', voltage_nominal: 240, electrical_capture_type: 'Phase to Ground', ...readings(...toGround) },
      false,
    ],
    [
      '240 V, measured across',
      {
        phase: 'Single',
        voltage_nominal: 240,
        electrical_capture_type: 'Phase to Phase',
        ...readings('voltage_l1', 'amperage_l1'),
      },
      true,
    ],
    [
      'power alone',
      { phase: 'Single', voltage_nominal: 240, electrical_capture_type: 'Power', ...readings(...three) },
      false,
    ],
    ['nothing', {}, false],
  ])('electrical, %s', (_, snapshot, proven) => {
    expect(isProven('photo_amp_draws', snapshot)).toBe(proven);
  });

  it('0 is none', () => {
    // A superheat of 0 counts as not measured, even beside a good subcooling. A reading typed as
    // text, '9', counts like a number.
    expect(isProven('photo_subcool_superheat', { data: { superheat: 0, subcooling: 9 } })).toBe(false);
    expect(isProven('photo_subcool_superheat', { data: { superheat: 8, subcooling: '9' } })).toBe(true);
  });

  // There is one test, at index 0. No index, -1 and an index past the end all give undefined
  // instead of an error.
  it.each([
    [undefined, undefined],
    [-1, undefined],
    [5, undefined],
    [0, { phase: 'Three' }],
  ])('come from the test at %j', (cooling_snapshot_index, snapshot) => {
    expect(coolingSnapshot({ cooling_snapshot_index, tests: [{ testInfo: { phase: 'Three' } }] })).toEqual(snapshot);
  });
});

it('shows a unit the readings of its own wiring', () => {
  const labels = (snapshot: Snapshot) => panelOf('photo_amp_draws', snapshot).map(({ label }) => label);
  // With no wiring known, each unit has just its heading, power factor and power: no voltage or
  // amperage rows.
  expect(labels({})).toEqual(['Condensing Unit', 'Power Factor', 'Power', 'Air Handler Unit', 'Power Factor', 'Power']);
  const rows = panelOf('photo_amp_draws', { phase_ahu: 'Single', voltage_nominal_ahu: 120 });
  // The condensing unit's wiring is still unknown and takes rows 0 to 2, the air handler's heading
  // is row 3, so its own readings begin at row 4.
  expect(rows.slice(4, 6)).toMatchObject([
    { label: 'Voltage L1 - N', key: 'voltage_l1_ahu_ph_to_gnd' },
    { label: 'Amperage L1', key: 'amperage_l1_ahu_ph_to_gnd' },
  ]);
  // Plain objects inherit a `constructor`, so a careless look-up by name would find something
  // here. An unknown photo must give no rows.
  expect(panelOf('constructor', {})).toEqual([]);
});

it('names where a reading comes from, as far as its row knows', () => {
  const rows = panelOf('photo_bulbs', {
    source: { temperature_entering_dry_bulb: 'DozidadUzede', relative_humidity_entering: 'DozidadUzede' },
    data: { calculated: { relative_humidity_leaving: true, temperature_leaving_wet_bulb: true } },
  });
  // A named source is shown as it stands, a reading flagged under `calculated` says 'Calculated',
  // and a row with neither has no source.
  expect(rows.map(({ source }) => source)).toEqual([
    'DozidadUzede',
    undefined,
    undefined,
    undefined,
    'Calculated',
    'Calculated',
  ]);
});

it.each([
  ['VUZO Whole House', 'invoice'],
  ['VUZO IEMF', 'invoice proof_low_income'],
  ['Vuvaziz Azuvozuv - HES', 'invoice terms_and_conditions'],
  ['Vuvaziz Azuvozuv - Low Income', 'invoice proof_low_income terms_and_conditions'],
  ['RAZ', 'invoice proof_low_income terms_and_conditions'],
])('asks a customer of %s for %s', (type, proofs) => {
  // A misspelt type would fall back to the whole list of papers and could pass unnoticed, so the
  // name is checked first.
  expect(PROJECT_TYPES).toContain(type);
  expect(proofsOf(type).join(' ')).toBe(proofs);
});

it('lists what was done once', () => {
  expect(workDone({ performDuctTest: 'No', performTuneUp: 'No', installationCompleted: false })).toEqual([]);
  expect(workDone({ performTuneUp: 'Yes', specialProjectType: 'REDozezu - Low Income' })).toEqual([
    'Performed A/C System Test',
  ]);
});

it('keeps a signature whole when the phone is turned', () => {
  // 0.98 × 375 = 367.5 wide, and 367.5 / 3.75 = 98 high.
  expect(padSize(375)).toEqual({ width: 367.5, height: 98 });
  const stroke = { points: [{ x: 100, y: 50, pressure: 1, time: 0 }] } as Parameters<typeof scaleStrokes>[0][number];
  expect(scaleStrokes([stroke], 2)[0].points[0]).toMatchObject({ x: 200, y: 100 });
});
