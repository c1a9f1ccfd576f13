/*
 * Checks the formulas that the education pages print against the calculations of the app. Each
 * formula is taken as the text that the reader sees, turned into arithmetic by workOut and
 * evaluated with given numbers. One engine is filled with readings and calculated while the file
 * loads, because the table of cases reads its results before the first test runs. The cases
 * compare the text with the app's own functions, two more tests do so for the pressure test and
 * the COP, and the last one holds each description to its own example.
 */
import { expect, it, vi } from 'vitest';
import {
  calculationAirflowSCFM,
  calculationBtuhSensibleHeatPump,
  calculationFanWattDraw,
} from '../../../providers/engine/formulas/airflow';
import {
  calculationBtuhTotal,
  calculationSensibleHeatRatio,
  calculationTonnage,
} from '../../../providers/engine/formulas/coil-performance';
import { calculationEfficiency, calculationSEERToEER } from '../../../providers/engine/formulas/efficiency';
import { getElectrical } from '../../../providers/engine/formulas/electrical';
import { filterFaceVelocities } from '../../../providers/engine/formulas/filter-velocity';
import { saturationForSHSC } from '../../../providers/engine/formulas/saturation';
import { getEstimatedAirflow } from '../../../providers/engine/formulas/target-tables';
import { engineWith } from '../../../providers/engine/fixtures/engine.fixture';
import { pressureTest } from '../../../providers/engine/formulas/pressure-test';
import { formulaList } from './formulas';

/**
 * The keys must be spelled exactly as the names on the right side of the formula, since workOut
 * finds them by plain text. What stands left of the equals sign needs no value.
 */
type Values = Record<string, number>;

/**
 * Turns the printed signs into JavaScript operators. The comma goes only between two digits, so
 * 12,000 becomes 12000. The minus of the formulas is the typographic one, not the hyphen that
 * JavaScript subtracts with, and ² becomes a power: SEER² ends as (14)**2.
 */
const SIGNS: [RegExp, string][] = [
  [/(\d),(\d)/g, '$1$2'],
  [/×/g, '*'],
  [/÷/g, '/'],
  [/−/g, '-'],
  [/²/g, '**2'],
];

/** Works out a formula as it is written, with a number for each of its names. */
function workOut(name: string, values: Values): number {
  // Takes the first entry of that name. A name that is not in the list makes the next line throw,
  // which fails the test.
  const formula = formulaList().find((entry) => entry.name === name)!;
  // Only the right side is worked out. The blanks around the equals sign are part of the
  // separator, so a formula written without them would leave nothing to evaluate.
  let text = formula.formula.split(' = ')[1];
  for (const [sign, operator] of SIGNS) text = text.replace(sign, operator);
  // Longer names go first, because one name can be part of another. With split before target
  // split, "target split" would turn into "target (22)" and the longer name would never be found.
  // In the right order 400 × tons × (2 − split ÷ target split) becomes 400 * (3) * (2 - (22) /
  // (20)), which is 1,080. The brackets keep each value together beside a power or a minus.
  for (const word of Object.keys(values).sort((a, b) => b.length - a.length))
    text = text.replaceAll(word, `(${values[word]})`);
  // A name without a value leaves letters behind and fails here with a readable message, instead
  // of as an unknown variable in the evaluated code. It also means that nothing but arithmetic
  // reaches the next line.
  expect(text, `a number for each name in "${name}"`).toMatch(/^[\d\s().*/+-]+$/);
  return Number(new Function(`return ${text}`)());
}

/** A system with gauges, line and air temperatures, as the app calculates it. */
function measured() {
  const engine = engineWith({
    refrigerant: 'R410A',
    system: { mode: 'efficiency', system_type: 'Split' },
    data: {
      pressure_atmospheric: 14.2,
      pressure_evaporator: 121.3,
      pressure_condenser: 352.8,
      temperature_suction_line_condenser: 55.4,
      temperature_liquid_line: 95.7,
      temperature_outdoor_dry_bulb: 87.9,
      temperature_entering_dry_bulb: 75.6,
      relative_humidity_entering: 51,
      temperature_leaving_dry_bulb: 55.2,
      relative_humidity_leaving: 92,
      power_condenser: 2500,
      power_ahu: 500,
    },
  });
  // Set before the calculation, for the condenser and the air handler alike, as the readings above
  // give both powers in watts.
  engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Power';
  // Superheat, subcooling and the other results are read from engine.data further down, so the
  // calculation has to be done before the engine is returned.
  engine.runCalculations();
  return engine;
}

/**
 * Runs while the file loads, not inside a test. An error in here stops the file before its tests
 * are registered.
 */
const engine = measured();
const { data, refrigerant } = engine;
/**
 * The 14.2 is the atmospheric pressure given to the engine in measured(). Both must stay equal, or
 * the dew point and the bubble point would belong to another pressure than the app's superheat and
 * subcooling.
 */
