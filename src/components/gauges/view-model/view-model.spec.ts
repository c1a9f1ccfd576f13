/*
 * Tests the bottom cells, the top dials, the status mark and the text helpers with an engine from
 * the fixture. Most cases build it with engineIn, change units, data or targets on it, and compare
 * what the view functions return. The helpers shown and kinds shorten a row of cells to strings,
 * so that a whole row can be compared at once. Values that the dials take from computed points
 * need another updatePoints after a change, while fixed cells read the engine directly.
 */
import { describe, expect, it } from 'vitest';
import { engineWith, type Setup } from '../../../providers/engine/fixtures/engine.fixture';
import type { TestMode } from '../../../providers/global-vars/records';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { bottomCellsView, statusMarkView, topDialsView } from '.';
import { plainText, richText } from './rich-text';
import { onTwoLines } from './text-size';

/**
 * The setup is spread after the refrigerant and may replace it.
 */
function engineIn(mode: TestMode, view: string, setup: Setup = {}): RAVAzedavo {
  const engine = engineWith({ refrigerant: 'R410A', ...setup });
  // Both modes are set because the views read both: the indoor cells ask the engine's own mode,
  // the furnace dials and the status mark that of the global variables.
  engine.mode = engine.globalVars.mode = mode;
  engine.activeBottomView = view;
  // Runs last, so that the points are computed for the mode and view just set.
  engine.updatePoints();
  return engine;
}

/** Label and value of each cell; the label of a dial stands in brackets. */
const shown = (engine: RAVAzedavo): string[] =>
  bottomCellsView(engine).map((cell) =>
    cell.kind === 'dial'
      ? `(${plainText(cell.label)}) ${cell.value}`
      : `${plainText(cell.caption)} ${plainText(cell.lines)}`.trim(),
  );
/**
 * One sign for each cell from the left, so a cell at the wrong place fails the test just as a
 * missing one does.
 */
const kinds = (engine: RAVAzedavo): string =>
  bottomCellsView(engine)
    .map(({ kind }) => (kind === 'dial' ? 'o' : '#'))
    .join('');

