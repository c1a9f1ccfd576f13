/*
 * Builds the records that report tests work on: saved tests made by running the engine on its demo
 * data, joined with a fixed project, site and system. The entries of the table are functions, so
 * an engine is set up and run only when its records are asked for. For a snapshot the mode comes
 * first, then the demo data, then values laid over it, then the calculations. Display settings and
 * a template with its layout filled in come from separate helpers.
 */
import { createEngine } from '../engine/create-engine';
import { STANDARD_ATMOSPHERE } from '../engine/formulas/saturation';
import type { DisplaySettings } from '../engine/units/unit-scales';
import { initialUnitSettings, type UnitSettings } from '../global-vars/unit-settings';
import layout from '../../assets/pdf_templates/main.json' with { type: 'json' };
import type { ReportedEquipment, ReportedSite, SavedTest, TestRecords } from './report-records';
import { defaultTemplate, type ReportTemplate } from './report-template';

/**
 * Only the units that differ need to be named; they are laid over the initial settings.
 */
export const usersUnits = (units: Partial<UnitSettings> = {}): DisplaySettings => ({
  units: { ...initialUnitSettings(), ...units },
  atmosphere: STANDARD_ATMOSPHERE,
});

const SITE: ReportedSite = {
  latitude: 41.7508,
  longitude: -88.1535,
  location: { address: '418 Alder Lane', city: 'Naperville', state: 'IL', zip: '60540' },
  customer: {
    name: 'Maria Delgado',
    first_name: 'Maria',
    last_name: 'Delgado',
    email: 'maria.delgado@example.com',
    phone: '(630) 555-0142',
  },
};

const SPLIT_SYSTEM: ReportedEquipment = {
  name: 'Upstairs System',
  system_type: 'Split',
  system_barcode: 'ZV-2114-07731',
  latitude: 41.7508,
  longitude: -88.1535,
  condenser_make: 'Northfield',
  condenser_model: 'AC16-036-230',
  condenser_serial: '2114E07731',
  ah_make: 'Northfield',
  ah_model: 'AHV-36-B',
  ah_serial: '2109K11482',
  evaporator_make: 'Northfield',
  evaporator_model: 'CPL-3642',
  evaporator_serial: '2110C55120',
};

type Demo = 'defaultData' | 'defaultHeatPumpData' | 'defaultNISTData' | 'refrigerationDemoData';

/** A snapshot of one of the engine's demo systems, as its project keeps it. */
function snapshot(demo: Demo, type: string, mode: string): SavedTest {
  const { engine, globals } = createEngine();
  // The engine and its globals each hold a mode, so both are set, and before the demo data is
  // loaded.
  engine.mode = globals.mode = mode;
  engine[demo]();
  // Comes after the demo data, which could otherwise overwrite these values, and before the
  // calculations that are to work with them.
  Object.assign(engine.data, { elevation: 640, pressure_atmospheric: 14.363, airflow: 1082 });
  engine.weather = { currently: { temperature: 90.8, humidity: 0.48, dewPoint: 68.7 } };
  for (const key of [
    'pressure_evaporator',
    'pressure_condenser',
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_discharge_line',
    'airflow',
  ] as const)
    engine.source[key] = 'Testo';
  for (const place of ['entering', 'leaving'] as const)
    engine.source[`temperature_${place}_dry_bulb`] = engine.source[`relative_humidity_${place}`] = 'Fieldpiece';
  // With this spelling badgeOf looks for 'iDVM510 voltage' under a voltage key and for 'iDVM510
  // amperage' under the other.
  engine.source.voltage_l1 = engine.source.amperage_l1 = 'iDVM-510';
  // Each pass starts from what the one before left in the engine, and the snapshot holds the state
  // after the third.
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  engine.takeSnapshot(type);
  // The name lies beside testInfo, not in it, so it is added by hand. Were no test saved,
  // spreading undefined would give an empty object and no error.
  return { ...(engine.savedTest?.testInfo as SavedTest), test_name: engine.savedTest?.test_name };
}

