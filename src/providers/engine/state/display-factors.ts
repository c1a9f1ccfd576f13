import type { UnitSettings } from '../../global-vars/unit-settings';
import type { DataKey } from './keys';
import type { HeatingKey } from './heating-keys';

/** What a gauge cell shows; the two top dials show a second reading. */
export interface DisplayFactor {
  type: string;
  value: DataKey | HeatingKey;
  /** A markup fragment such as "&deg;F". */
  unit: string;
  format?: string;
  type2?: string;
  value2?: DataKey;
  unit2?: string;
}

export type GaugeCell = 'topLeft' | 'topRight' | 'bottom1' | 'bottom2' | 'bottom3' | 'bottom4';
export type DisplayFactors = Record<GaugeCell, DisplayFactor>;

export function initialDisplayFactors({ temperature, pressurece_units: pressure }: UnitSettings): DisplayFactors {
  const degrees = `&deg;${temperature}`;
  const dial = (side: 'evaporator' | 'condenser'): DisplayFactor => ({
    type: 'Pressure',
    value: `pressure_${side}`,
    unit: pressure,
    type2: 'Sat. Temp',
    value2: `temperature_saturation_${side}`,
    unit2: degrees,
  });
  const cell = (type: string, value: DataKey): DisplayFactor => ({ type, value, unit: degrees, format: '1' });
  return {
    topLeft: dial('evaporator'),
    topRight: dial('condenser'),
    bottom1: cell('SUCTION LINE', 'temperature_suction_line_condenser'),
    bottom2: cell('SUPERHEAT', 'superheat'),
    bottom3: cell('SUBCOOLING', 'subcooling'),
    bottom4: cell('LIQUID LINE', 'temperature_liquid_line'),
  };
}
