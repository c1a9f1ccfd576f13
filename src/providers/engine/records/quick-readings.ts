import { defaultEquipment } from '../../global-vars/record-defaults';
import { isRecord, type EquipmentRecord } from '../../global-vars/records';
import { hasReading } from '../calculations/presence';
import { initialData } from '../state/cooling-defaults';
import type { Data, Grill } from '../state/families';
import { initialHeatingData } from '../state/heating-defaults';
import { captureMark } from '../state/keys';
import { initialHeatingTargets } from '../state/target-defaults';
import { initialTitle24 } from '../state/title24';
import type { RecordsState } from './records-state';

/* What was typed in the quick tests and came back after a restart, when a project begins. */

export type Values = Partial<Record<string, unknown>>;

/** What a technician has typed, captured or tested: none of it comes back by itself. */
export interface HeldReadings {
  data: Values;
  source: Values;
  data_heating: Values;
  source_heating: Values;
  grills: Grill[];
  /** How long the gas meter was timed, ms, for a dial that is corrected later, and the manifold pressures that it asks for. */
  clocked?: { time: number; targets: Values };
  /** Since when the gas meter is being timed, ms since 1970. */
  clocking?: number;
  /** What the measuring screen's own forms ask about a job. */
  forms?: Forms;
  /** The quick tests' system is no longer the usual one. */
  isSetUp?: true;
  /** Which of humidity and wet bulb follows from the other. */
  calculated?: Data['calculated'];
  /** The half of a program's test that they were taken for. */
  half?: { index: 0 | 1; done: string[] };
}

export type Forms = Record<'title24' | 'energystar', object>;

export const AIR_STREAMS = ['entering', 'leaving'] as const;

/** Values are the same however they are written: 4 and "4", a refrigerant with its colour and without. */
const textOf = (value: unknown): string =>
  isRecord(value) && 'name' in value
    ? String(value['name'])
    : typeof value === 'object'
      ? JSON.stringify(value)
      : `${value}`;

export const changedSince = (now: object = {}, before: object = {}): object =>
  Object.fromEntries(Object.entries(now).filter(([key, value]) => textOf(value) !== textOf((before as Values)[key])));

export const manifoldTargets = ({ targets_heating }: Pick<RecordsState, 'targets_heating'>): Values =>
  Object.fromEntries(Object.entries(targets_heating).filter(([key]) => key.startsWith('pressure_manifold')));

/** The usual system, with what was set up since then. */
export function setUpSince(system: EquipmentRecord, before: EquipmentRecord): EquipmentRecord {
  const usual = defaultEquipment();
  const targets = { ...usual.targets, ...changedSince(system.targets, before.targets) };
  return { ...usual, ...changedSince(system, before), targets };
}

/** Takes those readings from the engine that nobody has changed since, and no instrument sends. */
export function dropReturned(engine: RecordsState, readings: HeldReadings): void {
  drop(engine, readings, 'data', 'source', initialData());
  drop(engine, readings, 'data_heating', 'source_heating', initialHeatingData());
  dropDerived(engine);
  if (!hasReading(engine.data.airflow)) engine.grills = [{ airflow: undefined, grillToFill: false }];
  if (readings.forms) {
    engine.title24.project_information = initialTitle24().project_information;
    engine.energystar = { project_information: {} };
  }
  if (engine.gas_clock_started === readings.clocking) engine.gas_clock_started = undefined;
  if (!readings.clocked || hasReading(engine.data_heating.gas_input)) return;
  engine.gas_clock_time = 0;
  Object.assign(engine.targets_heating, manifoldTargets({ targets_heating: initialHeatingTargets() }));
}

function drop(
  engine: RecordsState,
  readings: HeldReadings,
  family: 'data' | 'data_heating',
  labels: 'source' | 'source_heating',
  initial: Values,
): void {
  const [data, source]: Values[] = [engine[family], engine[labels]];
  const isSame = (key: string): boolean => data[key] === readings[family][key];
  const dropped = Object.keys(readings[family]).filter(
    (key) => isSame(key) && isSame(captureMark(key)) && (source[key] ?? null) === (readings[labels][key] ?? null),
  );
  for (const key of dropped) {
    data[key] = initial[key];
    source[key] = data[captureMark(key)] = undefined;
  }
}

/** A humidity or a wet bulb that followed from what is gone can be typed again. */
function dropDerived({ data }: RecordsState): void {
  const { calculated = {} } = data;
  for (const stream of AIR_STREAMS) {
    const dryBulb = `temperature_${stream}_dry_bulb` as const;
    const humidity = `relative_humidity_${stream}` as const;
    const wetBulb = `temperature_${stream}_wet_bulb` as const;
    const isLost = (key: typeof humidity | typeof wetBulb): boolean =>
      key === humidity ? !hasReading(data[wetBulb]) : !hasReading(data[dryBulb]) || !hasReading(data[humidity]);
    for (const key of [wetBulb, humidity] as const) {
      if (!calculated[key] || !isLost(key)) continue;
      data[key] = undefined;
      calculated[key] = false;
    }
  }
}
