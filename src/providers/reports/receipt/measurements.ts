/*
 * Builds the receipt lines for the measurements of a test: combustion, outdoor side, furnace
 * electrics and indoor side. Most values are described by rules, which give a label, the key in
 * the test's data and a format; `readings` turns them into lines with the user's display settings.
 * Values that share a line or have to be worked out first, such as pressures with their saturation
 * temperatures, are put together by functions here. The exported functions return complete blocks,
 * closed by a blank line.
 */
import { hasReading } from '../../engine/formulas/presence';
import { stageKey } from '../../engine/state/heating-keys';
import { isSplit } from '../../engine/state/system-type';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import { electricalTexts, isPowerCaptured, powerFactorOf, type ElectricalSide } from '../electrical-texts';
import type { SavedTest, TestRecords } from '../report-records';
import { firesOf } from '../system-test/firing';
import { isHeating, isRefrigeration, pair } from '../system-test/section';
import { pressureText, valueText, withUnits, zeroOfCharge } from '../values';
import { FURNACE_ELECTRICAL } from '../furnace-electrical';
import { given, header, NEW_LINE, readings, type ReadingRule, type ReceiptLine } from './receipt-line';

/**
 * Braces in a label hold the place of a unit, as {T} does below. `zero: 'kept'` marks a value for
 * which 0 is a true reading: clean air has 0 ppm of carbon monoxide.
 */
const AMBIENT: ReadingRule[] = [{ label: 'Ambient CO (ppm)', key: 'co_ambient', as: 0, zero: 'kept' }];
const FLUE: ReadingRule[] = [
  { label: 'O2 (%)', key: 'o2', as: 1 },
  { label: 'Air ({T}):', key: 'temperature_air', as: 'temperature1' },
  { label: 'Stack ({T}):', key: 'temperature_stack', as: 'temperature1' },
];
/**
 * Kept apart from the flue rules because the COaf line is printed between the two.
 */
const FLUE_RESULTS: ReadingRule[] = [
  { label: 'Excess Air (%):', key: 'excess_air', as: 1 },
  { label: 'Efficiency, Gross (%):', key: 'efficiency_gcv', as: 1 },
  { label: 'Efficiency, Net (%):', key: 'efficiency_ncv', as: 1 },
  { label: 'Dew Point ({T}):', key: 'dew_point', as: 'temperature1' },
  { label: 'ODA ({T}):', key: 'temperature_outdoor_air', as: 'temperature1', zero: 'kept' },
];

/** Of the flue gas, only the carbon monoxide is printed for each fire or cell: any of them may poison the house. */
export function combustionLines(records: TestRecords, settings: DisplaySettings): ReceiptLine[] {
  const { test } = records;
  const { data = {} } = test;
  // Puts all fires into one line: readings of 12 and 30 give "12 / 30". A fire without a reading
  // keeps its position, so the order still tells which is which. The line is there even if nothing
  // was measured.
  const monoxide = (label: string, key: 'co' | 'coaf'): ReceiptLine => ({
    label,
    value: firesOf(records)
      .map((fire) => valueText(data[stageKey(key, fire)], 0, settings, 'kept'))
      .join(' / '),
  });
  // Only an answer that was never given is left out; false and null both print as "No".
  const answer = (label: string, done: unknown): ReceiptLine[] =>
    done === undefined ? [] : [{ label, value: done ? 'Yes' : 'No' }];
  return [
    header('Combustion Measurements:'),
    ...readings(test, settings, AMBIENT),
    ...answer('Gas Leak Test Completed:', data.gas_leak_test_completed),
    ...answer('Visual Inspection Completed:', data.visual_inspection_completed),
    monoxide('CO (ppm):', 'co'),
    ...readings(test, settings, FLUE),
    monoxide('COaf (ppm):', 'coaf'),
    ...readings(test, settings, FLUE_RESULTS),
    NEW_LINE,
  ];
}

const OUTDOOR_AIR: ReadingRule = { label: 'ODA ({T}):', key: 'temperature_outdoor_dry_bulb', as: 'temperature1' };
const RATIO: ReadingRule = { label: 'Compression Ratio:', key: 'compression_ratio', as: 1 };
const LINES: ReadingRule[] = [
  { label: 'Suction Line Temp ({T}):', key: 'temperature_suction_line_condenser', as: 'temperature1' },
  { label: 'Liquid Line Temp ({T}):', key: 'temperature_liquid_line', as: 'temperature1' },
];
/**
 * Takes the place of the discharge line when the test is a heating test; `outdoorLines` chooses
 * between them.
 */
const VAPOR: ReadingRule = { label: 'Vapor Line Temp ({T}):', key: 'temperature_vapor_line', as: 'temperature1' };
const DISCHARGE: ReadingRule = {
  label: 'Discharge Line Temp ({T}):',
  key: 'temperature_discharge_line',
  as: 'temperature1',
};

/**
 * A function instead of a constant, since what a zero means here depends on the test. Differences
 * have a unit and a format of their own: a difference of 10 °F is 5.6 °C, while a temperature of
 * 10 °F is -12.2 °C.
 */
const chargeRule = (test: SavedTest, name: string, key: 'superheat' | 'subcooling'): ReadingRule => ({
  label: `${name} ({TD}):`,
  key,
  as: 'temperature_differential1',
  zero: zeroOfCharge(test, key),
});

/**
 * `side` picks both keys, so a pressure always stands beside the saturation temperature of the
 * same side: "evaporator" reads `pressure_evaporator` and `temperature_saturation_evaporator`. The
 * units are put into the label here, because this line does not come from a rule.
 */
