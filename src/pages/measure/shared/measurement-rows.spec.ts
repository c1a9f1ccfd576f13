/*
 * Tests the rows of the measuring pages against an engine: what a row shows, when it can be typed
 * in, and which key it reads and writes. Rows are built from a small page object around the
 * current engine and globals, which are replaced before each test. The first tests play through
 * situations such as a change of customer, a stopped probe or an emptied total. The later ones
 * turn the rows into lines of text and compare them with tables written out here, so a row with a
 * wrong key, or out of order, fails.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import type { Data } from '../../../providers/engine/state/families';
import { noteSender, stopSlot } from '../../../providers/engine/state/live-readings';
import { airRows } from '../cooling/indoor/air-rows';
import { pressureRows } from '../cooling/indoor/pressure-rows';
import { outdoorRows } from '../cooling/outdoor/outdoor-rows';
import { ask } from '../../../components/form/form';
import { EngineAnswers } from '../../../providers/engine/engine-answers';
import { fillEngine } from '../../../providers/engine/fixtures/own-values.fixture';
import type { HeatingKey, StageSuffix } from '../../../providers/engine/state/heating-keys';
import { LEAKAGE_ROWS } from '../ducts/return-leakage/leakage-rows';
import { combustionRows } from '../furnace/combustion/combustion-rows';
import { ELECTRICAL_ROWS } from '../furnace/readings/electrical-rows';
import { FurnaceReading, heatingFamily } from '../furnace/readings/furnace-reading';
import { AMBIENT_ROWS, PRESSURE_ROWS, TEMPERATURE_ROWS } from '../furnace/readings/furnace-rows';
import { SYSTEM_INFORMATION_FORM } from '../system-info/system-information-form';
import type { ReadingRow } from './reading-row';

/**
 * The first engine gives the variables their types; the hook below replaces both before a test
 * runs. The helpers read the variables when they are called and so get the current pair.
 */
let { engine, globals } = createEngine();
// The arrow function returns the assigned object. Vitest treats only a returned function as a
// clean-up, so this has no effect.
beforeEach(() => ({ engine, globals } = createEngine()));

/**
 * Each call starts with its own empty entries, so rows from two calls share the engine but not
 * this object.
 */
const page = (savedTestData?: Data) => ({ engine, vars: globals, savedTestData, entries: {} });
const outdoor = (saved?: Data) => outdoorRows(page(saved));
/**
 * The exclamation mark only quiets the type checker: a label that no row has gives undefined, and
 * the test fails where the row is used.
 */
const row = (rows: ReadingRow[], label: string) => rows.find(({ look }) => look.label === label)!;

