/*
 * Checks how electrical readings are named, shown, typed, captured and kept, from single functions
 * up to a simulated visit. Table tests give small hand-made states to the line, label and reading
 * functions. PowerCapture tests feed it decoded meter readings, capture them for a unit, then look
 * at the engine's data and at what the page would show. The last two groups run a simulated meter
 * on fake timers, so there the time has to be moved forward by hand before a reading arrives.
 * Captured or typed values have to survive, while live ones disappear with the meter.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { storeElectricalSettings } from '../../../providers/engine/equipment/electrical-settings';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { noResults } from '../../../providers/engine/state/live-readings';
import { heldReadings } from '../../../providers/engine/visit/gather-held';
import { captureTypes, CONFIGURATION } from './configuration';
import { ELECTRICAL_LINES, lineLabel, SECTIONS, wiringOf, type ElectricalLine } from './electrical-lines';
import { GuidedCapture } from './guided-capture';
import { PowerCapture } from './power-capture';
import { lineReading, meterReadings, powerReading, stepReading, writeReading } from './readings';

/**
 * Taken by position, so the tests need SECTIONS to keep the order fan, condensing unit, strip;
 * another order would send typed values to the wrong unit.
 */
const [FAN, UNIT, STRIP] = SECTIONS;
/**
 * The assertion hides a failed search: a misspelt key gives undefined here and fails only later,
 * in the function that receives it.
 */
const line = (toLine: string): ElectricalLine => ELECTRICAL_LINES.find((one) => one.toLine === toLine)!;
/**
 * Builds new objects on each call, because a capture writes into data and source. The given state
 * is spread last, so a test's own data replaces the empty one. The cast lets this partial engine
 * pass wherever a full one is asked for.
 */
const engineOf = (state: object = {}) =>
  ({ data: {}, source: {}, senders: { cooling: new Map() }, results: noResults(), ...state }) as never;

it('knows each key and step of the 18 lines', () => {
  // Compares six samples in any order. They pin what no single rule yields: the fan's ground key
  // has the unit before "ph_to_gnd", the strip's has it after. The strip also uses steps from 1
  // on, as the condensing unit does, while the fan's samples are steps 7 and 12.
  expect(ELECTRICAL_LINES.map(({ toLine, toGround, step }) => `${toLine} ${toGround} ${step}`)).toEqual(
    expect.arrayContaining([
      'voltage_l1_ahu voltage_l1_ahu_ph_to_gnd 7',
      'amperage_l3_ahu amperage_l3_ahu_ph_to_gnd 12',
      'voltage_l2 voltage_l2_ph_to_gnd 2',
      'amperage_l1 amperage_l1_ph_to_gnd 4',
      'voltage_l1_strip voltage_l1_ph_to_gnd_strip 1',
      'amperage_l3_strip amperage_l3_ph_to_gnd_strip 6',
    ]),
  );
  // The samples above would still match if a line were added or lost, so the total is pinned too.
  expect(ELECTRICAL_LINES).toHaveLength(18);
});

// The nominal voltage may come as a number or as text, and a missing one is labelled like 120 V.
// Capturing to ground changes the first label only for a single phase: the three-phase row at 240
// V still reads L1-L2.
it.each([
  ['Single', 'Phase to Ground', 120, 'Voltage L1-N', 'Voltage L2-GND', 'Amperage L1'],
  ['Single', 'Phase to Ground', '208', 'Voltage L1-GND', 'Voltage L2-GND', 'Amperage L1'],
  ['Single', 'Phase to Ground', null, 'Voltage L1-N', 'Voltage L2-GND', 'Amperage L1'],
  ['Single', 'Phase to Phase', 240, 'Voltage L1-L2', 'Voltage L2-GND', 'Amperage L1 or L2'],
  ['Three', 'Phase to Ground', 240, 'Voltage L1-L2', 'Voltage L2-L3', 'Amperage L1'],
  [null, 'Phase to Phase', 240, 'Voltage L1-L2', 'Voltage L2-L3', 'Amperage L1'],
])('names the lines of %s, %s, %s V', (phase, electrical_capture_type, voltage_nominal, ...labels) => {
  const wiring = wiringOf({ phase, electrical_capture_type, voltage_nominal } as never, 'condenser');
  expect(['voltage_l1', 'voltage_l2', 'amperage_l1'].map((key) => lineLabel(line(key), wiring))).toEqual(labels);
});

