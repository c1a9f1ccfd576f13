/*
 * Checks the furnace rows and their buttons without rendering the page. Typed entries pass through
 * `FurnaceReading` into a fresh engine, and the tests look at what lands in its data and source
 * labels. The analyzer tests use a simulated Caldrix on a bench under fake timers, where time
 * moves only when a test advances it. Buttons are worked out again at each look, because what is
 * offered depends on the stage, the labels and the running test at that moment.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBench } from '../../../../../local/instruments/bench';
import { UnitText } from '../../../../components/entries/unit-text';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { HeatingData, HeatingSource } from '../../../../providers/engine/state/families';
import type { HeatingKey, StageSuffix } from '../../../../providers/engine/state/heating-keys';
import { UNIT_CHOICES } from '../../../../providers/global-vars/unit-settings';
import { AnalyzerTests } from './analyzer-tests';
import { FurnaceReading, heatingFamily } from './furnace-reading';
import { AMBIENT_ROWS, PRESSURE_ROWS, TEMPERATURE_ROWS, type FurnaceRow } from './furnace-rows';

/**
 * The keys must differ across the three lists, as `pageOf` files the readings by key.
 */
const ROWS = [...AMBIENT_ROWS, ...TEMPERATURE_ROWS, ...PRESSURE_ROWS];

/** The page without its screen. */
function pageOf({ engine, globals: vars }: ReturnType<typeof createEngine>) {
  const page = { engine, vars, entries: {}, family: heatingFamily };
  const readings = new Map(ROWS.map((row) => [row.key, new FurnaceReading(page, row)]));
  // Asks for `shown` on every call, so a stage changed between two calls counts.
  const at = (key: FurnaceRow['key']) => readings.get(key)!.shown;
  /** As an entry does it: a text that was only touched is not handed on. */
  const type = (key: FurnaceRow['key'], value?: number | null) => {
    // Undefined means the entry was only touched, and nothing is saved. Null is saved, as an
    // emptied entry. Leaving follows in both cases, which sets off the row's follow-up
    // calculation.
    if (value !== undefined) at(key).saveData(value);
    at(key).leave();
  };
  return { engine, data: engine.data_heating, source: engine.source_heating, at, type };
}
/**
 * Puts the values straight into the engine, so no follow-up runs on them: a given `gas_input`
 * stands as it is until an entry is left.
 */
const open = (data: HeatingData = {}, source: HeatingSource = {}, stage: StageSuffix = '') => {
  const made = createEngine();
  Object.assign(made.engine.data_heating, data);
  Object.assign(made.engine.source_heating, source);
  made.engine.active_heating_stage_or_cell = stage;
  return pageOf(made);
};

it('shows again what was typed, in every unit', () => {
  const { engine, globals } = createEngine();
  for (const unit of UNIT_CHOICES.static_pressure_units) {
    globals.units.static_pressure_units = unit;
    const text = new UnitText(engine, 'pressurestatic2');
    // A pascal is too little to be split.
    const decimals = unit === 'Pa' ? 0 : 2;
    // The step is 0.01, or 1 for pascals. `toFixed` drops the drift that repeated adding builds
    // up, and comparing numbers lets "3.5" pass for "3.50".
    for (let entry = -2; entry < 9; entry += 10 ** -decimals)
      expect(Number(text.toEntry(text.toInternal(entry.toFixed(decimals))))).toBe(Number(entry.toFixed(decimals)));
  }
  globals.units.temperature = 'C';
  const text = new UnitText(engine, 'temperature1');
  // Here the text itself must come back, trailing zero included.
  for (let entry = -30; entry < 90; entry += 0.1)
    expect(text.toEntry(text.toInternal(entry.toFixed(1)))).toBe(entry.toFixed(1));
});

