/*
 * Puts made-up furnaces and boilers through checkHeatingTargets and checks both the verdicts on
 * their readings and the ends of the zones behind them. Each case goes through settled, which
 * fills an engine with a rating plate and readings and runs the check once. The tests then read
 * the diagnostics or the targets of the engine it returns. Some change that same engine and check
 * again, because manifold targets may carry over from one run to the next.
 */
import { expect, it } from 'vitest';
import { DEMO_FURNACE, DEMO_FURNACE_DATA } from '../demo/demo-data';
import type { HeatingData } from '../state/families';
import type { HeatingKey } from '../state/heating-keys';
import type { EquipmentRecord } from '../../global-vars/records';
import { readBand } from './band';
import { engineWith } from '../fixtures/engine.fixture';

/**
 * The tables spread their own readings over these, so a row names only what differs. Some values
 * hang together: the supply of 118 is the return of 68 plus the rise of 50, and a row that changes
 * the rise must change the supply too.
 */
const GAS_80: HeatingData = {
  co: 25,
  coaf: 41,
  o2: 8.1,
  co2: 7.2,
  excess_air: 57,
  temperature_air: 68,
  temperature_stack: 360,
  efficiency_gcv: 80.5,
  efficiency_ncv: 89.3,
  pressure_fuel: 7,
  pressure_manifold: 3.5,
  draft: -0.03,
  temperature_return: 68,
  temperature_supply: 118,
  temperature_rise: 50,
  pressure_static_total_external: 0.6,
};

const settled = (plate: EquipmentRecord, data: HeatingData, elevation?: number) => {
  const engine = engineWith({ data: { elevation } });
  // The mode is kept both on the engine and in globalVars, and both are set before the equipment
  // record is asked for.
  engine.globalVars.mode = engine.mode = 'Gas Furnace';
  Object.assign(engine.globalVars.equipmentOf() ?? {}, plate);
  Object.assign(engine.data_heating, data);
  engine.checkHeatingTargets();
  return engine;
};

/** What lies outside of its zone, such as "co above". */
const findings = (...situation: Parameters<typeof settled>): string[] =>
  Object.entries(settled(...situation).diagnostics_heating).flatMap(([key, entry]) =>
    entry?.target_ref === 1 ? `${key} above` : entry?.target_ref === -1 ? `${key} below` : [],
  );

const PROPANE: HeatingData = { pressure_fuel: 11.2, pressure_manifold: 10, o2: 7, co2: 9.1, excess_air: 46 };
/**
 * The nulls wipe out the gas pressures of GAS_80. Left out of this object, 7 and 3.5 would remain
 * and be judged for an oil burner.
 */
const OIL: HeatingData = { pressure_fuel: null, pressure_manifold: null, o2: 5.2, co2: 11.6, excess_air: 31 };
/**
 * The net efficiency may pass 100 because it leaves the latent heat of the water vapor out of the
 * fuel's heat, and a condensing appliance wins some of that back.
 */
const CONDENSING: HeatingData = { temperature_stack: 104, efficiency_gcv: 95.5, efficiency_ncv: 104, draft: 0.08 };
/**
 * Fit for boilers only: setStage gives them no zone for the return, while 160 °F would be far too
 * warm for the return air of a furnace.
 */
const WATER: HeatingData = { temperature_return: 160, temperature_supply: 180, temperature_rise: 20 };

// Later spreads win, so the stack of 165 °F has to follow CONDENSING, whose 104 it replaces. The
// last row names neither kind nor fuel, and the readings of GAS_80 must still pass.
it.each<[string, string, HeatingData]>([
  ['80+ Furnace', 'Natural Gas', {}],
  ['80+ Furnace', 'Propane', PROPANE],
  ['80+ Furnace', 'Oil', { ...OIL, temperature_stack: 480, efficiency_gcv: 83, efficiency_ncv: 88 }],
  ['90+ Furnace', 'Natural Gas', CONDENSING],
  ['90+ Furnace', 'Propane', { ...PROPANE, ...CONDENSING }],
  ['90+ Boiler', 'Natural Gas', { ...CONDENSING, ...WATER, temperature_stack: 165 }],
  ['70+ Furnace', 'Natural Gas', { o2: 9.6, co2: 6.4, excess_air: 78, temperature_stack: 430, efficiency_gcv: 76 }],
  ['70+ Boiler', 'Natural Gas', { ...WATER, temperature_stack: 400 }],
  ['', '', {}],
])('a healthy %s with %s has no finding', (heat_type, fuel_type, readings) => {
  // A reading without a zone gives no finding either, so the zones themselves are pinned down in
  // the table of good ranges below.
  expect(findings({ heat_type, fuel_type }, { ...GAS_80, ...readings })).toEqual([]);
});

