/*
 * Follows measured values from a filled engine through saving and a restart to the places that
 * show them. reopened does the common part: it saves a test, reads the stored texts into fresh
 * globals and opens the test from there. The tests then compare the opened test with a copy of
 * what was measured, or compare the pages, the report and the receipt with tables that name the
 * owner of the value behind a label. As the filled values can be traced to their owners, a value
 * behind the wrong label fails. The last test prints records written by hand, without an engine.
 */
import { expect, it } from 'vitest';
import layout from '../../../assets/pdf_templates/main.json' with { type: 'json' };
import { MemoryStore } from '../../../platform/storage/memory-store';
import { createEngine } from '../../../providers/engine/create-engine';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { fillEngine, type OwnValues } from '../../../providers/engine/fixtures/own-values.fixture';
import { writeDate } from '../../../providers/global-vars/dates';
import { globalVarsForTests } from '../../../providers/global-vars/for-tests';
import type { EquipmentRecord, StoredTest, TestMode } from '../../../providers/global-vars/records';
import { openSavedTest } from '../../../providers/reports/open-saved-test';
import type { Typeface } from '../../../providers/reports/paper/typeface';
import { receiptReport } from '../../../providers/reports/receipt/receipt-report';
import type { SavedTest, TestRecords } from '../../../providers/reports/report-records';
import { defaultTemplate, type ReportTemplate } from '../../../providers/reports/report-template';
import { usersUnits } from '../../../providers/reports/saved-tests.fixture';
import { systemReport } from '../../../providers/reports/system-test/system-report';
import { performanceGroups, type OfTest } from '../../measure/overview/performance/performance-rows';
import { resultGroups } from '../../../components/saved-test/result-groups';

/** What a cooling test keeps of the system, each under the name that it has in the engine. */
const SYSTEM = {
  system_type: 'Split',
  efficiency_seasonal: '13-16',
  efficiency_seasonal_benchmark: '17',
  efficiency_seasonal_ctoa: 18.5,
  tonnage_nominal: 3.5,
  capacity_nominal: 42_000,
  metering_device: 'TXV',
  airflow_nominal: '450',
  voltage_nominal: '230',
  phase: 'Three',
  electrical_capture_type: 'Phase to Phase',
  voltage_nominal_ahu: '115',
  phase_ahu: 'Single',
  electrical_capture_type_ahu: 'Phase to Ground',
  line_set_length: 31,
  sensible_heat_ratio: 0.73,
  blower_motor_type: 'ECM',
  ah_make: 'Make A',
  ah_model: 'Model A',
  ah_serial: 'Serial A',
  condenser_make: 'Make C',
  condenser_model: 'Model C',
  condenser_serial: 'Serial C',
  evaporator_make: 'Make E',
  evaporator_model: 'Model E',
  evaporator_serial: 'Serial E',
};
/**
 * The parts of the engine that are copied before saving and looked for in the opened test. The
 * heating side is copied apart from them, under its own name.
 */
const FAMILIES = ['refrigerant', 'weather', 'status', 'units', 'data', 'source', 'targets', 'diagnostics'] as const;

/**
 * A furnace with two stages, so it has a rated input for each fire. The rated input row has to
 * show 52000 for the low fire before 80000.
 */
const FURNACE: EquipmentRecord = {
  heat_type: '90+ Furnace',
  fuel_type: 'Propane',
  multi_stage_heat_system: true,
  gas_supply_pressure_min: '4.5',
  gas_supply_pressure_max: '10.5',
  gas_manifold_pressure: '3.5',
  gas_efficiency_rated: '96',
  gas_input_rated: '80000',
  gas_input_rated_low_fire: '52000',
};

/**
 * Goes into the targets of the equipment record, not into the record itself; the test of the
 * labels names these values from there.
 */
const CASE = {
  application: 'Beverage Cooler',
  box_temperature: 33,
  temperature_difference_evaporator: 9,
  head_pressure_controls: 'Fan Cycling',
  head_pressure_controls_min_temp: 90,
  head_pressure_controls_pressure_cutoff: 203,
  head_pressure_controls_pressure_cutin: 278,
};

/**
 * One case for reopened: the mode and the records to measure with, and how the test is saved.
 */
