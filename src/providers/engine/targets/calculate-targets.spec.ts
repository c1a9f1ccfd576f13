/*
 * Checks the targets that calculateTargets writes into an engine, for whole systems, for repeated
 * runs and for unusable readings. A test builds an engine with engineWith, runs calculateTargets
 * on it, and then reads the results from engine.targets or, for the ghost pressures, from
 * engine.data. Both are changed in place, so a second run on the same engine starts from what the
 * first one left, and several tests depend on exactly that. The expected numbers go through
 * expectBands, which checks as many parts of a band as a test lists.
 */
import { describe, expect, it } from 'vitest';
import type { Targets } from '../state/families';
import type { TargetKey } from '../state/target-keys';
import { calculateTargets } from './calculate-targets';
import { engineWith, type Setup } from '../fixtures/engine.fixture';
import { getTargetSaturationTemperature } from './pressure-targets';

/** [target, reach below, reach above] and, where they are written, the ends of the gauge. */
type Expected = Partial<Record<string, (number | undefined)[]>>;

/**
 * Compares by position: the first value of a band belongs to the bare quantity, the next two to
 * its reaches and the last two to its gauge. A shorter list leaves the remaining parts unchecked,
 * so [40] says nothing about the reaches.
 */
function expectBands(targets: Targets, expected: Expected): void {
  for (const [quantity, band = []] of Object.entries(expected)) {
    // The order must match that of the values in Expected. In [1200, 120, 120, 600, 1800] the
    // fourth value, 600, is compared with airflow_lower_bounds.
    const suffixes = ['', '_ideal_low', '_ideal_high', '_lower_bounds', '_upper_bounds'];
    band.forEach((value, i) => {
      const key = `${quantity}${suffixes[i]}` as TargetKey;
      // An undefined in the list is a claim of its own: the target must be missing, which differs
      // from leaving the place out. The key is passed as the message, so that a failure names the
      // part of the band that is wrong.
      if (value === undefined) expect(targets[key], key).toBeUndefined();
      else expect(targets[key], key).toBeCloseTo(value, 3);
    });
  }
}

/**
 * The nominal airflow is per ton and given as text, so the rows also show that text counts as a
 * number: 400 × 3 makes a target of 1200 CFM, with 120 to either side and a gauge from 600 to
 * 1800.
 */
const THREE_TONS = { tonnage_nominal: 3, airflow_nominal: '400' };
/**
 * A missing target and missing reaches. It holds three values, so the gauge stays unchecked unless
 * a row appends its ends, as in [...NONE, 30, 80].
 */
const NONE = [undefined, undefined, undefined];

/**
 * One row per system, with its key as the test's title. Values within a row hang together: in the
 * first one the split of 18.414 taken from return air of 75 gives 56.586 for the leaving dry bulb,
 * and 3 less, 53.586, for the wet bulb. A change to one formula can therefore move several numbers
 * of a row.
 */
const SYSTEMS: Record<
  string,
  Setup & { record?: Record<string, number | string>; density?: number; expected: Expected }
