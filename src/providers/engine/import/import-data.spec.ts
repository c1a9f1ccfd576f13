/*
 * Feeds hand-built documents to `engine.importData` and reads back what lands in `engine.data` for
 * cooling, `engine.data_heating` for flue gas, and in the source marks and flags beside them.
 * `channel` and `flue` build the two shapes of a reading. A test builds its own engine, so nothing
 * carries over between tests, whereas several imports within one test show what a later document
 * does to an earlier one. State such as the circuit, the firing stage or the capture side must be
 * set before the import, because the import picks its keys by it.
 */
import { describe, expect, it, vi } from 'vitest';
import { createEngine } from '../create-engine';
import { takeEntries } from '../equipment/active-system';
import { SilentDialogs } from '../stand-ins';
import type { AnalyzerTest } from './analyzer-code';

/**
 * Without a place the `additionalData` key is left out, not set to undefined, so the channel has
 * to be recognised by its name or unit.
 */
const channel = (name: string, unit: string, value: unknown, place?: string) => ({
  type: { name },
  unit: { name: unit },
  values: [{ value, ...(place && { additionalData: [{ description: place }] }) }],
});
/**
 * Flue gas names its quantity in `type.description`, not in `type.name`, and has no unit here; the
 * metric cases spread one in.
 */
const flue = (description: string, value: unknown) => ({ type: { description }, values: [{ value }] });

