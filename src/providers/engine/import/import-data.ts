import { checkHeatingTargets } from '../pass/heating-pass';
import { readRefrigerant } from '../formulas/refrigerant-table';
import { nonZero, readingOf, type Amount } from '../formulas/amounts';
import type { RecordsState } from '../saved-tests/records-state';
import type { EngineState } from '../state/engine-state';
import { circuitKey, isOfCircuit, type DataKey, type Reading } from '../state/keys';
import { makeRefrigerantActive, tellOfUnknownRefrigerant } from '../system/refrigerant-choice';
import { takeResult } from '../state/live-readings';
import type { EntryKind } from '../units/convert-data';
import { recalculate } from '../pass/recalculate';
import { takeHoodReading, type HoodReading } from '../pass/airflow-hood';
import { takeClampMeter } from './clamp-meter-power';
import { readDocument, type Channel, type Device } from './document';
import { takeFlueGas } from './flue-gas';
import { ownValue } from './metric-reading';

const THERMOMETER = 'testo 905i';
const CLAMP_METER = 'testo 770-3';
const HOOD = 'testo 420';
const MANIFOLDS = ['testo 557', 'testo 550'];

/** A manifold shows an open line as an impossible value. */
const plausible = (value: Reading): Amount => {
  const number = readingOf(value);
  return number !== undefined && number < 500 ? number : undefined;
};
/** A hose that hangs in the air reads 0 psig. */
const pressure = (value: Reading): Amount => nonZero(plausible(value));

interface Row {
  label?: string;
  /** Without one any unit will do. */
  unit?: string;
  key: DataKey;
  read: (value: Reading) => Amount;
  /** What it is converted as, where any unit will do. */
  kind?: EntryKind;
  /** What follows from it from now on, also where it was typed before. */
  gives?: DataKey;
}
const OUTDOOR_AIR: Row = { unit: '°F', key: 'temperature_outdoor_dry_bulb', read: plausible };
const ROWS: readonly Row[] = [
  { label: 'LP', key: 'pressure_evaporator', read: pressure, kind: 'pressurece' },
  { label: 'HP', key: 'pressure_condenser', read: pressure, kind: 'pressurece' },
  { label: 'T1', key: 'temperature_suction_line_condenser', read: plausible, kind: 'temperature' },
  { label: 'T2', key: 'temperature_liquid_line', read: plausible, kind: 'temperature' },
  {
    label: 'Return air',
    unit: '%RH',
    key: 'relative_humidity_entering',
    read: nonZero,
    gives: 'temperature_entering_wet_bulb',
  },
  { label: 'Return air', unit: '°F', key: 'temperature_entering_dry_bulb', read: readingOf },
  {
    label: 'Supply air',
    unit: '%RH',
    key: 'relative_humidity_leaving',
    read: nonZero,
    gives: 'temperature_leaving_wet_bulb',
  },
  { label: 'Supply air', unit: '°F', key: 'temperature_leaving_dry_bulb', read: readingOf },
  { label: 'P current', unit: 'inH₂O', key: 'pressure_static_total_external', read: nonZero },
];

/** A probe's channel is named by the end of its serial number. */
const channelName = (devices: Device | Device[], model: string): string | undefined =>
  Array.isArray(devices) ? devices.findLast(({ name }) => name === model)?.serial?.slice(-3) : undefined;

/** The instrument that a channel comes from, when the document tells. */
function modelOf(channel: Channel, devices: Device | Device[]): string | undefined {
  const clampMeter = channelName(devices, CLAMP_METER);
  if (clampMeter !== undefined && channel.name === clampMeter) return CLAMP_METER;
  const { name } = Array.isArray(devices) ? (devices[0] ?? {}) : devices;
  return name === CLAMP_METER ? undefined : name;
}

/** What a channel of a manifold or probe measures: told by its name, its place, or its unit. */
function rowOf(channel: Channel, isManifold: boolean, thermometer: string | undefined): Row | undefined {
  const { name, place, unit } = channel;
  const fits = (row: Row) => row.unit === undefined || row.unit === unit;
  if (isManifold) return ROWS.find((row) => row.label === name && fits(row));
  if (place === undefined && name !== undefined && name === thermometer)
    return fits(OUTDOOR_AIR) ? OUTDOOR_AIR : undefined;
  return ROWS.find((row) => row.label === (place ?? unit) && fits(row));
}

function takeProbe(engine: EngineState, channel: Channel, model: string | undefined, thermometer?: string): void {
  const isManifold = MANIFOLDS.includes(model ?? '');
  if (isManifold) engine.testoActive557 = true;
  else engine.testoActive = true;
  const row = rowOf(channel, isManifold, thermometer);
  if (!row) return;
  const value = row.read(ownValue(channel, row.kind));
  const key = isOfCircuit(row.key) ? circuitKey(row.key, engine.circuit_number) : row.key;
  takeResult(engine, 'cooling', key, 'Testo', value);
  if (row.gives && value !== undefined)
    Object.assign((engine.data.calculated ??= {}), { [row.gives]: true, [row.key]: false });
}

/** The system under test holds it from now on. One that the app does not know leaves the gauges as they are. */
function takeRefrigerant(engine: EngineState, name: string): void {
  const { refrigerant, refrigerants, globalVars } = engine;
  if (refrigerants.length && !readRefrigerant(refrigerants, name))
    return tellOfUnknownRefrigerant(engine, name, refrigerant.name);
  makeRefrigerantActive(engine, name);
  const equipment = globalVars.equipmentOf();
  if (equipment) equipment.refrigerant = engine.refrigerant;
  void globalVars.storeProjectStructure();
}

function takeHoodChannel(hood: HoodReading, { unit, value }: Channel): void {
  if (unit === 'cfm') hood.airflow = value;
  if (unit === '°F') hood.temperature = value;
  if (unit === '%RH') hood.humidity = value;
}

/** Takes the readings of a document that an instrument maker's app exported; any other document is ignored. */
export function importData(engine: RecordsState, json: unknown): void {
  const document = readDocument(json);
  if (!document) return;
  const { channels, devices, isFlueGas, refrigerants } = document;
  const thermometer = channelName(devices, THERMOMETER);
  const hood: HoodReading = {};
  let model: string | undefined;

  if (isFlueGas) {
    engine.testoActiveCombustion = true;
    takeFlueGas(engine, channels);
  }
  for (const channel of isFlueGas ? [] : channels) {
    model = modelOf(channel, devices) ?? model;
    if (model === CLAMP_METER) {
      engine.testoActive770 = true;
      takeClampMeter(engine, channel);
    } else if (model === HOOD) {
      engine.testoActive420 = true;
      takeHoodChannel(hood, channel);
    } else takeProbe(engine, channel, model, thermometer);
  }
  for (const name of refrigerants) takeRefrigerant(engine, name);
  takeHoodReading(engine, hood);
  // What a furnace makes of its gas follows from its efficiency.
  if (isFlueGas) checkHeatingTargets(engine);
  recalculate(engine);
}
