/*
 * Checks that a flue gas reading gets the same verdict in the cell on Home, on the card behind it
 * and in the printed report. Each case puts equipment and readings into a fresh engine, chooses
 * the stage and has the targets checked. The helpers then translate the three outputs, a sentence,
 * a card's line and a picture, into the same few words, so that they can be compared directly.
 */
import { expect, it } from 'vitest';
import { bottomCellsView } from '../../../../components/gauges/view-model';
import { engineWith } from '../../../../providers/engine/fixtures/engine.fixture';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { HeatingData } from '../../../../providers/engine/state/families';
import type { StageSuffix } from '../../../../providers/engine/state/heating-keys';
import type { EquipmentRecord } from '../../../../providers/global-vars/records';
import type { Typeface } from '../../../../providers/reports/paper/typeface';
import type { SavedTest } from '../../../../providers/reports/report-records';
import { templateFor, usersUnits } from '../../../../providers/reports/saved-tests.fixture';
import { systemReport } from '../../../../providers/reports/system-test/system-report';
import { detailCard } from '../../overview/cards/detail-card';
import { cardLines } from '../../overview/modal/card-lines';

const ADDRESSES = { trainingURL: '', weatherAttributionURL: '' };
/**
 * Half a unit for each character is enough to lay out a report without loading a font.
 */
const FACE = { widthOf: (text: string) => text.length / 2 } as Typeface;
/** Where each reading stands, and the start of its line in the report. */
const PLACES = {
  CO: ['combustion', 0, 'CO (ppm):'],
  air: ['combustion', 1, 'Ex'],
  O2: ['combustion2', 1, 'O2 (%):'],
  CO2: ['combustion2', 2],
} as const;

/** What a cell of Home and its card say: "above", "below", "inside" or nothing. */
function onScreen(engine: RAVAzedavo, [view, index]: (typeof PLACES)[keyof typeof PLACES]): string[] {
  // The view has to be active and its points updated before the cells are read, since the places
  // count the cells within their own view.
  engine.activeBottomView = view;
  engine.getActiveDisplayFactors(view);
  engine.updatePoints();
  const { says } = bottomCellsView(engine)[index];
  // The places count from 0 but the cards from 1: CO2 has index 2 and opens `bottom3`.
  const card = detailCard(engine, `bottom${index + 1}`, view, ADDRESSES);
  return [
    /(above|below|on) target/.exec(says)?.[1].replace('on', 'inside') ?? '',
    cardLines(card.link, String).verdict ?? '',
  ];
}

/**
 * Goes the way of a real report: the engine's state is saved as a test first, and the report is
 * made from that test, not from the live readings.
 */
function inReport(engine: RAVAzedavo, label: string): string {
  engine.takeSnapshotHeating('Gas Furnace Data');
  const test = engine.savedTest?.testInfo as SavedTest;
  // The signs beside the readings are what this helper looks for, so the template has to ask for
  // them.
  const template = templateFor(test.specialTestType, { show_range_indicators: true });
  const equipment = engine.globalVars.equipmentOf();
  const { page } = systemReport({ test, project: {}, equipment, template, settings: usersUnits(), face: FACE });
  const line = page.marks.findIndex((mark) => mark.what === 'text' && mark.text.startsWith(label));
  // The sign is expected two marks after the one that starts the line. Anything there but one of
  // the three known pictures counts as no verdict.
  const sign = page.marks[line + 2];
  const signs: Partial<Record<string, string>> = { 'high.png': 'above', 'low.png': 'below', 'normal.png': 'inside' };
  return (sign?.what === 'picture' && signs[sign.picture]) || '';
}

const ONE_FIRE: EquipmentRecord = { heat_type: '80+ Furnace', fuel_type: 'Natural Gas' };
const TWO_FIRES: EquipmentRecord = { ...ONE_FIRE, heat_type: '90+ Furnace', multi_stage_heat_system: true };
const CELLS: EquipmentRecord = { ...ONE_FIRE, heat_type: '70+ Furnace', num_of_cells: '3' };

/**
 * A reading that a case leaves out isn't checked, whereas '' demands that no verdict be given.
 * With two fires, 11.3 % oxygen has to stay without one at low fire but is above target at high
 * fire.
 */
type Verdicts = Partial<Record<keyof typeof PLACES, 'above' | 'below' | 'inside' | ''>>;