> = {
  'an expansion valve in summer': {
    system: { ...THREE_TONS, blower_motor_type: 'ECM' },
    data: {
      temperature_outdoor_dry_bulb: '95',
      temperature_entering_dry_bulb: 75,
      temperature_entering_wet_bulb: 63,
      relative_humidity_entering: 51,
      dew_point_entering: 56,
      temperature_liquid_line: 105,
      pressure_evaporator: 68,
      pressure_condenser: 242.76,
    },
    expected: {
      temperature_saturation_evaporator: [40],
      temperature_saturation_condenser: [115],
      pressure_evaporator: [68.564, 4.2749, 4.446, 0, 150],
      pressure_condenser: [242.7558, 9.9309, 10.2222, 0, 340],
      compression_ratio: [3.0921, 0.27, 0.2968],
      superheat: [12, 6, 12, 0, 30],
      subcooling: [10, 3, 3],
      temperature_suction_line_condenser: [51.6132, 6, 12],
      temperature_liquid_line: [105, 3, 3, 65, 145],
      approach: [10, 3, 3],
      airflow: [1200, 120, 120, 600, 1800],
      airflow_estimated: [1200, 120, 120, 600, 1800],
      temperature_split: [18.414, 3, 3],
      temperature_leaving_dry_bulb: [56.586, 3, 3, 30, 80],
      temperature_leaving_wet_bulb: [53.586, 10, 6, 32, 63],
      temperature_entering_wet_bulb: [63, 4, 8],
      temperature_discharge_line: [225, 125, 0, 35, 300],
      enthalpy_delta: [6.6667, 0.6667, 0.6667],
      capacity_total: [34362, 3436.2, 0, 16088.544, 36080.1],
      capacity_sensible: [23864.544, 2386.4544, 2386.4544, 16705.1808, 31023.9072],
      capacity_latent: [10497.456, 10497.456, 11547.2016, 0, 34362],
      sensible_heat_ratio: [0.6945, 0.1131, 0.1131],
      efficiency_seasonal: [14.5, 2.5, 2.5, 0, 22.5],
      efficiency: [12.035, 2.25, 2.25, 0, 20.25],
      temperature_outdoor_dry_bulb: [82.5, 12.5, 32.5, 55, 125],
      temperature_vapor_line: [undefined],
      power_total: [2855.1724, 571.0345, 571.0345, 0, 50000],
    },
  },
  'a piston without any reading': {
    system: { metering_device: 'Piston' },
    expected: {
      temperature_saturation_evaporator: [undefined],
      temperature_saturation_condenser: [undefined],
      pressure_evaporator: NONE,
      pressure_condenser: NONE,
      compression_ratio: NONE,
      superheat: [undefined, undefined, 5, 0, 45],
      subcooling: [20, 10, 25],
      temperature_suction_line_condenser: [55, 5, 10],
      temperature_liquid_line: [undefined, 4, 15, undefined, undefined],
      // All 20 °F by which the condenser is above the outdoor air go into the target subcooling; 10 are usual.
      approach: [0, 3, 13],
      airflow: [400, 40, 40, 200, 600],
      temperature_split: [20.691, 3, 3],
      temperature_leaving_dry_bulb: [undefined, 3, 3],
      temperature_leaving_wet_bulb: [undefined, 10, 6, 32, 56],
    },
  },
  'a piston in summer': {
    system: { ...THREE_TONS, metering_device: 'Piston' },
    data: {
      temperature_outdoor_dry_bulb: 95,
      temperature_entering_dry_bulb: 80,
      temperature_entering_wet_bulb: 67,
    },
    targets: { subcooling_fixed: 12, superheat_non_fixed: 9 },
    expected: {
      superheat_non_fixed: [12],
      superheat: [11.884, 5, 5, 0, 45],
      subcooling_non_fixed: [10],
      subcooling: [12, 10, 25],
      temperature_suction_line_condenser: [56.884, 5, 10],
      temperature_liquid_line: [103, 4, 7, 63, 143],
      approach: [8, 3, 5],
    },
  },
  'humid return air, which loads both coils': {
    data: {
      temperature_outdoor_dry_bulb: 90,
      temperature_entering_dry_bulb: 75,
      relative_humidity_entering: 70,
      dew_point_entering: 60,
    },
    expected: { temperature_saturation_evaporator: [46], temperature_saturation_condenser: [115.5] },
  },
  'a heat pump in winter': {
    system: { ...THREE_TONS, mode: 'Heat Pump' },
    data: { temperature_outdoor_dry_bulb: 47, temperature_entering_dry_bulb: 70 },
    expected: {
      temperature_saturation_evaporator: [34.4649, 4, 4],
      temperature_saturation_condenser: [103.7, 11, 11],
      pressure_evaporator: [60.807, 5.258, 5.5484],
      pressure_condenser: [206.8224, 31.2816, 34.9272],
      compression_ratio: [2.9339, 0.5868, 0.7168],
      temperature_liquid_line: [93.7, 5, 5, 53.7, 133.7],
      approach: [23.7, 5, 5],
      temperature_split: [26.7615, 5, 5],
      temperature_leaving_dry_bulb: [96.7615, 3, 3, 30, 140],
      temperature_entering_dry_bulb: [65, 10, 10],
      // From the capacity target of the previous run.
      enthalpy_delta: [2.2222, 0.2222, 0.2222],
      capacity_total: [39885.3396, 5202.4356, 0, 26906.904, 41879.6066],
      capacity_sensible: [39885.3396, 5202.4356, 0, 26906.904, 41879.6066],
      capacity_latent: [0, 500, 500, 1000, 5000],
      sensible_heat_ratio: [1, 0.1, 0.1],
      temperature_outdoor_dry_bulb: [32.5, 32.5, 32.5, -30, 100],
      temperature_vapor_line: [157],
      power_total: [3895.4331, 779.0866, 779.0866, 0, 50000],
    },
  },
  'a heat pump without outdoor air': {
    system: { ...THREE_TONS, mode: 'Heat Pump' },
    data: { temperature_entering_dry_bulb: 85 },
    expected: {
      temperature_saturation_evaporator: [undefined, 4, 4],
      pressure_condenser: NONE,
      temperature_split: [undefined, 5, 5],
      temperature_leaving_dry_bulb: [undefined],
      temperature_suction_line_condenser: [undefined],
      capacity_total: [undefined, 4000, 0, 4000, 18000],
      power_total: NONE,
    },
  },
  'a wine cooler in the cold, its head pressure held up': {
    system: { mode: 'Refrigeration', metering_device: 'Cap. Tube' },
    data: { temperature_outdoor_dry_bulb: 0 },
    // Typed for the valve that was there before.
    targets: { superheat_non_fixed: 8 },
    record: {
      application: 'Wine Cooler',
      box_temperature: 55,
      temperature_difference_evaporator: '20',
      temperature_difference_condenser: 10,
      head_pressure_controls: 'Fan Cycling',
      head_pressure_controls_min_temp: '70',
      head_pressure_controls_temperature_differential: '20',
      head_pressure_controls_min_pressure: '200',
      head_pressure_controls_pressure_differential: '40',
    },
    expected: {
      temperature_saturation_evaporator: [35, 3, 3],
      temperature_saturation_condenser: [80, 10, 10],
      pressure_condenser: [220, 20, 20],
      // The control holds the condenser at 90 °F at most, which is 90 °F above the air outdoors.
      temperature_difference_condenser: [20, 10, 70],
      superheat: [12, 6, 60, 0, 90],
      subcooling: [10, 5, 5],
      temperature_liquid_line: [70, 10, 10, 30, 110],
      approach: NONE,
      capacity_latent: NONE,
      temperature_entering_dry_bulb: [55, 3, 3],
      relative_humidity_entering: [65, 10, 10],
      dew_point_entering: [42.2, 4, 4],
      temperature_entering_wet_bulb: [48, 1.8, 1.8],
      temperature_leaving_dry_bulb: [...NONE, 30, 80],
      temperature_leaving_wet_bulb: NONE,
    },
  },
  'a freezer on a warm day, where the control rests': {
    system: { mode: 'Refrigeration' },
    data: { temperature_outdoor_dry_bulb: 60 },
    record: {
      application: 'Walk-in Freezer',
      box_temperature: 0,
      temperature_difference_evaporator: 10,
      temperature_difference_condenser: 10,
      head_pressure_controls: 'Fan Cycling',
      head_pressure_controls_min_temp: 70,
      head_pressure_controls_min_pressure: 200,
      head_pressure_controls_pressure_differential: 40,
    },
    expected: {
      temperature_saturation_evaporator: [-10, 3, 3],
      temperature_saturation_condenser: [80, 3, 3],
      approach: [10, 3, 12],
      relative_humidity_entering: NONE,
    },
  },
  'a program that supplies the airflow': {
    system: { ...THREE_TONS, user_supplied_targets: { airflow: 350, airflow_minus: 0, airflow_plus: 0.2 } },
    expected: { airflow: [1050, 0, 210, 525, 1575], airflow_estimated: [1050, 0, 210, 525, 1575] },
  },
  'a rated airflow and a rated capacity': {
    system: {
      ...THREE_TONS,
      airflow_rated: '1200',
      airflow_nominal: '350',
      capacity_rated: 36000,
      extended_performance_conditions: 'Custom',
      blower_motor_type: 'PSC',
      efficiency_seasonal: '17+',
    },
    density: 0.07,
    expected: {
      airflow: [1200, 120, 120, 600, 1800],
      temperature_split: [20.691, 3, 3],
      capacity_total: [36000, 9184.464, 0, 19039.536, 37800],
      // 0.24 × 0.07 × 60 × 1200 × 3 ÷ 36000 to either side of what 1.0081 × 1200 × 20.691 makes.
      sensible_heat_ratio: [0.7449, 0.1505, 0.0511],
      efficiency_seasonal: [17, 2.5, 2.5, 0, 25],
    },
  },
};