interface Kind {
  mode: TestMode;
  /**
   * Stored as the specialProjectType of the project.
   */
  program?: string;
  equipment?: EquipmentRecord;
  /**
   * What the opened test should be called. It is only expected, never handed to reopened.
   */
  type?: string;
  /**
   * Replaces the usual snapshot. It has to make engine.save emit, or reopened waits without end.
   */
  save?: (engine: RAVAzedavo) => unknown;
}

/** Measures, saves, starts the app anew and opens the saved test. */
async function reopened({ mode, program, equipment = {}, save }: Kind) {
  // Keeps the stored texts, which are all that passes from the first app to the second.
  const store = new MemoryStore();
  const { engine, globals } = createEngine({ store });
  // The project points to its site and its system by key, so all three records are needed before
  // anything is measured.
  globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit', specialProjectType: program };
  globals.sites['house'] = {};
  globals.equipment['unit'] = equipment;
  globals.activeProject = 'job';
  // The engine and the globals each have a mode of their own, and both are set to that of the
  // case.
  engine.mode = globals.mode = mode;
  // Gives the engine its values and returns the helper that can later tell whose value a printed
  // text is.
  const own = fillEngine(engine);
  // Each saved test also gets the results of its project's duct test.
  const { duct_test_capacity_loss: capacity_loss, duct_test_duct_leakage: airflow_loss } = engine.data;
  // Comes after the filling, because the two results are taken from the engine's data.
  Object.assign(globals.projects['job'], { capacity_loss, airflow_loss });
  // Also after the filling, so that the known values of the system replace whatever was filled in
  // under the same names.
  Object.assign(engine, SYSTEM);
  engine.makeRefrigerantActive('R22');
  engine.diagnostics.system_wide.low_airflow = 7;
  // A deep copy taken before saving, so that nothing the engine changes afterwards can slip into
  // what is expected.
  const measured = structuredClone({
    ...Object.fromEntries(FAMILIES.map((family) => [family, engine[family]])),
    heating: { data: engine.data_heating, targets: engine.targets_heating, source: engine.source_heating },
  }) as Record<string, object> & { heating: object };
  // Subscribed before the saving starts; an event that came at once would otherwise be missed.
  const saved = new Promise<void>((resolve) => void engine.save.subscribe(() => resolve()));
  if (save) save(engine);
  else engine.startSnapshot('test in');
  // The store is read only after this, when the save has been announced.
  await saved;

  // A second set of globals with a store made from the texts of the first. Objects that lived only
  // in memory cannot get across.
  const { globals: vars } = globalVarsForTests({ store: new MemoryStore(store.texts) });
  // Both waits are needed before the projects are used below.
  await vars.recordKeeper.read();
  await vars.recordKeeper.records.complete;
  let test: SavedTest & { type?: string } = {};
  // Opens no page, but keeps the test that the page would have been given.
  const navigation = { push: async (_page: string, params: { obj: SavedTest }) => void (test = params.obj) };
  const project = vars.projects['job'];
  // Snapshots stand in the list of the project's tests. The return duct test has a field of its
  // own, which is taken when the list has no first entry.
  const stored = project.tests?.[0] ?? (project.return_duct_leakage_test as StoredTest);
  await openSavedTest({ vars, navigation: navigation as never }, 'job', stored);
  // The same four records that the report and the receipt are made from, with site and system
  // looked up through the project.
  const records: TestRecords = { test, project, site: vars.siteOf('job'), equipment: vars.equipmentOf('job') };
  return { engine, own, measured, test, records };
}

const HEAT_PUMP = { heat_type: 'Heat Pump' };
/**
 * Saves a duct test in place of the snapshot that reopened would take.
 */
const returnDuct = (engine: RAVAzedavo) => engine.saveTemporaryTest('Return Duct Leakage Test', 'Duct Test');