// The carbon monoxide cases turn on how much air thins the gas. By the usual air-free correction,
// 88 ppm at 16.6 % oxygen come to 88 × 20.9 / (20.9 − 16.6), about 428 ppm, and are expected
// above; 75 ppm at 9 % come to about 132 and are expected inside. Without an oxygen reading, the
// same 88 ppm are inside. Other cases add readings of a neighbouring cell or fire, or leftovers of
// a stage that the equipment doesn't have, which must not change the verdict.
it.each<[string, EquipmentRecord, StageSuffix, HeatingData, Verdicts]>([
  ['thinned carbon monoxide', ONE_FIRE, '', { co: 88, o2: 16.6 }, { CO: 'above', O2: 'above' }],
  ['thinned, in oil smoke', { ...ONE_FIRE, fuel_type: 'Oil' }, '', { co: 88, o2: 16.6 }, { CO: 'above' }],
  ['much air, as many burners take', ONE_FIRE, '', { co: 75, o2: 9 }, { CO: 'inside', O2: 'inside' }],
  ['a probe in the room', ONE_FIRE, '', { co: 9, o2: 20.9 }, { CO: 'inside', O2: 'above' }],
  ['no oxygen reading', ONE_FIRE, '', { co: 88 }, { CO: 'inside' }],
  ['a cell beside one with less oxygen', CELLS, '', { co: 75, o2: 14, co_cell_2: 75, o2_cell_2: 9 }, { CO: 'above' }],
  ['a cell beside one with more oxygen', CELLS, '', { co: 75, o2: 9, co_cell_2: 30, o2_cell_2: 14 }, { CO: 'inside' }],
  ['cells with much air', CELLS, '_cell_3', { co_cell_3: 88, o2_cell_3: 16.6, o2: 17 }, { CO: 'above', O2: 'above' }],
  ['a stage that is gone', ONE_FIRE, '', { co: 88, o2: 16.6, o2_low_fire: 8, o2_cell_2: 8 }, { CO: 'above' }],
  [
    'a sound low fire',
    TWO_FIRES,
    '_low_fire',
    { co_low_fire: 12, o2_low_fire: 9.4, co2_low_fire: 6.5, excess_air_low_fire: 82 },
    { CO: 'inside', O2: '', CO2: '', air: '' },
  ],
  [
    'a sound low fire with more air',
    TWO_FIRES,
    '_low_fire',
    { co_low_fire: 32, o2_low_fire: 11.3, co2_low_fire: 5.4, excess_air_low_fire: 118 },
    { CO: 'inside', O2: '', CO2: '', air: '' },
  ],
  [
    'a dirty low fire, thinned beside a sound high fire',
    TWO_FIRES,
    '_low_fire',
    { co_low_fire: 82, o2_low_fire: 13.4, co: 24, o2: 6.9 },
    { CO: 'above' },
  ],
  [
    'a thinned high fire beside a sound low fire',
    TWO_FIRES,
    '',
    { co: 70, o2: 16.6, co_low_fire: 12, o2_low_fire: 8 },
    { CO: 'above' },
  ],
  ['a dirty low fire', TWO_FIRES, '_low_fire', { co_low_fire: 450, o2_low_fire: 11.3 }, { CO: 'above', O2: '' }],
  [
    'a probe that draws in air',
    TWO_FIRES,
    '_low_fire',
    { o2_low_fire: 16, co2_low_fire: 2.7, excess_air_low_fire: 320 },
    { O2: 'above', CO2: 'below', air: 'above' },
  ],
  ['a low fire without air', TWO_FIRES, '_low_fire', { o2_low_fire: 2.5, o2: 7 }, { O2: 'below' }],
  ['a high fire with much air', TWO_FIRES, '', { o2_low_fire: 11.3, o2: 11.3 }, { O2: 'above' }],
])('Home, its cards and the report say the same of %s', (_, equipment, stage, readings, verdicts) => {
  const engine = engineWith({});
  engine.mode = engine.globalVars.mode = 'Gas Furnace';
  // Copies into the engine's own record, so the constants shared by the cases stay unchanged.
  Object.assign(engine.globalVars.equipmentOf()!, equipment);
  Object.assign(engine.data_heating, readings);
  engine.active_heating_stage_or_cell = stage;
  // Has to follow the equipment, the readings and the stage, as the expected verdicts depend on
  // all three.
  engine.checkHeatingTargets();
  for (const [name, verdict] of Object.entries(verdicts)) {
    const place = PLACES[name as keyof typeof PLACES];
    // The name is compared along with the verdicts so that a failure tells which reading it
    // concerns. The first verdict is the cell's, the second the card's.
    expect([name, ...onScreen(engine, place)]).toEqual([name, verdict, verdict]);
    // CO2 has no line label among the places, so it is checked on the screen alone.
    if (place[2]) expect([name, inReport(engine, place[2])]).toEqual([name, verdict]);
  }
});