describe('typed readings', () => {
  it('an entry that is only touched keeps its value, and what follows from it is worked out', () => {
    // 0.1234 has more decimals than the row's entry takes. Were the touched text saved, the stored
    // value would be rounded and the total would no longer be exactly 0.1234 + 0.3.
    const { data, type } = open({ pressure_static_return_external: 0.1234, pressure_static_supply_external: 0.3 });
    type('pressure_static_return_external');
    expect(data).toMatchObject({
      pressure_static_return_external: 0.1234,
      pressure_static_total_external: 0.1234 + 0.3,
    });
  });

  it('each stage has its own values; a cell has those of the first', () => {
    // The first stage starts with a return of 68 and no supply; the low fire starts with neither.
    const page = open({ temperature_return: 68, gas_input: 80_000, efficiency_gcv: 81 }, {}, '_low_fire');
    page.type('temperature_return', 70);
    page.type('temperature_supply', 100);
    page.engine.active_heating_stage_or_cell = '_cell_3';
    page.type('temperature_supply', 122);
    // Low fire: 100 − 70 = 30. The cell writes to the first stage, where the return is still 68:
    // 122 − 68 = 54.
    expect(page.data).toMatchObject({ temperature_rise_low_fire: 30, temperature_rise: 54 });
    // What it makes of its gas, carried at that difference.
    expect(page.data.airflow).toBeCloseTo(64_800 / (1.08 * 54), 0);
    // 81 % of 80,000 is the 64,800 above, and divided by 1.08 × 54 = 58.32 it gives about 1,111.
    // Emptying the return then takes back the first stage's rise and leaves the low fire's alone.
    page.type('temperature_return', null);
    expect(page.data).toMatchObject({ temperature_rise_low_fire: 30, temperature_rise: null });
  });

  it('a calculated duct pressure is taken back with its input, and its entry returns as it was', () => {
    const { data, at, type } = open({}, {}, '_low_fire');
    type('pressure_static_total_external', 0.8);
    type('pressure_static_return_external', 0.3);
    // 0.8 − 0.3 = 0.5 is filled in as the third pressure, and its entry is locked for as long as
    // it is calculated.
    expect(data.pressure_static_supply_external_low_fire).toBeCloseTo(0.5);
    expect(at('pressure_static_supply_external')).toMatchObject({ readOnly: true, calculated: true });
    type('pressure_static_return_external', null);
    expect(at('pressure_static_supply_external')).toMatchObject({ readOnly: false, value: undefined });
    // The key without a suffix belongs to the first stage, which must stay untouched by all of
    // this.
    expect(data.pressure_static_supply_external).toBeUndefined();
  });

  // Each case gives the stage, what is already there, the typed pressure and the keys to check.
  // The gas input follows the square root of the pressure ratio: 100,000 × √(3.2 / 3.5) ≈
  // 95,618.29, and at low fire 100,000 × √(1.7 / 3.5) ≈ 69,693.21. In the third case both steps
  // are captured, so 1.7 goes to the low fire even though the stage is the first.
  it.each<[string, StageSuffix, HeatingData, number, HeatingData]>([
    ['before', '', {}, 3.5, { pressure_manifold_before: 3.5, gas_input: 100_000 }],
    [
      'after',
      '',
      { pressure_manifold_before_captured: true, pressure_manifold_before: 3.5 },
      3.2,
      { pressure_manifold_after: 3.2, gas_input: 95_618.29 },
    ],
    [
      'the last, where only one fire burns',
      '',
      {
        pressure_manifold_before_captured: true,
        pressure_manifold_after_captured: true,
        pressure_manifold_after: 3.5,
      },
      1.7,
      { pressure_manifold_after: 3.5, gas_input: 100_000, pressure_manifold_low_fire: 1.7 },
    ],
    [
      'low fire',
      '_low_fire',
      { pressure_manifold: 3.5, pressure_manifold_before: 3.5 },
      1.7,
      {
        pressure_manifold: 3.5,
        pressure_manifold_before: 3.5,
        gas_input: 100_000,
        pressure_manifold_low_fire: 1.7,
        gas_input_low_fire: 69_693.21,
      },
    ],
  ])('a manifold pressure goes to the open step of its fire: %s', (_step, stage, marks, pressure, expected) => {
    const { data, type } = open({ gas_input_before: 100_000, gas_input: 100_000, ...marks }, {}, stage);
    type('pressure_manifold', pressure);
    // Only the listed keys are compared, to two decimals; a case says nothing about others that
    // change.
    for (const [key, value] of Object.entries(expected)) expect(data[key as HeatingKey]).toBeCloseTo(Number(value), 2);
  });
});