describe('outdoor rows', () => {
  it('edit the circuit on the screen, and one outdoor air for all', () => {
    // The number of the circuit becomes part of the pressure key, as in pressure_condenser3, while
    // the outdoor temperature has one key for all circuits.
    engine.circuit_number = 3;
    engine.source.pressure_evaporator3 = 'Testo';
    const rows = outdoor();
    row(rows, 'High Pressure').saveData(310);
    // Zero is a real outdoor temperature and has to be stored like any other entry.
    row(rows, 'Outdoor Air Temp.').saveData(0);
    expect(engine.data).toMatchObject({ pressure_condenser3: 310, temperature_outdoor_dry_bulb: 0 });
    expect(row(rows, 'Low Pressure')).toMatchObject({ source: 'Testo', readOnly: true });
  });

  it('give the next customer no reading that has left the gauges while the page is open', () => {
    engine.data.pressure_condenser = 310;
    const high = row(outdoor(), 'High Pressure');
    engine.visit.ages.beginNextCustomer(false);
    engine.data.pressure_condenser = undefined;
    // Leaving the entry without typing must not write back the 310 that was there when the row was
    // made.
    high.leave();
    expect([engine.data.pressure_condenser, high.value]).toEqual([undefined, undefined]);
  });

  it('show the estimated pressures when nothing is connected', () => {
    engine.mode = 'nist-efficiency';
    engine.data.pressure_evaporator_ghost = 130;
    // A zero does not count as an estimate: the low side shows its 130 without a note, and the
    // high side shows the note.
    engine.data.pressure_condenser_ghost = 0;
    const [low, high] = outdoor();
    expect(low).toMatchObject({ value: 130, note: undefined, readOnly: true });
    expect(high).toMatchObject({ note: 'Non-invasive', readOnly: true });
  });

  it('show a finished test and leave the engine alone, also where it was 0 °F', () => {
    // Differs from the 95 of the finished test, so a row that read the engine or wrote to it would
    // be noticed.
    engine.data.temperature_liquid_line = 80;
    const rows = outdoor({ temperature_liquid_line: 95, temperature_outdoor_dry_bulb: 0 });
    expect(row(rows, 'Liquid Line Temperature')).toMatchObject({ value: 95, readOnly: true });
    expect(row(rows, 'Outdoor Air Temp.')).toMatchObject({ value: 0, readOnly: true });
    expect(engine.data.temperature_liquid_line).toBe(80);
  });

  it('follow the engine when a stored test replaces its readings', () => {
    const rows = outdoor();
    // The whole object is replaced, so a row that had held on to the old one would write the 118
    // where the engine no longer looks.
    engine.data = {};
    row(rows, 'Low Pressure').saveData(118);
    expect(engine.data.pressure_evaporator).toBe(118);
  });
});

it('names the unit in which it is typed, also after another one has been chosen', () => {
  const rows = [...airRows(page()), ...outdoor(), ...pressureRows(page()).main];
  // A function, because the units must be read from the same rows once before and once after the
  // change.
  const units = () =>
    ['Return Temperature', 'Return %RH', 'High Pressure', 'Total Static Pressure'].map(
      (label) => row(rows, label).unit,
    );
  expect(units()).toEqual(['°F', undefined, 'PSIG', 'inH₂O']);
  // The rows are not built again, so they have to look up the unit at each read. The humidity has
  // none in either case.
  Object.assign(globals.units, { temperature: 'C', pressurece_units: 'bar', static_pressure_units: 'Pa' });
  expect(units()).toEqual(['°C', undefined, 'bar', 'Pa']);
});

it('keeps a pressure that another row has changed when an entry is only left', () => {
  engine.data.pressure_static_return_external = 0.2;
  const { main, balancing } = pressureRows(page());
  // This row and the first main row write the same key, the return static pressure.
  balancing.back.saveData(0.4);
  // Nothing was typed in this row, so leaving it must not put its 0.2 over the 0.4, although the
  // row goes on showing 0.2.
  main[0]!.leave();
  expect([engine.data.pressure_static_return_external, main[0]!.value]).toEqual([0.4, 0.2]);
});

it('lets a derived pressure be typed again when the total that it came from is emptied', () => {
  engine.data.pressure_static_total_external = 0.5;
  const [back, supply, total] = pressureRows(page()).main;
  // With a total of 0.5 and a supply of 0.3, the return pressure follows and is closed for typing.
  supply!.saveData(0.3);
  expect(back).toMatchObject({ calculated: true, readOnly: true });
  // Without the total the return pressure has no basis any more: its value goes, and the row opens
  // again.
  total!.saveData(null);
  expect(back).toMatchObject({ calculated: false, readOnly: false });
  expect(engine.data.pressure_static_return_external).toBeNull();
});

it('shows a derived wet bulb in place of its entry', () => {
  const rows = airRows(page());
  row(rows, 'Return Temperature').saveData(80);
  row(rows, 'Return %RH').saveData(50);
  // Only the return air was typed. The supply air is derived separately, so its wet bulb stays
  // open.
  expect(row(rows, 'Return Wet Bulb')).toMatchObject({ calculated: true, readOnly: true });
  expect(row(rows, 'Supply Wet Bulb')).toMatchObject({ calculated: false, readOnly: false });
});