describe('targets of a whole system', () => {
  // What remains after expected, record and density are taken out is the setup for engineWith, so
  // a new field of a row reaches the engine unless it is taken out here as well.
  it.each(Object.entries(SYSTEMS))('%s', (_, { expected, record, density, ...setup }) => {
    const engine = engineWith(setup);
    // The record must be there before the run, because setRefrigerationAir reads the application
    // and the box temperature from the equipment: the wine cooler's box of 55 °F becomes the
    // target of the entering dry bulb. Rows without a record set undefined.
    engine.globalVars.equipment['staging'].targets = record;
    // Only the row with a rated capacity gives a density; for the others this argument is
    // undefined.
    calculateTargets(engine, density);
    expectBands(engine.targets, expected);
  });
});

// The first four tests calculate twice on one engine. Splitting them into separate engines would
// take away what they check, since the targets of the first run are the starting point of the
// second.
describe('what carries over from run to run', () => {
  it('after a change from a valve to a piston the usual targets hold, not those that were typed before', () => {
    const engine = engineWith({ targets: { subcooling_fixed: 8, superheat_non_fixed: 10 } });
    calculateTargets(engine);
    expectBands(engine.targets, { superheat: [10, 4, 14, 0, 30], subcooling: [10, 3, 3] });
    // Only the device changes; the typed 8 and 10 have been through a run with the valve by now.
    // The second run must give 20 and 12 in their place, whereas the row "a piston in summer"
    // shows that a subcooling typed for a piston does count.
    engine.metering_device = 'Piston';
    calculateTargets(engine);
    expectBands(engine.targets, { subcooling: [20, 10, 25], superheat_non_fixed: [12] });
  });

  it('a heat pump that has heated before it cools has the narrower bands of an air conditioner', () => {
    const data = { temperature_outdoor_dry_bulb: 88, temperature_entering_dry_bulb: 75 };
    const engine = engineWith({ system: { mode: 'Heat Pump' }, data });
    calculateTargets(engine);
    // The run before this has written the reaches of heating, which are 4 °F at the evaporator and
    // 11 °F at the condenser in the row "a heat pump in winter". Cooling has to overwrite both
    // with 3.
    engine.mode = 'efficiency';
    calculateTargets(engine);
    const { targets } = engine;
    // The condenser's target follows the outdoor air, 88 + 20 = 108, just as 95 gives 115 in the
    // first row of SYSTEMS.
    expectBands(targets, {
      temperature_saturation_evaporator: [40, 3, 3],
      temperature_saturation_condenser: [108, 3, 3],
    });
  });

  it('the supply air of a heat pump is judged after a freezer, which has no target for it', () => {
    const data = { temperature_outdoor_dry_bulb: 47, temperature_entering_dry_bulb: 70 };
    const engine = engineWith({ system: { mode: 'Refrigeration' }, data });
    // This run leaves the target and both reaches of the leaving dry bulb undefined, so the next
    // one has to write all three, not the target alone.
    calculateTargets(engine);
    engine.mode = 'Heat Pump';
    calculateTargets(engine);
    // The split is read back from the result, since setHeatPumpAir adds it to the return air:
    // 0.4545 × 47 + 5.4 = 26.7615, which makes 96.7615. If the split were missing, Number would
    // turn it into NaN and the comparison would fail.
    const { temperature_split: split } = engine.targets;
    expectBands(engine.targets, { temperature_leaving_dry_bulb: [70 + Number(split), 3, 3] });
  });

  it("a heat pump's enthalpy target follows from the capacity target of the previous run", () => {
    const engine = engineWith({
      system: { ...THREE_TONS, mode: 'Heat Pump' },
      data: { temperature_outdoor_dry_bulb: 47, temperature_entering_dry_bulb: 70 },
    });
    calculateTargets(engine);
    // The repeated call is the point of the test. The first run yields 2.2222, as in the row "a
    // heat pump in winter"; with the capacity target of 39885.34 in place the second yields
    // 39885.34 ÷ (4.5 × 1200) = 7.3862.
    calculateTargets(engine);
    expectBands(engine.targets, { enthalpy_delta: [7.3862, 0.7386, 0.7386] });
  });

  it.each([
    { project: 'job', superheat: 8, subcooling: 14 },
    // Quick tests keep no benchmarked subcooling, but a benchmarked superheat.
    { project: 'staging', superheat: 8, subcooling: 20 },
  ])('a benchmark counts in the project "$project"', ({ project, superheat, subcooling }) => {
    const engine = engineWith({
      system: { efficiency_seasonal_benchmark: 11 },
      data: {
        temperature_entering_dry_bulb: 75,
        relative_humidity_entering: 80,
        dew_point_entering: 68,
      },
      targets: { superheat_non_fixed: 8, subcooling_fixed: 14 },
    });
    const { globalVars } = engine;
    // The job points to the same equipment as the quick test, so both rows see the same benchmark
    // and differ only in the active project.
    globalVars.projects['job'] = { equipmentKey: 'staging' };
    globalVars.equipment['staging'].benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
    globalVars.activeProject = project;
    calculateTargets(engine);
    // The return air is more humid than in the row "humid return air, which loads both coils",
    // which expects 46 °F at the evaporator, yet here the target stays at 40.
    expectBands(engine.targets, {
      superheat: [superheat],
      subcooling_fixed: [subcooling],
      efficiency_seasonal: [11],
      // The benchmark was taken in this air: no allowance for the humidity.
      temperature_saturation_evaporator: [40],
    });
  });
});

