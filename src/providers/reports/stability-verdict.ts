import { isSet } from '../engine/calculations/presence';
import { readingOf } from '../engine/targets/amounts';
import type { SavedTest } from './report-records';

type Watched =
  | 'temperature_entering_dry_bulb'
  | 'temperature_leaving_dry_bulb'
  | 'temperature_liquid_line'
  | 'temperature_suction_line_condenser'
  | 'pressure_evaporator';

/** Per reading the instruments whose live values can tell whether a system has settled. */
export type StabilityLists = Record<Watched, readonly string[]>;

const PROBES = ['Velnor Model 410M', 'Tarnic Model 410C', 'Fieldpiece', 'UEi HUB', 'Testo'];
const REFRIGERANT = [...PROBES, 'Sporlan Pro/R', 'Sporlan Legacy'];
const THERMOSTAT = 'DozidadUzede';

export const REPORT_LISTS: StabilityLists = {
  temperature_entering_dry_bulb: [...PROBES, 'Sporlan Pro/R'],
  temperature_leaving_dry_bulb: PROBES,
  temperature_liquid_line: REFRIGERANT,
  temperature_suction_line_condenser: REFRIGERANT,
  pressure_evaporator: REFRIGERANT,
};

export const RECEIPT_LISTS: StabilityLists = {
  temperature_entering_dry_bulb: [...PROBES, 'Sporlan Pro/R', THERMOSTAT],
  temperature_leaving_dry_bulb: [...PROBES, THERMOSTAT],
  temperature_liquid_line: [...REFRIGERANT, THERMOSTAT],
  temperature_suction_line_condenser: [...REFRIGERANT, THERMOSTAT],
  pressure_evaporator: REFRIGERANT,
};

const ALWAYS: Watched[] = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb', 'temperature_liquid_line'];
/** What a metering device of fixed size needs besides, on a system whose pressures were taken. */
const SUCTION: Watched[] = ['temperature_suction_line_condenser', 'pressure_evaporator'];
const FIXED = ['Piston', 'Cap. Tube', 'Capillary Tube'];
/** psig. */
const UNDER_PRESSURE = 3;

export function stabilityVerdict(test: SavedTest, lists: StabilityLists): 'Undetermined' | 'Unstable' | 'Stable' {
  const { source, data = {}, metering_device: device, diagnostics } = test;
  const pressures = [readingOf(data.pressure_evaporator), readingOf(data.pressure_condenser)];
  const needsSuction =
    FIXED.includes(device ?? '') && pressures.some((psig) => psig !== undefined && psig >= UNDER_PRESSURE);
  const watched = needsSuction ? [...ALWAYS, ...SUCTION] : ALWAYS;
  if (!source || !watched.every((key) => lists[key].includes(source[key] ?? ''))) return 'Undetermined';
  return isSet(diagnostics?.system_wide?.stability) ? 'Unstable' : 'Stable';
}