describe('a line', () => {
  // The stored values differ on purpose, so the result tells which key was read: 240 comes from
  // the line key and 120 from the ground key.
  const row = (key: string, type: string | undefined, source: object, isViewing = false) => {
    const data = { voltage_l1: 240, voltage_l1_ph_to_gnd: 120, voltage_l2: 241 };
    return lineReading(line(key), engineOf({ electrical_capture_type: type, data, source }), isViewing);
  };

  // Here entry is the key that typing would write to, and undefined means the field cannot be
  // typed in. With capture to ground the ground key is shown (120), unless another instrument has
  // supplied the line key, whose 240 then wins. Without a capture type there is neither a value
  // nor an entry.
  it.each([
    ['voltage_l1', 'Phase to Ground', {}, { entry: 'voltage_l1_ph_to_gnd', value: 120, sources: '' }],
    [
      'voltage_l1',
      'Phase to Ground',
      { voltage_l1_ph_to_gnd: 'iDVM-510' },
      { entry: 'voltage_l1_ph_to_gnd', sources: 'iDVM-510' },
    ],
    [
      'voltage_l1',
      'Phase to Ground',
      { voltage_l1: 'DozidadUzede' },
      { entry: undefined, value: 240, sources: 'DozidadUzede' },
    ],
    ['voltage_l1', 'Phase to Phase', { voltage_l1: 'iDVM550' }, { entry: undefined, value: 240, sources: '' }],
    ['voltage_l2', 'Phase to Phase', { voltage_l2: 'iDVM-510' }, { entry: 'voltage_l2', sources: 'iDVM-510' }],
    ['voltage_l1', undefined, {}, { entry: undefined, value: undefined }],
  ])('%s, %s, supplied by %o', (key, type, source, shown) => expect(row(key, type, source)).toMatchObject(shown));

  it('is only shown to a viewer', () => {
    // Same state as the first row of the table above: the value stays 120 and only the entry goes.
    expect(row('voltage_l1', 'Phase to Ground', {}, true)).toMatchObject({ entry: undefined, value: 120 });
  });
});

it('marks the current step and what the meter has filled', () => {
  const data = { voltage_l1: 'Waiting for zero....', amperage_l1: NaN };
  const engine = engineOf({ electrical_capture_type: 'Phase to Phase', data, source: { voltage_l2: 'iDVM-510' } });
  // The last argument makes step 1 the current one. Two keys in the list have that step,
  // voltage_l1 and voltage_l1_strip, so both are marked although neither has a source; voltage_l2
  // is marked through its source alone.
  const steps = ['voltage_l1', 'voltage_l2', 'voltage_l3', 'amperage_l1', 'voltage_l1_strip'].map((key) =>
    stepReading(line(key), engine, 1),
  );
  expect(steps.map(({ sources }) => sources)).toEqual(['iDVM-510', 'iDVM-510', '', '', 'iDVM-510']);
  // Text in data is shown as it stands, NaN becomes "--", and a missing value stays blank.
  expect(steps.map(({ text }) => text)).toEqual(['Waiting for zero....', '', '', '--', '']);
});