describe('with an analyzer', () => {
  // The async form also lets promises settle between the timers, which the simulated connection
  // depends on.
  const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // Gives a page with a connected analyzer that has had six seconds to settle, at the stage asked
  // for. Power comes before connecting.
  async function connected(stage: StageSuffix = '') {
    const bench = createBench();
    await bench.bluetooth.loaded;
    bench.simulation.power('Caldrix analyzer');
    const page = pageOf(bench);
    page.engine.active_heating_stage_or_cell = stage;
    // The promise is kept and awaited only after the loop. The clock stands still unless `after`
    // moves it, so the loop pushes it on in steps of 50 ms until the connection is there.
    const connecting = bench.bluetooth.connect({ id: 'CALDRIX', type: 'Caldrix Combustion Analyzer' });
    while (!bench.caldrix.connected) await after(50);
    await connecting;
    await after(6_000);
    const tests = new AnalyzerTests(bench.caldrix, page.engine);
    const needs = { ...page, tests, toMainScreen: () => undefined };
    // Calls the row's function anew each time; a button kept from an earlier call would act on the
    // state it was made for.
    const buttons = (key: FurnaceRow['key']) => ROWS.find((row) => row.key === key)?.buttons?.(needs) ?? [];
    return {
      ...page,
      tests,
      press: (key: string) => bench.simulation.world.instruments.find(({ id }) => id === 'CALDRIX')!.keys![key](),
      drop: () => bench.simulation.power('Caldrix analyzer', false),
      offered: (key: FurnaceRow['key']) => buttons(key).map(({ text }) => text),
      /** Then the analyzer has had time for its next readings. */
      tap: async (key: FurnaceRow['key'], text: string) => {
        // Throws if the button isn't offered, so each tap also checks that it is there.
        buttons(key)
          .find((button) => button.text === text)!
          .act();
        await after(6_000);
      },
    };
  }

  // The last column is where the value must land: the low fire adds its suffix, while a cell
  // writes to the first stage's key.
  it.each<[FurnaceRow['key'], StageSuffix, HeatingKey]>([
    ['pressure_fuel', '', 'pressure_fuel'],
    ['draft', '', 'draft'],
    ['draft', '_low_fire', 'draft_low_fire'],
    ['draft_induced', '_low_fire', 'draft_induced_low_fire'],
    ['pressure_caz', '_cell_2', 'pressure_caz'],
    ['pressure_static_total_external', '', 'pressure_static_total_external'],
    ['pressure_static_total_external', '_low_fire', 'pressure_static_total_external_low_fire'],
  ])('%s at the stage "%s" is measured, held and given free', async (row, stage, key) => {
    const { data, source, at, offered, tap } = await connected(stage);
    // The total at high fire follows from two other pressures.
    if (stage === '_low_fire') source.pressure_static_total_external = 'Calculated';
    // With "Calculated" on the first stage, `sourceOf` turns to the low fire's own label. That is
    // still empty, so the test can be started; going by the first label would offer no button at
    // all.
    expect(offered(row)).toEqual(['Activate']);
    await tap(row, 'Activate');
    expect(offered(row)).toEqual(['Capture', 'Deactivate']);
    expect(at(row)).toMatchObject({ key, readOnly: true, source: 'Caldrix' });
    // Kept to show that the capture holds: six more seconds of the analyzer's time must not move
    // the value.
    const measured = data[key];
    expect(measured).not.toBeNull();

    await tap(row, 'Capture');
    expect(offered(row)).toEqual(['Clear']);
    expect(data[key]).toBe(measured);
    await tap(row, 'Clear');
    // Clearing removes the label along with the value, and a row without a label offers its test
    // again.
    expect([data[key], source[key], offered(row)]).toEqual([null, null, ['Activate']]);
  });

  // The last column differs by the kind of row. The ambient CO can be measured again or cleared at
  // once, the others with "Clear" count as held because the analyzer's label stands on a reading
  // whose test has ended, and the manifold pressure offers a new test.
  it.each<[FurnaceRow['key'], string, HeatingKey, string[]]>([
    ['co_ambient', 'ambient', 'co_ambient', ['Activate', 'Clear']],
    ['temperature_rise', 'temperature', 'temperature_supply', ['Clear']],
    ['pressure_fuel', 'pressure', 'pressure_fuel', ['Clear']],
    ['pressure_manifold', 'pressure', 'pressure_manifold', ['Activate']],
    ['pressure_caz', 'pressure', 'pressure_caz', ['Clear']],
  ])('%s stays as it was submitted, whatever the analyzer is put on then', async (row, group, key, then) => {
    const { data, engine, offered, press, tap, tests } = await connected();
    await tap(row, 'Activate');
    const submitted = data[key];
    // Without this the last comparison could pass with two missing values.
    expect(submitted).toBeTruthy();
    // Another page's readings don't end this test.
    tests.endSubmitted('electrical_gas_measurements');
    await after(6_000);
    expect(engine.active_heating_mode).toBeTruthy();
    tests.endSubmitted(`${group}_measurements`);
    await after(2_000);
    // Switches the instrument itself to another quantity. If the ended test still listened, the
    // submitted value would change within the next six seconds.
    press('Manifold 1.7 inH2O');
    await after(6_000);
    expect([data[key], offered(row)]).toEqual([submitted, then]);
  });

  it('a test that has measured nothing yet goes on when the page is submitted', async () => {
    const { data, tests } = await connected();
    // Starts the test directly, since `tap` would wait six seconds and the first reading would be
    // in. After 1.1 seconds there is none yet.
    tests.activatePressure('co');
    await after(1_100);
    tests.endSubmitted('ambient_measurements');
    await after(6_000);
    expect(data.co_ambient).toBe(9);
  });

  it('the temperatures come from one test, which ends with the capture of their difference', async () => {
    const { data, engine, offered, tap } = await connected();
    expect(offered('temperature_rise')).toEqual(['Activate']);
    await tap('temperature_rise', 'Activate');
    // The simulated supply is 126.1 and the return 70, so the rise is 56.1.
    expect(data.temperature_rise).toBeCloseTo(126.1 - 70, 1);
    expect(offered('temperature_rise')).toEqual(['Capture']);
    await tap('temperature_rise', 'Capture');
    // The capture of the rise stops the shared test before it sets the mark.
    expect(engine.active_heating_mode).toBeUndefined();
    await tap('temperature_rise', 'Clear');
    // "Clear" on the rise also empties supply and return, because both carry the analyzer's label.
    expect(data).toMatchObject({ temperature_rise: null, temperature_supply: null, temperature_return: null });
    expect(offered('temperature_rise')).toEqual(['Activate']);
  });

  it('measures the low fire after the high fire has been captured', async () => {
    const { data, engine, offered, tap } = await connected();
    const rows = ['draft', 'temperature_rise'] as const;
    for (const row of rows) {
      await tap(row, 'Activate');
      await tap(row, 'Capture');
    }
    // The high fire's values, to show at the end that measuring the low fire has not written over
    // them.
    const first = { draft: data.draft, temperature_rise: data.temperature_rise };
    engine.active_heating_stage_or_cell = '_low_fire';
    for (const row of rows) {
      // The analyzer's label on the high fire doesn't count here; otherwise the rows would offer
      // to capture or clear instead of starting a test.
      expect(offered(row)).toEqual(['Activate']);
      await tap(row, 'Activate');
      await tap(row, 'Capture');
      // The simulated flue and air don't change between the stages, so both must read the same.
      expect(data[`${row}_low_fire`]).toBe(first[row]);
    }
    expect(data).toMatchObject(first);
  });

  it('the ambient CO stays when its test ends, and a lost analyzer offers nothing that needs it', async () => {
    const { data, at, offered, tap, drop } = await connected();
    await tap('co_ambient', 'Activate');
    expect(offered('co_ambient')).toEqual(['Deactivate', 'Capture']);
    await tap('co_ambient', 'Capture');
    // "Capture" only ends this test and sets no mark, which is why "Activate" is back beside
    // "Clear".
    expect([data.co_ambient, offered('co_ambient')]).toEqual([9, ['Activate', 'Clear']]);
    drop();
    await after(1_000);
    // Starting a test needs a connection; clearing what was measured does not.
    expect(offered('co_ambient')).toEqual(['Clear']);
    await tap('co_ambient', 'Clear');
    expect(at('co_ambient').readOnly).toBe(false);
  });

  it('the manifold pressure is captured elsewhere, while its test goes on', async () => {
    const { data, offered, tap } = await connected('_low_fire');
    await tap('pressure_manifold', 'Activate');
    expect(offered('pressure_manifold')).toEqual(['Deactivate', 'Capture from Main Screen']);
    await tap('pressure_manifold', 'Deactivate');
    // Deactivating leaves the last value standing, unlike at the draft or CAZ rows, where it
    // clears the reading.
    expect([data.pressure_manifold_low_fire, offered('pressure_manifold')]).toEqual([3.5, ['Activate']]);
  });
});

