/*
 * Finds the unit label for a kind of number under the user's settings. The kind loses its decimals
 * digit, and the quantity left picks a function from a table that reads the label from the
 * settings.
 */
import type { EntryKind } from '../../providers/engine/units/convert-data';
import { capacityUnit } from '../../providers/engine/units/unit-scales';
import type { UnitSettings } from '../../providers/global-vars/unit-settings';
import type { NumberKind } from './unit-text';

/** Water columns are written with a lowered 2. */
export const unitText = (unit: string): string => unit.replace('H2O', 'H₂O').replace('m3/', 'm³/');

const LABELS: Record<EntryKind, (units: UnitSettings) => string> = {
  temperature: ({ temperature }) => `°${temperature}`,
  // A difference of 1 °C is 1 K, while Fahrenheit keeps its own sign.
  temperature_differential: ({ temperature }) => (temperature === 'C' ? 'K' : '°F'),
  pressurece: ({ pressurece_units }) => pressurece_units,
  pressurestatic: ({ static_pressure_units }) => unitText(static_pressure_units),
  airflow: ({ airflow_units }) => unitText(airflow_units),
  capacity: capacityUnit,
  efficiency: ({ efficiency_units }) => efficiency_units,
  weight: ({ weight_units }) => (weight_units === 'kg' ? 'kg' : 'lbs'),
  // Length, like heat content below, follows the temperature unit: C gives metres.
  length: ({ temperature }) => (temperature === 'C' ? 'm' : 'ft'),
  heat_content: ({ temperature }) => (temperature === 'C' ? 'Btu/m³' : 'Btu/ft³'),
  volume: ({ gas_meter_dial_units }) => (gas_meter_dial_units === 'm' ? 'm³' : 'ft³'),
};

/** The unit in which a number of this kind is typed and shown; none for a plain number. */
export function unitLabel(kind: NumberKind | undefined, units: UnitSettings): string | undefined {
  // "temperature1" becomes "temperature"; "1" becomes an empty text, which gets no label, just
  // like a missing kind.
  const quantity = kind?.replace(/\d$/, '') as EntryKind | '' | undefined;
  return quantity ? LABELS[quantity](units) : undefined;
}