const saturation = (pressure: unknown, side: 'evaporator' | 'condenser'): number =>
  saturationForSHSC(refrigerant, Number(pressure), side, 14.2)!;

/**
 * The first rows repeat readings from measured(), so a reading changed there must be changed here
 * too. The others call the app's functions with inputs that come to the same numbers: enthalpies
 * of 22 and 28.5 make the difference of 6.5, and 455, 460 and 465 V with 9, 10 and 11 A have the
 * means 460 V and 10 A. The sensible function gets only the airflow, and its result is multiplied
 * by the split of 20 here. COP and Pressure Test have tests of their own below.
 */
const CASES: [name: string, values: Values, byTheApp: unknown][] = [
  [
    'Superheat',
    { 'suction line temperature': 55.4, 'dew point': saturation(data.pressure_evaporator, 'evaporator') },
    data.superheat,
  ],
  [
    'Subcooling',
    { 'liquid line temperature': 95.7, 'bubble point': saturation(data.pressure_condenser, 'condenser') },
    data.subcooling,
  ],
  ['Approach', { 'liquid line temperature': 95.7, 'outdoor air temperature': 87.9 }, data.approach],
  [
    'Compression Ratio',
    { 'discharge pressure': 352.8, 'suction pressure': 121.3, atmosphere: 14.2 },
    data.compression_ratio,
  ],
  ['Temperature Split', { 'return air temperature': 75.6, 'supply air temperature': 55.2 }, data.temperature_split],
  ['Estimated Airflow', { tons: 3, split: 22, 'target split': 20 }, getEstimatedAirflow(3, 22, 20)],
  ['Standard Airflow', { ACFM: 1200, 'air density': 0.0625 }, calculationAirflowSCFM(1200, 0.0625)],
  ['Sensible Capacity', { SCFM: 1200, split: 20 }, calculationBtuhSensibleHeatPump(0, 0, 0, 0, 1200) * 20],
  ['Total Capacity', { SCFM: 1200, 'enthalpy difference': 6.5 }, calculationBtuhTotal(0.075, 1200, 22, 28.5)],
  [
    'Sensible Heat Ratio',
    { 'sensible capacity': 27000, 'total capacity': 36000 },
    calculationSensibleHeatRatio(27000, 36000),
  ],
  ['Tons of Cooling', { capacity: 36000 }, calculationTonnage(36000)],
  ['EER', { capacity: 36000, watts: 3000 }, calculationEfficiency(36000, 3000)],
  ['EER from SEER', { SEER: 14 }, calculationSEERToEER(14)],
  ['Fan Efficacy', { 'blower watts': 600, CFM: 1200 }, calculationFanWattDraw(600, 1200)],
  [
    'Filter Face Velocity',
    { CFM: 1000, length: 20, width: 25 },
    filterFaceVelocities([], [{ filterSize1: 20, filterSize2: 25, filterSize3: 1 }], 1000, null).velocity_face_filter1,
  ],
  [
    'Single-Phase Power',
    { volts: 240, amps: 10, 'power factor': 0.95 },
    getElectrical(240, 'Single', 'Split', 240, 0, 0, 10, 0, 0, 0.95),
  ],
  [
    'Three-Phase Power',
    { volts: 460, amps: 10, 'power factor': 0.85 },
    getElectrical(460, 'Three', 'Split', 455, 460, 465, 9, 10, 11, 0.85),
  ],
];

it.each(CASES)('"%s" gives what the app calculates', (name, values, byTheApp) => {
  // Number() further down would turn null into 0 and a numeric string into a number, so a result
  // of the wrong type is caught here first.
  expect(byTheApp).toBeTypeOf('number');
  const ownResult = workOut(name, values);
  // Compares by ratio, because the results reach from below 1 to tens of thousands. A tenth of a
  // percent leaves room for rounded constants such as 1.732 for the square root of three: at
  // 35,100 Btu/h the two may lie about 35 apart.
  expect(Math.abs(ownResult / Number(byTheApp) - 1)).toBeLessThan(0.001);
});

it('"Pressure Test" gives the pressure against which the app judges a test', () => {
  // Keeps console output out of the test run.
  vi.spyOn(console, 'log').mockReturnValue();
  // Worked through: (150 + 14.696) × 539.67 ÷ 529.67 − 14.696 is about 153.11, shown as 153.1.
  const values = { 'start pressure': 150, 'start temperature': 70, 'end temperature': 80, atmosphere: 14.696 };
  // The reading of 153.0 differs from the expected 153.1 on purpose of the comparison: a text that
  // merely gave back the reading would not match. Both sides are strings with one decimal, so they
  // must agree exactly.
  expect(workOut('Pressure Test', values).toFixed(1)).toBe(pressureTest('70.0', '150.0', '80.0', '153.0').text);
});