// The same mode may give different types: a heat pump in the efficiency mode is saved as a cooling
// snapshot, while its heating modes have names of their own. A program changes the extra parts of
// the test, but not its type.
it.each<Kind>([
  { mode: 'efficiency', type: 'A/C System Snapshot' },
  { mode: 'nist-efficiency', type: 'A/C System Snapshot' },
  { mode: 'efficiency', equipment: HEAT_PUMP, type: 'Heat Pump: Cooling Snapshot' },
  { mode: 'Heat Pump', equipment: HEAT_PUMP, type: 'Heat Pump: Heating Snapshot' },
  { mode: 'nist-efficiency-hp', equipment: HEAT_PUMP, type: 'Non-Invasive Heat Pump: Heating Snapshot' },
  { mode: 'Refrigeration', type: 'Refrigeration' },
  { mode: 'efficiency', program: 'RAZ', type: 'A/C System Snapshot' },
  { mode: 'efficiency', program: 'Title 24 - AOR', type: 'A/C System Snapshot' },
  { mode: 'efficiency', program: 'Energy Star', type: 'A/C System Snapshot' },
  { mode: 'efficiency', type: 'Return Duct Leakage Test', save: returnDuct },
  { mode: 'efficiency', program: 'RAZ', type: 'Return Duct Leakage Test', save: returnDuct },
])('a saved test is what was measured, after a restart too: $type in $mode of "$program"', async (kind) => {
  const { test, measured, engine } = await reopened(kind);
  // The heating side is set aside, since these cases are checked against the cooling families.
  const { heating: _, ...families } = measured;
  // The way through JSON drops undefined members and turns NaN into null, as storing as text does.
  // Without it the copy would ask for members that no stored text can hold.
  expect(test).toMatchObject({ ...SYSTEM, ...JSON.parse(JSON.stringify(families)), type: kind.type });
  // The efficiency has to stand at the top of the test as well as in its data.
  expect(test).toMatchObject({ specialTestType: kind.type, efficiency: (families['data'] as SavedTest).efficiency });
  // Both are false for the cases without a program and for RAZ, so neither extra part may turn up
  // there.
  const [ofTitle24, ofEnergyStar] = ['Title 24 - AOR', 'Energy Star'].map((program) => kind.program === program);
  expect([Boolean(test.title24), Boolean((test as { energystar?: object }).energystar)]).toEqual([
    ofTitle24,
    ofEnergyStar,
  ]);
  // The opened test must be another object than the one the engine still holds; otherwise the
  // comparison would say nothing about the store.
  expect(engine.savedTest?.testInfo).not.toBe(test);
});

it('a furnace test keeps its own side, and the air around it', async () => {
  const { test, measured } = await reopened({ mode: 'Gas Furnace', equipment: FURNACE });
  // These two come from the cooling data, although the test is one of heating.
  const { elevation, pressure_atmospheric } = (measured as { data?: SavedTest['data'] }).data ?? {};
  // The heating data, targets and source are expected directly in the test, in the places where a
  // cooling test has its own.
  expect(test).toMatchObject({ ...JSON.parse(JSON.stringify(measured.heating)), weather: measured['weather'] });
  // The data of the test therefore joins two origins: the furnace's readings, and the elevation
  // and pressure of the air.
  expect(test).toMatchObject({ type: 'Gas Furnace Data', data: { elevation, pressure_atmospheric } });
});

/**
 * Whose value stands where, by the labels of four places; a place without a label does not show it:
 * value | the page of a saved test | the live page of calculations | the report | the receipt
 */
