import { isStaticSum } from '../formulas/airflow';
import { hasReading } from '../formulas/presence';
import type { EngineState } from './engine-state';
import type { Data } from './families';
import { CAPTURED_COMBUSTION, SCANNED_COMBUSTION, stageKey, type HeatingKey } from './heating-keys';
import { captureMark, circuitKey, isOfCircuit, type CircuitNumber, type DataKey, type Reading } from './keys';
import { freeUnsent, isOwnLabel, type ReadingSide, type Sender } from './live-readings';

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

/** The total static pressure of the stage that one of its two ends belongs to. */
const totalOf = (key: string): string => key.replace(/^(pressure_static)_(return|supply)/, '$1_total');

/**
 * Lets a captured reading whose instrument is gone be typed anew. A total static pressure that is the sum of two others
 * goes on following them.
 */
function leaveBehind(data: object, source: object, key: string): void {
  const [readings, labels] = [data, source] as Partial<Record<string, Reading>>[];
  const total = totalOf(key);
  const [back, supply] = ['return', 'supply'].map((end) => readings[total.replace('total', end)]);
  labels[key] = null;
  if (key.startsWith('pressure_static') && isStaticSum(readings[total], back, supply)) labels[total] = 'Calculated';
}

/**
 * Ends one capture, so that the instrument changes its reading again. Where that is out of reach, the captured reading
 * stays, as if it had been typed.
 */
export function endCapture(engine: EngineState, side: ReadingSide, key: string): void {
  const [data, source]: Partial<Record<string, unknown>>[] =
    side === 'cooling' ? [engine.data, engine.source] : [engine.data_heating, engine.source_heating];
  if (!data[captureMark(key)]) return;
  data[captureMark(key)] = undefined;
  const sender = (engine.senders[side] as ReadonlyMap<string, Sender>).get(key);
  if (!isOwnLabel(source[key]) && sender?.label !== source[key]) leaveBehind(data, source, key);
}

/** Ends the captures of a test that has been saved. Another circuit has a test of its own. */
export function endCaptures(engine: EngineState): void {
  for (const group of Object.keys(GROUPS) as CaptureGroup[])
    for (const key of keysOf(group, engine.circuit_number)) endCapture(engine, 'cooling', key);
}

/** A total static pressure that was calculated goes with either of the two that gave it. */
function dropTotal(data: object, source: object, key: string): void {
  const [readings, labels] = [data, source] as Partial<Record<string, Reading>>[];
  const total = totalOf(key);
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

/**
 * Whether an instrument sends a reading of the group that isn't captured: one manometer may have been captured at the
 * return, and read the supply by now.
 */
export const hasUncaptured = ({ circuit_number, data, senders, source }: EngineState, group: CaptureGroup): boolean =>
  keysOf(group, circuit_number).some((key) => {
    const label = senders.cooling.get(key)?.label;
    return !!label && label === source[key] && !isOwnLabel(label) && !data[captureMark(key)];
  });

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
