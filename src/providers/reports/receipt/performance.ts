/*
 * Builds the receipt's section of measured results, with one set of lines for a gas furnace and
 * another for any other test. performanceLines picks one of two builders, and both return pairs of
 * label and value in which the value is already formatted text. Placeholders such as {SP} stay in
 * the labels until performanceLines replaces them in one pass. The furnace's lines come mostly
 * from rule tables that name the keys to read, while the cooling builder reads the test directly
 * and adapts its lines to heating and refrigeration.
 */
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import type { Loose } from '../../engine/formulas/presence';
import type { DisplayKind } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { SavedTest, TestRecords } from '../report-records';
import { bothStages, isTaken, MANIFOLD, stagedText, type StagedRule } from '../system-test/firing';
import { comparisonOf, isHeating, isRefrigeration, pair } from '../system-test/section';
import { capacityText, fanEfficacy, onScreen, withUnits } from '../values';
import { header, NEW_LINE, type ReceiptLine } from './receipt-line';

type Line = readonly [label: string, value: string];

/**
 * The order of the rules is the order on paper. The CAZ pressure does not follow the user's unit
 * of static pressure: its label says Pa outright and its format is a plain number.
 */
const PRESSURES: StagedRule[] = [
  { label: 'Inlet Pressure ({SP}):', key: 'pressure_fuel', as: 'pressurestatic3' },
  { label: 'Manifold Press. ({SP}):', ...MANIFOLD, as: 'pressurestatic2' },
  {
    label: 'TESP ({SP}):',
    key: 'pressure_static_total_external',
    lowFire: 'pressure_static_total_external_low_fire',
    as: 'pressurestatic3',
  },
  { label: 'CAZ Pressure (Pa):', key: 'pressure_caz', lowFire: 'pressure_caz_low_fire', as: '3' },
  { label: 'Draft ({SP}):', key: 'draft', lowFire: 'draft_low_fire', as: 'pressurestatic3' },
];
const INDUCED_DRAFT: StagedRule = {
  label: 'Induced Draft ({SP}):',
  key: 'draft_induced',
  lowFire: 'draft_induced_low_fire',
  as: 'pressurestatic3',
};
/**
 * Only the temperature rise has a format of its own for low fire. That one leaves the unit out, so
 * a furnace with two stages prints "21.2 / 27.0 K", with the unit once at the end.
 */
const AIR: StagedRule[] = [
  {
    label: 'Temp Rise:',
    key: 'temperature_rise',
    lowFire: 'temperature_rise_low_fire',
    as: 'temperature_differential_report',
    lowFireAs: 'temperature_differential1',
  },
  {
    label: 'Return Air ({T}):',
    key: 'temperature_return',
    lowFire: 'temperature_return_low_fire',
    as: 'temperature1',
  },
  {
    label: 'Supply Air ({T}):',
    key: 'temperature_supply',
    lowFire: 'temperature_supply_low_fire',
    as: 'temperature1',
  },
  { label: 'Airflow ({AF}):', key: 'airflow', lowFire: 'airflow_low_fire', as: 'airflow0' },
];
const GAS: StagedRule[] = [
  { label: 'Meter Input:', key: 'gas_input', lowFire: 'gas_input_low_fire', as: 'capacity' },
  { label: 'Heat Output:', key: 'gas_output', lowFire: 'gas_output_low_fire', as: 'capacity' },
];

function furnaceLines(records: TestRecords, settings: DisplaySettings): Line[] {
  const { equipment = {} } = records;
  const staged = (rule: StagedRule): Line => [rule.label, stagedText(records, rule, settings)];
  const rated = (btu: Loose): string => onScreen(btu, 'capacity', settings);
  // The induced draft gets a line only if isTaken accepts it; the other rules give theirs even
  // without a reading. The low-fire rating goes to bothStages as a function, so it is formatted
  // only when called.
  return [
    ...PRESSURES.map(staged),
    ...(isTaken(records, INDUCED_DRAFT) ? [staged(INDUCED_DRAFT)] : []),
    [
      'Temp Rise Target:',
      onScreen(records.test.targets?.temperature_rise, 'temperature_differential_report', settings),
    ],
    ...AIR.map(staged),
    [
      'Rated Input:',
      bothStages(equipment, rated(equipment.gas_input_rated), () => rated(equipment.gas_input_rated_low_fire)),
    ],
    ...GAS.map(staged),
  ];
}

function coolingLines(test: SavedTest, settings: DisplaySettings): Line[] {
  const { data = {}, targets = {} } = test;
  const show = (value: Loose, kind: DisplayKind): string => onScreen(value, kind, settings);
  const capacity = (btu: Loose): string => capacityText(btu, settings);
  // Below zero the air takes up water. A missing reading becomes NaN, which is not below 0, so the
  // label stays "Dehumidification:". This one sign sets label and format for both moisture lines:
  // -1.26 prints "Humidification: 1.3 lb/hr", and 0.16 in the second reading prints
  // "Humidification: 0.2 gal/hr".
  const wets = readingOrNaN(data.dehumidification) < 0;
  const moisture = wets ? 'Humidification:' : 'Dehumidification:';
  // Heating drops the moisture and efficiency lines and prints the COP instead. Refrigeration
  // keeps them and adds the COP, unless that is already the user's efficiency unit.
  return [
    ['Nom Cap:', pair(show(test.tonnage_nominal, 'tonnage'), show(test.capacity_nominal, 'capacity'))],
    ['Normalized:', capacity(comparisonOf(test).targetOf('capacity_total'))],
    ['Actual:', capacity(data.capacity_total)],
    ['Sens.:', capacity(data.capacity_sensible)],
    ['Lat.:', capacity(data.capacity_latent)],
    ['SHR:', show(data.sensible_heat_ratio, 'ratio')],
    ['Temp Split Target:', show(targets.temperature_split, 'temperature_differential_report')],
    ['Temp Split:', show(data.temperature_split, 'temperature_differential_report')],
    ...(isHeating(test)
      ? []
      : ([
          [moisture, show(data.dehumidification, wets ? 'lbs_per_hour_h' : 'lbs_per_hour')],
          [moisture, show(data.dehumidification_alt, wets ? 'gal_per_hour_h' : 'gal_per_hour')],
        ] as const)),
    ['Fan Efficacy:', show(fanEfficacy(test), 'ratioEfficacy_report')],
    ['Total Power:', show(data.power_total, '0')],
    ...(isHeating(test)
      ? []
      : ([
          ['{EFF}:', show(data.efficiency, 'efficiency1')],
          ['Approx. {ER}:', show(data.efficiency_seasonal, 'energy_ratings_guage1')],
        ] as const)),
    ...(isHeating(test) || (isRefrigeration(test) && settings.units.efficiency_units !== 'COP')
      ? [['COP:', show(data.cop, 'ratio')] as const]
      : []),
  ];
}

/**
 * The flag heats stands for a gas furnace test, not for heating as isHeating means it: a heat pump
 * in winter comes with false and takes coolingLines.
 */
export function performanceLines(records: TestRecords, settings: DisplaySettings, heats: boolean): ReceiptLine[] {
  const lines = heats ? furnaceLines(records, settings) : coolingLines(records.test, settings);
  return [
    header('Performance Metrics'),
    ...lines.map(([label, value]) => ({ label: withUnits(label, settings.units), value })),
    NEW_LINE,
  ];
}