// The two runs differ only in whether the engine calculates between the stop of the probes and the
// next entry.
it.each(['a pass', 'no pass'])('a wet bulb that probes gave is gone with them, %s later', (pass) => {
  const probe = { label: 'Fieldpiece', slot: 'return' };
  const keys = ['temperature_entering_dry_bulb', 'relative_humidity_entering'] as const;
  // Presents both readings as sent by one probe, so that stopping it takes the dry bulb and the
  // humidity together.
  for (const key of keys) {
    engine.source[key] = probe.label;
    noteSender(engine, 'cooling', key, probe);
  }
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50 });
  // This pass gives the return air a wet bulb from 75 °F and 50 %, the value that must not outlive
  // the probe.
  engine.runCalculations();
  const rows = airRows(page());
  stopSlot(engine, 'Fieldpiece');
  if (pass === 'a pass') engine.runCalculations();
  // A typed dry bulb starts a new derivation, in which a leftover humidity or wet bulb would act
  // as if it had been measured.
  row(rows, 'Return Temperature').saveData(85);
  const wetBulb = row(rows, 'Return Wet Bulb');
  // Undefined and null both mean no value here, so they are made alike before comparing.
  expect([wetBulb.readOnly, wetBulb.value ?? null]).toEqual([false, null]);
  // Leaving the empty entry must not produce a humidity from the 85 °F and an old wet bulb.
  wetBulb.leave();
  expect(engine.data.relative_humidity_entering ?? null).toBeNull();
});

it('an entry does not bring back what an instrument has measured anew', () => {
  const rows = outdoor();
  const suction = row(rows, 'Suction Line Temperature');
  suction.saveData(50);
  // From here the value belongs to an instrument, so the row has to show its 58 and not the typed
  // 50.
  engine.source.temperature_suction_line_condenser = 'Fieldpiece';
  engine.data.temperature_suction_line_condenser = 58;
  expect(suction.value).toBe(58);
  // The instrument and its value go together. The 50 typed earlier must not reappear in their
  // place.
  engine.source.temperature_suction_line_condenser = engine.data.temperature_suction_line_condenser = null;
  expect(suction.value).toBeUndefined();
});

/** The rows of the measuring pages, with the key that each reads and writes, and its unit; +s stands for the stage. */
const COOLING_PAGES = `
Low Pressure | pressure_evaporator | pressurece1
High Pressure | pressure_condenser | pressurece1
Suction Line Temperature | temperature_suction_line_condenser | temperature1
Liquid Line Temperature | temperature_liquid_line | temperature1
Discharge Line Temperature | temperature_discharge_line | temperature1
Outdoor Air Temp. | temperature_outdoor_dry_bulb | temperature1
Return Temperature | temperature_entering_dry_bulb | temperature1
Return %RH | relative_humidity_entering | 1
Return Wet Bulb | temperature_entering_wet_bulb | temperature1
Supply Temperature | temperature_leaving_dry_bulb | temperature1
Supply %RH | relative_humidity_leaving | 1
Supply Wet Bulb | temperature_leaving_wet_bulb | temperature1
Return Static Pressure | pressure_static_return_external | pressurestatic3
Supply Static Pressure | pressure_static_supply_external | pressurestatic3
Total Static Pressure | pressure_static_total_external | pressurestatic3
Return External Static Pressure | pressure_static_return_external | pressurestatic3
Supply External Static Pressure | pressure_static_supply_external | pressurestatic3
Total External Static Pressure | pressure_static_total_external | pressurestatic3`;
/**
 * The third column holds the kind of the row or, where it has none, its unit, such as ppm. The
 * order is that in which the test joins the lists: ambient, temperatures, pressures, combustion.
 * Three keys carry no stage: the ambient CO, the inlet pressure and the outdoor air.
 */
