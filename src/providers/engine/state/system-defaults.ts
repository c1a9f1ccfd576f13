import type { UnitSettings } from '../../global-vars/unit-settings';
import type { EngineUnits } from './families';

/** Stands in until the refrigerant table has been read. */
export const INITIAL_REFRIGERANT = { hex: '#d68ca1', name: 'R410A' };

/** The system under test while no project says otherwise. */
export const initialSystem = () => ({
  system_type: 'Split',
  efficiency_seasonal: '13-16',
  efficiency_seasonal_benchmark: undefined,
  efficiency_seasonal_ctoa: undefined,
  seerType: 'Standard',
  tonnage_nominal: 1,
  capacity_nominal: undefined,
  metering_device: 'TXV',
  airflow_nominal: '400',
  airflow_rated: undefined,
  electrical_capture_type: 'Phase to Phase',
  electrical_capture_type_ahu: 'Phase to Ground',
  voltage_nominal: 240,
  phase: 'Single',
  voltage_nominal_ahu: 120,
  phase_ahu: 'Single',
  line_set_length: 25,
  blower_motor_type: 'PSC',
  extended_performance_conditions: 'AHRI',
});

/** The display units in force. */
export const engineUnits = (units: UnitSettings): EngineUnits => ({
  temperature: units.temperature,
  temperature_differential: units.temperature,
  pressure: units.pressurece_units,
  capacity: units.capacity_units,
  weight: units.weight_units,
  enthalpy: 'Btu/lb',
  power: 'W',
});