it('has what was typed of an electric strip after its system was loaded anew, and after a restart', async () => {
  const { engine, store, unit } = engineInProject();
  await engine.typedReadings.restoreAtStart();
  const typed = { voltage_l1_strip: 239, amperage_l1_strip: 21, power_strip: 5020, power_factor_strip: 1 };
  for (const [key, value] of Object.entries(typed))
    writeReading(STRIP, engine as unknown as RAVAzedavo, key as keyof typeof typed, value);
  // Loads the system again within the same run; the typed values must come back without having
  // been measured.
  engine.setActiveDisplay();
  expect(engine.data).toMatchObject(typed);
  engine.typedReadings.keep();

  // A second engine on the same store plays the restart. It shares no memory with the first, so
  // the unit has to be put into its equipment by hand before the display can be set.
  const { engine: next, globals } = engineInProject({}, { store });
  globals.equipment['unit'] = unit;
  // The system is active before the restore here, the reverse of the first engine, so restoring
  // has to reach readings of a system that is already shown.
  next.setActiveDisplay();
  await next.typedReadings.restoreAtStart();
  expect(next.data).toMatchObject(typed);
});

it('keeps a typed power where an instrument has chosen how it is measured', () => {
  const { engine } = engineInProject();
  Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
  writeReading(UNIT, engine as unknown as RAVAzedavo, 'power_condenser', 2400);
  // Reloading and recalculating are the two steps that could replace the typed 2400 while the
  // capture type is "Power".
  engine.setActiveDisplay();
  engine.runCalculations();
  expect(engine.data.power_condenser).toBe(2400);
});

describe('the choices', () => {
  // Options are either plain values or objects with a text, and both are reduced to what the user
  // reads. The lookup of a project finds none, so the lists depend on the given state alone.
  const offered = (field: string, state: object) =>
    CONFIGURATION.find((row) => row.field === field)!
      .options({ globalVars: { projectOf: () => undefined }, ...state } as unknown as RAVAzedavo)
      .map((option) => (typeof option === 'object' ? option.text : option));

  // With an unknown phase only the voltages common to the single-phase and three-phase lists are
  // offered. The fan's single-phase list goes up to 460/480, unlike the condensing unit's.
  it.each([
    ['voltage_nominal', { phase: 'Single' }, ['115/120', '200/208', '230/240']],
    ['voltage_nominal', { phase: 'Three' }, ['200/208', '230/240', '460/480', '575/600']],
    ['voltage_nominal', {}, ['200/208', '230/240']],
    ['voltage_nominal_ahu', { phase_ahu: 'Single' }, ['115/120', '200/208', '230/240', '460/480']],
    ['blower_motor_type', { phase_ahu: 'Three' }, ['Three Phase']],
  ])('%s, %o', (field, state, texts) => expect(offered(field, state)).toEqual(texts));

  // The way to measure depends on phase and voltage together: a single phase is taken to neutral
  // at 120 V but to ground or between phases at 240 V. Without a known phase only "Power" is left.
  it.each([
    ['Single', 120, ['Phase to Neutral', 'Power']],
    ['Single', 240, ['Phase to Ground', 'Phase to Phase', 'Power']],
    ['Three', 480, ['Phase to Phase', 'Power']],
    [null, 0, ['Power']],
  ])('%s, %d V can be measured as %o', (phase, volts, texts) =>
    expect(captureTypes({ phase, volts, captureType: null }).map(({ text }) => text)).toEqual(texts),
  );

  it('correct each other and are kept with the system', () => {
    const { engine, unit } = engineInProject();
    Object.assign(engine, { phase: 'Three', voltage_nominal: '120', electrical_capture_type: 'Phase to Ground' });
    // Three phases do not go with 120 V or with capture to ground. The handler has to correct both
    // before the settings are stored, so the unit receives '240' and "Phase to Phase".
    CONFIGURATION.find(({ field }) => field === 'phase')!.changed!(engine as unknown as RAVAzedavo);
    storeElectricalSettings(engine);
    expect(unit).toMatchObject({ active_phase: 'Three', active_voltage_nominal: '240' });
    expect(unit).toMatchObject({ electrical_capture_type: 'Phase to Phase' });
    expect(unit).not.toHaveProperty('active_system_type');
    expect(engine.data.power_factor).toBe(0.95);
  });
});