describe('documents of instrument apps', () => {
  it('takes a manifold with its refrigerant', () => {
    const { engine } = createEngine();
    // T1 comes as text and must end up as the number 51.5.
    engine.importData({
      device: { name: 'testo 557' },
      channels: [channel('LP', 'psi', 68), channel('HP', 'psi', 600), channel('T1', '°F', '51.5')],
      properties: [{ name: 'refrigerant', description: 'R22' }],
    });
    const { pressure_evaporator, pressure_condenser, temperature_suction_line_condenser } = engine.data;
    // 600 psig is an open line.
    expect([pressure_evaporator, pressure_condenser, temperature_suction_line_condenser]).toEqual([68, null, 51.5]);
    // The source is written although 600 was refused as a value: the row is still handed on, with
    // nothing in it.
    expect(engine.source.pressure_condenser).toBe('Testo');
    expect(engine.refrigerant.name).toBe('R22');
    expect(engine.testoActive557).toBe(true);
  });

  // Neighbouring channels carry different numbers, so two swapped keys would show. In the flue gas
  // row the value is 61 plus the position, from FT at 61 to Draught at 71. The probes come as a
  // list of devices, the manifold as a single one.
  it.each<[device: object, channels: object[], isFlueGas: boolean, readings: object]>([
    [
      { name: 'testo 550' },
      [channel('LP', 'psi', 61), channel('HP', 'psi', 62), channel('T1', '°F', 63), channel('T2', '°F', 64)],
      false,
      {
        pressure_evaporator: 61,
        pressure_condenser: 62,
        temperature_suction_line_condenser: 63,
        temperature_liquid_line: 64,
      },
    ],
    [
      [{ name: 'testo 605i', serial: '1' }],
      [
        channel('a', '%RH', 61, 'Return air'),
        channel('a', '°F', 62, 'Return air'),
        channel('b', '%RH', 63, 'Supply air'),
        channel('b', '°F', 54, 'Supply air'),
      ],
      false,
      {
        relative_humidity_entering: 61,
        temperature_entering_dry_bulb: 62,
        relative_humidity_leaving: 63,
        temperature_leaving_dry_bulb: 54,
      },
    ],
    [
      {},
      ['FT', 'O2', 'CO', 'uCO', 'Δp', 'Effg', 'ExAir', 'CO2', 'AmbCO', 'AT', 'Draught'].map((name, at) =>
        flue(name, 61 + at),
      ),
      true,
      {
        temperature_stack: 61,
        o2: 62,
        coaf: 63,
        co: 64,
        pressure_static_total_external: 65,
        efficiency_gcv: 66,
        excess_air: 67,
        co2: 68,
        co_ambient: 69,
        temperature_air: 70,
        draft: 71,
      },
    ],
  ])('each channel of %o feeds its own reading', (device, channels, isFlueGas, readings) => {
    const { engine } = createEngine();
    // Spreading `false` adds nothing, so a `type` exists only in the flue gas cases, and that
    // alone sends the channels to the heating side.
    engine.importData({ device, channels, properties: [], ...(isFlueGas && { type: { name: 'Flue Gas' } }) });
    // A partial match, since the calculations after an import may fill in further values.
    expect(isFlueGas ? engine.data_heating : engine.data).toMatchObject(readings);
  });

  // Limits apply after the conversion: 4 MPa is about 580 psi and is dropped as an open line,
  // though the bare 4 would pass. 4.5 bar gives 65.3 psi, and 0 °C must survive as 32 °F. The unit
  // `at` is not in the table of metric units, so its 4.5 stays as it is.
  it.each<[device: object, channels: object[], isFlueGas: boolean, readings: object]>([
    [
      { name: 'testo 550' },
      [channel('LP', 'bar', 4.5), channel('HP', 'kPa', '2400'), channel('T1', 'Â°C', 0), channel('T2', '°C', 35)],
      false,
      {
        pressure_evaporator: 65.3,
        pressure_condenser: 348.1,
        temperature_suction_line_condenser: 32,
        temperature_liquid_line: 95,
      },
    ],
    // An open line, and a unit that nobody knows.
    [
      { name: 'testo 557' },
      [channel('HP', 'MPa', 4), channel('LP', 'at', 4.5)],
      false,
      { pressure_condenser: null, pressure_evaporator: 4.5 },
    ],
    [
      {},
      [
        { ...flue('FT', 180), unit: { name: '°C' } },
        { ...flue('AT', -5), unit: { name: '°C' } },
        { ...flue('Draught', -5), unit: { name: 'Pa' } },
        { ...flue('Δp', 0.5), unit: { name: 'mbar' } },
        { ...flue('O2', 6), unit: { name: '%' } },
      ],
      true,
      {
        temperature_stack: 356,
        temperature_air: 23,
        draft: -0.02,
        pressure_static_total_external: 0.2,
        o2: 6,
      },
    ],
  ])('converts metric channels of %o', (device, channels, isFlueGas, readings) => {
    const { engine } = createEngine();
    engine.importData({ device, channels, properties: [], ...(isFlueGas && { type: { name: 'Flue Gas' } }) });
    const data: Partial<Record<string, unknown>> = isFlueGas ? engine.data_heating : engine.data;
    // One decimal means within 0.05, enough for rounded expectations such as 348.1 for 2400 kPa. A
    // refused reading may be null or undefined, and both count as empty.
    for (const [key, value] of Object.entries(readings))
      if (typeof value === 'number') expect(data[key], key).toBeCloseTo(value, 1);
      else expect(data[key] ?? null, key).toBeNull();
  });

  // `R-407C` is found in the refrigerant table despite its hyphen. `Mix 7` is not, so the user is
  // told and the gauges keep R22.
  it.each([
    ['R-407C', 'R407C', false],
    ['Mix 7', 'R22', true],
  ])('a document that names %s leaves the gauges at %s', (description, expected, asks) => {
    const { engine } = createEngine();
    engine.makeRefrigerantActive('R22');
    // The spy has to be in place before the import, which tells the user while it runs.
    const tell = vi.spyOn(engine.collaborators.dialogs, 'tell');
    engine.importData({ channels: [], properties: [{ name: 'refrigerant', description }] });
    expect([engine.refrigerant.name, tell.mock.calls.length > 0]).toEqual([expected, asks]);
    // The system's record does not bring back another one.
    if (!asks) takeEntries(engine);
    // This holds because the import also writes the refrigerant to the equipment, from which
    // `takeEntries` would otherwise fetch the earlier one.
    expect(engine.refrigerant.name).toBe(expected);
  });

  it('tells probes apart by place, unit and serial number, also in texts that were read byte by byte', () => {
    const { engine } = createEngine();
    // The last three digits of serial 0042123 name the channel `123`, which has no place and so
    // counts as outdoor air. The two channels named `a` differ only in their unit. The garbled
    // units must be mended before they are compared with `°F` and `inH₂O`.
    engine.importData({
      device: [
        { name: 'testo 605i', serial: '1' },
        { name: 'testo 905i', serial: '0042123' },
      ],
      channels: [
        channel('a', 'Â°F', 75, 'Return air'),
        channel('a', '%RH', 50, 'Return air'),
        channel('123', '°F', 95),
        channel('b', 'inH\u00e2\u0082\u0082O', 0.5, 'P current'),
      ],
      properties: [],
    });
    expect(engine.data).toMatchObject({
      temperature_entering_dry_bulb: 75,
      relative_humidity_entering: 50,
      temperature_outdoor_dry_bulb: 95,
      pressure_static_total_external: 0.5,
    });
  });

  it('gives a power to the side that was measured, or asks', async () => {
    const ask = vi.fn(async () => 'Air Handler / Fan');
    // Only `ask` is replaced; the other dialogs stay silent.
    const { engine } = createEngine({ dialogs: Object.assign(new SilentDialogs(), { ask }) as never });
    // The channel name equals the last three characters of the serial number, which marks it as
    // one of the clamp meter.
    const power = (watts: number, unit = 'kW', further?: string) => ({
      device: [{ name: 'testo 770-3', serial: '999' }],
      channels: [channel('999', unit, watts, further)],
      properties: [],
    });
    engine.activeElectricalCapture = 'condenser';
    engine.importData(power(1.2));
    expect(engine.data.power_condenser).toBe(1200);
    // The capture side is used up by one reading, so the next import has no side and must ask.
    expect([engine.electrical_capture_type, engine.activeElectricalCapture]).toEqual(['Power', undefined]);
    takeEntries(engine);
    expect(engine.data.power_condenser).toBe(1200);
    // Here the unit is empty and `kW` stands in the additional description, yet 0.4 must still
    // become 400 W.
    engine.importData(power(0.4, '', 'kW'));
    // The answer arrives after `importData` has returned, hence the wait. The total is 1200 + 400
    // = 1600 W.
    await vi.waitFor(() => expect(engine.data).toMatchObject({ power_ahu: 400, power_total: 1600 }));
  });

  it('a power of one load leaves what volts and amperes say of the other', () => {
    const { engine } = createEngine();
    // 120 V × 4 A × 0.95 gives the 456 W expected below, and 456 + 2100 = 2556 W in total.
    Object.assign(engine.data, { voltage_l1_ahu: 120, amperage_l1_ahu: 4, power_factor_ahu: 0.95 });
    engine.activeElectricalCapture = 'condenser';
    engine.importData({
      device: [{ name: 'testo 770-3', serial: '999' }],
      channels: [channel('999', 'kW', 2.1)],
      properties: [],
    });
    takeEntries(engine);
    expect(engine.data).toMatchObject({ power_ahu: 456, power_condenser: 2100, power_total: 2556 });
  });

  it('gauges read the refrigerant circuit on the screen', () => {
    const { engine } = createEngine();
    Object.assign(engine.data, { pressure_evaporator: 120, temperature_outdoor_dry_bulb: 90 });
    // The circuit number picks the key, so the 68 goes to `pressure_evaporator2` and the 120 of
    // the first circuit stays.
    engine.circuit_number = 2;
    engine.importData({ device: { name: 'testo 557' }, channels: [channel('LP', 'psi', 68)], properties: [] });
    expect(engine.data).toMatchObject({ pressure_evaporator: 120, pressure_evaporator2: 68 });
  });

  // The last number tells whether earlier airflow remains in the total: with 2 the grills' own 300
  // + 200 = 500 is subtracted before the check, with 1 nothing is. The marked grill's 500 is
  // replaced, not added to.
  it.each([
    ['one grill without an airflow', [[undefined, false]], 1],
    [
      'a marked grill beside an empty one',
      [
        [500, true],
        [undefined, false],
      ],
      1,
    ],
    [
      'two grills that both have theirs',
      [
        [300, false],
        [200, false],
      ],
      2,
    ],
  ] as [string, [number | undefined, boolean][], number][])('adds a hood reading to %s', (_, grills, share) => {
    const { engine } = createEngine();
    engine.grills = grills.map(([airflow, grillToFill]) => ({ airflow, grillToFill }));
    // Hood channels are told apart by unit alone, so their names may be empty. They are gathered
    // first and taken together after the last one.
    engine.importData({
      device: { name: 'testo 420' },
      channels: [channel('', 'cfm', 500), channel('', '°F', 70), channel('', '%RH', 50)],
      properties: [],
    });
    // Air of 70 °F is a little lighter than standard air.
    const standard = Number(engine.data.airflow) - (share === 2 ? 500 : 0);
    expect(standard).toBeGreaterThan(480);
    expect(standard).toBeLessThan(500);
  });

  it('writes flue gas under the stage on the screen, except what is captured or has a source', () => {
    const { engine } = createEngine();
    engine.active_heating_stage_or_cell = '_low_fire';
    // Captured without a value, so the stack temperature must stay undefined although the document
    // holds 200.
    engine.captureMeasurement('temperature_stack_low_fire', true);
    engine.source_heating.coaf_low_fire = 'Bacharach';
    // `constructor` is a name that plain objects inherit, so looking it up carelessly would find
    // something. The 0 of uCO is a real reading and must be kept.
    engine.importData({
      type: { name: 'Flue Gas' },
      channels: [flue('O₂', 6.5), flue('FT', 200), flue('CO', 30), flue('uCO', 0), flue('constructor', 1)],
      properties: [],
    });
    const { o2_low_fire, temperature_stack_low_fire, coaf_low_fire, co_low_fire } = engine.data_heating;
    expect([o2_low_fire, temperature_stack_low_fire, coaf_low_fire, co_low_fire]).toEqual([
      6.5,
      undefined,
      undefined,
      0,
    ]);
  });

  it('the flue gas of a cell is its own, the draft beside it that of the appliance', () => {
    const { engine } = createEngine();
    engine.active_heating_stage_or_cell = '_cell_3';
    engine.importData({
      type: { name: 'Flue Gas' },
      channels: [flue('O₂', 6.5), flue('Draught', -0.02)],
      properties: [],
    });
    // The oxygen key gets the suffix of the cell, while the draft is stored without one.
    expect(engine.data_heating).toMatchObject({ o2_cell_3: 6.5, draft: -0.02 });
  });

  // An empty channel list is not what rules a document out: the refrigerant test imports one
  // beside a list of properties, and it is taken.
  it.each([null, 'text', {}, { channels: [] }, { channels: {}, properties: {} }])('ignores %j', (document) => {
    const { engine } = createEngine();
    const pass = vi.spyOn(engine, 'runCalculations');
    engine.importData(document);
    expect(pass).not.toHaveBeenCalled();
  });

  it('ignores missing parts of a document', () => {
    const { engine } = createEngine();
    // The holes sit at different depths: a missing channel, a missing field, a number in place of
    // an object or list, an empty value, and a unit name that is no text.
    const holes = [
      null,
      {},
      { type: 1, values: 2 },
      { values: [null] },
      { unit: { name: 5 }, values: [{ additionalData: {} }] },
    ];
    expect(() => engine.importData({ device: [null], channels: holes, properties: [null, {}] })).not.toThrow();
  });
});