it('"COP" gives what the app calculates for a heat pump', () => {
  const heating = engineWith({ system: { mode: 'Heat Pump', system_type: 'Split' } });
  heating.electrical_capture_type = heating.electrical_capture_type_ahu = 'Power';
  // Later sources win, so the three air values replace those of the cooling system: the air now
  // enters at 70 °F and leaves at 95 °F. The copy also brings along the results of the first
  // engine, which is why the calculation must follow it. The first engine's data stays as it is.
  Object.assign(heating.data, engine.data, {
    temperature_entering_dry_bulb: 70,
    temperature_leaving_dry_bulb: 95,
    relative_humidity_leaving: 20,
  });
  heating.runCalculations();
  // The capacity is the app's own, so this test checks only the division by power. The 3,000 W are
  // the 2,500 W and 500 W copied from the first engine.
  const values = { capacity: Number(heating.data.capacity_total), watts: 3000 };
  // Much closer than the ratio test above, because the constant 3.413 is meant to be the same on
  // both sides. With 30,717 Btu/h the COP is 3; a factor of 3.412 would make it 3.0009 and fail.
  expect(workOut('COP', values)).toBeCloseTo(Number(heating.data.cop), 5);
});

/** The numbers with which each description explains its formula, and the result that it names. */
const EXAMPLES: [name: string, values: Values, result: string][] = [
  ['Superheat', { 'suction line temperature': 55, 'dew point': 45 }, '10 °F'],
  ['Subcooling', { 'bubble point': 105, 'liquid line temperature': 95 }, '10 °F'],
  ['Approach', { 'liquid line temperature': 95, 'outdoor air temperature': 88 }, '7 °F'],
  ['Compression Ratio', { 'discharge pressure': 350, 'suction pressure': 118, atmosphere: 14.7 }, '2.75'],
  ['Temperature Split', { 'return air temperature': 75, 'supply air temperature': 55 }, '20 °F'],
  ['Estimated Airflow', { tons: 3, split: 22, 'target split': 20 }, '1,080 CFM'],
  ['Standard Airflow', { ACFM: 1200, 'air density': 0.0625 }, '1,000 SCFM'],
  ['Sensible Capacity', { SCFM: 1200, split: 20 }, '25,920 Btu/h'],
  ['Total Capacity', { SCFM: 1200, 'enthalpy difference': 6.5 }, '35,100 Btu/h'],
  ['Sensible Heat Ratio', { 'sensible capacity': 27000, 'total capacity': 36000 }, '0.75'],
  ['Tons of Cooling', { capacity: 36000 }, '3 tons'],
  ['EER', { capacity: 36000, watts: 3000 }, '12'],
  ['EER from SEER', { SEER: 14 }, '11.8'],
  ['COP', { capacity: 34130, watts: 2500 }, '4'],
  ['Fan Efficacy', { 'blower watts': 600, CFM: 1200 }, '0.5 W per CFM'],
  ['Filter Face Velocity', { CFM: 1000, length: 20, width: 25 }, '288 feet'],
  ['Single-Phase Power', { volts: 240, amps: 10, 'power factor': 0.95 }, '2,280 W'],
  ['Three-Phase Power', { volts: 460, amps: 10, 'power factor': 0.85 }, '6,772 W'],
  ['Gas Input', { 'cubic feet': 2, 'heat content': 1050, seconds: 72 }, '105,000 Btu/h'],
  [
    'Pressure Test',
    { 'start pressure': 150, 'start temperature': 70, 'end temperature': 80, atmosphere: 14.7 },
    '153.1 psig',
  ],
];

it('each description names the result of its own example', () => {
  // Names and order must both agree, so a new formula needs an example at the same place in the
  // table. It also ensures that the lookups below find an entry.
  expect(EXAMPLES.map(([name]) => name)).toEqual(formulaList().map(({ name }) => name));
  for (const [name, values, result] of EXAMPLES) {
    // The number stands before the first blank, the unit after it. A result without a unit, such
    // as 2.75, is taken whole.
    const [number] = result.split(' ');
    // The example sets its own precision: 2.75 asks for two decimals, 1,080 for none.
    const decimals = number.split('.')[1]?.length ?? 0;
    // Rounds and writes the number as the description does, with commas for the thousands. The
    // compression ratio of 364.7 ÷ 132.7, about 2.748, becomes 2.75, and 6,772.12 W becomes 6,772.
    const shown = workOut(name, values).toLocaleString('en-US', {
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
    });
    expect(shown, name).toBe(number);
    // Looks for the result together with its unit, so the blank and the spelling of the unit have
    // to match the description as well.
    expect(formulaList().find((entry) => entry.name === name)?.description).toContain(result);
  }
});