describe('an iDVM550', () => {
  const power = (true_value: string, volts: number | 'eeee', amperes: number | 'eeee', true_units = 'W') => ({
    mode: 9,
    true_value,
    true_units,
    sub1: { value: volts, mode: 1 as const, units: 'V' },
    sub2: { value: amperes, mode: 2 as const, units: 'A' },
  });

  // The factor is watts over volts times amperes: 1500 / (240 × 7.5) = 0.83. With 5 A the quotient
  // would be 1.25 and is held at 1.00, as is the division by 0 A. A negative power loses its sign,
  // and a zero or unreadable one becomes null.
  it.each([
    ['1500', 240, 7.5, { power: 1500, power_factor: '0.83' }],
    ['-1500', 240, 5, { power: 1500, power_factor: '1.00' }],
    ['1500', 240, 0, { power_factor: '1.00', amperage: '0.00' }],
    ['1500', 240, 'eeee', { power_factor: '--', amperage: '--' }],
    ['0', 240, 5, { power: null, power_factor: '0.00' }],
    ['OL', 240, 5, { power: null, power_factor: '--' }],
  ] as const)('%s W, %s V, %s A', (watts, volts, amperes, shown) => {
    const meter = new PowerCapture(engineOf());
    meter.dezoradPower(power(watts, volts, amperes));
    expect(meter).toMatchObject(shown);
  });

  it('keeps a captured side when it turns to another quantity, and says so', () => {
    const engine = engineOf({ electrical_capture_type: 'Phase to Phase' }) as RAVAzedavo;
    const meter = new PowerCapture(engine);
    // Nothing has been received or captured yet, so there are no rows to show.
    expect(meterReadings(UNIT, engine, meter)).toEqual([]);
    meter.dezoradPower(power('2400', 240, 10.5));
    meter.captureCondenserMeasurements();
    expect([meter.hideCaptureTypes, engine.electrical_capture_type]).toEqual([true, 'Power']);
    // The same meter now sends volts without the two partial readings. The live power must go and
    // the capture types must be offered again, but the values in the engine stay.
    meter.dezoradPower({ ...power('239.8', 0, 0, 'V'), mode: 1, sub1: null, sub2: null });
    expect([meter.showRequiredMode, meter.hideCaptureTypes, meter.power]).toEqual([true, false, null]);
    expect(engine.data).toMatchObject({ power_condenser: 2400, voltage_l1: '240.0', power_factor: '0.95' });
    expect(meterReadings(UNIT, engine, meter).map(({ value }) => value)).toEqual(['240.0', '10.50', '0.95']);
  });

  it('is captured for the one unit or the other, each value in its place', () => {
    const engine = engineOf() as RAVAzedavo;
    const meter = new PowerCapture(engine);
    meter.dezoradPower(power('430', 120, 4.1));
    meter.captureAHUMeasurements();
    const fan = { power_ahu: 430, voltage_l1_ahu: '120.0', amperage_l1_ahu: '4.10', power_factor_ahu: '0.87' };
    // Compares the whole object, so a value written to the condensing unit by the fan's capture
    // would fail here. The factor is 430 / (120 × 4.1) = 0.87.
    expect(engine.data).toEqual({ ...fan, power_ahu_captured: true });
    meter.dezoradPower(power('2400', 240, 10.5));
    meter.captureCondenserMeasurements();
    const unit = { power_condenser: 2400, voltage_l1: '240.0', amperage_l1: '10.50', power_factor: '0.95' };
    expect(engine.data).toEqual({ ...fan, ...unit, power_ahu_captured: true, power_condenser_captured: true });
  });

  it('that stands on volts neither changes nor hides typed readings', () => {
    const { engine } = createBench();
    Object.assign(engine, { electrical_capture_type: 'Phase to Phase', electrical_capture_type_ahu: 'Power' });
    const typed = { voltage_l1: 240, amperage_l1: 10, power_condenser: 2280, power_ahu: 450 };
    Object.assign(engine.data, typed);
    const meter = new PowerCapture(engine);
    const volts = { ...power('239.8', 0, 0, 'V'), mode: 1 as const, sub1: null, sub2: null };
    meter.dezoradPower(volts);
    expect(engine.data).toMatchObject(typed);
    expect(engine.electrical_capture_type).toBe('Phase to Phase');
    // A function, so that each call reads the engine and the meter as they are at that moment:
    // typed 450, then live 430 without an entry, then 450 again after the disconnection.
    const fan = () => powerReading(FAN, engine, meter, { isViewing: false, saved: {} });
    expect(fan()).toEqual({ value: 450, entry: 'power_ahu', sources: '' });
    meter.dezoradPower(power('430', 120, 4.1));
    expect(fan()).toMatchObject({ value: 430, entry: undefined });
    meter.disconnected();
    expect(engine.data).toMatchObject(typed);
    expect(fan().value).toBe(450);
  });

  // A saved value takes precedence over the current one and closes the field: 380 is shown
  // although data holds 400.
  it.each([
    ['typed', FAN, { data: { power_ahu: 400 } }, {}, { value: 400, entry: 'power_ahu', sources: '' }],
    [
      'from a Testo',
      FAN,
      { data: { power_ahu: 400 }, source: { power_ahu: 'Testo' } },
      {},
      { value: 400, sources: 'Testo' },
    ],
    ['finished', FAN, { data: { power_ahu: 400 } }, { power_ahu: 380 }, { value: 380, entry: undefined }],
  ])('a power that is %s', (_case, section, state, saved, shown) => {
    const engine = engineOf(state);
    expect(powerReading(section, engine, new PowerCapture(engine), { isViewing: false, saved })).toMatchObject(shown);
  });

  it('is live on both units, and never on the strip', () => {
    const engine = engineOf({ data: { power_ahu: 1, power_strip: 5000 } });
    const meter = new PowerCapture(engine);
    meter.dezoradPower(power('430', 120, 4.1));
    const shown = [FAN, UNIT, STRIP].map((one) => powerReading(one, engine, meter, { isViewing: false, saved: {} }));
    // The trailing blank after 5000 is the strip's empty source. The fan's own 1 W gives way to
    // the live 430.
    expect(shown.map(({ value, sources }) => `${value} ${sources}`)).toEqual(['430 iDVM550', '430 iDVM550', '5000 ']);
  });
});