const COOLING = `
pressure_evaporator / temperature_saturation_evaporator | | | Low Pressure (PSIG/°F): | L/P (PSIG/F):
pressure_condenser / temperature_saturation_condenser | | | High Pressure (PSIG/°F): | H/P (PSIG/F):
temperature_suction_line_condenser | | | Suction Line Temp (°F): | Suction Line Temp (F):
temperature_liquid_line | | | Liquid Line Temp (°F): | Liquid Line Temp (F):
temperature_discharge_line | | | Discharge Line Temp (°F): | Discharge Line Temp (F):
temperature_outdoor_dry_bulb | | | Outdoor Air Temp (°F): | ODA (F):
superheat | | | Superheat (°F): | Superheat (F):
subcooling | | | Subcooling (°F): | Subcooling (F):
compression_ratio | | | Compression Ratio: | Compression Ratio:
voltage_l1 / voltage_l2 / voltage_l3 | | | Condenser Voltage: | Condenser Voltage:
amperage_l1 / amperage_l2 / amperage_l3 | | | Condenser Amperage: | Condenser Amperage:
power_factor | | | Condenser Power Factor: | Condenser Power Factor:
power_condenser | | | Condenser Power (W): | Condenser Power (W):
temperature_entering_dry_bulb | | | Return Temp (°F): | Return Temp (F):
relative_humidity_entering | | | Return %RH: | Return %RH:
temperature_entering_wet_bulb | | | Return Wet Bulb (°F): | Return Wet Bulb (F):
temperature_leaving_dry_bulb | | | Supply Temp (°F): | Supply Temp (F):
relative_humidity_leaving | | | Supply %RH: | Supply %RH:
temperature_leaving_wet_bulb | | | Supply Wet Bulb (°F): | Supply Wet Bulb (F):
airflow_estimated | Airflow (estimated): | Estimated Airflow: | Airflow, Estimated (SCFM): | Airflow, Estimated (SCFM):
airflow | Airflow (measured): | Measured Airflow: | Airflow, Measured (SCFM): | Airflow, Measured (SCFM):
airflow_estimated_actual | | Estimated Actual Airflow: | |
pressure_static_total_external | | | Total External Static Pres (inH2O): | TESP (inH2O):
voltage_l1_ahu | | | AHU Voltage: | AHU Voltage:
amperage_l1_ahu | | | AHU Amperage: | AHU Amperage:
power_factor_ahu | | | AHU Power Factor: | AHU Power Factor:
power_ahu | | | AHU Power (W): | AHU Power (W):
Split | | | System Type: | System Type:
R22 | | | Refrigerant: | Refrigerant:
TXV | | | Metering Device: | Metering Device:
tonnage_nominal | | | Nominal Tonnage: | Nominal Tonnage (Tons):
airflow_nominal | | | Nom. Airflow (SCFM/Ton): | Nominal Airflow (SCFM):
target efficiency_seasonal | | | SEER: | SEER:
pressure_atmospheric | | | Atmospheric Pressure (PSIA): | ATM (PSIA):
elevation | | | Elevation (ft): | Elevation (ft):
weather temperature | | | Temperature (°F): | Temperature (F):
weather humidity | | | Humidity (%): | Humidity (%):
weather dewPoint | | | Dew Point (°F): | Dew Point (F):
tonnage_nominal / capacity_nominal | Nominal: | Nominal: | Nominal: | Nom Cap:
target capacity_total | Normalized: | Target: | Normalized: | Normalized:
capacity_total / total share | Actual: | Total: | |
capacity_sensible / sensible share | Sensible: | Sensible: | |
capacity_latent / latent share | Latent: | Latent: | |
capacity_total | | | Actual: | Actual:
capacity_sensible | | | Sensible: | Sens.:
capacity_latent | | | Latent: | Lat.:
sensible share | | | Sensible Efficiency: |
sensible_heat_ratio | Sensible Heat Ratio: | Sensible Heat Ratio: | Sensible Heat Ratio: | SHR:
target temperature_split | Δ Temperature Target: | Target Temperature Split: | Temp Split Target: | Temp Split Target:
temperature_split | Δ Temperature: | Temperature Split: | Temp Split: | Temp Split:
dehumidification | Dehumidification: | Dehumidification: | Dehumidification: |
dehumidification / dehumidification_alt | | | | Dehumidification:
dehumidification_alt | (none) | (none) | |
total share / sensible share / latent share / dehumidification_alt | | | (none) |
efficiency | EER: | EER: | EER: | EER:
efficiency_seasonal | Approx. SEER: | Approx. SEER: | Approx. SEER: | Approx. SEER:
fan efficacy | | | Fan Efficacy: | Fan Efficacy:
power_total | | | Total Power: | Total Power:
power_fan_draw_ahu | | Fan Efficacy: | |
velocity_face_filter1 | | Return Filter Face Velocity: | |
bypass_factor | Bypass Factor: | Bypass Factor: | |
enthalpy_entering | Return Enthalpy: | Return Enthalpy: | |
enthalpy_leaving | Supply Enthalpy: | Supply Enthalpy: | |
enthalpy_delta | Δ Enthalpy: | Enthalpy Difference: | |
dew_point_entering | Return Dew Point: | Return Dew Point: | |
dew_point_leaving | Supply Dew Point: | Supply Dew Point: | |
density_entering | Return Density: | Return Density: | |
density_leaving | Supply Density: | Supply Density: | |`;

/**
 * Just the rows that matter for heating. The total power has another label on the live page than
 * on the report, so each place is named separately.
 */
const HEAT_PUMP_IN_WINTER = `
temperature_vapor_line | | | Vapor Line Temp (°F): | Vapor Line Temp (F):
cop | COP: | COP: | COP: | COP:
power_total | | Power (Total): | Total Power: | Total Power:`;

/**
 * The slash may be part of a label or may join two owners; only the upright bar divides the cells.
 * The case row, for example, expects 33 and 9, in this order, behind a label that has a slash
 * itself.
 */
