import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { allFields, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { systemOf } from '../equipment/active-system';
import { ownSystem } from '../equipment/running-demo';
import type { EngineState } from '../state/engine-state';
import { stageOf } from '../state/heating-keys';
import type { Values } from '../state/held-readings';
import { captureMark, CIRCUIT_QUANTITIES, circuitKey } from '../state/keys';
import { textOf, type Ages } from './ages';

/* What the next customer of the quick tests has of the system with which the gauges were left. */

const OTHER_CIRCUITS = CIRCUIT_QUANTITIES.flatMap((quantity) =>
  ([2, 3, 4] as const).map((circuit) => circuitKey(quantity, circuit)),
);

/**
 * Its stages and circuits. The last one's stay on the gauges only if the next one has been measured with them, or if they
 * were chosen since the last one's test.
 */
const FURNACE = ['heat_type', 'fuel_type', 'multi_stage_heat_system', 'num_of_cells'] as const;
const CIRCUITS = ['multi_circuit', 'num_of_circuits'] as const;
const PARTS = [...FURNACE, ...CIRCUITS] as const;
type Part = (typeof PARTS)[number];

/** Whoever chooses stages for his furnace may find its type there already: without that, nobody can turn to them. */
function partsSince({ globalVars }: EngineState, system: EquipmentRecord, since: number): Part[] {
  const { tests = [] } = globalVars.projects[STAGING];
  const last = tests.findLast(
    ({ testInfo, timestamp_created: time }) => Number(time) < since && testInfo?.['equipment'],
  );
  const tested = last?.testInfo?.['equipment'] as EquipmentRecord | undefined;
  if (!tested) return [];
  const isChosen = (field: Part): boolean => textOf(system[field] || '') !== textOf(tested[field] || '');
  return [FURNACE, CIRCUITS].flatMap((parts: readonly Part[]) => (parts.some(isChosen) ? parts : []));
}

/** What the last one's tests hold of other stages and circuits: nobody sees that the gauges still have it. */
export function dropParts({ data, data_heating, senders, source, source_heating }: EngineState): void {
  const sides: [Values, Values, ReadonlyMap<string, unknown>, string[]][] = [
    [data, source, senders.cooling, OTHER_CIRCUITS],
    [data_heating, source_heating, senders.heating, Object.keys(data_heating).filter((key) => stageOf(key) !== '')],
  ];
  for (const [readings, labels, sent, keys] of sides)
    for (const key of keys.filter((one) => !sent.has(one)))
      readings[key] = readings[captureMark(key)] = labels[key] = undefined;
}

/** The gauges go on as they are. What else is known of the system is the last customer's, unless it was entered since. */
export function systemOfNext(engine: EngineState, ages: Ages, since: number, keepsParts: boolean): EquipmentRecord {
  const { globalVars } = engine;
  const system = globalVars.equipmentOf(STAGING);
  if (system && ages.isSince(since, 'nameplate')) {
    const entered = globalVars.activeProject === STAGING ? ownSystem(engine, system) : system;
    // The answers to the energy code are those that the project has for him.
    const { cloud_id: _id, record_key: _key, siteKey: _site, title24: _answers, ...own } = copyOfSystem(entered);
    // He lives elsewhere.
    delete own.latitude;
    delete own.longitude;
    const last = ages.systemBefore(since) ?? {};
    const chosen = partsSince(engine, own, since);
    const isLasts = (field: Part): boolean => !chosen.includes(field) && textOf(own[field]) === textOf(last[field]);
    if (!keepsParts) for (const field of PARTS.filter(isLasts)) delete own[field];
    return own;
  }
  if (globalVars.activeProject !== STAGING || !system) return defaultEquipment();
  const own = ownSystem(engine, system);
  const parts = keepsParts ? PARTS : partsSince(engine, own, since);
  const shown = [...Object.keys(systemOf(engine)), ...parts, 'targets'].filter((field) => field in own);
  return {
    ...defaultEquipment(),
    ...jsonCopy(Object.fromEntries(shown.map((field) => [field, allFields(own)[field]]))),
  };
}
