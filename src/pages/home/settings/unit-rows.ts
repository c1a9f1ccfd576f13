/*
 * Turns the unit choices of the settings into rows for display, and lists the choices for air
 * moisture. Each row takes its options from UNIT_CHOICES, so which values exist and in what order
 * is decided there. TEXTS changes only how a value is written.
 */
import type { ChoiceOption } from '../../../components/entries/choices';
import { UNIT_CHOICES, type UnitField } from '../../../providers/global-vars/unit-settings';

export interface UnitRow {
  field: UnitField;
  label: string;
  options: readonly ChoiceOption<string>[];
  /** The clamp meter's measuring mode in which the row shows; absent: always. */
  meterMode?: number;
}

/** How a stored unit is written where its own text would not be plain. */
const TEXTS: Partial<Record<UnitField, Record<string, string>>> = {
  temperature: { F: '°F', C: '°C' },
  static_pressure_units: { inH2O: 'inH₂O', mmH2O: 'mmH₂O' },
  airflow_units: { 'm3/h': 'm³/h' },
  capacity_units: { kWh: 'kW' },
  gas_meter_dial_units: { ft: 'ft³', m: 'm³' },
  weight_units: { lbs_oz: 'lbs and oz' },
};

/**
 * The stored value stays in `value` and only `text` is replaced: 'm3/h' of airflow_units becomes {
 * value: 'm3/h', text: 'm³/h' }. A field without an entry in TEXTS, or a value without one in its
 * field's map, shows as itself.
 */
const row = (field: UnitField, label: string, meterMode?: number): UnitRow => ({
  field,
  label,
  options: UNIT_CHOICES[field].map((value) => ({ value, text: TEXTS[field]?.[value] ?? value })),
  meterMode,
});

export const UNIT_ROWS = [
  row('voltage', 'Voltage', 1),
  row('amperage', 'Amperage', 2),
  row('resistance', 'Resistance', 6),
  row('capacitance', 'Capacitance', 5),
  row('frequency', 'Frequency', 3),
  row('temperature', 'Temperature'),
  row('pressurece_units', 'Refrigerant Pressure'),
  row('static_pressure_units', 'Static Pressure'),
  row('airflow_units', 'Airflow'),
  row('capacity_units', 'Capacity'),
  row('efficiency_units', 'Efficiency'),
  row('energy_ratings_units', 'Energy Ratings'),
  row('gas_meter_dial_units', 'Gas Meter Dial'),
  row('weight_units', 'Weight'),
  row('negative_pressure_units', 'Negative Pressure'),
];

export const AIR_MOISTURE: readonly ChoiceOption<string>[] = [
  { value: 'WB', text: 'Wet Bulb' },
  { value: 'RH', text: 'Relative Humidity' },
  { value: 'DP', text: 'Dew Point' },
];