const COLD_BOX = `
Beverage Cooler | | | Ref. Application: | Ref. Application:
box_temperature / temperature_difference_evaporator | | | Case Temp (°F) / DTD (°F): | Case (F) / DTD (F):
Fan Cycling | | | Head Pres Ctrls: |
head_pressure_controls_min_temp | | | Min Cond Temp (°F): |
head_pressure_controls_pressure_cutoff / head_pressure_controls_pressure_cutin | | | Cnd Fan Cut-Out/In (PSIG): |
efficiency | EER: | EER: | EER: | EER:
cop | COP: | | COP: | COP:`;

/** With two stages, the low fire stands first. */
const FURNACE_WITH_STAGES = `
co_ambient | | | Ambient CO (ppm): | Ambient CO (ppm)
co_low_fire / co | | | CO (ppm): | CO (ppm):
o2_low_fire / o2 | | | O2 (%): |
temperature_air_low_fire / temperature_air | | | Air Temperature (°F): |
temperature_stack_low_fire / temperature_stack | | | Stack Temperature (°F): |
coaf_low_fire / coaf | | | COaf (ppm): | COaf (ppm):
excess_air_low_fire / excess_air | | | Excess Air (%): |
efficiency_gcv_low_fire / efficiency_gcv | | | Efficiency, Gross (%): |
efficiency_ncv_low_fire / efficiency_ncv | | | Efficiency, Net (%): |
o2 | | | | O2 (%)
temperature_air | | | | Air (F):
temperature_stack | | | | Stack (F):
excess_air | | | | Excess Air (%):
efficiency_gcv | | | | Efficiency, Gross (%):
efficiency_ncv | | | | Efficiency, Net (%):
dew_point_low_fire / dew_point / weather dewPoint | | | Dew Point (°F): |
weather dewPoint / dew_point | | | | Dew Point (F):
temperature_outdoor_air | | | Outdoor Air (°F): | ODA (F):
voltage_incoming | | | Incoming Voltage: | Incoming Voltage:
voltage_low | | | Low Voltage: | Low Voltage:
current_flame_rod | | | Flame Rod (uA): | Flame Rod (uA):
polarity | | | Polarity (L1-R): | Polarity (L1-R):
mfd_combustion_blower | | | Combustion Blower MFD | Combustion Blower MFD
current_combustion_blower | | | Combustion Blower Amps: | Combustion Blower Amps:
mfd_indoor_fan | | | Indoor Fan MFD: | Indoor Fan MFD:
current_indoor_fan | | | Indoor Fan Amps: | Indoor Fan Amps:
pf_indoor_fan | | | Indoor Fan PF: | Indoor Fan PF:
watts_indoor_fan | | | Indoor Fan Watts: | Indoor Fan Watts:
90+ Furnace | | | Heating Type: | Heating Type:
Propane | | | Fuel Type: | Fuel Type:
gas_supply_pressure_min | | | Min Gas Supply Pres. (inH2O): | Min Gas Supply Pres. (inH2O):
gas_supply_pressure_max | | | Max Gas Supply Pres. (inH2O): | Max Gas Supply Pres. (inH2O):
gas_manifold_pressure | | | Rated Manifold Pres. (inH2O): | Rated Manifold Pres. (inH2O):
gas_efficiency_rated | | | Rated Efficiency (AFUE): | Rated Efficiency (AFUE):
pressure_atmospheric | | | ATM (psia): | ATM (PSIA):
elevation | | | Elevation (ft): | Elevation (ft):
weather temperature | | | Temperature (°F): | Temperature (F):
weather humidity | | | Humidity (%): | Humidity (%):
pressure_fuel | | | Inlet Pressure: | Inlet Pressure (inH2O):
pressure_manifold_low_fire / pressure_manifold_after | | | Manifold Press.: | Manifold Press. (inH2O):
pressure_static_total_external_low_fire / pressure_static_total_external | | | TESP: | TESP (inH2O):
pressure_caz_low_fire / pressure_caz | | | CAZ Pressure (Pa): | CAZ Pressure (Pa):
draft_low_fire / draft | | | Draft: | Draft (inH2O):
target temperature_rise | | | Temp Rise Target: | Temp Rise Target:
temperature_rise_low_fire / temperature_rise | | | Temp Rise: | Temp Rise:
temperature_return_low_fire / temperature_return | | | Return Air (°F): | Return Air (F):
temperature_supply_low_fire / temperature_supply | | | Supply Air (°F): | Supply Air (F):
airflow_low_fire / airflow | | | Airflow: | Airflow (SCFM):
gas_input_rated_low_fire / gas_input_rated | | | Rated Input: | Rated Input:
gas_input_low_fire / gas_input | | | Meter Input: | Meter Input:
gas_output_low_fire / gas_output | | | Heat Output: | Heat Output:`;