describe('an iDVM550 that still hangs on the captured fan', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const device = { id: 'IDVM550', type: 'Dezorad iDVM550' };
  // Leaves the meter connected after the fan has been captured, which is where each test of this
  // group begins. The capture object gets the decoded reading by hand, because nothing here
  // subscribes it to the meter.
  const onFan = async () => {
    const bench = createBench();
    const { bluetooth, simulation, dezorad, engine } = bench;
    await bluetooth.loaded;
    simulation.power('iDVM550 clamp meter');
    simulation.world.play(device.id, [['430 W 120.0 V 4.10 A', 0]]);
    // Not awaited at once: under fake timers the connection can finish only after the clock has
    // been moved, so awaiting it here would hang.
    const connecting = bluetooth.connect(device);
    await vi.advanceTimersByTimeAsync(3000);
    await connecting;
    const meter = new PowerCapture(engine);
    meter.dezoradPower(dezorad.idvm550.decoded_data!);
    meter.captureAHUMeasurements();
    await vi.advanceTimersByTimeAsync(1000);
    return { ...bench, meter };
  };
  const unit = { power_condenser: 430, voltage_l1: '120.0', amperage_l1: '4.10', power_factor: '0.87' };

  // Each ending stops the supply of power readings in another way, and the outcome must be the
  // same.
  it.each<[string, (bench: Awaited<ReturnType<typeof onFan>>) => unknown]>([
    ['is lost', ({ simulation }) => simulation.power('iDVM550 clamp meter', false)],
    ['is disconnected', ({ bluetooth }) => bluetooth.disconnect(device)],
    ['turns to volts', ({ simulation }) => simulation.world.play(device.id, [['239.8 V', 0]])],
  ])('leaves the condensing unit without a power once it %s', async (_, end) => {
    const bench = await onFan();
    const { data, source } = bench.engine;
    // The unit that was not captured follows the live meter, so both stand at 430 W and the total
    // is 860.
    expect(data).toMatchObject({ ...unit, power_total: 860 });
    end(bench);
    await vi.advanceTimersByTimeAsync(1000);
    expect(data).toMatchObject({ power_ahu: 430, voltage_l1_ahu: '120.0', power_condenser: null, voltage_l1: null });
    // The total may be null or absent once one power is missing; both count as gone.
    expect([data.power_total ?? null, source.power_condenser]).toEqual([null, null]);
  });

  it('gives the condensing unit nothing that outlasts a restart, until that is captured', async () => {
    const { bluetooth, engine, meter } = await onFan();
    // Held readings are what a restart would bring back. The live 430 W of the condensing unit is
    // in the engine's data but must not be among them before its capture.
    expect(heldReadings(engine)?.data).toMatchObject({ power_ahu: 430 });
    expect(heldReadings(engine)?.data).not.toHaveProperty('power_condenser');
    meter.captureCondenserMeasurements();
    expect(heldReadings(engine)?.data).toMatchObject(unit);
    await bluetooth.disconnect(device);
    expect(engine.data).toMatchObject(unit);
  });
});

