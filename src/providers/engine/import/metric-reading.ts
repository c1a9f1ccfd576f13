import { initialUnitSettings, type UnitSettings } from '../../global-vars/unit-settings';
import { STANDARD_ATMOSPHERE } from '../formulas/saturation';
import { convertData, type EntryKind } from '../units/convert-data';
import type { Channel } from './document';

/** What documents write in small and capital letters alike, as the user's own choice of units names it. */
const METRIC = new Map<string, Partial<UnitSettings>>([
  ['°c', { temperature: 'C' }],
  ['bar', { pressurece_units: 'Bar' }],
  ['mpa', { pressurece_units: 'MPa' }],
  ['kpa', { pressurece_units: 'kPa', static_pressure_units: 'kPa' }],
  ['hpa', { static_pressure_units: 'hPa' }],
  ['pa', { static_pressure_units: 'Pa' }],
  ['mbar', { static_pressure_units: 'mBar' }],
  ['mmh2o', { static_pressure_units: 'mmH2O' }],
  ['mmhg', { static_pressure_units: 'mmHg' }],
]);

/** A channel's value in the engine's unit, in which one without a known unit is already. */
export function ownValue({ unit = '', value }: Channel, kind: EntryKind | undefined): Channel['value'] {
  const metric = METRIC.get(unit.replace('₂', '2').toLowerCase());
  if (!kind || !metric) return value;
  return convertData(value, kind, { units: { ...initialUnitSettings(), ...metric }, atmosphere: STANDARD_ATMOSPHERE });
}