/** The rows of a table by place: each label, and the owner of the value behind it. */
const placesOf = (table: string): Record<string, string>[] => {
  // One map for each of the four places, as the same label may stand for different values in
  // different places.
  const places: Record<string, string>[] = [{}, {}, {}, {}];
  for (const line of table.trim().split('\n')) {
    // The line "cop | COP: | | COP: | COP:" gives the owner cop and four labels, of which the
    // second is empty.
    const [owner, ...labels] = line.split('|').map((cell) => cell.trim());
    // An empty label is passed over, so in that example the map of the live page gets no entry for
    // cop.
    for (const [place, label] of labels.entries()) if (label) places[place]![label] = owner!;
  }
  return places;
};

/**
 * What the four places have in common once they are reduced to text. Either side may be missing.
 */
type Line = readonly [label: string | undefined, value: string | undefined];

/** The owner of the value behind each label that the table names; a label that stands there twice has both. */
function found(own: OwnValues, lines: readonly Line[], wanted: Record<string, string>): Record<string, string> {
  const shown: Record<string, string> = {};
  for (const [label = '', value = ''] of lines) {
    // A row without a label is looked up as (none), the word that the tables use for it.
    const name = label || '(none)';
    const owner = own.whose(value);
    // Labels that the table does not name are ignored, so a table need not be complete. A repeated
    // label joins its owners in the order of the rows: o2_low_fire followed by o2 becomes
    // "o2_low_fire / o2", and the other way round would fail.
    if (name in wanted) shown[name] = name in shown ? `${shown[name]} / ${owner}` : owner;
  }
  return shown;
}

/**
 * Makes each character half a unit wide, so a text of ten takes 5. The layout gets widths to work
 * with and needs no real font.
 */
const FACE: Typeface = { widthOf: (text: string) => text.length / 2 } as Typeface;

/** All texts of the report, in their order. */
function reportTexts(records: TestRecords) {
  const sections = defaultTemplate(records.test.specialTestType);
  // The fifth section and the layout are set here, over whatever the default template for this
  // type of test brings.
  const template: ReportTemplate = { ...sections, section5: 'Pressure/Duct', json: layout };
  const { page } = systemReport({ ...records, template, settings: usersUnits(), face: FACE });
  // Lines and other marks are dropped; the order of the texts is kept, which reportLines relies
  // on.
  return page.marks.filter((mark) => mark.what === 'text');
}

/** Each label of the report with the value in its line; a value may stand alone. */
function reportLines(records: TestRecords): Line[] {
  // Texts of one line have the same y and follow each other, label before value.
  const texts = reportTexts(records);
  return texts.flatMap(({ text, y }, at): Line[] => {
    // With "COP:" and "3.1" at the same height, the first text gives the pair.
    if (texts[at + 1]?.y === y) return [[text, texts[at + 1]!.text]];
    // The second text of a pair gives nothing, because its neighbour before has the same y. A text
    // alone at its height is kept without a label if it speaks of gallons or of Normalized;
    // headings and the like fall away.
    return texts[at - 1]?.y === y || !/gal|Normalized/.test(text) ? [] : [['', text]];
  });
}

