import type { UnitSettings } from '../../global-vars/unit-settings';
import type { DisplayKind } from '../units/prettify-data';
import type { DataKey } from './keys';
import type { HeatingKey } from './heating-keys';

/** What a top dial shows: a pressure, and the saturation temperature that belongs to it. Units are markup. */
export interface DialFactor {
  type: string;
  value: DataKey;
  unit: string;
  type2: string;
  value2: DataKey;
  unit2: string;
}

/** What a bottom cell shows. Label and unit are markup; "icon" stands where the page draws a cell of its own. */
export interface CellFactor {
  type?: string;
  unit?: string;
  value?: DataKey | HeatingKey | 'icon';
  format?: DisplayKind | 'icon';
}

/** What one of the gauges shows. */
export type DisplayFactor = DialFactor | CellFactor;

export type TopDial = 'topLeft' | 'topRight';
export type BottomCell = 'bottom1' | 'bottom2' | 'bottom3' | 'bottom4';
export type DisplayFactors = Record<TopDial, DialFactor> & Record<BottomCell, CellFactor>;

export function initialDisplayFactors({ temperature, pressurece_units: pressure }: UnitSettings): DisplayFactors {
  const degrees = `&deg;${temperature}`;
  const dial = (side: 'evaporator' | 'condenser'): DialFactor => ({
    type: 'Pressure',
    value: `pressure_${side}`,
    unit: pressure,
    type2: 'Sat. Temp',
    value2: `temperature_saturation_${side}`,
    unit2: degrees,
  });
  const cell = (type: string, value: DataKey): CellFactor => ({ type, value, unit: degrees, format: '1' });
  return {
    topLeft: dial('evaporator'),
    topRight: dial('condenser'),
    bottom1: cell('SUCTION LINE', 'temperature_suction_line_condenser'),
    bottom2: cell('SUPERHEAT', 'superheat'),
    bottom3: cell('SUBCOOLING', 'subcooling'),
    bottom4: cell('LIQUID LINE', 'temperature_liquid_line'),
  };
}