function furnaceSnapshot(): SavedTest {
  const { engine, globals } = createEngine();
  engine.mode = globals.mode = 'Gas Furnace';
  engine.gasFurnaceDemoData();
  Object.assign(engine.data, { elevation: 640, pressure_atmospheric: 14.402 });
  Object.assign(engine.data_heating, {
    co_low_fire: 12,
    o2_low_fire: 9.2,
    temperature_stack_low_fire: 98.4,
    pressure_manifold_low_fire: 1.68,
    airflow: 1318,
    airflow_low_fire: 1184,
    gas_input_low_fire: 51400,
    temperature_rise_low_fire: 38.2,
  });
  engine.weather = { currently: { temperature: 38.1, humidity: 0.72, dewPoint: 29.9 } };
  engine.source_heating = { co: 'Testo', o2: 'Testo', co_ambient: 'Caldrix', voltage_incoming: 'Testo' };
  engine.checkHeatingTargets();
  engine.takeSnapshotHeating('Gas Furnace Data');
  return { ...(engine.savedTest?.testInfo as SavedTest), test_name: engine.savedTest?.test_name };
}

/**
 * The ratings are text here. Make, model and serial stand in the ah fields, from which
 * equipmentBlock takes them for 'Heat Only'.
 */
const FURNACE: ReportedEquipment = {
  name: 'Basement Furnace',
  system_type: 'Heat Only',
  system_barcode: 'ZV-1908-33120',
  ah_make: 'Northfield',
  ah_model: 'GF96-080-2S',
  ah_serial: '1908H33120',
  heat_type: '90+ Furnace',
  fuel_type: 'Natural Gas',
  multi_stage_heat_system: true,
  gas_supply_pressure_min: '4.5',
  gas_supply_pressure_max: '10.5',
  gas_manifold_pressure: '3.5',
  gas_efficiency_rated: '96',
  gas_input_rated: '80000',
  gas_input_rated_low_fire: '52000',
};

/** One test of each kind with its project, site and system. */
export const SAVED_TESTS = {
  // Site and equipment are cloned on every call, so a test that changes its records leaves the
  // shared constants as they were.
  cooling: (): TestRecords => ({
    test: snapshot('defaultData', 'A/C System Snapshot', 'efficiency'),
    project: { name: 'Delgado' },
    site: structuredClone(SITE),
    equipment: structuredClone(SPLIT_SYSTEM),
  }),
  heatPump: (): TestRecords => ({
    test: snapshot('defaultHeatPumpData', 'Heat Pump: Heating Snapshot', 'Heat Pump'),
    project: { name: 'Delgado' },
    site: structuredClone(SITE),
    equipment: structuredClone(SPLIT_SYSTEM),
  }),
  // The targets go on a new object around the clone, so the other kinds of test do not get them.
  refrigeration: (): TestRecords => ({
    test: snapshot('refrigerationDemoData', 'Refrigeration', 'Refrigeration'),
    project: { name: 'Cold store' },
    site: structuredClone(SITE),
    equipment: {
      ...structuredClone(SPLIT_SYSTEM),
      targets: {
        application: 'Beverage Cooler',
        box_temperature: 33,
        temperature_difference_evaporator: 9,
        head_pressure_controls: 'Fan Cycling',
        head_pressure_controls_min_temp: 90,
        head_pressure_controls_pressure_cutoff: 203,
        head_pressure_controls_pressure_cutin: 278,
      },
    },
  }),
  furnace: (): TestRecords => ({
    test: furnaceSnapshot(),
    project: { name: 'Delgado' },
    site: structuredClone(SITE),
    equipment: structuredClone(FURNACE),
  }),
  /** Saved right after the start, in a project that knows nothing of its customer. */
  empty: (): TestRecords => ({ test: {}, project: {} }),
} satisfies Record<string, () => TestRecords>;

/**
 * Later spreads win: the layout replaces the empty json of the default, and choices can replace
 * both. The imported layout is shared by the templates made here, not copied.
 */
export const templateFor = (testType: string | undefined, choices: Partial<ReportTemplate> = {}): ReportTemplate => ({
  ...defaultTemplate(testType),
  json: layout,
  ...choices,
});