describe('bottom cells', () => {
  // The same view is listed under several modes, since the mode can change its cells: "outdoor"
  // holds two targets in nist-efficiency, but four dials in its heat pump variant.
  it.each([
    ['efficiency', 'info', '####'],
    ['efficiency', 'environment', '####'],
    ['efficiency', 'outdoor', 'oooo'],
    ['nist-efficiency', 'outdoor', 'o##o'],
    ['nist-efficiency-hp', 'outdoor', 'oooo'],
    ['Heat Pump', 'outdoor2', 'o#oo'],
    ['efficiency', 'indoor', 'oooo'],
    ['Heat Pump', 'indoor', 'o##o'],
    ['Refrigeration', 'indoor', 'oo##'],
    ['Refrigeration', 'indoor2', 'ooo#'],
    ['Gas Furnace', 'info_heating', '####'],
    ['Gas Furnace', 'input', '#oo#'],
    ['Gas Furnace', 'combustion2', '#oo#'],
    ['efficiency', 'sarnell_baseline', 'oooo'],
  ] as const)('in mode %s the view %s holds %s (o a dial, # a fixed cell)', (mode, view, expected) => {
    expect(kinds(engineIn(mode, view))).toBe(expected);
  });

  // The first row is the telling one: a chosen 20.0 must not pass for a measurement, so "--" is
  // expected. A range was not measured either, but is shown as chosen.
  it.each([
    [undefined, '20.0', '--'],
    [14.2, '20.0', '14.2'],
    // Chosen since.
    [undefined, '13-16', '13-16'],
  ])('shows the rating of a benchmarked system, %s measured and %s chosen, as %s', (measured, chosen, rating) => {
    const engine = engineIn('efficiency', 'info');
    // Replaced on this one engine, so the case needs no benchmarked project.
    engine.globalVars.isBenchmarked = () => true;
    Object.assign(engine, { efficiency_seasonal_benchmark: measured, efficiency_seasonal: chosen });
    // The third cell holds the rating. It has no caption, and shown trims the space left by that,
    // so the first word is the number and the unit is cut off.
    expect(shown(engine)[2].split(' ')[0]).toBe(rating);
  });

  it("shows the user's own condenser difference of a cold box", () => {
    const engine = engineIn('Refrigeration', 'info');
    engine.globalVars.equipmentOf()!.efficiency_seasonal_custom = 18;
    engine.makeSEERActive('Custom', false);
    // Only the number is fixed by this pattern; the unit after it may be anything.
    expect(shown(engine)[2]).toMatch(/^18\.0/);
  });

  it('reads the furnace by the mode of the app, and the stage by its suffix', () => {
    const engine = engineIn('Gas Furnace', 'combustion2');
    // A stage other than the default, so that a reading without its suffix would be noticed: the
    // plain dew point is 1, and 127.5 has to appear. Nothing is set for CO2, hence its "--".
    engine.active_heating_stage_or_cell = '_cell_3';
    Object.assign(engine.data_heating, {
      dew_point: 1,
      dew_point_cell_3: 127.5,
      o2_cell_3: 6,
      temperature_outdoor_air: 41,
    });
    // The readings were changed after engineIn had computed the points, so they are computed again
    // for the two dials in the middle.
    engine.updatePoints();
    expect(shown(engine)).toEqual(['Dew Point 127.5\u00B0F', '(O2) 6.0', '(CO2) --', 'Outdoor Air 41.0\u00B0F']);
  });

  it('shows what stands beside the furnace dials in their units', () => {
    const engine = engineIn('Gas Furnace', 'input');
    Object.assign(engine.globalVars.units, { temperature: 'C', static_pressure_units: 'Pa' });
    engine.targets_heating.pressure_manifold_after = 3.5;
    expect(shown(engine)[0]).toBe('Manifold Pressure 871 Pa');
    // Switching the view is enough here, because the first cell is a fixed one. 104 °F is (104 -
    // 32) × 5 / 9 = 40.0 °C.
    engine.activeBottomView = 'combustion2';
    engine.data_heating.dew_point = 104;
    expect(shown(engine)[0]).toBe('Dew Point 40.0\u00B0C');
  });

  // Without a pressure on the plate, 12.7 is too high and 1.41 too low to be shown, while 3.8
  // passes. With 5 on the plate, 5.1 passes.
  it.each([
    [undefined, 3.8, '3.80 inH2O'],
    [undefined, 12.7, '--'],
    [undefined, 1.41, '--'],
    [5, 5.1, '5.10 inH2O'],
  ])('with a plate for %s inH2O, a clocked target of %d is shown as %s', (gas_manifold_pressure, target, text) => {
    const engine = engineIn('Gas Furnace', 'input');
    Object.assign(engine.globalVars.equipmentOf()!, { gas_manifold_pressure });
    engine.targets_heating.pressure_manifold_after = target;
    expect(shown(engine)[0]).toBe(`Manifold Pressure ${text}`);
  });

  it('colours no band where the valve is judged by none, as after a slip at the meter', () => {
    const engine = engineIn('Gas Furnace', 'input');
    // Counts the different colours of a dial's bands. A fixed cell would give false, which fails
    // both expectations below.
    const colours = () => {
      // The targets are judged anew before each count, as the second one follows a change of data
      // and targets.
      engine.checkHeatingTargets();
      const cell = bottomCellsView(engine)[1];
      return cell.kind === 'dial' && new Set(cell.bands).size;
    };
    expect(colours()).toBe(3);
    Object.assign(engine.data_heating, { gas_input: 52_000, pressure_manifold_before: 3.5 });
    Object.assign(engine.targets_heating, {
      pressure_manifold_before: 12.7,
      pressure_manifold_before_ideal_low: 9.5,
      pressure_manifold_before_ideal_high: null,
    });
    // A single colour for all bands means that none is marked as low, ideal or high.
    expect(colours()).toBe(1);
  });

  it('shows the design airflow of each ton in the chosen unit', () => {
    // 1200 SCFM over 3 tons make 400 for each; in cubic metres per hour that is about 680.
    const engine = engineIn('efficiency', 'info', { system: { airflow_rated: 1200, tonnage_nominal: 3 } });
    expect(shown(engine)[1]).toBe('SCFM /Ton 400');
    engine.globalVars.units.airflow_units = 'm3/h';
    expect(shown(engine)[1]).toBe('m3/h (S)/Ton 680');
    // With neither a rated airflow nor a number as the nominal one, there is nothing to divide,
    // and the caption stands beside "--".
    engine.airflow_rated = null;
    engine.airflow_nominal = 'rated';
    expect(shown(engine)[1]).toBe('m3/h (S)/Ton --');
  });

  it('names what a heating profile lacks', () => {
    const engine = engineIn('Gas Furnace', 'info_heating');
    // The fourth cell differs because a profile without the flag counts as single stage.
    expect(shown(engine)).toEqual(['Set Profile', 'Set Profile', 'Set Profile', 'Single Stage']);
    // Without an active project all four cells say the same, which the set reduces to one entry.
    engine.globalVars.activeProject = '';
    expect(new Set(shown(engine))).toEqual(new Set(['Project Required']));
  });

  it('colours the bands only for a quantity with a target, 0 included', () => {
    const engine = engineIn('efficiency', 'outdoor');
    const bands = (target: number | string | null) => {
      Object.assign(engine.targets, { superheat: target });
      const cell = bottomCellsView(engine)[1];
      // Takes the colour's name out of its CSS variable, so the expectations read as words.
      return cell.kind === 'dial' ? cell.bands.map((colour) => /--zv-(\w+)/.exec(colour)?.[1]).join() : '';
    };
    const grey = 'none,none,none';
    // 0 is a real target and must not be taken for a missing one; a number held as a string counts
    // as well.
    expect([bands(0), bands('10')]).toEqual(Array(2).fill('low,ideal,high'));
    expect([bands(null), bands(''), bands(NaN)]).toEqual(Array(3).fill(grey));
  });

  it('tells a screen reader what the icons and the colours tell', () => {
    const read = (engine: RAVAzedavo) => bottomCellsView(engine).map(({ says }) => says);
    const engine = engineIn('efficiency', 'info', { system: { metering_device: 'TXV' } });
    // Two of the four cells are checked, whatever their order.
    expect(read(engine)).toEqual(expect.arrayContaining(['Refrigerant: R410A', 'Metering device: TXV']));
    // The zone is put into the diagnostics by hand: -1 has to be read out as below target, 0 as on
    // target.
    const capacity = (zone: -1 | 0, value: number) => {
      const running = engineIn('efficiency', 'performance', {
        data: { capacity_total: value },
        targets: {
          capacity_total: 24000,
          capacity_total_ideal_low: 2400,
          capacity_total_ideal_high: 2400,
          capacity_total_lower_bounds: 0,
          capacity_total_upper_bounds: 36000,
        },
      });
      running.diagnostics.capacity_total = { type: '', score: 0, target_ref: zone };
      // The diagnostics were changed after engineIn, so the points are computed once more before
      // reading.
      running.updatePoints();
      return read(running)[0];
    };
    expect(capacity(-1, 18000)).toBe('Total: 18,000 Btu/h, below target');
    expect(capacity(0, 24000)).toBe('Total: 24,000 Btu/h, on target');
  });

  it('breaks a name only between words, and leaves ranges whole', () => {
    // A hyphen is a place to break only before a letter, and it stays on the first line. "13-16"
    // and "R-410A" have a digit after it and stay whole.
    expect(['Natural Gas', 'Non-Condensing', '13-16 SEER', 'R-410A'].map(onTwoLines)).toEqual([
      ['Natural', 'Gas'],
      ['Non-', 'Condensing'],
      ['13-16', 'SEER'],
      ['R-410A'],
    ]);
  });

  it('marks a silent probe only in the view that reads it', () => {
    const silent = (view: string) =>
      bottomCellsView(engineIn('efficiency', view), ['temperature_entering_dry_bulb']).map(
        (cell) => cell.kind === 'dial' && cell.silent,
      );
    // Two cells depend on the one probe. The outdoor view doesn't read it, so the same list marks
    // nothing there.
    expect(silent('indoor')).toEqual([true, true, false, false]);
    expect(silent('outdoor')).toEqual([false, false, false, false]);
  });
});

