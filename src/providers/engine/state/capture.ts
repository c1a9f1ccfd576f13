import { isStaticSum } from '../formulas/airflow';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import type { Data } from './families';
import { CAPTURED_COMBUSTION, SCANNED_COMBUSTION, stageKey, type HeatingKey } from './heating-keys';
import { captureMark, circuitKey, isOfCircuit, type CircuitNumber, type DataKey, type Reading } from './keys';
import { freeUnsent, isOwnLabel } from './live-readings';

const GROUPS = {
  'pressures-temperatures': [
    'pressure_evaporator',
    'pressure_condenser',
    'temperature_suction_line_condenser',
    'temperature_liquid_line',
    'temperature_discharge_line',
    'temperature_vapor_line',
    'temperature_outdoor_dry_bulb',
  ],
  airside: [
    'temperature_entering_dry_bulb',
    'temperature_entering_wet_bulb',
    'relative_humidity_entering',
    'temperature_leaving_dry_bulb',
    'temperature_leaving_wet_bulb',
    'relative_humidity_leaving',
  ],
  'static-pressures': [
    'pressure_static_total_external',
    'pressure_static_return_external',
    'pressure_static_supply_external',
  ],
} as const satisfies Record<string, readonly DataKey[]>;
export type CaptureGroup = keyof typeof GROUPS;

/** The readings of a group as the page shows them: of one refrigerant circuit, and of the air around all. */
const keysOf = (group: CaptureGroup, circuit: CircuitNumber): DataKey[] =>
  GROUPS[group].map((key) => (isOfCircuit(key) ? circuitKey(key, circuit) : key));

/** Whether anything has been measured or typed. */
export const hasReadings = ({ data }: { data: Data }): boolean =>
  Object.values(GROUPS).some((keys) => keys.some((key) => hasReading(data[key])));

/** Freezes the readings of a group that come from instruments. */
export function captureMeasurements(engine: EngineState, group: CaptureGroup): void {
  const { data, source, collaborators, circuit_number } = engine;
  for (const key of keysOf(group, circuit_number)) if (source[key]) data[captureMark(key)] = collaborators.clock.now();
}

/**
 * Lets a captured reading whose instrument is gone be typed anew. A total static pressure that is the sum of two others
 * goes on following them.
 */
function leaveBehind({ data, source }: EngineState, key: DataKey): void {
  const isSum = isStaticSum(
    data.pressure_static_total_external,
    data.pressure_static_return_external,
    data.pressure_static_supply_external,
  );
  source[key] = null;
  if (isSum && key.startsWith('pressure_static')) source.pressure_static_total_external = 'Calculated';
}

/**
 * Ends all captures, so that instruments change their readings again. Where the instrument is out of reach, the
 * captured reading stays, as if it had been typed.
 */
export function endCaptures(engine: EngineState): void {
  const { data, senders, source } = engine;
  const groups = Object.keys(GROUPS) as CaptureGroup[];
  const keys = (['', 2, 3, 4] as const).flatMap((circuit) => groups.flatMap((group) => keysOf(group, circuit)));
  const captured = keys.filter((key) => data[captureMark(key)]);
  for (const key of captured) {
    data[captureMark(key)] = null;
    if (!isOwnLabel(source[key]) && senders.cooling.get(key)?.label !== source[key]) leaveBehind(engine, key);
  }
}

/** A total static pressure that was calculated goes with either of the two that gave it. */
function dropTotal(data: object, source: object, key: string): void {
  const [readings, labels] = [data, source] as Partial<Record<string, Reading>>[];
  const total = key.replace(/^(pressure_static)_(return|supply)/, '$1_total');
  if (total === key || labels[total] !== 'Calculated' || hasReading(readings[key])) return;
  readings[total] = labels[total] = readings[captureMark(total)] = null;
}

/** Ends the captures of a group. Readings that their instrument no longer sends are emptied. */
export function clearCapturedMeasurements(
  engine: EngineState,
  group: CaptureGroup,
  circuit = engine.circuit_number,
): void {
  for (const key of keysOf(group, circuit)) {
    engine.data[captureMark(key)] = null;
    freeUnsent(engine, 'cooling', key);
    dropTotal(engine.data, engine.source, key);
  }
}

/** Whether an instrument supplies some readings of the group, so that there is something to capture. */
export const showCaptureButton = ({ source, circuit_number }: EngineState, group: CaptureGroup): boolean =>
  keysOf(group, circuit_number).some((key) => Boolean(source[key]));

export const groupCaptured = ({ data, circuit_number }: EngineState, group: CaptureGroup): boolean =>
  keysOf(group, circuit_number).some((key) => Boolean(data[captureMark(key)]));

export function captureMeasurement(engine: EngineState, key: DataKey | HeatingKey, heating = false): void {
  const family: Partial<Record<string, unknown>> = heating ? engine.data_heating : engine.data;
  family[captureMark(key)] = engine.collaborators.clock.now();
}

/** Empties one value, so that it can be typed or an instrument can take it again. */
export function clearMeasurement(engine: EngineState, key: DataKey | HeatingKey, heating = false): void {
  const family: Partial<Record<string, unknown>> = heating ? engine.data_heating : engine.data;
  const source: Partial<Record<string, unknown>> = heating ? engine.source_heating : engine.source;
  family[key] = null;
  source[key] = null;
  family[captureMark(key)] = false;
  dropTotal(family, source, key);
}

/** Whether some combustion readings of the stage on the screen are captured. */
export const combustionCaptured = ({ data_heating, active_heating_stage_or_cell: stage }: EngineState): boolean =>
  CAPTURED_COMBUSTION.some((quantity) => Boolean(data_heating[captureMark(stageKey(quantity, stage))]));

/** Whether some combustion readings of the stage on the screen were scanned from an analyzer's code. */
export const combustionScanned = ({ source_heating, active_heating_stage_or_cell: stage }: EngineState): boolean =>
  SCANNED_COMBUSTION.some((quantity) => source_heating[stageKey(quantity, stage)] === 'Bacharach');