// Expected are the buttons of the supply, then of the rise. The supply needs a "Testo" label on
// the first stage; the rise needs labels on both ends there, of whatever probe, which is why
// "Fieldpiece" will do for the return. A label on the low fire alone offers nothing.
it.each<[StageSuffix, HeatingSource, string[][]]>([
  ['', { temperature_supply: 'Testo' }, [['Capture'], []]],
  // The first stage's probe decides, but the buttons belong to the stage on the screen.
  ['_low_fire', { temperature_supply: 'Testo', temperature_return: 'Fieldpiece' }, [['Capture'], ['Capture']]],
  ['_low_fire', { temperature_supply_low_fire: 'Testo' }, [[], []]],
  ['_cell_2', { temperature_supply: 'Testo', temperature_return: 'Testo' }, [['Capture'], ['Capture']]],
])('at the stage "%s" probes %o offer %o', (stage, source, expected) => {
  const { engine } = open({}, source, stage);
  // A disconnected analyzer keeps the test buttons away, so only the probes' own buttons can
  // appear.
  const tests = new AnalyzerTests({ connected: false } as never, engine);
  const offered = ['temperature_supply', 'temperature_rise'].map((key) =>
    TEMPERATURE_ROWS.find((row) => row.key === key)!.buttons!({ engine, tests, toMainScreen: () => undefined }),
  );
  expect(offered.map((buttons) => buttons.map(({ text }) => text))).toEqual(expected);
});

it('a manometer that reads the ducts at low fire first can be captured there', () => {
  const { engine } = open({}, { pressure_static_return_external_low_fire: 'Testo' }, '_low_fire');
  // Unlike the temperature probes, a duct row looks at the labels of both stages, so one on the
  // low fire alone is enough.
  const { buttons } = PRESSURE_ROWS.find(({ key }) => key === 'pressure_static_return_external')!;
  const tests = new AnalyzerTests({ connected: false } as never, engine);
  const [button] = buttons!({ engine, tests, toMainScreen: () => undefined });
  button.act();
  // The mark belongs to the stage on the screen, not to the first.
  expect(engine.data_heating.pressure_static_return_external_low_fire_captured).toBeTruthy();
});