/**
 * With a return of 68 °F these limits allow a supply of 103 to 133 °F, so a rise of 78 and a
 * supply of 146 are both too high.
 */
const RISE = { gas_temperature_rise_rated_min: '35', gas_temperature_rise_rated_max: '65' };

it.each<[string, EquipmentRecord, HeatingData, string[]]>([
  ['gases in the room', {}, { co_ambient: 70 }, ['co_ambient above']],
  ['dirty flame', { heat_type: '80+ Furnace' }, { co: 214, coaf: 383 }, ['co above', 'coaf above']],
  [
    'stack that would melt its vent',
    { heat_type: '90+ Furnace' },
    { temperature_stack: 190 },
    ['temperature_stack above'],
  ],
  ['stack that condenses', { heat_type: '80+ Furnace' }, { temperature_stack: 210 }, ['temperature_stack below']],
  ['orifice for natural gas', { fuel_type: 'Propane' }, { pressure_manifold: 3.5 }, ['pressure_manifold below']],
  [
    'furnace without air',
    RISE,
    { temperature_rise: 78, temperature_supply: 146 },
    ['temperature_rise above', 'temperature_supply above'],
  ],
  ['weak inducer', { gas_pressure_switch: '0.65' }, { draft_induced: 0.5 }, ['draft_induced below']],
  ['strong inducer', { gas_pressure_switch: '0.65' }, { draft_induced: -1.5 }, []],
  ['tight ducts', {}, { pressure_static_total_external: 1.15 }, ['pressure_static_total_external above']],
  ['burner set high', { gas_input_rated: '80000' }, { gas_input: 92_000 }, ['gas_input above']],
])('findings of a furnace: %s', (_, plate, readings, expected) => {
  // What is right for these four depends on the kind of appliance or its fuel, which most rows
  // leave open. Blanking them keeps each row to the findings it causes itself; the stack rows put
  // their own value back, as readings are spread last.
  const sound = { ...GAS_80, temperature_stack: null, efficiency_gcv: null, efficiency_ncv: null, pressure_fuel: null };
  // Sorting frees the rows from the order of the diagnostics, so a row with several findings must
  // list them alphabetically.
  expect(findings(plate, { ...sound, ...readings }).sort()).toEqual(expected);
});

