/*
 * Checks where needles come to rest and which target marks show, by setting readings, targets and
 * verdicts on an engine from a fixture and comparing angles with numbers worked out by hand.
 * Verdicts are set directly, so no diagnosis has to run first. The first tests ask for a single
 * angle; those on whole dials call updatePoints() and then look at the marks it changed in place,
 * so every change of data needs another call before its marks are read.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { TestMode } from '../../global-vars/records';
import type { DiagnosticEntry } from '../state/families';
import { displayEngine, setHeatType, type DisplayOnly } from '../fixtures/display-engine.fixture';
import { describeArc } from './gauge-scales';
import type { NeedleId } from './gauge-marks';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The scales take the zone from target_ref alone: -1 below the band, 0 within it, 1 above it.
 */
const verdict = (zone: DiagnosticEntry['target_ref']): DiagnosticEntry => ({ type: '', target_ref: zone, score: 0 });

/**
 * A hidden needle keeps its last angle, so visibility decides here; null can't be mistaken for a
 * real angle of 0.
 */
const angleOf = ({ marks }: DisplayOnly, id: NeedleId): number | null => (marks[id].visible ? marks[id].angle : null);

describe('a bottom needle against its band', () => {
  // The ideal values are margins about the target, while the bounds are absolute: good runs from
  // 10 - 5 = 5 to 10 + 5 = 15 on a scale from 0 to 40. Strings are mixed with numbers because both
  // must be read alike.
  const band = (key: string) => ({
    [key]: '10',
    [`${key}_ideal_low`]: '5',
    [`${key}_ideal_high`]: 5,
    [`${key}_lower_bounds`]: 0,
    [`${key}_upper_bounds`]: '40',
  });

  // Superheat 2 is 2/5 of the way from 0 to 5: -185 + 63.3 * 0.4 = -159.68. Below the scale,
  // without a reading or with a verdict of -10, the needle rests at -190. Capacity has a low zone
  // of double width, so 2.5 gives -185 + 126.6 * 0.5 = -121.7.
  it.each([
    ['superheat', 10, 0, -90.05],
    ['superheat', '15', 0, -58.4],
    ['superheat', 40, 1, 4.9],
    ['superheat', 45, 1, 10],
    ['superheat', 2, -1, -159.68],
    ['superheat', 0, -1, -185],
    ['superheat', -1, -1, -190],
    ['superheat', undefined, 0, -190],
    ['superheat', 10, -10, -190],
    ['capacity_total', 5, 0, -50],
    ['capacity_total', 40, 0, -9.9],
    ['capacity_total', 2.5, -1, -121.7],
  ] as const)('cooling: %s of %s in zone %s stands at %s', (key, value, zone, angle) => {
    const engine = displayEngine();
    engine.targets = band(key);
    engine.diagnostics[key] = verdict(zone);
    expect(engine.getRatio(value, key)).toBeCloseTo(angle, 2);
  });

  // With the scale starting at 7 and the band at 5, the share of 4 would be (4 - 7) / (5 - 7) =
  // 1.5, which would throw the needle to 4.9 at the good end. The check against the bottom must
  // come first.
  it('a capacity that is too low is not in the good zone, though the scale begins above the band', () => {
    const engine = displayEngine();
    engine.targets = { ...band('capacity_total'), capacity_total_lower_bounds: 7 };
    engine.diagnostics.capacity_total = verdict(-1);
    expect(engine.getRatio(4, 'capacity_total')).toBe(-190);
  });

  it.each(['SCFM', 'm3/h', 'L/s'] as const)('the same blower stands at the same place in %s', (unit) => {
    const engine = displayEngine();
    engine.globalVars.units.airflow_units = unit;
    engine.targets = band('power_fan_draw_ahu');
    engine.diagnostics.power_fan_draw_ahu = verdict(0);
    expect(engine.getRatio(10, 'power_fan_draw_ahu')).toBeCloseTo(-90.05, 2);
  });

  // The stack's good zone is a third as wide as that of co: 15 stands at -90.05 + 10.55 = -79.5,
  // against -90.05 + 31.65 = -58.4. A value equal to its target gets exactly -90.
  it.each([
    ['temperature_stack', 10, 0, -90],
    ['temperature_stack', 15, 0, -79.5],
    ['temperature_stack', 5, 0, -100.6],
    ['co', 5, 0, -121.7],
    ['co', 15, 0, -58.4],
    ['co', 40, 1, 4.9],
    ['co', 2.5, -1, -153.35],
  ] as const)('heating: %s of %s in zone %s stands at %s', (key, value, zone, angle) => {
    const engine = displayEngine();
    engine.targets_heating = band(key);
    engine.diagnostics_heating[key] = verdict(zone);
    expect(engine.getRatio(value, key, 'heating')).toBeCloseTo(angle, 2);
  });

  // 99 would reach -30 + 80 * 84 / 25 = 238.8 and is held at 50, the end of the dial.
  it.each([
    [15, 0, -30],
    [5, 0, -150],
    [99, 1, 50],
    [2.5, -1, -190],
    [null, 0, -230],
  ] as const)('on a top dial %s in zone %s stands at %s', (value, zone, angle) => {
    const engine = displayEngine();
    engine.targets = band('superheat');
    engine.diagnostics.superheat = verdict(zone);
    expect(engine.getTopGaugeRatio(value, 'superheat')).toBeCloseTo(angle, 2);
  });
});

