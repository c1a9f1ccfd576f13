import type { EngineState } from './engine-state';
import {
  COMBUSTION_QUANTITIES,
  FURNACE_QUANTITIES,
  FURNACE_WIRES,
  SINGLE_HEATING_KEYS,
  STAGE_SUFFIXES,
  stageKey,
  type HeatingKey,
} from './heating-keys';
import { ADDED_DATA_KEYS, INITIAL_DATA_KEYS, type DataKey } from './keys';
import { INITIAL_TARGET_QUANTITIES, PLAIN_TARGET_KEYS } from './target-keys';

/** Btu/h of a ton */
const TON = 12_000;

/** Gives each value a number that no other has, and tells from a text whose numbers stand in it. */
export class OwnValues {
  private readonly owners = new Map<number, string>();
  private last = 1000;

  /** Capacities are whole tons, as which they are shown too. */
  fill<K extends string>(keys: readonly K[], family = ''): Record<K, number> {
    const values = keys.map((key) => {
      // In uneven steps, so that shares differ as well.
      const own = (this.last += 1 + (this.last % 7));
      this.owners.set(own, family + key);
      if (!key.includes('capacity')) return [key, own];
      this.owners.set(own * TON, family + key);
      return [key, own * TON];
    });
    return Object.fromEntries(values) as Record<K, number>;
  }

  /** Learns whose the numbers of a record are, also those that stand there as text. */
  name(record: object): void {
    for (const [key, value] of Object.entries(record)) if (value && !isNaN(value)) this.owners.set(Number(value), key);
  }

  /** A number that was given to nobody stands for itself, a text without numbers too. */
  whose(text: string): string {
    const numbers = text.replaceAll(',', '').match(/(?<![\w.])-?\d+(\.\d+)?(?![\d+])/g);
    const owners = numbers?.map((number) => this.owners.get(Number(number)) ?? number);
    return owners ? [...new Set(owners)].join(' / ') : text;
  }
}

/** Fills both sides of an engine; nothing is worked out. */
export function fillEngine(engine: EngineState): OwnValues {
  const own = new OwnValues();
  const cooling: DataKey[] = [...INITIAL_DATA_KEYS, ...ADDED_DATA_KEYS];
  const ofStages = [...COMBUSTION_QUANTITIES, ...FURNACE_QUANTITIES];
  const heating: HeatingKey[] = [
    ...STAGE_SUFFIXES.flatMap((stage) => ofStages.map((quantity) => stageKey(quantity, stage))),
    ...SINGLE_HEATING_KEYS,
    ...FURNACE_WIRES,
    'co_ambient',
  ];
  const from = (keys: readonly string[]) => Object.fromEntries(keys.map((key) => [key, `Probe of ${key}`]));
  Object.assign(engine, {
    data: own.fill(cooling),
    targets: own.fill([...INITIAL_TARGET_QUANTITIES, ...PLAIN_TARGET_KEYS], 'target '),
    source: from(cooling),
    data_heating: own.fill(heating),
    targets_heating: own.fill(heating, 'target '),
    source_heating: from(heating),
    weather: { currently: own.fill(['temperature', 'dewPoint'], 'weather ') },
  });
  engine.weather.currently.humidity = 0.57;
  own.name({ 'weather humidity': 57 });
  return own;
}