/** From where to where each reading is good: %, ppm, °F, inH2O, Pa (`pressure_caz`) and Btu/h. */
it.each<[string, EquipmentRecord, HeatingData, Partial<Record<HeatingKey, [from: number, to: number]>>]>([
  [
    'a gas furnace with an inducer, 5,000 ft high',
    {
      heat_type: '80+ Furnace',
      fuel_type: 'Natural Gas',
      gas_pressure_switch: '0.65',
      gas_input_rated: 80_000,
      gas_pressure_switch_low_fire: '0.4',
      gas_input_rated_low_fire: 50_000,
    },
    { temperature_return: 68, temperature_return_low_fire: 66 },
    {
      co: [0, 100],
      coaf: [0, 100],
      o2: [4.2, 10],
      co2: [6.154, 9.429],
      excess_air: [22.635, 91.743],
      temperature_air: [-40, 110],
      temperature_stack: [275, 470],
      efficiency_gcv: [75, 100],
      efficiency_ncv: [75, 111],
      pressure_fuel: [5, 10.5],
      pressure_manifold: [3.2, 3.8],
      temperature_return: [50, 80],
      temperature_rise: [30, 70],
      temperature_supply: [98, 138],
      temperature_supply_low_fire: [96, 136],
      draft: [-0.1, 0],
      draft_induced: [0.65, 5],
      draft_induced_low_fire: [0.4, 5],
      pressure_caz: [-15, 5],
      pressure_static_total_external: [0, 1.1],
      // A fifth less at this elevation.
      gas_input: [60_800, 84_000],
      gas_input_low_fire: [38_000, 52_500],
    },
  ],
  [
    'a condensing furnace for propane, by its plate',
    {
      heat_type: '90+ Furnace',
      fuel_type: 'Propane',
      gas_efficiency_rated: 96,
      gas_temperature_rise_rated_min: 35,
      gas_temperature_rise_rated_max: 65,
      gas_supply_pressure_min: 11,
      gas_supply_pressure_max: 14,
      gas_manifold_pressure: 10.5,
      gas_manifold_pressure_low_fire: 7,
      pressure_static_total_external_rated: 0.8,
    },
    {},
    {
      o2: [4.2, 9],
      co2: [7.8, 10.947],
      temperature_stack: [70, 149],
      efficiency_gcv: [85, 100],
      efficiency_ncv: [85, 108.5],
      pressure_fuel: [11, 14],
      pressure_manifold: [9.6, 11.4],
      pressure_manifold_low_fire: [6.4, 7.6],
      temperature_rise: [35, 65],
      pressure_caz: [-50, 5],
      pressure_static_total_external: [0, 1.4],
    },
  ],
  [
    'an oil furnace at a chimney, at 30 °F',
    { heat_type: '70+ Furnace', fuel_type: 'Oil' },
    { temperature_outdoor_air: 30 },
    {
      o2: [3, 7.3],
      co2: [10.021, 13.189],
      temperature_stack: [275, 570],
      efficiency_gcv: [65, 100],
      efficiency_ncv: [65, 106.5],
      draft: [-0.1, -0.00804],
      pressure_caz: [-5, 5],
    },
  ],
  [
    'a gas boiler at a chimney, at 30 °F',
    { heat_type: '80+ Boiler', fuel_type: 'Natural Gas' },
    { temperature_outdoor_air: 30 },
    {
      temperature_stack: [275, 470],
      efficiency_gcv: [75, 100],
      draft: [-0.1, -0.00804],
      draft_low_fire: [-0.1, -0.00804],
      pressure_caz: [-5, 5],
      pressure_caz_low_fire: [-5, 5],
    },
  ],
  [
    'a newer oil furnace at a chimney, without the outdoor air',
    { heat_type: '80+ Furnace', fuel_type: 'Oil' },
    {},
    { temperature_stack: [275, 570], efficiency_gcv: [75, 100], draft: [-0.1, -0.00201], pressure_caz: [-5, 5] },
  ],
  ['a condensing boiler', { heat_type: '90+ Boiler' }, {}, { temperature_stack: [70, 194] }],
])('good ranges of %s', (_, plate, readings, expected) => {
  // All rows are at 5,000 ft. For a rated input of 80,000 only the lower end gives way: 80,000 ×
  // 0.8 × 0.95 = 60,800, while the upper end stays 80,000 × 1.05 = 84,000. GAS_80 is not mixed in,
  // so a zone that needs a reading, such as the supply's, needs it in the row.
  const { targets_heating: targets } = settled(plate, readings, 5000);
  for (const [key, ends] of Object.entries(expected)) {
    // A quantity without a band makes the destructuring throw, so a zone that has gone missing
    // fails the test as well.
    const { idealFrom, idealTo } = readBand(targets, key)!;
    expect(idealFrom, key).toBeCloseTo(ends[0], 2);
    // Two digits tolerate an error of almost 0.005, which would let 0 pass for a draft limit of
    // -0.00201.
    expect(idealTo, key).toBeCloseTo(ends[1], key === 'draft' ? 5 : 2);
  }
});

it('a burner that is set for thin air is not accused', () => {
  const lowered = { ...GAS_80, gas_input: 64_000 };
  const plate: EquipmentRecord = { heat_type: '80+ Furnace', fuel_type: 'Natural Gas', gas_input_rated: '80000' };
  // 64,000 is four fifths of the rated 80,000. At 5,000 ft that lies above the lower end of
  // 60,800; at sea level the same input is too low.
  expect([5000, 0].map((feet) => settled(plate, lowered, feet).diagnostics_heating.gas_input?.target_ref)).toEqual([
    0, -1,
  ]);
});

