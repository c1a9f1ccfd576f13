import { calculationFanWattDraw } from '../engine/formulas/airflow';
import { readingOrNaN } from '../engine/formulas/loose-numbers';
import { hasReading, isEntered, type Loose } from '../engine/formulas/presence';
import { fixedDecimals } from '../engine/units/number-text';
import { NO_VALUE, prettifyData, type DisplayKind } from '../engine/units/prettify-data';
import { capacityUnit, type DisplaySettings } from '../engine/units/unit-scales';
import { firstNonZero, fromNonZero } from '../engine/formulas/amounts';
import type { UnitSettings } from '../global-vars/unit-settings';
import type { SavedTest } from './report-records';

/** How a value is written: as on the screen, in the user's units, or as the plain number with that many decimals. */
export type ValueFormat = DisplayKind | number;

const SIGNS: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"', '&#39;': "'" };

/** The screen's text of a value; 0 is one. */
export const onScreen = (value: Loose, kind: DisplayKind, settings: DisplaySettings): string =>
  prettifyData(value, kind, settings).replace(/&(amp|lt|gt|quot|#39);/g, (sign) => SIGNS[sign]);

const isTemperature = (format: ValueFormat): boolean => /^temperature\d$/.test(String(format));

/** In most other rows 0 stands for a value that was never taken. */
export function valueText(
  value: Loose,
  format: ValueFormat,
  settings: DisplaySettings,
  zero: 'missing' | 'kept' = 'missing',
): string {
  if (!(zero === 'kept' || isTemperature(format) ? hasReading : isEntered)(value)) return NO_VALUE;
  return typeof format === 'number' ? fixedDecimals(Number(value), format) : onScreen(value, format, settings);
}

/** The low side may be at 0 psig. Gauges that nobody has connected read 0 on both sides. */
const isPressure = ({ data = {} }: SavedTest, pressure: Loose): boolean =>
  (isEntered(data.pressure_condenser) ? hasReading : isEntered)(pressure);

export const pressureText = (test: SavedTest, pressure: Loose, settings: DisplaySettings): string =>
  isPressure(test, pressure) ? onScreen(pressure, 'pressurece1', settings) : NO_VALUE;

/**
 * A flooded compressor has a superheat of 0, an empty system a subcooling of 0. Older tests also hold one where no gauge
 * was connected.
 */
export function zeroOfCharge(test: SavedTest, key: 'superheat' | 'subcooling'): 'missing' | 'kept' {
  const { specialTestType, data = {} } = test;
  const side = key === 'superheat' ? 'evaporator' : 'condenser';
  // The dials of this test go by the pressures to expect.
  const isExpected = specialTestType === 'Non-Invasive Heat Pump: Heating Snapshot';
  const pressure = isExpected ? data[`pressure_${side}_ghost`] : data[`pressure_${side}`];
  return isPressure(test, pressure) ? 'kept' : 'missing';
}

const BTU_PER_TON = 12_000;

/** A capacity in tons and in the user's unit. */
export function capacityText(btu: Loose, settings: DisplaySettings): string {
  const tons = onScreen(readingOrNaN(btu) / BTU_PER_TON, 'tonnage', settings);
  return `${tons} / ${onScreen(btu, 'capacity', settings)}`;
}

/** W per CFM. Older tests hold it in the airflow unit of their day, so it is worked out anew. */
export const fanEfficacy = ({ data = {} }: SavedTest): Loose =>
  fromNonZero([data.power_ahu, firstNonZero(data.airflow, data.airflow_estimated)], (power, airflow) =>
    calculationFanWattDraw(power, airflow),
  ) ?? data.power_fan_draw_ahu;

/** A text of a record, as it stands. */
export const storedText = (value: Loose): string => (value ? String(value) : NO_VALUE);

/** What the placeholders in labels stand for, such as "Superheat ({°TD}):". */
export function unitWords(units: UnitSettings): Record<string, string> {
  const celsius = units.temperature === 'C';
  return {
    T: units.temperature,
    '°T': `°${units.temperature}`,
    // A difference.
    TD: celsius ? 'K' : units.temperature,
    '°TD': celsius ? 'K' : '°F',
    P: units.pressurece_units,
    ATM: units.pressurece_units === 'PSIG' ? 'PSIA' : units.pressurece_units,
    SP: units.static_pressure_units,
    C: capacityUnit(units),
    AF: units.airflow_units,
    'AF³': units.airflow_units === 'm3/h' ? 'm³/h' : units.airflow_units,
    ER: units.energy_ratings_units,
    EFF: units.efficiency_units,
    ELEV: celsius ? 'm' : 'ft',
  };
}

export const withUnits = (label: string, units: UnitSettings): string => {
  const words = unitWords(units);
  return label.replace(/\{(.+?)\}/g, (placeholder, name: string) => words[name] ?? placeholder);
};