// The rows stand on both sides of each limit in HEATING_RISE, whose ranges include their lower end
// and exclude the upper one. At 64.9 the rise is 0.4545 × 47 + 6.4 = 27.7615, and at 65 the next
// line gives 26.7615. Below 55 and from 85 on no line fits, so the target is undefined.
it.each([
  [54.9, undefined],
  [55, 27.7615],
  [64.9, 27.7615],
  [65, 26.7615],
  [72.4, 26.7615],
  [72.5, 26.5277],
  [77.4, 26.5277],
  [77.5, 26.0144],
  [84.9, 26.0144],
  [85, undefined],
])('a heat pump at 47 °F with return air of %d °F should warm it by %s °F', (returnAir, split) => {
  const data = { temperature_outdoor_dry_bulb: 47, temperature_entering_dry_bulb: returnAir };
  // No tonnage or airflow is needed: in heating, setSplitTarget writes the expected split before
  // it comes to the correction for airflow.
  const engine = engineWith({ system: { mode: 'Heat Pump' }, data });
  calculateTargets(engine);
  expectBands(engine.targets, { temperature_split: [split] });
});

it('without gauges the saturation temperatures are read from the target pressures', () => {
  // The outdoor and return air are those of the expansion valve in SYSTEMS, so the ghost pressures
  // below equal that row's target pressures. The evaporator pressure of 2 must not show up in
  // them.
  const data = { temperature_outdoor_dry_bulb: 95, temperature_entering_dry_bulb: 75, pressure_evaporator: 2 };
  const engine = engineWith({ system: { mode: 'nist-efficiency' }, data });
  calculateTargets(engine);
  expect(engine.data.pressure_evaporator_ghost).toBeCloseTo(68.564, 3);
  expect(engine.data.pressure_condenser_ghost).toBeCloseTo(242.7558, 3);
  // With 0 digits the comparison allows a difference of just under 0.5 °F, enough for the way back
  // from a pressure to a temperature.
  expect(engine.data.temperature_saturation_evaporator).toBeCloseTo(40, 0);
  expect(engine.data.temperature_saturation_condenser).toBeCloseTo(115, 0);
  // Without outdoor air there is no condenser target to read from. The ghost must then fall to 0
  // and not keep the 242.7558 of the run before.
  engine.data.temperature_outdoor_dry_bulb = null;
  calculateTargets(engine);
  expect(engine.data.pressure_condenser_ghost).toBe(0);
});