describe('top dials', () => {
  it('names the vacuum unit for a negative pressure, and the pressure unit at 0', () => {
    const engine = engineIn('efficiency', 'outdoor', { data: { pressure_evaporator: -5, pressure_condenser: 0 } });
    const { left, right } = topDialsView(engine);
    // -5 psi are about -10.2 inHg, so the number changes along with the unit.
    expect(left.readout).toMatchObject({ pressure: '-10.2', pressureUnit: 'inHg' });
    expect(right.readout).toMatchObject({ pressure: '0.0', pressureUnit: 'PSIG' });
  });

  it('marks the silent probe of the circuit on the screen', () => {
    const engine = engineIn('efficiency', 'outdoor');
    // The keys of the second circuit end in 2. The first circuit's evaporator probe is in the list
    // as well, but must not mark the left hub.
    engine.circuit_number = 2;
    expect(topDialsView(engine, ['pressure_evaporator', 'pressure_condenser2'])).toMatchObject({
      left: { hub: { silent: false } },
      right: { hub: { silent: true } },
    });
    expect(bottomCellsView(engine, ['temperature_suction_line_condenser2'])[0]).toMatchObject({ silent: true });
  });

  it('starts the scale at the atmosphere when pressures are absolute', () => {
    const engine = engineIn('efficiency', 'outdoor', { data: { pressure_atmospheric: 14.696 } });
    engine.globalVars.units.pressurece_units = 'PSIA';
    expect(topDialsView(engine).left.scale[0]).toBe('15');
  });

  it.each([
    ['Cap. Tube', true, 'SUPERHEAT', 'superheat'],
    ['TXV', true, 'APPROACH', 'approach'],
    ['TXV', false, 'SUBCOOLING', 'subcooling'],
  ] as const)('charges a %s by approach (%s) with %s', (metering_device, byApproach, caption, key) => {
    // Only the reading under test and its upper bound are set besides the pressures, so a wrong
    // choice of quantity couldn't show the expected value.
    const engine = engineIn('efficiency', 'charge_airflow', {
      system: { metering_device, showChargeAirflow: true, showChargeAirflowApproach: byApproach },
      data: { pressure_evaporator: 118, pressure_condenser: 340, [key]: 10 },
      targets: { [`${key}_upper_bounds`]: 30 },
    });
    // Celsius shows that differences are scaled without the offset of 32: 10 becomes 5.6, and the
    // bound of 30 becomes 17. Absolute pressure shows that a charge scale still starts at 0.
    Object.assign(engine.globalVars.units, { temperature: 'C', pressurece_units: 'PSIA' });
    const { left } = topDialsView(engine);
    expect(left.readout).toMatchObject({ caption, value: '5.6', setting: metering_device });
    expect(left.scale).toEqual(['0', '17']);
    // The band of good pressures has no place on a dial that shows no pressure.
    expect(left.target).toBeUndefined();
  });

  it.each([
    ['Split', false],
    ['Mini-split', true],
  ])('leaves the charge of a %s with a cold thin line unjudged: %s', (system_type, unjudged) => {
    // The liquid line, at 49 °F, is colder than both the outdoor air and the air entering the
    // coil. For the mini-split this leaves the charge unjudged, for the split system it doesn't.
    const engine = engineIn('efficiency', 'charge_airflow', {
      system: { system_type, metering_device: 'EXV', showChargeAirflow: true },
      data: { temperature_outdoor_dry_bulb: 88, temperature_entering_dry_bulb: 75, temperature_liquid_line: 49 },
    });
    const { readout } = topDialsView(engine).left;
    // The key is missing on a judged readout, so the check for its presence yields false there,
    // not undefined.
    expect('unjudged' in readout && readout.unjudged).toBe(unjudged);
  });
});

