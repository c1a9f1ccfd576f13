/*
 * Draws a panel with the appliance's rated gas data and the air conditions of the test. The rows
 * are a fixed list from equipment, test data and weather, spread down the first column from 1.55
 * in steps of 0.2.
 */
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import type { Mark } from '../paper/drawing';
import { storedText, valueText } from '../values';
import {
  firstColumn,
  heading,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  TOP_HEADING,
  type Report,
  type Row,
  type Slot,
} from './section';

function rows({ test, equipment = {}, settings }: Report): Row[] {
  const { data = {}, weather } = test;
  // Without weather the three values are undefined, and their rows are still returned with their
  // labels.
  const { temperature, humidity, dewPoint } = weather?.currently ?? {};
  const gasPressure = (inH2O: typeof equipment.gas_manifold_pressure): string =>
    valueText(inH2O, 'pressurestatic2', settings);
  // Humidity is kept as a fraction and printed as a percentage: 0.45 becomes 45. It passes through
  // `readingOrNaN` before it is multiplied, because a plain `null * 100` is 0 in JavaScript and
  // would look like a reading.
  return [
    { label: 'Heating Type:', value: storedText(equipment.heat_type) },
    { label: 'Fuel Type:', value: storedText(equipment.fuel_type) },
    { label: 'Min Gas Supply Pres. ({SP}):', value: gasPressure(equipment.gas_supply_pressure_min) },
    { label: 'Max Gas Supply Pres. ({SP}):', value: gasPressure(equipment.gas_supply_pressure_max) },
    { label: 'Rated Manifold Pres. ({SP}):', value: gasPressure(equipment.gas_manifold_pressure) },
    { label: 'Rated Efficiency (AFUE):', value: storedText(equipment.gas_efficiency_rated) },
    { label: 'ATM (psia):', value: valueText(data.pressure_atmospheric, 3, settings) },
    { label: 'Elevation ({ELEV}):', value: valueText(data.elevation, 'elevation', settings) },
    { label: 'Temperature ({°T}):', value: valueText(temperature, 'temperature1', settings) },
    { label: 'Humidity (%):', value: valueText(readingOrNaN(humidity) * 100, 1, settings) },
    { label: 'Dew Point ({°T}):', value: valueText(dewPoint, 'temperature1', settings) },
  ];
}

export const gasInfoSection = (report: Report, slot: Slot): Mark[] => [
  panel(slot),
  sectionPicture(slot, 'weather.jpg'),
  heading(slot, TOP_HEADING, 'System Info & Weather Data'),
  ...placed(slot, rows(report), 1.55, 0.2).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
];