describe('a newer document', () => {
  const burnt = (...readings: [string, number][]) => ({
    type: { name: 'Flue Gas' },
    channels: readings.map(([name, value]) => flue(name, value)),
    properties: [],
  });
  const GOOD = burnt(['O2', 6.5], ['uCO', 25], ['CO', 35], ['CO2', 8.2], ['Effg', 81], ['ExAir', 41]);

  it('of a flue gas replaces all of the one before, or nothing if that was captured', () => {
    const { engine } = createEngine();
    const tell = vi.spyOn(engine.collaborators.dialogs, 'tell');
    // With the efficiency of 81 % in the document, this input gives the output of 81,000 checked
    // after the import.
    engine.data_heating.gas_input = 100_000;
    engine.importData(GOOD);
    expect(engine.data_heating.gas_output).toBe(81_000);
    // Not a reading of either document, so it must outlast the second import.
    engine.data_heating.dew_point = 120;
    // CO2, efficiency and excess air are absent here and must be cleared, or the results would mix
    // two tests.
    engine.importData(burnt(['uCO', 800], ['CO', 980], ['O₂', 3.8]));
    const { data_heating: data } = engine;
    expect([data.co, data.coaf, data.o2, data.co2, data.efficiency_gcv, data.excess_air, data.dew_point]).toEqual([
      800,
      980,
      3.8,
      undefined,
      undefined,
      undefined,
      120,
    ]);
    expect(tell).not.toHaveBeenCalled();
    // Two captured values are enough to keep the whole earlier test: `co` is not captured, yet it
    // stays 800 too.
    data.coaf_captured = data.o2_captured = 1;
    engine.importData(GOOD);
    expect([data.co, data.coaf, data.o2]).toEqual([800, 980, 3.8]);
    expect(tell).toHaveBeenCalledOnce();
    // A scan overrides captured values, unlike an import. `---` is no number, so `coaf` ends up
    // empty instead of keeping 980, and the others are stored as the text they came in.
    engine.decodedDataController({ ...({} as AnalyzerTest), co: '7', o2: '5', coaf: '---' });
    expect([data.co, data.coaf, data.o2]).toEqual(['7', undefined, '5']);
  });

  it('of a hood replaces the reading of a single grill', () => {
    const { engine } = createEngine();
    const hood = (cfm: number) => ({
      device: { name: 'testo 420' },
      channels: [channel('', 'cfm', cfm), channel('', '°F', 70), channel('', '%RH', 50)],
      properties: [],
    });
    engine.importData(hood(380));
    const first = Number(engine.data.airflow);
    engine.importData(hood(385));
    // Comparing with the first result cancels the density correction. Had the reading been added,
    // the ratio would be 765 / 380.
    expect(Number(engine.data.airflow) / first).toBeCloseTo(385 / 380, 6);
    // An empty second grill changes the rule: the next 380 fills it and joins the 385, which makes
    // 765.
    engine.grills.push({ airflow: null, grillToFill: false });
    engine.importData(hood(380));
    expect(Number(engine.data.airflow) / first).toBeCloseTo(765 / 380, 6);
    // Only now the phone has learnt how high the house stands.
    engine.data.pressure_atmospheric = 12.1;
    engine.runCalculations();
    // The correction must apply to readings taken earlier. One decimal is enough because the
    // density of moist air follows the pressure only roughly.
    expect(Number(engine.data.airflow) / first).toBeCloseTo((765 / 380) * (12.1 / 14.696), 1);
    // The grills have to be corrected along with the total, or their sum would drift from it.
    expect(engine.grills.reduce((sum, { airflow }) => sum + Number(airflow), 0)).toBeCloseTo(
      Number(engine.data.airflow),
      6,
    );
  });

  it('with a humidity replaces a typed wet bulb', () => {
    const { engine } = createEngine();
    Object.assign(engine.data, { temperature_entering_dry_bulb: 75, temperature_entering_wet_bulb: 70 });
    // Marks the humidity as derived from the typed wet bulb. The import turns this around, so that
    // the wet bulb follows from the humidity.
    engine.data.calculated = { relative_humidity_entering: true };
    engine.importData({ device: {}, channels: [channel('a', '%RH', 50, 'Return air')], properties: [] });
    expect(engine.data.relative_humidity_entering).toBe(50);
    // Air of 75 °F at 50 % has a wet bulb of about 62.5 °F, so the typed 70 is gone.
    expect(engine.data.temperature_entering_wet_bulb).toBeCloseTo(62.5, 0);
  });
});