// Covers both sides of the limits 15 and 10, and a score of exactly 1. The format works in
// opposite ways: a score of 14 needs it to give a mark, a score of 5 gives one only without it.
it.each([
  [[{ score: 15, format: 1 }], 'faults'],
  [[{ score: 14, format: 1 }], 'caution'],
  [[{ score: 14, format: 0 }], undefined],
  [[{ score: 5, format: 0 }], 'minor'],
  [[{ score: 5, format: 1 }], undefined],
  [[{ score: 1, format: 0 }], 'good'],
  [[{ score: 0, format: 0 }], undefined],
  [[], 'good'],
  [undefined, undefined],
])('marks the findings %j as %s, unless the system still settles', (findings, mark) => {
  const engine = engineIn('efficiency', 'info');
  Object.assign(engine.diagnostics, { multi_point_analysis: findings });
  // Has no effect yet, because the engine may not judge stability until the flag is set below. The
  // first expectation therefore still sees the findings.
  engine.diagnostics.system_wide.stability = 20;
  expect(statusMarkView(engine)).toBe(mark);
  engine.canRunStability = true;
  expect(statusMarkView(engine)).toBe('settling');
  // The engine is still unsettled here, so this also shows that the furnace mode is checked before
  // stability.
  engine.globalVars.mode = 'Gas Furnace';
  expect(statusMarkView(engine)).toBeUndefined();
});