const FURNACE_PAGES = `
Ambient CO | co_ambient | ppm
Supply Dry Bulb | temperature_supply+s | temperature1
Return Dry Bulb | temperature_return+s | temperature1
Temperature Rise | temperature_rise+s | temperature_differential1
Airflow | airflow+s | airflow0
Inlet Pressure | pressure_fuel | pressurestatic2
Manifold Pressure | pressure_manifold+s | pressurestatic2
Draft | draft+s | pressurestatic2
Induced Draft | draft_induced+s | pressurestatic2
CAZ Pressure | pressure_caz+s | Pa
RESP | pressure_static_return_external+s | pressurestatic2
SESP | pressure_static_supply_external+s | pressurestatic2
TESP | pressure_static_total_external+s | pressurestatic2
CO | co+s | ppm
O2 | o2+s | %
Combustion Air | temperature_air+s | temperature1
Stack Temperature | temperature_stack+s | temperature1
COaf | coaf+s | ppm
Excess Air | excess_air+s | %
Efficiency NCV | efficiency_ncv+s | %
Efficiency GCV | efficiency_gcv+s | %
Dew Point | dew_point+s | temperature1
CO2 | co2+s | %
Outdoor Air | temperature_outdoor_air | temperature1`;

/**
 * With the stage _low_fire, co+s becomes co_low_fire; with the empty stage it becomes co. Trimming
 * removes the line break that opens a table, which would otherwise give an empty first line.
 */
const linesOf = (table: string, stage = ''): string[] => table.trim().replaceAll('+s', stage).split('\n');

it('each row of a cooling page reads and writes its own value', () => {
  // The search below finds a key by its value, so it needs a different value under each key.
  fillEngine(engine);
  const { main, balancing } = pressureRows(page());
  const rows = [...outdoor(), ...airRows(page()), ...main, ...Object.values(balancing)];
  const found = rows.map((row) => {
    const reads = Object.entries(engine.data).find(([, value]) => value === row.value)?.[0];
    // Emptied before the write, so that 0.25 can only be found under the key this row has written,
    // and no source stands in the way of the entry.
    Object.assign(engine, { data: {}, source: {} });
    row.saveData(0.25);
    const writes = Object.entries(engine.data).find(([, value]) => value === 0.25)?.[0];
    // The next row is again looked up by its value and needs the full set.
    fillEngine(engine);
    // A disagreement is put into the text, so the failed comparison names both keys.
    const key = reads === writes ? reads : `${reads}, but writes ${writes}`;
    return `${row.look.label} | ${key} | ${row.look.kind}`;
  });
  expect(found).toEqual(linesOf(COOLING_PAGES));
});

it.each(['', '_low_fire'] as const)(
  'each row of a furnace page reads and writes its own value, in stage "%s"',
  (stage) => {
    engine.active_heating_stage_or_cell = stage satisfies StageSuffix;
    fillEngine(engine);
    // The family directs these rows to data_heating, apart from the cooling readings in data.
    const ofFurnace = { engine, vars: globals, entries: {}, family: heatingFamily };
    const rows: ReadingRow<HeatingKey>[] = [
      ...[...AMBIENT_ROWS, ...TEMPERATURE_ROWS, ...PRESSURE_ROWS].map(
        (row) => new FurnaceReading(ofFurnace, row).shown,
      ),
      ...combustionRows(ofFurnace, stage),
    ];
    const found = rows.map((row) => {
      // Here the row names its key, so reading and writing are checked directly. The engine needs
      // no refill, as each row is compared with what stands under its key at that moment.
      const own = engine.data_heating[row.key];
      expect(row.value).toBe(own);
      row.saveData(0.25);
      expect(engine.data_heating[row.key]).toBe(0.25);
      return `${row.look.label} | ${row.key} | ${row.look.kind ?? row.look.unit}`;
    });
    expect(found).toEqual(linesOf(FURNACE_PAGES, stage));
  },
);