// The arc is given as places on the gauge, not as temperatures, and needs both ends of the
// pressure band as well as a saturation target.
it('the target arc of a gauge spans the pressure band, and is missing when an end has no place on the gauge', () => {
  const targets = {
    temperature_saturation_condenser: 115,
    pressure_condenser: 240,
    pressure_condenser_ideal_low: 10,
    pressure_condenser_ideal_high: 20,
  };
  const engine = engineWith({ targets });
  engine.screen = { ...engine.screen, getRefrigerantPressureRatio: (pressure) => pressure - 230 };
  expect(getTargetSaturationTemperature(engine, 'condenser')).toBeUndefined();
  engine.targets.pressure_condenser_ideal_low = 5;
  // The low end is now 240 − 5 = 235, which lands on 5, and the high end 240 + 20 = 260 lands on
  // 30.
  expect(getTargetSaturationTemperature(engine, 'condenser')).toEqual({ low: 5, high: 30 });
  // The pressure band is still complete here, so it is the missing saturation target alone that
  // takes the arc away.
  engine.targets.temperature_saturation_condenser = undefined;
  expect(getTargetSaturationTemperature(engine, 'condenser')).toBeUndefined();
});

it('absurd readings never make a target NaN', () => {
  // Text that is no number, infinities and NaN itself stand beside 0, which would make NaN or
  // Infinity in a division without a guard. '1e400' is text that converts to Infinity.
  const absurd = ['much', '', -1e9, Infinity, -Infinity, NaN, null, undefined, 0, '1e400'];
  const engine = engineWith({});
  // The keys are collected once, from the fresh engine, so a reading that its data doesn't hold at
  // the start is never fed in.
  const keys = Object.keys(engine.data).filter((key) => key !== 'calculated');
  const modes = ['efficiency', 'Heat Pump', 'nist-efficiency', 'nist-efficiency-hp', 'Refrigeration'] as const;
  let seed = 1;
  // A generator with a fixed seed, so a failing run comes back the same each time. The whole seed
  // is kept and only the remainder returned: the first call stores 48271 and, for a length of 10,
  // gives 1. One more or one fewer call shifts all the combinations after it.
  const next = (length: number) => (seed = (seed * 48271) % 2147483647) % length;
  // The engine is deliberately shared by the 500 runs, so targets left by one mode and device meet
  // the readings of another.
  for (let run = 0; run < 500; run++) {
    const readings = Object.fromEntries(keys.map((key) => [key, absurd[next(absurd.length)]]));
    Object.assign(engine.data, readings);
    engine.tonnage_nominal = absurd[next(absurd.length)];
    engine.mode = modes[next(modes.length)];
    engine.metering_device = next(2) ? 'TXV' : 'Piston';
    calculateTargets(engine, NaN);
    // Number.isNaN doesn't convert, so undefined and Infinity pass and only a real NaN is caught.
    // Comparing the filtered entries with an empty list makes a failure show which targets were
    // hit.
    expect(Object.entries(engine.targets).filter(([, value]) => Number.isNaN(value))).toEqual([]);
  }
});