describe('the top needles', () => {
  // The angles imply a low side scale up to 240: 120 is halfway, at -230 + 140 = -90, and the
  // estimated 60 stands at -160. The measured mode ignores the estimates, so its right needle has
  // no pressure and is hidden.
  it.each<[TestMode, number | null, number | null, string]>([
    ['efficiency', -90, null, '#888'],
    ['nist-efficiency', -160, 50, '#31c3ff'],
    ['nist-efficiency-hp', -160, 50, '#ffad31'],
  ])('show the pressures of %s: measured or estimated', (mode, left, right, color) => {
    const engine = displayEngine({ mode });
    engine.data = { pressure_evaporator: '120', pressure_evaporator_ghost: 60, pressure_condenser_ghost: 600 };
    engine.updatePoints();
    expect([angleOf(engine, 'gauge1'), angleOf(engine, 'gauge2')]).toEqual([left, right]);
    expect([engine.marks.gauge1.fill, engine.marks['gauge2-circle'].stroke]).toEqual([color, color]);
  });

  // A test for truthiness would hide a needle at 0; just a missing or non-finite angle may do so.
  it('stay visible at angle 0', () => {
    const engine = displayEngine();
    engine.updatePoint('gauge1', 0);
    expect(angleOf(engine, 'gauge1')).toBe(0);
    engine.updatePoint('gauge1', NaN);
    expect(angleOf(engine, 'gauge1')).toBeNull();
  });

  it.each([
    ['Cap. Tube', true, 'superheat'],
    ['TXV', true, 'approach'],
    ['TXV', false, 'subcooling'],
  ] as const)('judge a guided charge with a %s (by approach: %s) by its %s', (device, byApproach, key) => {
    const engine = displayEngine({ showChargeAirflow: true, metering_device: device });
    engine.showChargeAirflowApproach = byApproach;
    engine.data = { pressure_evaporator: 1, pressure_condenser: 1, superheat: 1, approach: 1, subcooling: 1 };
    // Targets exist for the expected quantity alone, so a needle judged by another would rest at
    // -230. A target of 1 with margins of 1 spans 0 to 2, which puts the reading of 1 in the
    // middle: -150 + 60 = -90.
    engine.targets = Object.fromEntries(
      ['', '_ideal_low', '_ideal_high', '_lower_bounds', '_upper_bounds'].map((part) => [key + part, 1]),
    );
    engine.diagnostics[key] = verdict(0);
    engine.updatePoints();
    expect(angleOf(engine, 'gauge1')).toBe(-90);
    // The display stays when the test mode changes, and the needles with it.
    engine.mode = engine.globalVars.mode = 'Heat Pump';
    engine.updatePoints();
    expect(angleOf(engine, 'gauge1')).toBe(-90);
  });
});

describe('the target of a pressure', () => {
  const targets = {
    temperature_saturation_evaporator: 40,
    pressure_evaporator: '120',
    pressure_evaporator_ideal_low: '12',
    pressure_evaporator_ideal_high: 12,
  };

  // The margin of 12 spans 108 to 132, or -104 to -76 on the needle's scale; adding 90 for arcs
  // that count from 12 o'clock gives -14 to 14.
  it('is marked, with an arc from edge to edge', () => {
    const engine = displayEngine();
    engine.targets = { ...targets };
    engine.updatePoints();
    expect(angleOf(engine, 'gauge3')).toBe(-90);
    expect(engine.marks['left-gauge-target-arc'].path).toBe(describeArc(150, 147, 136, -14, 14));
    expect(engine.marks['left-gauge-target-end-tick'].path).toBe(describeArc(150, 147, 128, 14, 13));
    expect([angleOf(engine, 'gauge4'), engine.marks['right-gauge-target-arc'].path]).toEqual([null, '']);

    // Kept as plain values before the marks change again. The missing coil temperature comes first
    // and clears them, so the 0 after it has to bring them back.
    const marked = [angleOf(engine, 'gauge3'), engine.marks['left-gauge-target-arc'].path];
    for (const [coil, shown] of [
      [undefined, [null, '']],
      // A freezer's coil may be as cold.
      [0, marked],
    ] as const) {
      engine.targets.temperature_saturation_evaporator = coil;
      engine.updatePoints();
      expect([angleOf(engine, 'gauge3'), engine.marks['left-gauge-target-arc'].path]).toEqual(shown);
    }
  });
});

// The reading comes from co_cell_3, but its band and verdict are found under plain co. Had the
// needle taken the 0 of the first cell, it would stand at -153.35 instead.
it('flue gas of every cell is judged by the one target', () => {
  const engine = displayEngine({ mode: 'Gas Furnace', activeBottomView: 'combustion' });
  engine.active_heating_stage_or_cell = '_cell_3';
  engine.data_heating = { co: 0, co_cell_3: 10 };
  engine.targets_heating = { co: 10, co_ideal_low: 5, co_ideal_high: 5, co_lower_bounds: 0, co_upper_bounds: 40 };
  engine.diagnostics_heating.co = verdict(0);
  engine.updatePoints();
  expect(angleOf(engine, 'gauge5')).toBe(-90);
});

// The empty suffix is where each round starts, and the last tap of each row proves that the round
// closes. The expected list also sets the number of taps.
it.each([
  ['80+ Furnace', undefined, ['_low_fire', '', '_low_fire']],
  ['70+ Boiler', 3, ['_cell_2', '_cell_3', '']],
])('a tap on the stage of a "%s" shows the next one', (heatType, cells, stages) => {
  const engine = displayEngine({ mode: 'Gas Furnace' });
  setHeatType(engine, heatType, cells);
  const shown = stages.map(() => {
    engine.changeActiveStageOrCell();
    return engine.active_heating_stage_or_cell;
  });
  expect(shown).toEqual(stages);
});