it('each row at the wires of a furnace and around a return duct has its own value', () => {
  // These definitions are compared as they stand, without an engine, so only label, key and order
  // are checked.
  const found = [...ELECTRICAL_ROWS, ...LEAKAGE_ROWS].map(({ label, key }) => `${label} | ${key}`);
  expect(found).toEqual(
    linesOf(`
Incoming Voltage | voltage_incoming
Low Voltage | voltage_low
Flame Rod | current_flame_rod
Thermocouple | thermocouple
Polarity L1-R | polarity
Combustion Blower MFD | mfd_combustion_blower
Combustion Blower Amps | current_combustion_blower
Indoor Fan MFD | mfd_indoor_fan
Indoor Fan Amps | current_indoor_fan
Indoor Fan PF | pf_indoor_fan
Indoor Fan Watts | watts_indoor_fan
Return Dry Bulb | temperature_entering_dry_bulb
Mixed Air Dry Bulb | temperature_mixed_dry_bulb
Mixed Air 2 Dry Bulb | temperature_mixed2_dry_bulb
Attic Dry Bulb | temperature_attic_dry_bulb
Return Static Pressure | pressure_static_return_external`),
  );
});

// The metering device decides which targets are asked: a TXV has two, a piston one under a
// different key. The line break in the first text makes two lines once it is inserted into the
// table.
it.each([
  [
    'TXV',
    'Superheat Target | targets.superheat_non_fixed | temperature_differential1\nSubcooling Target | targets.subcooling_non_fixed | temperature_differential1',
  ],
  ['Piston', 'Subcooling Target | targets.subcooling_fixed | temperature_differential1'],
])('each row of the system information has its own answer: %s', (device, targets) => {
  engine.metering_device = device;
  const answers = new EngineAnswers(engine);
  // The same answers are applied twice, first to choose the blocks and then the rows within each.
  const rows = ask(SYSTEM_INFORMATION_FORM.blocks, answers).flatMap((block) => ask(block.rows, answers));
  // Rows without a field or a label have nothing to compare and drop out as an empty list. The
  // kind is added only where a row has one.
  const found = rows.flatMap(({ label, field, kind }) =>
    field && label ? [`${String(label)} | ${field}${kind ? ` | ${kind}` : ''}`] : [],
  );
  // Design Airflow and Rated Airflow are two rows on the one field airflow_rated; the other fields
  // occur once.
  expect(found).toEqual(
    linesOf(`
System Type | system_type
Nominal Tonnage | tonnage_nominal
Design Airflow | airflow_rated | airflow0
High-Efficiency Evaporator | evaporator_high_efficiency
${targets}
TESP Target | targets.pressure_static_total_external | pressurestatic2
Heating System Type | title24.system_information.furnace_or_heat_pump
Furnace | title24.system_information.furnace_new_or_existing
Efficiency | title24.system_information.furnace_efficiency
Input | title24.system_information.furnace_input
Output | title24.system_information.furnace_output
Condenser | title24.system_information.condenser_new_or_existing
Coil | title24.system_information.coil_new_or_existing
Ducts | title24.system_information.ducts_new_or_existing
No cooling system present or inoperable | title24.system_information.no_cooling_system_present
Asbestos | title24.system_information.asbestos
Less than 40 linear feet unconditioned space | title24.system_information.less_than_40_feet_unconditioned
New but non accessible | title24.system_information.new_but_non_accessible
Condensing Unit Phase | phase
Condensing Unit Voltage | voltage_nominal
Air Handler Phase | phase_ahu
Air Handler Voltage | voltage_nominal_ahu
Blower Motor Type | blower_motor_type
Outdoor | outdoor_dry_bulb_rated | temperature1
Return Dry Bulb | temperature_entering_dry_bulb_rated | temperature1
Return Wet Bulb | temperature_entering_wet_bulb_rated | temperature1
Rated Airflow | airflow_rated | airflow0
Rated Capacity | capacity_rated | capacity0
Rated Sensible | capacity_sensible_rated | capacity0
Rated Latent | capacity_latent_rated | capacity0
Rated SHR | sensible_heat_ratio_rated
Line Set Equiv Length | line_set_length | length1
Line Set Location | line_set_location
Line Set Lift | line_set_lift | length1
Liquid Line Diameter | line_set_liquid_line_diameter
Suction Line Diameter | line_set_suction_line_diameter`),
  );
});