// One table for each kind of test, with the equipment that brings out its rows.
it.each<Kind & { table: string }>([
  { mode: 'efficiency', table: COOLING },
  { mode: 'Heat Pump', equipment: HEAT_PUMP, table: HEAT_PUMP_IN_WINTER },
  { mode: 'Refrigeration', equipment: { targets: CASE }, table: COLD_BOX },
  { mode: 'Gas Furnace', equipment: FURNACE, table: FURNACE_WITH_STAGES },
])('each value of a test stands behind its own label: $mode', async ({ table, ...kind }) => {
  const { engine, own, test, records } = await reopened(kind);
  const { power_ahu, airflow } = engine.data;
  // Values that came from the constants were not filled in by fillEngine, so their owners have to
  // be made known before any text is traced.
  own.name({ ...SYSTEM, ...kind.equipment, ...kind.equipment?.targets });
  for (const part of ['total', 'sensible', 'latent'] as const) {
    const [measured, target] = [engine.data, engine.targets].map((family) => Number(family[`capacity_${part}`]));
    // The shares are worked out while a page is drawn and have no field in the engine. They are
    // named by the text that should appear: 30000 of a target of 40000 would be "75.0".
    own.name({ [`${part} share`]: ((100 * measured!) / target!).toFixed(1) });
  }
  // Worked out in the same way, but with two decimals: 500 W at an airflow of 1000 would be
  // "0.50".
  own.name({ 'fan efficacy': (Number(power_ahu) / Number(airflow)).toFixed(2) });
  // Value and share are put into one text, so a row that shows both is traced to both owners.
  const rows = (groups: readonly { rows: { label: string; value: string; share?: string }[] }[]): Line[] =>
    groups.flatMap((group) => group.rows.map(({ label, value, share = '' }) => [label, `${value} ${share}`] as const));
  // The order has to be that of the label columns in the tables: the page of the saved test, the
  // live page, the report, the receipt.
  const shown = [
    rows(resultGroups(test, engine.globalVars.units, (value, format) => engine.prettifyData(value, format))),
    rows(performanceGroups(engine)),
    reportLines(records),
    receiptReport(records, usersUnits()).map(({ label, value }): Line => [label, value]),
  ];
  const wanted = placesOf(table);
  // Whole maps are compared, so a label that the table names but a place does not show fails as
  // well.
  expect(shown.map((lines, place) => found(own, lines, wanted[place]!))).toEqual(wanted);

  // A program's finished test is opened among the live readings of a later one.
  const later = createEngine().engine;
  // A new engine with readings of its own, in the same mode, so that a value taken from it instead
  // of from the test would be noticed.
  later.mode = engine.mode;
  // The empty data and targets stand before the test, which replaces them when it has its own.
  expect(found(own, rows(performanceGroups(later, { data: {}, targets: {}, ...test } as OfTest)), wanted[1]!)).toEqual(
    wanted[1],
  );
});

it('the airflow for which a system was designed is printed for each ton', async () => {
  const save = (engine: RAVAzedavo) => {
    // Set inside save, which runs after reopened has filled the engine, so this value is the one
    // that is saved.
    engine.airflow_rated = 1050;
    engine.startSnapshot('test in');
  };
  const { records } = await reopened({ mode: 'efficiency', save });
  // The 1050 for the whole system, divided by its 3.5 tons, gives 300.
  const line = ['Rated Airflow (SCFM/Ton):', '300'];
  expect(reportLines(records)).toContainEqual(line);
  expect(receiptReport(records, usersUnits())).toContainEqual({ label: line[0], value: line[1] });
});

// Here the values belong to the project and not to the saved test, which only provides the records
// for the report.
it('the quick tests of a project stand in its report, each value behind its own label', async () => {
  const { own, records } = await reopened({ mode: 'efficiency', equipment: { tonnage_nominal: '3.5' } });
  const wanted = {
    'Elapsed Time': 'elapsed_time',
    'Start Temperature': 'temperature_start',
    'Start Pressure': 'pressure_start',
    'End Temperature': 'temperature_end',
    'End Pressure': 'pressure_end',
    'Test Pressure': 'pressure_test',
    Result: 'leak_test_result',
    'Return Dry Bulb': 'temperature_entering_dry_bulb',
    'Mixed Air': 'temperature_mixed_dry_bulb',
    'Mixed Air 2': 'temperature_mixed2_dry_bulb',
    'Attic Air': 'temperature_attic_dry_bulb',
    'Return Air Static': 'pressure_static_return_external',
    'Length of Run': 'duct_attic_run_length',
    'Duct Size': 'duct_attic_outside_diameter',
    'R-value': 'duct_attic_r_value',
    'Capacity Loss': 'capacity_loss',
    'Est. Duct Leakage': 'airflow_loss',
  };
  // Written into the project after the test was opened. The helper makes a value for each name and
  // remembers its owner.
  Object.assign(records.project, own.fill(Object.values(wanted)));
  // The tonnage comes from the equipment record and was not filled in by the helper, so the text
  // itself is expected in place of an owner.
  const all = { ...wanted, 'Nominal Tonnage': '3.5' };
  expect(found(own, reportLines(records), all)).toEqual(all);
});

