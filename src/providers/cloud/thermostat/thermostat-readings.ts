import type { EngineState } from '../../engine/state/engine-state';
import type { HeatingKey } from '../../engine/state/heating-keys';
import { firingKey } from '../../engine/state/heating-stage';
import { captureMark, type DataKey } from '../../engine/state/keys';
import { freeUnsent, isFree, takeResult, type LiveState, type ReadingSide } from '../../engine/state/live-readings';
import { THERMOSTAT } from '../../engine/state/probe-sources';
import { isRecord } from '../../global-vars/records';
import { Section } from '../records/job-document';

type Quantity =
  'voltage' | 'current' | 'power' | 'powerFactor' | 'supplyTemp' | 'returnTemp' | 'suctionTemp' | 'liquidTemp';
type Readings = Partial<Record<Quantity, number>>;

/** The sensors sit behind a divider: V at the unit for each V that they report. */
const VOLTAGE_FACTOR = 11;
const FURNACE_VOLTAGE_FACTOR = 5.64;

const OUTDOOR = {
  voltage_l1: 'voltage',
  amperage_l1: 'current',
  power_factor: 'powerFactor',
} as const satisfies Partial<Record<DataKey, Quantity>>;

const INDOOR = {
  voltage_l1_ahu: 'voltage',
  amperage_l1_ahu: 'current',
  power_factor_ahu: 'powerFactor',
  temperature_leaving_dry_bulb: 'supplyTemp',
  temperature_entering_dry_bulb: 'returnTemp',
  temperature_suction_line_condenser: 'suctionTemp',
  temperature_liquid_line: 'liquidTemp',
} as const satisfies Partial<Record<DataKey, Quantity>>;

/** On the heating side the air is read for the stage on the screen. */
const indoorHeating = (engine: EngineState): Partial<Record<HeatingKey, Quantity>> => ({
  [firingKey('temperature_supply', engine.active_heating_stage_or_cell)]: 'supplyTemp',
  [firingKey('temperature_return', engine.active_heating_stage_or_cell)]: 'returnTemp',
  voltage_incoming: 'voltage',
  current_indoor_fan: 'current',
  pf_indoor_fan: 'powerFactor',
  watts_indoor_fan: 'power',
});

const keysOf = <K extends string>(table: Partial<Record<K, unknown>>): K[] => Object.keys(table) as K[];

/** Writes a reading that is there, unless it came from elsewhere or the user has captured it. */
export function fillIn(
  engine: LiveState,
  side: ReadingSide,
  key: DataKey | HeatingKey,
  value: number | undefined,
): void {
  const sources: Partial<Record<string, string | null>> = side === 'cooling' ? engine.source : engine.source_heating;
  const isOthers = !!sources[key] && sources[key] !== THERMOSTAT;
  if (value !== undefined && !isOthers && isFree(engine, side, key)) takeResult(engine, side, key, THERMOSTAT, value);
}

/** The readings of a message in the engine's units; a sensor that says nothing is left out. */
function read(message: Section, factor: number): Readings {
  const value = (name: string) => message.reading(name);
  const [volts, current, power] = [value('voltage'), value('current'), value('power')];
  const voltage = volts === undefined ? undefined : volts * factor;
  return {
    voltage,
    current,
    power,
    powerFactor: voltage && current && power !== undefined ? (power * factor) / (voltage * current) : undefined,
    supplyTemp: value('supplyTemp'),
    returnTemp: value('returnTemp'),
    suctionTemp: value('suctionTemp'),
    liquidTemp: value('liquidTemp'),
  };
}

/** Takes the first message of a live-data event; false when the event holds none. */
export function takeReadings(engine: EngineState, event: unknown, withFurnace: boolean): boolean {
  const payload = isRecord(event) ? event['payload'] : undefined;
  const message: unknown = isRecord(payload) && Array.isArray(payload['messages']) ? payload['messages'][0] : undefined;
  if (!isRecord(payload) || !isRecord(message)) return false;
  const { messageType } = payload;
  if (messageType === 'sensorDataOutdoor')
    write(engine, 'cooling', OUTDOOR, read(new Section(message), VOLTAGE_FACTOR));
  if (messageType !== 'sensorDataIndoor') return true;
  const readings = read(new Section(message), withFurnace ? FURNACE_VOLTAGE_FACTOR : VOLTAGE_FACTOR);
  write(engine, 'cooling', INDOOR, readings);
  write(engine, 'heating', indoorHeating(engine), readings);
  return true;
}

function write<K extends DataKey | HeatingKey>(
  engine: LiveState,
  side: ReadingSide,
  table: Partial<Record<K, Quantity>>,
  readings: Readings,
): void {
  for (const key of keysOf(table)) {
    const value = readings[table[key] as Quantity];
    const data: Partial<Record<string, unknown>> = side === 'cooling' ? engine.data : engine.data_heating;
    // What the user has captured stays, also where he has typed it.
    if (!data[captureMark(key)]) fillIn(engine, side, key, value);
  }
}

/** Takes the indoor readings back that nobody has captured; the outdoor ones stay. */
export function dropReadings(engine: EngineState): void {
  const { data, source, source_heating } = engine;
  for (const key of keysOf(INDOOR))
    if (source[key] === THERMOSTAT && !data[captureMark(key)]) data[key] = source[key] = null;
  for (const key of keysOf(indoorHeating(engine)))
    if (source_heating[key] === THERMOSTAT) freeUnsent(engine, 'heating', key);
}
