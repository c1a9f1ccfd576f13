import { isRecord } from './records';

/** For each kind of value, the units in which the user may see and enter it, in the order in which they are offered. */
export const UNIT_CHOICES = {
  voltage: ['mV', 'V'],
  amperage: ['\u03BCA', 'mA', 'A'],
  resistance: ['\u2126', 'k\u2126', 'M\u2126'],
  capacitance: ['nF', '\u03BCF', 'mF'],
  frequency: ['Hz', 'kHz', 'MHz'],
  temperature: ['F', 'C'],
  pressurece_units: ['PSIG', 'PSIA', 'Bar', 'MPa', 'kPa'],
  static_pressure_units: ['inH2O', 'mmH2O', 'PSIG', 'hPa', 'kPa', 'Pa', 'mmHg', 'inHg', 'mBar'],
  airflow_units: ['SCFM', 'm3/h', 'L/s'],
  capacity_units: ['Btu/h', 'kWh'],
  efficiency_units: ['EER', 'COP'],
  energy_ratings_units: ['SEER', 'SCOP', 'Energy Stars'],
  gas_meter_dial_units: ['ft', 'm'],
  weight_units: ['lbs', 'lbs_oz', 'oz', 'kg'],
  negative_pressure_units: ['inHg', 'mmHg', 'PSIG', 'PSIA'],
} as const;

export type UnitField = keyof typeof UNIT_CHOICES;
export type UnitChoice<Field extends UnitField> = (typeof UNIT_CHOICES)[Field][number];

/** The user's display units. The engine's own units never change with them. */
export type UnitSettings = { [Field in UnitField]: UnitChoice<Field> };

/** The units of a new installation; each call gives a record of its own, since the settings page writes into it. */
export const initialUnitSettings = (): UnitSettings => ({
  voltage: 'V',
  amperage: 'A',
  resistance: '\u2126',
  capacitance: 'mF',
  frequency: 'Hz',
  temperature: 'F',
  pressurece_units: 'PSIG',
  static_pressure_units: 'inH2O',
  airflow_units: 'SCFM',
  capacity_units: 'Btu/h',
  efficiency_units: 'EER',
  energy_ratings_units: 'SEER',
  gas_meter_dial_units: 'ft',
  weight_units: 'lbs',
  negative_pressure_units: 'inHg',
});

/** Of what was stored, the units that can still be chosen. */
export function storedUnits(stored: unknown): Partial<UnitSettings> {
  if (!isRecord(stored)) return {};
  // Ω and μ each have two characters that look the same.
  const alike = (unit: unknown): string | undefined => (typeof unit === 'string' ? unit.normalize('NFKC') : undefined);
  return Object.fromEntries(
    Object.entries(UNIT_CHOICES).flatMap(([field, choices]) => {
      const choice = choices.find((unit) => alike(unit) === alike(stored[field]));
      return choice ? [[field, choice]] : [];
    }),
  );
}