// A loss of zero is a result and has to be printed, not left out like a value that is missing.
it('a tight return duct has a result, on the page of its test and in the report', async () => {
  const { engine, test, records } = await reopened({
    mode: 'efficiency',
    save: (engine) => {
      // Overwrites the losses that reopened has put into the project, before the duct test is
      // saved with them. The flag brings the "@ 25 Pa" into the label.
      Object.assign(engine.globalVars.projectOf()!, { capacity_loss: 0, airflow_loss: 0, leakage_at_25_pa: true });
      returnDuct(engine);
    },
  });
  const groups = resultGroups(test, engine.globalVars.units, (value, format) => engine.prettifyData(value, format));
  // The complete list of rows, so nothing else may stand on this page.
  expect(groups.flatMap(({ rows }) => rows.map(({ label, value }) => `${label} ${value}`))).toEqual([
    'Capacity Loss: 0.0%',
    'Estimated Duct Leakage @ 25 Pa: 0.0%',
  ]);
  // The report prints two decimals where the page has one. Other lines may stand around these.
  expect(reportLines(records)).toEqual(
    expect.arrayContaining([
      ['Capacity Loss', '0.00%'],
      ['Est. Duct Leakage', '0.00%'],
    ]),
  );
});

it("a retrofit's pressure test stands in its report, with its time and result", async () => {
  const { records } = await reopened({ mode: 'efficiency' });
  // Ninety seconds roll over into the next minute, so the test runs from 15:00:00 to 15:01:30 and
  // the report has to say 90.0.
  const [start, end] = [0, 90].map((second) => writeDate(new Date(2026, 4, 12, 15, 0, second)));
  const readings = {
    temperature_start: '70.0',
    pressure_start: '150.0',
    temperature_end: '80.0',
    pressure_end: '140.0',
  };
  // The readings are texts, as are the times, and the report adds the units.
  const sarnell = { ...readings, time_start: start, time_end: end, pressure_test: '153.1' };
  // The report has to find the readings in a record inside the project, not among the project's
  // own fields.
  Object.assign(records.project, { specialProjectType: 'Sarnell', sarnell });
  // The end pressure of 140.0 lies 13.1 below the test pressure of 153.1, and the result expected
  // for that is Fail.
  expect(reportLines(records)).toEqual(
    expect.arrayContaining([
      ['Elapsed Time', '90.0'],
      ['Start Temperature', '70.0 °F'],
      ['End Pressure', '140.0 PSIG'],
      ['Test Pressure', '153.1 PSIG'],
      ['Result', 'Fail'],
    ]),
  );
});

// The three spellings of the system type must lead to the same lines.
it.each(['Split', 'Split System', 'Mini-split'])(
  'the customer and each machine have their own lines on paper: %s',
  (system_type) => {
    const { ah_make, ah_model, ah_serial, condenser_make, condenser_model, condenser_serial } = SYSTEM;
    const { evaporator_make, evaporator_model, evaporator_serial } = SYSTEM;
    const location = { address: '1 Elm St', address2: 'Rear', city: 'Akron', state: 'OH', zip: '44301' };
    const customer = { name: 'Ann Lee', email: 'ann@example.com', phone: '555-0142' };
    // The test and the project are empty, so whatever is printed here comes from the site and the
    // equipment.
    const records: TestRecords = {
      test: {},
      project: {},
      site: { location, customer, latitude: 41.5, longitude: -81.25 },
      equipment: { ...SYSTEM, system_type, system_barcode: 'ZV-1', latitude: 41.5, longitude: -81.25 },
    };
    // The city, the state and the zip code share one line, while the second line of the address
    // has its own.
    const person = ['Ann Lee', '1 Elm St', 'Rear', 'Akron, OH 44301', 'ann@example.com', '555-0142'];
    // The place is printed with four decimals. The condenser comes first, then the values from the
    // ah_ fields, then the evaporator.
    const machines = [
      'ZV-1',
      '41.5000, -81.2500',
      condenser_make,
      condenser_model,
      condenser_serial,
      ah_make,
      ah_model,
      ah_serial,
      evaporator_make,
      evaporator_model,
      evaporator_serial,
    ];
    const ofReport = reportTexts(records).map(({ text }) => text);
    const ofReceipt = receiptReport(records, usersUnits()).map(({ value = '' }) => value);
    // Other texts are filtered out first. What remains must match in order and number, so a text
    // that is missing, printed twice or in the wrong place fails.
    for (const texts of [ofReport, ofReceipt])
      expect(texts.filter((text) => [...person, ...machines].includes(text))).toEqual([...person, ...machines]);
  },
);