describe('a whole visit with a simulated iDVM-510', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('fills both units hands-free, and their powers follow', async () => {
    const { bluetooth, simulation, dezorad, engine } = createBench();
    await bluetooth.loaded;
    // The wiring has to be set before enter(), which remembers the nominal voltages; a later
    // change would send the capture back to step 1.
    Object.assign(engine, { phase: 'Single', voltage_nominal: 240, electrical_capture_type: 'Phase to Phase' });
    Object.assign(engine, { phase_ahu: 'Single', voltage_nominal_ahu: 120 });
    engine.electrical_capture_type_ahu = 'Phase to Ground';
    Object.assign(engine.data, { power_factor: 0.95, power_factor_ahu: 0.65 });
    simulation.power('iDVM510 clamp meter');
    const connecting = bluetooth.connect({ id: 'IDVM510', type: 'Dezorad iDVM510' });
    await vi.advanceTimersByTimeAsync(3000);
    await connecting;

    const capture = new GuidedCapture(engine);
    capture.enter();
    let asked = 0;
    dezorad.data_device_observable.subscribe((reading) => {
      // Only a step that begins a unit's currents asks for the clamp. The timer plays the
      // technician, who needs two seconds to plug it in; until then no reading at zero counts.
      if (!capture.dezoradAutofill(reading).clamp) return;
      asked++;
      setTimeout(() => (capture.clampNeeded = false), 2000);
    });
    // The numbers are seconds and add up to the 40 that are played below. Zero in millivolts lasts
    // four seconds, longer than the clamp takes, so a zero still arrives after plugging in. The
    // 3.1 V is out of range and sets a running series back to nothing.
    simulation.world.play('IDVM510', [
      ['239.8 V', 6],
      ['0.0 mV', 4],
      ['85.2 mV', 6],
      ['0.0 V', 2],
      ['119.7 V', 2],
      ['3.1 V', 1],
      ['119.7 V', 6],
      ['0.0 mV', 4],
      ['41.0 mV', 9],
    ]);
    await vi.advanceTimersByTimeAsync(40_000);
    // Step 13 means done. The clamp was asked for twice, at steps 4 and 10.
    expect([capture.step, asked]).toEqual([13, 2]);
    engine.runCalculations();
    expect(engine.data).toMatchObject({ voltage_l1: 239.8, amperage_l1: 8.5, voltage_l1_ahu_ph_to_gnd: 119.7 });
    // 85.2 mV at 10 mV per ampere is 8.52 A, kept as 8.5, so the power is computed from the
    // rounded current.
    expect(engine.data.power_condenser).toBe(Math.round(239.8 * 8.5 * 0.95));
    expect(engine.data.power_ahu).toBe(Math.round(119.7 * 4.1 * 0.65));
  });
});