it.each(['PSIG', 'PSIA', 'kPa', 'MPa'] as const)(
  'a furnace is read on the same scales with pressures in %s',
  (unit) => {
    const engine = engineIn('Gas Furnace', 'info_heating');
    engine.globalVars.units.pressurece_units = unit;
    engine.active_heating_stage_or_cell = '_cell_2';
    // The plain reading is 0 and must be passed over for that of cell 2.
    Object.assign(engine.data_heating, { coaf: 0, coaf_cell_2: 120, efficiency_gcv_cell_2: 75 });
    engine.updatePoints();
    const { left, right } = topDialsView(engine);
    expect([left.scale, right.scale]).toEqual([
      ['0', '240'],
      ['50', '100'],
    ]);
    // 120 of 240 ppm and 75 between 50 and 100 are both halfway, so each needle stands at -230 +
    // 280 / 2 = -90.
    expect([left.needle.angle, right.needle.angle]).toEqual([-90, -90]);
  },
);

it('takes markup apart without letting any through', () => {
  expect(richText('H<sub>2</sub>O<br>&deg;F')).toEqual([
    [{ text: 'H' }, { text: '2', place: 'sub' }, { text: 'O' }],
    [{ text: '\u00B0F' }],
  ]);
  // Entities are decoded after the tags have been split off, so an escaped tag comes out as
  // visible text. A lone angle bracket stays, and a tag without a meaning here is dropped, which
  // leaves the space before it.
  expect(plainText(richText('&lt;b&gt;5 < 6 <img src=x onerror=alert(1)>'))).toBe('<b>5 < 6 ');
});

// With no findings at all the mark would be "good"; steps 28 and 38 have to withhold it, steps 24
// and 40 don't.
it.each([
  [28, undefined],
  [38, undefined],
  [24, 'good'],
  [40, 'good'],
])('promises no sound system while the guided charge wants something done: step %s', (step, mark) => {
  const engine = engineIn('efficiency', 'info');
  Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: step });
  // An empty list, not a missing one: without a list there would be no mark at any step.
  engine.diagnostics.multi_point_analysis = [];
  expect(statusMarkView(engine)).toBe(mark);
});