it('the clocked meter says what the manifold pressure should be, and its target has a band', () => {
  const engine = settled({ ...DEMO_FURNACE, gas_manifold_pressure: '3.2' }, DEMO_FURNACE_DATA);
  // Stands in for the target that a clocked meter leaves, without a band. It differs from the
  // plate's 3.2, so falling back on the plate would show. The first run has already left the
  // pressure_manifold target that isClocked asks for.
  engine.targets_heating.pressure_manifold_after = 3.5;
  engine.checkHeatingTargets();
  expect(engine.targets_heating.pressure_manifold_after).toBeCloseTo(3.5);
  // A verdict needs a band, which setManifold lays around a clocked target that has none.
  expect(engine.diagnostics_heating.pressure_manifold_after?.target_ref).toBe(0);
});

it('no manifold pressure stays of a furnace whose plate was forgotten', () => {
  const engine = settled({ fuel_type: 'Propane', gas_manifold_pressure_low_fire: 7 }, { pressure_manifold: 10 });
  expect(engine.diagnostics_heating.pressure_manifold?.target_ref).toBe(0);
  // Object.assign copies undefined too, so these keys overwrite the old plate. With no gas input
  // the meter doesn't count as clocked, and the next check works the manifold targets out afresh.
  Object.assign(engine.globalVars.equipmentOf()!, { fuel_type: undefined, gas_manifold_pressure_low_fire: undefined });
  Object.assign(engine.data_heating, { pressure_manifold: 3.5 });
  engine.checkHeatingTargets();
  // 3.5 is too low for propane, so this verdict shows that the propane target is gone.
  expect(engine.diagnostics_heating.pressure_manifold?.target_ref).toBe(0);
  expect(engine.targets_heating.pressure_manifold_low_fire).toBeUndefined();
});

// Without a rated pressure setManifold clears the manifold targets, and -0.02 gets no verdict. A
// usual pressure on the plate, or another kind of appliance, brings the zone back.
it.each<[string, EquipmentRecord, string[]]>([
  ['whose plate names none', {}, []],
  ['whose plate names one near zero', { gas_manifold_pressure: '-0.02' }, []],
  ['whose plate names a usual one', { gas_manifold_pressure: '3.5' }, ['pressure_manifold below']],
  ['that does not condense', { heat_type: '80+ Boiler' }, ['pressure_manifold below']],
  ['that is a furnace', { heat_type: '90+ Furnace' }, ['pressure_manifold below']],
])('the manifold pressure behind the fan-led valve of a condensing boiler %s', (_, plate, expected) => {
  // The plate is spread last so that the final two rows can replace the condensing boiler.
  expect(findings({ heat_type: '90+ Boiler', ...plate }, { pressure_manifold: -0.02 })).toEqual(expected);
});

it('a condensing boiler on hot radiators is sound', () => {
  const plate = { heat_type: '90+ Boiler', gas_efficiency_rated: '95' };
  // Water that returns at 160 °F is too hot to condense much of the flue gas, so 87.3% must pass
  // although the plate promises 95%.
  expect(findings(plate, { ...WATER, efficiency_gcv: 87.3, efficiency_ncv: 96.9, temperature_stack: 172 })).toEqual([]);
});

it('a clocked appliance that was taken for a condensing boiler has its usual pressure again', () => {
  // The gas input alone would make the meter look clocked, but this kind of boiler has its
  // manifold targets cleared.
  const engine = settled({ heat_type: '90+ Boiler' }, { pressure_manifold: 3.5, gas_input: 90_000 });
  expect(engine.diagnostics_heating.pressure_manifold?.target_ref).toBeUndefined();
  Object.assign(engine.globalVars.equipmentOf()!, { heat_type: '90+ Furnace' });
  // As pressure_manifold has no target, isClocked says no and the usual one is set. Going by the
  // gas input alone, setManifold would skip the empty targets and leave 3.5 without a verdict.
  engine.checkHeatingTargets();
  expect(engine.diagnostics_heating.pressure_manifold?.target_ref).toBe(0);
});

it('the heat that a boiler gives to its water tells no airflow', () => {
  const airflow = (heat_type: string) => settled({ heat_type }, { ...GAS_80, gas_input: 100_000 }).data_heating.airflow;
  // The heat given to the air is 100,000 × 80.5% = 80,500 Btu/h; divided by 1.08 × 50 °F, that
  // makes about 1,491 CFM. A boiler's rise is that of its water, so the formula doesn't apply.
  expect(airflow('80+ Furnace')).toBeCloseTo(80_500 / (1.08 * 50), 6);
  expect(airflow('80+ Boiler')).toBeUndefined();
});