function pressureLine(test: SavedTest, settings: DisplaySettings, side: 'evaporator' | 'condenser') {
  return {
    label: withUnits(`${side === 'evaporator' ? 'L/P' : 'H/P'} ({P}/{T}):`, settings.units),
    value: pair(
      pressureText(test, test.data?.[`pressure_${side}`], settings),
      valueText(test.data?.[`temperature_saturation_${side}`], 'temperature1', settings),
    ),
  };
}

/**
 * Serves both sides: an empty `side` means the outdoor one, "_ahu" the indoor one. It is also the
 * ending of the power factor's key, so it must match the field names exactly.
 */
function electricalLines(test: SavedTest, settings: DisplaySettings, side: ElectricalSide): ReceiptLine[] {
  const splits = isSplit(test.system_type);
  // A split system prints "Condenser " and "AHU ", any other prints no prefix outdoors and "Indoor
  // Fan " indoors.
  const prefix = side ? (splits ? 'AHU ' : 'Indoor Fan ') : splits ? 'Condenser ' : '';
  const { voltage, amperage } = electricalTexts(test, side, false);
  // Puts the power factor from `powerFactorOf` into a copy of the data, where a rule can read it
  // like any measured value. The saved test itself must stay as it is.
  const data = { ...test.data, [`power_factor${side}`]: powerFactorOf(test, side) };
  // A power of 0 counts as a reading only if the power of this side was captured; otherwise it is
  // treated as missing.
  return [
    ...given(`${prefix}Voltage:`, voltage),
    ...given(`${prefix}Amperage:`, amperage),
    ...readings({ ...test, data }, settings, [
      { label: `${prefix}Power Factor:`, key: `power_factor${side}`, as: 2 },
      {
        label: `${prefix}Power (W):`,
        key: side ? 'power_ahu' : 'power_condenser',
        as: '0',
        zero: isPowerCaptured(test, side) ? 'kept' : 'missing',
      },
    ]),
  ];
}

/**
 * The two pressure lines are added directly and appear in every outdoor block, with or without
 * readings. The electrical lines come last, with the empty side that stands for outdoors.
 */
export const outdoorLines = (test: SavedTest, settings: DisplaySettings): ReceiptLine[] => [
  header('Outdoor Measurements'),
  pressureLine(test, settings, 'evaporator'),
  pressureLine(test, settings, 'condenser'),
  ...readings(test, settings, [
    ...LINES,
    isHeating(test) ? VAPOR : DISCHARGE,
    OUTDOOR_AIR,
    chargeRule(test, 'Superheat', 'superheat'),
    chargeRule(test, 'Subcooling', 'subcooling'),
    RATIO,
  ]),
  ...electricalLines(test, settings, ''),
  NEW_LINE,
];

/** Nothing at all without any electrical reading. */
export function furnaceElectricalLines(test: SavedTest, settings: DisplaySettings): ReceiptLine[] {
  // Rules are filtered before the header is made, because the header does not depend on them. A
  // single electrical reading is enough for the block to appear.
  const taken = FURNACE_ELECTRICAL.filter(({ key }) => hasReading(test.data?.[key]));
  return taken.length ? [header('Electrical Measurements'), ...readings(test, settings, taken), NEW_LINE] : [];
}

/**
 * In the keys, air that enters the coil is the return air of the labels, and air that leaves it is
 * the supply air.
 */
const AIR: ReadingRule[] = [
  { label: 'Return Temp ({T}):', key: 'temperature_entering_dry_bulb', as: 'temperature1' },
  { label: 'Return %RH:', key: 'relative_humidity_entering', as: 1 },
  { label: 'Return Wet Bulb ({T}):', key: 'temperature_entering_wet_bulb', as: 'temperature1' },
  { label: 'Supply Temp ({T}):', key: 'temperature_leaving_dry_bulb', as: 'temperature1' },
  { label: 'Supply %RH:', key: 'relative_humidity_leaving', as: 1 },
  { label: 'Supply Wet Bulb ({T}):', key: 'temperature_leaving_wet_bulb', as: 'temperature1' },
];
const ESTIMATED: ReadingRule = { label: 'Airflow, Estimated ({AF}):', key: 'airflow_estimated', as: 'airflow0' };
const MEASURED: ReadingRule = { label: 'Airflow, Measured ({AF}):', key: 'airflow', as: 'airflow0' };
/**
 * Here 0 is printed as a reading, unlike a measured airflow of 0, whose rule `indoorLines` leaves
 * out.
 */
const STATIC: ReadingRule = {
  label: 'TESP ({SP}):',
  key: 'pressure_static_total_external',
  as: 'pressurestatic2',
  zero: 'kept',
};

export function indoorLines(test: SavedTest, settings: DisplaySettings): ReceiptLine[] {
  // The estimated airflow is always among the rules, the measured one joins it only if it is
  // neither missing nor 0. Refrigeration tests use none of these three kinds of rule: their block
  // is headed "Case" and has the air readings and electrical lines alone.
  const airflow = [ESTIMATED, ...(test.data?.airflow ? [MEASURED] : []), STATIC];
  return [
    header(`${isRefrigeration(test) ? 'Case' : 'Indoor'} Measurements`),
    ...readings(test, settings, isRefrigeration(test) ? AIR : [...AIR, ...airflow]),
    ...electricalLines(test, settings, '_ahu'),
    NEW_LINE,
  ];
}
