import type { EngineState } from '../state/engine-state';
import { firstNonZero, readingOf, type Amount } from '../formulas/amounts';
import { isEntered } from '../formulas/presence';

/** The settings of a control that holds the head pressure up in cold weather: °F and psig. */
export interface HeadPressureControl {
  /** The middle of the saturation temperatures that it allows, with the reach to either side. */
  saturation?: { target: number; reach: number };
  /** The middle of the pressures that it allows. */
  pressure?: number;
  minimumPressure: Amount;
  maximumPressure: Amount;
}

/** The head pressure control while it is at work: in refrigeration, and when the outdoor air alone is too cold. */
export function headPressureControl({ mode, data, targets, globalVars }: EngineState): HeadPressureControl | undefined {
  const record = mode === 'Refrigeration' ? globalVars.equipmentOf()?.targets : undefined;
  const outdoor = readingOf(data.temperature_outdoor_dry_bulb);
  const minimum = record?.head_pressure_controls_min_temp;
  // A record has its own difference once a test has been saved, or one has been chosen.
  const difference = firstNonZero(record?.temperature_difference_condenser, targets.temperature_difference_condenser);
  if (!record?.head_pressure_controls || record.head_pressure_controls === 'None') return undefined;
  if (!isEntered(minimum) || difference === undefined || outdoor === undefined) return undefined;
  if (!(outdoor < Number(minimum) - difference)) return undefined;

  const temperatures = record.head_pressure_controls_temperature_differential;
  const pressures = record.head_pressure_controls_pressure_differential;
  const lowest = record.head_pressure_controls_min_pressure;
  const [from, range] = [readingOf(lowest), readingOf(pressures)];
  return {
    saturation: isEntered(temperatures)
      ? { target: Number(minimum) + Number(temperatures) / 2, reach: Number(temperatures) / 2 }
      : undefined,
    pressure: isEntered(lowest) && isEntered(pressures) ? Number(lowest) + Number(pressures) / 2 : undefined,
    minimumPressure: from,
    maximumPressure: from === undefined || range === undefined ? undefined : from + range,
  };
}
